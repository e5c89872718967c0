/*
 * Creates the pictures that accompany another entity, such as bars, names, shields, turret guns
 * and moving parts of buildings. Each is tied to its parent when it is created, and some hand
 * their animation to a component of the parent, so that it can change the picture later. Where
 * several entities form one visual, one is returned and holds the others as children.
 * destroyComponent clears the links in Health and Shield before it removes a picture.
 */
#include "game/entity/factories/VCFactory.h"

#include <algorithm>

#include "Place.h"
#include "enum/CategoryEnum.h"
#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/AllegianceUtil.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/VisualComponent.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/components/starbase/State.h"
#include "game/entity/render/Render.h"
#include "game/entity/systems/starbase/Construction.h"
#include "game/entity/systems/starbase/TurretFSM.h"
#include "model/asset/AssetModel.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "util/CommonFunctionUtil.h"

namespace {

// Picks one of three given colors by faction; any other faction, including an empty one, gets
// green.
std::uint32_t colorOf(std::string_view faction, std::uint32_t vur, std::uint32_t zavovovudiv, std::uint32_t ziriraza) {
    constexpr std::uint32_t EMPIRE = 0x00FF00;
    if (faction == FactionEnum::VUR) return vur;
    if (faction == FactionEnum::ZAVOVOVUDIV) return zavovovudiv;
    return faction == FactionEnum::ZIRIRAZA ? ziriraza : EMPIRE;
}

// How the construction ship is shown at a building: its scale, the width of the building's picture, and how much lower
// than usual it hovers.
struct Site {
    double scale, width, y;
};

// The order of the tests matters: size goes before class, so a building 15 cells wide gets the
// first site whatever its class is. Only buildings that match neither size are told apart as
// pylons and turrets.
Site siteOf(const BuildingVO& building) {
    if (building.sizeX() == 15) return {1, 400, 0};
    if (building.sizeY() == 10) return {0.73, 250, -25};
    if (building.itemClass() == TypeEnum::PYLON) return {0.62, 300, 15};
    if (building.itemClass() == TypeEnum::POINT_DEFENSE_PLATFORM) return {0.45, 208, -46};  // a low picture
    return {0.45, 200, 0};
}

// Only the width in cells counts: 5 is small, 10 is medium, and any other width gets the large
// shield.
const char* shieldOf(const BuildingVO& building) {
    if (building.sizeX() == 5) return "BuildingShieldSmall";
    return building.sizeX() == 10 ? "BuildingShieldMedium" : "BuildingShieldLarge";
}

}  // namespace

void VCFactory::inject(Context& context) {
    BaseFactory::inject(context);
    context.fill(_playerModel, _sectorModel);
}

// The parent must have a Health. The bar starts with the current share of health as its horizontal
// scale.
EntityPtr VCFactory::createHealthBar(Entity& parent) {
    auto health = shared(*parent.get<Health>());
    auto bar = createFollower(parent, CategoryEnum::VFX, TypeEnum::HEALTH_BAR, LayerEnum::VFX,
                              {.center = true, .offsetY = 40, .scaleX = health->percent(), .transform = true});
    // Keeps the bar level when the parent turns.
    bar->get<Position>()->ignoreRotation = true;
    // Gives Health access to the bar's animation. destroyComponent has to undo this when the bar
    // goes.
    health->animation = shared(*bar->get<Animation>());
    return bar;
}

// Shows an icon for each kind of debuff, side by side. The icon also shows how often the debuff has been applied.
EntityPtr VCFactory::createDebuffTray(Entity& parent) {
    constexpr double WIDTH = 15, HEIGHT = 32;
    constexpr int MOST = 3;
    EntityPtr first;
    double x = 0;
    // The icons are 15 pixels apart, with offsets of 0, -15, -30 and so on. Without any debuff,
    // the loop doesn't run and the result is null.
    for (const auto& [kind, stack] : parent.get<DebuffTray>()->stacks) {
        auto asset = _assetModel->getEntityData(kind);
        std::string label = asset ? asset->spriteName : "";
        // The first 1 in the sprite name stands for the count and is replaced by it, within 1 to
        // 3: for five applications, a name ending in 1 ends in 3 instead. A name without a 1 is
        // used as it is.
        if (auto number = label.find('1'); number != std::string::npos)
            label.replace(number, 1, std::to_string(std::clamp(stack, 1, MOST)));
        auto icon = createFollower(
            parent, CategoryEnum::DEBUFF, TypeEnum::DEBUFF_TRAY, LayerEnum::VFX,
            {.type = TypeEnum::HEALTH_BAR, .label = label, .center = true, .offsetX = -x, .offsetY = HEIGHT});
        icon->get<Position>()->ignoreRotation = true;
        x += WIDTH;
        // The first icon stands for the whole tray and keeps the others as its children.
        if (first)
            first->get<VisualComponent>()->children.push_back(icon);
        else
            first = icon;
    }
    return first;
}

// Width and text are taken from the parent's State once. Unlike with the health bar, no link to
// the new animation is stored in the parent here.
EntityPtr VCFactory::createStateBar(Entity& parent) {
    const State& state = *parent.get<State>();
    auto bar = createFollower(parent, CategoryEnum::VFX, TypeEnum::STATE_BAR, LayerEnum::VFX,
                              {.center = true, .offsetY = 40, .scaleX = state.percentageDone, .transform = true});
    bar->get<Animation>()->setText(state.remaining);
    return bar;
}

// The distance of the name is a share of the height of the parent's picture. For a height of 200,
// that is 100 at a base in a sector, 120 at other sector entities and 58 elsewhere.
double VCFactory::heightOfName(const Entity& parent) {
    const Detail& detail = *parent.get<Detail>();
    double share = 0.29;
    if (detail.category == CategoryEnum::SECTOR) share = detail.isBase() ? 0.5 : 0.6;
    return parent.get<Animation>()->height() * share;
}

// The parent's Animation must exist already, as its height decides where the name goes. Owner and
// color are those of the parent too.
EntityPtr VCFactory::createName(Entity& parent, const std::string& text) {
    auto name = createFollower(parent, CategoryEnum::VFX, TypeEnum::NAME, LayerEnum::TEXT,
                               {.offsetX = NameRender::WIDTH / 2,
                                .offsetY = heightOfName(parent),
                                .color = AllegianceUtil::instance().getEntityColor(parent),
                                .playing = false});
    name->get<Detail>()->ownerID = parent.get<Detail>()->ownerID;
    name->get<Animation>()->setText(text);
    name->get<Animation>()->ready = true;  // texts don't wait for a picture
    return name;
}

EntityPtr VCFactory::createIsoSquare(Entity& parent, const std::string& type) {
    constexpr std::uint32_t YELLOW = 0xFFFF00;
    return createFollower(parent, CategoryEnum::STARBASE, type, LayerEnum::MISC, {.center = true, .color = YELLOW});
}

// Returns null for a building without a moving part. Pylons, reactors and shield generators take
// theirs from the table, by visual level; the dish is handled apart because it grows with the
// level instead of changing its picture.
EntityPtr VCFactory::createBuildingAnimation(const BuildingVO& building, Entity& parent) {
    const std::string kind = building.itemClass();
    const int level = CommonFunctionUtil::getBuildingVisualLevel(building.level());
    struct Motion {
        const char* kind;
        const char* label;
        double fps;
        // Used for both x and y, as these pictures are centered on a point with equal coordinates.
        double middle;
    };
    static constexpr Motion MOTIONS[] = {{TypeEnum::PYLON, "BarrierGlow", 25, 152},
                                         {TypeEnum::REACTOR_STATION, "Turbine", 25, 125},
                                         {TypeEnum::SHIELD_GENERATOR, "Electric", 10, 100}};
    auto addPart = [&](const Look& look, double fps, double x, double y) {
        auto part = createPart(parent, TypeEnum::BUILDING_ANIMATION, look, x, y, 1);
        part->get<Animation>()->fps = fps;
        return part;
    };
    // The glow of a pylon takes the color kept in the Pylon component, which must therefore be on
    // the parent already. The other kinds have no such component, so it is read only for pylons.
    for (const Motion& motion : MOTIONS)
        if (kind == motion.kind)
            return addPart({.label = motion.label + std::to_string(level),
                            .center = true,
                            .color = kind == TypeEnum::PYLON ? parent.get<Pylon>()->color : 0},
                           motion.fps, motion.middle, motion.middle);
    if (kind != TypeEnum::SURVEILLANCE) return nullptr;
    constexpr double MIDDLE = 125;
    // Level 3 gives 0.7 and level 4 gives 0.8, but level 5 jumps to the full size.
    const double scale = level == 5 ? 1 : 0.4 + 0.1 * level;
    // The dish is scaled from its corner, so it is moved to keep its middle in place: at 0.7, the
    // shift is 37.5, and 37.5 + 125 * 0.7 is 125 again.
    return addPart({.label = "Dish5", .scaleX = scale, .scaleY = scale}, 12, MIDDLE * (1 - scale),
                   MIDDLE * (1 - scale));
}

// Creates the ship, its two beams and the glow, and hands them to a Construction state machine
// that sits on the ship. The ship is returned and stands for all of them.
EntityPtr VCFactory::createBuildingConstruction(const BuildingVO& building, Entity& parent) {
    constexpr double SHIP_WIDTH = 258;
    const Site site = siteOf(building);
    // Centers the scaled ship over the building's picture: for a width of 400 at full scale, (400
    // - 258) / 2 gives 71.
    const double x = (site.width - SHIP_WIDTH * site.scale) / 2;
    // The pieces start out invisible. The beams have a fixed vertical scale, while the ship and
    // the glow follow that of the site.
    auto addPart = [&](const char* label, double scaleY) {
        return createPart(parent, TypeEnum::BUILDING_CONSTRUCTION,
                          {.label = label, .scaleX = site.scale, .scaleY = scaleY, .alpha = 0}, x, site.y);
    };
    Construction::Parts parts;
    parts.beam = addPart("ConstructBeam0", 0.5);
    parts.beam2 = addPart("ConstructBeam1", 0.5);
    auto ship = addPart("", site.scale);
    parts.glow = addPart("ConstructGlow", site.scale);
    // Must come before the parts are moved into Construction below, after which they can't be read
    // here any more.
    ship->get<VisualComponent>()->children = {parts.beam, parts.beam2, parts.glow};

    constexpr double BEGINNING = 500;  // milliseconds
    auto state = parent.get<State>();
    // Work that was sped up or cancelled is pending, without a time, until the server answers: it began earlier.
    const TransactionVO* work = state ? &state->transaction() : nullptr;
    // Tells Construction whether the work began at least half a second ago. Of 60000 ms, 59800
    // remaining means 200 have passed, so it is new; 59000 remaining means it is under way.
    // Without a State, it counts as new.
    const bool underWay = work && (work->timeMS <= 0 || work->timeMS - work->timeRemainingMS() >= BEGINNING);
    ship->add<FSM>(make<Construction>(std::move(parts), *ship, parent, site.scale, site.y, underWay));
    return ship;
}

EntityPtr VCFactory::createBuildingShield(const BuildingVO& building, Entity& parent) {
    auto owner = _playerModel->getPlayer(parent.get<Detail>()->ownerID);
    // If the player model doesn't know the owner, the faction of the sector decides the color.
    const std::string faction = owner ? owner->faction : _sectorModel->sectorFaction();
    const bool isTurret = building.itemClass() == TypeEnum::POINT_DEFENSE_PLATFORM;
    // Turrets differ from other buildings in the type of the entity only; the picture depends on
    // the building's size in both cases.
    auto shield = createFollower(parent, CategoryEnum::VFX,
                                 isTurret ? TypeEnum::TURRET_SHIELD : TypeEnum::BUILDING_SHIELD, LayerEnum::BUILDING,
                                 {.label = shieldOf(building),
                                  .center = true,
                                  .color = AllegianceUtil::getLightColor(faction),
                                  .alpha = 0.5,
                                  .playing = false});
    // The shield shares the layer of the buildings, so it gets a depth one above its parent's to
    // be drawn over it.
    shield->get<Position>()->setDepth(parent.get<Position>()->depth() + 1);
    return shield;
}

// The parent needs a prototype, for the faction's color, and a Shield, to which the animation is
// given. ShipFactory adds the Shield before it lists this picture.
EntityPtr VCFactory::createShield(Entity& parent) {
    const IPrototype& hull = *parent.get<Detail>()->prototypeVO;
    const auto& art = parent.get<Detail>()->assetVO;
    // Each ship's asset says how large its shield is; without an asset, the shield keeps its
    // natural size.
    const double scale = art ? art->shieldScale : 1;
    auto shield = createFollower(parent, CategoryEnum::VFX, TypeEnum::SHIELD, LayerEnum::SHIELD,
                                 {.center = true,
                                  .scaleX = scale,
                                  .scaleY = scale,
                                  .transform = true,
                                  .color = colorOf(hull.getUnsafeValue("faction").text(), 0x5263F6, 0x9652F6, 0xFF4500),
                                  .blend = BlendMode::ADD,
                                  .playing = false});
    parent.get<Shield>()->animation = shared(*shield->get<Animation>());
    return shield;
}

EntityPtr VCFactory::createStarbaseShield(Entity& parent) {
    struct Fit {
        double offsetX, offsetY, scaleX, scaleY;
    };
    // Indexed by the level of the base. Entry 0 is used for any level outside 1 to 5, so level 7
    // gets an unscaled shield without an offset.
    static constexpr Fit FITS[] = {{0, 0, 1, 1},      {3, 4, 0.8, 0.6},   {3, 4, 0.8, 0.6},
                                   {3, -4, 0.8, 0.6}, {3, -23, 0.8, 0.7}, {2, -32, 0.9, 0.9}};
    const int level = parent.get<Detail>()->level;
    const Fit& fit = FITS[level > 0 && level < int(std::size(FITS)) ? level : 0];
    auto protection = createFollower(parent, CategoryEnum::VFX, _sectorModel->starbaseShieldAsset(), LayerEnum::RANGE,
                                     {.center = true,
                                      .offsetX = fit.offsetX,
                                      .offsetY = fit.offsetY,
                                      .scaleX = fit.scaleX,
                                      .scaleY = fit.scaleY,
                                      .transform = true,
                                      .blend = BlendMode::ADD});
    // Whatever direction the parent has, the shield starts unrotated.
    protection->get<Position>()->setRotation(0);
    return protection;
}

// Only the first module is shown. The result is null if there is none or if its asset isn't in the
// table.
EntityPtr VCFactory::createTurret(const BuildingVO& building, Entity& parent) {
    auto gun = building.firstModule();
    if (!gun) return nullptr;
    struct Head {
        std::string_view asset;
        const char* letters;
        Point place;
    };
    static constexpr Head HEADS[] = {{TypeEnum::TURRET_BEAM_POINT_DEFENSE_CLUSTER, "CC", {104, 29}},
                                     {TypeEnum::TURRET_DRONE, "DB", {106, 32}},
                                     {TypeEnum::TURRET_BOMBARDMENT_CANNON, "BC", {108, 34}},
                                     {TypeEnum::TURRET_SENTINEL_MOUNT, "SC", {104, 31}},
                                     {TypeEnum::TURRET_MISSILE_POD, "MP", {108, 29}}};
    const Head* head = std::ranges::find(HEADS, gun->asset(), &Head::asset);
    if (head == std::end(HEADS)) return nullptr;
    // The pictures are used up to level 5, so a beam cluster of level 7 is drawn with "CC5".
    const int level = std::min(5, gun->getUnsafeValue("level").integer());
    auto turret = createPart(parent, TypeEnum::STARBASE_TURRET,
                             {.label = head->letters + std::to_string(level), .center = true, .playing = false},
                             head->place.x, head->place.y, 1);
    // Only in the own base does a turret have the TurretFSM that StarbaseFactory::createBuilding
    // adds. In a battle there is no such machine to give the animation to, so the check has to
    // stay in front of the cast.
    if (isInStarbase()) static_cast<TurretFSM&>(*parent.get<FSM>()).animation = shared(*turret->get<Animation>());
    return turret;
}

// Places ten canisters in a ring on the depot. The first one is returned and holds the other nine
// as children, so they can be handled as one visual.
EntityPtr VCFactory::createDepotCannisters(const BuildingVO& building, Entity& parent) {
    static constexpr Point PLACES[] = {{163, 85}, {143, 99}, {112, 103}, {81, 99},  {62, 85},
                                       {62, 69},  {81, 55},  {112, 50},  {143, 55}, {163, 69}};
    const auto art = _assetModel->getEntityData(TypeEnum::RESOURCE_DEPOT_CANISTER);
    if (!art) return nullptr;
    // The share is cut to a whole percentage, so 0.456 gives a label ending in "_45". All
    // canisters show the same level.
    const std::string label = art->spriteName + "_" + std::to_string(int(building.percentFilled * 100));
    EntityPtr first;
    for (const Point& place : PLACES) {
        auto canister = createPart(parent, TypeEnum::RESOURCE_DEPOT_CANISTER, {.label = label}, place.x, place.y, 1);
        if (first)
            first->get<VisualComponent>()->children.push_back(canister);
        else
            first = canister;
    }
    return first;
}

// Use this rather than a plain destroyEntity for these pictures, since Health and Shield would
// otherwise keep the animation of an entity that is gone.
void VCFactory::destroyComponent(Entity& component) {
    // The link to the parent is weak, so the parent may have been destroyed earlier; then there is
    // nothing to clear.
    auto parent = component.get<VisualComponent>()->parent.lock();
    const Animation* animation = component.get<Animation>();
    // The comparison matters: if a newer bar has already taken over, its link must survive the
    // removal of the old one. The same holds for the shield below.
    if (parent && parent->get<Health>() && parent->get<Health>()->animation.get() == animation)
        parent->get<Health>()->animation = nullptr;
    if (parent && parent->get<Shield>() && parent->get<Shield>()->animation.get() == animation)
        parent->get<Shield>()->animation = nullptr;
    destroyEntity(component);
}
