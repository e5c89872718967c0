#include <doctest/doctest.h>

#include <cmath>

#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "tests/server/Commander.h"

TEST_CASE("fleets come out side by side, and each is seen as its largest ship") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    captain->watchSector(captain->own->bases[0]->sector->id);
    constexpr std::size_t FLEETS = 4;
    for (std::size_t i = 0; i < FLEETS; ++i) {
        StarbaseLaunchFleetRequest launch;
        launch.fleets = {captain->fleet(i)->id};
        REQUIRE(captain->ask(launch));
    }
    captain->play(1);
    constexpr double APART = 100;
    for (std::size_t i = 0; i < FLEETS; ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const auto one = captain->bodies.at(captain->fleet(i)->id),
                       other = captain->bodies.at(captain->fleet(j)->id);
            CHECK(std::hypot(one->locationX - other->locationX, one->locationY - other->locationY) > APART);
        }
    CHECK(captain->bodies.at(captain->fleet(0)->id)->shipPrototype == "VUR_Destroyer1");
}

TEST_CASE("whoever comes later is told where a fleet is, however often she has turned or stopped on her way") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    REQUIRE(captain->ask(launch));
    captain->play(1);
    // As clients reckon: along her order, from where her record says.
    auto place = [&] {
        ProxyConnectToSectorRequest connect;
        connect.key = captain->fleet()->sector;
        captain->send(std::move(connect));
        captain->send(SectorRequestBaselineRequest());
        const auto own = captain->player->next<SectorAlwaysVisibleBaselineResponse>();
        const auto near = captain->player->next<SectorBaselineResponse>();
        for (const auto& order : near->orders) {
            const auto body = std::ranges::find(near->entities, order->entityId, [](auto& one) { return one->id; });
            CHECK((*body)->locationX == order->originLocationX);
        }
        const auto fleet = std::ranges::find(own->entities, captain->fleet()->id, [](auto& one) { return one->id; });
        Point at{(*fleet)->locationX, (*fleet)->locationY};
        for (const auto& order : own->orders) {
            const double share = double(near->tick - order->issuedTick) / (order->finishTick - order->issuedTick);
            at = {std::lerp(at.x, order->targetLocationX, share), std::lerp(at.y, order->targetLocationY, share)};
        }
        return at;
    };
    const struct {
        int type, x, y;
    } orders[] = {{OrderEnum::MOVE, 1000, 1000}, {OrderEnum::MOVE, 7000, 1000}, {OrderEnum::MOVE, 4000, 7000},
                  {OrderEnum::HALT, 0, 0},       {OrderEnum::MOVE, 1000, 7000}, {OrderEnum::RECALL, 0, 0}};
    for (const auto& [type, x, y] : orders) {
        CAPTURE(type);
        CAPTURE(x);
        const Point before = place();
        SectorOrderRequest order;
        order.entityId = captain->fleet()->id;
        order.orderType = type;
        order.targetLocationX = x;
        order.targetLocationY = y;
        captain->send(std::move(order));
        const Point after = place();
        CHECK(std::hypot(after.x - before.x, after.y - before.y) < 1);
        captain->play(3);
    }
}

TEST_CASE("a base moves beside the neighbour or the gate that its captain names, and his fleets find home") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const std::string sector = captain->own->bases[0]->sector->id, base = captain->own->bases[0]->id;
    captain->watchSector(sector);
    auto other = [&](int type) {
        return std::ranges::find_if(captain->bodies,
                                    [&](auto& body) { return body.second->type == type && body.first != base; })
            ->second;
    };
    auto way = [&](const SectorEntityData& to) {
        auto home = captain->bodies.at(base);
        return std::hypot(home->locationX - to.locationX, home->locationY - to.locationY);
    };
    const auto neighbour = other(SectorEntityTypeEnum::BASE), gate = other(SectorEntityTypeEnum::TRANS_GATE);
    StarbaseMoveStarbaseRequest toNeighbour;
    toNeighbour.targetPlayer = neighbour->ownerId;
    StarbaseMoveStarbaseToTransgateRequest toGate;
    toGate.targetSector = sector;
    toGate.targetTransgate = gate->id;

    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    REQUIRE(captain->ask(launch));
    captain->play(1);
    const unsigned palladium = captain->own->players[0]->premium;
    constexpr double NEAR = 1101;
    CHECK(captain->ask(toGate));
    captain->play(1);
    CHECK(way(*gate) < NEAR);
    CHECK(captain->ask(toNeighbour));
    const unsigned left = captain->own->players[0]->premium;
    CHECK_FALSE(captain->ask(toNeighbour));  // he has clicked twice
    captain->play(1);
    CHECK(way(*neighbour) < NEAR);
    CHECK(captain->own->players[0]->premium == left);
    CHECK(captain->own->bases[0]->sectorLocationX == captain->own->players[0]->bookmarks->bookmarks.at(0).x);
    CHECK(captain->own->players[0]->premium < palladium);
    StarbaseRecallFleetRequest recall;
    recall.fleet = captain->fleet()->id;
    REQUIRE(captain->ask(recall));
    captain->play([&] { return captain->fleet()->sector.empty(); });
}

TEST_CASE("a sector knows its captains by the names that they have now") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    captain->play(1);
    StarbaseRenamePlayerRequest rename;
    rename.newName = "Iduna";
    REQUIRE(captain->ask(rename));
    captain->play(1);
    ProxyConnectToSectorRequest connect;
    connect.key = captain->own->bases[0]->sector->id;
    captain->send(std::move(connect));
    captain->send(SectorRequestBaselineRequest());
    const auto players = captain->player->next<SectorAlwaysVisibleBaselineResponse>()->players;
    auto known = std::ranges::find(players, captain->id(), [](auto& player) { return player->id; });
    REQUIRE(known != players.end());
    CHECK((*known)->name == "Iduna");
}
