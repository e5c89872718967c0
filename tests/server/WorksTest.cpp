/*
 * Checks works that take time, such as upgrades: their price and answers, cancelling, speeding up,
 * restarts, a sleeping machine, a clock that is set, and goods that wait for room in the depots.
 * The clock is moved by hand, so a work ends just when a test lets it. The first test reads the
 * server's messages one by one, while three others use a Commander, whose own data follow the
 * answers. One test drives a Works object directly, with a small callback for the end of a work.
 */
#include <doctest/doctest.h>

#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "requirements/Purchases.h"
#include "tests/server/Commander.h"

using State = StarbaseTransactionStateEnum;

// Messages are taken in order: an upgrade gives SAVED with the token of the request, then a
// baseline from which the price is gone, then TIMER_RUNNING with the server's key, which
// cancelling and speeding up refer to.
TEST_CASE("upgrade: it can be cancelled and sped up, and goes on after a restart") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = player->settle("Cyd");
    auto academy = buildingOf(*baseline, "Academy");
    unsigned credits = baseline->bases[0]->stock.credits;

    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = academy->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    player->begin(upgrade);
    auto saved = player->answer();
    CHECK(saved->state == State::SAVED);
    CHECK(saved->token == upgrade.token);
    CHECK(saved->id == academy->id);
    auto update = player->next<StarbaseBaselineResponse>();
    CHECK(update->buildings[0]->buildState == StarbaseBuildStateEnum::UPGRADING);
    CHECK(update->bases[0]->stock.credits < credits);
    auto running = player->answer();
    CHECK(running->state == State::TIMER_RUNNING);
    CHECK(running->serverTimeRemainingMS > 0);

    player->begin(upgrade);  // the building is busy
    CHECK(player->answer()->state == State::FAILED);
    player->next<StarbaseBaselineResponse>();  // the stock, from which the client has taken the price already

    StarbaseCancelTransactionRequest cancel;
    cancel.serverKey = running->serverKey;
    player->begin(cancel);
    CHECK(player->next<StarbaseBaselineResponse>()->bases[0]->stock.credits == credits);
    auto cancelled = player->answer();
    CHECK(cancelled->state == State::CANCELLED);
    // The answer bears the token of the upgrade, not that of the request to cancel it.
    CHECK(cancelled->token == running->token);

    // running still holds the answer to the first upgrade, which is in the state TIMER_RUNNING,
    // too. So the loop has to compare the tokens as well, to wait for the new one.
    player->begin(upgrade);
    while (running->state != State::TIMER_RUNNING || running->token != upgrade.token) running = player->answer();
    practice.server->save();
    practice.start();  // what was not in the file is lost
    player->enter("", player->guestID);
    player->next<StarbaseBaselineResponse>();
    // Other works may be reported after the login, so the loop looks for that of the Academy.
    auto resumed = player->answer();
    while (resumed->id != academy->id) resumed = player->answer();
    CHECK(resumed->state == State::TIMER_RUNNING);
    // The end is a point in time, so a restart neither stretches nor shortens the work.
    CHECK(resumed->ends == running->ends);

    StarbaseSpeedUpTransactionRequest speedUp;
    speedUp.serverKey = resumed->serverKey;
    // Leaves one second: of 600000 ms remaining, say, 599000 would be bought. So the work still
    // runs after the purchase, and ends with the next second.
    speedUp.milliseconds = resumed->serverTimeRemainingMS - 1000;
    player->next<StarbaseBattleAlertResponse>();
    player->begin(speedUp);  // for no palladium
    CHECK(player->answer()->ends == resumed->ends);
    speedUp.expectedCost.hardCurrencyCost = 10;
    player->begin(speedUp);
    CHECK(player->answer()->state == State::TIMER_RUNNING);
    clock.advance(1000);
    auto finished = player->next<StarbaseBaselineResponse>();
    CHECK(buildingOf(*finished, "Academy")->type == "Academy5");
    CHECK(finished->bases[0]->baseRating > baseline->bases[0]->baseRating);
    CHECK(player->answer()->state == State::TIMER_DONE);
}

TEST_CASE("speed-ups: the server accepts the store's prices, and none exceeds that of ending a work of that length") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Cyd");
    const std::string academy = captain->building("Academy")->id;
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = academy;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(upgrade));
    practice.stop([&](World& world) {
        Account& account = *world.find(captain->id());
        account.player().premium = 1000;
        // Thirty days more keep the work running while one speed-up after another is bought for
        // it. The world is changed while the server is stopped, and the premium is raised to pay
        // for them all.
        workOn(account, academy)->state->ends += millis(24h * 30);
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    int sold = 0;
    for (const auto& item : PrototypeModel::instance().getStoreItemPrototypes()) {
        const int seconds = item->getValue("speedupTime").integer(),
                  price = item->getValue("hardCurrencyCost").integer();
        if (seconds <= 0 || price == 0) continue;  // no speed-up, or one whose price depends on the work
        CAPTURE(item->name());
        CHECK(price <= Purchases::getHardCurrencyCostFromSeconds(seconds));
        StarbaseSpeedUpTransactionRequest speedUp;
        speedUp.serverKey = captain->works[academy];
        speedUp.milliseconds = seconds * 1000;
        speedUp.expectedCost.hardCurrencyCost = price;
        const unsigned premium = captain->own->players[0]->premium;
        captain->ask(speedUp);
        // A refused purchase would leave the premium as it was, so the exact difference proves
        // that the server took the price.
        CHECK(captain->own->players[0]->premium == premium - unsigned(price));
        ++sold;
    }
    // Without any item to try, the loop would check nothing and pass.
    CHECK(sold > 0);
}

TEST_CASE("works: they go on while the machine sleeps, and last as long as before when its clock is set") {
    constexpr double HOUR = 3'600'000, YEAR = 365 * 24 * HOUR;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Cyd");
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = captain->building("Academy")->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    captain->player->begin(upgrade);
    auto work = captain->player->answer();
    while (work->state != State::TIMER_RUNNING) work = captain->player->answer();

    clock.sleep(work->serverTimeRemainingMS);
    const unsigned premium = captain->own->players[0]->premium;
    StarbaseSpeedUpTransactionRequest speedUp;  // before the server has looked at the clock again
    speedUp.serverKey = work->serverKey;
    // -1 asks for the end of the work, whatever time remains. As the work is due already, it must
    // finish by itself, and the offered palladium stays with the player.
    speedUp.milliseconds = -1;
    speedUp.expectedCost.hardCurrencyCost = 1;
    captain->player->begin(speedUp);
    captain->keepPace();
    CHECK(captain->building("Academy")->type == "Academy5");
    CHECK(captain->own->players[0]->premium == premium);

    upgrade.buildingPersistence = captain->building("Academy")->id;
    REQUIRE(captain->ask(upgrade));
    clock.sleep(10 * 24 * HOUR);
    captain->play(2);
    CHECK(captain->building("Academy")->type == "Academy6");

    auto set = [&](double milliseconds) {
        clock.setDay(milliseconds);
        // The times in the world are moved by the jump when it is saved.
        practice.server->save();  // as after every turn
    };
    auto fought = [&] {
        captain->send(BattleLogListRequest());
        return captain->player->next<BattleLogListResponse>()->battles.at(0)->endTime;
    };
    const double lastFight = fought();
    practice.stop([&](World& world) { world.find(captain->id())->owed = {}; });  // it would fill the depots again
    practice.start();
    captain->enter("", captain->player->guestID);
    set(-YEAR);
    const std::string dock = captain->building("Dock")->type;
    upgrade.buildingPersistence = captain->building("Dock")->id;
    REQUIRE(captain->ask(upgrade));  // there is room for income
    const double credits = captain->own->bases[0]->stock.credits;
    captain->play(120);
    // With the clock a year back, income must go on from the new time instead of waiting until the
    // old one is reached again.
    CHECK(captain->own->bases[0]->stock.credits > credits);
    set(2 * YEAR);
    // The day is now a year ahead of the true one, as -1 + 2 = 1. The Dock's upgrade must not
    // count the jump as time worked, and the time of the last fight moves along by that year.
    captain->play(2);
    CHECK(captain->building("Dock")->type == dock);
    CHECK(fought() == lastFight + YEAR);  // as long ago as before
}

TEST_CASE("works: one that another drops at its end isn't finished as well") {
    struct Part {
        void end(Account& captain, const TransactionVO& work) {
            // Collects the ids, so that a second ending would show, as "firstsecond".
            ended += work.id;
            works.drop(captain, work.id == "first" ? "second" : "first");
        }
        Works& works;
        std::string ended;
    };
    constexpr int KIND = RequestEnum::STARBASE_RESEARCH;
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    Desk desk;
    Rules rules;
    World world(practice.options.state);
    Works works(desk, rules, world);
    Part part{works, ""};
    works.kind(&part, KIND, &Part::end);
    auto captain = world.add("");
    captain->property->players = {make<BaselinePlayerData>()};
    captain->property->bases = {make<BaseData>()};
    world.addCaptain(*captain);
    rules.enter(*captain);
    // Both have the same length, so both are due in one resume(). The end of the first drops the
    // second, which must then be skipped although its time has come.
    for (const char* id : {"first", "second"}) works.run(*captain, KIND, id, 60);
    clock.advance(millis(2min));
    works.resume();  // both are due
    CHECK(part.ended == "first");
    CHECK(captain->works.empty());
}

TEST_CASE("depots: goods that wait for room arrive as soon as there is some") {
    constexpr double PLENTY = 1e8;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Cyd");
    practice.stop([&](World& world) {
        Account& account = *world.find(captain->id());
        for (auto one : Resources::ALL) account.owed.*one = PLENTY;
    });
    practice.start();
    captain->enter("", captain->player->guestID);
    captain->rest(120);
    const Resources full = captain->own->bases[0]->stock;
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = captain->building("ResourceDepot")->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(upgrade));
    // The upgrade has been paid, and yet the depots are full again, as goods still owed have taken
    // the place of the price.
    for (auto one : Resources::ALL) CHECK(captain->own->bases[0]->stock.*one == full.*one);
    StarbaseSpeedUpTransactionRequest end;
    end.serverKey = captain->works[upgrade.buildingPersistence];
    end.milliseconds = -1;
    end.expectedCost.hardCurrencyCost = 16;
    captain->ask(end);
    // The larger depot has room for more, which is filled from the same debt.
    for (auto one : Resources::ALL) CHECK(captain->own->bases[0]->stock.*one > full.*one);
}
