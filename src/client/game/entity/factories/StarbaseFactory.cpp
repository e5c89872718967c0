/*
 * Builds, redraws and destroys the parts of a starbase, both in the player's own base and in a
 * battle. Buildings of either kind go through one common step, then get the components of their
 * situation, and are drawn by updateStarbaseBuilding before they join the game. Grid cells are
 * converted to isometric points for their places, and factions decide which pictures are used. A
 * pylon comes with a second entity, its foot, which is created, redrawn and destroyed along with
 * it.
 */
#include "game/entity/factories/StarbaseFactory.h"

#include <algorithm>

#include "Place.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/BuildingArt.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Platform.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/systems/starbase/Forcefield.h"
#include "game/entity/systems/starbase/TurretFSM.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseGrid.h"
#include "model/starbase/Walls.h"
#include "platform/Texture.h"
#include "platform/Tween.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "util/CommonFunctionUtil.h"

namespace {

// The middle of the play space. All pieces of the hub are placed here with the same offset, so
// their pictures have to share one origin to fit together.
constexpr Point HUB{StarbaseGrid::PLAY_SPACE_WIDTH / 2, StarbaseGrid::PLAY_SPACE_HEIGHT / 2};
constexpr Point HUB_OFFSET{712, 303};

// A record for parts of the base that are not in the game data, but take up cells of the grid.
std::shared_ptr<BuildingVO> fixedPiece(const char* itemClass, const Rectangle& cells) {
    auto piece = make<BuildingVO>();
    // Sizes and places are cut to whole cells, so a width of 4.9 would count as 4.
    piece->setPrototype(make<PrototypeVO>(Value::Map{{"key", itemClass},
                                                     {"itemClass", itemClass},
                                                     {"asset", itemClass},
                                                     {"sizeX", int(cells.width)},
                                                     {"sizeY", int(cells.height)}}));
    piece->baseX = int(cells.x);
    piece->baseY = int(cells.y);
    return piece;
}

}  // namespace

void StarbaseFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_battleModel, _playerModel);
}

// The user's own faction comes from the user's record, without asking the player model. A player
// whom the model doesn't know gives an empty faction, which callers must be able to handle.
std::string StarbaseFactory::factionOf(const std::string& playerID) const {
    if (playerID == currentUser().id) return currentUser().faction;
    auto player = _playerModel->getPlayer(playerID);
    return player ? player->faction : "";
}

// Buildings and turrets have a sprite sheet for each faction. This selects the right one.
void StarbaseFactory::chooseSheets(AssetVO& asset, const std::string& faction) const {
    if (asset.spriteSheetsString != "Buildings" && asset.spriteSheetsString != "BaseWeaponsA") return;
    const std::string sheet = "sprite/" + asset.spriteSheetsString + "_" + FactionEnum::getFactionShort(faction);
    // Returning here when the sheet is already right keeps the loaded pack from being dropped for
    // each new building.
    if (asset.sprites[0] == sheet + ".png") return;
    // This changes the asset record that was passed in, not a copy, so the choice stays in force
    // until a building of another faction asks for the same asset.
    asset.sprites[0] = sheet + ".png";
    asset.spriteXML[0] = sheet + ".xml";
    // The pack kept under this type may still hold the pictures of the previous faction, so it has
    // to go once the file names have changed.
    _assetModel->removeSpritePack(asset.type);
}

// Common step for buildings in the own base and in battles. The returned entity isn't in the game
// yet: the caller adds its own components, draws the building and then calls addEntity. The foot
// of a pylon, however, has already joined the game by then.
EntityPtr StarbaseFactory::create(const std::string& id, const std::shared_ptr<BuildingVO>& building,
                                  const std::string& faction, const std::string& ownerID) {
    // The sheets are chosen before the animation is created, so that it doesn't start with the
    // pictures of another faction.
    if (auto asset = _assetModel->getEntityData(building->asset())) chooseSheets(*asset, faction);
    auto entity = createEntity(id, CategoryEnum::BUILDING, building->asset(), building->prototype(), ownerID);
    createPosition(*entity, StarbaseGrid::convertBuildingGridToIso(*building), LayerEnum::BUILDING);
    createAnimation(*entity, {.center = true});
    auto component = make<Building>();
    component->buildingVO = building;
    component->faction = faction;
    entity->add(component).add(make<Grid>()).add(make<VCList>());
    if (building->itemClass() == TypeEnum::PYLON) addPylon(*entity, building, faction);
    return entity;
}

// The foot is an entity of its own because it lies on another layer than the pylon. It takes its
// place from the pylon's Position, which must therefore exist already, and its id is the pylon's
// id with "Base" added.
void StarbaseFactory::addPylon(Entity& entity, const std::shared_ptr<BuildingVO>& building,
                               const std::string& faction) {
    auto foot = createEntity(entity.id + "Base", CategoryEnum::STARBASE, baseItemAsset(TypeEnum::PYLON));
    createPosition(*foot, entity.get<Position>()->point(), LayerEnum::STARBSE_SECTOR);
    createAnimation(*foot, {.center = true});
    auto platform = make<Platform>();
    platform->buildingVO = building;
    foot->add(platform).add(make<Grid>());
    addEntity(foot);
    auto pylon = make<Pylon>();
    // The only link from the pylon to its foot; updateStarbaseBuilding and destroyStarbaseItem
    // reach the foot through it.
    pylon->bottom = foot;
    // VCFactory reads this color for the pylon's glow.
    pylon->color = AllegianceUtil::getLightColor(faction);
    entity.add(pylon);
}

EntityPtr StarbaseFactory::createBuilding(const std::string& id, const std::shared_ptr<BuildingVO>& building) {
    auto entity = create(id, building, currentUser().faction, currentUser().id);
    entity->add(make<Interactable>()).add(make<Owned>());
    // VCFactory::createTurret later hands the animation of the gun to this state machine. Turrets
    // in a battle don't get one here.
    if (building->itemClass() == TypeEnum::POINT_DEFENSE_PLATFORM) entity->add<FSM>(make<TurretFSM>());
    updateStarbaseBuilding(*entity);
    addEntity(entity);
    return entity;
}

std::shared_ptr<BuildingVO> StarbaseFactory::recordOf(const BattleEntityData& data) const {
    auto prototype = _prototypeModel->getBuildingPrototype(data.buildingPrototype);
    if (!prototype) return nullptr;
    auto record = make<BuildingVO>();
    record->setPrototype(prototype);
    // Both coordinates are limited to the cells from 0 to COLUMNS - 1: a cell of -3 becomes 0, and
    // one equal to COLUMNS becomes COLUMNS - 1.
    auto within = [](int cell) { return std::clamp(cell, 0, StarbaseGrid::COLUMNS - 1); };
    record->baseX = within(data.gridLocationX);  // outside the grid, a pylon could have an endless force field
    record->baseY = within(data.gridLocationY);
    return record;
}

// Returns null if the building's prototype is unknown. The record is made afresh from the battle
// data, so modules and health have to be put into it before the building is drawn.
EntityPtr StarbaseFactory::createBattleBuilding(const BattleEntityData& data) {
    auto building = recordOf(data);
    if (!building) return nullptr;
    for (const auto& module : data.modules) {
        // Here the module's own name comes first and the weapon's name is the fallback, unlike in
        // ShipFactory, where weapons go first. Modules with an unknown prototype are left out.
        const std::string& name = module->modulePrototype.empty() ? module->weaponPrototype : module->modulePrototype;
        if (auto weapon = _prototypeModel->getWeaponPrototype(name))
            building->equipModule(weapon, module->slotPrototype);
    }
    auto health = make<Health>();
    health->init(data.currentHealth, data.maxHealth, _battleModel->getBattleEntity(data.id), 1);
    // The record takes the share of health, not the points. updateStarbaseBuilding picks the
    // picture from this record, so the share has to be set before that call.
    building->setCurrentHealth(health->percent());

    const bool mine = data.ownerId == currentUser().id;
    const bool isTurret = building->itemClass() == TypeEnum::POINT_DEFENSE_PLATFORM;
    auto entity = create(data.id, building, factionOf(data.ownerId), data.ownerId);
    auto shield = make<Shield>();
    shield->init(data.shieldsEnabled, data.shieldsCurrentHealth, true);
    entity->add(health).add(shield);
    if (isTurret) entity->add(make<Attack>());
    if (mine) entity->add(make<Owned>());
    // A building of another player in the user's battle faction is neither Owned nor Enemy.
    if (!mine && data.factionPrototype != currentUser().battleFaction) entity->add(make<Enemy>());
    const bool alive = data.currentHealth > 0;
    // Of the user's own buildings, only turrets react to the mouse in a battle; of the others,
    // only those of enemies do. A building without health never does.
    if (alive && (mine ? isTurret : entity->has<Enemy>())) entity->add(make<Interactable>());
    VCList& parts = *entity->get<VCList>();
    if (alive) parts.addComponentType(TypeEnum::HEALTH_BAR);
    if (alive && data.shieldsEnabled)
        parts.addComponentType(isTurret ? TypeEnum::TURRET_SHIELD : TypeEnum::BUILDING_SHIELD);
    // Runs after the bar and the shield have been listed, because it takes them off again if the
    // building is drawn as destroyed.
    updateStarbaseBuilding(*entity);
    addEntity(entity);
    return entity;
}

std::string StarbaseFactory::baseItemAsset(const std::string& itemClass) const {
    // In a battle or a sector, and already while entering one, platforms are drawn for the faction
    // given to setBaseFaction, so that has to be set before they are created. Elsewhere the user's
    // faction counts.
    const bool ofOthers = isInBattle() || isEnteringBattle() || isInSector() || isEnteringSector();
    const std::string& faction = ofOthers ? _baseFaction : currentUser().faction;
    // Pylons have a picture of a different name for their foot; for the other classes, the class
    // itself is the name, followed by the faction.
    return (itemClass == TypeEnum::PYLON ? "PylonBase" : itemClass) + FactionEnum::playable(faction);
}

// Common step for platforms in the own base and in battles. It neither sets an owner nor adds the
// entity to the game; the callers do what they need of that.
EntityPtr StarbaseFactory::createItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform) {
    const std::string kind = platform->itemClass();
    const bool small = kind == TypeEnum::STARBASE_ARM || kind == TypeEnum::STARBASE_WALL;
    auto entity = createEntity(id, CategoryEnum::STARBASE, platform->asset(), platform->prototype());
    createPosition(*entity, StarbaseGrid::convertBuildingGridToIso(*platform), LayerEnum::STARBSE_SECTOR);
    // The faction's picture replaces the asset of the prototype as the type of the animation, and
    // the item class selects the label in it. Arms and walls have smaller pictures, hence their
    // smaller offsets.
    createAnimation(*entity, {.type = baseItemAsset(kind),
                              .label = kind,
                              .offsetX = small ? 66.625 : 194,
                              .offsetY = small ? 32.825 : 97.5});
    auto component = make<Platform>();
    component->buildingVO = platform;
    entity->add(component).add(make<Grid>());
    return entity;
}

EntityPtr StarbaseFactory::createBaseItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform) {
    auto entity = createItem(id, platform);
    entity->add(make<Interactable>());
    addEntity(entity);
    return entity;
}

EntityPtr StarbaseFactory::createBattleBaseItem(const BattleEntityData& data) {
    auto platform = recordOf(data);
    if (!platform) return nullptr;
    auto entity = createItem(data.id, platform);
    // createItem passes no owner on, so it is filled in here, before the entity joins the game.
    entity->get<Detail>()->ownerID = data.ownerId;
    addEntity(entity);
    return entity;
}

// May be called again after the owner has gained levels: pieces are recognized by their ids, so
// only the missing ones are created.
void StarbaseFactory::createStarbasePlatform(const std::string& playerID, bool fadeIn) {
    const bool mine = playerID == currentUser().id;
    auto player = _playerModel->getPlayer(playerID);
    // An unknown player counts as level 1, which gives the hub without any extensions. For the
    // user, the level in the user's own record replaces the one found here.
    int level = player ? player->level() : 1;
    if (mine) level = currentUser().level();
    const std::string asset = std::string("Starbase") + FactionEnum::playable(factionOf(playerID));

    auto addPiece = [&](const std::string& id, const std::string& label, LayerEnum layer,
                        std::shared_ptr<BuildingVO> footprint) -> EntityPtr {
        // Null tells the caller that the piece was there before, so it isn't faded in a second
        // time.
        if (_game->getEntity(id)) return nullptr;
        auto piece = createEntity(id, CategoryEnum::STARBASE, asset);
        createPosition(*piece, HUB, layer);
        createAnimation(*piece, {.label = label, .offsetX = HUB_OFFSET.x, .offsetY = HUB_OFFSET.y});
        piece->add(make<Grid>());
        // Only pieces with a footprint get a Platform and thereby a record with cells; the
        // extensions in the background have none.
        if (footprint) {
            auto platform = make<Platform>();
            platform->buildingVO = std::move(footprint);
            piece->add(platform);
        }
        addEntity(piece);
        return piece;
    };
    for (int i = 0; i < 4; ++i) {
        // One extension for each ten levels, up to four: level 25 passes 10 and 20 but not 30, so
        // it shows B and C.
        if (level < 10 * (i + 1)) break;
        const std::string name = std::string("StarbaseBase") + "BCDE"[i];
        auto piece = addPiece(name, name, LayerEnum::BACKGROUND, nullptr);
        if (!piece || !fadeIn) continue;
        constexpr double SECONDS = 3;
        Animation& animation = *piece->get<Animation>();
        // Invisible from the start, so that the full picture can't show before the first step of
        // the tween.
        animation.setAlpha(0);
        TweenManual::number(animation, SECONDS, 0, 1, [&animation](double alpha) { animation.setAlpha(alpha); });
    }
    addPiece("StarbaseCorner", "Corner", LayerEnum::STARBSE_SECTOR, fixedPiece("", {268, 274, 5, 5}));
    // The corner and the main platform exist at every level. This footprint covers the cells 275
    // to 319 in both directions, and the corner's covers 268 to 272.
    addPiece("StarbasePlatform", "StarbaseBaseA", LayerEnum::STARBSE_SECTOR, fixedPiece("", {275, 275, 45, 45}));
}

EntityPtr StarbaseFactory::createForcefield(const std::string& id, const Wall& wall, std::uint32_t color) {
    const Rectangle gap = wall.gap();
    // Half a wall's width is added on both axes, so the field begins at the middle of the wall's
    // strip and not at the corner of the gap.
    const Point begin = StarbaseGrid::convertGridToIso({gap.x + Wall::WIDTH / 2.0, gap.y + Wall::WIDTH / 2.0});
    // Pylons with the same baseX have a wall that runs along the y axis, which is drawn with the
    // "Left" picture; otherwise the "Right" one is used.
    const char* const side = wall.one->baseX == wall.other->baseX ? "Left" : "Right";
    auto record = fixedPiece(TypeEnum::FORCEFIELD, gap);

    // An existing field is kept, and record, place, picture and length are changed together so
    // that they still agree. Its color stays as it was, and no sound is played.
    if (auto entity = _game->getEntity(id)) {
        entity->get<Building>()->buildingVO = record;
        entity->get<Position>()->move(begin);
        entity->get<Animation>()->setLabel(entity->get<Detail>()->spriteName() + side);
        // The cast relies on the state machine being the Forcefield that is added below when the
        // entity is created.
        static_cast<Forcefield&>(*entity->get<FSM>()).adjustFieldLengths(*record);
        return entity;
    }
    auto entity = createEntity(id, CategoryEnum::BUILDING, TypeEnum::FORCEFIELD, record->prototype());
    createPosition(*entity, begin, LayerEnum::BUILDING);
    createAnimation(*entity, {.label = entity->get<Detail>()->spriteName() + side,
                              .center = true,
                              .offsetY = 51,
                              .color = color,
                              .visible = true});
    auto building = make<Building>();
    building->buildingVO = record;
    entity->add(building).add<FSM>(make<Forcefield>(*record));
    addEntity(entity);
    _soundController->playSound(AudioEnum::AFX_BARRIER_UP, 0.5);
    return entity;
}

EntityPtr StarbaseFactory::createBoundingLine(Point from, Point to) {
    constexpr double FAINT = 0.35;
    constexpr int LENGTH = 1024;  // pixels; a shorter picture would have blurred ends when it is stretched
    return createLine("", from, to, LayerEnum::RANGE, make<Bitmap>(LENGTH, 2, AllegianceUtil::getPlayerColor(), FAINT));
}

EntityPtr StarbaseFactory::createGridSquare(Point place) {
    constexpr std::uint32_t YELLOW = 0xFFFF00;
    constexpr Point UPPER_CORNER{66, 2};  // of the cell, in pixels of its picture
    auto square = createEntity("", CategoryEnum::STARBASE, TypeEnum::ISO_1x1_ZAVOVOVUDIV);
    createPosition(*square, place, LayerEnum::MISC);
    // The given place is the upper corner of the cell, so the picture is shifted by that corner
    // instead of being centered.
    createAnimation(*square, {.offsetX = UPPER_CORNER.x, .offsetY = UPPER_CORNER.y, .color = YELLOW});
    square->add(make<Grid>());
    addEntity(square);
    return square;
}

// Safe to repeat: it derives picture, flags and extra parts from the record each time. The entity
// needs its Animation, Detail and VCList; for a pylon, the foot is redrawn too.
void StarbaseFactory::updateStarbaseBuilding(Entity& entity) {
    // Platforms carry a Platform instead of a Building and are left alone here.
    if (!entity.has<Building>()) return;
    BuildingVO& building = *entity.get<Building>()->buildingVO;
    Animation& animation = *entity.get<Animation>();
    const std::string& spriteName = entity.get<Detail>()->spriteName();
    const BuildingArt art = BuildingArt::of(building, spriteName);
    // The flags are written back to the record, so whoever shares it sees the state that is drawn.
    building.damaged = art.damaged;
    building.destroyed = art.destroyed;
    if (animation.type() != art.type) animation.setType(art.type);
    animation.setLabel(art.label);
    if (auto pylon = entity.get<Pylon>()) {
        const std::string level = std::to_string(CommonFunctionUtil::getBuildingVisualLevel(building.level()));
        std::string foot = pylon->bottom->get<Detail>()->spriteName();
        if (art.damaged) foot += "Damaged";
        // At visual level 2, a damaged foot uses its sprite name with "Damaged2" added, while a
        // destroyed one uses "BarrierDestroyed2", whatever its sprite name is.
        pylon->bottom->get<Animation>()->setLabel((art.destroyed ? "BarrierDestroyed" : foot) + level);
        // The ruin is drawn by the foot alone, so the pylon itself is hidden. Setting 1 otherwise
        // brings it back once it is no longer destroyed.
        animation.setAlpha(art.destroyed ? 0 : 1);
    }
    VCList& parts = *entity.get<VCList>();
    if (art.part && !art.destroyed) parts.addComponentType(art.part);
    // Only the building's own part returns when it is no longer destroyed. The health bar and the
    // shields removed below are not put back here.
    if (!art.destroyed) return;
    if (art.part) parts.removeComponentType(art.part);
    for (const char* part : {TypeEnum::BUILDING_SHIELD, TypeEnum::TURRET_SHIELD, TypeEnum::HEALTH_BAR})
        parts.removeComponentType(part);
}

void StarbaseFactory::destroyStarbaseItem(Entity& entity) {
    if (entity.get<Detail>()->type() == TypeEnum::FORCEFIELD)
        _soundController->playSound(AudioEnum::AFX_BARRIER_DOWN, 0.5);
    // The foot goes first, since it is reached through a component of the pylon.
    if (auto pylon = entity.get<Pylon>()) destroyEntity(*pylon->bottom);
    destroyEntity(entity);
}
