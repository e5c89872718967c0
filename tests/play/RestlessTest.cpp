#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <set>

#include "Application.h"
#include "Castovar.h"
#include "base/Clock.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "controller/transaction/TransactionController.h"
#include "event/StateEvent.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "orv/Game.h"
#include "pavrel/View.h"
#include "platform/Program.h"
#include "presenter/sector/ISectorPresenter.h"
#include "presenter/shared/ICommandPresenter.h"
#include "tests/play/Meddler.h"
#include "tests/play/Session.h"

namespace {

// Clicks, drags, types and resizes at random. CASTOVAR_SEED selects another sequence.
class Restless : public Hand {
public:
    Restless() : _chance(unsigned(setting("CASTOVAR_SEED", 1))) {}

    std::set<std::string> errors;
    std::function<void()> between = [] {};               // called every 40 ms, before the next inputs
    std::function<bool()> isDone = [] { return true; };  // when the time is over, play() goes on until this is true

    // Starts the client with this page file, and plays for CASTOVAR_MINUTES, or three.
    void play(const std::string& page) {
        _end = Clock::exact() + setting("CASTOVAR_MINUTES", 3) * 60'000;
        std::vector<std::string> words{"castovar", "--page", page, "--offscreen"};
        std::vector<char*> plain;
        for (std::string& word : words) plain.push_back(word.data());
        const int result = Program::run(int(plain.size()), plain.data(), "Castovar", [this](Context& context) {
            startCastovar(context);
            takeErrors([this](const std::string& text) {
                errors.insert(text);
                application->onError.dispatch(text);  // restarts the client, as for every player
            });
            Loop::after(PAUSE, [this, client = ++_client] { goOn(client); });
        });
        CHECK(result == 0);
    }

    bool isOver() const { return Clock::exact() >= _end; }

    void pass(double) override {}

private:
    static constexpr auto PAUSE = 40ms;

    // When the time is over, isDone() gets 5000 more turns. They are counted, not timed, as a busy machine makes fewer
    // of them in a minute.
    void goOn(int client) {
        constexpr int MOST = 5000;
        if (client != _client) return;  // the client has been restarted, and has a timer of its own
        Loop::after(PAUSE, [this, client] { goOn(client); });
        between();
        if (isOver() && (isDone() || ++_late == MOST)) return Program::quit();
        for (int hurry = below(5); hurry >= 0; --hurry) act();
    }

    int below(std::size_t limit) { return int(_chance() % limit); }

    Point anywhere() {
        const Point size = Window::current()->size();
        return {double(below(std::size_t(size.x))), double(below(std::size_t(size.y)))};
    }

    void act() {
        const int what = below(100);
        if (what < 45) {
            const auto known = words();
            if (!known.empty()) click(known[std::size_t(below(known.size()))]);
        } else if (what < 65) {
            click(anywhere());
        } else if (what < 75) {
            drag(anywhere(), anywhere());
        } else if (what < 80) {
            wheel(anywhere(), below(7) - 3);
        } else if (what < 90) {
            constexpr int KEYS[]{SDLK_ESCAPE, SDLK_RETURN, SDLK_SPACE, SDLK_TAB,  SDLK_DELETE, SDLK_BACKSPACE,
                                 SDLK_LEFT,   SDLK_RIGHT,  SDLK_UP,    SDLK_DOWN, SDLK_HOME,   SDLK_END};
            auto anyCharacter = [this] { return below(2) ? 'a' + below(26) : '0' + below(10); };
            press(below(2) ? KEYS[below(std::size(KEYS))] : anyCharacter());
        } else if (what < 94) {
            constexpr const char* TEXTS[]{"7", "-1", "999999999999", "<b>&#10;", "/w x", "\u202Eabc", "   ", "Kastor"};
            type(TEXTS[below(std::size(TEXTS))]);
        } else if (what == 94) {
            Window::current()->resize(640 + below(1600), 480 + below(900));
        }
    }

    std::mt19937 _chance;
    int _client = 0;
    double _end = 0;
    int _late = 0;
};

bool atHome() {
    return Session::at(StateEvent::GAME_STARBASE);
}

std::shared_ptr<Entity> nearestEnemy(Game& game, const Entity& fleet) {
    const Point from = fleet.get<Position>()->point();
    std::shared_ptr<Entity> nearest;
    double least = std::numeric_limits<double>::infinity();
    for (EnemyNode& enemy : *game.getNodeList<EnemyNode>()) {
        const double way = distance(from, enemy.position->point());
        if (enemy.detail->isBase() || way >= least) continue;
        least = way;
        nearest = enemy.entity;
    }
    return nearest;
}

// Whether a fleet of the player is in a battle. If not, launches all fleets, or sends each launched one against the
// nearest enemy: random clicks alone rarely lead to a battle.
bool fights(Context& context) {
    const auto fleets = context.get<FleetModel>().fleets();
    if (std::ranges::any_of(fleets, [](auto& fleet) { return fleet->inBattle; })) return true;
    auto out = std::ranges::find_if(fleets, [](auto& fleet) { return !fleet->sector().empty(); });
    if (out == fleets.end()) {
        for (const auto& fleet : fleets) context.get<TransactionController>().dockLaunchFleet({fleet->id});
        return false;
    }
    auto& game = context.get<Game>();
    if (!game.getEntity((*out)->id) && (atHome() || Session::at(StateEvent::GAME_SECTOR)))
        context.presenter<ICommandPresenter>()->selectFleet((*out)->id);
    auto* hand = game.getSystem<ISectorInteractSystem>();
    for (const auto& fleet : fleets) {
        auto own = hand ? game.getEntity(fleet->id) : nullptr;
        auto enemy = own ? nearestEnemy(game, *own) : nullptr;
        if (!enemy) continue;
        hand->selectEntity(own);
        context.presenter<ISectorPresenter>()->attackEntity(*enemy);
    }
    return false;
}

// Creates a captain, and copies the server's page file into build/pack, where the client looks for the artwork. Clears
// PATH, so that links can't start a browser.
struct Elsewhere {
    explicit Elsewhere(const ServerProcess& server)
        : page("build/pack/" + server.folder.filename().string() + ".json") {
        std::filesystem::copy(server.page, page);
        setenv("PATH", "", 1);
        Session(server.page).becomeCaptain();
    }
    ~Elsewhere() { std::filesystem::remove(page); }
    const std::string page;
};

}  // namespace

TEST_CASE("random input: clicks, drags and keys cause no errors") {
    ServerProcess server;
    Elsewhere elsewhere(server);
    Restless player;
    player.play(elsewhere.page);
    for (const std::string& error : player.errors) FAIL_CHECK(error);
}

TEST_CASE("random input: the player can still log in after the server crashed during battles") {
    constexpr double PAUSE = 5000;
    ServerProcess server;
    Elsewhere elsewhere(server);
    Restless player;
    double next = 0;
    int fought = 0, deaths = 0;
    bool starts = false;
    player.isDone = [&] { return deaths > 0; };
    player.between = [&] {
        if (starts || Clock::exact() < next) return;
        next = Clock::exact() + PAUSE;
        fought = fights(Context::latest()) ? fought + 1 : 0;
        if (fought <= deaths % 5) return;  // each crash comes at another time of the battle
        server.kill();
        starts = true;  // start() runs the loop, which calls this function again
        server.start();
        starts = false;
        fought = 0;
        ++deaths;
    };
    player.play(elsewhere.page);
    for (const std::string& error : player.errors) FAIL_CHECK(error);
    CHECK(deaths > 0);
    Session session(server.page);
}

TEST_CASE("random input: the client gets back to the base after a bad connection") {
    ServerProcess server;
    Elsewhere elsewhere(server);
    Meddler line(unsigned(setting("CASTOVAR_SEED", 1)));
    Restless player;
    int moves = 0;
    bool home = false;
    player.isDone = [&] { return home = atHome(); };
    player.between = [&] {
        constexpr int SPELL = 40;  // turns on a good connection, then as many on a bad one
        const int spell = moves++ / SPELL;
        const bool trouble = !player.isOver() && spell % 2 == 1;
        line.lies = trouble ? 0.02 : 0;
        line.stalls = trouble && spell % 4 == 3;
        if (trouble && moves % SPELL == 0) line.breakLines();
    };
    player.play(elsewhere.page);
    CHECK(home);
}
