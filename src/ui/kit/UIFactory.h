#pragma once
#include "enum/ui/ButtonEnum.h"
#include "enum/ui/PanelEnum.h"
#include "platform/Image.h"

// Pictures of the interface library by name. A missing one is empty, and is logged once.
struct UIFactory {
    // a box of size 0 takes the picture's size
    static std::shared_ptr<Image> getPanel(const std::string& name, const Rectangle& box);
    static std::shared_ptr<Bitmap> getBitmapData(const std::string& name);
    // The picture of a button's state: "Up", "RO", "Down", "Disabled" or "Selected". If it is missing, that of "Up".
    static std::shared_ptr<Bitmap> getSkin(const std::string& skin, const char* state);
};
