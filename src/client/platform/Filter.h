#pragma once
#include <array>
#include <cstdint>
#include <vector>

// An effect on an object's picture. Filters are applied in the order of their list:
//     frame->setFilters({Filter::innerGlow(0x5285F7)});
struct Filter {
    enum Kind { GLOW, MATRIX };

    static Filter glow(std::uint32_t color, double alpha = 1, double blur = 6, double strength = 2, int quality = 1);
    static Filter innerGlow(std::uint32_t color, double alpha = 1, double blur = 5, double strength = 2,
                            int quality = 1);
    static Filter tint(std::uint32_t color);  // multiplies the picture's colours by this one
    static Filter matrix(const std::array<double, 20>& values);

    bool operator==(const Filter&) const = default;

    Kind kind = GLOW;
    std::uint32_t color = 0;
    double alpha = 1;
    double blurX = 6;
    double blurY = 6;
    double strength = 2;
    int quality = 1;  // number of times that the glow is blurred
    bool inner = false;
    bool knockout = false;  // the glow alone, without the object

    // Four rows (red, green, blue, alpha) of four factors and an offset, for which 255 is full colour. Of the alpha
    // row, only the factor of alpha is used.
    std::array<double, 20> values{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

    std::uint32_t apply(std::uint32_t color) const;  // the result of a MATRIX filter for an opaque colour
    double margin(double scale) const;               // how far a GLOW reaches beyond the object, in pixels; else 0
};

// Pixels are premultiplied, red in the lowest byte. `scale` is the number of pixels per unit of the filter's blur.
void applyFilter(const Filter& filter, std::vector<std::uint32_t>& pixels, int width, int height, double scale);
