#pragma once
#include <cstdint>
#include <string>
#include <vector>

// A picture of red, green, blue and alpha, 8 bits each. Colours are not multiplied by alpha.
class Image {
public:
    Image() = default;
    Image(int width, int height) : _width(width), _height(height), _pixels(std::size_t(width) * height * 4) {}

    int width() const { return _width; }
    int height() const { return _height; }
    std::uint8_t* at(int x, int y) { return &_pixels[(std::size_t(y) * _width + x) * 4]; }
    const std::uint8_t* at(int x, int y) const { return &_pixels[(std::size_t(y) * _width + x) * 4]; }

    void lay(const Image& top, int x, int y);  // draws `top` over this picture; parts beyond the edge are cut off
    Image cut(int x, int y, int width, int height) const;
    Image scaled(int width, int height) const;  // averages areas, so it is meant for making pictures smaller

    // The smallest rectangle that holds every pixel with alpha. Its width is 0 if there is none.
    struct Area {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };
    Area trim() const;

    std::string png() const;
    std::string jpeg(int quality = 90) const;  // alpha is dropped

private:
    int _width = 0;
    int _height = 0;
    std::vector<std::uint8_t> _pixels;
};
