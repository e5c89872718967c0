#pragma once
#include "presenter/starbase/IStarbasePresenter.h"
#include "ui/hud/Hud.h"

// Opens the context menu of a building when it is clicked.
class StarbaseView : public HudView<IStarbasePresenter> {
private:
    void init() override;
    void popContextMenuFromEntity(int x, int y, Entity& entity);
};
