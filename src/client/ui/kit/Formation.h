#pragma once
#include "ui/kit/Widget.h"

class FleetVO;
class IPrototype;

// Limits the slot's clickable area to its hexagon, as the boxes of neighbouring hexagons overlap.
void hitByHexagon(Interactive& slot, double width, double height);

// A fleet as hexagons around a middle, each with a ship and its damage. A click passes the ship's id to `chosen`. With
// this function, each ship also has a tooltip with her names.
class Formation : public Widget {
public:
    struct Ship {
        std::shared_ptr<const IPrototype> hull;  // null for an empty slot
        double health = 1;                       // 0 to 1
        std::string id = {};
        bool selected = false;
        std::string name = {};  // given by the captain; may be empty
    };
    Formation(Point at, std::function<void(const std::string& ship)> chosen = {});
    void show(const std::vector<Ship>& ships);  // ships beyond the number of slots are left out
    void show(const FleetVO* fleet);

private:
    // The widgets are kept while ships change: a pressed widget must still exist when the mouse button is released.
    struct Place {
        std::shared_ptr<Widget> all;
        std::shared_ptr<Image> frame;
        std::shared_ptr<Container> damage;
        std::shared_ptr<ImageComponent> picture;
        Ship ship = {};
    };
    void show(Place& place, const Ship& ship);

    const std::function<void(const std::string& ship)> _chosen;
    std::vector<Place> _places;
};
