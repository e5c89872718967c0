#pragma once
#include <limits>

#include "base/BinaryInputStream.h"
#include "base/Object.h"
#include "base/Value.h"

// Describes a message's fields once, in wire order, for its reader, its writer and its JSON form:
//     void SectorOrderData::fields(Fields& f) {
//         f.token();
//         f.str(id, "id");
//         f.i32(orderType, "orderType");
//         f.token();
//     }
// Such a function touches no model, and runs the same way when reading and writing: later fields may depend on earlier
// ones. Messages without a JSON form leave out the JSON names.
// State files contain many of these records, too. A field that such a record gets is missing in older files:
//     if (f.version() >= 12) f.i32(repairs, "repairs");
class Fields {
public:
    static Fields reading(BinaryInputStream& stream) { return Fields(READ, &stream, {}); }
    // Also appends the kind of each field to `kinds`: " token str i32".
    static Fields reading(BinaryInputStream& stream, std::string& kinds) {
        Fields f = reading(stream);
        f._kinds = &kinds;
        return f;
    }
    static Fields writing(BinaryInputStream& stream) { return Fields(WRITE, &stream, {}); }
    static Fields json(Value object) { return Fields(READ_JSON, nullptr, std::move(object)); }
    // The JSON form of a record: all fields that have JSON names.
    template <class Record>
    static Value jsonOf(Record& record) {
        Fields f(WRITE_JSON, nullptr, {});
        record.fields(f);
        return std::move(f._written);
    }

    bool reads() const { return _mode == READ || _mode == READ_JSON; }
    bool readsJson() const { return _mode == READ_JSON; }
    bool binary() const { return _mode == READ || _mode == WRITE; }
    BinaryInputStream& stream() { return *_stream; }
    const Value& object() const { return _object; }  // the JSON object that is read

    // The version of the state file that is read or written. It is 0 for messages, whose form all servers share, and
    // the highest number for JSON, where any field may be missing.
    int version() const { return _version; }
    void setVersion(int version) { _version = version; }

    // The next sequence number of the stream. When reading, throws if the number is wrong.
    void token() {
        note(" token");
        if (_mode == READ) _stream->checkToken();
        if (_mode == WRITE) _stream->writeToken();
    }

    // Selects a text cache: all following texts go through it. cacheBaseline() reads or writes the whole cache.
    void cache(StringInputCache BinaryInputStream::*cache) {
        if (binary()) _stream->setStringInputCache(&(_stream->*cache));
    }
    void cacheBaseline();

    // `field` is an int or an enumeration, which also keeps numbers that it has no name for.
    void i8(auto& field, const char* json = nullptr) { whole<std::int8_t>(field, json, " i8"); }
    void u8(auto& field, const char* json = nullptr) { whole<std::uint8_t>(field, json, " u8"); }
    void u16(auto& field, const char* json = nullptr) { whole<std::uint16_t>(field, json, " u16"); }
    void i32(auto& field, const char* json = nullptr) { whole<std::int32_t>(field, json, " i32"); }
    void i64(double& field, const char* json = nullptr);
    void i64(int& field, const char* json = nullptr);  // keeps the low 32 bits
    void i64(unsigned& field);                         // keeps the low 32 bits
    void f32(double& field, const char* json = nullptr);
    void f32(int& field, const char* json = nullptr);  // cuts off the fraction
    void f64(double& field);                           // in outgoing messages only
    void f64(int& field);                              // in outgoing messages only; cuts off the fraction
    void flag(bool& field, const char* json = nullptr);
    void str(std::string& field, const char* json = nullptr);
    void strings(std::vector<std::string>& field, const char* json = nullptr);

    // A field that the client doesn't need: skipped when reading, written as 0 or empty.
    enum Form { FLAG, U8, U16, I32, I64, F32, STR };
    void unused(Form form);

    // Reads or writes the length of a list (16 bits if SHORT). Never allocate by it: a damaged message may contain less
    // data.
    enum List { PLAIN, KEYED, SHORT };
    int count(std::size_t length, List kind = PLAIN);

    // A list that the client doesn't need: `entry` skips each element.
    template <class Entry>
    void unusedList(Entry entry) {
        for (int n = count(0); n > 0; --n) entry();
    }

    // A list of values; `entry` describes the fields of one value. Does nothing for JSON.
    template <class T, class Entry>
    void list(std::vector<T>& values, Entry entry) {
        if (!binary()) return;
        int length = count(values.size());
        if (reads()) values.clear();
        for (int i = 0; i < length; ++i) {
            if (reads()) values.emplace_back();
            entry(values[std::size_t(i)]);
        }
    }

    // Fields that are an object of their own in JSON, and follow the others in binary data.
    template <class Describe>
    void inner(const char* json, Describe describe) {
        if (binary()) return describe(*this);
        Fields fields(_mode, nullptr, _object[json]);
        describe(fields);
        inJson(json, std::move(fields._written));
    }

    // A list of records. In a KEYED list an id precedes each record.
    template <class Record>
    void records(std::vector<std::shared_ptr<Record>>& list, List kind = PLAIN, const char* json = nullptr) {
        if (_mode == WRITE) {
            count(list.size(), kind);
            for (auto& record : list) one(*record, kind);
        } else if (_mode == READ) {
            list.clear();
            for (int n = count(0, kind); n > 0; --n) {
                auto record = make<Record>();
                one(*record, kind);
                list.push_back(std::move(record));
            }
        } else if (_mode == WRITE_JSON) {
            Value::List entries;
            for (auto& record : list) entries.push_back(jsonOf(*record));
            inJson(json, std::move(entries));
        } else if (json) {
            list.clear();
            const Value& entries = _object[json];
            auto add = [&](const Value& entry) {
                Fields inner = Fields::json(entry);
                list.push_back(make<Record>());
                list.back()->fields(inner);
            };
            for (auto& entry : entries.list()) add(entry);
            for (auto& entry : entries.map()) add(entry.second);
        }
    }

private:
    enum Mode { READ, WRITE, READ_JSON, WRITE_JSON };
    Fields(Mode mode, BinaryInputStream* stream, Value object)
        : _mode(mode), _stream(stream), _object(std::move(object)) {
        if (!binary()) _version = std::numeric_limits<int>::max();
    }

    template <class T, class Field>
    void whole(Field& field, const char* json, const char* kind) {
        // The braces refuse other types than int and enumerations with the fixed type int.
        note(kind);
        if (_mode == READ)
            field = Field{int(_stream->read<T>())};
        else if (_mode == WRITE)
            _stream->write(T(field));
        else if (auto* value = inJson(json, int(field)))
            field = Field{value->integer()};
    }
    template <class Record>
    void one(Record& record, List kind) {
        if (kind == KEYED) {
            if constexpr (requires { str(record.id); })
                str(record.id);
            else
                unused(STR);
        }
        record.fields(*this);
    }
    void note(const char* kind) {
        if (_kinds) [[unlikely]]
            *_kinds += kind;
    }
    // Adds a field to the JSON object that is written, or looks it up in the one that is read. Returns null when
    // writing, and for a missing field.
    const Value* inJson(const char* json, Value field);

    Mode _mode;
    int _version = 0;
    BinaryInputStream* _stream;
    Value _object;        // the JSON object that is read
    Value::Map _written;  // the fields of the one that is written
    std::string* _kinds = nullptr;
};
