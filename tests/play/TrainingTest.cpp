#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <fstream>

#include "controller/fte/FTEController.h"
#include "controller/fte/FTEStepVO.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"
#include "tests/play/Session.h"
#include "ui/fte/FTEOverlayView.h"

namespace {

// A new captain who does as he is told: he clicks where the training points, else anywhere.
class Pupil : public Session {
public:
    Pupil() : Session(Session::Options{"--beginners"}) { becomeCaptain("VUR", "OBERAN"); }
    explicit Pupil(const ServerProcess& server) : Session(server.page) {}

    // As long as the current mission is this one, or to the end.
    void learn(const std::string& mission = "") {
        int last = -1;
        while (!training.complete() && (mission.empty() || missions.currentMission()->name() == mission)) {
            if (std::exchange(last, training.step()) != last) look(std::to_string(100 + last).substr(1));
            act();
            pass(400);
        }
    }

    FTEController& training = context.get<FTEController>();
    MissionModel& missions = context.get<MissionModel>();

private:
    void act() {
        constexpr int KEYS = 6, FIGHT = 9;
        if (sees("TRAINING")) return click("TRAINING");
        if (training.step() == KEYS) return press(SDLK_a);
        if (training.step() == FIGHT) return attack();
        auto overlay = ViewController::instance().getView<FTEOverlayView>();
        if (!overlay || !overlay->parent()) return;
        const double width = stage().width(), height = stage().height();
        const auto& hole = overlay->step->cutout;
        if (overlay->clickToContinue || (hole && hole->width == width)) return click(Point{width / 3, height / 4});
        if (hole) click(overlay->view ? overlay->view->toGlobal(hole->center()) : hole->center());
    }

    void attack() {
        press(SDLK_q);  // with all ships
        for (const auto& ship : context.get<BattleModel>().battleEntities()) {
            if (ship->ownerID == currentUser().id || !entity(ship->id)) continue;
            const Point at = place(ship->id);
            if (stage().extent().contains(at)) return click(at);
        }
    }
};

// What the server knew when each mission began.
using Saves = std::vector<std::pair<std::string, std::string>>;

std::string readAll(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct Restored : ServerProcess {
    explicit Restored(const std::string& state) : ServerProcess({"--beginners"}) {
        kill();
        std::ofstream(folder / "state", std::ios::binary) << state;
        start();
    }
};

Saves playThrough() {
    Pupil captain;
    Saves saves;
    while (captain.missions.currentMission()->isFTE()) {
        const std::string mission = captain.missions.currentMission()->name();
        captain.pass(1000);
        saves.push_back({mission, readAll(captain.server->folder / "state")});
        if (mission.ends_with("_Repair_Fleet"))  // the yard needs no help
            captain.await([&] { return captain.missions.currentMission()->name() != mission; });
        captain.learn(mission);
    }
    captain.learn();
    CHECK(!captain.training.running());
    CHECK(captain.missions.currentMission()->name() == "VUR_Ch0_M1");
    const auto& fleet = captain.context.get<FleetModel>().fleets()[0];
    CHECK(!fleet->sector().empty());
    CHECK(fleet->currentHealth() == 1);
    captain.pass(1500);
    while (captain.sees("Click to Continue")) {  // he hears what the mission is about
        captain.click(Point{640, 400});
        captain.pass(700);
    }
    CHECK(captain.sees("MISSION"));
    return saves;
}

}  // namespace

TEST_CASE("new captains are led to their first mission, also those who close the client, dawdle or have heard enough") {
    const Saves saves = playThrough();
    for (const auto& [mission, state] : saves) {
        CAPTURE(mission);
        Restored server(state);
        Pupil back(server);
        back.learn(back.missions.currentMission()->name());
    }
    for (const auto& [mission, state] : saves) {
        // Nobody leaves his first battle, and at the launch button the guide is silent.
        if (mission.ends_with("_Starting_Mission") || mission.ends_with("_Launch_Fleet")) continue;
        CAPTURE(mission);
        Restored server(state);
        Pupil bored(server);
        bored.await([&] { return bored.sees("PLAY NOW") || bored.sees("SKIP"); });
        bored.pass(700);
        bored.click(bored.sees("SKIP") ? "SKIP" : "PLAY NOW");
        bored.learn();
        CHECK(bored.missions.currentMission()->name() == "VUR_Ch0_M1");
    }
}
