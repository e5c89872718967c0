/*
 * Plays sieges, fights between fleets, and the orders and news around them on a practice server
 * with a clock that the tests move by hand. Feud builds the scene and restarts the server, with
 * changes to the stored world where a case needs them. A case gives orders through a Commander,
 * plays until a condition holds, and compares what the captains were told. While one captain
 * plays, another one's copy of the world can lag behind, which is why keepPace often comes before
 * a look at it. Captains who were invited or are offline must be logged in by the case after a
 * restart.
 */
#include <doctest/doctest.h>

#include <optional>

#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/motd/MotDModel.h"
#include "model/prototype/PrototypeModel.h"
#include "server/World.h"
#include "server/battle/Crews.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "tests/server/Commander.h"

namespace {

// Two captains of different factions. Ada's fleets 0 and HELP are in space; Bo's base is their target.
struct Feud {
    enum Rival { GROWN, BEGINNER, MUCH_WEAKER, IN_TRAINING };  // what Bo is to Ada, who always has a grown base
    // Ada enters while beginners is still off and keeps her grown base; the restart then makes Bo
    // start as a beginner. With BEGINNER and IN_TRAINING her experience is set to 0 to match his,
    // with MUCH_WEAKER it stays. Of these three, only IN_TRAINING leaves him in the training,
    // since the other two skip it.
    explicit Feud(Rival rival = GROWN) {
        ada->enter("Ada");
        if (rival != GROWN) {
            practice.options.beginners = true;
            restart([&](World& world) {
                if (rival != MUCH_WEAKER)
                    // No more experienced than Bo, but with a grown captain's fleets.
                    world.find(ada->id())->player().xp = 0;
            });
        }
        bo->enter("Bo", "", "Ziriraza", "Lacerta_Male1");
        if (rival == BEGINNER || rival == MUCH_WEAKER) bo->send(StarbaseSkipTrainingRequest());
        launch(*ada, {ada->fleet()->id, ada->fleet(HELP)->id});
    }

    // The change is applied to the world between stop and start. Ada and Bo log in again by guest
    // ID if they have a player; a test that sets player to nullptr keeps them away. Other captains
    // aren't in the list and need their own enter, and a battle must be watched anew.
    void restart(const std::function<void(World&)>& change = {}) {
        practice.stop(change);
        practice.start();
        for (const auto& captain : {ada, bo})
            if (captain->player) captain->enter("", captain->player->guestID);
    }

    void leaveAlone(int seconds) {  // lets time pass without clients; the server saves after each turn
        constexpr int TICKS = 10;
        for (int tick = 0; tick < seconds * TICKS; ++tick) {
            clock.advance(1000.0 / TICKS);
            Loop::turn();
            practice.server->save();
        }
    }

    static void launch(Commander& captain, const std::vector<std::string>& fleets) {
        StarbaseLaunchFleetRequest request;
        request.fleets = fleets;
        REQUIRE(captain.ask(request));
        captain.play(1);
    }

    static std::string gateNear(Commander& captain) {  // in the sector of the first fleet
        // The bodies come from the watched sector, so watching must come first. There must be a
        // gate in it, as the result of the search is used at once.
        captain.watchSector(captain.fleet()->sector);
        return std::ranges::find(captain.bodies, SectorEntityTypeEnum::TRANS_GATE,
                                 [](auto& body) { return body.second->type; })
            ->first;
    }

    void visit() { visit(*ada, {0, HELP}); }
    void visit(Commander& guest, const std::vector<std::size_t>& fleets) const {
        const std::string to = bo->own->bases[0]->sector->id;
        // One gate serves for the whole group, so the fleets must be in the sector of the guest's
        // first fleet.
        const std::string gate = gateNear(guest);
        for (std::size_t index : fleets) guest.order(guest.fleet(index)->id, OrderEnum::TRANS_GATE_TRAVEL, gate, to);
        guest.play([&] {
            return std::ranges::all_of(fleets, [&](std::size_t index) { return guest.fleet(index)->sector == to; });
        });
        guest.watchSector(to);
    }
    void approach(Commander& captain, std::size_t fleet = 0) const {  // flies to Bo's base, and waits there
        captain.order(captain.fleet(fleet)->id, OrderEnum::MOVE, home());
        captain.play(120);
    }
    // Another captain, whose first fleet also flies to Bo's sector.
    std::shared_ptr<Commander> invite(const std::string& name, const std::string& faction, const std::string& race) {
        auto guest = make<Commander>(practice, clock);
        guest->enter(name, "", faction, race);
        launch(*guest, {guest->fleet()->id});
        visit(*guest, {0});
        return guest;
    }
    // These fleets fly to Bo's first fleet, and attack it together.
    void attackTogether(const std::vector<std::pair<Commander*, std::size_t>>& attackers) const {
        // First everybody comes near, and only then do the attacks begin, one after the other. So
        // the later ones have a short way and find the battle of the first still open to them.
        for (const auto& [captain, fleet] : attackers) approach(*captain, fleet);
        for (const auto& [captain, index] : attackers) {
            const std::string fleet = captain->fleet(index)->id;
            captain->order(fleet, OrderEnum::ATTACK, bo->fleet()->id);
            captain->play([&] { return !captain->fleetBattle(fleet).empty(); });
        }
    }
    void guard() const {  // Bo's protection ends, and Bo's first fleet defends the base
        // Two days are longer than the protection of a new captain. The captains share the clock,
        // so the protection of those who are present already ends too; whoever is to keep it must
        // be invited later.
        bo->rest(2 * 24 * 3600);
        launch(*bo, {bo->fleet()->id});
        bo->order(bo->fleet()->id, OrderEnum::DEFEND, home());
        bo->play(30);
    }
    double wayHome() const {  // from Bo's first fleet to Bo's base
        const BaseData& base = *bo->own->bases[0];
        return distance(bo->fleet()->sectorLocation(), base.sectorLocation());
    }
    void moveAway() const {  // moves Bo's base far away from Bo's first fleet
        bo->watchSector(bo->fleet()->sector);
        for (const auto& [id, body] : bo->bodies) {
            // The distance is measured again for each gate: the first move that brings the base
            // beyond 1000 ends the attempts, and a gate too close to the fleet just leads to the
            // next one.
            if (body->type != SectorEntityTypeEnum::TRANS_GATE || wayHome() > FAR_AWAY) continue;
            StarbaseMoveStarbaseToTransgateRequest request;
            request.targetSector = bo->fleet()->sector;
            request.targetTransgate = id;
            bo->ask(request);
        }
        bo->play(2);
        REQUIRE(wayHome() > FAR_AWAY);
    }
    void besiege() {
        const std::string fleet = ada->fleet()->id;
        ada->order(fleet, OrderEnum::ATTACK, home());
        // It waits for the battle to exist, not for the first shot. There is a countdown first, so
        // tests that need fire must still wait for RUNNING.
        ada->play([&] { return !ada->fleetBattle(fleet).empty(); });
        ada->watchBattle(ada->fleetBattle(fleet));
    }
    std::string home() const { return bo->own->bases[0]->id; }

    static constexpr std::size_t HELP = 3;
    static constexpr double FAR_AWAY = 1000;
    // The captains are built from the clock and the server, so these must be declared before them;
    // members are also destroyed in reverse order, the captains first.
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<Commander> ada = make<Commander>(practice, clock);
    std::shared_ptr<Commander> bo = make<Commander>(practice, clock);
};

// Counts the news of which a client gives notice, and the news that the server withdraws.
struct Reader : Object {
    void hear(IResponse& message) {
        const auto* news = dynamic_cast<StarbaseMotdListResponse*>(&message);
        if (!news) return;
        // The size before and after tells whether the client's list has grown. A message counts as
        // one notice, however many news it brings, and news that merely replaces other news
        // doesn't count.
        const std::size_t known = client.motd().size();
        client.addMessages(*news);
        notices += client.motd().size() > known;
        withdrawn += int(std::ranges::count(news->motds, "", [](auto& one) { return one->title; }));
    }
    MotDModel client;
    int notices = 0, withdrawn = 0;
};

// A captain's stock and cargo, to be compared with the loot that the server reports.
struct Books {
    // Both figures are copies, so later updates of the captain's data don't change them.
    explicit Books(const Commander& captain) : stores(captain.own->bases[0]->stock) {
        for (const auto& fleet : captain.own->fleets) cargo += fleet->currentCargo;
    }
    Resources stores;
    double cargo = 0;
};

// The report and the log must name the exact change of the captain's stock and cargo.
void checkBooks(Commander& captain, const Books& before) {
    INFO(captain.own->players[0]->name);
    // Catching up comes first, so that the stock includes the loot that the report names.
    captain.keepPace();
    REQUIRE(captain.end);
    const BattleHasEndedResponse& end = *captain.end;
    const Resources& told = end.loot;
    const Books now(captain);
    CHECK(now.stores.credits - before.stores.credits == told.credits);
    // Goods are compared as one sum of stock and cargo, because loot can lie in a fleet's hold as
    // well as in the base. If 200 go into the hold and 100 into the stock, 300 must be reported. A
    // loss gives negative numbers on both sides.
    CHECK(now.stores.goods() + now.cargo - before.stores.goods() - before.cargo == told.goods());

    const Value log = Value::parse(askLogin(captain.practice, "/battles?detail=" + end.battleKey, {}).body);
    for (const Value& one : log["playerResults"].list()) {
        if (one["playerId"].text() != captain.id()) continue;
        CHECK(bool(one["victor"]) == (std::ranges::count(end.victors, captain.id()) > 0));
        const Value& fleet = one["fleetResult"];
        CHECK(one["credits"].number() == told.credits);
        CHECK(fleet["alloyCargoChange"].number() == told.alloy);
        CHECK(fleet["energyCargoChange"].number() == told.energy);
        CHECK(fleet["syntheticCargoChange"].number() == told.synthetic);
    }
}

}  // namespace

TEST_CASE("siege: a captain whose base is lost loses goods, gets protection and can repair the base") {
    Feud feud(Feud::BEGINNER);
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    // A beginner's base has no protection yet, so the siege needs no days of waiting before it.
    CHECK_FALSE(ada.bodies[feud.home()]->bubbled);
    // The helper gets its order first; besiege then waits for the other fleet only, and both must
    // be in the battle when it returns.
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::ATTACK, feud.home());
    feud.besiege();
    CHECK(ada.fleetBattles.size() == 2);
    bo.keepPace();
    CHECK(bo.baseBattle == ada.fleetBattle(ada.fleet()->id));
    bo.watchBattle(bo.baseBattle);
    StarbaseRepairBaseRequest repair;
    CHECK_FALSE(bo.ask(repair));
    StarbaseUpgradeBuildingRequest upgrade;
    // Unlike the repair, an upgrade may begin during the siege. Its price has then left the stock,
    // which matters for the shares below.
    upgrade.buildingPersistence = bo.building("Dock")->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(bo.ask(upgrade));
    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    std::string heart;
    for (auto& entity : ada.battle.entities)
        if (classOf(entity->buildingPrototype) == TypeEnum::COMMAND_CENTER) heart = entity->id;
    ada.attack(heart);
    std::optional<Books> robbers, robbed;  // just before the end: there is income all the time
    // The books are made anew in each step, but not in the step in which the end is known. So they
    // hold the last state before the loot moved, and income can't spoil the exact comparison.
    ada.play([&] {
        if (ada.end) return true;
        bo.keepPace();
        robbers.emplace(ada);
        robbed.emplace(bo);
        return false;
    });
    CHECK(ada.end->victors == std::vector{ada.id()});
    checkBooks(ada, *robbers);
    checkBooks(bo, *robbed);
    CHECK(ada.end->loot.credits > 0);
    CHECK(ada.end->loot.credits == -bo.end->loot.credits);
    CHECK(ada.end->loot.alloy == -bo.end->loot.alloy);
    CHECK(ada.end->loot.energy == -bo.end->loot.energy);
    CHECK(ada.end->loot.synthetic == -bo.end->loot.synthetic);
    // The price of the upgrade counts as well: it would return if the work was cancelled.
    Resources stores = PrototypeModel::instance().getBuildingPrototype("Dock2")->costs();
    // Say 8500 credits are in stock and 1500 were spent on the upgrade: the share is counted from
    // 10000. A loss of 1500 is then 15 percent, though it is more than 17 percent of what was
    // left.
    stores += robbed->stores;
    auto shareOf = [&](auto good) { return -(bo.end->loot.*good) / stores.*good; };
    CHECK(shareOf(&Resources::credits) == doctest::Approx(0.15).epsilon(0.01));
    CHECK(shareOf(&Resources::alloy) == doctest::Approx(shareOf(&Resources::synthetic)).epsilon(0.01));
    CHECK(ada.fleet()->currentCargo > 0);
    for (auto& building : bo.own->buildings)
        if (building->id == heart) CHECK(building->currentHealth == 0);
    constexpr int EARLIER = 3 * 24;                          // hours from the battles in Ada's past
    // 3 * 24 + 48 = 120. Counted for each of the two fleets it would be 168.
    CHECK(ada.score("BubbleHoursGranted") == EARLIER + 48);  // once, though Ada has brought two fleets
    ada.play(1);
    ada.watchSector(ada.fleet()->sector);
    CHECK(ada.bodies[feud.home()]->bubbled);
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::ATTACK, feud.home());
    ada.play(60);
    CHECK(ada.fleetBattle(ada.fleet(Feud::HELP)->id).empty());
    CHECK(ada.news.back() == "CodeString.News.Spared.Title");

    CHECK(bo.ask(repair));
    bo.rest(24 * 3600);
    for (auto& building : bo.own->buildings) CHECK(building->currentHealth == 1);
}

TEST_CASE("attack: the server refuses one on a much weaker captain") {
    Feud feud(Feud::MUCH_WEAKER);
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    auto client = make<Reader>();
    ada.onMessage.add(on<&Reader::hear>(client.get()));
    for (const std::string& target : {feud.home(), bo.fleet()->id}) {
        // Each refusal must reach the player as something new. The reader counts only growth of
        // the client's list, so a second refusal that just replaced the first would leave the
        // count at 1.
        client->notices = 0;
        for (int i = 1; i <= 2; ++i) {  // the client gives notice of each refusal
            ada.order(ada.fleet()->id, OrderEnum::ATTACK, target);
            ada.play(60);
            CHECK(ada.fleetBattle(ada.fleet()->id).empty());
            CHECK(client->notices == i);
        }
    }
    const int refusals = client->withdrawn;
    ada.order(ada.fleet()->id, OrderEnum::MOVE);
    ada.play(2);
    CHECK(client->withdrawn == refusals + 2);  // the next order ends the news of both targets
}

TEST_CASE("attack: the server refuses one on a base whose rating is far below the fleet's") {
    constexpr int FAR_BELOW = -300;  // below every fleet by more than the limit
    // Both rounds lift the protection and differ in the rating alone. So the round with the normal
    // rating shows that nothing else prevents the attack.
    for (const bool isWeak : {false, true}) {
        CAPTURE(isWeak);
        Feud feud;
        Commander &ada = *feud.ada, &bo = *feud.bo;
        feud.restart([&](World& world) {
            BaseData& base = world.find(bo.id())->base();
            base.bubbleEnds = 0;
            if (isWeak) base.baseRating = FAR_BELOW;
        });
        feud.visit();
        CHECK(ada.bodies.at(feud.home())->baseRatingTech == bo.own->bases[0]->baseRating);
        ada.order(ada.fleet()->id, OrderEnum::ATTACK, feud.home());
        ada.play([&] { return !ada.fleetBattles.empty() || ada.news.back() == "CodeString.News.Spared.Title"; });
        CHECK(ada.fleetBattles.empty() == isWeak);
    }
}

TEST_CASE("training: a captain in training isn't attacked, and has the first battle at the next login") {
    Feud feud(Feud::IN_TRAINING);
    Commander &ada = *feud.ada, &bo = *feud.bo;
    const std::string guest = bo.player->guestID, fleet = bo.fleet()->id;
    bo.finishIntro();
    // Without a player, restart doesn't log Bo in, and he stays offline while Ada tries to attack.
    bo.player = nullptr;
    feud.restart();  // the battle of the training isn't kept
    feud.visit();
    for (const std::string& target : {feud.home(), fleet}) {
        CAPTURE(target);
        ada.news.clear();
        ada.order(ada.fleet()->id, OrderEnum::ATTACK, target);
        ada.play(60);
        CHECK(ada.fleetBattles.empty());
        CHECK(ada.news == std::vector<std::string>{"CodeString.News.Spared.Title"});
    }
    bo.enter("", guest);
    // The battle of the training begins anew with the login, for the same fleet that Ada was
    // refused.
    bo.play([&] { return !bo.fleetBattle(fleet).empty(); });
}

TEST_CASE("attack: a much weaker captain is spared, though the order was given while others fought the target") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    auto cy = feud.invite("Cy", "VUR", "Terran_Female2");
    feud.visit();
    const std::string guest = cy->player->guestID, prey = bo.fleet()->id;
    feud.restart([&](World& world) {
        // Both get experience 0, so they are equals who may fight each other, while Cy stays far
        // above Bo.
        for (const Commander* weak : {&ada, &bo}) world.find(weak->id())->player().xp = 0;
    });
    cy->enter("", guest);
    Feud::launch(bo, {prey});
    // Ada's fight keeps Bo's fleet busy, so Cy's later order is one to join a battle, not one to
    // begin it.
    ada.order(ada.fleet()->id, OrderEnum::ATTACK, prey);
    ada.play([&] { return !ada.fleetBattle(ada.fleet()->id).empty(); });
    ada.watchBattle(ada.fleetBattle(ada.fleet()->id));
    cy->watchSector(cy->fleet()->sector);
    const std::string gate = Feud::gateNear(*cy);
    // Cy first withdraws to the gate. The way back takes long enough for Ada's retreat to end the
    // battle, so he arrives when there is nothing to join, and must not begin a fight of his own
    // with a weaker captain.
    cy->order(cy->fleet()->id, OrderEnum::MOVE, gate);
    cy->play(60);
    cy->order(cy->fleet()->id, OrderEnum::ATTACK, prey);
    ada.send(BattleRetreatRequest());
    cy->play([&] { return cy->news.back() == "CodeString.News.TooLate.Title"; });
    CHECK(cy->fleetBattles.empty());
}

TEST_CASE("siege: an attack on a defending fleet obeys the same rules as one on the base") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    // This comes before the invitation, as the two days in guard would otherwise end Cy's
    // protection too, which is required below.
    feud.guard();
    auto cy = feud.invite("Cy", "VUR", "Terran_Female2");
    feud.visit();
    bool isStrong = false;
    // doctest runs the case from its start for each subcase, so both get a fresh server.
    SUBCASE("of equal level") {}
    SUBCASE("much stronger") {
        isStrong = true;
        const std::string guest = cy->player->guestID;
        feud.restart([&](World& world) {
            for (const Commander* weak : {&ada, &bo}) world.find(weak->id())->player().xp = 0;
        });
        cy->enter("", guest);
    }
    feud.approach(*cy);
    feud.besiege();
    const std::string battle = ada.fleetBattle(ada.fleet()->id), fleet = cy->fleet()->id;
    auto isProtected = [&] { return cy->own->bases[0]->bubbleEnds > Clock::epoch(); };
    REQUIRE(isProtected());
    cy->order(fleet, OrderEnum::DEFEND, feud.home());  // no client offers it
    cy->play(5);
    CHECK(cy->fleetBattles.empty());
    cy->order(fleet, OrderEnum::TACKLE, bo.fleet()->id);  // the defender was still on its way when the menu was opened
    cy->play([&] { return cy->news.back() == "CodeString.News.TooLate.Title"; });
    CHECK(cy->fleetBattles.empty());
    // From here the two cases part: a much stronger captain is refused for good, while an equal
    // one is held back once because his own protection is at stake.
    cy->order(fleet, OrderEnum::ATTACK, bo.fleet()->id);
    if (isStrong) {
        cy->play([&] { return cy->news.back() == "CodeString.News.Spared.Title"; });
        return;
    }
    cy->play([&] { return cy->news.back() == "CodeString.News.HoldsFire.Title"; });
    CHECK(cy->fleetBattles.empty());
    CHECK(isProtected());
    // The repetition after the warning counts as confirmation. Now the protection ends and the
    // fleet joins Ada's battle.
    cy->order(fleet, OrderEnum::ATTACK, bo.fleet()->id);
    cy->play([&] { return cy->fleetBattle(fleet) == battle; });
    CHECK_FALSE(isProtected());
}

TEST_CASE("siege: a neighbour resents everybody who attacks the base, not only the first") {
    Feud feud;
    Commander& ada = *feud.ada;
    auto cy = feud.invite("Cy", "VUR", "Terran_Female2");
    feud.visit();
    const std::string guest = cy->player->guestID;
    // The base must belong to somebody other than Bo and not to Cy's faction, as both fleets are
    // to attack it.
    const auto enemy = std::ranges::find_if(ada.bodies, [&](auto& one) {
        const SectorEntityData& body = *one.second;
        return body.type == SectorEntityTypeEnum::BASE && body.ownerId != feud.bo->id() &&
               body.factionPrototype != "VUR";
    });
    REQUIRE(enemy != ada.bodies.end());
    const std::string base = enemy->first, neighbour = enemy->second->ownerId;
    feud.restart([&](World& world) {  // of equal level, and open to attacks
        for (const auto& captain : world.captains) {
            captain->player().xp = world.find(ada.id())->player().xp;
            captain->base().bubbleEnds = 0;
        }
    });
    cy->enter("", guest);
    for (Commander* captain : {&ada, cy.get()}) {
        const std::string fleet = captain->fleet()->id;
        captain->order(fleet, OrderEnum::ATTACK, base);
        captain->play([&] { return !captain->fleetBattle(fleet).empty(); });
    }
    // Grudges are read from the world itself when the server stops. The comparison is with the
    // whole list, so a neighbour entered twice would fail as well.
    feud.practice.stop([&](World& world) {
        for (const Commander* captain : {&ada, cy.get()})
            CHECK(world.find(captain->id())->grudges == std::vector{neighbour});
    });
}

TEST_CASE("siege: four fleets defend a base, and a ship that has retreated doesn't come back in another fleet") {
    constexpr std::size_t FLEETS = 4;
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    bo.rest(2 * 24 * 3600);
    // Fleets 0 to 3 defend; number 4, the fifth, stays at home and is the fresh one later.
    for (std::size_t i = 0; i < FLEETS; ++i) {
        Feud::launch(bo, {bo.fleet(i)->id});
        bo.order(bo.fleet(i)->id, OrderEnum::DEFEND, feud.home());
    }
    bo.play(60);
    feud.besiege();
    bo.keepPace();
    CHECK(bo.fleetBattles.size() == FLEETS);

    const std::string battle = bo.baseBattle;
    bo.watchBattle(battle);
    bo.play([&] { return bo.battle.battleState == BattleData::RUNNING; });
    // The retreat is the captain's, not a single fleet's: it takes all four out of the battle,
    // while Ada's siege goes on against the buildings.
    bo.send(BattleRetreatRequest());
    bo.play([&] { return bo.fleetBattles.empty(); });
    REQUIRE_FALSE(ada.end);
    const std::string tired = bo.fleet(0)->id, fresh = bo.fleet(FLEETS)->id;
    StarbaseRecallFleetRequest recall;
    recall.fleet = tired;
    REQUIRE(bo.ask(recall));
    // An empty sector means that the fleet is back in the base, where its ships can be moved to
    // another fleet.
    bo.play([&] { return bo.fleet(0)->sector.empty(); });
    auto shipsOf = [&](const std::string& fleet) {
        std::vector<std::string> ships;
        for (const auto& ship : bo.own->ships)
            if (ship->fleetOwner == fleet) ships.push_back(ship->id);
        return ships;
    };
    StarbaseUpdateFleetRequest move;
    const std::string ship = shipsOf(tired).front();
    move.fleetId = tired;
    // The first request has no ships and empties the tired fleet, so that the ship is free when
    // the second one gives it to the fresh fleet.
    REQUIRE(bo.ask(move));
    move.fleetId = fresh;
    move.ships = {ship};
    REQUIRE(bo.ask(move));
    Feud::launch(bo, {fresh});
    bo.order(fresh, OrderEnum::DEFEND, feud.home());
    // The fresh fleet has never been in the battle, but its ship has. The battle still runs, so
    // the refusal comes from the ship.
    bo.play([&] { return bo.news.back() == "CodeString.News.NoRoom.Title"; });
    CHECK(bo.fleetBattles.empty());
    CHECK_FALSE(ada.end);
}

TEST_CASE("siege: a fleet follows the base that it defends before it fights for it") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.guard();
    // The order matters: the fleet takes up its post first, and then the base leaves it behind.
    // The siege thus begins more than 1000 away from the defender.
    feud.moveAway();
    feud.besiege();
    bo.keepPace();
    CHECK(bo.fleetBattle(bo.fleet()->id).empty());
    // The fleet must make the way to the base before it joins, and the smaller distance proves
    // that it did.
    bo.play([&] { return bo.fleetBattle(bo.fleet()->id) == bo.baseBattle; });
    CHECK(feud.wayHome() < Feud::FAR_AWAY);
    CHECK_FALSE(ada.end);
}

TEST_CASE("order: a fleet that survives a fight resumes its order, also after a restart and without its player") {
    constexpr Point GOAL{4000, 8000};
    const struct {
        OrderEnum type;
        bool isAlone;  // the server restarts during the fight, and the player stays away
    } CASES[] = {
        {OrderEnum::MOVE, false}, {OrderEnum::SALVAGE, false}, {OrderEnum::SALVAGE, true}, {OrderEnum::RECALL, true}};
    for (const auto& [type, isAlone] : CASES) {
        CAPTURE(type);
        CAPTURE(isAlone);
        Feud feud;
        Commander &ada = *feud.ada, &bo = *feud.bo;
        feud.visit();
        feud.approach(ada);
        const std::string fleet = bo.fleet()->id, hunter = ada.fleet()->id;
        Feud::launch(bo, {fleet});
        auto fly = [&] {
            SectorOrderRequest order;
            order.entityId = fleet;
            order.orderType = OrderEnum::MOVE;
            // The order names a point and no target. Whole numbers survive the conversion, so
            // isThere can compare for equality.
            order.targetLocationX = int(GOAL.x);
            order.targetLocationY = int(GOAL.y);
            bo.send(std::move(order));
        };
        auto isThere = [&] { return bo.fleet()->sectorLocation() == GOAL; };
        bo.watchSector(bo.fleet()->sector);
        if (type != OrderEnum::SALVAGE) fly();
        // The recalled fleet flies out to the goal first, so that it has a way home on which the
        // hunter can interrupt it.
        if (type == OrderEnum::RECALL) {
            bo.play(isThere);
            bo.order(fleet, type);
        }
        if (type == OrderEnum::SALVAGE) {
            const auto wreck = std::ranges::find(bo.bodies, SectorEntityTypeEnum::DERELICT,
                                                 [](auto& body) { return body.second->type; });
            bo.order(fleet, type, wreck->first);
        }
        // The server must know Bo's order before the attack, or there would be nothing to resume.
        bo.keepPace();
        ada.order(hunter, OrderEnum::ATTACK, fleet);
        ada.play([&] { return !ada.fleetBattle(hunter).empty(); });
        bo.keepPace();
        const int cargo = bo.fleet()->currentCargo;
        const std::string guest = bo.player->guestID;
        // The player goes before the restart, so that Bo isn't logged in again and his order has
        // to survive in the saved world.
        if (isAlone) {
            bo.player = nullptr;
            feud.restart();
        }
        ada.watchBattle(ada.fleetBattle(hunter));
        ada.send(BattleRetreatRequest());
        ada.play([&] { return ada.end != nullptr; });
        ada.play(600);
        if (isAlone) bo.enter("", guest);
        bo.play(1);
        // A fleet that was destroyed would have no order to resume, and the checks below would
        // mean nothing.
        REQUIRE(bo.fleet()->currentHealth > 0);
        if (type == OrderEnum::MOVE) CHECK(isThere());
        if (type == OrderEnum::RECALL) CHECK(bo.fleet()->sector.empty());
        if (type == OrderEnum::SALVAGE) CHECK(bo.fleet()->currentCargo > cargo);
    }
}

TEST_CASE("order: a fleet that has retreated doesn't resume an attack by itself") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    bo.rest(2 * 24 * 3600);
    Feud::launch(bo, {bo.fleet()->id});
    const std::string fleet = ada.fleet()->id;
    ada.order(fleet, OrderEnum::ATTACK, feud.home());
    // Ada's order goes in first; then Bo's fleet leaves to catch hers on the way to the base.
    ada.keepPace();
    bo.order(bo.fleet()->id, OrderEnum::ATTACK, fleet);
    ada.play([&] { return !ada.fleetBattle(fleet).empty(); });
    bo.keepPace();
    // The fight must be one between fleets alone. Otherwise the retreat would be one from the
    // siege itself.
    REQUIRE(bo.baseBattle.empty());
    ada.watchBattle(ada.fleetBattle(fleet));
    ada.send(BattleRetreatRequest());
    ada.play([&] { return ada.end != nullptr; });
    ada.play(120);
    CHECK(ada.fleetBattles.empty());
}

TEST_CASE("order: an attack is over once its target has fought the fleet, whoever began") {
    for (const bool adaRetreats : {true, false}) {
        CAPTURE(adaRetreats);
        Feud feud;
        Commander &ada = *feud.ada, &bo = *feud.bo;
        feud.visit();
        const std::string one = ada.fleet()->id, other = bo.fleet()->id;
        Feud::launch(bo, {other});
        // Both fleets are ordered to attack the other, so each has an order that their common
        // battle settles, whichever of them reached the other first.
        ada.order(one, OrderEnum::ATTACK, other);
        bo.order(other, OrderEnum::ATTACK, one);
        ada.play([&] { return !ada.fleetBattle(one).empty(); });
        Commander& coward = adaRetreats ? ada : bo;
        // The request to retreat is given no battle here, so the captain watches the right one
        // first.
        coward.watchBattle(ada.fleetBattle(one));
        coward.send(BattleRetreatRequest());
        coward.play([&] { return coward.end != nullptr; });
        coward.play(60);
        CHECK(coward.fleetBattles.empty());
    }
}

TEST_CASE("order: scrambled engines delay it by half a minute") {
    bool isDown = false;
    SUBCASE("while the server runs") {}
    SUBCASE("while it is down") {
        isDown = true;
    }
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    const std::string fleet = bo.fleet()->id;
    Feud::launch(bo, {fleet});
    const std::string gate = Feud::gateNear(bo);
    bo.order(fleet, OrderEnum::TRANS_GATE_TRAVEL, gate, "sector.8");
    bo.keepPace();
    ada.order(ada.fleet()->id, OrderEnum::TACKLE, fleet);
    if (isDown) {
        ada.keepPace();
        // 600e3 ms are ten minutes, far more than the delay and the flight, and they pass while no
        // server runs. The new one must work out that the fleet has gone through the gate
        // meanwhile.
        feud.restart([&](World&) { feud.clock.advance(600e3); });
        CHECK(bo.fleet()->sector == "sector.8");
        return;
    }
    auto place = [&] {
        bo.watchSector(bo.own->bases[0]->sector->id);
        const auto body = bo.bodies.find(fleet);
        return body == bo.bodies.end() ? Point{} : body->second->location();
    };
    const Point start = place();
    ada.play([&] { return place() != start; });
    // The place after the first change is where the engines failed. 25 seconds lie within the half
    // minute, so it must still hold then; only later may the journey go on.
    const Point stopped = place();
    REQUIRE(bo.fleet()->sector != "sector.8");
    ada.play(25);
    CHECK(place() == stopped);
    bo.play([&] { return bo.fleet()->sector == "sector.8"; });
}

TEST_CASE("order: scrambled engines also delay new orders by half a minute") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.approach(ada);
    const std::string fleet = bo.fleet()->id;
    Feud::launch(bo, {fleet});
    ada.order(ada.fleet()->id, OrderEnum::TACKLE, fleet);
    ada.play(10);
    SUBCASE("a move") {
        bo.order(fleet, OrderEnum::MOVE, feud.home());
    }
    SUBCASE("a recall") {
        StarbaseRecallFleetRequest recall;
        recall.fleet = fleet;
        REQUIRE(bo.ask(recall));
    }
    auto place = [&] {
        bo.keepPace();
        // The sector belongs to the comparison because a recalled fleet may be home again, and not
        // just elsewhere in space.
        return std::tuple(bo.fleet()->sector, bo.fleet()->sectorLocationX, bo.fleet()->sectorLocationY);
    };
    const auto before = place();
    // 15 seconds after the new order the fleet must still stand; after 15 + 25 = 40 the half
    // minute is over and it must have moved.
    ada.play(15);
    CHECK(place() == before);
    ada.play(25);
    CHECK(place() != before);
}

TEST_CASE("siege: a defender whose own fight ends joins the defence of the base") {
    bool hasMoved = false;
    SUBCASE("near the base") {}
    SUBCASE("after the base has moved away") {
        hasMoved = true;
    }
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.guard();
    // The helper goes to the defender's post before the base moves, and Ada's first fleet flies to
    // wherever the base is afterwards. So the two fights can begin in different places.
    feud.approach(ada, Feud::HELP);
    if (hasMoved) feud.moveAway();
    feud.approach(ada);
    const std::string hunter = ada.fleet(Feud::HELP)->id, defender = bo.fleet()->id;
    ada.order(hunter, OrderEnum::ATTACK, defender);
    ada.play([&] { return !ada.fleetBattle(hunter).empty(); });
    feud.besiege();
    bo.keepPace();
    REQUIRE(bo.fleetBattle(defender) != bo.baseBattle);
    // Ada has two battles now; watching the hunter's one makes the retreat apply to it and leaves
    // the siege alone.
    ada.watchBattle(ada.fleetBattle(hunter));
    ada.send(BattleRetreatRequest());
    ada.play([&] { return ada.end != nullptr; });
    bo.play(1);
    if (hasMoved) {
        bo.watchSector(bo.fleet()->sector);
        CHECK(bo.bodies[defender]->locationX == bo.fleet()->sectorLocationX);  // it hasn't left while it fought
        bo.play([&] { return !bo.fleetBattle(defender).empty(); });
    }
    CHECK(bo.fleetBattle(defender) == bo.baseBattle);
    CHECK_FALSE(bo.baseBattle.empty());
}

TEST_CASE("siege: it goes on with all parties and walls after a restart") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.guard();
    feud.besiege();
    const std::string battle = ada.fleetBattle(ada.fleet()->id);
    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    // Damage is reduced to a yes or no for each unit, because the points of health may change in a
    // restart: a building's full health grows below.
    const auto known = [&] {
        std::map<std::string, bool> whole;  // whether each unit is undamaged
        for (const auto& entity : ada.battle.entities) whole[entity->id] = entity->currentHealth == entity->maxHealth;
        return whole;
    };
    const auto before = known();
    const std::string bay = bo.building(TypeEnum::CONSTRUCTION_BAY)->id;
    feud.restart([&](World& world) {  // a building whose full health has grown is still undamaged
        // If the saved battle held just points of health, the larger maximum would make an
        // untouched building look damaged: 500 of 500 would become 500 of 800.
        byID(world.find(bo.id())->property->buildings, bay)->type = TypeEnum::CONSTRUCTION_BAY + std::string("9");
    });
    CHECK(bo.baseBattle == battle);
    CHECK(bo.fleetBattle(bo.fleet()->id) == battle);
    CHECK(ada.fleetBattle(ada.fleet()->id) == battle);
    StarbaseRepairBaseRequest repair;
    CHECK_FALSE(bo.ask(repair));
    ada.watchBattle(battle);
    CHECK(known() == before);  // walls as well
    CHECK(ada.battle.isBaseCombat);

    bo.watchBattle(battle);
    ada.play([&] {
        for (const auto& entity : ada.battle.entities)
            if (classOf(entity->buildingPrototype) == TypeEnum::COMMAND_CENTER) ada.attack(entity->id);
        bo.keepPace();
        return ada.end != nullptr;
    });
    checkBooks(ada, Books(ada));
}

TEST_CASE("battle: after a restart it waits until its captains know of it") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    bo.rest(2 * 24 * 3600);
    feud.besiege();
    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    int tick = 0;
    // Restarts, and lets Ada watch again. Bo is logged in by the restart and, if not wanted,
    // dropped right after it; his guest ID is returned for a later login. tick then holds the
    // point at which the battle stands still.
    auto comeBack = [&](bool both) {
        feud.restart();
        const std::string name = bo.player->guestID;
        if (!both) bo.player = nullptr;
        ada.watchBattle(ada.fleetBattle(ada.fleet()->id));
        tick = ada.battle.tick;
        return name;
    };
    // True if the battle stood still for the first span and had moved by the end of the second.
    // With 55 and 65 it must go on about 60 seconds after the restart; with 0 and 2 it must go on
    // almost at once.
    auto goesOnBetween = [&](int soonest, int latest) {  // seconds
        ada.play(soonest);
        const bool waited = ada.battle.tick == tick;
        ada.play(latest - soonest);
        return waited && ada.battle.tick > tick;
    };
    comeBack(true);
    CHECK(goesOnBetween(55, 65));  // after a minute online, Bo counts as informed of the battle
    comeBack(true);
    bo.watchBattle("");  // the client leaves the battle
    // Leaving the battle proves that Bo knew of it, so there is nothing more to wait for.
    CHECK(goesOnBetween(0, 2));
    const std::string name = comeBack(false);
    // Nobody plays Bo, so the battle waits about three minutes before it goes on without him.
    CHECK(goesOnBetween(170, 190));
    // comeBack reads the guest ID from the player, so Bo must be online when it is called.
    bo.enter("", name);
    comeBack(false);
    ada.send(BattleRetreatRequest());
    CHECK(goesOnBetween(0, 2));
}

TEST_CASE("siege: a fleet that defends the base joins the battle, and is free after a retreat") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.guard();
    // Without effect: the fleet still defends the base.
    bo.order(bo.fleet()->id, OrderEnum::SALVAGE, "a wreck that has just gone");
    feud.besiege();
    bo.keepPace();
    const std::string battle = ada.fleetBattle(ada.fleet()->id);
    CHECK(bo.baseBattle == battle);
    CHECK(bo.fleetBattle(bo.fleet()->id) == battle);
    bo.watchBattle(battle);
    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });

    const std::string fleet = bo.fleet()->id;
    bo.send(BattleRetreatRequest());
    bo.keepPace();
    // A retreat takes more than 5 seconds and at most about 11: the fleet is still bound at the
    // first look and free at the second.
    ada.play(5);
    bo.keepPace();
    CHECK(bo.fleetBattle(fleet) == battle);
    ada.play(6);
    bo.keepPace();
    REQUIRE(ada.end == nullptr);
    CHECK(bo.fleetBattle(fleet).empty());
    CHECK(bo.fleet()->defendTarget.empty());
    bo.order(fleet, OrderEnum::DEFEND, feud.home());
    // The recall comes right after a new order to defend, and must cancel it; otherwise the fleet
    // would keep a target while it flies home.
    StarbaseRecallFleetRequest recall;
    recall.fleet = fleet;
    CHECK(bo.ask(recall));
    CHECK(bo.fleet()->defendTarget.empty());
    ada.play([&] { return bo.keepPace(), bo.fleet()->sector.empty(); });
    StarbaseRepairFleetRequest repair;
    repair.fleetId = fleet;
    bo.ask(repair);
    bo.play([&] { return bo.fleet()->currentHealth == 1 || ada.end; });
    ada.send(BattleRetreatRequest());
    ada.play([&] { return ada.end != nullptr; });
    bo.keepPace();
    CHECK(bo.fleet()->currentHealth == 1);  // the battle's end doesn't undo the repair
}

TEST_CASE("siege: a fleet that comes to defend the base joins only in the base's own sector") {
    constexpr Point FAR_AWAY{700, 700};
    for (const bool moved : {false, true}) {
        CAPTURE(moved);
        Feud feud;
        Commander& bo = *feud.bo;
        feud.visit();
        bo.rest(2 * 24 * 3600);
        Feud::launch(bo, {bo.fleet()->id});
        SectorOrderRequest away;
        away.entityId = bo.fleet()->id;
        away.orderType = OrderEnum::MOVE;
        away.targetLocationX = int(FAR_AWAY.x);
        away.targetLocationY = int(FAR_AWAY.y);
        // The fleet is sent away from the base, so that it needs some time to come back after the
        // order to defend.
        bo.send(std::move(away));
        bo.play(30);
        feud.besiege();
        bo.order(bo.fleet()->id, OrderEnum::DEFEND, feud.home());
        bo.keepPace();
        feud.restart([&](World& world) {  // the fleet is elsewhere, as if the base had moved
            // The first round is the control, with the fleet on its way within the base's sector.
            // In the second it is in sector.8: its course would bring it to the same coordinates,
            // but the base isn't there.
            if (moved) byID(world.find(bo.id())->property->fleets, bo.fleet()->id)->sector = "sector.8";
            // 100 seconds pass while no server runs, so the arrival is worked out at the start.
            feud.clock.advance(100e3);
        });
        bo.play(2);
        CHECK(bo.fleetBattle(bo.fleet()->id).empty() == moved);
        CHECK(bo.fleet()->defendTarget.empty() == moved);
    }
}

TEST_CASE("siege: no work on the base ends during it, and a repair restores only the damage from before") {
    // The depot begins at 1 - 0.5 = 0.5, and the repair that is under way is worth the other 0.5.
    // Ada shoots it below 0.4. If 0.35 is left, the repair leads to 0.85 and not to 1.
    constexpr double BROKEN = 0.5, LESS = 0.4;
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    const std::string depot = bo.building(TypeEnum::RESOURCE_DEPOT)->id;
    auto health = [&] {
        bo.keepPace();
        return byID(bo.own->buildings, depot)->currentHealth;
    };
    const std::string turret = bo.building(TypeEnum::POINT_DEFENSE_PLATFORM)->id;
    auto stateOf = [&](const std::string& building) {
        bo.keepPace();
        return byID(bo.own->buildings, building)->buildState;
    };
    feud.visit();
    bo.rest(2 * 24 * 3600);
    feud.restart([&](World& world) {
        const auto victim = world.find(bo.id());
        byID(victim->property->buildings, depot)->currentHealth = 1 - BROKEN;
        // Beside the base, so that the siege begins before the repair ends.
        FleetData& fleet = *world.find(ada.id())->property->fleets[0];
        fleet.sectorLocationX = victim->base().sectorLocationX;
        fleet.sectorLocationY = victim->base().sectorLocationY;
    });
    StarbaseRepairBaseRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(bo.ask(repair));
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    upgrade.buildingPersistence = turret;
    REQUIRE(bo.ask(upgrade));
    feud.besiege();
    const unsigned palladium = bo.own->players[0]->premium;
    // The old refusal is cleared first, so that the reason belongs to this request. A refusal for
    // another reason, such as the price, doesn't count.
    auto isRefused = [&](ITransactionRequest& request) {
        bo.refusal.clear();
        return !bo.ask(request) && bo.refusal == "under fire";
    };
    StarbaseSpeedUpTransactionRequest end;
    end.milliseconds = -1;
    end.expectedCost.hardCurrencyCost = 1;
    for (const std::string& building : {depot, turret}) {
        end.serverKey = bo.works[building];
        CHECK(isRefused(end));
    }
    // An instant purchase would finish its work at once, so it is refused in a siege like an end
    // that is bought.
    upgrade.purchaseType = PurchaseTypeEnum::INSTANT;
    upgrade.buildingPersistence = bo.building(TypeEnum::CONSTRUCTION_BAY)->id;
    CHECK(isRefused(upgrade));
    CHECK(bo.own->players[0]->premium == palladium);

    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    ada.attack(depot);
    ada.play([&] {
        const BattleEntityData& hit = *ada.battle.entities.find(depot);
        return hit.currentHealth < LESS * hit.maxHealth;
    });
    // The upgrade is due at the moment when the server starts again, but the siege goes on. It
    // must wait until the battle is over, and then end at once.
    feud.restart([&](World& world) { workOn(*world.find(bo.id()), turret)->state->ends = Clock::epoch(); });
    ada.watchBattle(ada.fleetBattle(ada.fleet()->id));
    ada.send(BattleRetreatRequest());
    ada.play(5);
    CHECK(stateOf(turret) == StarbaseBuildStateEnum::UPGRADING);
    ada.play([&] { return ada.end != nullptr; });
    ada.play(1);
    CHECK(stateOf(turret) == StarbaseBuildStateEnum::DONE);
    const double left = health();
    CHECK(left < LESS);
    bo.rest(3600);
    CHECK(health() == doctest::Approx(left + BROKEN).epsilon(0.001));
}

TEST_CASE("siege: a turret fires the gun that is installed, while a refit goes on and after it was cancelled") {
    bool isCancelled = false;
    SUBCASE("goes on") {}
    SUBCASE("cancelled") {
        isCancelled = true;
    }
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    bo.rest(2 * 24 * 3600);
    feud.restart([&](World& world) {  // Ada's fleet is beside the base before the refit ends
        const BaseData& base = world.find(bo.id())->base();
        FleetData& fleet = *world.find(ada.id())->property->fleets[0];
        fleet.sectorLocationX = base.sectorLocationX;
        fleet.sectorLocationY = base.sectorLocationY;
    });
    const auto turret = bo.building(TypeEnum::POINT_DEFENSE_PLATFORM);
    const std::string installed = turret->modules.at(0).module;
    StarbaseRefitBuildingRequest refit;
    refit.purchaseType = PurchaseTypeEnum::NORMAL;
    refit.buildingPersistence = turret->id;
    refit.modules = {{turret->modules[0].slot, "SentinelMount1"}};
    // If both guns were the same, the check of the weapon below couldn't tell them apart.
    REQUIRE(installed != refit.modules[0].module);
    REQUIRE(bo.ask(refit));
    StarbaseCancelTransactionRequest cancel;
    cancel.serverKey = bo.works[turret->id];
    if (isCancelled) bo.ask(cancel);
    feud.besiege();
    const auto& guns = ada.battle.entities.find(turret->id)->weapons.records;
    REQUIRE(guns.size() == 1);
    CHECK(guns[0]->weaponPrototype == installed);
    // Shows that the two cases really differ: the refit still runs in one and is off in the other.
    CHECK((byID(bo.own->buildings, turret->id)->buildState == StarbaseBuildStateEnum::DONE) == isCancelled);
}

TEST_CASE("siege: a generator shields the buildings that its owner's screen shows as covered") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    bo.rest(2 * 24 * 3600);
    // Plain distance between the two positions would give the opposite answers: 11 and 4 make
    // about 11.7, beyond the reach of 11.6, but the turret is covered; 14 is within 14.2, but that
    // turret isn't. So the cases fail if the server just measures from position to position.
    struct {
        const char* generator;
        int dx, dy;  // from the generator to a turret, in cells
        bool isCovered;
        std::string turret{};
    } cases[] = {{"ShieldGenerator2", 11, 4, true}, {"ShieldGenerator4", 14, 0, false}};  // reach 11.6 and 14.2 cells
    feud.restart([&](World& world) {
        std::vector<std::shared_ptr<BuildingData>> generators, turrets;
        for (const auto& building : world.find(bo.id())->property->buildings) {
            if (classOf(building->type) == TypeEnum::SHIELD_GENERATOR) generators.push_back(building);
            if (classOf(building->type) == TypeEnum::POINT_DEFENSE_PLATFORM) turrets.push_back(building);
        }
        for (std::size_t i = 0; i < std::size(cases); ++i) {
            // Each case takes its own pair of generator and turret. at throws if Bo's base has too
            // few of them, and after it the plain index is enough.
            generators.at(i)->type = cases[i].generator;
            generators[i]->modules = {{"BaseShieldDefense", "EnergyBarrier1"}};
            turrets.at(i)->baseX = generators[i]->baseX + cases[i].dx;
            turrets[i]->baseY = generators[i]->baseY + cases[i].dy;
            turrets[i]->currentHealth = 1;  // ruins aren't sent
            cases[i].turret = turrets[i]->id;
        }
    });
    feud.besiege();
    for (const auto& one : cases) {
        CAPTURE(one.generator);
        CHECK(ada.battle.entities.find(one.turret)->shieldsEnabled == one.isCovered);
    }
}

TEST_CASE("siege: protection that is bought meanwhile keeps others out, and adds to that of a lost base") {
    constexpr double HOUR = 3'600'000;
    Feud feud(Feud::BEGINNER);
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    feud.besiege();
    StarbaseBuyStoreItemRequest day;
    day.buffPrototype = "Bubble_1d";
    REQUIRE(bo.ask(day));
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::ATTACK, feud.home());
    ada.play([&] { return ada.news.back() == "CodeString.News.NoRoom.Title"; });
    CHECK(ada.fleetBattle(ada.fleet(Feud::HELP)->id).empty());

    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    for (const auto& entity : ada.battle.entities)
        if (classOf(entity->buildingPrototype) == TypeEnum::COMMAND_CENTER) ada.attack(entity->id);
    ada.play([&] { return ada.end != nullptr; });
    REQUIRE(ada.end->victors == std::vector{ada.id()});
    bo.keepPace();
    // The tolerance of 1 percent is about three quarters of an hour, which covers the time that
    // the battle has taken since the purchase.
    const double hours = (bo.own->bases[0]->bubbleEnds - Clock::epoch()) / HOUR;
    CHECK(hours == doctest::Approx(24 + 48).epsilon(0.01));

    struct Ear : Object {
        void hear(IResponse& message) {
            const auto* answer = dynamic_cast<StarbaseTransactionResponse*>(&message);
            // TIMER_DONE with a time of 0 closes a buff that was merged into a new one, and
            // clients don't announce it. So a time above 0 is required for an end that counts.
            ends += answer && answer->data->messageID == RequestEnum::STARBASE_BUY_STORE_ITEM &&
                    answer->data->state == StarbaseTransactionStateEnum::TIMER_DONE && answer->data->timeMS > 0;
        }
        int ends = 0;  // of buffs, as clients give notice of them
    };
    auto ear = make<Ear>();
    bo.onMessage.add(on<&Ear::hear>(ear.get()));
    // The hours add up, and ends is the total so far: 25, 71, 73 and 97 hours. The protection
    // lasts 72, so the one end falls between the second and third look. Nothing may be heard at
    // 25, when the bought day alone would be over.
    for (const auto& [hours, ends] : {std::pair{25, 0}, {46, 0}, {2, 1}, {24, 1}}) {
        CAPTURE(hours);
        bo.rest(hours * 3600);
        CHECK(ear->ends == ends);
    }
    REQUIRE(bo.ask(day));
    bo.rest(25 * 3600);
    CHECK(ear->ends == 2);
}

TEST_CASE("siege: fleets lie side by side before the base, and the clock counts down to the attackers' escape") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    for (std::size_t fleet : {std::size_t{0}, Feud::HELP}) feud.approach(ada, fleet);  // to arrive within the countdown
    bo.rest(2 * 24 * 3600);
    Feud::launch(bo, {bo.fleet()->id});
    bo.order(bo.fleet()->id, OrderEnum::DEFEND, feud.home());
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::ATTACK, feud.home());
    feud.besiege();
    ada.play([&] { return !ada.fleetBattle(ada.fleet(Feud::HELP)->id).empty(); });
    bo.keepPace();
    constexpr double FLEET_WIDTH = 80;
    const BaseData& base = *bo.own->bases[0];
    // The base is the first place, and each fleet is compared with those before it: 1 + 2 + 3 = 6
    // distances.
    std::vector<Point> places{base.sectorLocation()};
    for (const auto& fleet : {ada.fleet(), ada.fleet(Feud::HELP), bo.fleet()}) {
        const Point place = fleet->sectorLocation();
        for (Point other : places) CHECK(distance(place, other) > FLEET_WIDTH);
        places.push_back(place);
    }

    constexpr int LONGEST_RETREAT = 100;  // ticks
    // The retreat is ordered during the countdown, before any shot. Its end must be known as soon
    // as the battle runs, and lie less than 100 ticks after the start.
    REQUIRE(ada.battle.battleState == BattleData::COUNTDOWN);
    ada.send(BattleRetreatRequest());
    ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
    CHECK(ada.battle.battleEndTick > ada.battle.battleStartTick);
    CHECK(ada.battle.battleEndTick < ada.battle.battleStartTick + LONGEST_RETREAT);
    const auto heard = ada.news.size();
    ada.play([&] { return ada.end != nullptr; });
    CHECK(ada.fleet()->currentHealth > 0);
    bo.keepPace();
    CHECK(bo.news.back() == "CodeString.News.Defended.Title");  // Bo didn't watch the battle
    CHECK(ada.news.size() == heard);
}

TEST_CASE("battle: two fleets that attack one patrol lie side by side, and their levels are added up") {
    Feud feud;
    Commander& ada = *feud.ada;
    ada.watchSector(ada.fleet()->sector);
    auto patrol =
        std::ranges::find_if(ada.bodies, [](auto& one) { return kindOfNPC(one.second->ownerId) == "Patrol"; });
    REQUIRE(patrol != ada.bodies.end());
    const auto first = ada.fleet(), second = ada.fleet(Feud::HELP);
    for (const auto& fleet : {first, second}) ada.order(fleet->id, OrderEnum::TACKLE, patrol->first);
    ada.play([&] { return !ada.fleetBattle(first->id).empty() && !ada.fleetBattle(second->id).empty(); });
    REQUIRE(ada.fleetBattle(first->id) == ada.fleetBattle(second->id));
    const SectorEntityData &one = *ada.bodies.at(first->id), &other = *ada.bodies.at(second->id);
    CHECK(distance(one.location(), other.location()) > 80);
    ada.watchBattle(ada.fleetBattle(first->id));
    // Each level is cut to a whole number before the sum: 12.6 and 9.7 would make 12 + 9 = 21.
    CHECK(ada.battle.participants.find(ada.id())->level == int(one.level) + int(other.level));
}

TEST_CASE("gates: a fleet that rests before one doesn't block it") {
    Feud feud;
    Commander& ada = *feud.ada;
    const std::string gate = Feud::gateNear(ada), to = feud.bo->own->bases[0]->sector->id;
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::MOVE, gate);  // the faster one
    ada.order(ada.fleet()->id, OrderEnum::TRANS_GATE_TRAVEL, gate, to);
    // The helper is to be at the gate before this fleet arrives; the wait can end only if the gate
    // still lets it through.
    ada.play([&] { return ada.fleet()->sector == to; });
}

TEST_CASE("recall: a fleet flies home through the gate that its captain has chosen") {
    Feud feud;
    feud.visit();
    Commander& ada = *feud.ada;
    const std::string fleet = ada.fleet()->id;
    auto place = [&] { return ada.fleet()->sectorLocation(); };
    const Point from = place();
    std::shared_ptr<SectorEntityData> chosen;  // not the one from which it has come
    // The fleet still stands near the gate through which it came, so a gate more than 500 away is
    // another one.
    for (const auto& [id, body] : ada.bodies)
        if (body->type == SectorEntityTypeEnum::TRANS_GATE && distance(from, body->location()) > 500) chosen = body;
    REQUIRE(chosen);
    const Point gate = chosen->location();
    ada.order(fleet, OrderEnum::RECALL, chosen->id);
    ada.play(5);
    // Halted after five seconds, in the middle of the flight, where its place shows which way it
    // took.
    ada.order(fleet, OrderEnum::HALT);
    ada.play(1);
    CHECK(distance(from, place()) > 10);
    // On a straight line the two parts add up to the whole: 40 + 960 = 1000. A course to another
    // gate would make the sum larger.
    CHECK(distance(from, place()) + distance(place(), gate) == doctest::Approx(distance(from, gate)).epsilon(0.001));
}

TEST_CASE("attack: it must be ordered again if the captain has bought protection since") {
    Feud feud;
    Commander& ada = *feud.ada;
    auto isProtected = [&] { return ada.own->bases[0]->bubbleEnds > Clock::epoch(); };
    feud.visit();
    // The starting protection must be over; otherwise the purchase wouldn't be what holds the
    // fleet back.
    ada.rest(2 * 24 * 3600);
    REQUIRE_FALSE(isProtected());
    ada.order(ada.fleet()->id, OrderEnum::ATTACK, feud.home());
    StarbaseBuyStoreItemRequest day;
    day.buffPrototype = "Bubble_1d";
    // The order is older than the protection, so it was given without knowing that the attack
    // would cost it.
    REQUIRE(ada.ask(day));
    const std::string guest = ada.player->guestID;
    SUBCASE("the captain is online") {
        constexpr double HOUR = 3'600'000;
        // Without a target this confirms nothing.
        ada.order(ada.fleet()->id, OrderEnum::ATTACK, "a fleet that has just gone");
        ada.play([&] { return ada.news.back() == "CodeString.News.HoldsFire.Title"; });
        CHECK(isProtected());
        // The same order again, now that the protection exists, is the confirmation.
        ada.order(ada.fleet()->id, OrderEnum::ATTACK, feud.home());
        ada.keepPace();
        feud.clock.setDay(HOUR);  // the confirmation holds, whatever the day is
        // The date jumps back by three hours, from 1 to -2, while the server is down. A
        // confirmation that was kept as a date could seem older than the purchase after that.
        feud.restart([&](World&) { feud.clock.setDay(-2 * HOUR); });
        ada.play([&] { return !ada.fleetBattle(ada.fleet()->id).empty(); });
        CHECK_FALSE(isProtected());
    }
    constexpr double DAY = 24 * 3'600'000;
    SUBCASE("the captain waits until the protection has ended") {
        auto isToldWhy = [&] { return ada.news.back() == "CodeString.News.HoldsFire.Title"; };
        ada.play(isToldWhy);
        SUBCASE("online") {}
        SUBCASE("over a restart") {
            feud.restart();
            ada.play(isToldWhy);
        }
        // The reader listens only after the warning, so the one withdrawal that it must count is
        // that at the beginning of the attack.
        auto client = make<Reader>();
        ada.onMessage.add(on<&Reader::hear>(client.get()));
        ada.play(60);
        CHECK(ada.fleetBattles.empty());
        // A day ends the bought protection. The order still stands, and the fleet attacks without
        // a new one.
        feud.clock.advance(DAY);
        ada.play([&] { return !ada.fleetBattles.empty(); });
        ada.play(1);
        CHECK(client->withdrawn == 1);
    }
    SUBCASE("the captain was offline until the protection had ended") {
        // Both go offline, so restart logs nobody in and the server has to act by itself.
        ada.player = feud.bo->player = nullptr;
        feud.leaveAlone(120);
        feud.restart();
        feud.leaveAlone(5);
        ada.enter("", guest);
        CHECK(ada.fleetBattles.empty());
        ada.player = nullptr;
        // Two days pass while no server runs. Five seconds of the new one must be enough to begin
        // the battle, before Ada logs in.
        feud.restart([&](World&) { feud.clock.advance(2 * DAY); });
        feud.leaveAlone(5);
        ada.enter("", guest);
        CHECK_FALSE(ada.fleetBattles.empty());
    }
}

TEST_CASE("attack: one on a fleet doesn't end the protection of the captain's base") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    Feud::launch(bo, {bo.fleet()->id});
    auto isProtected = [&] { return ada.own->bases[0]->bubbleEnds > Clock::epoch(); };
    // No rest comes before this: the protection that a new captain gets must still be there for
    // this test.
    REQUIRE(isProtected());
    ada.play(1);
    ada.order(ada.fleet()->id, OrderEnum::ATTACK, bo.fleet()->id);
    ada.play([&] { return !ada.fleetBattle(ada.fleet()->id).empty(); });
    CHECK(isProtected());
}

TEST_CASE("siege: joining the attackers ends a captain's protection, joining the defenders doesn't") {
    Feud feud;
    Commander& ada = *feud.ada;
    // Ada lets her protection lapse before the guests arrive. They share her clock, and would lose
    // theirs if they came first.
    ada.rest(2 * 24 * 3600);
    auto cy = feud.invite("Cy", "VUR", "Terran_Female2"), dee = feud.invite("Dee", "Ziriraza", "Lacerta_Male1");
    auto isProtected = [](Commander& captain) {
        captain.keepPace();
        return captain.own->bases[0]->bubbleEnds > Clock::epoch();
    };
    REQUIRE(isProtected(*cy));
    REQUIRE(isProtected(*dee));
    feud.visit();
    feud.besiege();
    const std::string battle = ada.fleetBattle(ada.fleet()->id);
    cy->order(cy->fleet()->id, OrderEnum::ATTACK, feud.home());
    // Dee is of Bo's faction, and helps him by an attack on a besieger. Cy takes Ada's side with
    // an attack on the base itself.
    dee->order(dee->fleet()->id, OrderEnum::ATTACK, ada.fleet()->id);
    for (Commander* helper : {cy.get(), dee.get()})
        helper->play([&] { return helper->fleetBattle(helper->fleet()->id) == battle; });
    CHECK_FALSE(isProtected(*cy));
    CHECK(isProtected(*dee));
}

TEST_CASE("siege: a fleet that comes to join it doesn't attack alone when it is over") {
    bool restarts = false;
    SUBCASE("while the server runs") {}
    SUBCASE("over a restart") {
        restarts = true;
    }
    Feud feud;
    Commander& ada = *feud.ada;
    ada.rest(2 * 24 * 3600);
    feud.visit();
    feud.besiege();
    const std::string help = ada.fleet(Feud::HELP)->id;
    // The helper is sent off and the siege given up at once, so it is still on its way when the
    // battle ends.
    ada.order(help, OrderEnum::ATTACK, feud.home());
    ada.send(BattleRetreatRequest());
    // The server must have both the order and the retreat before it may stop.
    ada.keepPace();
    if (restarts) feud.restart();
    ada.play([&] { return ada.news.back() == "CodeString.News.TooLate.Title"; });
    ada.play(60);
    CHECK(ada.fleetBattles.empty());
}

TEST_CASE("battle: only factions that fight already can join it, and others are told") {
    Feud feud;
    Commander& ada = *feud.ada;
    ada.rest(2 * 24 * 3600);
    auto friendly = feud.invite("Cy", "VUR", "Terran_Female2");
    auto foreign = feud.invite("Dee", "Zavovovudiv", "Malus_Male1");
    auto last = feud.invite("Eve", "VUR", "Terran_Female2");
    feud.visit();
    for (Commander* helper : {friendly.get(), last.get()}) feud.approach(*helper);
    feud.approach(ada, Feud::HELP);
    feud.besiege();
    for (Commander* guest : {friendly.get(), foreign.get()}) guest->play(1);
    // Both guests have a fleet in the sector; what tells them apart is the faction.
    CHECK(friendly->invitations == std::vector{ada.fleetBattle(ada.fleet()->id)});
    CHECK(foreign->invitations.empty());
    foreign->order(foreign->fleet()->id, OrderEnum::ATTACK, ada.fleet()->id);
    foreign->play([&] { return foreign->news.back() == "CodeString.News.NoRoom.Title"; });
    CHECK(foreign->fleetBattles.empty());

    // The invitation is withdrawn when the side is full.
    ada.order(ada.fleet(Feud::HELP)->id, OrderEnum::ATTACK, feud.home());
    for (Commander* helper : {friendly.get(), last.get()})
        helper->order(helper->fleet()->id, OrderEnum::ATTACK, feud.home());
    friendly->play([&] { return friendly->invitations.empty(); });
}

TEST_CASE("attack: a captain who was away is told at the next login if the fleet didn't fight") {
    bool isDown = false, isBusy = false;
    SUBCASE("as the base is protected by now") {}
    SUBCASE("as the base is protected by now, while the server was off") {
        isDown = true;
    }
    SUBCASE("as others fight the target") {
        isBusy = true;
    }
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    bo.rest(2 * 24 * 3600);
    const auto foreign = feud.invite("Dee", "Zavovovudiv", "Malus_Male1");
    feud.visit();
    if (isBusy) feud.besiege();
    Commander& captain = isBusy ? *foreign : ada;
    captain.order(captain.fleet()->id, OrderEnum::ATTACK, isBusy ? ada.fleet()->id : feud.home());
    captain.keepPace();
    const std::string guest = captain.player->guestID;
    captain.player = nullptr;
    if (!isBusy)
        feud.restart([&](World& world) {
            // The protection begins after the order, while its captain is away. With isDown the
            // hour off covers the arrival too, so the refusal falls into the start of the server.
            world.find(bo.id())->base().bubbleEnds = Clock::epoch() + millis(24h);
            if (isDown) feud.clock.advance(millis(1h));
        });
    if (!isDown) bo.play(isBusy ? 60 : 200);
    captain.enter("", guest);
    const std::string text = isBusy ? "CodeString.News.NoRoom.Title" : "CodeString.News.Spared.Title";
    CHECK(std::ranges::count(captain.news, text) == 1);
    CHECK(captain.fleetBattles.empty());
    bo.play(2);
    captain.enter("", guest);
    CHECK(std::ranges::count(captain.news, text) == 0);
}

TEST_CASE("attack: a fleet catches another one of the same speed when they meet") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.restart([&](World& world) {
        for (const Commander* captain : {&ada, &bo})
            for (const auto& ship : world.find(captain->id())->property->ships) {
                if (ship->fleetOwner != captain->fleet()->id) continue;
                // The same ship with the same module everywhere in both fleets, so neither is
                // faster than the other.
                ship->prototype = "VUR_Corvette3";
                ship->modules = {{"Corvette3_Weapon1", "PulseLaser1"}};
            }
    });
    feud.visit();
    Feud::launch(bo, {bo.fleet()->id});
    auto send = [](Commander& captain, int x, int y) {
        SectorOrderRequest order;
        order.entityId = captain.fleet()->id;
        order.orderType = OrderEnum::MOVE;
        order.targetLocationX = x;
        order.targetLocationY = y;
        captain.player->send(order);
    };
    constexpr int SOUTH = 4000, EAST = 7500;
    // Bo flies east along y = 4000 from x = 1000, and Ada starts at 4000, 1000. With equal speed
    // they can meet at 4000, 4000, after 3000 each. Were she to follow him instead, she would
    // reach him only where he stops.
    send(bo, 1000, SOUTH);
    send(ada, 4000, 1000);
    ada.play([&] {
        bo.keepPace();
        return bo.fleet()->sectorLocationY == SOUTH && ada.fleet()->sectorLocationX == 4000;
    });
    send(bo, EAST, SOUTH);
    bo.keepPace();
    ada.order(ada.fleet()->id, OrderEnum::ATTACK, bo.fleet()->id);
    ada.play([&] { return !ada.fleetBattle(ada.fleet()->id).empty(); });
    ada.watchSector(ada.fleet()->sector);
    CHECK(ada.bodies.at(bo.fleet()->id)->locationX < EAST - 1000);
}

TEST_CASE("attack: a fleet at the edge of a sector can be reached") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    Feud::launch(bo, {bo.fleet()->id});
    SectorOrderRequest order;
    order.entityId = bo.fleet()->id;
    order.orderType = OrderEnum::MOVE;
    order.targetLocationX = 4000;
    order.targetLocationY = 8000;
    bo.player->send(order);
    // Bo rests at y = 8000 before Ada starts, so the target doesn't move and the edge itself is
    // what her course must cope with.
    bo.play([&] { return bo.fleet()->sectorLocationY == order.targetLocationY; });
    ada.order(ada.fleet()->id, OrderEnum::ATTACK, bo.fleet()->id);
    ada.play([&] { return !ada.fleetBattle(ada.fleet()->id).empty(); });
}

TEST_CASE("retreat: a captain who has lost all ships still wins with the allies, one who saves some doesn't") {
    bool hasMore = false;
    SUBCASE("lost all") {}
    SUBCASE("saves a second fleet") {
        hasMore = true;
    }
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    auto cy = feud.invite("Cy", "VUR", "Terran_Female2");
    feud.visit();
    const std::string guest = cy->player->guestID, weak = cy->fleet()->id;
    feud.restart([&](World& world) {
        for (const auto& ship : world.find(cy->id())->property->ships)
            if (ship->fleetOwner == weak) ship->currentHealth = 0.01;
        if (!hasMore) return;
        const auto& fleets = world.find(cy->id())->property->fleets;
        // invite launches only Cy's first fleet, so the second one is put beside it in the stored
        // world.
        fleets[Feud::HELP]->sector = fleets[0]->sector;
        fleets[Feud::HELP]->sectorLocationX = fleets[0]->sectorLocationX;
        fleets[Feud::HELP]->sectorLocationY = fleets[0]->sectorLocationY;
    });
    cy->enter("", guest);
    Feud::launch(bo, {bo.fleet()->id});
    std::vector<std::pair<Commander*, std::size_t>> attackers{{&ada, 0}, {cy.get(), 0}};
    if (hasMore) attackers.insert(attackers.begin() + 1, {cy.get(), Feud::HELP});  // so the fallen fleet comes last
    feud.attackTogether(attackers);
    for (Commander* captain : {&ada, &bo, cy.get()}) captain->watchBattle(cy->fleetBattle(weak));
    bo.play([&] {
        auto left = bo.unitsOf(cy->id());
        // Bo aims at the units of the weak fleet alone. With a second fleet Cy has other units in
        // the battle, and these must live.
        std::erase_if(left, [&](auto& unit) { return byID(cy->own->ships, unit->id)->fleetOwner != weak; });
        if (!left.empty()) bo.attack(left.front()->id);
        return left.empty();
    });
    // Both give up at once. Bo's retreat lets Ada win; Cy's counts as leaving the allies only if
    // there are still ships to take away.
    for (Commander* captain : {cy.get(), &bo}) captain->send(BattleRetreatRequest());
    cy->watchBattle("");
    ada.play([&] { return ada.end != nullptr; });
    CHECK(std::ranges::count(ada.end->victors, ada.id()) == 1);
    CHECK(std::ranges::count(ada.end->victors, cy->id()) == (hasMore ? 0 : 1));
    cy->keepPace();
    CHECK(cy->news.back() == "CodeString.News.Fallen.Title");
}

TEST_CASE("retreat: a captain whose friends then win doesn't appear as their enemy") {
    for (const bool restarts : {false, true}) {
        CAPTURE(restarts);
        Feud feud;
        Commander &ada = *feud.ada, &bo = *feud.bo;
        auto cy = feud.invite("Cy", "VUR", "Terran_Female2");
        feud.visit();
        Feud::launch(bo, {bo.fleet()->id});
        feud.attackTogether({{&ada, 0}, {cy.get(), 0}});
        const std::string battle = cy->fleetBattle(cy->fleet()->id), guest = cy->player->guestID;
        ada.watchBattle(battle);
        ada.play([&] { return ada.battle.battleState == BattleData::RUNNING; });
        ada.send(BattleRetreatRequest());
        ada.play([&] { return ada.fleetBattles.empty(); });
        ada.watchBattle("");
        if (restarts) {
            feud.restart();
            cy->enter("", guest);
        }
        bo.watchBattle(battle);  // a client that didn't see the retreat
        // Bo gets the battle afresh, and Ada must be missing in it although she fought at the
        // beginning.
        CHECK(bo.battle.participants.find(cy->id()));
        CHECK_FALSE(bo.battle.participants.find(ada.id()));
        ada.news.clear();
        bo.send(BattleRetreatRequest());
        bo.play([&] { return bo.end != nullptr; });
        CHECK(bo.end->victors == std::vector{cy->id()});
        ada.play(2);
        CHECK(ada.news.empty());  // her fleet wasn't beaten
    }
}

TEST_CASE("news: that of a battle goes after a while, or when a later battle has ended alike") {
    constexpr int WHILE = 16 * 60;
    const char* won = "CodeString.News.Won.Title";
    Feud feud;
    Commander& ada = *feud.ada;
    const auto client = make<Reader>();
    ada.onMessage.add(on<&Reader::hear>(client.get()));
    auto reports = [&] { return std::ranges::count(client->client.motd(), won, &MotDVO::title); };
    for (int battles = 1; battles <= 2; ++battles) {
        ada.watchSector(ada.fleet()->sector);
        std::shared_ptr<SectorEntityData> weakest;
        for (const auto& [id, body] : ada.bodies)
            if (kindOfNPC(body->ownerId) == "Patrol" && (!weakest || body->level < weakest->level)) weakest = body;
        ada.order(ada.fleet()->id, OrderEnum::ATTACK, weakest->id);
        ada.play([&] { return client->notices == battles; });
        // Two more seconds would bring a repeated notice. The count goes up with each battle while
        // the list keeps one report, so the new one must appear and the old one must go.
        ada.play(2);
        CHECK(client->notices == battles);
        CHECK(reports() == 1);
    }
    ada.idle = true;  // has left the game open, and went away
    // Sixteen minutes without activity don't wear the news out; only the same time with a player
    // at the game does.
    ada.play(WHILE);
    CHECK(reports() == 1);
    ada.idle = false;
    ada.play(WHILE);
    CHECK(reports() == 0);
}

TEST_CASE("medals: a fleet that is driven off counts by its rating at the beginning") {
    for (const bool restarts : {false, true}) {
        CAPTURE(restarts);
        Feud feud;
        Commander &ada = *feud.ada, &bo = *feud.bo;
        feud.visit();
        Feud::launch(bo, {bo.fleet()->id});
        const std::string fleet = ada.fleet()->id;
        // The rating is noted before the battle. If it falls from 20 to 17 with the lost ship, the
        // medals must still grow by 20.
        const unsigned rating = unsigned(bo.fleet()->level), medals = ada.own->players[0]->commendationPointsPVP;
        ada.order(fleet, OrderEnum::ATTACK, bo.fleet()->id);
        ada.play([&] { return !ada.fleetBattle(fleet).empty(); });
        auto watch = [&] {
            for (Commander* captain : {&ada, &bo}) captain->watchBattle(ada.fleetBattle(fleet));
        };
        watch();
        const std::size_t ships = bo.unitsOf(bo.id()).size();
        ada.play([&] {
            ada.attack(ada.enemy());
            return ada.unitsOf(bo.id()).size() < ships;
        });
        // The rating at the beginning must be saved with the battle, as the fleet no longer shows
        // it after the restart.
        if (restarts) {
            feud.restart();
            watch();
        }
        bo.send(BattleRetreatRequest());
        ada.play([&] { return ada.end != nullptr; });
        ada.play(1);
        bo.keepPace();
        CHECK(unsigned(bo.fleet()->level) < rating);
        CHECK(ada.own->players[0]->commendationPointsPVP == medals + rating);
    }
}

TEST_CASE("loot: a destroyed fleet gets no cargo when its captain's other fleet wins") {
    Feud feud;
    Commander &ada = *feud.ada, &bo = *feud.bo;
    feud.visit();
    Feud::launch(bo, {bo.fleet()->id});
    const std::string strong = ada.fleet()->id, weak = ada.fleet(Feud::HELP)->id;
    for (const std::string& fleet : {weak, strong}) ada.order(fleet, OrderEnum::ATTACK, bo.fleet()->id);
    ada.play([&] { return ada.fleetBattles.size() == 2; });
    for (Commander* captain : {&ada, &bo}) captain->watchBattle(ada.fleetBattle(weak));

    auto shipsOf = [](Commander& captain, const std::string& fleet) {
        auto ships = captain.unitsOf(captain.id());
        std::erase_if(ships, [&](auto& unit) { return byID(captain.own->ships, unit->id)->fleetOwner != fleet; });
        return ships;
    };
    // Toggles the modules 0 to 19 of each ship that is left in the fleet. It is a switch: a second
    // call undoes the first, so the calls must be counted.
    auto switchGuns = [&](Commander& captain, const std::string& fleet) {
        constexpr int MODULES = 20;
        for (const auto& ship : shipsOf(captain, fleet)) {
            BattleToggleModuleOrderRequest order;
            order.entityID = ship->id;
            for (order.moduleID = 0; order.moduleID < MODULES; ++order.moduleID) captain.player->send(order);
        }
    };
    // Ada's guns are silent until her weaker fleet has fallen, or else she might win too early.
    switchGuns(ada, weak);
    switchGuns(ada, strong);
    ada.play([&] {
        bo.keepPace();
        const auto left = shipsOf(ada, weak);
        if (!left.empty()) bo.attack(left.front()->id);
        return left.empty();
    });
    // Now the roles change: Bo's guns fall silent so that the strong fleet survives, and the
    // second call turns that fleet's guns on again.
    switchGuns(bo, bo.fleet()->id);
    switchGuns(ada, strong);
    ada.play([&] {
        if (!bo.unitsOf(bo.id()).empty()) ada.attack(bo.unitsOf(bo.id()).front()->id);
        bo.keepPace();
        return ada.end != nullptr;
    });
    REQUIRE(ada.end->victors == std::vector{ada.id()});
    // The loot goes into the hold of the fleet that survived; the lost one belongs to a victor as
    // well, and still gets none.
    CHECK(ada.fleet()->currentCargo > 0);
    CHECK(ada.fleet(Feud::HELP)->currentCargo == 0);
}
