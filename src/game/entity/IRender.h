#pragma once
#include <cstdint>
#include <memory>
#include <string>

class Animation;
class DisplayObject;
class Texture;
struct Point;

// What shows an entity: an object of the display, on either render path. The render system makes it when the entity
// comes into view, and takes it away when the entity has left.
class IRender {
public:
    virtual ~IRender() = default;
    virtual DisplayObject& display() = 0;  // its place, size, scale, alpha and blend mode; a bar scales its filling
    bool shows(Point place);               // something of its pictures there in the world: clear pixels don't count

    virtual void updateFrame(const std::shared_ptr<Texture>& frame, const Animation& animation) = 0;

    // Turns and scales about a point of its own. The angle is in radians.
    virtual void applyTransform(double rotation, double scaleX, double scaleY, bool scaleFirst, double offsetX,
                                double offsetY);
    void addGlow(std::uint32_t color, double strength = 1, double blur = 1, double resolution = 0.5);
    void removeGlow();  // the last one

    virtual void setColor(std::uint32_t color);  // multiplies its picture; of a name it is the text's
    virtual void setText(const std::string&) {}  // of names and bars
};
