/*
 * Compares a building as it stands with the same building under a planned module, and orders that
 * module or follows the work on it. init creates the widgets once and takes up the choice kept in
 * refitPlans; refresh then sets values and visibility after a choice, a transaction or a change of
 * resources. Both sides of the comparison come from refitted(), except during a refit. The
 * building must be set before init, which dereferences it.
 */
#include "ui/modal/building/RefitBuildingView.h"

#include "enum/StarbaseConstructionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/RequirementVO.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/information/StatInformationView.h"
#include "ui/modal/shipyard/ComponentSelection.h"
#include "ui/modal/shipyard/RefitPlan.h"
#include "util/StatCalcUtil.h"

namespace {

// Only the name is required: {"health"} leaves value null and uses health for its bar as well,
// while the turret's buildingDps has its own getter and borrows the label and maximum of shipDps.
struct Stat {
    const char* name;
    int (BuildingVO::*value)() const = nullptr;  // nullptr: StatCalcUtil computes the value by its name
    const char* bar = name;                      // the stat that gives the bar its label and its maximum
};
const std::vector<Stat> TURRET = {
    {"buildingDps", &BuildingVO::buildingDps, "shipDps"}, {"health"}, {"profile"}, {"armor"}, {"masking"}};
const std::vector<Stat> SHIELD = {{"forceShielding", &BuildingVO::forceShielding},
                                  {"explosiveShielding", &BuildingVO::explosiveShielding},
                                  {"energyShielding", &BuildingVO::energyShielding},
                                  {"health"},
                                  {"profile"},
                                  {"armor"},
                                  {"masking"}};

bool isTurret(const BuildingVO& building) {
    return building.asset() == TypeEnum::POINT_DEFENSE_PLATFORM;
}

double valueOf(const Stat& stat, const BuildingVO& building) {
    return stat.value ? (building.*stat.value)() : StatCalcUtil::entityStatCalc(building, stat.name);
}

}  // namespace

void RefitBuildingView::init() {
    const bool turret = isTurret(*_building);
    // Only the first slot can be refitted here; front() needs a slot list with at least one entry.
    _slot = _building->getValue("slots").list().front().text();
    _choice = (*refitPlans)[_building->id].modules;
    dialog("RefitWindowBGBMD", turret ? "CodeString.BuildRefit.Title.Turret" : "CodeString.BuildRefit.Title.Shield");
    auto left = panel({24, 58, 262, 286}, turret ? "CodeString.ComponentSelection.Title.BaseTurrets"
                                                 : "CodeString.ComponentSelection.Title.BaseShields");
    left->picture({35, 8, 192, 130}, assetOf(*_building).iconImage);
    _slotButton = left->addChild(make<ComponentSelection>(_slot, Point{131, 176}));
    _slotButton->action = whileAlive(this, [this] { chooseModule(); });
    _slotButton->setName(left->label(Look::H4.capitals(), {10, 218, 242, 26}));
    _infoButton = left->button("TradeRouteInfoBtn", {232, 8, 0, 0}, "", {});

    auto right = panel({300, 58, 336, 286}, "CodeString.Shared.Stats");
    const auto& stats = turret ? TURRET : SHIELD;
    constexpr double ROOM = 252;
    // The bars share 252 units of height: five turret stats stand 50.4 apart, seven shield stats
    // 36. The size is read before the new bar is added, so the first one sits at y = 8.
    for (const Stat& stat : stats)
        _stats.push_back(right->addChild(make<StatBar>(
            Rectangle{12, 8 + double(_stats.size()) * ROOM / double(stats.size()), 312, 28}, stat.bar, 1, stat.name)));

    _noChanges = label(Look::H5.in(Look::RED), {24, 370, 262, 55}, "CodeString.Shipyard.NoChanges");
    _costs = addChild(make<ResourceComponent>(Rectangle{24, 370, 262, 55}, 2));
    _action = addChild(make<ActionComponent>(
        Point{364, 370}, "CodeString.Shared.RefitBtn", "CodeString.Shared.RefitNowBtn",
        [this] {
            return _presenter->getRequirements(TransactionEvent::STARBASE_REFIT_BUILDING, refitted(_choice)).purchaseVO;
        },
        [this](PurchaseTypeEnum purchaseType) { order(purchaseType); }));
    _action->busy = [this] { return offerSpeedUp(); };
    _progress = addChild(make<ActionInProgressComponent>(
        Point{364, 370}, [this] { return job(); },
        [this] {
            if (auto refit = job()) _presenter->cancelTransaction(*refit, whileAlive(this, [this] { destroy(); }));
        },
        [this] {
            if (speedUp(job())) destroy();
        }));
    _presenter->addTransactionListener(on<&RefitBuildingView::refresh>(this));
    _presenter->addResourcesListener(on<&RefitBuildingView::refresh>(this));
    refresh();
}

void RefitBuildingView::refresh() {
    if (!_presenter->getBuildingVO(_building->id)) return destroy();
    // A running refit leaves nothing to choose. The comparison then takes _building itself,
    // because refitted() marks its copy DONE and gives it no refit modules but those in its
    // argument.
    if (job()) _choice = {};
    auto now = refitted({}), then = job() ? _building : refitted(_choice);
    auto module = then->fittedIn(_slot);
    // Modules are compared by pointer. With no refit running, picking the module that is already
    // fitted is no change and brings up the red label; emptying a filled slot is a change, but
    // both the label and the costs stay hidden.
    const bool changes = module != now->fittedIn(_slot);
    _slotButton->setEnabled(!job());
    _slotButton->setModule(module);
    _infoButton->setVisible(module != nullptr);
    _infoButton->action = [=] { showView<StatInformationView>([&](auto& view) { view.setUp(module); }); };
    const auto& stats = isTurret(*_building) ? TURRET : SHIELD;
    for (std::size_t i = 0; i < stats.size(); ++i)
        _stats[i]->setValue(valueOf(stats[i], *then), valueOf(stats[i], *now));

    const PurchaseVO purchase = _presenter->getRequirements(TransactionEvent::STARBASE_REFIT_BUILDING, then).purchaseVO;
    _costs->show(purchase.costs, purchase.missing);
    _costs->setVisible(changes && module && !job());
    _noChanges->setVisible(!changes && !job());
    _action->refresh(changes);
    _action->setVisible(!job());
    _progress->refresh();
}

// Returns a copy of the building as it would be with these modules; without modules, as it is now. The building's own
// record stays unchanged until the refit is ordered.
std::shared_ptr<BuildingVO> RefitBuildingView::refitted(const SlotModules& modules) const {
    auto building = make<BuildingVO>();
    building->id = _building->id;
    building->buildState = StarbaseBuildStateEnum::DONE;
    building->setModules(_building->modules());
    building->setPrototype(_building->prototype());
    building->setRefitModules(modules);
    building->calculateCosts();
    return building;
}

void RefitBuildingView::chooseModule() {
    // A null module is a choice too: {slot, null} empties the slot, whereas an empty map means the
    // building as it is. The plan and _choice are written together, so a later window for this
    // building can start from the same choice.
    auto take = [this](const PrototypeVOPtr& module) {
        _choice = (*refitPlans)[_building->id].modules = {{_slot, module}};
        refresh();
    };
    showView<ConstructionView>([&](auto& list) { list.openOn(refitted(_choice), _slot, whileAlive(this, take)); });
}

void RefitBuildingView::order(PurchaseTypeEnum purchaseType) {
    _presenter->performTransaction(TransactionEvent::STARBASE_REFIT_BUILDING, _building, purchaseType, _choice);
    onClose();
}

// Drops the plan, so that the next window starts without a choice. The callers that use destroy()
// directly leave the plan in refitPlans.
void RefitBuildingView::onClose() {
    refitPlans->erase(_building->id);
    destroy();
}

TransactionPtr RefitBuildingView::job() const {
    // The presenter may report other work on this building, such as an upgrade; that gives null
    // here.
    auto work = _presenter->getStarbaseBuildingTransaction("", _building->id);
    return work && work->type == TransactionEvent::STARBASE_REFIT_BUILDING ? work : nullptr;
}

// Looks for work in the whole DEFENSE category, not just on this building. If there is some, asks
// whether to speed it up and returns true. The question applies only while that same work is going
// on; its check copies busyWith, as it is used after this call has returned.
bool RefitBuildingView::offerSpeedUp() {
    auto busyWith = [this] { return _presenter->getStarbaseBuildingTransaction(StarbaseConstructionEnum::DEFENSE); };
    const auto work = busyWith();
    if (work)
        showConfirmation("CodeString.Alert.BuildRefit.Title", "CodeString.Alert.BuildRefit.Body",
                         {{"CodeString.Shared.SpeedUp", [=] { speedUp(work); }, ButtonEnum::GOLD_A},
                          {"CodeString.Shared.CancelBtn"}},
                         [=] { return busyWith() == work; });
    return work != nullptr;
}
