/*
 * Lets a test play the server, the web page and the sound device for the client. The fakes keep
 * what the client asks for in public fields, which the test reads. The network answers only when
 * the test calls methods such as accept(), receive() or answer(), so the test decides when the
 * client's listeners are called.
 */
#pragma once
#include <map>

#include "platform/HostPage.h"
#include "platform/Network.h"
#include "platform/Sound.h"

// Replacements for network, page and sound. The client uses the FakeNetwork and the FakePage as long as they exist.

struct FakeSocket : Socket {
    std::string host;
    int port = 0;
    bool open = false;
    // Bytes of all send() calls in a row, without marks between the calls.
    std::vector<std::uint8_t> sent;

    bool connected() const override { return open; }
    void send(std::vector<std::uint8_t> bytes) override { sent.insert(sent.end(), bytes.begin(), bytes.end()); }
    // Closing from the client's side dispatches no onClose; lose() is for a connection that the
    // other side ends.
    void close() override { open = false; }

    // The socket counts as open before the listeners are called, so they find connected() true.
    void accept() {
        open = true;
        onConnect.dispatch();
    }
    void receive(const std::vector<std::uint8_t>& bytes) { onData.dispatch(bytes); }
    void lose() {
        open = false;
        onClose.dispatch();
    }
    void fail(const std::string& error) {
        open = false;
        onError.dispatch(error);
    }
};

struct FakeTransfer : Transfer {
    HttpRequest request;
    bool cancelled = false;
    // Only noted: answer() still dispatches afterwards.
    void cancel() override { cancelled = true; }

    // Status and body are set before the events that report them. Codes from 1 to 399 complete the
    // transfer, and 400 or more fail. Code 0 means that no response came: there is an error, but
    // no onStatus.
    void answer(const std::string& text, int code = 200) {
        constexpr int FIRST_ERROR = 400;
        status = code;
        if (code) onStatus.dispatch();
        body = text;
        code&& code < FIRST_ERROR ? onComplete.dispatch() : onError.dispatch("HTTP status " + std::to_string(code));
    }
};

struct FakeNetwork : Network {
    std::vector<std::shared_ptr<FakeSocket>> sockets;
    std::vector<std::shared_ptr<FakeTransfer>> transfers;

    std::shared_ptr<Socket> connect(const std::string& host, int port) override {
        sockets.push_back(make<FakeSocket>());
        sockets.back()->host = host;
        sockets.back()->port = port;
        return sockets.back();
    }
    std::shared_ptr<Transfer> load(HttpRequest request) override {
        transfers.push_back(make<FakeTransfer>());
        transfers.back()->request = std::move(request);
        return transfers.back();
    }
};

struct FakePage : HostPage {
    Value given;  // result of parameters()
    std::map<std::string, Value> answers;
    std::vector<std::string> calls;  // the function and its arguments as JSON
    std::vector<std::string> links;
    std::map<std::string, Function> callbacks;

    bool available() const override { return true; }
    Value parameters() const override { return given; }
    Value call(const std::string& function, const Value::List& arguments) override {
        calls.push_back(function + Value(arguments).json());
        auto answer = answers.find(function);
        // A function without an entry gets an empty Value, and its call is recorded all the same.
        return answer == answers.end() ? Value() : answer->second;
    }
    void addCallback(const std::string& name, Function function) override { callbacks[name] = std::move(function); }
    bool openLink(const std::string& url) override {
        links.push_back(url);
        return true;
    }
};

struct FakeChannel : SoundChannel {
    double start = 0;
    int loops = 0;
    double volume = 0;
    double at = 0;
    bool stopped = false;

    double position() const override { return at; }
    void setVolume(double newVolume) override { volume = newVolume; }
    void stop() override { stopped = true; }
};

struct FakeSound : Sound {
    // Shared by all sounds, so a test that sets it to false has to set it back.
    static inline bool hasDevice = true;
    std::vector<std::shared_ptr<FakeChannel>> played;

    std::shared_ptr<SoundChannel> play(double start, int loops, double volume) override {
        if (!hasDevice) return nullptr;
        auto channel = make<FakeChannel>();
        // The position begins at the start time and moves only when the test changes `at`.
        channel->start = channel->at = start;
        channel->loops = loops;
        channel->volume = volume;
        played.push_back(channel);
        return channel;
    }
};
