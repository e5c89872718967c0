/*
 * Tests the reader and the checker of tables on small made-up tables, then holds the game's own
 * tables to rules that span several records. The made-up ones pass through tablesOf(), which
 * writes a text to a temporary file and loads it; the others come from GameTables::game(). The
 * later cases work out what the numbers mean for a player: which words a modifier shows, how hulls
 * compare, what a base can pay for. The last case hands the packed files to the client's model and
 * compares the counts of records.
 */
#include <doctest/doctest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "base/Inflate.h"
#include "controller/command/Bindings.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "pack/tables/GameTables.h"
#include "pack/tables/TableChecker.h"
#include "pack/texts/Texts.h"

namespace {

// Reads tables from a text.
GameTables tablesOf(const std::string& text) {
    // The process id in the name keeps test programs that run at once apart. The destructor
    // removes the folder even if the reader throws. It also runs as soon as tablesOf() returns, so
    // the tables can't go back to their file later.
    struct Folder {
        std::filesystem::path path = std::filesystem::temp_directory_path() / ("castovar" + std::to_string(getpid()));
        Folder() { std::filesystem::create_directories(path); }
        ~Folder() { std::filesystem::remove_all(path); }
    } folder;
    // The stream is a temporary that ends with this statement, so the file is written and closed
    // before GameTables reads it.
    std::ofstream(folder.path / "test.txt") << text;
    return GameTables(folder.path.string());
}

// Gives an empty text for no lines. Comparing the result with "" therefore both checks that there
// are no faults and prints them if there are.
std::string joinLines(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += line + '\n';
    return text;
}

double constantOf(const std::string& key) {
    double value = 0;
    for (const Value& constant : GameTables::game().records("Constant"))
        if (constant["key"].text() == key) value = constant["value"].number();
    // The value stays 0 if no record has the key, so a misspelt key stops the test here instead of
    // making the comparisons that follow meaningless. A constant of 0 or less can't be asked for
    // this way.
    REQUIRE(value > 0);
    return value;
}

}  // namespace

TEST_CASE("tables: records are made from rows, series, formulas and modifiers") {
    // One kind, three levels and two rows make six candidates. The "when" line keeps all three of
    // Big but only level 2 of Free, which leaves four. The rows change more slowly than the
    // levels, so the order is BigGun1, BigGun2, BigGun3, FreeGun2.
    GameTables tables = tablesOf(
        "[_Kind]\n"
        "| key | price |\n"
        "| Gun |    60 |\n"
        "[Item]\n"
        "# A comment between the lines.\n"
        "each _kind = table('_Kind')\n"
        "each level = 1..3\n"
        "| _word | flags        | cost |\n"
        "| Big   | [a{level}, b] | -    |\n"
        "| Free  | []           | 0    |\n"
        "when _word != 'Free' or level == 2\n"
        "key = '{_word}{_kind.key}{level}'\n"
        "cost = nice(_kind.price * 2.5 ^ (level - 1))\n"
        "time = 2h\n"
        "statMods = _word == 'Free' ? [] : ['damage +{level * 5}% as beamDamage if attackType == 1',\n"
        "    level > 1 ? 'MaxTurret -2 player hidden' : '']\n");
    const auto& items = tables.records("Item");
    REQUIRE(items.size() == 4);
    // At level 2 the cost is 60 * 2.5 ^ 1 = 150, because "-" in the row leaves the field to its
    // formula, and 2h becomes 7200 seconds. Fields that begin with "_" serve the formulas only and
    // are absent from the record. Blanks in a modifier become "_" in its key.
    CHECK(items[1].json() == R"({"level":2,"flags":["a2","b"],"key":"BigGun2","cost":150,"time":7200,"statMods":)"
                             R"(["damage_+10%_as_beamDamage_if_attackType_==_1","MaxTurret_-2_player_hidden"]})");
    CHECK(items[3]["key"].text() == "FreeGun2");
    CHECK(items[3]["cost"].number() == 0);  // a value in a row replaces the formula
    const auto& modifiers = tables.records("StatMod");
    // Big yields damage +5%, +10% and +15%, and MaxTurret -2 at both level 2 and level 3. The
    // repeated one is stored once, in the order of first use, so it stands at index 2.
    REQUIRE(modifiers.size() == 4);  // each modifier once
    CHECK(modifiers[0]["additivePercent"].number() == 5);
    CHECK(modifiers[0]["conditionStat"].text() == "attackType");
    CHECK(modifiers[2]["flatBonus"].number() == -2);
    CHECK(modifiers[2]["scope"].number() == 4);
}

TEST_CASE("tables: an error names the faulty line") {
    for (auto [text, message] : {
             std::pair{"[A]\nkey = 'x{y}'\n", "test.txt:2: no field y"},
             {"[A]\nkey = 'x'\na = b\nb = a + 1\n", "test.txt:4: a needs itself"},
             {"[A]\n| key | b |\n| x |\n", "test.txt:3: the row has another number of cells than its head"},
             {"[A]\nkey = 1 +\n", "test.txt:2: something is missing before \"\""},
             {"[A]\nkey = 'x'\nstatMods = ['damage much']\n", "no amount in the modifier \"damage much\""},
         })
        CHECK_THROWS_WITH(tablesOf(text), message);
}

TEST_CASE("tables: a file that can't be read isn't taken for an empty one") {
    const auto folder = std::filesystem::temp_directory_path() / "tables";
    // A directory that bears a table's name can be opened like a file, but reading from it fails.
    // That gives a read error without depending on file permissions.
    std::filesystem::create_directories(folder / "ships.txt");
    CHECK_THROWS_WITH(GameTables(folder.string()), "ships.txt: can't be read: Is a directory");
}

TEST_CASE("tables: the checker names each kind of fault") {
    // The rows of _Field say what the fields of each table hold, and the tables below break these
    // rules: level 11 lies outside 1 to 10, 2.5 isn't whole, c and d are keys of no ship, and
    // colour stands in no row of _Field.
    GameTables tables = tablesOf(
        "[_Field]\n"
        "| tables | holds                 | fields |\n"
        "| Ship   | text                  | [key, itemClass] |\n"
        "| Ship   | whole 1 10            | [level] |\n"
        "| Ship   | key of Ship or none   | [next] |\n"
        "| Ship   | words                 | [title] |\n"
        "| Ship   | picture               | [image] |\n"
        "| Ship   | sheets                | [asset] |\n"
        "| _Prize | key of Ship           | [ship] |\n"
        "[_Prize]\n"
        "| key   | ship |\n"
        "| First | d    |\n"
        "[Buff]\n"
        "key = 'Sale'\n"
        "statMods = ['cost -10%', 'time -10% player']\n"
        "[Ship]\n"
        "| key | itemClass | level | next | title | image | asset     |\n"
        "| a   | Cutter    |    11 | b    | A     | a.png | Cutter_A  |\n"
        "| b   | Cutter    |   2.5 | c    | B     | \"\"  | Cutter_A  |\n"
        "| b   | Cutter    |     1 | \"\" | B     | b.png | Buildings |\n"
        "colour = 'red'\n");
    std::string faults = joinLines(faultsOfTables(tables));
    // Each fault is only searched for, so neither the order of the list nor further faults in it
    // matter.
    for (const char* fault :
         {"Ship b: is there twice", "Ship a: level is too large: 11", "Ship b: level is no whole number: 2.5",
          "Ship b: next leads nowhere: c", "Ship a: nobody reads its colour",
          "Ship b: its asset has to begin with its class", "_Prize First: ship leads nowhere: d",
          "Buff Sale: its modifier needs the scope player: cost_-10%"})
        CHECK_MESSAGE(faults.find(fault) != faults.npos, fault);
    // Two ships have the title B, yet a single line is expected: a missing text is reported once,
    // with the key of a record that needs it.
    CHECK(joinLines(missingTexts(tables, {{"A", "An A"}})) == "missing B (Ship b)\n");
    // A sheet consists of a picture and an .xml file. Cutter_A has only its picture here, so the
    // .xml must still be reported.
    std::string art = joinLines(missingArt(tables, {"assets/a.png", "sprite/Cutter_A.png"}));
    CHECK(art.find("assets/a.png") == art.npos);
    for (const char* path : {"missing assets/b.png (Ship b)", "sprite/Cutter_A.xml", "sprite/Buildings_SOV.png"})
        CHECK_MESSAGE(art.find(path) != art.npos, path);
}

TEST_CASE("tables: the game's own have no faults, and all their texts exist") {
    CHECK(joinLines(faultsOfTables(GameTables::game())) == "");
    CHECK(joinLines(missingTexts(GameTables::game(), allTexts("en"))) == "");
}

TEST_CASE("tables: modifiers with the same shown name change the same stat") {
    const GameTables& tables = GameTables::game();
    std::map<std::string, std::string> names;  // by the key of the shown stat's text
    for (const Value& text : tables.records("_Name"))
        if (text["key"].text().ends_with(".Row")) names[text["key"].text()] = text["name"].text();
    std::map<std::string, Value> shown;
    for (const Value& stat : tables.records("Stat")) shown[stat["key"].text()] = stat;
    for (const Language& language : LANGUAGES) {
        const Texts texts = allTexts(language.tag);
        std::map<std::string, std::string> changes;  // the stat that is changed, by its shown name
        for (const Value& modifier : tables.records("StatMod")) {
            // Hidden modifiers are left out, so their stats need no shown name.
            if (modifier["type"].text() == "Hidden") continue;
            const std::string& stat = modifier["stat"].text();
            const std::string& as = modifier["displayStat"].text();
            // The way to the shown words: displayStat, or stat if that is empty, leads to a Stat
            // record, its locKey to a key in _Name, and that to the text in this language. Each
            // at() throws if its link is missing, so a gap fails the test.
            const std::string& name = texts.at(names.at(shown.at(as.empty() ? stat : as)["locKey"].text()));
            // The condition belongs to the change: the same stat under two conditions counts as
            // two changes, which need two names.
            const std::string what = stat + modifier["conditionStat"].text() + modifier["conditionValue"].text();
            // The first modifier with a name settles what the name means. try_emplace leaves that
            // entry as it is for later ones, which must then agree with it. The map starts empty
            // for each language, because two names may coincide in one language only.
            CHECK_MESSAGE(changes.try_emplace(name, what).first->second == what, language.tag << " " << name);
        }
    }
}

// CodeString.FactionSelect.FactionDescription tells new players these differences. Their choice is final.
TEST_CASE("tables: hulls of the three peoples differ as the choice of people says") {
    constexpr struct {
        const char *field, *least, *middle, *most;
    } CASES[] = {{"maxSpeed", "ROZ", "VUR", "SOV"},
                 {"rotationSpeed", "ROZ", "VUR", "SOV"},
                 {"cargo", "SOV", "VUR", "ROZ"},
                 {"creditsCost", "ROZ", "VUR", "SOV"}};
    std::map<std::string, Value> hulls;
    for (const Value& hull : GameTables::game().records("Ship")) hulls[hull["key"].text()] = hull;
    for (const auto& [key, hull] : hulls) {
        // Each hull of VUR stands for its counterparts too, so every comparison is made once per
        // hull.
        if (!key.starts_with("VUR")) continue;
        for (const auto& [field, least, middle, most] : CASES) {
            CAPTURE(key);
            CAPTURE(field);
            // Cutting the three letters of the people from the key leaves the part that the
            // counterparts share. at() throws if another people lacks that hull.
            auto valueOf = [&, name = key.substr(3)](const char* people) {
                return hulls.at(people + name)[field].number();
            };
            // Only the two ends must really differ; the middle people may equal either of them.
            CHECK(valueOf(least) < valueOf(most));
            CHECK(valueOf(least) <= valueOf(middle));
            CHECK(valueOf(middle) <= valueOf(most));
        }
    }
}

// Ratings below statRatingBase count no more than it: modules would raise them without any effect.
TEST_CASE("tables: modules can improve each rating of hulls and of their weapons") {
    const double base = constantOf("statRatingBase");
    auto check = [&](const Value& record, std::initializer_list<const char*> ratings) {
        CAPTURE(record["key"].text());
        for (const char* rating : ratings) CHECK_MESSAGE(record[rating].number() >= base, rating);
    };
    for (const Value& hull : GameTables::game().records("Ship")) check(hull, {"armor", "evasion", "masking"});
    for (const Value& weapon : GameTables::game().records("Weapon"))
        if (weapon["powerCost"].number() > 0) check(weapon, {"tracking", "targeting", "penetration"});  // not turrets
}

// A captain who has only the first buildings must be able to reach everything: the costs of each level must fit into
// the command center alone, and no level may require itself indirectly.
TEST_CASE("tables: every building can be upgraded to its highest level") {
    // A class's records are kept in the order of the table, which must be that of the levels:
    // record 0 is level 1. The number of levels built is therefore also the index of the next
    // record.
    std::map<std::string, std::vector<Value>> levels;
    for (const Value& building : GameTables::game().records("Building"))
        levels[building["itemClass"].text()].push_back(building);
    std::map<std::string, Value> modifiers;
    for (const Value& modifier : GameTables::game().records("StatMod")) modifiers[modifier["key"].text()] = modifier;

    std::map<std::string, std::size_t> built;  // highest level so far, by class
    // Sums the flat bonuses that the building's present level gives to one stat. Only that level's
    // record counts, so its bonus is a total and not an addition to earlier levels. The return for
    // level 0 keeps the index from falling below zero.
    auto stat = [&](std::string_view name, const std::string& itemClass) {
        double sum = 0;
        if (built[itemClass] == 0) return sum;
        for (const Value& key : levels[itemClass][built[itemClass] - 1]["statMods"].list())
            if (modifiers[key.text()]["stat"].text() == name) sum += modifiers[key.text()]["flatBonus"].number();
        return sum;
    };
    built["CommandCenter"] = built["ConstructionBay"] = 1;
    // Goes round all classes until a whole round raises none. Each raise uses up a record, so the
    // loop ends. Buildings that require each other stay closed and show up below as classes that
    // didn't reach their last level.
    for (bool progress = true; progress;) {
        progress = false;
        for (auto& [itemClass, records] : levels) {
            if (built[itemClass] == records.size()) continue;
            const Value& next = records[built[itemClass]];
            const std::string& needed = next["requiredBuildingClass"].text();
            bool open = needed.empty() || built[needed] >= std::size_t(next["requiredBuildingLevel"].integer());
            // The limits are asked for anew each time, because a higher command center may allow
            // costs that were out of reach a moment before.
            bool payable = next["creditsCost"].number() <= stat("CreditCap", "CommandCenter");
            for (const char* cost : {"alloyCost", "energyCost", "syntheticCost"})
                payable = payable && next[cost].number() <= stat("ResourceCap", "CommandCenter");
            if (!open || !payable) continue;
            ++built[itemClass];
            progress = true;
        }
    }
    for (auto& [itemClass, records] : levels) CHECK_MESSAGE(built[itemClass] == records.size(), itemClass);

    // The story ends at a mission that asks for more than such a base can have.
    auto most = [&](std::string_view name) {
        double sum = 0;
        for (auto& [itemClass, records] : levels) sum += stat(name, itemClass);
        return sum;
    };
    for (const Value& objective : GameTables::game().records("Objectives")) {
        const std::string &task = objective["task"].text(), &target = objective["target"].text();
        const double amount = objective["amount"].number();
        INFO(objective["key"].text());
        // A target that is no class of building gets an empty list here, so any positive amount
        // fails.
        if (task == "Upgrade") CHECK(amount <= double(levels[target].size()));
        // One building may be asked for even where no modifier raises its count.
        if (task == "Build") CHECK(amount <= std::max(1.0, most(BaseVO::maxCountStat(target))));
        if (task == "Trade") CHECK(amount <= most("MaxContracts"));
        if (task == "Own") CHECK(amount <= constantOf("MaxAvailabeShipSlotsBase"));
    }

    // With all buildings at their highest level, everything else can be paid for.
    auto cap = [&](const char* name) {
        return stat(name, "CommandCenter") + stat("MaxDepot", "CommandCenter") * stat(name, "ResourceDepot");
    };
    for (const char* table : {"Research", "Ship", "Weapon", "Module", "ActiveDefense"}) {
        for (const Value& item : GameTables::game().records(table)) {
            INFO(item["key"].text());
            CHECK(item["creditsCost"].number() <= cap("CreditCap"));
            CHECK(item["alloyCost"].number() <= cap("ResourceCap"));
        }
    }
}

TEST_CASE("tables: the bars of the refit window have room for every barrier") {
    // A stat's stdMax is the end of its bar, and a barrier's value may reach it but not pass it.
    std::map<std::string, double> ends;
    for (const Value& stat : GameTables::game().records("Stat")) ends[stat["key"].text()] = stat["stdMax"].number();
    for (const Value& module : GameTables::game().records("Module")) {
        if (module["slotType"].text() != "BaseShield") continue;
        CAPTURE(module["key"].text());
        for (const char* stat : {"energyShielding", "explosiveShielding", "forceShielding"})
            CHECK(module[stat].number() <= ends.at(stat));
    }
}

TEST_CASE("tables: the client reads every record") {
    Context context;
    // The bindings must be in place before a model is asked for.
    bindAll(context);
    auto& model = context.get<PrototypeModel>();
    // The prototypes are packed compressed and must be inflated before they are parsed, while the
    // event's file is parsed as it is. Both go into the same model.
    model.addPrototypeData(Value::parse(inflateRaw(GameTables::game().file("data/StoragePrototypes.dat"), 64 << 20)));
    model.addPrototypeData(Value::parse(GameTables::game().file("data/Event_Castovar_01.txt")));
    auto count = [](const char* table) { return GameTables::game().records(table).size(); };
    CHECK(model.getResearchPrototypes().size() == count("Research"));
    CHECK(model.getBuildingPrototypes().size() == count("Building"));
    // The client keeps weapons, modules and active defenses together, so the sizes of three tables
    // add up.
    CHECK(model.getWeaponPrototypes().size() == count("Weapon") + count("Module") + count("ActiveDefense"));
    CHECK(model.getEventPrototypes().size() == count("Event"));
    for (const Value& asset : GameTables::game().records("UIAsset"))
        CHECK(AssetModel::instance().getEntityData(asset["key"].text())->iconImage == asset["imageIcon"].text());
    CHECK(model.getModulesBySlotType("Weapon").size() == 9 * 9 + 3);  // nine kinds in nine grades, and three relics
}
