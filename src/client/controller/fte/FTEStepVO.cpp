/*
 * Reads the training's steps out of a fixed list of prototypes, one current step at a time.
 * updateStep() moves the index and works out the target and the arrow anew, while the other
 * getters look into the current prototype on each call. waitsFor() and gateOf() match steps with
 * missions, from which FTEController decides how far to jump.
 */
#include "controller/fte/FTEStepVO.h"

#include <algorithm>

#include "service/language/Localization.h"
#include "util/StringUtil.h"

namespace {

bool names(const PrototypeVO& step, const std::string& mission) {
    const auto missions = StringUtil::split(step.getValue("missionName").text());
    return std::ranges::find(missions, mission) != missions.end();
}

}  // namespace

FTEStepVO::FTEStepVO(std::vector<PrototypeVOPtr> steps) : _steps(std::move(steps)) {
    updateStep(0);
}

void FTEStepVO::updateStep(int index) {
    // An index past the end is ignored: the current step and its target stay.
    if (index >= totalSteps()) return;
    _index = index;
    const auto place = StringUtil::split(value("cutoutCoordinates").text());
    const auto arrow = StringUtil::split(value("arrowCoordinates").text());
    part = place.size() == 1 ? place[0] : "";
    cutout.reset();
    if (place.size() == 4)
        cutout = Rectangle{std::stod(place[0]), std::stod(place[1]), std::stod(place[2]), std::stod(place[3])};
    arrowPosition.reset();
    if (arrow.size() == 3) arrowPosition = Point{std::stod(arrow[0]), std::stod(arrow[1])};
    // Three entries are x, y and rotation; a single one is the rotation alone. Without entries,
    // the previous step's rotation stays.
    if (!arrow.empty()) arrowRotation = std::stod(arrow.back());
}

std::shared_ptr<FTEStepVO> FTEStepVO::next() const {
    if (_index + 1 == totalSteps()) return nullptr;
    auto next = make<FTEStepVO>(_steps);
    next->updateStep(_index + 1);
    return next;
}

int FTEStepVO::stepId() const {
    return std::stoi(value("stepId").text());
}

std::string FTEStepVO::titleText() const {
    return Localization::getString(value("dialogString").text() + ".Title");
}

std::string FTEStepVO::dialog() const {
    std::string text = Localization::getString(value("dialogString").text());
    for (std::size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, 1, '\n');
    return text;
}

bool FTEStepVO::waitsFor(const std::string& mission) const {
    return names(*_steps[std::size_t(_index)], mission);
}

int FTEStepVO::gateOf(const std::string& mission) const {
    auto gate = std::ranges::find_if(_steps, [&](auto& step) { return names(*step, mission); });
    // With -1, FTEController::catchUp() never jumps, as each step's index is greater.
    return gate == _steps.end() ? -1 : int(gate - _steps.begin());
}
