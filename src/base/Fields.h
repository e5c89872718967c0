#pragma once
#include "base/BinaryInputStream.h"
#include "base/Object.h"
#include "base/Value.h"

// One statement of a message's fields, in wire order, serves its reader, its writer and its JSON form:
//     void SectorOrderData::fields(Fields& f) {
//         f.token();
//         f.str(id, "id");
//         f.i32(orderType, "orderType");
//         f.token();
//     }
// A statement touches no model, and takes the same road in both directions: what follows may depend on fields that
// came before. The JSON name is left out where there is no JSON form.
class Fields {
public:
    static Fields reading(BinaryInputStream& stream) { return Fields(READ, &stream, {}); }
    // Also notes the kind of each field: " token str i32".
    static Fields reading(BinaryInputStream& stream, std::string& kinds) {
        Fields f = reading(stream);
        f._kinds = &kinds;
        return f;
    }
    static Fields writing(BinaryInputStream& stream) { return Fields(WRITE, &stream, {}); }
    static Fields json(Value object) { return Fields(JSON, nullptr, std::move(object)); }

    bool reads() const { return _mode != WRITE; }
    bool binary() const { return _mode != JSON; }
    BinaryInputStream& stream() { return *_stream; }
    const Value& object() const { return _object; }

    // The next sequence number: checked when reading.
    void token() {
        note(" token");
        if (_mode == READ) _stream->checkToken();
        if (_mode == WRITE) _stream->writeToken();
    }

    // From here on texts go through the cache; its baseline is read or written whole.
    void cache(StringInputCache BinaryInputStream::*cache) {
        if (binary()) _stream->setStringInputCache(&(_stream->*cache));
    }
    void cacheBaseline();

    void i8(int& field, const char* json = nullptr) { whole<std::int8_t>(field, json, " i8"); }
    void u8(int& field, const char* json = nullptr) { whole<std::uint8_t>(field, json, " u8"); }
    void u16(int& field, const char* json = nullptr) { whole<std::uint16_t>(field, json, " u16"); }
    void i32(int& field, const char* json = nullptr) { whole<std::int32_t>(field, json, " i32"); }
    void i64(double& field, const char* json = nullptr);
    void i64(int& field, const char* json = nullptr);  // keeps the low 32 bits
    void i64(unsigned& field);                         // likewise
    void f32(double& field, const char* json = nullptr);
    void f32(int& field, const char* json = nullptr);  // cuts the fraction
    void f64(double& field);                           // outgoing messages only
    void f64(int& field);                              // likewise, and cuts the fraction
    void flag(bool& field, const char* json = nullptr);
    void str(std::string& field, const char* json = nullptr);
    void strings(std::vector<std::string>& field, const char* json = nullptr);

    // Fields that the client has no use for: read in their width, written as nothing.
    enum Form { FLAG, U8, U16, I32, I64, F32, STR };
    void unused(Form form);

    // The length of a list, in 16 bits for a SHORT one: never allocate by it, the data may end before.
    enum List { PLAIN, KEYED, SHORT };
    int count(std::size_t length, List kind = PLAIN);

    // A count and that many entries that the client has no use for.
    template <class Entry>
    void unusedList(Entry entry) {
        for (int n = count(0); n > 0; --n) entry();
    }

    // A count and that many values, each stated by the function.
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

    // A count and that many records. In a KEYED list each follows its id.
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
    enum Mode { READ, WRITE, JSON };
    Fields(Mode mode, BinaryInputStream* stream, Value object)
        : _mode(mode), _stream(stream), _object(std::move(object)) {}

    template <class T>
    void whole(int& field, const char* json, const char* kind) {
        note(kind);
        if (_mode == READ)
            field = int(_stream->read<T>());
        else if (_mode == WRITE)
            _stream->write(T(field));
        else
            fromJson(field, json);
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
    const Value* given(const char* json) const;
    void fromJson(int& field, const char* json) const;
    void fromJson(double& field, const char* json) const;

    Mode _mode;
    BinaryInputStream* _stream;
    Value _object;
    std::string* _kinds = nullptr;
};
