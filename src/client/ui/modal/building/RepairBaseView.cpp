/*
 * Fills a window once with the damage figures and the repair time that the presenter gives at that
 * moment. It listens to no changes, so the numbers stay as they were when it opened, and the
 * button closes it right after ordering.
 */
#include "ui/modal/building/RepairBaseView.h"

#include "enum/server/PurchaseTypeEnum.h"
#include "event/TransactionEvent.h"
#include "platform/Image.h"
#include "ui/kit/ActionComponent.h"
#include "util/StringUtil.h"

void RepairBaseView::init() {
    _frame = image("BuildWindowMaxLevelWindowNoSalvageBGMC", {})->extent();
    _title = label(Look::TITLE.of(24), {26, 0, 290, 42}, "CodeString.Docks.RepairBtn");
    picture({40, 90, 150, 150}, "CommandCenter5_Icon.png");
    label(Look::H3.left(), {220, 62, 370, 32}, "CodeString.RepairBaseView.DamageReport");
    label(Look::BODY.of(14), {220, 98, 370, 64}, "CodeString.RepairBaseView.DamageReportDescription");
    label(Look::BODY.of(14).in(Look::VALUE.color), {220, 166, 370, 86})
        ->setKey("CodeString.RepairBaseView.Tooltip.Damage",
                 {{"[[Number.TotalBaseDamage]]", std::to_string(_presenter->totalBaseDamage())},
                  {"[[Number.TotalDamagedBuildings]]", std::to_string(_presenter->totalDamagedBuildings())},
                  {"[[Number.TotalDestroyedBuildings]]", std::to_string(_presenter->totalDestroyedBuildings())}});
    auto repair = addChild(make<PriceButton>(ButtonEnum::BLUE_A, Rectangle{220, 250, 150, 55}));
    repair->show("CodeString.Docks.RepairBtn", StringUtil::getBuildTime(_presenter->getRepairTime()));
    repair->action = [this] {
        // nullptr stands where other orders pass a building, as this one concerns the whole base.
        // The window doesn't look at the outcome before it closes.
        _presenter->performTransaction(TransactionEvent::STARBASE_REPAIR_BASE, nullptr, PurchaseTypeEnum::NORMAL);
        destroy();
    };
}
