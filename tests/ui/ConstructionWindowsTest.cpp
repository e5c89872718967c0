/*
 * Drives the base's construction, research, refit, repair and scrapping windows through a
 * simulated player, and checks both what stands on screen and which requests go out. The first two
 * tests hand lists of window openers to lookThrough; the others create their own player, open a
 * window, press buttons by caption and take() the request that results. Changes to the server's
 * side of the game are written into the player's baseline and published with apply(), replies to
 * an order come through answer(), and work that the test didn't order is announced with
 * hearOfWork(). Models and views are singletons, so the openers look up what they need only when
 * they are called.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include "controller/command/GameCommands.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/starbase/Building.h"
#include "model/mission/BlueprintModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Entity.h"
#include "pack/tables/GameTables.h"
#include "presenter/starbase/IStarbasePresenter.h"
#include "requirements/Purchases.h"
#include "service/server/incoming/data/StarbaseRecords.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/ui/Governor.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/hud/StarbaseView.h"
#include "ui/modal/building/RefitBuildingView.h"
#include "ui/modal/building/RepairBaseView.h"
#include "ui/modal/construction/ConstructionInfoView.h"
#include "ui/modal/construction/ConstructionView.h"
#include "ui/modal/information/ResourceModalView.h"
#include "ui/modal/information/StatInformationView.h"
#include "ui/modal/motd/DailyRewardView.h"
#include "util/StringUtil.h"

namespace {

// The class is the building's name without its level, "PointDefensePlatform" and not
// "PointDefensePlatform3". The result can be null: the scrapping test relies on that to see that
// the turret is gone.
std::shared_ptr<BuildingVO> buildingOf(const char* itemClass) {
    return StarbaseModel::instance().getBuildingByClass(itemClass);
}

// Opens nothing yet: each call of the returned function opens a new window. The captures are by
// value because that function outlives this call, but only the pointers are copied, so group and
// item must point to text that lives as long, such as literals.
Open catalogue(ConstructionView::Mode mode, const char* group, const char* item = "") {
    return [=] { return showView<ConstructionView>([=](auto& view) { view.openOn(mode, group, item); }); };
}

// Takes a building that the player owns as well as a bare prototype, since a BuildingVO pointer
// converts to PrototypePtr. The inner lambda holds item by reference, so it must not be called
// after this function has returned.
std::shared_ptr<View> about(PrototypePtr item) {
    return showView<ConstructionInfoView>([&](auto& view) { view.setup(item); });
}

// The name includes the level, as in "CommandCenter1". It is looked up when the window opens, so
// an opener can be put in a list before the data that it names is ready.
Open aboutBuilding(const char* name) {
    return [=] { return about(PrototypeModel::instance().getBuildingPrototype(name)); };
}

Open aboutResearch(const char* name) {
    return [=] { return about(PrototypeModel::instance().getResearchPrototypeByName(name)); };
}

}  // namespace

TEST_CASE("base windows: texts fit in every language, and a double click acts once") {
    lookThrough({
        catalogue(ConstructionView::BUILD, "StarbaseStructure"),
        catalogue(ConstructionView::BUILD, "Infrastructure"),
        catalogue(ConstructionView::BUILD, "Defense"),
        catalogue(ConstructionView::RESEARCH, "DefenseDesignFacility"),
        catalogue(ConstructionView::RESEARCH, "WeaponsDesignFacility", "BaseWeapons"),
        catalogue(ConstructionView::RESEARCH, "AdvancedTechFacility"),
        [] {
            // This overload lists the modules for one slot of a building. The callback does
            // nothing, because no test of this list looks at which module was chosen.
            return showView<ConstructionView>(
                [](auto& view) { view.openOn(buildingOf("PointDefensePlatform"), "BaseTurretWeapon", [](auto&) {}); });
        },
        aboutBuilding("ShieldGenerator1"),
        aboutBuilding("CommandCenter1"),
        aboutBuilding("WeaponsDesignFacility1"),
        aboutBuilding("StarbaseArm"),
        [] { return about(buildingOf("PointDefensePlatform")); },
        aboutResearch("Tech_SentinelMount2"),
        aboutResearch("Tech_SentinelMount5"),
        aboutResearch("Tech_ParticleBlaster_Rare"),
        aboutResearch("Tech_SentinelMount_Epic"),
        [] {
            // A gun is mounted first so that the refit window has a filled slot to show. The list
            // for the new player opens the same window without mounting one.
            auto gun = PrototypeModel::instance().getWeaponPrototype("SentinelMount_Legendary");
            buildingOf("PointDefensePlatform")->equipModule(gun, "BaseTurretWeapon");
            return showView<RefitBuildingView>(
                [](auto& view) { view.setBuildingVO(buildingOf("PointDefensePlatform")); });
        },
        [] {
            // Health is a fraction of the whole: 0.4 leaves the depot damaged, so that the repair
            // window has something to list.
            buildingOf("ResourceDepot")->setCurrentHealth(0.4);
            return showView<RepairBaseView>();
        },
        [] {
            return showView<StatInformationView>(
                [](auto& view) { view.setUp(PrototypeModel::instance().getBuildingPrototype("CommandCenter8")); });
        },
    });
}

TEST_CASE("base windows of a new player: texts fit in every language, and a double click acts once") {
    lookThrough({
                    catalogue(ConstructionView::BUILD, "Infrastructure"),
                    catalogue(ConstructionView::BUILD, "Research"),
                    catalogue(ConstructionView::RESEARCH, "DefenseDesignFacility"),
                    catalogue(ConstructionView::RESEARCH, "ShipDesignFacility"),
                    [] {
                        return showView<ConstructionView>([](auto& view) {
                            view.openOn(buildingOf("PointDefensePlatform"), "BaseTurretWeapon", [](auto&) {});
                        });
                    },
                    aboutBuilding("WeaponsDesignFacility1"),
                    [] { return about(buildingOf("CommandCenter")); },
                    [] { return about(buildingOf("Dock")); },
                    aboutBuilding("StarbasePlatformA"),
                    aboutBuilding("PointDefensePlatform1"),
                    aboutResearch("Tech_SentinelMount2"),
                    aboutResearch("Tech_DroneBay1"),
                    [] {
                        return showView<RefitBuildingView>(
                            [](auto& view) { view.setBuildingVO(buildingOf("PointDefensePlatform")); });
                    },
                },
                Career::NEW);
}

using State = StarbaseTransactionStateEnum;

TEST_CASE("research: while one is under way, ordering the next offers to speed it up") {
    Governor player;
    catalogue(ConstructionView::RESEARCH, "WeaponsDesignFacility", "BaseWeapons")();
    player.settle();
    player.press("RESEARCH");  // of the first research that can begin
    // The first press only opened the details of the project; this one gives the order, after
    // which no window is left open.
    player.press("RESEARCH");
    auto order = player.take<StarbaseResearchRequest>();
    CHECK(order->purchaseType == PurchaseTypeEnum::NORMAL);
    // The request counts in milliseconds and the prototype in seconds: a research of 90 seconds
    // must be ordered with 90 * 1000 = 90000.
    CHECK(order->expectedCost.time_cost_milliseconds ==
          player.researchOf(order->researchPrototype.c_str())->buildTimeSeconds() * 1000);
    CHECK(player.windows() == 0);
    // The states arrive in this order: the order is accepted, then its timer runs. A research
    // order names no building, so the test makes up the id that the other tests take from
    // order->buildingPersistence.
    player.answer(*order, "7.base1.research99", {State::SAVED, State::TIMER_RUNNING});

    catalogue(ConstructionView::RESEARCH, "")();  // an empty group: the page that was open last
    player.settle();
    CHECK(player.sees("TURRET WEAPONS"));
    player.lookAt(player.researchOf(order->researchPrototype.c_str()));
    CHECK(player.sees("SPEED UP"));  // this research is under way
    CHECK_FALSE(player.sees("RESEARCH NOW"));
    player.press(SDLK_ESCAPE);
    player.settle();
    player.lookAt(player.researchOf("Tech_Railgun4"));
    // While the first research still has time left, SPEED UP leads to the store; once that time is
    // over, it must not. The round with time left has to come first, since time that has passed
    // can't be taken back.
    for (bool inTime : {true, false}) {
        player.press("RESEARCH NOW");
        CHECK(player.sees("CREWS BUSY"));
        CHECK(player.quiet());
        // The hour passes while the question is already on screen, so the remaining time has to be
        // judged when SPEED UP is pressed, not when the question opened.
        if (!inTime) player.pass(3'600'000);
        player.press("SPEED UP");
        CHECK(player.sees("STORE") == inTime);
        if (!inTime) break;
        player.press(SDLK_ESCAPE);
        player.settle();
    }
}

TEST_CASE("construction: a window says what would allow another building, and which hull takes a module") {
    Player player("en", 1, {1280, 800}, Career::NEW);
    // Both entries must deduce to the same pair of Open and const char*, or the braced list would
    // have no common type to loop over.
    for (auto [open, hint] : {std::pair{aboutBuilding("Pylon1"), "Upgrade COMMAND CENTER first"},
                              {aboutResearch("Tech_DroneBay1"), "Slot: DRONE BAY. First hull with one: Colossus"}}) {
        auto window = open();
        player.settle();
        CHECK_MESSAGE(player.sees(hint), hint);
        window->destroy();
        player.settle();
    }

    // no command center allows more than nine turrets
    auto& buildings = player.baseline.buildings;
    (*std::ranges::find(buildings, "CommandCenter1", &BuildingData::type))->type = "CommandCenter9";
    // The command center was raised to level 9 above, so a low level can't be the reason that the
    // window gives. These nine turrets come on top of what the base already has, which makes the
    // count at least nine.
    for (int i = 0; i < 9; ++i) player.building("PointDefensePlatform1");
    player.apply();
    aboutBuilding("PointDefensePlatform1")();
    player.settle();
    CHECK(player.sees("Maximum count reached"));
}

TEST_CASE("construction: the projects that a laboratory makes possible stand below their title") {
    Player player;
    aboutBuilding("WeaponsDesignFacility1")();
    player.pass(600);
    // value() throws if the text isn't on screen, so a missing title or project fails the test
    // too. A larger y is further down.
    const double title = player.find("New projects: 3").value().y;
    for (const char* project : {" • Strike Cannon I", " • Plasma Missile I", " • Point Defense Cluster I"})
        CHECK(player.find(project).value().y > title);
}

TEST_CASE("construction: at its last level, whatever that is, a building is offered no upgrade") {
    Player player;
    player.building("Dock4");
    player.apply();
    for (const std::string next : {"Dock5", ""}) {
        CAPTURE(next);
        // The next level is set here instead of being read from the game data, so the test holds
        // however many levels docks have: with "Dock5" the upgrade must be offered, with no next
        // level it must not.
        player.prototypes().getBuildingPrototype("Dock4")->overrideValue("upgrade", next);
        // The second window is asked about Dock1 although the base has Dock4. It must go by the
        // building that stands there, not by the level it was asked about.
        for (auto& open : {catalogue(ConstructionView::BUILD, "Fleets"), aboutBuilding("Dock1")}) {
            auto window = open();
            player.settle();
            CHECK(player.sees("UPGRADE") == !next.empty());
            window->destroy();
            player.settle();
        }
    }
}

TEST_CASE("research: values keep their places in the rows when work ends") {
    Player player;
    catalogue(ConstructionView::RESEARCH, "DefenseDesignFacility", "Armor")();
    player.settle();
    // One second of fleet repair is left when the words are noted; the second call with the same
    // token and no time left ends it. Neither has to do with the armor research on screen, so the
    // list must look the same before and after.
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", 1000);
    // The list is scrolled before the words are noted, so the comparison is made on a list that
    // isn't at its top.
    player.wheel(*player.find("ARMOR"), -4);
    const auto before = player.words();
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_FLEET, "7.base1.fleet1", 0, StarbaseTransactionStateEnum::SAVED);
    CHECK(player.words() == before);
}

TEST_CASE("research: the list opens at a finished laboratory, or else at one that is being built") {
    Player player("en", 1, {1280, 800}, Career::NEW);
    // Gives no group, so the window has to choose the page itself. It is destroyed afterwards so
    // that the next call makes a new window, which chooses again.
    auto opensAt = [&](const char* content) {
        auto window = catalogue(ConstructionView::RESEARCH, "")();
        player.settle();
        CHECK(player.sees(content));
        window->destroy();
        player.settle();
    };
    opensAt("ARMOR");
    // building() returns the new record by reference, so its state can still be changed before
    // apply() publishes it.
    player.building("WeaponsDesignFacility1").buildState = StarbaseBuildStateEnum::BUILDING;
    player.apply();
    opensAt("PROJECTILE WEAPONS");
    // Without a state of its own this laboratory counts as finished, so it must win over the
    // weapons laboratory, which was added earlier but is still being built.
    player.building("ShipDesignFacility1");
    player.apply();
    opensAt("TALON");
}

TEST_CASE("research: every new laboratory opens on a list with a project that can begin") {
    Player player("en", 1, {1280, 800}, Career::NEW);
    for (const char* laboratory :
         {"DefenseDesignFacility", "ShipDesignFacility", "AdvancedTechFacility", "WeaponsDesignFacility"}) {
        CAPTURE(laboratory);
        // The player is kept from round to round, so the laboratories add up: in the last round
        // all four stand, and the group passed below still has to decide which list opens.
        player.building(laboratory + std::string("1"));
        player.apply();
        catalogue(ConstructionView::RESEARCH, laboratory)();
        player.settle();
        player.click("RESEARCH");  // without such a project, this is the window's title
        player.settle();
        // This heading belongs to the details of a project, so seeing it proves that the click
        // above hit a project's button and not the title.
        CHECK(player.sees("REQUIREMENTS"));
        // Both the list and the details are open by now, and the next round must start without
        // either.
        ViewController::instance().destroyAllViews();
        player.settle();
    }
}

TEST_CASE("GET RESOURCES: palladium pays for missing resources; without palladium they are only named") {
    for (int palladium : {0, 1000}) {
        CAPTURE(palladium);
        Governor player;
        player.baseline.bases.front()->stock.energy = 0;
        player.baseline.players.front()->premium = palladium;
        player.apply();
        player.lookAt(buildingOf("PointDefensePlatform"));
        player.press("GET RESOURCES");
        // The reference outlives the pointer that buildingOf returned, so it is good only as long
        // as the model keeps the building.
        const BuildingVO& turret = *buildingOf("PointDefensePlatform");
        auto next = player.prototypes().getBuildingPrototype(turret.getValue("upgrade").text());
        // The missing amount comes from the same Purchases rules that price an order, so the test
        // needs no number that would change with the game data.
        const double missing = player.context.get<Purchases>().checkCost(*next).missing.energy;
        CHECK(player.sees("-" + StringUtil::commaFormatNumber(missing)));
        if (palladium == 0) {
            player.press("OK");
            CHECK(player.quiet());
            continue;
        }
        // The first press brought up the list of what is missing; this one agrees to pay for it.
        player.press("GET RESOURCES");
        auto order = player.take<StarbaseUpgradeBuildingRequest>();
        CHECK(order->purchaseType == PurchaseTypeEnum::GET_RESOURCES);
        // The palladium is taken from the wallet when the order goes out, before any reply. If 940
        // of the 1000 are left, the request must name 1000 - 940 = 60.
        CHECK(order->expectedCost.hardCurrencyCost == palladium - int(currentUser().wallet.premium()));
        CHECK(player.windows() == 0);
    }
}

TEST_CASE("missing resources: a click on one opens the store, and a second click buys nothing there") {
    Governor player;
    player.baseline.players.front()->premium = 1000;
    player.baseline.bases.front()->stock.energy = 0;
    player.apply();
    player.lookAt(buildingOf("PointDefensePlatform"));
    const BuildingVO& turret = *buildingOf("PointDefensePlatform");
    auto next = player.prototypes().getBuildingPrototype(turret.getValue("upgrade").text());
    // These are the full costs, not the missing part, because the window shows the price of each
    // resource and the clicks below find it by that number.
    const Resources costs = player.context.get<Purchases>().checkCost(*next).costs;
    player.click(StringUtil::commaFormatNumber(costs.alloy));  // there is enough alloy
    player.settle();
    CHECK(!player.sees("STORE"));
    player.clickTwice(*player.find(StringUtil::commaFormatNumber(costs.energy)), {}, 500);
    player.settle();
    CHECK(player.sees("STORE"));
    // The player has 1000 palladium, so a purchase wouldn't have failed for lack of it: the second
    // click really must not have hit an offer.
    CHECK(player.quiet());
}

TEST_CASE("upgrade: the building's window shows the one under way, and then offers the next one") {
    Governor player;
    player.lookAt(buildingOf("PointDefensePlatform"));
    player.press("UPGRADE");
    auto order = player.take<StarbaseUpgradeBuildingRequest>();
    // From here the upgrade is under way, which is why the window opened next has to offer CANCEL
    // in place of UPGRADE NOW.
    player.answer(*order, order->buildingPersistence, {State::SAVED, State::TIMER_RUNNING});
    player.lookAt(buildingOf("PointDefensePlatform"));
    CHECK_FALSE(player.sees("UPGRADE NOW"));
    player.press("CANCEL");
    CHECK(player.sees("STOP WORK"));
    // Declining must leave the upgrade running, since it is completed below.
    player.press("NO");

    // The first building of the baseline is the turret. Its record has to be at level 4 before the
    // timer is reported as done, so that the open window finds the new level when it changes.
    player.baseline.buildings.front()->type = "PointDefensePlatform4";
    player.apply();
    player.answer(*order, order->buildingPersistence, {State::TIMER_DONE});
    player.pass(1000);  // the changed window ignores clicks for a moment
    player.press("UPGRADE");
    // The price tells which level was ordered: from level 4 the next one is 5, so a window that
    // still offered the old upgrade would send the cost of level 4.
    const int credits = player.prototypes().getBuildingPrototype("PointDefensePlatform5")->costs().credits;
    CHECK(player.take<StarbaseUpgradeBuildingRequest>()->expectedCost.creditsCost == credits);
}

TEST_CASE("upgrade: an instant one is undone if the server refuses") {
    Governor player;
    player.baseline.players.front()->premium = 1000;
    player.apply();
    auto turret = buildingOf("PointDefensePlatform");
    player.lookAt(turret);
    player.press("UPGRADE NOW");
    // The level rises from 3 to 4 with the press, before the server has answered. The refusal
    // below must bring it back to 3 on the same object.
    CHECK(turret->level() == 4);
    auto order = player.take<StarbaseUpgradeBuildingRequest>();
    player.answer(*order, order->buildingPersistence, {State::FAILED});
    CHECK(turret->level() == 3);
}

TEST_CASE("turret refit: the module changes only when ordered, and changes back when cancelled") {
    Governor player;
    // Looks the turret up at each opening, so every window starts from what the building has at
    // that moment.
    auto open = [&] {
        auto window =
            player.open<RefitBuildingView>([](auto& view) { view.setBuildingVO(buildingOf("PointDefensePlatform")); });
        player.settle();
        return window;
    };
    open();
    player.press("NOT YET");
    player.press("EMPTY SLOT");
    player.press("ADD");
    CHECK_FALSE(player.sees("EMPTY SLOT"));
    // The added module existed only in the window. Closing with Escape instead of REFIT must drop
    // it, leaving the building empty and no order sent.
    player.press(SDLK_ESCAPE);
    CHECK(buildingOf("PointDefensePlatform")->fitted().empty());
    CHECK(player.quiet());

    open();
    player.press("EMPTY SLOT");
    player.press("ADD");
    player.press("REFIT");
    auto order = player.take<StarbaseRefitBuildingRequest>();
    // The order carries the module's name, not the prototype, so it has to be looked up before its
    // price can be compared.
    auto module = player.prototypes().getWeaponPrototype(order->modules.at(0).module);
    REQUIRE(module);
    CHECK(order->expectedCost.creditsCost == module->costs().credits);
    // fitted() counts the new gun as soon as the refit is ordered, although the work hasn't been
    // done.
    CHECK(buildingOf("PointDefensePlatform")->fitted().at(0).module == module);
    player.answer(*order, order->buildingPersistence, {State::SAVED, State::TIMER_RUNNING});

    auto window = open();
    // The point is given in the window's own coordinates and is where the slot lies; the next test
    // clicks it to open the slot's choices. Here the count of windows must stay at one.
    player.click(window->toGlobal({155, 234}));  // the slot can't change during the refit
    player.settle();
    CHECK(player.windows() == 1);
    player.click(window->toGlobal({266, 102}));  // the details of the new gun
    player.settle();
    player.press("OK");
    // NO has to leave the refit and its window as they were, which the check at the start of the
    // second round confirms. Only YES closes the window and sends the request to cancel.
    for (const char* choice : {"NO", "YES"}) {
        CHECK(player.windows() == 1);
        player.press("CANCEL");
        CHECK(player.quiet());
        player.press(choice);
    }
    CHECK(player.windows() == 0);
    player.take<StarbaseCancelTransactionRequest>();
    // The reply is to the refit order, not to the request to cancel it: CANCELLED is a state of
    // the work that was ordered.
    player.answer(*order, order->buildingPersistence, {State::CANCELLED});
    CHECK(buildingOf("PointDefensePlatform")->fitted().empty());
    open();
    CHECK(player.sees("EMPTY SLOT"));
}

TEST_CASE("turret refit: clearing a slot takes no time, so there is no REFIT NOW") {
    Governor player;
    auto turret = buildingOf("PointDefensePlatform");
    const std::string slot = turret->getValue("slots").list().front().text();
    // The slot is filled before the window opens, since an empty one would have nothing to clear.
    turret->equipModule(player.prototypes().getWeaponPrototype("MissilePod1"), slot);
    auto window = player.open<RefitBuildingView>([&](auto& view) { view.setBuildingVO(turret); });
    player.settle();
    // The button must be absent, then present, then absent again, so the window has to work out
    // the offer after each choice and not just once.
    for (const char* choice : {"CLEAR SLOT", "ADD", "CLEAR SLOT"}) {
        player.click(window->toGlobal({155, 234}));
        player.settle();
        player.press(choice);
        // One side is made a std::string because comparing two const char* would compare
        // addresses, not text.
        CHECK(player.sees("REFIT NOW") == (choice == std::string("ADD")));
    }
    player.press("REFIT");
    CHECK(player.take<StarbaseRefitBuildingRequest>()->expectedCost.hardCurrencyCost == 0);
}

TEST_CASE("turret refit: changing one of two slots keeps the other, and a refusal restores both") {
    const std::string first = "BaseTurretWeapon", second = "Hatch";
    for (bool atOnce : {false, true}) {
        CAPTURE(atOnce);
        Governor player;
        const auto& records = GameTables::game().records("Building");
        // A copy of the level 3 turret's record, so that the slots can be changed without touching
        // the shared game data. It keeps the turret's class, which is why buildingOf still finds
        // the building once its type is "Twin".
        Value::Map twin =
            std::ranges::find(records, "PointDefensePlatform3", [](auto& one) { return one["key"].text(); })->map();
        for (auto& [field, value] : twin)
            if (field == "slots") value = Value::List{first, second};
        player.prototypes().addPrototypeData(Value::Map{{"BuildingPrototypes", Value::Map{{"Twin", twin}}}});
        player.baseline.players.front()->premium = 1000;
        player.baseline.buildings.front()->type = "Twin";
        player.apply();
        auto turret = buildingOf("PointDefensePlatform");
        auto gun = player.prototypes().getWeaponPrototype("MissilePod1");
        turret->equipModule(gun, second);
        // A copy, not a reference, since the building's own map may change before the comparison
        // at the end.
        const SlotModules before = turret->modules();

        player.open<RefitBuildingView>([&](auto& view) { view.setBuildingVO(turret); });
        player.settle();
        // The second slot already holds the gun, so this caption can only belong to the first.
        player.press("EMPTY SLOT");
        player.press("ADD");
        player.press(atOnce ? "REFIT NOW" : "REFIT");
        auto order = player.take<StarbaseRefitBuildingRequest>();
        // Both slots are sent although just one was changed: the order states the whole result, in
        // the order of the slots.
        REQUIRE(order->modules.size() == 2);
        auto added = player.prototypes().getWeaponPrototype(order->modules[0].module);
        REQUIRE(added);
        CHECK(order->modules[1].module == gun->name());
        const SlotModules after{{first, added}, {second, gun}};
        // REFIT NOW changes the mounted modules at once, while a timed refit keeps the planned
        // ones apart in refitModules(). fitted() has to give two in either case.
        CHECK((atOnce ? turret->modules() : turret->refitModules()) == after);
        CHECK(turret->fitted().size() == 2);
        player.answer(*order, order->buildingPersistence, {State::FAILED});
        CHECK(turret->modules() == before);
        CHECK(turret->fitted().size() == 1);
    }
}

TEST_CASE("stats: Escape closes their list, and then the window beneath") {
    Governor player;
    player.lookAt(buildingOf("PointDefensePlatform"));
    player.open<StatInformationView>([](auto& view) { view.setUp(buildingOf("PointDefensePlatform")->prototype()); });
    // The number of windows that must remain after each Escape: two are open, so one and then
    // none.
    for (int left : {1, 0}) {
        player.press(SDLK_ESCAPE);
        player.settle();
        CHECK(player.windows() == left);
    }
}

TEST_CASE("scrapping: a building brings a fifth of its price and its modules', and the question names both") {
    Governor player;
    auto turret = buildingOf("PointDefensePlatform");
    const auto gun = player.prototypes().getWeaponPrototype("MissilePod1");
    turret->equipModule(gun, "BaseTurretWeapon");
    const unsigned credits = player.base().stock().credits;
    player.lookAt(turret);
    hearOfWork(9, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building2", 3'600'000);
    player.settle();
    player.press("SCRAP");
    CHECK(player.windows() == 1);  // no question while the base is being repaired
    hearOfWork(9, RequestEnum::STARBASE_REPAIR_BASE, "7.base1.building2", 0, State::TIMER_DONE);
    player.settle();
    player.press("SCRAP");
    CHECK(player.sees("Turret level 3 (Missile Pod I)\nYou get back:"));
    // This work starts on the turret while the question is open. The press that follows must check
    // again and send nothing, even though scrapping was allowed when the question appeared.
    hearOfWork(1, RequestEnum::STARBASE_REFIT_BUILDING, turret->id, 3'600'000);
    player.press("SCRAP");
    CHECK(player.quiet());  // other work has begun during the question
    hearOfWork(1, RequestEnum::STARBASE_REFIT_BUILDING, turret->id, 0, State::CANCELLED);
    player.settle();
    // The first press asks the question and the second, in the question, confirms it.
    player.press("SCRAP");
    player.press("SCRAP");
    CHECK(player.take<StarbaseRecycleBuildingRequest>()->buildingPersistence == turret->id);
    const double price = turret->prototype()->costs().credits + gun->costs().credits;
    // A fifth of both prices together, with the fraction cut off: 1000 for the turret and 504 for
    // the gun give 1504 / 5 = 300.8, so 300 credits. They are paid, and the turret is gone,
    // without waiting for a reply.
    CHECK(player.base().stock().credits == credits + unsigned(price / 5));
    CHECK_FALSE(buildingOf("PointDefensePlatform"));
    CHECK(player.windows() == 0);
}

TEST_CASE("repair: its time leaves out buildings that are under repair already") {
    Governor player;
    auto depot = buildingOf("ResourceDepot"), turret = buildingOf("PointDefensePlatform");
    for (const auto& building : {depot, turret}) building->setCurrentHealth(0.5);
    auto presenter = player.context.presenter<IStarbasePresenter>();
    // Has to be read before the depot's repair begins, since it is the time for both damaged
    // buildings.
    const int whole = presenter->getRepairTime(true);
    hearOfWork(1, RequestEnum::STARBASE_REPAIR_BASE, depot->id, 3'600'000);
    // If the depot's time were zero, the next check would hold even if nothing had been left out.
    CHECK(depot->currentRepairTime() > 0);
    CHECK(presenter->getRepairTime(true) == whole - depot->currentRepairTime());
}

TEST_CASE("cancelling: work of an earlier session is stopped only after a question, too") {
    Governor player;
    auto depot = buildingOf("ResourceDepot");
    // The work has token 1 but no order from this session behind it; the same token finds it again
    // below.
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, depot->id, 3'600'000);
    player.context.presenter<IStarbasePresenter>()->cancelTransaction(
        *player.context.get<TransactionModel>().getTransactionByToken(1));
    player.settle();
    CHECK(player.sees("Stop this work? You get back what you have paid for it."));
    CHECK(player.quiet());
    player.press("YES");
    player.take<StarbaseCancelTransactionRequest>();
}

TEST_CASE("GET RESOURCES: if the price has risen, the player is asked again") {
    Governor player;
    player.baseline.players.front()->premium = 1000;
    player.apply();
    player.lookAt(buildingOf("PointDefensePlatform"));
    CHECK_FALSE(player.sees("GET RESOURCES"));
    // Taken from the base while the building's window is open, so the window must replace its
    // offer without being opened again.
    player.base().withdraw(player.base().stock().energy, CurrencyEnum::ENERGY);
    player.press("GET RESOURCES");
    // Now alloy is missing as well as energy, and the sum shown in the open question is too low.
    // An agreement to the old price must not count for the new one.
    player.base().withdraw(player.base().stock().alloy, CurrencyEnum::ALLOY);
    player.press("GET RESOURCES");  // the price has risen, so the player is asked again
    CHECK(player.quiet());
    player.press("GET RESOURCES");
    CHECK(player.take<StarbaseUpgradeBuildingRequest>()->purchaseType == PurchaseTypeEnum::GET_RESOURCES);
}

TEST_CASE("palladium: it is spent only once, even if several windows offer an upgrade for it") {
    Governor player;
    auto turret = buildingOf("PointDefensePlatform"), depot = buildingOf("ResourceDepot");
    auto next = player.prototypes().getBuildingPrototype(depot->getValue("upgrade").text());
    // Exactly enough palladium for the depot's upgrade, so the first purchase leaves nothing for
    // the second.
    player.baseline.players.front()->premium = player.context.get<Purchases>().checkCost(*next).premium;
    player.apply();
    player.lookAt(turret);
    player.lookAt(depot);
    player.press("UPGRADE NOW");
    player.take<StarbaseUpgradeBuildingRequest>();
    CHECK(currentUser().wallet.premium() == 0);
    // The depot's window has closed, and this press reaches the turret's window beneath, which was
    // opened while there was still palladium. It has to look at the wallet again and order
    // nothing.
    player.press("UPGRADE NOW");
    CHECK(player.quiet());
    CHECK(player.sees("PALLADIUM"));
}

TEST_CASE("blueprint: completing one is free if all its parts are in the bank") {
    Governor player;
    BlueprintData data;
    data.id = "7.blueprint1";
    data.blueprintPrototype = "Tech_SentinelMount_Epic";
    // As many parts in the bank as the blueprint needs, so none has to be bought.
    data.partsCollectedBank =
        player.prototypes().getBlueprintPrototype(data.blueprintPrototype)->getValue("parts").integer();
    player.context.get<BlueprintModel>().importPlayerBlueprints(data);
    player.lookAt(player.researchOf("Tech_SentinelMount_Epic"));
    CHECK_FALSE(player.sees("BUY 1 PART"));
    const int credits = player.researchOf("Tech_SentinelMount_Epic")->costs().credits;
    CHECK_FALSE(player.sees(StringUtil::commaFormatNumber(credits)));  // the price of the research isn't due
    player.press("COMPLETE");
    CHECK(player.take<StarbaseCompleteBlueprintResearchRequest>()->blueprintPersistence == data.id);
}

TEST_CASE("blueprint: buying all missing parts asks first, and names what the research still requires") {
    Governor player;
    player.baseline.players.front()->premium = 1000;
    auto& buildings = player.baseline.buildings;
    (*std::ranges::find(buildings, "WeaponsDesignFacility8", &BuildingData::type))->type = "WeaponsDesignFacility1";
    // The laboratory has just been lowered to level 1, so that the research still lacks a
    // requirement for the question to name.
    player.apply();
    BlueprintData data;
    data.id = "7.blueprint1";
    data.blueprintPrototype = "Tech_SentinelMount_Epic";
    // One part is there, so one less than the whole has to be bought: of 10 parts, 9.
    data.partsCollected = data.partsCollectedBank = 1;
    player.context.get<BlueprintModel>().importPlayerBlueprints(data);
    const auto research = player.researchOf("Tech_SentinelMount_Epic");
    const int missing =
        player.prototypes().getBlueprintPrototype(data.blueprintPrototype)->getValue("parts").integer() - 1;
    player.lookAt(research);
    // After NO the same button must bring the same question again with nothing sent; after YES the
    // parts are ordered and the windows close.
    for (const char* choice : {"NO", "YES"}) {
        player.press("COMPLETE");
        CHECK(player.sight().find("you still need") != std::string::npos);
        CHECK(player.quiet());
        player.press(choice);
    }
    CHECK(player.take<StarbaseBuyoutBlueprintRequest>()->partsPurchased == missing);
    CHECK(player.windows() == 0);
}

TEST_CASE("orders: until the server answers, they hinder only the building that they are for") {
    Governor player;
    player.lookAt(player.researchOf("Tech_Railgun4"));
    // No reply is given anywhere in this test, so this order and the turret's upgrade below both
    // stay unanswered to the end.
    player.press("RESEARCH");
    player.take<StarbaseResearchRequest>();
    player.lookAt(buildingOf("PointDefensePlatform"));
    player.press("UPGRADE");
    player.take<StarbaseUpgradeBuildingRequest>();

    // An entity with nothing but a Building component stands in for the turret on the map, so that
    // it can be clicked without the scene around it.
    auto entity = make<Entity>();
    auto building = make<Building>();
    building->buildingVO = buildingOf("PointDefensePlatform");
    entity->add(building);
    player.open<StarbaseView>();
    player.context.presenter<IStarbasePresenter>()->onInteractionWithBaseEntity(600, 400, *entity);
    player.pass(100);
    CHECK(player.sees("MOVE"));
    // MOVE shows that the turret's menu did open, so the missing entries are held back by the
    // unanswered upgrade and not by a menu that failed to appear.
    for (const char* barred : {"REFIT", "UPGRADE"}) CHECK_FALSE(player.sees(barred));
}

TEST_CASE("slots: the module list opens for kinds of slots that are new in the game data") {
    Player player;
    // A copy of a real weapon's record, so that only the kind of slot differs from what the window
    // is used to.
    Value::Map horn = GameTables::game().records("Weapon").front().map();
    for (auto& [field, value] : horn)
        if (field == "slotType") value = "Ram";
    player.prototypes().addPrototypeData(Value::Map{{"WeaponPrototypes", Value::Map{{"Horn", horn}}}});
    player.prototypes().addPrototypeData(Value::parse(R"({"SlotPrototypes": {
        "Prow": {"key": "Prow", "slotType": "Ram"}, "Stern": {"key": "Stern", "slotType": "Empty"}}})"));
    // Three cases: Prow has a kind that the new weapon fits, Stern has a kind for which the test
    // adds no weapon, and Unknown has no slot prototype at all. The list must open in each of
    // them.
    for (const char* slot : {"Prow", "Stern", "Unknown"}) {
        CAPTURE(slot);
        auto list = player.open<ConstructionView>(
            [&](auto& view) { view.openOn(buildingOf("PointDefensePlatform"), slot, [](auto&) {}); });
        CHECK(player.sees("CLOSE"));
        list->destroy();
        player.pass(400);
    }
}

TEST_CASE("slots: if the chosen rarity hides all modules, the list says so") {
    Player player;
    player.open<ConstructionView>(
        [](auto& view) { view.openOn(buildingOf("PointDefensePlatform"), "BaseTurretWeapon", [](auto&) {}); });
    const char* const NONE = "Nothing of this rarity. Untick the box to see everything.";
    // The first click ticks the box and the second unticks it. The message and the ADD buttons
    // have to change places each time.
    for (const bool hidden : {true, false}) {
        player.click("Legendary only");
        player.settle();
        CHECK(player.sees(NONE) == hidden);
        CHECK(player.sees("ADD") != hidden);
    }
}

TEST_CASE("cancelled work: if the server refunds nothing, later income isn't announced as a refund") {
    // Derives from Object so that its method can be bound as an event handler; it does nothing but
    // count the toasts.
    struct Ear : Object {
        void hear() { ++toasts; }
        int toasts = 0;
    };
    for (const bool refunds : {true, false}) {
        CAPTURE(refunds);
        Governor player;
        const auto depot = player.model().getBuildingByClass("ResourceDepot");
        player.context.get<TransactionController>().starbaseUpgradeBuilding(
            depot, player.prototypes().getBuildingPrototype(depot->getValue("upgrade").text()),
            PurchaseTypeEnum::NORMAL);
        const auto order = player.take<StarbaseUpgradeBuildingRequest>();
        player.answer(*order, depot->id, {State::SAVED, State::TIMER_RUNNING});
        // The upgrade has been paid from the player's base, but the baseline still has the stock
        // from before. Without this copy, the next apply() would hand the price back and look like
        // income.
        player.baseline.bases.front()->stock = player.base().stock();
        player.baseline.update = true;
        auto ear = make<Ear>();
        // Listens only from here on, so toasts from the order itself aren't counted.
        player.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::hear>(ear.get()));
        player.context.get<TransactionController>().transactionCancel(
            *player.context.get<TransactionModel>().getTransactionByToken(order->token));
        player.answer(*order, depot->id, {State::CANCELLED});
        // The income below is the same 12 alloy in both rounds; just the ten seconds between it
        // and the cancelled work make the difference.
        if (!refunds) player.pass(10'000);
        player.baseline.bases.front()->stock.alloy += 12;
        player.apply();
        // The bool is compared as a number: exactly one toast if the alloy comes right after the
        // cancelling, none if it comes later.
        CHECK(ear->toasts == refunds);
    }
}

TEST_CASE("siege: nothing is offered that would end work on the besieged base at once") {
    Governor player;
    for (const char* battle : {"", "battle1"}) {
        CAPTURE(battle);
        player.base().battleServerAddress = battle;
        player.lookAt(buildingOf("PointDefensePlatform"));
        CHECK(player.sees("UPGRADE"));
        CHECK(player.sees("UPGRADE NOW") == !*battle);
        player.press("SCRAP");
        // Under siege SCRAP asks nothing, so the building's window stays alone; otherwise the
        // question makes two.
        CHECK(player.windows() == (*battle ? 1 : 2));
        ViewController::instance().destroyAllViews();
        player.settle();
    }
}

TEST_CASE("siege: the windows of the base and their questions close, and what was chosen there is kept") {
    Governor player;
    auto& views = ViewController::instance();
    // Sends each event both to the listeners and through GameCoreCommand, cleanup of the base
    // first. The top view must be gone at once, and after settling no modal window may still hold
    // the focus.
    auto leadIntoBattle = [&] {
        for (const char* type : {StateEvent::GAME_STARBASE_CLEANUP, StateEvent::GAME_BATTLE_INIT}) {
            StateEvent event(type);
            player.context.events.dispatch(event);
            GameCoreCommand{player.context}.execute(event);
        }
        CHECK(!views.top());
        player.settle();
        CHECK(!views.modalHasFocus());
    };
    // Gives the last opener below some work to cancel. Its question is never answered with YES, so
    // the work keeps running.
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, buildingOf("ResourceDepot")->id, 3'600'000);
    // The lambdas have different types, some with captures, so std::function is what lets them
    // share an array.
    const std::function<void()> windows[] = {
        [] { showView<RepairBaseView>(); }, [] { showView<DailyRewardView>(); },
        [] { showView<ResourceModalView>([](auto& view) {
                 view.setUpMissing({1, 2, 3, 4});
             }); },
        [&] {
            player.context.presenter<IStarbasePresenter>()->cancelTransaction(
                *player.context.get<TransactionModel>().getTransactionByToken(1));
        }};
    for (const auto& open : windows) {
        open();
        player.settle();
        CHECK(views.modalHasFocus());
        leadIntoBattle();
    }

    auto refit = [&] {
        showView<RefitBuildingView>([](auto& view) { view.setBuildingVO(buildingOf("PointDefensePlatform")); });
        player.settle();
    };
    refit();
    player.press("EMPTY SLOT");
    player.press("ADD");
    // The battle closes the window here, not the player, so the added module has to be there when
    // the window opens again.
    leadIntoBattle();
    refit();
    CHECK_FALSE(player.sees("EMPTY SLOT"));
    // Escape is the player's own decision to leave, so this time the choice is dropped and the
    // slot is empty again at the next opening.
    player.press(SDLK_ESCAPE);
    refit();
    CHECK(player.sees("EMPTY SLOT"));
}
