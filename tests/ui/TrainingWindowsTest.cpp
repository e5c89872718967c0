/*
 * Plays the training with a simulated player who clicks, waits and resizes the window, and checks
 * which clicks get through and which step follows. Some tests lay an overlay with a hand-made step
 * over a small window with two buttons, whose counter shows what was hit. Others start the
 * controller on a mission, advance it with nextStep() and map FTE_STEP or FTE_COMPLETE to
 * FTECommand where the command's effects matter. Tests that set the global application->STATE
 * clear it again at their end. The last test hands functions that open windows to lookThrough(),
 * which creates the players itself.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "controller/GameController.h"
#include "controller/command/FTECommand.h"
#include "controller/fte/FTEController.h"
#include "controller/fte/FTEStepVO.h"
#include "event/FTEEvent.h"
#include "event/StateEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Shape.h"
#include "service/language/Localization.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/ui/Governor.h"
#include "tests/ui/Windows.h"
#include "ui/fte/FTEDialogueView.h"
#include "ui/fte/FTEOverlayView.h"
#include "ui/fte/FTETipView.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/Hud.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ContextMenu.h"

namespace {

// Returns the training's longest line in the current language.
std::string longestLine() {
    // The size is counted in bytes, so text with multi-byte characters counts for more than its
    // number of letters. Of equally long lines the first one stays, and without steps the result
    // is empty.
    std::string longest;
    for (const auto& step : PrototypeModel::instance().getFTEStepsByPlatform("Browser")) {
        const std::string& line = Localization::getString(step->getValue("dialogString").text());
        if (line.size() > longest.size()) longest = line;
    }
    return longest;
}

// The mission goes into the model before setReady() is called. The id is the same for each call,
// so a test may call this again with another prototype to change the mission under way. The
// returned controller belongs to the context and must not be used after it.
FTEController& startTraining(Context& context, const char* missionName) {
    MissionData mission;
    mission.id = "7.mission.1";
    mission.missionPrototype = missionName;
    context.get<MissionModel>().importMissionData(mission);
    context.get<FTEController>().setReady();
    return context.get<FTEController>();
}

// The counter tells the buttons apart: the target adds 1, while the other one sets -1. The
// target's name is what a step's cutoutCoordinates refer to, and its box, x 20 to 120 and y 60 to
// 100, leaves a gap to the other button, which starts at x 200.
struct TestWindow : View {
    void init() override {
        window("", 400, 200);
        target = button(ButtonEnum::BLUE_A, {20, 60, 100, 40}, "", [this] { ++done; });
        target->name = "Meant";
        other = button(ButtonEnum::BLUE_A, {200, 60, 100, 40}, "", [this] { done = -1; });
    }
    std::shared_ptr<BitmapButton> target, other;
    int done = 0;
};

}  // namespace

TEST_CASE("training: only clicks on the control that it points at get through, even after that has moved") {
    // A step can point at a control by its name or by a box; these numbers are the target's own
    // box in the window.
    for (const char* place : {"Meant", "20,60,100,40"}) {
        CAPTURE(place);
        Player player;
        auto window = player.open<TestWindow>();
        auto overlay = player.open<FTEOverlayView>([&](auto& view) {
            view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{
                make<PrototypeVO>(Value::Map{{"cutoutCoordinates", place}, {"arrowCoordinates", "0"}})});
            view.view = window;
        });
        // Expects the hole to lie exactly on the target in stage coordinates, then clicks both
        // buttons.
        auto tryBoth = [&] {
            player.pass(600);
            CHECK(overlay->hole() == window->target->bounds(&stage()));
            const int before = window->done;
            // The other button comes first, so that a wrong click can't be hidden. If both got
            // through with the counter at 1, it would go to -1 and then to 0, not to the expected
            // 2.
            for (auto& button : {window->other, window->target}) player.click(button->bounds(&stage()).center());
            CHECK(window->done == before + 1);
        };
        tryBoth();
        player.window.resize(500, 400);
        tryBoth();
        // Only a name can follow a control that moves within its window, so the case with fixed
        // numbers ends after the resize.
        if (*place != 'M') continue;
        window->target->move(250, 120);
        tryBoth();
        window->target->setVisible(false);
        player.pass(100);
        CHECK(!overlay->hole());
    }
}

TEST_CASE("training: while the control that it points at is missing, everything takes clicks after some seconds") {
    Player player;
    // The step's uiID refers to this name, which lets the overlay find a window that is opened
    // later in place of a destroyed one.
    ViewController::instance().name<TestWindow>("Test");
    auto window = player.open<TestWindow>();
    player.open<FTEOverlayView>([&](auto& view) {
        view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{make<PrototypeVO>(
            Value::Map{{"uiID", "Test"}, {"cutoutCoordinates", "Meant"}, {"arrowCoordinates", "0"}})});
        view.view = window;
    });
    // Resets the counter first, so each answer stands for itself, and accepts -1 as well as 1. The
    // window is captured by reference, so after the reassignment below this asks the new window.
    auto takesClicks = [&](auto& button) {
        window->done = 0;
        player.click(button->bounds(&stage()).center());
        return window->done != 0;
    };
    // A long wait with the target in view must not open anything, as the time counts only while
    // the target is missing.
    player.pass(10000);
    CHECK(!takesClicks(window->other));
    window->target->setVisible(false);
    // The limit lies between these two checks: after 3 seconds the other button is still blocked,
    // after 6 it takes clicks.
    player.pass(3000);
    CHECK(!takesClicks(window->other));
    player.pass(3000);
    CHECK(takesClicks(window->other));
    window->destroy();
    player.pass(3000);
    // With the target back, the restriction holds again at once, although everything was open
    // before.
    window = player.open<TestWindow>();
    CHECK(!takesClicks(window->other));
    CHECK(takesClicks(window->target));
    window->target->setVisible(false);
    player.pass(6000);
    // This window has a button of the same name, but the last check reads the counter of the first
    // window, so the click must reach that one.
    player.open<TestWindow>();  // covers the first one
    window->target->setVisible(true);
    player.pass(2000);
    CHECK(takesClicks(window->target));
}

TEST_CASE("training: an anchor doesn't hold a player who has nothing to click there") {
    constexpr int RECALL = 16;
    // The numbers are the steps at which the training must arrive. The rounds build on each other:
    // the first goes from 16 to 18, and the second starts from there and goes to 27.
    const std::pair<const char*, int> ways[] = {{"FTE_VUR_Upgrade_Shipyard_Begin", 18},  // there was no menu to click
                                                {"FTE_VUR_Upgrade_Shipyard", 27}};       // there was no base
    Governor player;
    application->STATE = StateEvent::GAME_SECTOR;
    auto& training = startTraining(player.context, "FTE_VUR_Dock");
    player.context.events.map<FTEEvent, FTECommand>(FTEEvent::FTE_STEP);
    while (training.step() < RECALL) training.nextStep();
    for (auto& [mission, next] : ways) {
        const int step = training.step();
        startTraining(player.context, mission);
        // The call itself must leave the step as it is; the change comes only within the 7 seconds
        // that follow.
        training.checkMissionRequired(*player.context.get<MissionModel>().currentMission());
        CHECK(training.step() == step);
        player.pass(7000);
        CHECK(training.step() == next);
        CHECK(!ViewController::instance().getView<ContextMenu>());
    }
    // The state is global and would otherwise leak into later tests. A failed CHECK doesn't end a
    // test, so this line is reached even then.
    application->STATE.clear();
}

TEST_CASE("training: if an object's menu or window is missing, it asks again for a click on the object") {
    // In each case the window of "step" gets lost and the training must return to "asks". That is
    // mostly the step before, but from 25 it goes back two, to 23.
    const struct {
        const char *mission, *place;
        int step, asks;
    } cases[] = {{"FTE_VUR_Dock", StateEvent::GAME_SECTOR, 16, 15},
                 {"FTE_VUR_Upgrade_Shipyard_Begin", StateEvent::GAME_SECTOR, 19, 18},
                 {"FTE_VUR_Upgrade_Shipyard_Begin", StateEvent::GAME_STARBASE, 24, 23},
                 {"FTE_VUR_Upgrade_Shipyard_Begin", StateEvent::GAME_STARBASE, 25, 23}};
    for (auto& [mission, place, step, asks] : cases) {
        CAPTURE(step);
        Governor player;
        application->STATE = place;
        auto& training = startTraining(player.context, mission);
        while (training.step() < step - 1) training.nextStep();
        // Mapped only now, one step short of the tested one, so the command doesn't run for the
        // steps passed on the way. For case 16 the loop stops at 15, and the nextStep() below is
        // the first that it handles.
        player.context.events.map<FTEEvent, FTECommand>(FTEEvent::FTE_STEP);
        player.lookAt(player.prototypes().getBuildingPrototypeByClassAndLevel("ConstructionBay", 2));
        training.nextStep();
        // Destroys the window that the overlay points at, not the overlay. After 3 seconds the
        // step must still wait, and after 7 it must have gone back.
        ViewController::instance().getView<FTEOverlayView>()->view->destroy();
        player.pass(3000);
        CHECK(training.step() == step);
        player.pass(4000);
        CHECK(training.step() == asks);
        application->STATE.clear();
    }
}

TEST_CASE("training: a button that overlaps the control it points at gets no click") {
    Player player;
    auto window = player.open<TestWindow>();
    auto overlay = player.open<FTEOverlayView>([&](auto& view) {
        view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{
            make<PrototypeVO>(Value::Map{{"cutoutCoordinates", "Meant"}, {"arrowCoordinates", "0"}})});
        view.view = window;
    });
    // The circle reaches from x 50 to 90 within the window, so the target itself doesn't answer
    // near its right edge. A counter of 0 then shows that neither button got the click.
    auto shape = make<Container>();  // a round area, which leaves the corners free
    shape->drawing().fill(0).circle(50, 20, 20);
    window->target->setHitArea(shape);
    // The other button now starts at x 105 and covers the last 15 units of the target's box. The
    // click 5 units from the hole's right edge falls at x 115, where both boxes overlap.
    window->other->move(105, 60);
    player.pass(100);
    const Rectangle hole = *overlay->hole();
    player.click(Point{hole.right() - 5, hole.center().y});
    CHECK(window->done == 0);
    player.click(hole.center());
    CHECK(window->done == 1);
}

TEST_CASE("training: hidden panels come back when it points at one of them") {
    struct Panel : TestWindow {
        ViewEnum type() const override { return ViewEnum::UI; }
        bool screenshotBlocker() const override { return true; }
    };
    Player player;
    auto panel = player.open<Panel>();
    auto hide = [&] { player.press(SDLK_BACKSLASH, KMOD_LCTRL); };
    hide();
    // Opens a new overlay for the given view, clicks on the panel's target and removes the
    // overlay, so that the next call starts without one. The counter isn't reset, so the results
    // add up over the calls.
    auto press = [&](const std::shared_ptr<View>& shown, const std::function<void()>& meanwhile = {}) {
        player.open<FTEOverlayView>([&](auto& view) {
            view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{
                make<PrototypeVO>(Value::Map{{"cutoutCoordinates", "Meant"}, {"arrowCoordinates", "0"}})});
            view.view = shown;
        });
        // Calling an empty std::function would throw, hence the test.
        if (meanwhile) meanwhile();
        player.pass(50);
        player.click(panel->target->bounds(&stage()).center());
        ViewController::instance().getView<FTEOverlayView>()->destroy();
        return panel->done;
    };
    // Without a view to point at, the panel stays hidden and the click is lost. With it, the panel
    // comes back, even if the keys are pressed while the overlay is already open.
    CHECK(press(nullptr) == 0);
    CHECK(press(panel) == 1);
    CHECK(press(panel, hide) == 2);
}

TEST_CASE("training: a panel of which it knows nothing appears at its end") {
    struct NewPanel : HudView<IUIPresenter> {
        void init() override {
            pin([](double, double, double) { return Point{}; });
        }
    };
    Player player;
    player.context.events.map<FTEEvent, FTECommand>(FTEEvent::FTE_COMPLETE);
    auto& training = startTraining(player.context, "FTE_VUR_Intro");
    auto panel = player.open<NewPanel>();
    while (!training.complete()) {
        // Checked before each step, the first included, so a panel that shows up too early is
        // noticed at the step where it happens.
        CHECK(!panel->visible());
        training.nextStep();
    }
    CHECK(panel->visible());
}

TEST_CASE("training: a click on the mission button completes the last step") {
    Player player;
    auto& training = startTraining(player.context, "FTE_VUR_Reward");
    const auto steps = PrototypeModel::instance().getFTEStepsByPlatform("Browser");
    // Found by its text key and not by its position, so the test doesn't depend on the number of
    // steps.
    auto last =
        std::ranges::find(steps, "FTE.GoodLuck", [](auto& step) { return step->getValue("dialogString").text(); });
    auto bridge = player.open<BridgeView>();
    bridge->setVisible(true);
    player.open<FTEOverlayView>([&](auto& view) {
        view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{*last});
        view.view = bridge;
    });
    // The training itself isn't moved to the last step; only the overlay shows it. So the check is
    // relative: one click, one step further.
    const int step = training.step();
    player.click("MISSION");
    CHECK(training.step() == step + 1);
}

TEST_CASE("training: the requested click counts even while its window moves after a resize") {
    Player player;
    auto& training = startTraining(player.context, "FTE_VUR_Intro");
    auto window = player.open<TestWindow>();
    player.open<FTEOverlayView>([&](auto& view) {
        view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{
            make<PrototypeVO>(Value::Map{{"cutoutCoordinates", "Meant"}, {"arrowCoordinates", "0"}})});
        view.view = window;
    });
    const int step = training.step();
    player.window.resize(500, 400);
    // Shorter than the 600 that other tests wait for windows to settle, so the click comes during
    // the movement. The target's place is read only afterwards, right before the click.
    player.pass(250);
    player.click(window->target->bounds(&stage()).center());
    CHECK(window->done == 1);
    CHECK(training.step() == step + 1);
}

// Doctest runs the body anew for each SUBCASE, so the ways to leave don't influence each other.
// The request to the server is the proof that the training was ended.
TEST_CASE("training: it ends at once by PLAY NOW, but only after a question by the cross and by END TRAINING") {
    auto skips = [](Governor& player) { return player.next<StarbaseSkipTrainingRequest>() != nullptr; };
    // Leaves twice: the first time CANCEL must prevent the request, the second time the
    // confirmation must send it. The waits let the question open and close between the clicks.
    auto answer = [&](Governor& player, const std::function<void()>& leave) {
        leave();
        player.pass(600);
        player.click("CANCEL");
        player.pass(600);
        CHECK(!skips(player));
        leave();
        player.pass(600);
        player.click("END TRAINING");
        CHECK(skips(player));
    };
    SUBCASE("in the first window") {
        Governor player;
        startTraining(player.context, "FTE_VUR_Intro");
        auto tips = player.open<FTETipView>();
        answer(player, [&] {
            // The cross has no text to search for, so its place is derived: 25 units left of the
            // window's right edge and 16 below the position of the title.
            player.click(Point{tips->bounds(&stage()).right() - 25, player.find("WELCOME, CAPTAIN")->y + 16});
        });
    }
    SUBCASE("PLAY NOW") {
        Governor player;
        startTraining(player.context, "FTE_VUR_Intro");
        player.open<FTETipView>();
        // No time passes between this click and the check, so a question in between would make it
        // fail.
        player.click("PLAY NOW");
        CHECK(skips(player));
    }
    SUBCASE("while the guide speaks, and only one place in the world takes clicks") {
        Governor player;
        auto& training = startTraining(player.context, "FTE_VUR_Dock");
        player.open<FTEOverlayView>([](auto& view) {
            view.step = make<FTEStepVO>(std::vector<PrototypeVOPtr>{
                make<PrototypeVO>(Value::Map{{"cutoutCoordinates", ""}, {"arrowCoordinates", "0"}})});
            // The hole comes from a function here and not from a control, as for a place in the
            // world. The buttons of the dialogue lie outside of it and must still work.
            view.place = [] { return Rectangle{100, 100, 50, 50}; };
        });
        player.open<FTEDialogueView>([](auto& view) {
            view.tell(make<MissionInfoVO>(), "");
            view.setNextButtonEnabled(true);
        });
        const int step = training.step();
        answer(player, [&] { player.click("END TRAINING"); });
        // Clicks on the way out must not count as the click that the step asks for.
        CHECK(training.step() == step);
    }
}

TEST_CASE("training: a missed first battle can still be joined, or is skipped if it has ended") {
    // The values are step numbers: JOINS is 4 and WAY is 5.
    enum { CALLED = 3, JOINS, WAY, LEARNS = 9 };
    const struct {
        int step;
        bool arrives, goesOn;  // the player arrives in the sector again; the fleet still fights
    } cases[] = {
        {CALLED, false, false}, {JOINS, false, false}, {WAY, true, false}, {WAY, true, true}, {LEARNS, true, true}};
    for (auto& [step, arrives, goesOn] : cases) {
        CAPTURE(step);
        CAPTURE(goesOn);
        Governor player;
        application->STATE = StateEvent::GAME_SECTOR;
        auto& training = startTraining(player.context, "FTE_VUR_Starting_Mission");
        while (training.step() < step) training.nextStep();
        player.context.events.map<FTEEvent, FTECommand>(FTEEvent::FTE_STEP);
        auto fleet = player.fleets().fleets()[0];
        // Without an arrival the fleet still counts as fighting, so the end is learned from the
        // alert alone. With an arrival, goesOn decides: {WAY, true, false} gives false, {WAY,
        // true, true} gives true.
        fleet->inBattle = !arrives || goesOn;
        StarbaseBattleAlertResponse over;
        arrives ? training.setReady() : player.context.get<GameController>().starbaseBattleAlert(over);
        player.pass(100);
        auto told = player.next<StarbaseMissionStepRequest>();
        // If the fight goes on, nothing is sent and the training returns to step 3, as from 5 or
        // 9. If it has ended, the server is told and the step becomes 2.
        CHECK((told != nullptr) == !goesOn);
        CHECK(training.step() == (goesOn ? CALLED : CALLED - 1));
        application->STATE.clear();
    }
}

TEST_CASE("training windows: texts fit in every language, and a double click acts once") {
    // Builds the dialogue anew at each opening, so the longest line is chosen in the language that
    // is current then.
    auto speak = [] {
        auto info = make<MissionInfoVO>();
        info->addDialog(longestLine());
        info->addTitle("Zido", 0xFFB128);
        info->addImages("", "", "ZIDO_Smile.png");
        info->currentProgress = 65;
        info->progressRequired = 66;
        return showView<FTEDialogueView>([&](auto& view) {
            view.tell(info, "");
            view.setNextButtonEnabled(true);
        });
    };
    // The third function takes the latest context because lookThrough() creates a player per
    // language, which isn't known here. It comes last, as the mission it starts stays in that
    // player's context and would affect the windows opened after it.
    lookThrough({[] { return showView<FTETipView>(); }, speak,
                 [=] {
                     // From this mission on, the training can be skipped.
                     startTraining(Context::latest(), "FTE_VUR_Dock");
                     return speak();
                 }});
}
