#include "ui/modal/information/FullScreenPromptModal.h"

#include "event/StarbaseEvent.h"

void FullScreenPromptModal::init() {
    question("CodeString.FullscreenView.Body", "CodeString.FullscreenView.Title",  // the keys are named so
             {{"CodeString.Shared.NoBtn", {}, ButtonEnum::RED_A},
              {"CodeString.Shared.YesBtn", [this] { _presenter->toggleFullScreen(); }, ButtonEnum::GREEN_A}});
}

// There may be more to greet him with.
void FullScreenPromptModal::closed() {
    StarbaseEvent next(StarbaseEvent::WELCOME_BACK);
    _presenter->dispatch(next);
}
