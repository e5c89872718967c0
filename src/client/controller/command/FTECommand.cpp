/*
 * Puts one step of the training on the screen, or clears the training away when it ends. For a
 * step, Scene::show() opens the overlay, sets the panels, lets the guide speak and then runs the
 * step's triggers, which are named in its text and looked up in TRIGGERS. The triggers work
 * through Scene's methods on the views that are open by then, and some write into the step itself,
 * which the overlay shares. That is why they run after the overlay and the dialogue are made, and
 * why lookAhead(), which reads what they have decided, comes last.
 */
#include "controller/command/FTECommand.h"

#include <algorithm>
#include <cmath>
#include <typeindex>

#include "Application.h"
#include "base/Error.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "controller/command/GameCommands.h"
#include "controller/fte/FTEController.h"
#include "controller/fte/FTEStepVO.h"
#include "controller/sound/SoundController.h"
#include "controller/toast/ToastController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "event/ToastEvent.h"
#include "event/signal/InteractSignal.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/systems/interact/BattleInteractSystem.h"
#include "game/entity/systems/interact/SectorInteractSystem.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/prototype/TutorialSteps.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"
#include "model/starbase/StarbaseModel.h"
#include "platform/Stage.h"
#include "presenter/starbase/IShipyardPresenter.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/server/outgoing/BattleRequests.h"
#include "ui/fte/FTEDialogueView.h"
#include "ui/fte/FTEOverlayView.h"
#include "ui/fte/FTETipView.h"
#include "ui/fte/PulseScaleEffect.h"
#include "ui/hud/BattleView.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"
#include "ui/kit/ContextMenu.h"
#include "ui/modal/battle/BattleEndView.h"
#include "util/StringUtil.h"

namespace {

using EntityPtr = std::shared_ptr<Entity>;
using Arguments = std::vector<std::string>;

// The panels around the world appear one after the other, when the guide explains them. Panels that are missing here
// appear at the end of the training.
struct Panel {
    // Compared with the exact class of the open view, so a class derived from a listed one isn't
    // found.
    std::type_index type;
    bool (*shown)(int step);
};
// A panel with `==` is hidden again after that step, one with `>=` stays from then on.
// IconDrawerView is listed with a constant false because showPanels() hides only what it finds
// here.
const Panel PANELS[] = {
    {typeid(BattleUserView), [](int step) { return step >= TutorialStep::FIRST_ORDER; }},
    {typeid(BattleShipSelectionView), [](int step) { return step == TutorialStep::BATTLE; }},
    {typeid(MiniMapView), [](int step) { return step == TutorialStep::BATTLE; }},
    {typeid(ChatView), [](int step) { return step == TutorialStep::BATTLE; }},
    {typeid(IconDrawerView), [](int) { return false; }},
    {typeid(PlayerView), [](int step) { return step == TutorialStep::BATTLE || step >= TutorialStep::PALLADIUM; }},
    {typeid(EngineeringView), [](int step) { return step >= TutorialStep::SHIPYARD; }},
    {typeid(CommandView), [](int step) { return step >= TutorialStep::FLEETS_OUT; }},
    {typeid(BridgeView), [](int step) { return step >= TutorialStep::REWARD; }},
};

// Both the table of triggers and lookAhead() use this name, so they can't drift apart.
constexpr const char* OPEN_WORLD = "pointToCenterOfScreen";  // name of a trigger

// The glow around the object that the step points at. It ends when this pointer is reset: at the next step.
PerClient<std::shared_ptr<Object>> highlight;

// Buildings are placed by their grid cell, which is converted to world coordinates. Any other
// entity passed here must have a Position, as it is dereferenced.
Point placeOf(const Entity& entity) {
    if (auto building = entity.get<Building>()) return StarbaseGrid::convertBuildingGridToIso(*building->buildingVO);
    return entity.get<Position>()->point();
}

// Makes an entity glow for as long as this object lives. The picture may be there already or be
// added later, so the constructor handles the first case and onNotice() the second. Holding the
// Animation keeps it valid for the destructor, even if the entity has left the world by then.
class EntityGlow : public Object {
public:
    explicit EntityGlow(Entity& entity) : _animation(shared(*entity.get<Animation>())) {
        _animation->onNotice.add(on<&EntityGlow::onNotice>(this));
        if (_animation->render()) shine(*_animation->render());
    }
    ~EntityGlow() override {
        if (_animation->render()) _animation->render()->removeGlow();
    }

private:
    static void shine(IRender& render) { render.addGlow(0xF9DA54, 6, 8, 1); }
    void onNotice(Animation::Notice notice, Animation& animation) {
        if (notice == Animation::ANIMATION_RENDER_ADDED) shine(*animation.render());
    }
    const std::shared_ptr<Animation> _animation;
};

// Does the same for a part of a window. It sets the part's whole list of filters, and leaves that
// list empty at the end.
class PartGlow : public Object {
public:
    explicit PartGlow(std::shared_ptr<DisplayObject> part) : _part(std::move(part)) {
        _part->setFilters({Filter::glow(0xFFFF00, 0.8, 5, 4)});
    }
    ~PartGlow() override { _part->setFilters({}); }

private:
    const std::shared_ptr<DisplayObject> _part;
};

// A step of the training, with everything that its triggers can do.
struct Scene {
    Context& context;
    // The overlay holds the same object. So arrowRotation, arrowPosition and part, which the
    // triggers set after the overlay has been made, still reach it.
    const std::shared_ptr<FTEStepVO> step;
    // Members are initialized in the order of their declaration, so this one must stay below
    // `context`.
    ViewController& views = context.get<ViewController>();

    void show();
    void clear();

    template <class T>
    T& get() {
        return context.get<T>();
    }
    template <class V>
    std::shared_ptr<V> opened() const {
        return views.getView<V>();
    }
    template <class V>
    void close() {
        if (auto view = opened<V>()) view->destroy();
    }
    void showOverlay();
    void showDialogue();
    void showPanels();
    void runTriggers();
    void lookAhead();

    void allowNext(bool allowed);
    void pointAt(const EntityPtr& entity, double size);
    void openWorld();
    void lookAt(Point place);
    void lookAt(const Entity* entity);
    void zoomOut(double width);
    void awaitAction(const EntityPtr& target = nullptr);
    void pauseBattle(bool pause);
    EntityPtr find(const std::function<bool(const Entity&)>& fits);
    EntityPtr fleet(bool own);
    EntityPtr building(const std::string& itemClass);
};

void Scene::show() {
    // Reserves the strip at the bottom for the guide; clear() sets it back to 0.
    application->FOOT = FTEDialogueView::STRIP_HEIGHT;
    showOverlay();
    showPanels();
    auto works = opened<EngineeringView>();
    if (works && step->currentStep() == TutorialStep::JOB) works->openDrawer("CodeString.Controls.Shipyard");
    // The lesson begins again after a lost connection. Its lists would then lack the unique modules of the old design.
    if (step->currentStep() == TutorialStep::SHIPYARD) context.presenter<IShipyardPresenter>()->clearDesign();
    showDialogue();
    runTriggers();
    lookAhead();
}

void Scene::clear() {
    close<FTEOverlayView>();
    close<FTEDialogueView>();
    application->FOOT = 0;
    // A story's dialogue has hidden the panels, and shows them when it closes.
    if (!opened<DialogueView>()) views.showPanels(true);
}

// Each step gets a new overlay, so settings such as openWorld, onRollOver or clickToContinue don't
// carry over from the step before.
void Scene::showOverlay() {
    close<FTEOverlayView>();
    const std::string& name = step->viewClass();
    auto screen = views.getView(name);
    // Opens the step's view if it isn't open yet. If none can be created, `screen` stays null and
    // the overlay gets no view.
    if (!screen && (screen = views.createView(name))) views.notify(screen);
    if (screen && screen->screenshotBlocker()) views.closeWindows();  // windows may cover the panel
    showView<FTEOverlayView>([&](auto& view) {
        view.step = step;
        view.view = screen;
        // Captures the controller and not this Scene, which is a local variable of execute() and
        // gone by the time the overlay calls back.
        view.onMissing = [&training = get<FTEController>()] { training.missTarget(); };
    });
}

// Lets the guide say the step's line, in the dialogue that is already open if there is one. At the
// end it decides whether a click anywhere or the Next button continues: a step that points at
// something waits for that instead, except TRAYS. Triggers run later and may overrule this.
void Scene::showDialogue() {
    // by MoodEnum
    constexpr const char* FACES[] = {"ZIDO_new.png", "ZIDO_Flirty.png", "ZIDO_Smile.png", "ZIDO_Surprised.png"};
    constexpr unsigned GOLD = 0xFFB128;
    const std::string line = step->dialog();
    auto dialogue = opened<FTEDialogueView>();
    // A silent step doesn't open a dialogue, and then leaves the overlay's clickToContinue as it
    // is. If a dialogue is open, it still gets the new face and progress, without a text.
    if (!dialogue && line.empty()) return;
    auto info = make<MissionInfoVO>();
    if (!line.empty()) {
        info->addDialog(line);
        info->addTitle(step->titleText(), GOLD);
    }
    // The mood is used as an index, so FACES needs an entry for each value of MoodEnum, in the
    // same order.
    const std::string face = FACES[int(step->mood())];
    info->addImages(face, face, face);
    info->currentProgress = step->currentStep();
    info->progressRequired = step->totalSteps();
    if (dialogue)
        dialogue->tell(info, step->voiceOver());
    else
        showView<FTEDialogueView>([&](auto& view) { view.tell(info, step->voiceOver()); });
    // the step TRAYS only explains what it points at
    allowNext(!step->points() || step->currentStep() == TutorialStep::TRAYS);
}

void Scene::showPanels() {
    if (opened<DialogueView>()) return;  // it has hidden the panels, and shows them when it closes
    for (const auto& view : views.currentViews()) {
        // typeid of a reference to a polymorphic object gives the object's real class, which the
        // table is searched for.
        const View& one = *view;
        auto panel = std::ranges::find(PANELS, std::type_index(typeid(one)), &Panel::type);
        if (panel != std::end(PANELS)) view->setVisible(panel->shown(step->currentStep()));
    }
}

// Switches both ways to go on, the click on the overlay and the Next button, so that they agree.
// It acts on open views, hence show() opens them before the triggers run.
void Scene::allowNext(bool allowed) {
    if (auto overlay = opened<FTEOverlayView>()) overlay->clickToContinue = allowed;
    if (auto dialogue = opened<FTEDialogueView>()) dialogue->setNextButtonEnabled(allowed);
}

// If the next step has no text, the guide is already speaking of its object. So that object takes clicks now: the first
// one counts.
void Scene::lookAhead() {
    const auto overlay = opened<FTEOverlayView>();
    // Looks ahead only if a click continues this step. For example, step A has a text and no
    // target, and step B has no text but points at a button: while A is shown, the overlay already
    // takes B's button as its target.
    const auto next = overlay && overlay->clickToContinue ? step->next() : nullptr;
    if (!next || !next->dialog().empty()) return;
    overlay->openWorld = next->trigger().find(OPEN_WORLD) != std::string::npos;
    if (!next->points()) return;
    overlay->step = next;
    // Unlike showOverlay(), this doesn't open the view, so it is null if the next step's view
    // isn't on the screen yet.
    overlay->view = views.getView(next->viewClass());
}

void Scene::lookAt(Point place) {
    constexpr double SECONDS = 0.5;
    // Without a world on the screen there is no such system, and the view stays where it is.
    auto hand = get<Game>().getSystem<InteractSystem>();
    if (hand) hand->moveToLocation(place.x, place.y, SECONDS);
}

void Scene::lookAt(const Entity* entity) {
    if (entity) lookAt(placeOf(*entity));
}

// Zooms out until this width (in world units) and a margin fit on the screen.
void Scene::zoomOut(double width) {
    constexpr double SIDES = 400, LEAST = 0.5;
    auto& scene = get<SceneModel>();
    // On a stage 1200 wide, a width of 2000 gives 1200 / 2400 = 0.5. A width of 5000 would give
    // about 0.22 and is raised to 0.5, so not everything fits then.
    const double zoom = std::max(LEAST, stage().width() / (width + SIDES));
    // The view is never zoomed in here: if it already shows enough, it stays as it is.
    if (zoom >= scene.zoom()) return;
    // The model must know the new zoom, as squareAround() calculates with it; the signal passes
    // the change on.
    scene.setZoom(zoom);
    get<InteractSignal>().zoom(zoom);
}

// Makes the player's next action in the world continue the training: any action, or only a click on the target.
void Scene::awaitAction(const EntityPtr& target) {
    if (auto hand = get<Game>().getSystem<InteractSystem>()) hand->setInFTE(target);
}

// Returns a square of the stage, with its middle on the entity; nothing if the entity has left the world.
std::optional<Rectangle> squareAround(Context& context, const std::string& id, double size) {
    // The entity is looked up by its id at each call, so one that has been removed is noticed and
    // not kept alive by the overlay.
    const auto entity = context.get<Game>().getEntity(id);
    if (!entity) return {};
    const Point at = placeOf(*entity);
    const auto& scene = context.get<SceneModel>();
    const Rectangle& view = scene.viewArea();
    // With the entity at (500, 300), the view's corner at (100, 100), zoom 0.5 and size 100, the
    // square begins at (400 * 0.5 - 50, 200 * 0.5 - 50) = (150, 50). The size is in units of the
    // stage and doesn't change with the zoom.
    return Rectangle{(at.x - view.x) * scene.zoom() - size / 2, (at.y - view.y) * scene.zoom() - size / 2, size, size};
}

// Moves the view to the entity, makes it glow, and waits for a click on it. It takes clicks while the view still moves,
// too. Without an entity, the overlay has no target: see there.
void Scene::pointAt(const EntityPtr& entity, double size) {
    allowNext(false);
    auto overlay = opened<FTEOverlayView>();
    if (overlay) {
        step->arrowRotation = 180;
        // A function and not a fixed rectangle, because the entity and the view may move while the
        // step is shown. It copies what it needs, since this Scene won't exist any more when the
        // overlay asks.
        overlay->place = [&context = context, id = entity ? entity->id : "", size] {
            return squareAround(context, id, size);
        };
    }
    if (!entity) return;
    lookAt(entity.get());
    *highlight = make<EntityGlow>(*entity);
    awaitAction(entity);
}

// Lets the player click anywhere in the world. These clicks don't continue the training, unless another trigger of the
// step has called awaitAction().
void Scene::openWorld() {
    allowNext(false);
    if (auto overlay = opened<FTEOverlayView>()) overlay->openWorld = true;
}

void Scene::pauseBattle(bool pause) {
    get<ServerController>().send(&BattlePauseRequest::pause, pause);
}

// Returns the first match among the entities that have an AnimationNode, or null. Some of the
// conditions passed here dereference the entity's Detail without a check, so these entities must
// have one.
EntityPtr Scene::find(const std::function<bool(const Entity&)>& fits) {
    auto& nodes = *get<Game>().getNodeList<AnimationNode>();
    for (AnimationNode& node : nodes)
        if (fits(*node.entity)) return node.entity;
    return nullptr;
}

// Finds a ship by its mark, Owned or Enemy; a ship with neither is not found. Null if there is
// none, which the callers must expect.
EntityPtr Scene::fleet(bool own) {
    return find([&](const Entity& one) {
        return one.get<Detail>()->category == CategoryEnum::SHIP && (own ? one.has<Owned>() : one.has<Enemy>());
    });
}

// Null in two cases: the player has no such building, or it has no entity in the world that is on
// the screen.
EntityPtr Scene::building(const std::string& itemClass) {
    auto record = get<StarbaseModel>().getBuildingByClass(itemClass);
    return record ? get<Game>().getEntity(record->id) : nullptr;
}

// The longer triggers of the table below.

void checkFleetInBattle(Scene& scene, const Arguments&) {
    const auto& fleets = scene.get<FleetModel>().fleets();
    // If a fleet is already fighting, the step stays as showDialogue() left it. Otherwise the
    // player can't click it away.
    if (std::ranges::any_of(fleets, [](auto& fleet) { return fleet->inBattle; })) return;
    scene.allowNext(false);
    scene.get<GameController>().inFTE = true;
}

void centerOnFleets(Scene& scene, const Arguments&) {
    auto own = scene.fleet(true), enemy = scene.fleet(false);
    if (!own || !enemy) return;
    const Point one = own->get<Position>()->point(), other = enemy->get<Position>()->point();
    // Only the horizontal distance counts. For fleets at x = 1000 and x = 3000, a width of 2000
    // must fit, and the view moves to x = 2000.
    scene.zoomOut(std::abs(one.x - other.x));
    scene.lookAt((one + other) * 0.5);
}

void moveToFleet(Scene& scene, const Arguments&) {
    const auto fleet = scene.fleet(true);
    auto hand = scene.get<Game>().getSystem<SectorInteractSystem>();
    // Outside a sector, the view just glides to the player's ship, if there is one. In a sector,
    // the fleet is selected; if it has no entity there, the view jumps to the coordinates of the
    // first fleet that is not in a dock.
    if (!hand) return scene.lookAt(fleet.get());
    if (fleet) return hand->selectEntity(fleet);
    const auto& fleets = scene.get<FleetModel>().fleets();
    auto out = std::ranges::find_if(fleets, [](auto& one) { return !one->sector().empty(); });
    if (out != fleets.end()) hand->jumpToLocation((*out)->sectorLocationX, (*out)->sectorLocationY);
}

void selectFleet(Scene& scene, const Arguments&) {
    auto fleet = scene.fleet(true);
    auto hand = scene.get<Game>().getSystem<SectorInteractSystem>();
    if (fleet && hand) hand->selectInPlace(fleet);  // otherwise the first click would only select it
    scene.pointAt(fleet, 100);
}

void selectBase(Scene& scene, const Arguments&) {
    auto isBase = [](const Entity& one) {
        return one.has<Owned>() && one.get<Detail>()->category == CategoryEnum::SECTOR;
    };
    scene.pointAt(scene.find(isBase), 100);
}

void pointToBuilding(Scene& scene, const Arguments& what) {
    const auto building = scene.building(what.at(0));
    if (!building) return;
    scene.lookAt(building.get());
    // lookAt() brings the building to the middle of the screen, so the arrow can stand there
    // without following it. Unlike selectBuilding, this trigger doesn't wait for a click on the
    // building.
    scene.step->arrowPosition = stage().extent().center();
    scene.step->arrowRotation = 180;
}

void selectContextMenu(Scene& scene, const Arguments&) {
    auto menu = scene.opened<ContextMenu>();
    if (!menu) return;
    // Otherwise the menu would close as soon as the mouse leaves it, and the step would lose its
    // target. The controller gets the menu so that it can be closed later.
    menu->destroyOnRollout = false;
    scene.get<FTEController>().closeContext = menu;
}

void selectShipSlot(Scene& scene, const Arguments& what) {
    // With one argument, the slot becomes the step's target and the player must click it. With a
    // second one, whatever its value, the slot only glows and Next works.
    const bool onlyShown = what.size() > 1;  // the slot glows, but no click is needed
    scene.allowNext(onlyShown);
    auto overlay = scene.opened<FTEOverlayView>();
    auto slot = onlyShown && overlay && overlay->view ? partOf(*overlay->view, what[0]) : nullptr;
    if (slot) *highlight = make<PartGlow>(shared(*slot));
    if (onlyShown) return;
    scene.step->part = what.at(0);
    scene.step->arrowRotation = 90;
}

// Knows two names, and does nothing for another name or if the view concerned is closed.
void highlightUI(Scene& scene, const Arguments& what) {
    if (auto end = what.at(0) == "lootHolder" ? scene.opened<BattleEndView>() : nullptr)
        *highlight = make<PartGlow>(end->lootHolder());
    if (auto player = what.at(0) == "HardCurrency" ? scene.opened<PlayerView>() : nullptr)
        *highlight = make<PulseScaleEffect>(player->premiumBg(), 1.7, 0.4);
}

void toastImage(Scene& scene, const Arguments& what) {
    ToastEvent toast(ToastEnum::FTE_REWARD);
    toast.picture = what.at(0);
    // The text is optional: the first argument is the picture, the second the line below it.
    if (what.size() > 1) toast.strings = {what[1]};
    scene.context.events.dispatch(toast);
}

void openWorld(Scene& scene, const Arguments&) {
    scene.openWorld();
    scene.step->arrowRotation = 90;
    // An empty rectangle in the middle, for the arrow alone. It is calculated at each call, so it
    // stays in the middle if the stage changes its size.
    if (auto overlay = scene.opened<FTEOverlayView>())
        overlay->place = [] { return Rectangle{stage().width() / 2, stage().height() / 2, 0, 0}; };
}

struct Trigger {
    std::string_view name;
    void (*run)(Scene&, const Arguments&);
};
// Found by name, so the order is free. The entries are plain function pointers: a lambda here
// can't capture anything and gets all it needs from the Scene and the arguments.
constexpr Trigger TRIGGERS[] = {
    // Guide and overlay.
    {"showTipModal",
     [](Scene& scene, const Arguments&) {
         showView<FTETipView>();
         scene.get<SoundController>().playSound("sounds/vo/fte/FTE_001.mp3", 0.5);
     }},
    {"hideDialogue",
     [](Scene& scene, const Arguments&) {
         // Turns off the overlay's click as well, so something other than a click on Next or on
         // the overlay has to continue the training.
         scene.allowNext(false);
         scene.close<FTEDialogueView>();
     }},
    {"hideOverlay", [](Scene& scene, const Arguments&) { scene.close<FTEOverlayView>(); }},
    {"disableNext", [](Scene& scene, const Arguments&) { scene.allowNext(false); }},
    {"disableHUD",
     [](Scene& scene, const Arguments&) { scene.context.presenter<IUIPresenter>()->setHudEnabled(false); }},
    {"enableHUD", [](Scene& scene, const Arguments&) { scene.context.presenter<IUIPresenter>()->setHudEnabled(true); }},
    {"rolloverTrigger",
     [](Scene& scene, const Arguments&) {
         if (auto overlay = scene.opened<FTEOverlayView>()) overlay->onRollOver = true;
     }},

    {"ignoreStoreOffset", [](Scene&, const Arguments&) {}},  // not needed: a row is found where it is visible

    // Triggers that show the next step, or determine which event or action of the player shows it.
    {"forceNextStep", [](Scene& scene, const Arguments&) { scene.get<FTEController>().nextStep(); }},
    {"progressOnStateChange",
     [](Scene& scene, const Arguments&) { scene.get<FTEController>().progressStepOnStateChange = true; }},
    {"checkForMission",
     [](Scene& scene, const Arguments&) {
         const auto& mission = scene.get<MissionModel>().currentMission();
         // The mission may have become the current one before this step was shown. Then there is
         // nothing left to wait for.
         if (mission && scene.step->waitsFor(mission->name())) scene.get<FTEController>().nextStep();
     }},
    {"forceMissionComplete",
     [](Scene& scene, const Arguments&) {
         if (const auto& mission = scene.get<MissionModel>().currentMission())
             scene.get<TransactionController>().missionStepRequest(mission->name(), 1);
     }},
    {"checkFleetInBattle", checkFleetInBattle},
    {"notifyOnBattleEnd",
     [](Scene& scene, const Arguments&) {
         // The battle may be over before this step begins; waiting for its end would then hold up
         // the training.
         if (scene.get<BattleModel>().finished) return scene.get<FTEController>().nextStep();
         scene.get<GameController>().inFTE = true;
     }},
    {"pressWASD",  // a click on a ship counts, too
     [](Scene& scene, const Arguments&) {
         scene.awaitAction();
         scene.openWorld();
     }},
    {"waitForMove",
     [](Scene& scene, const Arguments&) {
         scene.awaitAction();
         if (auto hand = scene.get<Game>().getSystem<BattleInteractSystem>()) hand->toggleFTEProgressOnMove();
     }},
    {"placeBuilding",
     [](Scene& scene, const Arguments&) {
         scene.awaitAction();
         scene.close<FTEOverlayView>();
     }},

    // The world.
    {"centerOnFleets", centerOnFleets},
    {"moveToFleet", moveToFleet},
    {"moveToEnemyFleet", [](Scene& scene, const Arguments&) { scene.lookAt(scene.fleet(false).get()); }},
    {"followFleet",
     [](Scene& scene, const Arguments&) {
         if (auto hand = scene.get<Game>().getSystem<InteractSystem>()) hand->followEntity(scene.fleet(true));
         scene.awaitAction();  // keeps the player from dragging the view away
     }},
    {"selectFleet", selectFleet},
    {"selectEnemyFleet", [](Scene& scene, const Arguments&) { scene.pointAt(scene.fleet(false), 100); }},
    {"selectBase", selectBase},
    {"centerOnTransgate",
     [](Scene& scene, const Arguments&) {
         auto gate = scene.find([](const Entity& one) { return one.get<Detail>()->isGate(); });
         scene.pointAt(gate, 100);
     }},
    {"pointToBuilding", pointToBuilding},
    {"selectBuilding", [](Scene& scene, const Arguments& what) { scene.pointAt(scene.building(what.at(0)), 200); }},
    {OPEN_WORLD, openWorld},
    {"pauseBattle", [](Scene& scene, const Arguments&) { scene.pauseBattle(true); }},
    {"unpauseBattle", [](Scene& scene, const Arguments&) { scene.pauseBattle(false); }},

    // Windows and panels.
    {"closeView",
     [](Scene& scene, const Arguments& what) {
         if (auto view = scene.views.getView(what.at(0))) view->destroy();
     }},
    {"selectContextMenu", selectContextMenu},
    {"selectShipSlot", selectShipSlot},
    {"highlightUI", highlightUI},

    // Notices and music.
    {"toastImage", toastImage},
    {"killToast", [](Scene& scene, const Arguments&) { scene.get<ToastController>().killCurrentToast(); }},
    {"playThemeMusic", [](Scene& scene, const Arguments&) { scene.get<FTEController>().playMusic(); }},
};

// A trigger that continues the training shows the next step at once, before the remaining triggers of this step run.
void Scene::runTriggers() {
    for (const std::string& item : StringUtil::split(std::string(step->trigger()))) {
        // For example, "closeView|ChatView" becomes {"closeView", "ChatView"}. The name is removed
        // after the search, so that what.at(0) is the first argument in the trigger's function;
        // at() throws if a required argument is missing.
        Arguments what = StringUtil::split(item, '|');
        auto trigger = std::ranges::find(TRIGGERS, what[0], &Trigger::name);
        // A misspelt name stops the step here, after the triggers before it have already run.
        if (trigger == std::end(TRIGGERS)) throw Error(2202, "No such FTE command: " + item);
        what.erase(what.begin());
        trigger->run(*this, what);
    }
}

}  // namespace

// The old glow goes first, since the triggers of the new step may set another one. An event of
// another type than FTE_STEP ends the training and doesn't use the step.
void FTECommand::execute(FTEEvent& event) {
    constexpr int LEARNT = 2;
    *highlight = nullptr;
    Scene scene{context, event.step};
    if (event.type == FTEEvent::FTE_STEP) return scene.show();
    ExternalInterfaceAPI::popPixel(LEARNT);
    scene.clear();
    playMusic(context);
}
