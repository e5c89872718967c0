/*
 * Moves and animates beams, drones, active defences, areas and missile trails on each update. Each
 * system gets its list of nodes in addToGame() and walks through it in update(), reading and
 * writing the attack component together with Animation and Position. Other entities are looked up
 * by id each time, because they may have been destroyed since the last update. Drones and trails
 * own further entities, so their systems also listen for nodes that leave, to destroy what belongs
 * to them.
 */
#include "game/entity/systems/battle/AttackSystems.h"

#include <cmath>

#include "base/Chance.h"
#include "enum/AttackMethodEnum.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/factories/AttackFactory.h"
#include "game/entity/factories/VFXFactory.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeModel.h"

namespace {

// The angle in radians, with 0 pointing to the right, as the beam pictures do.
double direction(Point from, Point to) {
    return std::atan2(to.y - from.y, to.x - from.x);
}

// Places a beam between two points. Its picture extends to the right of its position, and is centred vertically.
void stretch(Animation& animation, Position& position, Point from, Point to, double scale) {
    animation.offsetY = animation.height() / 2;
    animation.scaleX = scale;
    position.move(from);
    position.setRotation(direction(from, to));
}

}  // namespace

void BeamSystem::inject(Context& context) {
    context.fill(_vfxFactory);
}

void BeamSystem::addToGame(Game& game) {
    _game = &game;
    _beams = game.getNodeList<AttackNode<Beam>>();
}

void BeamSystem::update(double seconds) {
    if (seconds == 0) return;
    constexpr double GROWTH_A_FRAME = 0.2;
    for (AttackNode<Beam>& node : *_beams) {
        // Grows by update, not by elapsed time: from 0 a beam needs five updates to reach its full
        // length. This goes on while the picture is still loading.
        node.attack->strength = std::min(1.0, node.attack->strength + GROWTH_A_FRAME);
        if (node.animation->ready) aim(node);
    }
}

// Recomputes both ends of the beam, since ship and target move. The far end follows the target
// only if the beam hit what it was aimed at; otherwise it stays at hitLocation.
void BeamSystem::aim(AttackNode<Beam>& node) {
    Beam& beam = *node.attack;
    const BattleUtils& utils = BattleUtils::instance();
    auto owner = _game->getEntity(beam.ownerID);  // null if the owner is destroyed: the beam then stays where it began
    const Point from = owner ? utils.getAttachPointLocation(*owner, beam.sourceAttachPoint) : node.position->point();
    auto target = _game->getEntity(beam.targetID);
    Point to = beam.hitLocation;
    if (target && beam.targetID == beam.hitTarget)
        to = beam.targetAttachPoint == "HULL" ? target->get<Position>()->point()
                                              : utils.getAttachPointLocation(*target, beam.targetAttachPoint);
    to = to + beam.targetScatter;
    // A beam that misses keeps its direction but extends to its full range. With a distance of
    // 300, a baseWidth of 150 and a strength of 0.4 the scale is 0.8.
    const double length = beam.attackHit ? distance(from, to) : beam.maxRange;
    stretch(*node.animation, *node.position, from, to, length / beam.baseWidth * beam.strength);
    constexpr int HITS_APART = 5;
    // A hit is shown only by a fully grown beam, and not while the counter is above 0.
    if (!beam.attackHit || beam.visibleHitCounter > 0 || beam.strength < 1) return;
    if (target) _vfxFactory->createHit(target.get(), *node.entity, to);
    beam.visibleHitCounter = HITS_APART;
}

void DroneSystem::inject(Context& context) {
    context.fill(_attackFactory, _vfxFactory);
}

void DroneSystem::addToGame(Game& game) {
    _game = &game;
    _drones = follow<AttackNode<Drone>>(game, {}, on<&DroneSystem::onGone>(this));
}

// A drone's beam is an entity of its own and would outlast the drone. The pointer is cleared
// before the beam is destroyed.
void DroneSystem::onGone(AttackNode<Drone>& node) {
    _vfxFactory->createExplosion(*node.entity);
    if (auto beam = std::exchange(node.attack->beam, nullptr)) _attackFactory->destroyEntity(*beam);
}

void DroneSystem::update(double seconds) {
    if (seconds == 0) return;
    for (AttackNode<Drone>& node : *_drones) {
        Drone& drone = *node.attack;
        // Without a display object the drone is skipped, and its clock stands still too.
        if (!node.animation->render()) continue;
        // The beam keeps its own target when the drone gets another one.
        auto aim = drone.beam ? _game->getEntity(drone.beam->get<Beam>()->targetID) : nullptr;
        // A beam ends when its target is gone, the drone leaves its orbit or the firing time is
        // over. The hit appears at this moment, and only if target and orbit still exist.
        if (drone.beam && (!aim || !drone.isOrbiting || drone.time >= drone.endOfShot)) {
            if (aim && drone.isOrbiting) _vfxFactory->createHit(aim.get(), *drone.beam, aim->get<Position>()->point());
            _attackFactory->destroyEntity(*std::exchange(drone.beam, nullptr));
        }
        auto target = _game->getEntity(drone.targetID);
        if (!target || !drone.isOrbiting) continue;
        node.position->setRotation(direction(node.position->point(), target->get<Position>()->point()));
        // The clock runs only in orbit around an existing target, so nextShot and endOfShot are
        // counted in this time and not in game time.
        drone.time += seconds;
        if (drone.time >= drone.nextShot && !drone.beam) fire(node, *target);
    }
}

void DroneSystem::fire(AttackNode<Drone>& node, Entity& target) {
    Drone& drone = *node.attack;
    // A random pause between the two limits: at time 10, with limits 2 and 5 and a chance() of
    // 0.5, the next shot is due at 13.5. It is set before the weapon is looked up, so a missing
    // prototype isn't searched for again in each update.
    drone.nextShot = drone.time + drone.minWeaponTime + chance() * (drone.maxWeaponTime - drone.minWeaponTime);
    drone.endOfShot = drone.time + drone.fireDuration;
    auto weapon = PrototypeModel::instance().getWeaponPrototype(drone.weaponProto);
    if (!weapon) return;
    // Only a beam is remembered in the drone, because update() has to end it; a shot gets its
    // duration at the start.
    if (weapon->getUnsafeValue("attackMethod").integer() == AttackMethodEnum::BEAM)
        drone.beam = _attackFactory->createDroneBeam(*node.entity, target, drone.weaponProto);
    else
        _attackFactory->createDroneShot(*node.entity, target, drone.weaponProto, drone.fireDuration);
}

void ActiveDefenseSystem::inject(Context& context) {
    context.fill(_attackFactory);
}

void ActiveDefenseSystem::addToGame(Game& game) {
    _defenses = game.getNodeList<AttackNode<ActiveDefense>>();
}

void ActiveDefenseSystem::update(double seconds) {
    // BEAM and BURST are lifetimes in seconds, and WIDTH turns a distance into a scale: 512
    // becomes 2.
    constexpr double BEAM = 0.4, BURST = 0.25, WIDTH = 256;
    if (seconds == 0) return;
    for (AttackNode<ActiveDefense>& node : *_defenses) {
        if (!node.animation->render()) continue;
        ActiveDefense& defense = *node.attack;
        defense.time += seconds;
        // The elapsed share of the lifetime. A beam after 0.1 seconds is at 0.25 and has an alpha
        // of 0.75; a burst at 0.5 has a scale of 0.75.
        const double part = defense.time / (defense.burst ? BURST : BEAM);
        auto ship = defense.owner.lock();
        // The effect also ends early if its ship is gone or has lost its Position, which the
        // attach point depends on.
        if (part > 1 || !ship || !ship->has<Position>()) {
            _attackFactory->destroyEntity(*node.entity);
        } else if (defense.burst) {
            node.animation->scaleX = node.animation->scaleY = 0.5 + 0.5 * part;
            // The scale is written without touching the Position, so the change is marked by hand.
            node.position->dirty = true;
        } else {
            const Point from = BattleUtils::instance().getAttachPointLocation(*ship, defense.sourceAttachPoint);
            stretch(*node.animation, *node.position, from, defense.hitLocation,
                    distance(from, defense.hitLocation) / WIDTH);
            node.animation->setAlpha(1 - part);
        }
    }
}

void AreaSystem::addToGame(Game& game) {
    _game = &game;
    _areas = game.getNodeList<AttackNode<Area>>();
}

// Has no early return for 0 seconds, so areas still follow their source then, while their
// animation stands still. If the source is gone, the area stays where it was and its animation
// goes on.
void AreaSystem::update(double seconds) {
    for (AttackNode<Area>& node : *_areas) {
        Area& area = *node.attack;
        Animation& animation = *node.animation;
        if (area.useBeamDynamics) animation.offsetY = animation.height() / 2;
        auto source = _game->getEntity(node.entity->get<Detail>()->ownerID);
        const BattleUtils& utils = BattleUtils::instance();
        if (source && area.moveWithSource)
            node.position->move(utils.getAttachPointLocation(*source, area.sourceAttachPoint));
        if (source && area.rotateWithSource)
            node.position->setRotation(utils.getAttachPointRotation(*source, area.sourceAttachPoint));
        // Ends only the animation; following the source above continues. It also keeps an
        // animLength of 0 from reaching the division.
        if (area.animTime >= area.animLength) continue;
        // Capped at the length, so that the last step lands on the end values.
        area.animTime = std::min(area.animLength, area.animTime + seconds);
        const double part = area.animTime / area.animLength;
        animation.scaleX = std::lerp(area.start.scaleX, area.end.scaleX, part);
        animation.scaleY = std::lerp(area.start.scaleY, area.end.scaleY, part);
        animation.setAlpha(std::lerp(area.start.alpha, area.end.alpha, part));
        node.position->dirty = true;
    }
}

void TrailFXSystem::inject(Context& context) {
    context.fill(_vfxFactory);
}

void TrailFXSystem::addToGame(Game& game) {
    _missiles = follow<AttackNode<TrailFX>>(game, {}, on<&TrailFXSystem::onGone>(this));
}

void TrailFXSystem::onGone(AttackNode<TrailFX>& node) {
    // The segments are separate entities and would stay behind without their missile.
    for (auto& segment : std::exchange(node.attack->segments, {})) _vfxFactory->destroyEntity(*segment);
}

void TrailFXSystem::update(double) {
    constexpr double PICTURE_LENGTH = 30;
    // True once for each new simulation tick, however many updates fall into it. It is read before
    // the loop so that all missiles get the same answer.
    const bool ticked = std::exchange(_lastTick, simulation->SIMULATED_TICK) != simulation->SIMULATED_TICK;
    for (AttackNode<TrailFX>& node : *_missiles) {
        TrailFX& trail = *node.attack;
        if (!node.animation->ready) continue;
        if (!trail.segments.empty()) {
            const Point now = node.position->point();
            Entity& newest = *trail.segments.back();
            // Between ticks the newest segment stretches from its start to the missile: a distance
            // of 60 gives a scale of 2.
            newest.get<Animation>()->scaleX = distance(trail.lastPosition, now) / PICTURE_LENGTH;
            newest.get<Position>()->setRotation(direction(trail.lastPosition, now));
        }
        // Must come after the stretching, so that the old segment reaches the point where the new
        // one begins.
        if (ticked) extend(node);
    }
}

// Adds a segment at the missile's position. If the trail is complete, its oldest segment is used for this.
void TrailFXSystem::extend(AttackNode<TrailFX>& node) {
    TrailFX& trail = *node.attack;
    const Point now = node.position->point();
    // maxSegments must be at least 1, as otherwise there is no oldest segment to reuse.
    if (trail.segments.size() < trail.maxSegments) {
        trail.segments.push_back(_vfxFactory->createTrail(trail.color, trail.thickness));
    } else {
        trail.segments.push_back(trail.segments.front());
        trail.segments.pop_front();
    }
    Entity& newest = *trail.segments.back();
    newest.get<Position>()->move(now);
    // A reused segment still has its old length, so it is set back until the missile has moved on.
    newest.get<Animation>()->scaleX = 0;
    trail.lastPosition = now;
    double alpha = 0;
    // Goes from oldest to newest. With a maximum of 4, a full trail has 0.25, 0.5, 0.75 and 1;
    // with only two segments they have 0.25 and 0.5.
    for (auto& segment : trail.segments) segment->get<Animation>()->setAlpha(alpha += 1.0 / double(trail.maxSegments));
}
