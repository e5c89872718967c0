#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "event/StateEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/ui/Governor.h"
#include "tests/ui/Work.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "ui/modal/traderoute/TradeRouteContractView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"

namespace {

using Step = std::function<void(Governor&)>;
using Order = std::function<bool(Proxy&)>;

// What may go out: order(&StarbaseResearchRequest::researchPrototype, "Tech_Railgun4")
template <class Request, class Field, class Value>
Order order(Field Request::*field, Value value) {
    return [=](Proxy& server) {
        auto request = server.next<Request>();
        return request && (*request).*field == value;
    };
}

// An hour's work of the server's, by its number.
Step begins(int number, int request, const char* id) {
    return [=](Governor&) { hearOfWork(number, request, id, 3'600'000); };
}
Step ends(int number, int request, const char* id) {
    return [=](Governor&) { hearOfWork(number, request, id, 0, StarbaseTransactionStateEnum::TIMER_DONE); };
}

// What runs with a house, or nothing. A server may send kinds that the tables lack.
Step signs(const char* house, const std::string& kind) {
    return [=](Governor& player) {
        auto& routes = player.baseline.tradeRoutes;
        auto known = std::ranges::find(routes, house, [](auto& route) { return route->factionPrototype; });
        TradeRouteData& route = known == routes.end() ? player.route(house) : **known;
        route.contractPrototype = kind;
        route.end = !kind.empty();
        route.payout = 0.25;
        route.frequency = 30;
        player.building("Surveillance10");
        player.apply();
        if (route.end) hearOfWork(9, RequestEnum::STARBASE_NEGOTIATE_CONTRACT, route.id, 3'600'000);
    };
}
std::shared_ptr<TradeRouteVO> tradeWith(const char* house) {
    return StarbaseModel::instance().getTradeRouteByCorporation(house);
}

enum When { LATER, AT_ONCE };  // once he has seen it, or before he could

// He is about to click on what he sees, when it ends or becomes another one. Each row is played twice: while nothing
// has ended, the same clicks send an order.
struct Case {
    const char* name;
    Step open;
    std::vector<std::string> clicks;  // the first is there before; those that are seen no more are left out
    Step ends;
    Order order = nullptr;  // none
    When when = LATER;
};

const Case CASES[] = {
    {"a turret is not salvaged once work at it has begun",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID("7.base1.building0"));
         player.press("SALVAGE");
     },
     {"SALVAGE"},
     begins(1, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0")},
    {"a ship is not scrapped once her refit has begun",
     [](Governor& player) {
         auto ship = player.fleets().getShip("7.base1.ship7");
         player.open<ShipyardView>([&](auto& view) { view.refitShip(*ship); });
         player.press("SCRAP");
     },
     {"SCRAP"},
     begins(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7")},
    {"when a job has ended, the click that was meant for it doesn't hurry the next one",
     [](Governor& player) {
         begins(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")(player);
         begins(2, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building2")(player);
         player.open<StoreView>();
     },
     {"30 MINUTES"},
     ends(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1"),
     nullptr,
     AT_ONCE},
    {"a contract can be read to its end, and beyond",
     [](Governor& player) {
         signs("Solaris", "Solaris_Balanced")(player);
         player.open<TradeRouteContractView>([](auto& view) { view.contract = tradeWith("Solaris"); });
     },
     {},
     signs("Solaris", "")},
    {"a contract of an unknown kind can be read",
     [](Governor& player) {
         signs("Solaris", "Solaris_Barter")(player);
         player.open<TradeRouteContractView>([](auto& view) { view.contract = tradeWith("Solaris"); });
     },
     {},
     signs("Solaris", "Solaris_Gamble")},
    {"a contract that has ended can't be cancelled",
     [](Governor& player) {
         signs("Solaris", "Solaris_Balanced")(player);
         player.open<TradeRouteOverviewView>();
     },
     {"CANCEL"},
     signs("Solaris", "")},
    {"one of an unknown kind can be cancelled",
     [](Governor& player) {
         signs("Solaris", "Solaris_Balanced")(player);
         player.open<TradeRouteOverviewView>();
     },
     {"CANCEL"},
     signs("Solaris", "Solaris_Barter"),
     order(&StarbaseCancelTransactionRequest::serverKey, "work9")},
    {"a house that has signed meanwhile gets no other proposal",
     [](Governor& player) {
         signs("Solaris", "")(player);
         auto kind = player.prototypes().getContractPrototypeByName("Solaris_EnergyPreferred");
         player.open<TradeRouteContractView>([&](auto& view) { view.negotiate(*tradeWith("Solaris"), kind); });
     },
     {"PROPOSE"},
     signs("Solaris", "Solaris_Balanced")},
    {"a gift that has become dearer is given once its price is read",
     [](Governor& player) {
         signs("Solaris", "")(player);
         auto kind = player.prototypes().getContractPrototypeByName("Solaris_EnergyPreferred");
         player.open<TradeRouteContractView>([&](auto& view) { view.negotiate(*tradeWith("Solaris"), kind); });
     },
     {"WITH GIFT"},
     [](Governor& player) {
         player.building("CommandCenter10");
         player.apply();
     },
     nullptr,
     AT_ONCE},
};

void play(const Case& row, bool ended) {
    constexpr double HOLD = 1000;  // so long what has come by itself takes no click
    CAPTURE(ended);
    Governor player;
    application->STATE = StateEvent::GAME_STARBASE;
    currentUser().wallet.overridePremium(1000);
    row.open(player);
    player.settle();
    player.network.sockets[0]->sent.clear();
    Point there;
    if (!row.clicks.empty()) {
        INFO(player.sight());
        REQUIRE(player.sees(row.clicks.front()));
        there = *player.find(row.clicks.front());
    }
    player.point(there);
    if (ended) row.ends(player);
    player.pass(row.when == AT_ONCE ? 100 : HOLD + 500);
    for (const std::string& text : row.clicks) {
        if (row.when == AT_ONCE && &text == &row.clicks.front())
            player.click(there);
        else if (player.sees(text))
            player.click(text);
        player.settle();
    }
    INFO(player.sight());
    if (ended && row.order) CHECK(row.order(player));
    CHECK(player.quiet() == (ended || row.clicks.empty()));
    application->STATE.clear();
}

}  // namespace

TEST_CASE("whatever has ended while it was shown or asked about, no order goes out for another thing") {
    for (const Case& row : CASES) {
        SUBCASE(row.name) {
            for (bool ended : {false, true}) play(row, ended);
        }
    }
}
