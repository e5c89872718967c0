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

// The whole game, played by hand against a server of its own, in the time that passes.
//     Session session;                                             // a grown captain at home
//     Session newcomer(Session::Options{});                        // he has to choose his people first
//     newcomer.becomeCaptain("VUR", "OBERAN");
//     session.click("BUILD");
//     session.await([&] { return session.sees("TURRETS"); });
//     session.click(session.place(building->id));
// With CASTOVAR_PICTURES=FOLDER look("name") leaves a picture there.
class Session : public Hand {
public:
    using Options = std::vector<std::string>;
    Session();
    explicit Session(Options serverOptions, Point size = {1280, 800});
    explicit Session(const std::string& page, Point size = {1280, 800});  // on somebody else's server
    ~Session() override;
    void pass(double milliseconds) override;
    void look(const std::string& name);

    static bool at(const char* state);     // and sees it: StateEvent::GAME_SECTOR
    void arrive(const char* state);        // the same, after a while
    void clearDesk();                      // whatever asks for attention is closed, until nothing does
    void choose(const std::string& text);  // clicks on it as soon as it is there
    enum Icon { MAIL = -148, BATTLE_LOGS = -126, LEADERBOARD = -99, ALLIANCE = -77 };  // where they lie in the drawer
    void open(Icon icon);
    void openDock();                     // by the button of fleets
    std::shared_ptr<FleetVO> sendOut();  // the first fleet, until it is seen in the sector

    // On the first screens. Without a name he takes what the game finds for him.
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

    std::shared_ptr<Entity> entity(const std::string& id);  // of the world; none if it isn't there
    Point place(const std::string& id);                     // on the stage, where a click reaches it
    bool isCovered(const std::string& thing);               // in the sector: a fleet above it would take the click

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
