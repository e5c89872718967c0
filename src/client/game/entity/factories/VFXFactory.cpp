/*
 * Builds the entities for explosions, hits, thruster flames, muzzle glows, damage smoke, trails
 * and debug lines. For a destroyed entity, the item class selects one of several fixed Blast
 * records, and explode() turns that record into pictures, a shake of the display and a sound.
 * Effects on a ship go through attach(), which puts them at their attach point before they are
 * added; the public method then gives them a component with their own data. After inject(), the
 * count of hits not yet shown is the only member that changes between calls.
 */
#include "game/entity/factories/VFXFactory.h"

#include <algorithm>
#include <numbers>

#include "base/Chance.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/BattleUtils.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Traits.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/player/PlayerModel.h"
#include "platform/Bitmap.h"
#include "platform/DisplayObject.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "service/server/incoming/data/SectorRecords.h"

namespace {

constexpr int BOTH_WAYS = 3;
constexpr int BELOW_BARS = 0;  // depth: health bars are in the same layer, but have no depth

// An entity without a prototype gets an empty class, so callers can compare the result without a
// null check.
std::string classOf(const Entity& entity) {
    const Detail& detail = *entity.get<Detail>();
    return detail.prototypeVO ? detail.prototypeVO->itemClass() : "";
}

bool isOneOf(std::string_view text, std::initializer_list<std::string_view> list) {
    return std::ranges::find(list, text) != list.end();
}

bool isLarge(std::string_view ship) {
    return isOneOf(ship, {TypeEnum::BATTLESHIP, TypeEnum::DREADNOUGHT, TypeEnum::TRANSPORT});
}

// Chooses the picture by the weapon's item class. A weapon in neither list gets the plain HIT
// picture, so a new missile or laser must be added here to look like one.
const char* hitOf(std::string_view gun) {
    if (isOneOf(gun, {"PlasmaMissile", "MissileBattery", "MissilePod", "AntimatterTorpedo", "GravitonBomb"}))
        return TypeEnum::EXPLOSION_MISSILEHIT;
    return isOneOf(gun, {"PulseLaser", "DisintegrationRay", "GravitonBeam"}) ? TypeEnum::EXPLOSION_LASERHIT
                                                                             : TypeEnum::HIT;
}

// Compares only the start of the type, so a type such as "ThrusterLeft" gives 0x00FF00. None of
// the entries is the beginning of another, so their order has no effect. A type that matches none
// gives 0.
std::uint32_t markerColor(const std::string& attachPointType) {
    constexpr std::pair<std::string_view, std::uint32_t> COLORS[] = {
        {"Weapon", 0xFF0000},   {"ArcWeapon", 0xFFFF00}, {"DroneBay", 0xFFFF00}, {"SpinalWeapon", 0xFFFF00},
        {"Thruster", 0x00FF00}, {"Target", 0x00FFFF},    {"Defense", 0x0000FF}};
    for (const auto& [kind, color] : COLORS)
        if (attachPointType.starts_with(kind)) return color;
    return 0;
}

}  // namespace

// The recipe for one kind of explosion. One record can serve both ships and buildings, and
// explode() picks the fields that fit the category. The tables below fill it by position, so a
// field that is inserted or moved changes the meaning of their values.
struct VFXFactory::Blast {
    struct Shake {
        double amplitude = 0;
        // Also the switch for the shake: with 0 seconds explode() doesn't shake the display at
        // all.
        int seconds = 0;
        int speed = 0;
    };
    const char* asset;
    // Used for ships only; the explosion of a building has scale 1.
    double shipScale;
    const char* shipSound;
    const char* buildingSound;
    Shake shipShake = {};
    Shake buildingShake = {};
    double shockwave = 0;  // scale of the shockwave, which appears with a chance of one half; 0 for none
    bool flare = false;    // whether a flare appears, with a chance of one half
};

// The base is injected as well, because _assetModel and _soundController are inherited members;
// only this class's own pointers are filled here.
void VFXFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_battleModel, _display, _playerModel);
}

// Adds one picture that removes itself when its animation is complete, so no caller has to keep
// it. Other pictures than flares get a random rotation of up to a full turn. A flare is also
// blended by ADD instead of NORMAL.
void VFXFactory::createEffect(const std::string& asset, const Position& place, int depth, double scale) {
    const bool isFlare = asset == TypeEnum::EXPLOSION_FLARE;  // a flare is never rotated
    auto effect = createEntity("", CategoryEnum::EXPLOSION, asset);
    createPosition(*effect, place.point(), LayerEnum::EXPLOSION, isFlare ? 0 : chance() * 2 * std::numbers::pi)
        .setDepth(depth);
    createAnimation(*effect, {.center = true,
                              .scaleX = scale,
                              .scaleY = scale,
                              .transform = true,
                              .blend = isFlare ? BlendMode::ADD : BlendMode::NORMAL,
                              .visible = true})
        .destroyOnComplete = true;
    addEntity(effect);
}

// Needs Detail and Position on the destroyed entity. The pictures share one place and are
// separated by depth: 0 for the explosion, 1 for the flare, 2 for the shockwave. Flare and
// shockwave are drawn by lot independently, so a blast that allows both shows neither in a quarter
// of the cases.
void VFXFactory::explode(const Entity& destroyed, const Blast& blast) {
    const bool isBuilding = destroyed.get<Detail>()->category == CategoryEnum::BUILDING;
    const Position& place = *destroyed.get<Position>();
    createEffect(blast.asset, place, 0, isBuilding ? 1 : blast.shipScale);
    if (blast.flare && chance() < 0.5) createEffect(TypeEnum::EXPLOSION_FLARE, place, 1, 1);
    if (blast.shockwave > 0 && chance() < 0.5) createEffect(TypeEnum::EXPLOSION_SHOCKWAVE, place, 2, blast.shockwave);
    const Blast::Shake& shake = isBuilding ? blast.buildingShake : blast.shipShake;
    if (shake.seconds) _display->shake(shake.amplitude, shake.seconds, shake.speed, BOTH_WAYS);
    _soundController->playSound(isBuilding ? blast.buildingSound : blast.shipSound, 0.5);
}

// Selects a Blast by item class and passes it to explode(). Force fields are left out entirely, so
// they also make no sound. The entity must still have its Animation, Detail and Position when this
// is called.
void VFXFactory::createExplosion(const Entity& destroyed) {
    using A = AudioEnum;
    // Shared by fighters and small buildings. The ship's shake is empty, so only a building shakes
    // the display, with amplitude 1 for 1 second at speed 6.
    static const Blast SMALL{TypeEnum::EXPLOSION_SMALL,  0.75, A::AFX_SHIP_EXPLOSION_SMALL,
                             A::AFX_BLD_EXPLOSION_SMALL, {},   {1, 1, 6}};
    static const Blast MEDIUM{TypeEnum::EXPLOSION_LARGE,
                              0.8,
                              A::AFX_SHIP_EXPLOSION_MEDIUM,
                              A::AFX_BLD_EXPLOSION_MEDIUM,
                              {},
                              {3, 1, 8},
                              1,
                              true};
    static const Blast LARGE{TypeEnum::EXPLOSION_LARGE,
                             1,
                             A::AFX_SHIP_EXPLOSION_BIG,
                             A::AFX_BLD_EXPLOSION_BIG,
                             {5, 2, 10},
                             {5, 2, 10},
                             5,
                             true};
    static const Blast HALL{TypeEnum::EXPLOSION_LARGE, 1,  A::AFX_SHIP_EXPLOSION_BIG,
                            A::AFX_BLD_EXPLOSION_BIG,  {}, {5, 2, 10}};
    // Both sounds are the same, so a drone bay or squadron sounds alike whatever its category is.
    static const Blast DRONE{TypeEnum::EXPLOSION_SMALL, 0.2, A::AFX_SHIP_EXPLOSION_SMALL, A::AFX_SHIP_EXPLOSION_SMALL};
    const std::string kind = classOf(destroyed);
    if (kind == TypeEnum::FORCEFIELD || !destroyed.get<Animation>()->visible) return;
    // MEDIUM stays in place for every class that isn't listed below. Each later match replaces an
    // earlier one, so the order of the tests would matter if a class stood in two lists.
    const Blast* blast = &MEDIUM;
    if (isOneOf(kind, {TypeEnum::FIGHTER, TypeEnum::HEAVY_FIGHTER, TypeEnum::SHIELD_GENERATOR,
                       TypeEnum::POINT_DEFENSE_PLATFORM, TypeEnum::PYLON}))
        blast = &SMALL;
    if (isLarge(kind)) blast = &LARGE;
    if (isOneOf(kind, {TypeEnum::COMMAND_CENTER, TypeEnum::CONSTRUCTION_BAY, TypeEnum::DOCK})) blast = &HALL;
    if (isOneOf(kind, {"DroneBay", "AssaultSquadron", "BombardierWing", "DroneSquadron"})) blast = &DRONE;
    explode(destroyed, *blast);
}

// Differs from createExplosion() in that its blasts use the small explosion picture, and in that
// wrecks and bases are recognised by their Detail before the item class is considered.
void VFXFactory::createSectorExplosion(const Entity& destroyed) {
    using A = AudioEnum;
    static const Blast SMALL{TypeEnum::EXPLOSION_SMALL, 0.75, A::AFX_SHIP_EXPLOSION_SMALL, ""};
    static const Blast MEDIUM{TypeEnum::EXPLOSION_SMALL, 0.8, A::AFX_SHIP_EXPLOSION_MEDIUM, "", {}, {}, 0, true};
    static const Blast LARGE{TypeEnum::EXPLOSION_SMALL, 1, A::AFX_SHIP_EXPLOSION_BIG, "", {}, {}, 3, true};
    // The shake is in the ship's field, which explode() reads for anything outside the BUILDING
    // category.
    static const Blast BASE{TypeEnum::EXPLOSION_SMALL, 1, A::AFX_BLD_EXPLOSION_BIG, "", {5, 2, 10}};
    if (!destroyed.get<Animation>()->visible) return;
    const Detail& detail = *destroyed.get<Detail>();
    // A wreck gets a single flare at three quarters of its size, without sound or shake.
    if (detail.isWreck()) return createEffect(TypeEnum::EXPLOSION_FLARE, *destroyed.get<Position>(), 1, 0.75);
    const std::string kind = classOf(destroyed);
    if (detail.isBase()) {
        // A base has its shockwave every time. BASE therefore leaves its own shockwave at 0, or
        // explode() could add a second one.
        createEffect(TypeEnum::EXPLOSION_SHOCKWAVE, *destroyed.get<Position>(), 2, 5);
        return explode(destroyed, BASE);
    }
    if (isOneOf(kind, {TypeEnum::FIGHTER, TypeEnum::HEAVY_FIGHTER})) return explode(destroyed, SMALL);
    explode(destroyed, isLarge(kind) ? LARGE : MEDIUM);
}

// Thins out the hits, then chooses picture and size by weapon and target. The target may be null,
// in which case the size depends on the weapon alone. An attack without a prototype is dropped
// before it is counted.
void VFXFactory::createHit(const Entity* target, const Entity& attack, Point place, bool onShield) {
    const PrototypePtr& weapon = attack.get<Detail>()->prototypeVO;
    if (!weapon) return;
    constexpr int HITS_PER_EFFECT = 3;
    const bool heavy = bool(weapon->getUnsafeValue("shakeOnHit"));
    // The counter is shared by all weapons and targets. Two ordinary hits raise it to 1 and 2 and
    // return; the third makes it 3 and goes on. A heavy hit always goes on, and also starts the
    // count again.
    if (++_unseenHits < HITS_PER_EFFECT && !heavy) return;
    _unseenHits = 0;
    // Tested after the reset, so an invisible attack can use up the turn of a visible one.
    if (!attack.get<Animation>()->visible) return;

    const std::string gun = weapon->itemClass();
    const std::string kind = target ? classOf(*target) : "";
    const bool varied =
        isOneOf(gun, {"ParticleBlaster", "StrikeCannon", "Railgun", "PlasmaMissile", "MissileBattery", "MissilePod"});
    // This size holds for targets that aren't listed below and for no target. The classes below
    // replace it, so against a fighter even a varied weapon has 0.15.
    double scale = varied && chance() < 0.5 ? 0.25 : 0.5;
    if (isOneOf(kind, {TypeEnum::FIGHTER, TypeEnum::HEAVY_FIGHTER})) scale = 0.15;
    if (isOneOf(kind, {TypeEnum::CORVETTE, TypeEnum::DESTROYER})) scale = 0.18;
    if (isLarge(kind)) scale = 0.2;

    // A hit on a shield looks the same for each weapon; only a hit on the hull depends on the gun.
    auto hit = createEntity("", CategoryEnum::EXPLOSION, onShield ? TypeEnum::SHIELD_HIT : hitOf(gun));
    createPosition(*hit, place, LayerEnum::HIT, 1);
    createAnimation(*hit, {.center = true,
                           .scaleX = scale,
                           .scaleY = scale,
                           .transform = true,
                           .color = onShield ? _battleModel->baseFactionColor : 0,
                           .visible = true})
        .destroyOnComplete = true;
    addEntity(hit);
    // Reached only if the attack is visible, so heavy hits out of view don't shake the display.
    if (heavy) _display->shake(5, 2, 17, BOTH_WAYS);
}

// The icon takes the battle's id as its own entity id, and its Attack component shares ownership
// of the battle data. With Grid, Animation and Position it has the components of a GridNode.
EntityPtr VFXFactory::createAttackIcon(const std::shared_ptr<SectorBattleData>& battle) {
    auto icon = createEntity(battle->id, CategoryEnum::VFX, TypeEnum::ATTACK_ICON);
    createPosition(*icon, {battle->locationX, battle->locationY - 32}, LayerEnum::VFX);
    createAnimation(*icon, {.center = true, .offsetY = -30, .scaleX = 0.9, .scaleY = 0.9, .transform = true});
    auto attack = make<Attack>();
    attack->battle = battle;
    icon->add(attack).add(make<Grid>());
    addEntity(icon);
    return icon;
}

// Common path of the effects on ships. The position is created empty, so moveToAttachPoint() has
// to run before addEntity(), or the effect would join the game at the origin.
EntityPtr VFXFactory::attach(const Entity& ship, const PrototypePtr& attachPoint, const std::string& asset,
                             const Look& look) {
    auto effect = createEntity("", CategoryEnum::VFX, asset, attachPoint);
    createPosition(*effect, {}, LayerEnum::VFX).setDepth(BELOW_BARS);
    createAnimation(*effect, look);
    BattleUtils::instance().moveToAttachPoint(ship, *effect);
    addEntity(effect);
    return effect;
}

// Returns null if the ship's owner isn't a known player or the thruster has no asset data, so
// callers must check the result.
EntityPtr VFXFactory::createThruster(const Entity& ship, const PrototypePtr& attachPoint, bool visible, bool marker) {
    auto owner = _playerModel->getPlayer(ship.get<Detail>()->ownerID);
    auto asset = _assetModel->getEntityData(TypeEnum::THRUSTER);
    if (!owner || !asset) return nullptr;
    // Factions outside this list borrow the pictures of ZAVOVOVUDIV.
    const bool known = isOneOf(owner->faction, {FactionEnum::VUR, FactionEnum::ZIRIRAZA, FactionEnum::CASTOVAR});
    const std::string people = FactionEnum::getFactionShort(known ? owner->faction : FactionEnum::ZAVOVOVUDIV);
    const double scale = attachPoint->getUnsafeValue("scale").number();
    const std::string& type = attachPoint->getUnsafeValue("attachPointType").text();
    // With an attach point scale of 0.5 a flame is scaled by 1 and 0.5, a marker by 0.25 and 0.05.
    auto flame = attach(ship, attachPoint, TypeEnum::THRUSTER,
                        {.label = people + "/" + asset->spriteName,
                         .offsetY = marker ? 16.0 : 32,
                         .scaleX = scale * (marker ? 0.5 : 2),
                         .scaleY = scale * (marker ? 0.1 : 1),
                         .transform = true,
                         .color = marker ? markerColor(type) : 0,
                         .visible = visible});
    auto thruster = make<Thruster>();
    // A marker may be on an attach point that is no thruster, so it gets a direction in advance. A
    // type such as "ThrusterLeft" then replaces it.
    if (marker) thruster->direction = "Backward";
    for (const char* direction : {"Forward", "Right", "Backward", "Left"})
        if (type.starts_with(std::string("Thruster") + direction)) thruster->direction = direction;
    flame->add(thruster);
    return flame;
}

// The glow starts at scale 0, so the attach point's scale is kept in baseScale instead of in the
// animation.
EntityPtr VFXFactory::createMuzzle(const Entity& ship, const PrototypePtr& attachPoint, const IPrototype& weapon,
                                   int module) {
    constexpr int FRAMES = 30;
    auto glow =
        attach(ship, attachPoint, weapon.getUnsafeValue("chargeAsset").text(),
               {.center = true, .scaleX = 0, .scaleY = 0, .transform = true, .color = colorIn(weapon, "chargeColor")});
    auto muzzle = make<Muzzle>();
    muzzle->moduleIdx = module;
    muzzle->weaponClass = weapon.getUnsafeValue("itemClass").text();
    // Converted to frames: a chargeTime of 1.5 becomes 45.
    muzzle->chargeDuration = weapon.getUnsafeValue("chargeTime").number() * FRAMES;
    muzzle->baseScale = attachPoint->getUnsafeValue("scale").number();
    glow->add(muzzle);
    return glow;
}

EntityPtr VFXFactory::createDamageEffect(const Entity& ship, const PrototypePtr& attachPoint) {
    // Random, up to 1.5 times the attach point's scale: 0.8 with a chance() of 0.5 gives 0.6.
    const double scale = attachPoint->getUnsafeValue("scale").number() * chance() * 1.5;
    auto smoke = attach(ship, attachPoint, TypeEnum::DAMAGE,
                        {.type = ship.get<Animation>()->type(),
                         .label = TypeEnum::DAMAGE,
                         .center = true,
                         .scaleX = scale,
                         .scaleY = scale,
                         .transform = true,
                         .visible = true});
    // Together with the random rotOffset below, this keeps several effects on one ship from
    // looking alike.
    smoke->get<Animation>()->randomStart = true;
    auto damage = make<Damage>();
    damage->rotOffset = chance() * 2 * std::numbers::pi;
    smoke->add(damage);
    return smoke;
}

// The segment has no length and no place yet. TrailFXSystem moves it to the missile and stretches
// it through scaleX, while scaleY keeps the thickness.
EntityPtr VFXFactory::createTrail(std::uint32_t color, double thickness) {
    auto piece = createEntity("", CategoryEnum::VFX, TypeEnum::MISSILE_TRAIL);
    createPosition(*piece, {}, LayerEnum::VFX).setDepth(BELOW_BARS);
    createAnimation(*piece, {.offsetY = thickness / 2,
                             .scaleX = 0,
                             .scaleY = thickness,
                             .transform = true,
                             .color = color,
                             .visible = true});
    addEntity(piece);
    return piece;
}

// Paints a strip with a gradient from the start colour to the end colour and hands it to
// createLine() with the two end points.
EntityPtr VFXFactory::createDebugLine(const DebugLineData& line) {
    constexpr int LENGTH = 64, THICKNESS = 2;
    auto picture = make<Bitmap>(LENGTH, THICKNESS);
    for (int x = 0; x < LENGTH; ++x) {
        std::uint32_t color = 0;
        for (int channel : {0, 8, 16}) {
            const int from = line.startColor >> channel & 0xFF, to = line.endColor >> channel & 0xFF;
            // Column 0 has exactly the start colour and column 63 the end colour. A channel that
            // goes from 0 to 255 is 255 * 31 / 63 = 125 in column 31. The integers are signed, so
            // a channel can also fall. Multiplying before dividing keeps the steps from being
            // rounded to 0.
            color |= std::uint32_t(from + (to - from) * x / (LENGTH - 1)) << channel;
        }
        picture->fill({double(x), 0, 1, THICKNESS}, color);
    }
    return createLine(TypeEnum::DEBUG_LINE + std::to_string(unsigned(line.id)), {line.startX, line.startY},
                      {line.endX, line.endY}, LayerEnum::ACTIVE_DEFENSE, picture);
}
