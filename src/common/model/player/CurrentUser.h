#pragma once
#include <vector>

#include "enum/PlayerUpdateEnum.h"
#include "model/player/BookmarkVO.h"
#include "model/player/OfferVO.h"
#include "model/player/PlayerVO.h"
#include "model/player/PlayerWallet.h"

// The signed-in player, returned by currentUser(). Each setter sends a signal, even if the value stays the same.
class CurrentUser : public PlayerVO {
public:
    using Offers = std::vector<std::shared_ptr<OfferVO>>;
    using Bookmarks = std::vector<std::shared_ptr<BookmarkVO>>;

    // Login data. Tokens are sent to the server only, and must never be logged.
    std::string naid;
    std::string authID;
    std::string oAuthID;

    std::string homeBase;
    std::string centerSpaceBase;
    std::string playerWalletKey;
    std::string battleFaction;  // the faction for which the player fights in the current battle
    bool hasPromptedForBuildAction = false;
    PlayerWallet wallet;

    void setName(const std::string& name);
    void setXP(int xp);  // also announces a new level, after the experience
    void setFaction(const std::string& faction);
    void setAlliance(const std::string& alliance);
    void setBaseRating(int baseRating);
    void setPurchasedShipSlots(int slots);
    Signal<PlayerUpdateEnum, const std::string&, const std::string&> onPlayerUpdate;  // with the old and the new value

    const Offers& offers() const { return _offers; }
    void setOffers(Offers offers);
    void removeOffer(std::string_view offerPrototype);
    Signal<const Offers&> onPlayerOffersUpdated;

    const Bookmarks& bookmarks() const { return _bookmarks; }
    void addBookmark(std::shared_ptr<BookmarkVO> bookmark) { _bookmarks.push_back(std::move(bookmark)); }
    void setBookmarks(Bookmarks bookmarks) { _bookmarks = std::move(bookmarks); }
    void removeBookmark(int index);
    int nextBookmarkIndex() const { return _bookmarks.empty() ? 0 : _bookmarks.back()->index + 1; }

private:
    template <class T>
    void update(PlayerUpdateEnum kind, T& field, const T& value);

    Offers _offers;
    Bookmarks _bookmarks;
};

CurrentUser& currentUser();
