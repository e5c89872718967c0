/*
 * Checks what a captain is given, charged and told: rankings, news, battle logs, achievements,
 * blueprints, depots and missions. Most cases build on Veteran, whose change method edits the
 * account while the server is stopped and signs the captain in again, so that the state under test
 * passes through a restart and a login. The cases about drawing blueprints need no server and work
 * on the Account and Rules of a Researcher. Expected amounts are largely read from the prototype
 * tables, so that new balancing values don't break the cases.
 */
#include <cmath>
#include <set>

#include "base/Chance.h"
#include "enum/LeaderboardEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "model/fleet/ShipVO.h"
#include "model/leaderboard/LeaderboardVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "server/Scans.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "tests/server/Commander.h"

namespace {

struct Veteran {
    Veteran() { captain->enter("Ida"); }

    // Changes the captain's account, by a restart of the server.
    template <class Change>
    void change(Change change) {
        // The ID is copied before the server stops, so that the sign-in below doesn't depend on
        // what the restart does to the player.
        const std::string guest = captain->player->guestID;
        // The account is found by the name under which the constructor entered, and the result is
        // used without a test for null, so the name must stay "Ida".
        practice.stop([&](World& world) { change(*world.findByName("Ida")); });
        practice.start();
        captain->enter("", guest);
    }
    // The server knows an achievement by the captain's id, ".achievement." and the name from the
    // table. This sends the claim without waiting for its effect; callers wait for a reply or call
    // keepPace before they read the result.
    void claim(const std::string& achievement) const {
        StarbaseClaimAchievementRewardRequest claim;
        claim.achievement = captain->id() + ".achievement." + achievement;
        captain->send(std::move(claim));
    }

    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> captain = make<Commander>(practice, clock);
};

// The record of a battle: the captain and a friend, whose fleet stays undamaged, against a patrol.
std::shared_ptr<BattleLogDetailsResponse> battle(const Account& captain, double health, int enemy, bool won = true) {
    auto battle = make<BattleLogDetailsResponse>();
    // The key is built from the enemy's rating, so cases can recognise a battle as "against 15",
    // for instance, and two battles in a log need different ratings to be told apart.
    battle->battleKey = "against " + std::to_string(enemy);
    battle->endTime = Clock::epoch();
    auto side = [](const std::string& key, int rating, double health) {
        auto info = make<BattleLogPlayerDetailInfo>();
        info->playerKey = key;
        info->fleet = make<BattleLogFleetDetailInfo>();
        info->fleet->fleetRating = rating;
        info->fleet->fleetHealth = health;
        return info;
    };
    // The order is relied on elsewhere: the friend is first and the captain last on their side. A
    // defeat just swaps the two lists, so the captain is then the last of the losers.
    battle->winners = {side("1002", 1, 1), side(captain.key(), 1, health)};
    battle->losers = {side("npc.Castovar.Patrol", enemy, 0)};
    if (!won) battle->winners.swap(battle->losers);
    return battle;
}

}  // namespace

TEST_CASE_FIXTURE(Veteran, "leaderboards: the first place of each ranking has a value above zero") {
    for (auto scope : {LeaderboardEnum::PLAYER_GLOBAL, LeaderboardEnum::ALLIANCE_GLOBAL})
        for (int number = LeaderboardEnum::BASE_RATING; number <= LeaderboardEnum::WINS_VS_BASES; ++number) {
            const auto type = LeaderboardEnum::Type(number);
            // The rankings of alliances form one block within the enumeration. They are left out
            // for the scope of players, while the other rankings are tested in both scopes.
            const bool ofAlliances = type >= LeaderboardEnum::ALLIANCE_NUM_MEMBERS &&
                                     type <= LeaderboardEnum::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING;
            if (ofAlliances && scope == LeaderboardEnum::PLAYER_GLOBAL) continue;
            CAPTURE(scope);
            CAPTURE(type);
            LeaderboardRequest request;
            request.type = type;
            request.scope = scope;
            captain->send(std::move(request));
            LeaderboardVO board;
            board.update(*captain->player->next<LeaderboardResponse>()->leaderboardData);
            const auto& rows = scope == LeaderboardEnum::PLAYER_GLOBAL ? board.players() : board.alliances();
            // The row is searched by its rank, since the order of the rows isn't what is tested
            // here.
            auto best = std::ranges::find(rows, 1, [=](auto& row) { return row[type].rank; });
            REQUIRE(best != rows.end());
            CHECK((*best)[type].value > 0);
        }
}

TEST_CASE_FIXTURE(Veteran, "leaderboards: all events of a season count alike") {
    change([](Account& ida) {
        ida.addScore("Event_ResourcesSalvaged_2027", 15'000);  // the second of five prizes
        ida.addScore("Event_Wins_2026", 10);                   // the first one
    });
    LeaderboardRequest request;
    request.type = LeaderboardEnum::PVP_EVENT_QUARTER;
    request.scope = LeaderboardEnum::PLAYER_GLOBAL;
    captain->send(std::move(request));
    const auto board = captain->player->next<LeaderboardResponse>()->leaderboardData;
    const auto own = std::ranges::find(board->players, captain->id(), [](auto& row) { return row->playerKey; });
    CHECK((*own)->currentPVPEvent == 15'000);
    // The season can't simply add up the raw scores, which would make 15,010 and let the salvage
    // event outweigh the wins. Its 300 comes from the prizes reached in the two events.
    CHECK((*own)->currentPVPEventQuarter == 300);
}

TEST_CASE_FIXTURE(Veteran, "news: they tell how the captain's fleet fared in a missed battle") {
    constexpr struct {
        bool won, retreats;
        double health;
        const char* title;
    } CASES[] = {{true, false, 0.2, "Won"},
                 {true, false, 0, "Fallen"},
                 {false, false, 0, "Beaten"},
                 {true, true, 0.2, "Welcome"},  // no news of the battle
                 {true, true, 0, "Fallen"}};
    for (const auto& [won, retreats, health, title] : CASES) {
        CAPTURE(retreats);
        change([&](Account& ida) {
            // The captain was last online an hour ago and the battle ends now, which makes it a
            // missed one.
            ida.lastOnline = Clock::epoch() - Rules::HOUR;
            ida.battles = {battle(ida, health, 1, won)};
            if (!retreats) return;
            // A retreat moves the captain's fleet to the losers although his side wins. The
            // winners {friend, Ida} become {friend}, and the losers {patrol} become {patrol, Ida}.
            // The friend gets the captain's faction, and Ida's entry is copied to the losers
            // before it is removed from the winners.
            auto& winners = ida.battles[0]->winners;
            winners[0]->faction = ida.player().faction;
            ida.battles[0]->losers.push_back(winners[1]);
            winners.pop_back();
        });
        CHECK(captain->news.front() == "CodeString.News." + std::string(title) + ".Title");
    }
}

TEST_CASE_FIXTURE(Veteran, "news: they tell that the base's protection has ended during an absence") {
    // With an absence of two hours, -3 means that the protection ended before the captain left, -1
    // that it ended while he was away, and 1 that it still lasts. Only the middle one is news.
    for (double hours : {-3, -1, 1}) {  // until the protection ends; the captain has been away for two
        change([=](Account& ida) {
            ida.lastOnline = Clock::epoch() - 2 * Rules::HOUR;
            ida.base().bubbleEnds = Clock::epoch() + hours * Rules::HOUR;
        });
        CHECK(std::ranges::count(captain->news, "CodeString.News.Unprotected.Title") == (hours == -1));
        if (hours != -1) continue;
        // The list is emptied to show that the news comes with the login and isn't repeated during
        // play.
        captain->news.clear();
        captain->play(2);
        CHECK(captain->news.empty());
        StarbaseBuyStoreItemRequest protection;
        protection.buffPrototype = "Bubble_1d";
        protection.expectedCost.hardCurrencyCost = 1;
        REQUIRE(captain->ask(protection));
        captain->play(2);
        CHECK(captain->news == std::vector<std::string>{""});  // withdrawn
    }
}

TEST_CASE_FIXTURE(Veteran, "news: absent captains are warned of attacks only if other players could attack them") {
    // Does the same as change, but signs in with a plain TestPlayer, because the text of the news
    // is compared here and not its title. The absence and the end of the protection are set anew
    // in every call, so it can be used repeatedly.
    auto newsAfterProtection = [this] {
        const std::string guest = captain->player->guestID;
        practice.stop([](World& world) {
            Account& ida = *world.findByName("Ida");
            ida.lastOnline = Clock::epoch() - 2 * Rules::HOUR;
            ida.base().bubbleEnds = Clock::epoch() - Rules::HOUR;
        });
        practice.start();
        auto player = make<TestPlayer>(practice);
        player->enter("", guest);
        return player->next<StarbaseMotdListResponse>()->motds.front()->text;
    };
    auto other = make<TestPlayer>(practice);
    other->settle("Odo");  // of the same faction
    CHECK(newsAfterProtection() == "CodeString.News.Unprotected.Text");
    // Faction and race must be set before settle founds the second account. Uma is then the first
    // player of another faction, and the text has to change from a general hint to one about
    // rivals.
    other->faction = "Ziriraza";
    other->race = "Lacerta_Male1";
    other->settle("Uma");
    CHECK(newsAfterProtection() == "CodeString.News.Unprotected.Rivals");
}

TEST_CASE_FIXTURE(Veteran, "news: setting the clock back doesn't make news of battles that the captain has seen") {
    // The sign-in within change already shows Ida this battle, so it must not be reported again
    // later.
    change([&](Account& ida) { ida.battles = {battle(ida, 1, 1)}; });
    clock.setDay(-3 * Rules::HOUR);
    // The server stops while the clock is set back, so by its readings the battle ends after Ida
    // was last online. Comparing just these two times would make it news again. The six hours pass
    // during the stop and bring the clock beyond the old time.
    change([this](Account&) { clock.advance(6 * Rules::HOUR); });
    CHECK(captain->news.front() == "CodeString.News.Welcome.Title");
}

TEST_CASE_FIXTURE(Veteran, "battle log: the best raids are the victories over the strongest enemies") {
    constexpr int MOST = 10;
    change([&](Account& ida) {
        // Of the 20 battles the one against 15 is a defeat. The ten best victories are therefore
        // those against 10 to 20 without 15, which shows that the defeat leaves its place to the
        // next weaker enemy.
        for (int enemy = 1; enemy <= 2 * MOST; ++enemy) ida.battles.push_back(battle(ida, 1, enemy, enemy != MOST + 5));
    });
    std::set<std::string> best, expected;
    for (const Value& raid : Value::parse(askLogin(practice, "/battles?bestpve", {}).body).list())
        best.insert(raid["_id"].text());
    for (int enemy = MOST; enemy <= 2 * MOST; ++enemy)
        if (enemy != MOST + 5) expected.insert("against " + std::to_string(enemy));
    CHECK(best == expected);
}

TEST_CASE_FIXTURE(Veteran, "battle log: the lists of all players' battles end with the fiftieth newest") {
    constexpr int MOST = 50;
    change([&](Account& ida) {
        for (int number = 1; number <= 2 * MOST; ++number) {
            ida.battles.push_back(battle(ida, 1, number));
            // A captain's key in place of the patrol's makes this a battle between players, as the
            // list asked for below holds such ones.
            ida.battles.back()->losers[0]->playerKey = "1001";
            // The battles would otherwise end at almost the same time. One more millisecond for
            // each makes the higher number the newer battle, so the list must run from 100 down to
            // 51.
            ida.battles.back()->endTime += number;
        }
    });
    const auto listed = Value::parse(askLogin(practice, "/battles?pvpfleet", {}).body).list();
    // The size is required, not just checked, because front and back below need a filled list.
    REQUIRE(listed.size() == MOST);
    CHECK(listed.front()["_id"].text() == "against " + std::to_string(2 * MOST));
    CHECK(listed.back()["_id"].text() == "against " + std::to_string(MOST + 1));
}

TEST_CASE_FIXTURE(Veteran, "battle log: a captain's list also has the battles that only his enemy's log still has") {
    change([&](Account& ida) { ida.battles = {battle(ida, 1, 1)}; });
    practice.stop([&](World& world) {
        // This battle is put into the other captain's log alone. His key replaces the patrol's, so
        // it also counts as one between players, whereas the battle in Ida's own log stays one
        // against a patrol.
        auto siege = battle(*world.findByName("Ida"), 1, 2);
        Account& enemy = *world.captains.front();
        siege->losers[0]->playerKey = enemy.key();
        enemy.battles = {siege};
    });
    practice.start();
    auto listed = [&](const std::string& filter) {
        const std::string answer = askLogin(practice, "/battles?p=" + captain->id() + filter, {}).body;
        std::set<std::string> keys;
        for (const Value& one : Value::parse(answer).list()) keys.insert(one["_id"].text());
        return keys;
    };
    CHECK(listed("") == std::set<std::string>{"against 1", "against 2"});
    CHECK(listed("&pvp=true") == std::set<std::string>{"against 2"});
    CHECK(listed("&pve=true") == std::set<std::string>{"against 1"});
}

TEST_CASE_FIXTURE(Veteran, "achievements: a high one brings parts of a blueprint, once") {
    constexpr const char* THIRD = "Victor_3";
    const auto record = PrototypeModel::instance().getAchievementPrototypeByName(THIRD);
    change([&](Account& ida) {
        // The score is raised by just what the table asks for, so the claim also shows that the
        // threshold itself is enough.
        ida.addScore("Wins", record->getValue("scoreRequired").number());
        ida.base().stock = {.credits = 4'000'000'000};
    });
    const double parts = captain->score("BlueprintParts");
    // The second claim must bring nothing, so the score below may rise by the reward of a single
    // one.
    for (int clicks = 0; clicks < 2; ++clicks) claim(THIRD);
    captain->keepPace();
    CHECK(captain->score("BlueprintParts") == parts + record->getValue("blueprintRewardParts").integer());
}

TEST_CASE_FIXTURE(Veteran, "depots: rewards that exceed the capacity arrive in full, as soon as there is room") {
    constexpr double MINUTE = 60, VAULTS = 2;
    constexpr int MORNINGS = 3;
    const BaseVO& base = *StarbaseModel::instance().getBaseByID(captain->own->bases[0]->id);
    const Resources full = base.caps();
    // Three mornings of two minutes are 3 * 2 * 60 = 360 seconds, a tenth of an hour's income.
    // Each morning rests for one minute, so the bound leaves room for the time that signing in
    // takes.
    const double income = base.baseCreditIncome() * MORNINGS * 2 * MINUTE / 3600;  // at most
    auto comeWith = [this](const Resources& stock) {
        change([&](Account& ida) {
            ida.addScore("Wins", 100);
            ida.base().stock = stock;
            // The stock is dated to the present, so that no income for earlier time is added to it
            // at the next start.
            ida.base().lastUpdateTimeUTCMillis = Clock::epoch();
        });
    };
    auto stock = [this] {
        captain->keepPace();
        return captain->own->bases[0]->stock;
    };
    comeWith(full);
    // The reward counts in full depots: 2 stands for twice the capacity in credits, which is added
    // to the expected sum below. It has to be changed before the claim that uses it.
    PrototypeModel::instance().getAchievementPrototypeByName("Victor_1")->overrideValue("creditsReward", VAULTS);
    claim("Victor_1");
    captain->send(StarbaseClaimDailyRequest());
    Resources given = captain->player->next<StarbaseDailyRewardResponse>()->reward;
    given.credits += VAULTS * full.credits;
    // The depots were full, so the credits must not rise above the capacity; the rewards have to
    // wait.
    CHECK(stock().credits == full.credits);

    Resources come;
    for (int morning = 0; morning < MORNINGS; ++morning) {
        // Emptying the depots makes room for one load, and each load is added up. Two loads of
        // credits and the daily crate don't fit into two mornings, hence the third.
        comeWith({});
        CHECK(stock().credits == 0);
        captain->rest(MINUTE);
        come += stock();
    }
    for (auto one : Resources::ALL) {
        // Nothing of the rewards may be lost, and nothing beyond the income may be added. This is
        // compared for every resource, as the daily crate isn't limited to credits.
        CHECK(come.*one >= given.*one);
        CHECK(come.*one <= given.*one + income);
    }
}

TEST_CASE_FIXTURE(Veteran,
                  "blueprints: surplus parts go to incomplete ones, and become palladium if all are complete") {
    constexpr const char* FIFTH = "Victor_5";
    constexpr int LACKED = 2;
    const PrototypeModel& tables = PrototypeModel::instance();
    const auto record = tables.getAchievementPrototypeByName(FIFTH);
    const double price = tables.getConstantPrototypeValueByName("blueprintPartsCostUncommon").number();
    std::map<std::string, int> whole;
    std::vector<std::shared_ptr<BlueprintData>> blueprints;
    int lacked = 0;
    for (const auto& research : tables.getResearchPrototypes()) {
        auto blueprint = tables.getBlueprintPrototype(research->name());
        if (!blueprint) continue;
        const int parts = whole[blueprint->name()] = blueprint->getValue("parts").integer();
        // A part may be missing just from blueprints that are open to every faction, so that the
        // captain is sure to be able to complete them.
        const bool isForAll = research->getUnsafeValue("requiredFaction").text().empty();
        auto& owned = blueprints.emplace_back(make<BlueprintData>());
        owned->id = owned->blueprintPrototype = blueprint->name();
        // The counter rises only for blueprints that are open to all, because && skips it for the
        // others. The first two of them lack one part each, and the rest are complete.
        owned->partsCollected = owned->partsCollectedBank = isForAll && lacked++ < LACKED ? parts - 1 : parts;
    }
    change([&](Account& ida) {
        ida.addScore("Wins", record->getValue("scoreRequired").number());
        ida.base().stock = {};
        ida.property->blueprints = blueprints;
    });
    const double palladium = captain->own->players[0]->premium;
    claim(FIFTH);
    captain->keepPace();
    for (const auto& owned : captain->own->blueprints) CHECK(owned->partsCollected == whole[owned->blueprintPrototype]);
    // Two of the rewarded parts fill the gaps and the rest is paid out. A reward of 10 parts would
    // leave 8 of them, each worth the price of an uncommon part, on top of the palladium that the
    // achievement itself brings.
    const double rest = record->getValue("blueprintRewardParts").number() - LACKED;
    CHECK(captain->own->players[0]->premium - palladium ==
          record->getValue("hardCurrencyReward").number() + rest * price);
}

TEST_CASE_FIXTURE(Veteran, "sectors: the gates lead to as many as the last achievement asks for") {
    // The captain signs in once more so that the server sends the list of sectors again, which can
    // then be read as the next message.
    captain->player->signIn();
    const auto told = captain->player->next<UniverseSectorListResponse>();
    captain->watchSector(captain->own->bases[0]->sector->id);
    std::set<std::string> reached;
    for (const auto& sector : told->sectors) reached.insert(sector->id);
    const PrototypeModel& tables = PrototypeModel::instance();
    for (const auto& [id, body] : captain->bodies) {
        if (body->type != SectorEntityTypeEnum::TRANS_GATE) continue;
        // A gate's additionalInfo names a group of further destinations. They count only if the
        // server has listed them among the private sectors, and the set keeps a sector that
        // several gates lead to from counting twice.
        for (const auto& place :
             tables.getTransgateCustomDestinationGroupByCustomDestinationGroup(body->additionalInfo))
            if (byID(told->privateSectors, place->getValue("sectorKey").text()))
                reached.insert(place->getValue("sectorKey").text());
    }
    // The home sector doesn't count as a visited one, so it is taken out after both sources have
    // been gathered.
    reached.erase(captain->own->bases[0]->sector->id);
    CHECK(double(reached.size()) ==
          tables.getAchievementPrototypeByName("Pathfinder_5")->getValue("scoreRequired").number());
}

namespace {

// A captain whose laboratories have this level.
struct Researcher {
    explicit Researcher(int level) {
        captain.property->players = {make<BaselinePlayerData>()};
        captain.property->bases = {make<BaseData>()};
        for (const char* laboratory :
             {"ShipDesignFacility", "WeaponsDesignFacility", "DefenseDesignFacility", "AdvancedTechFacility"}) {
            auto& building = captain.property->buildings.emplace_back(make<BuildingData>());
            // The type is the laboratory's name followed by its level, such as
            // "WeaponsDesignFacility4", and also serves as the id, since there is one of each.
            building->id = building->type = laboratory + std::to_string(level);
        }
        // The rules are given the captain after his player, base and buildings are complete.
        rules.enter(captain);
    }
    Rules rules;
    Account captain;
};

}  // namespace

TEST_CASE("blueprints: each can be found with an enemy of some level") {
    constexpr int STRONGEST = 52, DRAWN = 200;
    Researcher one(10);
    std::set<std::string> carried;
    // Blueprints can be bound to a faction, so a captain of one faction alone wouldn't meet all of
    // them.
    for (const char* people : {"VUR", "Zavovovudiv", "Ziriraza"}) {
        one.captain.player().faction = people;
        for (int level = 0; level <= STRONGEST; ++level)
            for (int i = 0; i < DRAWN; ++i) {
                // The chance isn't random but runs from 0 to 0.995 in 200 even steps, so the
                // result is the same in every run. Nothing is granted between the draws, so what
                // the captain owns doesn't shift them.
                const FixedChance fixed({}, double(i) / DRAWN);
                carried.insert(drawBlueprint(one.captain, one.rules, level));
            }
    }
    for (const Value& blueprint : one.rules.texts.records("Blueprint"))
        CHECK(carried.contains(blueprint["key"].text()));
}

TEST_CASE("blueprints: the finds of some weeks complete several, all for laboratories that the captain can soon have") {
    constexpr int LABORATORIES = 4, FINDS = 60;
    for (auto [enemy, least] : {std::pair{5, 8}, {15, 2}}) {  // stronger enemies carry blueprints of more parts
        CAPTURE(enemy);
        Researcher one(LABORATORIES);
        int whole = 0;
        for (int i = 0; i < FINDS; ++i) {
            const std::string name = drawBlueprint(one.captain, one.rules, enemy);
            grantBlueprint(one.captain, name, 1);
            const auto research = one.rules.tables.getResearchPrototypeByName(name);
            // With laboratories of level 4 a find may need level 5 at most, which is one upgrade
            // away.
            CHECK(research->getValue("requiredBuildingLevel").integer() <= LABORATORIES + 1);
            // A find counts if the blueprint is complete once its part has been granted. Chance
            // isn't fixed here, so least is a lower bound and not the expected number.
            whole += one.captain.blueprint(name)->partsCollected ==
                     one.rules.tables.getBlueprintPrototype(name)->getValue("parts").integer();
        }
        CHECK(whole >= least);
    }
}

TEST_CASE("blueprints: strong enemies complete a begun one of the next lower rarity, but begin no further ones") {
    constexpr int LABORATORIES = 10, FINDS = 200;
    for (int enemy : {15, 30}) {
        CAPTURE(enemy);
        Researcher one(LABORATORIES);
        // Draws and at once grants one part, so each find influences the next draw. It returns the
        // prototype, which is compared by its address below.
        auto find = [&](int level) {
            const std::string name = drawBlueprint(one.captain, one.rules, level);
            grantBlueprint(one.captain, name, 1);
            return one.rules.tables.getBlueprintPrototype(name);
        };
        // An enemy weaker by the levels of one rarity begins the blueprint. Its owned record is
        // kept by pointer, so the parts granted later show in partsCollected.
        const auto begun = find(enemy - LEVELS_A_RARITY);
        const auto owned = one.captain.blueprint(begun->name());
        const int parts = begun->getValue("parts").integer();
        for (int i = 0; i < FINDS && owned->partsCollected < parts; ++i) {
            const auto found = find(enemy);
            // The strong enemy may add to the begun blueprint, but another find of the same rarity
            // would mean that he has begun a further one of the lower rarity.
            if (found != begun) CHECK(found->getValue("rarity").text() != begun->getValue("rarity").text());
        }
        CHECK(owned->partsCollected == parts);
    }
}

TEST_CASE_FIXTURE(Veteran, "prices: what brings nothing costs nothing") {
    constexpr double EVERYTHING = 4'000'000'000;
    const PrototypeModel& tables = PrototypeModel::instance();
    std::vector<std::shared_ptr<BlueprintData>> blueprints;
    for (const auto& research : tables.getResearchPrototypes()) {
        auto blueprint = tables.getBlueprintPrototype(research->name());
        if (!blueprint) continue;
        auto& owned = blueprints.emplace_back(make<BlueprintData>());
        owned->id = owned->blueprintPrototype = blueprint->name();
        owned->partsCollected = owned->partsCollectedBank = blueprint->getValue("parts").integer();
    }
    const std::string found = blueprints.front()->id;
    change([&](Account& ida) {
        ida.base().stock = {EVERYTHING, EVERYTHING, EVERYTHING, EVERYTHING};
        ida.property->blueprints = blueprints;
        // One battle has two offers: the one without a blueprint is for the scan, the one with a
        // found blueprint for the exchange. Both requests below name the same battle.
        for (const char* blueprint : {"", found.c_str()}) {
            auto& offer = *ida.scans.emplace_back(make<ScanOffer>());
            offer.battle = "battle";
            offer.blueprint = blueprint;
            offer.ends = Clock::epoch() + 60'000;
        }
    });
    StarbaseRerollBlueprintChanceRequest scan;
    StarbaseRerollBlueprintReceivedRequest exchange;
    scan.battleKey = exchange.battleKey = "battle";
    StarbaseBuyResourceRequest fill;
    fill.resource = "alloy";
    fill.percent = 100;
    fill.expectedCost.hardCurrencyCost = 1;

    const unsigned palladium = captain->own->players[0]->premium;
    // The depots already hold far more than they can, so filling them to 100 percent would bring
    // nothing and is refused.
    CHECK_FALSE(captain->ask(fill));
    CHECK(captain->ask(exchange));  // the captain has all other blueprints: nothing is exchanged, so nothing is paid
    CHECK(captain->own->players[0]->premium == palladium);
    CHECK(captain->ask(scan));  // the depots are full, so its find waits for room
    CHECK(captain->own->players[0]->premium < palladium);
}

TEST_CASE_FIXTURE(Veteran, "blueprints: exchanging a part doesn't change the score for found parts") {
    change([](Account& ida) {
        auto& offer = *ida.scans.emplace_back(make<ScanOffer>());
        offer.battle = "battle";
        // The offer names a blueprint that the captain already has a part of, as an exchange gives
        // this part away for another.
        offer.blueprint = ida.property->blueprints.front()->blueprintPrototype;
        offer.ends = Clock::epoch() + 60'000;
    });
    const double found = captain->score("BlueprintParts");
    StarbaseRerollBlueprintReceivedRequest exchange;
    exchange.battleKey = "battle";
    REQUIRE(captain->ask(exchange));
    CHECK(captain->score("BlueprintParts") == found);
}

TEST_CASE_FIXTURE(Veteran, "battle log: it names the blueprint that a scan or an exchange has brought since") {
    // Request and result are template parameters, as a scan and an exchange differ just in these
    // and in what the captain had before. The blueprint is taken by value, so it stays valid when
    // the restart replaces the records from which the caller reads it.
    auto found = [this]<class Request, class Result>(const std::string before) {  // the captain's records change
        const std::string guest = captain->player->guestID;
        practice.stop([&](World& world) {
            Account& ida = *world.findByName("Ida");
            const auto log = battle(ida, 1, 1);
            log->winners.back()->blueprintGained = before;
            ida.battles = {log};
            // This copy still names no blueprint, so the details asked for below are right only if
            // the find is entered there, too.
            world.captains.front()->battles = {battle(ida, 1, 1)};  // an ally has a copy, which the server finds first
            auto& offer = *ida.scans.emplace_back(make<ScanOffer>());
            offer.battle = log->battleKey;
            offer.blueprint = before;
            offer.ends = Clock::epoch() + 60'000;
        });
        practice.start();
        captain->enter("", guest);
        // Fixes the draw for the rest of the lambda, so it has to exist before the request is
        // sent.
        const FixedChance lucky({});
        Request request;
        request.battleKey = "against 1";
        captain->player->begin(request);
        const std::string brought = captain->player->next<Result>()->blueprintPrototype;
        BattleLogDetailRequest look;
        look.battleLogID = request.battleKey;
        captain->send(std::move(look));
        const std::string logged = captain->player->next<BattleLogDetailsResponse>()->winners.back()->blueprintGained;
        CHECK(!brought.empty());
        CHECK(brought != before);
        CHECK(logged == brought);
    };
    found.operator()<StarbaseRerollBlueprintChanceRequest, StarbaseRerollChanceResultResponse>("");
    found.operator()<StarbaseRerollBlueprintReceivedRequest, StarbaseRerollReceivedResultResponse>(
        captain->own->blueprints.front()->blueprintPrototype);
}

TEST_CASE_FIXTURE(Veteran, "scores: a new sector counts once, and so does salvage") {
    const std::string fleet = captain->fleet()->id, home = captain->own->bases[0]->sector->id;
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(launch));
    captain->watchSector(home);
    // Takes the first body of the type in the order of the map; the distance isn't looked at. The
    // result is used without a check, so the watched sector must have such a body.
    auto nearest = [&](SectorEntityTypeEnum type) {
        return std::ranges::find_if(captain->bodies, [=](auto& body) { return body.second->type == type; })->first;
    };
    captain->order(fleet, OrderEnum::SALVAGE, nearest(SectorEntityTypeEnum::DERELICT));
    captain->play([&] { return captain->fleet()->currentCargo > 0; });
    // The cargo was empty before, so an equal score shows that the load was counted a single time.
    CHECK(captain->score("ResourcesSalvaged") == captain->fleet()->currentCargo);

    const std::string there = home == "sector.2" ? "sector.3" : "sector.2";
    // Leaving for the new sector counts one. Coming home adds nothing, and neither does the second
    // visit, so the score stays 1 after each of the three journeys.
    for (const std::string& to : {there, home, there}) {
        // The gate is searched among the bodies in view, so the view has to follow the fleet
        // before each journey.
        captain->watchSector(captain->fleet()->sector);
        captain->order(fleet, OrderEnum::TRANS_GATE_TRAVEL, nearest(SectorEntityTypeEnum::TRANS_GATE), to);
        captain->play([&] { return captain->fleet()->sector == to; });
        CHECK(captain->score("SectorsVisited") == 1);
    }
}

TEST_CASE_FIXTURE(Veteran,
                  "fleet: speed, hold and loading are as the client shows them, and loading goes on after a restart") {
    constexpr double PACE = 0.5;    // distance per second for each point of ShipVO::mapSpeed()
    constexpr double PORTION = 20;  // goods that are loaded at a time for each point of ShipVO::loadSpeed()
    const std::string fleet = captain->fleet()->id;
    change([&](Account& ida) {  // older servers ignored the modules
        // A wrong capacity is stored on purpose: the server has to work it out anew from the ship
        // and its modules.
        ida.property->fleets[0]->cargoCapacity = 1;
        for (const auto& ship : ida.property->ships) {
            if (ship->fleetOwner != fleet) continue;
            ship->prototype = "VUR_Corvette3";
            ship->modules = {{"Corvette3_Weapon1", "PulseLaser1"}, {"Corvette3_Tech1", "WarpScrambler5"}};
            // Just the ship in the first position stays in the fleet, so the fleet's values are
            // those of a single ship and can be compared with one ShipVO.
            if (ship->positionIndex > 0) ship->fleetOwner.clear();
        }
    });
    ShipVO ship;
    for (const auto& data : captain->own->ships)
        if (data->fleetOwner == fleet)
            ship.importData(*data, PrototypeModel::instance().getShipPrototype(data->prototype));
    CHECK(captain->fleet()->cargoCapacity == ship.cargo());

    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(launch));
    captain->watchSector(captain->own->bases[0]->sector->id);
    captain->play([&] { return captain->bodies.contains(fleet); });
    const auto start = captain->bodies[fleet];
    std::string wreck;
    double way = 0;
    for (const auto& [id, body] : captain->bodies) {
        const double there = distance(body->location(), start->location());
        // Keeps the wreck that is farthest away. A long flight makes the few seconds of tolerance
        // small compared with the time that is measured.
        if (body->type != SectorEntityTypeEnum::DERELICT || there < way) continue;
        wreck = id;
        way = there;
    }
    const double begun = Clock::epoch();
    captain->order(fleet, OrderEnum::SALVAGE, wreck);
    captain->play([&] { return captain->fleet()->currentCargo > 0; });
    constexpr double WHOLE_SECONDS = 4;  // until the cargo is loaded, and the client told of it
    // The flight should take the way divided by the pace. A mapSpeed of 100, for example, would
    // make 50 a second, so a way of 1000 would take 20 seconds.
    CHECK(std::abs((Clock::epoch() - begun) / 1000 - way / (PACE * ship.mapSpeed())) < WHOLE_SECONDS);
    const double crate = captain->fleet()->currentCargo;
    CHECK(crate == std::floor(PORTION * ship.loadSpeed()));
    // Changes nothing and serves as a mere restart in the middle of loading; the cargo must then
    // grow without a new order.
    change([](Account&) {});
    captain->play([&] { return captain->fleet()->currentCargo > crate; });
}

TEST_CASE_FIXTURE(Veteran, "missions: a fleet that reaches the marker early waits until the mission is accepted") {
    const std::string fleet = captain->fleet()->id;
    // Fetches the mission anew at each use, because the record may be replaced when its progress
    // changes.
    auto mission = [this] { return captain->own->missions.back(); };
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(launch));
    captain->watchSector(mission()->sector);
    captain->play([this] { return !captain->markers.empty(); });
    captain->order(fleet, OrderEnum::WAYPOINT_TRAVEL, captain->markers.begin()->first);
    // Ten minutes are ample time to reach the marker. The progress must still be 0, and after the
    // acceptance it has to rise without a further order to the fleet.
    captain->play(600);
    CHECK(mission()->progress == 0);
    StarbaseMissionAcceptRequest yes;
    yes.missionPersistence = mission()->id;
    REQUIRE(captain->ask(yes));
    captain->play(2);
    CHECK(mission()->progress == 1);
}

TEST_CASE_FIXTURE(Veteran, "achievements: a login tells which rewards can be claimed, once") {
    constexpr int MINUTE = 60;
    CHECK(captain->waiting > 0);
    const int waiting = captain->waiting;
    captain->play(2 * MINUTE);
    // The number told at login must not change during two minutes of play, nor may these rewards
    // be reported again as newly earned.
    CHECK(captain->waiting == waiting);
    CHECK(captain->earned == 0);
}

TEST_CASE_FIXTURE(Veteran, "sleep: after a night there is income, and news of the daily crate") {
    auto claim = [this] {
        captain->send(StarbaseClaimDailyRequest());
        captain->play(2);
        // A lost connection gives an empty list, which equals neither an offer nor its withdrawal,
        // so the check fails instead of passing on old news.
        return captain->player->connected() ? captain->news : std::vector<std::string>();
    };
    const std::string offer = "CodeString.News.Crate.Title";
    CHECK(captain->news.back() == offer);
    CHECK(claim() == std::vector<std::string>{""});  // the offer is withdrawn
    // The depots are emptied so that the income of the night has room. The sign-in that follows
    // must not offer the crate again, as it has been claimed.
    change([](Account& ida) { ida.base().stock = {}; });
    CHECK(std::ranges::count(captain->news, offer) == 0);
    const double credits = captain->own->bases[0]->stock.credits;
    for (double hours : {21, 50}) {  // after the second one the week of crates begins anew
        // The machine sleeps while the captain stays signed in, so both the offer and the income
        // have to come without a new login.
        clock.sleep(hours * Rules::HOUR);
        captain->play(1);
        CHECK(captain->news == std::vector{offer});
        CHECK(captain->own->bases[0]->stock.credits > credits);
        // Two further minutes without news show that the offer is made once and not repeated until
        // it is claimed.
        captain->news.clear();
        captain->play(120);
        CHECK(captain->news.empty());
        CHECK(claim() == std::vector<std::string>{""});
    }
}
