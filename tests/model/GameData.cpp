/*
 * Gives a test a context with the game's tables and texts loaded, either complete or cut down to
 * what a sparse server would send. The constructor binds the classes, adds the tables to the
 * prototypes and passes the texts through the asset cache to the localization. Parsed tables and
 * texts are kept for the whole run, while the context is new for each object. Which kind of tables
 * it takes depends on a flag that BareTables sets, so that object must exist before the GameData
 * is made.
 */
#include "tests/model/GameData.h"

#include <set>

#include "Application.h"
#include "controller/command/Bindings.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "service/language/Localization.h"

namespace {

// The fields that each record of a table must have, besides its key. Other servers may leave out the rest.
const std::map<std::string, std::set<std::string>> REQUIRED = {
    {"AchievementPrototypes", {"category"}},
    {"ActiveDefensePrototypes", {"itemClass", "slotType"}},
    {"AssetPrototypes", {"spriteSheets"}},
    {"AttachPointPrototypes", {"attachGroup"}},
    {"AudioAssetPrototypes", {"audio", "loops", "volume"}},
    {"BuildingPrototypes", {"itemClass", "level", "slots"}},
    {"ConstantPrototypes", {"value"}},
    {"FactionPrototypes", {"contractGroup"}},
    {"FilterAssetPrototypes", {"sort", "uiName"}},
    {"LoadingScreenPrototypes", {"loadingScreenGroup"}},
    {"MissionPrototypes", {"category"}},
    {"ModulePrototypes", {"itemClass", "slotType"}},
    {"OfferItemPrototypes", {"itemGroup"}},
    {"RacePrototypes", {"faction", "race", "isPc", "isActive"}},
    {"ResearchPrototypes", {"itemClass", "requiredBuildingClass", "filterCategory", "requiredResearch"}},
    {"ShipPrototypes", {"itemClass", "slots"}},
    {"SlotPrototypes", {"slotType", "slotX", "slotY"}},
    {"TransgateCustomDestinationGroupPrototypes", {"transgateCustomDestinationGroup"}},
    {"UIAssetPrototypes", {"imageIcon", "imageLarge", "imageProfile", "localizedUIName", "localizedDescriptionText"}},
    {"WeaponPrototypes", {"itemClass", "slotType"}}};

// Removes the fields that a server may leave out. Every second record keeps its texts: windows find it by these, and
// then ask for its numbers.
Value strip(const Value& tables) {
    Value::Map stripped;
    for (const auto& [name, table] : tables.map()) {
        auto required = REQUIRED.find(name);
        // A copy, so the full tables that other tests use stay as they are.
        Value::Map records = table.map();
        bool keepsTexts = false;
        for (auto& [key, record] : records) {
            // Alternates in the order of the map, beginning with a record that keeps its texts.
            keepsTexts = !keepsTexts;
            Value::Map fields = record.map();
            // The key always stays. Of ConstantPrototypes, the first record keeps its value and
            // any text fields, the second just its value. A table that isn't in REQUIRED loses all
            // other fields, apart from the texts of every second record.
            std::erase_if(fields, [&](auto& field) {
                return field.first != "key" && !(keepsTexts && field.second.is(Value::TEXT)) &&
                       (required == REQUIRED.end() || !required->second.contains(field.first));
            });
            record = fields;
        }
        stripped.emplace_back(name, records);
    }
    return stripped;
}

// A plain flag and not a count: if two BareTables overlapped, the end of either would bring back
// the full tables.
bool bare = false;

}  // namespace

BareTables::BareTables() {
    bare = true;
}

BareTables::~BareTables() {
    bare = false;
}

GameData::GameData(const std::string& language) {
    static const Value tables = Value::parse(GameTables::game().file("data/StoragePrototypes.txt"));
    static const Value bareTables = strip(tables);
    static std::map<std::pair<std::string, bool>, Value> texts;
    // The flag is part of the key because both kinds of texts can be needed in one run. A new
    // entry is empty until it is filled below.
    const auto [known, isNew] = texts.try_emplace({language, bare});
    if (isNew) {
        Texts all = allTexts(language);
        if (bare)
            for (const char* key : RULE_TEXTS) all.erase(key);
        known->second = Value::parse(textTable(all));
    }
    application->LANGUAGE = language;
    bindAll(context);
    context.get<PrototypeModel>().addPrototypeData(bare ? bareTables : tables);
    context.get<StarbaseModel>();
    LoadedFile file;
    file.json = known->second;
    // The path is the same for every language; the language decides which texts are in the file.
    // It has to be cached before load() is called.
    context.get<AssetModel>().cache("data/localization/001_en.txt", file);
    context.get<Localization>().load(language);
}
