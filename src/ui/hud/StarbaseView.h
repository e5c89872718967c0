#pragma once
#include "presenter/starbase/IStarbasePresenter.h"
#include "ui/hud/Hud.h"

// What can be done with a building: its menu opens where it was clicked.
class StarbaseView : public HudView<IStarbasePresenter> {
private:
    void init() override;
    void popContextMenuFromEntity(int x, int y, Entity& entity);
};
