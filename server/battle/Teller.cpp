/*
 * Turns the state of a fight into binary messages for clients: a baseline that holds everything,
 * then updates that hold only what has changed. `known` mirrors what clients have been told, and a
 * field is compared with it before it is written. Units enter through the adding methods in the
 * order of the fight's units, because `_entities` is indexed like them. Until the first baseline
 * additions only fill `known`; afterwards they are also queued for the next update. An update
 * tells of new records first, then of movement and other changes, and of removals last, so that
 * nothing refers to a record that clients don't have.
 */
#include "server/battle/Teller.h"

#include <algorithm>
#include <cmath>

#include "model/prototype/EquippedVO.h"
#include "model/starbase/BuildingVO.h"

using Op = ReplicableOpEnum;
using std::numbers::pi;

namespace {

using Method = AttackMethodEnum;

// Indexed by the fight's kind of debuff, so the order must match that of `Unit::debuffs`.
const std::string DEBUFFS[] = {"General_Attack", "General_Defense", "General_Slow"};
// A string object, so that `name` in `change` can return it by reference, just like a unit's id.
const std::string NO_TARGET = BattleEntityData::NO_TARGET;

// Only y is scaled. The fight itself reckons with unscaled places, so this is applied just when a
// place is told, and once only.
Point onScreen(Point place) {
    return {place.x, place.y * Teller::FLAT};
}

// Adds one turn at most, which is enough for angles from -2 pi up: -pi/2 becomes 3 pi/2. A tiny
// negative angle can round to 2 pi itself, so callers that divide the circle into steps have to
// wrap the result.
double positive(double angle) {
    return angle < 0 ? angle + 2 * pi : angle;
}

// The choice must agree with the sets of `known` that `begin`, `fly` and `end` use. Guided
// missiles have no set of their own and fall under projectiles.
int setOf(Method::Type method) {
    switch (method) {
        case Method::BEAM:
            return BattleData::BEAM_ATTACKS;
        case Method::AREA:
            return BattleData::AREA_ATTACKS;
        case Method::DRONE:
            return BattleData::DRONE_ATTACKS;
        default:
            return BattleData::PROJECTILE_ATTACKS;
    }
}

// Removes the participants whose ships have all retreated. Clients that never saw these ships would take each of those
// players for the owner of an undamaged base.
void forgetRetreated(BattleData& known) {
    // A copy, because removing from the set while iterating over it would disturb the loop.
    const std::vector all(known.participants.begin(), known.participants.end());
    for (const auto& participant : all) {
        // Dead ships and scenery count as well, so a player stays listed as long as anything of
        // theirs is left to show. A player whose units haven't been added yet would be dropped, so
        // units have to be added before a baseline is made.
        auto isOwn = [&](auto& entity) { return entity->ownerId == participant->id; };
        if (std::ranges::none_of(known.entities, isOwn) && std::ranges::none_of(known.deadEntities, isOwn))
            known.participants.remove(participant->id);
    }
}

}  // namespace

// Writes changes to nested records. Each change has a path: a property, a member of that property, a property of that
// member, and so on. Steps with which two changes in a row begin are written once.
class Teller::Changes {
public:
    // One step of a path: an operation alone, or one followed by the id or number of a member. The
    // id is kept as a pointer, so the string must outlive the step, which stays open after `at`
    // returns until a later path differs or `finish` is called.
    struct Step {
        Step(int operation) : operation(operation) {}
        Step(int operation, const std::string& id) : operation(operation), id(&id) {}
        Step(int operation, int number, bool small = false) : operation(operation), number(number), small(small) {}
        // Ids are compared by content, as the same id may come from different string objects.
        bool operator==(const Step& other) const {
            return operation == other.operation && number == other.number &&
                   (id == other.id || (id && other.id && *id == *other.id));
        }

        int operation;
        const std::string* id = nullptr;
        // Negative means that the step has no number, and none is written.
        int number = -1;
        // Writes the number as one byte instead of four, so it must be below 256.
        bool small = false;
    };

    explicit Changes(BinaryInputStream& stream) : _f(Fields::writing(stream)) {}

    // Writes the path to a change and its operation. The caller adds the operation's content.
    Fields& at(std::initializer_list<Step> path, int operation) {
        // Counts the leading steps that are open already. After a change to the location of entity
        // A, a change to A's rotation shares both steps and writes just its operation. A change to
        // entity B shares only the step to the entities: one end mark closes A, then B is opened.
        std::size_t same = 0;
        while (same < _open.size() && same < path.size() && _open[same] == path.begin()[same]) ++same;
        // Also closes steps that go deeper than the new path. An empty path closes them all, which
        // brings the writer back to the outermost record.
        close(same);
        for (const Step* step = path.begin() + same; step != path.end(); ++step) open(*step);
        return write(operation);
    }

    // Must be the last call: it closes what is still open and then ends the outermost record too.
    void finish() {
        close(0);
        write(-1);
        _f.unused(Fields::I32);
    }

private:
    void open(const Step& step) {
        write(step.operation);
        if (step.id) {
            std::string id = *step.id;
            _f.str(id);
        } else if (int number = step.number; number >= 0) {
            step.small ? _f.u8(number) : _f.i32(number);
        }
        // Remembered so that `close` writes one end mark for each step opened.
        _open.push_back(step);
    }
    // Leaves the first `left` steps open. -1 ends a level, so no operation may have that value.
    void close(std::size_t left) {
        for (; _open.size() > left; _open.pop_back()) write(-1);
    }
    Fields& write(int operation) {
        _f.i8(operation);
        return _f;
    }

    Fields _f;
    std::vector<Step> _open;
};

Teller::Teller(const Fight& fight) : _fight(fight) {
    constexpr std::uint16_t MOST_TEXTS = 0xF000;  // more than a battle has: none is ever forgotten
    _texts.capacity = MOST_TEXTS;
}

// The index must not be negative, as the cast would turn -1 into a huge one.
const std::string& Teller::idOf(int unit) const {
    return _fight.units[std::size_t(unit)].id;
}

// Adds a record to `known`. If clients have a baseline already, the next update tells them of the record.
template <class Set, class Record>
void Teller::join(Set& set, int property, const std::shared_ptr<Record>& record) {
    // The queued function shares the record, so the update writes the values that it has by then,
    // not those at the time of joining. Before the first baseline nothing is queued, since the
    // baseline will contain the record anyway.
    set.add(record);
    if (_hasBaseline)
        _pendingChanges.push_back([=](Changes& changes) { record->fields(changes.at({property}, Op::Set)); });
}

void Teller::addPlayer(const std::shared_ptr<PlayerVO>& player, int level) {
    // Levels add up: a player with a fleet of level 10 and another of level 15 takes part with
    // level 25. The participant is then sent again as a whole.
    if (auto participant = known.participants.find(player->id)) {  // another fleet or base of a known player
        participant->level += level;
        if (_hasBaseline)
            _pendingChanges.push_back(
                [=](Changes& changes) { participant->fields(changes.at({BattleData::PARTICIPANTS}, Op::Set)); });
        return;
    }
    auto participant = make<BattleParticipantInfo>();
    participant->id = player->id;
    participant->level = level;
    join(known.players, BattleData::PLAYERS, player);
    join(known.participants, BattleData::PARTICIPANTS, participant);
}

// Fills what ships, buildings, walls and scenery have in common. Shields are left to `change`,
// which is also why the first baseline runs `changeAll` beforehand.
std::shared_ptr<BattleEntityData> Teller::entityOf(const Fight::Unit& unit, const PlayerVO& owner) const {
    auto entity = make<BattleEntityData>();
    entity->id = unit.id;
    entity->ownerId = owner.id;
    entity->factionId = entity->factionPrototype = owner.faction;
    entity->type = unit.type;
    entity->location = onScreen(unit.place);
    entity->rotation = unit.heading;
    entity->radius = int(unit.radius);
    // Health is rounded up, so that a unit with 0.3 left is shown with 1 and not as destroyed.
    entity->maxHealth = int(std::ceil(unit.maxHealth));
    entity->currentHealth = int(std::ceil(unit.health));
    entity->selectedTargetId = entity->organicTargetId = NO_TARGET;
    return entity;
}

void Teller::add(const EquippedVO& equipped, const PlayerVO& owner) {
    // The unit belonging to this call is the next one without an entity. Each unit therefore needs
    // exactly one call of `add` or `addWall`, in the fight's order.
    const Fight::Unit& unit = _fight.units[_entities.size()];
    auto entity = entityOf(unit, owner);
    (unit.isShip() ? entity->shipPrototype : entity->buildingPrototype) = equipped.prototype()->name();
    if (auto building = dynamic_cast<const BuildingVO*>(&equipped)) {
        entity->gridLocationX = building->baseX;
        entity->gridLocationY = building->baseY;
    }
    // Counts every fitted module, also those that are neither gun nor guard, because mounts refer
    // to their module by this position. If modules 0 and 2 are guns and 1 is something else, the
    // second gun is found under 2.
    int number = 0;
    for (const auto& [slot, module] : equipped.fitted()) {
        auto find = [&](const auto& mounts) {
            auto found = std::ranges::find(mounts, number, &Fight::Mount::module);
            // Null if no mount of this sort holds the module, so that the next sort is tried.
            return found == mounts.end() ? nullptr : &*found;
        };
        auto fill = [&](ModuleData& data, const Fight::Mount* mount) {
            data.moduleIdx = number;
            data.slotPrototype = slot;
            if (mount) data.attachPointPrototype = mount->attachPoint;
        };
        if (auto gun = find(unit.guns)) {
            auto data = make<WeaponData>();
            data->weaponPrototype = module->name();
            fill(*data, gun);
            // `changeGuns` pairs these records with `unit.guns` by index, so both must list the
            // guns in the same order.
            entity->weapons.records.push_back(data);
        } else if (auto guard = find(unit.guards)) {
            auto data = make<ActiveDefenseData>();
            data->activeDefensePrototype = module->name();
            fill(*data, guard);
            entity->activeDefenses.records.push_back(data);
        } else {
            auto data = make<ModuleData>();
            data->modulePrototype = module->name();
            fill(*data, nullptr);
            entity->modules.push_back(data);
        }
        ++number;
    }
    // A unit that is out of the fight gets an empty place, which keeps the indices of later units
    // right and makes `changeAll` skip it. Destroyed ones are still listed as dead, while those
    // that are gone appear nowhere.
    _entities.push_back(unit.alive() ? entity : nullptr);
    if (unit.alive())
        join(known.entities, BattleData::ENTITIES, entity);
    else if (!unit.gone)
        join(known.deadEntities, BattleData::DEAD_ENTITIES, entity);
}

// Walls are units of the fight and take up an index like any other, but have no prototype or
// modules to fill in. Clients get the ids of the two pylons between which the wall stands.
void Teller::addWall(const Wall& wall, const PlayerVO& owner) {
    auto entity = entityOf(_fight.units[_entities.size()], owner);
    entity->connectedPylons = {wall.one->id, wall.other->id};
    _entities.push_back(entity);
    join(known.entities, BattleData::ENTITIES, entity);
}

void Teller::addScenery(const BuildingVO& platform, const PlayerVO& owner) {
    // Platforms don't fight. This temporary unit just supplies `entityOf` with defaults, and the
    // entity stays out of `_entities`: it would shift the indices of all units added later.
    Fight::Unit unit;
    unit.id = platform.id;
    unit.type = BattleEntityTypeEnum::PLATFORM;
    auto entity = entityOf(unit, owner);
    entity->buildingPrototype = platform.prototype()->name();
    entity->gridLocationX = platform.baseX;
    entity->gridLocationY = platform.baseY;
    join(known.entities, BattleData::ENTITIES, entity);
}

// Clients act upon the state as soon as they read it, so the ticks come first.
void Teller::setState(BattleData::State state, int startTick, int endTick) {
    known.battleState = state;
    known.battleStartTick = startTick;
    known.battleEndTick = endTick;
    if (!_hasBaseline) return;
    // Reads `known` only when the update is written, so the latest state counts if it is set
    // several times between two updates.
    _pendingChanges.push_back([this](Changes& changes) {
        for (int property : {BattleData::BATTLE_START_TICK, BattleData::BATTLE_END_TICK, BattleData::BATTLE_STATE})
            known.change(property, changes.at({}, property));
    });
}

std::shared_ptr<BattleDataResponse> Teller::makeMessage(int header) {
    auto message = make<BattleDataResponse>();
    message->header = header;
    message->tick = _fight.now;
    // Rounded, since a product slightly below a whole number would otherwise lose one when cut
    // off.
    message->timeStep = int(std::lround(Fight::TICK * 1000));
    // One cache serves all messages, baselines and updates alike.
    message->input.setStringInputCache(&_texts);
    return message;
}

std::shared_ptr<BattleDataResponse> Teller::baseline() {
    // The changes go to a stream that nobody reads. This is done only before the first baseline:
    // later it would mark changes as told that clients with an earlier baseline have never
    // received, and no update would make up for them.
    if (!_hasBaseline) {  // brings `known` up to date: shields are up from the beginning
        BinaryInputStream unheard;
        Changes changes(unheard);
        changeAll(changes);
    }
    forgetRetreated(known);
    auto message = makeMessage(ResponseEnum::BATTLE_BASELINE);
    Fields f = Fields::writing(message->input);
    f.cacheBaseline();
    Changes changes(message->input);
    // Copies the whole of `known` at the outermost level, hence the empty path.
    known.fields(changes.at({}, Op::Copy));
    changes.finish();
    // From here on additions and changes of state are queued for updates.
    _hasBaseline = true;
    return message;
}

std::shared_ptr<BattleDataResponse> Teller::update() {
    auto message = makeMessage(ResponseEnum::BATTLE_UPDATE);
    Changes changes(message->input);
    // Comes first, so that new units exist for clients before anything below mentions them. The
    // queue is emptied before its functions run.
    for (const auto& tell : std::exchange(_pendingChanges, {})) tell(changes);
    const Fight::News& news = _fight.news;
    // Has to precede `fly` and `end`, which both rely on the shot being in `known`. It also lets a
    // shot begin and end within one update.
    for (const Fight::Shot& shot : news.fired) begin(changes, shot);
    // Shots that start in this tick have just been told with their place, so only older ones are
    // moved.
    for (const Fight::Shot& shot : _fight.shots)
        if (shot.startTick < _fight.now) fly(changes, shot);
    changeAll(changes);

    // With more hits than the limit the whole list is left out, not only the surplus. The damage
    // still reaches clients, as `changeAll` tells the health of the units.
    if (!news.struck.empty() && news.struck.size() <= BattleData::MOST_HITS) {
        for (const auto& [shot, target] : news.struck) {
            const Fight::Unit& unit = _fight.units[std::size_t(target)];
            const Point place = onScreen(unit.place);
            known.areaAttackHits.push_back({shot, unit.id, place.x, place.y});
        }
        known.change(BattleData::AREA_ATTACK_HITS, changes.at({}, BattleData::AREA_ATTACK_HITS));
        // These hits concern this update alone; left in place, they would be told again with the
        // next ones.
        known.areaAttackHits.clear();
    }
    known.adHits.clear();
    // Keyed by the stopped shot, so each shot appears once.
    for (const auto& stopped : news.stopped) known.adHits[stopped.shot] = {stopped.attachPoint, idOf(stopped.by)};
    if (!known.adHits.empty()) known.change(BattleData::AD_HITS, changes.at({}, BattleData::AD_HITS));
    // Shots end after the hits that refer to them, and units leave last, after their final health
    // has been told and while shots could still look up their owners.
    for (const auto& ended : news.ended) end(changes, ended);
    for (int unit : news.left) leave(changes, unit);
    changes.finish();
    return message;
}

void Teller::begin(Changes& changes, const Fight::Shot& shot) {
    const Fight::Unit& unit = _fight.units[std::size_t(shot.by)];
    const Fight::Gun& gun = unit.guns[std::size_t(shot.gun)];
    const Point end = onScreen(shot.end);
    // Fills in what all attacks share, writes the record whole and stores it. The caller must have
    // set the fields of the particular kind before, or they would be missing from the message.
    auto tell = [&](auto& set, const auto& record) {
        AttackData& attack = *record;
        // The entry is null if the shooter has left in an earlier update, so its owner can't be
        // looked up any more.
        attack.playerOwnerId = _entities[std::size_t(shot.by)] ? _entities[std::size_t(shot.by)]->ownerId : "";
        attack.entityOwnerId = unit.id;
        attack.id = shot.id;
        attack.start = onScreen(shot.start);
        attack.startTick = shot.startTick;
        // A beam names the unit it was aimed at here; the unit that it reaches is told apart as
        // `hitTarget`.
        attack.targetEntityId = idOf(shot.method == Method::BEAM ? shot.aimedAt : shot.target);
        attack.weaponPrototype = gun.record->name();
        attack.subsystemTarget = -1;
        attack.rotation = positive(shot.heading);
        attack.fields(changes.at({setOf(shot.method)}, Op::Set));
        set.add(record);
    };
    if (shot.method == Method::BEAM) {
        auto beam = make<BeamAttackData>();
        beam->sourceAttachPoint = gun.attachPoint;
        beam->targetAttachPoint = "HULL";
        beam->maxRange = gun.maxRange;
        beam->attackHit = shot.hits;
        beam->hitTarget = idOf(shot.target);
        beam->hitLocation = end;
        tell(known.beamAttacks, beam);
    } else if (shot.method == Method::AREA) {
        auto area = make<AreaAttackData>();
        area->sourceAttachPoint = gun.attachPoint;
        area->finishTick = shot.finishTick;
        area->endX = end.x;
        area->endY = end.y;
        tell(known.areaAttacks, area);
    } else if (shot.method == Method::DRONE) {
        auto drone = make<DroneAttackData>();
        drone->location = onScreen(shot.place);
        tell(known.droneAttacks, drone);
    } else {
        // Serves guided missiles as well as plain projectiles; the flag tells clients whether to
        // expect updates of the way from `fly`.
        auto flying = make<ProjectileAttackData>();
        flying->location = onScreen(shot.place);
        flying->end = end;
        flying->finishTick = shot.finishTick;
        flying->guided = shot.method == Method::GUIDED;
        tell(known.projectileAttacks, flying);
    }
}

// Only missiles and drones are updated: clients compute the way of all other shots.
void Teller::fly(Changes& changes, const Fight::Shot& shot) {
    if (shot.method != Method::GUIDED && shot.method != Method::DRONE) return;
    // Leads to a single property of the shot's record. Several properties of one shot in a row
    // share the path, so the id is written once.
    auto at = [&](auto& record, int property) {
        record.change(property, changes.at({setOf(shot.method), {Op::Modifychild, shot.id}}, property));
    };
    // Place and heading are written at every call without comparing them, as a shot in flight
    // hardly ever keeps its place.
    auto move = [&](FlyingAttackData& flying) {
        flying.location = onScreen(shot.place);
        flying.rotation = positive(shot.heading);
        at(flying, FlyingAttackData::LOCATION);
        at(flying, FlyingAttackData::ROTATION);
    };
    if (shot.method == Method::GUIDED) return move(*known.projectileAttacks.find(shot.id));
    DroneAttackData& drone = *known.droneAttacks.find(shot.id);
    move(drone);
    // Target and orbiting change rarely and are told only when they differ from what clients know.
    if (drone.targetEntityId != idOf(shot.target)) {
        drone.targetEntityId = idOf(shot.target);
        at(drone, FlyingAttackData::TARGET);
    }
    if (drone.isOrbiting != shot.orbiting) {
        drone.isOrbiting = shot.orbiting;
        at(drone, DroneAttackData::ORBITING);
    }
}

void Teller::end(Changes& changes, const Fight::News::Ended& ended) {
    const Point place = onScreen(ended.place);
    RemovedAttackData removal;
    removal.id = ended.shot;
    removal.reason = ended.reason;
    removal.x = place.x;
    removal.y = place.y;
    // The removal is addressed to the set, not to the shot, because the record itself carries the
    // id.
    removal.fields(changes.at({setOf(ended.method)}, Op::Erase));
    if (ended.method == Method::BEAM)
        known.beamAttacks.remove(ended.shot);
    else if (ended.method == Method::AREA)
        known.areaAttacks.remove(ended.shot);
    else if (ended.method == Method::DRONE)
        known.droneAttacks.remove(ended.shot);
    else
        known.projectileAttacks.remove(ended.shot);
}

// Const only as far as the object's own members go: the shared entities, and with them `known`,
// are brought up to date.
void Teller::changeAll(Changes& changes) const {
    for (std::size_t i = 0; i < _entities.size(); ++i)
        if (_entities[i]) change(changes, _fight.units[i], *_entities[i]);
}

void Teller::change(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const {
    // Compares the values as clients see them. Health that falls from 99.7 to 99.2 is 100 both
    // times, so nothing is sent.
    auto tell = [&](int property, auto& field, const auto& now) {
        if (field == now) return;
        field = now;
        entity.change(property, changes.at({BattleData::ENTITIES, {Op::Modifychild, entity.id}}, property));
    };
    auto name = [&](int target) -> const std::string& { return target < 0 ? NO_TARGET : idOf(target); };
    tell(BattleEntityData::LOCATION, entity.location, onScreen(unit.place));
    tell(BattleEntityData::ROTATION, entity.rotation, unit.heading);
    tell(BattleEntityData::CURRENT_HEALTH, entity.currentHealth, int(std::ceil(unit.health)));
    // Buildings that a generator covers show its shield as theirs.
    const int dome = _fight.domeOver(unit);
    // From here on `shield` is the generator under whose dome the unit stands, or else the unit
    // itself.
    const Fight::Unit& shield = dome >= 0 ? _fight.units[std::size_t(dome)] : unit;
    const double strongest = std::ranges::max(shield.shielding);
    tell(BattleEntityData::SHIELDS_ENABLED, entity.shieldsEnabled, shield.shield > 0 && shield.alive());
    // The shield counts for differing amounts against the kinds of damage; the largest is shown. A
    // shield of 200 whose best factor is 0.8 is told as 160.
    tell(BattleEntityData::SHIELDS_HEALTH, entity.shieldsCurrentHealth, int(std::ceil(shield.shield * strongest)));
    tell(BattleEntityData::SELECTED_TARGET, entity.selectedTargetId, name(unit.selected));
    tell(BattleEntityData::ORGANIC_TARGET, entity.organicTargetId, name(unit.organic));
    if (!unit.guns.empty()) changeGuns(changes, unit, entity);
    if (unit.isShip()) changeDebuffs(changes, unit, entity);
}

// Clients show when a gun charges, and on buildings also where it points.
void Teller::changeGuns(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const {
    const int target = unit.target();
    for (std::size_t i = 0; i < unit.guns.size(); ++i) {
        WeaponData& gun = *entity.weapons.records[i];
        auto tell = [&](int property, auto& field, auto now) {
            if (field == now) return;
            field = now;
            gun.change(property, changes.at({BattleData::ENTITIES,
                                             {Op::Modifychild, entity.id},
                                             BattleEntityData::WEAPONS,
                                             {Op::Modifychild, int(i), true}},
                                            property));
        };
        // While a gun isn't charging, clients keep the last state they were told.
        if (unit.guns[i].charge > 0) tell(WeaponData::WEAPON_STATE, gun.weaponState, unit.guns[i].state);
        // Without a target a building's guns keep pointing where they did.
        if (unit.isShip() || target < 0) continue;
        const Point aim = _fight.units[std::size_t(target)].place - unit.place;
        const double heading = positive(std::atan2(aim.y, aim.x));
        // The circle is divided into `STEPS` parts and the result cut to a whole one: an aim along
        // negative y gives 3 pi/2 and so three quarters of `STEPS`. The remainder turns a full
        // circle into 0.
        tell(WeaponData::ROTATION, gun.rotation, int(heading / (2 * pi) * WeaponData::STEPS) % WeaponData::STEPS);
    }
}

void Teller::changeDebuffs(Changes& changes, const Fight::Unit& unit, BattleEntityData& entity) const {
    for (int kind = 0; kind < Fight::KINDS; ++kind) {
        const Fight::Debuff& now = unit.debuffs[std::size_t(kind)];
        const std::string& type = DEBUFFS[kind];  // also the key of the weapon, as weapons aren't told apart
        auto of = entity.debuffs.values.find(type);
        const bool known = of != entity.debuffs.values.end();
        // Nothing to tell if there is no debuff now and clients have none. An ended debuff leaves
        // its type behind with an empty map, so the type is inserted only once per entity.
        if (!now.stacks && (!known || of->second->values.empty())) continue;
        // Steps of the paths below: the entity, its debuffs, and the type within them. As weapon
        // and type share a key, the last one is used twice to reach a single debuff.
        const Changes::Step own{Op::Modifychild, entity.id}, kinds{BattleEntityData::DEBUFFS},
            one{Op::Modifychild, type};
        if (!known) {  // clients ignore the content of a type that is sent whole, so it begins empty
            std::string key = type;
            changes.at({BattleData::ENTITIES, own, kinds}, Op::Insertdefault).str(key);
            entity.debuffs.values[type] = make<DebuffMapByWeapon>();
        }
        auto& weapons = entity.debuffs.values[type]->values;
        auto told = weapons.find(type);
        std::string key = type;
        if (told == weapons.end()) {
            auto debuff = make<BattleDebuff>();
            debuff->prototype = type;
            debuff->beginTick = now.begin;
            debuff->endTick = now.end;
            debuff->stackCount = now.stacks;
            // The operation is followed by the key and then the whole debuff.
            Fields& f = changes.at({BattleData::ENTITIES, own, kinds, one}, Op::Set);
            f.str(key);
            debuff->fields(f);
            weapons[type] = debuff;
        } else if (now.stacks == 0) {
            // Removes the debuff under its weapon only; the type stays for the next time.
            changes.at({BattleData::ENTITIES, own, kinds, one}, Op::Erase).str(key);
            weapons.erase(told);
        } else if (told->second->stackCount != now.stacks) {
            told->second->stackCount = now.stacks;
            told->second->change(BattleDebuff::STACK_COUNT,
                                 changes.at({BattleData::ENTITIES, own, kinds, one, one}, BattleDebuff::STACK_COUNT));
        }
    }
}

// Tells the clients that a unit is gone. Destroyed units stay in `known` as dead ones, for clients that come later.
void Teller::leave(Changes& changes, int unit) {
    // Empties the unit's place, so that later updates pass over it. A unit can leave only once,
    // since its entity is needed here.
    auto entity = std::exchange(_entities[std::size_t(unit)], nullptr);
    RemovedObjectData removal;
    removal.id = entity->id;
    // `fell` is negative for a unit that has left without being destroyed. Such a unit isn't kept
    // among the dead, so later baselines won't show it.
    const bool destroyed = _fight.units[std::size_t(unit)].fell >= 0;
    removal.reason = destroyed ? RemoveReasonEnum::Destroyed : RemoveReasonEnum::OutOfBounds;
    removal.fields(changes.at({BattleData::ENTITIES}, Op::Erase));
    known.entities.remove(entity->id);
    if (!destroyed) return;
    // Concerns later baselines only: clients that are present learn of the destruction from the
    // reason of the removal.
    entity->currentHealth = 0;
    known.deadEntities.add(entity);
}
