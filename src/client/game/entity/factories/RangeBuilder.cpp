/*
 * Turns the reach of guns, shields and pylons into pictures and stores them by key. The three
 * public methods describe a range as a list of functions that add outlines to a shape, and build a
 * key from the values behind it. draw() returns the stored picture for a known key, otherwise it
 * runs the functions, adds the glow and stores the result. The faction's colour isn't part of the
 * key, so cleanup() must be called when the player's faction changes. It also ends the life of the
 * references returned so far.
 */
#include "game/entity/factories/RangeBuilder.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <set>

#include "base/Numbers.h"
#include "game/entity/AllegianceUtil.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Filter.h"
#include "platform/Shape.h"
#include "util/StatCalcUtil.h"

namespace {

// Angles run counterclockwise from the right, while y grows downwards, hence the minus: 90 degrees
// at distance 10 gives about (0, -10).
Point toward(double degrees, double distance) {
    const double angle = degrees * std::numbers::pi / 180;
    return {distance * std::cos(angle), -distance * std::sin(angle)};
}

// A minimum of 0 leaves a single circle, so no point is drawn in the middle.
void drawRing(Shape& shape, double minRange, double maxRange) {
    shape.circle(0, 0, maxRange);
    if (minRange > 0) shape.circle(0, 0, minRange);
}

// The sector that a gun covers. It begins at the gun, but its outer edge is an arc around the middle of the ship.
void drawWedge(Shape& shape, Point gun, double begin, double arc, double minRange, double maxRange) {
    constexpr double STEP = 45;  // degrees; largest angle of a single curve
    // An arc of 100 degrees becomes three curves of 33.3 degrees. The arc must be above 0, or the
    // outer edge would have no curve at all.
    const int steps = int(std::ceil(arc / STEP));
    auto near = [&](double angle) { return gun + toward(angle, minRange); };
    const Point first = near(begin), last = near(begin + arc), far = toward(begin, maxRange);
    shape.moveTo(first.x, first.y).lineTo(far.x, far.y);
    for (int i = 1; i <= steps; ++i) {
        const double step = arc / steps;
        // The control point lies where the tangents at both ends of the curve meet, hence outside
        // the circle. For a step of 45 degrees and a range of 100 it is 100 / cos(22.5°), about
        // 108 from the middle.
        const Point control = toward(begin + (i - 0.5) * step, maxRange / std::cos(step / 2 * std::numbers::pi / 180));
        const Point end = toward(begin + i * step, maxRange);
        shape.curveTo(control.x, control.y, end.x, end.y);
    }
    shape.lineTo(last.x, last.y).close();
}

}  // namespace

void RangeBuilder::inject(Context& context) {
    context.fill(_prototypeModel);
}

// Draws a faint area with a glowing edge, or returns the picture if `key` is known. The edge of a building's range also
// glows inwards, as only one building is selected at a time.
const RangeBuilder::Range& RangeBuilder::draw(const std::string& key, const std::vector<Part>& parts, Subject subject,
                                              double faint) {
    // Whatever changes the shape or its faintness must be in the key, or a wrong picture is
    // returned here.
    if (auto known = _ranges.find(key); known != _ranges.end()) return known->second;
    const bool shines = subject == BUILDING;
    const std::string& faction = subject == BUILDING ? currentUser().faction : currentUser().battleFaction;
    constexpr double MARGIN = 10;
    const std::uint32_t color = AllegianceUtil::getLightColor(faction);
    auto edge = make<Shape>(), area = make<Shape>();
    // Both shapes get the same outlines, so a part runs twice and must give the same result both
    // times. It starts with a fill of its own, which lets the faint areas of several guns add up
    // where they overlap.
    for (const Part& part : parts) {
        part(edge->fill(color));
        part(area->fill(AllegianceUtil::getFactionRangeColor(faction), faint));
    }
    const Rectangle extent = edge->extent();
    // Moves the outline into the picture and leaves a margin for the glow. A ring of 1000 reaches
    // from -1000 to 1000, so its centre is at 1010 units and the picture is 1010 pixels wide.
    const Point center{MARGIN - extent.x, MARGIN - extent.y};
    const Matrix place{PIXELS_A_UNIT, 0, 0, PIXELS_A_UNIT, center.x * PIXELS_A_UNIT, center.y * PIXELS_A_UNIT};
    auto picture = make<Bitmap>(int(std::ceil((extent.width + 2 * MARGIN) * PIXELS_A_UNIT)),
                                int(std::ceil((extent.height + 2 * MARGIN) * PIXELS_A_UNIT)));
    picture->draw(*edge, place);
    std::shared_ptr<Bitmap> inside;
    if (shines) {
        Filter shine = Filter::innerGlow(color, 0.55, 90 * PIXELS_A_UNIT, 1.6, 2);
        shine.knockout = true;
        inside = make<Bitmap>(picture->width(), picture->height());
        // The inner glow needs the solid shape, so it is copied before the outer glow replaces the
        // picture.
        inside->copy(*picture, picture->rectangle(), {});
        inside->apply(shine);
    }
    Filter line =
        shines ? Filter::glow(color, 1, 10 * PIXELS_A_UNIT, 8) : Filter::glow(color, 0.5, 6 * PIXELS_A_UNIT, 5);
    line.knockout = true;
    picture->apply(line);
    if (inside) picture->draw(*inside);
    // The area comes last, so that the filters don't act on it.
    picture->draw(*area, place);
    // References to entries of a std::map stay valid when others are added, so callers may hold
    // them until cleanup().
    return _ranges[key] = {make<Texture>(picture), center};
}

const RangeBuilder::Range& RangeBuilder::drawStarbaseRange(double maxRange, double minRange) {
    return draw(numberText(maxRange) + "-" + numberText(minRange),
                {[=](Shape& shape) { drawRing(shape, minRange, maxRange); }}, BUILDING);
}

// Four arms along the rows and columns of the grid, which are drawn diagonally.
const RangeBuilder::Range& RangeBuilder::drawPylonRange(int length) {
    // World units: a length of 3 gives arms that reach 270 from the middle and are 20 wide.
    constexpr double CELL = 90, HALF = 10;
    std::vector<Part> arms;
    for (int angle : {45, 135, 225, 315})
        arms.push_back([=](Shape& shape) {
            // `side` is `along` turned by a right angle, half an arm long across, so the four
            // corners lie on both sides of the axis.
            const Point along = toward(angle, 1), side{-along.y * HALF, along.x * HALF};
            const Point end = along * length * CELL;
            shape.polygon({side, end + side, end - side, side * -1});
        });
    return draw("Pylon" + std::to_string(length), arms, BUILDING);
}

const RangeBuilder::Range& RangeBuilder::drawShipRange(const ShipVO& ship, Company company) {
    constexpr double HALF = 180, NARROWEST = 5;
    std::vector<Part> parts;
    std::set<std::pair<double, double>> rings;
    std::string key = "Ship";
    for (const Value& name : ship.slots()) {
        auto module = ship.modules().find(name.text());
        // Empty slots and modules without a range add neither a part nor text to the key.
        if (module == ship.modules().end() || !module->second || !StatCalcUtil::hasRange(*module->second)) continue;
        auto slot = _prototypeModel->getSlotPrototype(name.text());
        auto mount = slot ? _prototypeModel->getAttachPointByType(ship.getUnsafeValue("attachGroup").text(),
                                                                  slot->getUnsafeValue("attachPointType").text())
                          : nullptr;
        if (!mount) continue;
        const double minRange = StatCalcUtil::entityStatCalc(ship, "minRange", 0, name.text());
        const double maxRange = StatCalcUtil::entityStatCalc(ship, "maxRange", 0, name.text());
        key += "," + module->second->name() + "@" + mount->name() + ":" + numberText(minRange) + "-" +
               numberText(maxRange);
        // Half of the covered angle: a tolerance of 30 and a pivot range of 20 give 50, so the
        // wedge spans 100 degrees around the mount's rotation.
        double half =
            module->second->getUnsafeValue("angleTolerance").number() + slot->getUnsafeValue("pivotRange").number();
        if (half >= HALF) {
            // Full circles lie around the middle of the ship wherever the gun is mounted, so equal
            // ones are drawn once and don't brighten each other.
            if (rings.insert({minRange, maxRange}).second)
                parts.push_back([=](Shape& shape) { drawRing(shape, minRange, maxRange); });
            continue;
        }
        // A gun that can't turn would have a wedge without width, so it gets 5 degrees to either
        // side.
        if (half == 0) half = NARROWEST;
        const Point gun{mount->getUnsafeValue("x").number(), mount->getUnsafeValue("y").number()};
        const double begin = mount->getUnsafeValue("rotation").number() - half;
        parts.push_back([=](Shape& shape) { drawWedge(shape, gun, begin, 2 * half, minRange, maxRange); });
    }
    // With other ships, four parts get 0.07 / 4 = 0.0175 each. The lower limit of 1 avoids a
    // division by zero for a ship without ranges. The count is in the key because the same ship
    // can have a bright and a faint picture.
    const std::size_t layers = company == ALONE ? 1 : std::max<std::size_t>(parts.size(), 1);
    return draw(key + "/" + std::to_string(layers), parts, SHIP, FAINT / double(layers));
}
