/*
 * Turns the text fields of the training's records into what a screen needs. updateStep moves the
 * index and parses box and arrow once; the other getters read the record at that index whenever
 * they are called.
 */
#include "controller/fte/FTEStepVO.h"

#include <algorithm>

#include "service/language/Localization.h"
#include "util/StringUtil.h"

namespace {

std::vector<double> numbers(const Value& text) {
    std::vector<double> found;
    for (const std::string& part : StringUtil::split(text.text())) found.push_back(std::stod(part));
    return found;
}

bool names(const PrototypeVO& step, const std::string& mission) {
    const auto missions = StringUtil::split(step.getValue("missionName").text());
    return std::ranges::find(missions, mission) != missions.end();
}

}  // namespace

FTEStepVO::FTEStepVO(std::vector<PrototypeVOPtr> steps) : _steps(std::move(steps)) {
    updateStep(0);
}

void FTEStepVO::updateStep(int index) {
    // An index past the end keeps the present step.
    if (index >= totalSteps()) return;
    _index = index;
    const auto box = numbers(value("cutoutCoordinates")), arrow = numbers(value("arrowCoordinates"));
    // A box needs four numbers and an arrow three: 10, 20 and 90 put it at (10, 20), turned by 90.
    cutout = box.empty() ? std::nullopt : std::optional(Rectangle{box[0], box[1], box[2], box[3]});
    arrowPosition = arrow.empty() ? std::nullopt : std::optional(Point{arrow[0], arrow[1]});
    if (!arrow.empty()) arrowRotation = arrow[2];
}

int FTEStepVO::stepId() const {
    return std::stoi(value("stepId").text());
}

std::string FTEStepVO::titleText() const {
    return Localization::getString(value("dialogString").text() + ".Title");
}

std::string FTEStepVO::dialog() const {
    std::string text = Localization::getString(value("dialogString").text());
    // The texts spell a line break as a backslash and an n; those two characters become one.
    for (std::size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, 1, '\n');
    return text;
}

bool FTEStepVO::waitsFor(const std::string& mission) const {
    return names(*_steps[std::size_t(_index)], mission);
}

int FTEStepVO::gateOf(const std::string& mission) const {
    // The first step that names the mission wins, even if it lies behind the present one.
    auto gate = std::ranges::find_if(_steps, [&](auto& step) { return names(*step, mission); });
    return gate == _steps.end() ? -1 : int(gate - _steps.begin());
}
