#pragma once
#include <string>

#include "pack/kit/Canvas.h"
#include "pack/ships/Hulls.h"

// A picture of space with planets and ships, for loading screens, events, banners and shared posts.
class Scene {
public:
    // `name` seeds the shapes of nebula, planets and blasts. `people` decides their colours, and whose ships are drawn
    // by default.
    Scene(const std::string& name, int width, int height, People people);

    // Even kinds have soil or seas, odd ones ice or lava.
    void planet(Point center, double radius, int kind);
    void moon(Point center, double radius);
    void ship(HullClass hull, Point center, double length, double heading) {
        ship(_people, hull, center, length, heading);
    }
    void ship(People people, HullClass hull, Point center, double length, double heading);
    void solid(const Solid& solid, Point center, double width, double heading = 0.7854);
    void beam(Point from, Point to, std::uint32_t color, double width = 3);
    void blast(Point center, double radius, std::uint32_t color = 0xFFB050);
    void vignette(double strength = 0.6);

    Canvas canvas;
    Image image() const { return canvas.image(); }

private:
    People _people;
    std::string _name;
};
