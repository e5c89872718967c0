#pragma once
#include "presenter/shared/IUIPresenter.h"
#include "ui/hud/Hud.h"

class BuffVO;

// Who the player is and what he owns, and what helps his base just now.
class PlayerView : public HudView<IUIPresenter> {
public:
    const std::shared_ptr<Widget>& premiumBg() const { return _money; }  // for whoever points at it

private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void onPlayerUpdate(int kind, const std::string& before, const std::string& now);
    void onPremium(bool added);
    void refresh();
    void showBuffs();
    void tick();

    struct Buff {
        std::shared_ptr<BuffVO> record;  // none: the protection of the base
        std::shared_ptr<Label> time;
    };
    std::shared_ptr<Label> _name, _level, _rating, _premium;
    std::shared_ptr<ProgressBar> _experience;
    std::shared_ptr<Widget> _money, _icons;
    std::vector<Buff> _buffs;
};
