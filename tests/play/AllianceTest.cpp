#include <doctest/doctest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "base/Value.h"
#include "enum/server/AllianceRankEnum.h"
#include "model/player/CurrentUser.h"
#include "tests/play/Session.h"
#include "ui/modal/alliances/AllianceView.h"

namespace {

constexpr const char* PAGE = "CASTOVAR_SECOND_PAGE";

// A second captain on the first one's server, in a process of his own: another test case, which plays his part.
class SecondCaptain {
public:
    SecondCaptain(const ServerProcess& server, const std::string& part) : _folder(server.folder) {
        std::ifstream first(server.page);
        std::string page{std::istreambuf_iterator<char>(first), {}};
        const std::string token = Value::parse(page)["parameters"]["login-token"].text();
        page.replace(page.find(token), token.size(), "second");
        std::ofstream(_folder / "second.json") << page;
        _process = ::fork();
        if (_process) return;
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        ::setenv(PAGE, (_folder / "second.json").c_str(), 1);
        const std::string name = "--test-case=" + part;
        ::execl("/proc/self/exe", "castovar-tests", name.c_str(), "--no-skip", nullptr);
        ::_exit(1);
    }
    ~SecondCaptain() {
        if (!_ended) ::kill(_process, SIGKILL);
        if (!_ended) ::waitpid(_process, nullptr, 0);
    }
    bool ended() { return _ended = _ended || ::waitpid(_process, &_status, WNOHANG) == _process; }
    bool succeeded() const { return _ended && _status == 0; }
    void await(Session& session, const std::string& news) {
        while (!std::filesystem::exists(_folder / news)) {
            REQUIRE_MESSAGE(!ended(), "The second captain has gone, without a word of: " << news);
            session.pass(200);
        }
    }

private:
    const std::filesystem::path _folder;
    pid_t _process = 0;
    int _status = 0;
    bool _ended = false;
};

void tellFirst(const std::string& news) {
    std::ofstream(std::filesystem::path(std::getenv(PAGE)).parent_path() / news) << news;
}

}  // namespace

TEST_CASE("two captains: one founds an alliance, invites, promotes and dismisses, the other sees each step") {
    Session session;
    session.clearDesk();
    session.open(Session::ALLIANCE);
    session.click("CREATE");
    session.click("Name of the alliance");
    session.type("Iron Star");
    session.click("What is your alliance about?");
    session.type("We hold the gate.");
    session.look("alliance-founding");
    session.click("CREATE");
    session.await([] { return currentUser().alliance == "alliance.iron_star"; });
    session.pass(700);
    session.open(Session::ALLIANCE);
    session.choose("Open to everybody");
    session.await([] { return !currentUser().isAllianceOpen; });
    session.clearDesk();

    SecondCaptain second(*session.server, "the second captain of an alliance");
    second.await(session, "arrived");
    session.open(Session::LEADERBOARD);
    session.await([&] { return session.sees("Benedikt"); });
    session.look("alliance-leaderboard");
    session.click("Benedikt");
    session.choose("MESSAGE");
    session.pass(700);
    session.type("Come aboard");
    session.click("Type your message");
    session.type("There is room for you.");
    session.look("alliance-mail");
    session.click("SEND");
    session.await([&] { return session.sees("INVITE"); });
    session.pass(700);
    session.look("alliance-invitation");
    session.click("INVITE");
    session.clearDesk();

    session.open(Session::ALLIANCE);
    session.click("MEMBERS");
    second.await(session, "joined");
    session.await([&] { return session.sees("Benedikt"); });
    auto act = [&](int button) {
        auto view = session.context.get<ViewController>().getView<AllianceView>();
        session.click(Point{view->toGlobal({584.0 + 24 * button, 0}).x, session.find("Benedikt")->y});
    };
    session.look("alliance-recruit");
    act(0);
    session.await([&] { return session.sees("Member"); });
    session.look("alliance-member");
    second.await(session, "promoted");
    act(2);
    session.await([&] { return !session.sees("Benedikt"); });
    session.look("alliance-alone");
    CHECK(!currentUser().isAllianceOpen);  // it has been told, saved and offered meanwhile
    while (!second.ended()) session.pass(200);
    CHECK(second.succeeded());
}

TEST_CASE("the second captain of an alliance" * doctest::skip()) {
    Session session(std::getenv(PAGE));
    session.becomeCaptain("VUR", "OBERAN", "Benedikt");
    session.clearDesk();
    session.open(Session::ALLIANCE);
    session.click("INVITES");
    CHECK(!session.sees("Iron Star"));
    tellFirst("arrived");
    session.await([&] { return session.sees("Iron Star"); });
    session.look("alliance-second-invited");
    session.click("ACCEPT");
    session.await([] { return currentUser().allianceRank == AllianceRankEnum::RECRUIT; });
    session.pass(700);
    session.open(Session::ALLIANCE);
    session.await([&] { return session.sees("Your rank: Recruit"); });
    CHECK(session.sees("We hold the gate."));
    session.look("alliance-second-recruit");
    tellFirst("joined");
    session.await([&] { return session.sees("Your rank: Member"); });
    session.look("alliance-second-member");
    tellFirst("promoted");
    session.await([] { return currentUser().alliance.empty(); });
    session.await([&] { return !session.sees("IRON STAR"); });
    session.pass(700);
    session.look("alliance-second-dismissed");
    session.open(Session::MAIL);
    session.choose("Come aboard");
    session.await([&] { return session.sees("There is room for you."); });
    session.look("alliance-second-mail");
}
