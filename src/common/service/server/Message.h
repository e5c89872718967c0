#pragma once

// Sets the protocol and id of a message class. A class for several incoming ids stores the id that arrived in `header`.
// Example:
//
//   struct SectorOrderRequest : Message<IRequest, ProtocolEnum::SECTOR_CLIENT, RequestEnum::SECTOR_ISSUE_ORDER> {…};
template <class Interface, int PROTOCOL_ID, int HEADER_ID>
class Message : public Interface {
public:
    static constexpr int PROTOCOL = PROTOCOL_ID;
    static constexpr int HEADER = HEADER_ID;

    Message() {
        this->protocolID = PROTOCOL;
        this->header = HEADER;
    }
};
