#pragma once
#include <string>

#include "platform/Container.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/TextField.h"

// The parts from which the gallery's pages are made, in the style of the game.
namespace kit {

constexpr std::uint32_t BRIGHT = 0xECFFFF;
constexpr std::uint32_t PLAIN = 0xACD1FF;
constexpr std::uint32_t QUIET = 0x6F93B0;
constexpr std::uint32_t LIGHT = 0x6BD7FF;
constexpr std::uint32_t LINE = 0x1F4058;

std::shared_ptr<TextField> text(const std::string& text, double size = 12, std::uint32_t color = PLAIN,
                                double width = 0);
std::shared_ptr<TextField> capitals(const std::string& text, double size = 16, std::uint32_t color = BRIGHT);
// A line of small text beneath an exhibit.
void caption(Container& parent, const std::string& text, double x, double y, double width = 0);

// A frame with a title, which takes the upper HEAD units: place children below that.
class Panel : public Container {
public:
    Panel(const std::string& title, double width, double height);
    static constexpr double HEAD = 26;
};

class Button : public Container {
public:
    enum Kind { BLUE, GOLD, RED, GREEN };
    Button(const std::string& label, double width, double height = 30, Kind kind = BLUE);
    void setSelected(bool selected);
    Signal<Button&> onPress;

private:
    void onOver();
    void onOut();
    void onDown();
    void onUp();
    void onClick();
    void show();

    Kind _kind;
    double _width;
    double _height;
    std::shared_ptr<TextField> _label;
    bool _isOver = false;
    bool _isDown = false;
    bool _selected = false;
};

// A picture of a small ship that heads to the right. blueShip() and redShip() draw their pictures only once.
std::shared_ptr<Bitmap> ship(std::uint32_t paint, std::uint32_t light);
std::shared_ptr<Bitmap> blueShip();
std::shared_ptr<Bitmap> redShip();
// A skin with cut corners, for nine-slice.
std::shared_ptr<Bitmap> skin();

}  // namespace kit
