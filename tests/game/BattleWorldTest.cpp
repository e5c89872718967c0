/*
 * Plays battles in a whole client whose server is imitated. Fight describes the battle in a
 * BattleData, enter() sends it to BattleController as the baseline, and change() sends later
 * differences as delta messages. Grip adds mouse and keys on top, and a Proxy from which the tests
 * take the requests that the client sends out. A test therefore prepares `state` before enter(),
 * acts through messages or input, lets time pass with step() or pass(), and then looks at
 * entities, models or requests. The order counts, since what is put into `state` after enter() has
 * to be sent by a message of its own.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

#include "Application.h"
#include "controller/BattleController.h"
#include "controller/command/GameCommands.h"
#include "enum/AudioEnum.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/BattleEntityTypeEnum.h"
#include "event/BattleEvent.h"
#include "game/entity/IRender.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/battle/Attacks.h"
#include "game/entity/components/battle/Health.h"
#include "game/entity/components/battle/Shield.h"
#include "game/entity/components/battle/Ship.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/factories/AttackFactory.h"
#include "game/entity/factories/InteractFactory.h"
#include "game/entity/factories/VCFactory.h"
#include "game/entity/systems/battle/VitalsSystem.h"
#include "game/entity/systems/interact/BattleInteractSystem.h"
#include "model/Simulation.h"
#include "model/asset/AssetModel.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/MissionModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"
#include "orv/Game.h"
#include "platform/Container.h"
#include "platform/DebugConsole.h"
#include "platform/Stage.h"
#include "presenter/shared/IMiniMapPresenter.h"
#include "service/loading/RequestLoadEvent.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/base/Leaks.h"
#include "tests/controller/Proxy.h"
#include "tests/game/Traveller.h"
#include "tests/service/server/BattleTeller.h"
#include "ui/hud/ChatView.h"
#include "ui/modal/battle/BattleStartView.h"
#include "ui/modal/warfront/WarfrontView.h"

namespace {

using Op = ReplicableOpEnum;

// A client, and a battle between two fleets of six ships each, which stand opposite each other.
struct Fight : Traveller {
    BattleTeller server;
    // The battle as the server knows it. Changing it doesn't tell the client anything; that takes
    // enter() or change().
    BattleData state;
    std::shared_ptr<FleetVO> guard;  // the player's fleet

    Fight() {
        // enter() executes just the GAME_BATTLE_INIT step by hand. The step to GAME_BATTLE arrives
        // as an event and needs both commands mapped to it.
        context.events.map<StateEvent, GameCoreCommand>(StateEvent::GAME_BATTLE);
        context.events.map<StateEvent, GameCommand>(StateEvent::GAME_BATTLE);
        currentUser().id = ME;
        // The ships take up only y 1700 to 2250 of this field, so a test can bring the view to an
        // empty part of it, such as y 7500.
        state.maxSizeX = 4000;
        state.maxSizeY = 8000;
        state.battleEndTick = 3000;
        for (const char* id : {ME, "foe"}) {
            auto player = make<PlayerVO>();
            player->id = id;
            player->faction = factionOf(id);
            state.players.add(player);
        }
        // The player is the one participant at the start, although the enemy has a player record
        // and ships too. The test of new participants counts on this: 1 and 2 that join make 3.
        state.participants.add(make<BattleParticipantInfo>());
        (*state.participants.begin())->id = ME;
        const std::string home = fleet("Home Guard").id;
        const char* classes[] = {"Dreadnought", "Battleship", "Destroyer", "Corvette", "HeavyFighter", "Fighter"};
        // Rows lie 110 apart, from y 1700 for row 0 to 2250 for row 5, and the two sides 500
        // apart, at x 1750 and 2250.
        for (int row = 0; row < 6; ++row) {
            const std::string hull = std::string(classes[row]) + "1";
            std::vector<ModuleSlot> guns;
            // Just the first slot of the hull gets a laser, as guns is no longer empty after that.
            for (const Value& slot : prototypes().getShipPrototype("VUR_" + hull)->getValue("slots").list())
                if (guns.empty()) guns.push_back({slot.text(), "PulseLaser1"});
            // The ship in the fleet gets the same id as her entity in the battle, so that the
            // client can match the two.
            Captain::ship("VUR_" + hull, guns, home, row).id = mine(row);
            fighter(mine(row), "VUR_" + hull, {1750, 1700 + row * 110.0}, ME);
            fighter(foe(row), "SOV_" + hull, {2250, 1700 + row * 110.0}, "foe");
        }
        // The fleet is fetched after apply(), so guard is the object in the client's own model.
        // Tests that change its address later thereby change what the client sees.
        apply();
        guard = fleets().getFleet(home);
        // The fleet takes part in this battle as long as its address equals that of the
        // BattleModel. Tests clear it to keep the fleet away.
        guard->battleServerAddress = "battle";
        context.get<BattleModel>().battleServerAddress = "battle";
    }
    static constexpr const char* ME = "7";
    // The last letter is the row, and Grip::Panel reads no more than that letter. A tenth row and
    // beyond would break this: guard10 would look like guard0.
    static std::string mine(int row) { return "7.base1.guard" + std::to_string(row); }
    static std::string foe(int row) { return "foe" + std::to_string(row); }
    static const char* factionOf(std::string_view owner) {
        return owner == ME ? FactionEnum::VUR : FactionEnum::ZAVOVOVUDIV;
    }
    // Adds a ship to `state` and returns the record that the set holds, so the caller can still
    // turn it into a building, pylon or wall before it is sent.
    BattleEntityData& fighter(const std::string& id, const std::string& hull, Point place, const std::string& owner) {
        auto ship = make<BattleEntityData>();
        ship->id = id;
        ship->ownerId = owner;
        ship->type = BattleEntityTypeEnum::SHIP;
        ship->shipPrototype = hull;
        ship->location = place;
        // The player's ships stand on the left and the enemy's on the right, turned half a circle
        // from them, so that they face each other.
        ship->rotation = owner == ME ? 0 : std::numbers::pi;
        // Every ship has 100 of 100, whatever her class, so each counts for one sixth of her
        // side's health, and a health of 40 means 0.4.
        ship->currentHealth = ship->maxHealth = 100;
        ship->factionPrototype = factionOf(owner);
        state.entities.add(ship);
        return *ship;
    }
    // The command has to run before the baseline is heard, as it prepares the battle that the
    // baseline then fills. The steps give the client time to show it.
    void enter() {
        StateEvent event(StateEvent::GAME_BATTLE_INIT);
        GameCoreCommand{context}.execute(event);
        hear(server.baseline(state));
        step(3);
    }
    void leave() { Traveller::leave(StateEvent::GAME_BATTLE_CLEANUP); }
    // Puts the simulation at the tick of the message before handling it, because no running server
    // keeps the client's clock in time here.
    void hear(const std::shared_ptr<BattleDataResponse>& message) {
        simulation->SIMULATED_TICK = message->tick;
        context.get<BattleController>().handleBattleDataResponse(*message);
    }
    // Sends one delta message. The operations lead to the place of the change, for example
    // ENTITIES and then Modifychild, and write adds what the last of them expects: an id, further
    // operations or a whole record. EndDeltas is added here, so write must not close the list
    // itself.
    template <class Write>
    void change(std::initializer_list<int> operations, Write write) {
        Fields f = server.begin();
        server.operations(f, operations);
        write(f);
        server.operations(f, {Op::EndDeltas});
        hear(server.end(f));
    }
    // Creates a shot by one of the player's ships at the enemy ship in the same row.
    template <class Shot>
    std::shared_ptr<Shot> shot(const std::string& weapon, int row) {
        auto shot = make<Shot>();
        // Ids count up from 1 within one Fight, across all types of shots, so two shots of
        // different types don't share an id.
        shot->id = ++_shots;
        shot->weaponPrototype = weapon;
        shot->entityOwnerId = mine(row);
        shot->targetEntityId = foe(row);
        // The shot begins 30 in front of the ship's centre at x 1750 and has 470 to go to the
        // target at 2250.
        shot->start = {1780, 1700 + row * 110.0};
        shot->startTick = server.tick;
        return shot;
    }
    // Adds a shot that is already under way when the player enters the battle.
    template <class Shot>
    Shot& fire(ReplicableSet<Shot, RemovedAttackData>& shots, const std::string& weapon, int row) {
        auto fired = shot<Shot>(weapon, row);
        shots.add(fired);
        return *fired;
    }
    int _shots = 0;
};

struct Ear : Object {
    // Holds the last address asked for, since a later request overwrites an earlier one.
    std::string heard;
    void onLoad(RequestLoadEvent& event) { heard = event.url; }
};

// A player who has entered this battle and controls his ships with mouse and keys.
struct Grip : Fight {
    // prepare runs before enter(), which is the last moment at which a change to `state` still
    // gets into the baseline.
    explicit Grip(const std::function<void(Fight&)>& prepare = {}) {
        if (prepare) prepare(*this);
        enter();
        // Has to come before the proxy is made, or the tests would go on without pictures.
        awaitPictures();
        proxy.emplace().connect(context);
        game().getSystem<IBattleInteractSystem>()->addControlledListener(on<&Panel::tell>(panel.get()));
    }
    struct Panel : Object {
        std::string inHand;  // last letters of the selected ships' ids
        // Builds the text anew at each call, in the order in which the ships are reported: guard0
        // and guard2 give "02", and an empty selection gives "".
        void tell(const std::vector<std::shared_ptr<Entity>>& entities) {
            inHand.clear();
            for (auto& entity : entities) inHand += entity->id.back();
        }
    };
    // Turns a place in the world into one in the window by subtracting the corner of the view:
    // with the view at x 1400, a ship at 1750 is seen at 350. Zoom isn't taken into account, so
    // the view must not be zoomed when this is used.
    Point seen(const std::string& id) {
        const Position& place = *game().getEntity(id)->get<Position>();
        const Rectangle& view = context.get<SceneModel>().viewArea();
        return {place.x() - view.x, place.y() - view.y};
    }
    void hold(SDL_Keymod keys) {
        SDL_SetModState(keys);
        point({1, 1});  // the window reads the held keys after each event
    }
    // Tests that need several keys in quick succession call Hand::press() directly and so avoid
    // the pause.
    void press(int key, int held = 0) {
        Hand::press(key, held);
        pass(300);  // so that the next press doesn't count as a double one
    }
    // Sends one half of a click, so that a test can move the pointer or lose a ship between
    // pressing and releasing. handleInput() takes the event from the queue at once, and its effect
    // can be checked on return.
    void button(Uint32 type, Point at, int which = SDL_BUTTON_LEFT) {
        SDL_Event event{};
        event.type = type;
        event.button.button = Uint8(which);
        event.button.x = int(at.x);
        event.button.y = int(at.y);
        SDL_PushEvent(&event);
        window.handleInput();
    }
    // Tells the client that the ship is lost, while `state` keeps her record.
    void destroy(const std::string& id) {
        RemovedObjectData gone;
        gone.id = id;
        gone.reason = RemoveReasonEnum::Destroyed;
        change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { gone.fields(f); });
    }
    const std::string& inHand() const { return panel->inHand; }

    std::optional<Proxy> proxy;  // while it exists, no pictures are loaded
    std::shared_ptr<Panel> panel = make<Panel>();
};

}  // namespace

TEST_CASE("battle: ships and shots are shown, and leaving removes all entities") {
    Fight fight;
    const char* beams[] = {"PulseLaser1", "DisintegrationRay1", "GravitonBeam1", "FusionBeamer1"};
    for (int row = 0; row < 4; ++row) {
        auto& beam = fight.fire(fight.state.beamAttacks, beams[row], row);
        // The beam in row 1 misses and the other three hit, so that both outcomes are drawn.
        beam.attackHit = row != 1;
        // More than the 470 between the beam's start and its target, so all four reach their
        // ships.
        beam.maxRange = 600;
        beam.hitTarget = beam.targetEntityId;
        beam.targetAttachPoint = "HULL";
        beam.hitLocation = {2250, 1700 + row * 110.0};
    }
    const char* shots[] = {"Railgun1", "PlasmaMissile1", "AntimatterTorpedo1", "GravitonBomb1", "ParticleBlaster1"};
    for (int row = 0; row < 5; ++row) {
        auto& shot = fight.fire(fight.state.projectileAttacks, shots[row], row);
        shot.end = {2250, shot.start.y};
        // The shots need 40 ticks for their 470, and all of them are under way when the battle is
        // entered.
        shot.finishTick = shot.startTick + 40;
    }
    // The fight and its shots were made outside this block, so the check concerns what entering,
    // showing and leaving the battle create.
    checkLeavesNothing([&] {
        fight.enter();
        CHECK(application->STATE == StateEvent::GAME_BATTLE);
        CHECK(fight.context.get<BattleModel>().battleEntities().size() == 12);
        fight.awaitPictures();
        fight.step(20);
        fight.leave();
        fight.pass(33);
        CHECK(fight.game().allEntities().empty());
    });
}

TEST_CASE("battle: a beam that crosses the view is drawn, though its ship is outside") {
    Fight fight;
    auto& beam = fight.fire(fight.state.beamAttacks, "PulseLaser1", 0);
    // The beam starts at x 1780 and reaches 2980 with this range, while its ship stands at 1750. A
    // view around 3200 leaves out the ship, but not the end of the beam.
    beam.maxRange = 1200;
    beam.targetEntityId = "";
    beam.hitLocation = {4000, beam.start.y};
    fight.enter();
    fight.awaitPictures();
    fight.game().getSystem<IBattleInteractSystem>()->jumpToLocation(3200, beam.start.y);
    fight.step(10);
    const auto& all = fight.game().allEntities();
    // The lambda is generic, so `template` is needed to have the `<` after has read as the start
    // of an argument list.
    auto shot = std::ranges::find_if(all, [](auto& one) { return one->template has<Beam>(); });
    REQUIRE(shot != all.end());
    CHECK_FALSE(fight.game().getEntity(Fight::mine(0))->has<Shown>());
    CHECK((*shot)->has<Shown>());
}

TEST_CASE("battle view: it begins between the first ship and the last enemy, in a siege at the last ship") {
    // The first case is the middle between (1750, 1700), the player's first ship, and (2450,
    // 2250), the last enemy: (2100, 1975). The siege begins at the player's own last ship in row
    // 5, (1750, 2250).
    for (auto [siege, end, begins] : {std::tuple{false, 3000, Point{2100, 1975}},
                                      {false, 0, {2000, 2000}},  // the battle is over
                                      {true, 3000, {1750, 2250}}}) {
        Fight fight;
        fight.state.isBaseCombat = siege;
        fight.state.battleEndTick = end;
        // At her usual x of 2250 the middle would lie at 2000, and x couldn't tell the first case
        // from that of a finished battle.
        fight.state.entities.find(Fight::foe(5))->location.x = 2450;
        if (siege) fight.state.entities.find(Fight::foe(5))->currentHealth = 0;
        fight.enter();
        const Point focus = fight.context.get<SceneModel>().focus();
        CHECK(focus.x == begins.x);
        CHECK(focus.y == begins.y);
    }
}

TEST_CASE("battle: hits on shields have the colour of the base's people in sieges only") {
    Fight fight;
    // The siege comes first and the same client is used again, so a colour left over from it would
    // show in the second battle. The owner of the base is set both times and mustn't be enough for
    // a colour.
    for (const bool siege : {true, false}) {
        fight.state.isBaseCombat = siege;
        fight.state.baseOwner = "foe";
        fight.enter();
        CHECK((fight.context.get<BattleModel>().baseFactionColor != 0) == siege);
        fight.leave();
    }
}

TEST_CASE("battle: a ship's health bar is drawn above the flames of her engines") {
    constexpr int LATER = 1'000'000;  // tick
    Fight fight;
    fight.enter();
    fight.awaitPictures();
    const Entity& ship = *fight.game().getEntity(Fight::mine(0));
    // The move starts at a tick that the test doesn't reach. So the ship counts as moving, with
    // her engines on, while the pictures of the flames are loaded, and the move doesn't end
    // meanwhile.
    ship.get<Move>()->moving = true;
    ship.get<Move>()->startTick = LATER;
    ship.get<Ship>()->thrustersBack = true;
    fight.awaitPictures();
    const Animation& flame = *ship.get<Ship>()->attachments.at(0)->get<Animation>();
    REQUIRE(flame.render());
    const auto bar = ship.get<VCList>()->getComponent(TypeEnum::HEALTH_BAR);
    // The place of a picture among its parent's children; a higher one is drawn later and so lies
    // on top. The comparison needs both pictures in the same parent.
    auto order = [](const Animation& one) {
        const DisplayObject& picture = one.render()->display();
        return picture.parent()->childIndex(picture);
    };
    CHECK(order(*bar->get<Animation>()) > order(flame));
}

TEST_CASE("battle: a side's health falls by ships lost before the player came and by ships that fled") {
    Fight fight;
    // The ship goes from the living to the dead before the baseline is sent, so the client gets no
    // message about her loss. The enemy's health must still be counted over six ships: 500 of 600.
    auto lost = fight.state.entities.remove(Fight::foe(0));
    lost->currentHealth = 0;
    fight.state.deadEntities.add(lost);
    fight.enter();
    const auto& vitals = *fight.game().getSystem<VitalsSystem>();
    CHECK(vitals.getTotalHealthByPlayer("foe") == doctest::Approx(5 / 6.0).epsilon(0.01));
    CHECK(vitals.getTotalHealthByPlayer(Fight::ME) == doctest::Approx(1).epsilon(0.01));
    RemovedObjectData fled;
    fled.id = Fight::mine(0);
    // An Erase with this reason stands for a ship that left alive. Her 100 were never shot away,
    // but they no longer count for her side either, which again gives 500 of 600.
    fled.reason = RemoveReasonEnum::Unknown;
    fight.change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { fled.fields(f); });
    CHECK(vitals.getTotalHealthByPlayer(Fight::ME) == doctest::Approx(5 / 6.0).epsilon(0.01));
}

TEST_CASE("battle records: a destroyed ship has no health left, one that fled keeps hers, and none has less than 0") {
    Fight fight;
    fight.state.entities.find(Fight::foe(0))->currentHealth = -20;  // destroyed before the player came
    fight.enter();
    auto hurt = [&](std::string id, int health) {
        // The message goes down two levels: the id chooses the ship, and CURRENT_HEALTH the
        // property that is replaced.
        fight.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
            f.str(id);
            fight.server.operations(f, {BattleEntityData::CURRENT_HEALTH});
            // This blank record merely carries the new value. change() writes the one property, so
            // the other empty fields don't reach the client.
            BattleEntityData ship;
            ship.currentHealth = health;
            ship.change(BattleEntityData::CURRENT_HEALTH, f);
        });
    };
    auto remove = [&](const std::string& id, RemoveReasonEnum reason) {
        RemovedObjectData gone;
        gone.id = id;
        gone.reason = reason;
        fight.change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { gone.fields(f); });
    };
    // The ship is hurt before she flees, so that her record has something to keep: 40 of 100 is
    // 0.4. With full health, a record that is never updated would pass as well.
    hurt(Fight::mine(0), 40);
    remove(Fight::mine(0), RemoveReasonEnum::Unknown);
    remove(Fight::mine(1), RemoveReasonEnum::Destroyed);
    hurt(Fight::mine(2), -40);
    const auto& battle = fight.context.get<BattleModel>();
    for (const auto& [id, left] : {std::pair{Fight::mine(0), 0.4},
                                   {Fight::mine(1), 0.0},
                                   {Fight::mine(2), 0.0},
                                   {Fight::mine(3), 1.0},
                                   {Fight::foe(0), 0.0}}) {
        CAPTURE(id);
        CHECK(battle.getBattleEntity(id)->healthPercent == left);
    }
    // Three of the six count: the first fled, the second was destroyed and the third is at 0. The
    // 0.4 in the record of the ship that fled isn't added, and the -40 of the third isn't
    // subtracted.
    CHECK(fight.game().getSystem<VitalsSystem>()->getTotalHealthByPlayer(Fight::ME) ==
          doctest::Approx(3 / 6.0).epsilon(0.01));
}

TEST_CASE("mission battle: retreat is offered while it is fought, but not in its replay") {
    for (bool isReplay : {false, true}) {
        CAPTURE(isReplay);
        Fight fight;
        MissionData mission;
        mission.id = "7.mission1";
        mission.missionPrototype = "VUR_Ch1_M2";
        fight.context.get<MissionModel>().importMissionData(mission);
        fight.state.missionPersistence = mission.id;
        fight.state.isInstancedMission = true;
        // These are the steps of enter(), done singly because isReplay has to be set after the
        // command and before the baseline is heard.
        StateEvent event(StateEvent::GAME_BATTLE_INIT);
        GameCoreCommand{fight.context}.execute(event);
        fight.context.get<BattleModel>().isReplay = isReplay;
        fight.hear(fight.server.baseline(fight.state));
        auto map = fight.context.presenter<IMiniMapPresenter>();
        CHECK(map->isMissionBattle() != isReplay);
        CHECK(map->showRetreat() != isReplay);
    }
}

TEST_CASE("battle updates: each one adds, moves or removes its shot, debuff or ship") {
    Fight fight;
    // These three shots are not put into `state`, so the baseline doesn't contain them and each
    // has to arrive through its own Set.
    auto drone = fight.shot<DroneAttackData>("DroneBay1", 1);
    auto cloud = fight.shot<AreaAttackData>("PointDefenseCluster1", 2);
    auto missile = fight.shot<ProjectileAttackData>("PlasmaMissile1", 0);
    missile->guided = true;
    fight.enter();
    auto& game = fight.game();

    fight.change({BattleData::DRONE_ATTACKS, Op::Set}, [&](Fields& f) { drone->fields(f); });
    fight.change({BattleData::AREA_ATTACKS, Op::Set}, [&](Fields& f) { cloud->fields(f); });
    fight.change({BattleData::PROJECTILE_ATTACKS, Op::Set}, [&](Fields& f) { missile->fields(f); });
    for (int id : {drone->id, cloud->id, missile->id}) CHECK(game.getEntity(attackId(id)));
    fight.awaitPictures();
    // Twelve reports move the missile by 20 each, up to 220 beyond its start. The picture follows
    // with some delay, so the check below asks for 150.
    for (int i = 0; i < 12; ++i) {
        fight.change({BattleData::PROJECTILE_ATTACKS, Op::Modifychild}, [&](Fields& f) {
            f.i32(missile->id);
            fight.server.operations(f, {FlyingAttackData::LOCATION});
            missile->location = {missile->start.x + i * 20, missile->start.y};
            missile->change(FlyingAttackData::LOCATION, f);
        });
        fight.step(3);
    }
    auto shot = game.getEntity(attackId(missile->id));
    CHECK(shot->get<Position>()->x() > missile->start.x + 150);
    CHECK(shot->get<TrailFX>()->segments.size() > 5);

    std::string id = "foe0", type = "General_Slow", weapon = "web";
    // Debuffs are stored by type and below that by weapon. A Set therefore creates the entry of
    // the type first and then goes down into it, while an Erase finds it there already. Id, type
    // and weapon are captured by reference, so assigning to `type` decides what the next call is
    // about.
    auto lay = [&](auto operation, auto state) {
        fight.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
            f.str(id);
            fight.server.operations(f, {BattleEntityData::DEBUFFS});
            if (operation == Op::Set) {
                fight.server.operations(f, {Op::Insertdefault});
                f.str(type);
            }
            fight.server.operations(f, {Op::Modifychild});
            f.str(type);
            fight.server.operations(f, {operation});
            f.str(weapon);
            state(f);
        });
    };
    BattleDebuff debuff;
    debuff.prototype = type;
    debuff.stackCount = 2;
    lay(Op::Set, [&](Fields& f) { debuff.fields(f); });
    auto ship = game.getEntity(id);
    auto first = [&] {  // label of the first icon in the ship's tray of debuffs
        auto icon = ship->get<VCList>()->getComponent(TypeEnum::DEBUFF_TRAY);
        // Without any debuff there is no icon, and the empty text stands for that in the last
        // check.
        return icon ? icon->get<Animation>()->label() : "";
    };
    // The label is made of the type and the number of stacks, here 2.
    CHECK(first() == "General_Slow2");
    debuff.prototype = type = "General_Attack";  // first in the alphabet, but added later
    lay(Op::Set, [&](Fields& f) { debuff.fields(f); });
    CHECK(first() == "General_Slow2");
    type = "General_Slow";
    // This was the only weapon that slowed the ship, so the type's icon must go as well and the
    // next one move up to first place.
    lay(Op::Erase, [](Fields&) {});
    CHECK(first() == "General_Attack2");
    type = "General_Attack";
    lay(Op::Erase, [](Fields&) {});
    CHECK(first() == "");

    RemovedAttackData hit;
    hit.id = missile->id;
    hit.reason = RemoveReasonEnum::AttackComplete;
    fight.change({BattleData::PROJECTILE_ATTACKS, Op::Erase}, [&](Fields& f) { hit.fields(f); });
    CHECK(!game.getEntity(attackId(missile->id)));
    RemovedObjectData gone;
    gone.id = id;
    gone.reason = RemoveReasonEnum::Destroyed;
    fight.change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { gone.fields(f); });
    CHECK(!game.getEntity(id));
    fight.step(60);
    // No message has removed the drone and the cloud, so it is up to leaving to clear them away.
    fight.leave();
    CHECK(game.allEntities().empty());
}

TEST_CASE("battle: new participants reload it once; known ones and those of a replay do not") {
    Fight fight;
    fight.enter();
    // Takes the place of the loading screen: it counts the calls for a reload and leaves the
    // battle as a reload would.
    struct LoadingScreen : Object {
        Fight* fight = nullptr;
        int ways = 0;
        // Runs while the client is still handling the message that brought the participants, so
        // the battle disappears in the middle of that work.
        void lead(BattleEvent&) {
            ++ways;
            fight->leave();
        }
    };
    auto screen = make<LoadingScreen>();
    screen->fight = &fight;
    fight.context.events.add<BattleEvent>(BattleEvent::BATTLE_JOIN, on<&LoadingScreen::lead>(screen.get()));
    auto join = [&](const char* first, const char* second) {
        BattleParticipantInfo one, other;
        one.id = first;
        other.id = second;
        // Both participants come in one message, as two Set operations on the same property, to
        // show that one message causes one reload and not two.
        fight.change({BattleData::PARTICIPANTS, Op::Set}, [&](Fields& f) {
            one.fields(f);
            fight.server.operations(f, {Op::Set});
            other.fields(f);
        });
    };
    BattleModel& battle = fight.context.get<BattleModel>();
    // In a replay the two are still recorded, which makes 3 with the player, but nothing is
    // reloaded.
    battle.isReplay = true;
    join("8", "9");
    CHECK(battle.participants.size() == 3);
    CHECK(screen->ways == 0);
    battle.isReplay = false;
    join("8", "9");  // both are known, and bring another fleet
    CHECK(battle.participants.size() == 3);
    CHECK(screen->ways == 0);
    // Ids that haven't been seen yet, outside a replay: the one case of the three that must lead
    // to a reload.
    join("10", "11");
    CHECK(screen->ways == 1);
    CHECK(fight.game().allEntities().empty());
}

TEST_CASE("battle: a participant whose record comes after him gets his panel then") {
    Fight fight;
    fight.enter();
    // The messages follow in this order: the ship, the participant, his player record. At the
    // second one the client has no name for him yet, so the panel can be filled only by the third.
    BattleEntityData& ship = fight.fighter("late0", "SOV_Corvette1", {2250, 2500}, "late");
    fight.change({BattleData::ENTITIES, Op::Set}, [&](Fields& f) { ship.fields(f); });
    BattleParticipantInfo participant;
    participant.id = ship.ownerId;
    fight.change({BattleData::PARTICIPANTS, Op::Set}, [&](Fields& f) { participant.fields(f); });
    PlayerVO player;
    player.id = ship.ownerId;
    player.name = "Ysmira";
    player.faction = FactionEnum::ZAVOVOVUDIV;
    fight.change({BattleData::PLAYERS, Op::Set}, [&](Fields& f) { player.fields(f); });
    fight.pass(100);
    CHECK(fight.sees("Ysmira"));
    fight.leave();
}

TEST_CASE("battle panel: no time is shown before the server tells when the battle ends") {
    Fight fight;
    fight.state.battleEndTick = 0;
    fight.enter();
    // Longer than a second, so that a clock which changes once a second would have appeared by
    // now.
    fight.pass(1200);
    CHECK_FALSE(fight.sees("0:00"));
    fight.leave();
}

TEST_CASE("battle: a ship that turned outside the view is drawn with its new heading") {
    Fight fight;
    fight.enter();
    fight.awaitPictures();
    auto& hand = *fight.game().getSystem<IBattleInteractSystem>();
    std::string id = Fight::mine(0);
    const Animation& picture = *fight.game().getEntity(id)->get<Animation>();
    // A copy, because the label of the picture changes with the ship's heading.
    const std::string ahead = picture.label();
    // All ships lie between y 1700 and 2250, far outside this view, so the picture is taken down.
    // The turn then happens while there is nothing to redraw, and the new heading has to be
    // applied when the ship comes back into view.
    hand.jumpToLocation(2000, 7500);
    fight.step(2);
    REQUIRE_FALSE(picture.render());
    fight.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
        f.str(id);
        fight.server.operations(f, {BattleEntityData::ROTATION});
        BattleEntityData turned;
        turned.rotation = std::numbers::pi / 2;
        turned.change(BattleEntityData::ROTATION, f);
    });
    fight.step(40);  // until the ship has turned and rests
    hand.jumpToLocation(2000, 2000);
    fight.step(3);
    REQUIRE(picture.render());
    CHECK(picture.label() != ahead);
}

TEST_CASE("battle: a destroyed wall plays its sound") {
    Fight fight;
    for (int i = 0; i < 2; ++i) {
        // fighter() makes a ship; the lines below turn her record into a pylon that stands on the
        // grid of the base. Two of them, 15 apart in one row, hold up the wall.
        auto& pylon = fight.fighter("pylon" + std::to_string(i), "", {}, "foe");
        pylon.type = BattleEntityTypeEnum::PYLON;
        pylon.buildingPrototype = "Pylon1";
        pylon.gridLocationX = 275 + 15 * i;
        pylon.gridLocationY = 275;
    }
    auto& wall = fight.fighter("wall", "", {}, "foe");
    wall.type = BattleEntityTypeEnum::FORCEFIELD;
    wall.connectedPylons = {"pylon0", "pylon1"};
    fight.enter();
    // Without this, a wall that was never built would pass the check for its removal.
    REQUIRE(fight.game().getEntity("wall"));
    auto ear = make<Ear>();
    // Added after entering, so the sounds of the battle's start don't reach the ear. The sound is
    // recognised by the request to load it and needn't be played.
    fight.context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Ear::onLoad>(ear.get()));
    RemovedObjectData gone;
    gone.id = "wall";
    gone.reason = RemoveReasonEnum::Destroyed;
    fight.change({BattleData::ENTITIES, Op::Erase}, [&](Fields& f) { gone.fields(f); });
    CHECK_FALSE(fight.game().getEntity("wall"));
    CHECK(ear->heard == AudioEnum::AFX_BARRIER_DOWN);
}

TEST_CASE("debug lines: the server's lines are drawn after the console command debugLines") {
    Fight fight;
    fight.enter();
    BattleDebugLinesResponse drawn, wiped;
    // Both lines run straight down from (1800, 1800) to (1800, 2000), which gives the length 200
    // and the angle pi / 2 that are checked below.
    for (int id : {1, 2}) {
        auto line = make<DebugLineData>();
        line->id = id;
        line->startX = line->startY = 1800;
        line->endX = 1800;
        line->endY = 2000;
        line->endColor = 0xFF8000;
        drawn.debugLines.push_back(line);
    }
    wiped.removedLines.push_back(make<RemovedObjectData>());
    // A line is drawn from its number but removed by the name of its entity.
    wiped.removedLines[0]->id = "DebugLine1";
    auto& battle = fight.context.get<BattleController>();
    // Lines that arrive before the command are dropped and not kept for later, so the same message
    // is sent again after it.
    battle.handleDebugLines(drawn);
    CHECK_FALSE(fight.game().getEntity("DebugLine1"));
    debugConsole().run("debugLines");
    battle.handleDebugLines(drawn);
    auto line = fight.game().getEntity("DebugLine2");
    REQUIRE(line);
    CHECK(line->get<Position>()->rotation() == doctest::Approx(std::numbers::pi / 2));
    const Animation& picture = *line->get<Animation>();
    CHECK(picture.width() * picture.scaleX == 200);
    battle.handleDebugLines(wiped);
    CHECK_FALSE(fight.game().getEntity("DebugLine1"));
    CHECK(fight.game().getEntity("DebugLine2"));
}

TEST_CASE("battle: entities with unknown prototypes are left out, and the others shown") {
    Fight fight;
    const double nowhere = std::numeric_limits<double>::quiet_NaN();
    // Her prototype is known and just her place is unusable, so unlike the next one she must stay
    // in the battle.
    fight.fighter("lost", "VUR_Fighter1", {nowhere, 1e300}, fight.ME);
    fight.fighter("strange", "NoSuchHull", {2000, 2000}, fight.ME);
    // Her owner has no player record, and so no faction can be looked up for him.
    fight.fighter("orphan", "SOV_Fighter1", {2000, 2000}, "nobody");
    auto& building = fight.fighter("ruin", "", {2000, 2000}, "foe");
    building.type = BattleEntityTypeEnum::BUILDING;
    building.buildingPrototype = "NoSuchBuilding";
    auto& wall = fight.fighter("wall", "", {}, "foe");
    wall.type = BattleEntityTypeEnum::FORCEFIELD;
    // One end is a ship instead of a pylon and the other doesn't exist, so no wall can be
    // stretched between them.
    wall.connectedPylons = {"foe0", "nowhere"};
    auto& endless = fight.fighter("endless", "", {}, "foe");
    // This wall has real pylons, but their distance is 4,000,000,000, more than a 32-bit int can
    // hold. The wall is built nevertheless, with a length that must stay below the width of the
    // grid.
    endless.type = BattleEntityTypeEnum::FORCEFIELD;
    endless.connectedPylons = {"pylon0", "pylon1"};
    for (int i = 0; i < 2; ++i) {
        auto& pylon = fight.fighter(endless.connectedPylons[std::size_t(i)], "", {}, "foe");
        pylon.type = BattleEntityTypeEnum::PYLON;
        pylon.buildingPrototype = "Pylon1";
        pylon.gridLocationX = i ? 2'000'000'000 : -2'000'000'000;
    }
    // The first shot of this fight, so it has id 1 and is looked for as Attack1 at the end.
    fight.fire(fight.state.beamAttacks, "NoSuchGun", 0);
    auto& beam = fight.fire(fight.state.beamAttacks, "PulseLaser1", 0);
    beam.entityOwnerId = beam.targetEntityId = beam.hitTarget = "nobody";
    beam.attackHit = true;
    fight.fire(fight.state.projectileAttacks, "PlasmaMissile1", 0).entityOwnerId = "nobody";
    fight.fire(fight.state.areaAttacks, "PointDefenseCluster1", 0).entityOwnerId = "nobody";
    // Takes the artwork of the engines' flames from every ship, so the known ones have to be shown
    // without it.
    fight.context.get<AssetModel>().removeGameAssetData(TypeEnum::THRUSTER);
    fight.enter();
    fight.awaitPictures();
    fight.step(30);
    CHECK(fight.game().getEntity("foe0"));
    CHECK(fight.game().getEntity("lost"));
    CHECK(fight.game().getEntity("endless")->get<Building>()->buildingVO->sizeX() < StarbaseGrid::COLUMNS);
    for (const char* unknown : {"strange", "ruin", "wall", "Attack1"}) CHECK(!fight.game().getEntity(unknown));

    // A message for the battle that was just left.
    fight.leave();
    Fields f = fight.server.begin();
    fight.server.operations(f, {-1});
    fight.hear(fight.server.end(f));
    CHECK(fight.game().allEntities().empty());
}

TEST_CASE("battle input: keys and clicks select ships and send them to places and targets") {
    Grip grip;
    // Selecting all and deselecting them again gives a known start with empty hands.
    grip.press(SDLK_q);
    grip.press(SDLK_ESCAPE);
    CHECK(grip.inHand().empty());
    grip.press(SDLK_F2);
    CHECK(grip.inHand() == "1");
    grip.click(grip.seen(grip.mine(0)));
    CHECK(grip.inHand() == "0");
    grip.pass(300);
    // A click on an enemy is an order and not a selection, because a ship of the player is
    // selected at this moment.
    grip.click(grip.seen(grip.foe(1)));
    auto attack = grip.proxy->take<BattleAttackOrderRequest>();
    CHECK(attack->entityID == grip.mine(0));
    CHECK(attack->targetID == grip.foe(1));
    CHECK(attack->moveToTarget);

    grip.press(SDLK_q);
    CHECK(grip.inHand().size() == 6);
    // A click on empty space sends one request for each of the six selected ships, and all have
    // the same place.
    grip.click(Point{640, 300});
    for (int i = 0; i < 6; ++i) {
        auto move = grip.proxy->take<BattleMoveOrderRequest>();
        CHECK(move->targetX == int(grip.context.get<SceneModel>().viewArea().x + 640));
    }
    // These clicks are 5 to the right of the last place and 3 below it. That is too close to count
    // as a new destination, so they send nothing, however many there are.
    for (int i = 0; i < 100; ++i) grip.click(Point{645, 303});
    CHECK(grip.proxy->quiet());

    // W chooses the next target. Only the last one chosen is attacked, after a short pause.
    grip.press(SDLK_w);
    grip.press(SDLK_w);
    CHECK(grip.proxy->quiet());
    grip.step(6);
    std::string target = grip.proxy->take<BattleAttackOrderRequest>()->targetID;
    // The last target was enemy 1, so the two presses lead over 2 to 3. Had the keys started
    // afresh, they would have ended at 1.
    CHECK(target == grip.foe(3));
    grip.step(2);
    grip.leave();
}

TEST_CASE("battle input: clicks close to a ship select her, those on the empty space around her send others there") {
    constexpr int DREADNOUGHT = 0, HEAVY_FIGHTER = 4;
    Grip grip;
    // The distance is measured upwards from the ship's centre. At 24 both the large and the small
    // hull are hit, at 60 even the large one is missed.
    for (const auto& [ship, above, selects] :
         {std::tuple{DREADNOUGHT, 24.0, true}, {DREADNOUGHT, 60, false}, {HEAVY_FIGHTER, 24, true}}) {
        CAPTURE(ship);
        CAPTURE(above);
        // Ship 1 is selected before each click, so that a click which misses has a ship to send,
        // and one which hits shows as a change of the selection.
        grip.press(SDLK_ESCAPE);
        grip.press(SDLK_F2);
        grip.click(grip.seen(grip.mine(ship)) - Point{0, above});
        CHECK(grip.inHand() == std::to_string(selects ? ship : 1));
        // A click does one of two things: it selects, or it sends a move request.
        CHECK(bool(grip.proxy->next<BattleMoveOrderRequest>()) != selects);
    }
    grip.leave();
}

TEST_CASE("battle input: a ship's destination is marked until she arrives, and can be chosen again then") {
    Grip grip;
    grip.press(SDLK_ESCAPE);
    grip.press(SDLK_F1);
    auto isMarked = [&] {
        return std::ranges::any_of(grip.game().allEntities(), [](auto& entity) {
            return entity->template get<Animation>()->label() == "Destinationicon";
        });
    };
    // The record from `state` serves as the server's memory of the ship: the lambdas below change
    // it step by step and send the property that changed.
    BattleEntityData& ship = *grip.state.entities.find(grip.mine(0));
    auto tell = [&](int property) {
        grip.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
            f.str(ship.id);
            grip.server.operations(f, {property});
            ship.change(property, f);
        });
        grip.step(6);
    };
    auto flyTo = [&](Point place) {
        ship.location = place;
        tell(BattleEntityData::LOCATION);
    };
    auto turn = [&] {
        ship.rotation += 0.5;
        tell(BattleEntityData::ROTATION);
    };
    const Point at{640, 300};
    // Clicks at the same place of the window each time, after a pause that keeps two clicks from
    // counting as a double one. take() demands that a request was really sent.
    auto order = [&] {
        grip.pass(300);
        grip.click(at);
        return grip.proxy->take<BattleMoveOrderRequest>();
    };
    const auto first = order();
    const Point place{double(first->targetX), double(first->targetY)};
    grip.step(100);  // the countdown
    CHECK(isMarked());

    // She stops to turn round, then flies there, and lies beside the place, as another ship has taken it.
    const Point begin = ship.location + Point{20, 0}, beside = place + Point{90, 0};
    flyTo(begin);
    // Reports that change just the heading come before the flight as well as after it. Here they
    // must not be taken for her arrival.
    for (int i = 0; i < 3; ++i) turn();
    for (double share : {0.3, 0.6, 1.0}) {
        CHECK(isMarked());
        flyTo(begin + (beside - begin) * share);
    }
    // The same reports as at the start, but now she has reached her resting place, 90 beside the
    // one ordered, so the mark must be gone.
    for (int i = 0; i < 3; ++i) {
        turn();
        CHECK_FALSE(isMarked());
    }
    // Repeating an order to the same place is ignored as a rule, but here she has arrived since
    // the first one, so it must be sent.
    CHECK(order()->targetX == first->targetX);
    CHECK(isMarked());
    grip.step(100);  // she lies there already
    CHECK_FALSE(isMarked());
    // The mark must also run out while no ship is selected. Otherwise it would be back as soon as
    // she is selected again.
    order();
    grip.press(SDLK_ESCAPE);
    grip.step(100);
    grip.press(SDLK_F1);
    CHECK_FALSE(isMarked());
    grip.leave();
}

TEST_CASE("battle input: a click beside the battlefield sends ships to its edge") {
    constexpr int WIDTH = 1000;  // less than the screen's
    Grip grip([](Fight& fight) { fight.state.maxSizeX = WIDTH; });
    // Brings the view to the corner of a field that is narrower than the screen, so that clicks at
    // x 3 and 1279 both fall beside it.
    grip.game().getSystem<IBattleInteractSystem>()->jumpToLocation(0, 0);
    grip.step(2);
    for (auto [x, y, edge] : {std::tuple{3, 3, 11}, {1279, 300, WIDTH}}) {
        grip.click(Point{double(x), double(y)});
        // No key was pressed before the click, yet six orders follow: all the player's ships are
        // selected when a battle begins. That is why other tests start with Escape.
        for (int i = 0; i < 6; ++i) CHECK(grip.proxy->take<BattleMoveOrderRequest>()->targetX == edge);
        grip.pass(300);
    }
    grip.leave();
}

TEST_CASE("battle input: while the world shakes, clicks hit what is seen, also at the edge of the screen") {
    Grip grip;
    grip.press(SDLK_ESCAPE);
    grip.press(SDLK_F1);
    // The shaking moves this container and leaves the view area as it is, so its x is the distance
    // between what is seen and what the model says.
    const Container& world = *grip.context.get<WorldDisplay>().root();
    grip.destroy(grip.foe(1));
    // Waits up to a second for a shift of at least 2, which is more than the 1 at which the click
    // below is made.
    for (int i = 0; i < 50 && world.x() < 2; ++i) grip.pass(20);
    REQUIRE(world.x() >= 2);
    grip.click(Point{1, 300});
    const double left = grip.context.get<SceneModel>().viewArea().x;
    // With a shift of 2 the pointer at 1 is over the place left - 1, which lies outside the view
    // area. The order must go there and not be cut off at the border.
    CHECK(grip.proxy->take<BattleMoveOrderRequest>()->targetX == int(left + 1 - world.x()));
    grip.pass(2000);
    // The matrix must be exactly that of a world at rest, so no remainder of the shaking may stay
    // behind.
    CHECK(world.matrix() == Matrix());
    grip.leave();
}

TEST_CASE("battle keys: W and S go on from the chosen target, also before the server follows the order") {
    // W goes through 0, 1 and 2. Then 2 is destroyed and the server names 1, so the next one still
    // there is 3. S goes through 5, 4 and 3, and after the loss of 3 it gets from the server's 1
    // to 0.
    for (const auto& [key, targets] : {std::pair{SDLK_w, "0123"}, {SDLK_s, "5430"}}) {
        Grip grip;
        grip.press(SDLK_ESCAPE);
        grip.press(SDLK_F1);
        std::string chosen;
        auto tellTarget = [&](const std::string& target) {
            std::string id = grip.mine(0);
            grip.change({BattleData::ENTITIES, Op::Modifychild}, [&](Fields& f) {
                f.str(id);
                grip.server.operations(f, {BattleEntityData::SELECTED_TARGET});
                BattleEntityData ship;
                ship.selectedTargetId = target;
                ship.change(BattleEntityData::SELECTED_TARGET, f);
            });
        };
        auto choose = [&] {
            // Ten steps outlast the pause after which a target chosen by key is attacked. Each
            // round thus sends its order before the next key.
            grip.step(10);
            chosen += grip.proxy->take<BattleAttackOrderRequest>()->targetID.back();
        };
        for (int i = 0; i < 3; ++i) {
            // The server's report follows at once, before the order has gone out. It still names
            // no target, and must not throw the choice back to the beginning.
            grip.Hand::press(key);
            tellTarget("");  // the old one
            choose();
        }
        // When the chosen target is lost, the keys go on from the server's next one.
        grip.destroy(grip.foe(chosen.back() - '0'));
        tellTarget(grip.foe(1));
        grip.Hand::press(key);
        choose();
        CHECK(chosen == targets);
        grip.leave();
    }
}

TEST_CASE("siege: the panel of the player's ships appears when his fleet comes to the aid of the base") {
    Fight fight;
    fight.guard->battleServerAddress.clear();
    fight.enter();
    fight.pass(1500);
    CHECK(!fight.sees("SELECT ALL"));
    // No message goes with this change: the client has to notice by itself that the fleet now has
    // the address of the battle.
    fight.guard->battleServerAddress = "battle";
    fight.pass(1500);
    CHECK(fight.sees("SELECT ALL"));
    fight.leave();
}

TEST_CASE("battle keys: slots and groups also work for a fleet that joins a siege, and for lent ships") {
    for (const bool lent : {false, true}) {
        CAPTURE(lent);
        // In both cases the player has no fleet here when the battle begins. In the first it joins
        // afterwards; in the second it stays away, and the keys have to work with the ships in the
        // battle itself.
        Grip grip([=](Fight& fight) {
            fight.guard->battleServerAddress.clear();
            fight.state.isInstancedMission = lent;
        });
        if (!lent) grip.guard->battleServerAddress = "battle";
        grip.press(SDLK_F2);
        CHECK(grip.inHand() == "1");
        grip.press(SDLK_F4, KMOD_LSHIFT);
        grip.press(SDLK_7, KMOD_LCTRL);
        // Group 7 holds ships 1 and 3. There is no group 5, so this digit selects the fifth ship
        // instead, and the 7 after it must bring the stored group back.
        grip.press(SDLK_5);
        CHECK(grip.inHand() == "4");
        grip.press(SDLK_7);
        CHECK(grip.inHand() == "13");
        grip.leave();
    }
}

TEST_CASE("battle: a ship without artwork still gets its shield and the beams of drones") {
    Fight fight;
    auto hull = fight.prototypes().getShipPrototype("SOV_Battleship1");
    // Removed before entering, so the ship is created without artwork. The beam and the shield
    // then can't take places or sizes from it.
    fight.context.get<AssetModel>().removeGameAssetData(hull->asset());
    fight.enter();
    auto drone = fight.shot<DroneAttackData>("DroneBay1", 1);
    fight.change({BattleData::DRONE_ATTACKS, Op::Set}, [&](Fields& f) { drone->fields(f); });
    auto ship = fight.game().getEntity(Fight::foe(1));
    REQUIRE(!ship->get<Detail>()->assetVO);
    auto& attacks = fight.context.get<AttackFactory>();
    CHECK(attacks.createDroneBeam(*fight.game().getEntity(attackId(drone->id)), *ship, "PulseLaser1"));
    // createShield() gets nothing but the ship, so the component has to be on her before the call.
    ship->add(make<Shield>());
    CHECK(fight.context.get<VCFactory>().createShield(*ship));
}

TEST_CASE("simulation: a lent ship's weapon range is shown like that of an own ship") {
    Fight fight;
    // The lent ship is in no fleet, so her guns are known only from the weapons in her battle
    // record. They are the same as those of the player's Battleship in row 1: one laser in the
    // first slot.
    auto laser = make<WeaponData>();
    laser->weaponPrototype = "PulseLaser1";
    laser->slotPrototype = fight.prototypes().getShipPrototype("VUR_Battleship1")->getValue("slots").list()[0].text();
    auto& lent = fight.fighter("lent", "VUR_Battleship1", {1700, 1800}, Fight::ME);
    lent.weapons.records.push_back(laser);
    fight.enter();
    auto& marks = fight.context.get<InteractFactory>();
    auto range = marks.createShipRange(*fight.game().getEntity("lent"));
    auto known = marks.createShipRange(*fight.game().getEntity(Fight::mine(1)));
    CHECK(range->get<Animation>()->width() > 100);
    // Equal guns on equal hulls must lead to the very same picture.
    CHECK(range->get<Animation>()->sprite() == known->get<Animation>()->sprite());
}

TEST_CASE("weapon range: a module that extends it shows in the ship's range, though others have the same guns") {
    Fight fight;
    const Value::List& slots = fight.prototypes().getShipPrototype("VUR_Corvette1")->getValue("slots").list();
    double widths[2];
    // The flag serves as the index too: 0 for the ship with the gun alone, 1 for the one with the
    // extending module. Both have the same hull, gun and place, so the module is the only
    // difference.
    for (bool extends : {false, true}) {
        std::vector<ModuleSlot> modules{{slots[0].text(), "PulseLaser1"}};
        if (extends) modules.push_back({"Corvette1_Tech1", "BackscatterRefractor1"});
        const std::string id = extends ? "far" : "near";
        fight.Captain::ship("VUR_Corvette1", modules).id = id;
        fight.fighter(id, "VUR_Corvette1", {1700, 1800}, Fight::ME);
    }
    // The constructor has already applied its own ships; the two added here need a second call.
    fight.apply();
    fight.enter();
    // The plain ship is asked first. If her picture were kept for the gun alone, the second ship
    // would get it as well and both widths would be equal.
    for (bool extends : {false, true}) {
        auto range =
            fight.context.get<InteractFactory>().createShipRange(*fight.game().getEntity(extends ? "far" : "near"));
        widths[extends] = range->get<Animation>()->width();
    }
    CHECK(widths[true] > widths[false]);
}

TEST_CASE("weapon range: the ranges of all ships together hide less of the battle than that of one with many guns") {
    Grip grip([](Fight& fight) {
        // Fills every slot with Weapon in its name, in place of the single laser from the
        // constructor, so that the large ships have many ranges to draw. It happens before the
        // battle is entered.
        for (int row = 0; row < 6; ++row) {
            ShipVO& ship = *fight.fleets().getShip(Fight::mine(row));
            for (const Value& slot : ship.slots())
                if (slot.text().find("Weapon") != std::string::npos)
                    ship.equipModule(fight.prototypes().getWeaponPrototype("PulseLaser1"), slot.text());
        }
    });
    // Draws two frames with the present selection, then adds up one colour channel over the whole
    // picture.
    auto brightness = [&] {
        grip.step(2);
        const auto picture = stage().picture();
        double sum = 0;
        // Every third pixel in both directions is enough, which is one in nine. The shift binds
        // more tightly than the &, so the second lowest byte of the pixel is taken.
        for (int y = 0; y < picture->height(); y += 3)
            for (int x = 0; x < picture->width(); x += 3) sum += picture->pixel(x, y) >> 8 & 0xFF;
        return sum;
    };
    grip.press(SDLK_ESCAPE);
    const double none = brightness();
    grip.press(SDLK_F1);
    const double dreadnought = brightness();
    grip.press(SDLK_q);
    const double all = brightness();
    CHECK(all > none);
    // The brightness without any selection is subtracted, so only what the ranges add is compared.
    // All six together must add less than the Dreadnought alone, so they can't be drawn as
    // strongly as hers.
    CHECK(all - none < dreadnought - none);
}

TEST_CASE("battle input: groups, selection boxes and orders leave out ships destroyed meanwhile") {
    Grip grip;
    grip.press(SDLK_F1);
    // Shift adds the third ship to the first instead of replacing her.
    grip.press(SDLK_F3, KMOD_LSHIFT);
    CHECK(grip.inHand() == "02");
    grip.press(SDLK_3, KMOD_LCTRL);
    grip.press(SDLK_4);  // there is no group 4: selects the fourth ship
    CHECK(grip.inHand() == "3");
    grip.press(SDLK_3);
    grip.press(SDLK_g);  // selects the next group, which is group 3 again
    CHECK(grip.inHand() == "02");
    // The new group isn't sent at once but with the settings later, so the test waits ten seconds
    // for them.
    grip.pass(10'000);
    CHECK(grip.proxy->take<StarbaseSetClientSettingsRequest>()->settings.find("\"02\"") != std::string::npos);

    const Point first = grip.seen(grip.mine(0)), third = grip.seen(grip.mine(2));
    grip.hold(KMOD_LCTRL);
    grip.button(SDL_MOUSEBUTTONDOWN, {first.x - 60, first.y - 60});
    grip.point({third.x + 60, third.y + 30});
    // The ship in the middle is lost while the box around all three is still being drawn.
    // Releasing the button must then select just the two that are left.
    grip.destroy(grip.mine(1));
    grip.step(2);
    grip.button(SDL_MOUSEBUTTONUP, {third.x + 60, third.y + 30});
    grip.hold(KMOD_NONE);
    CHECK(grip.inHand() == "02");
    grip.press(SDLK_F2);  // the second ship is destroyed: the selection stays
    CHECK(grip.inHand() == "02");

    // An order to the same place isn't sent again, unless the ships have followed a target meanwhile.
    const Point place{640, 300};
    // Clicks and collects the last letters of the ships that were sent there; an empty text means
    // that the click gave no order.
    auto sent = [&] {
        grip.pass(300);
        grip.click(place);
        std::string who;
        while (!grip.proxy->quiet()) who += grip.proxy->take<BattleMoveOrderRequest>()->entityID.back();
        return who;
    };
    CHECK(sent() == "02");
    CHECK(sent().empty());
    grip.click(grip.seen(grip.foe(3)));
    for (int i = 0; i < 2; ++i) CHECK(grip.proxy->take<BattleAttackOrderRequest>()->targetID == grip.foe(3));
    // Target and first ship are both gone now. The place is the same as before the attack, but the
    // remaining ship has followed the target since, so she must be sent there again.
    grip.destroy(grip.foe(3));
    grip.destroy(grip.mine(0));
    CHECK(sent() == "2");

    // If a window opens while the player drags the view, the view stops.
    const SceneModel& scene = grip.context.get<SceneModel>();
    grip.button(SDL_MOUSEBUTTONDOWN, {600, 300});
    grip.point({560, 300});
    // Taken after the first 40 of the drag, when the view has already moved, so the check concerns
    // what happens once the window is open.
    const double before = scene.focus().x;
    grip.open<WarfrontView>();
    for (double x : {558, 300, 200}) grip.point({x, 300});
    CHECK(scene.focus().x == before);
    grip.button(SDL_MOUSEBUTTONUP, {200, 300});
    grip.leave();
}

TEST_CASE("battle keys: only the ships selected at that moment attack the target chosen by key") {
    using Keys = std::vector<int>;
    // Keys that change the selection right after W. Whatever they select, or even if they deselect
    // first, the order must come from ship 0, which was selected when W was pressed.
    for (const Keys& next : {Keys{SDLK_ESCAPE, SDLK_q}, Keys{SDLK_q}, Keys{SDLK_t}, Keys{SDLK_F2}}) {
        CAPTURE(next.front());
        Grip grip;
        grip.press(SDLK_ESCAPE);
        grip.press(SDLK_F1);
        grip.Hand::press(SDLK_w);
        // Pressed without the pause of Grip::press(), so the selection changes before the delayed
        // order is sent.
        for (int key : next) grip.Hand::press(key);
        grip.pass(300);
        grip.step(10);
        const auto attack = grip.proxy->take<BattleAttackOrderRequest>();
        CHECK(attack->entityID == grip.mine(0));
        CHECK(grip.proxy->quiet());
        grip.leave();
    }
}

TEST_CASE("drones: a beam ends with the ship that it was fired at") {
    for (const bool aimsAnew : {false, true}) {
        CAPTURE(aimsAnew);
        Fight fight;
        fight.enter();
        auto shot = fight.shot<DroneAttackData>("DroneBay1", 1);
        shot->isOrbiting = true;
        fight.change({BattleData::DRONE_ATTACKS, Op::Set}, [&](Fields& f) { shot->fields(f); });
        fight.awaitPictures();
        auto drone = fight.game().getEntity(attackId(shot->id))->get<Drone>();
        // Makes the beam last, so that its end in the next step comes from the loss of the target
        // and not from its time running out.
        drone->fireDuration = 100;
        // The drone fires at a moment of its own, so the test looks after each frame and gives up
        // after 300.
        for (int frames = 0; !drone->beam; ++frames) {
            REQUIRE(frames < 300);
            fight.step(1);
        }
        // A copy of the id, because the beam itself should be gone when it is looked for.
        const std::string beam = drone->beam->id;
        fight.game().removeEntity(*fight.game().getEntity(Fight::foe(1)));
        // The drone may already have another target when the old one is lost. The beam was fired
        // at the old one and must end in this case too.
        if (aimsAnew) drone->targetID = Fight::foe(2);
        fight.step(1);
        CHECK(!fight.game().getEntity(beam));
        fight.leave();
    }
}

TEST_CASE("battle input: two fleets of one captain can be selected together, or one by one") {
    Grip grip;
    FleetModel& fleets = grip.fleets();
    auto reserve = make<FleetData>();
    reserve->id = "reserve";
    fleets.importFleetData(*reserve);
    auto second = fleets.getFleet("reserve");
    second->battleServerAddress = "battle";
    // Ships 4 and 5 leave the first fleet and take slots 0 and 1 of the second. The same slot key
    // can therefore mean ship 0 or 4, and 1 or 5.
    for (int slot : {0, 1}) {
        const std::string id = grip.mine(4 + slot);
        fleets.removeShipFromFleet(id);
        fleets.assignShipToFleet(*second, fleets.getShip(id), slot);
    }
    grip.press(SDLK_q);
    // The group is stored while ships of both fleets are selected, so each fleet gets its part: 0
    // to 3 and 4 to 5.
    grip.press(SDLK_7, KMOD_LCTRL);
    grip.press(SDLK_ESCAPE);
    grip.press(SDLK_7);
    CHECK(grip.inHand() == "012345");

    // Keys for slots refer to the fleet whose ships are selected.
    grip.press(SDLK_F2);
    CHECK(grip.inHand() == "1");
    grip.click(grip.seen(grip.mine(4)));
    CHECK(grip.game().getSystem<IBattleInteractSystem>()->fleet() == second);
    // Slot 1 of the second fleet is ship 5; before the click the same key chose ship 1.
    grip.press(SDLK_F2);
    CHECK(grip.inHand() == "5");

    // Each fleet may have a group of its own under the same digit.
    grip.press(SDLK_7, KMOD_LCTRL);
    // Deselecting doesn't change which fleet the keys refer to, so the 7 finds the second fleet's
    // new group.
    grip.press(SDLK_ESCAPE);
    grip.press(SDLK_7);
    CHECK(grip.inHand() == "5");
    // Back to the first fleet, whose part of the old group is untouched by what was stored for the
    // second.
    grip.click(grip.seen(grip.mine(0)));
    grip.press(SDLK_7);
    CHECK(grip.inHand() == "0123");

    // When a fleet has fallen, the keys refer to the other one.
    for (int slot : {0, 1, 2, 3}) grip.destroy(grip.mine(slot));
    grip.press(SDLK_F1);
    // Slot 0 now means ship 4, the first of the fleet that is left, although the last ship clicked
    // belonged to the fallen one.
    CHECK(grip.inHand() == "4");
    grip.leave();
}

TEST_CASE("battle input: ships take orders during the countdown, also while the player writes in the chat") {
    Grip grip;
    grip.press(SDLK_ESCAPE);
    auto countdown = grip.open<BattleStartView>([](auto& view) { view.update(0, 300); });
    const SceneModel& scene = grip.context.get<SceneModel>();
    const double before = scene.zoom();
    const Point clock = countdown->toGlobal(countdown->extent().center());
    // The pointer is over the countdown, yet the wheel must reach the battle beneath it.
    grip.wheel(clock, -1);
    CHECK(scene.zoom() < before);
    // Takes the zoom back, so that the rest of the test works with the view as it was.
    grip.wheel(clock, 1);
    grip.press(SDLK_a, KMOD_LCTRL);
    CHECK(grip.inHand().size() == 6);
    // Clicks once and counts the move requests until none is left: 6 if all ships were sent, 0 if
    // something covered the place.
    auto ordered = [&](Point at) {
        grip.click(at);
        int orders = 0;
        for (; !grip.proxy->quiet(); ++orders) grip.proxy->take<BattleMoveOrderRequest>();
        return orders;
    };
    CHECK(ordered(clock) == 0);  // the countdown hides this place, so a click there gives no order
    CHECK(ordered({640, 200}) == 6);

    grip.open<ChatView>();
    grip.press(SDLK_RETURN);
    grip.press(SDLK_F1);
    CHECK(grip.inHand().size() == 6);  // the chat takes the keys, but no clicks on the battle
    // Another place than the last one, as the ships wouldn't be sent to the same place a second
    // time.
    CHECK(ordered({700, 250}) == 6);

    // The first Escape leaves the chat's input line, the second closes the countdown, the third deselects the ships.
    grip.press(SDLK_RETURN);
    grip.press(SDLK_ESCAPE);
    CHECK(!countdown->closing());
    grip.press(SDLK_ESCAPE);
    CHECK(countdown->closing());
    CHECK(grip.inHand().size() == 6);
    grip.press(SDLK_F1);
    CHECK(grip.inHand() == "0");  // keys work while the countdown slides out
    grip.press(SDLK_ESCAPE);
    CHECK(grip.inHand() == "");
    grip.leave();
}

TEST_CASE("battle input: close ships, keys released early and a closing window select the right ships") {
    Grip grip;
    // Of ships that lie close together, a click selects the one beneath the pointer.
    for (int row = 0; row < 5; ++row) {
        grip.click(grip.seen(grip.mine(row)));
        CHECK(grip.inHand() == std::to_string(row));
        grip.pass(300);
    }

    // The player releases Ctrl before the mouse button, and clicks the right button in between. If the pointer then
    // rests, the ships in the box are selected; if it moves on, it drags the view.
    const Point first = grip.seen(grip.mine(0)), second = grip.seen(grip.mine(1)), end{second.x + 60, second.y + 40};
    // The way is how far the pointer moves on after Ctrl was released: 1 still counts as resting
    // and selects the ships in the box, 20 drags the view and leaves the selection empty.
    for (auto [way, taken] : {std::pair{1.0, "01"}, {20.0, ""}}) {
        grip.press(SDLK_ESCAPE);
        grip.hold(KMOD_LCTRL);
        grip.button(SDL_MOUSEBUTTONDOWN, {first.x - 60, first.y - 60});
        grip.point(end);
        // The right button goes down and up while the left one is held, and must not end the box.
        for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) grip.button(type, end, SDL_BUTTON_RIGHT);
        grip.Hand::press(SDLK_LCTRL, KMOD_LCTRL);
        SDL_SetModState(KMOD_NONE);
        // The window learns from this event that Ctrl is no longer held, so it has to come before
        // the left button is released.
        grip.point({end.x + way, end.y});
        grip.button(SDL_MOUSEBUTTONUP, end);
        CHECK(grip.inHand() == taken);
        // In neither case may the release of the button count as a click on empty space, which
        // would send the ships there.
        CHECK(grip.proxy->quiet());
    }

    // A key that is pressed while a window is open, and released after it has closed, does nothing in the battle.
    auto window = grip.open<WarfrontView>();
    SDL_Event key{};
    key.key.keysym = {SDL_SCANCODE_Q, SDLK_q, 0, 0};
    // The first pass presses Q while the window is open, then closes the window and waits. The
    // second pass releases the key when the battle has the input to itself again. Q would select
    // all ships, so an empty selection shows that the release alone did nothing.
    for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
        key.type = type;
        SDL_PushEvent(&key);
        grip.window.handleInput();
        window->destroy();
        grip.pass(1000);
    }
    CHECK(grip.inHand().empty());
    grip.leave();
}
