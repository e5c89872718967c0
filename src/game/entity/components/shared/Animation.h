#pragma once
#include <cstdint>

#include "base/Signal.h"

class IRender;
class SpritePack;
class Texture;
enum class BlendMode;

// How an entity looks: the frames of a sprite pack, or a text. The animation system brings the frames and moves them
// on, the render system brings the object that shows them.
class Animation : public Object {
public:
    // What listeners are told.
    static constexpr int ANIMATION_READY = 0;         // its first frame is there
    static constexpr int ANIMATION_RENDER_ADDED = 1;  // it has come into view
    static constexpr int ANIMATION_COMPLETE = 2;      // its last frame has passed
    Signal<int, Animation&> onNotice;

    void init(const std::string& type, const std::string& label, bool center = false, int frame = 0, double fps = 30,
              bool visible = false, double offsetX = 0, double offsetY = 0);
    void destroy() override;

    // What it shows. The animation system takes a change up in its next pass.
    const std::string& type() const { return _type; }  // of the sprite pack
    void setType(const std::string& type);
    const std::string& label() const { return _label; }  // of the frames in it
    void setLabel(const std::string& label);
    const std::string& text() const { return _text; }  // of a name or a bar
    void setText(const std::string& text);
    bool labelChanged = false;
    bool textChanged = false;

    // The frames.
    std::shared_ptr<SpritePack> spritePack;
    int numberOfFrames = 1;
    int frame = 0;
    double fps = 30;
    double duration = -1;  // seconds for all of them; without any they go by fps
    double frameDuration() const { return duration > 0 ? duration / numberOfFrames : 1 / fps; }
    double time = 0;  // since the last step
    bool playing = true;
    bool replay = true;  // after the last one the first follows
    bool randomStart = false;
    bool destroyOnComplete = false;  // ends an explosion

    // The frame that is shown. The first one centres the entity, if that is wanted.
    const std::shared_ptr<Texture>& sprite() const { return _sprite; }
    void setSprite(std::shared_ptr<Texture> sprite);
    double width() const;
    double height() const;
    bool ready = false;  // there is something to show

    // How it is drawn.
    const std::shared_ptr<IRender>& render() const { return _render; }  // none while out of view
    void setRender(std::shared_ptr<IRender> render);
    bool visible = false;
    bool center = false;
    double offsetX = 0;  // from its picture's corner to its place, about which it turns
    double offsetY = 0;
    bool allowTransform = false;  // it turns and scales
    bool transformScaleFirst = true;
    double scaleX = 1;  // of a bar, how far it is filled
    double scaleY = 1;
    double alpha() const { return _alpha; }
    void setAlpha(double alpha);
    std::uint32_t color = 0;  // tints the frames, unless it is 0 or white; of a name it is the text's
    BlendMode blendMode{};

private:
    std::string _type;
    std::string _label;
    std::string _text;
    std::shared_ptr<Texture> _sprite;
    std::shared_ptr<IRender> _render;
    double _alpha = 1;
    double _centerX = 0;  // the part of the offset that centres it
    double _centerY = 0;
};
