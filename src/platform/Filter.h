#pragma once
#include <array>
#include <cstdint>
#include <vector>

// What is done to the picture of an object, in the order of its list: frame->setFilters({Filter::innerGlow(0x5285F7)});
struct Filter {
    enum Kind { GLOW, MATRIX };

    static Filter glow(std::uint32_t color, double alpha = 1, double blur = 6, double strength = 2, int quality = 1);
    static Filter innerGlow(std::uint32_t color, double alpha = 1, double blur = 5, double strength = 2,
                            int quality = 1);
    static Filter tint(std::uint32_t color);  // multiplies
    static Filter matrix(const std::array<double, 20>& values);

    bool operator==(const Filter&) const = default;

    Kind kind = GLOW;
    std::uint32_t color = 0;
    double alpha = 1;
    double blurX = 6;
    double blurY = 6;
    double strength = 2;
    int quality = 1;  // how often it is blurred
    bool inner = false;
    bool knockout = false;  // the glow alone, without the object

    // Four rows (red, green, blue, alpha) of four factors and an offset from 0 to 255.
    std::array<double, 20> values{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

    std::uint32_t apply(std::uint32_t color) const;  // what a MATRIX makes of an opaque colour
    double margin(double scale) const;               // how far it reaches beyond the object, in pixels
};

// Pixels are premultiplied, red in the lowest byte. Blurs are in units of which a pixel has the given scale.
void applyFilter(const Filter& filter, std::vector<std::uint32_t>& pixels, int width, int height, double scale);
