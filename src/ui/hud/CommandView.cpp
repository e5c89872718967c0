/*
 * Shows the player's resources and trade contracts on one tab and his fleets on the other.
 * Builders make the fixed parts of both tabs once; the show methods fill them again when the
 * presenters report a change, and a timer of one second keeps the times on the visible tab
 * running. The chosen fleet is kept as an id, which showFleets checks and showFleet reads. The
 * application's state picks the tab, and battle ends the view. Both tabs must be built before the
 * state is applied, because showTab touches them.
 */
#include "ui/hud/CommandView.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "base/Loop.h"
#include "enum/CurrencyEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "model/RecordList.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Entity.h"
#include "platform/Shape.h"
#include "presenter/starbase/ITradePresenter.h"
#include "service/language/Localization.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ImageComponent.h"
#include "ui/kit/TabComponent.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 355, HEIGHT = 242, HEAD = TabComponent::HEAD;
constexpr Look SMALL = Look::DEFAULT.of(13).in(0xD1E5F7);
constexpr const char* STORE = "com.ui.modal.store.StoreView";
constexpr const char* TRADE = "com.ui.modal.traderoute.TradeRouteOverviewView";

struct Row {
    const char* icon;
    const char* currency;
    const char* hint;
    double x, y;
};
// The order is binding: showResources reads row i for the i-th display that buildResources made
// from this table.
constexpr Row ROWS[] = {
    {"IconAlloyBMD", CurrencyEnum::ALLOY, "CodeString.Resources.AlloyTooltip", 0, 40},
    {"IconCreditBMD", CurrencyEnum::CREDIT, "CodeString.Resources.CreditsTooltip", 5, 0},
    {"IconEnergyBMD", CurrencyEnum::ENERGY, "CodeString.Resources.EnergyTooltip", 162, 0},
    {"IconSynthBMD", CurrencyEnum::SYNTHETIC, "CodeString.Resources.SyntheticsTooltip", 158, 40},
};

// Credits have a limit of their own; the other three share one.
int mostOf(const BaseVO& base, std::string_view currency) {
    return currency == CurrencyEnum::CREDIT ? base.maxCredits() : base.maxResources();
}

}  // namespace

void CommandView::inject(Context& context) {
    HudView::inject(context);
    context.fill(_tradePresenter);
}

void CommandView::init() {
    _tradePresenter->highfive();
    _tabs = addChild(make<TabComponent>(Rectangle{0, 0, WIDTH, HEIGHT},
                                        std::vector<TabComponent::Tab>{{"CodeString.CommandView.Resources", 126},
                                                                       {"CodeString.CommandView.Fleets", 100}},
                                        [this](int tab) { showTab(tab); }));
    _size =
        button(ButtonEnum::ICON_WINDOW_MIN, {WIDTH - 28, 5, 0, 0}, "", gated([this] { setMinimized(!_minimized); }));
    buildResources();
    buildFleets();
    constexpr double SECOND = 1000;
    _timer = make<Timer>(SECOND);
    _timer->tick.add(on<&CommandView::tick>(this));
    _timer->start();
    // Treats the present state like a change to it, so that the first tab follows the same rules
    // as later ones.
    onStateChange(application->STATE);
    pin([](double width, double height, double scale) {
        // At scale 1 a height of 900 gives y = 658; a height of 600 would give 358, so the floor
        // of 452 holds.
        return Point{std::max(271 * scale, width - WIDTH * scale), std::max(452 * scale, height - HEIGHT * scale)};
    });
}

void CommandView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) return destroy();
    if (state == StateEvent::GAME_SECTOR) _presenter->addSelectionChangeListener(on<&CommandView::showFleets>(this));
    if (state == StateEvent::GAME_SECTOR) showTab(FLEETS);
    if (state == StateEvent::GAME_STARBASE) showTab(RESOURCES);
}

void CommandView::showTab(int tab) {
    _tabs->show(tab);
    _resourcesTab->setVisible(tab == RESOURCES);
    _fleetsTab->setVisible(tab == FLEETS);
    if (tab == FLEETS) showFleets();
}

// Only the tabs remain.
void CommandView::setMinimized(bool minimized) {
    _minimized = minimized;
    const double y = minimized ? HEIGHT - HEAD : 0;
    // Each direct child moves by HEIGHT - HEAD, down or up, and what is inside it follows. The
    // shift is relative: two calls in a row with the same value would move everything twice. The
    // button avoids this by passing the opposite of the present state.
    for (auto& child : children()) child->setY(child->y() + (minimized ? y : -(HEIGHT - HEAD)));
}

void CommandView::buildResources() {
    _resourcesTab = addChild(make<Widget>(), 0, HEAD);
    _resourcesTab->image(PanelEnum::CONTAINER_NOTCHED_RIGHT_SMALL, {6, 6, 343, 114});
    _resourcesTab->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED, {6, 123, 343, 81});
    constexpr int CONTRACTS = 3;
    constexpr double FIRST = 43, APART = 100;
    // The frames stand at x = 43, 143 and 243. Each route stays null until showTrade assigns one.
    for (int i = 0; i < CONTRACTS; ++i) {
        auto slot = _resourcesTab->addChild(make<Slot>(ButtonEnum::CHARACTER_FRAME, Point{FIRST + APART * i, 8}));
        slot->frame->action = gated([] { openWindow(TRADE); });
        _trade.push_back({slot, slot->text(SMALL, 61, "", 98), slot->text(Look::VALUE, 78, "", 98), nullptr});
    }
    auto amounts = _resourcesTab->addChild(make<Widget>(), 18, 127);
    for (const Row& row : ROWS) {
        auto holder = amounts->addChild(make<Widget>(), row.x, row.y);
        const double x = holder->image(row.icon, {})->width() + 2;
        holder->image("ResourceBoxBMD", {x, 3, 0, 0});
        auto bar = holder->addChild(make<ProgressBar>(Rectangle{x + 3, 6, 94, 18}));
        auto amount = holder->label(Look::VALUE.of(14), {x, 3, 101, 24});
        holder->button(ButtonEnum::PLUS, {x + 104, 5, 0, 0}, "", gated([] { openWindow(STORE); }))
            ->setEnabled(hasWindow(STORE));
        // The row is captured by reference, which works because ROWS lasts as long as the program.
        // Amounts are read when the text is asked for, not when the tooltip is set up.
        tooltip(*holder, [this, &row] {
            const BaseVO& base = *_presenter->currentBase();
            return Localization::getStringWithTokens(
                row.hint,
                {{"[[Number.BaseResourceCount]]", StringUtil::commaFormatNumber(base.getAmount(row.currency))},
                 {"[[Number.MaxResourceCount]]", StringUtil::commaFormatNumber(mostOf(base, row.currency))}});
        });
        _resources.push_back({amount, bar});
    }
    _presenter->addResourcesListener(on<&CommandView::showResources>(this));
    _tradePresenter->addTransactionListener(on<&CommandView::showTrade>(this));
    showResources();
    showTrade();
}

void CommandView::showResources() {
    const auto& base = _presenter->currentBase();
    if (!base) return;
    for (std::size_t i = 0; i < _resources.size(); ++i) {
        const unsigned amount = base->getAmount(ROWS[i].currency);
        _resources[i].amount->setNumber(amount);
        // A limit of 0 counts as 1, so that it cannot become the divisor. 250 of 1000 fill a
        // quarter of the bar.
        _resources[i].bar->setAmount(double(amount) / std::max(1, mostOf(*base, ROWS[i].currency)));
    }
}

// Running contracts first, then what is free, then what the base has no room for yet.
void CommandView::showTrade() {
    constexpr double USUAL = 1441;  // standing of a player whose agent is shown
    std::vector<std::shared_ptr<TradeRouteVO>> running;
    for (const auto& route : _tradePresenter->tradeRoutes())
        if (route->end) running.push_back(route);
    // The soonest end comes first.
    std::ranges::sort(running, {}, &TradeRouteVO::end);
    for (std::size_t i = 0; i < _trade.size(); ++i) {
        Slot& slot = *_trade[i].slot;
        // With 2 unlocked slots and 1 running route, slot 0 shows the route, slot 1 is free and
        // slot 2 is locked. Routes beyond the unlocked count are not shown.
        const bool open = int(i) < _tradePresenter->maxUnlockedContracts();
        auto route = open && i < running.size() ? running[i] : nullptr;
        // Each step may yield null and passes it on, so a slot without route, agent or asset ends
        // up with an empty icon name.
        auto agent = route ? _tradePresenter->getAgent(route->contractGroup(), USUAL) : nullptr;
        auto asset = agent ? AssetModel::instance().getEntityData(*agent) : nullptr;
        slot.icon->load(asset ? asset->iconImage : "");
        slot.show(route ? "" : open ? "TradeRouteRiverExclamationBMD" : "IconBlueLockedBMD");
        slot.frame->setEnabled(open && hasWindow(TRADE));
        // From this, tick finds the transaction whose time it shows.
        _trade[i].route = route;
        _trade[i].words->setKey(route  ? "CodeString.TradeRouteComponent.NextDelivery"
                                : open ? "CodeString.TradeRouteComponent.Expired"
                                       : "CodeString.TradeRouteComponent.Locked");
    }
}

void CommandView::buildFleets() {
    constexpr Look HEADING = Look::DEFAULT.of(16).left().in(0xB4E0FF), TEXT = Look::DEFAULT.of(16).left().in(0xF0F0F0);
    _fleetsTab = addChild(make<Widget>(), 0, HEAD);
    _formation = _fleetsTab->addChild(make<Formation>(Point{10, 31}));
    _travelTime = _fleetsTab->label(Look::VALUE, {48, 93, 62, 20});
    _fleetsTab->image(PanelEnum::CONTAINER_NOTCHED_RIGHT_SMALL, {155, 39, 191, 163});
    _fleetName = _fleetsTab->label(HEADING.of(18), {150, 8, 196, 30});
    _fleetsTab->label(HEADING, {163, 44, 170, 20}, "CodeString.FleetSelection.State");
    _status = _fleetsTab->label(TEXT, {163, 64, 170, 20});
    _fleetsTab->label(HEADING, {163, 96, 170, 20}, "CodeString.FleetSelection.Target");
    _target = _fleetsTab->label(TEXT, {163, 116, 170, 20});
    _fleetsTab->label(HEADING, {163, 148, 170, 20}, "CodeString.FleetSelection.Cargo");
    _cargo = _fleetsTab->label(TEXT, {163, 168, 176, 20});
    _fleetButtons = _fleetsTab->addChild(make<Widget>());
    _presenter->addListenerForFleetUpdate(on<&CommandView::showFleets>(this));
}

// Those that are out, in columns above the panel.
void CommandView::showFleets() {
    constexpr int COLUMN = 4;
    _fleetButtons->deafen();
    _fleetButtons->removeChildren();
    // The presenter's focus goes before the player's last choice. A chosen fleet that is gone or
    // in no sector is dropped, and the loop then takes the first one that is out. So the choice
    // ends up empty only if no fleet is out.
    if (!_presenter->focusFleetID().empty()) _fleet = _presenter->focusFleetID();
    auto chosen = _presenter->getFleetVO(_fleet);
    if (!chosen || chosen->sector().empty()) _fleet.clear();
    int i = 0;
    for (const auto& fleet : _presenter->fleets()) {
        if (fleet->sector().empty()) continue;
        if (_fleet.empty()) _fleet = fleet->id;
        // Battle goes before place: red in battle, blue in the presenter's sector, gold elsewhere.
        const char* skin = fleet->inBattle                             ? ButtonEnum::FRAME_RED
                           : fleet->sector() == _presenter->sectorID() ? ButtonEnum::FRAME_BLUE
                                                                       : ButtonEnum::FRAME_GOLD;
        // Only fleets that are out are counted, four to a column from the bottom up, and further
        // columns go left. The division is between integers: i = 5 gives column 1 and step 2, so x
        // = 160 - 193 = -33 and y = -HEAD - 127.
        const double x = 160 - i / COLUMN * 193.0, y = -HEAD - 1 - (i % COLUMN + 1) * 63.0;
        auto row = _fleetButtons->button(skin, {x, y, 186, 60}, "", [this, id = fleet->id] { choose(id); });
        row->setSelected(fleet->id == _fleet);
        row->picture({132, 7, 48, 47}, assetOf(*fleet).smallImage);
        const double damage = 1 - fleet->currentHealth();
        // The red covers the picture from below: a damage of 0.25 starts it at 37 * 0.75 = 27.75
        // and makes it 9.25 high. It is added after the picture and before the frame, to lie
        // between them.
        if (damage > 0)
            row->addChild(make<Container>(), 135, 13)
                ->drawing()
                .fill(0xFF0000, 0.55)
                .rectangle(0, 37 * (1 - damage), 42, 37 * damage);
        row->image(PanelEnum::CHARACTER_FRAME, {132, 7, 48, 47});
        row->image("CargoIconBMD", {72, 34, 0, 0});
        row->label(Look::VALUE.of(13).left(), {97, 33, 36, 20})->setPlain(std::to_string(fleet->cargoPercent()) + "%");
        row->label(Look::DEFAULT.of(18).left(), {8, 4, 123, 26})->setPlain(fleet->name());
        ++i;
    }
    showFleet();
}

// The first click chooses, the second goes there.
void CommandView::choose(const std::string& id) {
    if (!_presenter->hudEnabled()) return;
    // The exchange returns the former choice, so again is true only if this fleet was already
    // chosen. A first click on a fleet of this sector passes false, false; on one elsewhere true,
    // false; a second click true, true.
    const bool again = std::exchange(_fleet, id) == id;
    auto fleet = _presenter->getFleetVO(id);
    if (!fleet) return;
    _presenter->selectFleet(id, again || fleet->sector() != _presenter->sectorID(), again);
    // Comes last, because id may belong to the button that showFleets removes.
    showFleets();
}

// Fills in the details of the chosen fleet; showFleets ends with it and tick repeats it. Movement
// comes from the entity in the world, and so does the cargo if the entity has a hold; otherwise
// the fleet's own figure is used.
void CommandView::showFleet() {
    constexpr double UNIT = 100;  // of coordinates as players read them
    auto fleet = _presenter->getFleetVO(_fleet);
    _formation->show(fleet.get());
    _fleetName->setPlain(fleet ? fleet->name() : "");
    // Emptied first, as only a moving fleet sets it again below.
    _travelTime->setPlain("");
    if (!fleet) {
        for (auto& text : {_status, _target, _cargo}) text->setPlain("");
        return;
    }
    auto coordinates = [&](double x, double y) {
        // 1250 is shown as 12: the fraction is cut off.
        _target->setKey("CodeString.Sector.RawCoords", {{"[[Number.CoordinateX]]", std::to_string(int(x / UNIT))},
                                                        {"[[Number.CoordinateY]]", std::to_string(int(y / UNIT))}});
    };
    auto entity = _presenter->getEntity(fleet->id);
    auto move = entity ? entity->get<Move>() : nullptr;
    auto hold = entity ? entity->get<Cargo>() : nullptr;
    const int cargo = hold ? int(hold->cargo) : fleet->currentCargo;
    // The percentage multiplies first, since integers would turn 250 / 1000 into 0; this way it is
    // 25. A fleet with no room counts as 0 percent.
    _cargo->setKey(
        "CodeString.Sector.CargoCapacity",
        {{"[[Number.CurrentCargoCount]]", StringUtil::commaFormatNumber(cargo)},
         {"[[Number.MaxCargoCount]]", StringUtil::commaFormatNumber(fleet->maxCargo())},
         {"[[Number.CargoPercent]]", std::to_string(fleet->maxCargo() ? 100 * cargo / fleet->maxCargo() : 0)}});
    // The first match wins: battle before movement, movement before defence.
    if (fleet->inBattle) {
        _status->setKey("CodeString.Fleet.Status.Battle");
        coordinates(fleet->sectorLocationX, fleet->sectorLocationY);
    } else if (move && move->moving) {
        _status->setKey("CodeString.Fleet.Status.Moving");
        coordinates(move->destination.x, move->destination.y);
        _travelTime->setPlain(StringUtil::getBuildTime(std::max(0.0, move->totalTime - move->time), 2));
    } else if (!fleet->defendTarget.empty()) {
        _status->setKey("CodeString.Alert.Battle.DefendingStatus");
        _target->setKey("Starbase");
    } else {
        _status->setKey("CodeString.Fleet.Status.Idle");
        _target->setKey("CodeString.Shared.None");
    }
}

void CommandView::tick() {
    if (_fleetsTab->visible()) return showFleet();
    constexpr double MINUTE = 60000;
    for (const Contract& contract : _trade) {
        auto running = contract.route ? _tradePresenter->getTradeRouteTransaction(contract.route->id) : nullptr;
        // The remainder is the time to the next delivery, with the frequency in minutes: if 150
        // minutes are left and the frequency is 60, it shows 30 minutes.
        contract.time->setPlain(
            running ? shortTime(std::fmod(running->timeRemainingMS(), contract.route->frequency * MINUTE)) : "");
    }
}
