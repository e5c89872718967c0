/*
 * Checks the presenters behind the game's screens against a captain's data and a fake connection.
 * The fixture `Desk` sets up a base with two buildings and connects a proxy; a test adds what it
 * needs, calls apply(), and then asks a presenter. Results are read from the presenter's own
 * answers, from the models, from the requests that reach the proxy, from calls on a fake page, and
 * from the CHANGE_SECTOR events, which `Ear` keeps as text.
 */
#include <algorithm>

#include "Application.h"
#include "enum/FactionEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/MissionEvent.h"
#include "event/SectorEvent.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/battle/IBattlePresenter.h"
#include "presenter/sector/ISectorPresenter.h"
#include "presenter/shared/IAchievementPresenter.h"
#include "presenter/shared/IAlliancePresenter.h"
#include "presenter/shared/IAttackAlertPresenter.h"
#include "presenter/shared/IBookmarkPresenter.h"
#include "presenter/shared/IChatPresenter.h"
#include "presenter/shared/ICommandPresenter.h"
#include "presenter/shared/IEngineeringPresenter.h"
#include "presenter/shared/IEventPresenter.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "presenter/shared/ILeaderboardPresenter.h"
#include "presenter/shared/IMiniMapPresenter.h"
#include "presenter/shared/IMissionPresenter.h"
#include "presenter/shared/IPlayerProfilePresenter.h"
#include "presenter/shared/IStorePresenter.h"
#include "presenter/shared/IUIPresenter.h"
#include "presenter/shared/IWarfrontPresenter.h"
#include "presenter/starbase/IConstructionPresenter.h"
#include "presenter/starbase/IFleetPresenter.h"
#include "presenter/starbase/IShipyardPresenter.h"
#include "presenter/starbase/IStarbasePresenter.h"
#include "presenter/starbase/ITradePresenter.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/model/Captain.h"
#include "tests/platform/Fakes.h"

namespace {

struct Desk : Captain {
    struct Ear : Object {
        std::string asked;
        void onSector(SectorEvent& event) {
            // Three fields with one blank between them. Without a fleet two blanks meet, as in
            // "sector.5  700".
            asked = event.sector + " " + event.focusFleetID + " " + std::to_string(event.focusX);
        }
    };
    std::shared_ptr<Ear> ear = make<Ear>();

    Desk() {
        proxy.connect(context);
        context.events.add<SectorEvent>(SectorEvent::CHANGE_SECTOR, on<&Ear::onSector>(ear.get()));
        building("CommandCenter5");
        building("ConstructionBay5");
    }
    // The reference doesn't own the presenter, so it is good only as long as the context keeps the
    // presenter alive.
    template <class I>
    I& get() {
        return *context.presenter<I>();
    }
    std::string asked() { return std::exchange(ear->asked, ""); }

    Proxy proxy;
};

// All these presenters are in use at once when the state event comes. The highfive() calls keep
// them alive, so that the second presenter<I>() finds the same objects and each shun() is paired
// with the call before.
template <class... I>
void makeAll(Context& context) {
    (context.presenter<I>()->highfive(), ...);
    context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR));
    (context.presenter<I>()->shun(), ...);
}

// A blank follows each name, the last one too, and an empty list gives an empty string. The
// expected texts below rely on it.
std::string namesOf(const PrototypeList& records) {
    std::string all;
    for (auto& record : records) all += record->name() + " ";
    return all;
}

}  // namespace

// There is no explicit check: each presenter has to be made, take a state event and be released
// without an error.
TEST_CASE_FIXTURE(Desk, "presenters: there is one for each interface") {
    apply();
    makeAll<IAchievementPresenter, IAlliancePresenter, IAttackAlertPresenter, IBattlePresenter, IBookmarkPresenter,
            IChatPresenter, ICommandPresenter, IConstructionPresenter, IEngineeringPresenter, IEventPresenter,
            IFleetPresenter, IGameOfChancePresenter, ILeaderboardPresenter, IMiniMapPresenter, IMissionPresenter,
            IPlayerProfilePresenter, ISectorPresenter, IShipyardPresenter, IStarbasePresenter, IStorePresenter,
            ITradePresenter, IUIPresenter, IWarfrontPresenter>(context);
}

TEST_CASE_FIXTURE(Desk, "research: available items come before locked ones, and the list of relics begins empty") {
    building("WeaponsDesignFacility3");
    building("ResourceDepot8");
    apply();
    auto& construction = get<IConstructionPresenter>();
    auto research = construction.getResearchPrototypes("WeaponsDesignFacility", "BeamWeapons");
    INFO(namesOf(research));
    REQUIRE(research.size() > 1);
    // Partitioned means that nothing locked stands before something available. The first and the
    // last item are checked as well, because a list with only one of the two groups would pass
    // this line.
    CHECK(std::ranges::is_partitioned(research, [&](auto& one) { return construction.requirementsMet(one); }));
    CHECK(construction.requirementsMet(research.front()));
    CHECK(!construction.requirementsMet(research.back()));
    for (auto& one : research) CHECK(one->getValue("filterCategory").text() == "BeamWeapons");
    CHECK(construction.getResearchPrototypes("WeaponsDesignFacility", IConstructionPresenter::BLUEPRINT).empty());
}

TEST_CASE_FIXTURE(Desk, "ship design: a slot is offered the known modules that fit, or the best of each kind") {
    for (const char* known : {"Tech_ParticleBlaster2", "Tech_ParticleBlaster3", "Tech_StrikeCannon1"}) {
        baseline.research.push_back(make<ResearchData>());
        baseline.research.back()->id = known;
        baseline.research.back()->baseID = "7.base1";
        baseline.research.back()->prototype = known;
        baseline.research.back()->buildState = StarbaseBuildStateEnum::DONE;
    }
    apply();
    ShipVO ship;
    ship.setPrototype(prototypes().getShipPrototype("VUR_Battleship1"));
    auto offered = [&](ModuleFilterEnum filter) {
        return namesOf(
            get<IConstructionPresenter>().getComponents(ship, ship.slots()[0].text(), "ProjectileWeapons", filter));
    };
    // ParticleBlaster1 is offered although the test adds no research for it. HIGHEST keeps the
    // last step of each kind: of blasters 1 to 3 only the third stays, and the cannon has just
    // one.
    CHECK(offered(ModuleFilterEnum::ALL) == "ParticleBlaster1 ParticleBlaster2 ParticleBlaster3 StrikeCannon1 ");
    CHECK(offered(ModuleFilterEnum::HIGHEST) == "ParticleBlaster3 StrikeCannon1 ");
    CHECK(offered(ModuleFilterEnum::EPIC) == "");
}

TEST_CASE_FIXTURE(Desk, "shipyard: a ship is built from a copy of the design, which stays as it was") {
    apply();
    // There is one slot, so the ship being built takes it and canBuildNewShips() turns false.
    fleets().maxAvailableShipSlots = 1;
    auto& shipyard = get<IShipyardPresenter>();
    auto design = shipyard.savedShip();
    shipyard.buildShip(*design, PurchaseTypeEnum::NORMAL);
    CHECK(!shipyard.canBuildNewShips());
    CHECK(shipyard.getBuildingShip()->id == "Harrow.clientside_ship.1");
    CHECK(proxy.take<StarbaseBuildShipRequest>()->shipPrototype == design->name());
    // The new id went to the copy; an id here would mean that the design itself had been used for
    // the building.
    CHECK(shipyard.savedShip()->id.empty());
}

TEST_CASE_FIXTURE(Desk, "store: a buff works as soon as it is bought, if the player has enough palladium") {
    apply();
    auto& store = get<IStorePresenter>();
    const auto& items = prototypes().getStoreItemPrototypes();
    auto buff =
        std::ranges::find_if(items, [&](auto& item) { return prototypes().getBuffPrototype(item->name()) != nullptr; });
    REQUIRE(buff != items.end());
    // The player has 50: a price of 51 sends nothing and adds no buff, and 50 leaves 0. The test
    // gives no answer in the server's name, so the buff has to appear in the base without one.
    store.buyItemTransaction(*buff, 51);
    CHECK(proxy.quiet());
    CHECK(base().buffs().empty());
    store.buyItemTransaction(*buff, 50);
    CHECK(proxy.take<StarbaseBuyStoreItemRequest>()->buffPrototype == (*buff)->name());
    REQUIRE(base().buffs().size() == 1);
    CHECK(base().buffs()[0]->timeRemainingMS() > 0);
    CHECK(currentUser().wallet.premium() == 0);
}

TEST_CASE_FIXTURE(Desk, "missions: each moment has its dialogue, and each line its speaker") {
    apply();
    auto& missions = get<IMissionPresenter>();
    const struct {
        const char* type;
        int lines;
        int progress;
    } moments[] = {{MissionEvent::MISSION_GREETING, 2, 0},
                   {MissionEvent::MISSION_SITUATIONAL, 1, 2},
                   {MissionEvent::MISSION_FAILED, 1, 2},
                   {MissionEvent::MISSION_VICTORY, 1, 3}};
    for (auto& moment : moments) {
        CAPTURE(moment.type);
        auto info = missions.getMissionInfo(moment.type, 1, 2);  // chapter 1, mission 2 is a fight
        REQUIRE(info);
        CHECK(info->currentProgress == moment.progress);
        CHECK(info->hasObjectives());
        int lines = 0;
        // The loop has no step of its own: the calls in its body must move on to the next line, or
        // it wouldn't end.
        for (; info->hasDialog(); ++lines) {
            CHECK(!info->dialog().empty());
            CHECK(info->npcTitle().starts_with("CodeString."));
            CHECK(info->largeImage().ends_with(".png"));
        }
        CHECK(lines == moment.lines);
    }
    CHECK(!missions.getMissionInfo(MissionEvent::MISSION_GREETING));  // the player has no mission
    CHECK(!missions.getMissionInfo(MissionEvent::MISSION_GREETING, 99, 1));
}

TEST_CASE_FIXTURE(Desk, "trade: the agent of a corporation depends on the player's reputation") {
    apply();
    auto& trade = get<ITradePresenter>();
    for (const char* house : {"Starwind", "Solaris", "BlueComet", "WhiteDwarf", "AcmeUniversal"}) {
        CAPTURE(house);
        auto first = trade.getAgent(house, 0);
        REQUIRE(first);
        // The bound belongs to the agent: at maxRep it is still the first one, at maxRep + 1 it no
        // longer is. Even 1e9 has to find somebody, so there is no reputation too high for an
        // agent.
        CHECK(trade.getAgent(house, first->getValue("maxRep").number()) == first);
        CHECK(trade.getAgent(house, first->getValue("maxRep").number() + 1) != first);
        CHECK(trade.getAgent(house, 1e9));
        CHECK(!trade.getAgentDialogByGroup(first->getValue("introGroup").text()).empty());
        REQUIRE(trade.getBalancedContractFromFaction(house));
        CHECK(trade.getBalancedContractFromFaction(house)->getValue("contractGroup").text() == house);
    }
    CHECK(!trade.getAgent("Nobody", 0));
}

TEST_CASE_FIXTURE(Desk, "navigation: a fleet or a place is shown in its sector") {
    fleet("Docked");
    fleet("Away").sector = "sector.9";
    baseline.bases[0]->sector->id = "sector.5";
    apply();
    auto& command = get<ICommandPresenter>();
    // This fleet was given no sector, so the call returns false and changes no sector, but the
    // fleet becomes the focus all the same.
    CHECK(!command.selectFleet("7.base1.fleet0"));
    CHECK(asked() == "");
    CHECK(command.focusFleetID() == "7.base1.fleet0");
    CHECK(command.selectFleet("7.base1.fleet1", false));
    CHECK(asked() == "");
    CHECK(command.selectFleet("7.base1.fleet1"));
    CHECK(asked() == "sector.9 7.base1.fleet1 0");
    auto& dock = get<IFleetPresenter>();
    // A docked fleet is shown at its base: it has no sector of its own, so the base's sector.5 is
    // used.
    dock.gotoFleet(*dock.getFleet("7.base1.fleet0"));
    CHECK(asked() == "sector.5 7.base1.fleet0 0");
    get<IUIPresenter>().gotoCoords(700, 200, "sector.5");
    CHECK(asked() == "sector.5  700");
}

TEST_CASE_FIXTURE(Desk, "battle: a shared victory names the player's enemies, not his allies") {
    apply();
    FakePage page;
    currentUser().battleFaction = FactionEnum::VUR;
    for (auto [name, faction] : {std::pair{"Foe", FactionEnum::ZIRIRAZA}, {"Ally", FactionEnum::VUR}}) {
        auto player = std::make_shared<PlayerVO>();
        // Id and name are equal, so the ids among the participants read like names.
        player->id = player->name = name;
        player->faction = faction;
        context.get<PlayerModel>().addPlayer(player);
    }
    context.get<BattleModel>().participants = {"Foe", "Ally", currentUser().id};
    auto battle = context.presenter<IBattlePresenter>();
    // The model holds Foe first; the presenter puts the player's side first and the enemy last.
    CHECK(battle->participants() == std::vector<std::string>{"Ally", currentUser().id, "Foe"});
    battle->sharePvPVictory();
    // The quotes are part of the search, so it matches the whole name and not a piece of another
    // word.
    CHECK(page.calls.back().find("\"Foe\"") != std::string::npos);
}
