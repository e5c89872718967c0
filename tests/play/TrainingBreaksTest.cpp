/*
 * Plays the training with a new client in each round, while one server runs throughout and keeps
 * the progress. In three of the missions the connection is also broken midway, and the test waits
 * for the place or step to which the client returns before it finishes the mission. The loop tests
 * the name at its head, so the mission that ends in _Ch0_M1 is still played.
 */
#include <doctest/doctest.h>

#include "controller/fte/FTEController.h"
#include "event/StateEvent.h"
#include "model/mission/MissionVO.h"
#include "tests/play/Meddler.h"
#include "tests/play/Pupil.h"
#include "ui/toast/ToastView.h"

TEST_CASE("training: it can be completed though the client restarts at each mission and loses its connection") {
    const ServerProcess server({"--beginners"});
    Meddler line(1);
    std::string mission;
    while (!mission.ends_with("_Ch0_M1")) {
        Pupil captain(server);
        // Only the first round creates the captain; later clients find him on the server.
        if (mission.empty()) captain.becomeCaptain("Ziriraza", "LACERTA");
        captain.pass(500);
        mission = captain.mission();
        CAPTURE(mission);
        if (MissionVO::isFirstBattle(mission)) {  // a notice of this mission explains the keys
            auto keys = [] { return ViewController::instance().getView<ToastView>(); };
            captain.learnUntil([&] { return keys() != nullptr; });
            line.breakLines(false);
            captain.arrive(StateEvent::GAME_SECTOR);
            CHECK((!keys() || keys()->closing()));
        }
        if (MissionVO::lessonOf(mission) == "Upgrade_Shipyard_Begin") {  // begins in the sector, and leads to the base
            captain.learnUntil([&] { return captain.at(StateEvent::GAME_STARBASE); });
            line.breakLines(false);
            captain.arrive(StateEvent::GAME_SECTOR);
        }
        if (MissionVO::lessonOf(mission) == "Build_Ship_Begin") {  // the ship has all modules, but isn't ordered yet
            constexpr int ORDER = 39;
            captain.learnUntil([&] { return captain.training.step() == ORDER; });
            line.breakLines(false);
            // The lesson falls back to a step before the order, and learn() goes on from there.
            captain.await([&] { return captain.training.step() < ORDER; });
        }
        captain.learn(mission);
    }
}
