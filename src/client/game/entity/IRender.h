#pragma once
#include <cstdint>
#include <memory>
#include <string>

class Animation;
class DisplayObject;
class Texture;
struct Point;

// The display object of an entity. RenderSystem creates it when the entity becomes visible, and removes it when the
// entity is hidden. For an entity that is part of another one's picture, BaseFactory::createPart() creates it.
class IRender {
public:
    virtual ~IRender() = default;
    // for position, size, scale, alpha and blend mode; a bar is filled by its scale
    virtual DisplayObject& display() = 0;
    bool shows(Point place);  // whether a pixel is visible at this place of the world

    virtual void updateFrame(const std::shared_ptr<Texture>& frame, const Animation& animation) = 0;

    // Rotates (in radians) and scales about the point (offsetX, offsetY) of the picture.
    virtual void applyTransform(double rotation, double scaleX, double scaleY, bool scaleFirst, double offsetX,
                                double offsetY);
    void addGlow(std::uint32_t color, double strength = 1, double blur = 1, double resolution = 0.5);
    void removeGlow();  // removes the glow that was added last

    virtual void setColor(std::uint32_t color);  // tints the picture; sets the text colour of names
    virtual void setText(const std::string&) {}  // for names and bars
};
