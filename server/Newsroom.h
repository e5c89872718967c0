#pragma once
#include "server/Desk.h"
#include "server/World.h"
#include "service/server/outgoing/StarbaseRequests.h"

// The news that clients show: permanent messages, what the player has missed, and what happens now.
class Newsroom {
public:
    Newsroom(Desk& desk, World& world);
    void greet(Account& captain) const;
    // Offers a new day's crate, tells when saving fails or works again, and withdraws news that no longer holds.
    void update(Account& captain) const;

private:
    void markAsRead(Account& captain, StarbaseMotDReadRequest& request);
    bool hasRivals(const Account& captain) const;
    void tellOfSaving(Account& captain, bool knowsOfFailure) const;
    ToldNews::Condition whileUnsaved() const;

    World& _world;
};

// `text` is a name below CodeString.News. The news is withdrawn as soon as `holds` returns false. Another text under
// the same key replaces the news silently, while the same text causes a new notice. A captain who is away is told at
// the next login, if the news still holds then.
void tellNews(Account& captain, const std::string& key, const std::string& text, ToldNews::Condition holds);

// Whether news with that key was sent at the captain's last login, or since. The crate and lost protection don't count.
bool wasTold(const Account& captain, const std::string& key);

// For news of something that is over: true for a quarter of an hour, which begins anew while the player is away from a
// game that was left open.
ToldNews::Condition whileNew();

// Sends the outcome as news, to a captain who didn't watch the end. Replaces the news of an earlier battle that had the
// same outcome.
void tellLastBattle(Account& captain);
