/*
 * Declares a HUD panel that draws on three presenters: the IUIPresenter of its base class, and a
 * mission and an achievement presenter that it holds itself.
 */
#pragma once
#include "presenter/shared/IUIPresenter.h"
#include "ui/hud/Hud.h"

// Forward declarations are enough here, because a shared_ptr member may point to an incomplete
// type. Code that calls these presenters or converts the pointers has to include their headers.
class IAchievementPresenter;
class IMissionPresenter;

// The column at the left edge: the special offer, the story mission, achievements, the current event, and help.
class BridgeView : public HudView<IUIPresenter> {
public:
    void inject(Context& context) override;

private:
    void init() override;
    void onStateChange(const std::string& state) override;
    void showAwards();
    void buildOffer();
    void holdGlow();
    void startGlow();
    std::shared_ptr<Slot> addSlot(double y, const char* art, const char* key, Action action);
    void refresh();
    void showOffer();
    void showMission();
    void showEvent();
    void layOut();
    void openMission();
    void openEvent();

    std::shared_ptr<IMissionPresenter> _missionPresenter;
    std::shared_ptr<IAchievementPresenter> _achievementPresenter;
    std::shared_ptr<BitmapButton> _chest;
    std::shared_ptr<Widget> _shine;
    std::shared_ptr<Label> _offer, _offerTime, _eventName, _eventTime;
    std::shared_ptr<Slot> _mission, _event, _help;
    std::shared_ptr<Image> _glow, _greetingMark, _victoryMark, _awardMark;
    std::string _shownMission;
};
