#include <doctest/doctest.h>

#include <fstream>

#include "controller/fte/FTEController.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionVO.h"
#include "tests/play/Pupil.h"
#include "ui/fte/FTEOverlayView.h"

namespace {

// For each mission of the training: its name, and the server's state file from its beginning.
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

void reach(Pupil& captain, int step) {
    captain.learnUntil([&] { return captain.training.step() == step; });
    captain.pass(1000);
}

// A click into the marked box but beside the fleet sends the fleet there. The training stays at this step.
void missFleet(Pupil& captain) {
    constexpr int RECALL = 15;
    reach(captain, RECALL);
    const std::string fleet = captain.context.get<FleetModel>().fleets()[0]->id;
    const Point before = captain.place(fleet);
    const Rectangle hole = *ViewController::instance().getView<FTEOverlayView>()->hole();
    captain.click(Point{hole.right() - 3, hole.y + 3});
    captain.await([&] { return captain.place(fleet) != before; });
    CHECK(captain.training.step() == RECALL);
}

// Doesn't do what the training asks for. Where a step only explains something, a click on any button continues the
// training. In the store, waiting until the ship is built continues it as well.
void dawdleInStore(Pupil& captain) {
    constexpr int TRAYS = 43, HURRY = 45;
    reach(captain, TRAYS);
    captain.click("SHIPYARD");
    CHECK(captain.training.step() == TRAYS + 1);
    captain.pass(500);  // until a drawer has slid out
    reach(captain, HURRY);
    captain.await([&] { return captain.training.step() > HURRY; });
}

Saves playThrough() {
    Pupil captain("VUR", "OBERAN");
    Saves saves;
    while (MissionVO::isFTE(captain.mission())) {
        const std::string mission = captain.mission(), lesson = MissionVO::lessonOf(mission);
        std::string state;
        captain.await([&] {
            state = readAll(captain.server->folder / "state");
            // the file stores the length before each text
            return state.find(char(mission.size()) + mission) != state.npos;
        });
        saves.push_back({mission, state});
        if (lesson == "Repair_Fleet")  // this mission ends by itself
            captain.await([&] { return captain.mission() != mission; });
        if (lesson == "Dock") missFleet(captain);
        if (lesson == "Build_Ship") dawdleInStore(captain);
        captain.learn(mission);
    }
    captain.learn();
    CHECK(!captain.training.running());
    CHECK(captain.mission() == "VUR_Ch0_M1");
    const auto& fleet = captain.context.get<FleetModel>().fleets()[0];
    CHECK(!fleet->sector().empty());
    CHECK(fleet->currentHealth() == 1);
    captain.pass(1500);
    while (captain.sees("Click to Continue")) {  // the dialogue of the first mission
        captain.click(Point{640, 400});
        captain.pass(700);
    }
    CHECK(captain.sees("MISSION"));
    return saves;
}

}  // namespace

TEST_CASE("training: it leads to the first mission, also after detours and when it is ended early") {
    for (const auto& [mission, state] : playThrough()) {
        // These two missions offer no way to end the training.
        if (MissionVO::isFirstBattle(mission) || MissionVO::lessonOf(mission) == "Launch_Fleet") continue;
        CAPTURE(mission);
        Restored server(state);
        Pupil bored(server);
        bored.await([&] { return bored.sees("PLAY NOW") || bored.sees("END TRAINING"); });
        bored.pass(700);
        const bool hasBegun = bored.sees("END TRAINING");
        bored.click(hasBegun ? "END TRAINING" : "PLAY NOW");
        if (hasBegun) {
            bored.pass(700);
            bored.click("END TRAINING");  // the question's answer
        }
        bored.learn();
        CHECK(bored.mission() == "VUR_Ch0_M1");
    }
}
