/*
 * Moves a practice server's clock to certain dates and checks what running events give a captain:
 * blueprint parts for fighters built in time, and more income from trade. A hand-driven clock
 * replaces waiting, and the results are read from the captain's own data. The second test also
 * stops the server during each long absence, so the next start has to make up for what happened
 * meanwhile.
 */
#include <doctest/doctest.h>

#include "model/prototype/PrototypeModel.h"
#include "tests/server/Commander.h"

namespace {

// Scraps the newest ship, and builds a fighter in its place.
void buildFighter(Commander& captain) {
    StarbaseRecycleShipRequest scrap;
    scrap.shipPersistence = captain.own->ships.back()->id;
    REQUIRE(captain.ask(scrap));
    StarbaseBuildShipRequest build;
    build.shipPrototype = "VUR_Fighter1";
    build.modules = {{"Fighter1_Weapon1", "ParticleBlaster1"}};
    build.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain.ask(build));
}

}  // namespace

TEST_CASE("events: ships built during one win its prize, once, also if that blueprint is complete already") {
    constexpr double DAY = 24 * 3600;
    constexpr const char* PRIZE = "Tech_StrikeCannon_Uncommon";
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Hal");
    const int whole = PrototypeModel::instance().getBlueprintPrototype(PRIZE)->getValue("parts").integer();
    // Without a name this adds up the parts of all blueprints, which shows a prize even when its
    // parts go to other blueprints.
    auto parts = [&](const std::string& blueprint = "") {
        int all = 0;
        for (const auto& one : captain->own->blueprints)
            if (blueprint.empty() || one->blueprintPrototype == blueprint) all += one->partsCollected;
        return all;
    };
    // In the second pass the prize blueprint is complete, so the total must grow by `whole` again
    // while the parts of PRIZE stay the same.
    for (double untilMarch : {60 * DAY, 365 * DAY}) {
        captain->rest(untilMarch);
        captain->enter("", captain->player->guestID);
        const int before = parts();
        for (int ship = 0; ship < 4; ++ship) {
            CHECK(parts() == before);
            buildFighter(*captain);
            captain->rest(3600);
        }
        // The second look, a minute later, would catch a prize that is given twice.
        for (int minute = 0; minute < 2; ++minute) {
            captain->rest(60);
            CHECK(parts() == before + whole);
        }
        CHECK(parts(PRIZE) == whole);
    }
}

TEST_CASE("events: they apply from beginning to end, also while the captain is offline") {
    constexpr double HOUR = 3600, MAY = 1809129600, JULY = 1814400000;  // of 2027, seconds since 1970
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Hal");
    auto stayAway = [&](double seconds) {
        practice.stop();
        clock.advance(seconds * 1000);
        practice.start();
        captain->enter("", captain->player->guestID);
    };
    auto prizes = [&] {
        captain->keepPace();
        return std::ranges::count(captain->own->blueprints, "Tech_StrikeCannon_Uncommon",
                                  [](auto& one) { return one->blueprintPrototype; });
    };
    // The fighters are ordered 4, 3, 2 and 1 hours before May. No hour passes after the fourth, so
    // the server is down from then until well into the next month.
    stayAway(MAY - Clock::epoch() / 1000 - 4 * HOUR);
    for (int ship = 0; ship < 4; ++ship) {
        CHECK(prizes() == 0);
        buildFighter(*captain);
        if (ship < 3) captain->rest(HOUR);
    }
    stayAway(24 * HOUR);
    CHECK(prizes() == 1);

    stayAway(JULY - Clock::epoch() / 1000 - 2.25 * HOUR);  // the event begins in the middle of a contract's round
    StarbaseNegotiateContractRequest trade;
    makeUsual(trade);
    REQUIRE(captain->ask(trade));
    auto income = [&](double hours) {
        const double before = captain->score("CreditsTradeRoute");
        stayAway(hours * HOUR);
        return captain->score("CreditsTradeRoute") - before;
    };
    // The order matters, as each call moves the clock: -2.25 to -1.25 hours, then to +0.75, then
    // to +1.75. `across` must equal one old and one new hour, not 1.25 and 0.75, because income
    // counts by whole rounds.
    const double before = income(1), across = income(2), then = income(1);
    CHECK(then > 1.1 * before);
    CHECK(across == doctest::Approx(before + then).epsilon(0.001));
}
