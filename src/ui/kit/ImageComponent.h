#pragma once
#include "platform/Container.h"
#include "ui/kit/Widget.h"

// A picture from the server in the middle of a box, never enlarged; in a box of no size it has its own. Of two that
// were asked for, the later one stays.
class ImageComponent : public Container {
public:
    explicit ImageComponent(const Rectangle& box);
    void load(const std::string& path, Action placed = {});  // below "assets/"; empty: none

private:
    const Rectangle _box;
    std::string _wanted;
    std::shared_ptr<Image> _image;
};
