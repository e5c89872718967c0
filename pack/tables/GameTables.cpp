/*
 * Reads a folder of table files, computes their records and writes them in the formats that the
 * client loads. Reader first collects the blocks of the files, with cells and lines already parsed
 * into formulas. Maker then computes them on demand: a formula that reads a table or field starts
 * the making of it. The finished records are in _tables, where records() finds them and from which
 * file() builds JSON, compressed JSON or lists of files. Names that start with _ mark helpers,
 * which stay out of the prototypes.
 */
#include "pack/tables/GameTables.h"

#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

#include "base/Numbers.h"
#include "pack/tables/Formula.h"
#include "pack/tables/Project.h"

namespace {

// A formula with the field that it fills. For a cell, name is the head of its column; "when" and
// "with" lines leave it empty.
struct Line {
    std::string place;  // file and line, for messages
    std::string name;
    Formula formula;
};

// A block of a table file: rows of cells, and formulas that add fields to every row.
struct Block {
    // Several blocks can have the same name; their records are put into one table, in the order of
    // the blocks.
    std::string table;
    std::vector<Line> series;      // "each name = list": makes one record for every value
    std::vector<Line> conditions;  // "when formula": keeps only the records that meet it
    std::vector<Line> bases;       // "with record": copies its fields unless the block defines them
    std::vector<Line> formulas;
    std::vector<std::string> columns;
    std::vector<std::vector<Line>> rows;
};

std::string trimmed(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return std::string(text);
}

[[noreturn]] void fail(const std::string& place, const std::string& message) {
    throw std::runtime_error(place + ": " + message);
}

// Runs the work and puts the place before the message of an error. A message that already names a
// table file passes unchanged, so when one table needs another, the error shows the innermost
// line, where it arose.
template <class Work>
auto at(const std::string& place, Work work) {
    try {
        return work();
    } catch (const std::runtime_error& error) {
        std::string message = error.what();
        if (message.find(".txt:") != message.npos) throw;
        fail(place, message);
    }
}

class Reader {
public:
    explicit Reader(std::vector<Block>& blocks) : _blocks(blocks) {}

    // Joins continued lines before it hands them on: "a = 1" followed by "  + 2" arrives as "a = 1
    // + 2", with the place of its first line. That is why a line is handled only when the next one
    // begins, and before place changes.
    void file(const std::filesystem::path& path) {
        std::ifstream file(path);
        std::string text;
        std::string place;
        int number = 0;
        for (std::string next; std::getline(file, next);) {
            ++number;
            bool goesOn = !next.empty() && next[0] == ' ';
            if (goesOn) {
                text += ' ' + trimmed(next);
                continue;
            }
            if (!text.empty()) at(place, [&] { line(text, place); });
            // A line that starts with # leaves text empty. next[0] is allowed for an empty line as
            // well, since a std::string has a '\0' there.
            text = next.substr(0, next[0] == '#' ? 0 : next.npos);
            place = path.filename().string() + ':' + std::to_string(number);
        }
        // Without a file's entries, saved worlds would lose all that is named there.
        if (!file.eof()) fail(path.filename().string(), std::string("can't be read: ") + std::strerror(errno));
        // No further line follows to trigger the last one, so it is handled here.
        if (!text.empty()) at(place, [&] { line(text, place); });
    }

private:
    void line(const std::string& text, const std::string& place) {
        if (text[0] == '[') {
            // In "[Ship]" the bracket is found at 5, so 4 characters from 1 on are the name.
            _blocks.push_back({text.substr(1, text.find(']') - 1), {}, {}, {}, {}, {}, {}});
            return;
        }
        if (_blocks.empty()) fail(place, "no table is open");
        Block& block = _blocks.back();
        if (text[0] == '|') return row(block, text, place);
        // Must come before the search for "=", or "when level == 1" would become a formula for a
        // field called "when level".
        if (text.starts_with("when ") || text.starts_with("with ")) {
            // The third letter tells "when" from "with". Both words are four letters and a blank
            // long, hence the 5 below.
            auto& lines = text[2] == 'e' ? block.conditions : block.bases;
            lines.push_back({place, {}, Formula::parse(text.substr(5))});
            return;
        }
        // The first = ends the name; later ones belong to the formula, as in "big = size == 3".
        std::size_t equals = text.find('=');
        if (equals == text.npos) fail(place, "neither a row nor a formula");
        std::string name = trimmed(text.substr(0, equals));
        bool series = name.starts_with("each ");
        if (series) name = name.substr(5);
        auto& lines = series ? block.series : block.formulas;
        lines.push_back({place, name, Formula::parse(text.substr(equals + 1))});
    }

    void row(Block& block, const std::string& text, const std::string& place) {
        std::vector<std::string> cells;
        // Drops the first |. The one at the end of the row makes no further cell, because
        // getline() finds nothing behind it.
        std::istringstream stream(text.substr(1));
        for (std::string cell; std::getline(stream, cell, '|');) cells.push_back(trimmed(cell));
        // The first row of a block is its head and makes no record.
        if (block.columns.empty()) {
            block.columns = cells;
            return;
        }
        if (cells.size() != block.columns.size()) fail(place, "the row has another number of cells than its head");
        std::vector<Line> row;
        // A "-" leaves the field out of the row, so that a formula or a "with" record can still
        // supply it. An empty cell, in contrast, is an empty text and takes the field.
        for (std::size_t i = 0; i < cells.size(); ++i)
            if (cells[i] != "-") row.push_back({place, block.columns[i], Formula::cell(cells[i])});
        block.rows.push_back(std::move(row));
    }

    std::vector<Block>& _blocks;
};

// Parses "damage +10% if attackType == 1" into the record of a stat modifier. The text itself is its key.
Value modifier(const std::string& text) {
    std::istringstream words(text);
    std::string stat, amount;
    words >> stat >> amount;
    bool percent = amount.ends_with('%');
    bool factor = amount.starts_with('x');
    std::string_view digits = amount;
    // "+10%" and "x1.5" are reduced to 10 and 1.5, and the flags remember what they were. A minus
    // stays, as it is part of the number.
    if (factor || amount.starts_with('+')) digits.remove_prefix(1);
    if (percent) digits.remove_suffix(1);
    // Also catches a text of one word, whose amount is empty.
    double number = digits.empty() ? NAN : textNumber(digits);
    if (std::isnan(number)) throw std::runtime_error("no amount in the modifier \"" + text + "\"");

    std::string key = text;
    // The key has no blanks, which is how modifiers() tells a key from a modifier that is written
    // out.
    std::replace(key.begin(), key.end(), ' ', '_');
    // The number goes to the field of its form, and the others get the value that changes nothing:
    // +10% gives a flatBonus of 0, an additivePercent of 10 and a multiplier of 1.
    Value::Map record = {{"key", key},
                         {"itemClass", "StatMod"},
                         {"stat", stat},
                         {"flatBonus", percent || factor ? 0 : number},
                         {"additivePercent", percent ? number : 0},
                         {"multiplier", factor ? number : 1}};
    double scope = 2;
    // Percentages are shown under a name of their own, such as damagePercent, unless "as" gives
    // another one.
    std::string shownAs = percent ? stat + "Percent" : "";
    std::string type = "Mod";
    std::string conditionStat, comparison;
    double conditionValue = 0;
    // After stat and amount, the words can come in any order. "as" reads one more word and "if"
    // three, the last of them a number: "if attackType == 1".
    for (std::string word; words >> word;) {
        static const std::map<std::string, double> SCOPES = {{"module", 1}, {"entity", 2}, {"area", 3}, {"player", 4}};
        if (auto found = SCOPES.find(word); found != SCOPES.end())
            scope = found->second;
        else if (word == "hidden" || word == "bonus")
            type = word == "hidden" ? "Hidden" : "Bonus";
        else if (word == "ships")
            record.emplace_back("affectsBuildings", false);
        else if (word == "buildings")
            record.emplace_back("affectsShips", false);
        else if (word == "as" && words >> word)
            shownAs = word;
        else if (word != "if" || !(words >> conditionStat >> comparison >> conditionValue))
            throw std::runtime_error("\"" + word + "\" means nothing in the modifier \"" + text + "\"");
    }
    if (!shownAs.empty()) record.emplace_back("displayStat", shownAs);
    Value::Map rest = {{"scope", scope},
                       {"type", type},
                       {"modGroup", ""},
                       {"conditionStat", conditionStat},
                       {"conditionComp", comparison},
                       {"conditionValue", conditionValue}};
    record.insert(record.end(), rest.begin(), rest.end());
    return record;
}

// Computes the records of the blocks. Drafts keep pointers to the lines of the blocks, so the
// blocks must stay in place and unchanged while this works.
class Maker {
public:
    Maker(const std::vector<Block>& blocks, std::map<std::string, Value::List>& tables)
        : _blocks(blocks), _tables(tables) {}

    void all() {
        // Blocks that share a table cause no double work, because table() makes it only once.
        for (const Block& block : _blocks) table(block.table);
    }

private:
    // A record that is being made. Fields are computed when they are first read, so their order doesn't matter.
    struct Draft {
        struct Field {
            // Null for a value that was given directly and is DONE from the start.
            const Line* line;
            Value value;
            enum { WAITING, COMPUTING, DONE } state;
        };
        std::vector<std::pair<std::string, Field>> fields;

        Field* find(const std::string& name) {
            for (auto& [field, content] : fields)
                if (field == name) return &content;
            return nullptr;
        }
        // A name that is already there keeps its content, so the order of the add() calls decides
        // which source wins.
        void add(const std::string& name, const Value& value) {
            if (!find(name)) fields.push_back({name, {nullptr, value, Field::DONE}});
        }
        void add(const Line& line) {
            if (!find(line.name)) fields.push_back({line.name, {&line, {}, Field::WAITING}});
        }
    };

    // Makes a table when it is first read, so that tables can refer to each other in any order.
    const Value::List& table(const std::string& name) {
        // Marked as begun before anything is computed, so a table that reads itself gets the
        // records made so far instead of recursing without end.
        if (!_begun.insert(name).second) return _tables[name];
        for (const Block& block : _blocks) {
            if (block.table != name) continue;
            // A block without a head has no cells and runs once, with its "each" lines and
            // formulas alone. A block with a head makes records for its rows.
            if (block.columns.empty()) series(block, {}, {}, 0);
            for (auto& row : block.rows) series(block, row, {}, 0);
        }
        return _tables[name];
    }

    // Connects a formula with its surroundings: names of fields lead to the draft, names of tables
    // to table(). Either can start further computations, which come back here.
    Value compute(const Line& line, Draft& draft) {
        Formula::Scope scope = {[&](const std::string& name) { return field(name, draft); },
                                [this](const std::string& name) { return Value(table(name)); }};
        return at(line.place, [&] { return line.formula.compute(scope); });
    }

    Value field(const std::string& name, Draft& draft) {
        Draft::Field* field = draft.find(name);
        if (!field) return {};
        // With a = b and b = a, computing a leads to b and back to a, which is still COMPUTING.
        // Without this state the recursion wouldn't end.
        if (field->state == Draft::Field::COMPUTING) throw std::runtime_error(name + " needs itself");
        if (field->state == Draft::Field::WAITING) {
            field->state = Draft::Field::COMPUTING;
            // The pointer to the field stays valid because computing only reads this draft. Adding
            // a field meanwhile could move the vector.
            field->value = compute(*field->line, draft);
            field->state = Draft::Field::DONE;
        }
        return field->value;
    }

    // Makes a record for each combination of values of the "each" lines. Their lists can use the row's other cells.
    void series(const Block& block, const std::vector<Line>& row, const Draft& chosen, std::size_t next) {
        // Each call settles one "each" line and leaves the rest to the next. Two lines with 2 and
        // 3 values make 6 records, in which the last line changes fastest.
        if (next == block.series.size()) return record(block, row, chosen);
        // A separate copy with the cells, just for computing the list. It lacks the block's
        // formulas, so a list can use cells and earlier "each" values, but not those. The cells
        // aren't passed on, as record() adds them itself.
        Draft known = chosen;
        for (const Line& cell : row) known.add(cell);
        const Line& line = block.series[next];
        Value values = compute(line, known);
        for (const Value& value : values.list()) {
            Draft one = chosen;
            one.add(line.name, value);
            series(block, row, one, next + 1);
        }
    }

    // Adds the sources by rank: "each" values, cells, formulas and then the "with" records, of
    // which an earlier one wins over a later one.
    void record(const Block& block, const std::vector<Line>& row, Draft draft) {
        for (const Line& cell : row) draft.add(cell);
        for (const Line& line : block.formulas) draft.add(line);
        for (const Line& line : block.bases) {
            // Computed before the fields of this base are added, so whatever it reads must not
            // depend on them.
            Value base = compute(line, draft);
            for (auto& [name, value] : base.map()) draft.add(name, value);
        }
        // The conditions can use fields of any source. They come before the remaining fields are
        // computed, so formulas that would fail for a dropped record do no harm.
        for (const Line& line : block.conditions)
            if (!compute(line, draft)) return;

        bool helper = block.table[0] == '_';
        Value::Map record;
        for (std::size_t i = 0; i < draft.fields.size(); ++i) {
            std::string name = draft.fields[i].first;
            // Outside helper tables, such fields are intermediate results. They are skipped before
            // computing, so one that nothing reads is never computed.
            if (name[0] == '_' && !helper) continue;
            Value value = field(name, draft);
            record.emplace_back(name, name == "statMods" ? modifiers(value.list()) : value);
        }
        _tables[block.table].emplace_back(std::move(record));
    }

    // Replaces modifiers that are written out in place by the keys of their records. Skips empty texts.
    Value modifiers(const Value::List& names) {
        Value::List keys;
        for (const Value& name : names) {
            if (name.text().empty()) continue;
            // A name without blanks counts as the key of a modifier and is passed on unchanged.
            if (name.text().find(' ') == std::string::npos) {
                keys.push_back(name);
                continue;
            }
            Value made = modifier(name.text());
            keys.push_back(made["key"]);
            // The same text can occur in many records but adds one modifier. StatMod can grow
            // while other tables are made, so a formula that reads it sees those made until then.
            if (_modifiers.insert(made["key"].text()).second) _tables["StatMod"].push_back(std::move(made));
        }
        return keys;
    }

    const std::vector<Block>& _blocks;
    std::map<std::string, Value::List>& _tables;
    std::set<std::string> _begun;
    std::set<std::string> _modifiers;
};

// Compresses the text in one go. The negative window size makes zlib write a raw deflate stream,
// without its header and checksum, so the reader must expect the same.
std::string deflated(const std::string& text) {
    z_stream stream = {};
    deflateInit2(&stream, 9, Z_DEFLATED, -MAX_WBITS, 9, Z_DEFAULT_STRATEGY);
    // deflateBound() gives the largest size that the result can have, so a single call with
    // Z_FINISH is enough. Afterwards the text is cut to the size really written.
    std::string out(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = uInt(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

// The list of files that the client loads first, by group.
std::string loadList(const std::string& fonts, const std::vector<std::string>& data) {
    std::string list = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<files>\n";
    // The attributes follow the name directly and must begin with a blank. Nothing is escaped, so
    // paths and attributes must not contain characters that are special in XML.
    auto group = [&](const std::string& name, const std::string& attributes, const std::vector<std::string>& paths) {
        list += "  <" + name + attributes + ">\n";
        for (const std::string& path : paths) list += "    <file>" + path + "</file>\n";
        list += "  </" + name + ">\n";
    };
    group("fonts", " names=\"" + fonts + "\"", {"ui/Fonts.library"});
    group("ui", "", {"ui/Interface.library"});
    group("asset_data", "", data);
    return list + "</files>\n";
}

}  // namespace

GameTables::GameTables(const std::string& folder) {
    std::vector<std::filesystem::path> paths;
    for (auto& entry : std::filesystem::directory_iterator(folder)) {
        const bool isHidden = entry.path().filename().string().starts_with('.');  // such as an editor's lock
        if (entry.path().extension() == ".txt" && !isHidden) paths.push_back(entry.path());
    }
    // The iterator gives files in no fixed order. Sorting makes the order of blocks, and thus of
    // records, the same on each run.
    std::sort(paths.begin(), paths.end());
    std::vector<Block> blocks;
    // All files must be read before Maker starts: tables can refer to later files, and a growing
    // vector would move the blocks that drafts point to.
    for (auto& path : paths) Reader(blocks).file(path);
    Maker(blocks, _tables).all();
}

// Reads the tables at the first call and shares them afterwards. If reading throws, the next call
// tries again.
const GameTables& GameTables::game() {
    static const GameTables tables(projectFile("pack/tables"));
    return tables;
}

// A table that doesn't exist gives an empty list, not an error. The reference to a table's records
// is valid as long as this object.
const GameTables::Records& GameTables::records(const std::string& table) const& {
    static const Records none;
    auto found = _tables.find(table);
    return found == _tables.end() ? none : found->second;
}

// The paths that file() can answer. A new one needs a branch there, or file() throws.
const std::vector<std::string> GameTables::PATHS = {
    "LoadMaster.xml",   "LoadMobileMaster.xml",       "data/DefaultConnection.txt", "data/StoragePrototypes.dat",
    "data/Credits.txt", "data/StoragePrototypes.txt", "data/Event_Castovar_01.txt",
};

std::string GameTables::file(const std::string& path) const {
    if (path == "data/StoragePrototypes.txt") return prototypes(false);
    // The same JSON as in the .txt file, but compressed. LoadMaster.xml names this form,
    // LoadMobileMaster.xml the plain one.
    if (path == "data/StoragePrototypes.dat") return deflated(prototypes(false));
    if (path == "data/Event_Castovar_01.txt") return prototypes(true);
    // Taken from a helper table, which prototypes() leaves out, so the credits appear in this file
    // alone.
    if (path == "data/Credits.txt") return Value(Value::Map{{"Credits", records("_Credits")}}).json();
    if (path == "data/DefaultConnection.txt")
        return Value(Value::Map{{"server", "127.0.0.1"}, {"assetPath", ""}}).json();
    if (path == "LoadMaster.xml")
        return loadList("Agency,AgencyBold,OpenSansRegular,OpenSansBold",
                        {"data/DefaultConnection.txt", "data/StoragePrototypes.dat", "data/Event_Castovar_01.txt"});
    if (path == "LoadMobileMaster.xml")
        return loadList("Agency,OpenSansRegular,OpenSansBold",
                        {"data/DefaultConnection.txt", "data/StoragePrototypes.txt"});
    throw std::runtime_error("No table is written to " + path);
}

// The tables in the client's format. Events are in a separate file.
std::string GameTables::prototypes(bool events) const {
    Value::Map tables;
    for (auto& [name, records] : _tables) {
        // With events set, this keeps the table Event alone; otherwise it keeps the others. Helper
        // tables are skipped in both cases.
        if (name[0] == '_' || (name == "Event") != events) continue;
        Value::Map table;
        // The list becomes a map from key to record, so each record needs a key. The table Ship
        // would be written as ShipPrototypes.
        for (const Value& record : records) table.emplace_back(record["key"].text(), record);
        tables.emplace_back(name + "Prototypes", std::move(table));
    }
    return Value(std::move(tables)).json();
}
