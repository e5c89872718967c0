#pragma once
#include "platform/Container.h"
#include "ui/kit/Widget.h"

class Bitmap;

// A picture from the server, centred in a box and never enlarged. A box of size 0 takes the picture's own size. If
// another picture is requested before the first one arrives, the later request counts.
class ImageComponent : public Container {
public:
    explicit ImageComponent(const Rectangle& box);
    // path below "assets/"; empty for no picture; `placed` is called once the picture is shown
    void load(const std::string& path, Action placed = {});

private:
    void show(const std::shared_ptr<Bitmap>& bitmap);

    const Rectangle _box;
    std::string _wanted;
    std::shared_ptr<Image> _image;
};
