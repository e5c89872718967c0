#include <doctest/doctest.h>

#include <fstream>

#include "controller/fte/FTEController.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "tests/play/Pupil.h"

namespace {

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
    Pupil captain("VUR", "OBERAN");
    Saves saves;
    while (captain.mission().starts_with("FTE_")) {
        const std::string mission = captain.mission();
        std::string state;
        captain.await([&] {
            state = readAll(captain.server->folder / "state");
            return state.find(char(mission.size()) + mission) != state.npos;  // a text follows its length
        });
        saves.push_back({mission, state});
        if (mission.ends_with("_Repair_Fleet"))  // the yard needs no help
            captain.await([&] { return captain.mission() != mission; });
        captain.learn(mission);
    }
    captain.learn();
    CHECK(!captain.training.running());
    CHECK(captain.mission() == "VUR_Ch0_M1");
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

TEST_CASE("new captains are led to their first mission, also those who dawdle or have heard enough") {
    for (const auto& [mission, state] : playThrough()) {
        // Nobody leaves his first battle, and at the launch button the guide is silent.
        if (mission.ends_with("_Starting_Mission") || mission.ends_with("_Launch_Fleet")) continue;
        CAPTURE(mission);
        Restored server(state);
        Pupil bored(server);
        bored.await([&] { return bored.sees("PLAY NOW") || bored.sees("SKIP"); });
        bored.pass(700);
        bored.click(bored.sees("SKIP") ? "SKIP" : "PLAY NOW");
        bored.learn();
        CHECK(bored.mission() == "VUR_Ch0_M1");
    }
}
