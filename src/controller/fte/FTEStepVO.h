#pragma once
#include <optional>

#include "model/prototype/PrototypeVO.h"
#include "platform/Geometry.h"

// The step that the training has come to.
class FTEStepVO : public Object {
public:
    explicit FTEStepVO(std::vector<PrototypeVOPtr> steps);
    void updateStep(int index);
    std::shared_ptr<FTEStepVO> next() const;  // none after the last one

    int currentStep() const { return _index; }
    int totalSteps() const { return int(_steps.size()); }
    int stepId() const;  // for the server
    int timeDelay() const { return value("timeDelay").integer(); }
    int mood() const { return value("mood").integer(); }
    bool anchor() const { return bool(value("anchor")); }  // no mission leads away from it

    std::string titleText() const;
    std::string dialog() const;                                             // empty: the last one stays
    const std::string& voiceOver() const { return value("voID").text(); }   // a sound's address
    const std::string& viewClass() const { return value("uiID").text(); }   // a screen's name; empty: the world
    const std::string& trigger() const { return value("trigger").text(); }  // what else happens

    bool waitsFor(const std::string& mission) const;
    int gateOf(const std::string& mission) const;  // the step that waits for it; -1 for none

    // All that can be clicked: a part of its screen by that part's name, or a box in the screen's own units, without a
    // screen on the stage.
    bool points() const { return !part.empty() || cutout; }
    std::string part;
    std::optional<Rectangle> cutout;
    std::optional<Point> arrowPosition;  // none: beside what can be clicked
    double arrowRotation = -1;

private:
    const Value& value(const char* field) const { return _steps[std::size_t(_index)]->getValue(field); }

    const std::vector<PrototypeVOPtr> _steps;
    int _index = 0;
};
