/*
 * Plays the moment at which something changes just before the player clicks on it, and checks
 * which request, if any, then goes out. Each table row holds a step that opens a view, the labels
 * to click, the change and the order still allowed after it. play() runs a row with a new
 * Governor, once without the change and once with it; the first run proves that the clicks do send
 * something, so silence in the second means something. Steps change the baseline and call apply(),
 * report work through hearOfWork(), or write to the models directly. Two tests at the end cover
 * clicks that the table can't express.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "controller/command/MissionCommand.h"
#include "enum/FactionEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "event/StateEvent.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/State.h"
#include "model/battle/BattleModel.h"
#include "model/chat/ChatModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionModel.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerModel.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionModel.h"
#include "orv/Entity.h"
#include "platform/Stage.h"
#include "presenter/starbase/IStarbasePresenter.h"
#include "service/server/incoming/StarbaseResponses.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/ui/Governor.h"
#include "tests/ui/Work.h"
#include "ui/alert/ConfirmationView.h"
#include "ui/hud/BookmarksView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/StarbaseView.h"
#include "ui/modal/battle/GameOfChanceListView.h"
#include "ui/modal/building/RefitBuildingView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/mail/NewMailView.h"
#include "ui/modal/mission/CaptainsLogView.h"
#include "ui/modal/mission/DialogueView.h"
#include "ui/modal/motd/DailyRewardView.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "ui/modal/shipyard/ComponentSelection.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "ui/modal/traderoute/TradeRouteContractView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"

namespace {

using Step = std::function<void(Governor&)>;
using Order = std::function<bool(Proxy&)>;

// Checks that a request with this value has been sent:
//     order(&StarbaseResearchRequest::researchPrototype, "Tech_Railgun4")
template <class Request, class Field, class Value>
Order order(Field Request::*field, Value value) {
    // Captures copies, because the check runs long after order() has returned. A text is kept as a
    // bare pointer, so pass literals or constants. If no such request is found, the result is
    // false and nothing is dereferenced.
    return [=](Proxy& server) {
        auto request = server.next<Request>();
        return request && (*request).*field == value;
    };
}

// The server reports that an hour's work has begun or ended. `number` is its token, `request` its RequestEnum value.
Step begins(int number, int request, const char* id) {
    // The time is in milliseconds: 3'600'000 is one hour. The Governor is unused and only there to
    // fit Step.
    return [=](Governor&) { hearOfWork(number, request, id, 3'600'000); };
}
// Pass the same token as to begins(), since the token tells which work is over.
Step ends(int number, int request, const char* id) {
    return [=](Governor&) { hearOfWork(number, request, id, 0, StarbaseTransactionStateEnum::TIMER_DONE); };
}

// Serves both as the key to look up the route and as the first part of a contract's name, so
// "Balanced" becomes "Solaris_Balanced".
constexpr const char* HOUSE = "Solaris";

// The server reports a contract with HOUSE, or its end if `kind` is empty. The tables may lack the kind.
Step reportsContract(const std::string& kind) {
    // Used for the opening state as well as for the later change of a row, so it has to work when
    // a route is already there.
    return [=](Governor& player) {
        auto& routes = player.baseline.tradeRoutes;
        // A second report changes the first route instead of adding one. Otherwise the end of a
        // contract would leave the old one running beside it.
        TradeRouteData& route = routes.empty() ? player.route(HOUSE) : *routes.front();
        // The parentheses make "_" + kind a std::string first; HOUSE + "_" would try to add two
        // pointers and not compile.
        route.contractPrototype = kind.empty() ? "" : HOUSE + ("_" + kind);
        // Becomes 1 for a running contract and 0 for none. The condition below relies on this to
        // report work only for a running contract.
        route.end = !kind.empty();
        route.payout = 0.25;
        route.frequency = 30;
        player.building("Surveillance10");
        player.apply();
        // Token 9 is what the cancelling row expects to find again, as the key "work9".
        if (route.end) hearOfWork(9, RequestEnum::STARBASE_NEGOTIATE_CONTRACT, route.id, 3'600'000);
    };
}
// The rows that use this have no clicks: they check that the open view copes with the change, and
// that nothing is sent in either run.
Step readsContract(const char* kind) {
    return [=](Governor& player) {
        // Must come before the view is opened, as the setup looks the route up in the model.
        reportsContract(kind)(player);
        player.open<TradeRouteContractView>(
            [&](auto& view) { view.contract = player.model().getTradeRouteByCorporation(HOUSE); });
    };
}
void opensContracts(Governor& player) {
    reportsContract("Balanced")(player);
    player.open<TradeRouteOverviewView>();
}
void negotiates(Governor& player) {
    // An empty kind still leaves a route to the house, without a contract. The setup below
    // dereferences that route, so it has to exist by then.
    reportsContract("")(player);
    player.open<TradeRouteContractView>([&](auto& view) {
        view.negotiate(*player.model().getTradeRouteByCorporation(HOUSE),
                       player.prototypes().getContractPrototypeByName("Solaris_EnergyPreferred"));
    });
}

// Both ids belong to base1 of the baseline. upgradeTurret() doesn't use TURRET but takes the first
// building, so the two must stay the same building.
constexpr const char *TURRET = "7.base1.building0", *SHIP = "7.base1.ship7";

// Empties the depots and presses GET RESOURCES, which asks whether to pay with palladium.
void wantsResources(Governor& player) {
    // Assigning {} puts every field of the stock back to its default. The premium is set along
    // with it, so that the purchase can be paid for when the row confirms it.
    player.baseline.bases.front()->stock = {};
    player.baseline.players.front()->premium = 1000;
    player.apply();
    player.settle();
    // This press only opens the question. The rows list GET RESOURCES again in their clicks, and
    // that second press is the one that buys.
    player.press("GET RESOURCES");
}
void upgradeTurret(Governor& player) {
    // Changes the type directly and reports no work, so a view can learn of the upgrade only from
    // the new state of the building.
    player.baseline.buildings.front()->type = "PointDefensePlatform4";
    player.apply();
}
void designShip(Governor& player) {
    auto yard = player.open<ShipyardView>();
    // The component's bounds are read after this, once the yard has come to rest; the click goes
    // to the centre of the first one.
    player.settle();
    player.click(yard->components().front()->bounds(&stage()).center());
    player.settle();
    player.press("ADD");
}

// Opens the menu of a building whose work has the token 1.
void openMenu(Governor& player, const char* id) {
    // Builds by hand an entity with just the two components set here, a Building and a State, in
    // place of one from a running game.
    auto entity = make<Entity>();
    auto building = make<Building>();
    building->buildingVO = player.model().getBuildingByID(id);
    entity->add(building);
    auto state = make<State>();
    // Looked up once, at this moment, so begins(1, ...) has to run before openMenu().
    state->transactions = {player.context.get<TransactionModel>().getTransactionByToken(1)};
    entity->add(state);
    player.open<StarbaseView>();
    player.context.presenter<IStarbasePresenter>()->onInteractionWithBaseEntity(600, 400, *entity);
}

constexpr const char* BLUEPRINT = "Tech_SentinelMount_Epic";
// Expects BLUEPRINT to be the first blueprint of the baseline. Both counters go to 15, the full
// number of parts. The premium stays at 1000, so that a lack of palladium can't be the reason why
// no order goes out.
void completesBlueprint(Governor& player) {
    auto& blueprint = *player.baseline.blueprints.front();
    blueprint.partsCollected = blueprint.partsCollectedBank = 15;
    player.baseline.players.front()->premium = 1000;
    player.apply();
}

// The server sends the next mission of the story.
Step sendsMission(const char* mission) {
    return [=](Governor& player) {
        MissionData data;
        data.id = std::string("7.mission.") + mission;
        data.missionPrototype = mission;
        player.context.get<MissionModel>().importMissionData(data);
    };
}

// Opens the dialogue of a mission event, and reads it up to the last line.
Step readsDialogue(const char* moment) {
    return [=](Governor& player) {
        // The mission has to be imported before getMissionInfo() is asked about it below.
        sendsMission("VUR_Ch1_M1")(player);
        // Connects the event to its command in this Governor's context, so that SHOW_REWARDS is
        // acted on when the dialogue sends it.
        player.context.events.map<MissionEvent, MissionCommand>(MissionEvent::SHOW_REWARDS);
        // The loop below clicks on while there is more dialogue to come. It stops at the last
        // line, so the row's own click is the one that accepts the mission or claims the reward.
        auto view = player.open<DialogueView>([&](auto& view) {
            view.info = player.context.presenter<IMissionPresenter>()->getMissionInfo(moment);
            view.state = moment;
        });
        while (view->info->hasDialog()) player.press("Click to Continue");
    };
}

// The server sends the player's bookmarks. Each has a name of one letter.
Step sendsBookmarks(const std::string& names) {
    return [=](Governor& player) {
        auto& marked = player.baseline.players.front()->bookmarks->bookmarks;
        marked.clear();
        for (char name : names) {
            marked.emplace_back().name = name;
            // The index is the position counted from 0. "ABC" gives B the index 1; after "BC" it
            // is 0, which is why the row about the present number expects 0.
            marked.back().index = int(marked.size()) - 1;
        }
        player.apply();
    };
}
void deleteSecondBookmark(Governor& player) {
    sendsBookmarks("ABC")(player);
    // The point lies inside the view, and toGlobal() turns it into a place on the stage. The click
    // hits the entry of B and brings up the question with DELETE.
    player.click(player.open<BookmarksView>()->toGlobal({531, 109}));
}

enum When { LATER, AT_ONCE };  // whether the click comes long after the change or right after it

// The player is about to click on something when it ends or changes. Each case is played twice: without the change, the
// same clicks must send an order.
struct Case {
    const char* name;
    // Runs before the sent requests are cleared, so whatever it sends itself doesn't count.
    Step open;
    std::vector<std::string> clicks;  // labels of buttons; those that have disappeared are skipped
    // Played in the second run only, after the view is open and the pointer rests on the first
    // button. It may be any change, not just an end.
    Step ends;
    // Also decides about an open question: with an order the question must stay open, without one
    // it must close.
    Order order = nullptr;  // the only order that may be sent after the change; null for none
    When when = LATER;
};

// A new row needs clicks that send a request when nothing changes, or no clicks at all; otherwise
// its first run fails.
const Case CASES[] = {
    {"a turret isn't scrapped once its refit has begun",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID("7.base1.building0"));
         // Only asks whether to scrap. The row's click then presses the button with the same label
         // in the question.
         player.press("SCRAP");
     },
     {"SCRAP"},
     begins(1, RequestEnum::STARBASE_REFIT_BUILDING, "7.base1.building0")},
    {"a ship isn't scrapped once its refit has begun",
     [](Governor& player) {
         auto ship = player.fleets().getShip("7.base1.ship7");
         player.open<ShipyardView>([&](auto& view) { view.refitShip(*ship); });
         player.press("SCRAP");
     },
     {"SCRAP"},
     begins(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7")},
    {"a turret that was scrapped elsewhere isn't scrapped again",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID(TURRET));
         player.press("SCRAP");
     },
     {"SCRAP"},
     ends(1, RequestEnum::STARBASE_RECYCLE_BUILDING, TURRET)},
    {"a turret that has been upgraded isn't scrapped for its old price",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID(TURRET));
         player.press("SCRAP");
     },
     {"SCRAP"},
     upgradeTurret},
    {"a ship that has gone is not scrapped",
     [](Governor& player) {
         player.open<ShipyardView>([&](auto& view) { view.refitShip(*player.fleets().getShip(SHIP)); });
         player.press("SCRAP");
     },
     {"SCRAP"},
     [](Governor& player) {
         std::erase_if(player.baseline.ships, [](auto& ship) { return ship->id == SHIP; });
         player.apply();
     }},
    {"no resources are bought for a gun once other work at the turret has come and gone",
     [](Governor& player) {
         auto turret = player.model().getBuildingByID(TURRET);
         player.open<RefitBuildingView>([&](auto& view) { view.setBuildingVO(turret); });
         player.settle();
         player.press("EMPTY SLOT");
         player.press("ADD");
         wantsResources(player);
     },
     {"GET RESOURCES"},
     [](Governor& player) {
         // Once both messages are in, the turret has no work again, just as before. Comparing its
         // state at the time of the click would show no difference, yet the purchase must not go
         // out.
         begins(1, RequestEnum::STARBASE_REFIT_BUILDING, TURRET)(player);
         hearOfWork(1, RequestEnum::STARBASE_REFIT_BUILDING, TURRET, 0, StarbaseTransactionStateEnum::CANCELLED);
     }},
    {"no resources are bought for a ship while the yard builds another one",
     [](Governor& player) {
         designShip(player);
         wantsResources(player);
     },
     {"GET RESOURCES"},
     begins(1, RequestEnum::STARBASE_BUILD_SHIP, SHIP)},
    {"no resources are bought for an upgrade that is done",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID(TURRET));
         wantsResources(player);
     },
     {"GET RESOURCES"},
     upgradeTurret},
    {"resources are bought for an upgrade even if other work has begun",
     [](Governor& player) {
         player.lookAt(player.model().getBuildingByID(TURRET));
         // The research doesn't concern the turret, so unlike in the rows above the question has
         // to stay open and the order must go out.
         wantsResources(player);
     },
     {"GET RESOURCES"},
     begins(1, RequestEnum::STARBASE_RESEARCH, "7.base1.research3"),
     order(&StarbaseUpgradeBuildingRequest::buildingPersistence, TURRET)},
    {"UPGRADE NOW doesn't buy the next level as soon as one is done",
     [](Governor& player) { player.lookAt(player.model().getBuildingByID(TURRET)); },
     {"UPGRADE NOW"},
     upgradeTurret,
     nullptr,
     AT_ONCE},
    {"the yard's CANCEL doesn't order a ship when another one is done",
     [](Governor& player) {
         // The design comes first, so that the yard holds a ship it could order by mistake when
         // the other one is done.
         designShip(player);
         begins(1, RequestEnum::STARBASE_BUILD_SHIP, SHIP)(player);
     },
     {"CANCEL", "YES"},
     ends(1, RequestEnum::STARBASE_BUILD_SHIP, SHIP),
     nullptr,
     AT_ONCE},
    {"only the blueprint parts that are still missing are bought",
     [](Governor& player) {
         player.baseline.players.front()->premium = 1000;
         player.lookAt(player.researchOf("Tech_SentinelMount_Epic"));
     },
     {"COMPLETE", "YES"},
     [](Governor& player) {
         // 15 - 9 = 6 parts are still missing. The order must ask for 6, although the view was
         // opened with the earlier count.
         player.baseline.blueprints.front()->partsCollectedBank = 9;  // of 15
         player.apply();
     },
     order(&StarbaseBuyoutBlueprintRequest::partsPurchased, 6)},
    {"a speed-up that was meant for ended work doesn't go to the next one",
     [](Governor& player) {
         begins(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")(player);
         // Without a second work there would be nothing that could wrongly receive the speed-up
         // once the first has ended.
         begins(2, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building2")(player);
         player.open<StoreView>();
     },
     {"30 MINUTES"},
     ends(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1"),
     nullptr,
     AT_ONCE},
    {"SPEED UP in a building's menu buys nothing for other work",
     [](Governor& player) {
         begins(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")(player);
         begins(2, RequestEnum::STARBASE_RESEARCH, "7.base1.research3")(player);
         openMenu(player, "7.base1.building1");
     },
     {"SPEED UP", "30 MINUTES"},
     ends(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")},
    {"SPEED UP in the engineering bar buys nothing for the work that has moved there",
     [](Governor& player) {
         for (int number : {1, 2, 3}) begins(number, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building1")(player);
         player.open<EngineeringView>()->openDrawer("CodeString.Controls.Build");
     },
     {"SPEED UP", "30 MINUTES"},
     ends(2, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building1"),
     nullptr,
     AT_ONCE},
    {"SPEED UP in the dock's question buys nothing for the next refit",
     [](Governor& player) {
         // The list can hold null for a place without a ship, hence the test before each use.
         for (auto& ship : player.fleets().getFleet("7.base1.fleet0")->ships())
             if (ship) ship->setCurrentHealth(1);
         begins(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7")(player);
         player.open<DockView>();
         player.press("REFIT");
     },
     {"SPEED UP", "30 MINUTES"},
     [](Governor& player) {
         ends(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7")(player);
         // One refit takes the other's place at once. A purchase that merely looked for the refit
         // now running would find token 2 and speed up the wrong ship.
         begins(2, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship8")(player);
     }},
    {"the dock's CANCEL doesn't repair another fleet when one repair is done",
     [](Governor& player) {
         begins(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1")(player);
         player.open<DockView>();
     },
     {"CANCEL", "YES"},
     ends(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1"),
     nullptr,
     AT_ONCE},
    {"a work isn't stopped once its time has run out",
     [](Governor& player) {
         begins(1, RequestEnum::STARBASE_UPGRADE_BUILDING, TURRET)(player);
         openMenu(player, TURRET);
         // The question is open before the change, which leaves the work 1 ms. play() then lets
         // 1500 ms pass, so the time has run out although the server has reported no end.
         player.press("CANCEL UPGRADE");
     },
     {"YES"},
     [](Governor&) { hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, TURRET, 1); }},
    {"a ship whose refit has begun joins no fleet",
     [](Governor& player) {
         player.open<DockView>();
         // Frees a place in the fleet, so that there is one for ADD SHIP to fill.
         player.press("REMOVE SHIP");
         player.press("ADD SHIP");
         player.press("CORVETTE");
     },
     {"HEALTH"},
     begins(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship8")},
    {"COMPLETE in the daily reward buys nothing for a blueprint that is complete by now",
     [](Governor& player) { player.open<DailyRewardView>([](auto& view) { view.rewards.blueprint = BLUEPRINT; }); },
     {"COMPLETE", "YES"},
     completesBlueprint},
    {"SCAN AGAIN doesn't give back a blueprint that is complete by now",
     [](Governor& player) {
         StarbaseAvailableRerollResponse offer;
         offer.battleKey = "battle1";
         offer.blueprintPrototype = BLUEPRINT;
         offer.timeoutDelta = 262'000;
         player.context.get<BattleModel>().addAvailableReroll(offer);
         player.open<GameOfChanceListView>();
     },
     {"SCAN AGAIN"},
     completesBlueprint},
    {"a contract can still be read after its end", readsContract("Balanced"), {}, reportsContract("")},
    {"a contract of an unknown kind can be read", readsContract("Barter"), {}, reportsContract("Gamble")},
    {"a contract that has ended can't be cancelled", opensContracts, {"CANCEL"}, reportsContract("")},
    {"a contract of an unknown kind can be cancelled",
     opensContracts,
     {"CANCEL"},
     reportsContract("Barter"),
     order(&StarbaseCancelTransactionRequest::serverKey, "work9")},
    {"a house that has signed meanwhile gets no other proposal", negotiates, {"PROPOSE"}, reportsContract("Balanced")},
    {"a gift that has become dearer isn't given before its new price is shown",
     negotiates,
     {"WITH GIFT"},
     [](Governor& player) {
         // The click follows 100 ms after this, well within the 1000 ms in which changed content
         // ignores clicks, so the player can't pay a price not yet seen.
         player.building("CommandCenter10");
         player.apply();
     },
     nullptr,
     AT_ONCE},
    {"the last line of a mission's greeting doesn't accept the next mission",
     readsDialogue(MissionEvent::MISSION_GREETING),
     {"Click to Continue"},
     sendsMission("VUR_Ch1_M2")},
    {"the last line of a mission's victory doesn't claim the next mission's reward",
     readsDialogue(MissionEvent::MISSION_VICTORY),
     {"Click to Continue"},
     sendsMission("VUR_Ch1_M2")},
    {"no simulation is started while another one runs",
     [](Governor& player) {
         player.open<CaptainsLogView>();
         // Before the change START must send something. After it, a request for the scores is the
         // one thing allowed; only its type matters, so the row has its own lambda instead of
         // order().
         player.press("SIMULATIONS");
     },
     {"START"},
     [](Governor& player) { player.base().instancedMissionAddress = "m1"; },
     [](Proxy& server) { return server.next<StarbaseAllScoresRequest>() != nullptr; }},
    {"a bookmark is deleted by its present number",
     deleteSecondBookmark,
     {"DELETE"},
     sendsBookmarks("BC"),
     order(&StarbaseBookmarkDeleteRequest::index, 0)},
    {"no other bookmark is deleted in place of one that has gone",
     deleteSecondBookmark,
     {"DELETE"},
     sendsBookmarks("AC")},
    {"a letter to the alliance isn't sent after the player has joined another one",
     [](Governor& player) {
         currentUser().setAlliance("alliance.lantern");
         player.open<NewMailView>([](auto& view) { view.setMessageInfo("Alliance"); });
         player.type("Plans");
         // Typed text goes to the field in use: the first word into the subject, and after this
         // press the next into the body.
         player.press("Type your message");
         player.type("Tonight");
     },
     {"SEND"},
     [](Governor&) { currentUser().setAlliance("alliance.iron_star"); }},
    {"a base that is attacked doesn't move to a neighbour",
     [](Governor& player) {
         auto neighbour = make<PlayerVO>();
         // Must equal the playerKey given to the view, which is opened before this player is known
         // to the model.
         neighbour->id = "9";
         neighbour->faction = currentUser().faction;
         player.open<PlayerProfileView>([](auto& view) { view.playerKey = "9"; });
         player.context.get<PlayerModel>().addPlayer(neighbour);
         player.settle();
         player.press("MOVE BASE HERE");
     },
     {"ACCEPT"},
     [](Governor& player) { player.model().currentBase()->battleServerAddress = "battle1"; }},
    {"BLOCK doesn't unblock a player who has been blocked meanwhile",
     [](Governor& player) {
         auto chat = player.open<ChatView>();
         // The sender's id "9" is the one that the change blocks. The same call blocks and
         // unblocks, so a late BLOCK would undo it.
         player.context.get<ChatModel>().addChatLog(
             {"9", "Weißenfels", FactionEnum::VUR, ChatModel::getChannelFromId(ChatChannelEnum::GLOBAL), "hello", ""});
         player.pass(200);
         player.click(chat->toGlobal({24, 48}));
     },
     {"BLOCK"},
     [](Governor& player) { player.context.get<ChatModel>().addOrRemoveBlocked("9"); }},
};

// The open question; null for none.
std::shared_ptr<View> question() {
    // Looks at the topmost view only. If there is none, both casts give null and so does the
    // function.
    auto top = ViewController::instance().top();
    const bool asks = dynamic_cast<ConfirmationView*>(top.get()) || dynamic_cast<ResourceModalView*>(top.get());
    return asks ? top : nullptr;
}

// Opens the row's view, notes where the first button is, plays the change if `ended`, waits,
// clicks, and then compares what has been sent with what the row allows.
void play(const Case& row, bool ended) {
    constexpr double HOLD = 1000;  // milliseconds for which content ignores clicks after it has changed by itself
    CAPTURE(ended);
    Governor player;
    application->STATE = StateEvent::GAME_STARBASE;
    currentUser().wallet.overridePremium(1000);
    row.open(player);
    player.settle();
    // Forgets what was sent while the view opened, so that only requests caused by the change or
    // the clicks are judged.
    player.network.sockets[0]->sent.clear();
    Point there;
    if (!row.clicks.empty()) {
        INFO(player.sight());
        REQUIRE(player.sees(row.clicks.front()));
        // Noted before the change, because a click that comes at once goes to this place even if
        // the button has gone from it. The REQUIRE above makes sure that there is a place to
        // dereference.
        there = *player.find(row.clicks.front());
    }
    player.point(there);
    // Holding the pointer keeps the view alive, so it can still be asked whether it is closing
    // after it has left the screen.
    const auto asked = question();
    if (ended) row.ends(player);
    // Either 100 ms, while changed content still ignores clicks, or 1500 ms, when it accepts them
    // again and only the checks behind the button can stop an order.
    player.pass(row.when == AT_ONCE ? 100 : HOLD + 500);
    if (asked) CHECK(asked->closing() == (ended && !row.order));
    for (const std::string& text : row.clicks) {
        // Compares addresses, not texts, to recognise the first click; this needs `text` to be a
        // reference into the row. Later clicks always go by label.
        if (row.when == AT_ONCE && &text == &row.clicks.front())
            player.click(there);
        else if (player.sees(text))
            player.click(text);
        player.settle();
    }
    INFO(player.sight());
    // Takes the expected request out of what was sent. It has to run before the check of quiet()
    // below, which then fails if a further request is left.
    if (ended && row.order) CHECK(row.order(player));
    // Read only if something is left, and used only to name the request when a check fails.
    const int sent = player.quiet() ? 0 : player.network.sockets[0]->sent[4];  // RequestEnum
    CAPTURE(sent);
    // Without the change, clicks must have sent something; with it, nothing may be left once the
    // allowed order has been taken out.
    CHECK(player.quiet() == (ended || row.clicks.empty()));
    player.press(SDLK_ESCAPE);  // otherwise the draft of an open letter would appear in the next case
    // The application outlives this Governor, so its state would carry over into the next run.
    application->STATE.clear();
}

}  // namespace

// doctest enters this body again for each SUBCASE and tells those on the same line apart by name,
// so the names of the rows must differ.
TEST_CASE("late clicks: if the shown thing has ended or changed, no order goes out for another one") {
    for (const Case& row : CASES) {
        SUBCASE(row.name) {
            for (bool ended : {false, true}) play(row, ended);
        }
    }
}

TEST_CASE("late clicks: a click that was meant for a closed question doesn't hit what lay beneath it") {
    Governor player;
    begins(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1")(player);
    player.open<DockView>();
    // Has to be found before the question covers the dock.
    const Point beneath = *player.find("CANCEL");
    bool lasts = true;
    auto view = player.open<ConfirmationView>([&](auto& view) {
        view.setup("", "", {{"CodeString.Shared.YesBtn"}});
        // Reads `lasts` by reference: setting it to false below is what makes the question close
        // by itself.
        view.stayOpenWhile([&] { return lasts; });
    });
    // Shifts the question so that YES lies exactly over the dock's CANCEL. If CANCEL is at (300,
    // 200) and YES at (340, 260), the view moves by (-40, -60).
    view->move(Point{view->x(), view->y()} + beneath - *player.find("YES"));
    lasts = false;
    player.pass(500);
    CHECK(view->closing());
    // Comes 500 ms after the question lost its reason, so it is meant for YES but could reach the
    // CANCEL beneath.
    player.click(beneath);
    player.pass(600);
    CHECK_FALSE(question());
    // The same click 1100 ms after the change must work again. This shows that the place was right
    // and that the earlier click was ignored, not misplaced.
    player.click(beneath);
    player.pass(600);
    CHECK(question());
}

TEST_CASE("late clicks: CANCEL asks no question if the work has ended") {
    // Doesn't use play(), which judges the requests sent: here a needless question would be the
    // failure, even if nothing goes out.
    Governor player;
    begins(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")(player);
    openMenu(player, "7.base1.building1");
    // The menu was opened with the work still running, so its CANCEL UPGRADE is there to press
    // although the work is over.
    ends(1, RequestEnum::STARBASE_UPGRADE_BUILDING, "7.base1.building1")(player);
    player.press("CANCEL UPGRADE");
    CHECK_FALSE(player.sees("YES"));
}
