#include <algorithm>
#include <chrono>

#include "base/Error.h"
#include "base/Loop.h"
#include "bench/Bench.h"
#include "controller/command/Bindings.h"
#include "controller/command/LoadCommands.h"
#include "enum/FactionEnum.h"
#include "enum/server/ChatChannelEnum.h"
#include "event/LoadEvent.h"
#include "service/loading/RequestLoadEvent.h"
#include "event/signal/InteractSignal.h"
#include "gallery/Scenes.h"
#include "game/entity/WorldDisplay.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/systems/interact/InteractSystem.h"
#include "model/asset/AssetModel.h"
#include "model/chat/ChatModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/sector/SceneModel.h"
#include "orv/Game.h"
#include "pack/tables/Project.h"
#include "pavrel/ViewController.h"
#include "platform/Fonts.h"
#include "platform/Image.h"
#include "platform/Network.h"
#include "platform/Painter.h"
#include "platform/Stage.h"
#include "platform/Window.h"
#include "service/loading/LoadService.h"
#include "ui/hud/BridgeView.h"
#include "ui/hud/ChatView.h"
#include "ui/hud/CommandView.h"
#include "ui/hud/EngineeringView.h"
#include "ui/hud/IconDrawerView.h"
#include "ui/hud/MiniMapView.h"
#include "ui/hud/PlayerView.h"

namespace {

constexpr double FRAME = 0.033;

// The client with one of the Scenes. frame() does the client's own part of a frame: its logic, and collecting what the
// graphics card has to draw.
struct World {
    Window window;
    Context context;
    std::unique_ptr<Scenes> scenes;

    explicit World(Window::Gpu gpu = Window::Gpu::AUTO) : window({.offscreen = true, .gpu = gpu}) {
        network().folder = projectFile("build/pack");
        Fonts::addFolder(network().folder + "/fonts");
        bindAll(context);
        context.events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
        context.events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
        context.get<ViewController>();
        for (const char* file : {"ui/Interface.library", "data/StoragePrototypes.dat"})
            context.get<LoadService>().lazyLoad(file);
        await([&] { return !context.get<PrototypeModel>().getResearchPrototypes().empty(); });
        context.makeAll();
        scenes = std::make_unique<Scenes>(context);
    }
    ~World() {
        scenes = nullptr;
        network().folder = ".";
    }
    template <class Ready>
    void await(Ready ready) {
        constexpr double LONGEST = 60'000;
        for (const double begin = Clock::exact(); !ready(); Loop::turn())
            if (Clock::exact() - begin > LONGEST) throw Error(1, "The game's files don't come: run ./play");
    }
    void frame() {
        scenes->step(FRAME);
        Painter::current()->collect(stage(), {}, 1280, 800);
    }
    // Runs frames until all pictures in view have been loaded, and the first hits no longer shake the world.
    void settle() {
        auto ready = [](auto& entity) { return entity->template get<Animation>()->ready; };
        int quiet = 0;
        await([&] {
            frame();
            const bool rests = !context.get<WorldDisplay>().isShaking();
            quiet = rests && std::ranges::all_of(context.get<Game>().allEntities(), ready) ? quiet + 1 : 0;
            return quiet > 3;
        });
        window.frame();
    }
    // Returns the duration of a frame in milliseconds.
    double measure() {
        settle();
        return Bench::medians(150, {[&] { frame(); }})[0] / 1000;
    }
    void count(const char* what) {
        auto& entities = context.get<Game>().allEntities();
        std::printf("%-18s %s: %zu entities, %td in view\n", "", what, entities.size(),
                    std::ranges::count_if(entities, [](auto& entity) { return entity->template has<Shown>(); }));
    }
};

const Bench world("world", [](Bench& bench) {
    World world;
    world.scenes->enterStarbase(FactionEnum::VUR);
    bench.limit("a frame of a full starbase", world.measure(), FRAME * 1000 / 50, "ms");
    world.count("starbase");
    world.scenes->enterSector(FactionEnum::VUR, 300);
    bench.limit("a frame of a full sector", world.measure(), FRAME * 1000 / 10, "ms");
    world.count("sector");
    world.scenes->enterBattle(FactionEnum::VUR, 200);
    const double battle = world.measure();
    bench.limit("a frame of a battle of 200 ships", battle, FRAME * 1000 / 10, "ms");
    world.count("battle");
    world.scenes->enterBattle(FactionEnum::VUR, 1000);
    // The ratio may exceed 1, as some machines have room for 200 ships in their cache, but not for 1,000. If each ship
    // looked at all others, it would be 5.
    bench.ratio("of 1,000 ships, beside five times as long", world.measure() * 1000, battle * 5000, 3);
    world.count("battle");
});

// Clicks in the middle of a battle, by the player who commands half of its ships. Each click is measured together with
// the frame that shows its effect.
const Bench hand("hand", [](Bench& bench) {
    World world;
    world.scenes->enterBattle(FactionEnum::VUR, 1000);
    auto& game = world.context.get<Game>();
    auto& hand = *game.getSystem<InteractSystem>();
    hand.jumpToLocation(2500, 2500);  // between the two sides
    world.settle();
    const Rectangle view = world.context.get<SceneModel>().viewArea();
    auto place = [&](const char* ship) {
        const Position& position = *game.getEntity(ship)->get<Position>();
        return Point{position.x() - view.x, position.y() - view.y};
    };
    auto click = [&](Point at) {
        MouseEvent event;
        event.global = at;
        world.context.get<WorldDisplay>().root()->mouseDown.dispatch(event);
        stage().mouseUp.dispatch(event);
        world.frame();
    };
    const Point own = place("ship12"), foes[]{place("foe12"), place("foe13")}, space[]{{600, 30}, {620, 30}};
    click(own);
    if (!game.getEntity("ship12")->get<Interactable>()->selected) throw Error(1, "The click went astray");

    constexpr int STEP = 40, PLACES = 1280 / STEP * 800 / STEP;
    auto look = [&] {
        for (int i = 0; i < PLACES; ++i) {
            const std::size_t found = hand.entitiesAt({double(i * STEP % 1280), double(i * STEP / 1280 * STEP)}).size();
            asm volatile("" : : "r"(found) : "memory");
        }
    };
    auto selectAll = [&] {
        KeyEvent key;
        key.keyCode = 'Q';
        stage().keyDown.dispatch(key);
        stage().keyUp.dispatch(key);
        world.frame();
    };
    int turn = 0;
    const auto times = Bench::medians(
        30, {look, [&] { click(own); }, selectAll, [&] { click(foes[++turn % 2]); }, [&] { click(space[turn % 2]); }});
    bench.limit("what lies under the pointer", times[0] / PLACES, 50, "us");
    constexpr const char* ACTS[] = {"one of 1,000 ships is selected", "500 of them are", "they are sent to attack",
                                    "and to another place"};
    for (std::size_t i = 0; i < std::size(ACTS); ++i) bench.limit(ACTS[i], times[i + 1] / 1000, FRAME * 1000, "ms");
});

// Compares whole frames with one picture that fills the screen: without a graphics card, the time depends on the number
// of pixels.
const Bench painting("painting", [](Bench& bench) {
    auto paint = [](DisplayObject& what) {
        Painter& painter = *Painter::current();
        painter.collect(what, {}, 1280, 800);
        painter.show(0);
        std::vector<std::uint32_t> pixel;
        painter.renderer.read(Renderer::WINDOW, 1, 1, pixel);  // waits until the frame has been drawn
    };
    for (auto gpu : {Window::Gpu::OFF, Window::Gpu::ON}) {
        World world(gpu);
        auto screen = make<Image>(make<Bitmap>(1280, 800, 0x205080, 1));
        auto measure = [&](const std::string& place, double scrolled, double most) {
            world.settle();
            auto times = Bench::medians(40, {[&] { paint(stage()); }, [&] { paint(*screen); }}, [&] {
                if (scrolled > 0) world.context.get<Game>().getSystem<InteractSystem>()->adjustLocation(scrolled, 0);
                world.scenes->step(FRAME);
            });
            bench.ratio((place + (gpu == Window::Gpu::ON ? ", all of the sky" : "")).c_str(), times[0], times[1], most);
        };
        world.scenes->enterStarbase(FactionEnum::VUR);
        measure("a starbase at rest", 0, 6);
        measure("a starbase that is scrolled", 3, 8);
        world.scenes->enterSector(FactionEnum::VUR, 300);
        measure("a sector at rest", 0, 4);
        measure("a sector that is scrolled", 3, 7);
        world.scenes->enterBattle(FactionEnum::VUR, 200);
        measure("a battle at rest", 0, 4);
        measure("a battle that is scrolled", 3, 7);  // its sky has as many layers as a sector's
    }
});

// Lets three simulated seconds pass. Returns the real duration of an average frame in milliseconds.
double play(World& world, const std::function<void()>& each = {}) {
    using Now = std::chrono::steady_clock;  // measures real time, as the client's own clock is simulated here
    constexpr int FRAMES = 90;
    ManualClock clock(Clock::exact());
    const auto begin = Now::now();
    for (int i = 0; i < FRAMES; ++i) {
        if (each) each();
        clock.advance(FRAME * 1000);
        Loop::turn();
        world.frame();
    }
    return std::chrono::duration<double, std::milli>(Now::now() - begin).count() / FRAMES;
}

const Bench panels("panels", [](Bench& bench) {
    World world;
    world.scenes->enterStarbase(FactionEnum::VUR);
    const double bare = world.measure();
    const std::vector<std::shared_ptr<View>> all{
        showView<PlayerView>(), showView<MiniMapView>(), showView<BridgeView>(),    showView<EngineeringView>(),
        showView<ChatView>(),   showView<CommandView>(), showView<IconDrawerView>()};
    play(world);
    bench.limit("all of them, at rest", world.measure() - bare, FRAME * 1000 / 50, "ms");
    for (auto& panel : all) panel->destroy();

    world.scenes->enterBattle(FactionEnum::VUR, 200);
    world.settle();
    // tells the minimap that the view has moved, so that it places all icons again
    auto scroll = [&] { world.context.get<InteractSignal>().scroll(0, 0); };
    play(world, scroll);
    const double silent = play(world, scroll);
    showView<MiniMapView>();
    showView<ChatView>();
    play(world, scroll);
    auto& chat = world.context.get<ChatModel>();
    int said = 0;
    const double busy = play(world, [&] {
        scroll();
        for (int i = 0; i < (said % 10 ? 3 : 4); ++i)
            chat.addChatLog({"9", "Harrow", FactionEnum::VUR, ChatModel::getChannelFromId(ChatChannelEnum::GLOBAL),
                             "Who sells a Railgun? I give two of the usual for it, number " + std::to_string(++said),
                             ""});
    });
    bench.limit("200 ships on the map and 100 lines a second", busy - silent, FRAME * 1000 / 10, "ms");
});

}  // namespace
