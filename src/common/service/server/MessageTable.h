#pragma once
#include <memory>
#include <span>

class IRequest;
class IResponse;

// Maps protocol and message id to a class. Ids without a class aren't listed.
template <class Interface>
struct MessageEntry {
    int protocolID;
    int header;
    std::shared_ptr<Interface> (*make)();
};

std::span<const MessageEntry<IRequest>> outgoingMessages();
std::span<const MessageEntry<IResponse>> incomingMessages();
