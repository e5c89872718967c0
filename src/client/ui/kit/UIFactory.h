#pragma once
#include "enum/ui/ButtonEnum.h"
#include "enum/ui/PanelEnum.h"
#include "platform/Image.h"

// Finds pictures of the interface library by name. If a picture is missing, getBitmapData() returns null, and logs that
// once.
struct UIFactory {
    // a box of size 0 takes the picture's size
    static std::shared_ptr<Image> getPanel(const std::string& name, const Rectangle& box);
    static std::shared_ptr<Bitmap> getBitmapData(const std::string& name);
    // Returns the picture of a button's state: "Up", "RO", "Down", "Disabled" or "Selected". If the skin has none for
    // this state, returns that of "Up".
    static std::shared_ptr<Bitmap> getSkin(const std::string& skin, const char* state);
};
