#pragma once
#include "ui/kit/Formation.h"
#include "ui/kit/Participant.h"

// How a side is called that won or lost, and the colour of what it gained.
namespace Outcome {
constexpr std::uint32_t GOLD = 0xFFDD3D, RED = 0xFE4F4F, GAIN = 0x7AFE60, LOSS = 0xF04C4C;
}

// Somebody who fought, with what he came out of it.
struct Fighter : Participant {
    double baseHealth = 1;  // 0 to 1
    std::vector<Formation::Ship> ships{};
};

// One for each panel that he fills: whoever has brought several fleets has more ships than one holds.
std::vector<Fighter> panelsOf(const Fighter& who);

// His ships or his base, and how much is left of them. The right side mirrors the left one.
class ParticipantPanel : public Widget {
public:
    static constexpr double HEIGHT = 143;
    ParticipantPanel(const Rectangle& place, const Fighter& who, bool left);
    void letVisit(Action visit);  // it is known by now where his base is

private:
    void addLine(double health, const std::string& name);

    const bool _left;
    const double _portrait;
    Rectangle _line;  // where the next one stands
    double _face = 0;
};
