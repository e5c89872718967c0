#pragma once
#include "pavrel/View.h"
#include "presenter/sector/ISectorPresenter.h"

class Entity;

// An attack would end the protection of the player's own base.
class DropBubbleView : public PresentedView<ISectorPresenter> {
public:
    std::shared_ptr<Entity> entity;  // the starbase that he wants to attack
    std::shared_ptr<Entity> fleet;   // with this one

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
};
