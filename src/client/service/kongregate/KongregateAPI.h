#pragma once
#include <functional>
#include <string>

#include "base/Context.h"
#include "base/Value.h"

// The player's identity on Kongregate, and purchases through the page. Only the latest caller gets the result, once.
class KongregateAPI : public Injectable {
public:
    using Callback = std::function<void(const Value& result)>;

    void purchaseItems(const Value::List& items, Callback callback);  // by their ids
    void onKongregateItemsPurchased(const Value& result);

    std::string gameAuthToken() const;
    std::string userName() const;
    double userID() const;  // 0 without a page

private:
    Callback _callback;
};
