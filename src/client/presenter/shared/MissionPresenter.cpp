/*
 * Prepares what the mission windows show and carries out what the player chooses there. For a
 * stage of a mission, it looks up the lines of dialogue, their speakers, the objectives and the
 * reward, and gathers them in one MissionInfoVO. Accepting a mission, taking its reward and
 * starting its battle go through the transaction controller, while changes of screen are announced
 * as events.
 */
#include "presenter/shared/MissionPresenter.h"

#include <sstream>

#include "controller/ServerController.h"
#include "controller/transaction/TransactionController.h"
#include "event/MissionEvent.h"
#include "event/SectorEvent.h"
#include "event/TransitionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "service/language/Localization.h"
#include "service/server/outgoing/BattleRequests.h"

namespace {

// Adds the texts of the objectives, whose keys are separated by commas.
void addObjectives(MissionInfoVO& info, const std::string& keys) {
    // "a,b" gives two objectives and an empty string none. Keys without a record are skipped.
    // Blanks aren't trimmed, so one after a comma would become part of the key.
    std::istringstream objectives(keys);
    for (std::string key; std::getline(objectives, key, ',');)
        if (auto objective = PrototypeModel::instance().getMissionObjective(key))
            info.addObjective(Localization::getString(objective->getUnsafeValue("dialogString").text()));
}

}  // namespace

void MissionPresenter::inject(Context& context) {
    CastovarPresenter::inject(context);
    context.fill(_missionModel, _playerController, _serverController, _starbaseModel, _transactionController,
                 _travelController);
}

std::shared_ptr<MissionInfoVO> MissionPresenter::getMissionInfo(const std::string& type, int chapter, int mission,
                                                                bool greetingOnly) const {
    // Steps of the progress shown, out of DONE: a mission that is NEARLY_DONE shows 2 of 3.
    enum { BEGUN = 0, NEARLY_DONE = 2, DONE = 3 };
    // A negative chapter or mission stands for the current mission.
    auto story = chapter < 0 || mission < 0 ? currentMission() : getStoryMission(chapter, mission);
    if (!story) return nullptr;
    auto info = make<MissionInfoVO>();
    info->missionID = story->id;
    info->progressRequired = DONE;
    // The type only selects the dialogue and the progress. Any other type still gets the
    // objectives and rewards below, but no lines.
    if (type == MissionEvent::MISSION_GREETING) {
        addLine(*info, story->greetingDialogue());
        addLine(*info, story->briefingDialogue());
        // The situation follows at once only if the mission stays out of space and the caller
        // wants more than the greeting. Otherwise it is left to MISSION_SITUATIONAL.
        if (!greetingOnly && !story->leadsIntoSpace()) addLine(*info, story->situationDialogue());
    } else if (type == MissionEvent::MISSION_SITUATIONAL) {
        addLine(*info, story->situationDialogue());
        // For a mission that leads into space, this dialogue already counts as 2 of 3 steps; for
        // others it is the start, 0 of 3.
        info->currentProgress = story->leadsIntoSpace() ? NEARLY_DONE : BEGUN;
    } else if (type == MissionEvent::MISSION_FAILED) {
        addLine(*info, story->failDialogue());
        info->currentProgress = NEARLY_DONE;
    } else if (type == MissionEvent::MISSION_VICTORY) {
        addLine(*info, story->victoryDialogue());
        info->currentProgress = DONE;
    }
    addObjectives(*info, story->objectives());
    info->reward = story->reward();
    info->palladiumCurrencyReward = unsigned(story->palladiumCurrencyReward());
    info->blueprintReward = story->blueprintReward();
    return info;
}

// Adds a line of dialogue with its speaker. Speakers' names contain blanks, the keys of their records don't.
void MissionPresenter::addLine(MissionInfoVO& info, const std::string& dialogue) {
    constexpr unsigned GOLD = 0xFFB128;
    const PrototypeModel& prototypes = PrototypeModel::instance();
    auto dialog = prototypes.getDialogPrototypeByName(dialogue);
    // Leaves before anything is added, so a missing record leaves no title or images without a
    // text.
    if (!dialog) return;
    info.addDialog(Localization::getStringWithTokens(dialog->getUnsafeValue("dialogString").text(),
                                                     {{"[[String.PlayerName]]", currentUser().name}}));
    const std::string& speaker = dialog->getUnsafeValue("speaker").text();
    std::string name = speaker;
    // "Ann Lee" is looked up as "AnnLee". `speaker` keeps its blanks for the title below.
    std::erase(name, ' ');
    auto character = prototypes.getNPCPrototypeByName(name);
    auto asset = character ? AssetModel::instance().getEntityData(character->getUnsafeValue("race").text()) : nullptr;
    // A speaker without a record or asset is shown by his raw name, as in "!!Ann Lee!!".
    info.addTitle(asset ? asset->visibleName : "!!" + speaker + "!!", GOLD);
    if (asset)
        info.addImages(asset->iconImage, asset->mediumImage, asset->largeImage);
    else
        info.addImages("", "", "");
}

void MissionPresenter::acceptMission() {
    if (auto mission = currentMission()) _transactionController->missionAccept(mission);
}

void MissionPresenter::showReward() {
    _events->dispatch(MissionEvent(MissionEvent::SHOW_REWARDS));
}

void MissionPresenter::acceptMissionReward() {
    auto mission = currentMission();
    if (!mission) return;
    _transactionController->missionAcceptRewards(mission);
}

void MissionPresenter::showSector() {
    // Without a home base there is no sector to go to, and nothing happens.
    if (auto home = _starbaseModel->homeBase())
        _events->dispatch(SectorEvent(SectorEvent::CHANGE_SECTOR, home->sectorID()));
}

void MissionPresenter::unpauseBattle() {
    _serverController->send(BattlePauseRequest());
}

// Starts a mission's battle. The loading screen waits until the server sends the battle's address.
void MissionPresenter::startInstancedMission(const std::string& id) {
    _transactionController->instancedMissionStart(id);
    _events->dispatch(TransitionEvent(TransitionEvent::TRANSITION_BEGIN));
}

bool MissionPresenter::isInstancedMissionOn() const {
    auto home = _starbaseModel->homeBase();
    // The address is empty as long as there is no battle to join, so it serves as the flag.
    return home && !home->instancedMissionAddress.empty();
}
