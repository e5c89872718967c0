#pragma once
#include <array>

#include "platform/DisplayObject.h"
#include "platform/Texture.h"

// Shows a bitmap or a frame of a sprite sheet. A bitmap that isn't turned is aligned to whole pixels, as texts are.
class Image : public DisplayObject {
public:
    explicit Image(std::shared_ptr<Bitmap> bitmap = nullptr);
    explicit Image(const std::shared_ptr<Texture>& texture);
    ~Image() override;

    const std::shared_ptr<Bitmap>& bitmap() const { return _bitmap; }
    void setBitmap(std::shared_ptr<Bitmap> bitmap);
    // With `resize`, the image takes the frame's size. Otherwise it keeps its own size and stretches the frame.
    void setTexture(const std::shared_ptr<Texture>& texture, bool resize = true);

    // Nine-slice: `grid` is the middle cell, in pixels of the bitmap. The corners keep their size, the other cells are
    // stretched so that the image has the size of setGridSize(), but at least the bitmap's. If another bitmap is set,
    // grid and size stay as long as the grid fits that bitmap. Bitmaps with a grid of their own need only
    // setGridSize().
    void setGrid(const std::optional<Rectangle>& grid);
    void setGridSize(double width, double height);

    // Multiplies the picture by a gradient between these four colours.
    void setCornerColors(std::uint32_t topLeft, std::uint32_t topRight, std::uint32_t bottomLeft,
                         std::uint32_t bottomRight);

    Rectangle extent() const override { return {0, 0, _width, _height}; }
    bool shows(Point own) const;  // whether the picture has a visible pixel there

protected:
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    bool paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                       const std::vector<Filter>& filters) override;
    Rectangle ink(const Matrix& matrix) const override;

private:
    friend class Bitmap;
    friend class Painter;
    struct Details {
        std::optional<Rectangle> grid;
        std::array<std::uint32_t, 4> corners{};  // clockwise from the upper left corner
        bool colored = false;
    };

    void attach(std::shared_ptr<Bitmap> bitmap);
    Details& details();
    bool stretched() const;  // whether the grid stretches the bitmap
    std::shared_ptr<Bitmap> content() const;
    Rectangle fitToPixels(Matrix& matrix) const;
    void drawPart(Painter& painter, const Matrix& matrix, const Paint& paint, const Rectangle& from);
    std::vector<Rectangle> filledParts(const Rectangle& whole) const;
    void paintGrid(Painter& painter, const Matrix& matrix, const Paint& paint);

    std::shared_ptr<Bitmap> _bitmap;
    Image* _next = nullptr;  // in the bitmap's list of images that show it
    Image* _previous = nullptr;
    Rectangle _region;  // the part of the bitmap that is shown
    Point _offset;      // position of the region in the frame: trimmed frames are larger
    double _frameWidth = 0;
    double _frameHeight = 0;
    double _width = 0;
    double _height = 0;
    bool _snaps = true;
    std::unique_ptr<Details> _details;
};
