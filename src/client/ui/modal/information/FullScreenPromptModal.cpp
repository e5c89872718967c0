#include "ui/modal/information/FullScreenPromptModal.h"

#include "event/StarbaseEvent.h"

void FullScreenPromptModal::init() {
    // in the game's texts, Title and Body are swapped
    question("CodeString.FullscreenView.Body", "CodeString.FullscreenView.Title",
             {{"CodeString.Shared.NoBtn", {}, ButtonEnum::RED_A},
              {"CodeString.Shared.YesBtn", [this] { _presenter->toggleFullScreen(); }, ButtonEnum::GREEN_A}});
    stayOpenWhile([this] { return !_presenter->isFullScreen(); });
}

// This event shows the next window that greets a returning player, if there is one.
void FullScreenPromptModal::closed() {
    StarbaseEvent next(StarbaseEvent::WELCOME_BACK);
    _presenter->dispatch(next);
}
