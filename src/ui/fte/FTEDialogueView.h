#pragma once
#include "ui/modal/mission/DialogueView.h"

// The guide of the training speaks. The world and the windows can be used meanwhile.
class FTEDialogueView : public DialogueView {
public:
    static constexpr double STRIP = 130;  // at the foot of the screen

    bool waitsForWindows() const override { return false; }  // he tells about them

    // Also before it is shown: what he has to say and how far the training is. Without a new line the last one stays.
    void tell(std::shared_ptr<MissionInfoVO> what, const std::string& voice);
    void setNextButtonEnabled(bool enabled);  // a click on him goes on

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
