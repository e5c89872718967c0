/*
 * Turns records of captains, ships and buildings into what a battle needs, and makes up the
 * opponents that the server plays. An equipped ship or building becomes a fighting unit in
 * unitOf(), which reads each fitted module through ModuleStats and sorts it into guns and guards.
 * Might::add() sums up such units as health and damage. To make a fleet, fleetOfLevel() fits out
 * one ship of each hull that the level allows, weighs them with Might and lets squadronOf() pick
 * the mixture. furnishBase() builds or mends a neighbour's base and shares the research checks
 * with the fleets, so both get modules that suit their level.
 */
#include "server/battle/Crews.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "enum/FactionEnum.h"
#include "enum/SlotComponentEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "util/CommonRules.h"
#include "util/StatCalcUtil.h"

using std::numbers::pi;

namespace {

using Method = AttackMethodEnum;
using Slot = SlotComponentEnum;

constexpr const char* NPC = "npc.";  // begins the ids of players whom the server plays
// The highest grade that gradeAt() tries. A module's name is its kind followed by the grade, as in
// "Railgun3".
constexpr int GRADES = 5;
constexpr int HIGHEST_BASE = 10;
// Indexed by kind of damage, like SHIELDING below, so both must keep the order of Fight::Kind.
constexpr const char* ARMOR[] = {"energyArmor", "explosiveArmor", "forceArmor"};
constexpr const char* SHIELDING[] = {"energyShielding", "explosiveShielding", "forceShielding"};

constexpr double MIGHT_OF_A_LEVEL = 185;  // value() of a fleet of level 1: a captain's first fighter
// Must stay sorted by level and begin with level 1, because classAt() searches it from the end.
// The names are those of hulls without the faction's prefix.
constexpr struct {
    const char* name;
    int level;  // lowest level of the fleets that this class leads
} CLASSES[] = {{"Fighter1", 1},    {"HeavyFighter1", 4}, {"Corvette1", 8},
               {"Destroyer1", 15}, {"Battleship1", 27},  {"Dreadnought1", 43}};

// Index of the strongest class open to the level: 10 gives 2, the Corvette1. Levels below 1 also
// end at index 0.
int classAt(int level) {
    int found = int(std::size(CLASSES)) - 1;
    while (found > 0 && CLASSES[found].level > level) --found;
    return found;
}

double radians(double degrees) {
    return degrees * pi / 180;
}

// The stats of a module on its ship or building, with the effects of the other modules.
class ModuleStats {
public:
    ModuleStats(const EquippedVO& entity, const EquippedVO::Fitted& fitted) : _entity(entity), _fitted(fitted) {}

    // The value in the module's own record, without effects of other modules. Anything that isn't
    // finite counts as 0, so callers may cast the result to int.
    double own(const char* stat) const {
        const double value = _fitted.module->getUnsafeValue(stat).number();
        return std::isfinite(value) ? value : 0;
    }
    // Tells a stat that is absent from one that is 0, which own() can't do.
    bool has(const char* stat) const { return !_fitted.module->getUnsafeValue(stat).is(Value::ABSENT); }
    double operator[](const char* stat) const { return StatCalcUtil::entityStatCalc(_entity, stat, 0, _fitted.slot); }
    double rated(const char* stat) const { return CommonRules::ratingToModifier((*this)[stat]); }

private:
    // Only references are kept, so the entity and its fitted module must outlive this object.
    const EquippedVO& _entity;
    const EquippedVO::Fitted& _fitted;
};

// Codes such as the attack method are read with own(), since they are no quantities that effects
// could raise. The other stats include the effects.
Fight::Gun gunOf(const Fight::Mount& mount, const ModuleStats& stat, double pivotRange) {
    Fight::Gun gun;
    static_cast<Fight::Mount&>(gun) = mount;
    gun.method = Method::Type(int(stat.own("attackMethod")));
    // The record counts kinds of damage from 1, Fight::Kind from 0.
    gun.kind = Fight::Kind(int(stat.own("damageType")) - 1);
    gun.damage = stat["damage"];
    // At least one shot and one volley, even if the module has no such stat.
    gun.burst = std::max(1.0, stat["burstSize"]);
    gun.volley = std::max(1.0, stat["volleySize"]);
    gun.fireTime = stat["fireTime"];
    gun.reload = stat["reloadTime"];
    gun.charge = stat["chargeTime"];
    gun.minRange = stat["minRange"];
    gun.maxRange = stat["maxRange"];
    // The slot's pivot widens the module's own tolerance. Half an arc can't exceed pi, the full
    // circle: 60 + 150 degrees would be 210 and is cut to 180.
    gun.halfArc = std::min(pi, radians(stat["angleTolerance"] + pivotRange));
    gun.speed = stat["speed"];
    gun.turn = radians(stat["turnSpeed"]);
    gun.splash = stat["splashRadius"];
    gun.splashDamage = stat["splashDamage"];
    gun.fuse = stat["fuseRadius"];
    if (gun.method == Method::AREA) gun.duration = stat["duration"];
    gun.tickRate = stat["tickRate"];
    // Half the angle of a cone that is outerWidth wide at outerDistance: a width of 200 at 100
    // gives atan(100 / 100), or 45 degrees. Without a width, halfCone keeps its default.
    if (const double width = stat["outerWidth"]; width > 0) gun.halfCone = std::atan2(width / 2, stat["outerDistance"]);
    gun.drones = stat["maxDrones"];
    gun.damageTime = stat["damageTime"];
    gun.droneHealth = stat["droneHealth"];
    gun.lifeTime = stat["lifeTime"];
    gun.rebuildTime = stat["rebuildTime"];
    gun.tracking = stat.rated("tracking");
    gun.targeting = stat.rated("targeting");
    gun.resolution = stat.rated("resolution");
    gun.penetration = stat.rated("penetration");
    // Looks for a part of the name, because for ships unitOf() has put the hull's group in front
    // of it.
    gun.hampers =
        mount.attachPoint.find("Arc") != std::string::npos || mount.attachPoint.find("Spinal") != std::string::npos;
    return gun;
}

Fight::Guard guardOf(const Fight::Mount& mount, const ModuleStats& stat) {
    Fight::Guard guard;
    static_cast<Fight::Mount&>(guard) = mount;
    // Indexed by attack method; each entry is the guard's stat against that method.
    guard.stops[Method::BEAM] = stat["beamIntercept"];
    guard.stops[Method::PROJECTILE] = stat["projectileIntercept"];
    guard.stops[Method::GUIDED] = stat["guidedIntercept"];
    guard.stops[Method::DRONE] = stat["droneIntercept"];
    guard.droneDamage = stat["droneDamage"];
    guard.delay = stat["fireDelay"];
    guard.range = stat["fireRange"];
    guard.smart = bool(mount.record->getUnsafeValue("smartTargeting"));
    return guard;
}

// The distance from which a ship fights: all its guns reach the enemy, and none is too near to fire.
double distanceOf(const std::vector<Fight::Gun>& guns) {
    constexpr double FARTHEST = 600;
    double keep = FARTHEST, closest = 0;
    for (const Fight::Gun& gun : guns) {
        // The shortest range decides, with a margin of 15 percent. Drones set no limit here,
        // though their minimum range still counts below.
        if (gun.method != Method::DRONE) keep = std::min(keep, gun.maxRange * 0.85);
        closest = std::max(closest, gun.minRange * 1.15);
    }
    // If both limits can't be met, the minimum range wins. Guns reaching 400 and 800, the second
    // from 100 on, give max(115, 340) = 340; without guns it is 600.
    return std::max(closest, keep);
}

// Chooses ships of these kinds, by index, whose might together comes nearest to the level's. Slightly weaker fleets are
// preferred to stronger ones, and about four ships to one. The first kind leads.
std::vector<std::size_t> squadronOf(const std::vector<Might>& kinds, int level) {
    constexpr double HANDFUL = 4, UNLIKE_IT = 0.015, TOO_STRONG = 2.2;
    // A captain who gives good orders beats fleets that have this share of the might of his own level.
    constexpr double BEATABLE = 0.92;
    std::vector<std::size_t> best;
    double nearest = 1e18;
    // Index 0 is never popped, so the first kind is in every choice and leads it. `kinds` must not
    // be empty.
    std::vector<std::size_t> chosen{0};
    auto weigh = [&](auto& self, Might might) -> void {
        // The deviation from the might aimed at, as a share of it. For level 10 the aim is 0.92 *
        // 10 * 185 = 1702.
        const double above = might.value() / (BEATABLE * level * MIGHT_OF_A_LEVEL) - 1;
        // Lower is better: 10 percent too weak costs 0.1, 10 percent too strong 0.22, and each
        // ship more or less than four another 0.015.
        const double off = std::max(-above, TOO_STRONG * above) + UNLIKE_IT * std::abs(double(chosen.size()) - HANDFUL);
        if (off < nearest) {
            nearest = off;
            best = chosen;
        }
        if (chosen.size() == FleetVO::SLOTS) return;
        // Starting from the last kind chosen keeps the indices in ascending order, so each mixture
        // is tried once and not in every order. A kind may repeat.
        for (std::size_t kind = chosen.back(); kind < kinds.size(); ++kind) {
            chosen.push_back(kind);
            self(self, {might.health + kinds[kind].health, might.damage + kinds[kind].damage});
            chosen.pop_back();
        }
    };
    weigh(weigh, kinds.front());
    return best;
}

// The laboratory level that a module's research requires; 0 without research.
int levelOf(const std::string& research, const Rules& rules) {
    auto record = rules.tables.getResearchPrototypeByName("Tech_" + research);
    return record ? record->getValue("requiredBuildingLevel").integer() : 0;
}

// Keeps the kinds whose first grade the level allows, in their order and with repetitions, which
// give a kind more turns in shipOf().
std::vector<const char*> knownAt(int level, std::span<const char* const> kinds, const Rules& rules) {
    std::vector<const char*> known;
    for (const char* kind : kinds)
        if (levelOf(kind + std::string("1"), rules) <= level) known.push_back(kind);
    return known;
}

// The highest grade whose research fits the level. Grade 1 is the fallback and isn't checked.
int gradeAt(const std::string& kind, int level, const Rules& rules) {
    int grade = GRADES;
    while (grade > 1 && levelOf(kind + std::to_string(grade), rules) > level) --grade;
    return grade;
}

}  // namespace

std::shared_ptr<PlayerVO> playerOf(const Account& captain) {
    const BaselinePlayerData& record = captain.player();
    auto player = make<PlayerVO>();
    player->id = captain.key();
    player->name = record.name;
    player->faction = record.faction;
    player->avatarName = record.avatarName;
    player->xp = record.xp;
    player->alliance = record.alliance;
    player->allianceName = record.allianceName;
    player->baseRating = captain.base().baseRating;
    return player;
}

std::shared_ptr<PlayerVO> playerOf(const std::string& faction, const std::string& kind) {
    // Has to list each faction that the server plays: at() below throws for others.
    static const std::map<std::string, const char*> FACES{{FactionEnum::CASTOVAR, FactionEnum::CASTOVAR},
                                                          {FactionEnum::VUR, "Terran_Male2"},
                                                          {FactionEnum::ZAVOVOVUDIV, "Veil_Male2"},
                                                          {FactionEnum::ZIRIRAZA, "Lacerta_Male2"}};
    auto player = make<PlayerVO>();
    // kindOfNPC() reads the kind back from behind the last dot, so a kind must not contain one.
    player->id = NPC + faction + "." + kind;
    player->name = "CodeString.NPC." + kind;
    player->faction = faction;
    player->isNPC = true;
    player->avatarName = FACES.at(faction);
    return player;
}

bool isNPC(const std::string& playerID) {
    return playerID.starts_with(NPC);
}

std::string kindOfNPC(const std::string& playerID) {
    return isNPC(playerID) ? playerID.substr(playerID.rfind('.') + 1) : "";
}

bool isTrader(const std::string& playerID) {
    return kindOfNPC(playerID) == "Trader";
}

// Builds the unit from the equipment alone. It begins with full health, so a caller has to apply
// earlier damage itself.
Fight::Unit unitOf(const EquippedVO& entity, const std::string& id, Fight::Side side) {
    auto stat = [&](const char* name) { return StatCalcUtil::entityStatCalc(entity, name); };
    auto rated = [](double rating) { return CommonRules::ratingToModifier(rating); };
    Fight::Unit unit;
    unit.id = id;
    unit.side = side;
    unit.type = entity.isShip() ? BattleEntityTypeEnum::SHIP : BattleEntityTypeEnum::BUILDING;
    unit.health = unit.maxHealth = stat("health");
    unit.maxSpeed = stat("maxSpeed");
    unit.turn = radians(stat("rotationSpeed"));
    unit.acceleration = stat("accelerationTime");
    unit.evasion = rated(stat("evasion"));
    unit.masking = rated(stat("masking"));
    unit.profile = rated(stat("profile"));
    double armor[Fight::KINDS] = {};  // by kind of damage, from the modules' own records
    // Counts all fitted modules, also those that are neither gun nor guard, so the numbers of the
    // guns may have gaps.
    int number = 0;
    for (const auto& fitted : entity.fitted()) {
        const ModuleStats module(entity, fitted);
        auto slot = PrototypeModel::instance().getSlotPrototype(fitted.slot);
        Fight::Mount mount{fitted.module, fitted.slot, slot->getUnsafeValue("attachPointType").text(), number++};
        if (entity.isShip() && !mount.attachPoint.empty())
            mount.attachPoint = entity.prototype()->getUnsafeValue("attachGroup").text() + "_" + mount.attachPoint;
        // A module becomes a gun or a guard, never both. One that is neither still adds its armor
        // and shielding below.
        if (module.own("attackMethod") > 0) {
            Fight::Gun gun = gunOf(mount, module, slot->getValue("pivotRange").number());
            gun.damageASecond = StatCalcUtil::moduleDps(entity, fitted.slot);
            unit.guns.push_back(gun);
        } else if (module.has("guidedIntercept")) {
            unit.guards.push_back(guardOf(mount, module));
        }
        for (int kind = 0; kind < Fight::KINDS; ++kind) {
            armor[kind] += module.own(ARMOR[kind]);
            // The general "shielding" is added only for kinds that the module itself shields: 30
            // against energy and 10 in general make 40 for energy, and nothing for a kind where
            // its own value is 0.
            if (module.own(SHIELDING[kind]) > 0) unit.shielding[kind] += module[SHIELDING[kind]] + module["shielding"];
        }
    }
    // General armor and armor against the kind are added up as ratings first; only the sum is
    // turned into a modifier.
    for (int kind = 0; kind < Fight::KINDS; ++kind)
        unit.armor[kind] = rated(stat("armor") + StatCalcUtil::entityStatCalc(entity, ARMOR[kind], armor[kind]));
    unit.shield = unit.shielding[Fight::ENERGY] > 0;
    // Must come after the loop that fills the guns.
    unit.keep = distanceOf(unit.guns);
    return unit;
}

// Fills the slots in order with the best grade, up to the design's, that the ship's power allows.
std::shared_ptr<ShipVO> shipOf(const Design& design, const Rules& rules) {
    auto ship = make<ShipVO>();
    ship->built = true;
    ship->setPrototype(rules.tables.getShipPrototype(design.hull));
    std::size_t gun = 0, guard = 0, tech = 0;
    // Deals out the kinds in turn, with a separate counter for each type of slot: three kinds in
    // five slots give 1, 2, 3, 1, 2. An empty list leaves the slot without a kind.
    auto next = [](std::span<const char* const> kinds, std::size_t& turn) {
        return kinds.empty() ? "" : kinds[turn++ % kinds.size()];
    };
    auto kindFor = [&](const std::string& slotType) -> std::string {
        if (slotType == Slot::SLOT_TYPE_WEAPON) return next(design.guns, gun);
        if (slotType == Slot::SLOT_TYPE_DEFENSE) return next(design.guards, guard);
        if (slotType == Slot::SLOT_TYPE_TECH) return next(design.techs, tech);
        if (slotType == Slot::SLOT_TYPE_STRUCTURE) return "IntegrityField";
        if (slotType == Slot::SLOT_TYPE_ARC) return "PhotonBurster";
        return slotType == Slot::SLOT_TYPE_SPINAL ? "FusionBeamer" : "DroneBay";
    };
    auto moduleOf = [&](const std::string& kind, int grade) {
        return rules.tables.getWeaponPrototype(kind + std::to_string(grade));
    };
    auto powerOf = [](const PrototypeVOPtr& module) { return module ? module->getValue("powerCost").number() : 0; };
    std::vector<std::string> kinds;  // by slot
    double reserved = 0;             // power for modules of the first grade in the slots that are still empty
    for (const Value& slot : ship->slots()) {
        kinds.push_back(kindFor(rules.tables.getSlotPrototype(slot.text())->getValue("slotType").text()));
        reserved += powerOf(moduleOf(kinds.back(), 1));
    }
    // Read once before anything is equipped; the loop below does its own accounting.
    double power = ship->power();
    // Example: power 100 and two slots, whose module costs 20, 45 or 70 by grade. The first slot
    // keeps 20 back for the second and takes grade 3 for 70; the remaining 30 suffice only for
    // grade 1. Without the reserve, early slots could starve later ones.
    for (std::size_t i = 0; i < kinds.size(); ++i) {
        reserved -= powerOf(moduleOf(kinds[i], 1));
        for (int grade = kinds[i].empty() ? 0 : design.grade; grade > 0; --grade) {
            auto module = moduleOf(kinds[i], grade);
            if (powerOf(module) > power - reserved) continue;
            power -= powerOf(module);
            ship->equipModule(module, ship->slots()[i].text());
            break;
        }
    }
    return ship;
}

// Adds the entity's staying power and its damage per second, both scaled by `share`. Armor and
// shielding are averaged over the kinds of damage, since the enemy's guns aren't known here.
void Might::add(const EquippedVO& entity, double share) {
    constexpr double LEAST_HIT = 0.3;
    // Estimates: how much of its evasion a ship has in battle, and how much of that the guns' tracking undoes.
    constexpr double STANDING = 0.5, TRACKED = 0.15;
    const Fight::Unit unit = unitOf(entity, "", Fight::ATTACKERS);
    constexpr double KINDS = Fight::KINDS;
    double armor = 0, shielding = 0;
    for (int kind = 0; kind < Fight::KINDS; ++kind) {
        armor += unit.armor[kind] / KINDS;
        shielding += unit.shielding[kind] / KINDS;
    }
    // The estimated share of shots that hit. With profile 0 and evasion 0.6 it is 1.15 - 0.3 =
    // 0.85; evasion up to 0.3 changes nothing. The lower limit keeps evasion from multiplying
    // health more than 1 / 0.3 times.
    const double hit = std::clamp(1 + TRACKED + unit.profile - STANDING * unit.evasion, LEAST_HIT, 1.0);
    // Armor of 0.5 doubles the health, while shielding is added as it is. THINNEST bounds the
    // divisor when armor comes near 1.
    health += share * (unit.maxHealth / std::max(Fight::THINNEST, 1 - armor) + shielding) / hit;
    for (const Fight::Gun& gun : unit.guns) damage += share * gun.damageASecond;
}

// Measures against the full might of a level, whereas squadronOf() aims at 92 percent. A fleet
// made for level 10 with exactly 1702 therefore counts as level 9.
int Might::level() const {
    return std::max(1, int(std::lround(value() / MIGHT_OF_A_LEVEL)));
}

std::string flagshipOf(const PlayerVO& owner, int level) {
    return FactionEnum::getFactionShort(owner.faction) + std::string("_") +
           (isTrader(owner.id) ? "Transport1" : CLASSES[classAt(level)].name);
}

// The flagship and its escort, with modules that a base of a quarter of that level could build.
std::vector<std::shared_ptr<ShipVO>> fleetOfLevel(const PlayerVO& owner, int level, int style, const Rules& rules) {
    // One row for each style. The first kind in a row also sets the grade for the whole fleet, and
    // at least one kind must be known at base level 1, or guns.front() has nothing to return.
    static constexpr const char* GUNS[][4] = {{"ParticleBlaster", "StrikeCannon", "Railgun", "ParticleBlaster"},
                                              {"PulseLaser", "DisintegrationRay", "GravitonBeam", "PulseLaser"},
                                              {"PlasmaMissile", "AntimatterTorpedo", "GravitonBomb", "PlasmaMissile"},
                                              {"PulseLaser", "StrikeCannon", "GravitonBeam", "PlasmaMissile"}};
    static constexpr const char* GUARDS[] = {"PlastisteelArmor", "EnergyShield", "AntiMissileSystem",
                                             "DeflectorScreen"};
    static constexpr const char* TECHS[] = {"ImprovedTracking", "ImpellerNodes", "PatternCodifier", "MassLightening"};
    constexpr int STEPS = 4;
    level = std::max(level, 1);
    // Fleet levels 1 to 8 give base level 1, level 9 gives 2, and from level 41 on it stays at 10.
    const int base = std::clamp((level - 1) / STEPS, 1, HIGHEST_BASE);
    const auto guns = knownAt(base, GUNS[std::size_t(style) % std::size(GUNS)], rules);
    const auto guards = knownAt(base, GUARDS, rules), techs = knownAt(base, TECHS, rules);
    const int grade = gradeAt(guns.front(), base, rules);

    std::vector<std::shared_ptr<ShipVO>> hulls;  // from the flagship down
    std::vector<Might> mights;
    // Appends to both lists together, so that an index from squadronOf() fits either. The flagship
    // must be offered first, because index 0 leads.
    auto offer = [&](const std::string& hull) {
        hulls.push_back(shipOf({hull, guns, guards, techs, grade}, rules));
        mights.emplace_back().add(*hulls.back());
    };
    offer(flagshipOf(owner, level));
    const std::string people = FactionEnum::getFactionShort(owner.faction);
    // The flagship's own class is already offered, so the escort starts one below it. A trader
    // leads with a transport, so there the class of the level itself is still to come.
    for (int kind = classAt(level) - !isTrader(owner.id); kind >= 0; --kind) offer(people + "_" + CLASSES[kind].name);
    std::vector<std::shared_ptr<ShipVO>> ships;
    // Ships of the same kind are one shared object: a change to one entry shows in the others.
    for (std::size_t kind : squadronOf(mights, level)) ships.push_back(hulls[kind]);
    return ships;
}

// Works only on neighbours. An empty base is built and stocked once; later calls just mend what
// stands there.
void furnishBase(Account& captain, const Rules& rules) {
    constexpr int RATING_A_LEVEL = 64, MODEL = 7;  // MODEL: level of the buildings in the table _GrownBase
    constexpr int WALLED = 5;
    constexpr double MENDED_IN = millis(1h), FULL = 0.5;
    // Better ones would hold off ships with energy weapons until the battle's time is up.
    constexpr const char* BARRIER = "EnergyBarrier1";
    if (!captain.isNeighbour()) return;
    if (!captain.property->buildings.empty()) {
        // Damage stays for an hour around the end of the first battle in the list.
        if (!captain.battles.empty() && std::abs(Clock::epoch() - captain.battles.front()->endTime) < MENDED_IN) return;
        for (const auto& building : captain.property->buildings) {
            building->currentHealth = 1;
            for (ModuleSlot& slot : building->modules)
                if (slot.module.starts_with("EnergyBarrier")) slot.module = BARRIER;  // a saved one may be better
            captain.changed(building);
        }
        return;
    }
    // A rating of 200 gives level 3, and with it four turrets.
    const int level = std::clamp(captain.base().baseRating / RATING_A_LEVEL, 1, HIGHEST_BASE);
    int turrets = level + 1;
    for (const Value& row : rules.texts.records("_GrownBase")) {
        auto pattern = rules.tables.getBuildingPrototype(row["building"].text());
        const std::string& itemClass = pattern->itemClass();
        const bool isTurret = itemClass == TypeEnum::POINT_DEFENSE_PLATFORM;
        // Takes turrets in the table's order until the count is used up. The count falls only for
        // turrets, because && stops at other buildings.
        if ((isTurret && --turrets < 0) || (itemClass == TypeEnum::PYLON && level < WALLED)) continue;
        // Shifts the table's level by the base's distance from MODEL: a building of level 7
        // becomes 3 in a base of level 3, and one of level 5 in a base of level 1 is raised from
        // -1 to 1.
        const int wanted = std::clamp(pattern->getValue("level").integer() + level - MODEL, 1, HIGHEST_BASE);
        auto prototype = rules.tables.getBuildingPrototypeByClassAndLevel(itemClass, wanted);
        if (!prototype) prototype = pattern;  // platforms have no levels
        auto building = captain.newBuilding(prototype->name(), row["x"].integer(), row["y"].integer());
        std::string module;
        // The falling count alternates the guns: with four turrets it is 3, 2, 1, 0, so a
        // SentinelMount comes first and a MissilePod second.
        const std::string gun = turrets % 2 ? "SentinelMount" : "MissilePod";
        if (isTurret) module = gun + std::to_string(gradeAt(gun, level, rules));
        if (itemClass == TypeEnum::SHIELD_GENERATOR) module = BARRIER;
        // The module goes into the first slot of the prototype, which must therefore have one.
        if (!module.empty()) building->modules = {{prototype->getValue("slots").list()[0].text(), module}};
        captain.property->buildings.push_back(building);
        captain.changed(building);
    }
    BaseVO& base = rules.base(captain);
    // Comes after all buildings are in place and before caps() is read for the deposit.
    base.updateResources();
    rules.deposit(captain, Stock{base.caps() * FULL});
}
