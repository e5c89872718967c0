#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Asks a player with a small window whether he wants to play on the full screen.
class FullScreenPromptModal : public PresentedView<IUIPresenter> {
    void init() override;
    void closed() override;
};
