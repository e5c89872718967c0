/*
 * Plays the starbase from the player's side and the server's: visits, dragging and zooming, moving
 * and buying buildings, walls, and work that takes time. A Home collects building records in a
 * baseline, apply() passes them to the model, and enter() makes entities from the model. Tests
 * then let frames pass and look at the model, the entities or the screen. Clicks depend on loaded
 * pictures and on the view, so a test usually waits for the pictures and brings a place to the
 * window's middle, {640, 400}, first. Server answers are imitated with hearOfWork(), and Proxy
 * catches the requests.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <set>

#include "controller/command/ToastCommand.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/ToastEvent.h"
#include "event/TransitionEvent.h"
#include "event/signal/InteractSignal.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/FSM.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/VCList.h"
#include "game/entity/components/starbase/Building.h"
#include "game/entity/components/starbase/Pylon.h"
#include "game/entity/factories/StarbaseFactory.h"
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "game/entity/render/Render.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "game/entity/systems/starbase/StarbaseSystem.h"
#include "model/asset/AssetModel.h"
#include "model/player/ClientID.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/Walls.h"
#include "platform/Container.h"
#include "platform/Network.h"
#include "presenter/starbase/StarbasePresenter.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/base/Leaks.h"
#include "tests/controller/Proxy.h"
#include "tests/game/Traveller.h"
#include "tests/platform/Fakes.h"
#include "tests/ui/Work.h"
#include "ui/hud/EngineeringView.h"
#include "util/StringUtil.h"

namespace {

// The base that the tests share: a command center, a turret and three pylons. The pylon at (250,
// 250) is in line with both others, so there are two walls that meet in it. Several tests rely on
// these coordinates and on the order in which the buildings are added.
struct Home : Traveller {
    Home() {
        building("CommandCenter5", 290, 290);
        turret = building("PointDefensePlatform1", 295, 310).id;
        for (auto [x, y] : {std::pair{250, 250}, {260, 250}, {250, 265}}) building("Pylon1", x, y);
        apply();
    }
    // Hides the method of Traveller that takes a state. The three frames let the entities of the
    // starbase appear before a test looks for them.
    void enter() {
        Traveller::enter(StateEvent::GAME_STARBASE);
        step(3);
    }
    void leave() { Traveller::leave(StateEvent::GAME_STARBASE_CLEANUP); }
    // Counts the walls that are in the game as entities, so it also notices one that is left over
    // or hasn't been made yet.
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

TEST_CASE("starbase: leaving it removes all entities, also at repeated visits") {
    Home home;
    checkLeavesNothing([&] {
        home.enter();
        home.awaitPictures();
        // The base has five buildings and two walls, so more than 8 entities means that others
        // have been created besides them.
        CHECK(home.game().allEntities().size() > 8);
        home.leave();
        // The counts are taken 33 ms after leaving, when the next frame has had its turn.
        home.pass(33);
        CHECK(home.game().allEntities().empty());
        CHECK(home.context.get<WorldDisplay>().game()->numChildren() == 0);
    });
}

TEST_CASE("starbase view: it follows a drag, and zooms about the pointer") {
    Home home;
    FakePage page;
    home.enter();
    Point before = home.scene().focus();
    home.drag({600, 400}, {500, 350});
    home.step(60);
    const Point way = home.scene().focus() - before;
    // The pointer goes by (-100, -50), and the view moves the opposite way. It may glide, so the
    // test gives it 60 frames and accepts anything above 95. Half of that distance in y shows that
    // the direction is kept.
    CHECK(way.x > 95);
    CHECK(way.y == doctest::Approx(way.x / 2));
    CHECK(home.scene().viewArea().contains(before));  // even a fast drag keeps the old middle in view

    const Point pointer{900, 600};
    // Converts the pointer's place on the stage to one in the world: at zoom 0.5, x = 900 is 1800
    // units to the right of the view's left edge. Zooming about the pointer means that this result
    // doesn't change, although the view's corner and the zoom both do.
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
    // In a browser the wheel also arrives through a callback of the page. A positive amount must
    // zoom in there.
    page.callbacks["onMouseWheel_jsCallback"]({3});
    CHECK(home.scene().zoom() > zoom);
}

TEST_CASE("training: pointToBuilding shows an arrow only if the building exists") {
    Home home;
    home.enter();
    // The trigger names a class without a level, and the PointDefensePlatform1 of the base answers
    // to it. The arrow is expected in the middle of the stage.
    CHECK(home.teach("pointToBuilding|PointDefensePlatform")->arrowPosition == stage().extent().center());
    CHECK(!home.teach("pointToBuilding|Dock")->arrowPosition);
}

TEST_CASE("sky: its fog fills the screen when zoomed in, also after the window has moved to a larger one") {
    Home home;
    home.enter();
    constexpr double NEAR = 2, TILE = 1024, SPEED = 0.25;
    for (const Point size : {Point{1280, 800}, {3840, 2160}}) {
        CAPTURE(size.x);
        home.window.resize(size.x, size.y);
        home.scene().setZoom(NEAR);
        home.scene().setFocus(0, 1200);
        home.context.get<InteractSignal>().resolutionChange();
        std::set<std::pair<int, int>> tiles;
        for (const auto& entity : home.game().allEntities()) {
            const Position& place = *entity->get<Position>();
            if (entity->get<Animation>()->label() != "Fog") continue;
            // The insertion fails if the cell is taken, so this also finds two fog tiles on top of
            // each other.
            CHECK(tiles.emplace(int(place.x() / TILE), int(place.y() / TILE)).second);
        }
        // The fog moves at a quarter of the view's speed and isn't scaled with the zoom, so the
        // area to fill is size itself, not size / NEAR. If corner.y is 250 and the window is 800
        // high, rows 0 and 1 are needed, because 1024 < 1050.
        const Point corner = Point{home.scene().viewArea().x, home.scene().viewArea().y} * SPEED;
        for (int row = int(corner.y / TILE); row * TILE < corner.y + size.y; ++row)
            for (int column = int(corner.x / TILE); column * TILE < corner.x + size.x; ++column)
                CHECK(tiles.contains({column, row}));
    }
}

TEST_CASE("sky: pictures that failed to load are left out, and requested again at the next visit") {
    Home home;
    auto& sky = *home.context.get<WorldDisplay>().sky();
    // Enters the starbase and waits until no picture is pending, then returns the bounds of the
    // sky's lowest layer. Failed pictures must count as ready too, or the loop would never end
    // while the folder is wrong. The step comes before the condition so that the requests have
    // been made, and one more step lets the sky use what has arrived.
    auto nebula = [&] {
        home.enter();
        auto came = [](auto& pack) { return pack.second->ready(); };
        do home.step(5);
        while (!std::ranges::all_of(home.context.get<AssetModel>().spritePacks(), came));
        home.step(1);
        return sky.childAt(0)->bounds(&sky);
    };
    // With this folder no picture can be found. The real one is kept and put back before the
    // second visit.
    const std::string art = std::exchange(network().folder, "nowhere");
    CHECK(nebula().empty());
    // A missing picture must not spoil the size of the whole sky with an infinite or undefined
    // number.
    CHECK(std::isfinite(sky.bounds(nullptr).width));
    home.leave();
    network().folder = art;
    CHECK(nebula().width >= 1280);
    home.awaitPictures();
    home.leave();
    DeviceMetrics::MAX_WIDTH_PIXELS = 2560;
    CHECK(nebula().x <= -WorldDisplay::MOST_SHAKE);  // a shaking screen doesn't show its edge
}

TEST_CASE("turret: the weapon's asset decides which gun is drawn") {
    Home home;
    // The weapon's key and class say nothing about its gun; just the asset names a known one. So
    // the label checked at the end can't come from the weapon's name.
    home.prototypes().addPrototypeData(Value::parse(R"({"WeaponPrototypes": {
        "Pods": {"key": "Pods", "itemClass": "Pods", "asset": "MissilePod", "slotType": "BaseTurret", "level": 7}}})"));
    home.model()
        .getBuildingByID(home.turret)
        ->equipModule(home.prototypes().getWeaponPrototype("Pods"), "BaseTurretWeapon");
    home.enter();
    const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
    // The gun is a part of the turret, and parts may be created only while their building is in
    // view. So the view moves there before the wait.
    home.game().getSystem<IStarbaseInteractSystem>()->jumpToLocation(site.x, site.y);
    home.awaitPictures();
    auto gun = home.game().getEntity(home.turret)->get<VCList>()->getComponent(TypeEnum::STARBASE_TURRET);
    REQUIRE(gun);
    CHECK(gun->get<Animation>()->label() == "MP5");
}

TEST_CASE("pylons: walls join those that are undamaged and in line") {
    Home home;
    home.enter();
    CHECK(home.walls() == 2);
    auto& system = *home.game().getSystem<StarbaseSystem>();
    // Moves the end pylon to (260, 255), out of line with the one at (250, 250). The wall to (250,
    // 265) remains until that pylon is damaged below. Both changes go straight into the records,
    // so the system has to be told to search again.
    for (const auto& building : home.model().buildings())
        if (building->itemClass() == "Pylon" && building->baseX == 260) building->baseY += 5;
    system.findPylonConnections();
    CHECK(home.walls() == 1);
    for (const auto& building : home.model().buildings())
        if (building->itemClass() == "Pylon" && building->baseY == 265) building->setCurrentHealth(0.5);
    system.findPylonConnections();
    CHECK(home.walls() == 0);
}

TEST_CASE("starbase: a full baseline shows new buildings, moves others, and removes those that it leaves out") {
    Home home;
    home.enter();
    const std::string added = home.building("PointDefensePlatform1", 305, 310).id;
    auto& records = home.baseline.buildings;
    for (const auto& record : records)
        if (record->id == home.turret) record->baseX = 300;
    // The new turret is the last record, so this is the pylon at (250, 265). Without it one wall
    // is left, between the other two pylons.
    const auto pylon = records.end() - 2;  // at the end of a wall
    // A copy, because the record is erased before the id is needed.
    const std::string gone = (*pylon)->id;
    records.erase(pylon);
    home.apply();
    home.step(3);
    CHECK(!home.game().getEntity(gone));
    CHECK(home.walls() == 1);
    for (const std::string& id : {home.turret, added}) {
        CAPTURE(id);
        REQUIRE(home.game().getEntity(id));
        const auto& place = *home.game().getEntity(id)->get<Position>();
        CHECK(place.point() == StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(id)));
    }
    home.leave();
}

TEST_CASE("starbase: a moved building keeps its new place if a full baseline comes before the answer") {
    Home home;
    home.enter();
    Proxy proxy;
    proxy.connect(home.context);
    auto building = home.model().getBuildingByID(home.turret);
    // The building already stands at x = 300 when the request is made, and the controller is given
    // the old place, (295, 310). The full baseline that follows still has x = 295, since the
    // server hasn't carried out the move yet. Neither it nor the later update and answer may put
    // the building back.
    home.context.get<BuildingSite>().move(*building, 300, 310);
    home.context.get<TransactionController>().starbaseMoveBuilding(building, 295, 310);
    auto request = proxy.take<StarbaseMoveBuildingRequest>();
    home.apply();
    home.baseline.update = true;
    for (const auto& record : home.baseline.buildings)
        if (record->id == home.turret) record->baseX = 300;
    home.apply();
    hearOfWork(request->token, request->header, home.turret, 0, StarbaseTransactionStateEnum::TIMER_DONE);
    home.step(3);
    CHECK(building->baseX == 300);
    CHECK(home.game().getEntity(home.turret)->get<Position>()->point() ==
          StarbaseGrid::convertBuildingGridToIso(*building));
    home.leave();
}

TEST_CASE("wall: one that rises again is drawn between its pylons") {
    Home home;
    home.enter();
    std::vector<std::shared_ptr<BuildingVO>> pylons;
    for (const auto& building : home.model().buildings())
        if (building->itemClass() == "Pylon" && building->baseY == 250) pylons.push_back(building);
    REQUIRE(pylons.size() == 2);
    // At half health the pylon loses its wall, and at full health the wall is made anew. The depth
    // is checked on this second wall.
    for (double health : {0.5, 1.0}) {
        pylons[0]->setCurrentHealth(health);
        home.context.get<BuildingSite>().refresh(pylons[0]->id);
    }
    auto depth = [&](const std::string& id) { return home.game().getEntity(id)->get<Position>()->depth(); };
    // The first pylon is the one at x = 250, which lies behind the one at x = 260. A wall with a
    // depth outside of these two would cover a pylon or be hidden by it.
    const int wall = depth(Wall{pylons[0], pylons[1]}.id());
    CHECK(wall > depth(pylons[0]->id));
    CHECK(wall < depth(pylons[1]->id));
}

TEST_CASE("starbase: a wall is back when a building that stood in its way isn't placed after all") {
    Home home;
    home.enter();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    hand.buildFromPrototype(home.prototypes().getBuildingPrototypeByClassAndLevel("PointDefensePlatform", 1),
                            PurchaseTypeEnum::NORMAL);
    // Halfway between the two pylons: with 2.5 added for half a building, their middles are at x =
    // 252.5 and 262.5, both at y = 252.5.
    const Point between = StarbaseGrid::convertGridToIso({257.5, 252.5});
    hand.jumpToLocation(between.x, between.y);
    home.point({640, 400});
    // The wall gives way as soon as the building is held there, before anything is bought. Escape
    // has to bring it back.
    CHECK(home.walls() == 1);
    home.press(SDLK_ESCAPE);
    CHECK(home.walls() == 2);
    home.leave();
}

TEST_CASE("wall: it stays between its pylons while one of them is moved around the other") {
    Home home;
    home.enter();
    home.awaitPictures();
    auto pylon = [&](int x, int y) {
        return *std::ranges::find_if(home.model().buildings(), [=](auto& one) {
            return one->itemClass() == "Pylon" && one->baseX == x && one->baseY == y;
        });
    };
    auto middle = pylon(250, 250), carried = pylon(260, 250);
    // The smaller id comes first, compared as text, so the name stays the same whichever pylon is
    // moved. This lets the test find the wall again after each move.
    const std::string wall = "Forcefield" + std::min(middle->id, carried->id) + "-" + std::max(middle->id, carried->id);
    // The carried pylon goes around the middle one, 15 cells away at each stop. Along x the wall
    // uses its "Right" picture and along y its "Left" one, on either side. The last place repeats
    // the second, to see that turning back works as well.
    const struct {
        int x, y;
        const char* side;
    } places[] = {{265, 250, "Right"}, {250, 235, "Left"}, {235, 250, "Right"}, {250, 235, "Left"}};
    std::set<std::string> outlines;
    for (const auto& [x, y, side] : places) {
        CAPTURE(x);
        CAPTURE(y);
        home.context.get<BuildingSite>().move(*carried, x, y);
        home.step(3);
        auto entity = home.game().getEntity(wall);
        REQUIRE(entity);
        const Animation& animation = *entity->get<Animation>();
        CHECK(animation.label().ends_with(side));
        // The casts hold for walls, which are drawn as a sprite with image pieces. The number of
        // pieces is required first because the lines below index them.
        const auto& pieces = static_cast<RenderSprite&>(*animation.render()).children();
        REQUIRE(pieces.size() == 2);
        // The pieces must follow the direction of the wall: for "Right" the second lies to the
        // right of the first, for "Left" to its left.
        CHECK((pieces[1]->x() > pieces[0]->x()) == (side == std::string("Right")));
        // Samples the picture along the row at y = 40, one point in four, as a text such as
        // "..###". Equal texts mean that both pieces show the same stretch of wall.
        auto outline = [&](std::size_t piece) {
            const auto& picture = static_cast<const Image&>(*pieces[piece]);
            std::string all;
            for (double x = 0; x < picture.extent().width; x += 4) all += picture.shows({x, 40}) ? '#' : '.';
            return all;
        };
        CHECK(outline(1) == outline(0));
        outlines.insert(outline(0));
    }
    // Four places but just two outlines: the look depends on the direction alone, not on the side
    // or on earlier moves.
    CHECK(outlines.size() == 2);

    // A new wall becomes visible from its ends. In the end all of it must be opaque, also if the wall has become
    // shorter meanwhile.
    middle->setPrototype(home.prototypes().getBuildingPrototype("Pylon7"));  // can have longer walls
    // Pairs of the new x and the frames that follow. At 270 the wall spans 20 cells and gets only
    // 3 frames, so it is still appearing when the move to 265 shortens it to 15. The 20 frames
    // after that must be enough to finish it.
    const auto lengths = {std::pair{270, 3}, {265, 20}};
    for (auto [x, frames] : lengths) {
        home.context.get<BuildingSite>().move(*carried, x, 250);
        home.step(frames);
    }
    const auto& pieces =
        static_cast<RenderSprite&>(*home.game().getEntity(wall)->get<Animation>()->render()).children();
    CHECK(pieces.size() == 2);
    for (const auto& piece : pieces) CHECK(piece->alpha() == 1);
}

TEST_CASE("building work: its ship and progress bar stay until it ends, also after speed-ups") {
    constexpr int HOUR = 3'600'000, UPGRADE = RequestEnum::STARBASE_UPGRADE_BUILDING;
    constexpr const char* SHIP = TypeEnum::BUILDING_CONSTRUCTION;
    Home home;
    home.enter();
    home.awaitPictures();
    Proxy proxy;
    proxy.connect(home.context);
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
    auto look = [&](Point at) {
        hand.jumpToLocation(at.x, at.y);
        home.step(5);
    };
    look(site);
    const VCList& parts = *home.game().getEntity(home.turret)->get<VCList>();
    hearOfWork(1, UPGRADE, home.turret, HOUR);
    // 90 frames are about three seconds, enough for the ship to arrive and take up its working
    // state, which is remembered below.
    home.step(90);
    const auto ship = parts.getComponent(SHIP), bar = parts.getComponent(TypeEnum::STATE_BAR);
    REQUIRE(ship);
    REQUIRE(bar);
    const int working = ship->get<FSM>()->state();
    CHECK(ship->get<Animation>()->render()->display().y() < -40);  // not in front of the turret, whose picture is low

    home.context.get<TransactionController>().speedUpTransaction("work1", 1, false, 60'000, 1);
    // In the first round the server hasn't answered the speed-up yet; in the second it reports
    // that half an hour is left. Comparing the pointers shows that the ship and the bar are kept,
    // not replaced by new ones that would fly in again.
    for (double left : {0.0, HOUR / 2.0}) {
        if (left > 0) hearOfWork(1, UPGRADE, home.turret, left);
        home.step(60);
        CHECK(parts.getComponent(SHIP) == ship);
        CHECK(ship->get<FSM>()->state() == working);
        CHECK(parts.getComponent(TypeEnum::STATE_BAR) == bar);
    }
    const std::string time = bar->get<Animation>()->text();
    home.context.get<TransactionController>().speedUpTransaction("work1", 1, false, 60'000, 1);
    // Looking elsewhere and back makes the parts anew. The ship must then be at work at once
    // instead of arriving again. The bar must show the same time as before, since the server
    // hasn't confirmed the second speed-up.
    look({900, 900});
    look(site);
    CHECK(parts.getComponent(SHIP)->get<FSM>()->state() == working);
    CHECK(parts.getComponent(TypeEnum::STATE_BAR)->get<Animation>()->text() == time);

    hearOfWork(1, UPGRADE, home.turret, 0, StarbaseTransactionStateEnum::TIMER_DONE);
    home.step(2);
    CHECK(parts.getComponent(SHIP));  // the ship is still flying away
    // The view leaves while the ship is departing. After the return it must still finish and
    // disappear, not start to work again.
    look({900, 900});
    look(site);
    home.step(60);
    CHECK(!parts.getComponent(SHIP));
    // A second piece of work on the same building gets a ship of its own, so nothing of the first
    // may block it.
    hearOfWork(2, UPGRADE, home.turret, HOUR);
    home.step(2);
    CHECK(parts.getComponent(SHIP));
}

TEST_CASE("building work: the shown time falls by a second each second, also with slow frames and after a pause") {
    constexpr int LENGTH = 3600, SECONDS = 10;
    Home home;
    home.enter();
    home.awaitPictures();
    const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
    home.game().getSystem<IStarbaseInteractSystem>()->jumpToLocation(site.x, site.y);
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, home.turret, LENGTH * 1000);
    home.pass(1500);
    const auto bar = home.game().getEntity(home.turret)->get<VCList>()->getComponent(TypeEnum::STATE_BAR);
    REQUIRE(bar);
    const Animation& animation = *bar->get<Animation>();
    std::string last = animation.text(), shown = last, expected;
    std::set<double> widths;
    // Lets time pass in turns of 20 ms, 50 to the second, and notes each new text and each width
    // of the bar. std::exchange() stores the new text and returns the old one, so a text is added
    // to the list once, when it differs from the previous.
    auto watch = [&](int seconds) {
        for (int turn = 0; turn < seconds * 50; ++turn) {
            home.pass(20);  // the world gets a frame in every second turn
            widths.insert(animation.scaleX);
            if (animation.text() != std::exchange(last, animation.text())) shown += ", " + last;
        }
    };
    int passed = 0;  // seconds; how many depends on how long the pictures have loaded
    while (StringUtil::getBuildTime(LENGTH - passed, 2) != last) REQUIRE(++passed < 3);
    watch(SECONDS);
    // The expected list has the first text and one for each of the ten seconds, so a second that
    // is skipped or shown twice makes the test fail.
    for (int second = 0; second <= SECONDS; ++second)
        expected += (second ? ", " : "") + StringUtil::getBuildTime(LENGTH - passed - second, 2);
    CHECK(shown == expected);

    // The clock jumps by 300 seconds without a frame between. Catching up second by second would
    // give the bar far more than three widths.
    home.clock.advance(5 * 60'000);  // the computer is too busy to show anything
    widths.clear();
    watch(1);
    CHECK(widths.size() <= 3);  // the bar isn't drawn again for each missed second
}

TEST_CASE("new building: it appears once and can be used, whatever the server sends first") {
    // The server's messages can arrive in different orders. SAVED may come before the building's
    // record, after it, or after it and another visit. In OLD_BASELINE_FIRST a full baseline
    // without the building comes in between. In NEW_LOGIN there is no SAVED at all: the running
    // work is reported first, and the building comes with a full baseline.
    enum Order { ANSWER_FIRST, RECORD_FIRST, RECORD_THEN_VISIT, OLD_BASELINE_FIRST, NEW_LOGIN };
    for (Order order : {ANSWER_FIRST, RECORD_FIRST, RECORD_THEN_VISIT, OLD_BASELINE_FIRST, NEW_LOGIN}) {
        CAPTURE(order);
        Home home;
        home.enter();
        home.awaitPictures();
        Proxy proxy;
        proxy.connect(home.context);
        // Brings a cell of the grid to the window's middle and returns that point. The view moves
        // as a side effect, so the result holds only until the next call.
        auto on = [&](Point cell) {
            const Point place = StarbaseGrid::convertGridToIso(cell);
            home.game().getSystem<IStarbaseInteractSystem>()->jumpToLocation(place.x, place.y);
            return Point{640, 400};
        };
        const Point free{283, 313};
        const int depots = home.base().getBuildingCount("ResourceDepot");
        auto depot = home.prototypes().getBuildingPrototypeByClassAndLevel("ResourceDepot", 1);
        home.game().getSystem<IStarbaseInteractSystem>()->buildFromPrototype(depot, PurchaseTypeEnum::NORMAL);
        home.point(on(free));
        home.click(on(free));
        auto request = proxy.take<StarbaseBuildNewBuildingRequest>();
        if (order == OLD_BASELINE_FIRST) home.apply();
        // The server's record takes its place from the request and has the id that the later
        // answers refer to.
        const std::string id = home.building(depot->name(), request->locationX, request->locationY).id;
        // A new login brings the whole base, while in the other orders the new record comes as an
        // update.
        home.baseline.update = order != NEW_LOGIN;
        auto answer = [&](StarbaseTransactionStateEnum state) {
            hearOfWork(request->token, request->header, id, 3'600'000, state);
        };
        if (order == NEW_LOGIN) answer(StarbaseTransactionStateEnum::TIMER_RUNNING);
        if (order == ANSWER_FIRST) answer(StarbaseTransactionStateEnum::SAVED);
        home.apply();
        if (order == RECORD_THEN_VISIT) {
            home.leave();
            home.enter();
        }
        if (order != ANSWER_FIRST && order != NEW_LOGIN) answer(StarbaseTransactionStateEnum::SAVED);
        answer(StarbaseTransactionStateEnum::TIMER_RUNNING);
        home.step(5);

        int seen = 0;
        for (BuildingNode& node : *home.game().getNodeList<BuildingNode>())
            seen += node.building->buildingVO->itemClass() == "ResourceDepot";
        // One more than before, both in the game and in the model. The building that was placed by
        // hand and the one from the record must have become one.
        CHECK(seen == depots + 1);
        CHECK(home.base().getBuildingCount("ResourceDepot") == depots + 1);
        auto entity = home.game().getEntity(id);
        REQUIRE(entity);
        // The entity must hold the model's own object, or later changes to the building wouldn't
        // be seen in the game.
        CHECK(entity->get<Building>()->buildingVO == home.model().getBuildingByID(id));
        auto presenter = home.context.presenter<IStarbasePresenter>();
        presenter->highfive();
        home.click(on(free));
        CHECK(home.sees("SPEED UP"));
        presenter->shun();
        home.leave();
    }
}

TEST_CASE("upgraded building: it gets its new look, whether its record or the answer comes first") {
    constexpr int HOUR = 3'600'000;
    constexpr auto DONE = StarbaseTransactionStateEnum::TIMER_DONE;
    // In ANSWER_ALONE no record with the new level ever comes, so the answer itself must change
    // the building. In ANSWER_OF_UNKNOWN the end is reported for work whose start was never heard
    // of, and the record follows. In RECORD_FIRST the record brings the result before the end is
    // reported.
    enum Order { ANSWER_ALONE, ANSWER_OF_UNKNOWN, RECORD_FIRST };
    for (Order order : {ANSWER_ALONE, ANSWER_OF_UNKNOWN, RECORD_FIRST}) {
        CAPTURE(order);
        Home home;
        // Finds a record of the baseline by id. The result isn't checked, so the id must belong to
        // the base. Changes to the record reach the model at the next apply().
        auto recordOf = [&](const std::string& id) -> BuildingData& {
            return **std::ranges::find(home.baseline.buildings, id, [](auto& one) { return one->id; });
        };
        // This is a second command center, beside the one that Home has already placed.
        const std::string center = home.building("CommandCenter5", 250, 290).id;
        home.apply();
        home.enter();
        const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
        home.game().getSystem<IStarbaseInteractSystem>()->jumpToLocation(site.x, site.y);
        home.awaitPictures();
        auto label = [&] { return home.game().getEntity(center)->get<Animation>()->label(); };
        const std::string before = label();
        auto answer = [&](StarbaseTransactionStateEnum state) {
            const double left = state == DONE ? 0 : HOUR;
            hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, center, left, state);
            hearOfWork(2, RequestEnum::STARBASE_REFIT_BUILDING, home.turret, left, state);
        };
        home.baseline.update = true;
        if (order != ANSWER_OF_UNKNOWN) {
            recordOf(home.turret).refitModules = {{"BaseTurretWeapon", "MissilePod1"}};
            home.apply();
            answer(StarbaseTransactionStateEnum::TIMER_RUNNING);
        }
        // While the work is running, the old look must stay.
        CHECK(label() == before);
        if (order != RECORD_FIRST) answer(DONE);
        if (order != ANSWER_ALONE) {
            recordOf(center).type = "CommandCenter6";
            recordOf(home.turret).modules = {{"BaseTurretWeapon", "MissilePod1"}};
            recordOf(home.turret).refitModules.clear();
            home.apply();
        }
        home.step(2);
        CHECK(label() != before);
        CHECK(home.game().getEntity(home.turret)->get<VCList>()->getComponent(TypeEnum::STARBASE_TURRET));
        // The late answer must not raise the level again: it is 6 from the record and may not
        // become 7.
        if (order == RECORD_FIRST) answer(DONE);
        CHECK(home.model().getBuildingByID(center)->level() == 6);
        home.leave();
    }
}

TEST_CASE("damaged building: it stays visible in its place until its new picture is loaded") {
    Home home;
    home.enter();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
    hand.jumpToLocation(site.x, site.y);
    home.awaitPictures();
    const Animation& animation = *home.game().getEntity(home.turret)->get<Animation>();
    const auto before = animation.sprite();
    const double left = animation.render()->display().x();
    home.model().getBuildingByID(home.turret)->setCurrentHealth(0.5);
    // Each round looks at the turret, then away, then back, until the new picture has come. In
    // view, the old picture must be drawn at its old x; out of view, nothing is drawn. So the old
    // picture has to survive being removed from the display and put back during the loading.
    do {
        home.step(1);
        REQUIRE(animation.render());
        if (!animation.ready) CHECK(animation.render()->display().x() == left);
        hand.jumpToLocation(0, 0);
        home.step(1);
        CHECK(!animation.render());
        hand.jumpToLocation(site.x, site.y);
    } while (!animation.ready);
    home.step(1);
    CHECK(animation.sprite() != before);
    home.leave();
}

TEST_CASE("damaged base: a click on the mark beside BUILD shows the most damaged building") {
    Home home;
    home.enter();
    auto& base = home.model();
    // The command center is damaged too, but less: 0.9 against 0.2. So the view has to choose, and
    // the first damaged building in the list would be the wrong one.
    base.getBuildingByClass("CommandCenter")->setCurrentHealth(0.9);
    base.getBuildingByID(home.turret)->setCurrentHealth(0.2);
    auto bar = home.open<EngineeringView>();
    home.click(bar->toGlobal({2, 7}));
    // The view may take some time to get there, so it is given 60 frames before its middle is
    // compared.
    home.step(60);
    CHECK(home.scene().focus() == StarbaseGrid::convertBuildingGridToIso(*base.getBuildingByID(home.turret)));
    home.leave();
}

TEST_CASE("upgrade: its end keeps the higher level that the record has brought") {
    Home home;
    // A reference into the baseline, so that setting the type below changes the record that the
    // next apply() sends.
    BuildingData& center = home.building("CommandCenter5", 250, 290);
    home.apply();
    home.baseline.update = true;
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, center.id, 3'600'000);  // before the building's new record
    center.type = "CommandCenter7";
    home.apply();
    // The work was started at level 5, and its end alone would give 6. The record has already
    // brought 7, which must not be lowered.
    hearOfWork(1, RequestEnum::STARBASE_UPGRADE_BUILDING, center.id, 0, StarbaseTransactionStateEnum::TIMER_DONE);
    CHECK(home.model().getBuildingByID(center.id)->level() == 7);
}

TEST_CASE("starbase: at a second visit it is shown and takes clicks, though a window never closed") {
    struct Ear : Object {
        int ready = 0;
        void onReady() { ++ready; }
    };
    Home home;
    auto ear = make<Ear>();
    // Counts how often the starbase reports that it is ready. A window that still holds the
    // presenter must not prevent this at the second visit.
    home.context.events.add<TransitionEvent>(TransitionEvent::TRANSITION_COMPLETE, on<&Ear::onReady>(ear.get()));
    const Point site = StarbaseGrid::convertBuildingGridToIso(*home.model().getBuildingByID(home.turret));
    for (int visit : {1, 2}) {
        CAPTURE(visit);
        home.enter();
        home.context.presenter<IStarbasePresenter>()->highfive();  // stands for a window that never closes
        home.awaitPictures();
        CHECK(ear->ready == visit);
        home.game().getSystem<IStarbaseInteractSystem>()->jumpToLocation(site.x, site.y);
        home.click(Point{640, 400});
        CHECK(home.sees("REFIT"));
        home.leave();
    }
}

TEST_CASE("starbase input: the player can move and place buildings, or cancel") {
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
    // The turret's middle, (297.5, 312.5), and a place 15 cells further along x. Pointing there
    // gives the turret the base x 295 + 15 = 310.
    const Point here{turret->baseX + 2.5, turret->baseY + 2.5}, there{here.x + 15, here.y};

    home.click(on(here));
    home.click("MOVE");
    CHECK(!presenter->hudEnabled());
    constexpr std::uint32_t OWN_COLORS = 0xFFFFFF;
    auto color = [&] { return home.game().getEntity(home.turret)->get<Animation>()->color; };
    home.point(on({295, 295}));  // on the command center, where the turret has no room
    // A tint tells the player that the building can't be placed here. It has to go once the place
    // is free.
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
    // The alloy is spent between pointing and clicking, so the price that the player has seen no
    // longer holds. The click must end the placing without a request. The alloy is then given back
    // for the next purchase.
    home.base().withdraw(alloy, CurrencyEnum::ALLOY);
    home.click(on({283, 313}));
    CHECK(proxy.quiet());  // the price has changed since the player saw it
    CHECK(presenter->hudEnabled());
    home.base().deposit(alloy, CurrencyEnum::ALLOY);

    hand.buildFromPrototype(depot, PurchaseTypeEnum::NORMAL);
    home.point(on({283, 313}));
    home.click(on({283, 313}));
    auto order = proxy.take<StarbaseBuildNewBuildingRequest>();
    CHECK(order->buildingPrototype == depot->name());
    CHECK(order->expectedCost.alloyCost == depot->costs().alloy);
    // The price is taken from the stock when the request is sent, before the server has answered.
    CHECK(home.base().stock().alloy == alloy - unsigned(depot->costs().alloy));

    // The third click on an occupied place ends the placing, and a notice says why.
    home.context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
    // Tries to place a building where the depot above now stands. The first two clicks must keep
    // it in hand, which shows in the HUD being off, and the third gives up. The notice gets 600 ms
    // to appear, and then 10 seconds to go, so that it can't be mistaken for the next one.
    auto isRefused = [&](const char* kind, const char* reason) {
        hand.buildFromPrototype(home.prototypes().getBuildingPrototypeByClassAndLevel(kind, 1),
                                PurchaseTypeEnum::NORMAL);
        home.point(on({283, 313}));
        for (int i = 0; i < 3; ++i) {
            CHECK(!presenter->hudEnabled());
            home.click(on({283, 313}));
        }
        CHECK(presenter->hudEnabled());
        home.pass(600);
        CHECK(home.sees(reason));
        home.pass(10000);
    };
    isRefused("ResourceDepot", "There is no room for it there.\nBUILD, STRUCTURE adds platforms.");
    for (const char* kind : {"Pylon", "StarbasePlatformA"})
        isRefused(kind, "This needs free space beside the deck,\nand the deck's corners must stay free.");
    // Adds platforms until the base has as many as it may have. Then more platforms are no help,
    // so the same refusal has to give other advice.
    const int most = home.base().getBuildingMaxCount("StarbasePlatformA");
    for (int x = 0; home.base().getBuildingCount("StarbasePlatformA") < most; x += 15) {
        home.building("StarbasePlatformA", x, 0);
        home.apply();
    }
    isRefused("ResourceDepot", "There is no room for it there.\nMove other buildings, or upgrade the command center.");
    // None of the refused attempts may have sent a request.
    CHECK(proxy.quiet());
    presenter->shun();
    home.leave();
}

TEST_CASE("starbase: a carried building and a pylon's foot stay visible, also far from where they were") {
    Home home;
    home.enter();
    home.awaitPictures();
    auto& hand = *home.game().getSystem<IStarbaseInteractSystem>();
    auto isVisible = [](const Entity& entity) { return entity.get<Animation>()->visible; };
    for (const char* kind : {"ResourceDepot", "Pylon"}) {
        CAPTURE(kind);
        hand.buildFromPrototype(home.prototypes().getBuildingPrototypeByClassAndLevel(kind, 1),
                                PurchaseTypeEnum::NORMAL);
        // A building that the server doesn't know yet has an id made by the client, which tells it
        // from the others.
        auto carried = std::ranges::find_if(home.game().allEntities(), [](auto& entity) {
            return isClientID(entity->id) && entity->template has<Building>();
        });
        REQUIRE(carried != home.game().allEntities().end());
        // A copy of the pointer, because the list of entities changes during the frames that
        // follow and the iterator may not survive that.
        const auto building = *carried;
        home.awaitPictures();
        for (Point cell : {Point{220, 290}, {290, 340}, {340, 250}}) {
            const Point place = StarbaseGrid::convertGridToIso(cell);
            hand.jumpToLocation(place.x, place.y);
            home.point({640, 400});
            home.step(2);
            CHECK(isVisible(*building));
            // The foot of a pylon is an entity of its own, so it can be hidden separately and
            // needs its own check.
            if (auto pylon = building->get<Pylon>()) CHECK(isVisible(*pylon->bottom));
        }
        home.press(SDLK_ESCAPE);
    }
    home.leave();
}

TEST_CASE("starbase: moving an empty platform shows the range of the turrets") {
    Home home;
    const std::string id = home.building("StarbasePlatformA", 320, 290).id;
    home.apply();
    // A turret without a weapon would have no range to show.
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
    // The picture of a range has no name to look for, so it is recognized by its alpha of 0.4. One
    // turret in the base means one such entity during the move and none after it.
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

TEST_CASE("starbase: clicks hit a building where it is drawn, but not in transparent corners") {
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
        // Has to follow the wait, because the tip is searched in the pixels of the loaded picture.
        // The pylon's foot is at y = 400, the window's middle, and its tip well above.
        const Point tip = home.tip(building->id);
        CHECK(tip.y < 400 - 40);  // far above its foot
        // Same height as the tip but 40 pixels to the right: within the picture, where it is
        // transparent. The second click goes 2 pixels below the tip and must hit.
        home.click(Point{tip.x + 40, tip.y + 2});
        CHECK(!home.sees("MOVE"));
        home.click(Point{tip.x, tip.y + 2});
        home.click("MOVE");
        CHECK(building->inHand);
    }
    presenter->shun();
    home.leave();
}

TEST_CASE("carried building: Escape or leaving puts it back, also after an update from the server") {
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
    // A copy of the grid around the command center and the turret, 50 by 50 cells. Comparing it
    // later shows whether a carried building has left cells occupied or cleared those of another.
    const auto cells = [&] {
        std::vector<int> all;
        for (int column = 275; column < 325; ++column)
            for (int row = 275; row < 325; ++row) all.push_back(home.base().grid().cell(column, row));
        return all;
    };
    const auto before = cells();
    // Escape is tried first, because leaving ends the visit and nothing could be clicked after it.
    for (bool leaves : {false, true}) {
        home.click(on({297.5, turret->baseY + 2.5}));
        home.click("MOVE");
        home.point(on({295, 295}));  // above the command center
        home.baseline.update = true;
        home.apply();  // a new record from the server, as after completed work
        // The record from the server still has x = 295. It must not take the building out of the
        // player's hand, but the old place must be kept for the return.
        CHECK(turret->baseX != 295);
        leaves ? home.leave() : home.press(SDLK_ESCAPE);
        CHECK(turret->baseX == 295);
        CHECK(cells() == before);
    }
}
