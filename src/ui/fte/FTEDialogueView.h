#pragma once
#include "ui/modal/mission/DialogueView.h"

// The guide of the training speaks. The player can use the world and windows meanwhile.
class FTEDialogueView : public DialogueView {
public:
    static constexpr double STRIP = 130;  // height that the dialogue takes up at the lower edge of the screen

    bool waitsForWindows() const override { return false; }  // the guide explains open windows

    // Sets the text, which also contains the progress of the training. May be called before the dialogue is shown.
    // Without a new text the last one stays.
    void tell(std::shared_ptr<MissionInfoVO> what, const std::string& voice);
    void setNextButtonEnabled(bool enabled);  // a click on the guide continues the training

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
