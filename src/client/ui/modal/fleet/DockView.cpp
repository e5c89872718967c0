/*
 * Lets the player fill a fleet's slots, repair the fleet, and launch or recall it. The add methods
 * build the controls once; after that, refresh() derives everything on display from the presenter
 * and the shown fleet. It runs after changes to transactions, resources or fleets, after a
 * selection, and at each tick during a repair. The actions pass their orders to the presenter
 * rather than changing the fleet here. Most of the code relies on _fleet being set, so refresh()
 * turns to showNoFleet() when there is none.
 */
#include "ui/modal/fleet/DockView.h"

#include <algorithm>
#include <cmath>

#include "enum/FleetStateEnum.h"
#include "enum/ToastEnum.h"
#include "model/RecordList.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/Constant.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/ProgressBar.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/fleet/DockButtons.h"
#include "ui/modal/fleet/ShipSelectionView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

namespace {

constexpr double RIGHT = 398, WIDTH = 569;

// addFigures() makes one bar for each entry and showFigures() fills them by the same index, so
// this is also their order on the screen. Damage, health and cargo are measured against a full
// fleet, but the speed against a single ship.
const struct {
    const char* name;
    int ships;  // the bar's maximum is this number times the maximum of one ship
    double (*value)(const FleetVO&);
} STATS[] = {{"shipDps", FleetVO::SLOTS, [](const FleetVO& fleet) { return double(fleet.damage()); }},
             {"health", FleetVO::SLOTS, [](const FleetVO& fleet) { return std::round(fleet.healthAmount()); }},
             {"cargo", FleetVO::SLOTS, [](const FleetVO& fleet) { return double(fleet.maxCargo()); }},
             {"mapSpeed", 1, [](const FleetVO& fleet) { return fleet.sectorSpeed(); }}};

}  // namespace

void DockView::init() {
    window("CodeString.Docks.Title", 970, 598);
    addFleets();
    addShips();
    addFigures();
    addRepair();
    addOrders();
    // refresh() starts and stops the timer, so it must exist before the first refresh, like all
    // the controls above.
    _timer = make<Timer>(1s);
    _timer->tick.add(on<&DockView::tick>(this));
    _presenter->addTransactionListener(on<&DockView::refresh>(this));
    _presenter->addResourcesListener(on<&DockView::refresh>(this));
    _presenter->addListenerOnFleetUpdated(on<&DockView::refresh>(this));
    refresh();
}

// The buttons stand 95 apart, at 29, 124, 219 and so on. Places beyond the player's fleets are
// made too, and refresh() shows them as locked.
void DockView::addFleets() {
    for (int i = 0; i < int(FleetModel::MOST_FLEETS); ++i)
        _fleets.push_back(addChild(make<FleetButton>(Point{29 + i * (FleetButton::WIDTH + 12), 58},
                                                     whileAlive(this, [=, this] { choose(i); }))));
}

void DockView::addShips() {
    // The index is the slot number in the fleet, so the first place belongs to the flagship. The
    // assertion keeps the table in step with the number of slots.
    constexpr Point PLACES[] = {{146, 153}, {37, 211}, {254, 211}, {37, 335}, {254, 335}, {146, 391}};
    static_assert(std::size(PLACES) == FleetVO::SLOTS);
    for (int i = 0; i < FleetVO::SLOTS; ++i)
        _ships.push_back(addChild(make<ShipButton>(PLACES[i], i == 0, whileAlive(this, [=, this] { chooseSlot(i); }))));
    label(Look::H5.left(), {35, 150, 108, 22}, "CodeString.Docks.Status");
    _status = label(Look::VALUE.left().broken().capitals(), {35, 172, 112, 40});
    label(Look::H5.right(), {276, 150, 106, 22}, "CodeString.Dock.FleetHealth");
    _health = label(Look::VALUE.right(), {276, 172, 106, 22});
    _shipButton =
        button(ButtonEnum::BLUE_A, {35, 520, 170, 42}, "CodeString.Docks.ShipSelection.Add", [this] { changeShip(); });
    _refitButton =
        button(ButtonEnum::BLUE_A, {218, 520, 170, 42}, "CodeString.Shipyard.RefitShipBtn", [this] { refitShip(); });
}

void DockView::addFigures() {
    auto info = panel({RIGHT, 150, WIDTH, 172}, "CodeString.Dock.FleetInfo");
    info->label(Look::H5.left(), {12, 5, 80, 28}, "CodeString.Dock.FleetName");
    info->image(PanelEnum::INPUT_BOX_BLUE, {96, 8, 220, 24});
    _name = info->label(Look::H4.left(), {104, 6, 180, 28});
    _nameButton = info->button(ButtonEnum::EDIT, {290, 9, 0, 0}, "", whileAlive(this, [this] { rename(); }));
    info->label(Look::H5.left(), {340, 6, 110, 28}, "CodeString.Dock.FleetRating");
    _rating = info->label(Look::VALUE.of(16).right(), {450, 6, 106, 28});
    info->label(Look::H5.left(), {12, 40, 80, 28}, "CodeString.Dock.FleetPower");
    _powerBar = info->addChild(make<ProgressBar>(Rectangle{96, 43, 460, 22}, PanelEnum::STATBAR_GREY));
    _power = info->label(Look::VALUE.overWorld(), {96, 43, 460, 22});
    _hint = info->label(Look::BODY.of(14).middle(), {12, 92, WIDTH - 24, 40}, "CodeString.Dock.Subtitle");

    auto stats = panel({RIGHT, 330, WIDTH, 240}, "CodeString.Dock.FleetStats");
    for (double y = 16; auto& stat : STATS) {
        _stats.push_back(stats->addChild(make<StatBar>(Rectangle{14, y, WIDTH - 28, 30}, stat.name, stat.ships)));
        y += 49;
    }
}

// The costs and the repair buttons take up the same area as the name and the progress of a running
// repair. refresh() hides the former while a repair runs.
void DockView::addRepair() {
    constexpr double Y = 257;
    _costs = addChild(make<ResourceComponent>(Rectangle{RIGHT + 7, Y - 2, 277, 58}, 2, ResourceComponent::PLAIN));
    _repair = addChild(make<ActionComponent>(
        Point{690, Y}, "CodeString.Docks.RepairBtn", "CodeString.Docks.RepairNowBtn",
        [this] { return _presenter->canRepair(*_fleet).purchaseVO; },
        [this](PurchaseTypeEnum purchaseType) { _presenter->repairFleet(*_fleet, purchaseType); }));
    // the fleet under repair may not be the one that is shown
    _repairName = label(Look::H4.right(), {RIGHT + 12, Y, 256, 55});
    _progress = addChild(make<ActionInProgressComponent>(
        Point{681, Y}, [this] { return _presenter->dockTransaction(); },
        [this] {
            // The transaction is fetched again at the click, since the repair may have ended in
            // the meantime.
            if (auto repair = _presenter->dockTransaction()) _presenter->cancelTransaction(*repair);
        },
        [this] {
            if (speedUp(_presenter->dockTransaction())) destroy();
        }));
}

void DockView::addOrders() {
    _siegeHint = label(Look::BODY.of(14).middle(), {35, 576, 432, 54}, "CodeString.Docks.RelieveBaseHint");
    _visitButton =
        button(ButtonEnum::BLUE_A, {478, 582, 239, 42}, "CodeString.Docks.DefendBaseBtn", [this] { goToFleet(); });
    tooltip(*_visitButton, [this] {
        if (!_fleet || !canLeave(*_fleet)) return std::string();
        return Localization::getString(_presenter->isBesieged() ? "CodeString.Docks.RelieveBaseHint"
                                                                : "CodeString.Docks.DefendBaseHint");
    });
    // One button serves both orders: it launches a fleet that is at home, whose sector is empty,
    // and recalls one that is away. showOrders() sets the matching text.
    _launchButton = button(ButtonEnum::GREEN_A, {728, 582, 239, 42}, "CodeString.Docks.LaunchFleetBtn",
                           [this] { _fleet->sector().empty() ? launch() : recall(); });
    _launchButton->name = "Launch";
}

// Falls back to the first fleet if the selected one isn't found. Everything after the check for a
// missing fleet dereferences _fleet.
void DockView::refresh() {
    _fleet = _presenter->getFleet(_presenter->selectedFleetID());
    if (!_fleet && !_presenter->fleets().empty()) _fleet = *_presenter->fleets().begin();
    const auto repair = _presenter->dockTransaction();
    repair ? _timer->start() : _timer->stop();
    // A dock transaction has the id of the fleet that it repairs.
    auto repairs = [&](const FleetVO& fleet) { return repair && repair->id == fleet.id; };
    for (std::size_t i = 0; i < _fleets.size(); ++i) {
        // With two fleets, the places from index 2 on get null and appear locked.
        auto fleet = i < _presenter->fleets().size() ? _presenter->fleets()[i] : nullptr;
        _fleets[i]->show(fleet.get(), fleet && fleet == _fleet, fleet && repairs(*fleet), fleet && canLeave(*fleet));
    }
    const bool besieged = _presenter->isBesieged();
    _siegeHint->setVisible(besieged && _fleet && _fleet->sector().empty());
    if (!_fleet) return showNoFleet();
    _fleet->updateFleetStats();
    showShips(repairs(*_fleet));
    showFigures();
    showOrders(repairs(*_fleet));

    // Any running repair rules out a new one, even if it belongs to a fleet other than the one
    // shown.
    const bool mend = !repair && _fleet->needsRepair() && _fleet->sector().empty();
    if (!repair && _progress->ran()) holdClicks(*_repair);  // the player may have meant the repair that has just ended
    const PurchaseVO purchase = _presenter->canRepair(*_fleet).purchaseVO;
    _costs->show(purchase.costs, purchase.missing);
    _costs->setVisible(mend);
    _repair->refresh(mend);
    _repair->setVisible(mend);
    _progress->refresh();
    // The repaired fleet is looked up by its id, because it may not be the shown one.
    auto mended = repair ? _presenter->getFleet(repair->id) : nullptr;
    _repairName->setPlain(mended ? mended->name() : "");
    _hint->setVisible(!besieged && !mend && !repair && _fleet->sector().empty() &&
                      _presenter->dockLevel() < BuildingVO::HIGHEST_LEVEL);
}

// The actions behind these controls dereference _fleet, so they are all disabled or hidden. The
// fleet buttons are already locked by then, because each of them was shown with null.
void DockView::showNoFleet() {
    for (auto& ship : _ships) ship->setEnabled(false);
    for (auto& order : {_visitButton, _launchButton}) order->setEnabled(false);
    for (auto& button : {_shipButton, _refitButton, _nameButton}) button->setVisible(false);
    _costs->setVisible(false);
    _repair->setVisible(false);
}

void DockView::showShips(bool repairing) {
    // An empty fleet has to begin with its flagship: the selection returns to slot 0, and the
    // other slots stay disabled until there is a ship.
    if (!_fleet->numOfShips()) _slot = 0;
    for (int i = 0; i < FleetVO::SLOTS; ++i) {
        _ships[i]->show(_fleet->ships()[i], *_fleet, repairing);
        _ships[i]->setEnabled(i == 0 || _fleet->numOfShips());
        _ships[i]->setSelected(i == _slot && !isBusy());
    }
    // If this constant is positive, ships can't be changed until the whole fleet is repaired. A
    // fleet at 0.8 health then shows neither the button to add or remove a ship nor the one to
    // refit it.
    const bool wholeFirst = constant("isNewRepairSystemActive") > 0;
    const bool open = !isBusy() && !(wholeFirst && _fleet->currentHealth() < 1);
    const auto& ship = _fleet->ships()[_slot];
    _shipButton->setKey(ship ? "CodeString.Docks.ShipSelection.Remove" : "CodeString.Docks.ShipSelection.Add");
    _shipButton->setVisible(open);
    // A refit needs a ship without damage, whatever the constant says.
    _refitButton->setVisible(open && ship && ship->currentHealth() == 1);
}

void DockView::showFigures() {
    _name->setPlain(_fleet->name());
    _nameButton->setVisible(_fleet->sector().empty());
    _rating->setNumber(_fleet->level);
    // A health of 0.456 is shown as 46 percent.
    _health->setKey("CodeString.Shared.Percent",
                    {{"[[Number.PercentValue]]", std::to_string(std::lround(_fleet->currentHealth() * 100))}});
    for (std::size_t i = 0; i < _stats.size(); ++i) _stats[i]->setValue(STATS[i].value(*_fleet));
    const double used = _fleet->powerUsage(), most = _presenter->maxFleetPower();
    // The check avoids dividing 0 by 0 when both the usage and the maximum are 0. A usage of 120
    // with a maximum of 100 gives 1.2 and turns the bar red.
    _powerBar->setAmount(used > 0 ? used / most : 0);
    _powerBar->setColor(used > most ? 0xE04040 : 0x2EA34A);
    _power->setKey("CodeString.Shared.OutOf", {{"[[Number.MinValue]]", StringUtil::commaFormatNumber(used)},
                                               {"[[Number.MaxValue]]", StringUtil::commaFormatNumber(most)}});
}

// Picks the first row of the table that holds, so the order of the rows is their priority: being
// away comes before any hindrance to a launch. An unarmed fleet matches none of the special rows
// and appears as ready, since launch() deals with it.
void DockView::showOrders(bool repairing) {
    // A fleet that is already on its way back can't be recalled again, so its button is disabled.
    const bool returns = _fleet->state == FleetStateEnum::DOCKING || _fleet->state == FleetStateEnum::FORCED_RECALLING;
    const Hindrance hindrance = Requirements::toLaunch(*_fleet, _presenter->maxFleetPower());
    const char* away = _fleet->inBattle ? "CodeString.Docks.Status.InCombat" : whereabouts(_fleet.get());
    const char* home =
        hindrance == Hindrance::OVERPOWERED ? "CodeString.Docks.Status.Overpowered" : "CodeString.Docks.Status.Ready";
    // A repair takes precedence over too much power. The row for destroyed fleets is skipped
    // during a repair as well, so such a fleet reaches the last row and shows this text.
    if (repairing) home = "CodeString.Docks.Status.Repairing";
    const struct {
        bool holds;
        const char *status, *visit, *launch;
        bool canLaunch = false, canVisit = false;
    } states[] = {{!_fleet->sector().empty(), away, "CodeString.Docks.GotoFleetBtn", "CodeString.Docks.RecallFleetBtn",
                   !returns, true},
                  {hindrance == Hindrance::NO_SHIPS, "CodeString.Docks.Status.Offline", "CodeString.Docks.OfflineBtn",
                   "CodeString.Docks.OfflineBtn"},
                  {hindrance == Hindrance::NO_FLAGSHIP, "CodeString.Docks.NoFlagShipBtn",
                   "CodeString.Docks.NoFlagShipBtn", "CodeString.Docks.NoFlagShipBtn"},
                  {hindrance == Hindrance::DESTROYED && !repairing, "CodeString.Docks.NeedToRepairBtn",
                   "CodeString.Docks.NeedToRepairBtn", "CodeString.Docks.NeedToRepairBtn"},
                  {true, home, "CodeString.Docks.DefendBaseBtn", "CodeString.Docks.LaunchFleetBtn",
                   canLeave(*_fleet) && !repairing}};
    // The last row holds in every case, so the search finds a row and the result can be
    // dereferenced.
    auto& state = *std::ranges::find_if(states, [](auto& one) { return one.holds; });
    _status->setKey(state.status);
    _visitButton->setKey(state.visit);
    _visitButton->setEnabled(state.canVisit);
    _launchButton->setKey(state.launch);
    _launchButton->setEnabled(state.canLaunch);
}

// The repair is brought up to date first, so that refresh() shows its new state.
void DockView::tick() {
    _presenter->updateRepair();
    refresh();
}

// Needs a shown fleet, as it dereferences _fleet.
bool DockView::isBusy() const {
    auto repair = _presenter->dockTransaction();
    return !_fleet->sector().empty() || (repair && repair->id == _fleet->id);
}

// Whether the player can launch the fleet. A lack of weapons doesn't count here: launch() shows a notice about it.
bool DockView::canLeave(const FleetVO& fleet) const {
    auto repair = _presenter->dockTransaction();
    const Hindrance hindrance = Requirements::toLaunch(fleet, _presenter->maxFleetPower());
    return fleet.sector().empty() && !(repair && repair->id == fleet.id) &&
           (hindrance == Hindrance::NONE || hindrance == Hindrance::UNARMED);
}

// The number is an index into the presenter's fleets. Locked places have no entry there, and their
// buttons are disabled. The slot goes back to the flagship, as the former selection belonged to
// another fleet.
void DockView::choose(int fleet) {
    _presenter->setSelectedFleetID(_presenter->fleets()[std::size_t(fleet)]->id);
    _slot = 0;
    refresh();
    // This has to follow refresh(), which may itself put a hold on the buttons when a repair has
    // just ended.
    _repair->heldUntil = 0;  // the player has selected this fleet himself: its repair buttons work at once
}

// A click on an occupied slot just selects it, while an empty one also leads straight to the
// choice of a ship. _slot is set first, because addShip() fills the slot that it names.
void DockView::chooseSlot(int slot) {
    if (isBusy()) return;
    _slot = slot;
    refresh();
    if (!_fleet->ships()[slot]) addShip();
}

void DockView::changeShip() {
    // The copied pointer keeps the ship and its id alive while the presenter takes it out of the
    // slot.
    const auto ship = _fleet->ships()[_slot];
    ship ? _presenter->removeShipFromFleet(*_fleet, ship->id) : addShip();
}

void DockView::addShip() {
    // Ships that are still being built don't count. The test also holds for an empty list, so both
    // cases lead to the offer to open the shipyard.
    if (std::ranges::none_of(_presenter->unassignedShips(), &ShipVO::built))
        return showConfirmation("CodeString.Alert.NoShips.Title", "CodeString.Alert.NoShips.Body",
                                {{"CodeString.Alert.NoShips.OpenShipyardBtn",
                                  [this] {
                                      showView<ShipyardView>();
                                      destroy();
                                  },
                                  ButtonEnum::GREEN_A},
                                 {"CodeString.Shared.CloseBtn"}});
    showView<ShipSelectionView>([this](auto& list) {
        list.choose = whileAlive(this, [this](const std::shared_ptr<ShipVO>& ship) {
            // The list may stay open for a while, so everything is checked again at the moment of
            // choice: the ship must still be free, the fleet at home and not under repair, and the
            // slot empty. The ship goes to the fleet and slot that are selected by then.
            const bool idle = ship->built && std::ranges::count(_presenter->unassignedShips(), ship);
            if (idle && !isBusy() && !_fleet->ships()[_slot]) _presenter->assignShipToFleet(*_fleet, ship, _slot);
        });
    });
}

void DockView::refitShip() {
    const auto ship = _fleet->ships()[_slot];
    if (!ship) return;
    const auto work = _presenter->shipyardTransaction();
    // The function holds `ship` by reference, so it must run before showView() returns.
    if (!work) return void(showView<ShipyardView>([&](auto& shipyard) { shipyard.refitShip(*ship); }));
    // The shipyard is occupied, so the player is offered to speed up its present work instead. The
    // last function tells whether that same work is still going on, since the question loses its
    // point once it ends.
    showConfirmation("CodeString.Alert.ShipyardBusy.Title", "CodeString.Alert.ShipyardBusy.Body",
                     {{"CodeString.Shared.SpeedUp",
                       [=, this] {
                           if (speedUp(work)) destroy();
                       },
                       ButtonEnum::GREEN_A},
                      {"CodeString.Shared.CancelBtn"}},
                     [=, this] { return _presenter->shipyardTransaction() == work; });
}

void DockView::launch() {
    std::vector<std::shared_ptr<FleetVO>> leaving{_fleet};
    // isQueued() has to be asked first. A locked place has no visible box, so its index, which may
    // lie beyond the presenter's list, is never used. The shown fleet is left out here because it
    // already heads the list, ticked or not.
    for (std::size_t i = 0; i < _fleets.size(); ++i)
        if (_fleets[i]->isQueued() && _presenter->fleets()[i] != _fleet) leaving.push_back(_presenter->fleets()[i]);
    const int most = _presenter->maxFleetPower();
    // One unarmed fleet holds back the whole group. The view then stays open, so that the player
    // can change the ships or the ticks.
    if (std::ranges::any_of(leaving,
                            [=](auto& fleet) { return Requirements::toLaunch(*fleet, most) == Hindrance::UNARMED; }))
        return showToast(ToastEnum::WRONG, nullptr, {"CodeString.DockView.NoWeaponError"});
    _presenter->launchFleet(leaving);
    destroy();
}

// A fleet in battle can't be recalled, and the player gets a notice instead. Unlike after a
// launch, the view stays open, and refresh() shows the new state.
void DockView::recall() {
    if (_fleet->inBattle) return showToast(ToastEnum::WRONG, nullptr, {"CodeString.ContextMenu.Sector.FleetFights"});
    _presenter->recallFleet(*_fleet);
}

void DockView::goToFleet() {
    _presenter->gotoFleet(*_fleet);
    destroy();
}

void DockView::rename() {
    showInputAlert("CodeString.Alert.ChangeFleetName.Title", "CodeString.Alert.ChangeFleetName.Body",
                   {.text = _fleet->name(), .maxCharacters = PlayerText::NAME},
                   [this, fleet = _fleet](const std::string& name) {
                       if (!name.empty()) _presenter->changeFleetName(*fleet, name);
                   });
}
