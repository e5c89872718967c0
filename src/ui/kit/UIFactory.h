#pragma once
#include "enum/ui/ButtonEnum.h"
#include "enum/ui/PanelEnum.h"
#include "platform/Image.h"

// Pictures of the interface library by name. A missing one shows nothing, and the log tells of it once.
struct UIFactory {
    static std::shared_ptr<Image> getPanel(const std::string& name, const Rectangle& box);  // no size: the picture's
    static std::shared_ptr<Bitmap> getBitmapData(const std::string& name);
    // Of a button in a state: "Up", "RO", "Down", "Disabled", "Selected". One that it lacks looks as it rests.
    static std::shared_ptr<Bitmap> getSkin(const std::string& skin, const char* state);
};
