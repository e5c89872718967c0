/*
 * Shows the guide's words with a button to go on and one to skip the tutorial. Text and progress
 * may arrive before the view is built: tell() and setNextButtonEnabled() then only store them, and
 * init() applies them.
 */
#include "ui/fte/FTEDialogueView.h"

#include "model/mission/MissionInfoVO.h"
#include "model/prototype/TutorialSteps.h"
#include "platform/Library.h"
#include "service/ExternalInterfaceAPI.h"

void FTEDialogueView::init() {
    constexpr double TOP = 56;
    build(TOP, {-33, -50, 264, 241}, Look::TITLE.of(32).in(info->titleColor()), Look::BODY.of(17).in(Look::BRIGHT));
    // includes the guide's antenna and feet, which stick out of the window
    _frame = {-33, -50, _frame.width + 33, _frame.height + 55};
    if (auto arrow = Library::symbol("ArrowMC")) {
        arrow->setRotation(90);
        _goOn->addChild(arrow, 30, -4);
    }
    constexpr const char* SKIP = "CodeString.FTE.SkipTutorialBtn";
    _skip = button(ButtonEnum::BLUE_A, {826, 116, 140, 40}, SKIP, [=, this] {
        // Skipping needs a second click on the same words, so one stray click can't end the
        // tutorial.
        showConfirmation(SKIP, "CodeString.FTE.SkipTutorialBody",
                         {{SKIP, [this] { _presenter->fteSkip(); }}, {"CodeString.Shared.CancelBtn"}});
    });
    setNextButtonEnabled(_goesOn);
    // Comes last, as speak() uses the skip button without a check.
    speak();
}

void FTEDialogueView::addEffects() {
    constexpr double SECONDS = 0.5;
    _effects = {EffectFactory::alphaEffect(0, 1, 0, SECONDS, SECONDS), place(),
                EffectFactory::stageLetterboxEffect(Direction::DOWN, STRIP_HEIGHT, SECONDS,
                                                    whileAlive(this, [this] { next(); }))};
}

void FTEDialogueView::tell(std::shared_ptr<MissionInfoVO> what, const std::string& voice) {
    info = std::move(what);
    _voice = voice;
    // Without the button, init() hasn't run yet and will speak itself.
    if (_goOn) speak();
}

void FTEDialogueView::speak() {
    constexpr double VOLUME = 0.47;
    DialogueView::speak();
    const int step = _presenter->fteStep();
    // hidden in the first battle and at the end
    _skip->setVisible(step >= TutorialStep::RECALL && step < TutorialStep::FAREWELL);
    if (step >= TutorialStep::BATTLE) ExternalInterfaceAPI::logConsole("Tutorial Step " + std::to_string(step));
    if (!_voice.empty()) _presenter->playSound(_voice, VOLUME);
}

void FTEDialogueView::setNextButtonEnabled(bool enabled) {
    _goesOn = enabled;
    if (_goOn) _goOn->setVisible(enabled);
}

void FTEDialogueView::next() {
    if (!_goesOn) return;
    // Switched off before the step changes: a second click can't skip a step, and the new step can
    // switch it on again.
    setNextButtonEnabled(false);
    _presenter->fteNextStep();
}
