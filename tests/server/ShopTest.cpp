/*
 * Buys, repairs and renames through a client on a practice server, and checks the baselines and
 * transaction answers that come back. These arrive mixed with the messages of other events, so the
 * tests read on until the one that they want is there. Each case builds its own clock and server,
 * so no state passes from one to the next.
 */
#include <doctest/doctest.h>

#include <cmath>

#include "model/prototype/PrototypeModel.h"
#include "service/server/incoming/UniverseResponses.h"
#include "tests/server/Commander.h"

using State = StarbaseTransactionStateEnum;

TEST_CASE("shop: a buff has the store's price, and prices that are negative or too high are refused") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = player->settle("Eve");
    unsigned premium = baseline->players[0]->premium;
    StarbaseBuyStoreItemRequest buff;
    buff.buffPrototype = "Bounty_1d";
    player->begin(buff);
    // The first update needn't be that of the purchase, so those without buffs are skipped.
    auto update = player->next<StarbaseBaselineResponse>();
    while (update->buffs.empty()) update = player->next<StarbaseBaselineResponse>();
    const auto item = PrototypeModel::instance().getStoreItemPrototypeByName(buff.buffPrototype);
    CHECK(update->players[0]->premium == premium - item->getValue("hardCurrencyCost").number());

    // Goods and percentage stay the same in both rounds, so that only the claimed price can make
    // the difference.
    for (int price : {-5, 1000000}) {
        StarbaseBuyResourceRequest resource;
        resource.resource = "alloy";
        resource.percent = 50;
        resource.expectedCost.hardCurrencyCost = price;
        player->begin(resource);
        auto answer = player->answer();
        while (answer->token != resource.token) answer = player->answer();
        CHECK(answer->state == State::FAILED);
    }
}

TEST_CASE("shop: equal buffs add up, and repairing a base at once costs palladium") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = player->settle("Eve");
    // Returns the first update in which the given section has entries. The updates it passes over
    // are lost to later calls, so the calls must follow the order of events.
    auto hear = [&](auto section) {
        for (;;)
            if (auto update = player->next<StarbaseBaselineResponse>(); !((*update).*section).empty()) return update;
    };
    constexpr double DAY = 86'400'000;
    // The bought day is added to what a new captain has already: 1 + 1 = 2 and 7 + 1 = 8.
    for (auto [item, days] : {std::pair{"Bubble_1d", 2}, {"RepairSpeed_1d", 8}}) {
        CAPTURE(item);
        StarbaseBuyStoreItemRequest buff;
        buff.buffPrototype = item;
        player->begin(buff);
        auto old = player->answer();
        while (old->state != State::TIMER_DONE) old = player->answer();
        CHECK(old->timeMS == 0);  // without a duration, as clients must not announce its end
        auto bought = hear(&StarbaseBaselineResponse::buffs)->buffs.back();
        CHECK(bought->id != old->id);
        CHECK(std::round((bought->ends - bought->began) / DAY) == days);
    }

    const unsigned premium = baseline->players[0]->premium;
    StarbaseRepairBaseRequest repair;
    player->begin(repair);
    CHECK(hear(&StarbaseBaselineResponse::players)->players[0]->premium < premium);

    StarbaseBuyOtherStoreItemRequest slot;
    slot.storeItemPrototype = "ShipSlots_1";
    player->begin(slot);
    // Clients count ship slots when fleets come.
    CHECK(hear(&StarbaseBaselineResponse::fleets)->players.at(0)->purchasedShipSlots == 1);
}

TEST_CASE("names: two captains can't have the same one, whatever its case and blanks") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter(" Änne ");
    CHECK(captain->own->players[0]->name == "Änne");
    const unsigned premium = captain->own->players[0]->premium;

    auto rival = make<TestPlayer>(practice);
    rival->enter("Old Rival");
    rival->next<StarbaseBaselineResponse>();
    // Case and blanks around or between words don't make a name new. The last one is the captain's
    // own name unchanged, which is refused as well, while a change of case is accepted below.
    for (const char* taken : {"Old Rival", "old rival", " OLD  RIVAL ", "", "    ", "Änne"}) {
        CAPTURE(taken);
        StarbaseRenamePlayerRequest rename;
        rename.newName = taken;
        CHECK_FALSE(captain->ask(rename));
    }
    CHECK(captain->own->players[0]->premium == premium);
    StarbaseRenamePlayerRequest rename;
    rename.newName = "änne ";  // the captain's own name
    CHECK(captain->ask(rename));
    CHECK(captain->own->players[0]->name == "änne");

    for (const char* taken : {"ÄNNE", "  "}) {
        CAPTURE(taken);
        auto newcomer = make<TestPlayer>(practice);
        newcomer->enter(taken);
        // The second request for a character shows that the name was refused.
        CHECK(newcomer->next<UniverseNeedCharacterCreateResponse>());
        CHECK(newcomer->next<UniverseNeedCharacterCreateResponse>());
    }
}
