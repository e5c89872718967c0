/*
 * Converts between JSON text and a tree of Values, and lets callers read a Value as another type
 * without checking it first. The parser reports elements to a Builder, which keeps finished values
 * on a stack. When a list or map closes, its elements are taken off the end and replaced by the
 * one container, so a successful parse leaves a single root. Reading with the wrong kind gives an
 * empty or absent result, so lookups can be chained through missing fields.
 */
#include "base/Value.h"

#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "base/Numbers.h"

// Relies on the order of Kind: LIST and MAP come after TEXT, ABSENT and NONE before it.
// Not-a-number counts as false.
Value::operator bool() const {
    if (_kind == BOOL || _kind == NUMBER) return _number != 0 && !std::isnan(_number);
    return _kind == TEXT ? !text().empty() : _kind > TEXT;
}

double Value::number() const {
    if (_kind == BOOL || _kind == NUMBER) return _number;
    if (_kind == TEXT) return textNumber(text());
    return _kind <= NONE ? 0 : std::numeric_limits<double>::quiet_NaN();
}

int Value::integer() const {
    return toInt(number());
}

const std::string& Value::text() const& {
    static const std::string none;
    // A plain number gets its text at the first read, in the mutable _shared. So this const call
    // can write, and two threads must not make that first read of one object at the same time.
    if (_kind == NUMBER && !_shared) _shared = std::make_shared<std::string>(numberText(_number));
    return _kind == TEXT || _kind == NUMBER ? *static_cast<const std::string*>(_shared.get()) : none;
}

const Value::List& Value::list() const& {
    static const List none;
    return _kind == LIST ? *static_cast<const List*>(_shared.get()) : none;
}

const Value::Map& Value::map() const& {
    static const Map none;
    return _kind == MAP ? *static_cast<const Map*>(_shared.get()) : none;
}

const Value& Value::operator[](std::string_view key) const& {
    static const Value absent;
    // A linear search in file order: of duplicate names the first wins. For other kinds map() is
    // empty, and the result is the shared absent value.
    for (auto& [name, value] : map())
        if (name == key) return value;
    return absent;
}

namespace {

constexpr int DEEPEST = 200;  // nested lists and maps: deeper ones could exhaust the stack when the value is destroyed

struct Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
    std::vector<Value> values;
    std::vector<std::string> keys;
    int depth = 0;

    bool Null() { return add(nullptr); }
    bool Bool(bool value) { return add(value); }
    // parsed here: RapidJSON's own function overflows on 0e100
    bool RawNumber(const char* text, unsigned length, bool) {
        // from_chars leaves the value alone when the number is out of range, so 1e999 gives 0.
        double value = 0;
        std::from_chars(text, text + length, value);
        constexpr unsigned EXACT = 15;  // digits that a double holds; longer numbers, such as ids, keep their text
        return length > EXACT ? add(Value(value, std::string(text, length))) : add(value);
    }
    // Texts that occur again and again share one value.
    bool String(const char* text, unsigned length, bool) {
        std::string_view given(text, length);
        // The hash picks one of 1024 slots. A different text in the same slot is replaced, which
        // costs only the sharing, as values already added keep their own pointer.
        Value& recent = _recent[std::hash<std::string_view>()(given) % _recent.size()];
        if (!recent.is(Value::TEXT) || recent.text() != given) recent = Value(std::string(given));
        return add(recent);
    }
    bool Key(const char* text, unsigned length, bool) {
        keys.emplace_back(text, length);
        return true;
    }
    // Returning false makes the reader stop with an error, so the 201st level fails the whole
    // parse.
    bool StartArray() { return ++depth <= DEEPEST; }
    bool StartObject() { return ++depth <= DEEPEST; }
    bool EndArray(unsigned count) {
        --depth;
        auto first = values.end() - count;
        Value::List list(std::make_move_iterator(first), std::make_move_iterator(values.end()));
        values.erase(first, values.end());
        return add(std::move(list));
    }
    bool EndObject(unsigned count) {
        --depth;
        Value::Map map;
        map.reserve(count);
        // In {"a":1,"b":{"c":2}} the inner map closes with keys a, b, c and values 1, 2. With
        // count 1 it takes key 2 and value 1, which leaves a, b and 1 for the outer map.
        std::size_t key = keys.size() - count;
        std::size_t value = values.size() - count;
        for (unsigned i = 0; i < count; ++i) map.emplace_back(std::move(keys[key + i]), std::move(values[value + i]));
        keys.resize(key);
        values.resize(value);
        return add(std::move(map));
    }

private:
    std::vector<Value> _recent = std::vector<Value>(1024);

    template <class T>
    bool add(T&& value) {
        values.emplace_back(std::forward<T>(value));
        return true;
    }
};

void writeText(std::string& out, const std::string& text) {
    out += '"';
    for (char c : text) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (c == '\n') {
            out += "\\n";
        } else if (static_cast<unsigned char>(c) < 0x20) {
            constexpr const char* DIGITS = "0123456789abcdef";
            out += "\\u00";
            out += DIGITS[c >> 4];
            out += DIGITS[c & 15];
        } else {
            out += c;
        }
    }
    out += '"';
}

}  // namespace

Value Value::parse(std::string_view json) {
    Builder builder;
    rapidjson::MemoryStream input(json.data(), json.size());
    rapidjson::Reader reader;
    // The flag makes the reader pass numbers to RawNumber() as text.
    auto result = reader.Parse<rapidjson::kParseNumbersAsStringsFlag>(input, builder);
    if (!result) {
        throw std::runtime_error(std::string("JSON: ") + rapidjson::GetParseError_En(result.Code()) + " (byte " +
                                 std::to_string(result.Offset()) + ")");
    }
    return std::move(builder.values[0]);
}

std::string Value::json() const {
    std::string out;
    write(out);
    return out;
}

void Value::write(std::string& out) const {
    const char* separator = "";
    switch (_kind) {
        case BOOL:
            out += _number ? "true" : "false";
            break;
        case NUMBER:
            // JSON has no form for infinity or not-a-number.
            out += std::isfinite(_number) ? numberText(_number) : "null";
            break;
        case TEXT:
            writeText(out, text());
            break;
        case LIST:
            out += '[';
            for (auto& value : list()) {
                out += separator;
                value.write(out);
                separator = ",";
            }
            out += ']';
            break;
        case MAP:
            out += '{';
            for (auto& [key, value] : map()) {
                // Skipped before the separator is written, so no stray comma remains. In a list an
                // absent value becomes null, which keeps the positions of the others.
                if (value.is(ABSENT)) continue;
                out += separator;
                writeText(out, key);
                out += ':';
                value.write(out);
                separator = ",";
            }
            out += '}';
            break;
        default:
            out += "null";
    }
}
