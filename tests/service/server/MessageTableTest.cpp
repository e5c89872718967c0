#include <doctest/doctest.h>

#include <fstream>
#include <functional>
#include <limits>
#include <set>

#include "base/Error.h"
#include "base/Fields.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"
#include "service/server/MessageTable.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/incoming/data/BattleData.h"

namespace {

using Bytes = std::vector<std::uint8_t>;
using Statement = std::function<void(Fields&)>;
using Maker = std::function<Statement()>;  // creates a new message, and returns its field function

constexpr int BAD_TOKEN = 2001;

struct Reading {
    int error = 0;
    std::size_t taken = 0;
    int token = 0;  // the sequence token that is expected next
};

Reading read(const Statement& message, const Bytes& bytes) {
    BinaryInputStream stream(bytes);
    Fields in = Fields::reading(stream);
    Reading reading;
    try {
        message(in);
    } catch (const Error& error) {
        reading.error = error.number;
    } catch (const std::exception&) {
        reading.error = -1;
    }
    reading.taken = stream.position;
    reading.token = stream.sequenceToken;
    return reading;
}

Bytes written(const Statement& message) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    message(out);
    return stream.bytes;
}

// Fills the bytes after the first `fixed` with zeros and sequence tokens until the message accepts them. False if that
// takes more than `room` bytes.
bool complete(const Maker& make, Bytes& bytes, std::size_t fixed, std::size_t room) {
    bytes.resize(fixed);
    bytes.resize(room);
    for (;;) {
        Reading reading = read(make(), bytes);
        if (!reading.error) {
            bytes.resize(reading.taken);
            return true;
        }
        if (reading.error != BAD_TOKEN || reading.taken < fixed + 4) return false;
        for (int i = 0; i < 4; ++i) bytes[reading.taken - 1 - std::size_t(i)] = std::uint8_t(reading.token >> 8 * i);
    }
}

// Bytes that the message accepts, with an entry in each list and a letter in each text. They are found by setting one
// byte after the other to 1.
Bytes sample(const Maker& make) {
    constexpr std::size_t LONGEST_RECORD = 250;
    Bytes bytes;
    REQUIRE(complete(make, bytes, 0, 4 * LONGEST_RECORD));
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        if (bytes[i]) continue;
        Bytes raised = bytes;
        raised[i] = 1;
        if (complete(make, raised, i + 1, bytes.size() + LONGEST_RECORD) && raised.size() >= bytes.size())
            bytes = raised;
    }
    return bytes;
}

// The kinds of fields of each message, one line per message, as wire.txt has them. Reader and writer use the same
// function, so no other test notices a field that is wrong in both.
std::vector<std::string> wireLines;

std::string kinds(const Maker& make, const Bytes& bytes) {
    BinaryInputStream stream(bytes);
    std::string kinds;
    Fields in = Fields::reading(stream, kinds);
    make()(in);
    return kinds;
}

void compareWireLines() {
    std::ifstream file("tests/service/server/wire.txt");
    std::size_t at = 0;
    for (std::string agreed; std::getline(file, agreed); ++at) {
        REQUIRE(at < wireLines.size());
        REQUIRE(wireLines[at] == agreed);
    }
    REQUIRE(at == wireLines.size());
}

void check(const Maker& make, const std::string& name) {
    const Bytes bytes = sample(make);
    wireLines.push_back(name + ":" + kinds(make, bytes));

    Statement message = make();
    REQUIRE(read(message, bytes).taken == bytes.size());
    Bytes again = written(message);
    Statement second = make();
    Reading reading = read(second, again);
    CHECK(reading.error == 0);
    CHECK(reading.taken == again.size());
    CHECK(written(second).size() == again.size());

    for (std::size_t length = 0; length < bytes.size(); ++length) {
        INFO("cut at " << length);
        REQUIRE(read(make(), Bytes(bytes.begin(), bytes.begin() + std::ptrdiff_t(length))).error != 0);
    }

    for (int token = BinaryInputStream::FIRST_TOKEN;; ++token) {
        BinaryInputStream needle;
        needle.write(token);
        auto found = std::search(bytes.begin(), bytes.end(), needle.bytes.begin(), needle.bytes.end());
        if (found == bytes.end()) break;
        Bytes damaged = bytes;
        ++damaged[std::size_t(found - bytes.begin()) + 3];
        INFO("token " << token);
        REQUIRE(read(make(), damaged).error == BAD_TOKEN);
    }
}

template <class Message>
std::string nameOf(const char* direction, const MessageEntry<Message>& entry) {
    auto message = entry.make();
    const Message& made = *message;
    std::string type = typeid(made).name();
    type.erase(0, type.find_first_not_of("0123456789"));
    return direction + std::to_string(entry.protocolID) + "." + std::to_string(entry.header) + " " + type;
}

// Clients read the battle log from a message or from JSON, where a value without a JSON name would be 0.
template <class Record>
void checkJson() {
    auto statement = [](auto record) -> Statement {
        return [=](Fields& f) {
            f.setVersion(std::numeric_limits<int>::max());  // includes the fields that only state files have
            record->fields(f);
        };
    };
    auto told = make<Record>(), got = make<Record>();
    read(statement(told), sample([&] { return statement(make<Record>()); }));
    if constexpr (requires { told->winners[0]->level; })
        for (auto* side : {&told->winners, &told->losers}) side->at(0)->level = 0;  // not in JSON
    Fields json = Fields::json(Value::parse(Fields::jsonOf(*told).json()));
    got->fields(json);
    CHECK(written(statement(got)) == written(statement(told)));
}

}  // namespace

TEST_CASE("messages: each one reads what it wrote, refuses damaged bytes, and has the protocol's fields") {
    wireLines.clear();
    std::set<std::pair<int, int>> pairs;
    for (auto& entry : incomingMessages()) {
        CAPTURE(entry.protocolID);
        CAPTURE(entry.header);
        CHECK(pairs.emplace(entry.protocolID, entry.header).second);
        // Battle data is decoded later, and tested below.
        if (std::dynamic_pointer_cast<BattleDataResponse>(entry.make())) continue;
        check([&entry]() -> Statement { return [message = entry.make()](Fields& f) { message->fields(f); }; },
              nameOf("in ", entry));
    }
    check([]() -> Statement { return [battle = make<BattleData>()](Fields& f) { battle->fields(f); }; },
          "in BattleData");
    pairs.clear();
    for (auto& entry : outgoingMessages()) {
        CAPTURE(entry.protocolID);
        CAPTURE(entry.header);
        CHECK(pairs.emplace(entry.protocolID, entry.header).second);
        check([&entry]() -> Statement { return [message = entry.make()](Fields& f) { message->message(f); }; },
              nameOf("out ", entry));
    }
    compareWireLines();
}

TEST_CASE("battle log: its JSON form tells all that the messages tell") {
    checkJson<BattleLogSummaryInfo>();
    checkJson<BattleLogDetailsResponse>();
}
