/*
 * Turns attack records into the entities that show them. The creators for projectiles, beams,
 * drones and areas call create() for the common part, add the component of their kind, and only
 * then pass the entity to addEntity(). Drone shots go the same way, as createDroneBeam() and
 * createDroneShot() fill in a record themselves. The interceptor effect has no record and is built
 * from a ship's module instead.
 */
#include "game/entity/factories/AttackFactory.h"

#include <cmath>
#include <numbers>

#include "base/Chance.h"
#include "base/Log.h"
#include "enum/CategoryEnum.h"
#include "enum/EntityMoveEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/components/battle/Attacks.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "model/Simulation.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "service/server/incoming/data/AttackRecords.h"

namespace {

const Logger theLog("AttackFactory");
constexpr const char* HULL = "HULL";

double numberIn(const IPrototype& weapon, const char* field) {
    return weapon.getUnsafeValue(field).number();
}

}  // namespace

void AttackFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_sectorModel);
}

// Builds the common part of a shot but doesn't add it to the game, so the caller must still call
// addEntity(). An empty `asset` selects the weapon's own. Returns null for an unknown weapon and
// also for a missing asset, so callers may rely on Detail having both.
EntityPtr AttackFactory::create(const AttackData& data, const std::string& asset, Look look, double rotation) {
    auto weapon = _prototypeModel->getWeaponPrototype(data.weaponPrototype);
    if (!weapon) {
        theLog.warn("An attack has an unknown weapon: {}", data.weaponPrototype);
        return nullptr;
    }
    auto attack = createEntity(attackId(data.id), CategoryEnum::ATTACK, asset.empty() ? weapon->asset() : asset, weapon,
                               data.entityOwnerId);
    const AssetVO* art = attack->get<Detail>()->assetVO.get();
    if (!art) return nullptr;
    createPosition(*attack, data.start, LayerEnum::ATTACK, rotation);
    look.transform = true;
    // The asset's scale multiplies the one asked for, so a beam that starts with scaleX 0 keeps 0.
    look.scaleX *= art->scale;
    look.scaleY *= art->scale;
    createAnimation(*attack, look);
    // Shots that are not visible from the start get a Grid, by which GridSystem shows or hides
    // them. Beams and areas ask to be visible and go without one.
    if (!look.visible) attack->add(make<Grid>());
    playSound(art);
    return attack;
}

// Asset of the missile, which differs between factions. Empty for weapons whose own asset is used.
std::string AttackFactory::missileOf(const ProjectileAttackData& data, const Entity* source) const {
    auto weapon = _prototypeModel->getWeaponPrototype(data.weaponPrototype);
    if (!weapon || weapon->asset() != TypeEnum::TURRET_MISSILE_POD) return "";
    const Detail* detail = source ? source->get<Detail>() : nullptr;
    // The sector's faction is the fallback and also serves for buildings. Otherwise the shooter's
    // prototype decides. If the shooter has no Detail here, the player's own shots take his
    // faction.
    std::string faction = _sectorModel->sectorFaction();
    if (detail && detail->category != CategoryEnum::BUILDING && detail->prototypeVO)
        faction = detail->prototypeVO->getUnsafeValue("faction").text();
    else if (!detail && data.playerOwnerId == currentUser().id)
        faction = currentUser().faction;
    if (faction == FactionEnum::ZAVOVOVUDIV) return TypeEnum::SOV_MISSILE;
    // Any faction but the two named ones gets the VUR missile.
    return faction == FactionEnum::ZIRIRAZA ? TypeEnum::ROZ_MISSILE : TypeEnum::VUR_MISSILE;
}

EntityPtr AttackFactory::createProjectile(const ProjectileAttackData& data, const Entity* source) {
    auto shot = create(data, missileOf(data, source), {.center = true}, BattleUtils::isoCrunchAngle(data.rotation));
    if (!shot) return nullptr;
    constexpr double FADE_TICKS = 3;
    auto move = make<Move>(data.guided ? EntityMoveEnum::LERPING : EntityMoveEnum::POINT_TO_POINT);
    // Only an unguided shot knows its whole path now. A guided one follows positions that are
    // added to its Move later.
    if (!data.guided) move->setPointToPoint(data.end.x, data.end.y, data.startTick, data.finishTick);
    // A negative fadeTime selects the default: with finishTick 200 the shot fades from tick 197,
    // with a fadeTime of 0 from tick 200.
    move->fadeOut = int(data.finishTick - (data.fadeTime < 0 ? FADE_TICKS : data.fadeTime));
    shot->add(move);
    const IPrototype& weapon = *shot->get<Detail>()->prototypeVO;
    // A trail needs a length above 1. It starts at the place of firing, so its first segment has a
    // beginning.
    if (double length = numberIn(weapon, "trailLength"); length > 1) {
        auto trail = make<TrailFX>();
        trail->maxSegments = std::size_t(length);
        trail->color = colorIn(weapon, "trailColor");
        trail->thickness = numberIn(weapon, "trailThickness");
        trail->lastPosition = data.start;
        shot->add(trail);
    }
    addEntity(shot);
    return shot;
}

// Sets only what concerns the target and the hit. The gun and the range stay, so a beam that
// exists already can be aimed anew.
void AttackFactory::aim(Beam& beam, const BeamAttackData& data) {
    beam.targetID = data.targetEntityId;
    beam.targetAttachPoint = data.targetAttachPoint;
    beam.targetScatter = {data.targetScatterX, data.targetScatterY};
    beam.hitTarget = data.hitTarget;
    beam.hitLocation = data.hitLocation;
    beam.attackHit = data.attackHit;
}

EntityPtr AttackFactory::createBeam(const BeamAttackData& data) {
    // visible even if its gun isn't, as the beam may reach into view
    auto shot = create(data, "", {.scaleX = 0, .visible = true}, 0);
    if (!shot) return nullptr;
    auto beam = make<Beam>();
    beam->ownerID = data.entityOwnerId;
    beam->sourceAttachPoint = data.sourceAttachPoint;
    aim(*beam, data);
    beam->maxRange = data.maxRange;
    if (shot->get<Detail>()->type() == TypeEnum::TURRET_BEAM_POINT_DEFENSE_CLUSTER) beam->baseWidth = 128;
    shot->add(beam);
    addEntity(shot);
    return shot;
}

EntityPtr AttackFactory::createDrone(const DroneAttackData& data) {
    auto shot = create(data, "", {.center = true}, data.rotation);
    if (!shot) return nullptr;
    const IPrototype& weapon = *shot->get<Detail>()->prototypeVO;
    auto drone = make<Drone>();
    drone->targetID = data.targetEntityId;
    drone->isOrbiting = data.isOrbiting;
    drone->fireDuration = numberIn(weapon, "fireDuration");
    drone->minWeaponTime = numberIn(weapon, "minWeaponTime");
    drone->maxWeaponTime = numberIn(weapon, "maxWeaponTime");
    drone->weaponProto = weapon.getUnsafeValue("weaponProto").text();
    shot->add(drone).add(make<Move>(EntityMoveEnum::LERPING));
    addEntity(shot);
    return shot;
}

EntityPtr AttackFactory::createArea(const AreaAttackData& data) {
    // The weapon is looked up before create() is called, because the rotation and the centring
    // passed to it depend on the weapon's fields.
    auto weapon = _prototypeModel->getWeaponPrototype(data.weaponPrototype);
    auto area = make<Area>();
    if (weapon) {
        area->moveWithSource = bool(weapon->getUnsafeValue("moveWithSource"));
        area->rotateWithSource = bool(weapon->getUnsafeValue("rotateWithSource"));
        area->useBeamDynamics = bool(weapon->getUnsafeValue("useBeamDynamics"));
        area->start = {numberIn(*weapon, "startScaleX"), numberIn(*weapon, "startScaleY"),
                       numberIn(*weapon, "startAlpha")};
        area->end = {numberIn(*weapon, "endScaleX"), numberIn(*weapon, "endScaleY"), numberIn(*weapon, "endAlpha")};
        area->animLength = numberIn(*weapon, "animLength");
    }
    area->sourceAttachPoint = data.sourceAttachPoint;
    auto owner = _game->getEntity(data.entityOwnerId);
    double rotation = 0;
    // The heading of the gun counts only if the area turns with its source and the owner exists;
    // otherwise it starts from 0.
    if (owner && area->rotateWithSource)
        rotation = BattleUtils::instance().getAttachPointRotation(*owner, data.sourceAttachPoint);
    if (weapon && weapon->getUnsafeValue("randomRot")) rotation += chance() * 2 * std::numbers::pi;
    auto shot = create(data, "", {.center = !area->useBeamDynamics, .visible = true}, rotation);
    // create() has looked up the same weapon, so `weapon` is not null below this check.
    if (!shot) return nullptr;
    Animation& animation = *shot->get<Animation>();
    // These replace the scale that create() has derived from the asset.
    animation.scaleX = area->start.scaleX;
    animation.scaleY = area->start.scaleY;
    animation.color = colorIn(*weapon, "color");
    animation.randomStart = bool(weapon->getUnsafeValue("randomAnim"));
    if (weapon->getUnsafeValue("stretchFrames"))
        animation.duration = std::max(area->animLength, numberIn(*weapon, "duration"));
    shot->add(area);
    addEntity(shot);
    return shot;
}

// Shows the effect of a defensive module at `place`. The module's prototype gives both the asset
// and the data, and the empty id makes createEntity() number the effect. Nothing is shown if the
// attach point has no module or the module is a distortion web.
void AttackFactory::createActiveDefenseInterceptor(Entity& ship, const std::string& attachPoint, Point place) {
    auto modules = ship.get<Modules>();
    auto module = modules ? modules->getModuleByAttachPoint(attachPoint) : nullptr;
    if (!module || module->prototype->itemClass() == TypeEnum::DISTORTION_WEB) return;
    const bool burst = module->prototype->itemClass() == TypeEnum::DEFLECTOR_SCREEN;
    auto effect = createEntity("", CategoryEnum::ATTACK, module->prototype->asset(), module->prototype, ship.id);
    // The effect hasn't been added to the game yet, so returning here simply drops it.
    if (!effect->get<Detail>()->assetVO) return;
    auto defense = make<ActiveDefense>();
    defense->owner = shared(ship);
    defense->sourceAttachPoint = attachPoint;
    defense->hitLocation = place;
    defense->burst = burst;
    createPosition(*effect, place, LayerEnum::ATTACK);
    // A burst is centred on the place, while other effects are not. Both start with no width.
    createAnimation(*effect, {.center = burst, .scaleX = 0, .transform = true, .visible = true});
    effect->add(defense);
    playSound(effect->get<Detail>()->assetVO.get());
    addEntity(effect);
}

// The beam ends at a random distance shortly before the middle of the target.
EntityPtr AttackFactory::createDroneBeam(const Entity& drone, const Entity& target, const std::string& weapon) {
    constexpr double SPREAD = 0.15;
    const Point from = drone.get<Position>()->point(), to = target.get<Position>()->point();
    const auto& hull = target.get<Detail>()->assetVO;
    BeamAttackData shot;
    // Counts down from -2, as _droneShots starts at 1. Both kinds of drone shot share the counter,
    // so their ids differ.
    shot.id = -++_droneShots;
    shot.entityOwnerId = drone.id;
    shot.targetEntityId = shot.hitTarget = target.id;
    shot.targetAttachPoint = HULL;
    shot.weaponPrototype = weapon;
    shot.start = from;
    // At a distance of 300, with a radius of 100 and chance() at 0.5, the range is 300 - 7.5 =
    // 292.5. Without a picture of the target the beam reaches its middle.
    shot.maxRange = distance(from, to) - (hull ? hull->radius : 0) * SPREAD * chance();
    return createBeam(shot);
}

void AttackFactory::createDroneShot(const Entity& drone, const Entity& target, const std::string& weapon,
                                    double seconds) {
    constexpr int TICKS = 20;  // of flight for each second that the shot lasts
    const Position &from = *drone.get<Position>(), &to = *target.get<Position>();
    ProjectileAttackData shot;
    shot.id = -++_droneShots;
    shot.entityOwnerId = drone.id;
    shot.weaponPrototype = weapon;
    shot.rotation = from.rotation();
    shot.start = from.point();
    // The shot goes to where the target is now and keeps this end if the target moves on.
    shot.end = to.point();
    shot.fadeTime = 0;
    shot.startTick = simulation->SIMULATED_TICK;
    // 1.5 seconds give 30 ticks. Fractions of a tick are cut off.
    shot.finishTick = shot.startTick + int(seconds * TICKS);
    // The server doesn't know this shot, so it has to remove itself on arrival.
    if (auto entity = createProjectile(shot)) entity->get<Move>()->destroyOnComplete = true;
}
