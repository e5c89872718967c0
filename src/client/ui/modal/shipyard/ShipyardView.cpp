/*
 * Lets the player design and build a new ship, or refit an existing one if `_refit` is set.
 * `_ship` is the ship on display: the one being worked on, the refit copy or the saved design.
 * `_before` is the state with which the stat bars compare it. Edits go through change, which
 * alters `_ship` in place and calls refresh; transactions and resource changes call refresh too.
 * It chooses `_ship` anew and then redraws hull, slots, stats, costs and status from it, so the
 * widgets hold no state that must be kept in step by hand.
 */
#include "ui/modal/shipyard/ShipyardView.h"

#include <algorithm>

#include "enum/SlotComponentEnum.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Image.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/ProgressBar.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/shipyard/ComponentSelection.h"
#include "ui/modal/shipyard/RefitPlan.h"
#include "ui/modal/shipyard/ShipSchematicView.h"
#include "util/CommonFunctionUtil.h"
#include "util/PlayerText.h"
#include "util/StatCalcUtil.h"
#include "util/StringUtil.h"

namespace {

using Slot = SlotComponentEnum;

constexpr const char* STANDING_BY = "CodeString.Shipyard.StandingBy";
constexpr const char* LEAVES_FLEET = "CodeString.Shipyard.LeavesFleet";
constexpr const char* NO_EFFECT = "CodeString.Shipyard.NoEffect";
// Coordinates within the window: LEFT and RIGHT are where the two columns begin, ACTIONS is the
// height of the row with costs and buttons. The board ends at 24 + 515 = 539, which leaves a gap
// of 10 before RIGHT.
constexpr double LEFT = 24, RIGHT = 549, TOP = 58, ACTIONS = 547;
constexpr Rectangle BOARD = {LEFT, TOP + 26, 515, 314};

struct Stat {
    const char* name;
    double space;                              // additional space above the bar
    double (*value)(const ShipVO&) = nullptr;  // nullptr: StatCalcUtil computes the value by its name
};
// The order is that of the bars on screen. refresh pairs `_stats[i]` with `STATS[i]`, so addStats
// must create exactly one bar for each entry, in this order.
constexpr Stat STATS[] = {{"shipDps", 0, [](const ShipVO& ship) { return double(ship.shipDps()); }},
                          {"health", 0},
                          {"maxSpeed", 0},
                          {"rotationSpeed", 0},
                          {"accelerationTime", 0, [](const ShipVO& ship) { return ship.accelerationTime(); }},
                          {"profile", 8},
                          {"evasion", 0},
                          {"armor", 0},
                          {"masking", 0},
                          {"mapSpeed", 8},
                          {"loadSpeed", 0},
                          {"cargo", 0}};

double valueOf(const Stat& stat, const ShipVO& ship) {
    return stat.value ? stat.value(ship) : StatCalcUtil::entityStatCalc(ship, stat.name);
}

// Whether the refit changes the ship's name or a module. Emptying an empty slot doesn't count.
bool isChanged(const ShipVO& ship) {
    return ship.refitShipName != ship.shipName || std::ranges::any_of(ship.refitModules(), [&](auto& wish) {
               // A slot missing from the installed modules counts as holding null, so a wish for
               // null there equals the present state.
               auto installed = ship.modules().find(wish.first);
               return wish.second != (installed == ship.modules().end() ? nullptr : installed->second);
           });
}

// The first module that improves nothing aboard, such as a shield extender without a shield; null for none.
PrototypeVOPtr idleModule(const ShipVO& ship) {
    // The hull counts as a part as well, so a module that improves only the hull isn't reported as
    // idle.
    PrototypeList parts{ship.prototype()};
    for (const auto& fitted : ship.fitted()) parts.push_back(fitted.module);
    for (const auto& fitted : ship.fitted())
        if (!Requirements::helps(*fitted.module, parts)) return fitted.module;
    return nullptr;
}

// The column that lists the slots of this type: weapons, defence or technology.
int columnOf(const std::string& slotType) {
    if (slotType == Slot::SLOT_TYPE_TECH) return 2;
    // Types that aren't named in this function go to column 0.
    return slotType == Slot::SLOT_TYPE_DEFENSE || slotType == Slot::SLOT_TYPE_STRUCTURE ? 1 : 0;
}

}  // namespace

// Takes over the ship's present state. The changes that the player has chosen stay, except those that the yard has made
// already.
void ShipyardView::refitShip(const ShipVO& ship) {
    // Only the first call makes the copy and restores a plan kept from an earlier window. Later
    // calls update the same object, so pointers to it, such as `_ship`, remain valid.
    if (!_refit) {
        _refit = ship.clone();
        _refit->id = ship.id;
        _refit->built = true;
        if (auto plan = refitPlans->find(ship.id); plan != refitPlans->end()) {
            _refit->setRefitModules(plan->second.modules);
            _refit->refitShipName = plan->second.shipName;
        }
    }
    // Both wishes must be read before the lines below overwrite the name and clear the refit
    // modules.
    const bool renames = _refit->refitShipName != _refit->shipName;
    const SlotModules wishes = _refit->refitModules();
    _before = ship.clone();
    _before->built = true;
    // Without wishes, this copy is the ship as it really is. The stat bars, the price of a new
    // name and the refund for scrapping are all based on it.
    _before->setRefitModules({});
    _before->setNewShipName(ship.shipName);
    _refit->fleetOwner = ship.fleetOwner;
    _refit->shipName = ship.shipName;
    _refit->setCurrentHealth(ship.currentHealth());
    _refit->setModules(ship.modules());
    _refit->setRefitModules({});
    // Without a wish for another name, the copy follows the ship's name; keeping the old one would
    // look like a wish to change it back. If the player wished for B and the yard has just renamed
    // A to B, both names are now B and isChanged no longer counts it.
    _refit->setNewShipName(renames ? _refit->refitShipName : ship.shipName);
    // The wishes are applied again only now, on top of the modules that the ship has at present.
    for (auto& [slot, module] : wishes) _refit->equipRefitModule(module, slot);
}

void ShipyardView::init() {
    auto job = _presenter->shipyardTransaction();
    auto worked = _presenter->getBuildingShip();
    // A window opened without a ship while a refit is running turns into the window for that
    // refit. This has to come before addOrders, which picks the button texts by `_refit`.
    if (!_refit && worked && job->type == TransactionEvent::STARBASE_REFIT_SHIP) refitShip(*worked);

    window("CodeString.Shipyard.Title", 825, 598);
    // Returning here leaves an empty window. No listeners are registered yet, so refresh can't run
    // without the widgets that it needs.
    if (!_refit && !_presenter->savedShip()->prototype()) return;  // the player's faction has no hulls
    _statusKey = STANDING_BY;
    addPlan();
    addStats();
    addOrders();
    // Listeners come after the widgets, because refresh uses all of them.
    _presenter->addTransactionListener(on<&ShipyardView::refresh>(this));
    _presenter->addResourcesListener(on<&ShipyardView::refresh>(this));
    refresh();
}

void ShipyardView::addPlan() {
    panel({LEFT, TOP, BOARD.width, BOARD.height + 26}, "");
    auto board = image("ShipyardBGBMD", {BOARD.x + 1, BOARD.y, 0, 0});
    board->setScrollRect(Rectangle{13, 25, BOARD.width - 2, BOARD.height - 1});
    _hull = addChild(make<Container>());
    _plan = _hull->addChild(make<ImageComponent>(Rectangle()));
    _plan->setTint(0xA0ACB8);  // darker than the modules, which matter more here
    _nameButton = button(ButtonEnum::EDIT, {LEFT + 10, TOP + 1, 0, 0}, "", [this] { rename(); });
    // The box stays empty here, since showHull sets it on each refresh, depending on whether the
    // edit button is visible.
    _name = label(Look::H4.left(), {});
    _hullName = label(Look::H5.left(), {LEFT + 244, TOP, 110, 26});
    _hullButton = button(ButtonEnum::BLUE_A, {LEFT + BOARD.width - 150, TOP, 150, 26},
                         "CodeString.Shipyard.SelectHullBtn", [this] { chooseHull(); });
    // The names are not children of the hull, which is rotated by 90 degrees; here they stay
    // upright below the board.
    _names = addChild(make<Widget>(), LEFT, BOARD.bottom() + 6);
}

void ShipyardView::addStats() {
    auto stats = panel({RIGHT, TOP, 272, 438}, "CodeString.Shipyard.StatsHeading");
    for (double y = 7; const Stat& stat : STATS) {
        // Bars follow each other at intervals of 32, plus the additional space. The twelfth begins
        // at 7 + 11 * 32 + 8 + 8 = 375 and ends at 401, within the panel's 438.
        y += stat.space;
        _stats.push_back(stats->addChild(make<StatBar>(Rectangle{12, y, 248, 26}, stat.name)));
        y += 32;
    }
    label(Look::H5.left(), {RIGHT, 507, 90, 24}, "CodeString.Shipyard.PowerUseTitle");
    _powerBar = addChild(make<ProgressBar>(Rectangle{RIGHT + 90, 508, 182, 22}, PanelEnum::STATBAR_GREY));
    _power = label(Look::VALUE.overWorld(), {RIGHT + 90, 508, 182, 22});
}

void ShipyardView::addOrders() {
    label(Look::H5.left(), {LEFT, 608, 90, 24}, "CodeString.Shipyard.AvailableShipSlotsText");
    _count = label(Look::VALUE.left(), {LEFT + 90, 608, 100, 24});
    _status = label(Look::H5, {RIGHT, 608, 272, 24});
    _costs = addChild(make<ResourceComponent>(Rectangle{LEFT, ACTIONS, BOARD.width, 55}, 4, ResourceComponent::PLAIN));
    _action = addChild(make<ActionComponent>(
        Point{RIGHT, ACTIONS}, _refit ? "CodeString.Shipyard.RefitShipBtn" : "CodeString.Shared.BuildBtn",
        _refit ? "CodeString.Shipyard.RefitShipNowBtn" : "CodeString.Shared.BuildNowBtn",
        [this] { return _presenter->canBuild(*_ship).purchaseVO; },
        [this](PurchaseTypeEnum type) {
            _refit ? _presenter->refitShip(*_refit, type) : _presenter->buildShip(*_ship, type);
        }));
    // If the costs exceed the depots' capacity, the ship can't be bought for palladium either.
    _action->busy = [this] { return lacksShipSlot() || tellTooDear(_presenter->canBuild(*_ship).purchaseVO); };
    _progress = addChild(make<ActionInProgressComponent>(
        Point{RIGHT, ACTIONS}, [this] { return _presenter->shipyardTransaction(); },
        [this] {
            // Looked up again at the click, because the work may have ended in the meantime.
            if (auto job = _presenter->shipyardTransaction()) _presenter->cancelTransaction(*job);
        },
        [this] {
            if (speedUp(_presenter->shipyardTransaction())) destroy();
        }));
    _scrapButton =
        button(ButtonEnum::RED_A, {RIGHT - 136, 606, 126, 27}, "CodeString.Shipyard.ScrapShipBtn", [this] { scrap(); });
}

void ShipyardView::refresh() {
    auto job = _presenter->shipyardTransaction();
    auto worked = _presenter->getBuildingShip();
    auto ship = _refit ? _presenter->getShipByID(_refit->id) : nullptr;
    // The ship no longer exists, for example because it has been scrapped, so there is nothing
    // left to refit.
    if (_refit && !ship) return destroy();
    const auto shown = _ship;
    // For a new design, work on whichever ship takes over the display. A refit window is concerned
    // only if the yard works on its own ship; otherwise the player can go on planning, but the
    // buttons to order stay hidden while the yard is busy.
    _working = worked && (!_refit || ship == worked);
    // While the yard works on this ship, the copy is left alone. The first refresh afterwards
    // takes over the result and drops the wishes that have come true.
    if (_refit && !_working) refitShip(*ship);
    if (_working)
        _ship = worked;
    else
        _ship = _refit ? _refit : _presenter->savedShip();
    // Only another ship object resets the comparison. After an edit the object is the same, so
    // `_before` keeps the copy that change took and the bars show the difference, such as armor
    // before and after a new module.
    if (!_refit && _ship != shown) _before = _ship;

    showHull();
    showSlots();
    for (std::size_t i = 0; i < _stats.size(); ++i)
        _stats[i]->setValue(valueOf(STATS[i], *_ship), valueOf(STATS[i], *_before));
    // The cast keeps this from being an integer division: 45 of 60 must give 0.75, not 0. Values
    // above 1 mean that the modules need more power than the hull has.
    const double power = double(_ship->powerUsage()) / _ship->power();
    _powerBar->setAmount(power);
    _powerBar->setColor(power > 1 ? 0xE04040 : 0x2EA34A);
    _power->setKey("CodeString.Shared.OutOf", {{"[[Number.MinValue]]", std::to_string(_ship->powerUsage())},
                                               {"[[Number.MaxValue]]", std::to_string(_ship->power())}});
    const int ships = _presenter->builtShipCount(), slots = _presenter->maxAvailableShipSlots();
    _count->setPlain(std::to_string(ships) + " / " + std::to_string(slots));
    const std::uint32_t color = ships >= 0.8 * slots ? 0xFFFF00 : 0xFFFFFF;
    // With 10 slots, the count is white up to 7 ships, yellow for 8 and 9, and red from 10.
    _count->setTextColor(ships >= slots ? 0xFF0000 : color);

    const PurchaseVO purchase = _presenter->canBuild(*_ship).purchaseVO;
    _costs->show(purchase.costs, purchase.missing);
    showStatus(purchase);
    _hullButton->setEnabled(!_working && !_refit);
    _scrapButton->setVisible(canScrap());
    // Costs and order buttons make way for the progress display during any transaction of the
    // yard, even one for another ship.
    _costs->setVisible(!job);
    if (!job && _progress->ran()) holdClicks(*_action);  // the player may have meant the work that has just ended
    _action->setVisible(!job);
    _progress->refresh();
}

void ShipyardView::showHull() {
    const AssetVO& hull = assetOf(*_ship);
    const std::uint32_t color = CommonFunctionUtil::getRarityColor(_ship->rarity());
    const bool named = !_ship->refitShipName.empty();
    // Only an existing ship can get a name.
    _nameButton->setVisible(_refit && !_working);
    const double left = _nameButton->visible() ? LEFT + 40 : LEFT + 12;
    // The left edge moves with the edit button, but the right edge stays at LEFT + 236, just
    // before the hull's name at LEFT + 244.
    _name->setBox({left, TOP, LEFT + 236 - left, 26});
    named ? _name->setPlain(_ship->refitShipName) : _name->setKey(hull.visibleName);
    _name->setTextColor(named ? 0xE7E7E7 : color);
    _hullName->setKey(hull.visibleName);
    _hullName->setTextColor(color);
    _hullName->setVisible(named);
    // The hull is placed in the callback, since its position depends on the picture's size, which
    // is known only once it has loaded.
    _plan->load(hull.largeImage, [this] { placeHull(); });
}

// Slots have fixed places on the unscaled picture. So if the hull is too wide, only the picture shrinks beneath them.
void ShipyardView::placeHull() {
    // Measuring needs the original size, and the scale of the previous hull may still be set. As
    // the hull is rotated, the picture's width runs down the board: a width of 400 gives a scale
    // of 314 / 400 = 0.785.
    _plan->setScale(1);
    const double width = _plan->width(), height = _plan->height(), scale = std::min(1.0, BOARD.height / width);
    _plan->setScale(scale);
    // Shrinking happens towards the top left corner, so half of the lost size is added to keep the
    // middle in place: 400 * 0.215 / 2 = 43 in the example.
    _plan->move(width * (1 - scale) / 2, height * (1 - scale) / 2);
    _hull->setRotation(90);
    // Turned by 90 degrees about its origin, the picture extends from -height to 0 across and from
    // 0 to width down. Half of each brings its middle to that of the board.
    _hull->move(BOARD.center().x + height / 2, BOARD.center().y - width / 2);
}

void ShipyardView::showSlots() {
    constexpr double WIDTH = 174, LINE = 15;
    // Slots are removed one by one because the hull's picture is a child of the same container and
    // must stay.
    for (auto& slot : _slots) _hull->removeChild(slot);
    _slots.clear();
    _names->removeChildren();
    // The next free line in each of the three columns of names, counted in units below the board.
    double lines[3] = {};
    for (const Value& entry : _ship->slots()) {
        const std::string& name = entry.text();
        auto record = PrototypeModel::instance().getSlotPrototype(name);
        // A slot without a record has no known position, so it gets neither a button nor a name.
        if (!record) continue;
        auto slot = _hull->addChild(make<ComponentSelection>(
            name, Point{record->getUnsafeValue("slotX").number(), record->getUnsafeValue("slotY").number()}));
        slot->rotateBack();
        const int column = columnOf(slot->slotType());
        double& line = lines[column];
        slot->setName(_names->label(Look::VALUE.left().of(12), {WIDTH * column, line, WIDTH - 1, LINE + 4}));
        slot->setModule(_ship->fittedIn(name));
        slot->setEnabled(!_working);
        // The slot's name is copied into the action, as the reference points into the slots of a
        // ship that may have been replaced by then.
        slot->action = whileAlive(this, [=, this] { chooseModule(name); });
        line += LINE;
        _slots.push_back(slot);
    }
}

// Picks the first state that holds, so the order is that of importance: an unarmed ship that is
// also too expensive is reported as having no weapons. The last entry always holds, hence the
// search can't fail. `possible` tells the action buttons whether the order can be given in this
// state.
void ShipyardView::showStatus(const PurchaseVO& purchase) {
    const Hindrance hindrance = Requirements::toBuild(*_ship);
    const PrototypeVOPtr idle = idleModule(*_ship);
    const struct {
        bool holds;
        const char* text;
        bool possible;
    } states[] = {{_presenter->isShipyardRepairing(), "CodeString.Shipyard.Damaged", false},
                  {hindrance == Hindrance::UNARMED, "CodeString.Shipyard.NoWeapons", false},
                  {hindrance == Hindrance::OVERPOWERED, "CodeString.Shipyard.Overpowered", false},
                  {!purchase.canPurchase, "CodeString.Shipyard.CannotAfford", true},
                  {_refit && !isChanged(*_refit), "CodeString.Shipyard.NoChanges", false},
                  {idle != nullptr, NO_EFFECT, true},
                  {leavesFleet(), LEAVES_FLEET, true},
                  {true, STANDING_BY, true}};
    auto& state = *std::ranges::find_if(states, [](auto& one) { return one.holds; });
    _action->refresh(state.possible);
    _status->setVisible(!_working);
    // unchanged; at first this is STANDING_BY, so that a new design without problems shows no status
    if (state.text == _statusKey && !idle) return;
    // A state with an idle module gets here even if the key is unchanged, because the text may
    // have to name another module.
    _statusKey = state.text;
    _status->setKey(_statusKey, {{"[[String.Module]]", idle ? assetOf(*idle).visibleName : ""}});
    _status->setTextColor(_statusKey == STANDING_BY || _statusKey == LEAVES_FLEET ? Look::GREEN : Look::RED);
}

// The common path for each choice of hull, module or name.
void ShipyardView::change(const std::function<void(ShipVO&)>& edit) {
    if (_working) return;  // the yard has begun work while the player was choosing
    // A refit needs no copy here: refresh calls refitShip, which sets `_before` to the ship as it
    // is installed.
    if (!_refit) _before = _ship->clone();
    edit(*_ship);
    // Saved after each edit, so that the plan is complete whenever the window disappears.
    if (_refit) (*refitPlans)[_refit->id] = {_refit->refitModules(), _refit->refitShipName};
    refresh();
}

void ShipyardView::onClose() {
    // Other ways of closing call destroy directly and so leave the plan in place.
    if (_refit) refitPlans->erase(_refit->id);
    destroy();
}

void ShipyardView::chooseHull() {
    showView<ShipSchematicView>([&](auto& list) {
        // The list can outlive this call and even this view, hence whileAlive. The inner lambda
        // may capture the hull by reference, since change runs it before returning.
        list.pick = whileAlive(
            this, [this](const PrototypeVOPtr& hull) { change([&](ShipVO& ship) { ship.setPrototype(hull); }); });
    });
}

void ShipyardView::chooseModule(const std::string& slot) {
    auto equip = [=, this](const PrototypeVOPtr& module) {
        // A refit only records a wish and leaves the installed modules as they are, while a new
        // design is altered directly.
        change([&](ShipVO& ship) { _refit ? ship.equipRefitModule(module, slot) : ship.equipModule(module, slot); });
    };
    showView<ConstructionView>([&](auto& list) { list.openOn(_ship, slot, whileAlive(this, equip)); });
}

void ShipyardView::rename() {
    // Based on `_before`, which carries no module wishes, so that the price quoted is that of the
    // name alone.
    auto renamed = _before->clone();
    renamed->setNewShipName(renamed->shipName + "?");  // any new name, as all cost the same
    std::string question = Localization::getStringWithTokens(
        "CodeString.Alert.ChangeShipName.Body",
        {{"[[Number.Credits]]",
          StringUtil::commaFormatNumber(_presenter->canBuild(*renamed).purchaseVO.costs.credits)}});
    if (leavesFleet()) question += " " + Localization::getString("CodeString.Alert.ChangeShipName.LeavesFleet");
    showInputAlert(
        "CodeString.Alert.ChangeShipName.Title", question,
        {.text = _ship->refitShipName, .maxCharacters = PlayerText::NAME},
        [this](const std::string& name) {
            // An empty input leaves the name as it is.
            if (!name.empty()) change([&](ShipVO& ship) { ship.setNewShipName(name); });
        },
        [this] { return !_working; });
}

bool ShipyardView::leavesFleet() const {
    return _refit && !_refit->fleetOwner.empty();
}

// Has a side effect: when the answer is true, the player has been told why. A refit takes up no
// additional slot and is never held back here.
bool ShipyardView::lacksShipSlot() {
    if (_refit || _presenter->canBuildNewShips()) return false;
    showConfirmation("CodeString.Alert.FullShipyard.Title", "CodeString.Alert.FullShipyard.Body",
                     {{"CodeString.Shared.OkBtn", {}, ButtonEnum::GREEN_A}});
    return true;
}

bool ShipyardView::canScrap() const {
    // Only a ship at full health, where 1 stands for all of it, can be scrapped, and only while
    // the yard is idle. This decides on the button and also on whether an open question may stay.
    return _refit && !_presenter->shipyardTransaction() && _refit->currentHealth() == 1;
}

void ShipyardView::scrap() {
    auto agreed = [this] {
        _presenter->recycleShip(*_refit);
        destroy();
    };
    // a refit may begin while the question is open, or may change the ship
    auto isAsShown = [this, fitted = _before->modules()] { return canScrap() && _before->modules() == fitted; };
    std::string name = _before->shipName;
    if (name.empty()) name = Localization::getString(assetOf(*_before).visibleName);
    showView<ResourceModalView>([&](auto& view) {
        // The refund is computed from the installed modules, not from those that are merely
        // planned.
        view.setUpRefund(_before->scrapCosts(), "CodeString.Shipyard.ScrapShipBtn", name, whileAlive(this, agreed));
        view.stayOpenWhile(whileAlive(this, isAsShown));
    });
}
