#include <doctest/doctest.h>

#include "enum/CurrencyEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/signal/InteractSignal.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "platform/Container.h"
#include "presenter/starbase/StarbasePresenter.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/base/Leaks.h"
#include "tests/controller/Proxy.h"
#include "tests/game/Traveller.h"
#include "tests/platform/Fakes.h"

namespace {

struct Home : Traveller {
    Home() {
        building("CommandCenter5", 290, 290);
        turret = building("PointDefensePlatform1", 295, 310).id;
        for (auto [x, y] : {std::pair{250, 250}, {260, 250}, {250, 265}}) building("Pylon1", x, y);
        apply();
    }
    void enter() {
        Traveller::enter(StateEvent::GAME_STARBASE);
        step(3);
    }
    void leave() { Traveller::leave(StateEvent::GAME_STARBASE_CLEANUP); }
    int walls() {
        int count = 0;
        for (BuildingNode& node : *game().getNodeList<BuildingNode>())
            count += node.building->buildingVO->itemClass() == "Forcefield";
        return count;
    }
    SceneModel& scene() { return context.get<SceneModel>(); }
    std::string turret;
};

}  // namespace

TEST_CASE("a base is entered and left again and again, and nothing of it stays") {
    Home home;
    checkLeavesNothing([&] {
        home.enter();
        home.awaitPictures();
        CHECK(home.game().allEntities().size() > 8);
        home.leave();
        home.pass(33);
        CHECK(home.game().allEntities().empty());
        CHECK(home.context.get<WorldDisplay>().game()->numChildren() == 0);
    });
}

TEST_CASE("the view follows the hand, and zooms about the pointer") {
    Home home;
    FakePage page;
    home.enter();
    Point before = home.scene().focus();
    home.drag({600, 400}, {500, 350});
    home.step(60);
    const Point way{home.scene().focus().x - before.x, home.scene().focus().y - before.y};
    CHECK(way.x > 95);
    CHECK(way.y == doctest::Approx(way.x / 2));
    CHECK(home.scene().viewArea().contains(before));  // however hard the drag was

    const Point pointer{900, 600};
    auto under = [&] {
        const Rectangle& view = home.scene().viewArea();
        return Point{view.x + pointer.x / home.scene().zoom(), view.y + pointer.y / home.scene().zoom()};
    };
    before = under();
    home.wheel(pointer, -3);
    CHECK(home.scene().zoom() < 1);
    CHECK(under().x == doctest::Approx(before.x));
    CHECK(under().y == doctest::Approx(before.y));
    const double zoom = home.scene().zoom();
    page.callbacks["onMouseWheel_jsCallback"]({3});
    CHECK(home.scene().zoom() > zoom);
}

TEST_CASE("the training points at a building that is there") {
    Home home;
    home.enter();
    CHECK(home.teach("pointToBuilding|PointDefensePlatform")->arrowPosition == stage().extent().center());
    CHECK(!home.teach("pointToBuilding|Dock")->arrowPosition);
}

TEST_CASE("the sky fills the screen, however near the world is") {
    Home home;
    home.enter();
    constexpr double NEAR = 2, TILE = 1024, SPEED = 0.25;
    home.scene().setZoom(NEAR);
    home.scene().setFocus(0, 1200);
    home.context.get<InteractSignal>().zoom(NEAR);
    double right = 0, bottom = 0;
    for (const auto& entity : home.game().allEntities()) {
        if (entity->get<Animation>()->label() != "Fog") continue;
        right = std::max(right, entity->get<Position>()->x() + TILE - home.scene().viewArea().x * SPEED);
        bottom = std::max(bottom, entity->get<Position>()->y() + TILE - home.scene().viewArea().y * SPEED);
    }
    CHECK(right >= 1280);
    CHECK(bottom >= 800);
}

TEST_CASE("pylons that are whole, in line and free between them are joined") {
    Home home;
    home.enter();
    CHECK(home.walls() == 2);
    auto& system = *home.game().getSystem<StarbaseSystem>();
    for (const auto& building : home.model().buildings())
        if (building->itemClass() == "Pylon" && building->baseX == 260) building->baseY += 5;
    system.findPylonConnections();
    CHECK(home.walls() == 1);
    for (const auto& building : home.model().buildings())
        if (building->itemClass() == "Pylon" && building->baseY == 265) building->setCurrentHealth(0.5);
    system.findPylonConnections();
    CHECK(home.walls() == 0);
}

TEST_CASE("a hand in the base moves what stands there, and builds") {
    Home home;
    home.enter();
    home.awaitPictures();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    auto presenter = home.context.presenter<IStarbasePresenter>();
    presenter->highfive();
    auto turret = home.model().getBuildingByID(home.turret);
    auto on = [&](Point cell) {
        const Point place = StarbaseGrid::convertGridToIso(cell);
        hand.jumpToLocation(place.x, place.y);
        return Point{640, 400};
    };
    const Point here{turret->baseX + 2.5, turret->baseY + 2.5}, there{here.x + 15, here.y};

    home.click(on(here));
    home.click("MOVE");
    CHECK(!presenter->hudEnabled());
    constexpr std::uint32_t OWN_COLORS = 0xFFFFFF;
    auto color = [&] { return home.game().getEntity(home.turret)->get<Animation>()->color; };
    home.point(on({295, 295}));  // above the command center, which hides the square beneath it
    CHECK(color() != OWN_COLORS);
    home.point(on(there));
    CHECK(color() == OWN_COLORS);
    home.awaitPictures();
    CHECK(turret->baseX == 310);
    home.press(SDLK_ESCAPE);
    CHECK(turret->baseX == 295);
    CHECK(presenter->hudEnabled());

    Proxy proxy;
    proxy.connect(home.context);
    home.click(on(here));
    home.click("MOVE");
    home.point(on(there));
    home.click(on(there));
    auto move = proxy.take<StarbaseMoveBuildingRequest>();
    CHECK(move->buildingKey == turret->id);
    CHECK(move->locationX == 310);

    const unsigned alloy = home.base().stock().alloy;
    auto depot = home.prototypes().getBuildingPrototypeByClassAndLevel("ResourceDepot", 1);
    hand.buildFromPrototype(depot, PurchaseTypeEnum::GET_RESOURCES);
    home.point(on({283, 313}));
    home.base().withdraw(alloy, CurrencyEnum::ALLOY);
    home.click(on({283, 313}));
    CHECK(proxy.quiet());  // he has seen another price
    CHECK(presenter->hudEnabled());
    home.base().deposit(alloy, CurrencyEnum::ALLOY);

    hand.buildFromPrototype(depot, PurchaseTypeEnum::NORMAL);
    home.point(on({283, 313}));
    home.click(on({283, 313}));
    auto order = proxy.take<StarbaseBuildNewBuildingRequest>();
    CHECK(order->buildingPrototype == depot->name());
    CHECK(order->expectedCost.alloyCost == depot->costs().alloy);
    CHECK(home.base().stock().alloy == alloy - unsigned(depot->costs().alloy));

    // Three clicks where it doesn't fit, and it is gone.
    hand.buildFromPrototype(depot, PurchaseTypeEnum::NORMAL);
    home.point(on({283, 313}));
    for (int i = 0; i < 3; ++i) home.click(on({283, 313}));
    CHECK(presenter->hudEnabled());
    CHECK(proxy.quiet());
    presenter->shun();
    home.leave();
}

TEST_CASE("whoever moves an empty platform sees what the turrets reach") {
    Home home;
    const std::string id = home.building("StarbasePlatformA", 320, 290).id;
    home.apply();
    home.model()
        .getBuildingByID(home.turret)
        ->setModule("BaseTurretWeapon", home.prototypes().getWeaponPrototype("SentinelMount1"));
    home.enter();
    home.awaitPictures();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    auto presenter = home.context.presenter<IStarbasePresenter>();
    presenter->highfive();
    const Point place = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(id));
    hand.jumpToLocation(place.x, place.y);
    home.click(Point{640, 400});
    const auto reaches = [&] {
        return std::ranges::count_if(home.game().allEntities(), [](auto& entity) {
            auto animation = entity->template get<Animation>();
            return animation && animation->alpha() == 0.4;
        });
    };
    home.click("MOVE");
    CHECK(reaches() == 1);
    home.press(SDLK_ESCAPE);
    CHECK(reaches() == 0);
    presenter->shun();
    home.leave();
}

TEST_CASE("a building is taken by all that is drawn of it, and not by the clear corners of its picture") {
    Home home;
    home.enter();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    auto presenter = home.context.presenter<IStarbasePresenter>();
    presenter->highfive();
    for (const auto& building : home.model().buildings()) {
        if (building->itemClass() != "Pylon" || building->baseX != 250 || building->baseY != 250) continue;
        const Point foot = StarbaseGrid::convertBuildingGridToIso(*building);
        hand.jumpToLocation(foot.x, foot.y);
        home.awaitPictures();
        const Point tip = home.tip(building->id);
        CHECK(tip.y < 400 - 40);  // far above its foot
        home.click(Point{tip.x + 40, tip.y + 2});
        CHECK(!home.sees("MOVE"));
        home.click(Point{tip.x, tip.y + 2});
        home.click("MOVE");
        CHECK(building->inHand);
    }
    presenter->shun();
    home.leave();
}

TEST_CASE("what the server tells of a building in the player's hand, and leaving with it, keep the base in order") {
    Home home;
    home.enter();
    home.awaitPictures();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    auto turret = home.model().getBuildingByID(home.turret);
    auto on = [&](Point cell) {
        const Point place = StarbaseGrid::convertGridToIso(cell);
        hand.jumpToLocation(place.x, place.y);
        return Point{640, 400};
    };
    const auto cells = [&] {
        std::vector<int> all;
        for (int column = 275; column < 325; ++column)
            for (int row = 275; row < 325; ++row) all.push_back(home.base().grid().cell(column, row));
        return all;
    };
    const auto before = cells();
    for (bool leaves : {false, true}) {
        home.click(on({297.5, turret->baseY + 2.5}));
        home.click("MOVE");
        home.point(on({295, 295}));  // above the command center
        home.baseline.update = true;
        home.apply();  // say, it is done
        CHECK(turret->baseX != 295);
        leaves ? home.leave() : home.press(SDLK_ESCAPE);
        CHECK(turret->baseX == 295);
        CHECK(cells() == before);
    }
}
