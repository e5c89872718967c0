#pragma once
#include "ui/kit/BitmapButton.h"

class IPrototype;

// The classes by which lists of ships are filtered.
struct HullClass {
    const char* itemClass;
    const char* name;
    const char* sign;
};
extern const HullClass HULL_CLASSES[7];

// Turns a button into the filter for a class, with the class's name and its symbol in the style of the player's
// faction.
struct HullClassButton {
    static constexpr double WIDTH = 101, HEIGHT = 62;
    static void dress(BitmapButton& button, const HullClass& hullClass);
};

// A hull or a ship in a list: its picture, name, stats and health.
class ShipCard : public BitmapButton {
public:
    static constexpr double HEIGHT = 113;
    struct Stat {
        const char *text, *token;
        double value;
    };
    ShipCard(double width, const IPrototype& ship, const std::string& ownName, const std::vector<Stat>& stats);
    void setHealth(double part, const std::string& points);  // `part` is 0 to 1; `points` is the text on the bar
    void addBonuses(const std::vector<std::string>& lines);  // as markup
    // disables the card; `research` is the text key of the research that unlocks the hull, empty if unknown
    void lock(const std::string& research);
};
