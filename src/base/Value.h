#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Game data and JSON: shared, read-only, in file order. A field that is absent differs from one that is none.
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
    explicit operator bool() const;    // a list or map is true even when empty
    double number() const;             // texts are read as numbers, nothing is 0; not-a-number for the rest
    int integer() const;               // cut toward zero, modulo 2^32
    const std::string& text() const&;  // also of numbers: not every server quotes its keys
    const List& list() const&;
    const Map& map() const&;
    const Value& operator[](std::string_view key) const&;
    // What is taken from a temporary value outlives it.
    std::string text() && { return text(); }
    List list() && { return list(); }
    Map map() && { return map(); }
    Value operator[](std::string_view key) && { return (*this)[key]; }

private:
    void write(std::string& out) const;

    Kind _kind = ABSENT;
    double _number = 0;
    mutable std::shared_ptr<const void> _shared;  // a number's text is made when it is first asked for
};
