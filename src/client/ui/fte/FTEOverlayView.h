#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class FTEStepVO;

// Finds a visible part of a screen by its name; null if there is none. "Shipyard/Open" means the part "Open" within the
// part "Shipyard".
Container* partOf(Container& screen, const std::string& path);

// Limits the player to the current step of the tutorial: only the object at which the step points can be clicked. The
// gap in the blocked area follows the object when it moves. If the object is missing for some seconds, everything takes
// clicks until it appears: the player can find another way to do what the step asks for.
class FTEOverlayView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<FTEStepVO> step;  // names the object that can be clicked; the current step or already the next one
    std::shared_ptr<View> view;       // the screen that contains the object; null for the stage
    // For objects of the world: returns the object's present position on the stage, or nothing if it no longer exists.
    // Replaces the position in the step.
    std::function<std::optional<Rectangle>()> place;
    Action onMissing;  // called every second while the object has been missing for long

    bool openWorld = false;        // the whole world takes clicks
    bool clickToContinue = false;  // a click anywhere continues the tutorial
    bool onRollOver = false;       // moving the pointer onto the object also continues the tutorial
    std::optional<Rectangle> hole() const { return _marks.hole; }

    ViewEnum type() const override { return ViewEnum::ALERT; }
    void onEscapePressed() override {}

private:
    struct Marks {
        Rectangle sheet;  // area that keeps the pointer from everything beneath it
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
    void countSeconds();
    void uncover();
    bool isLost() const;
    void onClick();
    void onWorld();
    void onPress(MouseEvent& event);
    void onMove(MouseEvent& event);
    void onDone();
    Interactive* aim(const MouseEvent& event) const;

    std::shared_ptr<Container> _arrow;
    Point _middle;  // middle of the stage for which the steps' boxes were measured
    Marks _marks;
    int _secondsWithoutTarget = 0;
};
