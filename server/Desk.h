#pragma once
#include <functional>
#include <map>

#include "server/Captain.h"
#include "service/server/IRequest.h"

// Who answers which request: desk.take(this, &Yard::upgrade).
class Desk {
public:
    template <class Part, class Request>
    void take(Part* part, void (Part::*answer)(Captain&, Request&)) {
        _receivers[{Request::PROTOCOL, Request::HEADER}] = [part, answer](Captain& captain, IRequest& request) {
            (part->*answer)(captain, static_cast<Request&>(request));
        };
    }

    // False when nobody does.
    bool answer(Captain& captain, IRequest& request) const {
        auto receiver = _receivers.find({request.protocolID, request.header});
        if (receiver == _receivers.end()) return false;
        receiver->second(captain, request);
        return true;
    }

private:
    std::map<std::pair<int, int>, std::function<void(Captain&, IRequest&)>> _receivers;
};
