/*
 * Plays random but repeatable games of several players against one practice server and checks that
 * the server's state stays sound and that all players are told the same. Crowd fills a list of
 * weighted deeds; in each round its members carry out some of them, chosen by the seeded Dice, and
 * then the manual clock moves on. Each Member passes the messages it hears to a SectorView, which
 * keeps a sector as last told and turns it into texts by id. Checking mostly means comparing such
 * texts: between players, before and after asking anew, or before and after a restart. A restart
 * also examines the stopped server's world directly, and some requests are checked for what they
 * cost by reading a saved copy of the world.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <iostream>
#include <limits>
#include <set>

#include "base/Chance.h"
#include "base/Fields.h"
#include "enum/CurrencyEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "server/World.h"
#include "service/server/PacketFactory.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ChatRequests.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "service/server/outgoing/MailRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "tests/play/Meddler.h"
#include "tests/server/Commander.h"

namespace {

// The seeded source of all decisions.
class Dice {
public:
    // The same seed gives the same sequence of numbers, so a failing run can be repeated. That
    // holds only as long as decisions are drawn in the same order: one more draw anywhere shifts
    // all later ones.
    explicit Dice(unsigned seed) : _engine(seed) {}

    // Gives 0 up to limit - 1. The limit must not be 0, as the remainder would be undefined. The
    // engine is used directly, because its numbers are fixed by the C++ standard, while those of
    // the standard distributions may differ between libraries.
    int below(std::size_t limit) { return int(_engine() % limit); }
    // Both ends are included: between(1, 40) draws below(40), which is 0 to 39, and adds 1.
    int between(int least, int most) { return least + below(std::size_t(most - least + 1)); }
    bool oneIn(int count) { return below(std::size_t(count)) == 0; }
    // Returns a reference into the list, so the list must outlive its use. It must not be empty
    // either, as below() would then divide by 0; callers check this first where a list can be
    // empty. Maps work too, since the iterator is moved step by step.
    template <class List>
    auto& of(List&& list) {
        return *std::next(std::begin(list), below(std::size(list)));
    }

private:
    std::mt19937 _engine;
};

// A sector as one captain's messages describe it.
class SectorView {
public:
    // Empty until the first always visible baseline has come. Callers take an empty id to mean
    // that no sector is being watched.
    std::string sector;

    // The always visible baseline starts a new view and drops all that was known, so it has to
    // come before the other messages about the same sector. The others add to the view or change
    // it. The tick comes from just two of the four kinds; placeOf() needs it to tell how far a
    // body has flown.
    void hear(IResponse& message) {
        if (auto* own = dynamic_cast<SectorAlwaysVisibleBaselineResponse*>(&message)) {
            *this = {};
            sector = own->sector->id;
            _prototype = own->sector->prototype;
            add(*own);
        } else if (auto* near = dynamic_cast<SectorBaselineResponse*>(&message)) {
            _tick = near->tick;
            add(*near);
        } else if (auto* update = dynamic_cast<SectorUpdateResponse*>(&message)) {
            _tick = update->tick;
            change(*update);
        } else if (auto* mine = dynamic_cast<SectorAlwaysVisibleUpdateResponse*>(&message)) {
            change(*mine);
        }
    }

    // By id: everything that all viewers must be told alike.
    std::map<std::string, std::string> describe() const {
        constexpr int WHOLE = 997;  // a prime: common shares don't lie halfway between two steps and round either way
        std::map<std::string, std::string> all;
        for (const auto& [id, known] : _bodies) {
            const SectorEntityData& body = *known;
            if (body.mission) continue;  // a target that only one captain sees
            // Values are rounded to whole steps, so that tiny differences in computing don't count
            // as different. A health of 0.75 becomes 747.75 and is written as "748 of 997".
            std::ostringstream text;
            const Point place = placeOf(body);
            CAPTURE(id);
            // These checks run whenever a view is described, so each comparison also finds bodies
            // outside the sector. The width limits both coordinates, as sectors are taken to be
            // square.
            CHECK(std::min(place.x, place.y) >= 0);
            CHECK(std::max(place.x, place.y) <= size());
            text << body.ownerId << " " << body.factionPrototype << " " << int(body.type) << " at "
                 << std::lround(place.x) << ", " << std::lround(place.y) << ", "
                 << std::lround(body.currentHealthPct * WHOLE) << " of " << WHOLE << ", " << body.cargo << " aboard"
                 << (body.bubbled ? ", protected" : "");
            all[id] = text.str();
        }
        // Battles share the map with the bodies, by their own ids. The participants are written in
        // the order in which they were told, so a different order counts as a difference.
        for (const auto& [id, battle] : _battles) {
            std::ostringstream text;
            for (const std::string& player : battle->participantPlayers) text << player << " ";
            for (const std::string& fleet : battle->participantFleets) text << fleet << " ";
            text << battle->participantBase;
            all[id] = text.str();
        }
        return all;
    }

    const auto& bodies() const { return _bodies; }
    const auto& battles() const { return _battles; }

private:
    double size() const {
        return PrototypeModel::instance().getSectorPrototypeByName(_prototype)->getValue("width").number();
    }
    // Serves baselines and updates alike. A record with a known id replaces the former one. The
    // maps hold shared pointers, so a copy of a view shares its bodies with the original: to keep
    // a copy as it was, the original must be emptied before further updates arrive, as
    // watchSector() and close() do.
    template <class Message>
    void add(const Message& message) {
        for (const auto& body : message.entities) _bodies[body->id] = body;
        for (const auto& order : message.orders) _orders[order->entityId] = order;
        for (const auto& battle : message.battles) _battles[battle->id] = battle;
    }
    template <class Message>
    void change(const Message& message) {
        // New records go in first, so that an update in the same message finds its body. Removals
        // come last, so that a body which is both added and removed is gone in the end.
        add(message);
        for (const auto& update : message.entityUpdates) {
            auto known = _bodies.find(update->id);
            // An update tells just a few values, too few to make up a body that isn't known, so it
            // is passed over.
            if (known == _bodies.end()) continue;
            known->second->currentHealthPct = update->currentHealthPct;
            known->second->cargo = update->cargo;
            known->second->bubbled = update->bubbled;
        }
        for (const auto& gone : message.removedEntities) {
            _bodies.erase(gone->id);
            // The order must go with its body. Otherwise a body that comes back under the same id
            // would be placed by the old order.
            _orders.erase(gone->id);
        }
        for (const auto& gone : message.removedBattles) _battles.erase(gone->id);
    }
    // A body without an order is where its record says. One with an order is on the straight line
    // from origin to target, by the share of time that has passed. With x from 100 to 300, issued
    // at tick 50 and finished at tick 90, tick 60 gives a share of 10 / 40 = 0.25 and x = 150.
    Point placeOf(const SectorEntityData& body) const {
        auto order = _orders.find(body.id);
        if (order == _orders.end()) return body.location();
        const SectorOrderData& way = *order->second;
        // At least 1, so that an order which finishes in the tick of its issue doesn't divide by
        // 0. The type is double to keep the fraction in the next line.
        const double length = std::max(1, way.finishTick - way.issuedTick);
        // Before its start a body stays at the origin, and after its end at the target, even if
        // the order is still known.
        const double share = std::clamp((_tick - way.issuedTick) / length, 0.0, 1.0);
        return {way.originLocationX + share * (way.targetLocationX - way.originLocationX),
                way.originLocationY + share * (way.targetLocationY - way.originLocationY)};
    }

    std::string _prototype;  // the sector's
    int _tick = 0;
    std::map<std::string, std::shared_ptr<SectorEntityData>> _bodies;
    std::map<std::string, std::shared_ptr<SectorOrderData>> _orders;  // by body
    std::map<std::string, std::shared_ptr<SectorBattleData>> _battles;
};

// A battle as its messages describe it, by unit.
std::map<std::string, std::string> describe(const BattleData& battle) {
    std::map<std::string, std::string> all;
    for (const auto& unit : battle.entities) {
        std::ostringstream text;
        text << unit->ownerId << " at " << std::lround(unit->location.x) << ", " << std::lround(unit->location.y)
             << ", " << unit->currentHealth << " health, " << unit->shieldsCurrentHealth << " shield";
        all[unit->id] = text.str();
    }
    return all;
}

// A record's bytes in a message: letters as they are, all others in hexadecimal digits.
template <class Record>
std::string describe(Record& record) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    record.fields(out);
    std::string text;
    for (const std::uint8_t byte : stream.bytes) {
        constexpr const char* DIGITS = "0123456789ABCDEF";
        // A space is written in digits too, so it can't be overlooked in a report: the byte 0x20
        // becomes <20>, and 0x1F becomes <1F>, from 1 in its upper and 15 in its lower half.
        if (byte > ' ' && byte < 0x7F)
            text += char(byte);
        else
            text += {'<', DIGITS[byte >> 4], DIGITS[byte & 15], '>'};
    }
    return text;
}

// The entries that differ between two descriptions, or that only one of them has.
std::map<std::string, std::string> differences(const std::map<std::string, std::string>& one,
                                               const std::map<std::string, std::string>& other) {
    std::map<std::string, std::string> found;
    // A missing entry gets a text of its own, so that it differs from an entry whose text is
    // empty.
    auto textOf = [](const auto& all, const std::string& id) {
        auto known = all.find(id);
        return known == all.end() ? "not there" : known->second;
    };
    // Both maps have to be walked, since an id may be in just one of them. An id in both is found
    // twice, but gives the same text under the same key.
    for (const auto* all : {&one, &other})
        for (const auto& [id, text] : *all)
            if (textOf(one, id) != textOf(other, id)) found[id] = textOf(one, id) + " | " + textOf(other, id);
    return found;
}

// A player who sends random requests.
struct Member : Object {
    // Listens to the commander from the start, so the view also hears the messages that arrive
    // while the player enters. The commander stays the same when the client is closed and opened;
    // only its player is replaced.
    Member(PracticeServer& practice, ManualClock& clock) : commander(make<Commander>(practice, clock)) {
        commander->onMessage.add(on<&Member::hear>(this));
    }
    void hear(IResponse& message) {
        view.hear(message);
        // The view hears each message, awaited or not. If several messages of the awaited protocol
        // arrive, the last one is kept.
        if (message.protocolID == awaited) answer = describe(message);
    }
    // What the server answers, as text.
    template <class Request>
    std::string ask(Request&& request) {
        answer.clear();
        awaited = request.protocolID;
        commander->player->send(request);
        commander->keepPace();
        awaited = 0;
        return answer;
    }
    const std::string& id() const { return own().players[0]->id; }
    // What the player was last told of their property. It outlives the closing of the client, so
    // that other members can still choose ids from it.
    const StarbaseBaselineResponse& own() const { return *commander->own; }
    const BaseData& base() const { return *own().bases[0]; }
    bool isHere() const { return commander->player != nullptr; }  // else the client is closed

    std::shared_ptr<Commander> commander;
    SectorView view;
    std::string battle;  // that the player watches, or has asked for in vain
    std::string guest;   // by which the player signs in
    int awaited = 0;     // the protocol of the message that ask() waits for
    std::string answer;
};

// Five players on one server. One is in training, and one has no character.
class Crowd {
public:
    // Dan joins while the option for beginners is on; the restart then brings the server up with
    // it off, before the others join. The deeds must be in place before act() is called, as it
    // draws from them. The newcomer enters without choosing a name, and so stays without a
    // character.
    explicit Crowd(unsigned seed) : _dice(seed) {
        seedChance(seed);
        addDeeds();
        practice.options.beginners = true;
        practice.start();
        add("Dan", "Ziriraza", "Lacerta_Male1");
        practice.options.beginners = false;
        restart();
        add("Ada", "VUR", "Terran_Female2");
        add("Bo", "Ziriraza", "Lacerta_Male1");
        add("Cy", "VUR", "Terran_Female2");
        newcomer->enter("");
        clock.sleep(2 * 24 * HOUR);  // until nobody is protected
    }

    // One round. Each player with an open client does zero to three things with no pass() in
    // between, so requests of several players meet within the same moment. A closed client opens
    // again with a chance of 1 in 20, and an open one closes with 1 in 200.
    void act() {
        for (const auto& member : members) {
            if (!member->isHere() && _dice.oneIn(20)) signIn(*member);
            if (!member->isHere()) continue;
            for (int count = _dice.below(4); count > 0; --count) _dice.of(_deeds)(*member);
            if (_dice.oneIn(200)) close(*member);
        }
        if (_dice.oneIn(5)) sendAnything(*newcomer);
        // Mostly zero to four seconds, but half a minute now and then, so that more of the flights
        // and works get to their end.
        pass(_dice.oneIn(10) ? 30 : _dice.below(5));
        if (!_dice.oneIn(100)) return;
        // A jump of zero to nine hours in a single step: whatever falls due in between is met by
        // the server all at once, not tick by tick.
        clock.sleep(_dice.below(10) * HOUR);
        pass(2);  // all that was due has happened
    }

    // Moves the clock in steps of 100 milliseconds and lets the loop run after each. One step more
    // than the seconds need is made: pass(0) is a single tick, on which checkViews() relies, and
    // pass(2) makes 21.
    void pass(int seconds) {
        constexpr int TICKS = 10;
        for (int tick = 0; tick <= seconds * TICKS; ++tick) {
            clock.advance(1000.0 / TICKS);
            Loop::turn();
        }
        for (const auto& member : members)
            if (member->isHere()) member->commander->keepPace();
        while (newcomer->take()) continue;
    }

    // Restarts the server. Each player must see again what was there before.
    void restart() {
        signInAll();
        pass(2);  // all that was due has happened
        practice.stop(checkWorld);
        practice.start();
        for (const auto& member : members) {
            // A copy, because signing in anew empties the member's view.
            const SectorView before = member->view;
            signInAnew(*member);
            if (before.sector.empty()) continue;
            watchSector(*member, before.sector);
            auto change = differences(before.describe(), member->view.describe());
            // Only bodies that can't have changed for a good reason are compared. What isSteady()
            // turns down may differ without failing the test.
            std::erase_if(change, [&](auto& one) { return !isSteady(one.first, before); });
            for (const auto& [what, how] : change) FAIL_CHECK(what, ": ", how);
        }
        compareProfiles();
        // The newcomer returns as the same guest. At the first restart, within the constructor, it
        // hasn't entered yet.
        if (!newcomer->guestID.empty()) newcomer->enter("", newcomer->guestID);
    }

    // All players who watch the same place must be told the same, also after asking for it anew.
    void checkViews() {
        std::map<std::string, std::string> found;
        for (int tick = 0; tick < 3; ++tick) {  // what changes between two ticks is told with the next one
            pass(0);
            const auto differing = compareViews();
            if (tick == 0) found = differing;
            std::erase_if(found, [&](auto& one) { return !differing.contains(one.first); });
        }
        for (const auto& [what, how] : found) FAIL_CHECK(what, ": ", how);
    }

    // Every fleet must be able to come home, at once or after its battle.
    void checkFleets() {
        constexpr int LONGEST = 240;  // minutes
        signInAll();
        for (int minutes = 0;; ++minutes) {
            std::string out;
            for (const auto& member : members)
                for (const auto& fleet : member->own().fleets)
                    if (!fleet->sector.empty()) out += fleet->id + " " + sendHome(*member, *fleet) + "\n";
            if (out.empty()) return;
            // FAIL_CHECK reports but doesn't end the function, so the return below has to.
            // Otherwise the loop would run on for as long as a fleet is stuck.
            if (minutes == LONGEST) FAIL_CHECK("Still out: ", out);
            if (minutes == LONGEST) return;
            pass(60);
        }
    }

    // The order of these members matters: the players are made with the server and the clock, so
    // both must be constructed before them and destroyed after them.
    ManualClock clock;
    PracticeServer practice;
    std::vector<std::shared_ptr<Member>> members;
    std::shared_ptr<TestPlayer> newcomer = make<TestPlayer>(practice);  // without a character

private:
    // Checks that must hold for the server's state at any time.
    static void checkWorld(World& world) {
        // Both sets span all captains and battles, so a ship that two captains own, or a body that
        // fights in two battles, is found as well.
        std::set<std::string> ships, fighting;
        for (const auto& captain : world.captains) {
            const StarbaseBaselineResponse& all = *captain->property;
            CAPTURE(captain->key());
            std::set<std::string> places;
            for (const auto& ship : all.ships) {
                CAPTURE(ship->id);
                // insert() tells by its second value whether the id is new, so the check fails for
                // a ship that is listed twice.
                CHECK(ships.insert(ship->id).second);
                // A ship in no fleet has no place to check. One in a fleet must belong to a fleet
                // of the same captain, have its place to itself and be finished.
                if (ship->fleetOwner.empty()) continue;
                CHECK(byID(all.fleets, ship->fleetOwner));
                CHECK(places.insert(ship->fleetOwner + std::to_string(ship->positionIndex)).second);
                CHECK(ship->buildState == StarbaseBuildStateEnum::DONE);
            }
            for (auto one : Resources::ALL) {
                CHECK(captain->base().stock.*one >= 0);
                CHECK(captain->owed.*one >= 0);
            }
            for (const auto& fleet : all.fleets) {
                CAPTURE(fleet->id);
                CHECK(fleet->currentCargo >= 0);
                CHECK(fleet->currentCargo <= fleet->cargoCapacity);
            }
            for (const auto& work : captain->works)
                for (auto one : Resources::ALL) CHECK(work->paid.*one >= 0);
        }
        for (const auto& battle : world.battles)
            for (const auto& party : battle->parties) {
                CAPTURE(party->body->id);
                // Simulated battles and parties that have left don't count, and as the conditions
                // are evaluated from left to right, they don't enter the set either. The double
                // parentheses are needed because doctest can't take an expression with || apart.
                CHECK((battle->simulated || party->gone || fighting.insert(party->body->id).second));
            }
    }

    // Whether a body must look the same after a restart: it belongs to a player, was visible before, and isn't in
    // battle, as health there is told later.
    bool isSteady(const std::string& body, const SectorView& view) const {
        return view.bodies().contains(body) &&
               std::ranges::any_of(members, [&](auto& owner) { return body.starts_with(owner->id()); }) &&
               std::ranges::none_of(view.battles(), [&](auto& battle) {
                   return battle.second->participantBase == body ||
                          std::ranges::count(battle.second->participantFleets, body);
               });
    }

    // The commander gets a new record of property rather than an emptied one, because signInAnew()
    // still holds the former record to compare with. The guest id makes the server recognise the
    // player.
    void signIn(Member& member) {
        Commander& captain = *member.commander;
        close(member);
        captain.own = make<StarbaseBaselineResponse>();
        captain.player = make<TestPlayer>(practice);
        captain.player->enter("", member.guest);
        captain.keepPace();
    }
    // Leaves the commander's property and the guest id alone: the first lets others still choose
    // this player as a target, the second is needed to sign in again. Without a player, isHere()
    // is false, and nothing may be sent.
    static void close(Member& member) {
        member.commander->player = nullptr;
        member.commander->battle.destroy();
        member.battle.clear();
        member.view = {};
    }
    void signInAll() {
        for (const auto& member : members)
            if (!member->isHere()) signIn(*member);
    }

    // Signs in anew. The player must be told the same as before, except for fleets and bases in battle, whose health is
    // told later.
    void signInAnew(Member& member) {
        Commander& captain = *member.commander;
        const auto before = captain.own;
        // Copied before signing in, as the commander learns of battles anew then. What counts is
        // who was fighting when the former state was told.
        const auto fights = captain.fleetBattles;
        const bool besieged = !captain.baseBattle.empty();
        signIn(member);
        // Walks through what is told now and looks up the former record by id. Records that are
        // new have nothing to be compared with and are passed over.
        auto compare = [](const auto& known, const auto& told, auto isCertain) {
            for (const auto& record : told) {
                const auto former = byID(known, record->id);
                if (!former || !isCertain(*record)) continue;
                CAPTURE(record->id);
                CHECK(describe(*former) == describe(*record));
            }
        };
        const StarbaseBaselineResponse& now = member.own();
        // The former records are adjusted where a difference is expected, so that the comparison
        // by bytes below can stay exact for all other fields.
        for (const auto& fleet : now.fleets)  // the sector's messages tell these
            if (const auto former = byID(before->fleets, fleet->id)) {
                former->sectorLocationX = fleet->sectorLocationX;
                former->sectorLocationY = fleet->sectorLocationY;
                former->defendTarget = fleet->defendTarget;
                // Health that went from 0.5000 to 0.5004 is taken over and so passes. From 0.50 to
                // 0.52 it is left as it was, and the comparison fails.
                if (std::abs(former->currentHealth - fleet->currentHealth) < 0.001)  // rounded differently
                    former->currentHealth = fleet->currentHealth;
            }
        for (const auto& route : now.tradeRoutes)  // signing in may bring the delivery of the last second
            if (const auto former = byID(before->tradeRoutes, route->id))
                former->reputation = std::max(former->reputation, route->reputation);
        auto always = [](const auto&) { return true; };
        // A ship is left out by the fleet it belongs to, as battles are known by fleet and not by
        // ship.
        compare(before->ships, now.ships, [&](const ShipData& ship) { return !fights.contains(ship.fleetOwner); });
        compare(before->fleets, now.fleets, [&](const FleetData& fleet) { return !fights.contains(fleet.id); });
        compare(before->buildings, now.buildings, [&](const BuildingData&) { return !besieged; });
        compare(before->research, now.research, always);
        compare(before->missions, now.missions, always);
        compare(before->blueprints, now.blueprints, always);
        compare(before->tradeRoutes, now.tradeRoutes, always);
    }

    // Players' profiles and alliances must look the same to everybody.
    void compareProfiles() {
        for (const auto& subject : members) {
            CAPTURE(subject->id());
            LeaderboardRequestPlayerProfileRequest profile;
            profile.playerKey = subject->id();
            AllianceRequestRosterRequest roster;
            roster.allianceKey = subject->own().players[0]->alliance;
            std::set<std::string> profiles, rosters;
            for (const auto& member : members) {
                profiles.insert(member->ask(profile));
                rosters.insert(member->ask(roster));
            }
            CHECK(profiles.size() == 1);
            CHECK(rosters.size() == 1);
        }
    }

    struct Fortune {
        Stock held;          // in the depots, and waiting for room there
        Stock returned;      // if all works were cancelled
        double counted = 0;  // time until which income is included, in milliseconds since 1970
        double creditsTraded = 0, goodsTraded = 0;
    };
    // Reads the state as it would be after a restart: the server saves, and a second world is
    // loaded from a copy of the file, so that reading can't disturb the running server or its
    // file. The member must have a captain in that world.
    Fortune fortuneOf(const Member& member) {
        practice.server->save();
        const std::filesystem::path copy = practice.folder / "copy";
        // The copy of the last call is still there and has to be overwritten.
        std::filesystem::copy_file(practice.options.state, copy, std::filesystem::copy_options::overwrite_existing);
        const World world(copy);
        const Account& captain = *world.find(member.id());
        Fortune fortune{{captain.base().stock, double(captain.player().premium)},
                        {},
                        captain.base().lastUpdateTimeUTCMillis,
                        captain.score("CreditsTradeRoute"),
                        captain.score("ResourcesTradeRoute")};
        fortune.held += captain.owed;
        for (const auto& work : captain.works) {
            fortune.returned += work->paid;
            fortune.returned.palladium += work->paid.palladium;
        }
        return fortune;
    }

    // But for income, deliveries and rewards that were due, a request brings nothing, and costs nothing if it is
    // refused.
    void checkPayment(Member& member, TransactionRequest& request) {
        constexpr int GIVING[]{RequestEnum::STARBASE_RECYCLE_BUILDING, RequestEnum::STARBASE_RECYCLE_SHIP,
                               RequestEnum::STARBASE_BUY_RESOURCE, RequestEnum::STARBASE_MISSION_STEP,
                               RequestEnum::STARBASE_MISSION_ACCEPT_REWARDS};
        member.commander->keepPace();  // earlier requests are answered
        const Fortune before = fortuneOf(member);
        const std::size_t missions = member.commander->completed.size();
        const bool granted = member.commander->ask(request);
        const Fortune after = fortuneOf(member);
        CAPTURE(request.header);
        CAPTURE(granted);
        const BaseVO& base = *StarbaseModel::instance().getBaseByID(member.base().id);
        constexpr double MOST = 2;  // factor by which an event raises the income at most
        // Half an hour between the two states counts as 0.5 * 2 = 1 hour, so the limit also holds
        // while an event doubles the income.
        const double hours = (after.counted - before.counted) / HOUR * MOST;
        // The upper limit can't hold for requests that hand something out, nor if a mission was
        // completed meanwhile, as that may bring rewards. The check that a refusal costs nothing
        // still applies to them.
        const bool gives =
            std::ranges::count(GIVING, request.header) > 0 || member.commander->completed.size() > missions;
        for (auto one : Resources::ALL) {
            const bool isCredits = one == &Resources::credits;
            const double income = hours * (isCredits ? base.baseCreditIncome() : base.baseResourceIncome());
            const double traded =
                isCredits ? after.creditsTraded - before.creditsTraded : after.goodsTraded - before.goodsTraded;
            // What may have been added without the request's doing: refunds for works, income and
            // trade. The last term leaves one unit of slack.
            const double due = before.returned.*one + income + traded + 1;
            if (!gives) CHECK(after.held.*one + after.returned.*one <= before.held.*one + due);
            if (!granted) CHECK(after.held.*one >= before.held.*one);
        }
        // Palladium is checked without any allowance, as no income or trade is counted for it.
        if (!gives)
            CHECK(after.held.palladium + after.returned.palladium <= before.held.palladium + before.returned.palladium);
        if (!granted) CHECK(after.held.palladium >= before.held.palladium);
    }

    // Differences between what players are told, by sector or battle and by id.
    std::map<std::string, std::string> compareViews() {
        std::map<std::string, std::string> found;
        auto compare = [&](const std::string& place, const auto& one, const auto& other) {
            for (const auto& [id, how] : differences(one, other)) found[place + " " + id] = how;
        };
        for (const auto& member : members) {
            // A copy, for watchSector() empties the view whose former content is compared here.
            const SectorView known = member->view;
            if (known.sector.empty() || !member->isHere()) continue;
            watchSector(*member, known.sector);
            compare(known.sector + " anew", known.describe(), member->view.describe());
            for (const auto& fleet : member->own().fleets)
                if ((fleet->sector == known.sector) != member->view.bodies().contains(fleet->id))
                    found[fleet->id] = "should be in " + fleet->sector + ", seen from " + known.sector;
        }
        for (const auto& one : members)
            for (const auto& other : members) {
                if (one->isHere() && other->isHere() && one->view.sector == other->view.sector)
                    compare(one->view.sector, one->view.describe(), other->view.describe());
                const BattleData &here = one->commander->battle, &there = other->commander->battle;
                // Players may have asked for a battle in vain, so the same id isn't enough: both
                // must have got its first full state. Comparing members with themselves finds
                // nothing and does no harm.
                if (one->battle == other->battle && here.hasBeenBaselined && there.hasBeenBaselined)
                    compare(one->battle, describe(here), describe(there));
            }
        return found;
    }

    // Returns what the fleet does, for the report.
    std::string sendHome(Member& member, const FleetData& fleet) {
        Commander& captain = *member.commander;
        if (const std::string battle = captain.fleetBattle(fleet.id); !battle.empty()) {
            if (member.battle != battle) watchBattle(member, battle);
            captain.send(BattlePauseRequest());
            return "fights in " + battle;
        }
        StarbaseRecallFleetRequest recall;
        recall.fleet = fleet.id;
        return captain.ask(recall) ? "flies home" : "can't be recalled: " + captain.refusal;
    }

    static constexpr double HOUR = 3'600'000;  // milliseconds
    static constexpr int STRANGE = 25;         // one in so many choices is senseless

    void add(const std::string& name, const std::string& faction, const std::string& race) {
        members.push_back(make<Member>(practice, clock));
        members.back()->commander->enter(name, "", faction, race);
        // Kept outside the client, because the client is destroyed on closing and signIn() needs
        // the id to come back as the same player.
        members.back()->guest = members.back()->commander->player->guestID;
    }

    // Any request that a client knows, with empty fields.
    void sendAnything(TestPlayer& player) {
        constexpr int MOST_REQUESTS = 54;  // of one protocol
        const int protocol = _dice.between(ProtocolEnum::SECTOR_CLIENT, ProtocolEnum::LEADERBOARD_CLIENT);
        const auto request = PacketFactory::getRequest(protocol, _dice.between(1, MOST_REQUESTS));
        if (auto* transaction = dynamic_cast<ITransactionRequest*>(request.get()))
            player.begin(*transaction);
        else if (request)
            player.send(*request);
    }

    // These mostly choose something that exists.
    template <class List>
    std::string id(const List& records) {
        return records.empty() || _dice.oneIn(STRANGE) ? strangeID() : _dice.of(records)->id;
    }
    template <class List>
    std::string name(const List& prototypes) {
        return prototypes.empty() || _dice.oneIn(STRANGE) ? strangeID() : _dice.of(prototypes)->name();
    }
    template <class Map>
    std::string key(const Map& map) {
        return map.empty() || _dice.oneIn(STRANGE) ? strangeID() : _dice.of(map).first;
    }
    std::string player() { return _dice.oneIn(STRANGE) ? strangeID() : _dice.of(members)->id(); }
    // Most of these ids do exist but are of the wrong kind or belong to someone else, which gets
    // further into the server than a made-up word. Ships are the only list checked for being
    // empty, so each member needs at least one fleet and one building.
    std::string strangeID() {
        const Member& other = *_dice.of(members);
        const auto& ships = other.own().ships;
        switch (_dice.below(7)) {
            case 0:
                return "";
            case 1:
                return "nobody";
            case 2:
                return other.id();
            case 3:
                return _dice.of(other.own().fleets)->id;
            case 4:
                return _dice.of(other.own().buildings)->id;
            case 5:
                return other.base().id;
            default:
                return ships.empty() ? "" : _dice.of(ships)->id;
        }
    }
    // One number in 25 lies outside the range, up to the ends of int. Callers must not use the
    // result for loops or sums of their own without a limit.
    int number(int least, int most) {
        constexpr int SENSELESS[]{0, -1, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()};
        return _dice.oneIn(STRANGE) ? _dice.of(SENSELESS) : _dice.between(least, most);
    }
    // Includes markup, a blank, an empty text, mere digits and one of 3000 letters, to try what
    // the server does with names and messages nobody would normally write.
    std::string words() {
        static const std::string TEXTS[]{"Kastor", "Vega 7", "<b>&#10;", " ", "", "1001", std::string(3000, 'a')};
        return _dice.of(TEXTS);
    }
    std::string home() { return _dice.of(members)->base().sector->id; }

    // One entry for each slot of the prototype. About a third stay empty, and the others get a
    // module that fits the kind of slot, or now and then a strange name. An unknown carrier gives
    // an empty list.
    std::vector<ModuleSlot> modules(const IPrototype* carrier) {
        std::vector<ModuleSlot> chosen;
        if (!carrier) return chosen;
        for (const Value& slot : carrier->getUnsafeValue("slots").list()) {
            const std::string& kind = tables().getSlotPrototype(slot.text())->getValue("slotType").text();
            chosen.push_back({slot.text(), _dice.oneIn(3) ? "" : name(tables().getModulesBySlotType(kind))});
        }
        return chosen;
    }
    static const PrototypeModel& tables() { return PrototypeModel::instance(); }

    // What players do, each as often as its weight says. The function fills the request.
    template <class Request, class Fill>
    void can(int weight, Fill fill) {
        for (int i = 0; i < weight; ++i)
            _deeds.push_back([this, fill](Member& member) {
                Request request;
                fill(member, request);
                // Decided when compiling, because other requests don't have these fields.
                if constexpr (std::is_base_of_v<TransactionRequest, Request>) {
                    request.purchaseType = PurchaseTypeEnum(_dice.below(3));
                    // The price is a guess and will often be wrong, so requests with a false
                    // expected cost are tried as well.
                    if (request.purchaseType != PurchaseTypeEnum::NORMAL)
                        request.expectedCost.hardCurrencyCost = number(1, 40);
                    // Just one in ten is checked, as that saves and loads the whole world twice.
                    // The cast to void gives both branches the same type, which the operator
                    // demands.
                    _dice.oneIn(10) ? checkPayment(member, request) : void(member.commander->ask(request));
                } else {
                    member.commander->player->send(request);
                }
            });
    }
    template <class Request>
    void can(int weight) {
        can<Request>(weight, [](Member&, Request&) {});
    }

    // The last two deeds aren't tied to one kind of request: the first sends any request with
    // empty fields, the second signs in again in the middle of the game.
    void addDeeds() {
        addBuilding();
        addTrading();
        addFlying();
        addFighting();
        addTalking();
        _deeds.push_back([this](Member& member) { sendAnything(*member.commander->player); });
        _deeds.push_back([this](Member& member) {
            member.commander->keepPace();  // what the server has told meanwhile is known as well
            signInAnew(member);
        });
    }

    void addBuilding() {
        // Picks a cell near one of the player's own buildings, where building has a fair chance;
        // anywhere in the whole base most tries would be pointless. The deeds below capture this
        // function by value, since they are called long after addBuilding() has returned.
        auto place = [this](Member& member, auto& request) {
            constexpr int NEAR = 12;  // cells
            const BuildingData& other = *_dice.of(member.own().buildings);
            request.locationX = number(other.baseX - NEAR, other.baseX + NEAR);
            request.locationY = number(other.baseY - NEAR, other.baseY + NEAR);
        };
        can<StarbaseBuildNewBuildingRequest>(3, [=, this](Member& member, auto& request) {
            request.buildingPrototype = name(tables().getBuildableBuildingPrototypes());
            place(member, request);
        });
        can<StarbaseMoveBuildingRequest>(1, [=, this](Member& member, auto& request) {
            request.buildingKey = id(member.own().buildings);
            place(member, request);
        });
        can<StarbaseUpgradeBuildingRequest>(
            3, [this](Member& member, auto& request) { request.buildingPersistence = id(member.own().buildings); });
        can<StarbaseRecycleBuildingRequest>(
            1, [this](Member& member, auto& request) { request.buildingPersistence = id(member.own().buildings); });
        can<StarbaseRefitBuildingRequest>(3, [this](Member& member, auto& request) {
            const BuildingData& building = *_dice.of(member.own().buildings);
            request.buildingPersistence = building.id;
            request.modules = modules(tables().getBuildingPrototype(building.type).get());
        });
        can<StarbaseRepairBaseRequest>(1);
        can<StarbaseResearchRequest>(
            2, [this](Member&, auto& request) { request.researchPrototype = name(tables().getResearchPrototypes()); });
        can<StarbaseBuildShipRequest>(3, [this](Member& member, auto& request) {  // mostly one more of a kind
            // The request is sent even so, with its fields empty, as can() sends whatever the
            // function leaves.
            if (member.own().ships.empty()) return;
            const ShipData& model = *_dice.of(member.own().ships);
            request.shipPrototype = model.prototype;
            request.modules =
                _dice.oneIn(4) ? modules(tables().getShipPrototype(model.prototype).get()) : model.modules;
        });
        can<StarbaseRefitShipRequest>(3, [this](Member& member, auto& request) {
            if (member.own().ships.empty()) return;
            const ShipData& ship = *_dice.of(member.own().ships);
            request.shipPersistence = ship.id;
            request.modules = modules(tables().getShipPrototype(ship.prototype).get());
            if (_dice.oneIn(3)) request.shipName = words();
        });
        can<StarbaseRecycleShipRequest>(
            1, [this](Member& member, auto& request) { request.shipPersistence = id(member.own().ships); });
        can<StarbaseSpeedUpTransactionRequest>(4, [this](Member& member, auto& request) {
            const auto& works = member.commander->works;
            // The commander's works map to the keys by which the server knows them. With no work
            // under way, an empty key is sent.
            request.serverKey = works.empty() ? "" : _dice.of(works).second;
            request.milliseconds = _dice.oneIn(2) ? -1 : number(1, int(HOUR));
        });
        can<StarbaseCancelTransactionRequest>(4, [this](Member& member, auto& request) {
            const auto& works = member.commander->works;
            request.serverKey = works.empty() ? "" : _dice.of(works).second;
        });
    }

    void addTrading() {
        can<StarbaseBuyResourceRequest>(1, [this](Member&, auto& request) {
            constexpr const char* ALL[]{CurrencyEnum::ALLOY, CurrencyEnum::CREDIT, CurrencyEnum::ENERGY,
                                        CurrencyEnum::SYNTHETIC, CurrencyEnum::PREMIUM};
            request.resource = _dice.of(ALL);
            request.percent = number(1, 100);
        });
        can<StarbaseBuyStoreItemRequest>(
            1, [this](Member&, auto& request) { request.buffPrototype = name(tables().getBuffPrototypes()); });
        can<StarbaseBuyOtherStoreItemRequest>(1, [this](Member&, auto& request) {
            request.storeItemPrototype = name(tables().getStoreItemPrototypes());
        });
        can<StarbaseNegotiateContractRequest>(2, [this](Member& member, auto& request) {
            // Goes first, so that the choices below stand. Without a trade route, the faction
            // remains as it was set here.
            makeUsual(request);
            request.contractPrototype = name(tables().getContractPrototypes());
            if (!member.own().tradeRoutes.empty())
                request.factionPrototype = _dice.of(member.own().tradeRoutes)->factionPrototype;
            request.fullBribe = _dice.oneIn(2);
        });
        can<StarbaseCancelContractRequest>(
            2, [this](Member& member, auto& request) { request.tradeRoutePersistence = id(member.own().tradeRoutes); });
        can<StarbaseMissionAcceptRequest>(
            1, [this](Member& member, auto& request) { request.missionPersistence = id(member.own().missions); });
        can<StarbaseMissionAcceptRewardsRequest>(
            1, [this](Member& member, auto& request) { request.missionPersistence = id(member.own().missions); });
        can<StarbaseMissionStepRequest>(1, [this](Member& member, auto& request) {
            if (!member.own().missions.empty())
                request.missionPrototype = _dice.of(member.own().missions)->missionPrototype;
            request.progress = number(1, 4);
        });
        can<StarbaseBuyoutBlueprintRequest>(1, [this](Member& member, auto& request) {
            request.blueprintPersistence = id(member.own().blueprints);
            request.partsPurchased = number(1, 3);
        });
        can<StarbaseCompleteBlueprintResearchRequest>(
            1, [this](Member& member, auto& request) { request.blueprintPersistence = id(member.own().blueprints); });
        can<StarbaseClaimDailyRequest>(1);
        can<StarbaseClaimAchievementRewardRequest>(
            1, [this](Member&, auto& request) { request.achievement = name(tables().getAchievementPrototypes()); });
    }

    void addFlying() {
        can<StarbaseUpdateFleetRequest>(2, [this](Member& member, auto& request) {
            request.fleetId = id(member.own().fleets);
            // The limit of 10 guards against the senseless numbers: for the greatest int the loop
            // ends at once instead of running two billion times, and for 0 or less it doesn't
            // start.
            for (int slot = number(0, 6); slot > 0 && slot < 10; --slot)
                request.ships.push_back(_dice.oneIn(3) ? "" : id(member.own().ships));
        });
        can<StarbaseLaunchFleetRequest>(
            6, [this](Member& member, auto& request) { request.fleets = {fleetAtHome(member)}; });
        // Zero to three fleets chosen blindly: they may be in space already, or be named twice in
        // one request.
        can<StarbaseLaunchFleetRequest>(1, [this](Member& member, auto& request) {
            for (int count = _dice.below(4); count > 0; --count) request.fleets.push_back(id(member.own().fleets));
        });
        can<StarbaseRecallFleetRequest>(
            1, [this](Member& member, auto& request) { request.fleet = fleetInSpace(member); });
        can<StarbaseRepairFleetRequest>(
            5, [this](Member& member, auto& request) { request.fleetId = fleetAtHome(member); });
        can<StarbaseRenameFleetRequest>(1, [this](Member& member, auto& request) {
            request.fleetId = id(member.own().fleets);
            request.newName = words();
        });
        can<StarbaseMoveStarbaseRequest>(1, [this](Member&, auto& request) { request.targetPlayer = player(); });
        can<StarbaseMoveStarbaseToTransgateRequest>(1, [this](Member& member, auto& request) {
            request.targetSector = home();
            request.targetTransgate = key(member.view.bodies());
        });
        can<StarbaseInstancedMissionStartRequest>(
            1, [this](Member&, auto& request) { request.instancedMissionID = "M" + std::to_string(number(1, 40)); });

        _deeds.push_back([this](Member& member) { watchSector(member, home()); });
        // The sector is empty for a fleet at home, so this also asks for a sector without a name.
        _deeds.push_back([this](Member& member) { watchSector(member, _dice.of(member.own().fleets)->sector); });
        can<SectorOrderRequest>(8, [this](Member& member, auto& request) {  // to a player's base
            request.entityId = fleetInSpace(member);
            request.orderType = OrderEnum::REMOTE_MOVE;
            const BaseData& base = _dice.of(members)->base();
            request.destinationSector = base.sector->id;
            request.targetLocationX = number(base.sectorLocationX - 300, base.sectorLocationX + 300);
            request.targetLocationY = number(int(base.sectorLocationY) - 300, int(base.sectorLocationY) + 300);
        });
        can<SectorOrderRequest>(15, [this](Member& member, auto& request) {
            request.entityId = fleetInSpace(member);
            const auto record = byID(member.own().fleets, request.entityId);
            // The player looks at the fleet's own sector first, so that the targets chosen below
            // are mostly within its reach. A strange id has no record and leaves the view as it
            // is.
            if (record && record->sector != member.view.sector) watchSector(member, record->sector);
            constexpr int ORDERS = int(OrderEnum::WAYPOINT_DOCK) + 1;
            // A third of the orders are of any kind, from 0 to the last enumerator, and the rest
            // are attacks, as fights need many tries to come about.
            request.orderType = _dice.oneIn(3) ? OrderEnum(_dice.below(ORDERS)) : OrderEnum::ATTACK;
            request.targetId = _dice.oneIn(2) ? key(member.view.bodies()) : rival(member);
            request.destinationSector = home();
        });
    }

    void addFighting() {
        // One time in six no battle at all, otherwise half the time a battle of the player's own
        // fleets if there is one, else any known battle. All returns must have the type
        // std::string, as the lambda's type is deduced from them.
        auto front = [this](Member& member) {
            const auto& own = member.commander->fleetBattles;
            const auto& all = member.commander->front;
            if (_dice.oneIn(6)) return std::string();
            if (!own.empty() && _dice.oneIn(2)) return _dice.of(own).second;
            return all.empty() ? strangeID() : _dice.of(all);
        };
        for (int weight = 5; weight > 0; --weight)
            _deeds.push_back([=, this](Member& member) { watchBattle(member, front(member)); });
        // Chooses among the units of the battle that the player watches, own and foreign alike, so
        // an order may also go to someone else's unit or aim at a friend. Without a battle, a
        // strange id results.
        auto unit = [this](Member& member) {
            std::vector<std::string> all;
            for (const auto& entity : member.commander->battle.entities) all.push_back(entity->id);
            return all.empty() || _dice.oneIn(STRANGE) ? strangeID() : _dice.of(all);
        };
        can<BattleAttackOrderRequest>(5, [=, this](Member& member, auto& request) {
            request.entityID = unit(member);
            request.targetID = unit(member);
            request.moveToTarget = _dice.oneIn(2);
        });
        can<BattleMoveOrderRequest>(2, [=, this](Member& member, auto& request) {
            request.entityID = unit(member);
            request.targetX = number(0, 4000);
            request.targetY = number(0, 4000);
        });
        can<BattleToggleModuleOrderRequest>(1, [=, this](Member& member, auto& request) {
            request.entityID = unit(member);
            request.moduleID = number(0, 10);
        });
        can<BattlePauseRequest>(1, [this](Member&, auto& request) { request.pause = _dice.oneIn(2); });
        can<BattleRetreatRequest>(1);
    }

    std::string fleetAtHome(Member& member) {
        // A copy of the list, so that erasing here doesn't touch what the player knows. Fleets
        // with an empty sector are at home. If none is left, id() gives a strange one.
        auto fleets = member.own().fleets;
        std::erase_if(fleets, [](auto& fleet) { return !fleet->sector.empty(); });
        return id(fleets);
    }
    std::string fleetInSpace(Member& member) {
        auto fleets = member.own().fleets;
        std::erase_if(fleets, [](auto& fleet) { return fleet->sector.empty(); });
        return id(fleets);
    }

    // Another player's base or fleet in the sector that the member sees.
    std::string rival(Member& member) {
        std::vector<std::string> rivals;
        for (const auto& [id, body] : member.view.bodies())
            if (std::ranges::any_of(members,
                                    [&](auto& one) { return one.get() != &member && one->id() == body->ownerId; }))
                rivals.push_back(id);
        return rivals.empty() ? strangeID() : _dice.of(rivals);
    }

    // The id is noted before the server has answered, and stays even if it refuses. The former
    // battle is dropped first, so that its units aren't taken for those of the new one.
    static void watchBattle(Member& member, const std::string& battle) {
        member.battle = battle;
        member.commander->battle.destroy();
        ProxyConnectToBattleRequest connect;
        connect.key = battle;
        member.commander->player->send(connect);
    }

    // The view is emptied before anything is asked, so that only the new answers fill it; it stays
    // empty if none come. The sector must not be passed as a reference to the member's own
    // view.sector, as the first line would clear it before it is sent.
    static void watchSector(Member& member, const std::string& sector) {
        member.view = {};
        ProxyConnectToSectorRequest connect;
        connect.key = sector;
        member.commander->player->send(connect);
        member.commander->send(SectorRequestBaselineRequest());
        member.commander->keepPace();
    }

    void addTalking() {
        can<ChatSendChatRequest>(1, [this](Member&, auto& request) {
            request.channel = ChatChannelEnum(number(1, int(ChatChannelEnum::MEMBERS)));
            request.message = words();
        });
        can<MailSendMailRequest>(1, [this](Member&, auto& request) {
            request.recipient = player();
            request.subject = words();
            request.body = words();
        });
        can<MailRequestInboxRequest>(1);
        can<LeaderboardRequest>(1, [this](Member&, auto& request) {
            request.type = LeaderboardEnum::Type(number(0, 12));
            request.scope = LeaderboardEnum::Scope(number(0, 4));
        });
        can<LeaderboardRequestPlayerProfileRequest>(1,
                                                    [this](Member&, auto& request) { request.playerKey = player(); });
        can<AllianceCreateAllianceRequest>(1, [this](Member&, auto& request) {
            request.name = words();
            request.publicAlliance = _dice.oneIn(2);
        });
        can<AllianceSendInviteRequest>(1, [this](Member&, auto& request) { request.playerKey = player(); });
        can<AlliancePromoteRequest>(1, [this](Member&, auto& request) { request.playerKey = player(); });
        can<AllianceDemoteRequest>(1, [this](Member&, auto& request) { request.playerKey = player(); });
        can<AllianceKickRequest>(1, [this](Member&, auto& request) { request.playerKey = player(); });
        can<AllianceLeaveRequest>(1);
        // The key is taken from a random member, so it often names an alliance that exists, but is
        // empty if that member has none.
        can<AllianceJoinRequest>(
            2, [this](Member&, auto& request) { request.allianceKey = _dice.of(members)->own().players[0]->alliance; });
    }

    Dice _dice;
    std::vector<std::function<void(Member&)>> _deeds;
};

}  // namespace

TEST_CASE("server: nothing is doubled, stuck or told differently, whatever five players request") {
    // The seed is part of each failure's report, so the same decisions can be played again by
    // setting it. Without settings, the seed is 1 and the length 3 minutes, which is 180,000
    // milliseconds.
    const auto seed = unsigned(setting("CASTOVAR_SEED", 1));
    INFO("CASTOVAR_SEED=", seed);
    Crowd crowd(seed);
    const double end = Clock::exact() + setting("CASTOVAR_MINUTES", 3) * 60'000;
    for (int round = 1; Clock::exact() < end; ++round) {
        crowd.act();
        // Views are compared every tenth round and the server restarts every fiftieth. In round 50
        // both happen, the comparison first, while the views are still those that the game has
        // built up.
        if (round % 10 == 0) crowd.checkViews();
        if (round % 50 == 0) crowd.restart();
    }
    // First all fleets must get home, which also ends or outlasts the battles they are in. The
    // restart after that compares a calm state, in which fewer bodies are excused for fighting.
    crowd.checkFleets();
    crowd.restart();
}
