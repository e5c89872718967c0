#pragma once
#include "presenter/shared/IUIPresenter.h"
#include "ui/hud/Hud.h"

// The way to the windows about other people and past battles. Marks tell what is new in them.
class IconDrawerView : public HudView<IUIPresenter> {
private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void onMail(unsigned unread);
    void onWarfront(const std::vector<std::shared_ptr<WarfrontData>>& battles);
    void onScan(const std::shared_ptr<BattleRerollVO>& scan);
    void glow(int steps);

    std::shared_ptr<Image> _mail, _warfront, _scan;
};
