#pragma once
#include "pavrel/View.h"
#include "presenter/sector/ISectorPresenter.h"

class Entity;

// Warns the player that an attack would end the protection of his own base.
class DropBubbleView : public PresentedView<ISectorPresenter> {
public:
    std::shared_ptr<Entity> entity;  // the starbase that the player wants to attack
    std::shared_ptr<Entity> fleet;   // the attacking fleet

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }

private:
    void init() override;
};
