/*
 * Starts the client in a window against a server, and gives tests the means to wait, click and
 * find things in it. The client advances through frame(), which await() repeats until a condition
 * holds; pass(), arrive() and choose() build on that. For a click in the world, place() turns an
 * entity's id into a point on the stage. The constructor sets the network folder and an error
 * handler outside the object, and the destructor replaces both.
 */
#include "tests/play/Session.h"

#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "Application.h"
#include "Castovar.h"
#include "base/Clock.h"
#include "base/Error.h"
#include "enum/CategoryEnum.h"
#include "event/StateEvent.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/starbase/Building.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/sector/SceneModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/StarbaseGrid.h"
#include "orv/Game.h"
#include "pavrel/View.h"
#include "platform/Fonts.h"
#include "platform/Library.h"
#include "platform/Network.h"
#include "tests/platform/Display.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/start/FactionSelectView.h"

namespace {

constexpr double FRAME_INTERVAL = 50;  // milliseconds: long, as each frame takes much time under the sanitizers

}  // namespace

Session::Session() : Session(Options{}) {
    becomeCaptain();
}

Session::Session(Options serverOptions, Point size)
    : Session(std::make_unique<ServerProcess>(std::move(serverOptions)), "", size) {}

Session::Session(const std::string& page, Point size) : Session(nullptr, page, size) {}

// All other constructors end here. Members are initialised in the order of their declaration, so
// `server` must stay before `page`, which reads it. If `own` is null, the server belongs to the
// caller and only its page file is used.
Session::Session(std::unique_ptr<ServerProcess> own, const std::string& page, Point size)
    : server(std::move(own)), page(server ? server->page : page), window(unseen(size)) {
    network().folder = "build/pack";  // created by ./test and ./play
    static const bool fonts = (Fonts::addFolder(network().folder + "/fonts"), true);
    (void)fonts;
    stopPainting();
    keepPictures(context);
    startCastovar(context);
    takeErrors([](const std::string& text) { FAIL_CHECK(text); });
    // A known captain lands in the world, a new player at the choice of a faction. Either one
    // means that the client is ready.
    await([this] { return inTheWorld() || ViewController::instance().getView<FactionSelectView>(); });
}

Session::~Session() {
    takeErrors(nullptr);
    network().folder = ".";
}

void Session::frame() {
    // Until the interval is over this returns at once, so await() tests its condition more often
    // than it draws. The interval counts from the end of a frame, so slow frames don't pile up.
    if (Clock::exact() < _nextFrame) return;
    window.frame();
    _nextFrame = Clock::exact() + FRAME_INTERVAL;
}

bool Session::at(const char* state) {
    const auto& views = ViewController::instance().currentViews();  // includes a loading screen that is fading out
    return application->STATE == state &&
           std::ranges::none_of(views, [](auto& view) { return view->type() == ViewEnum::LOADING; });
}

void Session::arrive(const char* state) {
    await([&] { return at(state); });
}

bool Session::inTheWorld() {
    return at(StateEvent::GAME_STARBASE) || at(StateEvent::GAME_SECTOR) || at(StateEvent::GAME_BATTLE);
}

void Session::becomeCaptain(const std::string& people, const std::string& race, const std::string& name) {
    choose(people);
    choose(race);
    look("captain-" + race);
    if (name.empty()) {
        click("RANDOM");
    } else {
        click("Your name");
        type(name);
    }
    click("ACCEPT");
    await([this] { return inTheWorld(); });
}

void Session::clearDesk() {
    // the first windows open only after these pictures have loaded
    await([] { return Library::bitmap("WindowBMD") != nullptr; });
    pass(1500);
    while (ViewController::instance().modalHasFocus()) {
        press(SDLK_ESCAPE);
        pass(700);
    }
}

void Session::choose(const std::string& text) {
    // The text must be found at the same point twice, 500 ms apart. If it is still sliding, the
    // points differ and await() tries again.
    await([&] {  // the text must be there, and no longer move
        const std::optional<Point> before = find(text);
        if (before) pass(500);
        return before && find(text) == before;
    });
    click(text);
}

void Session::open(Icon icon) {
    // The enumerator is itself the y coordinate within the drawer: MAIL gives the point (30,
    // -148).
    click(ViewController::instance().getView<IconDrawerView>()->toGlobal({30.0, double(icon)}));
    pass(700);
}

void Session::openDock() {
    constexpr double BESIDE = 161;  // pixels to the dock's button, whose text also stands on another panel
    // Nothing here waits for the text, so it must already be in sight.
    const Point shipyard = *find("SHIPYARD");
    click(Point{shipyard.x + BESIDE, shipyard.y});
}

std::shared_ptr<FleetVO> Session::sendOut() {
    openDock();
    choose("LAUNCH FLEET");
    arrive(StateEvent::GAME_SECTOR);
    std::shared_ptr<FleetVO> out;
    // The model can know a fleet before the world shows it, so this waits for its entity. If
    // several fleets have one, the last is returned.
    await([&] {
        for (auto& fleet : context.get<FleetModel>().fleets())
            if (entity(fleet->id)) out = fleet;
        return out != nullptr;
    });
    pass(1000);
    return out;
}

// Waits for this time on the client's clock. If a busy machine stops the client for a while, nothing moves or loads:
// such a pause counts as one frame.
void Session::pass(double milliseconds) {
    double last = Clock::exact();
    await([&] {
        const double now = Clock::exact();
        // exchange() stores the new reading and returns the previous one. After a stall of 400 ms
        // only 50 are subtracted, so pass(1000) still has 950 to go.
        milliseconds -= std::min(now - std::exchange(last, now), FRAME_INTERVAL);
        return milliseconds <= 0;
    });
}

void Session::look(const std::string& name) {
    if (const char* folder = std::getenv("CASTOVAR_PICTURES")) save(std::string(folder) + "/" + name + ".png");
}

std::shared_ptr<Entity> Session::entity(const std::string& id) {
    return context.get<Game>().getEntity(id);
}

Point Session::place(const std::string& id) {
    auto found = entity(id);
    REQUIRE_MESSAGE(found, "Not in this world: " << id);
    Point at = found->get<Position>()->point();
    // A building's point comes from its cell in the base's grid, not from its Position.
    if (auto* building = found->get<Building>()) at = StarbaseGrid::convertBuildingGridToIso(*building->buildingVO);
    SceneModel& scene = context.get<SceneModel>();
    // With the view area beginning at x = 500 and a zoom of 0.5, an entity at x = 700 is at (700 -
    // 500) * 0.5 = 100 before toGlobal().
    return context.get<WorldDisplay>().root()->toGlobal(
        {(at.x - scene.viewArea().x) * scene.zoom(), (at.y - scene.viewArea().y) * scene.zoom()});
}

bool Session::isCovered(const std::string& thing) {
    constexpr double FLEET_WIDTH = 80;
    const Point middle = place(thing);
    return std::ranges::any_of(context.get<Game>().allEntities(), [&](auto& other) {
        const Detail* detail = other->template get<Detail>();
        if (other->id == thing || !detail || detail->category != CategoryEnum::SHIP) return false;
        // Both points are on the stage, after the zoom, so the limit is in pixels of the stage: a
        // ship 79 away covers the thing, one 80 away doesn't.
        return distance(place(other->id), middle) < FLEET_WIDTH;
    });
}
