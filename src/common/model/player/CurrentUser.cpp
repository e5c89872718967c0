/*
 * Holds the signed-in player and announces changes. The setters of the profile go through
 * update(), which stores the value and then sends the old and the new one as text. Offers have a
 * signal of their own, while bookmarks change silently.
 */
#include "model/player/CurrentUser.h"

#include <algorithm>

#include "base/PerClient.h"
#include "enum/PlayerUpdateEnum.h"

namespace {

PerClient<std::shared_ptr<CurrentUser>> theUser([] { return make<CurrentUser>(); });

std::string text(int value) {
    return std::to_string(value);
}
const std::string& text(const std::string& value) {
    return value;
}

}  // namespace

CurrentUser& currentUser() {
    return **theUser;
}

template <class T>
void CurrentUser::update(PlayerUpdateEnum kind, T& field, const T& value) {
    // A copy, because the assignment below overwrites the field that text() may refer to.
    std::string before = text(field);
    field = value;
    onPlayerUpdate.dispatch(kind, before, text(value));
}

void CurrentUser::setName(const std::string& value) {
    update(PlayerUpdateEnum::TYPE_NAME, name, value);
}

void CurrentUser::setXP(int value) {
    // The level is computed from the experience, so the old one must be read before the update.
    int before = level();
    update(PlayerUpdateEnum::TYPE_XP, xp, value);
    if (level() != before) onPlayerUpdate.dispatch(PlayerUpdateEnum::TYPE_LEVEL, text(before), text(level()));
}

void CurrentUser::setFaction(const std::string& value) {
    update(PlayerUpdateEnum::TYPE_FACTION, faction, value);
}

void CurrentUser::setAlliance(const std::string& value) {
    update(PlayerUpdateEnum::TYPE_ALLIANCE, alliance, value);
}

void CurrentUser::setBaseRating(int value) {
    update(PlayerUpdateEnum::TYPE_BASERATING, baseRating, value);
}

void CurrentUser::setPurchasedShipSlots(int value) {
    update(PlayerUpdateEnum::TYPE_PURCHASED_SHIP_SLOTS, purchasedShipSlots, value);
}

void CurrentUser::setOffers(Offers offers) {
    _offers = std::move(offers);
    onPlayerOffersUpdated.dispatch(_offers);
}

void CurrentUser::removeOffer(std::string_view offerPrototype) {
    // Without offers no signal is sent. Otherwise it is sent even if no offer matches.
    if (_offers.empty()) return;
    // removes only one of several equal offers
    auto offer = std::ranges::find(_offers, offerPrototype, &OfferVO::offerPrototype);
    if (offer != _offers.end()) _offers.erase(offer);
    onPlayerOffersUpdated.dispatch(_offers);
}

void CurrentUser::removeBookmark(int index) {
    // Goes by the bookmark's own index, not by its position in the list. The others keep their
    // indexes.
    std::erase_if(_bookmarks, [&](auto& bookmark) { return bookmark->index == index; });
}
