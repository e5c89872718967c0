#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "model/prototype/Resources.h"

class IPrototype;

// What the server has been asked for, until it gives its last answer. Whoever sends one changes at once what the player
// is to see, and says here what puts it back.
struct Order {
    int token = 0;
    std::string type = {};                    // TransactionEvent's
    std::string id = {};                      // of what it acts on: the client's own until the server has given one
    std::string baseID = {};                  // where research began
    std::shared_ptr<IPrototype> item = {};    // what is researched or bought
    std::function<void()> undo = {};          // none: what holds for its kind is enough (OrderKind)
    std::function<void(bool)> answered = {};  // once, whether it is granted
    std::optional<Resources> paid = {};       // comes back when it is cancelled
    std::optional<Resources> stock = {};      // when it was cancelled: what is there besides has come back
};
