/*
 * Shows one building or research with its stats, requirements and price, and gives the order for
 * it. setup has to come first, since init builds the window at once. build asks for a Plan, which
 * fixes the heading, the order and the stats, and lays out everything from it; without an order
 * only the information is left. The order is kept in _order, which showPrice, the purchase buttons
 * and finish read later. A transaction rebuilds the whole window, a change of resources only
 * renews the price.
 */
#include "ui/modal/construction/ConstructionInfoView.h"

#include <algorithm>

#include "base/Loop.h"
#include "controller/transaction/requirements/RequirementVO.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "platform/Image.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/RequirementLabel.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/information/StatInformationView.h"
#include "util/CommonFunctionUtil.h"

namespace {

constexpr double WIDTH = 660;        // of the panels
constexpr Point PURCHASE{398, 461};  // the training points there

// What is put into a panel stands below its head, so the negative y lifts the level up into the
// head's line.
void addLevel(Widget& panel, const IPrototype& building) {
    constexpr double HEAD = 26;
    panel.label(Look::H5.right(), {WIDTH - 210, -HEAD, 200, HEAD})
        ->setKey("CodeString.Shared.Level",
                 {{"[[Number.Level]]", std::to_string(building.getValue("level").integer())}});
}

std::string countText(int number, int most) {
    return " " + std::to_string(number) + "/" + std::to_string(most);
}

}  // namespace

void ConstructionInfoView::setup(PrototypePtr item, Action ordered) {
    _item = std::move(item);
    _ordered = std::move(ordered);
}

void ConstructionInfoView::init() {
    _presenter->addTransactionListener(on<&ConstructionInfoView::refresh>(this));
    _presenter->addResourcesListener(on<&ConstructionInfoView::showPrice>(this));
    build();
}

// An order tells of itself while the button that gave it is still at work.
void ConstructionInfoView::refresh() {
    // build removes all children, and with them the button whose action may still be running; so
    // it has to wait for the loop.
    Loop::later(whileAlive(this, [this] { build(); }));
}

void ConstructionInfoView::build() {
    constexpr double LOW = 308, HIGH = 498;
    removeChildren();
    // Their widgets went with the children. showPrice tests both for null, and not every plan
    // makes them anew.
    _costs = nullptr;
    _purchase = nullptr;
    // Has to come before everything that reads _item, because planBuilding may put another
    // building in its place.
    const Plan plan = isResearch() ? planResearch() : planBuilding();
    window(plan.heading, 688, plan.order.empty() ? LOW : HIGH);
    addInformation(plan);
    const double y = plan.order.empty() ? 313 : 472;
    button(ButtonEnum::BLUE_A, {25, y, 140, 33}, "CodeString.ConstructionView.Close", [this] { destroy(); });
    // Only a building of the player's own passes the cast; a mere prototype has nothing to
    // salvage.
    if (auto owned = building(); owned && owned->getValue("canBeRecycled"))
        button(ButtonEnum::RED_A, {175, y, 140, 33}, "CodeString.Shared.SalvageBtn", [this] {
            recycle();
        })->setEnabled(!isWorkedOn(*owned));
    _order = plan.order;
    if (_order.empty()) return;
    addRequirements(requirements(_order));
    auto blueprint = _presenter->getBlueprint(_item->name());
    // On this way _purchase stays null, so showPrice below fills only the hidden costs and leaves
    // the blueprint's buttons alone.
    if (blueprint && !blueprint->complete()) {
        _costs->setVisible(false);  // its parts are found, or bought for palladium
        addBlueprint(blueprint);
    } else {
        addPurchase();
    }
    showPrice();
}

// Having a referenceName is what makes an item a research; anything without one is treated as a
// building.
bool ConstructionInfoView::isResearch() const {
    return !_item->getUnsafeValue("referenceName").is(Value::ABSENT);
}

// Null while _item is only a prototype, that is, a building which is yet to be built.
std::shared_ptr<BuildingVO> ConstructionInfoView::building() const {
    return std::dynamic_pointer_cast<BuildingVO>(_item);
}

// Where no more of a kind may stand, the highest of them can grow.
ConstructionInfoView::Plan ConstructionInfoView::planBuilding() {
    constexpr int HIGHEST = 10;
    const std::string itemClass = _item->itemClass();
    const int count = _presenter->getBuildingCount(itemClass), most = _presenter->getBuildingMaxCount(itemClass);
    // With 3 of 3 standing and the highest at level 4, _item becomes that one and the plan below
    // is its upgrade. If it is at level 10, or the kind is a platform, _item stays a prototype and
    // only its details are shown.
    if (!building() && count >= most &&
        _item->getValue("constructionCategory").text() != StarbaseConstructionEnum::PLATFORM)
        if (auto highest = _presenter->getBuildingVOByClass(itemClass, true); highest && highest->level() != HIGHEST)
            _item = highest;
    auto owned = building();
    if (!owned && count < most)
        return {"CodeString.ConstructionItem.Build", TransactionEvent::STARBASE_BUILDING_BUILD, _item, nullptr,
                countText(count, most)};
    // The value names the next level's prototype. If none is found, the building can't grow and
    // the plan ends with its details.
    auto next = owned ? PrototypeModel::instance().getBuildingPrototype(owned->getValue("upgrade").text()) : nullptr;
    if (next)
        return {"CodeString.BuildUpgrade.Title.Upgrade", TransactionEvent::STARBASE_BUILDING_UPGRADE, next,
                owned->prototype(), countText(count, most)};
    return {"CodeString.ConstructionItem.Details", "", owned ? owned->prototype() : _item, nullptr,
            countText(count, most)};
}

// The stats are those of what the research unlocks, not of the research itself. Unmet requirements
// change only the heading: the order stays, so that the window still lists what is missing. Only a
// known research has no order. Parts are counted while some are missing, as " 3/10".
ConstructionInfoView::Plan ConstructionInfoView::planResearch() const {
    const bool known = _presenter->isResearched(_item->name());
    auto unlocked = PrototypeModel::instance().getResearchItemPrototypeByName(_item->getValue("referenceName").text());
    auto blueprint = _presenter->getBlueprint(_item->name());
    const bool possible = !known && requirements(TransactionEvent::STARBASE_RESEARCH).allMet();
    return {possible ? "CodeString.Research.Title" : "CodeString.ConstructionItem.Details",
            known ? "" : TransactionEvent::STARBASE_RESEARCH, unlocked, nullptr,
            blueprint && blueprint->partsRemaining() > 0
                ? countText(blueprint->partsCollected(), blueprint->totalParts())
                : ""};
}

void ConstructionInfoView::addInformation(const Plan& plan) {
    const AssetVO& asset = assetOf(*_item);
    const std::string& rarity = _item->getUnsafeValue("rarity").text();
    const bool rare = rarity != "Common";
    auto about = panel({25, 56, WIDTH, 134}, "CodeString.ConstructionView.Info");
    auto frame = about->image("SelectionFrameBMD", {4, 4, 0, 0});
    if (rare) frame->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    about->picture({6, 4, 100, 100}, asset.mediumImage);
    about
        ->label(Look::H4.left().capitals().in(rare ? CommonFunctionUtil::getRarityColor(rarity) : Look::GOLD),
                {120, 4, 500, 28})
        ->setPlain(Localization::getString(asset.visibleName) + plan.count);
    about->label(Look::BODY.of(13), {120, 34, 530, 70}, asset.descriptionText);

    auto stats = panel({25, 196, WIDTH, 110}, "CodeString.Shipyard.StatsHeading");
    // Without anything to show, the stats stay an empty panel, and the info button is left out
    // too.
    if (!plan.shown) return;
    if (!isResearch()) {
        // In an upgrade these differ: the upper panel tells the present level, the lower one the
        // level to come.
        addLevel(*about, *_item);
        addLevel(*stats, *plan.shown);
    }
    StatColumns::Places places;
    auto area = stats->addChild(make<ScrollArea>(Rectangle{10, 4, WIDTH - 16, 76}, 18));
    auto columns = area->content().addChild(
        make<StatColumns>(Rectangle{0, 0, WIDTH - 40, 76}, 3, places, *plan.shown, plan.beside.get(), false));
    // The height is known only once the columns have been made; the area scrolls if they are
    // higher than its 76.
    area->setHeight(columns->height());
    // In an upgrade it explains the present level, not the next. The item is captured by value,
    // since the plan is gone when the button is pressed.
    about->button("TradeRouteInfoBtn", {WIDTH - 32, 6, 0, 0}, "", [item = plan.beside ? plan.beside : plan.shown] {
        showView<StatInformationView>([&](auto& view) { view.setUp(item); });
    });
}

void ConstructionInfoView::addRequirements(const RequirementVO& requirements) {
    constexpr int LINES = 3;
    constexpr double COLUMN = 320, LINE = 24;
    auto box = panel({25, 312, WIDTH, 142}, "CodeString.Shared.Requirements");
    int i = 0;
    for (const Requirement& one : requirements.requirements) {
        // Skipped before i counts on, so that it leaves no gap among the lines.
        if (one.isMet && !one.showIfMet) continue;
        std::function<void(const std::string&)> lead;
        // Only what is still missing gets a link; for the others lead stays empty.
        if (!one.isMet) lead = whileAlive(this, [this](const std::string& name) { follow(name); });
        box->addChild(make<RequirementLabel>(
            Rectangle{12 + COLUMN * (i / LINES), 4 + LINE * (i % LINES), COLUMN - 8, LINE}, one, lead));
        ++i;
    }
    _costs = box->addChild(make<ResourceComponent>(Rectangle{4, 82, WIDTH - 8, 30}, 4));
}

// What the player owns changes while he looks.
void ConstructionInfoView::showPrice() {
    // A window that shows only details has no costs, yet it hears of resources all the same.
    if (!_costs) return;
    const RequirementVO requirements = this->requirements(_order);
    _costs->show(requirements.purchaseVO.costs, requirements.purchaseVO.missing);
    // Another project doesn't make the buttons useless: they offer to hurry it.
    const bool busy = busyWith() && !(isResearch() && _presenter->isUnderWay(_item->name()));
    // While another project runs, the two requirements that it breaks are passed over. Any other
    // unmet one, such as a missing building, still makes the order impossible.
    const bool possible = std::ranges::all_of(requirements.requirements, [=](const Requirement& one) {
        return one.isMet || (busy && (one.kind == RequirementEnum::CATEGORY_NOT_BUILDING ||
                                      one.kind == RequirementEnum::BUILDING_NOT_BUSY));
    });
    if (_purchase) _purchase->refresh(possible);
}

void ConstructionInfoView::addPurchase() {
    const char *timed = "CodeString.Shared.BuildBtn", *instant = "CodeString.Shared.BuildNowBtn";
    if (_order == TransactionEvent::STARBASE_BUILDING_UPGRADE) {
        timed = "CodeString.BuildUpgrade.UpgradeBtn";
        instant = "CodeString.BuildUpgrade.UpgradeNowBtn";
    } else if (isResearch()) {
        timed = "CodeString.ConstructionItem.Research";
        instant = "CodeString.ResearchInformation.ResearchNowBtn";
    }
    _purchase = addChild(make<ActionComponent>(
        PURCHASE, timed, instant, [this] { return requirements(_order).purchaseVO; },
        [this](int purchaseType) {
            _presenter->performTransaction(_order, _item, purchaseType);
            finish();
        }));
    // Answers true if other work is in the way; the question whether to hurry it is open by then.
    _purchase->busy = [this] { return offerSpeedUp(); };
}

void ConstructionInfoView::addBlueprint(const std::shared_ptr<BlueprintVO>& blueprint) {
    const int missing = blueprint->partsRemaining();
    if (missing <= 0) {  // all of them wait in the bank
        button(ButtonEnum::GOLD_A, {PURCHASE.x + 146, PURCHASE.y, 136, 55}, "CodeString.Shared.CompleteBtn", [=, this] {
            _presenter->completeBlueprintResearch(*blueprint);
            finish();
        });
        return;
    }
    // Makes the action for a number of parts: with 3 missing, one button buys 1 and the other 3.
    // The blueprint is captured by value and so lives as long as the action.
    auto buy = [=, this](int parts) {
        return whileAlive(this, [=, this] {
            _presenter->purchaseBlueprint(*blueprint, parts);
            finish();
        });
    };
    addChild(make<BlueprintActionComponent>(PURCHASE, "CodeString.Shared.PurchaseOneBtn",
                                            "CodeString.Shared.CompleteBtn", buy(1), buy(missing)))
        ->show(_presenter->getBlueprintHardCurrencyCost(*blueprint, 1),
               _presenter->getBlueprintHardCurrencyCost(*blueprint, missing));
}

// A building grows also while it is damaged or while research goes on in it.
RequirementVO ConstructionInfoView::requirements(const std::string& type) const {
    if (isResearch()) return _presenter->getRequirements(type, _item);
    // A fresh building gets nothing but the prototype, so the state of the player's own one can't
    // count. For an upgrade it is the present level that is handed over, not the next.
    auto planned = make<BuildingVO>();
    auto owned = building();
    planned->setPrototype(owned ? owned->prototype() : PrototypeModel::instance().getBuildingPrototype(_item->name()));
    return _presenter->getRequirements(type, planned);
}

// The work that has to end first.
TransactionPtr ConstructionInfoView::busyWith() const {
    if (!isResearch())
        return _presenter->getStarbaseBuildingTransaction(_item->getValue("constructionCategory").text());
    const std::string& place = _item->getValue("requiredBuildingClass").text();
    if (auto research = _presenter->getStarbaseResearchTransaction(place)) return research;
    auto laboratory = _presenter->getBuildingVOByClass(place);
    return laboratory ? _presenter->getStarbaseBuildingTransaction("", laboratory->id) : nullptr;
}

// The work is captured by value: it is the one that was found when the question was asked, even if
// other work has begun since.
bool ConstructionInfoView::offerSpeedUp() {
    auto work = busyWith();
    if (work)
        showConfirmation("CodeString.Alert.BuildInProgress.Title", "CodeString.Alert.BuildInProgress.Body",
                         {{"CodeString.Shared.SpeedUp", [=] { speedUp(work); }, ButtonEnum::GOLD_A},
                          {"CodeString.Shared.CancelBtn"}});
    return work != nullptr;
}

bool ConstructionInfoView::isWorkedOn(const BuildingVO& building) const {
    return _presenter->getStarbaseBuildingTransaction("", building.id) != nullptr;
}

// Needs a building of the player's own, as building() is dereferenced unchecked; the button that
// leads here is made only for one.
void ConstructionInfoView::recycle() {
    showView<ResourceModalView>([this](auto& view) {
        view.setUpRefund(_presenter->getRefund(*building()), _presenter->getLoss(*building()),
                         "CodeString.BuildRecycle.Title.Recycle", whileAlive(this, [this] {
                             if (isWorkedOn(*building())) return;  // it has begun since he was asked
                             _presenter->performTransaction(TransactionEvent::STARBASE_BUILDING_RECYCLE, _item,
                                                            PurchaseTypeEnum::INSTANT);
                             finish();
                         }));
    });
}

// A requirement names a building or a research, or only a kind of buildings. Of buildings, the player's own is shown,
// else the first level, with which he has to begin.
void ConstructionInfoView::follow(const std::string& name) {
    auto& prototypes = PrototypeModel::instance();
    PrototypePtr target = prototypes.getPrototypeByName(name);
    // A name without a prototype is itself taken for a kind of buildings.
    const std::string kind = target ? target->itemClass() : name;
    // A research for which neither search finds a building keeps its own prototype as the target.
    if (auto owned = _presenter->getBuildingVOByClass(kind, true))
        target = owned;
    else if (auto first = prototypes.getBuildingPrototypeByClassAndLevel(kind, 1))
        target = first;
    // From here on only the local target is used. If nothing was found, the window just closes.
    destroy();
    if (target) showView<ConstructionInfoView>([&](auto& view) { view.setup(target); });
}

// Purchases, blueprint orders and salvage all end here. The caller is told first, while this
// window is still there. Salvage never meets the case of a new building, because that order is
// planned only where _item isn't an owned one.
void ConstructionInfoView::finish() {
    if (_ordered) _ordered();
    if (_order == TransactionEvent::STARBASE_BUILDING_BUILD)
        ViewController::instance().closeWindows();  // it waits to be placed
    destroy();
}
