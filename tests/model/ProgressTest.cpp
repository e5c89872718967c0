/*
 * Checks the captain's progress: his level, his story missions, and the blueprints whose parts he
 * collects. Tests change the baseline or call a model directly, then look at the model's state and
 * at the signals and toasts that an Ear has noted. The blueprint tests are mostly about when a
 * notice appears and when it is over, which depends on the parts known before and on where the new
 * ones were found. The cases without a fixture need no tables, since they use single objects.
 */
#include <doctest/doctest.h>

#include <limits>

#include "Application.h"
#include "controller/transaction/TransactionController.h"
#include "enum/PlayerUpdateEnum.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "model/battle/BattleModel.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "tests/model/Captain.h"

namespace {

// Writes down what the models report. Level changes are kept as "before after", other kinds of
// player updates are ignored, and of the toasts it keeps the texts and the last one's test for
// being over.
struct Ear : Object {
    std::vector<std::string> toasts;
    std::function<bool()> ended;
    std::vector<std::string> levels;
    int missions = 0;
    void onPlayer(PlayerUpdateEnum kind, const std::string& before, const std::string& after) {
        if (kind == PlayerUpdateEnum::TYPE_LEVEL) levels.push_back(before + " " + after);
    }
    void onToast(ToastEvent& toast) {
        toasts.push_back(toast.nextString());
        ended = toast.ended;  // of the last toast
    }
    void onMission() { ++missions; }
};

}  // namespace

TEST_CASE_FIXTURE(Captain, "player level: follows from the experience, and each change is reported") {
    auto least = [&](const char* level) { return prototypes().getConstantPrototypeValueByName(level).integer(); };
    int second = least("playerLevelMinExperience002");
    auto ear = make<Ear>();
    currentUser().onPlayerUpdate.add(on<&Ear::onPlayer>(ear.get()));
    // The limit itself already belongs to the next level: one point less is still level 1, and one
    // point more changes nothing. Four values thus give two reports.
    for (int experience : {second - 1, second, second + 1, least("playerLevelMinExperience003")})
        currentUser().setXP(experience);
    CHECK(ear->levels == std::vector<std::string>{"1 2", "2 3"});

    PlayerVO met;  // another player, as in a sector
    met.xp = second;
    // The level is worked out from this player's own experience, so it needs no signal or current
    // user.
    CHECK(met.level() == 2);
}

TEST_CASE_FIXTURE(Captain, "missions: the newest story mission is the current one") {
    // The returned record may still be changed before apply(), and it stays valid when more
    // missions are added, as the vector holds pointers.
    auto mission = [&](const char* id, const char* prototype) -> MissionData& {
        baseline.missions.push_back(make<MissionData>());
        baseline.missions.back()->id = id;
        baseline.missions.back()->missionPrototype = prototype;
        return *baseline.missions.back();
    };
    auto& missions = context.get<MissionModel>();
    auto ear = make<Ear>();
    missions.addListenerToUpdateMission(on<&Ear::onMission>(ear.get()));
    missions.missionComplete();  // there is no mission yet
    mission("m1", "VUR_Ch1_M4").progress = 1;
    // No such mission is in the tables, so the model leaves this record out and keeps the others.
    mission("m2", "Nonsense");
    mission("m3", "VUR_Ch3_M2");
    apply();
    apply();
    CHECK(ear->missions == 2);
    CHECK(!missions.getMissionByID("m2"));
    // A reference to the model's own object, so the change made by missionComplete() below shows
    // in it.
    const MissionVO& current = *missions.currentMission();
    CHECK(current.id == "m3");
    CHECK(current.chapter() == 3);
    CHECK(current.mission() == 2);
    CHECK(!current.complete());
    missions.missionComplete();
    CHECK(current.complete());
    missions.missionRewardAccepted(*missions.currentMission(), true);
    CHECK(ear->missions == 3);

    currentUser().setFaction("Zavovovudiv");
    // The player's faction selects the story: the same chapter and number would mean another
    // mission for another faction. A chapter that doesn't exist gives null.
    CHECK(missions.getStoryMission(1, 1)->name() == "SOV_Ch1_M1");
    CHECK(!missions.getStoryMission(99, 1));
}

TEST_CASE("missions: chapter and number come from the mission's key") {
    struct {
        const char* key;
        // A negative number counts as 1, while keys without a chapter and a mission number give 0
        // for both.
        int chapter;
        int mission;
    } cases[] = {{"ROZ_Ch2_M4", 2, 4}, {"SOV_Ch1_M-4", 1, 1}, {"FTE_1", 0, 0}, {"Odd", 0, 0}, {"A_B_", 0, 0}};
    // The last member is bound as number, because the loop needs the name mission for its object.
    for (auto& [key, chapter, number] : cases) {
        CAPTURE(key);
        MissionVO mission;
        mission.setPrototype(make<PrototypeVO>(Value::Map{{"key", key}}));
        CHECK(mission.chapter() == chapter);
        CHECK(mission.mission() == number);
    }
}

TEST_CASE_FIXTURE(Captain, "blueprints: a notice tells of new parts") {
    auto ear = make<Ear>();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::onToast>(ear.get()));
    auto data = make<BlueprintData>();
    data->id = "b1";
    data->blueprintPrototype = "Tech_ParticleBlaster_Rare";
    int parts = prototypes().getBlueprintPrototype(data->blueprintPrototype)->getValue("parts").integer();
    baseline.blueprints = {data};
    // Changes the record that the baseline already holds, sends it as an update, and returns how
    // many toasts have come since the last call. The exchange empties the list, so each call
    // counts afresh.
    auto update = [&](int completed, int banked) {
        data->partsCollected = completed;
        data->partsCollectedBank = banked;
        baseline.update = true;
        apply();
        return std::exchange(ear->toasts, {}).size();
    };
    apply();
    // Parts that come with the first full baseline are no news, so there is no notice.
    CHECK(ear->toasts.empty());
    CHECK(update(0, std::numeric_limits<int>::min()) == 1);  // a senseless number does no harm
    CHECK(update(0, 3) == 1);
    CHECK(update(0, 3) == 0);
    // The two counts differ on purpose: partsRemaining() goes by the banked parts and is 0, while
    // complete() goes by the collected ones, of which one is missing.
    CHECK(update(parts - 1, parts) == 1);
    auto& blueprints = context.get<BlueprintModel>();
    CHECK(blueprints.getBlueprintByID("b1")->partsRemaining() == 0);
    CHECK(!blueprints.getBlueprintByID("b1")->complete());
    // Makes the model forget the blueprint, so that the next record brings its first parts again.
    // The cases below all begin this way.
    blueprints.removeBlueprintByName(data->blueprintPrototype);
    CHECK(update(1, 2) == 1);  // from an award or a mission
    blueprints.removeBlueprintByName(data->blueprintPrototype);
    blueprints.announceFirstPart(data->blueprintPrototype);  // a crate's or scan's result comes before the record
    // The count includes a toast from the announcement itself, so 1 means that announcement and
    // record together gave a single notice.
    CHECK(update(1, 1) == 1);
    blueprints.removeBlueprintByName(data->blueprintPrototype);
    application->STATE = StateEvent::GAME_BATTLE;
    context.get<BattleModel>().isReplay = true;  // its report doesn't name what a fleet finds meanwhile
    CHECK(update(1, 1) == 1);
    context.get<BattleModel>().isReplay = false;
    // The first part stays silent because a window shows it, but the second is announced as usual.
    // As false comes last, the state of the battle doesn't outlast the loop.
    for (const bool inBattle : {true, false}) {
        // Found in battle, or by a scan: a window names the first parts.
        CAPTURE(inBattle);
        blueprints.removeBlueprintByName(data->blueprintPrototype);
        application->STATE = inBattle ? StateEvent::GAME_BATTLE : "";
        if (!inBattle) context.get<TransactionController>().starbasePurchaseDeepScan("battle", {});
        CHECK(update(1, 1) == 0);
        CHECK(update(2, 2) == 1);
    }
    blueprints.removeBlueprintByName(data->blueprintPrototype);
    // All parts at once give one notice, not one for each part.
    CHECK(update(parts, parts) == 1);
    CHECK(blueprints.getBlueprintByName(data->blueprintPrototype)->complete());

    baseline.blueprints.clear();
    // An update may leave records out, so a missing blueprint is kept. After a full baseline, what
    // is missing is gone.
    CHECK(update(0, 0) == 0);
    CHECK(blueprints.getBlueprintByID("b1"));
    baseline.update = false;  // a full baseline: the blueprint was exchanged while the connection was lost
    apply();
    CHECK(!blueprints.getBlueprintByID("b1"));
}

TEST_CASE_FIXTURE(Captain, "blueprints: a waiting notice ends if its part is exchanged, or if further parts come") {
    auto ear = make<Ear>();
    context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::onToast>(ear.get()));
    auto& blueprints = context.get<BlueprintModel>();
    BlueprintData data;
    data.blueprintPrototype = "Tech_ParticleBlaster_Rare";
    // Bypasses the baseline and gives the model one record, with both counts equal.
    auto import = [&](int parts) {
        data.partsCollected = data.partsCollectedBank = parts;
        blueprints.importPlayerBlueprints(data);
    };
    import(1);
    import(2);
    // Copied, because the next toast replaces ear->ended and the test must still ask about this
    // one.
    auto second = ear->ended;
    import(2);  // as after each login
    // The same number of parts again leaves the waiting notice as it is.
    CHECK_FALSE(second());
    import(3);
    // The notice for 3 parts takes the place of the one for 2, so the old one is over and the new
    // one still waits.
    CHECK(second());
    CHECK_FALSE(ear->ended());
    blueprints.removeBlueprintByName(data.blueprintPrototype);  // the player has ordered another scan
    CHECK(ear->ended());
    import(2);
    // A record with parts that arrives after the removal doesn't bring the notice back.
    CHECK(ear->ended());
}

TEST_CASE("mission dialogue: each call returns the next page") {
    MissionInfoVO info;
    info.addDialog("one");
    info.addDialog("two");
    info.addImages("s1", "m1", "l1");
    info.addImages("s2", "m2", "l2");
    info.addTitle("Custodian", 0xFFB128);
    info.addTitle("Admiral");
    // The title without a color counts here, and not the color of the title before it.
    CHECK(info.titleColor() == 0xFFFFFF);
    CHECK(info.dialog() == "one");
    CHECK(info.dialog() == "two");
    CHECK(!info.hasDialog());
    // Past the last page the text is empty, so hasDialog() should be asked first to tell an end
    // from an empty page.
    CHECK(info.dialog() == "");
    // The three sizes share one position: each call takes its size from the next set, whichever
    // size was asked for before. The third call finds no third set and returns an empty name.
    CHECK(info.largeImage() == "l1");
    CHECK(info.smallImage() == "s2");
    CHECK(info.mediumImage() == "");
}
