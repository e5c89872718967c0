/*
 * Checks what a client goes through when its server goes away and comes back. In the first test
 * the server is killed during a building upgrade, and a second client must find the same upgrade
 * with the same end time. In the second the server refuses clients at first, and a timer replaces
 * it while the client is still waiting. Both rely on the event loop: answers arrive only while
 * runUntil() or a session runs it.
 */
#include <doctest/doctest.h>

#include "base/Clock.h"
#include "base/Loop.h"
#include "controller/ChatController.h"
#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "event/TransactionEvent.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "pavrel/ViewController.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/play/Session.h"
#include "ui/start/ReconnectView.h"

namespace {

struct Client : Session {
    explicit Client(const ServerProcess& server) : Session(server.page) {}

    BaseVO& home() { return *context.get<StarbaseModel>().homeBase(); }
    std::shared_ptr<BuildingVO> building(const char* itemClass) { return home().getBuildingByClass(itemClass); }
    // Looks the transaction up anew at each call, and gives null once the upgrade is over.
    std::shared_ptr<TransactionVO> upgrade() {
        return context.get<TransactionController>().getStarbaseBuildingTransaction("", building("Academy")->id);
    }
};

// Turns the connection's loss into a flag that runUntil() can wait for.
struct Ear : Object {
    bool lost = false;
    void onLost() { lost = true; }
};

}  // namespace

TEST_CASE("server restart: an upgrade keeps its end time, and can still be sped up") {
    ServerProcess server;
    std::string academy;
    double ends = 0;
    {
        Client client(server);
        client.becomeCaptain();
        CHECK(currentUser().name == "Corwin Stroud");
        CHECK(client.home().buildings().size() > 30);
        CHECK(client.home().stock().credits > 0);
        CHECK(client.context.get<FleetModel>().fleets().size() == 5);

        auto& chat = client.context.get<ChatModel>();
        // A message can be sent to the default channel only once the client knows it.
        runUntil([&] { return chat.defaultChannel() != nullptr; });
        client.context.get<ChatController>().sendChatMessageWithDefaultChannel("Is this on?");
        runUntil([&] { return chat.getPanelLogs(0).find("Is this on?") != std::string::npos; });

        auto& transactions = client.context.get<TransactionController>();
        academy = client.building("Academy")->prototype()->name();
        unsigned credits = client.home().stock().credits;
        StarbaseUpgradeBuildingRequest request;
        request.buildingPersistence = client.building("Academy")->id;
        request.purchaseType = PurchaseTypeEnum::NORMAL;
        transactions.addTransaction(
            request, {.type = TransactionEvent::STARBASE_BUILDING_UPGRADE, .id = request.buildingPersistence});
        // The loop hasn't run since the order, so the server can't have been heard yet.
        CHECK(client.upgrade()->state == StarbaseTransactionStateEnum::PENDING);
        runUntil([&] { return client.upgrade()->state == StarbaseTransactionStateEnum::TIMER_RUNNING; });
        CHECK(client.home().stock().credits < credits);

        // Read only now that the timer runs, to be compared after the restart.
        ends = client.upgrade()->ends;

        auto ear = make<Ear>();
        client.context.get<ServerController>().onConnectionLost.add(on<&Ear::onLost>(ear.get()));
        server.kill();
        runUntil([&] { return ear->lost; });
    }
    server.start();
    Client client(server);
    auto running = client.upgrade();
    REQUIRE(running);
    // Equal to the millisecond: the upgrade keeps its end, and doesn't start its time again when
    // the server does.
    CHECK(running->ends == ends);

    // Buys all but the last three seconds. On a busy machine these may pass before the server's answer comes.
    constexpr int LEFT = 3000;
    // With 60000 ms remaining, for example, 57000 are bought.
    const int bought = int(running->timeRemainingMS()) - LEFT;
    client.context.get<TransactionController>().speedUpTransaction(running->serverKey, running->token, false, bought,
                                                                   5);
    runUntil([&] { return client.building("Academy")->prototype()->name() != academy; });
    // The upgrade may not end earlier than the bought time allows.
    CHECK(Clock::epoch() >= ends - bought);
    runUntil([&] { return !client.upgrade(); });
}

TEST_CASE("maintenance: a waiting client is let in as soon as it is over") {
    ServerProcess server({"--refuse", "maintenance"});
    // Calls itself again through the loop until the refusal is shown, hence the std::function
    // captured by reference. It has to outlive the timer.
    std::function<void()> open = [&] {
        if (!ViewController::instance().getView<ReconnectView>())
            return Loop::after(500ms, open);  // the client doesn't show the refusal yet
        server.kill();
        // Without its options the new server no longer refuses anybody.
        server.options.clear();
        server.start();
    };
    Loop::after(500ms, open);
    // The constructor waits until the client is let in, so the timer must be set before it. The
    // empty options then prove that the restart happened meanwhile.
    Session captain(server.page);
    CHECK(server.options.empty());
    captain.becomeCaptain();
    CHECK(!captain.sees("MAINTENANCE"));
    CHECK(!captain.sees("RECONNECT"));
}
