#include <doctest/doctest.h>

#include "tests/server/Commander.h"

TEST_CASE("a contract that ends while its captain is away has paid until then") {
    constexpr int MINUTE = 60, DAY = 24 * 60;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    auto traded = [&] { return captain->score("CreditsTradeRoute"); };
    captain->play(10 * MINUTE);
    const double aMinute = traded() / 10;
    const std::string guest = captain->player->guestID;
    captain->player = nullptr;
    for (int minute = 0; minute < DAY; ++minute) {
        clock.advance(MINUTE * 1000);
        Loop::turn();
    }
    captain->enter("", guest);
    CHECK(traded() == doctest::Approx(captain->own->tradeRoutes[0]->duration * MINUTE * aMinute).epsilon(0.02));
}
