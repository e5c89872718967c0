/*
 * Draws the panel in the lower right corner: one tab for resources and trade contracts, one for
 * fleets, with the rows of the fleets in space stacked above it. Presenter listeners, a tick each
 * second and clicks drive it. Fleet updates, selection changes and clicks on a row end in
 * showFleets(), which settles order, places, rows, details and selection, in that sequence. The
 * order of departure is kept outside the view and outlives it. Both tabs must be built before
 * showTab() runs, since it uses them without a check.
 */
#include "ui/hud/CommandView.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "Place.h"
#include "base/Numbers.h"
#include "base/PerClient.h"
#include "enum/CurrencyEnum.h"
#include "enum/TypeEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "model/RecordList.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Entity.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "presenter/starbase/ITradePresenter.h"
#include "service/language/Localization.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/TabComponent.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/store/StoreView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 355, HEIGHT = 242, HEAD = TabComponent::HEAD;
constexpr Look SMALL = Look::DEFAULT.of(13).in(0xD1E5F7);

// One resource display: its icon, its currency, the key of its tooltip, and its position within
// the group of amounts.
struct Row {
    const char* icon;
    const char* currency;
    const char* hint;
    double x, y;
};
// The order matters beyond the layout: buildResources() fills _resources in this order, and
// showResources() pairs both lists by index.
constexpr Row ROWS[] = {
    {"IconAlloyBMD", CurrencyEnum::ALLOY, "CodeString.Resources.AlloyTooltip", 0, 40},
    {"IconCreditBMD", CurrencyEnum::CREDIT, "CodeString.Resources.CreditsTooltip", 5, 0},
    {"IconEnergyBMD", CurrencyEnum::ENERGY, "CodeString.Resources.EnergyTooltip", 162, 0},
    {"IconSynthBMD", CurrencyEnum::SYNTHETIC, "CodeString.Resources.SyntheticsTooltip", 158, 40},
};

// ids of the fleets in space, in the order of their departure; kept during battles, in which this panel is closed
PerClient<std::vector<std::string>> departedFleets;

// Returns the place of a fleet's row above the panel. Rows are stacked from the bottom up, four in a column.
Rectangle placeOf(std::size_t number) {
    // Further columns go to the left. Number 5 is the second row of the second column: x = 160 -
    // 193 = -33, y = -33 - 2 * 63 = -159. The places are slightly larger than the buttons of 186
    // by 60, so they touch one another, and a pointer between two rows still counts as being on a
    // row.
    constexpr int COLUMN = 4;
    constexpr double FIRST = 160, APART = 193, FOOT = -33, STEP = 63;
    const int i = int(number);
    return {FIRST - i / COLUMN * APART, FOOT - (i % COLUMN + 1) * STEP, APART, STEP};
}

int capOf(const BaseVO& base, std::string_view currency) {
    return int(*base.caps().of(currency));
}

// Gives an empty hint while there is no base to read amounts from.
std::string hintOf(const Row& row, const BaseVO* base) {
    if (!base) return "";
    return Localization::getStringWithTokens(
        row.hint, {{"[[Number.BaseResourceCount]]", StringUtil::commaFormatNumber(base->getAmount(row.currency))},
                   {"[[Number.MaxResourceCount]]", StringUtil::commaFormatNumber(capOf(*base, row.currency))}});
}

}  // namespace

// The row of a fleet in space. It is updated in place, so that it can be clicked while the fleet's values change.
class CommandView::FleetRow : public Widget {
public:
    // Battle outranks location: a fighting fleet is red wherever it is. Otherwise blue marks a
    // fleet in the given sector and gold one that is elsewhere.
    static const char* skinOf(const FleetVO& fleet, const std::string& sector) {
        if (fleet.inBattle) return ButtonEnum::FRAME_RED;
        return fleet.sector() == sector ? ButtonEnum::FRAME_BLUE : ButtonEnum::FRAME_GOLD;
    }

    FleetRow(const FleetVO& fleet, const char* skin, Action chosen)
        : id(fleet.id), skin(skin), _button(button(skin, {0, 0, 186, 60}, "", std::move(chosen))) {
        // The order of these calls is the order of drawing: the red damage area lies over the
        // ship's picture and under the frame.
        _button->picture({132, 7, 48, 47}, assetOf(fleet).smallImage);
        _damage = _button->addChild(make<Container>(), 135, 13);
        _button->image(PanelEnum::CHARACTER_FRAME, {132, 7, 48, 47});
        _button->image("CargoIconBMD", {66, 34, 0, 0});
        _cargo = _button->label(Look::VALUE.left(), {90, 33, 42, 20});
        _name = _button->label(Look::DEFAULT.of(18).left(), {8, 4, 123, 26});
        name = "Fleet";
        repeats = true;  // the second click of a double click counts, too: see choose()
    }

    void show(const FleetVO& fleet, bool chosen) {
        constexpr double WIDTH = 42, HEIGHT = 37;
        _button->setSelected(chosen);
        _name->setPlain(fleet.name());
        _cargo->setKey("CodeString.Shared.Percent",
                       {{"[[Number.PercentValue]]", std::to_string(fleet.cargoPercent())}});
        // The red area rises from the bottom as health falls. At a health of 0.25, lost is 37 *
        // 0.75 = 27.75, and the rectangle reaches from y = 9.25 down to 37. It is drawn again only
        // when the value differs from the last one; _lost starts at 0, so an undamaged fleet draws
        // nothing.
        const double lost = HEIGHT * (1 - fleet.currentHealth());
        if (std::exchange(_lost, lost) != lost)
            _damage->drawing().clear().fill(0xFF0000, 0.55).rectangle(0, HEIGHT - lost, WIDTH, lost);
    }

    const std::string id;
    // Fixed for the row's lifetime: when skinOf() gives another skin, showFleets() replaces the
    // row. The two are compared as pointers, so skins have to come from the same constants, not
    // from copied text.
    const char* const skin;

private:
    const std::shared_ptr<BitmapButton> _button;
    std::shared_ptr<Container> _damage;
    std::shared_ptr<Label> _cargo, _name;
    double _lost = 0;
};

// The trade presenter has to be in place before init(), because buildResources() registers a
// listener with it and reads the contracts at once.
void CommandView::inject(Context& context) {
    HudView::inject(context);
    hold(context, _tradePresenter);
}

void CommandView::init() {
    _panel = addChild(make<Widget>());
    _tabs =
        _panel->addChild(make<TabComponent>(Rectangle{0, 0, WIDTH, HEIGHT},
                                            std::vector<TabComponent::Tab>{{"CodeString.CommandView.Resources", 126},
                                                                           {"CodeString.CommandView.Fleets", 100}},
                                            [this](int tab) { showTab(Tab(tab)); }));
    alwaysTake(*_tabs);
    const Rectangle corner{WIDTH - 28, 5, 0, 0};
    _minimize = _panel->button(ButtonEnum::ICON_WINDOW_MIN, corner, "", [this] { setMinimized(true); });
    _maximize = _panel->button(ButtonEnum::ICON_WINDOW_FULL, corner, "", [this] { setMinimized(false); });
    _maximize->setVisible(false);
    buildResources();
    buildFleets();
    everySecond(on<&CommandView::tick>(this));
    // Handles the present state as if it had just begun, which opens the fitting tab. This has to
    // follow both build calls, because showTab() uses the widgets they create.
    onStateChange(application->STATE);
    pin([](double width, double height, double scale) {
        // Keeps the panel at the right edge, but never further left than 271 scaled units. At
        // scale 1, a width of 1000 gives x = 645; a width of 600 would give 245, so 271 is used
        // and the panel runs past the right edge.
        return Point{std::max(271 * scale, width - WIDTH * scale), height - HEIGHT * scale};
    });
}

// In a battle the view removes itself and must not touch its tabs afterwards, hence the early
// return. States other than these three leave the open tab as it is.
void CommandView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) return destroy();
    if (state == StateEvent::GAME_SECTOR) showTab(FLEETS);
    if (state == StateEvent::GAME_STARBASE) showTab(RESOURCES);
}

// Also called when the player clicks a tab. The rows above the panel are children of the fleets
// tab and vanish with it. The refresh at the end brings the opened tab up to date at once instead
// of at the next tick.
void CommandView::showTab(Tab tab) {
    _tabs->show(tab);
    _resourcesTab->setVisible(tab == RESOURCES);
    _fleetsTab->setVisible(tab == FLEETS);
    showFleets();
    tick();
}

void CommandView::setMinimized(bool minimized) {
    _minimize->setVisible(!minimized);
    _maximize->setVisible(minimized);
    // Slides the panel down until only its head stays above the lower edge. The fleet rows are
    // children of the panel and move along with it.
    Tween::to(*_panel, 0.2, {.y = minimized ? HEIGHT - HEAD : 0});
}

void CommandView::buildResources() {
    _resourcesTab = _panel->addChild(make<Widget>(), 0, HEAD);
    _resourcesTab->image(PanelEnum::CONTAINER_NOTCHED_RIGHT_SMALL, {6, 6, 343, 114});
    _resourcesTab->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED, {6, 123, 343, 81});
    constexpr int CONTRACTS = 3;
    constexpr double FIRST = 43, APART = 100;
    for (int i = 0; i < CONTRACTS; ++i) {
        auto slot = _resourcesTab->addChild(make<Slot>(ButtonEnum::CHARACTER_FRAME, Point{FIRST + APART * i, 8}));
        slot->frame->action = [this, i] { openTrade(i); };
        _trade.push_back({slot, slot->show("IconBlueLockedBMD"), slot->show("TradeRouteRiverExclamationBMD"),
                          slot->text(SMALL, 61, "", 98), slot->text(Look::VALUE, 78, "", 98)});
        pulse(*_trade.back().free, 0, 0.5);
    }
    auto amounts = _resourcesTab->addChild(make<Widget>(), 18, 127);
    // The callbacks below keep a reference to the row after the loop has ended. That works because
    // ROWS is a static array; a local copy of the row would leave them dangling.
    for (const Row& row : ROWS) {
        auto holder = amounts->addChild(make<Widget>(), row.x, row.y);
        // Box, bar, amount and button are placed relative to the icon's width, so icons of
        // different widths need no positions of their own.
        const double x = holder->image(row.icon, {})->width() + 2;
        holder->image("ResourceBoxBMD", {x, 3, 0, 0});
        auto bar = holder->addChild(make<ProgressBar>(Rectangle{x + 3, 6, 94, 18}));
        auto amount = holder->label(Look::VALUE.of(14).overWorld(), {x, 3, 101, 24});
        holder
            ->button(ButtonEnum::PLUS, {x + 104, 5, 0, 0}, "",
                     [&row] { showView<StoreView>()->openToResource(row.currency); })
            ->reach(*holder);
        tooltip(*holder, [this, &row] { return hintOf(row, _presenter->currentBase().get()); });
        _resources.push_back({amount, bar});
    }
    _presenter->addResourcesListener(on<&CommandView::showResources>(this));
    // a contract's record may come after the answer
    _presenter->addResourcesListener(on<&CommandView::showTrade>(this));
    _tradePresenter->addTransactionListener(on<&CommandView::showTrade>(this));
    showResources();
    // This ends in tick() while the fleets tab doesn't exist yet. It works because the new
    // resources tab is visible and no row has a gap, so tick() touches nothing that belongs to the
    // fleets.
    showTrade();
}

void CommandView::showResources() {
    const auto& base = _presenter->currentBase();
    // Without a base, the last amounts stay on display.
    if (!base) return;
    for (std::size_t i = 0; i < _resources.size(); ++i) {
        const unsigned amount = base->getAmount(ROWS[i].currency);
        _resources[i].amount->setNumber(amount);
        // The bar takes a fraction: 500 of 2000 gives 0.25. The lower limit of 1 avoids a division
        // by zero when the cap is 0.
        _resources[i].bar->setAmount(double(amount) / std::max(1, capOf(*base, ROWS[i].currency)));
    }
}

// Running contracts come first, beginning with the next to end. Free slots follow, then those that are still locked.
void CommandView::showTrade() {
    std::vector<std::shared_ptr<TradeRouteVO>> running;
    for (const auto& route : _tradePresenter->tradeRoutes())
        if (route->end) running.push_back(route);
    // Sorted with the latest end first, so that cutting the list to the open slots drops the
    // contracts that end soonest; the reversal then puts the next to end in front. With ends 10,
    // 30, 20 and two open slots: 30, 20, 10, then 30, 20, then 20, 30.
    std::ranges::sort(running, std::greater(), &TradeRouteVO::end);
    // A negative number has to become 0 before the conversion, or it would turn into a huge
    // unsigned value and unlock every slot.
    const std::size_t open = std::size_t(std::max(0, _tradePresenter->maxUnlockedContracts()));
    if (running.size() > open) running.resize(open);
    std::ranges::reverse(running);
    // At most `open` contracts are left by now, so a running one never lands in a locked slot.
    // Contracts beyond the last slot aren't shown.
    for (std::size_t i = 0; i < _trade.size(); ++i) {
        Contract& contract = _trade[i];
        auto route = i < running.size() ? running[i] : nullptr;
        auto agent = route ? _tradePresenter->getAgent(route->contractGroup(), route->reputation) : nullptr;
        contract.slot->icon->load(agent ? assetOf(*agent).iconImage : "");
        contract.lock->setVisible(i >= open);
        contract.free->setVisible(i < open && !route);
        contract.route = route;
        const char* empty =
            i < open ? "CodeString.TradeRouteComponent.Expired" : "CodeString.TradeRouteComponent.Locked";
        contract.words->setKey(route ? "CodeString.TradeRouteComponent.NextDelivery" : empty);
    }
    tick();
}

// A locked slot leads to the surveillance building, whose levels unlock more contracts.
void CommandView::openTrade(int slot) {
    // The visibility of the lock, set by showTrade(), serves as the record of whether the slot is
    // locked.
    if (!_trade[std::size_t(slot)].lock->visible()) return void(showView<TradeRouteOverviewView>());
    PrototypePtr building = _presenter->getBuildingVOByClass(TypeEnum::SURVEILLANCE);
    // a building that the base doesn't have yet can only be ordered in the starbase
    if (!building && isInStarbase())
        building = PrototypeModel::instance().getBuildingPrototypeByClassAndLevel(TypeEnum::SURVEILLANCE, 1);
    // Outside the starbase, a click on a locked slot does nothing as long as the building is
    // missing.
    if (building) showView<ConstructionInfoView>([&](auto& view) { view.setup(building); });
}

void CommandView::buildFleets() {
    constexpr Look HEADING = Look::DEFAULT.of(16).left().in(0xB4E0FF), TEXT = Look::DEFAULT.of(16).left().in(0xF0F0F0);
    _fleetsTab = _panel->addChild(make<Widget>(), 0, HEAD);
    _formation = _fleetsTab->addChild(make<Formation>(Point{10, 31}));
    _travelTime = _fleetsTab->label(Look::VALUE, {48, 93, 62, 20});
    _fleetsTab->image(PanelEnum::CONTAINER_NOTCHED_RIGHT_SMALL, {155, 39, 191, 163});
    _fleetName = _fleetsTab->label(HEADING.of(18), {150, 8, 196, 30});
    // Holds the headings together with their values, so that showFleetDetails() can hide them in
    // one step when there is no fleet.
    _fleetDetails = _fleetsTab->addChild(make<Widget>());
    _fleetDetails->label(HEADING, {163, 44, 170, 20}, "CodeString.FleetSelection.State");
    _status = _fleetDetails->label(TEXT, {163, 64, 170, 20});
    _fleetDetails->label(HEADING, {163, 96, 170, 20}, "CodeString.FleetSelection.Target");
    _target = _fleetDetails->label(TEXT, {163, 116, 170, 20});
    _fleetDetails->label(HEADING, {163, 148, 170, 20}, "CodeString.FleetSelection.Cargo");
    _cargo = _fleetDetails->label(TEXT, {163, 168, 176, 20});
    _fleetButtons = _fleetsTab->addChild(make<Widget>(), 3, -2);
    _presenter->addListenerForFleetUpdate(on<&CommandView::showFleets>(this));
    _presenter->addSelectionChangeListener(on<&CommandView::showFleets>(this));
}

// While the pointer is on the rows they keep their places, so that a click meets the intended fleet. A fleet that comes
// home leaves a gap until the pointer has gone.
void CommandView::keepPlaces(const std::vector<std::shared_ptr<FleetVO>>& out) {
    const Point pointer = _fleetButtons->toLocal(stage().mousePosition());
    bool pointed = false;
    // Tests the places of the previous layout, gaps included, because those are what the player
    // sees under the pointer.
    for (std::size_t i = 0; i < _fleetsByRow.size(); ++i) pointed |= placeOf(i).contains(pointer);
    if (!pointed) _fleetsByRow.clear();
    // An emptied id holds the place open. If B comes home from A, B, C and D then departs, the
    // list becomes A, "", C, D: new fleets go to the end, not into the gap. Once the pointer is
    // away, the list is rebuilt as A, C, D.
    for (std::string& id : _fleetsByRow)
        if (std::ranges::find(out, id, &FleetVO::id) == out.end()) id.clear();
    for (const auto& fleet : out)
        if (std::ranges::find(_fleetsByRow, fleet->id) == _fleetsByRow.end()) _fleetsByRow.push_back(fleet->id);
}

// Shows a row for each fleet in space, the last one to depart on top, and the details of the selected one. If none is
// selected, no row is highlighted, and the details stay those of the last selected fleet, or else of the first one.
void CommandView::showFleets() {
    std::vector<std::shared_ptr<FleetVO>> out;
    for (const auto& fleet : _presenter->fleets())
        if (!fleet->sector().empty()) out.push_back(fleet);
    // Sorts by position in the previous order of departure. Unknown fleets yield the end position
    // and so come last, and the stable sort keeps them in the presenter's order. With B, A known
    // and A, B, C given, the result is B, A, C.
    std::ranges::stable_sort(out, {}, [](auto& fleet) { return std::ranges::find(*departedFleets, fleet->id); });
    const std::string& selected = _presenter->focusFleetID();
    const bool elsewhere = !isInSector() || _presenter->leavesSector();
    // Has to be worked out before departedFleets is overwritten below. A selected fleet that was
    // in that list and is no longer in space has come home; one that was never in it may be about
    // to launch.
    const bool leaves = elsewhere && !std::ranges::count(*departedFleets, selected);
    departedFleets->clear();
    // Fleets that have come home drop out of the list here, so they count as the last to depart
    // when they launch again.
    for (const auto& fleet : out) departedFleets->push_back(fleet->id);
    auto isOut = [&](const std::string& id) { return std::ranges::find(out, id, &FleetVO::id) != out.end(); };
    if (isOut(selected)) _shown = selected;
    if (!isOut(_shown)) _shown = out.empty() ? "" : out.front()->id;
    // Must run before the loop below, which looks up each fleet in _fleetsByRow and relies on
    // finding it there.
    keepPlaces(out);

    std::vector<std::shared_ptr<FleetRow>> rows;
    for (const auto& fleet : out) {
        const char* skin = FleetRow::skinOf(*fleet, _presenter->sectorID());
        // Reuses the row if the fleet and its skin are unchanged, so that its button survives
        // between the two clicks of a double click.
        auto known = std::ranges::find_if(_rows, [&](auto& row) { return row->id == fleet->id && row->skin == skin; });
        rows.push_back(known != _rows.end() ? *known
                                            : make<FleetRow>(*fleet, skin, [this, id = fleet->id] { choose(id); }));
        const Rectangle place = placeOf(std::size_t(std::ranges::find(_fleetsByRow, fleet->id) - _fleetsByRow.begin()));
        _fleetButtons->addChild(rows.back(), place.x, place.y);
        rows.back()->show(*fleet, fleet->id == selected);
    }
    // Removes the old rows that weren't reused: those of fleets that came home, and those replaced
    // because their skin changed.
    for (auto& row : std::exchange(_rows, rows))
        if (std::ranges::find(rows, row) == rows.end()) row->removeFromParent();
    showFleet();

    // Selects that fleet in the world as well, so that orders reach it. Outside the sector, a selected fleet that isn't
    // in space yet may just be launching: then the selection stays.
    auto fleet = _presenter->getFleetVO(_shown);
    // The selection moves if nothing is selected, or if the selected fleet is not in space and
    // isn't possibly launching. The next line adds that the new fleet must be in the current
    // sector, so a mere refresh never selects one elsewhere. It comes last: should the selection
    // listener call this method again, rows and details are already settled, and the fleet now
    // selected is in space, which ends the cycle.
    const bool follows = selected.empty() || (!isOut(selected) && !leaves);
    if (fleet && follows && fleet->sector() == _presenter->sectorID()) _presenter->selectFleet(_shown, false, false);
}

// The first click selects a fleet, the second moves the view to it or joins its battle. If another fleet in space is
// selected, the first click on a fleet in another sector already leads there.
void CommandView::choose(const std::string& id) {
    auto fleet = _presenter->getFleetVO(id);
    if (!fleet) return;
    const auto selected = _presenter->getFleetVO(_presenter->focusFleetID());
    // Compares pointers, so it relies on the presenter giving the same object for the same id. A
    // missing selection never matches, because fleet isn't null here.
    const bool again = selected == fleet;
    const bool changes = selected && !selected->sector().empty() && fleet->sector() != _presenter->sectorID();
    // A first click within the sector passes false, false; a repeated click passes true, true.
    // With another fleet in space selected, a first click on a fleet in a different sector passes
    // true, false.
    _presenter->selectFleet(id, again || changes, again);
    showFleets();
}

// The fleet's level stands before its name, as on the map.
void CommandView::showFleet() {
    auto fleet = _presenter->getFleetVO(_shown);
    _formation->show(fleet.get());
    fleet ? _fleetName->setPlain("(" + std::to_string(fleet->level) + ") " + fleet->name())
          : _fleetName->setKey("CodeString.CommandView.NoFleet");
    showFleetDetails();
}

void CommandView::showFleetDetails() {
    constexpr double UNIT = 100;  // players see coordinates divided by this
    auto fleet = _presenter->getFleetVO(_shown);
    // Cleared first, because only the branch for a moving fleet below sets a travel time.
    _travelTime->setPlain("");
    _fleetDetails->setVisible(fleet != nullptr);
    if (!fleet) return;
    auto coordinates = [&](double x, double y) {
        _target->setKey("CodeString.Sector.RawCoords", {{"[[Number.CoordinateX]]", std::to_string(toInt(x / UNIT))},
                                                        {"[[Number.CoordinateY]]", std::to_string(toInt(y / UNIT))}});
    };
    auto entity = _presenter->getEntity(fleet->id);
    auto move = entity ? entity->get<Move>() : nullptr;
    auto hold = entity ? entity->get<Cargo>() : nullptr;
    // Prefers the cargo of the fleet's entity and falls back to the fleet's record when there is
    // none. The percentage below is computed from the same number, so both agree.
    const int cargo = hold ? toInt(hold->cargo) : fleet->currentCargo;
    _cargo->setKey("CodeString.Sector.CargoCapacity",
                   {{"[[Number.CurrentCargoCount]]", StringUtil::commaFormatNumber(cargo)},
                    {"[[Number.MaxCargoCount]]", StringUtil::commaFormatNumber(fleet->maxCargo())},
                    {"[[Number.CargoPercent]]", std::to_string(fleet->cargoPercent(cargo))}});
    // The order of the cases matters. Battle comes before movement, so a fleet that fights isn't
    // shown as travelling, and it needs no entity because the position comes from the fleet's
    // record. Defence is likewise tested before the missing entity, so it is shown even when the
    // player is elsewhere.
    if (fleet->inBattle) {
        _status->setKey("CodeString.Fleet.Status.Battle");
        coordinates(fleet->sectorLocationX, fleet->sectorLocationY);
    } else if (move && move->moving) {
        _status->setKey("CodeString.Fleet.Status.Moving");
        coordinates(move->destination.x, move->destination.y);
        // The remaining time is held at 0 or above, in case the elapsed time has passed the total.
        _travelTime->setPlain(StringUtil::getBuildTime(std::max(0.0, move->totalTime - move->time), 2));
    } else if (!fleet->defendTarget.empty()) {
        _status->setKey("CodeString.Alert.Battle.DefendingStatus");
        _target->setKey("Starbase");
    } else if (!entity) {  // the player is elsewhere: whether the fleet moves isn't known
        _status->setKey("CodeString.Fleet.Status.Unseen");
        _target->setPlain("–");
    } else {
        _status->setKey("CodeString.Fleet.Status.Idle");
        _target->setKey("CodeString.Shared.None");
    }
}

void CommandView::tick() {
    // Closes gaps left by keepPlaces() within a second after the pointer has gone, even if no
    // fleet update arrives. While it stays on the rows, the gaps remain.
    if (std::ranges::count(_fleetsByRow, "")) showFleets();
    // Only the visible tab is kept current; showTab() refreshes the other when it opens.
    if (!_resourcesTab->visible()) return showFleetDetails();
    constexpr double MINUTE = 60000;
    for (const Contract& contract : _trade) {
        auto running = contract.route ? _tradePresenter->getTradeRouteTransaction(contract.route->id) : nullptr;
        // The remainder is the time to the next delivery, not to the end of the contract. With 150
        // minutes left and a frequency of 60, 9000000 ms modulo 3600000 ms leaves 1800000 ms,
        // which is 30 minutes. Slots without a transaction show no time.
        contract.time->setPlain(
            running ? shortTime(std::fmod(running->timeRemainingMS(), contract.route->frequency * MINUTE)) : "");
    }
}
