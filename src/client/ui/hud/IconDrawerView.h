#pragma once
#include "presenter/shared/IUIPresenter.h"
#include "ui/hud/Hud.h"

// A drawer with icons for the windows about current battles, letters, past battles, rankings, alliances and scans.
// Marks on the icons announce news.
class IconDrawerView : public HudView<IUIPresenter> {
private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void onMail(unsigned unread);
    void onWarfront(const std::vector<std::shared_ptr<WarfrontData>>& battles);
    void onScan(const std::shared_ptr<BattleRerollVO>& scan);
    void refreshScan();
    void glow(int steps);

    std::shared_ptr<Image> _mail, _warfront, _scan;
    std::vector<std::shared_ptr<BattleRerollVO>> _newScans;  // offers since the player last opened their window
};
