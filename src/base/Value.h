#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Game data and JSON: shared, read-only, with fields in file order. ABSENT (no such field) differs from NONE (null).
class Value {
public:
    enum Kind { ABSENT, NONE, BOOL, NUMBER, TEXT, LIST, MAP };
    using List = std::vector<Value>;
    using Map = std::vector<std::pair<std::string, Value>>;

    Value() = default;
    Value(std::nullptr_t) : _kind(NONE) {}
    Value(bool value) : _kind(BOOL), _number(value) {}
    Value(int value) : Value(double(value)) {}
    Value(double value) : _kind(NUMBER), _number(value) {}
    Value(double value, std::string digits) : Value(value) {
        _shared = std::make_shared<std::string>(std::move(digits));
    }
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string text) : _kind(TEXT), _shared(std::make_shared<std::string>(std::move(text))) {}
    Value(List list) : _kind(LIST), _shared(std::make_shared<List>(std::move(list))) {}
    Value(Map map) : _kind(MAP), _shared(std::make_shared<Map>(std::move(map))) {}

    static Value parse(std::string_view json);  // throws
    std::string json() const;

    Kind kind() const { return _kind; }
    bool is(Kind kind) const { return _kind == kind; }
    explicit operator bool() const;    // true for lists and maps, also empty ones
    double number() const;             // a text is parsed, ABSENT and NONE give 0, lists and maps not-a-number
    int integer() const;               // number() without its fraction, wrapped at 32 bits
    const std::string& text() const&;  // also works for numbers: some servers send keys without quotes
    const List& list() const&;
    const Map& map() const&;
    const Value& operator[](std::string_view key) const&;
    // For temporary values: return copies, which outlive them.
    std::string text() && { return text(); }
    List list() && { return list(); }
    Map map() && { return map(); }
    Value operator[](std::string_view key) && { return (*this)[key]; }

private:
    void write(std::string& out) const;

    Kind _kind = ABSENT;
    double _number = 0;
    mutable std::shared_ptr<const void> _shared;  // text, list or map; a number's text is made when first read
};
