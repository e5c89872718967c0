#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"

// The first screen, while the game's files are loaded. Files from the disk load at once, so the screen stays dark. If
// the player has to wait, it shows a picture and the progress.
class PreloadView : public PresentedView<IPreloadPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }
    // Opens TransitionView again, which a refused login has closed. Called when the client logs in again.
    void goOn();

private:
    void init() override;
    void addEffects() override;
    void closed() override;
    void showPicture();
    void onProgress(int loaded, int total);
    void onLoadComplete();
    void askForPlayer();
    void logIn(const std::string& id);

    std::shared_ptr<Container> _bar;
    bool _loaded = false;
};
