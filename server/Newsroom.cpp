#include "server/Newsroom.h"

#include <algorithm>
#include <set>
#include <utility>

#include "base/Clock.h"
#include "server/ChatRooms.h"
#include "server/Missions.h"
#include "server/ProxyLink.h"

namespace {

struct News {
    const char* key;
    const char* text;  // text key: clients show it in their language
    const char* image;
};
constexpr News NEWS[] = {
    {"news.welcome", "CodeString.News.Welcome", "Banner_1.png"},
    {"news.company", "CodeString.News.Company", "Banner_2.png"},
};

// The outcome of a battle for the captain, as the name of a text below CodeString.News. Empty if the captain's ships
// retreated and the allies then won: that isn't news.
std::string reportOf(const Account& captain, const BattleLogDetailsResponse& battle) {
    auto isOwn = [&](auto& player) { return player->playerKey == captain.key(); };
    auto defends = [&](auto& player) { return isOwn(player) && player->base; };
    auto isAlly = [&](auto& player) { return player->faction == captain.player().faction; };
    if (battle.winners.empty()) return "Fought";
    if (std::ranges::any_of(battle.losers, defends)) return "Raided";
    if (std::ranges::any_of(battle.winners, defends)) return "Defended";
    auto own = std::ranges::find_if(battle.winners, isOwn);
    const bool won = own != battle.winners.end();
    if (!won && std::ranges::none_of(battle.winners, isAlly)) return "Beaten";
    if (!won) own = std::ranges::find_if(battle.losers, isOwn);
    // A fleet of the captain may have fallen before others on its side won.
    if ((*own)->fleet && (*own)->fleet->fleetHealth <= 0) return "Fallen";
    return won ? "Won" : "";
}

std::shared_ptr<MotdData> newsOf(const std::string& key, const std::string& text, const char* image) {
    auto message = make<MotdData>();
    message->key = key;
    message->startTime = Clock::epoch();
    message->title = text + ".Title";
    message->text = text + ".Text";
    message->imageURL = image;
    return message;
}

// Clients remove news that comes again without title and text.
std::shared_ptr<MotdData> withdrawalOf(const std::string& key) {
    auto message = make<MotdData>();
    message->key = key;
    return message;
}

template <class Outdated>
void withdraw(Account& captain, Outdated isOutdated) {
    auto& known = captain.toldNews;
    StarbaseMotdListResponse news;
    for (const auto& [key, told] : known)
        if (isOutdated(told)) news.motds.push_back(withdrawalOf(key));
    for (const auto& withdrawn : news.motds) known.erase(withdrawn->key);
    if (!news.motds.empty()) captain.send(news);
}

constexpr const char *CRATE = "news.crate", *UNPROTECTED = "news.protection", *UNSAVED = "news.unsaved",
                     *SAVED = "news.saved";

bool hasCrate(const Account& captain) {
    return Clock::epoch() >= captain.nextClaim;
}

bool isUnprotected(const Account& captain) {
    return captain.base().bubbleEnds <= Clock::epoch();
}

std::shared_ptr<MotdData> newsOfCrate() {
    return newsOf(CRATE, "CodeString.News.Crate", "Banner_1.png");
}

}  // namespace

Newsroom::Newsroom(Desk& desk, World& world) : _world(world) {
    desk.take(this, &Newsroom::markAsRead);
}

void Newsroom::greet(Account& captain) const {
    StarbaseMotdListResponse news;
    auto& known = captain.toldNews;
    // A client that comes back after an outage still shows what it was told before, a new client doesn't. So update()
    // must still withdraw that news, but none of it counts as told. News from an absence is sent now if it still holds.
    for (auto& [key, earlier] : known) {
        const std::string text = std::exchange(earlier.text, "");
        if (!std::exchange(earlier.waits, false) || !earlier.holds(captain)) continue;
        news.motds.push_back(newsOf(key, "CodeString.News." + text, "Banner_2.png"));
        earlier.text = text;
    }
    if (_world.failing()) {  // first, as clients open their window of news with it
        news.motds.insert(news.motds.begin(), newsOf(UNSAVED, "CodeString.News.Unsaved", "Banner_2.png"));
        known[UNSAVED] = {inTraining(captain) ? "" : "Unsaved", whileUnsaved()};
    }
    std::set<std::string> told;
    auto missed = [&](double time) {  // a time in the future was stored while the clock was ahead
        return captain.lastOnline > 0 && time > captain.lastOnline && time <= Clock::epoch();
    };
    for (const auto& battle : captain.battles) {
        if (!missed(battle->endTime)) continue;
        const std::string report = reportOf(captain, *battle);
        if (report.empty() || !told.insert(report).second) continue;
        news.motds.push_back(newsOf(battle->battleKey, "CodeString.News." + report, "Banner_2.png"));
        known[battle->battleKey] = {report, whileNew()};
    }
    if (missed(captain.base().bubbleEnds)) {
        news.motds.push_back(newsOf(UNPROTECTED, "CodeString.News.Unprotected", "Banner_2.png"));
        if (hasRivals(captain)) news.motds.back()->text = "CodeString.News.Unprotected.Rivals";
        known[UNPROTECTED].holds = isUnprotected;
    }
    for (const News& entry : NEWS) {
        news.motds.push_back(newsOf(entry.key, entry.text, entry.image));
        news.motds.back()->isRead = std::ranges::count(captain.readNews, entry.key) > 0;
    }
    // The client may have stayed open while the server was started anew.
    if (!_world.failing()) news.motds.push_back(withdrawalOf(UNSAVED));
    if (hasCrate(captain)) {
        news.motds.push_back(newsOfCrate());
        known[CRATE].holds = hasCrate;
    }
    captain.send(news);
}

// Whether there are players who could attack the captain's base at any time. Raiders only come while the captain plays.
bool Newsroom::hasRivals(const Account& captain) const {
    return std::ranges::any_of(_world.captains, [&](const auto& other) {
        return !other->isNeighbour() && other->player().faction != captain.player().faction;
    });
}

ToldNews::Condition Newsroom::whileUnsaved() const {
    return [this](const Account&) { return _world.failing(); };
}

// Withdraws the news whose condition no longer holds. Also offers a new day's crate, as greet() does: a player who
// leaves the game open overnight doesn't sign in again.
void Newsroom::update(Account& captain) const {
    auto& known = captain.toldNews;
    const bool knowsOfFailure = known.contains(UNSAVED);
    withdraw(captain, [&](const ToldNews& told) { return !told.holds(captain); });
    if (hasCrate(captain) && !known.contains(CRATE)) {
        known[CRATE].holds = hasCrate;
        StarbaseMotdListResponse news;
        news.motds = {newsOfCrate()};
        captain.send(news);
    }
    tellOfSaving(captain, knowsOfFailure);
}

// Tells the captain once that saving fails, and once that it works again. Clients show no notices during a battle, so
// the chat tells it, too. During the training they show neither: then the captain is told at its end.
void Newsroom::tellOfSaving(Account& captain, bool knowsOfFailure) const {
    const bool fails = _world.failing();
    if (fails && (wasTold(captain, UNSAVED) || inTraining(captain))) return;
    if (!fails && !knowsOfFailure) return;
    auto isNew = [this, recent = whileNew()](const Account& told) {
        return recent(told) && wasTold(told, SAVED) && !_world.failing();
    };
    if (fails)
        tellNews(captain, UNSAVED, "Unsaved", whileUnsaved());
    else
        tellNews(captain, SAVED, "Saved", isNew);
    tellInChat(captain, captain.text(fails ? "CodeString.News.Unsaved.Title" : "CodeString.News.Saved.Title"));
}

void Newsroom::markAsRead(Account& captain, StarbaseMotDReadRequest& request) {
    bool known = std::ranges::find(NEWS, request.key, &News::key) != std::end(NEWS);
    if (!known || std::ranges::count(captain.readNews, request.key)) return;
    captain.readNews.push_back(request.key);
    _world.touch();
}

void tellNews(Account& captain, const std::string& key, const std::string& text, ToldNews::Condition holds) {
    ToldNews& known = captain.toldNews[key];
    StarbaseMotdListResponse news;
    if (known.text == text) {  // clients only give notice of news that they don't have yet
        news.motds = {withdrawalOf(key)};
        captain.send(news);
    }
    known = {text, std::move(holds), !captain.online()};
    news.motds = {newsOf(key, "CodeString.News." + text, "Banner_2.png")};
    captain.send(news);
}

bool wasTold(const Account& captain, const std::string& key) {
    const auto told = captain.toldNews.find(key);
    return told != captain.toldNews.end() && !told->second.text.empty();
}

ToldNews::Condition whileNew() {
    static constexpr auto LASTS = 15min, PAUSE = 2min;
    return [ends = Clock::lasting() + LASTS](const Account& captain) mutable {
        const Milliseconds now = Clock::lasting();
        if (captain.link->idleTime() > PAUSE) ends = now + LASTS;
        return now < ends;
    };
}

void tellLastBattle(Account& captain) {
    const std::string& battle = captain.battles.front()->battleKey;
    const std::string report = reportOf(captain, *captain.battles.front());
    if (report.empty() || wasTold(captain, battle)) return;  // a captain may have several fleets in the battle
    withdraw(captain, [&](const ToldNews& earlier) { return earlier.text == report; });
    tellNews(captain, battle, report, whileNew());
}
