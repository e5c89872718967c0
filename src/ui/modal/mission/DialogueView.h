#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IMissionPresenter.h"

class MissionInfoVO;
class ProgressBar;

// Somebody of the story speaks to the player, line by line, while the panels around the world are away. A click
// anywhere goes on, as do Enter and the space bar; the last one does what the talk was about.
class DialogueView : public PresentedView<IMissionPresenter> {
public:
    // Before it is shown.
    std::shared_ptr<MissionInfoVO> info;
    std::string state;  // MissionEvent

    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool waitsForWindows() const override { return true; }
    void onEscapePressed() override;

protected:
    void init() override;
    void addEffects() override;
    void closed() override;
    void build(double top, const Rectangle& portrait, const Look& title, const Look& line);  // top: of the strip
    std::shared_ptr<Effect> place();                                                         // at the foot of the stage
    void speak();
    virtual void next();

    std::shared_ptr<Widget> _goOn;  // shows that a click leads on

private:
    void takeKeys();
    void onKey(KeyEvent& event);
    void finish();

    std::shared_ptr<ImageComponent> _portrait;
    std::shared_ptr<Label> _line, _percent;
    std::shared_ptr<ProgressBar> _bar;
    Rectangle _barBox;
};
