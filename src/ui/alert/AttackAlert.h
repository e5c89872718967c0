#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IAttackAlertPresenter.h"

// One of the player's fleets, or his base, is being fought. It closes when the battle is over.
class AttackAlert : public PresentedView<IAttackAlertPresenter> {
public:
    std::string battleServerAddress;
    std::string fleetID;  // none: his base
    Action afterwards;    // unless he goes there

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
    void onClose() override;
    void onDefend();
    void onUpdate();
    void closed() override;
};
