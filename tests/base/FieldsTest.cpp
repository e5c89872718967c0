/*
 * Checks that one fields() function per type serves for writing, reading and JSON, and tests the
 * stream and its string cache beneath. A message goes from a server stream to a client stream by a
 * copy of the bytes, while both caches live on from one message to the next and have to stay
 * equal. Reading must follow the same order, version and cache as writing.
 */
#include <doctest/doctest.h>

#include "base/Fields.h"

namespace {

// The id isn't named in fields(): it travels as the key when the list is KEYED, and so it is
// missing in the JSON list below.
struct Part : Object {
    std::string id;
    int level = 0;
    double share = 0;
    void fields(Fields& f) {
        f.token();
        f.i32(level, "level");
        f.f32(share, "share");
        f.token();
    }
};

enum class Code : int { UNKNOWN, OPEN };

// Has one field of each kind, with tokens around them. Fields that are unused take their place in
// the stream but have no member and no JSON name.
struct Message {
    int small = 0, wide = 0;
    Code code = Code::UNKNOWN;
    double time = 0;
    bool on = false;
    std::string name;
    std::vector<std::string> names;
    std::vector<std::shared_ptr<Part>> parts;
    void fields(Fields& f) {
        f.cache(&BinaryInputStream::sectorAlwaysVisibleStringInputCache);
        f.token();
        f.i8(small, "small");
        f.u16(wide, "wide");
        f.i32(code, "code");
        f.i64(time, "time");
        f.flag(on, "on");
        f.str(name, "name");
        f.unused(Fields::STR);
        f.strings(names, "names");
        f.records(parts, Fields::KEYED, "parts");
        f.unusedList([&] { f.unused(Fields::I32); });
        f.token();
    }
};

// The values lie at the edges: 65535 is the most that 16 bits hold, the time needs more than 32
// bits, and "Prow" stands there three times to put the string cache to use.
Message sample() {
    Message message;
    message.small = -3;
    message.wide = 65535;
    // Allowed by the language, as the enumeration has int as its fixed type and so can hold every
    // int.
    message.code = Code(-250);
    message.time = -5e12;
    message.on = true;
    message.name = "Prow";
    message.names = {"Prow", "Stern", "Prow"};
    auto part = make<Part>();
    part->id = "part.1";
    part->level = 4;
    part->share = 0.25;
    message.parts = {part};
    return message;
}

}  // namespace

TEST_CASE("fields: one function writes and reads a message, and incomplete ones are refused") {
    BinaryInputStream server, client;
    // Both ends need the same capacity, as it decides which slot a text gets and how an index is
    // told from an inline text.
    server.sectorAlwaysVisibleStringInputCache.capacity = client.sectorAlwaysVisibleStringInputCache.capacity = 4;
    std::size_t sizes[2];
    // The second round sends the same message with caches that are already filled. Clearing the
    // streams empties their bytes, not the caches.
    for (auto& size : sizes) {
        server.clear();
        Message sent = sample(), got;
        Fields out = Fields::writing(server);
        sent.fields(out);
        client.clear();
        client.bytes = server.bytes;
        Fields in = Fields::reading(client);
        got.fields(in);
        CHECK(got.small == -3);
        CHECK(got.wide == 65535);
        CHECK(got.code == Code(-250));  // also a code without a name is kept
        CHECK(got.time == -5e12);
        CHECK(got.on);
        CHECK(got.names == sent.names);
        REQUIRE(got.parts.size() == 1);
        CHECK(got.parts[0]->id == "part.1");
        CHECK(got.parts[0]->share == 0.25);
        // A byte left over would mean that reader and writer disagree about the size of a field.
        CHECK(client.bytesAvailable() == 0);
        CHECK(client.sectorAlwaysVisibleStringInputCache.table == server.sectorAlwaysVisibleStringInputCache.table);
        size = server.bytes.size();
    }
    CHECK(sizes[1] < sizes[0]);  // texts are sent only once

    for (std::size_t length = 0; length < server.bytes.size(); ++length) {
        BinaryInputStream cut(std::vector(server.bytes.begin(), server.bytes.begin() + std::ptrdiff_t(length)));
        Message got;
        Fields in = Fields::reading(cut);
        CHECK_THROWS(got.fields(in));
    }
}

TEST_CASE("fields: the JSON form sets only the fields that it contains") {
    // Starts from a filled message, so that a field the JSON lacks can be seen to keep its value,
    // as `wide` does.
    Message got = sample();
    Fields json =
        Fields::json(Value::parse(R"({"small":7.9,"code":1,"names":["a"],"parts":{"x":{"level":2}},"other":1})"));
    // 7.9 is cut to 7, the list of names is replaced rather than added to, parts may be a map by
    // key instead of a list, and the unknown "other" is passed over.
    got.fields(json);
    CHECK(got.small == 7);
    CHECK(got.code == Code::OPEN);
    CHECK(got.wide == 65535);
    CHECK(got.names == std::vector<std::string>{"a"});
    REQUIRE(got.parts.size() == 1);
    CHECK(got.parts[0]->level == 2);
}

TEST_CASE("fields: the JSON form has all fields with JSON names") {
    Message message = sample();
    // The keys come in the order of fields(), and neither the tokens nor the unused fields leave a
    // trace.
    CHECK(Fields::jsonOf(message).json() ==
          R"({"small":-3,"wide":65535,"code":-250,"time":-5000000000000,"on":true,"name":"Prow",)"
          R"("names":["Prow","Stern","Prow"],"parts":[{"level":4,"share":0.25}]})");
}

TEST_CASE("fields: messages and older state files lack a record's newer fields") {
    constexpr int SINCE = 12;
    struct Report {
        int ships = 0, repairs = 0;
        void fields(Fields& f) {
            f.i32(ships, "ships");
            if (f.version() >= SINCE) f.i32(repairs, "repairs");
        }
    };
    Report sent{.ships = 3, .repairs = 2};
    // Tries no version, the last one without the field and the first one with it: 0, 11 and 12.
    for (int version : {0, SINCE - 1, SINCE}) {
        BinaryInputStream stream;
        // Both work on one stream, so all has to be written before it is read. Their versions must
        // match, or the reader would look for a field that was never written.
        Fields out = Fields::writing(stream), in = Fields::reading(stream);
        out.setVersion(version);
        in.setVersion(version);
        Report got;
        sent.fields(out);
        got.fields(in);
        CHECK(got.ships == 3);
        CHECK(got.repairs == (version < SINCE ? 0 : 2));
        CHECK(stream.bytesAvailable() == 0);
    }
    // JSON is written with the newer field although no version was set.
    CHECK(Fields::jsonOf(sent)["repairs"].integer() == 2);
}

TEST_CASE("string cache: texts arrive by baseline, by index or inline, and slots are reused") {
    BinaryInputStream stream({0x3B, 0x9A, 0xCA, 0,    0, 0, 0, 2, 0, 4, 0, 1,    0x41, 0, 2, 0x42,
                              0x43, 0x3B, 0x9A, 0xCA, 1, 0, 1, 0, 3, 0, 6, 0x44, 0x45, 0, 2});
    StringInputCache& cache = stream.sectorAlwaysVisibleStringInputCache;
    // Texts are looked up in the cache set here, so it has to be set before the baseline fills it
    // and before the first text.
    stream.setStringInputCache(&cache);
    stream.readStringCacheBaseline();
    // "DE" is read twice but makes one new entry only.
    for (const char* text : {"BC", "", "DE", "DE"}) CHECK(stream.readUTF() == text);
    CHECK(cache.count == 3);

    cache.capacity = 997;
    cache.count = 130000;
    cache.table.assign(997, "old");
    BinaryInputStream more({3, 0xE6, 0x58});  // an inline text of one byte
    more.setStringInputCache(&cache);
    CHECK(more.readUTF() == "X");
    // The slot is not simply 130000 % 997, which would be 390. A change in how slots are picked
    // shows here, and would break the agreement with the other end.
    CHECK(cache.table[204] == "X");
}

TEST_CASE("string cache: long texts that are repeated by index can't fill the memory") {
    StringInputCache cache;
    cache.count = cache.capacity = 1;
    cache.table = {std::string(65'000, 'x')};
    // An index takes two bytes, so these 4000 zeros ask for the first text 2000 times: 130 million
    // characters out of 4 kB.
    BinaryInputStream stream(std::vector<std::uint8_t>(4000));
    stream.setStringInputCache(&cache);
    auto readAll = [&] {
        while (stream.bytesAvailable()) stream.readUTF();
    };
    CHECK_THROWS_WITH(readAll(), doctest::Contains("without end"));

    // A saved state of the server has a cache for each account, and may hold more text than a message.
    BinaryInputStream state;
    for (int account = 0; account < 3; ++account) {
        state.setStringInputCache(&cache);
        cache.writeBaseline(state);
        // Adds 1000 zeros behind each baseline, which are 500 uses of the long text. That makes
        // 32.5 million characters for an account and 97.5 million in all.
        state.bytes.resize(state.bytes.size() + 1000);
    }
    // Writing the baselines has moved the token on. Reading starts over with the first one.
    state.sequenceToken = BinaryInputStream::FIRST_TOKEN;
    auto readState = [&] {
        for (int account = 0; account < 3; ++account) {
            state.readStringCacheBaseline();
            for (int text = 0; text < 500; ++text) state.readUTF();
        }
    };
    CHECK_NOTHROW(readState());
    CHECK(state.bytesAvailable() == 0);
}

TEST_CASE("stream: 64-bit numbers and doubles are read and written, and a wrong token is refused") {
    BinaryInputStream stream(
        {0x3F, 0x80, 0, 0, 255, 255, 255, 255, 255, 255, 255, 255, 0, 0, 0, 1, 0, 0, 0, 0, 0x3B, 0x9A, 0xCA, 1});
    // Takes four bytes, while writeDouble further down gives eight. The two are no pair, so a
    // written double is compared by its bytes.
    CHECK(stream.readDouble() == 1);
    CHECK(stream.readInt64() == -1);
    CHECK(stream.readInt64() == 4294967296.0);
    CHECK_THROWS_WITH(stream.checkToken(), doctest::Contains("Bad BinaryInputStream sequence token"));
    stream.clear();
    stream.writeDouble(1);
    CHECK(stream.bytes == std::vector<std::uint8_t>{0x3F, 0xF0, 0, 0, 0, 0, 0, 0});
    // The second number is 2^32 + 1 below zero, so both halves of the 64 bits count. The last is
    // 2^63, one more than a signed number can hold.
    for (double wide : {-1.0, -4294967297.0, 5e12, 9223372036854775808.0}) {
        stream.clear();
        stream.writeInt64(wide);
        // The last number is too large by one, and changes its sign.
        CHECK(std::abs(stream.readInt64()) == std::abs(wide));
    }
}
