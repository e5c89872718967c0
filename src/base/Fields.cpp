/*
 * Moves single fields between a record and a binary stream or a JSON object, in the direction that
 * the mode sets, so that one description serves reading and writing. The basic methods note their
 * kind, then use the stream or go through inJson(). A field keeps its value if the JSON object
 * lacks it.
 */
#include "base/Fields.h"

#include "base/Error.h"
#include "base/Numbers.h"

void Fields::cacheBaseline() {
    note(" texts");
    if (_mode == READ) _stream->readStringCacheBaseline();
    // Writing needs a selected cache; without one, nothing is written.
    if (_mode == WRITE && _stream->stringInputCache()) _stream->stringInputCache()->writeBaseline(*_stream);
}

// A field without a name takes no part in JSON. The null result after writing keeps the callers
// from assigning to the field.
const Value* Fields::inJson(const char* json, Value field) {
    if (!json) return nullptr;
    if (_mode == WRITE_JSON) {
        _written.emplace_back(json, std::move(field));
        return nullptr;
    }
    const Value& value = _object[json];
    return value.is(Value::ABSENT) ? nullptr : &value;
}

void Fields::i64(double& field, const char* json) {
    note(" i64");
    if (_mode == READ)
        field = _stream->readInt64();
    else if (_mode == WRITE)
        _stream->writeInt64(field);
    else if (auto* value = inJson(json, field))
        field = value->number();
}

void Fields::i64(int& field, const char* json) {
    double wide = field;
    i64(wide, json);
    field = toInt(wide);
}

// Goes through double so that 4294967295 is written as that number and not as -1. When it is read,
// toInt() turns it into -1, and the cast to unsigned restores it.
void Fields::i64(unsigned& field) {
    double wide = field;
    i64(wide);
    field = unsigned(toInt(wide));
}

void Fields::f32(double& field, const char* json) {
    note(" f32");
    if (_mode == READ)
        field = _stream->readDouble();
    else if (_mode == WRITE)
        _stream->writeFloat(field);
    else if (auto* value = inJson(json, field))
        field = value->number();
}

void Fields::f32(int& field, const char* json) {
    double real = field;
    f32(real, json);
    field = toInt(real);
}

void Fields::f64(double& field) {
    note(" f64");
    // Reinterprets the 64 bits as a double; converting the integer would give another number.
    // Neither line runs for JSON.
    if (_mode == READ) field = std::bit_cast<double>(_stream->read<std::uint64_t>());
    if (_mode == WRITE) _stream->writeDouble(field);
}

void Fields::f64(int& field) {
    double real = field;
    f64(real);
    field = toInt(real);
}

void Fields::flag(bool& field, const char* json) {
    note(" flag");
    if (_mode == READ)
        field = _stream->read<std::uint8_t>() != 0;
    else if (_mode == WRITE)
        _stream->write(std::uint8_t(field));
    else if (auto* value = inJson(json, field))
        field = bool(*value);
}

void Fields::str(std::string& field, const char* json) {
    note(" str");
    if (_mode == READ)
        _stream->readUTF(field);
    else if (_mode == WRITE)
        _stream->writeUTF(field);
    else if (auto* value = inJson(json, field))
        field = value->text();
}

void Fields::strings(std::vector<std::string>& field, const char* json) {
    if (binary()) {
        list(field, [this](std::string& text) { str(text); });
    } else if (auto* value = inJson(json, Value::List(field.begin(), field.end()))) {
        field.clear();
        for (auto& text : value->list()) field.push_back(text.text());
    }
}

// Runs the ordinary method on a local variable: what is read is consumed and dropped, and what is
// written is the variable's initial value. No name is passed, so JSON is left alone.
void Fields::unused(Form form) {
    bool flagged = false;
    int number = 0;
    double real = 0;
    std::string text;
    switch (form) {
        case FLAG:
            return flag(flagged);
        case U8:
            return u8(number);
        case U16:
            return u16(number);
        case I32:
            return i32(number);
        case I64:
            return i64(real);
        case F32:
            return f32(real);
        case STR:
            return str(text);
    }
}

// When reading, the number from the stream replaces `length`.
int Fields::count(std::size_t length, List kind) {
    constexpr int NEGATIVE_COUNT = 2004;
    int number = int(length);
    note(" list");
    kind == SHORT ? u16(number) : i32(number);
    // A SHORT count is unsigned and can't be negative, but 32 set bits are read as -1, which the
    // callers' loops would take for an empty list.
    if (number < 0) throw Error(NEGATIVE_COUNT, "A list of impossible length.");
    return number;
}
