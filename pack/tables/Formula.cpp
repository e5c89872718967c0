/*
 * Turns the text of a formula into a tree of nodes and computes a value from that tree. The parser
 * descends from the choice with ? and : through the levels of operators to single values, building
 * a Node on the way up. compute() then walks the tree and asks the Scope for fields and tables.
 * Formula::parse() expects a whole formula, while Formula::cell() first finds out whether a table
 * cell is a constant, a list, a formula or a text with formulas in braces. The tree stays
 * unchanged once it is made, so one formula can be computed again with other scopes.
 */
#include "pack/tables/Formula.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cmath>
#include <map>
#include <stdexcept>
#include <vector>

#include "base/Numbers.h"

namespace {

// NAME reads a field of the scope, MEMBER a field of a computed record. TEXT joins its parts, and
// CHOICE stands for condition ? yes : no.
enum class Kind { CONSTANT, NAME, MEMBER, TEXT, LIST, CHOICE, OPERATOR, CALL };

// Marked as not returning, so that functions with a result, such as shown(), can end with it.
[[noreturn]] void fail(const std::string& message) {
    throw std::runtime_error(message);
}

// Makes the text that a value has inside a longer text or a name. Other kinds than text and
// number, such as a list, are an error here.
std::string shown(const Value& value) {
    if (value.is(Value::TEXT)) return value.text();
    if (value.is(Value::NUMBER)) return numberText(value.number());
    fail("a text can't hold " + value.json());
}

// ABSENT is refused explicitly, so that a missing value can't enter a calculation, whatever its
// number() gives.
double numeric(const Value& value) {
    double number = value.number();
    if (std::isnan(number) || value.is(Value::ABSENT)) fail("not a number: " + value.json());
    return number;
}

// The factor of a number's suffix: times are converted to seconds, amounts to units.
double unit(std::string_view suffix) {
    if (suffix.empty() || suffix == "s") return 1;
    if (suffix == "m") return 60;
    if (suffix == "h") return 3600;
    if (suffix == "d") return 86400;
    if (suffix == "k") return 1000;
    // No unit has the factor 0, so callers take it as the sign of an unknown suffix.
    return 0;
}

// Rounds prices so that they are easy to read: two digits followed by zeros, the second one even from 20 on, 0 or 5
// from 50 on.
double nice(double number) {
    // The power of ten that leaves two digits before the point: 347 has the size 10 and 34.7
    // digits, the step is 2, and the result 340. 7777 has 77.77 digits, the step 5, and becomes
    // 8000. The lower limit of 10 keeps the size at 1 or more and the logarithm away from zero and
    // negative numbers.
    double size = std::pow(10, std::floor(std::log10(std::max(number, 10.0))) - 1);
    double digits = number / size;
    double step = digits < 20 ? 1 : 2;
    if (digits >= 50) step = 5;
    return roundHalfUp(digits / step) * step * size;
}

// Rounds a time in seconds. The step grows with the time, from 5 seconds to two hours.
double niceTime(double seconds) {
    // The first limit above the time gives the step: 2000 seconds are below 3600, so the step is
    // 300 and the result 2100. max() keeps short times from becoming 0: 2 seconds give 5.
    for (auto [below, step] :
         {std::pair{90.0, 5.0}, {600.0, 30.0}, {3600.0, 300.0}, {21600.0, 900.0}, {86400.0, 3600.0}})
        if (seconds < below) return std::max(step, roundHalfUp(seconds / step) * step);
    // From a day on, the step is two hours: 100000 seconds become 14 steps, which is 100800.
    return roundHalfUp(seconds / 7200) * 7200;
}

// Takes away the largest value that still fits. 9 and 4 have entries of their own, so 14 becomes X
// and IV. Zero and negative numbers give an empty text.
std::string roman(int number) {
    std::string text;
    for (auto [value, sign] : {std::pair{10, "X"}, {9, "IX"}, {5, "V"}, {4, "IV"}, {1, "I"}})
        for (; number >= value; number -= value) text += sign;
    return text;
}

std::string without(std::string text, char sign) {
    text.erase(std::remove(text.begin(), text.end(), sign), text.end());
    return text;
}

// With a text on either side, both must be texts with the same content, so the text "1" doesn't
// equal the number 1. Other kinds are compared as numbers.
bool same(const Value& a, const Value& b) {
    return a.is(Value::TEXT) || b.is(Value::TEXT) ? a.text() == b.text() && a.kind() == b.kind()
                                                  : a.number() == b.number();
}

using Arguments = std::vector<Value>;
// These functions need nothing but their computed arguments; those that read tables are in call().
// Arguments are read with at(), because call() turns its out_of_range into a readable error. The
// index of pick counts from 1, as place 0 holds the index itself: pick(2, 'a', 'b') gives b.
const std::map<std::string, Value (*)(const Arguments&), std::less<>> FUNCTIONS = {
    {"nice", [](const Arguments& a) { return Value(nice(numeric(a.at(0)))); }},
    {"time", [](const Arguments& a) { return Value(niceTime(numeric(a.at(0)))); }},
    {"round", [](const Arguments& a) { return Value(roundHalfUp(numeric(a.at(0)))); }},
    {"floor", [](const Arguments& a) { return Value(std::floor(numeric(a.at(0)))); }},
    {"ceil", [](const Arguments& a) { return Value(std::ceil(numeric(a.at(0)))); }},
    {"min", [](const Arguments& a) { return Value(std::min(numeric(a.at(0)), numeric(a.at(1)))); }},
    {"max", [](const Arguments& a) { return Value(std::max(numeric(a.at(0)), numeric(a.at(1)))); }},
    {"pick", [](const Arguments& a) { return a.at(std::size_t(a.at(0).integer())); }},
    {"roman", [](const Arguments& a) { return Value(roman(a.at(0).integer())); }},
    {"digits",
     [](const Arguments& a) {
         // digits(7, 3) gives 007. A text that is already long enough stays as it is, since max()
         // prevents a negative count.
         std::string text = shown(a.at(0));
         return Value(std::string(std::size_t(std::max(0, a.at(1).integer() - int(text.size()))), '0') + text);
     }},
    {"joined", [](const Arguments& a) { return Value(without(a.at(0).text(), ' ')); }},
    {"holds", [](const Arguments& a) { return Value(a.at(0).text().find(a.at(1).text()) != std::string::npos); }},
    {"numbered",  // appends 1, 2, 3 … to the name, or starts with another number
     [](const Arguments& a) {
         Value::List names;
         // numbered('hull', 3) gives hull1 to hull3, numbered('hull', 3, 5) gives hull5 to hull7.
         int first = a.size() > 2 ? a[2].integer() : 1;
         for (int i = 0; i < a.at(1).integer(); ++i) names.push_back(shown(a.at(0)) + std::to_string(first + i));
         return Value(names);
     }},
    {"item", [](const Arguments& a) { return a.at(0).list().at(std::size_t(a.at(1).integer() - 1)); }},
    {"lines",
     [](const Arguments& a) {
         std::string text;
         // The break is put before a line once there is text, so none is left over at the end.
         for (const Value& line : a.at(0).list()) text += (text.empty() ? "" : "\n") + line.text();
         return Value(text);
     }},
    {"only",  // copies records with the named fields only
     [](const Arguments& a) {
         Value::List records;
         for (const Value& record : a.at(0).list()) {
             Value::Map kept;
             // Starts at 1 because place 0 is the list of records. The fields take the order of
             // the arguments, not that of the record.
             for (std::size_t i = 1; i < a.size(); ++i) kept.emplace_back(a[i].text(), record[a[i].text()]);
             records.emplace_back(std::move(kept));
         }
         return Value(std::move(records));
     }},
    {"member", [](const Arguments& a) { return a.at(0)[a.at(1).text()]; }},
    {"date",  // milliseconds since 1970
     [](const Arguments& a) {
         using namespace std::chrono;
         // Dividing a year by numbers builds a calendar date, which then becomes a count of days.
         // date(1970, 1, 2) gives 86400000, midnight in UTC.
         sys_days day = year(a.at(0).integer()) / a.at(1).integer() / a.at(2).integer();
         return Value(double(milliseconds(day.time_since_epoch()).count()));
     }},
};

}  // namespace

// What the members hold depends on the kind. CONSTANT uses value; NAME, MEMBER, OPERATOR and CALL
// keep their field, sign or function in name. parts has the record of a MEMBER, the condition, yes
// and no of a CHOICE, one operand for "not" and two for other operators, and otherwise the
// elements or arguments in their order.
struct Formula::Node {
    Kind kind;
    std::string name;
    Value value;
    std::vector<Node> parts;
};

namespace {

using Node = Formula::Node;

// Reads one text from left to right, with _at as the position of the next unread character. The
// text must outlive the parser, but not the nodes, which own copies of their names and texts.
class Parser {
public:
    explicit Parser(std::string_view text) : _text(text) {}

    Node whole() {
        Node node = choice();
        // Without this test, "1 2" would pass as 1, because the operators simply stop at a sign
        // they don't know.
        if (!atEnd()) fail("unexpected \"" + std::string(_text.substr(_at)) + "\"");
        return node;
    }

    // Parses a text in which {…} encloses a formula.
    static Node text(std::string_view text) {
        Node node{Kind::TEXT, {}, {}, {}};
        while (!text.empty()) {
            std::size_t open = text.find('{');
            // Without a brace, open is npos, and substr() takes the whole rest.
            if (open != 0) node.parts.push_back({Kind::CONSTANT, {}, std::string(text.substr(0, open)), {}});
            if (open == text.npos) break;
            std::size_t close = text.find('}', open);
            if (close == text.npos) fail("{ without }");
            node.parts.push_back(Parser(text.substr(open + 1, close - open - 1)).whole());
            text.remove_prefix(close + 1);
        }
        // A text without formulas becomes a constant, which compute() returns directly instead of
        // joining parts. An empty text has no parts and needs its own value.
        bool plain = node.parts.empty() || (node.parts.size() == 1 && node.parts[0].kind == Kind::CONSTANT);
        if (plain) return {Kind::CONSTANT, {}, node.parts.empty() ? Value("") : node.parts[0].value, {}};
        return node;
    }

private:
    void blanks() {
        while (_at < _text.size() && std::isspace(static_cast<unsigned char>(_text[_at]))) ++_at;
    }
    bool atEnd() {
        blanks();
        return _at == _text.size();
    }
    // Moves on behind the sign if it comes next; otherwise it skips just the blanks. A sign that
    // starts with a letter must also end there as a word, or "or" would be taken from the name
    // "order". The sign must not be empty.
    bool take(std::string_view sign) {
        blanks();
        if (_text.substr(_at, sign.size()) != sign) return false;
        bool word = std::isalpha(static_cast<unsigned char>(sign[0]));
        if (word && _at + sign.size() < _text.size() && isWord(_text[_at + sign.size()])) return false;
        _at += sign.size();
        return true;
    }
    void need(std::string_view sign) {
        if (!take(sign))
            fail("\"" + std::string(sign) + "\" expected before \"" + std::string(_text.substr(_at)) + "\"");
    }
    static bool isWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

    Node choice() {
        Node condition = level(0);
        if (!take("?")) return condition;
        Node yes = choice();
        need(":");
        // The part after the colon is a choice again, so a ? 1 : b ? 2 : 3 tests b only if a
        // fails.
        return {Kind::CHOICE, {}, {}, {std::move(condition), std::move(yes), choice()}};
    }

    // Operators from the lowest to the highest precedence. Each level is left-associative.
    Node level(std::size_t depth) {
        // take() accepts the first sign that fits, so "<=" must stand before "<", or the "=" would
        // be left over. As ".." binds more loosely than "+", 1 .. n + 1 ends at n + 1.
        static const std::vector<std::vector<const char*>> LEVELS = {
            {"or"}, {"and"}, {"==", "!=", "<=", ">=", "<", ">"}, {".."}, {"+", "-"}, {"*", "/", "%"}, {"^"}};
        if (depth == LEVELS.size()) return single();
        Node left = level(depth + 1);
        for (bool found = true; found;) {
            found = false;
            for (const char* sign : LEVELS[depth]) {
                if (!take(sign)) continue;
                // What has been read so far becomes the left operand: 8 - 3 - 2 is computed as (8
                // - 3) - 2 = 3. This holds for ^ too, so 2 ^ 3 ^ 2 gives 64.
                left = {Kind::OPERATOR, sign, {}, {std::move(left), level(depth + 1)}};
                found = true;
                break;
            }
        }
        return left;
    }

    Node single() {
        // Both prefixes apply to the next single value and bind more tightly than the operators of
        // level(): "not a == b" means (not a) == b, and -2 ^ 2 gives 4.
        if (take("not")) return {Kind::OPERATOR, "not", {}, {single()}};
        // There is no node for a sign; -x is stored as 0 - x.
        if (take("-")) return {Kind::OPERATOR, "-", {}, {{Kind::CONSTANT, {}, 0, {}}, single()}};
        Node node = primary();
        // The dot needs a word right behind it, which leaves the two dots of a range such as a..b
        // to level(). Further members wrap the node again, so in a.b.c the outer node is c.
        while (_at + 1 < _text.size() && _text[_at] == '.' && isWord(_text[_at + 1])) {
            ++_at;
            node = {Kind::MEMBER, word(), {}, {std::move(node)}};
        }
        return node;
    }

    Node primary() {
        if (take("(")) {
            Node node = choice();
            need(")");
            return node;
        }
        if (take("[")) return {Kind::LIST, {}, {}, sequence("]")};
        if (take("'")) {
            std::size_t end = _at;
            // A quote ends the text only outside braces, because formulas in them have quotes of
            // their own. Reaching the end of the input also enters the loop, where it is reported
            // before a character behind it is read.
            for (int depth = 0; depth || end == _text.size() || _text[end] != '\''; ++end) {  // '{holds('a', 'b')}'
                if (end == _text.size()) fail("' without end");
                depth += (_text[end] == '{') - (_text[end] == '}');
            }
            Node node = text(_text.substr(_at, end - _at));
            _at = end + 1;
            return node;
        }
        // Tested before names, so yes and no can't be names of fields.
        if (take("yes")) return {Kind::CONSTANT, {}, true, {}};
        if (take("no")) return {Kind::CONSTANT, {}, false, {}};
        // The failed take() calls above have skipped the blanks, so this looks at the first
        // character of the value.
        if (_at < _text.size() && std::isdigit(static_cast<unsigned char>(_text[_at]))) return number();
        std::string name = word();
        if (name.empty()) fail("something is missing before \"" + std::string(_text.substr(_at)) + "\"");
        if (take("(")) return {Kind::CALL, name, {}, sequence(")")};
        return {Kind::NAME, name, {}, {}};
    }

    std::vector<Node> sequence(const char* end) {
        std::vector<Node> nodes;
        // The end sign may follow at once, for an empty list or a call without arguments. After a
        // comma, choice() insists on another value.
        while (!take(end)) {
            if (!nodes.empty()) need(",");
            nodes.push_back(choice());
        }
        return nodes;
    }

    // Gives an empty text if no word is here. primary() reports that as an error, number() takes
    // it as a number without a unit.
    std::string word() {
        std::size_t start = _at;
        while (_at < _text.size() && isWord(_text[_at])) ++_at;
        return std::string(_text.substr(start, _at - start));
    }

    Node number() {
        std::size_t start = _at;
        auto digits = [this] {
            while (_at < _text.size() && std::isdigit(static_cast<unsigned char>(_text[_at]))) ++_at;
        };
        digits();
        // In 1..5 the dot is followed by another one and belongs to the range, so the number ends
        // before it.
        bool fraction = _at + 1 < _text.size() && _text[_at] == '.' && _text[_at + 1] != '.';
        if (fraction) {
            ++_at;
            digits();
        }
        double value = textNumber(_text.substr(start, _at - start));
        // Letters right behind the digits are the unit: 1.5k becomes 1500, 2h becomes 7200.
        double factor = unit(word());
        if (factor == 0) fail("unknown unit in \"" + std::string(_text.substr(start, _at - start)) + "\"");
        return {Kind::CONSTANT, {}, value * factor, {}};
    }

    std::string_view _text;
    std::size_t _at = 0;
};

// Computes the operators that need both operands; "not", "and" and "or" are settled in compute()
// before.
Value operate(const std::string& sign, const Value& a, const Value& b) {
    if (sign == "==") return same(a, b);
    if (sign == "!=") return !same(a, b);
    // A list on the left makes + join two lists: [1, 2] + [3] gives [1, 2, 3].
    if (sign == "+" && a.is(Value::LIST)) {
        Value::List all = a.list();
        all.insert(all.end(), b.list().begin(), b.list().end());
        return all;
    }
    // From here on both operands must be numbers, so texts can be tested for equality but not
    // ordered with <.
    double x = numeric(a);
    double y = numeric(b);
    if (sign == "..") {
        Value::List range;
        // Both ends are included: 1 .. 3 gives 1, 2, 3. If the end is below the start, the list is
        // empty.
        for (double number = x; number <= y; ++number) range.push_back(number);
        return range;
    }
    // The first character suffices, since "==", "!=" and ".." have returned above. The signs with
    // < and > are told apart in their cases.
    switch (sign[0]) {
        case '+':
            return x + y;
        case '-':
            return x - y;
        case '*':
            return x * y;
        case '/':
            return x / y;
        case '%':
            return std::fmod(x, y);
        case '^':
            return std::pow(x, y);
        case '<':
            return sign == "<" ? x < y : x <= y;
        default:
            return sign == ">" ? x > y : x >= y;
    }
}

// Declared ahead, because call() and compute() use each other.
Value compute(const Node& node, const Formula::Scope& scope);

// Computes all arguments first, then looks for the function. Those that read tables are handled
// here, as the entries of FUNCTIONS don't get the scope.
Value call(const Node& node, const Formula::Scope& scope) {
    Arguments arguments;
    for (const Node& part : node.parts) arguments.push_back(compute(part, scope));
    if (node.name == "table") return scope.table(arguments.at(0).text());
    if (node.name == "record") {
        Value records = scope.table(arguments.at(0).text());
        for (const Value& record : records.list())
            if (record["key"].text() == arguments.at(1).text()) return record;
        fail("no record " + arguments.at(1).text() + " in " + arguments.at(0).text());
    }
    if (node.name == "unique") {  // the distinct values of a field
        Value::List found;
        // Kept in a variable so that the list lives as long as the loop over it.
        Value records = scope.table(arguments.at(0).text());
        for (const Value& record : records.list()) {
            const Value& value = record[arguments.at(1).text()];
            // Compares with the values found so far, which keeps them in the order of their first
            // appearance: 2, 1, 2 gives 2, 1.
            if (std::none_of(found.begin(), found.end(), [&](auto& known) { return same(known, value); }))
                found.push_back(value);
        }
        return found;
    }
    // Both select the same records; "where" returns them whole, "keys" just their keys. same()
    // does the comparison, so looking for the text "2" doesn't find the number 2.
    if (node.name == "where" || node.name == "keys") {
        Value::List found;
        Value records = scope.table(arguments.at(0).text());
        for (const Value& record : records.list())
            if (same(record[arguments.at(1).text()], arguments.at(2)))
                found.push_back(node.name == "keys" ? record["key"] : record);
        return found;
    }
    auto found = FUNCTIONS.find(node.name);
    if (found == FUNCTIONS.end()) fail("no function " + node.name);
    // out_of_range isn't a runtime_error, so callers that catch only the latter would miss it. An
    // index beyond a list, as in item, ends up here too.
    try {
        return found->second(arguments);
    } catch (const std::out_of_range&) {
        fail(node.name + " has too few values");
    }
}

Value compute(const Node& node, const Formula::Scope& scope) {
    switch (node.kind) {
        case Kind::CONSTANT:
            return node.value;
        case Kind::NAME: {
            Value value = scope.field(node.name);
            if (value.is(Value::ABSENT)) fail("no field " + node.name);
            return value;
        }
        case Kind::MEMBER: {
            // The record must stay in a variable, because value refers into it. A member that is
            // missing gives an empty text, whereas an unknown field is an error.
            Value record = compute(node.parts[0], scope);
            const Value& value = record[node.name];
            return value.is(Value::ABSENT) ? Value("") : value;
        }
        case Kind::TEXT: {
            std::string text;
            for (const Node& part : node.parts) text += shown(compute(part, scope));
            return text;
        }
        case Kind::LIST: {
            Value::List list;
            for (const Node& part : node.parts) list.push_back(compute(part, scope));
            return list;
        }
        case Kind::CHOICE:
            // Computes just the chosen branch, so the other one may contain what would fail here,
            // such as a record that doesn't exist.
            return compute(node.parts[compute(node.parts[0], scope) ? 1 : 2], scope);
        case Kind::OPERATOR: {
            Value first = compute(node.parts[0], scope);
            if (node.name == "not") return !first;
            // The second operand is computed only if the first leaves the result open. The result
            // is yes or no, not the operand itself.
            if (node.name == "and") return first ? Value(bool(compute(node.parts[1], scope))) : Value(false);
            if (node.name == "or") return first ? Value(true) : Value(bool(compute(node.parts[1], scope)));
            return operate(node.name, first, compute(node.parts[1], scope));
        }
        case Kind::CALL:
            return call(node, scope);
    }
    return {};
}

}  // namespace

Formula Formula::parse(std::string_view text) {
    return Formula(std::make_shared<Node>(Parser(text).whole()));
}

// The special forms are tested first, and what fits none of them is a text. The order matters:
// "=[1, 2]" is a formula and gives numbers, while "[1, 2]" gives the texts 1 and 2.
Formula Formula::cell(std::string_view text) {
    if (text == "yes" || text == "no")
        return Formula(std::make_shared<Node>(Node{Kind::CONSTANT, {}, text == "yes", {}}));
    if (text == "\"\"") return cell("");
    if (!text.empty() && text[0] == '=') return parse(text.substr(1));
    if (!text.empty() && text[0] == '[' && text.back() == ']') {
        Node list{Kind::LIST, {}, {}, {}};
        text = text.substr(1, text.size() - 2);
        while (!text.empty()) {
            // A comma separates items only with a blank behind it: "[a, b,c]" has the items "a"
            // and "b,c". The last item has no comma, so min() keeps the cut within the text.
            std::size_t comma = text.find(", ");
            if (comma == text.npos) comma = text.size();
            std::string_view item = text.substr(0, comma);
            text.remove_prefix(std::min(comma + 1, text.size()));
            while (!item.empty() && item.front() == ' ') item.remove_prefix(1);
            while (!item.empty() && item.back() == ' ') item.remove_suffix(1);
            list.parts.push_back(Parser::text(item));
        }
        return Formula(std::make_shared<Node>(std::move(list)));
    }
    // Everything up to the last digit must be a number and the rest a unit: "90m" gives 5400. "5
    // apples" has no known unit and remains a text. Without digits, npos + 1 wraps to 0.
    std::size_t digits = text.find_last_of("0123456789") + 1;  // 0 if there is no digit
    double number = digits ? textNumber(text.substr(0, digits)) : NAN;
    double factor = unit(text.substr(digits));
    if (!std::isnan(number) && factor != 0)
        return Formula(std::make_shared<Node>(Node{Kind::CONSTANT, {}, number * factor, {}}));
    return Formula(std::make_shared<Node>(Parser::text(text)));
}

Value Formula::compute(const Scope& scope) const {
    // The :: is needed, as compute alone would find this method instead of the function above.
    return ::compute(*_root, scope);
}
