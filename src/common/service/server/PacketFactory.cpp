/*
 * Creates message objects from protocol and id, and decodes responses into them. Both directions
 * go through create(), which searches an index built from the tables in MessageTable.cpp.
 * FrameReader asks isImportant() before it decodes a message that its protocol filter would drop.
 */
#include "service/server/PacketFactory.h"

#include <map>

#include "base/Fields.h"
#include "enum/server/EncodingEnum.h"
#include "enum/server/ProtocolEnum.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"
#include "service/server/MessageTable.h"

namespace {

template <class Interface>
std::shared_ptr<Interface> create(std::span<const MessageEntry<Interface>> entries, int protocol, int id) {
    using Makers = std::map<std::pair<int, int>, decltype(entries[0].make)>;
    // Built once for each Interface, from the entries of the first call; later calls use the same
    // index whatever they pass.
    static const Makers makers = [&] {
        Makers all;
        for (auto& entry : entries) all[{entry.protocolID, entry.header}] = entry.make;
        return all;
    }();
    auto found = makers.find({protocol, id});
    if (found == makers.end()) return nullptr;
    auto message = found->second();
    // Replaces the ids from the constructor, which knows only one header: a BattleDataResponse
    // created for BATTLE_UPDATE must carry that id.
    message->protocolID = protocol;
    message->header = id;
    return message;
}

}  // namespace

std::shared_ptr<IResponse> PacketFactory::getResponse(BinaryInputStream& stream, int protocol, int id, int encoding) {
    auto response = getResponse(protocol, id);
    if (!response) return nullptr;
    if (encoding == EncodingEnum::BINARY) {
        Fields in = Fields::reading(stream);
        response->fields(in);
    } else if (encoding == EncodingEnum::JSON) {
        Fields in = Fields::json(Value::parse(stream.readUTFBytes(stream.bytesAvailable())));
        response->fields(in);
    }
    return response;
}

std::shared_ptr<IResponse> PacketFactory::getResponse(int protocol, int id) {
    return create(incomingMessages(), protocol, id);
}

std::shared_ptr<IRequest> PacketFactory::getRequest(int protocol, int id) {
    return create(outgoingMessages(), protocol, id);
}

bool PacketFactory::isImportant(int protocol, int id) {
    constexpr int BASELINE = 1;
    // The id counts under every protocol, and the last comparison relies on the numeric order of
    // ProtocolEnum.
    return protocol == ProtocolEnum::PROXY_CLIENT || id == BASELINE || protocol > ProtocolEnum::BATTLE_CLIENT;
}
