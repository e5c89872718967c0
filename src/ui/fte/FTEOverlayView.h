#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class FTEStepVO;

// Of what is seen on a screen, by its name. "Shipyard/Open": what is called Open in what is called Shipyard.
Container* partOf(Container& screen, const std::string& path);

// Keeps the player to the step of the training: nothing takes the pointer but what the step points at, wherever that
// moves.
class FTEOverlayView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<FTEStepVO> step;  // that points at something
    std::shared_ptr<View> view;       // on which it lies; none: the stage
    // Instead of what the step says: where something of the world is on the stage now, if it is still there.
    std::function<std::optional<Rectangle>()> place;

    bool openWorld = false;        // all of it can be clicked
    bool clickToContinue = false;  // anywhere
    bool onRollOver = false;       // what it points at has only to be touched
    std::optional<Rectangle> hole() const { return _marks.hole; }

    ViewEnum type() const override { return ViewEnum::ALERT; }
    void onEscapePressed() override {}

private:
    struct Marks {
        Rectangle sheet;  // keeps the pointer from all beneath it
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
    Point _middle;  // of the stage for which boxes without a screen are meant
    Marks _marks;
};
