#pragma once
#include <functional>

#include "base/Context.h"
#include "base/Value.h"

// Sells palladium through the page. Only the latest caller gets the result, once.
class FacebookAPI : public Injectable {
public:
    using Callback = std::function<void(const Value& result)>;

    void purchaseCurrency(int quantity, Callback callback);
    void onFacebookItemsPurchased(const Value& result);

private:
    Callback _callback;
};
