#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class FTEStepVO;

// Finds a visible part of a screen by its name. "Shipyard/Open" means the part "Open" within the part "Shipyard".
Container* partOf(Container& screen, const std::string& path);

// Limits the player to the current step of the training: only the object that the step points at takes the pointer,
// wherever it moves.
class FTEOverlayView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<FTEStepVO> step;  // the step that points at something
    std::shared_ptr<View> view;       // the screen that contains the object; null for the stage
    // For objects of the world: returns their present position on the stage, or nothing if they no longer exist.
    // Replaces the position in the step.
    std::function<std::optional<Rectangle>()> place;

    bool openWorld = false;        // the whole world takes clicks
    bool clickToContinue = false;  // a click anywhere continues
    bool onRollOver = false;       // touching the object with the pointer is enough
    std::optional<Rectangle> hole() const { return _marks.hole; }

    ViewEnum type() const override { return ViewEnum::ALERT; }
    void onEscapePressed() override {}

private:
    struct Marks {
        Rectangle sheet;  // blocks the pointer for everything beneath it
        std::optional<Rectangle> hole;
        std::optional<Point> arrow;
        double rotation = 0;
        bool operator==(const Marks&) const = default;
    };
    void init() override;
    void addEffects() override {}
    Interactive* find(Point own) override;
    Marks marks() const;
    void point();
    void onClick();
    void onWorld();
    void onPress(MouseEvent& event);
    void onMove(MouseEvent& event);
    void onDone();
    Interactive* aim(const MouseEvent& event) const;

    std::shared_ptr<Container> _arrow;
    Point _middle;  // middle of the stage for which the steps' boxes were measured
    Marks _marks;
};
