/*
 * Plays whole situations on the sector map with server messages built by hand, and checks what the
 * player would then see, hear or send. Patrol supplies the world: its constructor fills two
 * baselines, a test may still alter them, and arrive() initialises the sector and delivers the own
 * baseline before the other one. After that, updates go straight into SectorController, input
 * comes as clicks, drags and keys, and step() lets frames run so that movement can catch up.
 * Requests to the server are read from a Proxy, which has to be connected before the action whose
 * message is expected.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <optional>

#include "Application.h"
#include "controller/SectorController.h"
#include "controller/TravelController.h"
#include "controller/command/TransitionCommands.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/FactionEnum.h"
#include "enum/RemoveReasonEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "event/MissionEvent.h"
#include "event/SectorEvent.h"
#include "event/StateEvent.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Attack.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/Simulation.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/mission/MissionModel.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SceneModel.h"
#include "model/sector/SectorModel.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "presenter/sector/SectorPresenter.h"
#include "presenter/shared/IMiniMapPresenter.h"
#include "service/loading/RequestLoadEvent.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/outgoing/SectorRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/game/Traveller.h"
#include "ui/hud/MiniMapView.h"

namespace {

// A client, and a sector with two fleets of the player and one enemy fleet, "pirate".
struct Patrol : Traveller {
    // The id serves as the current user's id and as the owner of the patrol's fleets, and this
    // match is what makes them the player's own. Other owners, such as "foe", must differ from it.
    static constexpr const char* ME = "7";
    SectorAlwaysVisibleBaselineResponse own;
    const std::shared_ptr<SectorBaselineResponse> near = make<SectorBaselineResponse>();
    // Refers to the object that near owns, so near has to stay declared above it: members are
    // initialised in the order of their declaration.
    SectorBaselineResponse& others = *near;

    // Gives each own fleet two halves that share one id: a record in the player's data, and an
    // entity in the sector's baseline. Nothing of the sector reaches the client here; that is left
    // to arrive(), so tests can still change own and others.
    Patrol() {
        context.events.map<StateEvent, GameCoreCommand>(StateEvent::GAME_SECTOR);
        context.events.map<StateEvent, GameCommand>(StateEvent::GAME_SECTOR);
        currentUser().id = ME;
        own.sector->id = "sector";
        own.sector->prototype = "VUR_Home";
        for (int i = 0; i < 2; ++i) {
            auto& data = fleet("Patrol");
            data.sector = "sector";
            // The fleets stand side by side at (2000, 2000) and (2300, 2000). Many tests below
            // rely on these numbers for clicks and expected views.
            own.entities.push_back(entity(data.id, ME, {2000.0 + i * 300, 2000}));
        }
        // Hands the records to the client once both fleets are in them. A test that adds a fleet
        // or moves the base afterwards has to call this again.
        apply();
        // The pirate's x lies midway between the own fleets, and it stands 250 further down, so a
        // view centred near (2150, 2100) has all three close to its middle.
        others.entities.push_back(entity("pirate", "foe", {2150, 2250}));
    }
    // Changes to own and others must be made before this call, because both baselines are
    // delivered here. The sector has to be initialised first: updates that come before a baseline
    // are ignored, as the test of the sector change shows.
    SectorController& arrive() {
        StateEvent event(StateEvent::GAME_SECTOR_INIT);
        GameCoreCommand{context}.execute(event);
        auto& controller = context.get<SectorController>();
        controller.handleSectorAlwaysVisibleBaselineResponse(own);
        controller.handleSectorBaselineResponse(others);
        return controller;
    }
    // The target travels in the own baseline, so this has to run before arrive(). On the map it is
    // found under its mission key, "aim".
    void addMissionTarget() {
        auto target = make<SectorObjectiveData>();
        target->missionKey = "aim";
        target->asset = "StarbaseSectorVUR";
        target->type = TypeEnum::WAYPOINT_TYPE_ESCORT;
        target->locationX = target->locationY = 2300;
        own.objectives.push_back(target);
    }
    // Puts the mission straight into the model. The place is a parameter because a mission may
    // belong to another sector than the one shown, and calling this again with the same id
    // switches the mission from offered to accepted.
    void receiveMission(const std::string& where, bool accepted) {
        MissionData mission;
        mission.id = "mission";
        mission.missionPrototype = "VUR_Ch1_M2";
        mission.sector = where;
        mission.accepted = accepted;
        context.get<MissionModel>().importMissionData(mission);
    }
    // The update carries nothing but the id, and no reason is set. A test that needs a reason,
    // such as docking, builds its own message.
    void lose(const std::string& id) {
        SectorAlwaysVisibleUpdateResponse update;
        update.removedEntities.push_back(make<RemovedObjectData>());
        update.removedEntities.back()->id = id;
        context.get<SectorController>().handleSectorAlwaysVisibleUpdateResponse(update);
    }
    // Only shifts by the corner of the visible area, without a scale, so it fits a view that isn't
    // zoomed. With the corner at (1510, 1700), the place (2150, 2100) lies at (640, 400) on the
    // stage.
    Point onStage(Point place) {
        const Rectangle& view = context.get<SceneModel>().viewArea();
        return {place.x - view.x, place.y - view.y};
    }
    // The end of the selected fleet's course line, or nothing if no line is shown.
    std::optional<Point> wayShown() {
        constexpr double LENGTH = 100, HEIGHT = 9;  // size of the line's picture
        // No id leads to the line, so it is recognised by the exact size of its picture. Another
        // entity with a picture of 100 by 9 would be taken for it.
        for (const auto& entity : game().allEntities()) {
            const auto* line = entity->get<Animation>();
            const auto& picture = line->sprite();
            // An entity may have no picture at this moment, hence the test for null before its
            // size is read.
            if (!picture || picture->region.width != LENGTH || picture->region.height != HEIGHT) continue;
            const Position& from = *entity->get<Position>();
            // The picture is stretched along its length to reach the destination: a scale of 3
            // makes a line of 300.
            const double length = line->scaleX * LENGTH;
            // From (2000, 2000) to (1900, 2300) the length is about 316.2 and the angle about
            // 108.4 degrees, which gives the steps -100 and 300. Rounding removes the error of
            // sine and cosine, so that callers can compare points with ==.
            return Point{std::round(from.x() + length * std::cos(from.rotation())),
                         std::round(from.y() + length * std::sin(from.rotation()))};
        }
        return {};
    }
    // Builds a fleet by default. Tests that need a base, a depot or a wreck change the type
    // afterwards, before the message is delivered.
    static std::shared_ptr<SectorEntityData> entity(const std::string& id, const char* owner, Point place) {
        auto data = make<SectorEntityData>();
        data->id = id;
        data->ownerId = owner;
        data->type = SectorEntityTypeEnum::FLEET;
        data->locationX = place.x;
        data->locationY = place.y;
        data->currentHealthPct = 1;
        data->shipPrototype = "VUR_Corvette1";
        data->factionPrototype = FactionEnum::VUR;
        return data;
    }
};

}  // namespace

TEST_CASE("sector: the battle's music also ends in the empire's sectors, which have none of their own") {
    Patrol patrol;
    auto& sounds = patrol.context.get<SoundController>();
    sounds.playSound(AudioEnum::AFX_BG_BATTLE_MUSIC);
    // Makes sure that the music was there at all; otherwise the check at the end would also pass
    // if it had never started.
    CHECK(sounds.getSoundItem(AudioEnum::AFX_BG_BATTLE_MUSIC));
    // The baseline tells the client which kind of sector it enters, so the prototype has to change
    // before arrive().
    patrol.own.sector->prototype = "CAS_Heart";
    patrol.arrive();
    CHECK(!sounds.getSoundItem(AudioEnum::AFX_BG_BATTLE_MUSIC));
}

TEST_CASE("sector: repeated and contradictory updates leave one entity each, and leaving removes all") {
    Patrol patrol;
    StateEvent event(StateEvent::GAME_SECTOR_INIT);
    // The steps of arrive() are done one by one here, because the second baseline gets more
    // entities and the focus is set before it is delivered.
    GameCoreCommand{patrol.context}.execute(event);
    auto& controller = patrol.context.get<SectorController>();
    controller.handleSectorAlwaysVisibleBaselineResponse(patrol.own);

    auto base = Patrol::entity("base", "foe", {2300, 2100});
    base->type = SectorEntityTypeEnum::BASE;
    base->factionPrototype = FactionEnum::ZIRIRAZA;
    patrol.others.entities.push_back(base);
    // Not a number and a huge number as coordinates: such an entity must disturb neither the
    // others nor the later removal of everything.
    patrol.others.entities.push_back(Patrol::entity("nowhere", "foe", {std::nan(""), 1e300}));
    // The baseline now holds "pirate" twice, at different places. Both entries have the same id
    // and must end up as a single entity.
    patrol.others.entities.push_back(Patrol::entity("pirate", "foe", {0, 0}));
    patrol.context.get<SectorModel>().setFocusFleetID("base");  // the id of a base, not of a fleet
    controller.handleSectorBaselineResponse(patrol.others);
    // Brings the base into view before its picture is awaited, since the label read next is
    // compared with the one after the update.
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(2150, 2100);
    patrol.awaitPictures();
    const std::string look = patrol.game().getEntity("base")->get<Animation>()->label();
    CHECK(look == "ROZ_StarbaseSectorVUR1");

    // Counted after the first delivery, duplicates included. Delivering the same baseline again
    // must therefore not change the number.
    const std::size_t count = patrol.game().allEntities().size();
    controller.handleSectorBaselineResponse(patrol.others);
    patrol.step(3);
    CHECK(patrol.game().allEntities().size() == count);

    // The update removes every entity, also the sky and the names, which only the client knows. It adds a mission's
    // objective with the picture of a base.
    SectorAlwaysVisibleUpdateResponse update;
    // The loop only collects ids. The entities are removed later, when the controller gets the
    // update, so the container isn't changed while it is walked through.
    for (const auto& entity : patrol.game().allEntities()) {
        update.removedEntities.push_back(make<RemovedObjectData>());
        update.removedEntities.back()->id = entity->id;
    }
    auto aim = make<SectorObjectiveData>();
    aim->missionKey = "aim";
    aim->asset = "StarbaseSectorVUR";
    update.objectives.push_back(aim);
    // The same message removes "base" and updates it, adds "aim" and updates it, and updates
    // "nobody", which doesn't exist. An update for an unknown id has to pass without effect.
    for (const char* id : {"base", "aim", "nobody"}) {
        update.entityUpdates.push_back(make<SectorEntityUpdateData>());
        update.entityUpdates.back()->id = id;
    }
    // Fetched before the update, because the base may no longer be found by its id afterwards,
    // while its look still has to be checked.
    auto entity = patrol.game().getEntity("base");
    controller.handleSectorAlwaysVisibleUpdateResponse(update);
    CHECK(entity->get<Animation>()->label() == look);
    patrol.step(3);
    // Moves the view far from the place of the base and lets frames run, so that anything left
    // over from the removed entities would be touched before the sector is left.
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(7000, 7000);
    patrol.step(3);
    patrol.leave(StateEvent::GAME_SECTOR_CLEANUP);
    CHECK(patrol.game().allEntities().empty());
}

TEST_CASE("sector change: the old sector's updates are ignored, the new one's kept") {
    Patrol patrol;
    auto& controller = patrol.context.get<SectorController>();
    StateEvent event(StateEvent::GAME_SECTOR_INIT);
    GameCoreCommand{patrol.context}.execute(event);
    // The command was run directly above. Dispatching the event as well reaches whatever listens
    // for it, so the sector change is complete before the first update comes.
    patrol.context.events.dispatch(event);
    // Sends an update with one new fleet and tells whether it got onto the map. Each call uses an
    // id of its own, so an entity from an earlier call can't make a later one succeed.
    auto isSeen = [&](const char* id) {
        SectorUpdateResponse update;
        update.entities.push_back(Patrol::entity(id, "foe", {2300, 2100}));
        controller.handleSectorUpdateResponse(update);
        return patrol.game().getEntity(id) != nullptr;
    };
    // No baseline of the new sector has come yet, so this update can only belong to the old one.
    CHECK_FALSE(isSeen("past"));
    controller.handleSectorAlwaysVisibleBaselineResponse(patrol.own);
    // The own baseline alone is enough to open the sector for updates; the fleet must not have to
    // wait for the second baseline.
    CHECK(isSeen("early"));
    controller.handleSectorBaselineResponse(patrol.others);
    CHECK(isSeen("late"));
}

TEST_CASE("guest account: it may attack fleets, also the defenders of a base, but no captain's base") {
    Patrol patrol;
    // With this record the owner "foe" is a known player, and both the pirate and the base belong
    // to him.
    auto captain = make<PlayerVO>();
    captain->id = "foe";
    patrol.own.players.push_back(captain);
    patrol.others.entities.push_back(Patrol::entity("home", "foe", {2300, 2100}));
    patrol.others.entities.back()->type = SectorEntityTypeEnum::BASE;
    patrol.arrive();
    Proxy proxy;
    proxy.connect(patrol.context);
    auto pirate = patrol.game().getEntity("pirate"), home = patrol.game().getEntity("home");
    SectorUpdateResponse siege;
    siege.battles.push_back(make<SectorBattleData>());
    siege.battles.back()->id = "siege";
    // The pirate fights in the battle around the base, so it counts as one of the base's
    // defenders. An attack on it must still be possible for a guest, while one on the base is
    // refused.
    siege.battles.back()->participantFleets = {"pirate"};
    siege.battles.back()->participantBase = "home";
    patrol.context.get<SectorController>().handleSectorUpdateResponse(siege);
    patrol.game().getSystem<ISectorInteractSystem>()->selectEntity(patrol.game().getEntity(patrol.own.entities[0]->id));
    auto presenter = patrol.context.presenter<ISectorPresenter>();
    presenter->highfive();
    // The network is a global setting, so the old value is kept and put back below. CHECK doesn't
    // end a test when it fails, so a failed check in between doesn't skip the restoring.
    const auto before = std::exchange(application->NETWORK, Application::NETWORK_GUEST);
    presenter->attackEntity(*home);
    // A refused attack must send no message at all. This is checked before the permitted attack,
    // whose request would otherwise be in the way.
    CHECK(proxy.quiet());
    presenter->attackEntity(*pirate);
    CHECK(proxy.take<SectorOrderRequest>()->targetId == "pirate");
    application->NETWORK = before;
    presenter->shun();
}

TEST_CASE("sector menu: its order goes to the fleet and target it was opened for, or is dropped if one is gone") {
    // NOTHING has to stay first: its value 0 makes "if (gone)" false below.
    enum End { NOTHING, FLEET, TARGET };
    // Three kinds of target and three endings give nine runs. Each builds a Patrol of its own, so
    // that no menu or selection carries over.
    for (auto [type, choice] : {std::pair{SectorEntityTypeEnum::FLEET, "ATTACK"},
                                {SectorEntityTypeEnum::BASE, "ATTACK"},  // the player's protection ends
                                {SectorEntityTypeEnum::DERELICT, "LOAD CARGO"}})
        for (End gone : {NOTHING, FLEET, TARGET}) {
            CAPTURE(type);
            CAPTURE(gone);
            Patrol patrol;
            auto captain = make<PlayerVO>();
            captain->id = "foe";
            captain->xp = currentUser().xp;
            patrol.own.players.push_back(captain);
            patrol.others.entities.push_back(Patrol::entity("target", "foe", {2300, 2250}));
            patrol.others.entities.back()->type = type;
            patrol.others.entities.back()->factionPrototype = FactionEnum::ZIRIRAZA;
            patrol.arrive();
            Proxy proxy;
            proxy.connect(patrol.context);
            auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
            const std::string first = patrol.own.entities[0]->id;
            patrol.fleets().getFleet(first)->setCurrentHealth(1);
            hand.selectEntity(patrol.game().getEntity(first));
            // The menu is opened for the first fleet, which is selected at this moment. The fleet
            // is passed along explicitly, and this pair of fleet and target is what the later
            // order has to name.
            patrol.context.presenter<ISectorPresenter>()->onInteractionWithSectorEntity(
                600, 400, *patrol.game().getEntity("target"), hand.selected().get());
            patrol.pass(100);
            // For a base the choice has to be clicked twice. This first click leads to the
            // question about the player's protection, so the fleet or the target vanishes while
            // that question is open, and the second click below answers it.
            if (type == SectorEntityTypeEnum::BASE) {
                patrol.click(choice);
                patrol.pass(600);
            }
            // Drops what was sent while the menu was opened, so that next() can find only an order
            // that results from the last click.
            proxy.network.sockets[0]->sent.clear();
            if (gone) patrol.lose(gone == FLEET ? first : "target");
            // Selects the other fleet while the menu is still open. An order that simply took the
            // current selection would now name the wrong fleet, and the check of entityId would
            // fail.
            hand.selectEntity(patrol.game().getEntity(patrol.own.entities[1]->id));
            patrol.click(choice);
            auto order = proxy.next<SectorOrderRequest>();
            // An order has to come if both fleet and target are still there, and none if either
            // has gone.
            CHECK(bool(order) == (gone == NOTHING));
            // Without an order there is nothing to look into, so the checks that dereference it
            // are skipped and the next run starts.
            if (!order) continue;
            CHECK(order->entityId == first);
            CHECK(order->targetId == "target");
        }
}

TEST_CASE("JOIN BATTLE: the button disappears with the fleet that fights, though no other one is left") {
    Patrol patrol;
    // Takes the second fleet off the map only; its record stays with the player. When the first
    // one is lost, no other own fleet is left there to be selected in its place.
    patrol.own.entities.pop_back();
    patrol.arrive();
    // The reference stays valid through the loss below, because lose() changes the client's world
    // but not the baseline kept in Patrol.
    const std::string& id = patrol.own.entities[0]->id;
    patrol.game().getSystem<ISectorInteractSystem>()->selectEntity(patrol.game().getEntity(id));
    patrol.fleets().getFleet(id)->inBattle = true;
    patrol.fleets().updateFleet();
    patrol.pass(300);
    CHECK(patrol.sees("JOIN BATTLE"));
    patrol.lose(id);
    CHECK(!patrol.sees("JOIN BATTLE"));
}

TEST_CASE("docked fleet: its record leaves the sector, though the sector's news come later than the base's") {
    Patrol patrol;
    const std::string& id = patrol.own.entities[0]->id;
    // The base's news come first: the record already says that the fleet is in no sector. The
    // baseline that arrive() delivers still shows it on the map.
    patrol.fleets().getFleet(id)->setSector("");
    SectorController& controller = patrol.arrive();
    SectorAlwaysVisibleUpdateResponse update;
    update.removedEntities.push_back(make<RemovedObjectData>());
    update.removedEntities.back()->id = id;
    // The reason distinguishes docking from other removals. Neither the late baseline nor this
    // removal may leave the sector's id in the record.
    update.removedEntities.back()->reason = RemoveReasonEnum::Docked;
    controller.handleSectorAlwaysVisibleUpdateResponse(update);
    CHECK(patrol.fleets().getFleet(id)->sector() == "");
}

TEST_CASE("sector battle: updates keep its one marker, and mark the fleets that take part") {
    Patrol patrol;
    auto& controller = patrol.arrive();
    const std::string own = patrol.own.entities[0]->id;
    auto shown = [&](const std::string& fleet) { return patrol.game().getEntity(fleet)->get<Attack>(); };
    std::size_t count = 0;
    // The own fleet is first outside the battle, then joins it, then has left it again, while the
    // battle's id stays the same. This covers marking a fleet and also taking the mark off.
    for (bool joined : {false, true, false}) {
        SectorUpdateResponse update;
        update.battles.push_back(make<SectorBattleData>());
        SectorBattleData& battle = *update.battles.back();
        battle.id = battle.serverIdentifier = "b1";
        battle.participantFleets = {"pirate"};
        if (joined) battle.participantFleets.push_back(own);
        // The battle can be joined only while the own fleet isn't in it, so this flag changes with
        // every update, and the pirate's component has to follow it.
        battle.joinable = !joined;
        controller.handleSectorUpdateResponse(update);
        // Taken after the first update, when the battle's marker is already on the map, with 0
        // meaning not yet counted. If a later update added a second marker, the number at the end
        // would be higher.
        if (!count) count = patrol.game().allEntities().size();
        CHECK(shown("pirate")->battle->joinable == battle.joinable);
        CHECK(shown(own)->inBattle == joined);
    }
    CHECK(patrol.game().allEntities().size() == count);
    SectorUpdateResponse end;
    end.removedBattles.push_back(make<RemovedObjectData>());
    // The end of the battle names only its id, without the participants, so the client itself has
    // to know whose marks to take off.
    end.removedBattles.back()->id = "b1";
    controller.handleSectorUpdateResponse(end);
    CHECK_FALSE(shown("pirate")->inBattle);
}

TEST_CASE("cargo: loading it plays a sound, also if the fleet's record has the new amount already") {
    struct Ear : Object {
        // The comparison gives 0 or 1, so only requests for the cargo sound are counted; others
        // leave the sum as it is.
        void hear(RequestLoadEvent& event) { cargo += event.url == AudioEnum::AFX_GLOBAL_CARGO_COLLECT; }
        int cargo = 0;
    };
    Patrol patrol;
    auto ear = make<Ear>();
    patrol.context.events.add<RequestLoadEvent>(RequestLoadEvent::REQUEST, on<&Ear::hear>(ear.get()));
    SectorController& controller = patrol.arrive();
    SectorAlwaysVisibleUpdateResponse update;
    auto loaded = make<SectorEntityUpdateData>();
    loaded->id = patrol.own.entities[0]->id;
    loaded->cargo = 500;
    update.entityUpdates.push_back(loaded);
    // The record is set to 500 before the update comes. Comparing the update with the record would
    // show no difference, so the sound has to depend on the cargo of the fleet on the map.
    patrol.context.get<FleetModel>().getFleet(loaded->id)->currentCargo = 500;
    controller.handleSectorAlwaysVisibleUpdateResponse(update);
    CHECK(ear->cargo == 1);

    // The next update corrects an outdated record, though nothing was loaded.
    patrol.context.get<FleetModel>().getFleet(loaded->id)->currentCargo = 100;
    controller.handleSectorAlwaysVisibleUpdateResponse(update);
    // The record has to be set right even though the map's fleet already holds 500, and the count
    // below shows that this correction stays silent.
    CHECK(patrol.context.get<FleetModel>().getFleet(loaded->id)->currentCargo == 500);
    CHECK(ear->cargo == 1);
}

TEST_CASE("own fleet: its record takes the cargo of the fleet that appears on the map") {
    Patrol patrol;
    const std::string& id = patrol.own.entities[0]->id;
    patrol.own.entities[0]->cargo = 450;  // loaded while the player was elsewhere
    // Delivers the baseline with the 450. The record was handed to the client earlier, in the
    // constructor, before this amount was set.
    patrol.arrive();
    CHECK(patrol.fleets().getFleet(id)->currentCargo == 450);
}

TEST_CASE("sector: fleets under way appear at their current place, whichever baseline comes first") {
    Patrol patrol;
    auto& controller = patrol.context.get<SectorController>();
    // Gives a fleet an order to fly 4000 to the right between ticks 1000 and 1100. It covers 40
    // per tick, so the part of the way done can be read off the clock: half at 1050, six tenths at
    // 1060.
    auto send = [](SectorEntityData& fleet, auto& message) {
        auto order = make<SectorOrderData>();
        order->entityId = fleet.id;
        order->orderType = OrderEnum::MOVE;
        order->targetLocationX = fleet.locationX + 4000;
        order->targetLocationY = fleet.locationY;
        order->issuedTick = 1000;
        order->finishTick = 1100;
        message.orders.push_back(order);
    };
    SectorEntityData &mine = *patrol.own.entities[0], &pirate = *patrol.others.entities[0];
    send(mine, patrol.own);
    send(pirate, patrol.others);
    auto tellOfOwn = [&] { controller.handleSectorAlwaysVisibleBaselineResponse(patrol.own); };
    auto tellOfOthers = [&](int tick) {
        // The clock is set just before the baseline of the others arrives. The own baseline goes
        // out without touching the clock, so the own fleet has to cope with whatever time is
        // there.
        simulation->SIMULATED_TICK = tick;
        controller.handleSectorBaselineResponse(patrol.others);
    };
    // Measures both fleets against their own starting points. At half the way the own fleet is at
    // x = 4000 and the pirate at 4150.
    auto areAt = [&](double share) {
        patrol.step(1);
        for (const SectorEntityData* fleet : {&mine, &pirate}) {
            const double way = patrol.game().getEntity(fleet->id)->get<Position>()->x() - fleet->locationX;
            // For a share near 0.5 the tolerance is about 0.03, or 120 units. That allows for the
            // frame that was just run, but still tells 0.5 from 0.6.
            CHECK(way / 4000 == doctest::Approx(share).epsilon(0.02));
        }
    };
    // Tick 5 lies before the orders were issued and 2,000,000 long after they end. A fleet placed
    // by the old clock would stand at its start or at its destination, and both differ clearly
    // from the expected shares.
    for (int lastSector : {5, 2'000'000})  // tick at which the old sector's clock stopped
        for (bool ownFirst : {true, false}) {
            CAPTURE(lastSector);
            CAPTURE(ownFirst);
            StateEvent event(StateEvent::GAME_SECTOR_INIT);
            GameCoreCommand{patrol.context}.execute(event);
            patrol.context.events.dispatch(event);
            patrol.context.get<SectorModel>().setFocusFleetID(mine.id);
            simulation->SIMULATED_TICK = lastSector;
            if (ownFirst) tellOfOwn();
            // Frames run while the clock still shows the old sector's time. A fleet that is
            // already known must recover from this when the right time comes.
            patrol.step(3);
            tellOfOthers(1050);
            const double focus = patrol.context.get<SceneModel>().focus().x;
            // The view is at the focused fleet as soon as the clock is right, at 2000 + 2000 =
            // 4000. In the other order of baselines that fleet isn't known yet, so there is
            // nothing to check.
            if (ownFirst) CHECK(focus == doctest::Approx(mine.locationX + 2000).epsilon(0.02));
            if (!ownFirst) tellOfOwn();
            areAt(0.5);
            tellOfOthers(1060);  // a second baseline, which sets the clock
            areAt(0.6);
            // Repeats the own baseline without a new time. The fleets must stay where they are and
            // not start their way again.
            tellOfOwn();
            areAt(0.6);
            // Leaves the sector so that the next combination begins with an empty map.
            patrol.leave(StateEvent::GAME_SECTOR_CLEANUP);
        }
}

TEST_CASE("sector view: it jumps to a requested place despite an earlier drag, glide or flying fleet") {
    Patrol patrol;
    patrol.baseline.bases[0]->sector->id = "sector";
    patrol.baseline.bases[0]->sectorLocationX = patrol.baseline.bases[0]->sectorLocationY = 5000;
    patrol.apply();
    patrol.arrive();
    patrol.step(3);
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    const auto flying = patrol.game().getEntity(patrol.own.entities[0]->id);
    auto& map = *patrol.context.presenter<IMiniMapPresenter>();
    const Point middle{640, 400}, away{500, 330};
    // Things that could pull the view away again after it has jumped. The last one has no
    // function, because it happens during a drag and not before the question; the loop below
    // handles it separately.
    const std::pair<std::string, std::function<void()>> movers[] = {
        {"a throw", [&] { patrol.drag(middle, away); }},
        {"a glide", [&] { hand.moveToLocation(7000, 7000); }},
        {"a fleet under way", [&] { hand.selectEntity(flying); }},
        {"a hand that holds the world", {}}};
    // Each entry holds a way to ask for a place and the place where the view has to end. The key
    // leads to the second own fleet, which stands at (2300, 2000).
    const std::tuple<std::string, std::function<void()>, Point> questions[] = {
        {"find the base", [&] { map.findBase(); }, {5000, 5000}},
        {"the next fleet", [&] { patrol.press(SDLK_d); }, {2300, 2000}},
        {"a bookmark", [&] { patrol.context.get<TravelController>().gotoCoords(6000, 3000, "sector"); }, {6000, 3000}}};
    for (const auto& [mover, move] : movers)
        for (const auto& [question, ask, place] : questions) {
            CAPTURE(mover);
            CAPTURE(question);
            // The fleet is sent off anew in each run, so that a view which still followed it would
            // drift away from the expected place.
            flying->get<Move>()->setPointToPoint(9000, 2000, simulation->SIMULATED_TICK, 9000);
            // Selecting the first fleet makes the second one the next for the key, whatever the
            // previous run left selected.
            hand.selectInPlace(flying);
            // The start is far from all three expected places, so a request that does nothing
            // can't pass.
            hand.jumpToLocation(3000, 3000);
            patrol.step(2);
            if (move) {
                move();
                patrol.step(3);
                ask();
            } else {
                // The question is asked in the middle of the drag. The pointer then moves once
                // more, which must no longer pull the world along, although the button is still
                // held.
                patrol.drag(middle, away, [&, ask = ask] {
                    ask();
                    patrol.point(middle);
                });
            }
            // Long enough for a leftover glide, throw or followed fleet to show itself. The checks
            // below use doctest's small default tolerance, less than 0.1 at these coordinates.
            patrol.step(60);
            const Point seen = patrol.context.get<SceneModel>().focus();
            CHECK(seen.x == doctest::Approx(place.x));
            CHECK(seen.y == doctest::Approx(place.y));
        }
}

TEST_CASE("sector view: it follows the fleet for which the sector was opened, until the player drags") {
    Patrol patrol;
    const std::string& id = patrol.own.entities[0]->id;
    patrol.own.orders.push_back(make<SectorOrderData>());
    SectorOrderData& order = *patrol.own.orders.back();
    // The order sends the fleet diagonally from (2000, 2000) towards (8000, 8000). It is part of
    // the baseline, so the fleet is already flying when the sector opens.
    order.entityId = id;
    order.orderType = OrderEnum::MOVE;
    order.targetLocationX = order.targetLocationY = 8000;
    order.finishTick = 400;
    // Set before arrive(), as it is when a sector is opened for a certain fleet. The test itself
    // selects nothing.
    patrol.context.get<SectorModel>().setFocusFleetID(id);
    patrol.arrive();
    auto lag = [&] {
        return distance(patrol.context.get<SceneModel>().focus(),
                        patrol.game().getEntity(id)->get<Position>()->point());
    };
    // Checked several times along the way, because a view that had only jumped to the fleet once
    // would pass a single early check.
    for (int second = 0; second < 3; ++second) {
        patrol.step(30);
        CHECK(lag() < 20);  // the view may be one frame behind the fleet
    }
    patrol.drag({640, 400}, {600, 400});
    patrol.step(90);
    // The drag itself moves the pointer by only 40. A distance above 400 can therefore only come
    // from the fleet flying on without the view.
    CHECK(lag() > 400);
}

TEST_CASE("course line: it shows the selected fleet's destination, also before the server's answer") {
    Patrol patrol;
    patrol.arrive();
    patrol.step(3);
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    auto& controller = patrol.context.get<SectorController>();
    hand.jumpToLocation(2150, 2100);
    const std::string first = patrol.own.entities[0]->id;
    const Point there{1900, 2300}, elsewhere{1800, 1900};
    // Orders the first fleet to a place as the player would, by selecting it and clicking. The
    // line is checked right after the click, with no frame and no answer in between. The place
    // must be in view, and the view not zoomed.
    auto sendTo = [&](Point place) {
        hand.selectInPlace(patrol.game().getEntity(first));
        patrol.click(patrol.onStage(place));
        CHECK(patrol.wayShown() == place);
    };
    // Plays the server's confirmation of an order for any fleet. It starts now and takes 1000
    // ticks, so the fleet is still under way during the checks that follow.
    auto answer = [&](const std::string& id, Point place) {
        SectorAlwaysVisibleUpdateResponse update;
        update.orders.push_back(make<SectorOrderData>());
        SectorOrderData& order = *update.orders.back();
        order.entityId = id;
        order.orderType = OrderEnum::MOVE;
        order.targetLocationX = place.x;
        order.targetLocationY = place.y;
        order.issuedTick = simulation->SIMULATED_TICK;
        order.finishTick = order.issuedTick + 1000;
        controller.handleSectorAlwaysVisibleUpdateResponse(update);
        patrol.step(1);
    };
    constexpr int LONG = 100;  // frames without an answer
    // doctest runs the whole test case anew for each SUBCASE, so each one starts with this order
    // given and not yet answered.
    sendTo(there);

    SUBCASE("any fleet gets an order: the mark at the destination stays the same, and follows its own fleet's") {
        auto mark = [&] {
            for (const auto& entity : patrol.game().allEntities())
                if (entity->get<Animation>()->label() == "Destinationicon") return entity;
            return std::shared_ptr<Entity>();
        };
        const auto before = mark();
        REQUIRE(before);
        // Another fleet's order must not draw the mark to itself. The next answer, for the
        // selected fleet, has to move it.
        answer("pirate", {5000, 5000});
        answer(first, elsewhere);
        // Compares the entities themselves, not their places: the mark has to be moved, not
        // removed and made anew.
        CHECK(mark() == before);
        CHECK(before->get<Position>()->point() == elsewhere);
    }
    SUBCASE("another fleet is selected, then the first one again") {
        hand.selectInPlace(patrol.game().getEntity(patrol.own.entities[1]->id));
        CHECK(!patrol.wayShown());
        // News of a foreign fleet must not bring up a line for the selected fleet, which has no
        // order.
        answer("pirate", {5000, 5000});
        CHECK(!patrol.wayShown());
        hand.selectInPlace(patrol.game().getEntity(first));
        // The order is still unanswered, yet its destination has to be remembered with the fleet
        // while another one is selected.
        CHECK(patrol.wayShown() == there);
    }
    SUBCASE("the server doesn't answer") {
        patrol.step(LONG);
        // A destination that the server never confirms is shown only for a limited time.
        CHECK(!patrol.wayShown());
    }
    SUBCASE("the server answers, but not to the next order") {
        // The first order is confirmed and the second isn't. The line shows the new destination at
        // once, but falls back to the confirmed one when no answer comes, since that is where the
        // fleet really flies.
        answer(first, there);
        sendTo(elsewhere);
        patrol.step(2);
        CHECK(patrol.wayShown() == elsewhere);
        patrol.step(LONG);
        CHECK(patrol.wayShown() == there);
    }
    SUBCASE("the fleet is attacked") {
        // Only the record says that the fleet fights. One frame has to be enough for the line to
        // disappear.
        patrol.fleets().getFleet(first)->inBattle = true;
        patrol.step(1);
        CHECK(!patrol.wayShown());
    }
    SUBCASE("the fleet docks, and is launched again") {
        patrol.lose(first);
        CHECK(!patrol.wayShown());
        SectorAlwaysVisibleUpdateResponse update;
        // The fleet returns under the same id and has to be selected again, which the REQUIRE
        // below ensures. Otherwise a missing line would prove nothing.
        update.entities.push_back(patrol.own.entities[0]);
        controller.handleSectorAlwaysVisibleUpdateResponse(update);
        REQUIRE(hand.selected());
        // Another fleet's order is a typical moment at which the old course could reappear. What
        // the fleet was told before it docked must be forgotten.
        answer("pirate", {5000, 5000});
        CHECK(!patrol.wayShown());
    }
}

TEST_CASE("mini-map: each click moves the view, also a quick second one, unless the first hit a window") {
    Patrol patrol;
    patrol.arrive();
    patrol.pass(600);
    auto& scene = patrol.context.get<SceneModel>();
    const Point begin{5000, 5000};
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(begin.x, begin.y);
    // (84, 106) is the middle of the mini-map in the view's own coordinates, so this point lies 30
    // to the right of it.
    const Point beside = ViewController::instance().getView<MiniMapView>()->toGlobal({84 + 30, 106});
    patrol.click(beside);
    // How far the view moves for a click 30 beside the middle. Taking it as the unit keeps the
    // later checks free of the map's scale.
    const double way = scene.focus().x - begin.x;
    CHECK(way > 300);
    patrol.clickTwice(beside);
    // One single click and two quick ones make three equal steps. If the second quick click were
    // swallowed, the sum would be 2 * way.
    CHECK(scene.focus().x - begin.x == doctest::Approx(3 * way));

    auto cross = stage().addChild(make<Container>());  // close button of a window above the map
    cross->name = "CLOSE";
    cross->handCursor = true;
    // Clicks hit the container itself and not something inside it, so it acts as one button.
    cross->mouseChildren = false;
    cross->drawing().fill(0).rectangle(beside.x - 10, beside.y - 10, 20, 20);
    // The button goes away between the two clicks, as a window does when it is closed. The second
    // click then falls on the map beneath, but still belongs to the window, so the view has to
    // stay where it was.
    patrol.clickTwice(
        beside, [&] { cross->removeFromParent(); }, 600);
    CHECK(scene.focus().x - begin.x == doctest::Approx(3 * way));
}

TEST_CASE("mini-map: a fleet gets its colour when its owner's record comes after it") {
    Patrol patrol;
    patrol.arrive();
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(2150, 2250);  // where the enemy fleet is
    patrol.pass(600);
    auto color = [&] {
        patrol.pass(300);
        // The view is centred on the pirate, so the pirate is shown in the middle of the mini-map,
        // and this is the pixel to look at.
        const Point middle = ViewController::instance().getView<MiniMapView>()->toGlobal({84, 106});
        // The shift drops the lowest byte of the pixel, so that only the upper ones are compared.
        return stage().picture()->pixel(int(middle.x), int(middle.y)) >> 8;
    };
    const auto before = color();
    SectorAlwaysVisibleUpdateResponse update;
    auto captain = make<PlayerVO>();
    captain->id = "foe";
    // The baselines contain no record for "foe", so until this update the client can't know the
    // owner's faction. The fleet is already drawn by then and has to be coloured again.
    captain->faction = FactionEnum::ZIRIRAZA;
    update.players.push_back(captain);
    patrol.context.get<SectorController>().handleSectorAlwaysVisibleUpdateResponse(update);
    CHECK(color() != before);
}

TEST_CASE("training: moveToFleet shows the first fleet, or its last known place") {
    Patrol patrol;
    patrol.arrive();
    patrol.step(3);
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    // Selects the second fleet first, so that the check can't pass merely because the first one
    // was selected already.
    hand.selectEntity(patrol.game().getEntity(patrol.own.entities[1]->id));
    patrol.teach("moveToFleet");
    CHECK(hand.selected()->id == patrol.own.entities[0]->id);
    // Takes the own fleets off the map but keeps their records. With no entity to show, the place
    // in the record is the only one left.
    for (auto& entity : patrol.own.entities) patrol.game().removeEntity(*patrol.game().getEntity(entity->id));
    // All records get the same x, so it doesn't matter here which of them is used.
    for (auto& fleet : patrol.fleets().fleets()) fleet->sectorLocationX = 6000;
    patrol.teach("moveToFleet");
    CHECK(patrol.context.get<SceneModel>().focus().x == doctest::Approx(6000));
}

TEST_CASE("launch: the view moves to the base, and the fleet is selected when it appears") {
    Patrol patrol;
    // This fleet has a record but no entity in either baseline: it is still in the base.
    const std::string id = patrol.fleet("Reserve").id;
    patrol.baseline.bases[0]->sector->id = "sector";
    patrol.baseline.bases[0]->sectorLocationX = patrol.baseline.bases[0]->sectorLocationY = 5000;
    patrol.apply();
    auto& controller = patrol.arrive();
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    // Another fleet is selected at first, so the last check shows that the selection really
    // changes to the launched one.
    hand.selectEntity(patrol.game().getEntity(patrol.own.entities[0]->id));
    patrol.step(3);

    patrol.context.get<TravelController>().gotoFleet(*patrol.fleets().getFleet(id));
    patrol.step(60);
    // The fleet isn't on the map yet, so the view goes to the base instead. The tolerance is about
    // 100 units.
    CHECK(patrol.context.get<SceneModel>().viewArea().center().x == doctest::Approx(5000).epsilon(0.02));
    SectorAlwaysVisibleUpdateResponse update;
    // The fleet comes out beside the base, not exactly at its place. It is recognised by its id,
    // not by where it appears.
    update.entities.push_back(Patrol::entity(id, Patrol::ME, {5250, 5000}));
    controller.handleSectorAlwaysVisibleUpdateResponse(update);
    patrol.step(1);
    CHECK(hand.selected()->id == id);
}

TEST_CASE("go to mission: leads to the chosen fleet in the mission's sector, while another sector is shown") {
    struct Ear : Object {
        // Notes for which fleet the change of sector was requested. No command is mapped to this
        // event here, so the test sees the request without a new sector being opened.
        void hear(SectorEvent& event) { fleet = event.focusFleetID; }
        std::string fleet;
    };
    Patrol patrol;
    FleetData& there = patrol.fleet("There");
    there.sector = "there";
    patrol.apply();
    patrol.arrive();
    patrol.step(3);
    patrol.receiveMission("there", true);
    // The fleet chosen here is the one in the mission's sector, while the player's other fleets
    // are in the sector on display.
    patrol.context.get<SectorModel>().setFocusFleetID(there.id);
    auto ear = make<Ear>();
    patrol.context.events.add<SectorEvent>(SectorEvent::CHANGE_SECTOR, on<&Ear::hear>(ear.get()));
    // An empty text means that there is nothing to tell the player. The result of the call is the
    // event, checked next.
    CHECK(patrol.context.get<TravelController>().moveToMissionTarget().empty());
    CHECK(ear->fleet == there.id);
}

TEST_CASE("go to mission: without a fleet in its sector, shows the target and says that it takes one") {
    Patrol patrol;
    patrol.addMissionTarget();
    patrol.arrive();
    patrol.step(3);
    patrol.receiveMission("sector", true);
    auto& travel = patrol.context.get<TravelController>();
    // Two own fleets are in the sector, so the target can be shown without a message.
    CHECK(travel.moveToMissionTarget().empty());
    // Changes only the records; the fleets stay visible on the map. So it is the record that
    // decides whether a fleet is there for the mission.
    for (auto& fleet : patrol.fleets().fleets()) fleet->setSector("there");
    CHECK(travel.moveToMissionTarget() == "CodeString.Toast.LaunchFleetForMission");
    patrol.step(60);
    // The message doesn't replace the movement: the view has to reach the target at x = 2300 as
    // well, here within about 115 units.
    CHECK(patrol.context.get<SceneModel>().focus().x == doctest::Approx(2300).epsilon(0.05));
}

TEST_CASE("mission targets: before the greeting, orders to fly there and GO TO MISSION show the greeting") {
    struct Ear : Object {
        void hear() { ++greetings; }
        int greetings = 0;
    };
    Patrol patrol;
    patrol.addMissionTarget();
    patrol.arrive();
    Proxy proxy;
    proxy.connect(patrol.context);
    auto ear = make<Ear>();
    patrol.context.events.add<MissionEvent>(MissionEvent::MISSION_GREETING, on<&Ear::hear>(ear.get()));
    auto presenter = patrol.context.presenter<ISectorPresenter>();
    presenter->highfive();
    // The same mission is first only offered, then accepted. Each pass imports it again and resets
    // the counter.
    for (const bool accepted : {false, true}) {
        CAPTURE(accepted);
        patrol.receiveMission("sector", accepted);
        ear->greetings = 0;
        presenter->travelToWaypoint(*patrol.game().getEntity(patrol.own.entities[0]->id),
                                    *patrol.game().getEntity("aim"));
        // Before the mission is accepted, the order to the target must not reach the server;
        // afterwards it must.
        CHECK(proxy.quiet() == !accepted);
        CHECK(patrol.context.get<TravelController>().moveToMissionTarget().empty());
        // The order and the call of moveToMissionTarget() each show the greeting once, which makes
        // 2. After the mission is accepted neither does.
        CHECK(ear->greetings == (accepted ? 0 : 2));
    }
    presenter->shun();
}

TEST_CASE("launch: no other fleet is selected before the launched one appears or a timeout passes") {
    for (const bool comes : {true, false}) {
        CAPTURE(comes);
        Patrol patrol;
        const std::string chosen = patrol.fleet("Chosen").id, launched = patrol.fleet("Launched").id;
        // No own fleet is on the map at the start, so nothing is selected until one comes out.
        patrol.own.entities.clear();
        patrol.apply();
        auto& controller = patrol.arrive();
        auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
        // Lets a fleet appear and returns the id of the selected fleet, or an empty text if none
        // is selected.
        auto comeOut = [&](const std::string& id) {
            SectorAlwaysVisibleUpdateResponse update;
            update.entities.push_back(Patrol::entity(id, Patrol::ME, {5250, 5000}));
            controller.handleSectorAlwaysVisibleUpdateResponse(update);
            patrol.step(1);
            return hand.selected() ? hand.selected()->id : "";
        };
        // The focus alone would get this fleet selected as soon as it appears. Awaiting the
        // launched one, in the next line, has to hold that back.
        patrol.context.get<SectorModel>().setFocusFleetID(chosen);
        hand.awaitFleet(launched);
        // 600 frames outlast the wait for a fleet that never comes. From then on the focused fleet
        // may be selected again.
        if (!comes) patrol.step(600);
        CHECK(comeOut(chosen) == (comes ? "" : chosen));
        // The chosen fleet appeared first and was passed over; now the awaited one has to be
        // selected.
        if (comes) CHECK(comeOut(launched) == launched);
    }
}

TEST_CASE("launch from the base: the fleet is selected when it appears, unless the player has chosen another one") {
    for (const bool chooses : {false, true}) {
        CAPTURE(chooses);
        Patrol patrol;
        Proxy proxy;
        proxy.connect(patrol.context);
        // Without this mapping, the request to change the sector, made from within the base, would
        // reach no command.
        patrol.context.events.map<SectorEvent, SectorCoreCommand>(SectorEvent::CHANGE_SECTOR);
        const std::string id = patrol.fleet("Reserve").id, other = patrol.own.entities[1]->id;
        patrol.apply();
        patrol.enter(StateEvent::GAME_STARBASE);
        // Called while the base is shown and not the sector, so the wish to select this fleet has
        // to survive leaving the base and entering the sector.
        patrol.context.get<TravelController>().gotoFleet(*patrol.fleets().getFleet(id));
        patrol.leave(StateEvent::GAME_STARBASE_CLEANUP);
        SectorController& controller = patrol.arrive();
        patrol.step(10);
        const auto presenter = patrol.context.presenter<ISectorPresenter>();
        presenter->selectFleet(patrol.own.entities[0]->id, false);  // as the command panel does by itself
        // A second call, for a different fleet, stands for the player's own choice. It must win
        // over the launch, whereas the panel's selection above must not.
        if (chooses) presenter->selectFleet(other, false);
        SectorAlwaysVisibleUpdateResponse update;
        update.entities.push_back(Patrol::entity(id, Patrol::ME, {2550, 2500}));
        controller.handleSectorAlwaysVisibleUpdateResponse(update);
        patrol.step(1);
        const auto selected = patrol.game().getSystem<ISectorInteractSystem>()->selected();
        // Ends the test here if nothing is selected, since the next line dereferences the
        // selection.
        REQUIRE(selected);
        CHECK(selected->id == (chooses ? other : id));
    }
}

TEST_CASE("sector: a fleet keeps its heading when it is sent the same way again, or halts") {
    Patrol patrol;
    auto& controller = patrol.arrive();
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(2150, 2100);
    patrol.awaitPictures();
    const Entity& fleet = *patrol.game().getEntity(patrol.own.entities[0]->id);
    // Orders the fleet from its current place by the same distance in x and y: a positive one
    // sends it down to the right, a negative one back the opposite way. The clock is read at the
    // moment of sending, so the order starts now.
    auto send = [&](double way, int ticks) {
        SectorAlwaysVisibleUpdateResponse update;
        auto order = make<SectorOrderData>();
        order->entityId = fleet.id;
        order->orderType = OrderEnum::MOVE;
        order->originLocationX = fleet.get<Position>()->x();
        order->originLocationY = fleet.get<Position>()->y();
        order->targetLocationX = order->originLocationX + way;
        order->targetLocationY = order->originLocationY + way;
        order->issuedTick = update.tick = simulation->SIMULATED_TICK;
        order->finishTick = order->issuedTick + ticks;
        update.orders.push_back(order);
        controller.handleSectorAlwaysVisibleUpdateResponse(update);
    };
    send(3000, 1000);
    // Enough frames for the fleet to finish turning, so that the label read next shows the steady
    // heading.
    patrol.step(80);
    const std::string course = fleet.get<Animation>()->label();
    CHECK(course.ends_with("_21"));  // heading 21 of 120, or 63 degrees: the map is seen at a slant
    // Looks at each of 60 frames, since a fleet that turned away and back again would look right
    // at the end. REQUIRE stops at the first wrong frame.
    auto keepsCourse = [&] {
        for (int frame = 0; frame < 60; ++frame) {
            patrol.step(1);
            REQUIRE(fleet.get<Animation>()->label() == course);
        }
    };
    // The same direction again, but starting from where the fleet is now. It must not turn through
    // a default heading on the way.
    send(3000, 1000);
    keepsCourse();
    // The destination is 12 back in both directions, about 17 units, and is reached after one
    // tick. Turning towards it would swing the ship round by half a circle.
    send(-12, 1);  // halts a little behind its place on the screen, as the server sees it
    keepsCourse();
}

TEST_CASE("fleet names: those of close fleets don't overlap, and stay readable when zoomed out") {
    Patrol patrol;
    const char* captains[] = {"Ada", "Bo", "Cyr"};
    for (const char* name : captains) {
        auto player = make<PlayerVO>();
        // Id and name are the same, so the name also serves as the owner of one fleet each, and
        // the text on the map can be checked against it.
        player->id = player->name = name;
        player->faction = FactionEnum::ZIRIRAZA;
        patrol.own.players.push_back(player);
        // All three fleets stand at exactly the same point, so their names would cover each other
        // completely if they weren't moved apart.
        patrol.others.entities.push_back(Patrol::entity(std::string("fleet of ") + name, name, {2300, 2250}));
    }
    auto aim = make<SectorObjectiveData>();
    aim->missionKey = "convoy";
    aim->asset = "MissionConvoy";
    aim->type = TypeEnum::WAYPOINT_TYPE_ESCORT;
    aim->locationX = 2300;
    aim->locationY = 2000;
    patrol.own.objectives.push_back(aim);
    patrol.arrive();
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(2150, 2100);
    patrol.awaitPictures();
    patrol.step(30);
    std::vector<double> heights;
    for (const char* name : captains) {
        auto parts = patrol.game().getEntity(std::string("fleet of ") + name)->get<VCList>();
        auto words = parts->getComponent(TypeEnum::NAME);
        REQUIRE(words);
        CHECK(words->get<Animation>()->text().ends_with(name));
        // The text's offset is taken off the position, so that the heights of the written lines
        // are compared and not their anchor points.
        heights.push_back(words->get<Position>()->y() - words->get<Animation>()->offsetY);
    }
    auto convoy = patrol.game().getEntity(aim->missionKey)->get<VCList>()->getComponent(TypeEnum::NAME);
    REQUIRE(convoy);
    CHECK(convoy->get<Animation>()->text() == "Convoy");
    // Which fleet gets which line isn't prescribed, so the heights are sorted and only the gaps
    // between neighbours count.
    std::ranges::sort(heights);
    constexpr double LINE = 15;
    CHECK(heights[1] - heights[0] > LINE);
    CHECK(heights[2] - heights[1] > LINE);

    constexpr double FAR = 0.5, READABLE = 0.75;
    patrol.context.get<SceneModel>().setZoom(FAR);
    patrol.step(3);
    auto words = patrol.game().getEntity("fleet of Ada")->get<VCList>()->getComponent(TypeEnum::NAME);
    // The zoom shrinks the text with the world, so its own scale has to make up for it: at a zoom
    // of 0.5 it must be above 1.5 to stay over 0.75 on the screen.
    CHECK(words->get<Animation>()->render()->display().scaleX() * FAR > READABLE);
}

TEST_CASE("fleet names: 150 fleets at the sector's edge get a line each") {
    Patrol patrol;
    constexpr int COUNT = 150;
    auto captain = make<PlayerVO>();
    captain->id = captain->name = "Ada";
    captain->faction = FactionEnum::ZIRIRAZA;
    patrol.own.players.push_back(captain);
    for (int i = 0; i < COUNT; ++i)  // at distances that binary numbers can't hold exactly
        patrol.others.entities.push_back(
            Patrol::entity("crowd" + std::to_string(i), "Ada", {2300 + i / 70.0, 60 + i / 7.0}));
    patrol.arrive();
    patrol.context.get<SceneModel>().setZoom(0.6);
    patrol.game().getSystem<ISectorInteractSystem>()->jumpToLocation(2300, 60);
    patrol.awaitPictures();
    // Gives the names time to move apart, as nothing here says how many frames that takes.
    patrol.step(60);
    std::vector<double> heights;
    for (int i = 0; i < COUNT; ++i) {
        auto words = patrol.game().getEntity("crowd" + std::to_string(i))->get<VCList>()->getComponent(TypeEnum::NAME);
        REQUIRE(words);
        heights.push_back(words->get<Position>()->y() - words->get<Animation>()->offsetY);
    }
    std::ranges::sort(heights);
    constexpr double LINE = 15;
    // A single pair of names that shares a line or stands too close makes the test fail.
    for (int i = 1; i < COUNT; ++i) CHECK(heights[i] - heights[i - 1] > LINE);
}

TEST_CASE("sector input: where fleets and a base cover each other, a click selects the fleet on top") {
    constexpr Point PLACES[]{{2000, 2000}, {2020, 2000}};
    Patrol patrol;
    // Moves the second fleet to 20 beside the first one, so that their pictures overlap. The base
    // added next stands exactly under the first fleet.
    patrol.own.entities[1]->setLocation(PLACES[1]);
    patrol.others.entities.push_back(Patrol::entity("base", "foe", PLACES[0]));
    patrol.others.entities.back()->type = SectorEntityTypeEnum::BASE;
    patrol.arrive();
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    hand.jumpToLocation(PLACES[0].x, PLACES[0].y);
    patrol.awaitPictures();
    // The place among the children of the same parent tells which picture is on top: the one with
    // the higher index is drawn later. The test thus asks the display for the order instead of
    // assuming one.
    auto height = [&](int fleet) {
        const auto entity = patrol.game().getEntity(patrol.own.entities[fleet]->id);
        const DisplayObject& picture = entity->get<Animation>()->render()->display();
        return picture.parent()->childIndex(picture);
    };
    const int top = height(1) > height(0) ? 1 : 0;
    constexpr double NEARER = 0.3;  // to the lower fleet's middle
    // Goes 0.3 of the way from the lower fleet to the upper one, 6 of 20 units: x is 2006 if the
    // second fleet is on top, or 2014 if the first is. Choosing the fleet nearest to the click
    // would pick the lower one and fail.
    patrol.click(patrol.onStage(PLACES[1 - top] + (PLACES[top] - PLACES[1 - top]) * NEARER));
    REQUIRE(hand.selected());
    CHECK(hand.selected()->id == patrol.own.entities[top]->id);
    patrol.leave(StateEvent::GAME_SECTOR_CLEANUP);
}

TEST_CASE("sector input: clicks select a fleet and send it; those on objects or windows do not") {
    Patrol patrol;
    auto things = {std::pair{"depot", SectorEntityTypeEnum::DEPOT}, {"wreck", SectorEntityTypeEnum::DERELICT}};
    // x grows before it is used, so the depot stands at 2000 and the wreck at 2200, both below the
    // fleets and clear of the places that are clicked to send a fleet.
    for (double x = 1800; auto [id, type] : things) {
        patrol.others.entities.push_back(Patrol::entity(id, "", {x += 200, 2400}));
        patrol.others.entities.back()->type = type;
    }
    patrol.arrive();
    patrol.step(3);
    auto& hand = *patrol.game().getSystem<ISectorInteractSystem>();
    hand.jumpToLocation(2150, 2100);
    patrol.awaitPictures();
    Proxy proxy;
    proxy.connect(patrol.context);
    auto at = [&](Point place) { return patrol.onStage(place); };
    auto& first = patrol.own.entities[0]->id;
    struct Ear : Object {
        // Collects the ids in the order of the events, so that a missing, a wrong and a doubled
        // event can all be told apart.
        void hear(int, int, Entity& touched, Entity*) { heard += touched.id + ";"; }
        void close(MouseEvent& event) { event.currentTarget->removeFromParent(); }
        std::string heard;
    };
    auto ear = make<Ear>();
    auto presenter = patrol.context.presenter<ISectorPresenter>();
    presenter->highfive();
    presenter->addInteractListener(on<&Ear::hear>(ear.get()));

    patrol.click(at({2300, 2000}));
    REQUIRE(hand.selected());
    CHECK(hand.selected()->id == patrol.own.entities[1]->id);
    // Selecting a fleet with a single click must not open its menu.
    CHECK(ear->heard.empty());
    patrol.clickTwice(at({2000, 2000}));
    REQUIRE(hand.selected());
    CHECK(hand.selected()->id == first);
    CHECK(ear->heard == first + ";");  // the first click selects the fleet, the second opens its menu
    auto button = stage().addChild(make<Container>());
    button->name = "CLOSE";
    button->handCursor = true;
    button->mouseChildren = false;
    // The button covers the whole stage, so the first of the next two clicks hits it wherever that
    // click lands.
    button->drawing().fill(0).rectangle(0, 0, stage().extent().width, stage().extent().height);
    button->click.add(on<&Ear::close>(ear.get()));
    // The first click removes the button, so the second one falls on the free sector. Without
    // protection against this it would send the selected fleet to (1900, 2100).
    patrol.clickTwice(at({1900, 2100}), {}, 500);
    CHECK(proxy.quiet());  // the second click was meant for the button, too
    // a text field with the focus takes keys, but no clicks on the sector
    auto chat = stage().addChild(make<TextField>());
    chat->setInput(true);
    stage().setFocus(chat);
    patrol.click(at({1900, 2200}));
    // The click takes the focus away from the text field and still gives the order, which is
    // checked below.
    CHECK(stage().focus() == nullptr);
    chat->removeFromParent();
    auto order = proxy.take<SectorOrderRequest>();
    CHECK(order->orderType == OrderEnum::MOVE);
    CHECK(order->entityId == first);
    // Exact comparison: the click's place on the stage has to lead back to the same place in the
    // sector.
    CHECK(order->targetLocationX == 1900);
    CHECK(order->targetLocationY == 2200);
    patrol.step(2);
    for (auto [id, type] : things) {
        CAPTURE(id);
        const Point tip = patrol.tip(id);
        // Two pixels further down than the tip, so that the click lands on the picture itself.
        patrol.click(Point{tip.x, tip.y + 2});
        CHECK(proxy.quiet());  // a click on an object's picture doesn't send the fleet behind it
        // Closes whatever the click on the object has opened, and waits, so that the next object
        // can be clicked.
        patrol.press(SDLK_ESCAPE);
        patrol.pass(600);
    }

    patrol.press(SDLK_d);
    CHECK(hand.selected()->id == patrol.own.entities[1]->id);
    // A fleet in battle can't be sent off by a click, although it is selected. The attack below
    // still goes through for the same fleet.
    patrol.fleets().getFleet(hand.selected()->id)->inBattle = true;
    patrol.click(at({1900, 2200}));
    CHECK(proxy.quiet());

    presenter->attackEntity(*patrol.game().getEntity("pirate"));
    CHECK(proxy.take<SectorOrderRequest>()->targetId == "pirate");
    presenter->shun();

    // The view is made to follow a fleet first, so the request for a place has to end the
    // following as well as move the view.
    hand.followEntity(hand.selected());
    patrol.context.get<TravelController>().gotoCoords(2600, 2500, "sector");
    patrol.step(60);
    CHECK(patrol.context.get<SceneModel>().focus().x == 2600);  // the view doesn't return to the followed fleet

    patrol.leave(StateEvent::GAME_SECTOR_CLEANUP);
    // Leaving has to clear the map even after menus, a battle and a followed fleet.
    CHECK(patrol.game().allEntities().empty());
}
