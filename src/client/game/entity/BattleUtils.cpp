/*
 * Turns flat-plane headings and attach point prototypes into positions and angles as they are
 * drawn at a slant. Attach points are looked up by name in the PrototypeModel, while the scale
 * comes from the asset of the entity's prototype. moveToAttachPoint() combines the location and
 * rotation functions to place a child on its parent, so inject() must have filled both models
 * before.
 */
#include "game/entity/BattleUtils.h"

#include <cmath>
#include <numbers>

#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "orv/Entity.h"

void BattleUtils::inject(Context& context) {
    context.fill(_assetModel, _prototypeModel);
}

// Halving the sine squeezes the vertical part of the heading: 45° is drawn at about 26.6°, while
// 0° and 90° stay as they are.
double BattleUtils::isoCrunchAngle(double angle) {
    return std::atan2(std::sin(angle) * 0.5, std::cos(angle));
}

int BattleUtils::headingFrame(double angle) {
    constexpr double DEGREES_A_FRAME = 3.025;
    // fmod keeps the sign of the angle, so negative headings are shifted by a full turn. Rounding
    // to the nearest picture then gives 0 to 119; 90° / 3.025 = 29.75 becomes 30.
    double degrees = std::fmod(angle * 180 / std::numbers::pi, 360);
    if (degrees < 0) degrees += 360;
    return int(std::floor(degrees / DEGREES_A_FRAME + 0.5));
}

std::vector<PrototypeVOPtr> BattleUtils::attachPointsOf(const IPrototype& hull, std::string_view type) const {
    std::vector<PrototypeVOPtr> found;
    for (const Value& name : hull.getUnsafeValue("attachPoints").list()) {
        auto point = _prototypeModel->getAttachPoint(name.text());
        // Names without a prototype are skipped, so the result has no null entries.
        if (point && point->getUnsafeValue("attachPointType").text().starts_with(type)) found.push_back(point);
    }
    return found;
}

Point BattleUtils::getAttachPointLocation(const Entity& entity, const std::string& attachPoint) const {
    const Position& position = *entity.get<Position>();
    const Point own = position.point();
    auto point = _prototypeModel->getAttachPoint(attachPoint);
    const PrototypePtr& prototype = entity.get<Detail>()->prototypeVO;
    auto asset = prototype ? _assetModel->getEntityData(prototype->asset()) : nullptr;
    if (!point || !asset) return own;

    constexpr double FLATTENED = 0.5, RAISED = 0.866025;
    const double x = point->getUnsafeValue("x").number();
    const double y = point->getUnsafeValue("y").number();
    const double z = point->getUnsafeValue("z").number() * (attachPoint == "BaseTurret" ? -1 : 1);
    // The point's own direction from the hull's centre is added to the hull's rotation, still on
    // the flat plane.
    const double angle = position.rotation() + (x != 0 ? std::atan2(y, x) : 0);
    const double length = std::hypot(x, y) * asset->scale;
    // Flattening comes after the rotation, because the slant belongs to the view and not to the
    // hull. With scale 1 and z 0, a point at x = 10 on a hull turned by 90° lies 5 below or above
    // the centre, not 10.
    return {own.x + std::cos(angle) * length, own.y + std::sin(angle) * length * FLATTENED + z * RAISED * asset->scale};
}

double BattleUtils::getAttachPointRotation(const Entity& entity, const std::string& attachPoint) const {
    const double rotation = entity.get<Position>()->rotation();
    auto point = _prototypeModel->getAttachPoint(attachPoint);
    if (!point) return rotation;
    return isoCrunchAngle(rotation + point->getUnsafeValue("rotation").number() * std::numbers::pi / 180);
}

void BattleUtils::moveToAttachPoint(const Entity& parent, Entity& child, bool rotate) const {
    const PrototypePtr& prototype = child.get<Detail>()->prototypeVO;
    if (!prototype) return;
    const std::string attachPoint = prototype->name();
    Position& position = *child.get<Position>();
    // For an unknown attach point the child lands on the parent's own position.
    position.move(getAttachPointLocation(parent, attachPoint));
    if (rotate) position.setRotation(getAttachPointRotation(parent, attachPoint));
}
