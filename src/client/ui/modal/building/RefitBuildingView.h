#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IStarbasePresenter.h"

class ActionComponent;
class ActionInProgressComponent;
class ComponentSelection;
class ResourceComponent;
class StatBar;

// Changes the module of a turret or a shield generator. While the refit is under way, shows its remaining time.
class RefitBuildingView : public PresentedView<IStarbasePresenter> {
public:
    // call it before the window is shown
    void setBuildingVO(std::shared_ptr<BuildingVO> building) { _building = std::move(building); }

private:
    void init() override;
    void onClose() override;
    void refresh();
    void chooseModule();
    void order(PurchaseTypeEnum purchaseType);
    std::shared_ptr<BuildingVO> refitted(const SlotModules& modules) const;
    TransactionPtr job() const;  // the refit of this building that is under way; null for none
    bool offerSpeedUp();

    std::shared_ptr<BuildingVO> _building;
    std::string _slot;
    // the chosen module by slot, null to empty the slot; an empty map if the player has chosen nothing
    SlotModules _choice;
    std::shared_ptr<ComponentSelection> _slotButton;
    std::shared_ptr<BitmapButton> _infoButton;
    std::vector<std::shared_ptr<StatBar>> _stats;
    std::shared_ptr<Label> _noChanges;  // shown in place of the costs
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _action;
    std::shared_ptr<ActionInProgressComponent> _progress;
};
