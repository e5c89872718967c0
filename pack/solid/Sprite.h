#pragma once
#include <vector>

#include "pack/core/Image.h"
#include "pack/solid/Vec.h"

// A picture in linear light, colours multiplied by alpha, with the pixel in which the model's origin lies. Glow adds
// light without covering what is behind.
class Sprite {
public:
    struct Pixel {
        Vec light;
        float alpha = 0;
    };

    Sprite() = default;
    Sprite(int width, int height, double originX = 0, double originY = 0)
        : originX(originX), originY(originY), _width(width), _height(height), _pixels(std::size_t(width) * height) {}

    int width() const { return _width; }
    int height() const { return _height; }
    Pixel& at(int x, int y) { return _pixels[std::size_t(y) * _width + x]; }
    const Pixel& at(int x, int y) const { return _pixels[std::size_t(y) * _width + x]; }

    void lay(const Sprite& top, double x, double y, double strength = 1);  // its origin at (x, y)

    Image image() const;
    // As large as given, with the origin at (x, y).
    Image image(int width, int height, double x, double y) const;

    double originX = 0;
    double originY = 0;

private:
    int _width = 0;
    int _height = 0;
    std::vector<Pixel> _pixels;
};

// The film that turns light into colours, 0 to 1.
float developed(float light);

// Softens planes of `channels` numbers a pixel by a bell curve.
void soften(std::vector<float>& values, int width, int height, int channels, double deviation);
