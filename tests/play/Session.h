#pragma once
#include <memory>

#include "base/Context.h"
#include "platform/DesktopPage.h"
#include "platform/Window.h"
#include "tests/platform/TestServer.h"
#include "tests/play/ServerProcess.h"
#include "tests/ui/Hand.h"

class Entity;
class FleetVO;

// The whole game, played through its window against a practice server in another process. The clock runs by itself.
//     Session session;                                             // a captain at his base
//     Session newcomer(Session::Options{});                        // a new player, who has to choose a faction first
//     newcomer.becomeCaptain("VUR", "OBERAN");
//     session.click("BUILD");
//     session.await([&] { return session.sees("TURRETS"); });
//     session.click(session.place(building->id));
// If CASTOVAR_PICTURES names a folder, look("name") saves a picture there.
class Session : public Hand {
public:
    using Options = std::vector<std::string>;
    Session();
    explicit Session(Options serverOptions, Point size = {1280, 800});
    // on a server that runs already: `page` is its page file
    explicit Session(const std::string& page, Point size = {1280, 800});
    ~Session() override;
    void pass(double milliseconds) override;
    void look(const std::string& name);

    static bool at(const char* state);     // whether this place is shown, such as StateEvent::GAME_SECTOR
    void arrive(const char* state);        // waits until at(state) is true
    void clearDesk();                      // closes windows until none is open
    void choose(const std::string& text);  // waits for this text, then clicks it
    enum Icon { MAIL = -148, BATTLE_LOGS = -126, LEADERBOARD = -99, ALLIANCE = -77 };  // heights in IconDrawerView
    void open(Icon icon);
    void openDock();                     // clicks the button beside SHIPYARD
    std::shared_ptr<FleetVO> sendOut();  // launches the first fleet, and waits until the sector shows it

    // Creates a character on the first screens. If `name` is empty, the game chooses a random one.
    void becomeCaptain(const std::string& people = "VUR", const std::string& race = "TERRAN",
                       const std::string& name = "Corwin Stroud");

    template <class Done>
    void await(Done done) {
        INFO(sight());
        runUntil([&] {
            frame();
            return done();
        });
    }

    std::shared_ptr<Entity> entity(const std::string& id);  // in the place that is shown; null if it isn't there
    Point place(const std::string& id);                     // an entity's position on the stage, for clicks
    bool isCovered(const std::string& thing);  // in the sector: whether a fleet above it would take the click

    void frame();

    const std::unique_ptr<ServerProcess> server;
    DesktopPage page;
    Window window;
    Context context;

private:
    Session(std::unique_ptr<ServerProcess> server, const std::string& page, Point size);
    static bool inTheWorld();

    double _nextFrame = 0;
};
