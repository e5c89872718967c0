#pragma once
#include <functional>
#include <map>

#include "base/Error.h"
#include "server/Account.h"
#include "service/server/IRequest.h"
#include "service/server/PacketFactory.h"

// Passes each request to the part of the server that answers it. A kind of request can have one receiver only. Parts
// register their functions in the constructor:
//     desk.take(this, &Buildings::upgrade);
class Desk {
public:
    template <class Part, class Request>
    void take(Part* part, void (Part::*answer)(Account&, Request&)) {
        auto receiver = [part, answer](Account& captain, IRequest& request) {
            (part->*answer)(captain, static_cast<Request&>(request));
        };
        const std::string kind =
            "Request " + std::to_string(Request::HEADER) + " of protocol " + std::to_string(Request::PROTOCOL);
        if (!PacketFactory::getRequest(Request::PROTOCOL, Request::HEADER))
            throw Error(UNLISTED, kind + " would end the connection: add its class to OUTGOING in MessageTable.cpp");
        if (!_receivers.try_emplace({Request::PROTOCOL, Request::HEADER}, receiver).second)
            throw Error(TAKEN, kind + " is answered by two parts");
    }

    // Returns false if no part takes this kind of request.
    bool answer(Account& captain, IRequest& request) const {
        auto receiver = _receivers.find({request.protocolID, request.header});
        if (receiver == _receivers.end()) return false;
        receiver->second(captain, request);
        return true;
    }

private:
    static constexpr int TAKEN = 8007, UNLISTED = 8008;
    std::map<std::pair<int, int>, std::function<void(Account&, IRequest&)>> _receivers;
};
