/*
 * Finds mistakes in the game tables and gathers them as lines of text instead of stopping at the
 * first. Most checks are driven by the _Field records: eachField parses each into a Rule and
 * passes it on with the records and fields it covers, both to Checker and to the searches for
 * missing texts and art. Checker first indexes keys, groups and classes, since references are
 * looked up there, then tests single values and last the relations between records. missingFrames
 * works without rules: it counts the frames named in the finished atlas files.
 */
#include "pack/tables/TableChecker.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <sstream>

#include "base/Numbers.h"
#include "enum/AttackMethodEnum.h"
#include "enum/SlotComponentEnum.h"
#include "enum/StatModScopeEnum.h"
#include "enum/TooltipEnum.h"
#include "pack/tables/GameTables.h"

namespace {

using Strings = std::vector<std::string>;

Strings words(const std::string& text) {
    std::istringstream stream(text);
    Strings words;
    for (std::string word; stream >> word;) words.push_back(word);
    return words;
}

// Texts are shown without the quotes that their JSON form would add.
std::string shown(const Value& value) {
    return value.is(Value::TEXT) ? value.text() : value.json();
}

std::string nameOf(const std::string& table, const Value& record) {
    return table + ' ' + record["key"].text();
}

// Splits an asset's list of sprite sheets at its commas.
Strings sheetsOf(const std::string& list) {
    // Blanks around a comma stay part of the name. A comma at the end adds no empty sheet: "A,B,"
    // gives A and B, and an empty list gives none.
    std::istringstream stream(list);
    Strings sheets;
    for (std::string sheet; std::getline(stream, sheet, ',');) sheets.push_back(sheet);
    return sheets;
}

// Whether the sheet exists once for each people.
bool perPeople(const std::string& sheet) {
    return sheet == "Buildings" || sheet == "BaseWeaponsA";
}

// The map's key is what is missing, so the lines come out sorted and name each missing thing once,
// with one of its users.
Strings lines(const std::map<std::string, std::string>& missing) {
    Strings lines;
    for (auto& [what, who] : missing) lines.push_back("missing " + what + " (" + who + ")");
    return lines;
}

// What a field may contain, as fields.txt states it: "may be key of Asset or none".
struct Rule {
    // Strips the text from both ends before it reads the kind: "may be key of Asset or none" sets
    // both flags and leaves the kind "key" with the words {"Asset"}. At least one word has to
    // remain for the kind. The qualified ::words is the function above, the plain name is the
    // member.
    explicit Rule(const std::string& text) : words(::words(text)) {
        if (takes("may", "be")) optional = true;
        if (words.size() > 2 && words[words.size() - 2] == "or" && words.back() == "none") {
            orNone = true;
            words.resize(words.size() - 2);
        }
        kind = words[0];
        // Drops the kind, and an "of" behind it: "key of Asset" leaves Asset, while "number 1 20"
        // leaves the bounds 1 and 20.
        words.erase(words.begin(), words.begin() + (words.size() > 1 && words[1] == "of" ? 2 : 1));
    }

    // Removes the two words from the front if both match, otherwise leaves the list untouched.
    bool takes(const char* first, const char* second) {
        if (words.size() < 2 || words[0] != first || words[1] != second) return false;
        words.erase(words.begin(), words.begin() + 2);
        return true;
    }

    std::string kind;
    Strings words;  // bounds, allowed values or tables
    // The record may lack the field altogether. That differs from orNone, which lets a field that
    // is present hold an empty text.
    bool optional = false;
    bool orNone = false;
};

// Calls `visit` for every field of every record that has a rule.
void eachField(const GameTables& tables,
               const std::function<void(const std::string&, const Value&, const std::string&, const Rule&)>& visit) {
    for (const Value& line : tables.records("_Field")) {
        Rule rule(line["holds"].text());
        Strings names = words(line["tables"].text());
        for (auto& [table, records] : tables.all()) {
            // A leading * covers the tables whose names don't begin with an underscore. Those with
            // an underscore have to be listed by name.
            bool meant =
                names[0] == "*" ? table[0] != '_' : std::find(names.begin(), names.end(), table) != names.end();
            if (!meant) continue;
            // Fields that a record lacks are visited too, so a visitor has to expect absent
            // values.
            for (const Value& record : records)
                for (const Value& field : line["fields"].list()) visit(table, record, field.text(), rule);
        }
    }
}

// Holds only a reference to the tables, so they have to outlive it. Use an object for one run: the
// key sets stay filled, and a second run would report the keys of the client's tables as doubles.
class Checker {
public:
    explicit Checker(const GameTables& tables) : _tables(tables) {}

    // The order matters at the start: keys fills the sets that hold and stats search, and the walk
    // over the fields fills _known, which unknownFields needs. The checks from levels on don't
    // build on each other's results.
    Strings run() {
        keys();
        eachField(_tables, [this](auto& table, auto& record, auto& field, auto& rule) {
            // Noted before the value is looked at, because a rule makes the field known even if
            // this record lacks it.
            _known.insert(table + '.' + field);
            const Value& value = record[field];
            if (value.is(Value::ABSENT)) {
                if (!rule.optional) fault(table, record, "has no " + field);
                return;
            }
            std::string wrong = hold(value, rule);
            if (!wrong.empty()) fault(table, record, field + ' ' + wrong + ": " + shown(value));
        });
        // A _Needed record describes another one by its table and key, so nameOf prints the wanted
        // record's name. A needed weapon also counts as present if its key belongs to a module or
        // defense, as they share one set.
        for (const Value& needed : _tables.records("_Needed"))
            if (!_keys[needed["table"].text()].contains(needed["key"].text()))
                _faults.push_back("missing record: " + nameOf(needed["table"].text(), needed));
        unknownFields();
        levels();
        ranks();
        hulls();
        weapons();
        stats();
        buffs();
        constants();
        sectors();
        return _faults;
    }

private:
    void fault(const std::string& table, const Value& record, const std::string& text) {
        _faults.push_back(nameOf(table, record) + ": " + text);
    }

    void keys() {
        for (auto& [table, records] : _tables.all()) {
            // Weapons, modules and defenses share one table in the client.
            std::string shared = table == "Module" || table == "ActiveDefense" ? "Weapon" : table;
            for (const Value& record : records) {
                // The insertion stands first in the condition so that keys of tables with an
                // underscore are stored as well, though repeating one there is no fault. Through
                // the shared set, a key used by both a Weapon and a Module is reported.
                if (!_keys[shared].insert(record["key"].text()).second && table[0] != '_')
                    fault(table, record, "is there twice");
                // The three fields feed one set per table, so a rule of the kind "group" accepts a
                // name from whichever of them it came.
                for (const char* group : {"attachGroup", "itemGroup", "dialogGroup"})
                    if (record[group]) _groups[table].insert(record[group].text());
                _classes[table].insert(record["itemClass"].text());
            }
        }
        // While the loop ran, the keys of all three tables went to "Weapon". The copies let a rule
        // that names just Module or ActiveDefense find its entry, and it then accepts keys of the
        // other two as well.
        _keys["Module"] = _keys["ActiveDefense"] = _keys["Weapon"];
    }

    // One table of the rule that has the key is enough. A table without an entry in the map counts
    // as empty.
    bool leads(const std::map<std::string, std::set<std::string>>& names, const Rule& rule, const std::string& key) {
        return std::any_of(rule.words.begin(), rule.words.end(), [&](const std::string& table) {
            auto found = names.find(table);
            return found != names.end() && found->second.contains(key);
        });
    }

    // Returns what is wrong with a value, or an empty text if it follows the rule. Texts and art are checked
    // separately.
    std::string hold(const Value& value, const Rule& rule) {
        const std::string& text = value.text();
        if (rule.kind == "any") return "";
        if (rule.kind == "number" || rule.kind == "whole") {
            if (!value.is(Value::NUMBER)) return "is no number";
            if (rule.kind == "whole" && value.number() != std::floor(value.number())) return "is no whole number";
            // Bounds are optional and inclusive: with "1 20", 1 and 20 pass, 0 is too small and 21
            // too large. A single bound is the lower one.
            if (!rule.words.empty() && value.number() < textNumber(rule.words[0])) return "is too small";
            if (rule.words.size() > 1 && value.number() > textNumber(rule.words[1])) return "is too large";
            return "";
        }
        if (rule.kind == "flag") return value.is(Value::BOOL) ? "" : "is neither yes nor no";
        if (rule.kind == "list") return value.is(Value::LIST) ? "" : "is no list";
        if (rule.kind == "keys") {
            if (!value.is(Value::LIST)) return "is no list";
            for (const Value& key : value.list())
                if (!leads(_keys, rule, key.text())) return "leads nowhere (" + key.text() + ")";
            return "";
        }
        if (rule.kind == "one") {
            // An empty value is compared as "none". Blanks become underscores because the rule
            // itself was split at blanks: the value "Light Armor" has to stand in the rule as
            // Light_Armor. Numbers and flags are compared in their JSON form.
            std::string word = shown(value).empty() ? "none" : shown(value);
            std::replace(word.begin(), word.end(), ' ', '_');
            bool allowed = std::find(rule.words.begin(), rule.words.end(), word) != rule.words.end();
            return allowed ? "" : "has a value that nobody knows";
        }
        // The kinds above deal with other types themselves. All that get past this line need a
        // text.
        if (!value.is(Value::TEXT)) return "is no text";
        if (rule.kind == "color") {
            // Six hexadecimal digits in capitals and without a prefix: FF8800 fits, ff8800
            // doesn't. An empty text passes even if the rule doesn't say "or none".
            bool fits = text.size() == 6 && text.find_first_not_of("0123456789ABCDEF") == text.npos;
            return text.empty() || fits ? "" : "is no color";
        }
        if (text.empty() && rule.orNone) return "";
        if (rule.kind == "key") return leads(_keys, rule, text) ? "" : "leads nowhere";
        if (rule.kind == "class") return leads(_classes, rule, text) ? "" : "leads nowhere";
        if (rule.kind == "group") return leads(_groups, rule, text) ? "" : "leads nowhere";
        // Kinds such as words, picture, sound and sheets end here and only had to be texts.
        // missingTexts and missingArt follow them up.
        return "";
    }

    // Reports fields that the client never reads: probably misspelt.
    void unknownFields() {
        // A field is reported once per table, with the first record that has it, so a misspelling
        // repeated through a whole table gives one line.
        std::set<std::string> told;
        for (auto& [table, records] : _tables.all()) {
            if (table[0] == '_') continue;
            for (const Value& record : records)
                for (auto& [field, value] : record.map())
                    if (!_known.contains(table + '.' + field) && told.insert(table + '.' + field).second)
                        fault(table, record, "nobody reads its " + field);
        }
    }

    // Each level of a building must cost more and take longer than the one before.
    void levels() {
        std::map<std::string, Value> buildings;
        for (const Value& building : _tables.records("Building")) buildings[building["key"].text()] = building;
        for (auto& [key, building] : buildings) {
            auto next = buildings.find(building["upgrade"].text());
            // If the upgrade names no building, there is no next level to compare with.
            if (next == buildings.end()) continue;
            // The growth has to be strict: a cost of 100 after 100 is a fault. It is reported for
            // the higher level, a change of class for the lower one.
            for (const char* field : {"level", "creditsCost", "alloyCost", "buildTimeSeconds", "health"})
                if (next->second[field].number() <= building[field].number())
                    fault("Building", next->second, std::string(field) + " does not grow");
            if (next->second["itemClass"].text() != building["itemClass"].text())
                fault("Building", building, "becomes something else");
        }
    }

    void ranks() {
        // Score ranges have to join in table order, starting at 0: after a rank that ends at 99,
        // the next has to begin at 100. An overlap is reported like a gap.
        double next = 0;
        for (const Value& rank : _tables.records("CommendationRank")) {
            if (rank["minScore"].number() != next) fault("CommendationRank", rank, "leaves a gap below it");
            // Goes on from the rank's real end even after a fault, so one wrong start doesn't
            // cause faults in all the ranks behind it.
            next = rank["maxScore"].number() + 1;
        }
        if (_tables.records("CommendationRank").size() != 20) _faults.push_back("CommendationRank: there are 20 ranks");
    }

    void hulls() {
        std::map<std::string, Value> slots;
        for (const Value& slot : _tables.records("Slot")) slots[slot["key"].text()] = slot;
        // Pairs of group and point type, joined by a blank so that one lookup tests both.
        std::set<std::string> points;
        for (const Value& point : _tables.records("AttachPoint"))
            points.insert(point["attachGroup"].text() + ' ' + point["attachPointType"].text());
        for (const Value& hull : _tables.records("Ship")) {
            // The underscore belongs to the test: for the class Fighter, the asset Fighter_1 fits
            // but FighterB_1 doesn't.
            if (!hull["asset"].text().starts_with(hull["itemClass"].text() + "_"))
                fault("Ship", hull, "its asset has to begin with its class");
            for (const Value& name : hull["slots"].list()) {
                const std::string& type = slots[name.text()]["attachPointType"].text();
                // A slot with an empty type needs no attach point. For others, the point has to be
                // in the hull's own group.
                if (!type.empty() && !points.contains(hull["attachGroup"].text() + ' ' + type))
                    fault("Ship", hull, "has no attach point " + type);
            }
        }
    }

    void weapons() {
        for (const Value& weapon : _tables.records("Weapon")) {
            // A missing field counts as 0, and so does a negative one, which could otherwise
            // cancel out the other parts of the sum.
            auto of = [&](const char* field) {
                return std::max(0.0, Value(weapon[field] ? weapon[field] : 0).number());
            };
            // For a drone only damageTime counts. Otherwise a fireTime of 0.5, a burstSize of 4
            // and a reloadTime of 2 give 0.5 * 4 + 2 = 4. With a burstSize of 0 the fireTime drops
            // out, and another part has to be above 0.
            double cycle =
                weapon["attackMethod"].integer() == AttackMethodEnum::DRONE
                    ? of("damageTime")
                    : of("fireTime") * of("burstSize") + of("reloadTime") + of("chargeTime") + of("duration");
            if (cycle <= 0) fault("Weapon", weapon, "takes no time to fire");
        }
        for (const Value& kind : _tables.records("_Kind"))
            if (kind["slot"].text() == SlotComponentEnum::SLOT_TYPE_TURRET && kind["turret"].list().size() != 3)
                fault("_Kind", kind, "has no turret, and is not seen in the base");
    }

    // Each stat that the client shows needs a record that describes it.
    void stats() {
        // Reports each use, so a stat without a record appears once for every modifier or tooltip
        // list that wants it.
        auto need = [this](const std::string& stat, const std::string& where) {
            if (!_keys["Stat"].contains(stat)) _faults.push_back(where + ": no record tells how to show " + stat);
        };
        for (const Value& modifier : _tables.records("StatMod")) {
            // A displayStat takes the place of the modifier's own stat. Modifiers of the type
            // Hidden need no record.
            bool other = bool(modifier["displayStat"]);
            if (modifier["type"].text() != "Hidden")
                need(modifier[other ? "displayStat" : "stat"].text(), nameOf("StatMod", modifier));
        }
        // These lists are part of the code and not of the tables, so no rule for a field covers
        // them.
        for (auto& list : {TooltipEnum::AREA, TooltipEnum::ARMOR, TooltipEnum::BEAM, TooltipEnum::BUILDING,
                           TooltipEnum::DEFENSE, TooltipEnum::DRONE, TooltipEnum::PROJECTILE, TooltipEnum::SHIELD,
                           TooltipEnum::SHIP_RESEARCH, TooltipEnum::SHIP_BUILT, TooltipEnum::TECH})
            for (const char* stat : list) need(stat, "Tooltip");
    }

    // Buffs change stats of the base, for which modifiers with a narrower scope than Area don't count.
    void buffs() {
        std::set<std::string> narrow;
        // Compares the numbers of the scopes, so the check depends on the values in
        // StatModScopeEnum: whatever lies below Area counts as narrower.
        for (const Value& modifier : _tables.records("StatMod"))
            if (modifier["scope"].integer() < int(StatModScopeEnum::Area)) narrow.insert(modifier["key"].text());
        for (const Value& buff : _tables.records("Buff")) {
            if (buff["statMods"].list().empty() && buff["buffType"].text() != "Protection")
                fault("Buff", buff, "has no effect");
            for (const Value& modifier : buff["statMods"].list())
                if (narrow.contains(modifier.text()))
                    fault("Buff", buff, "its modifier needs the scope player: " + modifier.text());
        }
    }

    void constants() {
        // Starts below 0 so that the first level may need 0 experience. Later ones have to be
        // strictly higher in table order, and constants with other keys in between don't interrupt
        // the row.
        double before = -1;
        for (const Value& constant : _tables.records("Constant")) {
            if (!constant["key"].text().starts_with("playerLevelMinExperience")) continue;
            if (constant["value"].number() <= before) fault("Constant", constant, "does not grow");
            before = constant["value"].number();
        }
    }

    void sectors() {
        // Shared by all records, so a number may occur only once in the whole table and not just
        // within its pair.
        std::set<int> numbers;
        for (const Value& kind : _tables.records("_Sector")) {
            if (kind["_numbers"].list().size() != 2) fault("_Sector", kind, "needs two numbers");
            for (const Value& number : kind["_numbers"].list()) {
                if (!numbers.insert(number.integer()).second)
                    fault("_Sector", kind, "has the number of another sector: " + shown(number));
                // Numbers count from 1: with 30 records in _Place, 1 to 30 are allowed.
                if (number.integer() < 1 || number.integer() > int(_tables.records("_Place").size()))
                    fault("_Sector", kind, "has a number without a name in [_Place]: " + shown(number));
            }
        }
    }

    const GameTables& _tables;
    Strings _faults;
    // Each is sorted by table. Only _keys is shared between weapons, modules and defenses; groups
    // and classes stay with their own table.
    std::map<std::string, std::set<std::string>> _keys, _groups, _classes;
    // Fields that a rule covers, written like "Ship.asset".
    std::set<std::string> _known;
};

}  // namespace

Strings faultsOfTables(const GameTables& tables) {
    return Checker(tables).run();
}

Strings missingTexts(const GameTables& tables, const std::map<std::string, std::string>& texts) {
    std::map<std::string, std::string> missing;
    auto need = [&](const std::string& key, const std::string& who) {
        // emplace keeps the first record that asks for a key, and later ones change nothing.
        if (!texts.contains(key)) missing.emplace(key, who);
    };
    eachField(tables, [&](auto& table, auto& record, auto& field, auto& rule) {
        const std::string& key = record[field].text();
        if (rule.kind == "words" && !(key.empty() && rule.orNone)) need(key, nameOf(table, record));
    });
    // addNames leaves out a text whose pattern is missing, and a missing name leaves a hole in it,
    // so both parts are demanded here.
    for (const Value& name : tables.records("_Name"))
        for (const char* part : {"pattern", "name"})
            if (name[part]) need(name[part].text(), "other texts are made of it");
    return lines(missing);
}

Strings missingArt(const GameTables& tables, const std::set<std::string>& paths) {
    std::map<std::string, std::string> missing;
    eachField(tables, [&](auto& table, auto& record, auto& field, auto& rule) {
        const std::string& value = record[field].text();
        auto need = [&](const std::string& path) {
            if (!paths.contains(path)) missing.emplace(path, nameOf(table, record));
        };
        if (value.empty()) return;
        // The kinds write their paths differently: pictures relative to assets, sounds relative to
        // the pack's folder, and sheets as bare names without folder or ending.
        if (rule.kind == "picture") need("assets/" + value);
        if (rule.kind == "sound") need(value);
        if (rule.kind != "sheets") return;
        for (const std::string& sheet : sheetsOf(value)) {
            // For a sheet that all peoples share, the four rounds ask for the same two files,
            // which is harmless because the map holds each path once. Buildings, in contrast,
            // needs sprite/Buildings_VUR.xml and three more like it, each with its image.
            for (const char* people : {"_VUR", "_SOV", "_ROZ", "_CAS"}) {
                std::string name = "sprite/" + sheet + (perPeople(sheet) ? people : "");
                need(name + (record["jpg"] ? ".jpg" : ".png"));
                need(name + ".xml");
            }
        }
    });
    return lines(missing);
}

Strings missingFrames(const GameTables& tables, const std::string& folder) {
    std::map<std::string, std::map<std::string, int>> atlases;  // number of frames by sheet and label
    // Reads an atlas on first use and keeps the counts. The reference stays valid while others are
    // added, because a std::map doesn't move its entries. A file that can't be opened leaves an
    // empty entry, so its labels count as 0 frames.
    auto atlas = [&](const std::string& sheet) -> const std::map<std::string, int>& {
        auto [entry, added] = atlases.try_emplace(sheet);
        if (!added) return entry->second;
        std::ifstream file(folder + "/sprite/" + sheet + ".xml");
        std::string text{std::istreambuf_iterator<char>(file), {}};
        const std::string before = " name=\"";
        for (std::size_t at = text.find(before); at != text.npos; at = text.find(before, at)) {
            at += before.size();
            // A label ends at a ^ or at the closing quote, so the names Fire^1 and Fire^2 add up
            // to two frames of Fire.
            ++entry->second[text.substr(at, text.find_first_of("^\"", at) - at)];
        }
        return entry->second;
    };
    std::map<std::string, Strings> sheets;
    for (const Value& asset : tables.records("Asset"))
        sheets[asset["key"].text()] = sheetsOf(asset["spriteSheets"].text());
    Strings missing;
    for (const Value& wanted : tables.records("_Frames")) {
        for (const Value& label : wanted["labels"].list()) {
            // The best single sheet counts, not the sum: 3 frames in one and 5 in another give 5,
            // too few if 6 are wanted. An asset without a record has no sheets and stays at 0.
            int most = 0;
            for (const std::string& sheet : sheets[wanted["asset"].text()]) {
                // Of a sheet made per people, only the _VUR one is read and stands for the others.
                const auto& frames = atlas(perPeople(sheet) ? sheet + "_VUR" : sheet);
                if (auto found = frames.find(label.text()); found != frames.end()) most = std::max(most, found->second);
            }
            if (most < wanted["least"].integer())
                missing.push_back(wanted["asset"].text() + ": " + std::to_string(most) + " of " +
                                  shown(wanted["least"]) + " frames " + label.text());
        }
    }
    return missing;
}
