#include "game/entity/systems/starbase/Forcefield.h"

#include <algorithm>
#include <utility>

#include "game/entity/components/shared/Animation.h"
#include "game/entity/render/Render.h"
#include "model/starbase/BuildingVO.h"
#include "orv/Entity.h"

void Forcefield::measure(const BuildingVO& wall) {
    constexpr int PIECE = 5;  // cells
    const bool toTheRight = wall.sizeX() > PIECE;
    _count = std::max(1, (toTheRight ? wall.sizeX() : wall.sizeY()) / PIECE);
    const int before = std::exchange(_direction, toTheRight ? 1 : -1);
    if (_direction != before) goDark();
}

void Forcefield::goDark() {
    for (std::size_t i = 1; i < _pieces.size(); ++i) _pieces[i]->removeFromParent();
    _pieces.clear();
    _lit = 0;
}

bool Forcefield::advanceState(Entity& entity) {
    Animation& animation = *entity.get<Animation>();
    // Without a picture (the force field is off the screen) or with an outdated one (its direction has changed), it
    // goes dark. Once the picture is there, it lights up from the beginning.
    if (!animation.render() || !animation.ready || animation.labelChanged) {
        goDark();
        return true;
    }
    auto& sprite = static_cast<RenderSprite&>(*animation.render());
    if (_pieces.empty()) _pieces = {sprite.picture()};
    while (int(_pieces.size()) > _count) {
        _pieces.back()->removeFromParent();
        _pieces.pop_back();
    }
    while (int(_pieces.size()) < _count) {
        constexpr Point STEP{64.7, 32};
        const double number = double(_pieces.size());
        _pieces.push_back(
            sprite.addChild(make<Image>(animation.sprite()), STEP.x * number * _direction, STEP.y * number));
    }
    constexpr int FRAMES = 4;  // delay of each pair of pieces after the last one
    constexpr double STEP = 0.3;
    const int half = (_count + 1) / 2;
    _lit = std::min(_lit, FRAMES * half) + 1;
    for (int i = 0; i < _count; ++i) {
        const int pair = std::min(i, _count - 1 - i);
        _pieces[std::size_t(i)]->setAlpha(std::clamp((_lit - FRAMES * pair) * STEP, 0.0, 1.0));
    }
    return true;
}
