#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/Filter.h"
#include "platform/Geometry.h"
#include "platform/Spot.h"

class DisplayObject;
class Image;
class Renderer;

// A picture in memory. Any number of images may show it, and show at once what is drawn into it.
class Bitmap : public Object {
public:
    // Plain data, which workers may make: premultiplied, blue in the lowest byte.
    struct Pixels {
        int width = 0;
        int height = 0;
        std::vector<std::uint32_t> data;
        std::string file = {};  // what a large picture was decoded from
    };
    static Pixels decode(std::string_view file);  // PNG, JPEG or GIF; throws
    explicit Bitmap(Pixels pixels) : _pixels(std::move(pixels)) {}

    // Transparent, or filled with a colour.
    Bitmap(int width, int height, std::uint32_t color = 0, double alpha = 0);
    ~Bitmap() override;

    std::string png() const;  // the bytes of a file

    int width() const { return _pixels.width; }
    int height() const { return _pixels.height; }
    Rectangle rectangle() const { return {0, 0, double(width()), double(height())}; }

    std::uint32_t pixel(int x, int y) const;  // 0xAARRGGBB; 0 outside
    bool seen(int x, int y) const;            // the pixel is not clear, or nearly so
    void setPixel(int x, int y, std::uint32_t color, double alpha = 1);

    // These two replace what was there, its alpha included.
    void fill(const Rectangle& area, std::uint32_t color, double alpha = 1);
    void copy(const Bitmap& source, const Rectangle& area, Point to);
    void draw(const Bitmap& source, const Matrix& matrix = {}, const std::optional<Rectangle>& clip = {});
    // An object with all that is in it, its own place and scale left aside.
    void draw(DisplayObject& object, const Matrix& matrix = {});
    void apply(const Filter& filter);

    // Lets the memory go before the last holder does. The bitmap is empty then.
    void dispose();

    // The middle cell by which images of it are stretched, in pixels. Pictures of the library bring theirs.
    std::optional<Rectangle> grid;

private:
    friend class Image;
    friend class Painter;
    friend class Shape;
    void changed();
    void findFilled();
    void upload(Renderer& renderer);
    // To read or to change them. Those of a large file leave the memory once the card has them, and come back here.
    Pixels& pixels() const;

    mutable Pixels _pixels;
    unsigned _version = 1;
    Image* _firstImage = nullptr;  // the first of those that show it

    // Which squares hold anything, the pixels next to them included: large pictures are drawn without their empty
    // parts.
    static constexpr int SQUARE = 16;
    std::vector<char> _filled;  // in rows
    std::vector<bool> _seen;    // for each pixel, in rows: of a large file, whose pixels leave the memory

    // The card's copies.
    Spot _spot;
    unsigned _uploaded = 0;  // the version that lies there
    struct Filtered;
    std::vector<std::shared_ptr<Filtered>> _filtered;
};
