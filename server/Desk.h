#pragma once
#include <functional>
#include <map>

#include "base/Error.h"
#include "server/Account.h"
#include "service/server/IRequest.h"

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
        if (!_receivers.try_emplace({Request::PROTOCOL, Request::HEADER}, receiver).second)
            throw Error(TAKEN, "Two parts answer request " + std::to_string(Request::HEADER) + " of protocol " +
                                   std::to_string(Request::PROTOCOL));
    }

    // Returns false if no part takes this kind of request.
    bool answer(Account& captain, IRequest& request) const {
        auto receiver = _receivers.find({request.protocolID, request.header});
        if (receiver == _receivers.end()) return false;
        receiver->second(captain, request);
        return true;
    }

private:
    static constexpr int TAKEN = 8007;
    std::map<std::pair<int, int>, std::function<void(Account&, IRequest&)>> _receivers;
};
