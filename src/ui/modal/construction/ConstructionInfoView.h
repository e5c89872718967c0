#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IConstructionPresenter.h"

// Tells of a building or a research: what it can do, what it takes and what it costs. It is ordered here.
class ConstructionInfoView : public PresentedView<IConstructionPresenter> {
public:
    // A record of the game's data, or one of the player's buildings. The action follows an order.
    void setup(PrototypePtr item, Action ordered = {});

private:
    // What can be done about it.
    struct Plan {
        const char* heading;
        std::string order;    // TransactionEvent; empty: nothing
        PrototypePtr shown;   // whose figures
        PrototypePtr beside;  // what they are compared with
        std::string count;    // behind the name
    };

    void init() override;
    void refresh();
    void build();
    Plan planBuilding();
    Plan planResearch() const;
    void addInformation(const Plan& plan);
    void addRequirements(const RequirementVO& requirements);
    void addPurchase(const std::string& type, const RequirementVO& requirements);
    void addBlueprint(const std::shared_ptr<BlueprintVO>& blueprint);

    bool isResearch() const;
    std::shared_ptr<BuildingVO> building() const;  // none: it is a record
    RequirementVO requirements(const std::string& type) const;
    TransactionPtr busyWith() const;
    bool offerSpeedUp();
    void recycle();
    void follow(const std::string& name);
    void finish();

    PrototypePtr _item;
    Action _ordered;
};
