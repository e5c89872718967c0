#pragma once
#include <memory>

class BinaryInputStream;
class IRequest;
class IResponse;

// Creates messages by protocol and id. Returns null if there is no class for them.
struct PacketFactory {
    // Decodes the rest of the stream. `encoding` is an EncodingEnum.
    static std::shared_ptr<IResponse> getResponse(BinaryInputStream& stream, int protocol, int id, int encoding);
    static std::shared_ptr<IResponse> getResponse(int protocol, int id);
    static std::shared_ptr<IRequest> getRequest(int protocol, int id);

    // Whether the message is decoded in every state of the game, whatever the protocol filter.
    static bool isImportant(int protocol, int id);
};
