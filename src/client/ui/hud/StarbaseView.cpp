/*
 * Builds the context menu of a clicked building or platform in the starbase. The handler first
 * gathers the work in progress on it, then goes through the states from the most restrictive to
 * the freest: platform, damaged, under unconfirmed construction, idle, busy. Each state adds its
 * choices and ends with `finish`, which hands over the menu, so the order of these tests decides
 * what the player is offered.
 */
#include "ui/hud/StarbaseView.h"

#include <algorithm>

#include "enum/TypeEnum.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/State.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Entity.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/ContextMenu.h"
#include "ui/modal/building/RefitBuildingView.h"
#include "ui/modal/building/RepairBaseView.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/shipyard/ShipyardView.h"

namespace {

// Buildings that have a catalogue of research, and the text key of the choice that opens it.
struct {
    // Compared with the building's item class. The class is then passed on to open the research
    // view on the matching catalogue.
    const char* type;
    const char* key;
} constexpr LABORATORIES[] = {
    {TypeEnum::SHIPYARD, "CodeString.ContextMenu.Starbase.ShipDesigner"},
    {TypeEnum::DEFENSE_DESIGN, "CodeString.ContextMenu.Starbase.ResearchDefenses"},
    {TypeEnum::WEAPONS_FACILITY, "CodeString.ContextMenu.Starbase.ResearchWeapons"},
    {TypeEnum::ADVANCED_TECH, "CodeString.ContextMenu.Starbase.ResearchTech"},
};

// Types of work that the player can cancel, and the text keys of the choices.
struct {
    // Compared with the type of a transaction. The order of the rows is also the order of the
    // choices in the menu.
    const char* type;
    const char* key;
} constexpr CANCELS[] = {
    {TransactionEvent::STARBASE_BUILDING_BUILD, "CodeString.ContextMenu.Starbase.CancelBuild"},
    {TransactionEvent::STARBASE_RESEARCH, "CodeString.ContextMenu.Starbase.CancelResearch"},
    {TransactionEvent::STARBASE_BUILDING_UPGRADE, "CodeString.ContextMenu.Starbase.CancelUpgrade"},
};

}  // namespace

void StarbaseView::init() {
    _presenter->addBaseInteractionListener(on<&StarbaseView::popContextMenuFromEntity>(this));
    _presenter->addOnGenericAllianceMessageRecievedListener(on<&StarbaseView::onAllianceMessage>(this));
    pinAlsoInTraining([](double, double, double) { return Point{}; });
}

void StarbaseView::popContextMenuFromEntity(int x, int y, Entity& entity) {
    const bool isPlatform = entity.has<Platform>();
    // An entity that isn't a platform must have a Building component, as it is dereferenced
    // unchecked.
    auto building = isPlatform ? entity.get<Platform>()->buildingVO : entity.get<Building>()->buildingVO;
    const State* state = entity.get<State>();
    // A copy, because a repair may be put in front below and the list in the State component must
    // not change. Without a State there is no work.
    auto works = state ? state->transactions : std::vector<TransactionPtr>();
    // Anything short of full health counts: 0.99 is damaged, 1 is not.
    const bool isDamaged = building->currentHealth() < 1;
    // a repair of the whole base isn't among the works of a building
    const auto repair = isDamaged ? _presenter->getBaseRepairTransaction(building->id) : nullptr;
    if (repair && repair->id.empty()) works.insert(works.begin(), repair);
    // The front of the list stands for the current work. Null means that the building is idle, and
    // the rest of the method relies on this.
    const TransactionPtr first = works.empty() ? nullptr : works.front();
    // construction on this building, also while the server hasn't confirmed the order
    const TransactionPtr construction = _presenter->getStarbaseBuildingTransaction("", building->id);
    // Returns the first work of this type, or null if there is none.
    auto workOf = [&](const char* type) {
        auto work = std::ranges::find(works, type, &TransactionVO::type);
        return work == works.end() ? nullptr : *work;
    };
    auto menu = make<ContextMenu>();
    menu->setup(Localization::getString(assetOf(*building).visibleName), {double(x), double(y)}, 150,
                Localization::getStringWithTokens("CodeString.Shared.Level",
                                                  {{"[[Number.Level]]", std::to_string(building->level())}}));
    auto choice = menu->choicesOf(this);
    // The helpers hold references and are called only within this method. The actions run later,
    // so they copy the pointer to the building.
    auto details = [building] { showView<ConstructionInfoView>([&](auto& view) { view.setup(building); }); };
    auto move = [&] { choice("CodeString.ContextMenu.Starbase.Move", [this] { _presenter->moveEntity(); }); };
    auto refit = [&] {
        choice("CodeString.ContextMenu.Starbase.Refit",
               [building] { showView<RefitBuildingView>([&](auto& view) { view.setBuildingVO(building); }); });
    };
    auto upgrade = [&] {  // only shows the details of a building that is at its last level
        // The building's data names its next level. If no prototype is found under that name,
        // there is nothing left to upgrade to.
        const bool grows =
            PrototypeModel::instance().getBuildingPrototype(building->getUnsafeValue("upgrade").text()) != nullptr;
        choice(grows ? "CodeString.ContextMenu.Starbase.Upgrade" : "CodeString.ContextMenu.Starbase.Details", details);
    };
    auto finish = [&] { ViewController::instance().notify(menu); };

    if (isPlatform) {
        move();
        if (building->getUnsafeValue("canBeRecycled")) choice("CodeString.ContextMenu.Starbase.Details", details);
        return finish();
    }
    // A damaged building that isn't being repaired offers only the repair and the move. This comes
    // before the choices for idle buildings, so that it can't be used or upgraded first.
    if (isDamaged && !workOf(TransactionEvent::STARBASE_REPAIR_BASE)) {
        choice("CodeString.ContextMenu.Starbase.Repair", [] { showView<RepairBaseView>(); });
        move();
        return finish();
    }
    // Construction is known but isn't among the works yet, so there is no transaction to speed up
    // or cancel. Returning here also keeps the choices for an idle building from appearing.
    if (!first && construction) {
        move();
        return finish();
    }
    const std::string& type = building->itemClass();
    if (!first) {
        if (type == TypeEnum::CONSTRUCTION_BAY)
            choice("CodeString.ContextMenu.Starbase.BuildShip", [] { showView<ShipyardView>(); });
        if (type == TypeEnum::DOCK) choice("CodeString.ContextMenu.Starbase.ViewFleets", [] { showView<DockView>(); });
        for (const auto& laboratory : LABORATORIES)
            if (type == laboratory.type)
                choice(laboratory.key, [type] {
                    showView<ConstructionView>([&](auto& view) { view.openOn(ConstructionView::RESEARCH, type); });
                });
        if (type == TypeEnum::POINT_DEFENSE_PLATFORM || type == TypeEnum::SHIELD_GENERATOR) refit();
        upgrade();
        move();
        return finish();
    }
    if (workOf(TransactionEvent::STARBASE_REFIT_BUILDING)) refit();
    // From here on the building is busy and `first` isn't null. Speeding up applies to the work at
    // the front only.
    choice("CodeString.ContextMenu.Starbase.SpeedUp", [first] { speedUp(first); });
    const bool isUpgraded = construction && construction->type == TransactionEvent::STARBASE_BUILDING_UPGRADE;
    // While an upgrade is under way, or a repair comes first, another upgrade isn't offered.
    if (first->type != TransactionEvent::STARBASE_REPAIR_BASE && !isUpgraded) upgrade();
    move();
    // Looks through all works and not just the first, so each cancellable type gets its own
    // choice. A refit or a repair isn't in the table and gets none.
    for (const auto& cancel : CANCELS)
        if (auto work = workOf(cancel.type)) choice(cancel.key, [=, this] { _presenter->cancelTransaction(*work); });
    finish();
}
