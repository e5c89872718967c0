/*
 * Checks single messages, many of them against bytes or JSON written out by hand, which catches a
 * mistake that a shared field function makes in both directions. Requests go through sent, which
 * returns their bytes. Responses go through write and read, or through fromJson, and these three
 * call the same fields function of the message. Streams and clocks belong to the single tests, but
 * the platform in application is global, so the test that changes it puts it back.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Clock.h"
#include "base/Fields.h"
#include "enum/RemoveReasonEnum.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/AllianceRequests.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/LeaderboardRequests.h"
#include "service/server/outgoing/MailRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/service/server/Bytes.h"

namespace {

// Returns the bytes of a request after `fill` has set its fields. They include the three bytes
// before the first token, so the expected texts begin with them.
template <class Request, class Fill>
std::vector<std::uint8_t> sent(Fill fill) {
    auto request = make<Request>();
    fill(*request);
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    request->message(out);
    return stream.bytes;
}

template <class Message>
void write(Message& message, BinaryInputStream& stream) {
    stream.clear();
    Fields out = Fields::writing(stream);
    message.fields(out);
}

// The bytes are taken by value, because callers pass the bytes of the same stream: the copy is
// made before clear empties it. Bytes left over fail the check, as they mean that reader and
// writer disagree on the fields.
template <class Message>
std::shared_ptr<Message> read(BinaryInputStream& stream, std::vector<std::uint8_t> bytes) {
    stream.clear();
    stream.bytes = std::move(bytes);
    auto message = make<Message>();
    Fields in = Fields::reading(stream);
    message->fields(in);
    CHECK(stream.bytesAvailable() == 0);
    return message;
}

template <class Message>
std::shared_ptr<Message> fromJson(const char* text) {
    auto message = make<Message>();
    Fields json = Fields::json(Value::parse(text));
    message->fields(json);
    return message;
}

}  // namespace

TEST_CASE("requests: their bytes are those of the protocol") {
    auto nothing = [](auto&) {};
    CHECK(sent<AllianceLeaveRequest>(nothing) == bytesOf("05 02 0A []"));
    CHECK(sent<ProxyConnectToSectorRequest>(nothing) == bytesOf("00 02 03 [ 0000 ]"));
    CHECK(sent<StarbaseSkipTrainingRequest>(nothing) == bytesOf("03 02 27 [ 00000000 ]"));
    CHECK(sent<BattlePauseRequest>(nothing) == bytesOf("02 02 04 [ 00 ]"));
    CHECK(sent<LeaderboardRequest>([](auto& r) { r.type = LeaderboardEnum::BASE_RATING; }) ==
          bytesOf("07 02 01 [ 00000001 00000000 ]"));
    // A list is its count in four bytes and then its texts, each after its length in two bytes: 2
    // for the list, then 1 and 61 for "a", then 2 and 6263 for "bc".
    CHECK(sent<MailDeleteMailRequest>([](auto& r) {
              r.mail = {"a", "bc"};
          }) == bytesOf("04 02 03 [ 00000002 0001 61 0002 6263 ]"));
    // Places are sent as doubles: 4059000000000000 is 100, and 4069000000000000 is 200.
    CHECK(sent<SectorOrderRequest>([](auto& r) {
              r.entityId = "f1";
              r.orderType = OrderEnum::MOVE;
              r.targetLocationX = 100;
              r.targetLocationY = 200;
          }) == bytesOf("01 02 02 [ 0002 6631 00000001 4059000000000000 4069000000000000 0000 0000 ]"));
    // The fraction is dropped before sending: 10.7 becomes 10, which is 4024000000000000 as a
    // double.
    CHECK(sent<BattleMoveOrderRequest>([](auto& r) { r.targetX = 10.7; }) ==
          bytesOf("02 02 01 [ 0000 00000000 4024000000000000 0000000000000000 ]"));

    // The bytes of this message depend on the platform, so it is fixed for this check and restored
    // for the tests that run later.
    const auto platform = std::exchange(application->NETWORK, Application::NETWORK_KONGREGATE);
    CHECK(sent<ProxyTutorialStepCompletedMessage>([](auto& r) { r.stepId = 3; }) ==
          bytesOf("00 02 07 [ 00000003 0000 00000024 ]"));
    application->NETWORK = platform;
}

TEST_CASE("requests: transactions contain their token, and some of them the expected cost") {
    auto price = [](auto& r) {
        r.token = 9;
        r.expectedCost.time_cost_milliseconds = 60000;
        r.expectedCost.alloyCost = 100;
        r.expectedCost.hardCurrencyCost = 7;
    };
    // Six numbers of four bytes: 60000 is EA60 and 100 is 64, then come three costs that `price`
    // leaves at 0, and the 7 of the hard currency.
    const std::string cost = "0000EA60 00000064 00000000 00000000 00000000 00000007";
    CHECK(sent<StarbaseUpgradeBuildingRequest>([&](auto& r) {
              price(r);
              r.buildingPersistence = "b";
              r.purchaseType = PurchaseTypeEnum::GET_RESOURCES;
          }) == bytesOf("03 02 0A [ 00000009 0001 62 00000002 " + cost + " ]"));
    CHECK(sent<StarbaseBuyoutBlueprintRequest>([&](auto& r) {
              price(r);
              r.partsPurchased = 2;
          }) == bytesOf("03 02 1E [ 00000009 0000 " + cost + " 00000002 ]"));
    // `price` sets a cost here too, but this request sends none. The empty text keeps its place in
    // the list of ships, as the count of 2 shows.
    CHECK(sent<StarbaseUpdateFleetRequest>([&](auto& r) {
              price(r);
              r.ships = {"", "s"};
          }) == bytesOf("03 02 02 [ 00000009 0000 00000002 0000 0001 73 ]"));
    // The 48 zeros are 24 bytes: the six numbers of a cost that was not set.
    CHECK(sent<StarbaseRefitShipRequest>([](auto& r) {
              r.modules = {{"x", ""}};
          }) == bytesOf("03 02 15 [ 00000000 0000 0000 00000001 00000001 0001 78 0000" + std::string(48, '0') + " ]"));
}

TEST_CASE("crash report: if it is too long for a frame, it is cut between two characters") {
    auto payload = sent<ProxyReportCrashRequest>([](auto& r) {
        // The character C3 A4 begins after 65519 bytes. A cut between its two bytes would leave
        // half a character, so the text has to end before it.
        r.dataStr.assign(65519, 'x');
        r.dataStr += "\xC3\xA4" + std::string(9000, 'x');
    });
    // The 13 other bytes are 3 at the start, two tokens of 4, and 2 for the length of the text.
    CHECK(payload.size() == 65519 + 13);
}

TEST_CASE("sector update: a removal has a place only for some reasons, and groups are joined") {
    BinaryInputStream stream;
    SectorUpdateResponse update;
    for (auto reason : {RemoveReasonEnum::Destroyed, RemoveReasonEnum::AttackComplete, RemoveReasonEnum::Docked}) {
        auto removal = make<RemovedObjectData>();
        removal->id = "x";
        removal->reason = reason;
        removal->x = 5;
        update.removedEntities.push_back(removal);
    }
    auto entity = make<SectorEntityData>();
    entity->travelSpeed = 12;
    entity->additionalInfo = "gates";
    update.entities = {entity};
    write(update, stream);
    auto got = read<SectorUpdateResponse>(stream, stream.bytes);
    REQUIRE(got->removedEntities.size() == 3);
    // Each removal was given x = 5, but with Destroyed no place arrives and x stays 0. The third
    // reason is right only if the reader took exactly the bytes of the two removals before it.
    CHECK(got->removedEntities[0]->x == 0);
    CHECK(got->removedEntities[1]->x == 5);
    CHECK(got->removedEntities[2]->reason == RemoveReasonEnum::Docked);
    CHECK(got->entities.at(0)->additionalInfo == "gates");

    // A second group adds to the same lists.
    const std::string group = "00000000 00000000 00000000 00000001 0001 61 00000004 00000000 00000000 00000000";
    // The 02 is the number of groups. The tokens count on through the message, so the second group
    // stands between 3B9ACA02 and 3B9ACA03. Both groups remove "a", and both removals are kept.
    got = read<SectorUpdateResponse>(stream,
                                     bytesOf("00000007 00000064 02 [" + group + "] 3B9ACA02" + group + "3B9ACA03"));
    CHECK(got->tick == 7);
    CHECK(got->removedEntities.size() == 2);
}

TEST_CASE("sector baseline: texts are sent once, and players without a name are left out") {
    // The cache of texts belongs to the stream, so the baseline and the update after it share one
    // stream on each side.
    BinaryInputStream server, client;
    server.sectorAlwaysVisibleStringInputCache.capacity = 8;
    SectorAlwaysVisibleBaselineResponse baseline;
    baseline.sector->id = "sector.12";
    baseline.activeSplitPrototypes = {"split", "other"};
    for (const char* name : {"Ada", "", "Ben"}) {
        baseline.players.push_back(make<PlayerVO>());
        baseline.players.back()->name = name;
    }
    write(baseline, server);
    auto got = read<SectorAlwaysVisibleBaselineResponse>(client, server.bytes);
    CHECK(got->sector->id == "sector.12");
    CHECK(got->activeSplitPrototypes == baseline.activeSplitPrototypes);
    REQUIRE(got->players.size() == 2);
    CHECK(got->players[1]->name == "Ben");

    SectorAlwaysVisibleUpdateResponse update;
    auto order = make<SectorOrderData>();
    order->destinationSector = "sector.12";
    update.orders = {order};
    write(update, server);
    CHECK(read<SectorAlwaysVisibleUpdateResponse>(client, server.bytes)->orders.at(0)->destinationSector ==
          "sector.12");
}

TEST_CASE("starbase baseline: the mask selects the sections, and times are on the client's clock") {
    // The client's clock shows 5000 when the server's time is 1e12, so a server time t becomes t -
    // 1e12 + 5000. The base was updated 300 ms before that, which gives 4700.
    ManualClock clock(5000);
    StarbaseBaselineResponse baseline;
    baseline.nowMillis = 1e12;
    for (const char* id : {"fleet.2", "fleet.10", "fleet.1"}) {
        baseline.fleets.push_back(make<FleetData>());
        baseline.fleets.back()->id = id;
    }
    auto base = make<BaseData>();
    base->lastUpdateTimeUTCMillis = 1e12 - 300;
    base->bubbleEnds = 1e12 - 1;
    base->stock.alloy = 4000000000;
    baseline.bases = {base};
    auto buff = make<BuffData>();
    buff->ends = 1e12 - 2000;
    baseline.buffs = {buff};
    auto research = make<ResearchData>();
    research->id = "player.3.base.1.research.Beam";
    baseline.research = {research};
    auto player = make<BaselinePlayerData>();
    player->bookmarks->bookmarks = {{"Home", "sector.1", "Name_1", "", "Proto_1", -250, 99}};
    baseline.players = {player};
    baseline.playerWalletKey = "wallet";
    // Two of these texts are valid JSON, one is cut off and one is empty. The later valid one
    // counts, so "a" is 2.
    for (const char* text : {"{\"a\":1}", "{\"a\":2}", "{\"a\"", ""}) {
        baseline.settings.push_back(make<BaselineSettingData>());
        baseline.settings.back()->settings = text;
    }

    BinaryInputStream stream;
    write(baseline, stream);
    auto got = read<StarbaseBaselineResponse>(stream, stream.bytes);
    REQUIRE(got->fleets.size() == 3);
    CHECK(got->fleets[1]->id == "fleet.10");
    CHECK(got->bases.at(0)->lastUpdateTimeUTCMillis == 4700);
    // The bubble ended 1 ms ago and its remaining time stops at 0, while the buff that ended 2000
    // ms ago keeps its negative time.
    CHECK(got->bases.at(0)->bubbleTimeRemaining == 0);
    CHECK(got->bases.at(0)->stock.alloy == 4000000000);
    CHECK(got->buffs.at(0)->timeRemaining == -2000);
    // Both owners come from the id of the research: it is cut before ".research" for the base, and
    // before ".base" for the player.
    CHECK(got->research.at(0)->baseID == "player.3.base.1");
    CHECK(got->research.at(0)->playerOwnerID == "player.3");
    CHECK(got->players.at(0)->bookmarks->bookmarks.at(0).sectorPrototype == "Proto_1");
    CHECK(got->players.at(0)->bookmarks->bookmarks.at(0).x == -250);
    CHECK(got->playerWalletKey == "wallet");
    CHECK(got->clientSettings()["a"].integer() == 2);

    // The baseline object still holds fleets and a wallet key, but with only these two bits in the
    // mask they do not arrive.
    baseline.update = true;
    baseline.baselineType = StarbaseBaselineResponse::BASELINE_BASE | StarbaseBaselineResponse::BASELINE_BUILDING;
    write(baseline, stream);
    got = read<StarbaseBaselineResponse>(stream, stream.bytes);
    CHECK(got->bases.size() == 1);
    CHECK(got->fleets.empty());
    CHECK(got->playerWalletKey.empty());
    CHECK(read<BookmarksData>(stream, bytesOf("0001 7B"))->bookmarks.empty());  // not valid JSON
    BinaryInputStream written;
    Fields out = Fields::writing(written);
    // Without numbers, bookmarks are numbered by their places.
    std::string plain = R"({"bookmarks":[{"name":"a"},{"name":"b"}]})";
    out.str(plain);
    CHECK(read<BookmarksData>(stream, written.bytes)->bookmarks.at(1).index == 1);
}

TEST_CASE("battle end: it has the highest tick, so it waits for all earlier messages") {
    BinaryInputStream stream;
    // The largest int is not among these bytes, so the message sets its tick by itself. The last
    // byte, 01, is cargoFull.
    auto ended = read<BattleHasEndedResponse>(
        stream, bytesOf("[ 00001388 0001 62 00000001 0001 70" + std::string(64, '0') + "0000 00 01 ]"));
    CHECK(ended->tick == 2147483647);
    CHECK(ended->victors == std::vector<std::string>{"p"});
    CHECK(ended->cargoFull);
}

TEST_CASE("JSON messages: their fields are read, and messages without this form refuse it") {
    auto baseline = fromJson<SectorBaselineResponse>(
        R"({"nowTick":7,"Entities":{"e":{"id":"e","type":2}},"Battles":{"b":{"id":"b","participantFleets":["f"]}}})");
    CHECK(baseline->tick == 7);
    CHECK(baseline->entities.at(0)->type == SectorEntityTypeEnum::FLEET);
    CHECK(baseline->battles.at(0)->participantFleets == std::vector<std::string>{"f"});

    auto alert = fromJson<StarbaseBattleAlertResponse>(R"({"homeBaseBattle":"h","Battles":{"f1":"b1"}})");
    CHECK(alert->homeBaseBattle == "h");
    CHECK(alert->fleetBattles.at("f1") == "b1");

    auto answer = fromJson<StarbaseTransactionResponse>(R"({"token":4,"succes":true,"timeRemainingMS":500,"state":4})");
    CHECK(answer->success());
    CHECK(answer->token() == 4);

    // A has "victor" and goes to the winners; B lacks it and goes to the losers. The rating comes
    // from baseResult if there is one, otherwise from fleetResult: 5 for A, 7 for B.
    auto list = fromJson<BattleLogListResponse>(R"([{"_id":"b","hasReplay":true,"playerResults":[
        {"name":"A","victor":true,"baseResult":{"rating":5},"fleetResult":{"rating":6}},
        {"name":"B","fleetResult":{"rating":7}}]}])");
    REQUIRE(list->battles.size() == 1);
    CHECK(list->battles[0]->hasReplay);
    CHECK(list->battles[0]->winners.at(0)->rating == 5);
    CHECK(list->battles[0]->losers.at(0)->rating == 7);

    auto details = fromJson<BattleLogDetailsResponse>(R"({"_id":"b","endTime":1.6e12,"playerResults":[
        {"name":"A","credits":9,"fleetResult":{"key":"First","shipResults":[{"prototype":"Hull","health":0.5}]}}]})");
    CHECK(details->endTime == 1.6e12);
    REQUIRE(details->losers.size() == 1);
    CHECK(details->losers[0]->creditsGained == 9);
    CHECK(details->losers[0]->fleet->ships.at(0)->health == 0.5);
    CHECK(!details->losers[0]->base);

    CHECK_THROWS_WITH(fromJson<PublicAlliancesResponse>("{}"), doctest::Contains("readJSON is not supported"));
}

TEST_CASE("transaction: the time counts down from the answer, and stops at 0") {
    ManualClock clock(100000);
    auto pending = make<TransactionVO>();
    pending->init("clientSide.1", "BuildShip", 3);
    // Until an answer comes, the remaining time is -1 and not 0, which would look like a finished
    // transaction.
    CHECK(pending->timeRemainingMS() == -1);
    CHECK(pending->percentComplete() == 0);

    TransactionVO answer;
    answer.id = "ship.1";
    answer.token = 3;
    answer.state = StarbaseTransactionStateEnum::TIMER_RUNNING;
    answer.timeMS = 8000;
    answer.serverTimeRemainingMS = 6000;
    // The answer replaces the id that the client made up, but its unset type does not overwrite
    // "BuildShip". Of 8000 ms 6000 remain, so 2000 / 8000 = 0.25 is done.
    pending->importData(answer);
    CHECK(pending->id == "ship.1");
    CHECK(pending->type == "BuildShip");
    CHECK(pending->percentComplete() == 0.25);
    clock.advance(2000);
    CHECK(pending->timeRemainingMS() == 4000);
    // Now 2000 + 9000 = 11000 ms have passed, more than the 6000 that remained, so the time stops
    // at 0 and the progress at 1.
    clock.advance(9000);
    CHECK(pending->timeRemainingMS() == 0);
    CHECK(pending->percentComplete() == 1);
}
