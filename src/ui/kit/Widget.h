#pragma once
#include <functional>

#include "enum/ui/ButtonEnum.h"
#include "enum/ui/PanelEnum.h"
#include "platform/Container.h"
#include "ui/kit/Label.h"

class BitmapButton;
class Image;
class ImageComponent;
class InputField;
class Tooltip;

using Action = std::function<void()>;

// What screens and their parts are made of. Every part is asked for in the same order: look, box, text, action.
// Nothing has to be given back, and no action runs any more once its widget has been closed.
class Widget : public Container {
public:
    std::shared_ptr<Label> label(const Look& look, const Rectangle& box, const std::string& key = "");
    std::shared_ptr<Image> image(const std::string& name, const Rectangle& box);  // of no size: the picture's own
    // An area with a head. What is put into the answer stands below the head.
    std::shared_ptr<Widget> panel(const Rectangle& box, const std::string& title);
    std::shared_ptr<ImageComponent> picture(const Rectangle& box, const std::string& path = "");  // below "assets/"
    std::shared_ptr<ImageComponent> portrait(const Rectangle& box, const std::string& path,
                                             std::uint32_t tint = 0xFFFFFF);
    std::shared_ptr<BitmapButton> button(const std::string& skin, const Rectangle& box, const std::string& key,
                                         Action action);
    std::shared_ptr<InputField> input(const Rectangle& box, const std::string& prompt, int maxCharacters = 0);
    void tooltip(Interactive& target, std::function<std::string()> text);  // HTML, made anew each time; empty: none
    void clickable(Action action);  // all of it, for rows without a skin: it lights up under the pointer

    void deafen();  // it and all that is in it: nothing that they listen to reaches them any more

private:
    void clicked();
    void lightUp();
    void lightDown();

    Action _clicked;
    std::vector<std::shared_ptr<Tooltip>> _tooltips;
};

// What sells or leads far away, and has come or changed by itself: nothing in it takes a click for a second.
void holdClicks(Container& container);

// Fades an object in and out, down to an alpha, as long as it lives.
void pulse(DisplayObject& object, double least, double seconds);
