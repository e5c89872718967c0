#include "ui/modal/construction/ConstructionInfoView.h"

#include <algorithm>
#include <utility>

#include "base/Letters.h"
#include "base/Loop.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Image.h"
#include "requirements/RequirementVO.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/RequirementLabel.h"
#include "ui/kit/StatBar.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/information/StatInformationView.h"
#include "util/CommonFunctionUtil.h"

namespace {

constexpr double PANEL_WIDTH = 660;
constexpr Point PURCHASE_PLACE{398, 461};  // of the buttons that order the item

void addLevel(Widget& panel, const IPrototype& building) {
    constexpr double HEAD = 26;
    panel.label(Look::H5.right(), {PANEL_WIDTH - 210, -HEAD, 200, HEAD})
        ->setKey("CodeString.Shared.Level",
                 {{"[[Number.Level]]", std::to_string(building.getUnsafeValue("level").integer())}});
}

std::string countText(int number, int most) {
    return " " + std::to_string(number) + "/" + std::to_string(most);
}

// Returns the first hull with this type of slot that the player's people can research without a blueprint; null if
// there is none.
PrototypeVOPtr firstHullWith(const std::string& slotType) {
    const PrototypeModel& prototypes = PrototypeModel::instance();
    PrototypeVOPtr first;
    int least = 0;
    for (const auto& hull : prototypes.getShipPrototypesByFaction(currentUser().faction)) {
        auto research = prototypes.getResearchPrototypeByName(hull->getUnsafeValue("requiredResearch").text());
        const int level = research ? research->getUnsafeValue("requiredBuildingLevel").integer() : 0;
        const bool found = research && !research->getUnsafeValue("requiredBlueprint").text().empty();
        const auto& slots = hull->getUnsafeValue("slots").list();
        const bool fits = std::ranges::any_of(slots, [&](auto& name) {
            auto slot = prototypes.getSlotPrototype(name.text());
            return slot && slot->getUnsafeValue("slotType").text() == slotType;
        });
        if (!fits || found || (first && level >= least)) continue;
        first = hull;
        least = level;
    }
    return first;
}

// The building's name, its level and its modules: "TURRET level 3 (Railgun II)".
std::string describe(const BuildingVO& building) {
    auto nameOf = [](const IPrototype& item) { return Localization::getString(assetOf(item).visibleName); };
    std::string text = Localization::getStringWithTokens(
        "CodeString.BuildUpgrade.BuildingLevel", {{"[[String.BuildingName]]", nameOf(building)},
                                                  {"[[Number.BuildingLevel]]", std::to_string(building.level())}});
    std::string modules;
    for (const auto& one : building.fitted()) modules += (modules.empty() ? "" : ", ") + nameOf(*one.module);
    return modules.empty() ? text : text + " (" + modules + ")";
}

}  // namespace

void ConstructionInfoView::setup(PrototypePtr item, Action ordered) {
    _item = std::move(item);
    _ordered = std::move(ordered);
}

void ConstructionInfoView::init() {
    _presenter->addTransactionListener(on<&ConstructionInfoView::refresh>(this));
    _presenter->addResourcesListener(on<&ConstructionInfoView::onResources>(this));
    build();
}

// Rebuilds the window in the next turn of the loop: the change may come from a click on one of its buttons, which must
// still exist until the click has been handled.
void ConstructionInfoView::refresh() {
    Loop::later(whileAlive(this, [this] {
        const auto before = _purchase;
        build();
        // the buttons sell something else now than a moment ago
        if (_purchase && _purchase != before) holdClicks(*_purchase);
    }));
}

// Called when the player's resources change, or when the server sends the whole base again. Rebuilds the window only if
// that changes what it offers.
void ConstructionInfoView::onResources() {
    plan() == _plan ? showPrice() : refresh();
}

void ConstructionInfoView::build() {
    constexpr double LOW = 308, HIGH = 498;
    const Plan before = std::exchange(_plan, plan());
    if (!_plan.item) return destroy();
    _item = _plan.item;
    removeChildren();
    _costs = nullptr;
    if (!_plan.isForSame(before)) _purchase = nullptr;
    window(_plan.heading, 688, _plan.order.empty() ? LOW : HIGH);
    addInformation(_plan);
    const double y = _plan.order.empty() ? 310 : 472;
    button(ButtonEnum::BLUE_A, {25, y, 140, 33}, "CodeString.ConstructionView.Close", [this] { destroy(); });
    if (auto owned = building(); owned && owned->getUnsafeValue("canBeRecycled"))
        button(ButtonEnum::RED_A, {175, y, 140, 33}, "CodeString.Shared.SalvageBtn", [this] {
            recycle();
        })->setEnabled(canRecycle(*owned));
    if (_plan.order.empty()) return;
    addRequirements(requirements(_plan.order));
    _costs->setVisible(!_plan.unfinished && !_plan.job);
    if (_plan.job) return addProgress();
    _plan.unfinished ? addBlueprint() : addPurchase();
    showPrice();
}

bool ConstructionInfoView::isResearch() const {
    return PrototypeModel::instance().getResearchPrototypeByName(_item->name()) != nullptr;
}

std::shared_ptr<BuildingVO> ConstructionInfoView::building() const {
    return std::dynamic_pointer_cast<BuildingVO>(_item);
}

// Plans a new building or an upgrade. If the base can't have another building of this kind, the window offers to
// upgrade the one with the highest level.
ConstructionInfoView::Plan ConstructionInfoView::planBuilding() const {
    const std::string itemClass = _item->itemClass();
    const int count = _presenter->getBuildingCount(itemClass), most = _presenter->getBuildingMaxCount(itemClass);
    auto owned = building();
    if (owned && !_presenter->getBuildingVO(owned->id)) return {};
    if (!owned && count >= most &&
        _item->getUnsafeValue("constructionCategory").text() != StarbaseConstructionEnum::PLATFORM)
        if (auto highest = _presenter->getBuildingVOByClass(itemClass, true);
            highest && !highest->getUnsafeValue("upgrade").text().empty())
            owned = highest;
    Plan plan{.item = _item, .shown = _item, .count = countText(count, most)};
    if (!owned && count < most) {
        plan.heading = "CodeString.ConstructionItem.Build";
        plan.order = TransactionEvent::STARBASE_BUILDING_BUILD;
    }
    if (!owned) return plan;
    plan.item = owned;
    plan.shown = owned->prototype();
    const auto work = _presenter->getStarbaseBuildingTransaction("", owned->id);
    if (work && work->type == TransactionEvent::STARBASE_BUILDING_BUILD) {
        plan.heading = "CodeString.ConstructionItem.Build";
        plan.order = work->type;
        plan.job = work;
        return plan;
    }
    if (work && work->type == TransactionEvent::STARBASE_BUILDING_UPGRADE) plan.job = work;
    if (auto next = PrototypeModel::instance().getBuildingPrototype(owned->getUnsafeValue("upgrade").text())) {
        plan.heading = "CodeString.BuildUpgrade.Title.Upgrade";
        plan.order = TransactionEvent::STARBASE_BUILDING_UPGRADE;
        plan.comparedWith = std::exchange(plan.shown, next);
    }
    return plan;
}

ConstructionInfoView::Plan ConstructionInfoView::planResearch() const {
    const bool known = _presenter->isResearched(_item->name());
    auto blueprint = _presenter->getBlueprint(_item->name());
    Plan plan{.item = _item, .order = known ? "" : TransactionEvent::STARBASE_RESEARCH};
    if (_presenter->isUnderWay(_item->name()))
        plan.job = _presenter->getStarbaseResearchTransaction(_item->getValue("requiredBuildingClass").text());
    if (plan.job || (!known && requirements(plan.order).allMet())) plan.heading = "CodeString.Research.Title";
    plan.shown =
        PrototypeModel::instance().getResearchItemPrototypeByName(_item->getUnsafeValue("referenceName").text());
    if (blueprint && blueprint->partsRemaining() > 0)
        plan.count = countText(blueprint->partsCollected(), blueprint->totalParts());
    if (blueprint && !blueprint->complete()) plan.unfinished = blueprint;
    return plan;
}

void ConstructionInfoView::addInformation(const Plan& plan) {
    const AssetVO& asset = assetOf(*_item);
    const std::string& rarity = _item->getUnsafeValue("rarity").text();
    const bool rare = rarity != "Common";
    auto about = panel({25, 58, PANEL_WIDTH, 132}, "CodeString.ConstructionView.Info");
    auto frame = about->image("SelectionFrameBMD", {4, 4, 0, 0});
    if (rare) frame->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    about->picture({6, 4, 100, 100}, asset.mediumImage);
    about
        ->label(Look::H4.left().capitals().in(rare ? CommonFunctionUtil::getRarityColor(rarity) : Look::GOLD),
                {120, 4, 500, 28})
        ->setPlain(Localization::getString(asset.visibleName) + plan.count);
    const std::string hint = this->hint();
    about->label(Look::BODY.of(13), {120, 34, 530, hint.empty() ? 70.0 : 48.0}, asset.descriptionText);
    auto line = about->label(Look::VALUE.left(), {120, 82, 530, 22});
    line->allowLinks();
    line->setMarkup(hint);
    line->link.add(on<&ConstructionInfoView::openRequirement>(this));

    auto stats = panel({25, 196, PANEL_WIDTH, 110}, "CodeString.Shipyard.StatsHeading");
    if (!plan.shown) return;
    if (!isResearch()) {
        addLevel(*about, *_item);
        addLevel(*stats, *plan.shown);
    }
    auto area = stats->addChild(make<ScrollArea>(Rectangle{10, 4, PANEL_WIDTH - 16, 76}, 18));
    auto columns = area->content().addChild(
        make<StatColumns>(Rectangle{0, 0, PANEL_WIDTH - 30, 76}, 3, *plan.shown, plan.comparedWith.get()));
    area->setHeight(columns->height());
    about->button("TradeRouteInfoBtn", {PANEL_WIDTH - 32, 6, 0, 0}, "",
                  [item = plan.comparedWith ? plan.comparedWith : plan.shown] {
                      showView<StatInformationView>([&](auto& view) { view.setUp(item); });
                  });
}

// Returns a line that names the slot and the first hull for a module. If the base has as many buildings of this kind as
// it may, the line says what would allow another one. Otherwise it is empty.
std::string ConstructionInfoView::hint() const {
    if (isResearch()) {
        const std::string slot = _plan.shown ? _plan.shown->getUnsafeValue("slotType").text() : "";
        auto hull = slot.empty() ? nullptr : firstHullWith(slot);
        if (!hull) return "";
        return Localization::getStringWithTokens(
            "CodeString.ResearchInformation.FirstHull",
            {{"[[String.Slot]]", upperCase(Localization::getString(ConstructionView::nameOfSlot(slot)))},
             {"[[String.Hull]]", assetOf(*hull).visibleName}});
    }
    // a base has several buildings only of those kinds that can be scrapped
    if (_plan.order == TransactionEvent::STARBASE_BUILDING_BUILD || !_item->getUnsafeValue("canBeRecycled")) return "";
    for (const Requirement& one : requirements(TransactionEvent::STARBASE_BUILDING_BUILD).requirements)
        if (one.kind == RequirementEnum::UNDER_MAX_COUNT && !one.isMet) return one.toHtml();
    return "";
}

void ConstructionInfoView::addRequirements(const RequirementVO& requirements) {
    constexpr int LINES = 3;
    constexpr double COLUMN = 320, LINE = 24;
    auto box = panel({25, 312, PANEL_WIDTH, 142}, "CodeString.Shared.Requirements");
    int i = 0;
    for (const Requirement& one : requirements.requirements) {
        // once the work has begun, only the work itself is in the way
        if (_plan.job ? !one.isMet || !one.showIfMet() : one.isMet && !one.showIfMet()) continue;
        std::function<void(const std::string&)> lead;
        if (!one.isMet) lead = whileAlive(this, [this](const std::string& name) { openRequirement(name); });
        box->addChild(make<RequirementLabel>(
            Rectangle{12 + COLUMN * (i / LINES), 4 + LINE * (i % LINES), COLUMN - 8, LINE}, one, lead));
        ++i;
    }
    _costs = box->addChild(make<ResourceComponent>(Rectangle{4, 82, PANEL_WIDTH - 8, 30}, 4));
}

void ConstructionInfoView::showPrice() {
    if (!_costs) return;
    const RequirementVO requirements = this->requirements(_plan.order);
    _costs->show(requirements.purchaseVO.costs, requirements.purchaseVO.missing);
    // If only another project is in the way, the buttons stay enabled: they offer to speed that project up.
    const bool busy = busyWith() != nullptr;
    const bool possible = std::ranges::all_of(requirements.requirements, [=](const Requirement& one) {
        return one.isMet || (busy && (one.kind == RequirementEnum::CATEGORY_NOT_BUILDING ||
                                      one.kind == RequirementEnum::BUILDING_NOT_BUSY));
    });
    if (_purchase) _purchase->refresh(possible);
}

void ConstructionInfoView::addPurchase() {
    if (_purchase) return void(addChild(_purchase));  // kept, as it may have opened a question that is still unanswered
    const char *timed = "CodeString.Shared.BuildBtn", *instant = "CodeString.Shared.BuildNowBtn";
    if (_plan.order == TransactionEvent::STARBASE_BUILDING_UPGRADE) {
        timed = "CodeString.BuildUpgrade.UpgradeBtn";
        instant = "CodeString.BuildUpgrade.UpgradeNowBtn";
    } else if (isResearch()) {
        timed = "CodeString.ConstructionItem.Research";
        instant = "CodeString.ResearchInformation.ResearchNowBtn";
    }
    _purchase = addChild(make<ActionComponent>(
        PURCHASE_PLACE, timed, instant, [this] { return requirements(_plan.order).purchaseVO; },
        [this](PurchaseTypeEnum purchaseType) {
            _presenter->performTransaction(_plan.order, _item, purchaseType);
            finish();
        }));
    _purchase->busy = [this] { return !plan().isForSame(_plan) || offerSpeedUp(); };
}

void ConstructionInfoView::addProgress() {
    _purchase = nullptr;  // a new one is protected from clicks that are meant for this work
    addChild(make<ActionInProgressComponent>(
        PURCHASE_PLACE, [this] { return plan().job; },
        [this] {
            if (auto job = plan().job) _presenter->cancelTransaction(*job);
        },
        [this] {
            if (speedUp(plan().job)) destroy();
        }));
}

void ConstructionInfoView::addBlueprint() {
    const auto blueprint = _plan.unfinished;
    const int missing = blueprint->partsRemaining();
    auto isAsShown = whileAlive(
        this, [=, this] { return plan().unfinished == blueprint && blueprint->partsRemaining() == missing; });
    auto order = [=, this](const Action& act) {
        return whileAlive(this, [=, this] {
            if (!isAsShown()) return refresh();
            act();
            finish();
        });
    };
    if (missing <= 0) {  // the player has all parts: they only have to be put together
        button(ButtonEnum::GOLD_A, {PURCHASE_PLACE.x + 146, PURCHASE_PLACE.y, 136, 55}, "CodeString.Shared.CompleteBtn",
               order([=, this] { _presenter->completeBlueprintResearch(*blueprint); }));
        return;
    }
    auto buy = [=, this](int parts) { return order([=, this] { _presenter->purchaseBlueprint(*blueprint, parts); }); };
    const int price = _presenter->getBlueprintHardCurrencyCost(*blueprint, missing);
    auto complete = [=, this] { askToComplete(price, requirements(_plan.order), buy(missing), isAsShown); };
    addChild(make<BlueprintActionComponent>(PURCHASE_PLACE, "CodeString.Shared.PurchaseOneBtn",
                                            "CodeString.Shared.CompleteBtn", buy(1), complete))
        ->show(_presenter->getBlueprintHardCurrencyCost(*blueprint, 1), price);
}

// Returns what an order requires. Buildings are checked through a new record without damage and work, as a building can
// be upgraded while it is damaged or while research is under way in it.
RequirementVO ConstructionInfoView::requirements(const std::string& type) const {
    if (isResearch()) return _presenter->getRequirements(type, _item);
    auto planned = make<BuildingVO>();
    auto owned = building();
    planned->setPrototype(owned ? owned->prototype() : PrototypeModel::instance().getBuildingPrototype(_item->name()));
    RequirementVO requirements = _presenter->getRequirements(type, planned);
    requirements.purchaseVO.isBarredBySiege = _presenter->siegeStopsWork();
    return requirements;
}

// Returns the work that has to end before the item can be ordered; null for none.
TransactionPtr ConstructionInfoView::busyWith() const {
    if (!isResearch())
        return _presenter->getStarbaseBuildingTransaction(_item->getUnsafeValue("constructionCategory").text());
    const std::string& place = _item->getValue("requiredBuildingClass").text();
    if (auto research = _presenter->getStarbaseResearchTransaction(place)) return research;
    auto laboratory = _presenter->getBuildingVOByClass(place);
    return laboratory ? _presenter->getStarbaseBuildingTransaction("", laboratory->id) : nullptr;
}

bool ConstructionInfoView::offerSpeedUp() {
    auto work = busyWith();
    if (work)
        showConfirmation("CodeString.Alert.BuildInProgress.Title", "CodeString.Alert.BuildInProgress.Body",
                         {{"CodeString.Shared.SpeedUp", [=] { speedUp(work); }, ButtonEnum::GOLD_A},
                          {"CodeString.Shared.CancelBtn"}},
                         [=, this] { return busyWith() == work; });
    return work != nullptr;
}

bool ConstructionInfoView::canRecycle(const BuildingVO& building) const {
    return !_presenter->getStarbaseBuildingTransaction("", building.id) && !_presenter->getBaseRepairTransaction() &&
           !_presenter->siegeStopsWork();
}

void ConstructionInfoView::recycle() {
    auto agreed = [this] {
        _presenter->performTransaction(TransactionEvent::STARBASE_BUILDING_RECYCLE, _item, PurchaseTypeEnum::INSTANT);
        finish();
    };
    // work on the building may begin while the question is open, or may change the building
    auto isAsShown = [this, asked = _plan] { return canRecycle(*building()) && plan().isForSame(asked); };
    showView<ResourceModalView>([&](auto& view) {
        view.setUpRefund(_presenter->getRefund(*building()), "CodeString.BuildRecycle.Title.Recycle",
                         describe(*building()), whileAlive(this, agreed));
        view.stayOpenWhile(whileAlive(this, isAsShown));
    });
}

// Opens the window of a requirement: a building, a research, or a class of buildings. For buildings, shows the player's
// own one, or else the first level, which he has to build first.
void ConstructionInfoView::openRequirement(const std::string& name) {
    auto& prototypes = PrototypeModel::instance();
    PrototypePtr target = prototypes.getPrototypeByName(name);
    const std::string kind = target ? target->itemClass() : name;
    if (auto owned = _presenter->getBuildingVOByClass(kind, true))
        target = owned;
    else if (auto first = prototypes.getBuildingPrototypeByClassAndLevel(kind, 1))
        target = first;
    destroy();
    if (target) showView<ConstructionInfoView>([&](auto& view) { view.setup(target); });
}

void ConstructionInfoView::finish() {
    if (_ordered) _ordered();
    if (_plan.order == TransactionEvent::STARBASE_BUILDING_BUILD)
        ViewController::instance().closeWindows();  // the player chooses the building's place in the world
    destroy();
}
