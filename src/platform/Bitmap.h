#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/Filter.h"
#include "platform/Geometry.h"

class DisplayObject;

// A picture in memory. Any number of Images may show it, and show at once what is drawn into it.
class Bitmap : public Object {
public:
    // Transparent, or filled with a colour.
    Bitmap(int width, int height, std::uint32_t color = 0, double alpha = 0);
    ~Bitmap() override;

    // From the bytes of a PNG, JPEG or GIF file; throws. Workers may decode: see Pixels.
    static std::shared_ptr<Bitmap> decode(std::string_view file);
    std::string png() const;
    void save(const std::string& path) const;  // as PNG; throws

    int width() const { return _width; }
    int height() const { return _height; }
    Rectangle rectangle() const { return {0, 0, double(_width), double(_height)}; }

    std::uint32_t pixel(int x, int y) const;  // 0xAARRGGBB; 0 outside
    void setPixel(int x, int y, std::uint32_t color, double alpha = 1);

    void fill(const Rectangle& area, std::uint32_t color, double alpha = 1);  // replaces what was there
    void copy(const Bitmap& source, const Rectangle& area, Point to);         // replaces, alpha included
    void draw(const Bitmap& source, const Matrix& matrix = {}, const Rectangle* clip = nullptr, bool smoothing = true);
    void draw(DisplayObject& source, const Matrix& matrix = {});  // with its children and filters
    void apply(const Filter& filter);

    // Lets the memory go; the bitmap is then empty.
    void dispose();

    // Pictures that lie side by side must not show the seams between them.
    void setTile(bool tile);

    // Plain data, for workers: premultiplied, blue in the lowest byte.
    struct Pixels {
        int width = 0;
        int height = 0;
        std::vector<std::uint32_t> data;
    };
    static Pixels decodePixels(std::string_view file);
    explicit Bitmap(Pixels pixels);
    const std::uint32_t* data() const { return _pixels.data(); }

private:
    friend class Painter;
    friend class Shape;
    struct Surface;
    void changed();

    int _width;
    int _height;
    std::vector<std::uint32_t> _pixels;
    int _id;
    unsigned _version = 1;
    bool _tile = false;
};
