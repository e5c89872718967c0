#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"
#include "base/Object.h"
#include "platform/Filter.h"
#include "platform/Spot.h"

class DisplayObject;
class Image;
class Renderer;

// A picture in memory. Any number of images may show the same bitmap; all of them show its changes.
class Bitmap : public Object {
public:
    // Pixels as plain data, which worker threads may create. They are premultiplied, with blue in the lowest byte.
    struct Pixels {
        int width = 0;
        int height = 0;
        std::vector<std::uint32_t> data;
        // the compressed file of a large picture, to decode it again; empty for others, and once pixels() was called
        std::string file = {};
    };
    // reads PNG, JPEG or GIF; throws if the file is damaged or the picture too large
    static Pixels decode(std::string_view file);
    explicit Bitmap(Pixels pixels) : _pixels(std::move(pixels)) {}

    // Transparent, or filled with a colour.
    Bitmap(int width, int height, std::uint32_t color = 0, double alpha = 0);
    ~Bitmap() override;

    std::string png() const;  // as a PNG file

    int width() const { return _pixels.width; }
    int height() const { return _pixels.height; }
    Rectangle rectangle() const { return {0, 0, double(width()), double(height())}; }

    std::uint32_t pixel(int x, int y) const;  // 0xAARRGGBB, not premultiplied; 0 outside the picture
    bool seen(int x, int y) const;            // whether the alpha is at least 32 of 255; false outside the picture
    void setPixel(int x, int y, std::uint32_t color, double alpha = 1);

    // fill() and copy() replace pixels, alpha included, instead of blending.
    void fill(const Rectangle& area, std::uint32_t color, double alpha = 1);
    void copy(const Bitmap& source, const Rectangle& area, Point to);
    void draw(const Bitmap& source, const Matrix& matrix = {}, const std::optional<Rectangle>& clip = {});
    // Draws an object with its children. The object's own position, scale and colour are ignored. Throws without a
    // window.
    void draw(DisplayObject& object, const Matrix& matrix = {});
    void apply(const Filter& filter);

    // Frees the pixels at once, although others may still hold the bitmap. Its size is 0 afterwards.
    void dispose();

    // The middle cell for images that stretch the bitmap by nine slices, in pixels; empty if the bitmap has none.
    // Library sets it for the pictures that have a grid in the library file.
    std::optional<Rectangle> grid;

private:
    friend class Image;
    friend class Painter;
    friend class Shape;
    void changed();
    void findFilled();
    void upload(Renderer& renderer);
    // Returns the pixels for reading and changing. upload() frees those of a large file: pixels() then decodes the file
    // again, and keeps its pixels from then on.
    Pixels& pixels() const;

    mutable Pixels _pixels;
    unsigned _version = 1;
    Image* _firstImage = nullptr;  // head of the list of images that show this bitmap

    // Large pictures are drawn without their empty squares. A square is empty if all pixels in it and next to it are
    // transparent.
    static constexpr int SQUARE = 16;
    std::vector<char> _filled;  // for each square, row by row
    std::vector<bool> _seen;    // seen() for each pixel, row by row: only of a large file, whose pixels are freed

    // Copies on the graphics card.
    Spot _spot;
    unsigned _uploaded = 0;  // the _version that was uploaded last
    struct Filtered;
    std::vector<std::shared_ptr<Filtered>> _filtered;
};
