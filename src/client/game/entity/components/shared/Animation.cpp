/*
 * Stores what an entity shows and passes some changes on to its display object. Changes of type,
 * label and text only set values and flags here, while alpha reaches an existing render at once.
 */
#include "game/entity/components/shared/Animation.h"

#include <utility>

#include "game/entity/IRender.h"
#include "model/asset/SpriteSheet.h"
#include "platform/DisplayObject.h"

void Animation::init(const std::string& type, const std::string& label, bool center, int frame, double fps,
                     bool visible, double offsetX, double offsetY) {
    _type = type;
    _label = label;
    this->center = center;
    this->frame = frame;
    this->fps = fps;
    this->visible = visible;
    this->offsetX = offsetX;
    this->offsetY = offsetY;
}

void Animation::destroy() {
    onNotice.removeAll();
    _render = nullptr;
    _sprite = nullptr;
    spritePack = nullptr;
}

// The old picture and its offsets stay until the first frame of the new pack is loaded.
void Animation::setType(const std::string& type) {
    _type = type;
    frame = 0;
    ready = false;
}

void Animation::setLabel(const std::string& label) {
    // Set only for a different label, and not reset here if the old one returns.
    if (_label != label) labelChanged = true;
    _label = label;
}

void Animation::setText(const std::string& text) {
    _text = text;
    textChanged = true;
}

void Animation::setSprite(std::shared_ptr<Texture> sprite) {
    // A null texture leaves the present picture and `ready` untouched.
    if (!sprite) return;
    _sprite = std::move(sprite);
    // exchange() marks the animation ready even if it isn't centred. Later frames of the same type
    // stop here, so the picture doesn't jitter when frame sizes differ.
    if (std::exchange(ready, true) || !center) return;
    // Replaces only the centring part and keeps the offset given by others: width 100 adds 50, and
    // a next type of width 60 adds 30 - 50 = -20.
    offsetX += width() / 2 - std::exchange(_centerX, width() / 2);
    offsetY += height() / 2 - std::exchange(_centerY, height() / 2);
}

double Animation::width() const {
    return _sprite ? _sprite->width() : 0;
}

double Animation::height() const {
    return _sprite ? _sprite->height() : 0;
}

void Animation::setRender(std::shared_ptr<IRender> render) {
    _render = std::move(render);
    // Removing the render with null sends no notice.
    if (_render) onNotice.dispatch(ANIMATION_RENDER_ADDED, *this);
}

void Animation::setAlpha(double alpha) {
    _alpha = alpha;
    if (_render) _render->display().setAlpha(alpha);
}
