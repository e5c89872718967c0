/*
 * Turns a MissionEvent into a dialogue or, for SHOW_REWARDS, into a toast followed by the
 * acceptance of the reward. Either way the presenter supplies the mission's info, and without it
 * nothing happens.
 */
#include "controller/command/MissionCommand.h"

#include <algorithm>

#include "base/Context.h"
#include "controller/toast/ToastController.h"
#include "event/ToastEvent.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "ui/modal/mission/DialogueView.h"

// Servers pay palladium in place of a blueprint part to a player who has all parts for his faction.
static bool lacksBlueprintParts(const BlueprintModel& blueprints) {
    return std::ranges::any_of(PrototypeModel::instance().getResearchPrototypes(), [&](auto& research) {
        const std::string& name = research->getUnsafeValue("requiredBlueprint").text();
        const std::string& faction = research->getUnsafeValue("requiredFaction").text();
        const auto owned = blueprints.getBlueprintByName(name);
        // Parts are lacking when the blueprint isn't owned at all or still has parts remaining.
        // Research without a required blueprint doesn't count, and an empty faction means that the
        // blueprint suits players of any faction.
        return !name.empty() && (faction.empty() || faction == currentUser().faction) &&
               (!owned || owned->partsRemaining() > 0);
    });
}

void MissionCommand::execute(MissionEvent& event) {
    auto presenter = context.presenter<IMissionPresenter>();
    const bool rewards = event.type == MissionEvent::SHOW_REWARDS;
    auto info = presenter->getMissionInfo(rewards ? MissionEvent::MISSION_VICTORY : event.type);
    if (!info) return;
    if (!rewards) {
        if (event.type == MissionEvent::MISSION_GREETING)
            context.get<ToastController>().withdraw(ToastEnum::MISSION_NEW);
        showView<DialogueView>([&](auto& view) {
            view.info = info;
            view.state = event.type;
        });
        return;
    }
    ToastEvent toast(ToastEnum::MISSION_REWARD);
    toast.mission = info;
    // Settled before the toast goes out and before the reward is accepted, so the check sees the
    // blueprints as they were without this reward.
    info->blueprintReward = info->blueprintReward && lacksBlueprintParts(context.get<BlueprintModel>());
    context.events.dispatch(toast);
    presenter->acceptMissionReward();
}
