#pragma once

// Gives a message class its place in the message table. One class may stand for several incoming ids, and then carries
// the id that came.
//     struct SectorOrderRequest : Message<IRequest, ProtocolEnum::SECTOR_CLIENT, RequestEnum::SECTOR_ISSUE_ORDER> {…};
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
