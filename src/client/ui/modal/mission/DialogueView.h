#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IMissionPresenter.h"

class MissionInfoVO;
class ProgressBar;

// A character of the story speaks to the player, line by line. Meanwhile the panels around the world are hidden. A
// click anywhere, Enter or the space bar shows the next line. After the last line, `state` decides what follows: the
// mission is accepted, its reward is shown, or the paused battle goes on.
class DialogueView : public PresentedView<IMissionPresenter> {
public:
    // Set these before the dialogue is shown.
    std::shared_ptr<MissionInfoVO> info;
    std::string state;  // MissionEvent

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool waitsForWindows() const override { return true; }
    void onEscapePressed() override;

protected:
    void init() override;
    void addEffects() override;
    void closed() override;
    // `top` is the y of the strip's upper edge
    void build(double top, const Rectangle& portrait, const Look& title, const Look& line);
    std::shared_ptr<Effect> place();  // keeps the dialogue at the bottom of the stage
    void speak();
    virtual void next();

    std::shared_ptr<Widget> _goOn;  // tells the player to click for the next line

private:
    void takeKeys();
    void onKey(KeyEvent& event);
    void finish();

    std::shared_ptr<ImageComponent> _portrait;
    std::shared_ptr<Label> _line, _percent;
    std::shared_ptr<ProgressBar> _bar;
    Rectangle _barBox;
};
