#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IConstructionPresenter.h"

class ActionComponent;
class ResourceComponent;

// Tells of a building or a research: what it can do, what it takes and what it costs. It is ordered here.
class ConstructionInfoView : public PresentedView<IConstructionPresenter> {
public:
    // A record of the game's data, or one of the player's buildings. The action follows an order.
    void setup(PrototypePtr item, Action ordered = {});

private:
    // What can be done about it.
    struct Plan {
        PrototypePtr item = {};  // none: it has gone
        std::string heading = "CodeString.ConstructionItem.Details";
        std::string order = {};                              // TransactionEvent; empty: nothing
        PrototypePtr shown = {};                             // whose figures
        PrototypePtr beside = {};                            // what they are compared with
        std::string count = {};                              // behind the name
        std::shared_ptr<const BlueprintVO> unfinished = {};  // its parts are found, or bought for palladium

        bool operator==(const Plan&) const = default;
        bool isForSame(const Plan& other) const {  // thing, and would do the same with it
            return item == other.item && order == other.order && shown == other.shown && unfinished == other.unfinished;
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
    void addRequirements(const RequirementVO& requirements);
    void addPurchase();
    void addBlueprint();
    void showPrice();

    bool isResearch() const;
    std::shared_ptr<BuildingVO> building() const;  // none: it is a record
    RequirementVO requirements(const std::string& type) const;
    TransactionPtr busyWith() const;
    bool offerSpeedUp();
    bool isWorkedOn(const BuildingVO& building) const;
    void recycle();
    void follow(const std::string& name);
    void finish();

    PrototypePtr _item;
    Action _ordered;
    Plan _plan;  // that is shown
    std::shared_ptr<ResourceComponent> _costs;
    std::shared_ptr<ActionComponent> _purchase;
};
