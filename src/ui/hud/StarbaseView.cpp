/*
 * Turns a click on a building or platform into a context menu. The presenter reports the entity
 * and the position; the menu is then filled from the building's health, its class and the work
 * under way on it. Choices either open a window by name or go back to the presenter, which does
 * the moving and cancelling.
 */
#include "ui/hud/StarbaseView.h"

#include "event/TransactionEvent.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/State.h"
#include "model/asset/AssetModel.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Entity.h"
#include "service/language/Localization.h"
#include "ui/kit/ContextMenu.h"

void StarbaseView::init() {
    _presenter->addCleanupListener(on<&View::destroy>(this));
    _presenter->addBaseInteractionListener(on<&StarbaseView::popContextMenuFromEntity>(this));
    // Comes after both listeners, so that whatever it sets off finds them in place.
    _presenter->confirmReady();
    pin([](double, double, double) { return Point{}; });
}

// The entity must carry a Platform or a Building. Without a State no work is under way, and the
// empty type stands for that below.
void StarbaseView::popContextMenuFromEntity(int x, int y, Entity& entity) {
    const bool isPlatform = entity.has<Platform>();
    auto building = isPlatform ? entity.get<Platform>()->buildingVO : entity.get<Building>()->buildingVO;
    auto asset = AssetModel::instance().getEntityData(building->asset());
    const State* state = entity.get<State>();
    const std::string work = state ? state->transaction().type : "";
    showView<ContextMenu>([&](ContextMenu& menu) {
        menu.setup(asset ? asset->visibleName : "", {double(x), double(y)}, 150,
                   Localization::getStringWithTokens("CodeString.Shared.Level",
                                                     {{"[[Number.Level]]", std::to_string(building->level())}}));
        // Choices run after this function has returned, so their actions capture by value;
        // whileAlive drops them once this view is gone.
        auto choice = [&](const char* key, Action action) {
            menu.addContextMenuChoice({key, whileAlive(this, std::move(action))});
        };
        // Only windows that there are.
        auto window = [&](const char* key, const char* name) {
            if (hasWindow(name)) choice(key, [name] { openWindow(name); });
        };
        // Full health is 1, so 0.99 is enough to be offered a repair, unless one is already
        // running.
        if (!isPlatform && building->currentHealth() < 1 && work != TransactionEvent::STARBASE_REPAIR_BASE)
            window("CodeString.ContextMenu.Starbase.Repair", "com.ui.modal.construction.RepairBaseView");
        const std::string kind = building->itemClass();
        if (work.empty() && kind == "ConstructionBay")
            window("CodeString.ContextMenu.Starbase.BuildShip", "com.ui.modal.shipyard.ShipyardView");
        if (work.empty() && kind == "Dock")
            window("CodeString.ContextMenu.Starbase.ViewFleets", "com.ui.modal.dock.DockView");
        choice("CodeString.ContextMenu.Starbase.Move", [this] { _presenter->moveEntity(); });
        if (!state) return;
        // Other kinds of work, repairs among them, leave this null and get no cancel entry.
        const char* cancel =
            work == TransactionEvent::STARBASE_BUILDING_BUILD     ? "CodeString.ContextMenu.Starbase.CancelBuild"
            : work == TransactionEvent::STARBASE_RESEARCH         ? "CodeString.ContextMenu.Starbase.CancelResearch"
            : work == TransactionEvent::STARBASE_BUILDING_UPGRADE ? "CodeString.ContextMenu.Starbase.CancelUpgrade"
                                                                  : nullptr;
        if (cancel)
            choice(cancel,
                   [this, transaction = state->transactions.front()] { _presenter->cancelTransaction(*transaction); });
    });
}
