#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IMissionPresenter.h"

class AccordianComponent;
class MissionInfoVO;

// The missions of the story that the player has reached, and the simulations (instanced missions), which the player
// starts by their number.
class CaptainsLogView : public PresentedView<IMissionPresenter> {
private:
    void init() override;
    void select(const std::string& group, int chapter);
    int missionsIn(int chapter) const;
    void turn(int mission);  // shows another mission of the chapter
    void refresh();
    void showMission();
    void showObjectives(MissionInfoVO& info, const MissionVO* running);  // `running` is null if the mission is complete
    void showLines(const std::vector<std::shared_ptr<MissionInfoVO>>& spoken);
    void showRewards(const MissionInfoVO& info);
    void showSimulation();
    void startSimulation();
    void goToMission(const MissionVO& shown);
    void onNumber();

    std::string _group;
    int _chapter = 0, _mission = 1, _lastMission = 1;
    std::shared_ptr<AccordianComponent> _list;
    std::shared_ptr<Widget> _page;
    std::shared_ptr<InputField> _number;
    std::shared_ptr<BitmapButton> _start;  // null while a simulation is running
};
