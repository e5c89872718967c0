#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"

// The first of all screens, over nothing: the game's files come. From the disk they do so in the dark, at once; whoever
// has to wait sees a picture and how far they are.
class PreloadView : public PresentedView<IPreloadPresenter> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }
    void goOn();  // the player is let in after all: his refusal had ended the loading screen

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
