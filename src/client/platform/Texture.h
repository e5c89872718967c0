#pragma once
#include "platform/Bitmap.h"

// A whole bitmap, or a part of it: a frame of a sprite sheet. A trimmed frame is as large as `trim`, and the pixels of
// `region` begin at (-trim.x, -trim.y) in the frame.
class Texture : public Object {
public:
    explicit Texture(std::shared_ptr<Bitmap> bitmap)
        : bitmap(std::move(bitmap)), region(this->bitmap->rectangle()), trim{0, 0, region.width, region.height} {}
    Texture(const Texture& sheet, const Rectangle& region)
        : bitmap(sheet.bitmap), region(region), trim{0, 0, region.width, region.height} {}
    Texture(const Texture& sheet, const Rectangle& region, const Rectangle& trim)
        : bitmap(sheet.bitmap), region(region), trim(trim) {}

    double width() const { return trim.width; }
    double height() const { return trim.height; }

    const std::shared_ptr<Bitmap> bitmap;
    const Rectangle region;
    const Rectangle trim;
};
