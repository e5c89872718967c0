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
using Condition = std::function<bool()>;

// The base of screens and their parts. The functions that add parts take their parameters in the same order: look, box,
// text, action. Parts end with their widget, and no action is called after the widget was closed.
class Widget : public Container {
public:
    std::shared_ptr<Label> label(const Look& look, const Rectangle& box, const std::string& key = "");
    // a box of size 0 takes the picture's size
    std::shared_ptr<Image> image(const std::string& name, const Rectangle& box);
    // An area with a title. Add its content to the returned widget, which lies below the title.
    std::shared_ptr<Widget> panel(const Rectangle& box, const std::string& title);
    // path below "assets/"; empty for no picture
    std::shared_ptr<ImageComponent> picture(const Rectangle& box, const std::string& path = "");
    std::shared_ptr<ImageComponent> portrait(const Rectangle& box, const std::string& path,
                                             std::uint32_t tint = 0xFFFFFF);
    std::shared_ptr<BitmapButton> button(const std::string& skin, const Rectangle& box, const std::string& key,
                                         Action action);
    // `purpose` names the text's draft, with the letter's recipient or whatever else it belongs to, or is
    // InputField::NO_DRAFT
    std::shared_ptr<InputField> input(const Rectangle& box, const std::string& prompt, int maxCharacters,
                                      const std::string& purpose);
    // `text` returns HTML, and is called each time the tooltip appears; an empty text shows no tooltip
    void tooltip(Interactive& target, std::function<std::string()> text);
    // Makes the whole widget react to clicks, and light up under the pointer: for rows without a skin.
    void clickable(Action action);

    void deafen();  // drops the listeners and tooltips of the widget and all its parts

private:
    void clicked();
    void lightUp();
    void lightDown();

    Action _clicked;
    std::vector<std::shared_ptr<Tooltip>> _tooltips;
};

// Ignores clicks in a container for a second. Used when something that costs palladium or leads elsewhere has appeared
// or changed by itself.
void holdClicks(Container& container);

// Fades an object to the opacity `least` and back to 1 again and again, as long as it exists. Each way takes `seconds`.
void pulse(DisplayObject& object, double least, double seconds);
