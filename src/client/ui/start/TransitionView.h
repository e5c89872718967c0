#pragma once
#include "pavrel/View.h"
#include "presenter/shared/ITransitionPresenter.h"

class Timer;
class Transition;
struct AssetVO;

// Covers the change from one place to the next. When everything is black, the old place ends and the new one starts. A
// picture and a tip are shown until the new place can be seen.
class TransitionView : public PresentedView<ITransitionPresenter> {
public:
    TransitionView();

    ViewEnum type() const override { return ViewEnum::LOADING; }
    bool typeUnique() const override { return true; }
    void onEscapePressed() override {}
    void resetEvents();  // starts the change again, as the destination is another one now

private:
    void inject(Context& context) override;
    void init() override;
    void addEffects() override;
    void closed() override;
    // state changes are caused by this screen itself, so they must not close it
    void onStateChange(const std::string&) override {}
    void buildPicture();
    void load(ImageComponent& picture, const std::string& path, const std::string& substitute = "");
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

    bool ready() const;  // whether the new place can be shown

    Transition* _transition = nullptr;
    bool _black = false;   // the old place is completely covered
    bool _silent = false;  // the server hasn't answered for eight seconds
    double _amount = 0;    // progress shown by the bar, 0 to 1
    const std::shared_ptr<Timer> _timer, _patience, _silence;
    std::shared_ptr<AssetVO> _look;    // picture and texts of this transition
    std::shared_ptr<Widget> _loading;  // everything but the status text, in the picture's pixels
    std::shared_ptr<Container> _bar, _borders;
    std::shared_ptr<Label> _titleLabel, _tip, _percentage, _status;
    int _awaited = 0;  // number of pictures that are still being loaded
};
