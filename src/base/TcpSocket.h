#pragma once
#include "base/Socket.h"

// Opens a connection. All sockets share one thread, which reads new data only after the client has handled the last.
std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port);

// Lets a server accept connections from this computer. The door accepts the next connection after the listeners of
// onVisitor have run.
class Door : public Object {
public:
    int port = 0;
    Signal<const std::shared_ptr<Socket>&> onVisitor;
};

// Listens on the wanted port, or on any free one for 0. Throws if the port can't be used.
std::shared_ptr<Door> openTcpDoor(int wanted);
