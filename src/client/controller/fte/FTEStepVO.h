#pragma once
#include <optional>

#include "base/Geometry.h"
#include "enum/MoodEnum.h"
#include "model/prototype/PrototypeVO.h"

// The list of the training's steps, and the current step in it.
class FTEStepVO : public Object {
public:
    explicit FTEStepVO(std::vector<PrototypeVOPtr> steps);
    void updateStep(int index);
    std::shared_ptr<FTEStepVO> next() const;  // null after the last step

    int currentStep() const { return _index; }
    int totalSteps() const { return int(_steps.size()); }
    int stepId() const;  // number by which the server knows the step
    int timeDelay() const { return value("timeDelay").integer(); }
    MoodEnum mood() const { return MoodEnum(value("mood").integer()); }
    bool anchor() const { return bool(value("anchor")); }  // a mission's progress may not skip this step

    std::string titleText() const;
    std::string dialog() const;                                            // if empty, the previous text stays
    const std::string& voiceOver() const { return value("voID").text(); }  // URL of a sound
    const std::string& viewClass() const { return value("uiID").text(); }  // name of a screen; empty for the world
    // commands of FTECommand, separated by commas
    const std::string& trigger() const { return value("trigger").text(); }

    bool waitsFor(const std::string& mission) const;
    int gateOf(const std::string& mission) const;  // index of the first step that waits for the mission; -1 for none

    // The target of the step, at which the arrow points, and which alone takes clicks: a named part of the step's
    // screen, or a box in the screen's units. Without a screen, these are the stage's units.
    bool points() const { return !part.empty() || cutout; }
    std::string part;
    std::optional<Rectangle> cutout;
    std::optional<Point> arrowPosition;  // absent: the arrow touches the box or part
    double arrowRotation = -1;

private:
    const Value& value(const char* field) const { return _steps[std::size_t(_index)]->getValue(field); }

    const std::vector<PrototypeVOPtr> _steps;
    int _index = 0;
};
