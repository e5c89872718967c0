/*
 * Checks what the engineering presenter tells its screens: the picture that belongs to a
 * transaction, the state the game has entered, and whether the HUD is on. The fixture builds one
 * base with a dock, three fleets, two ships and a research, and the tests ask the presenter that
 * its context hands out. Pictures are worked out on request, while states arrive as events, which
 * the presenter passes on after highfive() and until shun().
 */
#include <doctest/doctest.h>

#include "controller/sound/SoundController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/FactionEnum.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "model/player/CurrentUser.h"
#include "model/transaction/TransactionVO.h"
#include "presenter/shared/EngineeringPresenter.h"
#include "tests/model/Captain.h"

namespace {

struct Bar : Captain {
    struct Ear : Object {
        std::string states;
        // The semicolon after each state lets a check compare both the number and the order of the
        // reports.
        void onState(const std::string& state) { states += state + ";"; }
        void openScreen() { presenter->addStateListener(on<&Ear::onState>(this)); }
        std::shared_ptr<IEngineeringPresenter> presenter;
    };
    std::shared_ptr<Ear> ear = make<Ear>();

    Bar() {
        building("Dock1");
        fleet("Lance");
        fleet("Shield");
        ship("VUR_Corvette1", {}, "7.base1.fleet0", 0);
        // The last argument is the place in the fleet, counted from 0. Place 1 leaves the first
        // place of fleet1 empty.
        ship("VUR_Destroyer1", {}, "7.base1.fleet1", 1);
        fleet("Without ships");
        baseline.research.push_back(make<ResearchData>());
        baseline.research[0]->id = "7.base1.research0";
        baseline.research[0]->baseID = "7.base1";
        baseline.research[0]->prototype = "Tech_VUR_Dreadnought2";
        apply();
    }
    std::string image(const char* type, const char* id) {
        TransactionVO transaction;
        transaction.type = type;
        transaction.id = id;
        return context.presenter<IEngineeringPresenter>()->describe(transaction).image;
    }
};

}  // namespace

TEST_CASE_FIXTURE(Bar, "engineering: a transaction has the picture of its fleet, ship, building or research") {
    struct {
        const char* type;
        const char* id;
        bool shown;
    } cases[] = {
        {TransactionEvent::STARBASE_REPAIR_FLEET, "7.base1.fleet0", true},
        {TransactionEvent::STARBASE_BUILD_SHIP, "7.base1.ship1", true},
        {TransactionEvent::STARBASE_BUILDING_UPGRADE, "7.base1.building0", true},
        {TransactionEvent::STARBASE_RESEARCH, "7.base1.research0", true},
        {TransactionEvent::STARBASE_REPAIR_BASE, "", false},
        {TransactionEvent::STARBASE_BUY_STORE_ITEM, "7.base1.building0", false},
        {TransactionEvent::STARBASE_REPAIR_FLEET, "7.base1.fleet1", true},  // the fleet's first place is empty
        {TransactionEvent::STARBASE_REPAIR_FLEET, "7.base1.fleet2", false},
    };
    // The store item names a building that exists and still gets no picture, so the type decides
    // as well as the id.
    for (auto& [type, id, shown] : cases) {
        CAPTURE(type);
        std::string picture = image(type, id);
        CHECK(picture.ends_with(".png") == shown);
        // Together the two checks demand an empty string where nothing is shown, not merely a name
        // without .png.
        CHECK(picture.empty() != shown);
    }
}

TEST_CASE_FIXTURE(Bar, "engineering: a building has the picture of the captain's faction") {
    struct {
        const char* faction;
        const char* picture;
    } peoples[] = {{FactionEnum::VUR, "Dock1_MD.png"},
                   {FactionEnum::ZAVOVOVUDIV, "SOV_Dock1_MD.png"},
                   {FactionEnum::ZIRIRAZA, "ROZ_Dock1_MD.png"},
                   {"", "Dock1_MD.png"}};
    for (auto& [faction, picture] : peoples) {
        // The faction changes after apply(), so the picture has to follow it at each call: the
        // same dock gives Dock1_MD.png, then SOV_Dock1_MD.png.
        currentUser().faction = faction;
        CHECK(image(TransactionEvent::STARBASE_BUILDING_UPGRADE, "7.base1.building0") == picture);
    }
}

TEST_CASE_FIXTURE(Bar, "engineering: the presenter reports each new state, and lives while screens use it") {
    auto presenter = context.presenter<IEngineeringPresenter>();
    presenter->highfive();
    presenter->addStateListener(on<&Ear::onState>(ear.get()));
    presenter->setHudEnabled(false);
    // GAME_SECTOR_INIT neither reaches the listener nor turns the HUD back on; GAME_SECTOR does
    // both.
    context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR_INIT));
    CHECK(!presenter->hudEnabled());
    context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR));
    CHECK(presenter->hudEnabled());
    presenter->shun();
    context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR_CLEANUP));
    CHECK(ear->states == "gameSector;");
    // `presenter` still owns the old object, so a new one can't have the same address by chance.
    CHECK(context.presenter<IEngineeringPresenter>() != presenter);
}

TEST_CASE_FIXTURE(Bar, "engineering: a screen is not told of the state event that opened it") {
    // openScreen() adds its listener while GAME_BATTLE is still being dispatched, and the listener
    // must hear only the states after it.
    context.events.add<StateEvent>(StateEvent::GAME_BATTLE, on<&Ear::openScreen>(ear.get()));
    ear->presenter = context.presenter<IEngineeringPresenter>();
    ear->presenter->highfive();
    context.events.dispatch(StateEvent(StateEvent::GAME_BATTLE));
    CHECK(ear->states.empty());
    context.events.dispatch(StateEvent(StateEvent::GAME_BATTLE_CLEANUP));
    CHECK(ear->states == "gameBattleCleanup;");
}
