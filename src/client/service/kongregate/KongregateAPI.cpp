/*
 * Buys items through the page and reads the player's identity from it. A result that comes at once
 * is delivered in a later turn of the loop, after purchaseItems() has returned.
 */
#include "service/kongregate/KongregateAPI.h"

#include <utility>

#include "base/Loop.h"
#include "service/ExternalInterfaceAPI.h"

void KongregateAPI::purchaseItems(const Value::List& items, Callback callback) {
    _callback = std::move(callback);
    Value result = ExternalInterfaceAPI::purchaseKongregateItems(items);
    // An absent result calls nobody; the callback stays stored until onKongregateItemsPurchased()
    // is called or the next purchase replaces it.
    if (!result.is(Value::ABSENT)) Loop::later(whileAlive(this, [=, this] { onKongregateItemsPurchased(result); }));
}

void KongregateAPI::onKongregateItemsPurchased(const Value& result) {
    if (auto callback = std::exchange(_callback, {})) callback(result);
}

std::string KongregateAPI::gameAuthToken() const {
    return ExternalInterfaceAPI::getPlayerKongregateGameAuthToken();
}

std::string KongregateAPI::userName() const {
    return ExternalInterfaceAPI::getPlayerKongregateUsername();
}

double KongregateAPI::userID() const {
    return ExternalInterfaceAPI::getPlayerKongregateUserId();
}
