#pragma once
#include <memory>
#include <span>

class IRequest;
class IResponse;

// Which class stands for which pair of protocol and message id. Pairs that are not listed have none.
template <class Interface>
struct MessageEntry {
    int protocolID;
    int header;
    std::shared_ptr<Interface> (*make)();
};

std::span<const MessageEntry<IRequest>> outgoingMessages();
std::span<const MessageEntry<IResponse>> incomingMessages();
