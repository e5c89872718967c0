/*
 * Plays longer stories against the practice server: captains sign in, build, trade, talk to each
 * other and come back later, and what the server tells them is checked. Some cases use a
 * TestPlayer and read its messages one by one; there the order of the calls matters, because
 * waiting for one kind of message drops those before it. Others use a Commander, whose ask() tells
 * whether an order was granted and whose own records are read after it. A ManualClock, made before
 * the server, lets days pass in moments.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <set>

#include "base/BinaryInputStream.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "enum/server/ChatChannelEnum.h"
#include "enum/server/ChatResponseCodeEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetVO.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"
#include "platform/Network.h"
#include "service/server/MessageTable.h"
#include "service/server/incoming/AllianceResponses.h"
#include "service/server/incoming/ChatResponses.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/incoming/UniverseResponses.h"
#include "tests/platform/TestServer.h"
#include "tests/server/Commander.h"

using State = StarbaseTransactionStateEnum;

namespace {

// Compares only the beginning of the type, so that a test needn't know the level: Academy also
// finds Academy5. The first match in the baseline wins. Null means that there is none, and several
// callers use the result without a check, so they must ask for a building that is there.
std::shared_ptr<BuildingData> find(const StarbaseBaselineResponse& baseline, std::string_view type) {
    for (auto& building : baseline.buildings)
        if (building->type.starts_with(type)) return building;
    return nullptr;
}

// Somebody on the game's port who may not even be a client.
struct Stranger : Object {
    explicit Stranger(int port) : socket(network().connect("127.0.0.1", port)) {
        socket->onConnect.add(on<&Stranger::onOpen>(this));
        socket->onData.add(on<&Stranger::onAnswer>(this));
        socket->onClose.add(on<&Stranger::onEnd>(this));
        socket->onError.add(on<&Stranger::onEnd>(this));
    }
    void onOpen() { open = true; }
    void onAnswer() { answered = true; }
    void onEnd() { over = true; }

    std::shared_ptr<Socket> socket;
    bool open = false;
    bool answered = false;
    bool over = false;
};

// The loop has to turn here, as the server that accepts the connection runs in the same process.
std::shared_ptr<Stranger> visit(int port) {
    auto stranger = make<Stranger>(port);
    runUntil([&] { return stranger->open; });
    return stranger;
}

int gamePort(PracticeServer& practice) {
    auto answer = askLogin(practice, "/login/guest", {{"guest-user-id", "g"}});
    return Value::parse(answer.body)["proxy-port"].integer();
}

// He makes his character, and is told what he has.
std::shared_ptr<StarbaseBaselineResponse> settle(TestPlayer& player, const std::string& name) {
    // Waiting for the battle alert clears away what the login sends up to then, so that it doesn't
    // mix with the answers to the test's own requests.
    player.enter(name);
    auto baseline = player.next<StarbaseBaselineResponse>();
    player.next<StarbaseBattleAlertResponse>();
    return baseline;
}

// Somebody before his training.
struct Beginner {
    // PracticeServer has already started a server without this option, so another start is needed
    // before the player signs in.
    Beginner() {
        practice.options.beginners = true;
        practice.start();
        player->enter("Bo");
        baseline = player->next<StarbaseBaselineResponse>();
    }
    ManualClock clock;
    PracticeServer practice;
    std::shared_ptr<TestPlayer> player = make<TestPlayer>(practice);
    std::shared_ptr<StarbaseBaselineResponse> baseline;
};

void makeUsual(StarbaseNegotiateContractRequest& contract) {
    contract.productivity = constant("contractProductivityDefault");
    contract.payout = constant("contractPayoutDefault");
    contract.duration = constant("contractDurationDefault");
    contract.frequency = constant("contractFrequencyDefault");
    contract.security = constant("contractSecurityDefault");
    contract.factionPrototype = "Starwind";
    contract.contractPrototype = "Starwind_Balanced";
}

}  // namespace

TEST_CASE("the practice server logs in every platform's players, and says why not") {
    ManualClock clock;
    PracticeServer practice;
    struct Case {
        const char* path;
        std::vector<std::pair<std::string, std::string>> fields;
        const char* body;
        int platform;
    };
    const Case cases[] = {
        {"/login/token", {}, "a-token", 1},
        {"/login/kongregate", {{"kongregate-user-id", "5"}, {"language", "de"}}, "", 36},
        {"/login/steam", {{"steam-session-ticket", "t"}}, "", 48},
        {"/login/facebook", {{"facebook-user-id", "8"}}, "", 0},
        {"/login/xsolla", {{"xsolla-token", "x"}}, "", 53},
        {"/login/guest", {{"guest-user-id", ""}}, "", 54},
    };
    for (const Case& each : cases) {
        CAPTURE(each.path);
        auto first = Value::parse(askLogin(practice, each.path, each.fields, each.body).body);
        auto again = Value::parse(askLogin(practice, each.path, each.fields, each.body).body);
        CHECK(first["play-platform"].integer() == each.platform);
        CHECK(first["proxy-port"].integer() > 0);
        bool guest = each.platform == 54;  // without an id he is somebody new each time
        // Equal keys are expected in every row but the guest's: there the comparison must be
        // false.
        CHECK((first["player-key"].text() == again["player-key"].text()) != guest);
        CHECK(first["player-token"].text() != again["player-token"].text());
    }
    CHECK(Value::parse(askLogin(practice, "/fakeloginflashdev?fakeid=7", {}).body)["player-key"].text() != "");

    for (auto [reason, status, word] : {std::tuple{"banned", 403, "banned"},
                                        {"suspension", 403, "suspension"},
                                        {"maintenance", 503, "Castovar maintenance"},
                                        {"forbidden", 403, "Forbidden"}}) {
        practice.options.refuse = reason;
        practice.start();
        LoginAnswer answer = askLogin(practice, "/login/guest", {{"guest-user-id", ""}});
        CHECK(answer.status == status);
        CHECK(answer.body.find(word) != std::string::npos);
    }
}

TEST_CASE("a new captain creates his character and finds a base on which everything stands where it may") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = settle(*player, "Ada");

    // All buildings go onto one grid in turn, so each is tried with the earlier ones in place.
    StarbaseGrid grid;
    for (auto& data : baseline->buildings) {
        CAPTURE(data->type);
        CAPTURE(data->baseX);
        CAPTURE(data->baseY);
        BuildingVO building;
        building.importData(*data, PrototypeModel::instance().getBuildingPrototype(data->type));
        CHECK(grid.addToGrid(building) == StarbaseGrid::ALL_CLEAR);
    }
    for (const char* type :
         {"CommandCenter", "ConstructionBay", "Dock", "ReactorStation", "ResourceDepot", "Surveillance",
          "OfficersLounge", "Academy", "WeaponsDesignFacility", "DefenseDesignFacility", "AdvancedTechFacility",
          "ShipDesignFacility", "PointDefensePlatform", "ShieldGenerator", "Pylon", "StarbasePlatform"})
        CHECK_MESSAGE(find(*baseline, type), type);
    // Signs in with the port and token of the first login. The baseline must list as many
    // buildings as before.
    player->signIn();
    CHECK(player->next<StarbaseBaselineResponse>()->buildings.size() == baseline->buildings.size());
    CHECK(baseline->fleets.size() == 5);
    CHECK(baseline->fleets[0]->level > 0);
    CHECK(baseline->research.size() > 20);
    CHECK(baseline->buffs.size() == 2);
    CHECK(baseline->offers.empty());  // nobody could take them
    CHECK(baseline->tradeRoutes.size() == 5);
    CHECK(baseline->bases[0]->stock.credits > 0);

    auto rival = make<TestPlayer>(practice);
    rival->enter("Ada");  // the name is taken
    // The first of these messages comes because the rival has no character yet, the second because
    // his request for one was refused. Each call takes its message out of the queue, so one
    // message can't satisfy both checks.
    CHECK(rival->next<UniverseNeedCharacterCreateResponse>());
    CHECK(rival->next<UniverseNeedCharacterCreateResponse>());
}

TEST_CASE("what the server itself writes is in the captain's language, or in English where it has none") {
    struct Speaker {
        const char *tag, *welcome;
    };
    ManualClock clock;
    PracticeServer practice;
    for (auto [tag, welcome] : {Speaker{"de-AT,en;q=0.5", "Willkommen in der Nachbarschaft"},
                                {"../en", "Welcome to the neighborhood"},
                                {"", "Welcome to the neighborhood"}}) {
        // Set before the login, so that it holds for all requests of this player. A tag that is no
        // language, such as ../en, must lead to English just as an empty one does.
        network().language = tag;
        auto player = make<TestPlayer>(practice);
        // One server holds all three captains, so the tag keeps their names apart.
        player->enter(std::string("Ada") + tag);
        player->next<StarbaseBattleAlertResponse>();
        player->send(MailRequestInboxRequest());
        CHECK(player->next<MailInboxResponse>()->mailData.back()->subject == welcome);
    }
}

TEST_CASE_FIXTURE(Beginner, "beginners start small, and the training leads them on") {
    CHECK(baseline->buildings.size() == 5);
    CHECK(baseline->ships.size() == 3);
    REQUIRE(baseline->missions.size() == 1);
    CHECK(baseline->missions[0]->missionPrototype == "FTE_VUR_Intro");

    StarbaseMissionStepRequest step;
    step.missionPrototype = "FTE_VUR_Intro";
    step.progress = 1;
    player->begin(step);
    // The reward can be claimed only with the key that comes in the completion message, so that
    // message is awaited first. Claiming it brings the next mission, which stands last in the
    // update.
    StarbaseMissionAcceptRewardsRequest reward;
    reward.missionPersistence = player->next<StarbaseMissionCompleteResponse>()->missionPersistence;
    player->begin(reward);
    auto update = player->next<StarbaseBaselineResponse>();
    CHECK(update->missions.back()->missionPrototype == "FTE_VUR_Starting_Mission");
}

TEST_CASE("an upgrade runs its time, is sped up, cancelled or refused, and survives the server") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = settle(*player, "Cyd");
    auto academy = find(*baseline, "Academy");
    unsigned credits = baseline->bases[0]->stock.credits;

    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = academy->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    player->begin(upgrade);
    // An order is answered in three steps, taken here in their sequence: SAVED with the request's
    // token, a baseline with what has changed, and TIMER_RUNNING with the time left. Waiting for
    // the baseline first would drop the SAVED answer.
    auto saved = player->answer();
    CHECK(saved->state == State::SAVED);
    CHECK(saved->token == upgrade.token);
    CHECK(saved->id == academy->id);
    auto update = player->next<StarbaseBaselineResponse>();
    // The update holds only what has changed, so the building is at index 0 whatever its place in
    // the full list.
    CHECK(update->buildings[0]->buildState == StarbaseBuildStateEnum::UPGRADING);
    CHECK(update->bases[0]->stock.credits < credits);
    auto running = player->answer();
    CHECK(running->state == State::TIMER_RUNNING);
    CHECK(running->serverTimeRemainingMS > 0);

    player->begin(upgrade);  // it is busy
    CHECK(player->answer()->state == State::FAILED);

    StarbaseCancelTransactionRequest cancel;
    cancel.serverKey = running->serverKey;
    player->begin(cancel);
    // The whole price comes back. The clock hasn't moved since the order, so no income blurs the
    // comparison.
    CHECK(player->next<StarbaseBaselineResponse>()->bases[0]->stock.credits == credits);
    auto cancelled = player->answer();
    CHECK(cancelled->state == State::CANCELLED);
    // The answer carries the token of the work that was stopped, not that of the cancel request.
    CHECK(cancelled->token == running->token);

    // begin() gives the request a new token, by which the loop below tells this timer from the
    // cancelled one.
    player->begin(upgrade);
    while (running->state != State::TIMER_RUNNING || running->token != upgrade.token) running = player->answer();
    practice.server->save();
    practice.start();  // what was not in the file is lost
    player->enter("", player->guestID);
    player->next<StarbaseBaselineResponse>();
    // After a login the running works are told again. Others may come before the Academy's, so it
    // is looked for by the building's id.
    auto resumed = player->answer();
    while (resumed->id != academy->id) resumed = player->answer();
    CHECK(resumed->state == State::TIMER_RUNNING);
    // The same end means that the restart didn't begin the time anew.
    CHECK(resumed->ends == running->ends);

    StarbaseSpeedUpTransactionRequest speedUp;
    speedUp.serverKey = resumed->serverKey;
    // Buys all but the last second: with 60000 ms left this asks for 59000. One second on the
    // clock then has to finish the work.
    speedUp.milliseconds = resumed->serverTimeRemainingMS - 1000;
    speedUp.expectedCost.hardCurrencyCost = 10;
    player->next<StarbaseBattleAlertResponse>();
    player->begin(speedUp);
    CHECK(player->answer()->state == State::TIMER_RUNNING);
    clock.advance(1000);
    auto finished = player->next<StarbaseBaselineResponse>();
    CHECK(find(*finished, "Academy")->type == "Academy5");
    CHECK(finished->bases[0]->baseRating > baseline->bases[0]->baseRating);
    CHECK(player->answer()->state == State::TIMER_DONE);
}

TEST_CASE("works go on while the machine sleeps, and as before when its clock is set") {
    constexpr double HOUR = 3'600'000, YEAR = 365 * 24 * HOUR;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Cyd");
    auto academy = [&] { return find(*captain->own, "Academy"); };
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = academy()->id;
    upgrade.purchaseType = PurchaseTypeEnum::NORMAL;
    captain->player->begin(upgrade);
    auto work = captain->player->answer();
    while (work->state != State::TIMER_RUNNING) work = captain->player->answer();

    // The machine sleeps just as long as the work still needs, so nothing is left to speed up when
    // the request below arrives. The Academy must be finished and no palladium taken, although the
    // request offers some.
    clock.sleep(work->serverTimeRemainingMS);
    const unsigned premium = captain->own->players[0]->premium;
    StarbaseSpeedUpTransactionRequest speedUp;  // before the server has looked at the clock again
    speedUp.serverKey = work->serverKey;
    speedUp.milliseconds = -1;
    speedUp.expectedCost.hardCurrencyCost = 1;
    captain->player->begin(speedUp);
    captain->keepPace();
    CHECK(academy()->type == "Academy5");
    CHECK(captain->own->players[0]->premium == premium);

    upgrade.buildingPersistence = academy()->id;
    REQUIRE(captain->ask(upgrade));
    clock.sleep(10 * 24 * HOUR);
    captain->play(2);
    CHECK(academy()->type == "Academy6");

    // Changes the date without letting time pass, so works and income must go on as if nothing had
    // happened.
    auto set = [&](double milliseconds) {
        clock.setDay(milliseconds);
        practice.server->save();  // as after every turn
    };
    auto fought = [&] {
        captain->send(BattleLogListRequest());
        return captain->player->next<BattleLogListResponse>()->battles.at(0)->endTime;
    };
    const double lastFight = fought();
    set(-YEAR);
    const std::string dock = find(*captain->own, "Dock")->type;
    upgrade.buildingPersistence = find(*captain->own, "Dock")->id;
    REQUIRE(captain->ask(upgrade));  // there is room for income
    // Read after the Dock's price is paid. Two minutes of play must bring income, although the
    // date has just been set back.
    const double credits = captain->own->bases[0]->stock.credits;
    captain->play(120);
    CHECK(captain->own->bases[0]->stock.credits > credits);
    set(2 * YEAR);
    captain->play(2);
    // Two years on the calendar are not two years of work: the Dock must still be unfinished.
    CHECK(find(*captain->own, "Dock")->type == dock);
    CHECK(fought() == lastFight);
}

TEST_CASE_FIXTURE(Beginner, "a better dock has room for another fleet") {
    CHECK(baseline->fleets.size() == 1);
    StarbaseUpgradeBuildingRequest upgrade;
    upgrade.buildingPersistence = find(*baseline, "Dock")->id;
    upgrade.purchaseType = PurchaseTypeEnum::INSTANT;
    upgrade.expectedCost.hardCurrencyCost = 1;
    player->begin(upgrade);
    // An instant upgrade has no timer, so this update already brings the result. It lists only the
    // new fleet, not the one that the captain had before.
    auto update = player->next<StarbaseBaselineResponse>();
    REQUIRE(update->fleets.size() == 1);
    CHECK(update->fleets[0]->name == "Fleet 2");
}

TEST_CASE("a damaged base is repaired building by building, and palladium buys time, goods and favours") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = settle(*player, "Eve");
    std::set<std::string> damaged;
    for (auto& building : baseline->buildings)
        if (building->currentHealth < 1) damaged.insert(building->id);
    StarbaseRepairBaseRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    player->begin(repair);
    std::set<int> tokens;
    std::set<std::string> repaired;
    // One request starts all repairs, and each damaged building gets a TIMER_RUNNING answer of its
    // own. Other answers are passed over, and sets keep a repeated one from counting twice. The
    // loop only waits for the right number; whether they are the right buildings is checked after
    // it.
    while (repaired.size() < damaged.size()) {
        auto answer = player->answer();
        if (answer->state != State::TIMER_RUNNING) continue;
        repaired.insert(answer->id);
        tokens.insert(answer->token);
    }
    CHECK(damaged.size() == 4);
    CHECK(repaired == damaged);
    CHECK(tokens.size() == damaged.size());  // so that each has a countdown of its own

    unsigned premium = baseline->players[0]->premium;
    StarbaseBuyStoreItemRequest buff;
    buff.buffPrototype = "Bounty_1d";
    buff.expectedCost.hardCurrencyCost = 25;
    player->begin(buff);
    auto update = player->next<StarbaseBaselineResponse>();
    while (update->buffs.empty()) update = player->next<StarbaseBaselineResponse>();
    CHECK(update->players[0]->premium == premium - 25);

    for (int price : {-5, 1000000}) {  // nobody is paid for buying, and nothing is lent
        StarbaseBuyResourceRequest resource;
        resource.resource = "alloy";
        resource.percent = 50;
        resource.expectedCost.hardCurrencyCost = price;
        player->begin(resource);
        // Timers of the repairs may still report, so answers with another token are skipped.
        auto answer = player->answer();
        while (answer->token != resource.token) answer = player->answer();
        CHECK(answer->state == State::FAILED);
    }
}

TEST_CASE("what helps for a time adds to what is left of it; a hurried repair and a gift have their price") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = settle(*player, "Eve");
    // Takes a pointer to one of the baseline's lists and returns the first update in which that
    // list isn't empty. Updates hold only what has changed, so this finds the one that a purchase
    // has caused.
    auto hear = [&](auto section) {
        for (;;)
            if (auto update = player->next<StarbaseBaselineResponse>(); !((*update).*section).empty()) return update;
    };
    constexpr double DAY = 86'400'000;
    // The item adds one day in both rows, so the expected 2 and 8 mean that one and seven days
    // were left.
    for (auto [item, days] : {std::pair{"Bubble_1d", 2}, {"RepairSpeed_1d", 8}}) {
        CAPTURE(item);
        StarbaseBuyStoreItemRequest buff;
        buff.buffPrototype = item;
        player->begin(buff);
        // The old entry ends and a new one with the summed time takes its place, which is why the
        // ids must differ.
        auto old = player->answer();
        while (old->state != State::TIMER_DONE) old = player->answer();
        CHECK(old->timeMS == 0);  // it goes without a word
        auto bought = hear(&StarbaseBaselineResponse::buffs)->buffs.back();
        CHECK(bought->id != old->id);
        // Rounding evens out small differences in time: 1.99 days count as 2.
        CHECK(std::round((bought->ends - bought->began) / DAY) == days);
    }

    const unsigned premium = baseline->players[0]->premium;
    StarbaseRepairBaseRequest repair;
    player->begin(repair);
    CHECK(hear(&StarbaseBaselineResponse::players)->players[0]->premium < premium);

    StarbaseBuyOtherStoreItemRequest berth;
    berth.storeItemPrototype = "ShipSlots_1";
    player->begin(berth);
    CHECK(hear(&StarbaseBaselineResponse::fleets)->players.at(0)->purchasedShipSlots == 1);  // clients count them then

    // makeUsual() asks for a contract with Starwind, so the one that runs with them has to end
    // first.
    StarbaseCancelContractRequest end;  // of the contract that he has there
    for (auto& route : baseline->tradeRoutes)
        if (route->factionPrototype == "Starwind") end.tradeRoutePersistence = route->id;
    player->begin(end);
    StarbaseNegotiateContractRequest request;
    makeUsual(request);
    request.fullBribe = true;
    player->begin(request);
    auto reply = player->answer();
    while (reply->token != request.token) reply = player->answer();
    REQUIRE_MESSAGE(reply->state == State::SAVED, reply->reason);
    CHECK(hear(&StarbaseBaselineResponse::tradeRoutes)->bases.at(0)->stock.credits < baseline->bases[0]->stock.credits);
}

TEST_CASE("captains hear, write to and join each other") {
    ManualClock clock;
    PracticeServer practice;
    auto ann = make<TestPlayer>(practice);
    auto ben = make<TestPlayer>(practice);
    ann->enter("Ann");
    ben->enter("Ben");
    // Both must have signed in before Ann writes, or Ben could miss her line.
    for (auto& player : {ann, ben}) player->next<WarfrontUpdateResponse>();

    ChatSendChatRequest line;
    line.channel = 8;
    line.message = "Anybody there?";
    ann->send(line);
    for (auto& player : {ann, ben}) {
        auto heard = player->next<ChatResponse>();
        CHECK(heard->senderName == "Ann");
        CHECK(heard->message == "Anybody there?");
    }

    AllianceCreateAllianceRequest create;
    create.name = "Iron Star";
    ann->send(create);
    // The key comes from the name, in lower case and with an underscore for the space. The É
    // further down shows that letters beyond ASCII are lowered too.
    CHECK(ann->next<AllianceGenericResponse>()->allianceKey == "alliance.iron_star");
    create.name = "Éclair";
    ben->send(create);
    CHECK(ben->next<AllianceGenericResponse>()->allianceKey == "alliance.éclair");
    // Ben gives up his own alliance, so that he is free to join Ann's.
    ben->send(AllianceLeaveRequest());
    ben->next<AllianceGenericResponse>();
    AllianceSendInviteRequest invite;
    invite.playerKey = ben->id;
    ann->send(invite);
    AllianceJoinRequest join;
    join.allianceKey = ben->next<AllianceInviteResponse>()->alliance->key;
    ben->send(join);
    CHECK(ben->next<AllianceBaselineResponse>()->playerAlliance == join.allianceKey);
    ben->send(join);  // twice
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == 16);
    CHECK(ben->next<AllianceGenericResponse>()->responseEnum == 13);
    ben->send(MailRequestInboxRequest());  // clients offer what letters invite to
    const auto inbox = ben->next<MailInboxResponse>();
    CHECK(std::ranges::none_of(inbox->mailData, [](auto& mail) { return mail->subject.starts_with("Join "); }));
    AllianceRequestRosterRequest roster;
    roster.allianceKey = join.allianceKey;
    ann->send(roster);
    CHECK(ann->next<AllianceRosterResponse>()->members.size() == 2);

    line.channel = ChatChannelEnum::MEMBERS;
    line.message = "Don't tell the recruits.";
    // Sent while Ben is still a recruit. The next chat message to reach him must be the one about
    // joining the room: had this line got through, it would be ahead in his queue and the checks
    // on room would fail.
    ann->send(line);
    AlliancePromoteRequest promote;
    promote.playerKey = ben->id;
    ann->send(promote);
    auto room = ben->next<ChatResponse>();
    CHECK(room->responseCode == ChatResponseCodeEnum::ROOM_JOINED);
    CHECK(room->channel == ChatChannelEnum::MEMBERS);
    line.message = "Welcome among us.";
    ann->send(line);
    CHECK(ben->next<ChatResponse>()->message == "Welcome among us.");

    MailSendMailRequest mail;
    mail.recipient = "Ann";
    mail.subject = "Hello";
    ben->send(mail);
    // A count of 0 may come first, so this waits for one that includes the letter.
    while (ann->next<MailUnreadResponse>()->unread == 0) {
    }
    ann->send(MailRequestInboxRequest());
    CHECK(ann->next<MailInboxResponse>()->mailData[0]->subject == "Hello");

    LeaderboardRequest board;
    board.type = 1;
    board.scope = 1;
    ann->send(board);
    CHECK(ann->next<LeaderboardResponse>()->leaderboardData->players.size() > 8);
}

TEST_CASE("nonsense ends its own connection and nobody else's") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Dee");
    player->next<WarfrontUpdateResponse>();
    int port = gamePort(practice);
    const std::vector<std::vector<std::uint8_t>> nonsense = {
        {0, 0},                                    // a frame without its own length
        {0, 3, 9},                                 // cut in the head
        {0, 6, 99, 2, 1, 0},                       // a protocol that nobody knows
        {0, 13, 0, 2, 4, 0, 0, 0, 0, 0, 0, 0, 0},  // a token out of turn
        {'G', 'E', 'T', ' ', '/', '\r', '\n'},     // a long frame that never ends: cut off when it has come
        {0, 15, 0, 2, 4, 59, 154, 202, 0, 255, 255, 0, 0, 0, 0},  // a text longer than its frame
    };
    // Each row has a connection of its own and must be cut off by the server. Dee is signed in all
    // the while, and the loop after this one goes on over her connection.
    for (auto& bytes : nonsense) {
        auto stranger = visit(port);
        stranger->socket->send(bytes);
        if (bytes[0] == 'G') stranger->socket->send(std::vector<std::uint8_t>(70000, 'x'));
        runUntil([&] { return stranger->over; });
    }

    // Whoever has signed in may ask for anything, with any content, and stays.
    for (auto& entry : outgoingMessages()) {
        if (entry.protocolID == 0 && entry.header == 4) continue;
        CAPTURE(entry.protocolID);
        CAPTURE(entry.header);
        // The requests go out just as make() returns them, with nothing filled in by the test. The
        // answer to the TimeSync after each shows that the server has got past it and still
        // listens.
        auto request = entry.make();
        player->send(*request);
        player->send(TimeSyncRequest());
        player->next<TimeSyncResponse>();
        CHECK(player->connected());
    }
}

TEST_CASE("a browser that has no language to name is answered, too") {
    ManualClock clock;
    PracticeServer practice;
    auto browser = visit(practice.loginPort());
    const std::string request = "GET /battles HTTP/1.1\r\nAccept-Language:\r\n\r\n";
    browser->socket->send({request.begin(), request.end()});
    runUntil([&] { return browser->answered; });
}

TEST_CASE("whatever a captain has written, he and all others come back") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    player->next<WarfrontUpdateResponse>();
    StarbaseBookmarkSaveRequest bookmark;
    // Quotation marks have to be escaped in many text formats, so the stored text can be longer
    // than the one sent.
    bookmark.bookmark.name = std::string(8000, '"');
    for (int i = 0; i < 20; ++i) player->send(bookmark);
    MailSendMailRequest mail;
    mail.recipient = "Fay";
    mail.body = std::string(8000, 'x');
    player->send(mail);
    while (player->next<MailUnreadResponse>()->unread == 0) {
    }
    StarbaseSetClientSettingsRequest settings;
    settings.settings = std::string(61500, 'x');
    player->send(settings);
    // The settings are so long that the server ends the connection. Saving after that puts into
    // the file whatever the request has left behind.
    runUntil([&] { return !player->connected(); });
    practice.server->save();
    practice.start();
    player->enter("", player->guestID);
    auto baseline = player->next<StarbaseBaselineResponse>();
    std::size_t kept = baseline->players[0]->bookmarks->bookmarks.size();
    CHECK(kept > 0);
    CHECK(kept < 20);
    CHECK(baseline->settings[0]->settings.size() < 61500);
}

TEST_CASE("who deletes a bookmark hears by which numbers the others go now") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    player->enter("Fay");
    // Skips baselines until one lists exactly these names in this order. names starts out empty,
    // so an empty list would return at once without waiting.
    auto hear = [&](const std::vector<std::string>& expected) {
        std::vector<std::string> names;
        while (names != expected) {
            auto baseline = player->next<StarbaseBaselineResponse>();
            names.clear();
            for (auto& player : baseline->players)
                for (auto& bookmark : player->bookmarks->bookmarks) names.push_back(bookmark.name);
        }
    };
    player->send(StarbaseBookmarkDeleteRequest());  // his home
    for (const char* name : {"a", "b", "c"}) {
        StarbaseBookmarkSaveRequest request;
        request.bookmark.name = name;
        player->send(request);
    }
    hear({"a", "b", "c"});
    player->send(StarbaseBookmarkDeleteRequest());  // the first
    hear({"b", "c"});
    player->send(StarbaseBookmarkDeleteRequest());
    hear({"c"});
}

TEST_CASE("strangers who don't sign in are few, and leave after a while") {
    ManualClock clock;
    PracticeServer practice;
    std::vector<std::shared_ptr<Stranger>> strangers;
    int port = gamePort(practice);
    // Goes on until the newest visitor is turned away. The check after it asks that at least 20
    // came before him.
    while (strangers.empty() || !strangers.back()->over) {
        strangers.push_back(visit(port));
        for (int turn = 0; turn < 5; ++turn) {
            Loop::turn();
            Loop::wait(1);
        }
    }
    CHECK(strangers.size() > 20);
    // One minute on the clock must end those who were let in. That Gil can then sign in shows that
    // their places are free again.
    clock.advance(60'000);
    runUntil([&] { return std::ranges::all_of(strangers, &Stranger::over); });
    auto player = make<TestPlayer>(practice);
    player->enter("Gil");
    player->next<StarbaseBaselineResponse>();
}

TEST_CASE("an event counts what is done while it is on, and pays with blueprints") {
    constexpr double DAY = 24 * 3600;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Hal");
    captain->rest(60 * DAY);  // from January to March
    captain->enter("", captain->player->guestID);
    auto blueprint = [&] {
        return std::ranges::count(captain->own->blueprints, "Tech_StrikeCannon_Uncommon",
                                  [](auto& one) { return one->blueprintPrototype; });
    };
    for (int ship = 0; ship < 4; ++ship) {
        // Checked before each of the four orders, so three finished ships must not be enough for
        // the prize.
        CHECK(blueprint() == 0);
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Fighter1";
        build.modules = {{"Fighter1_Weapon1", "ParticleBlaster1"}};
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        REQUIRE(captain->ask(build));
        // An hour is enough to finish the ship and free the yard for the next order.
        captain->rest(3600);
    }
    captain->rest(60);
    CHECK(blueprint() == 1);
}

TEST_CASE("an event holds for whoever is away, from its beginning to its end") {
    constexpr double HOUR = 3600, MAY = 1809129600, JULY = 1814400000;  // of 2027, seconds since 1970
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Hal");
    // Shuts the server down before the time passes, so what happened meanwhile has to be worked
    // out from the saved state at the next start. The clock takes milliseconds, hence the factor
    // 1000.
    auto stayAway = [&](double seconds) {
        practice.server->save();
        practice.server = nullptr;
        clock.advance(seconds * 1000);
        practice.start();
        captain->enter("", captain->player->guestID);
    };
    auto prizes = [&] {
        captain->keepPace();
        return std::ranges::count(captain->own->blueprints, "Tech_StrikeCannon_Uncommon",
                                  [](auto& one) { return one->blueprintPrototype; });
    };
    // Comes back four hours before May, so the four orders go out at about 20:00, 21:00, 22:00 and
    // 23:00 UTC on the last day of April.
    stayAway(MAY - Clock::epoch() / 1000 - 4 * HOUR);
    for (int ship = 0; ship < 4; ++ship) {
        CHECK(prizes() == 0);
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Fighter1";
        build.modules = {{"Fighter1_Weapon1", "ParticleBlaster1"}};
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        REQUIRE(captain->ask(build));
        // There is no rest after the fourth ship: she is still being built when the server stops,
        // and must count although she is finished while the captain is away.
        if (ship < 3) captain->rest(HOUR);
    }
    stayAway(24 * HOUR);
    CHECK(prizes() == 1);

    stayAway(JULY - Clock::epoch() / 1000 - 2 * HOUR);
    StarbaseNegotiateContractRequest trade;
    makeUsual(trade);
    REQUIRE(captain->ask(trade));
    // Measures by the growth of a score, because the credits in stock also change for reasons
    // other than trade.
    auto income = [&](double hours) {
        auto score = [&] {
            captain->send(StarbaseAllScoresRequest());
            const auto scores = captain->player->next<StarbaseAllScoresResponse>()->scores;
            return (*std::ranges::find(scores, "CreditsTradeRoute", [](auto& one) { return one->scoreKey; }))->value;
        };
        const double before = score();
        stayAway(hours * HOUR);
        return score() - before;
    };
    // The first hour lies before the turn of the month, the next two reach across it, and the last
    // lies after it.
    const double before = income(1), across = income(2), then = income(1);
    CHECK(then > 1.1 * before);
    // The two hours in the middle must be paid by both rates: if an hour brings 100 before and 120
    // after, they bring 220. Paying both by the later rate would give 240.
    CHECK(across == doctest::Approx(before + then).epsilon(0.001));
}

TEST_CASE("the yard works on ships that are at home, and on no others") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    auto ship = std::ranges::find(captain->own->ships, captain->fleet()->id, [](auto& one) { return one->fleetOwner; });
    REQUIRE(ship != captain->own->ships.end());
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {captain->fleet()->id};
    REQUIRE(captain->ask(launch));
    StarbaseRefitShipRequest refit;
    refit.shipPersistence = (*ship)->id;
    refit.modules = {{(*ship)->modules.front().slot, ""}};
    // Her fleet has left the base, so she can be neither refitted nor scrapped.
    CHECK_FALSE(captain->ask(refit));
    StarbaseRecycleShipRequest scrap;
    scrap.shipPersistence = (*ship)->id;
    CHECK_FALSE(captain->ask(scrap));

    auto home =
        std::ranges::find(captain->own->ships, captain->fleet(1)->id, [](auto& one) { return one->fleetOwner; });
    const double room = captain->fleet(1)->cargoCapacity;
    scrap.shipPersistence = (*home)->id;
    CHECK(captain->ask(scrap));
    CHECK(captain->fleet(1)->cargoCapacity < room);
    // Goes over a copy, because a granted request may change the captain's own list while the loop
    // runs.
    for (const auto& ship : std::vector(captain->own->ships)) {
        scrap.shipPersistence = ship->id;
        if (ship->fleetOwner == captain->fleet(1)->id && ship != *home) REQUIRE(captain->ask(scrap));
    }
    launch.fleets = {captain->fleet(1)->id};
    CHECK_FALSE(captain->ask(launch));  // nobody is left
}

TEST_CASE("what the player's own windows forbid is refused as well when it is asked for") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const struct {
        std::vector<ModuleSlot> modules;
        bool possible;
    } designs[] = {{{}, false},
                   {{{"Fighter1_Defense1", "PlastisteelArmor1"}}, false},
                   {{{"Fighter1_Weapon1", "ParticleBlaster1"}}, true}};
    for (const auto& [modules, possible] : designs) {
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Fighter1";
        build.modules = modules;
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        CHECK(captain->ask(build) == possible);
        // If the price were the reason, the refusal would say nothing about the design itself.
        CHECK(captain->refusal != "too dear");
    }
    // The order of the rows matters: the second starts a study that occupies the laboratory, which
    // is why the third must be refused.
    for (const auto& [research, possible] : {std::pair{"Tech_PulseLaser_Rare", false},  // its blueprint is missing
                                             {"Tech_Railgun2", true},
                                             {"Tech_AntimatterTorpedo2", false}}) {  // the laboratory is busy
        CAPTURE(research);
        StarbaseResearchRequest study;
        study.researchPrototype = research;
        study.purchaseType = PurchaseTypeEnum::NORMAL;
        CHECK(captain->ask(study) == possible);
        CHECK(captain->refusal != "too dear");
    }
    for (const bool known : {false, true}) {
        StarbaseBuildShipRequest build;
        build.shipPrototype = "VUR_Corvette1";
        build.modules = {{"Corvette1_Weapon1", "Railgun2"}};
        build.purchaseType = PurchaseTypeEnum::NORMAL;
        // After two minutes the Railgun2 is still being studied, so a ship that carries it is
        // refused. After a day the same order is granted.
        captain->rest(known ? 24 * 3600 : 120);  // the yard is free again, the research goes on
        CHECK(captain->ask(build) == known);
    }

    StarbaseRepairFleetRequest repair;
    repair.fleetId = captain->fleet(1)->id;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(repair));
    StarbaseRecycleShipRequest scrap;
    for (const auto& ship : captain->own->ships)
        if (ship->fleetOwner == repair.fleetId) scrap.shipPersistence = ship->id;
    CHECK_FALSE(captain->ask(scrap));

    const std::string fleet = captain->fleet()->id;
    StarbaseUpdateFleetRequest assemble;
    assemble.fleetId = fleet;
    // Each match overwrites the one before, so the fleet gets a single ship, in the second place.
    // The first place is the flagship's and stays empty until the swap below.
    assemble.ships.resize(FleetVO::SLOTS);
    for (const auto& ship : captain->own->ships)
        if (ship->fleetOwner == fleet) assemble.ships[1] = ship->id;
    StarbaseLaunchFleetRequest launch;
    launch.fleets = {fleet};
    REQUIRE(captain->ask(assemble));
    CHECK_FALSE(captain->ask(launch));  // without a flagship
    std::swap(assemble.ships[0], assemble.ships[1]);
    REQUIRE(captain->ask(assemble));
    CHECK(captain->ask(launch));
}

TEST_CASE("a building grows also while it is damaged or mended, or while something is researched in it") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    StarbaseResearchRequest study;
    study.researchPrototype = "Tech_Railgun2";
    study.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(study));
    auto grow = [&](const char* kind, int purchaseType) {
        StarbaseUpgradeBuildingRequest upgrade;
        upgrade.buildingPersistence = captain->building(kind)->id;
        upgrade.purchaseType = purchaseType;
        return captain->ask(upgrade);
    };
    CHECK(grow("WeaponsDesignFacility", PurchaseTypeEnum::INSTANT));
    CHECK(grow("Dock", PurchaseTypeEnum::INSTANT));
    // An upgrade doesn't mend the building, so the repair that follows still finds damage in the
    // Dock.
    CHECK(captain->building("Dock")->currentHealth < 1);
    StarbaseRepairBaseRequest repair;
    repair.purchaseType = PurchaseTypeEnum::NORMAL;
    REQUIRE(captain->ask(repair));
    CHECK(grow("Dock", PurchaseTypeEnum::INSTANT));
    // The second upgrade takes effect at once and must not break off the repair.
    CHECK(captain->building("Dock")->buildState == StarbaseBuildStateEnum::REPAIRING);
    // Unlike the Dock's, this upgrade takes time, so it runs side by side with the repair.
    CHECK(grow("Surveillance", PurchaseTypeEnum::GET_RESOURCES));
    const std::string before = captain->building("Surveillance")->type;
    captain->play([&] { return captain->building("Surveillance")->currentHealth == 1; });
    // When the repair is over, the state must turn to the work that still runs and not to DONE.
    CHECK(captain->building("Surveillance")->buildState == StarbaseBuildStateEnum::UPGRADING);
    captain->rest(24 * 3600);
    CHECK(captain->building("Surveillance")->buildState == StarbaseBuildStateEnum::DONE);
    CHECK(captain->building("Surveillance")->type != before);
}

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
    // j stays below i, so each pair is compared once: 4 fleets make 6 pairs. at() throws if a
    // fleet can't be seen in the sector, which fails the test too.
    for (std::size_t i = 0; i < FLEETS; ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const auto one = captain->bodies.at(captain->fleet(i)->id),
                       other = captain->bodies.at(captain->fleet(j)->id);
            CHECK(std::hypot(one->locationX - other->locationX, one->locationY - other->locationY) > APART);
        }
    CHECK(captain->bodies.at(captain->fleet(0)->id)->shipPrototype == "VUR_Destroyer1");
}

TEST_CASE("whoever comes hears which rewards wait for him, once") {
    constexpr int MINUTE = 60;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    CHECK(captain->waiting > 0);
    // The rewards are counted at the login. If they were announced again during the next two
    // minutes, the number would no longer be the same.
    const int waiting = captain->waiting;
    captain->play(2 * MINUTE);
    CHECK(captain->waiting == waiting);
    CHECK(captain->earned == 0);
}

TEST_CASE("a contract that ends while its captain is away has paid until then") {
    constexpr int MINUTE = 60, DAY = 24 * 60;
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    auto traded = [&] {
        captain->send(StarbaseAllScoresRequest());
        const auto scores = captain->player->next<StarbaseAllScoresResponse>()->scores;
        auto found = std::ranges::find(scores, "CreditsTradeRoute", [](auto& score) { return score->scoreKey; });
        // There may be no such score before the first payment; that counts as 0.
        return found == scores.end() ? 0 : (*found)->value;
    };
    captain->play(10 * MINUTE);
    const double aMinute = traded() / 10;
    const std::string guest = captain->player->guestID;
    // Ends the player and with him his connection, while the server runs on. The guest id is
    // copied before, since it is lost with him.
    captain->player = nullptr;
    // A whole day passes minute by minute, with a turn of the loop for each, so that the server
    // can work as usual.
    for (int minute = 0; minute < DAY; ++minute) {
        clock.advance(MINUTE * 1000);
        Loop::turn();
    }
    captain->enter("", guest);
    // The total must cover the contract's whole duration, the ten minutes of play included, and
    // nothing after its end. A duration of 8 hours gives 8 * 60 = 480 times what a minute brings.
    CHECK(traded() == doctest::Approx(captain->own->tradeRoutes[0]->duration * MINUTE * aMinute).epsilon(0.02));
}

TEST_CASE("a base moves beside the neighbour or the gate that its captain names, and his fleets find home") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    const std::string sector = captain->own->bases[0]->sector->id, base = captain->own->bases[0]->id;
    captain->watchSector(sector);
    // Finds the first body of that type other than the captain's own base. The result is used
    // without a check, so the sector must contain one.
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

    // The fleet leaves before the base moves, so that its recall at the end has to lead to the new
    // place.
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
    // The base is there already, so this is refused, and the palladium must stay as it was after
    // the first request.
    CHECK_FALSE(captain->ask(toNeighbour));  // he has clicked twice
    captain->play(1);
    CHECK(way(*neighbour) < NEAR);
    CHECK(captain->own->players[0]->premium == left);
    // The first bookmark stands for the captain's home and has to move with the base.
    CHECK(captain->own->bases[0]->sectorLocationX == captain->own->players[0]->bookmarks->bookmarks.at(0).x);
    CHECK(captain->own->players[0]->premium < palladium);
    StarbaseRecallFleetRequest recall;
    recall.fleet = captain->fleet()->id;
    REQUIRE(captain->ask(recall));
    captain->play([&] { return captain->fleet()->sector.empty(); });
}

TEST_CASE("a name belongs to one captain, however he writes it") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter(" Änne ");
    CHECK(captain->own->players[0]->name == "Änne");
    const unsigned premium = captain->own->players[0]->premium;

    auto rival = make<TestPlayer>(practice);
    rival->enter("Rival");
    rival->next<StarbaseBaselineResponse>();
    // Another captain's name in any case or with spaces round it, no name at all, and the
    // captain's present name are refused, and none of these tries may cost palladium.
    for (const char* taken : {"Rival", "rival", " RIVAL ", "", "    ", "Änne"}) {
        CAPTURE(taken);
        StarbaseRenamePlayerRequest rename;
        rename.newName = taken;
        CHECK_FALSE(captain->ask(rename));
    }
    CHECK(captain->own->players[0]->premium == premium);
    StarbaseRenamePlayerRequest rename;
    // A change of case alone is allowed, as the name is already his. The space at the end is cut
    // off.
    rename.newName = "änne ";  // his own
    CHECK(captain->ask(rename));
    CHECK(captain->own->players[0]->name == "änne");

    // ÄNNE and änne are the same name, so upper and lower case must be matched beyond ASCII too.
    for (const char* taken : {"ÄNNE", "  "}) {
        CAPTURE(taken);
        auto newcomer = make<TestPlayer>(practice);
        newcomer->enter(taken);
        CHECK(newcomer->next<UniverseNeedCharacterCreateResponse>());
        CHECK(newcomer->next<UniverseNeedCharacterCreateResponse>());
    }
}

TEST_CASE("a sector knows its captains by the names that they have now") {
    ManualClock clock;
    PracticeServer practice;
    auto captain = make<Commander>(practice, clock);
    captain->enter("Ida");
    // The sector runs for a while with the old name, so the list below shows whether the change
    // reaches it.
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

TEST_CASE("a refit that is stopped leaves the ship her old name, and gives back what the new one cost") {
    ManualClock clock;
    PracticeServer practice;
    auto player = make<TestPlayer>(practice);
    auto baseline = settle(*player, "Ove");
    StarbaseRefitShipRequest refit;
    refit.purchaseType = PurchaseTypeEnum::NORMAL;
    refit.shipPersistence = baseline->ships.front()->id;
    refit.shipName = "Old Faithful";
    // Only the name is to change. It shows at once and the price is paid, although the work still
    // runs.
    player->begin(refit);
    auto begun = player->next<StarbaseBaselineResponse>();
    CHECK(begun->ships.front()->shipName == refit.shipName);
    CHECK(begun->bases.front()->stock.credits < baseline->bases.front()->stock.credits);
    StarbaseCancelTransactionRequest cancel;
    // The cancel request needs the key of the running work, which comes with the answer that
    // follows the update.
    cancel.serverKey = player->answer()->serverKey;
    player->begin(cancel);
    auto stopped = player->next<StarbaseBaselineResponse>();
    CHECK(stopped->ships.front()->shipName.empty());
    // The clock hasn't moved, so no income has come in between and the sums can be compared
    // exactly.
    CHECK(stopped->bases.front()->stock.credits == baseline->bases.front()->stock.credits);
}
