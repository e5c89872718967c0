#pragma once
#include "ui/kit/Widget.h"

// A participant of a battle, as shown in lists of battles.
struct Participant {
    std::string name, race;
    std::string faction = {};  // empty for that of the race
    int rating = 0;
    bool withBase = false;  // false: with a fleet
};

void showName(Label& label, const std::string& name);  // `name` is a text key if the server plays the participant
void showRating(Label& label, const Participant& who);
std::uint32_t colorOf(const Participant& who);  // the colour of the faction

enum class Side { LEFT, RIGHT };

// Fills half of a row: the portrait at the outer end, in the colour of the faction, and beside it the texts, including
// the outcome for this participant.
void showSide(Widget& row, const Rectangle& box, Side side, const Participant& who, const std::string& outcome = "",
              std::uint32_t outcomeColor = 0);
