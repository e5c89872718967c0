/*
 * Draws the mini map with icons for entities, and the clock, battery and buttons around it. The
 * presenter's signals add and remove single icons in _shown, while onStateChange() rebuilds the
 * whole set for a new place. Positions and zoom aren't stored here: placeIcons() asks the
 * presenter for them on scrolling and on a timer. Pointer input goes the other way: press(),
 * drag() and release() share _dragged and _pressed and pass movements to the presenter, which
 * decides what the map shows.
 */
#include "ui/hud/MiniMapView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Application.h"
#include "Place.h"
#include "base/Clock.h"
#include "base/Loop.h"
#include "base/Numbers.h"
#include "enum/CategoryEnum.h"
#include "enum/ToastEnum.h"
#include "enum/TypeEnum.h"
#include "event/StateEvent.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/PrototypeModel.h"
#include "orv/Entity.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "presenter/shared/IUIPresenter.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "ui/hud/BookmarksView.h"
#include "ui/modal/settings/SettingsView.h"
#include "util/StringUtil.h"

namespace {

constexpr double MAP_SIZE = 154;      // width and height
// Must stay MAP_CORNER plus half of MAP_SIZE: 7 + 77 = 84 and 29 + 77 = 106. The pointer area and
// the zoom handle are built around this point, the icons from the corner.
constexpr Point MAP_MIDDLE{84, 106};  // in the panel's coordinates, as MAP_CORNER
constexpr double MAP_RADIUS = 80;     // beyond it, the map doesn't react to the pointer
constexpr Point MAP_CORNER{7, 29};
constexpr double ICON_LEAST = 0.5, ICON_MOST = 1.5;
constexpr double DEGREE = std::numbers::pi / 180;
// As y grows downwards, zoom 0 (45 degrees) lies at the lower right, 0.5 (90) at the bottom and 1
// (135) at the lower left.
constexpr double FROM = 45, RANGE = 90;  // the zoom handle's angle at zoom 0, and the range of its angles, in degrees

// Null means that the entity gets no icon; add() relies on this to filter what the presenter
// reports.
const char* artOf(const Detail& detail) {
    if (detail.category == CategoryEnum::SHIP) return "MiniMapFleetIconBMD";
    const bool inBattle = isInBattle() || isEnteringBattle();
    // in battles, the command center's icon stands for the whole base
    if (inBattle && detail.type() == TypeEnum::COMMAND_CENTER) return "MiniMapBaseIconBMD";
    // The command center is tested before this line, because from here on only sector objects get
    // an icon.
    if (detail.category != CategoryEnum::SECTOR) return nullptr;
    if (detail.isGate()) return "SectorFleetTransgateIconBMD";
    // A wreck of the excepted type falls through to the base icon, like sector objects that are
    // neither gate nor wreck.
    if (detail.isWreck() && detail.type() != TypeEnum::DERELICT_CASTOVAR) return "MiniMapCargoIconBMP";
    return "MiniMapBaseIconBMD";
}

}  // namespace

// init() already uses both presenters, so both have to be in place before it runs.
void MiniMapView::inject(Context& context) {
    HudView::inject(context);
    hold(context, _uiPresenter);
}

void MiniMapView::init() {
    image("MinimapBMD", {});
    _time = label(Look::DEFAULT.of(15).in(0xD1E5F7), {30, 3, 108, 21});
    _coordinates = label(Look::DEFAULT.of(13).in(0xD1E5F7), {6, 192, 158, 18});
    buildBattery();
    buildMap();
    buildButtons();
    _travelButtons = addChild(make<Widget>());

    _presenter->setMiniMapWidth(MAP_SIZE);
    _presenter->addToMiniMapSignal().add(on<&MiniMapView::add>(this));
    _presenter->removeFromMiniMapSignal().add(on<&MiniMapView::remove>(this));
    _presenter->scrollMiniMapSignal().add(on<&MiniMapView::placeIcons>(this));
    _presenter->clearMiniMapSignal().add(on<&MiniMapView::clear>(this));
    _presenter->addListenerToUpdateMission(on<&MiniMapView::showMission>(this));
    _presenter->addBattleListener(on<&MiniMapView::showSimulation>(this));
    _uiPresenter->addOnPlayerVOAddedListener(on<&MiniMapView::colorIcons>(this));
    constexpr auto UPDATE_TIME = 200ms;  // ships move even while the view rests
    _timer = make<Timer>(UPDATE_TIME);
    _timer->tick.add(on<&MiniMapView::placeIcons>(this));
    _timer->tick.add(on<&MiniMapView::showTime>(this));
    _timer->start();
    // Shown once by hand, or the label would stay blank until the first tick.
    showTime();
    stage().resize.add(on<&MiniMapView::showFullScreen>(this));
    showFullScreen();
    // The view may be created when a state has already begun, so the present one is applied here.
    // This has to follow the build methods, since onStateChange() uses the buttons, labels and
    // icon layers they create.
    onStateChange(application->STATE);
    // Keeps the panel 12 units from the right edge, 208 being the width of the travel buttons, but
    // never further left than 1060. At scale 1, a width of 1920 gives 1700, while 1200 would give
    // 980 and is raised to 1060.
    pin([](double width, double, double scale) {
        return Point{std::max(1060 * scale, width - (12 + 208) * scale), 11 * scale};
    });
}

// The battery is only shown on devices that report one.
void MiniMapView::buildBattery() {
    _battery = addChild(make<Widget>(), 10, 3);
    _battery->image("BatteryBMD", {});
    _charge = _battery->addChild(make<Container>(), 3, 5);
    _charging = _battery->image("ChargingBatteryBMD", {});
    _battery->setVisible(false);
    application->onBatteryChargeChanged.add(on<&MiniMapView::updateBatteryLife>(this));
    // NaN means that no charge is known. A known one is shown right away, since the signal only
    // tells of later changes.
    if (!std::isnan(application->batteryLife)) updateBatteryLife(application->isCharging, application->batteryLife);
}

void MiniMapView::updateBatteryLife(bool charging, double level) {
    constexpr double WIDTH = 11, HEIGHT = 15;
    // The bar grows from the bottom: a level of 0.5 gives round(7.5) = 8 pixels, drawn from y = 7
    // down to 15. The clamp keeps odd levels within the battery's outline.
    const double full = std::round(HEIGHT * std::clamp(level, 0.0, 1.0));
    _battery->setVisible(true);
    _charging->setVisible(charging);
    _charge->drawing().clear().fill(colorOfPart(level)).rectangle(0, HEIGHT - full, WIDTH, full);
}

void MiniMapView::buildMap() {
    _icons = addChild(make<Container>(), MAP_CORNER.x, MAP_CORNER.y);
    _icons->addChild(Library::symbol("MiniMapTargetMC"));
    // Later children cover earlier ones, so the order of _layers is the drawing order: the target
    // lies below all icons, and the last layer is on top. add() picks the layers by index.
    for (auto& layer : _layers) layer = _icons->addChild(make<Container>());
    auto mask = Library::symbol("MiniMapMaskMC");
    mask->move(MAP_CORNER);
    _icons->setMask(mask);
    _mapArea = addChild(make<Widget>(), MAP_MIDDLE.x, MAP_MIDDLE.y);
    // An invisible disc that gives the widget a round shape to take the pointer, so the corners of
    // the square map don't react.
    _mapArea->drawing().fill(0, 0).circle(0, 0, MAP_RADIUS);
    _mapArea->repeats = true;  // a second click is meant, too: after the first one the map shows another place there
    _mapArea->mouseDown.add(on<&MiniMapView::press>(this));
    _mapArea->mouseWheel.add(on<&MiniMapView::wheel>(this));
    _mapArea->rollOut.add(on<&MiniMapView::leaveMap>(this));
    _zoom = addChild(make<Widget>(), MAP_MIDDLE.x, MAP_MIDDLE.y);
    auto handle = _zoom->image("ZoomHandleBMD", {});
    // The handle sits on the rim, off the origin of _zoom, which is the map's middle. Rotating
    // _zoom therefore carries the handle around the rim.
    handle->move(MAP_RADIUS - handle->width() / 2, -handle->height() / 2);
    _zoom->handCursor = true;
    _zoom->mouseDown.add(on<&MiniMapView::grabZoom>(this));
    // Movement and release are heard on the stage, not on the map or the handle, because the
    // pointer may leave either of them while the button is held.
    stage().mouseMove.add(on<&MiniMapView::drag>(this));
    stage().mouseUp.add(on<&MiniMapView::release>(this));
}

void MiniMapView::buildButtons() {
    constexpr double X = 171, Y = 12, STEP = 37, MARGIN = 4;
    for (int row = 0; row < 5; ++row) image("IconCircleBMD", {X, Y + STEP * row, 0, 0});
    auto round = [&](int row, const char* skin, const char* hint, Action action) {
        auto icon = button(skin, {X + MARGIN, Y + MARGIN + STEP * row, 0, 0}, "", std::move(action));
        tooltip(*icon, [hint] { return Localization::getString(hint); });
        return icon;
    };
    _bookmarks = round(0, ButtonEnum::ICON_BOOKMARKS, "CodeString.Bookmarks.Title", [this] {
        if (!_presenter->inFTE()) showView<BookmarksView>();
    });
    _find = round(1, ButtonEnum::ICON_FIND, "CodeString.Controls.FindBase", [this] { _presenter->findBase(); });
    _mission = round(2, ButtonEnum::ICON_MISSION, "CodeString.Controls.GotoMission", [this] {
        // An empty answer means there is nothing to tell the player; any other text is shown as a
        // toast.
        const std::string hint = _presenter->moveToMissionTarget();
        if (!hint.empty()) showToast(ToastEnum::WRONG, nullptr, {hint});
    });
    tooltip(*_mission, [] {  // at the base, also names the button that leads to the map: only there this one works
        const std::string text = Localization::getString("CodeString.Controls.GotoMission");
        return isInStarbase() ? text + " (" + Localization::getString("CodeString.Controls.ViewMap") + ")" : text;
    });
    round(3, ButtonEnum::ICON_SETTINGS, "CodeString.Controls.Settings", [this] {
        if (!_presenter->inFTE()) showView<SettingsView>();
    });
    // Both buttons share row 4 and the same action; showFullScreen() leaves just one of them
    // visible.
    auto toggle = [this] { _uiPresenter->toggleFullScreen(); };
    _maximize = round(4, ButtonEnum::ICON_MAXIMIZE, "CodeString.Controls.FullScreen", toggle);
    _minimize = round(4, ButtonEnum::ICON_MINIMIZE, "CodeString.Controls.Minimize", toggle);
}

void MiniMapView::showFullScreen() {
    _maximize->setVisible(!_uiPresenter->isFullScreen());
    _minimize->setVisible(_uiPresenter->isFullScreen());
}

void MiniMapView::onStateChange(const std::string& state) {
    // During cleanup the old picture simply stays; the next real state replaces it.
    if (StateEvent::isCleanup(state)) return;
    const bool inSector = state == StateEvent::GAME_SECTOR;
    // Everything is removed before it is added again: add() skips ids it already knows, so an old
    // icon would keep the picture chosen for the former state, and artOf() depends on whether a
    // battle is on.
    clear();
    for (const auto& entity : _presenter->getEntities()) add(*entity);
    _bookmarks->setEnabled(state != StateEvent::GAME_BATTLE);
    _find->setEnabled(inSector);
    _coordinates->setVisible(inSector);
    _coordinates->setPlain("");  // the old coordinates are from another sector; new ones come when the pointer moves
    if (inSector) {
        _presenter->addListenerOnCoordsUpdate(on<&MiniMapView::showCoordinates>(this));
        _presenter->addSelectionChangeListener(on<&MiniMapView::colorIcons>(this));
    }
    showMission();
    showTravelButtons();
    placeIcons();
}

void MiniMapView::showMission() {
    auto mission = _presenter->currentMission();
    // Without a mission, or with a completed one, there is no target to go to.
    _mission->setEnabled(isInSector() && mission && !mission->complete());
}

// Creates the buttons that lead away from the current place. In a battle: to the sector or the base, or the retreat.
void MiniMapView::showTravelButtons() {
    constexpr double WIDTH = 208, HEIGHT = 30, FIRST = 215, STEP = 33;
    _travelButtons->removeChildren();
    double y = FIRST;
    auto way = [&](const char* skin, const char* key, Action action) {
        auto button = _travelButtons->button(skin, {0, y, WIDTH, HEIGHT}, key, std::move(action));
        y += STEP;
        return button;
    };
    auto toSector = [this] { _presenter->showSector(); };
    if (isInBattle()) {
        const bool retreats = _presenter->showRetreat(), mission = _presenter->isMissionBattle();
        // Without a retreat there is only the way out; with one, an ordinary battle offers both,
        // and a mission battle only the retreat. The way out calls showSector() under either
        // caption; leavesForBase() only picks the text here.
        if (!mission || !retreats)
            way(ButtonEnum::RED_A,
                _presenter->leavesForBase() ? "CodeString.Controls.ViewBase" : "CodeString.Controls.ViewMap", toSector);
        if (retreats) way(ButtonEnum::RED_A, "CodeString.Controls.Retreat", [this] { _presenter->retreat(); });
        return;
    }
    if (isInStarbase())
        way(ButtonEnum::BLUE_A, "CodeString.Controls.ViewMap", toSector);
    else
        way(ButtonEnum::BLUE_A, "CodeString.Controls.ViewBase", [this] { _presenter->enterStarbase(); });
    // Created even when no simulation runs, so that showSimulation() can switch it later without a
    // rebuild. As the last in the column, it leaves no gap while hidden.
    _simulation = way(ButtonEnum::RED_A, "CodeString.Controls.EnterInstancedMission",
                      [this] { _presenter->enterInstancedMission(); });
    showSimulation();
}

void MiniMapView::showSimulation() {
    // Null until the buttons have been built outside a battle, but the battle listener may call
    // this earlier.
    if (_simulation) _simulation->setVisible(_presenter->isInInstancedMission());
}

void MiniMapView::showTime() {
    _time->setPlain(StringUtil::clock(Clock::epoch()));
}

// Shows the position under the pointer, divided by 100 as in bookmarks and in the chat.
void MiniMapView::showCoordinates(double x, double y) {
    constexpr double UNIT = 100;
    // For example, x = 12345 and y = 6720 end the text with "123x67".
    _coordinates->setPlain(Localization::getString(_presenter->sectorName()) + " " +
                           Localization::getString(_presenter->sectorEnum()) + " - " + std::to_string(toInt(x / UNIT)) +
                           "x" + std::to_string(toInt(y / UNIT)));
}

// Gates have no owner: their colour is that of the faction in the name of their type. The player's own objects are
// bright, and also the bases of other factions that the selected fleet may attack.
std::uint32_t MiniMapView::colorOf(const Entity& entity) const {
    // The entity must have a Detail; add() lets no other into _shown.
    const Detail& detail = *entity.get<Detail>();
    constexpr std::string_view GATE = "Transgate";  // a gate's type continues with its faction
    // Returns before the owner is looked up. The type has to begin with GATE, whose nine letters
    // are cut off to leave the faction.
    if (detail.isGate()) return AllegianceUtil::getFactionColor(detail.type().substr(GATE.size()));
    bool bright = detail.ownerID == currentUser().id;
    // May be null while the owner's data hasn't arrived; the base then stays dull until
    // colorIcons() runs again for the added player.
    auto owner = _presenter->getPlayer(detail.ownerID);
    if (detail.isBase() && owner && !owner->isNPC && owner->faction != currentUser().faction)
        bright = Requirements::toAttackBase(_presenter->focusedFleetRating(), detail.baseLevel) == Hindrance::NONE;
    return AllegianceUtil::instance().getMapColor(entity, bright);
}

void MiniMapView::add(Entity& entity) {
    const Detail* detail = entity.get<Detail>();
    const char* art = detail ? artOf(*detail) : nullptr;
    // The same entity can come from both onStateChange() and the presenter's signal. A second icon
    // would overwrite the entry in _shown, and the first would stay on its layer with nothing left
    // to remove it by.
    if (!art || _shown.contains(entity.id)) return;
    // Indexes into _layers, from bottom to top, so the player's own ships are never covered by
    // other icons.
    enum { THINGS, OTHER_SHIPS, OWN_SHIPS };
    const int ships = entity.has<Owned>() ? OWN_SHIPS : OTHER_SHIPS;
    const int layer = detail->category == CategoryEnum::SHIP ? ships : THINGS;
    auto& icon = _shown[entity.id] = _layers[layer]->addChild(make<Image>(Library::bitmap(art)));
    colorIcon(*icon, entity);
    placeIcon(*icon, entity);
}

void MiniMapView::remove(Entity& entity) {
    auto icon = _shown.find(entity.id);
    // Expected for entities that add() passed over because they have no icon.
    if (icon == _shown.end()) return;
    icon->second->removeFromParent();
    _shown.erase(icon);
}

void MiniMapView::clear() {
    // The layers hold the icons too, so emptying _shown alone would leave them on the map.
    for (auto& [id, icon] : _shown) icon->removeFromParent();
    _shown.clear();
}

void MiniMapView::colorIcons() {
    for (auto& [id, icon] : _shown)
        if (auto entity = _presenter->getEntity(id)) colorIcon(*icon, *entity);
}

void MiniMapView::colorIcon(Image& icon, const Entity& entity) {
    constexpr double SHADE = 0.025;  // share of the picture's own colours that remains visible
    icon.setColorTransform(SHADE, colorOf(entity));
}

void MiniMapView::placeIcon(Image& icon, const Entity& entity) {
    const Position& position = *entity.get<Position>();
    const Point at = _presenter->getIconPosition(MAP_SIZE, MAP_SIZE, position.point());
    // Icons follow the zoom only within limits, to stay readable: a zoom of 0.2 still gives 0.5,
    // and 2 gives 1.5.
    icon.setScale(std::clamp(_presenter->zoom(), ICON_LEAST, ICON_MOST));
    // The presenter's point is where the middle of the icon belongs, but move() places its corner.
    icon.move(at.x - icon.width() / 2, at.y - icon.height() / 2);
}

void MiniMapView::placeIcons() {
    for (auto& [id, icon] : _shown)
        if (auto entity = _presenter->getEntity(id)) placeIcon(*icon, *entity);
    // drag() computes the reverse of this formula, so the two must change together.
    _zoom->setRotation(_presenter->zoomPercent() * RANGE + FROM);
}

void MiniMapView::press(MouseEvent& event) {
    event.stop();
    // the press was meant for a button, such as a window's close button, that has just gone from here
    if (stage().clickStrays()) return;
    // Kept in stage coordinates, as drag() and release() compare it with the same kind.
    _pressed = event.global;
    _dragged = MAP;
    _presenter->mouseDown();
}

void MiniMapView::grabZoom(MouseEvent& event) {
    event.stop();
    _dragged = ZOOM;
}

void MiniMapView::drag(MouseEvent& event) {
    // Passes the whole way since the press, not the step since the last event. Dividing by the
    // scale turns stage pixels into map units: 10 pixels at scale 2 are 5 units.
    if (_dragged == MAP)
        _presenter->mouseMove((event.global.x - _pressed.x) / scaleX(), (event.global.y - _pressed.y) / scaleY());
    if (_dragged != ZOOM) return;
    const Point middle = toGlobal(MAP_MIDDLE);
    // Straight below the middle the angle is 90, which gives (90 - 45) / 90 = 0.5. The result
    // isn't limited here: straight to the right, angle 0 gives -0.5.
    const double angle = std::atan2(event.global.y - middle.y, event.global.x - middle.x) / DEGREE;
    _presenter->setZoomPercent((angle - FROM) / RANGE);
}

void MiniMapView::leaveMap() {
    // Ends a map drag at the rim, so that a later release elsewhere isn't taken for a click.
    // Dragging the zoom handle goes on outside.
    if (_dragged == MAP) _dragged = NOTHING;
}

// A click without dragging moves the view to the clicked place.
void MiniMapView::release(MouseEvent& event) {
    constexpr double CLICK = 3;
    // exchange() stands first so that every release ends the drag, whatever was held. The
    // distances on both axes are added: 2 + 1 is still a click, 2 + 2 is not.
    const bool clicked = std::exchange(_dragged, NOTHING) == MAP &&
                         std::abs(event.global.x - _pressed.x) + std::abs(event.global.y - _pressed.y) <= CLICK;
    if (!clicked) return;
    const Point onMap = toLocal(event.global) - MAP_CORNER;
    // Acts like dragging the clicked place to the middle: a click at x = 100 on the map gives 77 -
    // 100 = -23. The offset counts from the press that press() reported.
    _presenter->mouseMove(MAP_SIZE / 2 - onMap.x, MAP_SIZE / 2 - onMap.y);
}

void MiniMapView::wheel(MouseEvent& event) {
    event.stop();
    _presenter->mouseWheel(event.delta);
}
