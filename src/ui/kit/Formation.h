#pragma once
#include "ui/kit/Widget.h"

class FleetVO;
class IPrototype;

// Boxes of neighbouring hexagons overlap: only what is seen of each takes the pointer.
void hitByHexagon(Interactive& slot, double width, double height);

// A fleet's hexagons round a middle, each with its ship and its damage. A choice brings its ships' ids.
class Formation : public Widget {
public:
    struct Ship {
        std::shared_ptr<const IPrototype> hull;  // none: an empty place
        double health = 1;                       // 0 to 1
        std::string id = {};
        bool selected = false;
    };
    Formation(Point at, std::function<void(const std::string& ship)> chosen = {});
    void show(const std::vector<Ship>& ships);  // those that don't fit are left out
    void show(const FleetVO* fleet);

private:
    // It stays while the fleet fights: a ship that is pressed is still there when the button is let go.
    struct Place {
        std::shared_ptr<Widget> all;
        std::shared_ptr<Image> frame;
        std::shared_ptr<Container> damage;
        std::shared_ptr<ImageComponent> picture;
        Ship ship = {};
    };
    void show(Place& place, const Ship& ship);

    std::vector<Place> _places;
};
