#pragma once
#include "pavrel/View.h"
#include "presenter/shared/ITransitionPresenter.h"

class Timer;
struct AssetVO;

// Covers the way from one place to the next. Once all is black, the old place ends and the new one begins; a picture
// and a tip pass the time until it can be seen.
class TransitionView : public PresentedView<ITransitionPresenter> {
public:
    TransitionView();

    ViewEnum type() const override { return ViewEnum::LOADING; }
    bool typeUnique() const override { return true; }
    void onEscapePressed() override {}
    void resetEvents();    // the way leads somewhere else now
    static bool stay();    // unless the way leads somewhere: what the server was to tell doesn't come
    static bool leaves();  // the player has set out, and still sees where he was: nothing there leads him elsewhere

private:
    void init() override;
    void addEffects() override;
    void closed() override;
    void onStateChange(const std::string&) override {}  // it brings them about itself
    void buildPicture();
    void showPicture();

    void onBlack();
    void onUpdate();
    void onReady();
    void onPatienceEnds();
    void onSilence();
    void setOut();
    void onProgress();
    void onKey(KeyEvent& event);
    void layOut();

    bool _black = false;   // nothing of the old place is seen any more
    bool _ready = false;   // the new one can be seen
    bool _silent = false;  // the server has been for long
    double _amount = 0;    // of the bar
    const std::shared_ptr<Timer> _timer, _patience, _silence;
    std::shared_ptr<AssetVO> _look;    // the picture and its texts
    std::shared_ptr<Widget> _loading;  // all but the status, in the picture's pixels
    std::shared_ptr<Container> _bar, _borders;
    std::shared_ptr<Label> _titleLabel, _tip, _percentage, _status;
    int _awaited = 0;  // pictures
};
