#pragma once
#include "presenter/shared/IUIPresenter.h"
#include "ui/hud/Hud.h"

class BuffVO;
enum class PlayerUpdateEnum : int;

// The player's name, level, experience and palladium, and the active buffs of the base.
class PlayerView : public HudView<IUIPresenter> {
public:
    // the box that shows the player's palladium; the tutorial highlights it
    const std::shared_ptr<Widget>& premiumBg() const { return _money; }

private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void onPlayerUpdate(PlayerUpdateEnum kind, const std::string& before, const std::string& now);
    void refresh();
    void showBuffs();
    void tick();

    struct Buff {
        std::shared_ptr<BuffVO> record;  // null stands for the base's protection
        std::shared_ptr<Label> time;
    };
    std::shared_ptr<Label> _name, _level, _rating, _premium;
    std::shared_ptr<ProgressBar> _experience;
    std::shared_ptr<Widget> _money, _icons;
    std::vector<Buff> _buffs;
};
