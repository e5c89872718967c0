#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Asks somebody who plays in a small window whether he wants the full screen.
class FullScreenPromptModal : public PresentedView<IUIPresenter> {
    void init() override;
    void closed() override;
};
