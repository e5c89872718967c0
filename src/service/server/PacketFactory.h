#pragma once
#include <memory>

class BinaryInputStream;
class IRequest;
class IResponse;

// Makes messages by protocol and id; none for a pair that has no class.
struct PacketFactory {
    // Read from what is left of the stream, as an EncodingEnum says.
    static std::shared_ptr<IResponse> getResponse(BinaryInputStream& stream, int protocol, int id, int encoding);
    static std::shared_ptr<IRequest> getRequest(int protocol, int id);

    // Passes the protocol filter in every state of the game.
    static bool isImportant(int protocol, int id);
};
