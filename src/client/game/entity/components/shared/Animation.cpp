#include "game/entity/components/shared/Animation.h"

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

// The animation isn't ready again before the first frame of the new pack is loaded.
void Animation::setType(const std::string& type) {
    _type = type;
    frame = 0;
    offsetX -= _centerX;
    offsetY -= _centerY;
    if (_render) _render->display().move(_render->display().x() + _centerX, _render->display().y() + _centerY);
    _centerX = 0;
    _centerY = 0;
    spritePack = nullptr;
    _sprite = nullptr;
    ready = false;
}

void Animation::setLabel(const std::string& label) {
    if (_label != label) labelChanged = true;
    _label = label;
}

void Animation::setText(const std::string& text) {
    _text = text;
    textChanged = true;
}

void Animation::setSprite(std::shared_ptr<Texture> sprite) {
    if (!sprite) return;
    bool first = !_sprite;
    _sprite = std::move(sprite);
    if (!first) return;
    if (center) {
        _centerX = width() / 2;
        _centerY = height() / 2;
        offsetX += _centerX;
        offsetY += _centerY;
    }
    ready = true;
}

double Animation::width() const {
    return _sprite ? _sprite->width() : 0;
}

double Animation::height() const {
    return _sprite ? _sprite->height() : 0;
}

void Animation::setRender(std::shared_ptr<IRender> render) {
    _render = std::move(render);
    if (_render) onNotice.dispatch(ANIMATION_RENDER_ADDED, *this);
}

void Animation::setAlpha(double alpha) {
    _alpha = alpha;
    if (_render) _render->display().setAlpha(alpha);
}
