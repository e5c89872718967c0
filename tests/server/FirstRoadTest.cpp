/*
 * Runs the real server program as a child process and the whole client in this one, and follows an
 * upgrade through a sudden end of the server. ServerProcess keeps tables, texts, log and saved
 * state in a temporary folder; kill() followed by start() gives a new process on the same state.
 * Client finds the server by its page file and is ready for use once its constructor returns. The
 * first client must be gone before the second is made, as both set the folder of the same
 * network().
 */
#include <doctest/doctest.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "Application.h"
#include "Castovar.h"
#include "base/Clock.h"
#include "base/Context.h"
#include "base/Error.h"
#include "controller/ChatController.h"
#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/player/CurrentUser.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionVO.h"
#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "platform/DesktopPage.h"
#include "platform/Network.h"
#include "platform/Window.h"
#include "server/World.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/platform/TestServer.h"

namespace {

// The server as players have it, a process of its own: its state is all that outlives it.
class ServerProcess {
public:
    ServerProcess() {
        // The folders have to exist first, as an ofstream doesn't create them.
        std::filesystem::create_directories(folder / "data/localization");
        GameTables tables;
        for (const std::string& path : GameTables::paths) std::ofstream(folder / path) << tables.file(path);
        std::ofstream(folder / "data/localization/001_en.txt") << textTable(allTexts("en"));
        start();
    }
    ~ServerProcess() {
        kill();
        std::filesystem::remove_all(folder);
    }

    void start() {
        // The old page has to go, or the wait below would end at once with the page of the
        // previous process.
        std::filesystem::remove(page);
        // The server is expected beside the program that runs this test.
        std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "castovar-server";
        std::vector<std::string> words = {program, "--ready", "--state", folder / "state", "--page-file", page};
        // execv() wants changeable strings and a null pointer at the end. The pointers lead into
        // `words`, which must not change any more. All this is prepared before fork(), so that the
        // child has nothing to allocate.
        std::vector<char*> plain;
        for (std::string& word : words) plain.push_back(word.data());
        plain.push_back(nullptr);
        const std::string log = folder / "log";
        _process = ::fork();
        if (_process == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);  // a test that is broken off leaves no server behind
            ::dup2(::open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600), STDERR_FILENO);
            ::execv(program.c_str(), plain.data());
            ::_exit(1);
        }
        // waitpid() gives 0 while the server still runs. Anything else means that it has ended
        // without a page, and the wait stops instead of hanging.
        runUntil([this] { return std::filesystem::exists(page) || ::waitpid(_process, nullptr, WNOHANG) != 0; });
        REQUIRE(std::filesystem::exists(page));
    }

    // As a crash or a power cut would do it.
    void kill() {
        ::kill(_process, SIGKILL);
        ::waitpid(_process, nullptr, 0);
    }

    // Stays above `page`, which is made from it.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("castovar-road-" + secret());
    const std::string page = folder / "page.json";

private:
    pid_t _process = 0;
};

// The whole client, from its start to the first state of the game.
struct Client {
    explicit Client(const ServerProcess& server) : page(server.page) {
        network().folder = server.folder;
        startCastovar(context);
        runUntil([this] {
            window.frame();
            return application->STATE == StateEvent::GAME_STARBASE;
        });
    }
    // Undoes what the constructor has changed outside of this object, for the tests that come
    // after it.
    ~Client() {
        takeErrors(nullptr);
        network().folder = ".";
    }

    BaseVO& home() { return *context.get<StarbaseModel>().homeBase(); }
    std::shared_ptr<BuildingVO> building(const char* itemClass) { return home().getBuildingByClass(itemClass); }
    // The transaction is looked up by the building's id on each call, so it shows the current
    // state; it is null when there is none.
    std::shared_ptr<TransactionVO> upgrade() {
        return context.get<TransactionController>().getStarbaseBuildingTransaction("", building("Academy")->id);
    }

    DesktopPage page;
    Window window{{.offscreen = true}};
    Context context;
};

// Turns the signal into a flag that runUntil() can ask for.
struct Ear : Object {
    bool lost = false;
    void onLost() { lost = true; }
};

}  // namespace

TEST_CASE("the first road: in, at home, a word, an upgrade that outlives the server, and in again") {
    ServerProcess server;
    std::string academy;
    double ends = 0;
    {
        Client client(server);
        CHECK(currentUser().name == "Corwin Stroud");
        CHECK(client.home().buildings().size() > 30);
        CHECK(client.home().credits() > 0);
        CHECK(client.context.get<FleetModel>().fleets().size() == 5);

        auto& chat = client.context.get<ChatModel>();
        runUntil([&] { return chat.defaultChannel() != nullptr; });
        client.context.get<ChatController>().sendChatMessageWithDefaultChannel("Is this on?");
        runUntil([&] { return chat.getPanelLogs(0).find("Is this on?") != std::string::npos; });

        auto& transactions = client.context.get<TransactionController>();
        // The name of the building's prototype changes with its level, so a different name later
        // on proves that the upgrade is complete.
        academy = client.building("Academy")->prototype()->name();
        unsigned credits = client.home().credits();
        StarbaseUpgradeBuildingRequest request;
        request.buildingPersistence = client.building("Academy")->id;
        request.purchaseType = PurchaseTypeEnum::NORMAL;
        transactions.addTransaction(request, request.buildingPersistence, TransactionEvent::STARBASE_BUILDING_UPGRADE);
        // Pending is the client's own view before the server has answered; the timer runs once it
        // has.
        CHECK(client.upgrade()->state == StarbaseTransactionStateEnum::PENDING);
        runUntil([&] { return client.upgrade()->state == StarbaseTransactionStateEnum::TIMER_RUNNING; });
        CHECK(client.home().credits() < credits);

        // All but a few seconds are bought.
        constexpr int LEFT = 3000;
        auto running = client.upgrade();
        // Buys everything except the last 3000 ms, so that the upgrade is still running when the
        // server is killed.
        transactions.speedUpTransaction(running->serverKey, running->token, false, running->timeMS - LEFT, 5);
        runUntil([&] { return client.upgrade()->state == StarbaseTransactionStateEnum::TIMER_RUNNING; });
        // Taken only after the server's answer to the speedup.
        ends = client.upgrade()->ends;

        auto ear = make<Ear>();
        client.context.get<ServerController>().onConnectionLost.add(on<&Ear::onLost>(ear.get()));
        server.kill();
        runUntil([&] { return ear->lost; });
    }
    server.start();
    Client client(server);
    // If the restart took longer than the time that was left, the upgrade may be complete already.
    if (Clock::epoch() < ends) CHECK(client.upgrade());
    runUntil([&] { return client.building("Academy")->prototype()->name() != academy; });
    // The restart must not bring the end of the upgrade forward.
    CHECK(Clock::epoch() >= ends);
    runUntil([&] {
        auto upgrade = client.upgrade();
        return !upgrade || upgrade->state == StarbaseTransactionStateEnum::TIMER_DONE;
    });
}
