#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IConstructionPresenter.h"

class ActionComponent;
class ResourceComponent;

// A building or a research: its stats, requirements and costs, and the buttons that order it.
class ConstructionInfoView : public PresentedView<IConstructionPresenter> {
public:
    // `item` is a record of the game's data, or one of the player's buildings. `ordered` is called after each order,
    // also for recycling.
    void setup(PrototypePtr item, Action ordered = {});

private:
    // What the window shows and offers for the item.
    struct Plan {
        PrototypePtr item = {};  // null if the building no longer exists
        std::string heading = "CodeString.ConstructionItem.Details";
        std::string order = {};          // TransactionEvent; empty if nothing can be ordered
        PrototypePtr shown = {};         // the record whose stats are shown
        PrototypePtr comparedWith = {};  // the record with which the stats of `shown` are compared; null for none
        std::string count = {};          // text after the name: " 2/4"
        TransactionPtr job = {};         // the work that is making the item; null for none
        // a blueprint that has to be completed first; null for none
        std::shared_ptr<const BlueprintVO> unfinished = {};

        bool operator==(const Plan&) const = default;
        bool isForSame(const Plan& other) const {  // whether both plans offer the same order for the same item
            return item == other.item && order == other.order && shown == other.shown && job == other.job &&
                   unfinished == other.unfinished;
        }
    };

    void init() override;
    void refresh();
    void onResources();
    void build();
    Plan plan() const { return isResearch() ? planResearch() : planBuilding(); }
    Plan planBuilding() const;
    Plan planResearch() const;
    void addInformation(const Plan& plan);
    std::string hint() const;
    void addRequirements(const RequirementVO& requirements);
    void addPurchase();
    void addProgress();
    void addBlueprint();
    void showPrice();

    bool isResearch() const;
    std::shared_ptr<BuildingVO> building() const;  // null if the window shows a new building or research
    RequirementVO requirements(const std::string& type) const;
    TransactionPtr busyWith() const;
    bool offerSpeedUp();
    bool canRecycle(const BuildingVO& building) const;
    void recycle();
    void openRequirement(const std::string& name);
    void finish();

    PrototypePtr _item;
    Action _ordered;
    Plan _plan;  // the plan that the window shows
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _purchase;
};
