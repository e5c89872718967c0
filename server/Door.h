#pragma once
#include <thread>

#include "platform/Network.h"

// Lets clients of this machine in, on a port of its own.
class Door : public Object {
public:
    // On the wanted port, or on any free one for 0. Throws when it is taken.
    explicit Door(int wanted);
    ~Door() override;

    int port = 0;
    Signal<const std::shared_ptr<Socket>&> onVisitor;

private:
    int _file;
    std::thread _thread;
};
