/*
 * Puts the game into a starbase, a sector or a battle by building server messages in memory and
 * handing them to the game's own controllers. Each enter function first calls sendBaseline(),
 * which ends the former scene, resets the clock and delivers the player with one base. Then it
 * runs the state's command, notes the matching cleanup state for leave(), delivers the scene's
 * objects and calls show() for the drawing systems. Afterwards step() drives the clock and the
 * game. The data follow from the arguments and loop counters without chance, so the same call
 * sends the same scene.
 */
#include "gallery/Scenes.h"

#include <cmath>
#include <numbers>

#include "controller/BattleController.h"
#include "controller/SectorController.h"
#include "controller/SimulationClock.h"
#include "controller/StarbaseBaselineController.h"
#include "controller/command/GameCommands.h"
#include "enum/FactionEnum.h"
#include "enum/StarbaseConstructionEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/RequestEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "game/entity/systems/battle/AttackSystems.h"
#include "game/entity/systems/interact/InteractSystem.h"
#include "game/entity/systems/shared/RenderSystem.h"
#include "game/entity/systems/shared/VCSystem.h"
#include "game/entity/systems/starbase/StateSystem.h"
#include "model/Simulation.h"
#include "model/battle/BattleModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Game.h"
#include "platform/DeviceMetrics.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"

namespace {

// The id of the player whose client this is. sendBaseline() gives it to both the current user and
// the player data, and the two have to agree.
constexpr const char* ME = "7";
constexpr const char* BASE = "7.base1";
constexpr const char* PEOPLES[] = {FactionEnum::VUR, FactionEnum::ZAVOVOVUDIV, FactionEnum::ZIRIRAZA};
// The order matters: enterSector() gives CASTOVAR fleets just the first two hulls, and
// enterBattle() uses the first six, which leaves out the transport.
constexpr const char* HULLS[] = {"Fighter1",    "HeavyFighter1", "Corvette1", "Destroyer1",
                                 "Battleship1", "Dreadnought1",  "Transport1"};

// Any i from 0 up is valid, as it wraps around the list: 9 gives the same hull as 2, Corvette1.
std::string hullOf(const std::string& people, int i) {
    return std::string(FactionEnum::getFactionShort(people)) + "_" + HULLS[i % int(std::size(HULLS))];
}

const char* foeOf(const std::string& people) {
    return people == FactionEnum::VUR ? FactionEnum::ZAVOVOVUDIV : FactionEnum::VUR;
}

// Players of CASTOVAR are marked as NPCs and share one name; for the others the id serves as the
// name too.
std::shared_ptr<PlayerVO> player(const std::string& id, const std::string& people, int xp = 0) {
    auto player = make<PlayerVO>();
    player->id = id;
    player->faction = people;
    player->isNPC = people == FactionEnum::CASTOVAR;
    player->name = player->isNPC ? "CodeString.NPC.Patrol" : id;
    player->xp = xp;
    return player;
}

// The id is taken from the number of buildings already in the message, so it stays unique as long
// as buildings are only appended. The caller may go on changing the returned object, since the
// message holds the same one.
std::shared_ptr<BuildingData> building(StarbaseBaselineResponse& baseline, const std::string& type, int x, int y) {
    auto building = make<BuildingData>();
    building->id = std::string(BASE) + ".building" + std::to_string(baseline.buildings.size());
    building->baseID = BASE;
    building->type = type;
    building->baseX = x;
    building->baseY = y;
    building->currentHealth = 1;
    building->buildState = StarbaseBuildStateEnum::DONE;
    baseline.buildings.push_back(building);
    return building;
}

// Adds a column of buildings for each kind: first one for each of the five looks that depend on the level, then a
// damaged one and a destroyed one.
void addBuildings(StarbaseBaselineResponse& baseline) {
    constexpr const char* KINDS[] = {"CommandCenter",
                                     "ConstructionBay",
                                     "Dock",
                                     "ReactorStation",
                                     "WeaponsDesignFacility",
                                     "Surveillance",
                                     "DefenseDesignFacility",
                                     "Academy",
                                     "AdvancedTechFacility",
                                     "ShipDesignFacility",
                                     "ResourceDepot",
                                     "OfficersLounge",
                                     "ShieldGenerator",
                                     "PointDefensePlatform"};
    constexpr const char* TURRETS[] = {"SentinelMount", "MissilePod", "BombardmentCannon", "PointDefenseCluster",
                                       "DroneSquadron"};
    // One entry for each row. Rows 5 and 6 repeat level 10 for the damaged and the destroyed
    // building.
    constexpr int LEVELS[] = {1, 2, 4, 6, 10, 10, 10};
    constexpr int LOT = 15, LEFT = 192, TOP = 245;
    for (int column = 0; column < int(std::size(KINDS)); ++column)
        for (int row = 0; row < int(std::size(LEVELS)); ++row) {
            const int x = LEFT + LOT * column, y = TOP + LOT * row;
            // Each lot gets a platform and then a building at the same coordinates. Column 2, row
            // 3 is a Dock6 at x = 192 + 30 = 222 and y = 245 + 45 = 290.
            building(baseline, "StarbasePlatformA", x, y);
            auto one = building(baseline, KINDS[column] + std::to_string(LEVELS[row]), x, y);
            if (row >= 5) one->currentHealth = row == 5 ? 0.4 : 0;
            // Among the kinds only PointDefensePlatform matches. Its five turrets go to rows 0 to
            // 4, and the last two rows start over with the first two.
            if (one->type.starts_with("Point"))
                one->modules = {{"BaseTurretWeapon", TURRETS[row % 5] + std::string("1")}};
        }
    // Two lines of pylons, at y 230 and 360, frame the seven rows of lots, which span 245 to 335.
    constexpr int REACH = 30, PYLONS = 8;
    for (int i = 0; i < PYLONS; ++i)
        for (int y : {TOP - 15, TOP + LOT * int(std::size(LEVELS)) + 10})
            building(baseline, "Pylon10", LEFT + REACH * i, y);
}

// The owner is at first the people itself, whose name is also a player id in enterSector(). Bases
// replace it with a captain. Things that belong to nobody pass an empty string.
std::shared_ptr<SectorEntityData> thing(SectorEntityTypeEnum type, const std::string& id, const char* people,
                                        Point place) {
    auto thing = make<SectorEntityData>();
    thing->id = id;
    thing->ownerId = people;
    thing->type = type;
    thing->factionPrototype = people;
    thing->setLocation(place);
    thing->currentHealthPct = 1;
    return thing;
}

}  // namespace

// Besides the reference, a weak pointer to the game is kept so that the destructor can tell
// whether cleaning up is still possible. The two mapped states run GameCoreCommand when they come
// as events; the states this class enters itself go straight to the command through enter().
Scenes::Scenes(Context& context) : _context(context), _game(context.get<Game>()), _living(shared(_game)) {
    DeviceMetrics::init(PlatformEnum::BROWSER);
    for (const char* state : {StateEvent::GAME_SECTOR, StateEvent::GAME_BATTLE})
        context.events.map<StateEvent, GameCoreCommand>(state);
}

// At the end of the program the game is destroyed first, and the scene with it.
Scenes::~Scenes() {
    if (!_living.expired()) leave();
}

void Scenes::enter(const char* state) {
    StateEvent event(state);
    GameCoreCommand{_context}.execute(event);
}

// Adds the systems that draw the world, but not the panels around it.
void Scenes::show() {
    // The casts give the list a single element type, since the three pointers are of different
    // types.
    for (const std::shared_ptr<System>& system :
         {std::shared_ptr<System>(make<RenderSystem>()), std::shared_ptr<System>(make<VCSystem>()),
          std::shared_ptr<System>(make<TrailFXSystem>())})
        _game.addSystem(system, RENDER);
}

void Scenes::leave() {
    // The field is emptied before the cleanup runs, so a second leave() does nothing. Before the
    // first scene it is null, which lets sendBaseline() call leave() every time.
    if (_cleanup) enter(std::exchange(_cleanup, nullptr));
}

void Scenes::step(double seconds) {
    _time += seconds;
    // The tick is worked out from the total time, not added up step by step, so steps shorter than
    // a tick lose nothing. It is set before the update so that the systems see the new tick.
    simulation->SIMULATED_TICK = int(_time * Simulation::TICKS_A_SECOND);
    _game.update(seconds);
}

// `fill` may be null; otherwise it adds to the message after player and base are in it and before
// the controller reads it. The former scene is left first, while its own clock and data still
// stand.
void Scenes::sendBaseline(const std::string& people, void (*fill)(StarbaseBaselineResponse&)) {
    leave();
    _time = 0;
    simulation->SIMULATED_TICK = 0;
    StarbaseBaselineResponse baseline;
    auto me = make<BaselinePlayerData>();
    me->id = currentUser().id = ME;
    me->name = "Harrow";
    me->faction = people;
    me->homeBase = BASE;
    me->xp = 100000;
    baseline.players = {me};
    auto base = make<BaseData>();
    base->id = BASE;
    base->sector->prototype = std::string(FactionEnum::getFactionShort(people)) + "_Home";
    base->stock.alloy = base->stock.energy = base->stock.synthetic = 3'000'000;
    base->stock.credits = 3'000'000;
    baseline.bases = {base};
    if (fill) fill(baseline);
    _context.get<StarbaseBaselineController>().handleStarbaseBaselineResponse(baseline);
}

// Begins an upgrade in every fifth building. Each upgrade has less time left than the one before.
void Scenes::beginUpgrades() {
    constexpr int HOUR = 3'600'000;
    int token = 0;
    for (const auto& building : _context.get<StarbaseModel>().buildings()) {
        // Platforms are skipped before the counter moves, so they don't take up a turn. The tokens
        // that go on are 5, 10, 15 and so on.
        if (building->constructionCategory() == StarbaseConstructionEnum::PLATFORM || ++token % 5) continue;
        StarbaseTransactionResponse answer;
        answer.data = make<TransactionVO>();
        answer.data->id = building->id;
        answer.data->token = token;
        answer.data->baseID = BASE;
        answer.data->messageID = RequestEnum::STARBASE_UPGRADE_BUILDING;
        answer.data->state = StarbaseTransactionStateEnum::TIMER_RUNNING;
        answer.data->timeMS = HOUR;
        // Token 5 leaves 3,600,000 - 150,000 ms, or 57.5 minutes. The rest would reach zero at
        // token 120; addBuildings() sends 114 buildings besides the StarbasePlatformA ones. Anyone
        // adding many more must also watch the product, which overflows an int from token 597 on.
        answer.data->serverTimeRemainingMS = HOUR - token * HOUR / 120;
        _context.get<TransactionModel>().handleResponse(answer, TransactionEvent::STARBASE_BUILDING_UPGRADE);
    }
    _game.addSystem(make<StateSystem>(), RESOLVE_COLLISIONS);
}

void Scenes::enterStarbase(const std::string& people) {
    sendBaseline(people, addBuildings);
    enter(StateEvent::GAME_STARBASE);
    // Set only after sendBaseline(), whose leave() uses up the former scene's value. Set earlier,
    // this scene's cleanup would run before the scene began.
    _cleanup = StateEvent::GAME_STARBASE_CLEANUP;
    show();
    // Needs the buildings that sendBaseline() delivered, as it picks them from the StarbaseModel.
    beginUpgrades();
}

void Scenes::enterSector(const std::string& people, int fleets) {
    using Type = SectorEntityTypeEnum;
    sendBaseline(people);
    enter(StateEvent::GAME_SECTOR_INIT);
    _cleanup = StateEvent::GAME_SECTOR_CLEANUP;

    SectorAlwaysVisibleBaselineResponse seen;
    seen.sector->id = "sector";
    seen.sector->prototype = std::string(FactionEnum::getFactionShort(people)) + "_Home";
    seen.sector->appearanceSeed = 39250;
    // Each people is entered as a player under its own name, because fleets name their people as
    // owner.
    for (const char* one : PEOPLES) seen.players.push_back(player(one, one));
    seen.players.push_back(player(FactionEnum::CASTOVAR, FactionEnum::CASTOVAR));
    const Point middle{4000, 4000};
    for (int i = 0; i < 15; ++i) {
        // one value for each look of a base, which depends on its owner's level
        constexpr int EXPERIENCE[] = {0, 20'000, 180'000, 700'000, 4'000'000};
        // Three rows of five, a row for each people and a column for each experience. Base 7
        // belongs to the second people and stands right in the middle, at 4000, 4000.
        auto base = thing(Type::BASE, "base" + std::to_string(i), PEOPLES[i / 5],
                          {middle.x - 480 + i % 5 * 240, middle.y - 240 + i / 5 * 240});
        seen.players.push_back(player("Captain " + std::to_string(i + 1), PEOPLES[i / 5], EXPERIENCE[i % 5]));
        // The base's look follows its owner's level, so each base gets a captain of its own with
        // the experience for its column.
        base->ownerId = seen.players.back()->id;
        base->bubbled = i % 4 == 0;
        base->currentHealthPct = i % 5 == 3 ? 0.2 : 1;
        seen.entities.push_back(base);
    }
    const Type kinds[] = {Type::TRANS_GATE, Type::DEPOT, Type::DERELICT};
    for (int i = 0; i < 3; ++i)
        seen.entities.push_back(
            thing(kinds[i], "thing" + std::to_string(i), "", {middle.x - 400 + 400 * i, middle.y + 360}));
    for (int i = 0; i < fleets; ++i) {
        // The fleets form a spiral. Every fifth one is near the middle, the others are far out.
        const double angle = i * 2.4, distance = i % 5 == 0 ? 60 + i * 350.0 / fleets : 1200 + i * 2000.0 / fleets;
        const char* owner = i % 4 == 3 ? FactionEnum::CASTOVAR : PEOPLES[i % 4];
        auto fleet = thing(Type::FLEET, "fleet" + std::to_string(i), owner,
                           {middle.x + std::cos(angle) * distance * 1.5, middle.y + std::sin(angle) * distance});
        // Owners change with each fleet, hulls only after every four, so each owner goes through
        // its hulls in turn. Fleet 31 belongs to CASTOVAR and gets hull 7 % 2 = 1, HeavyFighter1.
        fleet->shipPrototype = hullOf(owner, i / 4 % (i % 4 == 3 ? 2 : 7));
        fleet->level = i % 40 + 1;
        seen.entities.push_back(fleet);
        auto order = make<SectorOrderData>();
        order->entityId = fleet->id;
        order->orderType = OrderEnum::MOVE;
        order->finishTick = 1200;
        // The target lies one radian further round the same ellipse.
        order->targetLocationX = middle.x + std::cos(angle + 1) * distance * 1.5;
        order->targetLocationY = middle.y + std::sin(angle + 1) * distance;
        // Every third fleet, from number 0 on, gets no order and so stays without a destination.
        if (i % 3) seen.orders.push_back(order);
    }
    auto& controller = _context.get<SectorController>();
    controller.handleSectorAlwaysVisibleBaselineResponse(seen);
    SectorBaselineResponse near;
    controller.handleSectorBaselineResponse(near);
    show();
    // Relies on an InteractSystem being in the game by now; show() does not add one.
    _game.getSystem<InteractSystem>()->jumpToLocation(middle.x, middle.y);
}

void Scenes::enterBattle(const std::string& people, int ships) {
    sendBaseline(people);
    // Starts with a fresh teller, so that nothing from an earlier battle gets into the ticks and
    // messages of this one.
    _server = {};
    _context.get<BattleModel>().battleServerAddress = "battle";
    enter(StateEvent::GAME_BATTLE_INIT);
    _cleanup = StateEvent::GAME_BATTLE_CLEANUP;

    BattleData battle;
    battle.maxSizeX = 5000;
    battle.maxSizeY = 10000;
    battle.sector->prototype = std::string(FactionEnum::getFactionShort(people)) + "_Home";
    const std::string foe = foeOf(people);
    battle.players.add(player(ME, people));
    battle.players.add(player("foe", foe));
    // Ships stand in columns of this many. It is at least 1 whenever there is a ship, so the
    // divisions in the loop are sound.
    const int rows = int(std::sqrt(ships));
    // Makes a shot of whatever type the given collection holds. The id counts beams and
    // projectiles together, so it is unique across both, provided each shot is added before the
    // next is made. The caller fills in the remaining fields afterwards.
    auto shoot = [&](auto& shots, const std::string& weapon, const BattleEntityData& from, const BattleEntityData& at) {
        auto shot = make<typename std::decay_t<decltype(**shots.begin())>>();
        shot->id = int(battle.beamAttacks.size() + battle.projectileAttacks.size()) + 1;
        shot->weaponPrototype = weapon;
        shot->entityOwnerId = from.id;
        shot->targetEntityId = at.id;
        shot->start = from.location;
        shots.add(shot);
        return shot;
    };
    std::vector<std::shared_ptr<BattleEntityData>> sides[2];
    for (int i = 0; i < ships; ++i) {
        const bool mine = i % 2 == 0;
        const int n = i / 2;
        auto ship = make<BattleEntityData>();
        ship->id = (mine ? "ship" : "foe") + std::to_string(n);
        ship->ownerId = mine ? ME : "foe";
        ship->type = BattleEntityTypeEnum::SHIP;
        ship->factionPrototype = mine ? people : foe;
        ship->shipPrototype = hullOf(ship->factionPrototype, n % 6);
        // The player's ships stand left of x 2500 and face right, the foe's mirror them. With 20
        // ships there are 4 to a column: ship 11 is foe 5, in column 1 and row 1, at x = 2500 +
        // 180 + 130 = 2810 and y = 2500 - 100 = 2400.
        ship->location = {2500 + (mine ? -1 : 1) * (180.0 + n / rows * 130), 2500 + (n % rows - rows / 2.0) * 100};
        ship->rotation = mine ? 0 : std::numbers::pi;
        // Spreads the health between 11 and 100, so no ship starts destroyed. Ship 13 has 100 - 91
        // % 90 = 99.
        ship->currentHealth = 100 - i * 7 % 90;
        ship->maxHealth = 100;
        battle.entities.add(ship);
        // The flag serves as index: 1 holds the player's ships, 0 the foe's.
        sides[mine].push_back(ship);
    }
    constexpr const char* BEAMS[] = {"PulseLaser1", "DisintegrationRay1", "GravitonBeam1", "FusionBeamer1"};
    constexpr const char* SHOTS[] = {"Railgun1", "PlasmaMissile1", "AntimatterTorpedo1", "GravitonBomb1",
                                     "ParticleBlaster1"};
    // Ships with the same number fire at each other, with the same weapon. If the total is odd,
    // the player's last ship has no opponent and gets no shot.
    for (std::size_t i = 0; i < std::min(sides[0].size(), sides[1].size()); ++i)
        for (int side : {0, 1}) {
            const auto &from = *sides[side][i], &at = *sides[1 - side][i];
            // Odd pairs fire beams, even ones projectiles, and halving i steps through each list
            // without gaps. Pair 11 uses beam 5 % 4 = 1, pair 6 uses projectile 3.
            if (i % 2) {
                auto beam = shoot(battle.beamAttacks, BEAMS[i / 2 % std::size(BEAMS)], from, at);
                beam->attackHit = true;
                beam->maxRange = 900;
                beam->hitTarget = at.id;
                beam->targetAttachPoint = "HULL";
                beam->hitLocation = at.location;
                continue;
            }
            auto shot = shoot(battle.projectileAttacks, SHOTS[i / 2 % std::size(SHOTS)], from, at);
            shot->end = at.location;
            shot->startTick = _server.tick;
            shot->finishTick = shot->startTick + 150;
        }
    auto told = _server.baseline(battle);
    // The clock takes over the tick of the message, and _time must go with it: step() works out
    // the tick from _time and would otherwise fall back to the zero set by sendBaseline().
    simulation->SIMULATED_TICK = told->tick;
    _time = told->tick * Simulation::TICK;
    _context.get<BattleController>().handleBattleDataResponse(*told);
    show();
}
