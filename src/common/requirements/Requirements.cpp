/*
 * Collects the conditions for an order into a RequirementVO, and holds the plain rules for
 * fitting, launching and attacking. Most of the can...() functions let Purchases price the item
 * through costs(), then pass the set through private helpers, which each append their conditions,
 * so the order of calls is the order of the list. A helper whose condition doesn't apply to the
 * item may append nothing. Whether a condition is met is settled at once, but its text is made
 * only when toHtml() is called. The static rules need no injected models.
 */
#include "requirements/Requirements.h"

#include "base/Letters.h"
#include "enum/SlotComponentEnum.h"
#include "enum/StarbaseCategoryEnum.h"
#include "enum/TypeEnum.h"
#include "model/asset/AssetRecords.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/prototype/RecordStats.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "model/transaction/WorkType.h"
#include "requirements/Purchases.h"
#include "service/language/StringTable.h"
#include "util/StatCalcUtil.h"

namespace {

std::string upperCaseText(const std::string& key) {
    return upperCase(StringTable::getString(key));
}

std::string buildingName(const std::string& itemClass) {
    return upperCaseText("CodeString.Building." + itemClass);
}

// A link that opens the window of the target: a building or a research.
std::string link(const std::string& target, const std::string& words) {
    return "<a href=\"event:" + target + "\">" + words + "</a>";
}

// `most` buildings of a kind are allowed now. `owner` is the class of the building that must be built or upgraded for
// more; empty for none.
std::string tellMaximum(const std::string& owner, int most) {
    // Without an owner there is no building to link to, so the text only says that the limit is
    // reached.
    if (owner.empty()) return StringTable::translate("Maximum count reached");
    // A limit of 0 is taken to mean that the owner has yet to be built; otherwise it has to be
    // upgraded.
    const char* key =
        most == 0 ? "CodeString.BuildInformation.BuildRequired" : "CodeString.BuildInformation.UpgradeRequired";
    return StringTable::getStringWithTokens(key, {{"[[String.BuildingName]]", link(owner, buildingName(owner))}});
}

// With 3 of 10 parts collected, the text asks for 7 of 10. The check before it keeps the number of
// missing parts above zero, and null, for a blueprint the player doesn't own, has a text of its
// own.
std::string tellMissingParts(const BlueprintVO* owned) {
    if (!owned) return StringTable::translate("MISSING DATA");
    if (owned->partsCollected() >= owned->totalParts()) return StringTable::translate("All PARTS COLLECTED");
    return StringTable::localizeStringWithTokens(
        StringTable::translate("NEED [[Number.Missing]] of [[Number.Parts]] PARTS"),
        {{"[[Number.Missing]]", std::to_string(owned->totalParts() - owned->partsCollected())},
         {"[[Number.Parts]]", std::to_string(owned->totalParts())}});
}

// Levels below 1 count as 1, so an item that names a building but no level still needs that
// building.
int requiredLevel(const IPrototype& item) {
    return std::max(1, item.getUnsafeValue("requiredBuildingLevel").integer());
}

// Whether a higher level of the building raises this stat of the base.
bool canRaise(std::string_view stat, const BuildingVO& building) {
    // Tries all higher levels, not just the next, because a stat may stay level for a while: if
    // levels 3 and 4 allow 2 and level 5 allows 3, a building at level 3 can still raise it.
    // Levels without a prototype are skipped, and at HIGHEST_LEVEL the loop doesn't run, so the
    // answer is false.
    auto upgraded = make<BuildingVO>();
    for (int level = building.level() + 1; level <= BuildingVO::HIGHEST_LEVEL; ++level) {
        auto next = PrototypeModel::instance().getBuildingPrototypeByClassAndLevel(building.itemClass(), level);
        if (!next) continue;
        upgraded->setPrototype(next);
        if (StatCalcUtil::buildingStatCalc(stat, *upgraded) > StatCalcUtil::buildingStatCalc(stat, building))
            return true;
    }
    return false;
}

// Goes by the name of the slot, not by the module in it: one fitted entry whose slot name contains
// the weapon type is enough.
bool isArmed(const ShipVO& ship) {
    return std::ranges::any_of(ship.fitted(), [](auto& one) {
        return one.slot.find(SlotComponentEnum::SLOT_TYPE_WEAPON) != std::string::npos;
    });
}

}  // namespace

// Only the highest building of the class counts: with level 3 required, buildings at levels 2 and
// 4 are enough. Items that name no building pass, and so does everything while the base has its
// requirements disabled.
bool Requirements::hasBuilding(const BaseVO& base, const IPrototype& item) {
    const std::string itemClass = item.getUnsafeValue("requiredBuildingClass").text();
    if (itemClass.empty() || base.reqsDisabled() != 0) return true;
    auto highest = base.getHighestBuilding(itemClass);
    return highest && highest->level() >= requiredLevel(item);
}

bool Requirements::hasRight(const BaseVO& base, const IPrototype& item) {
    // Structures count by area, in squares of 5 by 5, and other buildings as one each. A structure
    // of 10 by 5 adds 2, so with 19 counted and 20 allowed it is refused, while one of 5 by 5
    // still fits.
    constexpr double CELLS = 5;
    const bool isStructure = item.getUnsafeValue("category").text() == StarbaseCategoryEnum::STARBASE_STRUCTURE;
    const double more =
        isStructure ? item.getUnsafeValue("sizeX").number() / CELLS * (item.getUnsafeValue("sizeY").number() / CELLS)
                    : 1;
    return int(base.getBuildingCount(item.itemClass()) + more) <= base.getBuildingMaxCount(item.itemClass());
}

// A design that is both unarmed and short of power is reported as unarmed. Using exactly the power
// available is allowed.
Hindrance Requirements::toBuild(const ShipVO& design) {
    if (!isArmed(design)) return Hindrance::UNARMED;
    return design.powerUsage() > design.power() ? Hindrance::OVERPOWERED : Hindrance::NONE;
}

// `others` must leave out a module that is about to be replaced, or it would bar its own
// successor. Modules without a category fit beside anything.
bool Requirements::fitsBeside(const IPrototype& module, const std::vector<PrototypeVOPtr>& others) {
    const std::string& category = module.getUnsafeValue("uniqueCategory").text();
    return category.empty() || std::ranges::none_of(others, [&](auto& other) {
               return other && other->getUnsafeValue("uniqueCategory").text() == category;
           });
}

// The changed stat and the condition must be found on the same part: a gun with the stat and
// another that meets the condition don't add up. A module without mods counts as helpful, since
// there is nothing to match. Unlike in fitsBeside(), `parts` may not contain null.
bool Requirements::helps(const PrototypeVO& module, const std::vector<PrototypeVOPtr>& parts) {
    // Looked up on the first call and kept for later ones.
    static const int ALL_SHIELDING = RecordStats::number("shielding"),
                     SHIELDING = RecordStats::number("forceShielding");
    auto improves = [](const RecordStats::Mod& mod, const PrototypeVOPtr& part) {
        const RecordStats& stats = RecordStats::of(*part);
        // A mod of "shielding" is matched against the part's "forceShielding", so a part that has
        // the latter is improved by it.
        return stats.own(mod.stat == ALL_SHIELDING ? SHIELDING : mod.stat) > 0 &&
               (mod.conditionStat == 0 || mod.holds(stats.own(mod.conditionStat)));
    };
    const auto& mods = RecordStats::of(module).mods;
    return mods.empty() || std::ranges::any_of(mods, [&](auto& mod) {
               return std::ranges::any_of(parts, [&](auto& part) { return improves(mod, part); });
           });
}

// The order of the checks decides which reason is shown. The count comes first, so that
// ships()[0], the flagship's place, is read only if the fleet has ships; that place may still be
// empty while others are filled.
Hindrance Requirements::toLaunch(const FleetVO& fleet, int maxPower) {
    if (!fleet.numOfShips()) return Hindrance::NO_SHIPS;
    if (!fleet.ships()[0]) return Hindrance::NO_FLAGSHIP;
    if (fleet.currentHealth() <= 0) return Hindrance::DESTROYED;
    if (fleet.powerUsage() > maxPower) return Hindrance::OVERPOWERED;
    // Each ship must be armed, not just one of them. Empty places are passed over.
    const bool armed = std::ranges::all_of(fleet.ships(), [](auto& ship) { return !ship || isArmed(*ship); });
    return armed ? Hindrance::NONE : Hindrance::UNARMED;
}

// Players may attack each other if the lower level is at least two thirds of the higher one, or at least 60. Opponents
// whom the server plays can always be attacked.
Hindrance Requirements::toAttack(const PlayerVO& attacker, const PlayerVO& defender) {
    constexpr int GROWN = 60;
    // The rule is the same in both directions, so only the lower and higher level matter. The
    // braces select the form of std::minmax that returns copies; with two plain arguments it
    // returns references, which could outlive temporary levels.
    const auto [lower, higher] = std::minmax({attacker.level(), defender.level()});
    // Multiplied out to avoid the rounding of an integer division: levels 20 and 30 give 60 >= 60
    // and may fight, 19 and 30 give 57 < 60 and may not.
    if (defender.isNPC || lower >= GROWN || 3 * lower >= 2 * higher) return Hindrance::NONE;
    return Hindrance::UNEVEN_LEVELS;
}

// Only a fleet that is too strong is held back, as a weaker one makes the difference negative.
// With a limit of 10, a fleet of level 45 can't attack a base rated 30, unless that rating reaches
// the free-for-all threshold.
Hindrance Requirements::toAttackBase(int fleetLevel, int baseRating) {
    const bool open = fleetLevel - baseRating <= constant("baseAttackRatingDifferenceLimit") ||
                      baseRating >= constant("baseAttackFreeForAllRatingThreshold");
    return open ? Hindrance::NONE : Hindrance::WEAK_BASE;
}

// Must run before any function that isn't static, as they use these pointers without testing them.
void Requirements::inject(Context& context) {
    context.fill(_assetRecords, _blueprintModel, _prototypeModel, _purchases, _starbaseModel, _transactionModel);
}

// The list starts empty, so allMet() is true for a set that gets no conditions, as for repairs,
// ships and refits. Whether the player can pay is told only by purchaseVO, which allMet() doesn't
// consult.
RequirementVO Requirements::costs(const IPrototype& item) const {
    return {_purchases->checkCost(item), {}};
}

RequirementVO Requirements::canBuild(const IPrototype& item) const {
    RequirementVO set = costs(item);
    underMaxResource(set);
    buildingLevel(set, item);
    underMaxCount(set, item);
    categoryNotBuilding(set, item);
    return set;
}

// Price and required building are those of the next level, but damage, current work and
// construction category are those of the building as it stands. The count isn't checked, since an
// upgrade adds no building.
RequirementVO Requirements::canUpgrade(const BuildingVO& building) const {
    auto next = _prototypeModel->getBuildingPrototype(building.getUnsafeValue("upgrade").text());
    // Without a next level the building stands in for it, so the set can still be filled. The cast
    // gives both branches a common type, so the reference binds to the object itself.
    const IPrototype& item = next ? static_cast<const IPrototype&>(*next) : building;
    RequirementVO set = costs(item);
    underMaxResource(set);
    buildingLevel(set, item);
    buildingReady(set, &building);
    categoryNotBuilding(set, building);
    return set;
}

// Derived from the stricter check by removal, so a condition added to canPurchaseResearch()
// applies here too unless it is listed below.
RequirementVO Requirements::canResearch(const IPrototype& research) const {
    RequirementVO set = canPurchaseResearch(research);
    std::erase_if(set.requirements, [](const Requirement& one) {
        return one.kind == RequirementEnum::BUILDING_NOT_DAMAGED || one.kind == RequirementEnum::BUILDING_NOT_BUSY;
    });
    return set;
}

RequirementVO Requirements::canPurchaseResearch(const IPrototype& research) const {
    RequirementVO set = costs(research);
    underMaxResource(set);
    buildingLevel(set, research);
    // Null if the laboratory isn't built, which buildingReady() accepts. The pointer is valid only
    // during this call, so buildingReady() must not keep it.
    buildingReady(set, _starbaseModel->getBuildingByClass(research.getValue("requiredBuildingClass").text()).get());
    researched(set, research);
    techNotKnown(set, research);
    blueprint(set, research);
    // For links to later research only; it has no effect on allMet().
    set.requiredFor = _prototypeModel->getResearchThatRequires(research.name());
    return set;
}

RequirementVO Requirements::canRepair(const FleetVO& fleet) const {
    return costs(fleet);
}

RequirementVO Requirements::canBuildShip(const IPrototype& ship) const {
    return costs(ship);
}

RequirementVO Requirements::canRefit(const IPrototype& item) const {
    return costs(item);
}

// Has no price: purchaseVO keeps its defaults, with zero costs and payment allowed. Without an
// owner, or with one that isn't a ship, there are no other modules and the unique condition is
// met.
RequirementVO Requirements::canEquip(const PrototypePtr& module, const EquippedVO* owner,
                                     const std::string& slot) const {
    RequirementVO set;
    PrototypeList others;  // with the module itself if it is in the slot already
    // The module now in the slot is left out because it would be replaced, so one unique module
    // can take the place of another of its category. If it is this very module, it is kept and
    // conflicts with itself, so a unique module can't be fitted again where it already is.
    if (owner && owner->isShip())
        for (const auto& fitted : owner->fitted())
            if (fitted.slot != slot || fitted.module == module) others.push_back(fitted.module);
    set.requirements.push_back({RequirementEnum::UNIQUE_EQUIP, fitsBeside(*module, others),
                                [] { return StringTable::getString("CodeString.ComponentSelection.UniqueEquipped"); }});
    researched(set, *module);
    return set;
}

// Relies on costs() having filled purchaseVO; the flag is false by default, and the condition
// would be met.
void Requirements::underMaxResource(RequirementVO& set) const {
    set.requirements.push_back({RequirementEnum::UNDER_MAX_RESOURCE, !set.purchaseVO.costExceedsMaxResources, [] {
                                    return StringTable::getString("CodeString.ResearchInformation.UnderMaxResource");
                                }});
}

// Appends nothing for items that need no building. If requirements are disabled the condition is
// still appended, but as met, and it stays visible because showIfMet() includes this kind.
void Requirements::buildingLevel(RequirementVO& set, const IPrototype& item) const {
    const std::string itemClass = item.getUnsafeValue("requiredBuildingClass").text();
    if (itemClass.empty()) return;
    const int level = requiredLevel(item);
    const bool isMet = hasBuilding(*_starbaseModel->currentBase(), item);
    auto target = _prototypeModel->getBuildingPrototypeByClassAndLevel(itemClass, level);
    // Captures copies, not `item`, because the text may be requested after the item is gone. The
    // link leads to the prototype of the required level, while the words name the class.
    set.requirements.push_back({RequirementEnum::BUILDING_LEVEL, isMet, [=, name = target ? target->name() : ""] {
                                    return StringTable::getStringWithTokens(
                                        "CodeString.BuildUpgrade.BuildingLevel",
                                        {{"[[String.BuildingName]]", link(name, buildingName(itemClass))},
                                         {"[[Number.BuildingLevel]]", std::to_string(level)}});
                                }});
}

// How many buildings of a kind are allowed depends on the level of another building, `owner`. It is named only if one
// of its higher levels allows more.
void Requirements::underMaxCount(RequirementVO& set, const IPrototype& item) const {
    const std::string itemClass = item.itemClass();
    if (itemClass.empty()) return;
    const BaseVO& base = *_starbaseModel->currentBase();
    const bool isStructure = item.getUnsafeValue("category").text() == StarbaseCategoryEnum::STARBASE_STRUCTURE;
    const int most = base.getBuildingMaxCount(itemClass);
    auto required = _prototypeModel->getBuildingPrototype(item.getUnsafeValue("requiredBuilding").text());
    std::string owner = required ? required->itemClass() : "";
    // Structures depend on the command center, whatever building their prototype names.
    if (isStructure) owner = TypeEnum::COMMAND_CENTER;
    // An owner that isn't built yet is kept, so that the text can ask for it. One that stands but
    // can't raise the limit at any higher level is dropped, and the text becomes "Maximum count
    // reached".
    if (auto building = base.getBuildingByClass(owner);
        building && !canRaise(BaseVO::maxCountStat(itemClass), *building))
        owner.clear();
    set.requirements.push_back(
        {RequirementEnum::UNDER_MAX_COUNT, hasRight(base, item), [=] { return tellMaximum(owner, most); }});
}

// Only one work may run in a construction category at a time. An item without a category isn't
// bound by this.
void Requirements::categoryNotBuilding(RequirementVO& set, const IPrototype& item) const {
    const std::string& category = item.getUnsafeValue("constructionCategory").text();
    if (category.empty()) return;
    set.requirements.push_back({RequirementEnum::CATEGORY_NOT_BUILDING,
                                !_transactionModel->getStarbaseBuildingTransaction(category),
                                [] { return upperCaseText("CodeString.BuildInformation.BuildInProgress"); }});
}

// Returns the work because of which the building can't begin another, or an empty record.
WorkType Requirements::workAt(const BuildingVO& building) const {
    for (const auto& [token, transaction] : _transactionModel->transactions()) {
        if (transaction->isOver()) continue;
        const WorkType& work = WorkType::of(transaction->type);
        // For work other than research, the id of the transaction is compared directly, so it
        // matches only if the subject is the building itself. Research runs under its own id and
        // has to be traced to its laboratory through the required class.
        std::string place = transaction->id;
        if (work.kind == WorkInfo::TECH_RESEARCH) {
            auto research = _starbaseModel->getResearchByID(transaction->id);
            auto laboratory =
                research ? _starbaseModel->getBuildingByClass(research->requiredBuildingClass()) : nullptr;
            place = laboratory ? laboratory->id : "";
        }
        // a planned building has no id, and research none before the server has answered
        if (*work.busy && !place.empty() && place == building.id) return work;
    }
    return {};
}

// Appends two conditions. Without a building the first fails with the text "not built", and the
// second is met, because an empty WorkType has no busy text; the player thus sees one reason and
// not two.
void Requirements::buildingReady(RequirementVO& set, const BuildingVO* building) const {
    const char* lack =
        building ? "CodeString.ResearchInformation.BuildingDamaged" : "CodeString.ResearchInformation.BuildingNotBuilt";
    // Full health is exactly 1, so the slightest damage makes this fail.
    set.requirements.push_back({RequirementEnum::BUILDING_NOT_DAMAGED, building && building->currentHealth() == 1,
                                [=] { return upperCaseText(lack); }});
    const WorkType work = building ? workAt(*building) : WorkType();
    set.requirements.push_back({RequirementEnum::BUILDING_NOT_BUSY, !*work.busy, [=] {
                                    // The busy text of a base repair goes through translate(),
                                    // while the others are keys for getString().
                                    const bool hasKey = work.kind != WorkInfo::BASE_REPAIR;
                                    return hasKey ? upperCaseText(work.busy)
                                                  : upperCase(StringTable::translate(work.busy));
                                }});
}

// A name without a prototype counts as not researched. The building class is needed as well,
// because TransactionModel asks for it.
bool Requirements::isResearched(const std::string& research) const {
    auto prototype = _prototypeModel->getResearchPrototypeByName(research);
    return prototype && _transactionModel->isResearched(research, prototype->getValue("requiredBuildingClass").text());
}

// The research "NPC" marks items that only the server's own captains have: players can't research it.
void Requirements::researched(RequirementVO& set, const IPrototype& item) const {
    const std::string research = item.getUnsafeValue("requiredResearch").text();
    if (research.empty()) return;
    // "NPC" is tested first, so it stays unmet even if the base has its requirements disabled.
    const bool isMet =
        research != "NPC" && (_starbaseModel->currentBase()->reqsDisabled() != 0 || isResearched(research));
    // Captures `this` for the prototypes and assets, so the text may be requested only while this
    // object exists. If no asset is found, the plain name of the research is shown.
    set.requirements.push_back(
        {RequirementEnum::RESEARCH, isMet, [=, this] {
             auto prototype = _prototypeModel->getResearchPrototypeByName(research);
             auto asset = prototype ? _assetRecords->getEntityData(prototype->uiAsset()) : nullptr;
             return StringTable::getStringWithTokens(
                 "CodeString.ResearchInformation.ResearchRequired",
                 {{"[[String.RequiredTech]]", link(research, asset ? upperCaseText(asset->visibleName) : research)}});
         }});
}

// The reverse of researched(): it asks about the research itself, not the one it depends on, and
// is unmet once there is nothing left to learn.
void Requirements::techNotKnown(RequirementVO& set, const IPrototype& research) const {
    set.requirements.push_back({RequirementEnum::TECH_NOT_KNOWN, !isResearched(research.name()), [] {
                                    return StringTable::getString("CodeString.ResearchInformation.AlreadyResearched");
                                }});
}

void Requirements::blueprint(RequirementVO& set, const IPrototype& item) const {
    const std::string name = item.getUnsafeValue("requiredBlueprint").text();
    if (name.empty()) return;
    auto owned = _blueprintModel->getBlueprintByName(name);
    // A blueprint counts as existing if the player owns it or a prototype bears its name.
    const bool exists = owned || _prototypeModel->getBlueprintPrototype(name);
    // Normally all parts are needed. With requirements disabled, owning the blueprint is enough,
    // even with 3 of 10 parts, and a name that exists nowhere is passed over; an existing
    // blueprint that the player doesn't own remains unmet either way.
    const bool isMet =
        _starbaseModel->currentBase()->reqsDisabled() != 0 ? owned || !exists : owned && owned->complete();
    // Shares ownership of the record, so it remains valid for the text, which reads the part
    // counts when it is made.
    set.requirements.push_back({RequirementEnum::BLUEPRINT, isMet, [owned] { return tellMissingParts(owned.get()); }});
}
