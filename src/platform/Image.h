#pragma once
#include <array>

#include "platform/DisplayObject.h"
#include "platform/Texture.h"

// Shows a bitmap or a frame of a sheet. Upright and at full size, a bitmap lies on whole pixels, as texts do.
class Image : public DisplayObject {
public:
    explicit Image(std::shared_ptr<Bitmap> bitmap = nullptr);
    explicit Image(const std::shared_ptr<Texture>& texture);
    ~Image() override;

    const std::shared_ptr<Bitmap>& bitmap() const { return _bitmap; }
    void setBitmap(std::shared_ptr<Bitmap> bitmap);
    // Unless it is to take the frame's size, the image keeps its own and stretches the frame.
    void setTexture(const std::shared_ptr<Texture>& texture, bool resize = true);

    // Nine-slice: the grid is the middle cell, in pixels of the bitmap. The corners keep their size, the rest is
    // stretched to the given size, which is never below the bitmap's. Both stay for the next bitmaps that the grid
    // fits. Pictures of the library bring their own grid: they only need the size.
    void setGrid(const std::optional<Rectangle>& grid);
    void setGridSize(double width, double height);

    // These multiply the picture, and run into each other.
    void setCornerColors(std::uint32_t topLeft, std::uint32_t topRight, std::uint32_t bottomLeft,
                         std::uint32_t bottomRight);

    Rectangle extent() const override { return {0, 0, _width, _height}; }
    bool shows(Point own) const;  // something of the picture there: its clear pixels don't count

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
        std::array<std::uint32_t, 4> corners{};  // clockwise
        bool colored = false;
    };

    void attach(std::shared_ptr<Bitmap> bitmap);
    Details& details();
    bool stretched() const;  // by its grid
    std::shared_ptr<Bitmap> content() const;
    Rectangle fitToPixels(Matrix& matrix) const;
    void drawPart(Painter& painter, const Matrix& matrix, const Paint& paint, const Rectangle& from);
    std::vector<Rectangle> filledParts(const Rectangle& whole) const;
    void paintGrid(Painter& painter, const Matrix& matrix, const Paint& paint);

    std::shared_ptr<Bitmap> _bitmap;
    Image* _next = nullptr;  // of those that show the same bitmap
    Image* _previous = nullptr;
    Rectangle _region;  // of the bitmap
    Point _offset;      // of its pixels in the frame
    double _frameWidth = 0;
    double _frameHeight = 0;
    double _width = 0;
    double _height = 0;
    bool _snaps = true;
    std::unique_ptr<Details> _details;
};
