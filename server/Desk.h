#pragma once
#include <functional>
#include <map>

#include "base/Error.h"
#include "server/Account.h"
#include "service/server/IRequest.h"

// Who answers which request: desk.take(this, &Yard::upgrade). Nobody else may take the same one.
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

    // False when nobody does.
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
