#pragma once
#include <doctest/doctest.h>

#include "base/Fields.h"
#include "controller/ServerController.h"
#include "enum/server/EncodingEnum.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"
#include "tests/platform/Fakes.h"

// Fakes the connections to the server. Files are loaded from the disk if the test has set `folder`. Otherwise no load
// is answered, and a test that waits for all pictures would never end.
struct ProxyNetwork : FakeNetwork {
    explicit ProxyNetwork(Network& disk = ::network()) : disk(disk) {}
    ~ProxyNetwork() override { disk.folder = "."; }
    std::shared_ptr<Transfer> load(HttpRequest request) override {
        if (folder == ".") return FakeNetwork::load(std::move(request));
        disk.folder = folder;
        return disk.load(std::move(request));
    }
    Network& disk;
};

inline std::vector<std::uint8_t> frameOf(IResponse& message) {
    constexpr std::size_t HEAD = 8;
    BinaryInputStream payload;
    Fields out = Fields::writing(payload);
    message.fields(out);
    BinaryInputStream frame;
    frame.write(std::uint32_t(HEAD + payload.bytes.size()));
    for (int byte : {message.protocolID, 3, message.header, EncodingEnum::BINARY}) frame.write(std::int8_t(byte));
    frame.bytes.insert(frame.bytes.end(), payload.bytes.begin(), payload.bytes.end());
    return frame.bytes;
}

// The server's side of the client's connection.
struct Proxy {
    void connect(Context& context) {
        context.get<ServerController>().connect("proxy", 1, false);
        network.sockets[0]->accept();
    }
    // Removes and returns the oldest request, which must be of this type.
    template <class Request>
    std::shared_ptr<Request> take() {
        constexpr std::size_t HEAD = 2;
        auto& sent = network.sockets[0]->sent;
        REQUIRE(sent.size() > HEAD);
        auto end = sent.begin() + (sent[0] << 8 | sent[1]);
        BinaryInputStream stream;
        stream.bytes.assign(sent.begin() + HEAD, end);
        sent.erase(sent.begin(), end);
        Fields in = Fields::reading(stream);
        auto request = make<Request>();
        static_cast<IRequest&>(*request).message(in);
        CHECK(request->protocolID == Request::PROTOCOL);
        CHECK(request->header == Request::HEADER);
        return request;
    }
    bool quiet() const { return network.sockets[0]->sent.empty(); }
    // Whether the oldest request is of this type.
    template <class Request>
    bool hears() const {
        const auto& sent = network.sockets[0]->sent;
        return !quiet() && sent[2] == Request::PROTOCOL && sent[4] == Request::HEADER;
    }
    void skip() {  // drops the oldest request
        auto& sent = network.sockets[0]->sent;
        sent.erase(sent.begin(), sent.begin() + (sent[0] << 8 | sent[1]));
    }
    // Removes and returns the oldest request of this type, and drops those before it. Null if there is none.
    template <class Request>
    std::shared_ptr<Request> next() {
        for (; !quiet(); skip())
            if (hears<Request>()) return take<Request>();
        return nullptr;
    }

    void tell(IResponse& message) { network.sockets[0]->receive(frameOf(message)); }
    void tell(IResponse&& message) { tell(message); }

    ProxyNetwork network;
};
