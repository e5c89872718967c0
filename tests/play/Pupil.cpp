#include "tests/play/Pupil.h"

#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "controller/fte/FTEController.h"
#include "controller/fte/FTEStepVO.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Stage.h"
#include "ui/fte/FTEOverlayView.h"
#include "ui/modal/store/StoreView.h"

Pupil::Pupil(const std::string& people, const std::string& race)
    : Session(Options{"--beginners"}, SCREEN),
      training(context.get<FTEController>()),
      _missions(context.get<MissionModel>()) {
    becomeCaptain(people, race);
}

Pupil::Pupil(const ServerProcess& server)
    : Session(server.page, SCREEN), training(context.get<FTEController>()), _missions(context.get<MissionModel>()) {}

std::string Pupil::mission() const {
    return _missions.currentMission()->name();
}

void Pupil::learn(const std::string& mission) {
    learnUntil([&] { return !mission.empty() && this->mission() != mission; });
}

void Pupil::learnUntil(const std::function<bool()>& done) {
    constexpr int MOST_TRIES = 3000;  // of 200 ms each: a battle lasts up to five minutes
    int last = -1, tries = 0;
    while (!training.complete() && !done()) {
        if (std::exchange(last, training.step()) != last) {
            look(std::to_string(100 + last).substr(1));
            tries = 0;
        }
        REQUIRE_MESSAGE(++tries < MOST_TRIES, "Nothing leads on from step " << last);
        act();
        pass(200);
    }
}

void Pupil::act() {
    constexpr int KEYS = 6, FIGHT = 9;
    if (sees("TRAINING")) return click("TRAINING");
    if (training.step() == KEYS) return press(SDLK_a);
    if (training.step() == FIGHT) return attack();
    auto overlay = ViewController::instance().getView<FTEOverlayView>();
    if (!overlay || !overlay->parent()) return;
    if (overlay->view && overlay->view->closing()) return;  // this step is complete, the next one not yet shown
    stage().frame.dispatch();  // a picture loaded since the last frame may have moved the marked object
    const auto& hole = overlay->hole();
    const bool isMeant = overlay->view || overlay->place;  // otherwise the hole lies on the stage, and marks no object
    if (hole && isMeant && !overlay->openWorld) {
        // The store can't speed up work whose time is over. The server's message about its end, which a busy machine
        // delays, then continues the training.
        if (std::dynamic_pointer_cast<StoreView>(overlay->view) && isWorkOver()) return;
        const int step = training.step();
        click(hole->center());
        CHECK_MESSAGE(training.step() != step, "The click for which this step asks doesn't count: " << step);
    } else if (overlay->clickToContinue || overlay->openWorld) {
        click(Point{stage().width() / 3, stage().height() / 4});
    }
}

bool Pupil::isWorkOver() {
    const auto& works = context.get<TransactionModel>().transactions();
    return std::ranges::all_of(works, [](auto& work) { return work.second->timeRemainingMS() == 0; });
}

void Pupil::attack() {
    press(SDLK_q);  // selects all ships
    for (const auto& ship : context.get<BattleModel>().battleEntities()) {
        if (ship->ownerID == currentUser().id || !entity(ship->id)) continue;
        const Point at = place(ship->id);
        if (stage().extent().contains(at)) return click(at);
    }
}
