/*
 * Keeps the sprite, engine flames, gun glows and smoke of shown ships in step with their state.
 * When a ship is shown, its flames and glows go into Ship::attachments; smoke() fills
 * damageEffects later, once health is below the threshold. Each update checks the acceleration
 * first, since the flames depend on it, then turns the ship if it moves and carries its effects
 * along. Hiding the ship destroys the effects in both lists.
 */
#include "game/entity/systems/battle/ShipSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/factories/VFXFactory.h"
#include "model/Simulation.h"
#include "model/prototype/PrototypeModel.h"

void ShipSystem::inject(Context& context) {
    context.fill(_vfxFactory);
}

void ShipSystem::addToGame(Game& game) {
    _ships = follow<ShipNode>(game, on<&ShipSystem::onShown>(this), on<&ShipSystem::onHidden>(this));
}

void ShipSystem::onShown(ShipNode& node) {
    // update() turns only moving ships, so one that stands still needs its heading frame from
    // here.
    turn(node);
    Ship& ship = *node.ship;
    const IPrototype& hull = *node.detail->prototypeVO;
    const double threshold = hull.getUnsafeValue("thrusterThreshold").number();
    // Without a positive value in the prototype, the threshold that Ship already has stays in
    // force.
    if (threshold > 0) ship.accelThreshold = threshold;
    for (const auto& point : BattleUtils::instance().attachPointsOf(hull, "ThrusterBackward"))
        if (auto thruster = _vfxFactory->createThruster(*node.entity, point)) ship.attachments.push_back(thruster);
    for (const char* gun : {"ArcWeapon", "SpinalWeapon"})
        for (const auto& point : BattleUtils::instance().attachPointsOf(hull, gun)) {
            auto module = node.modules->getModuleByAttachPoint(point->name());
            if (module && module->prototype->getUnsafeValue("chargeTime").number() > 0)
                ship.attachments.push_back(
                    _vfxFactory->createMuzzle(*node.entity, point, *module->prototype, module->index));
        }
}

// Both lists are emptied, so a ship that is shown again starts without old attachments, and
// smoke() sees that it must make new effects.
void ShipSystem::onHidden(ShipNode& node) {
    for (auto* effects : {&node.ship->attachments, &node.ship->damageEffects})
        for (auto& effect : std::exchange(*effects, {})) _vfxFactory->destroyEntity(*effect);
}

void ShipSystem::update(double) {
    for (ShipNode& node : *_ships) {
        accelerate(node);
        if (node.move->moving) turn(node);
        for (auto& attachment : node.ship->attachments) {
            BattleUtils::instance().moveToAttachPoint(*node.entity, *attachment, attachment->has<Thruster>());
            if (attachment->has<Thruster>()) {
                // thrustersBack changes only with a new sample; testing moving as well puts the
                // flames out as soon as the ship stops.
                attachment->get<Animation>()->visible = node.move->moving && node.ship->thrustersBack;
            } else if (auto muzzle = attachment->get<Muzzle>()) {
                auto state = node.modules->moduleStates.find(muzzle->moduleIdx);
                if (state != node.modules->moduleStates.end()) charge(*attachment, state->second);
            }
        }
        smoke(node);
    }
}

void ShipSystem::turn(ShipNode& node) {
    node.animation->setLabel(node.detail->spriteName() + "_" +
                             std::to_string(BattleUtils::headingFrame(node.position->rotation())));
}

// The rear engines burn while the ship is accelerated forwards. This is derived from three of the server's positions,
// which are taken at intervals of three ticks.
void ShipSystem::accelerate(ShipNode& node) {
    constexpr int TICKS_APART = 3;
    Ship& ship = *node.ship;
    // Subtract as double: after the end of a battle, the tick wraps around from the highest int to the lowest, and an
    // int difference would overflow.
    if (double(simulation->SIMULATED_TICK) - ship.lastSample < TICKS_APART) return;
    ship.lastSample = simulation->SIMULATED_TICK;
    // The newest position goes in front and the oldest drops out. With y constant, x = 0, 10, 20
    // is steady motion and gives 10 - 10 = 0. But x = 0, 10, 30 gives 20 - 10 = 10, which points
    // ahead at heading 0, so the engines burn if accelThreshold is below 10.
    ship.samples = {node.move->target, ship.samples[0], ship.samples[1]};
    const auto& [now, before, first] = ship.samples;
    const Point change = (now - before) - (before - first);
    const double heading = node.move->rotation;
    const bool ahead = change.x * std::cos(heading) + 2 * change.y * std::sin(heading) > 0;
    ship.thrustersBack = std::hypot(change.x, change.y) > ship.accelThreshold && ahead;
}

void ShipSystem::smoke(ShipNode& node) {
    const double health = node.health->percent();
    if (health <= 0 || health >= node.health->damageThreshold) return;
    auto& smoke = node.ship->damageEffects;
    if (smoke.empty())
        for (const auto& point : BattleUtils::instance().attachPointsOf(*node.detail->prototypeVO, "Target"))
            smoke.push_back(_vfxFactory->createDamageEffect(*node.entity, point));
    for (auto& effect : smoke) {
        BattleUtils::instance().moveToAttachPoint(*node.entity, *effect);
        Position& place = *effect->get<Position>();
        place.setRotation(place.rotation() + effect->get<Damage>()->rotOffset);
    }
}

// The glow swells while the gun charges, and dies down fast.
void ShipSystem::charge(Entity& glow, WeaponStateEnum state) {
    using enum WeaponStateEnum;
    constexpr int FADE = 4;
    Muzzle& muzzle = *glow.get<Muzzle>();
    Animation& animation = *glow.get<Animation>();
    if (muzzle.currentFrame >= 0) {
        if (muzzle.currentFrame == 0 && muzzle.charging) {
            const char* sound = nullptr;
            if (muzzle.weaponClass == "GravitonPulseNode") sound = AudioEnum::AFX_GRAVITON_PULSE_NODE_CHARGE;
            if (muzzle.weaponClass == "FusionBeamer") sound = AudioEnum::AFX_FUSION_BEAMER_CHARGE;
            if (sound) SoundController::instance().playSound(sound, 0.5);
        }
        muzzle.currentFrame += muzzle.charging ? 1 : -FADE;
        const double part = muzzle.currentFrame / muzzle.chargeDuration * std::numbers::pi / 2;
        // With a chargeDuration of 60, frame 30 gives sin(45°) = 0.71 while charging, but 1 -
        // cos(45°) = 0.29 while fading. Frames can run past the duration, as charging stays set
        // during FIRING; 1 - cos can then exceed 1, hence the clamp.
        const double size = std::clamp(muzzle.charging ? std::sin(part) : 1 - std::cos(part), 0.0, 1.0);
        animation.scaleX = animation.scaleY = size * muzzle.baseScale;
    } else {
        animation.visible = false;
        muzzle.charging = false;
    }
    // Frame 0 is set after the block above, so the sound starts with the next call. A gun that
    // charges again during the fade starts over from 0.
    if (state == CHARGING && !muzzle.charging) {
        animation.visible = true;
        muzzle.charging = true;
        muzzle.currentFrame = 0;
    }
    // FIRING keeps a running glow but doesn't start one. In other states the frame falls by FADE
    // per call until it is negative; the call after that hides the glow.
    if (state != CHARGING && state != FIRING) muzzle.charging = false;
}
