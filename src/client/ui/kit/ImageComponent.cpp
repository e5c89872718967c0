/*
 * Loads a picture by its path and fits it into the box, using _wanted to tell the latest request
 * from outdated ones.
 */
#include "ui/kit/ImageComponent.h"

#include <cmath>

#include "model/asset/AssetModel.h"
#include "platform/Image.h"

ImageComponent::ImageComponent(const Rectangle& box) : _box(box), _image(addChild(make<Image>())) {
    move(box.x, box.y);
}

void ImageComponent::load(const std::string& path, Action placed) {
    // Repeating the current path does nothing, and `placed` of the repeated call is dropped.
    if (path == _wanted) return;
    _wanted = path;
    _image->setBitmap(nullptr);
    if (path.empty()) return;
    auto arrived = [=, this](auto& bitmap, auto&) {
        if (path != _wanted) return;
        show(bitmap);
        if (placed) placed();
    };
    AssetModel::instance().getImage("assets/" + path, whileAlive(this, arrived));
}

void ImageComponent::show(const std::shared_ptr<Bitmap>& bitmap) {
    _image->setBitmap(bitmap);
    _image->setScale(1);
    if (_box.empty()) return;
    // In a box of 60 by 60, a picture of 120 by 80 gets the scale 0.5 and stands at (0, 10).
    _image->setScale(std::min({1.0, _box.width / _image->width(), _box.height / _image->height()}));
    _image->move(std::round((_box.width - _image->width()) / 2), std::round((_box.height - _image->height()) / 2));
}
