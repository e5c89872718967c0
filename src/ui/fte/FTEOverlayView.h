#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class FTEStepVO;

// Keeps the player to the step of the training: nothing takes the pointer but what the step points at.
class FTEOverlayView : public PresentedView<IUIPresenter> {
public:
    // Before it is shown.
    std::shared_ptr<FTEStepVO> step;
    std::shared_ptr<View> view;  // on which the step points at something; none: the stage

    bool clickToContinue = false;  // anywhere
    bool onRollOver = false;       // what it points at has only to be touched
    void point();                  // anew: the step points elsewhere

    ViewEnum type() const override { return ViewEnum::ALERT; }
    void onEscapePressed() override {}

private:
    void init() override;
    void addEffects() override {}
    void layOut();
    void onClick();
    void onPress(MouseEvent& event);
    void onMove(MouseEvent& event);
    void onDone();
    Interactive* aim(const MouseEvent& event) const;

    std::shared_ptr<Container> _arrow;
    Point _size;  // of the stage, when it was last laid out
};
