#pragma once
#include "platform/TcpSocket.h"

// While it lives, who connects to that door stands before it at once: with real sockets between two ends in one
// process, a test does little but wait for threads.
class ShortWire : public Network {
public:
    explicit ShortWire(Network& real = network()) : _real(real) {}
    void leadTo(const std::shared_ptr<Door>& door) { _door = door; }

    std::shared_ptr<Socket> connect(const std::string& host, int port) override;
    std::shared_ptr<Transfer> load(HttpRequest request) override { return _real.load(std::move(request)); }

private:
    Network& _real;
    std::weak_ptr<Door> _door;
};
