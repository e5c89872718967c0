#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Signal.h"

// A TCP connection. Its signals are sent in later turns of the Loop, never within a call. A socket that nobody holds
// any more is closed without a signal.
class Socket : public Object {
public:
    virtual bool connected() const = 0;
    virtual void send(std::vector<std::uint8_t> bytes) = 0;
    virtual void close() = 0;  // sends no signal

    Signal<> onConnect;
    Signal<const std::vector<std::uint8_t>&> onData;
    Signal<> onClose;                    // the other side has closed the connection; sent after its last data
    Signal<const std::string&> onError;  // the reason why the connection broke or couldn't be opened
};
