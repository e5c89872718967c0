/*
 * Runs sockets, HTTP requests and file reads of the network layer against a server inside the test
 * program. A test starts a connection or transfer, attaches a SignalLog, and lets runUntil work
 * until a condition holds, such as a final signal in the log; then it compares signals, data and
 * what the server received. The log is attached after the call that starts the work, so a signal
 * sent within that call would be missed. Name lookups go through a getaddrinfo defined here, which
 * lets names under "test" fail or hang without a name server.
 */
#include <dlfcn.h>
#include <doctest/doctest.h>
#include <netdb.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>

#include "platform/Network.h"
#include "tests/platform/TestServer.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// Records the signals of a socket or a transfer in their order.
struct SignalLog : Object {
    // Signals are joined with a space after each, so a whole course can be compared as one string,
    // such as "connected closed ". An error ends with its message and has no space after it.
    std::string heard;
    // The pieces are joined, because a stream may split the data at any byte.
    std::string data;
    void onConnect() { heard += "connected "; }
    void onData(const Bytes& bytes) { data.append(bytes.begin(), bytes.end()); }
    void onClose() { heard += "closed "; }
    void onStatus() { heard += "status "; }
    void onComplete() { heard += "complete "; }
    void onError(const std::string& error) { heard += "error: " + error; }

    void watch(Socket& socket) {
        socket.onConnect.add(on<&SignalLog::onConnect>(this));
        socket.onData.add(on<&SignalLog::onData>(this));
        socket.onClose.add(on<&SignalLog::onClose>(this));
        socket.onError.add(on<&SignalLog::onError>(this));
    }
    void watch(Transfer& transfer) {
        transfer.onStatus.add(on<&SignalLog::onStatus>(this));
        transfer.onComplete.add(on<&SignalLog::onComplete>(this));
        transfer.onError.add(on<&SignalLog::onError>(this));
    }
    // True once a final signal has come. find() gives a huge number if "error" is absent; after
    // "status " it stands at 7 and after "connected " at 10, so a limit of 99 tells the two apart.
    bool over() const { return heard.ends_with("closed ") || heard.ends_with("complete ") || heard.find("error") < 99; }
};

// Loads the request and returns once it has completed or failed, so that the caller can read
// status and body. The log must be empty when it is passed in.
std::shared_ptr<Transfer> finish(HttpRequest request, SignalLog& signals) {
    auto transfer = network().load(std::move(request));
    CHECK(signals.heard.empty());  // no signal is sent within the call
    signals.watch(*transfer);
    runUntil([&] { return signals.over(); });
    return transfer;
}

// Atomic, as the threads stuck in a lookup raise it while the test's own thread reads it.
std::atomic<int> pendingLookups = 0;

}  // namespace

// Replaces the system's function for all libraries: the lookup of "pending.test" never ends, as if no name server
// answered, and no other name under "test" exists.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // The name may be null by the function's contract, and a string_view must not be made from a
    // null pointer.
    const std::string_view host = name ? name : "";
    // The count rises once per call, in the loop's first part. pause() returns after a handled
    // signal, so it is called again and the thread stays here.
    if (host == "pending.test")
        for (++pendingLookups;;) ::pause();
    if (host.ends_with(".test")) return EAI_NONAME;
    // RTLD_NEXT skips this definition and finds the system's; a plain lookup by name could return
    // this function and recurse without end.
    static const auto original = reinterpret_cast<decltype(&::getaddrinfo)>(::dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(name, service, hints, found);
}

TEST_CASE("socket: all data arrives before the end, and close() sends no signal") {
    const std::string large(300'000, 'x');
    std::string received;
    TestServer server([&](TestServer::Peer& peer) {
        received = peer.read(5);
        peer.write(large + "end");
    });
    auto signals = make<SignalLog>();
    auto socket = network().connect("127.0.0.1", server.port);
    signals->watch(*socket);
    CHECK(!socket->connected());
    runUntil([&] { return socket->connected(); });
    // Two sends make up the five bytes for which the server waits. "hello" arrives only if their
    // order is kept.
    socket->send({'h', 'e'});
    socket->send({'l', 'l', 'o'});
    runUntil([&] { return signals->over(); });
    CHECK(signals->heard == "connected closed ");
    CHECK(signals->data == large + "end");
    CHECK(received == "hello");
    CHECK(!socket->connected());

    // The next socket uses the same log, and the comparison at the end is with the whole string.
    signals->heard.clear();
    socket = network().connect("127.0.0.1", server.port);
    signals->watch(*socket);
    runUntil([&] { return socket->connected(); });
    socket->close();
    // Waiting for this refusal gives a wrong "closed " of the first socket time to show up in its
    // log.
    auto last = network().connect("127.0.0.1", 1);  // no server listens on this port
    auto other = make<SignalLog>();
    other->watch(*last);
    runUntil([&] { return other->over(); });
    CHECK(other->heard == "error: Connection refused");
    CHECK(signals->heard == "connected ");
}

TEST_CASE("socket: the connection ends if the peer never reads, before unsent data fills the memory") {
    std::promise<void> over;
    // The handler blocks on the promise, so the peer neither reads nor hangs up while the client
    // sends.
    TestServer server([&](TestServer::Peer&) { over.get_future().wait(); });
    auto signals = make<SignalLog>();
    auto socket = network().connect("127.0.0.1", server.port);
    signals->watch(*socket);
    runUntil([&] { return socket->connected(); });
    // Queues 40 MiB with no runUntil in between. What the system's buffers don't take has to wait
    // in this process, and the socket must give up instead of keeping it.
    for (int megabyte = 0; megabyte < 40; ++megabyte) socket->send(Bytes(1 << 20));
    runUntil([&] { return signals->over(); });
    CHECK(signals->heard == "connected error: No buffer space available");
    over.set_value();
}

TEST_CASE("requests: fields are sent escaped, and status and body arrive, also for errors") {
    std::string request;
    std::string reply;
    // The handler uses both strings by reference, so the reply has to be set before a request is
    // started.
    TestServer server([&](TestServer::Peer& peer) {
        request = peer.readRequest();
        peer.write(reply);
    });
    auto get = make<SignalLog>();
    reply = answer("200 OK", "{}");
    auto transfer = finish({.url = server.address() + "/a b\\c", .fields = {{"id", "7&8"}, {"name", "Ä"}}}, *get);
    CHECK(get->heard == "status complete ");
    CHECK(transfer->body == "{}");
    CHECK(transfer->status == 200);
    // The space becomes %20 and the backslash a slash. In the values, "&" is escaped so that it
    // doesn't start a new field, and "Ä" is sent as its two UTF-8 bytes, C3 84.
    CHECK(request.starts_with("GET /a%20b/c?id=7%268&name=%C3%84 HTTP/1.1\r\n"));

    auto form = make<SignalLog>();
    reply = answer("503 Down", "castovar maintenance");
    // With post set, the fields go into the body and not into the address; an empty value keeps
    // its "=".
    transfer = finish({.url = server.address() + "/login", .post = true, .fields = {{"a", "1"}, {"b", ""}}}, *form);
    CHECK(form->heard == "status error: HTTP status 503");
    CHECK(transfer->status == 503);
    CHECK(transfer->body == "castovar maintenance");
    CHECK(request.starts_with("POST /login HTTP/1.1\r\n"));
    CHECK(request.ends_with("\r\n\r\na=1&b="));

    auto raw = make<SignalLog>();
    // Announces ten bytes and sends four, so the transfer must fail although the status was 200.
    reply = "HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf";
    transfer = finish({.url = server.address(), .post = true, .body = "token"}, *raw);
    CHECK(raw->heard.starts_with("status error: "));
    CHECK(request.ends_with("\r\n\r\ntoken"));

    reply = answer("200 OK", "");  // also for the cancelled request, which may still reach the server
    auto cancelled = make<SignalLog>();
    transfer = network().load({.url = server.address()});
    cancelled->watch(*transfer);
    transfer->cancel();
    auto after = make<SignalLog>();
    // A second request runs to its end, which leaves time for a signal of the cancelled one to
    // appear.
    finish({.url = server.address()}, *after);
    CHECK(after->heard == "status complete ");
    CHECK(cancelled->heard.empty());
}

TEST_CASE("requests: this machine is reached directly, other hosts through the environment's proxy") {
    std::string request;
    TestServer server([&](TestServer::Peer& peer) {
        request = peer.readRequest();
        peer.write(answer("200 OK", ""));
    });
    const std::string port = ":" + std::to_string(server.port);
    const std::pair<const char*, std::string> environment[] = {
        {"http_proxy", server.address()}, {"all_proxy", server.address()}, {"no_proxy", "excepted.test"}};
    for (const auto& [name, value] : environment) ::setenv(name, value.c_str(), 1);
    // An empty second value means that the server got no request: the client went straight to the
    // host, where it found no answer. Through the proxy, the full address would have been seen.
    for (const auto& [url, asked] : {std::pair{"http://127.0.0.1" + port + "/a", "GET /a "},
                                     {"http://127.9.9.9" + port + "/a", ""},
                                     {"http://localhost" + port + "/a", "GET /a "},
                                     {"http://[::1]" + port + "/a", ""},
                                     {"http://excepted.test/a", ""},
                                     {"http://castovar.test/a", "GET http://castovar.test/a "}}) {
        CAPTURE(url);
        // Otherwise a case that doesn't reach the server would be compared with the request of the
        // case before.
        request.clear();
        auto signals = make<SignalLog>();
        finish({.url = url}, *signals);
        CHECK(request.substr(0, request.find("HTTP")) == std::string(asked));
    }
    for (const auto& [name, value] : environment) ::unsetenv(name);
}

// Skipped in a normal run, as its stuck threads would stay in the program. The next test runs it
// in a process of its own.
TEST_CASE("name lookups: a program that ends while some are pending" * doctest::skip()) {
    auto socket = network().connect("pending.test", 1);
    auto transfer = network().load({.url = "http://pending.test"});
    // One lookup belongs to the socket and one to the transfer. Both must hang before the third
    // request can prove anything.
    runUntil([] { return pendingLookups == 2; });
    transfer->cancel();
    TestServer server([](TestServer::Peer& peer) { peer.write(answer("200 OK", "")); });
    auto signals = make<SignalLog>();
    finish({.url = server.address()}, *signals);
    CHECK(signals->heard == "status complete ");
}

TEST_CASE("name lookups: pending ones delay neither other requests nor the program's end") {
    // The child becomes a new run of this program, limited to the test above, with --no-skip to
    // lift its mark. The kernel kills it if the parent dies, and _exit(1) is reached only if the
    // start fails.
    const pid_t process = ::fork();
    if (process == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        ::execl("/proc/self/exe", "castovar-tests", "--test-case=name lookups: a program that ends*", "--no-skip",
                nullptr);
        ::_exit(1);
    }
    int status = -1;
    // WNOHANG makes this a poll, so that runUntil stays in control. A status of 0 means a normal
    // exit with code 0, thus no failed check and no death by a signal.
    runUntil([&] { return ::waitpid(process, &status, WNOHANG) == process; });
    CHECK(status == 0);
}

TEST_CASE("files: only those of the client's folder are read") {
    auto folder = std::filesystem::temp_directory_path() / "castovar-files";
    std::filesystem::create_directories(folder / "data");
    std::ofstream(folder / "data/Lists One.txt") << "text";
    // The folder belongs to the shared network object, so the old value is kept and put back at
    // the end.
    std::string before = std::exchange(network().folder, folder);
    auto found = make<SignalLog>();
    // The backslash counts as a slash, and the part from "?" on is not taken as part of the file's
    // name.
    CHECK(finish({.url = "data\\Lists One.txt?p=7"}, *found)->body == "text");
    CHECK(found->heard == "complete ");
    // A missing file, a folder, a way out through "..", an absolute path and a file address must
    // all fail alike, with an error and no body.
    for (const char* url :
         {"data/none.txt", "data", "../../../etc/hostname", "/etc/hostname", "file:///etc/hostname"}) {
        auto missing = make<SignalLog>();
        CAPTURE(url);
        CHECK(finish({.url = url}, *missing)->body.empty());
        CHECK(missing->heard.starts_with("error: "));
    }
    network().folder = before;
    std::filesystem::remove_all(folder);
}
