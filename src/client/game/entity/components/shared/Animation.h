#pragma once
#include <cstdint>

#include "base/Signal.h"

class IRender;
class SpritePack;
class Texture;
enum class BlendMode;

// How an entity looks: frames of a sprite pack, or a text. AnimationSystem loads and advances the frames, and
// RenderSystem provides the object that shows them.
class Animation : public Object {
public:
    enum Notice {
        ANIMATION_READY,         // the frames are loaded
        ANIMATION_RENDER_ADDED,  // the entity has become visible
        ANIMATION_COMPLETE       // the last frame has been shown
    };
    Signal<Notice, Animation&> onNotice;

    void init(const std::string& type, const std::string& label, bool center = false, int frame = 0, double fps = 30,
              bool visible = false, double offsetX = 0, double offsetY = 0);
    void destroy() override;

    // AnimationSystem applies changes of these values in its next update.
    const std::string& type() const { return _type; }  // name of the sprite pack
    void setType(const std::string& type);
    const std::string& label() const { return _label; }  // name of the frames in the pack
    void setLabel(const std::string& label);
    const std::string& text() const { return _text; }  // for names and bars
    void setText(const std::string& text);
    bool labelChanged = false;
    bool textChanged = false;

    // The frames.
    std::shared_ptr<SpritePack> spritePack;
    int numberOfFrames = 1;
    int frame = 0;
    double fps = 30;
    double duration = -1;  // seconds for all frames together; if not above 0, fps applies
    double frameDuration() const { return duration > 0 ? duration / numberOfFrames : 1 / fps; }
    double time = 0;  // seconds since the last change of the frame
    bool playing = true;
    bool replay = true;  // starts again after the last frame
    bool randomStart = false;
    bool destroyOnComplete = false;  // removes an explosion after its last frame

    // The frame that is shown; after setType() the old one until `ready`. If `center` is set, the first frame of each
    // type determines the offsets.
    const std::shared_ptr<Texture>& sprite() const { return _sprite; }
    void setSprite(std::shared_ptr<Texture> sprite);
    double width() const;
    double height() const;
    bool ready = false;  // a frame of the present type is loaded, or none is needed

    // How it is drawn.
    const std::shared_ptr<IRender>& render() const { return _render; }  // null while it isn't visible
    void setRender(std::shared_ptr<IRender> render);
    bool visible = false;
    bool center = false;
    double offsetX = 0;  // from the picture's corner to the entity's position, about which it rotates
    double offsetY = 0;
    bool allowTransform = false;  // rotates and scales the picture
    bool transformScaleFirst = true;
    double scaleX = 1;  // for bars: how far they are filled, 0 to 1
    double scaleY = 1;
    double alpha() const { return _alpha; }
    void setAlpha(double alpha);
    std::uint32_t color = 0;  // tints the frames, unless it is 0 or white; for names, the text colour
    BlendMode blendMode{};

private:
    std::string _type;
    std::string _label;
    std::string _text;
    std::shared_ptr<Texture> _sprite;
    std::shared_ptr<IRender> _render;
    double _alpha = 1;
    double _centerX = 0;  // the part of the offset that is due to `center`
    double _centerY = 0;
};
