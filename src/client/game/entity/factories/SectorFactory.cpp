/*
 * Builds the entities of the sector map from the server's records. create() chooses by the
 * record's type, while outposts and objectives have entry points of their own. Bases, objectives
 * and simple things start in createAt(), which leaves the entity outside the world so that its
 * caller can add components first; fleets are put together separately because they have a hull and
 * can move. The methods that take a record call addEntity() themselves, so their callers mustn't
 * do it again. updateSectorBase() serves both the creation of a base and later changes of its
 * health or protection.
 */
#include "game/entity/factories/SectorFactory.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "enum/CategoryEnum.h"
#include "enum/EntityMoveEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "game/entity/components/sector/Fleet.h"
#include "game/entity/components/sector/Transgate.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SectorModel.h"
#include "service/server/incoming/data/SectorRecords.h"

namespace {

const Logger theLog("SectorFactory");

// Fleets that belong to a mission are enemies, even those of the player's own faction.
void addAllegiance(Entity& entity, const SectorEntityData& data) {
    if (data.ownerId == currentUser().id)
        entity.add(make<Owned>());
    else if (data.factionPrototype != currentUser().faction || (data.mission && entity.has<Move>()))
        entity.add(make<Enemy>());
    if (data.mission) entity.add(make<Mission>());
    if (data.eventSpawn) entity.add(make<EventComponent>());
}

}  // namespace

void SectorFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_playerModel, _sectorModel);
}

// Returns null for a type that isn't listed and for a fleet whose ship is unknown, so callers must
// check the result.
EntityPtr SectorFactory::create(const SectorEntityData& data) {
    switch (data.type) {
        case SectorEntityTypeEnum::BASE:
            return createSectorBase(data);
        case SectorEntityTypeEnum::FLEET:
            return createFleet(data);
        case SectorEntityTypeEnum::DEPOT:
            return createThing(data, _sectorModel->depotAsset());
        case SectorEntityTypeEnum::TRANS_GATE: {
            // createThing() has already added the gate to the world; the component with its
            // destination group follows.
            auto gate = createThing(data, _sectorModel->transgateAsset());
            auto transgate = make<Transgate>();
            transgate->customDestinationPrototypeGroup = data.additionalInfo;
            gate->add(transgate);
            return gate;
        }
        case SectorEntityTypeEnum::DERELICT: {
            const std::string faction = _sectorModel->sectorFaction();
            // Sectors of the three factions listed use a wreck of their own, and the rest fall
            // back to that of VUR.
            const bool known = faction == FactionEnum::CASTOVAR || faction == FactionEnum::ZAVOVOVUDIV ||
                               faction == FactionEnum::ZIRIRAZA;
            auto derelict = createThing(data, "Derelict" + (known ? faction : FactionEnum::VUR));
            derelict->add(make<Cargo>());
            return derelict;
        }
        default:
            return nullptr;
    }
}

// The look leaves `visible` false in the calls here, so the entity isn't shown until something
// else makes it visible.
EntityPtr SectorFactory::createAt(const std::string& id, const std::string& asset, double x, double y,
                                  const Look& look) {
    auto entity = createEntity(id, CategoryEnum::SECTOR, asset);
    createPosition(*entity, {x, y}, LayerEnum::STARBSE_SECTOR, 1);
    createAnimation(*entity, look);
    entity->add(make<Interactable>()).add(make<Grid>());
    return entity;
}

// For things that stand still and belong to nobody: they get the mission mark, but neither Owned
// nor Enemy.
EntityPtr SectorFactory::createThing(const SectorEntityData& data, const std::string& asset) {
    auto thing = createAt(data.id, asset, data.locationX, data.locationY, {.center = true, .playing = false});
    thing->add(make<Attack>());
    if (data.mission) thing->add(make<Mission>());
    addEntity(thing);
    return thing;
}

EntityPtr SectorFactory::createOutpost(const SectorEntityData& data) {
    return createThing(data, _sectorModel->outpostAsset());
}

EntityPtr SectorFactory::createObjective(const SectorObjectiveData& data) {
    auto objective =
        createAt(data.missionKey, data.asset, data.locationX, data.locationY, {.center = true, .playing = false});
    // The entity's id is the mission's key, so an objective is found by its mission. Unlike the
    // other things it gets no Attack.
    objective->get<Detail>()->waypointType = data.type;
    auto parts = make<VCList>();
    parts->init({TypeEnum::NAME});
    objective->add(make<Mission>()).add(parts);
    addEntity(objective);
    return objective;
}

EntityPtr SectorFactory::createSectorBase(const SectorEntityData& data) {
    auto base = createAt(data.id, _sectorModel->starbaseAsset(), data.locationX, data.locationY,
                         {.center = true, .offsetX = -6, .offsetY = -40});
    auto owner = _playerModel->getPlayer(data.ownerId);
    Detail& detail = *base->get<Detail>();
    detail.ownerID = data.ownerId;
    detail.baseLevel = toInt(data.level);
    // A real player's current level counts before the one in the record, which serves for NPCs and
    // unknown owners. As a double it keeps its fraction in the division below.
    const double level = owner && !owner->isNPC ? owner->level() : data.level;
    // Groups of ten levels share a picture, from 1 to 5: level 23 gives ceil(2.3) = 3, level 0 is
    // raised to 1, and level 70 is lowered to 5. The unreduced level from the record stays in
    // baseLevel.
    detail.level = int(std::clamp(std::ceil(level / 10), 1.0, 5.0));
    detail.baseRatingTech = toInt(data.baseRatingTech);
    detail.maxPlayersPerFaction = data.maxPlayersPerFaction;
    auto parts = make<VCList>();
    parts->init({TypeEnum::NAME});
    base->add(parts).add(make<Attack>());
    addAllegiance(*base, data);
    // This reads detail.level, VCList, Attack and Animation, so they must be set by now.
    updateSectorBase(*base, data.currentHealthPct, data.bubbled);
    if (data.factionPrototype != _sectorModel->sectorFaction()) {  // the base isn't of the faction that owns the sector
        const std::string people = FactionEnum::getFactionShort(FactionEnum::playable(data.factionPrototype));
        // Must follow updateSectorBase(), which would otherwise replace this label with the plain
        // one. The underscore before the sprite's name is what later updates recognize it by.
        base->get<Animation>()->setLabel(people + "_" + detail.spriteName() + std::to_string(detail.level));
    }
    addEntity(base);
    return base;
}

// If the base isn't of the faction that owns the sector, its picture stays the same: there is none that shows damage.
void SectorFactory::updateSectorBase(Entity& base, double health, bool isProtected) {
    constexpr double DAMAGED = 0.25;
    const Detail& detail = *base.get<Detail>();
    const std::string protection = _sectorModel->starbaseShieldAsset();
    VCList& parts = *base.get<VCList>();
    // Repeated calls with the same state are harmless to the list: the shield is added if it isn't
    // there yet, so it can't appear twice.
    if (!isProtected)
        parts.removeComponentType(protection);
    else if (!parts.hasComponentType(protection))
        parts.addComponentType(protection);
    base.get<Attack>()->bubbled = isProtected;
    const std::string look = detail.spriteName() + std::to_string(detail.level);
    Animation& animation = *base.get<Animation>();
    // `health` is a fraction: 0.2 adds the suffix for damage, while exactly 0.25 doesn't. When the
    // health rises again, the same line restores the plain label.
    if (!animation.label().ends_with("_" + look)) animation.setLabel(look + (health < DAMAGED ? "DMG" : ""));
}

EntityPtr SectorFactory::createFleet(const SectorEntityData& data) {
    auto hull = _prototypeModel->getShipPrototype(data.shipPrototype);
    // The hull supplies the picture and the prototype, so without it there is nothing to build.
    // The warning names the fleet and the ship to help find the missing record.
    if (!hull) {
        theLog.warn("The fleet {} has an unknown ship: {}", data.id, data.shipPrototype);
        return nullptr;
    }
    auto fleet = createEntity(data.id, CategoryEnum::SHIP, hull->asset(), hull, data.ownerId);
    Detail& detail = *fleet->get<Detail>();
    detail.level = toInt(data.level);
    detail.maxPlayersPerFaction = data.maxPlayersPerFaction;
    constexpr double FIRST_HEADING = 1.26;  // radians
    // The layer depends on the faction of the fleet, not on whether it is an enemy.
    createPosition(*fleet, {data.locationX, data.locationY}, shipLayer(data.factionPrototype), FIRST_HEADING);
    createAnimation(*fleet, {.label = detail.spriteName() + "_0", .center = true});
    auto parts = make<VCList>();
    parts->init({TypeEnum::NAME});
    auto cargo = make<Cargo>();
    cargo->cargo = data.cargo;
    fleet->add(make<Move>(EntityMoveEnum::POINT_TO_POINT))
        .add(make<Attack>())
        .add(make<Interactable>())
        .add(make<Grid>())
        .add(make<Fleet>())
        .add(parts)
        .add(cargo);
    // Comes after the components, because it looks for Move to mark a mission's fleet as an enemy,
    // and before addEntity(), so that the fleet enters the world complete.
    addAllegiance(*fleet, data);
    addEntity(fleet);
    return fleet;
}
