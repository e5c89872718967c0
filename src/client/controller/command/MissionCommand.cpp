#include "controller/command/MissionCommand.h"

#include "base/Context.h"
#include "controller/toast/ToastController.h"
#include "event/ToastEvent.h"
#include "ui/modal/mission/DialogueView.h"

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
    context.events.dispatch(toast);
    presenter->acceptMissionReward();
}
