#pragma once
#include "base/TcpSocket.h"
#include "platform/Network.h"

// While it exists, clients are connected directly to a server in the same process. With real sockets a test would
// mostly wait for threads.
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
