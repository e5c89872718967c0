#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IStarbasePresenter.h"

class ActionComponent;
class ActionInProgressComponent;
class ComponentSelection;
class ResourceComponent;
class StatBar;

// Changes the module of a turret or a shield generator, and follows the work at it.
class RefitBuildingView : public PresentedView<IStarbasePresenter> {
public:
    void setBuildingVO(std::shared_ptr<BuildingVO> building) { _building = std::move(building); }  // before it is shown

private:
    void init() override;
    void refresh();
    void chooseModule();
    void order(int purchaseType);
    std::shared_ptr<BuildingVO> refitted(const SlotModules& modules) const;
    TransactionPtr job() const;  // the refit that is under way here
    bool offerSpeedUp();

    std::shared_ptr<BuildingVO> _building;
    std::string _slot;
    SlotModules _choice;  // empty: nothing is changed; without module: the slot is to be emptied
    std::shared_ptr<ComponentSelection> _slotButton;
    std::shared_ptr<BitmapButton> _infoButton;
    std::vector<std::shared_ptr<StatBar>> _stats;
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _action;
    std::shared_ptr<ActionInProgressComponent> _progress;
};
