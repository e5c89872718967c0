/*
 * Stores the game's records in tables by key, with extra indexes for frequent questions, and
 * answers lookups from them. addPrototypeData() chooses a builder by the name of each table in the
 * message; the builder files the record here or passes it to the asset records. setSplits() then
 * lays the values of split tests over records that are already loaded, so the data has to come
 * first. The scalars are copies of constants and are refreshed after either step. Lookups of a
 * single record return null if nothing fits, and those of several return an empty list.
 */
#include "model/prototype/PrototypeModel.h"

#include <limits>

#include "base/Log.h"
#include "model/asset/AssetRecords.h"
#include "model/prototype/Constant.h"
#include "model/prototype/RecordStats.h"
#include "model/prototype/TutorialSteps.h"

namespace {

const Logger theLog("PrototypeModel");

// NaN until the constants have been loaded, so that a calculation made too early gives NaN instead
// of a plausible number.
struct Scalars {
    double shipRepairTime = std::numeric_limits<double>::quiet_NaN();
    // Members are initialized in the order of their declaration, so shipRepairTime has to stay the
    // first one.
    double shipRepairResourceCost = shipRepairTime;
    double shipBuildTime = shipRepairTime;
    double shipBuildResourceCost = shipRepairTime;
    double buildingBuildTime = shipRepairTime;
    double buildingResourceCost = shipRepairTime;
};
PerClient<Scalars> scalars;

// Lookups return references to lists, so the empty one has to outlive each call.
const PrototypeList NONE;

// The earliest record in the list wins if several fit.
template <class Fits>
PrototypeVOPtr first(const PrototypeList& list, Fits fits) {
    for (auto& record : list)
        if (fits(*record)) return record;
    return nullptr;
}

// Copies the pointers, not the records, and keeps their order. Changing the result doesn't affect
// the table.
template <class Fits>
PrototypeList all(const PrototypeList& list, Fits fits) {
    PrototypeList found;
    for (auto& record : list)
        if (fits(*record)) found.push_back(record);
    return found;
}

// Uses the lookup that doesn't throw, so a record without the field is just compared like the
// others.
bool has(const PrototypeVO& record, std::string_view field, std::string_view text) {
    return record.getUnsafeValue(field).text() == text;
}

// All records of a list whose `field` has the value `group`. Throws if a record lacks the field.
PrototypeList inGroup(const PrototypeList& list, std::string_view field, std::string_view group) {
    return all(list, [&](auto& record) { return record.getValue(field).text() == group; });
}

PrototypeList names(const PrototypeList& list, std::string_view race, std::string_view gender) {
    // The name records write this race without a space.
    if (race == "Ares Magna") race = "AresMagna";
    return all(list, [&](auto& record) {
        // Names marked "Unisex" fit whatever gender is asked for.
        return has(record, "race", race) && (has(record, "gender", gender) || has(record, "gender", "Unisex"));
    });
}

}  // namespace

PrototypeModel::PrototypeModel() = default;

double PrototypeModel::SHIP_REPAIR_TIME_SCALAR() {
    return scalars->shipRepairTime;
}
double PrototypeModel::SHIP_REPAIR_RESOURCE_COST_SCALAR() {
    return scalars->shipRepairResourceCost;
}
double PrototypeModel::SHIP_BUILD_TIME_SCALAR() {
    return scalars->shipBuildTime;
}
double PrototypeModel::SHIP_BUILD_RESOURCE_COST_SCALAR() {
    return scalars->shipBuildResourceCost;
}
double PrototypeModel::BUILDING_BUILD_TIME_SCALAR() {
    return scalars->buildingBuildTime;
}
double PrototypeModel::BUILDING_RESOURCE_COST_SCALAR() {
    return scalars->buildingResourceCost;
}

void PrototypeModel::inject(Context& context) {
    Model::inject(context);
    // The builders for assets dereference this pointer, so inject() has to run before
    // addPrototypeData().
    context.fill(_assetRecords);
}

void PrototypeModel::init() {
    // The steps come with the client, not from the server's data. They are appended, so a second
    // call would double them.
    for (auto& step : tutorialSteps()) _tutorialSteps.push_back(make<PrototypeVO>(step));
}

PrototypeVOPtr PrototypeModel::Table::find(const std::string& key) const {
    auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : found->second;
}

void PrototypeModel::Table::add(const std::string& key, const PrototypeVOPtr& record) {
    // For a repeated key, find() returns the newer record, while the list holds both in the order
    // of their arrival.
    byKey[key] = record;
    list.push_back(record);
}

const PrototypeList& PrototypeModel::Index::operator[](const std::string& text) const {
    // Uses find(), as operator[] of a map would insert an empty list for each unknown text and
    // isn't available in a const method.
    auto found = lists.find(text);
    return found == lists.end() ? NONE : found->second;
}

void PrototypeModel::Index::add(const std::string& text, const PrototypeVOPtr& record) {
    lists[text].push_back(record);
}

// Connects the name of a table in the server's data with the function that files one of its
// records. The functions capture nothing and get the model as an argument, so the table is built
// once and can serve any model.
const std::unordered_map<std::string_view, PrototypeModel::Builder>& PrototypeModel::builders() {
    using Key = const std::string&;
    using Record = const PrototypeVOPtr&;
// For classes that need nothing but a lookup by key: KEEP(agents) adds the record to _agents.
#define KEEP(table) [](PrototypeModel& model, Key key, Record record) { model._##table.add(key, record); }
// These records go to the asset records alone; the model keeps no table of them, and their key
// isn't passed on.
#define ASSET(operation) [](PrototypeModel& model, Key, Record record) { model._assetRecords->operation(*record); }
    // Shared by active defenses, modules and weapons. They lie in one table, so a key must be
    // unique among all three, and a slot type finds records of each kind.
    static const Builder weapon = [](PrototypeModel& model, Key key, Record record) {
        model._weapons.add(key, record);
        model._modulesBySlotType.add(record->getUnsafeValue("slotType").text(), record);
    };
    static const std::unordered_map<std::string_view, Builder> all = {
        {"AchievementPrototypes", KEEP(achievements)},
        {"ActiveDefensePrototypes", weapon},
        {"AgentPrototypes", KEEP(agents)},
        {"AssetPrototypes", ASSET(addGameAssetData)},
        {"AttachPointPrototypes",
         [](PrototypeModel& model, Key key, Record record) {
             model._attachPoints.add(key, record);
             // Lets getAttachPointByType() search one group instead of all attach points.
             model._attachGroups.add(record->getValue("attachGroup").text(), record);
         }},
        {"AudioAssetPrototypes", ASSET(addAudioAssetData)},
        {"BEDialoguePrototypes", KEEP(battleEndDialogues)},
        {"BlueprintPrototypes", KEEP(blueprints)},
        {"BuffPrototypes", KEEP(buffs)},
        {"BuildingPrototypes",
         [](PrototypeModel& model, Key key, Record record) {
             model._buildings.add(key, record);
             // Higher levels are found in the table, but not in the list of what can be built.
             if (record->getValue("level").number() == 1) model._buildable.push_back(record);
         }},
        {"CommendationRankPrototypes", KEEP(commendationRanks)},
        {"ConstantPrototypes", KEEP(constants)},
        {"ContractPrototypes", KEEP(contracts)},
        {"DebuffPrototypes", KEEP(debuffs)},
        {"DialogPrototypes", KEEP(dialogs)},
        {"EventPrototypes", KEEP(events)},
        {"FactionPrototypes", KEEP(factions)},
        {"FAQEntryPrototypes", KEEP(faqEntries)},
        {"FilterAchievementPrototypes", KEEP(filterAchievements)},
        {"FilterAssetPrototypes", ASSET(addFilterAssetData)},
        {"FirstNamePrototypes", KEEP(firstNames)},
        {"LastNamePrototypes", KEEP(lastNames)},
        {"LoadingScreenGroupPrototypes", KEEP(loadingScreenGroups)},
        {"LoadingScreenPrototypes", KEEP(loadingScreens)},
        {"LoginBonusPrototypes", KEEP(loginBonuses)},
        {"MissionPrototypes", KEEP(missions)},
        {"ModulePrototypes", weapon},
        {"NPCPrototypes", KEEP(npcs)},
        {"ObjectivesPrototypes", KEEP(objectives)},
        {"OfferItemPrototypes", KEEP(offerItems)},
        {"OfferPrototypes", KEEP(offers)},
        {"RacePrototypes", KEEP(races)},
        {"ResearchPrototypes",
         [](PrototypeModel& model, Key key, Record record) {
             // All fields are read before the first add(), because getValue() throws if one is
             // missing. A broken record thus gets into none of the three indexes.
             std::string buildingClass = record->getValue("requiredBuildingClass").text();
             std::string category = record->getValue("filterCategory").text();
             std::string required = record->getUnsafeValue("requiredResearch").text();
             model._research.add(key, record);
             model._researchByBuilding.add(buildingClass, record);
             // Filed a second time under class and category, joined without a separator: class
             // "Lab" with category "Hull" is found under "Lab" and under "LabHull".
             if (!category.empty()) model._researchByBuilding.add(buildingClass + category, record);
             // The reverse direction of the requirement: from a research to those that it opens
             // the way to.
             if (!required.empty()) model._researchThatRequires.add(required, record);
         }},
        {"SectorNamePrototypes", KEEP(sectorNames)},
        {"SectorPrototypes", KEEP(sectors)},
        {"ShipPrototypes", KEEP(ships)},
        {"SlotPrototypes", KEEP(slots)},
        {"SplitTestCohortPrototypes", KEEP(splitTestCohorts)},
        {"SplitTestPrototypes", KEEP(splitTests)},
        {"StatModPrototypes",
         [](PrototypeModel& model, Key key, Record record) {
             model._statMods.add(key, record);
             model._statModsByGroup.add(record->getUnsafeValue("modGroup").text(), record);
         }},
        {"StatPrototypes", KEEP(stats)},
        {"StoreItemPrototypes", KEEP(storeItems)},
        {"TransgateCustomDestinationGroupPrototypes", KEEP(transgateGroups)},
        {"TransgateCustomDestinationPrototypes", KEEP(transgateDestinations)},
        {"UIAssetPrototypes", ASSET(addUIAssetData)},
        {"WeaponPrototypes", weapon},
    };
#undef KEEP
#undef ASSET
    return all;
}

void PrototypeModel::addPrototypeData(const Value& data) {
    for (auto& [name, table] : data.map()) {
        auto builder = builders().find(name);
        // Tables that have no builder are ignored, so the server may send classes that the client
        // doesn't use.
        if (builder == builders().end()) continue;
        for (auto& [key, fields] : table.map()) {
            // skip a broken record instead of failing
            try {
                builder->second(*this, key, make<PrototypeVO>(fields));
            } catch (const std::exception& error) {
                theLog.error("{0} in {1}: {2}", key, name, error.what());
            }
        }
        // Waits for the end of the table, as the scalars need several of its records.
        if (name == "ConstantPrototypes") updateScalars();
    }
    // Once for the whole message, after the last record, rather than for each one.
    RecordStats::forget();
}

// Copies the constants into the scalars. It has to run again whenever a constant may have changed,
// be it by new data or by a split test. A constant that is missing leads to a warning and a scalar
// of 0.
void PrototypeModel::updateScalars() {
    // a test finds the constants that the code asks for by the name of this function and of Rules::constant()
    auto constant = [this](const char* key) { return getConstantPrototypeValueByName(key).number(); };
    scalars->shipRepairTime = constant("shipRepairTimeScalar");
    scalars->shipRepairResourceCost = constant("shipRepairResourceCostScalar");
    scalars->shipBuildTime = constant("shipBuildTimeScalar");
    scalars->shipBuildResourceCost = constant("shipBuildResourceCostScalar");
    scalars->buildingBuildTime = constant("buildingBuildTimeScalar");
    scalars->buildingResourceCost = constant("buildingResourceCostScalar");
}

// Replaces the active split tests by the named ones. An empty list ends all of them.
void PrototypeModel::setSplits(const std::vector<std::string>& names) {
    // The old values are taken back before any new one is set, so a test that is in both lists is
    // applied afresh. No check for null is needed, as a test becomes active only after its target
    // was found.
    for (auto& split : _activeSplits)
        splitTarget(*split)->removeOverridenValue(split->getUnsafeValue("targetColumn").text());
    _activeSplits.clear();
    for (const std::string& name : names) {
        auto split = getSplitTestPrototypeByName(name);
        auto target = split ? splitTarget(*split) : nullptr;
        Value value = split ? split->getUnsafeValue("valueStr") : Value();
        // The text has priority; the number counts only if there is no text. With an empty
        // valueStr and a valueFloat of 0.5, the column becomes 0.5.
        if (split && value.text().empty()) value = split->getUnsafeValue("valueFloat");
        // Without a split there is no target either, so the first condition also protects the
        // access to split in the last one. A test that fails here is skipped, and the others still
        // take effect.
        if (!target || value.is(Value::ABSENT) || split->getUnsafeValue("targetColumn").text().empty()) {
            theLog.warn("The split test {} changes nothing that is known.", name);
            continue;
        }
        target->overrideValue(split->getUnsafeValue("targetColumn").text(), value);
        _activeSplits.push_back(split);
    }
    // A test may change a constant, and the end of a test may restore one, so this runs even if no
    // test is active now.
    updateScalars();
}

// Finds the record that a split test changes, by its class and key. For "ConstantPrototype" and
// "shipBuildTimeScalar" that is a record in _constants. Returns null if the class isn't listed or
// the key is unknown.
PrototypeVOPtr PrototypeModel::splitTarget(const IPrototype& split) const {
    // Pointers to members, so that the static table isn't tied to one model. The names are
    // singular, unlike those in builders(), with the one exception noted below.
    static const std::unordered_map<std::string_view, Table PrototypeModel::*> tables = {
        {"AchievementPrototype", &PrototypeModel::_achievements},
        {"ActiveDefensePrototype", &PrototypeModel::_weapons},
        {"AgentPrototype", &PrototypeModel::_agents},
        {"BlueprintPrototype", &PrototypeModel::_blueprints},
        {"BuffPrototype", &PrototypeModel::_buffs},
        {"BuildingPrototype", &PrototypeModel::_buildings},
        {"CommendationRankPrototype", &PrototypeModel::_commendationRanks},
        {"ConstantPrototype", &PrototypeModel::_constants},
        {"ContractPrototype", &PrototypeModel::_contracts},
        {"DebuffPrototype", &PrototypeModel::_debuffs},
        {"FactionPrototype", &PrototypeModel::_factions},
        {"FilterAchievementPrototype", &PrototypeModel::_filterAchievements},
        {"MissionPrototype", &PrototypeModel::_missions},
        {"ModulePrototype", &PrototypeModel::_weapons},
        {"NPCPrototype", &PrototypeModel::_npcs},
        {"ObjectivesPrototype", &PrototypeModel::_objectives},
        {"OfferItemPrototype", &PrototypeModel::_offerItems},
        {"OfferPrototype", &PrototypeModel::_offers},
        {"RacePrototype", &PrototypeModel::_races},
        {"ResearchPrototype", &PrototypeModel::_research},
        {"SectorNamePrototype", &PrototypeModel::_sectorNames},
        {"SectorPrototype", &PrototypeModel::_sectors},
        {"ShipPrototypes", &PrototypeModel::_ships},  // the server uses the plural for this class
        {"SlotPrototype", &PrototypeModel::_slots},
        {"SplitTestCohortPrototype", &PrototypeModel::_splitTestCohorts},
        {"StatModPrototype", &PrototypeModel::_statMods},
        {"StatPrototype", &PrototypeModel::_stats},
        {"StoreItemPrototype", &PrototypeModel::_storeItems},
        {"WeaponPrototype", &PrototypeModel::_weapons},
    };
    auto table = tables.find(split.getUnsafeValue("targetClass").text());
    return table == tables.end() ? nullptr : (this->*table->second).find(split.getUnsafeValue("targetKey").text());
}

const Value& PrototypeModel::getConstantPrototypeValueByName(const std::string& key) const {
    // Static, because the method returns a reference.
    static const Value absent;
    if (auto record = _constants.find(key)) return record->getValue("value");
    theLog.warn("There is no constant {}.", key);
    return absent;
}

// Spares its callers the header of the model; they need only Constant.h.
double constant(const std::string& name) {
    return PrototypeModel::instance().getConstantPrototypeValueByName(name).number();
}

PrototypeVOPtr PrototypeModel::getPrototypeByName(const std::string& key) const {
    // The order decides which record wins if a key occurs in several tables. Other tables aren't
    // searched, so the key of a mission, for example, isn't looked up as one.
    for (const Table* table : {&_buildings, &_research, &_ships, &_storeItems, &_weapons})
        if (auto record = table->find(key)) return record;
    return nullptr;
}

PrototypeVOPtr PrototypeModel::getResearchItemPrototypeByName(const std::string& key) const {
    auto research = _research.find(key);
    // Accepts the key of a research or of the item itself. A research leads to its item through
    // referenceName; any other key is taken as that of a hull or module.
    const std::string& item = research ? research->getUnsafeValue("referenceName").text() : key;
    auto hull = _ships.find(item);
    // Hulls take precedence over modules with the same key.
    return hull ? hull : _weapons.find(item);
}

PrototypeVOPtr PrototypeModel::getBuildingPrototypeByClassAndLevel(std::string_view itemClass, int level) const {
    return first(_buildings.list, [&](auto& record) {
        // The level is read only if the class fits, so a record without a level throws only for
        // its own class.
        return has(record, "itemClass", itemClass) && record.getValue("level").number() == level;
    });
}

PrototypeVOPtr PrototypeModel::getLoginBonusPrototypeByDay(int day) const {
    // Needs an exact match: a day without a bonus of its own gives null, not the bonus of an
    // earlier day.
    return first(_loginBonuses.list,
                 [&](auto& record) { return record.getUnsafeValue("escalationReq").number() == day; });
}

PrototypeVOPtr PrototypeModel::getAttachPointByType(const std::string& attachGroup,
                                                    std::string_view attachPointType) const {
    // An unknown group gives the empty list, and so null.
    return first(_attachGroups[attachGroup],
                 [&](auto& record) { return has(record, "attachPointType", attachPointType); });
}

PrototypeList PrototypeModel::getShipPrototypesByFaction(std::string_view faction) const {
    return all(_ships.list, [&](auto& record) { return has(record, "faction", faction); });
}

PrototypeList PrototypeModel::getOfferItemsByItemGroup(std::string_view itemGroup) const {
    return inGroup(_offerItems.list, "itemGroup", itemGroup);
}

PrototypeList PrototypeModel::getRacePrototypesByFaction(std::string_view faction, std::string_view race) const {
    return all(_races.list, [&](auto& record) {
        // Returns only races that are both active and marked with isPc. These two fields are
        // required, but are read only after faction and race have matched.
        return has(record, "faction", faction) && has(record, "race", race) && record.getValue("isPc").number() == 1 &&
               record.getValue("isActive").number() == 1;
    });
}

PrototypeList PrototypeModel::getBEDialogueByFaction(std::string_view faction, std::string_view resultType) const {
    return all(_battleEndDialogues.list,
               [&](auto& record) { return has(record, "faction", faction) && has(record, "resultType", resultType); });
}

PrototypeList PrototypeModel::getFirstNameOptions(std::string_view race, std::string_view gender) const {
    // The race may be written "Ares Magna" or "AresMagna"; names() treats both alike.
    return names(_firstNames.list, race, gender);
}

PrototypeList PrototypeModel::getLastNameOptions(std::string_view race, std::string_view gender) const {
    return names(_lastNames.list, race, gender);
}

PrototypeList PrototypeModel::getLoadingScreenPrototypesByGroup(std::string_view group) const {
    return inGroup(_loadingScreens.list, "loadingScreenGroup", group);
}

PrototypeList PrototypeModel::getTransgateCustomDestinationGroupByCustomDestinationGroup(std::string_view group) const {
    return inGroup(_transgateGroups.list, "transgateCustomDestinationGroup", group);
}

// Returns the index's own list without copying it, unlike the lookups above that filter a table.
const PrototypeList& PrototypeModel::getModulesBySlotType(const std::string& slotType) const {
    return _modulesBySlotType[slotType];
}

// Expects the class of a building, or class and category joined directly, as the builder of the
// research records files them. Any other text gives an empty list.
const PrototypeList& PrototypeModel::getResearchPrototypesByBuilding(const std::string& classAndCategory) const {
    return _researchByBuilding[classAndCategory];
}

const PrototypeList& PrototypeModel::getFTEStepsByPlatform(std::string_view platform) const {
    // Steps exist for this platform alone; the name must match exactly.
    return platform == "Browser" ? _tutorialSteps : NONE;
}
