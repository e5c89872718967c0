/*
 * Builds short-lived marks over the world: selection rings, destination icons, route lines, the
 * selection box and range pictures. Each public method that makes a new mark ends in add(), which
 * puts the entity into the world and wraps it in a pointer that takes it out again. Rings and
 * icons use frames of a sprite pack, while lines, boxes and ranges go through createPicture() with
 * a texture drawn at run time. Ranges come from RangeBuilder, and showRange() turns their pixels
 * back into world units. Route lines share one cached texture, which clearRanges() drops together
 * with the stored ranges.
 */
#include "game/entity/factories/InteractFactory.h"

#include <algorithm>
#include <cmath>

#include "Place.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/starbase/Building.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Texture.h"

namespace {

// Size of the line's picture in pixels. updateRouteLine() divides by the length to stretch the
// picture, so both must use the same constant.
constexpr double LINE_LENGTH = 100, LINE_HEIGHT = 9;

// Returns 0, which stands for no colour, if the faction is none of these four.
std::uint32_t markColor(std::string_view faction) {
    if (faction == FactionEnum::VUR) return 0x3FD2FF;
    if (faction == FactionEnum::ZAVOVOVUDIV) return 0xAF4DFF;
    if (faction == FactionEnum::ZIRIRAZA) return 0xFFAC3F;
    return faction == FactionEnum::CASTOVAR ? 0x00FF00 : 0;
}

// A line in the player's colour with a white core.
std::shared_ptr<Texture> drawLine() {
    constexpr double SOFT = 0.6, CORE = 3, CORE_ALPHA = 0.5;
    constexpr std::uint32_t WHITE = 0xFFFFFF;
    auto core = make<Bitmap>(int(LINE_LENGTH), int(CORE), WHITE, CORE_ALPHA);
    auto line = make<Bitmap>(int(LINE_LENGTH), int(LINE_HEIGHT), AllegianceUtil::getPlayerColor(), SOFT);
    // Centres the core: (9 - 3) / 2 = 3 leaves three rows of the soft colour above it and three
    // below.
    line->draw(*core, Matrix().translate(0, (LINE_HEIGHT - CORE) / 2));
    return make<Texture>(line);
}

}  // namespace

void InteractFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_fleetModel, _rangeBuilder);
}

// In a battle the player may fight for another faction.
const std::string& InteractFactory::faction() {
    return isInBattle() ? currentUser().battleFaction : currentUser().faction;
}

// The returned pointer has its own count, apart from that of `mark`. Its deleter frees nothing
// itself: it holds a copy of `mark`, which keeps the entity alive while the mark is in use, and
// calls removeEntity() when the last Mark goes. The game is held as a plain pointer, so it must
// outlive the marks.
InteractFactory::Mark InteractFactory::add(const EntityPtr& mark) {
    addEntity(mark);
    return {mark.get(), [mark, game = _game](Entity*) { game->removeEntity(*mark); }};
}

InteractFactory::Mark InteractFactory::showDestination(Point place) {
    constexpr double SIZE = 0.75;
    auto mark = createEntity("", CategoryEnum::VFX, TypeEnum::SHIELD);
    createPosition(*mark, place, LayerEnum::VFX);
    createAnimation(*mark, {.label = "Destinationicon",
                            .center = true,
                            .scaleX = SIZE,
                            .scaleY = SIZE,
                            .transform = true,
                            .color = markColor(faction()),
                            .visible = true});
    return add(mark);
}

// Picks frames, size and colour by the kind of target. The target needs Detail and Position, and a
// building also needs Building. Callers must expect null, as a force field gets no ring.
InteractFactory::Mark InteractFactory::showSelection(Entity& target) {
    const Detail& detail = *target.get<Detail>();
    const bool isShip = detail.category == CategoryEnum::SHIP, isBuilding = detail.category == CategoryEnum::BUILDING;
    if (isBuilding && detail.type() == TypeEnum::FORCEFIELD) return nullptr;
    const bool mine = target.has<Owned>();
    const char* label = mine ? "Selector" : "EnemySelector";
    double scale = 1;
    std::uint32_t color = 0;
    if (isShip) {
        constexpr double MARK_RADIUS = 60;
        // The ring grows with large ships but never shrinks below its own size: a radius of 90
        // gives 1.5, while 30 would give 0.5 and is raised to 1. A ship without an asset record
        // keeps 1.
        if (detail.assetVO) scale = std::max(1.0, detail.assetVO->radius / MARK_RADIUS);
        if (mine) color = AllegianceUtil::getFactionColor(faction());
    } else if (isBuilding) {
        constexpr double SMALLEST = 1.2, CELLS = 5;
        // CELLS is a double, so the division keeps its fraction: a building 8 cells wide gets 1.6,
        // and one of 5 cells would get 1 and is raised to 1.2.
        scale = std::max(SMALLEST, target.get<Building>()->buildingVO->sizeX() / CELLS);
    } else {
        // Things that are neither ships nor buildings share one label, whoever owns them, so this
        // replaces the label chosen above.
        if (detail.isWreck() && detail.type() != TypeEnum::DERELICT_CASTOVAR) scale = 0.5;
        color = markColor(faction());
        label = "BaseSelector";
    }
    auto mark = createEntity("", CategoryEnum::VFX, TypeEnum::SHIELD);
    Position& place = *target.get<Position>();
    Position& position = createPosition(*mark, place.point(), LayerEnum::MISC);
    position.ignoreRotation = true;
    // The link makes the ring follow the target, so nobody has to update its place.
    place.addLink(position);
    createAnimation(*mark, {.label = label,
                            .center = true,
                            .scaleX = scale,
                            .scaleY = scale,
                            .transform = true,
                            .color = color,
                            .visible = true});
    return add(mark);
}

// Creates a mark from a picture that the client has drawn itself, so it doesn't wait for a sprite sheet. The mark moves
// with its owner, unless that is null.
InteractFactory::Mark InteractFactory::createPicture(std::shared_ptr<Texture> picture, Position* owner,
                                                     const Look& look, LayerEnum layer) {
    auto mark = createEntity("", CategoryEnum::VFX, TypeEnum::SHIELD);
    Position& position = createPosition(*mark, owner ? owner->point() : Point{}, layer, owner ? owner->rotation() : 0);
    if (owner) owner->addLink(position);
    Animation& animation = createAnimation(*mark, look);
    // Without an owner the picture is scaled along its own axes and then turned. A route line
    // needs this order: its length is stretched along x before it is rotated toward the
    // destination.
    animation.transformScaleFirst = !owner;  // ranges are rotated first, then flattened: they lie on the ground
    // The picture is set directly on the next line, so the animation mustn't look for frames by
    // its label.
    animation.labelChanged = false;
    animation.setSprite(std::move(picture));
    return add(mark);
}

// The texture is drawn on first use and then shared by the route lines. The offset of half its
// height, 4.5 pixels, puts the middle of the line on the path.
InteractFactory::Mark InteractFactory::createRouteLine(const Entity& fleet) {
    if (!_line) _line = drawLine();
    auto line = createPicture(_line, nullptr, {.offsetY = LINE_HEIGHT / 2, .transform = true, .visible = true});
    updateRouteLine(*line, fleet);
    return line;
}

// Call this again whenever the fleet or its destination has moved, as the line isn't linked to the
// fleet. From (0, 0) to (300, 400) the distance is 500, so scaleX becomes 5 and the angle about
// 0.93 radians. The fleet needs Position and Move.
void InteractFactory::updateRouteLine(Entity& line, const Entity& fleet) {
    const Point from = fleet.get<Position>()->point(), to = fleet.get<Move>()->destination;
    line.get<Animation>()->scaleX = distance(from, to) / LINE_LENGTH;
    Position& position = *line.get<Position>();
    position.move(from);
    position.setRotation(std::atan2(to.y - from.y, to.x - from.x));
    position.dirty = true;
}

// Callers pass back the box that they got before, so that a drag changes one entity instead of
// creating new ones.
InteractFactory::Mark InteractFactory::showMultiShipSelection(Mark box, const Rectangle& area) {
    constexpr double SOFT = 0.25;
    constexpr int SIDE = 64;  // pixels; a smaller picture would have blurred edges when it is stretched
    if (!box) {
        auto square = make<Texture>(make<Bitmap>(SIDE, SIDE, AllegianceUtil::getPlayerColor(), SOFT));
        box = createPicture(square, nullptr, {.transform = true, .visible = true});
    }
    // An area of 128 by 32 scales the square of 64 pixels by 2 and 0.5. Its corner lies at the
    // area's x and y, as the picture isn't centred.
    box->get<Animation>()->scaleX = area.width / SIDE;
    box->get<Animation>()->scaleY = area.height / SIDE;
    box->get<Position>()->move(area.x, area.y);
    box->get<Position>()->dirty = true;
    return box;
}

// Pylons and other buildings take their range from the shield radius, but a point defense platform
// takes it from its first module.
InteractFactory::Mark InteractFactory::createRange(Entity& entity) {
    constexpr double LARGEST = 1000;  // pictures of longer ranges are stretched
    const BuildingVO& building = *entity.get<Building>()->buildingVO;
    const std::string kind = building.itemClass();
    if (kind == TypeEnum::PYLON) return showRange(entity, _rangeBuilder->drawPylonRange(building.shieldRadius()));
    if (kind != TypeEnum::POINT_DEFENSE_PLATFORM)
        return showRange(entity, _rangeBuilder->drawStarbaseRange(building.shieldRadius()));
    auto gun = building.firstModule();
    if (!gun) return nullptr;
    const double maxRange = gun->getUnsafeValue("maxRange").number(),
                 minRange = gun->getUnsafeValue("minRange").number();
    // A maximum of 2500 and a minimum of 500 give 2.5, so the picture is drawn for 1000 and 200
    // and showRange() stretches it by 2.5. Up to 1000 the factor stays 1.
    const double larger = std::max(1.0, maxRange / LARGEST);
    return showRange(entity, _rangeBuilder->drawStarbaseRange(maxRange / larger, minRange / larger), larger);
}

InteractFactory::Mark InteractFactory::createShipRange(Entity& ship, RangeBuilder::Company company) {
    if (auto record = _fleetModel->getShip(ship.id))
        return showRange(ship, _rangeBuilder->drawShipRange(*record, company));
    // This record may be a local one, because the range that comes back holds a picture and a
    // point but no reference to the ship.
    ShipVO lent;  // the ship isn't the player's own: he gets it for a simulated mission
    lent.setPrototype(_prototypeModel->getShipPrototype(ship.get<Detail>()->prototypeVO->name()));
    lent.setModules(ship.get<Modules>()->bySlot);
    return showRange(ship, _rangeBuilder->drawShipRange(lent, company));
}

// `larger` is the factor by which the range was reduced for drawing. At half a pixel per unit, a
// factor of 1 gives a scale of 2 across and 1 down, which flattens circles to half their height.
InteractFactory::Mark InteractFactory::showRange(Entity& entity, const RangeBuilder::Range& range, double larger) {
    const double scale = larger / RangeBuilder::PIXELS_A_UNIT;
    // above the buildings, which would hide it
    const LayerEnum layer = entity.has<Building>() ? LayerEnum::SHIELD : LayerEnum::RANGE;
    // The offsets are in pixels of the picture, before scaling: a centre at 1010 units becomes 505
    // pixels and falls on the entity's position.
    return createPicture(range.picture, entity.get<Position>(),
                         {.offsetX = range.center.x * RangeBuilder::PIXELS_A_UNIT,
                          .offsetY = range.center.y * RangeBuilder::PIXELS_A_UNIT,
                          .scaleX = scale,
                          .scaleY = scale / 2,
                          .transform = true,
                          .visible = true},
                         layer);
}

// The pictures are in the colour of the player's faction, which may be another one in the next battle.
void InteractFactory::clearRanges() {
    _rangeBuilder->cleanup();
    // The next route line finds no texture and draws it again in the current colour.
    _line = nullptr;
}
