/*
 * Feeds hand-made frames through a fake socket into TinCan, and as a recording into EightTrack,
 * and compares what comes out with short strings. frame() and payload() build the bytes, Packer
 * compresses them, Owner writes down what it hears as text, and Line ties a connected TinCan to an
 * Owner and a clock that is moved by hand. Most checks pass in bytes and read the Owner's text in
 * one step, which also empties it for the next check. The last tests ask PacketFactory, Desk and
 * ServerController about listed and unlisted messages.
 */
#include <doctest/doctest.h>
#include <zlib.h>

#include "base/Clock.h"
#include "base/Countdown.h"
#include "base/Error.h"
#include "base/Fields.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "controller/ServerController.h"
#include "server/Desk.h"
#include "service/server/EightTrack.h"
#include "service/server/PacketFactory.h"
#include "service/server/TinCan.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "tests/platform/Fakes.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// The length counts the whole frame, its own four bytes included: four for the length, four single
// bytes, then the payload, so an empty payload gives 8. The tests use encoding 1 for plain fields,
// 2 for JSON and 4 for packed fields.
Bytes frame(int protocol, int id, int encoding, const Bytes& payload) {
    BinaryInputStream out;
    out.write(std::uint32_t(8 + payload.size()));
    for (int byte : {protocol, 3, id, encoding}) out.write(std::int8_t(byte));
    out.bytes.insert(out.bytes.end(), payload.begin(), payload.end());
    return out.bytes;
}

Bytes payload(IResponse& message) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    message.fields(out);
    return stream.bytes;
}

// Packs data as the proxy does: in one stream for the whole connection.
struct Packer {
    // Negative window bits make zlib write raw deflate data, without header or checksum.
    Packer() { deflateInit2(&stream, 9, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY); }
    ~Packer() { deflateEnd(&stream); }
    Bytes pack(Bytes bytes, int flush = Z_SYNC_FLUSH) {
        // deflate() is called once, not in a loop, so the buffer must hold the whole result; the
        // extra 1000 bytes are for data that grows when packed.
        Bytes out(bytes.size() + 1000);
        stream.next_in = bytes.data();
        stream.avail_in = unsigned(bytes.size());
        stream.next_out = out.data();
        stream.avail_out = unsigned(out.size());
        deflate(&stream, flush);
        // A sync flush ends with the bytes 00 00 FF FF, which are cut off here. Z_FINISH writes no
        // such marker, so everything stays.
        return Bytes(out.data(), stream.next_out - (flush == Z_SYNC_FLUSH ? 4 : 0));
    }
    z_stream stream{};
};

// Messages that MessageTable doesn't list.
struct ForgottenRequest : IRequest {
    static constexpr int PROTOCOL = 3, HEADER = 8;
};
struct ForgottenResponse : IResponse {
    static constexpr int PROTOCOL = 3, HEADER = 99;
    void fields(Fields&) override {}
};

Bytes docked(const std::string& fleet) {
    StarbaseFleetDockedResponse message;
    message.fleetPersistence = fleet;
    return payload(message);
}

Bytes operator+(Bytes one, const Bytes& other) {
    one.insert(one.end(), other.begin(), other.end());
    return one;
}

struct Owner : Object {
    std::string heard;
    std::function<void()> then;
    void onResponse(const std::shared_ptr<IResponse>& response) {
        heard += std::to_string(response->protocolID) + "/" + std::to_string(response->header);
        if (auto* fleet = dynamic_cast<StarbaseFleetDockedResponse*>(response.get()))
            heard += " " + fleet->fleetPersistence;
        heard += ";";
        // Runs after the entry is complete, so a listener that destroys the connection still
        // leaves its message in the text.
        if (then) then();
    }
    void onConnection(int event) { heard += "connection " + std::to_string(event) + ";"; }
    void onUnknown(const std::string& text) { heard += text + ";"; }
    void listen(FrameReader& reader) {
        reader.onResponse.add(on<&Owner::onResponse>(this));
        reader.onUnknownMessage.add(on<&Owner::onUnknown>(this));
    }
    std::string take() { return std::exchange(heard, ""); }
};

struct Line {
    // The fakes are declared before owner and can, so they exist when those are made and outlive
    // them.
    FakeNetwork network;
    FakePage page;
    ManualClock clock;
    std::shared_ptr<Owner> owner = make<Owner>();
    std::shared_ptr<TinCan> can = make<TinCan>();

    Line() {
        owner->listen(*can);
        can->onConnection.add(on<&Owner::onConnection>(owner.get()));
        page.answers["Castovar.getLoginHostname"] = "login.example";
        can->init("proxy", 20000);
        socket().accept();
        // Drops the "connection 0;" that accepting the socket has just caused.
        owner->take();
    }
    FakeSocket& socket() { return *network.sockets.back(); }
    std::string receive(const Bytes& bytes) {
        socket().receive(bytes);
        return owner->take();
    }
    // Moves the clock first, so that the loop's single turn finds the timers due.
    void pass(double milliseconds) {
        clock.advance(milliseconds);
        Loop::turn();
    }
};

}  // namespace

TEST_CASE("TinCan: frames may come in pieces, together or packed, and ignored ones are unpacked, too") {
    Line line;
    Packer packer;
    const Bytes first = frame(3, 6, 1, docked("one"));
    // All cuts go through the same connection, so bytes left over from one round would spoil the
    // next.
    for (std::size_t cut = 1; cut < first.size(); ++cut) {
        CAPTURE(cut);
        CHECK(line.receive(Bytes(first.begin(), first.begin() + std::ptrdiff_t(cut))).empty());
        CHECK(line.receive(Bytes(first.begin() + std::ptrdiff_t(cut), first.end())) == "3/6 one;");
    }
    TimeSyncResponse sync;
    CHECK(line.receive(first + frame(0, 1, 1, payload(sync)) + first) == "3/6 one;0/1;3/6 one;");

    line.can->protocolListener = 3;
    // Both packed frames come from one stream, and the second may refer back to the identical data
    // in the first. If the ignored frame weren't unpacked, the second couldn't be read.
    Bytes dropped = frame(1, 2, 4, packer.pack(docked("two")));  // a sector update, which the filter ignores
    CHECK(line.receive(dropped + frame(3, 6, 4, packer.pack(docked("two")))) == "3/6 two;");
    line.can->protocolListener = 2;
    CHECK(line.receive(frame(2, 4, 1, {})) == "Unknown Message Received 2, 3, 4;");

    const std::string json = R"({"homeBaseBattle": "b7"})";
    // Protocol 3 gets through although protocolListener is 2 by now, so the filter is more than a
    // comparison of the two numbers.
    CHECK(line.receive(frame(3, 4, 2, Bytes(json.begin(), json.end()))) == "3/4;");
}

TEST_CASE("TinCan: a locked connection keeps all frames until the last lock is released") {
    Line line;
    const Bytes one = frame(3, 6, 1, docked("one"));
    line.can->lockRead(true);
    line.can->lockRead(true);
    CHECK(line.receive(one + one).empty());
    line.can->lockRead(false);
    CHECK(line.owner->take().empty());
    line.can->lockRead(false);
    CHECK(line.owner->take() == "3/6 one;3/6 one;");

    // A listener may lock the connection, which takes effect with the next data, or destroy it.
    line.owner->then = [&] { line.can->lockRead(true); };
    CHECK(line.receive(one + one) == "3/6 one;3/6 one;");
    CHECK(line.receive(one).empty());
    // Replaces the listener before the release, as the old one would lock the connection again.
    // That one has run twice, once for each frame, hence the two releases.
    line.owner->then = [&] { line.can->destroy(); };
    for (int i = 0; i < 2; ++i) line.can->lockRead(false);
    CHECK(line.owner->take() == "3/6 one;");
    CHECK(!line.can->active());
}

TEST_CASE("TinCan: countdowns of a delayed message begin when it arrived") {
    Line line;
    const Bytes one = frame(3, 6, 1, docked("one"));
    // One byte past the head of eight, so the second frame arrives in two parts, 3000 ms apart.
    const auto middle = one.begin() + 9;
    std::vector<double> left;
    line.owner->then = [&] { left.push_back(Countdown(10'000).left()); };
    line.can->lockRead(true);
    line.receive(one + Bytes(one.begin(), middle));
    line.pass(3000);
    line.receive(Bytes(middle, one.end()) + one);
    line.pass(1000);
    line.can->lockRead(false);
    // The lock ends at 4000 ms. The first frame arrived at 0 and has 10,000 - 4000 = 6000 left.
    // The second counts from its first bytes, which also came at 0. The third came at 3000 and has
    // 9000 left.
    CHECK(left == std::vector<double>{6000, 6000, 9000});
    CHECK(Countdown(10'000).left() == 10'000);
    line.receive(one);
    CHECK(left.back() == 10'000);
}

TEST_CASE("TinCan: damaged data ends the connection, not the client") {
    const std::string unpacking = "Failed to uncompress network message", length = "impossible length";
    struct Case {
        const char* what;
        Bytes bytes;
        std::string failure;
    };
    Packer endless;
    Bytes zeros = endless.pack(Bytes(40 << 20));
    Packer ending;
    // Length 7 is less than the head's 8 bytes, and Z_FINISH closes a stream that has to stay open
    // for later frames. The text at the end of each case is only a part of the expected error.
    const Case cases[] = {
        {"a frame shorter than its head", {0, 0, 0, 7, 1, 1, 1}, length},
        {"a frame without end", {0xFF, 0xFF, 0xFF, 0xFF, 1}, length},
        {"no packed data", frame(3, 6, 4, {7, 7, 7}), unpacking},
        {"a stream that ends", frame(3, 6, 4, ending.pack(docked("x"), Z_FINISH)), unpacking},
        {"a small frame that unpacks to forty megabytes", frame(3, 6, 4, zeros), unpacking},
        {"a wrong token", frame(3, 6, 1, {1, 2, 3, 4}), "sequence token"},
        {"an end within", frame(3, 6, 1, {0x3B}), "End of data"},
        {"no JSON", frame(3, 4, 2, {'{'}), "JSON"},
    };
    for (const Case& each : cases) {
        CAPTURE(each.what);
        Line line;
        std::string failure;
        takeErrors([&](const std::string& text) { failure = text; });
        line.socket().receive(each.bytes);
        CHECK(failure.find(each.failure) != std::string::npos);
        CHECK(line.owner->take().empty());  // only the error is reported, no event
        CHECK(!line.can->active());
        CHECK(line.receive(frame(3, 6, 1, docked("late"))).empty());
    }
    // The last handler refers to a string that ended with the loop, so it mustn't stay in place.
    takeErrors(nullptr);
}

TEST_CASE("TinCan: requests are sent as frames, and dropped if too long or without a connection") {
    Line line;
    ClientLoginRequest login;
    login.name = "k";
    login.challengeToken = "t";
    std::vector<std::string> log;
    LogTarget target([&](const LogLine& entry) { log.emplace_back(entry.text); });
    line.can->send(login);
    // A request starts with a two-byte length that counts the whole frame, here 23 bytes. Strings
    // have a two-byte length in front as well: 0, 1, 'k'.
    CHECK(line.socket().sent ==
          Bytes{0, 23, 0, 2, 4, 0x3B, 0x9A, 0xCA, 0, 0, 1, 'k', 0, 1, 't', 0, 0, 0, 1, 0x3B, 0x9A, 0xCA, 1});
    line.socket().sent.clear();
    ProxyReportCrashRequest crash;
    crash.dataStr = std::string(100'000, 'x');
    line.can->send(crash);
    CHECK(line.socket().sent.size() > 65'000);
    line.socket().sent.clear();
    ProxyConnectToBattleRequest large;
    // Two length bytes reach up to 65,535, which 65,530 characters exceed together with the head
    // and the string's own length. The crash report above goes out in spite of its 100,000
    // characters.
    large.key = std::string(65'530, 'x');
    line.can->send(large);
    line.socket().lose();
    line.can->send(login);
    CHECK(line.socket().sent.empty());
    CHECK(line.owner->take() == "connection 1;");
    CHECK(log.front() == "Message 0, 2 is too long to be sent");
    CHECK(log.back() == "Cannot send message, not connected to server!");
}

TEST_CASE("TinCan: a lost connection is reported once and opened again after 1, 2, 4, then every 5 seconds") {
    Line line;
    line.receive(frame(3, 6, 1, docked("old")));
    line.socket().fail("reset");
    CHECK(line.owner->take() == "connection 2;");
    CHECK(line.network.transfers.back()->request.url == "https://login.example/Failed-to-connect-to-proxy-ioerror-");
    std::size_t attempts = line.network.sockets.size();
    // The pauses double up to a limit: 1000, 2000, 4000, then 5000 instead of 8000. One
    // millisecond before the end of each there must be no new socket yet.
    for (double pause : {1000, 2000, 4000, 5000, 5000, 5000, 5000}) {
        CAPTURE(pause);
        line.pass(pause - 1);
        CHECK(line.network.sockets.size() == attempts);
        line.pass(1);
        CHECK(line.network.sockets.size() == ++attempts);
        if (attempts % 2) line.socket().accept();  // a connection counts only once it has received data
        line.owner->take();
        line.socket().fail("refused");
        CHECK(line.owner->take().empty());
    }
    line.pass(5000);
    line.socket().accept();
    CHECK(line.owner->take() == "connection 0;");
    CHECK(line.receive(frame(3, 6, 1, docked("new"))) == "3/6 new;");
    line.can->destroy();
    line.pass(100'000);
    CHECK(line.network.sockets.size() == attempts + 1);

    auto developer = make<TinCan>();
    developer->init("proxy", 20018, true);
    double pause = 1000;
    // Every other attempt returns to the given port, and those between take turns with the next
    // two ports.
    for (int port : {20018, 20019, 20018, 20020, 20018, 20019}) {
        CHECK(line.socket().port == port);
        line.socket().fail("refused");
        attempts = line.network.sockets.size();
        line.pass(pause - 1);
        CHECK(line.network.sockets.size() == attempts);
        line.pass(1);
        pause = std::min(pause * 2, 5000.0);
    }
}

TEST_CASE("EightTrack: one call dispatches all messages of a recording, at each viewing") {
    Packer packer;
    Bytes bytes;
    for (const char* fleet : {"a", "b", "c"})
        bytes = bytes + frame(3, 6, 4, packer.pack(docked(fleet))) + frame(3, 6, 1, docked("plain"));
    // Each viewing starts with a new track over the same bytes, so unpacking must begin afresh at
    // the first frame.
    auto viewing = [&](std::size_t length) {
        auto owner = make<Owner>();
        auto track = make<EightTrack>();
        owner->listen(*track);
        track->init(std::make_shared<std::string>(bytes.begin(), bytes.begin() + std::ptrdiff_t(length)));
        track->onReceive();
        return owner->take();
    };
    const std::string all = "3/6 a;3/6 plain;3/6 b;3/6 plain;3/6 c;3/6 plain;";
    CHECK(viewing(bytes.size()) == all);
    // The last frame is incomplete, and left out.
    CHECK(viewing(bytes.size() - 1) == all.substr(0, all.rfind("3/6 plain;")));
    CHECK(viewing(0).empty());
}

TEST_CASE("PacketFactory: makes messages by protocol and id, and knows the important ones") {
    CHECK(!PacketFactory::getRequest(3, 8));
    auto settings = PacketFactory::getRequest(3, 9);
    CHECK(settings->protocolID == 3);
    CHECK(settings->header == 9);
    for (auto [protocol, id] : {std::pair(1, 1), std::pair(0, 7), std::pair(5, 3)})
        CHECK(PacketFactory::isImportant(protocol, id));
    for (auto [protocol, id] : {std::pair(1, 2), std::pair(2, 7), std::pair(-3, 2)})
        CHECK(!PacketFactory::isImportant(protocol, id));
}

TEST_CASE("PacketFactory: a message that it doesn't know can't get a receiver") {
    struct Part : Object {
        void answer(Account&, ForgottenRequest&) {}
        void hear(ForgottenResponse&) {}
    } part;
    Desk desk;
    // The error comes when the receiver is registered, before any message arrives, and names the
    // section of the table that lacks the entry.
    CHECK_THROWS_WITH(desk.take(&part, &Part::answer), doctest::Contains("OUTGOING in MessageTable.cpp"));
    ServerController server;
    CHECK_THROWS_WITH(server.receive<ForgottenResponse>(on<&Part::hear>(&part)),
                      doctest::Contains("INCOMING in MessageTable.cpp"));
}
