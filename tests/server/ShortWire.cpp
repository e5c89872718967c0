/*
 * Connects a client with a server in the same process by a pair of End sockets, which pass bytes
 * and closings to each other as tasks of the loop. Only the port decides: another port, or a door
 * that is gone, leads to the real network.
 */
#include "tests/server/ShortWire.h"

#include "base/Loop.h"

namespace {

class End : public Socket {
public:
    ~End() override { close(); }
    bool connected() const override { return _open; }
    void send(std::vector<std::uint8_t> bytes) override {
        if (!_open) return;
        // A task instead of a direct call, so the receiver never runs inside the sender's
        // function. The peer may be gone by then.
        Loop::post([other = _other, bytes = std::move(bytes)] {
            if (auto end = other.lock(); end && end->_open) end->onData.dispatch(bytes);
        });
    }
    void close() override {
        // The flag falls before the notice goes out, so a second close does nothing.
        if (!std::exchange(_open, false)) return;
        Loop::post([other = _other] {
            auto end = other.lock();
            if (end && std::exchange(end->_open, false)) end->onClose.dispatch();
        });
    }
    static void join(const std::shared_ptr<End>& one, const std::shared_ptr<End>& other) {
        one->_other = other;
        other->_other = one;
        one->_open = other->_open = true;
    }

private:
    std::weak_ptr<End> _other;
    bool _open = false;
};

}  // namespace

std::shared_ptr<Socket> ShortWire::connect(const std::string& host, int port) {
    auto door = _door.lock();
    if (!door || door->port != port) return _real.connect(host, port);
    auto client = make<End>();
    Loop::post([waiting = std::weak_ptr(client), way = _door] {
        auto visitor = waiting.lock();
        auto open = way.lock();
        if (!visitor || !open) return;
        auto server = make<End>();
        End::join(visitor, server);
        open->onVisitor.dispatch(server);
        visitor->onConnect.dispatch();
    });
    return client;
}
