#pragma once
#include "ui/kit/Widget.h"

// Somebody who fights or has fought, as lists of battles show him.
struct Participant {
    std::string name, race;
    int rating = 0;
    bool withBase = false;  // else with a fleet
};

void showName(Label& label, const std::string& name);  // those whom the server plays are called by a key
void showRating(Label& label, const Participant& who);

// His half of a row: his portrait at its outer end, in his faction's colour, and his words beside it, with
// how it ended for him.
void showSide(Widget& row, const Rectangle& box, bool left, const Participant& who, const std::string& outcome = "",
              std::uint32_t outcomeColor = 0);
