#pragma once
#include "ui/kit/Formation.h"
#include "ui/kit/Participant.h"

// Colours of texts about winners (GOLD) and losers (RED), and of gained and lost amounts.
namespace Outcome {
constexpr std::uint32_t GOLD = 0xFFDD3D, RED = 0xFE4F4F, GAIN = 0x7AFE60, LOSS = 0xF04C4C;
}

// A participant of a battle that has ended, with the remaining health of his base or ships.
struct Fighter : Participant {
    double baseHealth = 1;  // 0 to 1
    std::vector<Formation::Ship> ships{};
};

// Distributes a participant's ships to as many panels as they need: he may have brought several fleets.
std::vector<Fighter> panelsOf(const Fighter& who);

// A participant with his ships or base and their remaining health. On the right side everything is mirrored.
class ParticipantPanel : public Widget {
public:
    static constexpr double HEIGHT = 143;
    ParticipantPanel(const Rectangle& place, const Fighter& who, Side side);
    // adds a button that leads to the participant's base; called when the place of the base is known
    void letVisit(Action visit);

private:
    void addLine(double health, const std::string& name);

    const bool _left;
    const double _portraitSize;
    Rectangle _nextLine;  // place of the next line of text
    double _portraitX = 0;
};
