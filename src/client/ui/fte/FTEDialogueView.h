#pragma once
#include "ui/modal/mission/DialogueView.h"

// The guide of the tutorial speaks. Meanwhile the player can use the world and windows.
class FTEDialogueView : public DialogueView {
public:
    static constexpr double STRIP_HEIGHT = 130;  // of the strip on which the guide speaks

    bool waitsForWindows() const override { return false; }  // the guide explains open windows

    // Sets the guide's text and face, and the progress of the tutorial. Can be called before the dialogue is shown. If
    // `what` has no text, the last text stays. `voice` is the address of a sound; empty for none.
    void tell(std::shared_ptr<MissionInfoVO> what, const std::string& voice);
    void setNextButtonEnabled(bool enabled);  // whether a click on the dialogue continues the tutorial

private:
    void init() override;
    void addEffects() override;
    void next() override;
    void closed() override {}
    void speak();

    std::string _voice;
    bool _goesOn = false;
    std::shared_ptr<BitmapButton> _skip;
};
