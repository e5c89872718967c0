#include <doctest/doctest.h>

#include "tests/play/Pupil.h"

TEST_CASE("whoever closes the client with each new mission of the training learns all the same") {
    const ServerProcess server({"--beginners"});
    std::string mission;
    while (!mission.ends_with("_Ch0_M1")) {
        Pupil captain(server);
        if (mission.empty()) captain.becomeCaptain("Ziriraza", "LACERTA");
        captain.pass(500);
        mission = captain.mission();
        CAPTURE(mission);
        captain.learn(mission);
    }
}
