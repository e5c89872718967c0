#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IAttackAlertPresenter.h"

// Tells the player that one of his fleets or his base is in a battle. Closes when the battle has ended.
class AttackAlert : public PresentedView<IAttackAlertPresenter> {
public:
    std::string battleServerAddress;
    std::string fleetID;  // id of the player's fleet in the battle; empty if his base is attacked
    Action joined;        // called when the player joins the battle
    Action afterwards;    // called when the alert closes, unless the player joins the battle

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
    void onClose() override;
    void onDefend();
    void closed() override;
};
