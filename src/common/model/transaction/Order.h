#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "model/prototype/Resources.h"

class IPrototype;
class TradeRouteVO;

// A request for a transaction, until the server's last answer. The sender changes the models at once, and stores here
// what takes the change back.
struct Order {
    int token = 0;
    std::string type = {};    // TransactionEvent
    std::string id = {};      // of the building, ship or the like; the client's own id until the server has sent one
    std::string baseID = {};  // for research: the base in which it was started
    std::shared_ptr<IPrototype> item = {};     // what is researched or bought
    std::shared_ptr<TradeRouteVO> route = {};  // of an offered contract
    std::function<void()> undo = {};  // takes the change back; null if the rule for its type suffices (OrderKind)
    std::function<void(bool)> answered = {};  // called once: whether the server grants the request
    std::optional<Resources> paid = {};       // the price, which is refunded when the work is cancelled
    // the base's stock when the work was cancelled: if it has grown since, the server has paid the refund
    std::optional<Resources> stock = {};
    unsigned palladium = 0;  // the player's palladium when the work was cancelled

    void tell(bool granted) {
        if (auto tell = std::exchange(answered, {})) tell(granted);
    }
};
