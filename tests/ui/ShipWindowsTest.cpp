/*
 * Plays through the windows for ships, fleets and hulls as a user would: it clicks on texts or
 * places, takes the request that the client sends, and checks what the window shows and what the
 * models hold. An Admiral is a player and the server's side in one, so a test can take() an order
 * and then answer() it with the states of the work. quiet() is the counterpart, for clicks that
 * must send nothing. Ships and fleets come from the large base in Player.cpp, so their numbers
 * follow the order in which they are added there.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "platform/Stage.h"
#include "requirements/Requirements.h"
#include "service/language/Localization.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/fleet/DockView.h"
#include "ui/modal/fleet/ShipSelectionView.h"
#include "ui/modal/shipyard/ComponentSelection.h"
#include "ui/modal/shipyard/ShipSchematicView.h"
#include "ui/modal/shipyard/ShipyardView.h"
#include "ui/modal/store/StoreView.h"
#include "util/StringUtil.h"

namespace {

constexpr int DAY = 86'400'000;

std::shared_ptr<View> hulls() {
    // The empty handler stands in for the window that would receive the chosen hull.
    return showView<ShipSchematicView>([](auto& view) { view.pick = [](auto&) {}; });
}

std::shared_ptr<View> idleShips() {
    return showView<ShipSelectionView>([](auto& view) { view.choose = [](auto&) {}; });
}

// Overwrites ship 0 in the latest context's model with an undamaged ship of the given hull, fitted
// in every slot, and opens its refit. A player must exist, because the prototypes and the fleets
// are his.
std::shared_ptr<View> refit(const char* hullName) {
    auto hull = PrototypeModel::instance().getShipPrototype(hullName);
    ShipData data;
    data.id = "7.base1.ship0";
    data.shipName = "Großadmiral Weißen";
    data.currentHealth = 1;
    data.buildState = StarbaseBuildStateEnum::DONE;
    data.modules = fitOut(*hull);
    auto& fleets = Context::latest().get<FleetModel>();
    fleets.importShipData(data);
    // The window gets the model's ship, looked up by its ID, and not the local data, which ends
    // with this function.
    return showView<ShipyardView>([&](auto& view) { view.refitShip(*fleets.getShip(data.id)); });
}

}  // namespace

TEST_CASE("ship windows: texts fit in every language, and a double click acts once") {
    lookThrough({
        [] { return showView<ShipyardView>(); },
        [] { return refit("VUR_Dreadnought1"); },
        hulls,
        idleShips,
        [] { return showView<DockView>(); },
        [] { return refit("SOV_Dreadnought1"); },
        [] { return refit("ROZ_Dreadnought1"); },
        [] {
            // The work lasts a day, so it is still under way while the window is looked through.
            hearOfWork(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7", DAY);
            return showView<ShipyardView>();
        },
        [] {
            hearOfWork(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", DAY);
            StarbaseModel::instance().homeBase()->battleServerAddress = "battle1";  // shows the hint for sieges
            return showView<DockView>();
        },
    });
}

TEST_CASE("ship windows of a new player: texts fit in every language, and a double click acts once") {
    lookThrough({
                    [] { return showView<ShipyardView>(); },
                    hulls,
                    idleShips,
                    [] { return showView<DockView>(); },
                },
                Career::NEW);
}

namespace {

using State = StarbaseTransactionStateEnum;

// Joins the player with the server's side of the connection. connect() runs in the constructor's
// body, when the base classes that bring the context are complete. The press() overloads below
// would hide those of Hand, such as the one for keys, without the using declaration.
struct Admiral : Proxy, Player {
    Admiral() { connect(context); }
    using Hand::press;

    // The server reports that the work on an order reaches these states, one after the other.
    void answer(const ITransactionRequest& request, const std::string& id, std::initializer_list<State> states) {
        // Each state is reported with the token and header of the order, so that the client can
        // match it, and with a duration of 60,000 ms. The pass() that follows is a single step,
        // enough for one frame with the news.
        for (State state : states) hearOfWork(request.token, request.header, id, 60'000, state);
        pass(20);
    }
    // Clicks on the middle of the object, measured on the stage. Unlike the overload for texts it
    // doesn't settle, so tests call settle() afterwards if a window opens.
    void press(const DisplayObject& object) { click(object.bounds(&stage()).center()); }
    void press(const std::string& text) {  // clicks on a text, then calls settle()
        click(text);
        settle();
    }
    std::string nameOf(const std::string& module) {
        return Localization::getString(assetOf(*prototypes().getWeaponPrototype(module)).visibleName);
    }
    // The ship must exist, since the pointer is followed without a check.
    ShipVO& shipOf(int number) { return *fleets().getShip("7.base1.ship" + std::to_string(number)); }
};

}  // namespace

TEST_CASE("shipyard: a ship is ordered as designed, and its work is shown until it is built") {
    Admiral player;
    auto yard = player.open<ShipyardView>();
    player.settle();
    CHECK(player.sees("NO WEAPON FITTED"));
    // Without a weapon the button says "NOT YET", and a click on it must not send an order.
    player.press("NOT YET");
    CHECK(player.quiet());

    player.press(*yard->components().front());
    player.settle();
    player.press("ADD");
    CHECK_FALSE(player.sees("NO WEAPON FITTED"));
    player.press("BUILD");
    auto order = player.take<StarbaseBuildShipRequest>();
    // The design stays visible while the server hasn't answered.
    CHECK(player.sees(player.nameOf(order->modules.front().module)));
    CHECK(player.sees("Pending"));
    // The server chooses the new ship's ID. 99 is far above the numbers of the ships in the base,
    // so it can't be confused with one of them.
    player.answer(*order, "7.base1.ship99", {State::SAVED, State::TIMER_RUNNING});
    player.press(*yard->components().front());  // too late to select another module
    CHECK_FALSE(player.sees("CLEAR SLOT"));
    player.answer(*order, "7.base1.ship99", {State::TIMER_DONE});
    // With the ship finished the yard is free again, so the button for the next order is back.
    CHECK(player.sees("BUILD"));
    CHECK(player.shipOf(99).built);
}

TEST_CASE("hulls: an unknown one can't be selected, and its research leads to the missing laboratory") {
    Player newcomer("en", 1, {1280, 800}, Career::NEW);
    auto list = hulls();
    newcomer.settle();
    newcomer.click("HEAVY FIGHTER");
    newcomer.settle();
    newcomer.click("Research Broadhead");
    newcomer.settle();
    // The list is still the only window: the click on the unknown hull didn't choose it and close
    // the list.
    CHECK(ViewController::instance().currentViews() == std::vector{list});
    auto research = PrototypeModel::instance().getResearchPrototypeByName("Tech_VUR_HeavyFighter2");
    showView<ConstructionInfoView>([&](auto& view) { view.setup(research); });
    newcomer.settle();
    const auto laboratory = newcomer.find("HULL LAB level 4");
    // The test has to stop here if the text is missing, because the point is used next.
    REQUIRE(laboratory);
    // Clicks 20 units left of the place where the text was found, at the same height.
    newcomer.click(Point{laboratory->x - 20, laboratory->y});
    newcomer.settle();
    newcomer.click("BUILD");
    newcomer.settle();
    CHECK(!newcomer.sees("SELECT HULL"));  // the windows have closed, so that the player can place the building
}

TEST_CASE("shipyard: a ship has one shield, which can be exchanged only in its own slot") {
    Admiral player;
    ShipVO ship;
    ship.setPrototype(player.prototypes().getShipPrototype("VUR_Corvette1"));
    auto module = [&](const char* name) { return player.prototypes().getWeaponPrototype(name); };
    // Looks only at the first requirement, so the rule of one shield per ship has to come first in
    // the list that canEquip() returns.
    auto fits = [&](const char* name, const char* slot) {
        return player.context.get<Requirements>().canEquip(module(name), &ship, slot).requirements.front().isMet;
    };
    const char *own = "Corvette1_Defense1", *other = "Corvette1_Defense2";
    ship.equipModule(module("EnergyShield1"), own);
    // The same shield is already in this slot, so fitting it again would change nothing. Another
    // shield may replace it here, but in the second slot it would be one too many.
    CHECK_FALSE(fits("EnergyShield1", own));
    CHECK(fits("KineticShield1", own));
    CHECK_FALSE(fits("KineticShield1", other));
    // A planned module counts before the built one. With the kinetic shield planned, the energy
    // shield is a change again and may be chosen, although it is still built in.
    ship.equipRefitModule(module("KineticShield1"), own);
    CHECK(fits("EnergyShield1", own));

    // Opens the list for the second slot on a copy of the ship, so that the rule checked above has
    // to appear as a text.
    showView<ConstructionView>([&](auto& view) { view.openOn(ship.clone(), other, [](auto&) {}); });
    player.settle();
    player.click("SHIP SHIELDS");
    player.settle();
    CHECK(player.sees("Only one of this kind fits"));
}

TEST_CASE("modules: some help only certain guns, or shields") {
    Admiral player;
    auto module = [&](const char* name) { return player.prototypes().getWeaponPrototype(name); };
    const PrototypeVOPtr hull = player.prototypes().getShipPrototype("VUR_Corvette1");
    // Each row holds a module, equipment that gains nothing from it, and equipment that does. The
    // lens helps the pulse laser and not the particle blaster, whatever its name suggests.
    for (auto [tech, idle, used] : {std::tuple{"ShieldExtender1", "PlastisteelArmor1", "EnergyShield1"},
                                    {"ParticleLens1", "ParticleBlaster1", "PulseLaser1"}}) {
        CHECK_FALSE(Requirements::helps(*module(tech), {hull, module(idle)}));
        CHECK(Requirements::helps(*module(tech), {hull, module(used)}));
    }
}

TEST_CASE("refit: the ship changes when it is done; after a refusal the window keeps the design") {
    // Runs twice with the same design: once the refit is finished, once the server refuses it.
    for (State end : {State::TIMER_DONE, State::FAILED}) {
        CAPTURE(end);
        Admiral player;
        // A copy, to be compared with the ship after the answer.
        const SlotModules before = player.shipOf(3).modules();
        const int damage = player.shipOf(3).shipDps();
        auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(3)); });
        player.settle();
        CHECK(player.sees("NO CHANGES"));
        player.press(*yard->components().front());
        player.settle();
        player.press("CLEAR SLOT");
        // Clearing a slot changes only the plan; the ship keeps its firepower until the work is
        // done.
        CHECK(player.shipOf(3).shipDps() == damage);
        player.press("REFIT");
        auto order = player.take<StarbaseRefitShipRequest>();
        // The order names only the slots that change, and an empty module means that the slot is
        // cleared.
        REQUIRE(order->modules.size() == 1);
        CHECK(order->modules.front().module.empty());
        // A refusal comes at once, without the states of accepted and running work.
        if (end == State::TIMER_DONE) player.answer(*order, "7.base1.ship3", {State::SAVED, State::TIMER_RUNNING});
        player.answer(*order, "7.base1.ship3", {end});
        const bool done = end == State::TIMER_DONE;
        // Comparing with done covers both runs: after the work the firepower must be lower, and
        // after a refusal it must not be. The next check does the same for the modules, with the
        // sense reversed.
        CHECK((player.shipOf(3).shipDps() < damage) == done);
        CHECK((player.shipOf(3).modules() == before) == !done);
        // In both runs the ship holds no plan any more. After a refusal the design lives on in the
        // window alone, which is why "NO CHANGES" may appear only when the work was done.
        CHECK(player.shipOf(3).refitModules().empty());
        CHECK(player.sees("NO CHANGES") == done);
    }
}

TEST_CASE("refit: the chosen modules and name are kept if the player is led away, until he closes the window") {
    Admiral player;
    auto open = [&] {
        auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(3)); });
        player.settle();
        return yard;
    };
    auto yard = open();
    player.press(*yard->components().front());
    player.settle();
    player.press("CLEAR SLOT");
    // This place in the window opens the question for the ship's name; other tests click on it
    // too.
    player.click(yard->toGlobal({40, 71}));
    player.settle();
    player.type("Xanthippe");
    player.press("OK");
    // The player leaves the base without closing the window himself, so the design has to survive.
    player.context.events.dispatch(StateEvent(StateEvent::GAME_STARBASE_CLEANUP));
    player.settle();
    open();
    CHECK(player.sees("Xanthippe"));
    CHECK(player.sees("REFIT NOW"));
    // Closing the window by key gives the design up, so the next one starts from the ship as it
    // is.
    player.press(SDLK_ESCAPE);
    open();
    CHECK(player.sees("NO CHANGES"));
}

TEST_CASE("costs beyond the depots' capacity: palladium pays for repairs, but not for refits") {
    constexpr const char* TOO_DEAR = "This costs more than your depots can hold";
    Admiral player;
    player.baseline.players.front()->premium = 100'000;
    // Without depots and command center the base can hold so little that the costs exceed its
    // capacity. The change reaches the client with apply().
    std::erase_if(player.baseline.buildings, [](auto& one) {
        const std::string& kind = PrototypeModel::instance().getBuildingPrototype(one->type)->itemClass();
        return kind == TypeEnum::RESOURCE_DEPOT || kind == TypeEnum::COMMAND_CENTER;
    });
    player.apply();
    auto dock = player.open<DockView>();
    player.settle();
    player.press("REPAIR");
    CHECK(player.sees(TOO_DEAR));
    CHECK(player.quiet());
    player.press("OK");
    player.press("REPAIR NOW");
    auto order = player.take<StarbaseRepairFleetRequest>();
    CHECK(order->purchaseType == PurchaseTypeEnum::INSTANT);
    // The price is taken from the wallet before the server answers, and the order must name the
    // same sum: if 99,880 are left of 100,000, it has to say 120.
    CHECK(order->expectedCost.hardCurrencyCost == 100'000 - int(currentUser().wallet.premium()));
    dock->destroy();

    auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(3)); });
    player.settle();
    player.click(yard->toGlobal({40, 71}));
    player.settle();
    player.type("Xanthippe");
    player.press("OK");
    // Neither button may send an order, not even the one for palladium. "OK" closes the message,
    // so that the next button can be reached.
    for (const char* button : {"REFIT", "REFIT NOW"}) {
        player.press(button);
        CHECK(player.sees(TOO_DEAR));
        player.press("OK");
    }
    CHECK(player.quiet());
}

TEST_CASE("dock: a ship's place can be clicked on its whole visible shape") {
    // TIP is part of the flagship's place, but within the bounding box of the next one.
    constexpr Point OTHER{100, 268}, TIP{266, 213};
    Admiral player;
    auto dock = player.open<DockView>();
    player.settle();
    // The first click chooses another place, so that the second has something to change. If TIP
    // went to the neighbour whose box surrounds it, "REMOVE SHIP" would empty that place and the
    // first one would keep its ship.
    for (const Point& at : {OTHER, TIP}) player.click(dock->toGlobal(at));
    player.press("REMOVE SHIP");
    CHECK(player.take<StarbaseUpdateFleetRequest>()->ships.front().empty());
}

TEST_CASE("dock: a fleet launches only if it is armed and the base has enough power") {
    Admiral player;
    player.open<DockView>();
    player.settle();
    player.press("REMOVE SHIP");
    CHECK(player.take<StarbaseUpdateFleetRequest>()->ships.front().empty());
    CHECK(player.sees("NO FLAGSHIP"));
    player.press("ADD SHIP");
    player.press("CORVETTE");
    player.press("HEALTH");  // on the card of the only idle corvette
    // The idle ships start at number 7 with a destroyer, so the corvette behind it is number 8.
    CHECK(player.take<StarbaseUpdateFleetRequest>()->ships.front() == "7.base1.ship8");

    ShipVO& flagship = player.shipOf(8);
    // Keeps a copy, so that the fleet can be armed again and the second refusal has the missing
    // power as its only cause.
    const SlotModules fitted = flagship.modules();
    flagship.setModules({});
    player.press("LAUNCH FLEET");
    CHECK(player.quiet());
    flagship.setModules(fitted);
    // The large base has two reactors, so they are removed until no more is found.
    while (auto reactor = player.model().getBuildingByClass("ReactorStation"))
        player.model().removeBuildingByID(reactor->id);
    // The buildings were changed directly in the model; this update makes the open window show the
    // result.
    player.fleets().updateFleet();
    CHECK(player.sees("REACTOR TOO WEAK"));
    player.press("LAUNCH FLEET");
    CHECK(player.quiet());
}

TEST_CASE("ship picker: if only ships of other classes are free, it says so") {
    Admiral player;
    player.open<DockView>();
    player.settle();
    player.press("REMOVE SHIP");
    idleShips();
    player.settle();
    const char* const OTHERS = "Only ships of other classes are free. Click the chosen class again to see them all.";
    // The first click chooses the class, the second clears the choice. No battleship is idle, so
    // the hint must show after the first click and be gone after the second.
    for (const bool chosen : {true, false}) {
        player.press("BATTLESHIP");
        CHECK(player.sees(OTHERS) == chosen);
    }
}

TEST_CASE("dock: a fleet's button and its status say the same about where it is") {
    Admiral player;
    player.open<DockView>();
    FleetVO& fleet = *player.fleets().getFleet("7.base1.fleet0");
    fleet.setSector("sector.1");
    const struct {
        FleetStateEnum state;
        const char* target;
        const char* words;
    } cases[] = {{FleetStateEnum::OUT, "", "AWAY"},
                 {FleetStateEnum::DEFENDING, "7.base1", "DEFENDING"},
                 {FleetStateEnum::FORCED_RECALLING, "", "RETURNING"}};
    for (auto& one : cases) {
        CAPTURE(one.words);
        fleet.state = one.state;
        fleet.defendTarget = one.target;
        player.fleets().updateFleet();
        player.settle();
        // sight() gives the visible texts with bars between them. Searching with the bars finds
        // only whole texts, so a longer sentence that contains the word doesn't count.
        const std::string sight = player.sight(), words = std::string(" | ") + one.words + " |";
        CHECK(sight.find(words) != sight.npos);
        // If the first and the last match are at different places, the word is there at least
        // twice: on the button and in the status.
        CHECK(sight.find(words) != sight.rfind(words));
    }
}

TEST_CASE("dock: it explains how a fleet defends the base, before and during an attack") {
    Admiral player;
    player.open<DockView>();
    player.settle();
    const char *const BEFORE = "Launch the fleet, then click on your base on the map to have it defended.",
                      *const NOW =
                          "Your base is under attack. Launch the fleet, then click on the attacker on the map "
                          "and join the battle.";
    for (const bool besieged : {false, true}) {
        // A battle server's address marks the base as under attack, and an empty one means peace.
        player.model().homeBase()->battleServerAddress = besieged ? "battle1" : "";
        // The explanation appears after the pointer has rested on the button for a while, hence
        // the second that passes.
        player.point(*player.find("DEFEND BASE"));
        player.pass(1000);
        CHECK(player.sees(NOW) == besieged);
        CHECK(player.sees(BEFORE) != besieged);
        // Moves the pointer away, so that the old explanation is gone before the next round.
        player.point({5, 5});
        player.pass(1000);
    }
    // The loop ends with the base under attack. Now the explanation must be visible without the
    // pointer on the button, and repairs must still be offered.
    player.fleets().updateFleet();
    CHECK(player.sees("REPAIR"));
    CHECK(player.sees(NOW));
}

TEST_CASE("dock: no click sends an order if there is no fleet") {
    Admiral player;
    // The model hands out its list as const, so the cast is needed to empty it. This comes before
    // the window opens, which therefore never shows a fleet.
    const_cast<RecordList<FleetVO>&>(player.fleets().fleets()).clear();
    player.open<DockView>();
    player.settle();
    // Clicks on the place of each visible text, whether it is a button or not.
    for (Point word : player.words()) player.click(word);
    CHECK(player.quiet());
}

TEST_CASE("dock: ticked fleets launch with the shown one, and a refusal shows a toast") {
    struct Recorder : Object {
        // Keeps the text of the latest toast; an empty text means that none was heard.
        void hear(ToastEvent& event) { told = event.nextString(); }
        std::string told;
    };
    Admiral player;
    auto recorder = make<Recorder>();
    player.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Recorder::hear>(recorder.get()));
    auto dock = player.open<DockView>();
    player.settle();
    // Ticks both fleets, including the one on show. The order must name that one once and not
    // twice.
    for (Point tick : {Point{95, 70}, {185, 70}}) player.click(dock->toGlobal(tick));
    player.click("LAUNCH FLEET");
    auto order = player.take<StarbaseLaunchFleetRequest>();
    CHECK(order->fleets == std::vector<std::string>{"7.base1.fleet0", "7.base1.fleet1"});
    CHECK(dock->closing());
    // A toast before the answer would make the check after the refusal worthless.
    CHECK(recorder->told.empty());
    player.answer(*order, "", {State::FAILED});
    CHECK(recorder->told == "CodeString.Refusal.other");
}

TEST_CASE("fleet name: it is shown as typed, and sent with escaped markup characters") {
    Admiral player;
    auto dock = player.open<DockView>();
    player.settle();
    player.click(dock->toGlobal({700, 195}));
    player.settle();
    player.type("I <3 war");
    player.press("OK");
    CHECK(player.sees("I <3 war"));
    const std::string sent = player.take<StarbaseRenameFleetRequest>()->newName;
    CHECK(sent == "I &lt;3 war");
    // Sends the escaped name back, as the server would. The window has to turn it into the typed
    // text again, or it would show "&lt;" instead of "<".
    player.baseline.fleets.front()->name = sent;
    player.apply();
    CHECK(player.sees("I <3 war"));
}

TEST_CASE("ship name: a new one costs the announced price, even while refits are cheaper") {
    Admiral player;
    // This event makes refits cheaper. The price of the name must stay at 45,000 in the question,
    // in the yard and in the order.
    player.buff("Event_Yards");
    player.apply();
    auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(3)); });
    player.settle();
    player.click(yard->toGlobal({40, 71}));
    player.settle();
    CHECK(player.sight().find("45,000 credits") != std::string::npos);
    player.type("Xanthippe");
    player.press("OK");
    CHECK(player.sees("45,000"));
    // Ship 3 belongs to the first fleet, so the window announces that she leaves it during the
    // work.
    CHECK(player.sees("LEAVES HER FLEET FOR NOW"));
    player.press("REFIT");
    CHECK(player.take<StarbaseRefitShipRequest>()->expectedCost.creditsCost == 45'000);
}

TEST_CASE("ship card: the cargo includes the bonus of the hull") {
    Admiral player;
    // Has no modules, so the cargo on the card can come only from the hull.
    player.ship("VUR_Transport3", {});
    player.apply();
    idleShips();
    player.settle();
    player.press("TRANSPORT");
    const double bare = player.prototypes().getShipPrototype("VUR_Transport3")->getValue("cargo").number();
    // The hull adds 40 percent to its own cargo: 1,000 would be shown as 1,400.
    CHECK(player.sees("Cargo " + StringUtil::commaFormatNumber(1.4 * bare)));
}

TEST_CASE("repair: the ships' health rises while the work is under way") {
    Admiral player;
    player.open<DockView>();
    player.settle();
    player.click("REPAIR");
    auto order = player.take<StarbaseRepairFleetRequest>();
    CHECK(order->fleetId == "7.base1.fleet0");
    CHECK(player.sees("Pending"));
    CHECK(player.sees("REPAIRING"));
    CHECK_FALSE(player.sees("REMOVE SHIP"));
    player.answer(*order, order->fleetId, {State::SAVED, State::TIMER_RUNNING});
    // Half of the 60 seconds that answer() announces. Ship 1 started with a health of 0.6, so any
    // progress lifts it above that.
    player.pass(30000);
    CHECK(player.shipOf(1).currentHealth() > 0.6);
    player.answer(*order, order->fleetId, {State::TIMER_DONE});
    CHECK(player.sees("REMOVE SHIP"));
}

TEST_CASE("repair: one for palladium is shown at once, and undone if the server refuses") {
    Admiral player;
    player.open<DockView>();
    player.settle();
    player.click("REPAIR NOW");
    // The fleet is shown as repaired before the server has said anything.
    CHECK(player.sees("100%"));
    auto order = player.take<StarbaseRepairFleetRequest>();
    hearOfWork(order->token, RequestEnum::STARBASE_REPAIR_FLEET, order->fleetId, 0, State::SAVED);
    player.answer(*order, order->fleetId, {State::FAILED});
    // The refusal has to bring back the exact health from before, although the work was already
    // reported as saved.
    CHECK(player.shipOf(1).currentHealth() == 0.6);
    CHECK(player.sees("REPAIR NOW"));
}

TEST_CASE("repair: one fleet can be repaired right after another") {
    Admiral player;
    currentUser().wallet.overridePremium(1000);
    auto dock = player.open<DockView>();
    player.settle();
    for (const char* fleet : {"7.base1.fleet0", "7.base1.fleet1"}) {
        // Compares as a string, because two pointers would be compared by address. In the second
        // round the click chooses the other fleet.
        if (fleet == std::string("7.base1.fleet1")) player.click(dock->toGlobal({165, 110}));
        player.click("REPAIR NOW");
        auto order = player.take<StarbaseRepairFleetRequest>();
        CHECK(order->fleetId == fleet);
        // some servers only say that an immediate repair is saved
        hearOfWork(order->token, RequestEnum::STARBASE_REPAIR_FLEET, fleet, 0, State::SAVED);
        player.pass(20);
    }
    // These repairs are over: the refusal of another one damages no ship, and the store lists no work.
    FleetVO& first = *player.fleets().getFleet("7.base1.fleet0");
    // Orders through the controller instead of a button. The fleet is whole by now, so a refusal
    // must leave it at 1 and not fall back to the 0.6 from before the first repair.
    player.context.get<TransactionController>().dockRepairShip(first, PurchaseTypeEnum::NORMAL);
    player.answer(*player.take<StarbaseRepairFleetRequest>(), first.id, {State::FAILED});
    CHECK(player.shipOf(1).currentHealth() == 1);
    player.open<StoreView>();
    player.settle();
    // Work that was left behind would be listed with no time remaining.
    CHECK_FALSE(player.sees("00s"));
}

TEST_CASE("cancelled work: new work can be ordered at once, but not by a second click on YES") {
    Admiral player;
    currentUser().wallet.overridePremium(10'000);
    // Returns a function that takes the request to cancel and confirms it. It keeps a reference to
    // the order, which must outlive it, and its own copy of the ID.
    auto stopped = [&](const ITransactionRequest& order, const std::string& id) {
        return [&player, &order, id] {
            player.take<StarbaseCancelTransactionRequest>();
            player.answer(order, id, {State::CANCELLED});
        };
    };
    auto dock = player.open<DockView>();
    player.settle();
    player.click("REPAIR");
    auto repair = player.take<StarbaseRepairFleetRequest>();
    player.answer(*repair, repair->fleetId, {State::SAVED, State::TIMER_RUNNING});
    player.press("CANCEL");
    // The confirmation arrives between the two clicks, when the fleet can already be repaired
    // again. The second click must not order that.
    player.clickTwice(*player.find("YES"), stopped(*repair, repair->fleetId), 300);
    CHECK(player.quiet());
    // A deliberate click does order new work, without waiting.
    player.click("REPAIR");
    player.take<StarbaseRepairFleetRequest>();
    dock->destroy();

    auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(7)); });
    player.settle();
    player.press(*yard->components().front());
    player.settle();
    player.press("CLEAR SLOT");
    player.click("REFIT");
    auto refit = player.take<StarbaseRefitShipRequest>();
    player.answer(*refit, "7.base1.ship7", {State::SAVED, State::TIMER_RUNNING});
    player.press("CANCEL");
    player.press("YES");
    // Here the confirmation comes only after the window has settled, so the function is called
    // directly.
    stopped(*refit, "7.base1.ship7")();
    player.click("REFIT");
    player.take<StarbaseRefitShipRequest>();
}

TEST_CASE("scrapping: the question names what a ship brings") {
    Admiral player;
    auto yard = player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(7)); });
    player.settle();
    player.press(*yard->components().front());
    player.settle();
    player.press("ADD");  // a module that isn't built yet brings nothing
    player.press("SCRAP");
    // The sum is that of the ship as built, without the module just added to the design.
    CHECK(player.sees(StringUtil::commaFormatNumber(player.shipOf(7).scrapCosts().alloy)));
    CHECK(player.quiet());
    // The first click only asked. The same word is now the answer in the question, and sends the
    // order.
    player.press("SCRAP");
    CHECK(player.take<StarbaseRecycleShipRequest>()->shipPersistence == "7.base1.ship7");
    CHECK(yard->closing());
}

TEST_CASE("scrapping: a ship isn't scrapped if its refit has begun during the question") {
    Admiral player;
    player.open<ShipyardView>([&](auto& view) { view.refitShip(player.shipOf(7)); });
    player.press("SCRAP");
    // The server reports the refit while the question is still open, so the confirmation that
    // follows comes too late.
    hearOfWork(1, RequestEnum::STARBASE_REFIT_SHIP, "7.base1.ship7", DAY);
    player.press("SCRAP");
    CHECK(player.quiet());
}

TEST_CASE("shipyard: without a free berth no ship is ordered, and no resources are bought for it") {
    for (const char* button : {"BUILD", "GET RESOURCES"}) {
        Admiral player;
        // With as many berths as built ships, none is free.
        player.fleets().maxAvailableShipSlots = player.fleets().builtShipCount();
        // The second round takes all the alloy away, so that the yard offers "GET RESOURCES" in
        // place of "BUILD". The missing berth has to be noticed before anything is bought.
        if (button != std::string("BUILD")) player.base().withdraw(player.base().stock().alloy, CurrencyEnum::ALLOY);
        auto yard = player.open<ShipyardView>();
        player.settle();
        player.press(*yard->components().front());
        player.settle();
        player.press("ADD");
        player.press(button);
        CHECK(player.sees("NO FREE BERTH"));
        CHECK(player.quiet());
    }
}
