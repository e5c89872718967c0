/*
 * Starts a purchase on the page and passes the result to the stored callback in a later turn of
 * the loop, so that a caller is never called back before purchaseCurrency() returns.
 */
#include "service/facebook/FacebookAPI.h"

#include <utility>

#include "base/Loop.h"
#include "service/ExternalInterfaceAPI.h"

void FacebookAPI::purchaseCurrency(int quantity, Callback callback) {
    _callback = std::move(callback);
    Value result = ExternalInterfaceAPI::OpenFacebookPaywall(quantity);
    if (!result.is(Value::ABSENT)) Loop::later(whileAlive(this, [=, this] { onFacebookItemsPurchased(result); }));
}

void FacebookAPI::onFacebookItemsPurchased(const Value& result) {
    // The callback is taken out first, so it may start another purchase whose own callback then
    // stays stored.
    if (auto callback = std::exchange(_callback, {})) callback(result);
}
