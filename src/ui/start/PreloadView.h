#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"

// The first screen, while the game's files are loaded. Files from the disk load at once, so the screen stays dark. If
// the player has to wait, it shows a picture and the progress.
class PreloadView : public PresentedView<IPreloadPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }
    // called when the server admits the player after a refusal: opens TransitionView again, which the refusal has
    // closed
    void goOn();

private:
    void init() override;
    void addEffects() override;
    void closed() override;
    void showPicture();
    void onProgress(int loaded, int total);
    void onLoadComplete();
    void askForPlayer();

    std::shared_ptr<Container> _bar;
    bool _loaded = false;
};
