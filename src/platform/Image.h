#pragma once
#include "platform/DisplayObject.h"
#include "platform/Texture.h"

// Shows a bitmap or a frame of a sheet.
class Image : public DisplayObject {
public:
    explicit Image(std::shared_ptr<Bitmap> bitmap = nullptr);
    explicit Image(std::shared_ptr<Texture> texture);

    const std::shared_ptr<Bitmap>& bitmap() const { return _bitmap; }
    void setBitmap(std::shared_ptr<Bitmap> bitmap);
    // Unless told to take the frame's size, the image keeps its own and stretches the frame.
    void setTexture(const std::shared_ptr<Texture>& texture, bool resize = true);

    // Nine-slice: the grid is the middle cell, in pixels of the bitmap. The corners keep their size, the rest is
    // stretched to the given size, which is never below the bitmap's.
    void setGrid(const std::optional<Rectangle>& grid);
    void setGridSize(double width, double height);

    // One colour for each corner, which multiply the picture.
    void setCornerColors(std::uint32_t topLeft, std::uint32_t topRight, std::uint32_t bottomLeft,
                         std::uint32_t bottomRight);

    bool smoothing = true;  // kept for who asks; drawing is always smooth

    Rectangle extent() const override { return {0, 0, _width, _height}; }

protected:
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;

private:
    friend class Painter;

    std::shared_ptr<Bitmap> _bitmap;
    Rectangle _region;  // of the bitmap
    Point _offset;      // of its pixels in the frame
    double _frameWidth = 0;
    double _frameHeight = 0;
    double _width = 0;
    double _height = 0;
    struct Details {
        std::optional<Rectangle> grid;
        std::uint32_t corners[4] = {0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF};
        bool colored = false;
    };
    std::unique_ptr<Details> _details;
};
