#pragma once
#include <functional>
#include <map>

#include "server/Account.h"
#include "service/server/IRequest.h"

// Who answers which request: desk.take(this, &Yard::upgrade).
class Desk {
public:
    template <class Part, class Request>
    void take(Part* part, void (Part::*answer)(Account&, Request&)) {
        _receivers[{Request::PROTOCOL, Request::HEADER}] = [part, answer](Account& captain, IRequest& request) {
            (part->*answer)(captain, static_cast<Request&>(request));
        };
    }

    // False when nobody does.
    bool answer(Account& captain, IRequest& request) const {
        auto receiver = _receivers.find({request.protocolID, request.header});
        if (receiver == _receivers.end()) return false;
        receiver->second(captain, request);
        return true;
    }

private:
    std::map<std::pair<int, int>, std::function<void(Account&, IRequest&)>> _receivers;
};
