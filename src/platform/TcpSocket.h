#pragma once
#include "platform/Network.h"

// The real socket. It reads on a thread of its own, and no faster than the client takes what has come.
std::shared_ptr<Socket> openTcpSocket(const std::string& host, int port);

// For a server: lets others of this machine in, each when the one before has been welcomed.
class Door : public Object {
public:
    int port = 0;
    Signal<const std::shared_ptr<Socket>&> onVisitor;
};

// On the wanted port, or on any free one for 0. Throws when it is taken.
std::shared_ptr<Door> openTcpDoor(int wanted);
