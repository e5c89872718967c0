/*
 * Drives the interface widgets and the window management the way a player does, with clicks,
 * drags, keys and wheel turns, and checks what is then visible. A case creates a Player, usually
 * opens a TestView whose content a `build` callback adds, and lets callbacks write into local
 * strings and counters. Because these are compared as a whole, a surplus or misplaced reaction
 * fails as well as an absent one. Time is advanced with pass(), since windows fade, tooltips wait
 * and drawers glide; many checks before and after such a call mark the two sides of a delay. The
 * later cases turn to the order, limits and closing of windows, and to input lines and their
 * drafts.
 */
#include <SDL.h>
#include <doctest/doctest.h>

#include <cmath>

#include "base/Error.h"
#include "base/Numbers.h"
#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "event/StateEvent.h"
#include "model/prototype/PrototypeModel.h"
#include "pavrel/ViewStack.h"
#include "platform/Bitmap.h"
#include "platform/Shape.h"
#include "presenter/CastovarPresenter.h"
#include "tests/ui/Player.h"
#include "ui/fte/FTEOverlayView.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/ContextMenu.h"
#include "ui/kit/DrawerComponent.h"
#include "ui/kit/PipComponent.h"
#include "ui/kit/PullDown.h"
#include "ui/kit/Slider.h"
#include "ui/kit/StatBar.h"
#include "ui/kit/TabComponent.h"
#include "ui/kit/YouTubeVideoPlayer.h"
#include "ui/toast/ToastView.h"

namespace {

// A window whose content the test adds in `build`.
struct TestView : View {
    // The frame is made first, so the content that `build` adds lies on top of it. The check is
    // needed because open() may be called without a callback, and calling an empty std::function
    // throws.
    void init() override {
        window("CodeString.Warfront.Title", 722, 420);
        if (build) build(*this);
    }
    using View::showConfirmation;
    using View::showInputAlert;
    // Read once, in init(); it has to be set before that, which open() does in its setup callback.
    std::function<void(TestView&)> build;
};

// The view keeps `build`, and the handlers registered in it usually refer to locals of the case,
// so these locals have to outlive the last click.
std::shared_ptr<TestView> open(Player& player, std::function<void(TestView&)> build = {}) {
    return player.open<TestView>([&](auto& view) { view.build = std::move(build); });
}

// A presenter with only the functions that all have.
struct TestPresenter : CastovarPresenter<ICastovarPresenter> {};

// Works with an ICastovarPresenter, so a case registers TestPresenter with the context before it
// opens one.
struct PresentedTestView : PresentedView<ICastovarPresenter> {
    void init() override { window("CodeString.Warfront.Title", 722, 420); }
};

// Alerts don't lie on top of each other as other windows do: one is on display, and those opened
// later wait for it to go.
struct TestAlert : TestView {
    ViewEnum type() const override { return ViewEnum::ALERT; }
    bool typeUnique() const override { return true; }
};

ViewController& views() {
    return ViewController::instance();
}

}  // namespace

TEST_CASE("button: a click on its label presses it, and a disabled one keeps clicks from the row beneath") {
    Player player;
    std::string pressed;
    std::shared_ptr<BitmapButton> button;
    open(player, [&](TestView& view) {
        auto row = view.addChild(make<Widget>(), 31, 64);
        row->image("AllianceMemberRowBMD", {0, 0, 300, 60});
        row->clickable([&] { pressed += "row "; });
        button = row->button(ButtonEnum::BLUE_A, {10, 10, 129, 25}, "CodeString.Shared.OkBtn",
                             [&] { pressed += "button "; });
    });
    // Kept for the last click, which goes 120 further right. From the button's middle at 74.5 that
    // is 194.5, beyond the button's edge at 139 but still on the row, which is 300 wide.
    Point beside = *player.find("OK");
    player.click("OK");
    button->setEnabled(false);
    player.click("OK");
    player.click(Point{beside.x + 120, beside.y});
    // Three clicks leave two words: the first presses the button without the row, the disabled
    // button swallows the second, and the third reaches the bare row.
    CHECK(pressed == "button row ");
}

TEST_CASE("labels: long texts shrink, and players' texts are neither text keys nor markup") {
    Player player;
    auto view = open(player);
    auto label = view->label(Look::H4, {40, 80, 60, 20}, "CodeString.Shared.CancelBtn");
    double size = label->defaultFormat().size;
    label->setPlain("Großadmiral Weißenfels");
    CHECK(label->defaultFormat().size < size);
    CHECK(label->textWidth() <= 60);
    // This string is a valid key, which setKey() would turn into its text. A player may type such
    // a string, so setPlain() has to show it as it is.
    label->setPlain("CodeString.Shared.OkBtn");
    CHECK(label->text() == "CodeString.Shared.OkBtn");
    // The value put in for the placeholder has to stay visible with its angle brackets, and not
    // turn into bold type.
    label->setKey("CodeString.BattleLogs.FleetRating", {{"[[Number.Rating]]", "<b>7</b>"}});
    CHECK(label->text().find("<b>7</b>") != std::string::npos);
}

TEST_CASE("scroll list: it creates only visible rows, follows the wheel, and dragging presses no row") {
    Player player;
    int made = 0;
    std::string pressed;
    open(player, [&](TestView& view) {
        // Five rows of 40 fit into the height of 200, so creating fewer than ten leaves room for
        // some spare ones but not for all 1000.
        view.addChild(make<ScrollList>(Rectangle{31, 64, 300, 200}, 40))->show(1000, [&](int i) {
            ++made;
            auto row = make<Widget>();
            row->image("AllianceMemberRowBMD", {0, 0, 280, 38});
            row->label(Look::VALUE, {0, 0, 280, 38})->setPlain("row " + std::to_string(i));
            // `i` is copied, since the handler runs long after the function that made the row has
            // returned.
            row->clickable([&, i] { pressed += std::to_string(i) + " "; });
            return row;
        });
    });
    CHECK(made < 10);
    Point first = *player.find("row 0");
    player.wheel(first, -2);
    CHECK(!player.sees("row 0"));
    CHECK(player.sees("row 2"));
    // Pulls row 4 to the place where row 0 stood at first. The drag begins and ends on clickable
    // rows, yet none of them may count it as a click.
    player.drag(*player.find("row 4"), first);
    CHECK(!player.sees("row 2"));
    CHECK(pressed == "");
    player.click("row 5");
    CHECK(pressed == "5 ");
    player.settle();  // objects that load late would change the number
    const int alive = Object::alive();
    // 50 times 20 notches are more than enough for 1000 rows; the list has to stop at its last
    // row.
    for (int i = 0; i < 50; ++i) player.wheel(first, -20);
    CHECK(player.sees("row 999"));
    // If rows that have left the view were kept, about 3000 objects would be added here, far above
    // the limit of 500.
    CHECK(Object::alive() < alive + 500);  // each row has three objects
}

TEST_CASE("scroll list: grips just beside its bar take it, and its size stays") {
    Player player;
    std::shared_ptr<ScrollList> list;
    auto view = open(player, [&](TestView& view) {
        list = view.addChild(make<ScrollList>(Rectangle{31, 64, 300, 200}, 40));
        list->show(100, [](int i) {
            auto row = make<Widget>();
            row->label(Look::VALUE, {0, 0, 280, 38})->setPlain("row " + std::to_string(i));
            return row;
        });
    });
    // The area that takes the grip reaches beyond the list's edge, but mustn't enlarge the bounds
    // by which the list is laid out.
    CHECK(list->bounds() == Rectangle{31, 64, 300, 200});
    // The list ends at x = 331. So 328 is on it, 336 is 5 beside it and still takes the bar, and
    // 345 is 14 beside it and doesn't.
    for (auto [x, takes] : {std::pair{328, true}, {336, true}, {345, false}}) {
        CAPTURE(x);
        // The previous drag may have moved the list. Only from the top is the handle at the height
        // where the drag begins, and only then does row 0 tell whether it moved.
        list->scrollTo(0);
        player.drag(view->toGlobal({double(x), 70}), view->toGlobal({double(x), 120}));
        CHECK(player.sees("row 0") != takes);
    }
}

TEST_CASE("scroll list: the wheel beside the lists moves the nearest one that can scroll") {
    Player player;
    std::shared_ptr<TestView> view = open(player, [](TestView& view) {
        // The lists span 31 to 231, 268 to 468 and 470 to 670. The middle one has two rows, 80
        // high in a height of 200, so it has nothing to scroll.
        for (auto [name, x, rows] : {std::tuple{"left ", 31, 100}, {"short ", 268, 2}, {"right ", 470, 100}})
            view.addChild(make<ScrollList>(Rectangle{double(x), 64, 200, 200}, 40))->show(rows, [=](int i) {
                auto row = make<Widget>();
                row->label(Look::VALUE, {0, 0, 180, 38})->setPlain(name + std::to_string(i));
                return row;
            });
    });
    // Below the left list, so that one moves and the right one stays.
    player.wheel(view->toGlobal({60, 400}), -1);
    CHECK(!player.sees("left 0"));
    CHECK(player.sees("right 0"));
    // The pointer is on the short list itself; as this can't scroll, the turn goes to the right
    // one.
    player.wheel(*player.find("short 1"), -1);
    player.wheel(view->toGlobal({700, 20}), -1);
    CHECK(!player.sees("right 0"));
    // The right list has received two notches, from the short list and from its own upper right,
    // while row 1 of the left one shows that it got only the first.
    CHECK(!player.sees("right 1"));
    CHECK(player.sees("left 1"));
}

TEST_CASE("stat columns: all values of a module fit into its row") {
    constexpr Rectangle ROW{0, 0, 464, 72};
    Player player;
    StatColumns::Places places;
    for (const auto& module : player.prototypes().getModulesBySlotType("Tech")) {
        CAPTURE(module->name());
        auto stats = make<StatColumns>(ROW, 2, places, *module);
        // The bounds are taken relative to the columns themselves, so the bottom edge can be
        // compared directly with the row's height.
        for (const auto& line : stats->children()) CHECK(line->bounds(stats.get()).bottom() <= ROW.height);
    }
}

TEST_CASE("tooltip: it appears when the pointer rests, and disappears with the window") {
    Player player;
    auto view = open(player, [&](TestView& view) {
        auto button = view.button(ButtonEnum::BLUE_A, {40, 80, 129, 25}, "CodeString.Shared.OkBtn", {});
        view.tooltip(*button, [] { return "an old text"; });
        // A second tooltip on the same button replaces the first. Its text ends with a line break,
        // which doesn't hinder finding the words.
        view.tooltip(*button, [] { return "what it does<br/>\n"; });
    });
    player.point(*player.find("OK"));
    // After 100 ms it is too early; after 300 ms in all, the tooltip has to be there.
    player.pass(100);
    CHECK(!player.sees("what it does"));
    player.pass(200);
    CHECK(player.sees("what it does"));
    CHECK(!player.sees("an old text"));
    const Point button = *player.find("OK");
    player.click(button);
    CHECK(!player.sees("what it does"));
    // Still on the button, which is 129 wide. After the click the tooltip needs a movement of the
    // pointer to come back.
    player.point({button.x + 20, button.y});
    player.pass(600);
    CHECK(player.sees("what it does"));
    // No time passes between this and the check: the tooltip has to go at once, not fade with its
    // window.
    view->destroy();
    CHECK(!player.sees("what it does"));
}

TEST_CASE("tooltip: after a click has opened a window, none appears until the pointer moves") {
    Player player;
    // Leaves the pointer in the middle of the stage, where the window opens right after the click.
    player.click(Point{640, 400});
    open(player, [&](TestView& view) {
        // An invisible area, large enough to cover the whole stage wherever the window stands, so
        // the pointer is over it without having moved.
        view.drawing().fill(0, 0).rectangle(-1280, -800, 2560, 1600);
        view.tooltip(view, [] { return "a row of it"; });
    });
    player.pass(1000);
    player.point({642, 401});  // the hand trembles slightly
    player.pass(1000);
    CHECK(!player.sees("a row of it"));
    // 20 away from the click counts as a movement, while the shift by 2 and 1 before didn't.
    player.point({660, 400});
    player.pass(600);
    CHECK(player.sees("a row of it"));
}

TEST_CASE("tooltip: a long one stays on the screen, wherever the pointer rests") {
    Player player;
    auto view = open(player, [&](TestView& view) {
        view.drawing().fill(0, 0).rectangle(-1280, -800, 2560, 1600);
        view.tooltip(view, [] {
            std::string text;
            for (int i = 0; i < 30; ++i) text += "one of many lines<br/>";
            return text;
        });
    });
    // The middle of the stage and one point close to each of its four edges, where a tooltip of 30
    // lines placed simply beside the pointer would stick out.
    for (const Point at : {Point{640, 400}, {5, 500}, {1275, 300}, {640, 5}, {640, 795}}) {
        player.point(at);
        player.pass(300);
        // Ends the case if there is no tooltip, since back() on an empty list is undefined.
        REQUIRE(!layer(ViewEnum::HOVER).children().empty());
        auto shown = std::static_pointer_cast<Container>(layer(ViewEnum::HOVER).children().back());
        // The drawn box gives the size of the tooltip; together with its position it has to lie
        // within the stage of 1280 by 800.
        const Rectangle box = shown->drawing().extent();
        CHECK(shown->x() >= 0);
        CHECK(shown->y() >= 0);
        CHECK(shown->x() + box.width <= 1280);
        CHECK(shown->y() + box.height <= 800);
    }
}

TEST_CASE("controls: accordion, pull-down, tabs and slider report the player's choice") {
    Player player;
    // All controls report into this one string, so it also shows if one reports twice or at the
    // wrong time.
    std::string told;
    std::shared_ptr<Slider> slider;
    open(player, [&](TestView& view) {
        auto tell = [&](int i) { told += std::to_string(i) + " "; };
        view.addChild(make<AccordianComponent>(
            Rectangle{31, 64, 200, 28},
            std::vector<AccordianComponent::Group>{
                {{"a", "Ships"}, {{"a1", "Fighters"}, {"a2", "Cruisers", AccordianComponent::LOCKED}}},
                {{"b", "Bases"}, {}}},
            [&](auto& group, auto& item) { told += group + "/" + item + " "; }));
        auto down = view.addChild(make<PullDown>(Rectangle{250, 64, 200, 30}, tell));
        down->show({"Rock", "Ice", "Gas"}, 0);
        // Opens upwards, and -1 selects nothing, so the field shows CHOOSE instead of an item.
        view.addChild(make<PullDown>(Rectangle{31, 330, 200, 30}, tell, PullDown::UP))->show({"Near", "Far"}, -1);
        view.addChild(make<TabComponent>(Rectangle{250, 250, 300, 100},
                                         std::vector<TabComponent::Tab>{{"Chat", 100}, {"Log", 100}}, tell));
        slider = view.addChild(make<Slider>(
            Rectangle{31, 360, 200, 40}, "Volume", 0, 100, [](double value) { return std::to_string(int(value)); },
            [&] { told += "slid "; }));
    });
    // Texts are looked up as they are displayed, in capitals. The click on the group itself is
    // reported with an empty item, as "a/".
    player.click("SHIPS");
    player.pass(300);
    player.click("FIGHTERS");
    player.click("CRUISERS");
    // The locked item has been clicked too, but adds nothing.
    CHECK(told == "a/ a/a1 ");
    told = "";
    const Point rock = *player.find("ROCK");
    player.click(rock);
    player.pass(600);
    CHECK(player.find("ROCK") == rock);  // the open list omits the selected item
    player.click("GAS");
    // The number is the place in the full list: Gas reports 2, though it is the second of the two
    // items that the open list shows.
    CHECK(told == "2 ");
    CHECK(!player.sees("ICE"));
    const Point choice = *player.find("CHOOSE");
    player.click(Point{choice.x + 82, choice.y});  // the arrow beside the text
    player.pass(600);
    CHECK(player.find("NEAR")->y < choice.y);
    // In a list that opens upwards the first item is the nearest to the field, so Far is above
    // Near.
    CHECK(player.find("FAR")->y < player.find("NEAR")->y);
    player.click("FAR");
    player.click("LOG");
    CHECK(told == "2 1 1 ");
    // The handle's centre is at 4 for the value 0 and moves 176 for 100 units, so 88 lead to 50.
    Point handle = slider->toGlobal({4, 30});
    player.drag(handle, {handle.x + 88, handle.y});
    CHECK(slider->value() == 50);
    for (double value = 0; value <= 100; ++value) {  // a mere click on the handle changes nothing
        slider->setValue(value);
        // The handle is pressed at a whole pixel and moved by 0.4. For 33 it stands at 58.08 and
        // is pressed at 58; taking the value from the pointer would give 58.4 / 1.76 = 33.2, so
        // only a slider that ignores such a tiny move keeps 33.
        handle = slider->toGlobal({4 + std::round(value * 1.76), 30});
        player.drag(handle, {handle.x + 0.4, handle.y});
        CHECK(slider->value() == value);
    }
}

TEST_CASE("drawer: it follows the pointer in all four directions, or opens by a click if it can't be dragged") {
    // The closed drawer still shows 18, so its tab can travel 120 - 18 = 102.
    constexpr double LENGTH = 120, CLOSED = 18;
    struct {
        DrawerComponent::Direction direction;
        Point way;
    } const ALL[] = {{DrawerComponent::DOWN, {0, 1}},
                     {DrawerComponent::UP, {0, -1}},
                     {DrawerComponent::LEFT, {-1, 0}},
                     {DrawerComponent::RIGHT, {1, 0}}};
    for (const auto& [direction, way] : ALL) {
        CAPTURE(direction);
        Player player;
        std::shared_ptr<DrawerComponent> drawer;
        open(player, [&, direction = direction](TestView& view) {
            drawer = view.addChild(make<DrawerComponent>(direction, 80, 40), 300, 200);
            drawer->setLength(LENGTH);
        });
        auto tab = [&] { return partOf(*drawer, "Tab")->bounds(&stage()).center(); };
        // Drags the tab along the drawer's direction and returns how far it went that way,
        // negative if it went back. The sum of products projects the movement: for UP, 30 upwards
        // is -30 times -1, so the same numbers hold in all four directions.
        auto pull = [&](double far) {
            const Point from = tab();
            player.drag(from, from + way * far);
            // The drawer may glide on after the release, so the tab is measured only when it has
            // come to rest.
            player.pass(500);
            return std::round((tab().x - from.x) * way.x + (tab().y - from.y) * way.y);
        };
        CHECK(pull(30) == 30);
        // 30 of the 102 are already used, so the drawer stops after 72, although the pointer goes
        // on to 120.
        CHECK(pull(LENGTH) == LENGTH - CLOSED - 30);
        CHECK(pull(-LENGTH) == CLOSED - LENGTH);
        drawer->canDragExpand = [] { return false; };
        // Without dragging, a short pull that ends on the tab counts as a click and opens the
        // drawer by the whole 102.
        CHECK(pull(8) == LENGTH - CLOSED);
        CHECK(pull(8) == 0);       // a further click doesn't close it
        CHECK(pull(LENGTH) == 0);  // no click, as the button is released elsewhere
    }
}

TEST_CASE("video: it loads when its player is ready, and its buttons fade while the pointer rests") {
    // Stands in for the embedded player: commands are written into `told`, and playing or pausing
    // changes the state at once.
    struct Film : VideoPlayer {
        void setVolume(unsigned volume) override { told += "volume " + std::to_string(volume) + ";"; }
        void setSize(double width, double) override { told += "width " + numberText(width) + ";"; }
        void cueVideoById(const std::string& id, double) override { told += "cue " + id + ";"; }
        void loadVideoById(const std::string& id, double) override { told += "load " + id + ";"; }
        void playVideo() override { play(PLAYING); }
        void pauseVideo() override { play(PAUSED); }
        void stopVideo() override { told += "stop;"; }
        State getPlayerState() const override { return state; }
        // The state is stored before the listeners hear of the change, so that getPlayerState()
        // already gives the new one when they ask.
        void play(State now) {
            state = now;
            onStateChange.dispatch();
        }
        State state = UNSTARTED;
        std::string told;
    };
    for (bool autoplay : {false, true}) {
        CAPTURE(autoplay);
        Player player;
        std::shared_ptr<YouTubeVideoPlayer> video;
        auto view = open(player, [&](TestView& view) {
            video = view.addChild(make<YouTubeVideoPlayer>(400, 300, autoplay), 20, 60);
        });
        // Volume and video are chosen before there is a player. They have to be kept, and passed
        // on in this order once it is ready.
        video->setVolume(80);
        video->updateVideo("abc");
        auto film = make<Film>();
        video->attach(film);
        film->onReady.dispatch();
        CHECK(film->told == std::string("volume 80;width 400;") + (autoplay ? "load abc;" : "cue abc;"));
        const Point middle = video->toGlobal({200, 150});
        // The film only notes the load command, so with autoplay the case reports the start
        // itself. Otherwise a click on the middle has to start it.
        if (autoplay)
            film->play(VideoPlayer::PLAYING);
        else
            player.click(middle);
        CHECK(film->state == VideoPlayer::PLAYING);
        auto corner = [&] { return partOf(*video, "FullScreen")->alpha(); };
        // Moving the pointer shows the buttons. After 1.1 s of rest they are still opaque, after
        // 3.6 s they are gone.
        player.point({middle.x + 100, middle.y});
        player.pass(1100);
        CHECK(corner() == 1);
        player.pass(2500);
        CHECK(corner() == 0);
        player.click(middle);
        CHECK(film->state == VideoPlayer::PAUSED);
        bool ended = false;
        video->onVideoEnd = [&] { ended = true; };
        film->play(VideoPlayer::ENDED);
        CHECK(ended);
    }
}

TEST_CASE("double click: it acts once, and not on anything that comes under the pointer meanwhile") {
    Player player;
    int beneath = 0;
    // An invisible area over the whole stage that takes the place of the game world and counts the
    // clicks that fall through to it.
    auto world = layer(ViewEnum::UI).addChild(make<Widget>());
    world->drawing().fill(0, 0).rectangle(0, 0, 1280, 800);
    const Point here{900, 300};
    int attacked = 0;
    world->clickable([&] {
        ++beneath;
        showView<ContextMenu>([&](auto& menu) {
            // The menu opens at the very point of the click, so the second click of a pair could
            // hit its entry.
            menu.setup("Fleet", here);
            menu.addContextMenuChoice({"Attack", [&] { ++attacked; }});
        });
    });
    player.clickTwice(here);
    CHECK(beneath == 1);
    // The first click closes the menu and bares the world, which mustn't take the second one as
    // its own.
    player.clickTwice(player.find("ATTACK").value());
    CHECK(attacked == 1);
    CHECK(beneath == 1);
    CHECK(!player.sees("ATTACK"));

    auto view = open(player);
    int pressed = 0, turned = 0;
    view->button(ButtonEnum::BLUE_A, {31, 80, 100, 30}, "Promote", [&] { ++pressed; });
    auto arrow = view->button(ButtonEnum::FORWARD_ARROW, {31, 120, 0, 0}, "", [&] { ++turned; });
    player.clickTwice(player.find("PROMOTE").value());
    CHECK(pressed == 1);
    player.clickTwice(arrow->toGlobal({5, 5}));
    // An arrow counts both clicks of a pair, unlike the button before it.
    CHECK(turned == 2);
    view->destroy();
    player.clickTwice(here);
    CHECK(beneath == 2);
}

TEST_CASE("context menu: it stays inside when the game window shrinks, and closes with a sound") {
    Player player;
    // Gives the item of the closing sound, or null as long as this hasn't been played.
    auto closing = [&] { return player.context.get<SoundController>().getSoundItem(AudioEnum::AFX_UI_WINDOW_CLOSE); };
    player.open<ContextMenu>([](auto& menu) {
        // Near the lower right corner of the stage, so the smaller window would cut the menu off
        // if it stayed in place.
        menu.setup("Fleet", {1200, 700});
        menu.addContextMenuChoice({"Attack"});
    });
    player.window.resize(807, 504);
    player.pass(100);
    const Point choice = player.find("ATTACK").value();
    CHECK(stage().extent().contains(choice));
    CHECK(!closing());
    player.click(choice);
    CHECK(!player.sees("ATTACK"));
    CHECK(closing());
}

TEST_CASE("windows: Escape closes the newest one, a change of places closes all") {
    Player player;
    player.context.presenter<ICastovarPresenter, TestPresenter>();
    auto first = player.open<PresentedTestView>();
    auto second = player.open<PresentedTestView>();
    // The toast comes last, yet Escape has to pass it over and close the newest window.
    ViewController::instance().notify(make<ToastView>("ToastSmallBMD"));
    player.press(SDLK_ESCAPE);
    CHECK(second->closing());
    CHECK(!first->closing());
    player.context.events.dispatch(StateEvent(StateEvent::GAME_SECTOR));
    CHECK(first->closing());
}

TEST_CASE("windows: they are centred on a stage of any size, over a single shade") {
    Player player;
    // White all over, so the pixel in the corner shows nothing but the effect of the shade.
    stage().drawing().fill(0xFFFFFF).rectangle(0, 0, 3000, 2000);
    auto corner = [] { return stage().picture()->pixel(5, 5); };
    auto first = open(player);
    std::uint32_t dimmed = corner();
    // 0x40 is 64, a quarter of 255. A second shade on top would darken it to about 16, which the
    // next check excludes.
    CHECK(dimmed == 0xFF404040);
    auto second = open(player);
    CHECK(corner() == dimmed);
    player.window.resize(1000, 600);
    player.pass(600);
    Rectangle place = second->frame();
    Point middle = second->toGlobal(place.center());
    CHECK(std::abs(middle.x - 500) <= 1);
    CHECK(std::abs(middle.y - 300) <= 1);
    player.window.resize(600, 400);
    player.pass(600);
    // The window is 722 wide and the stage now 600, so it has to shrink to 600 / 722 = 0.83 or
    // less.
    CHECK(second->scaleX() < 0.85);
    second->destroy();
    first->destroy();
    player.pass(400);
    CHECK(corner() == 0xFFFFFFFF);
}

TEST_CASE("windows: an opening one grows around its centre, and a question can stay open after an answer") {
    struct Growing : TestView {
        // Replaces the usual opening effects. The scale and the place are set first, so `before`
        // holds the centre as the small window had it.
        void addEffects() override {
            setScale(0.5);
            move(300, 200);
            before = bounds(&stage()).center();
            _effects = {EffectFactory::scaleEffect(0.5, 1, 0.3, 0.3, true)};
        }
        Point before;
    };
    Player player;
    auto view = player.open<Growing>();
    const Point now = view->bounds(&stage()).center();
    CHECK(view->scaleX() == 1);
    CHECK(distance(now, view->before) < 1);
    int asked = 0;
    // With `doClose` false the question remains, and the same button can be pressed again.
    view->showConfirmation("", "", {{.text = "AGAIN", .callback = [&] { ++asked; }, .doClose = false}});
    player.pass(600);
    for (int i = 0; i < 2; ++i) {
        player.click("AGAIN");
        // Keeps the two clicks far enough apart not to be taken for a double click, which would
        // count once.
        player.pass(1000);
    }
    CHECK(asked == 2);
}

TEST_CASE("panel: it keeps its corner of the stage, and clicks beside it reach the window beneath") {
    struct Panel : View {
        ViewEnum type() const override { return ViewEnum::UI; }
        void init() override { image(PanelEnum::CONTAINER_INNER_DARK, {0, 0, 200, 100}); }
        void addEffects() override {
            // Computes the place anew from the size of the stage: the panel of 200 by 100 keeps 4
            // from the right and lower edges, so 1280 by 800 gives 1076, 696.
            _effects = {EffectFactory::repositionEffect([](double width, double height) {
                return Point{width - 204, height - 104};
            })};
        }
    };
    Player player;
    int pressed = 0;
    open(player, [&](TestView& view) { view.clickable([&] { ++pressed; }); });
    auto panel = player.open<Panel>();
    CHECK(panel->toGlobal({}) == Point{1076, 696});
    player.window.resize(1000, 700);
    player.pass(600);
    CHECK(panel->toGlobal({}) == Point{796, 596});
    // The middle of the smaller stage, where the window is and the panel isn't.
    player.click(Point{500, 350});
    CHECK(pressed == 1);
    player.press(SDLK_ESCAPE);
    CHECK(!panel->closing());
}

TEST_CASE("hiding panels: they come back, except for those that were already hidden") {
    struct Panel : View {
        std::string text;
        bool lasting = false;
        ViewEnum type() const override { return ViewEnum::UI; }
        // Tells the shortcut whether to hide the panel; one that is `lasting` stays.
        bool screenshotBlocker() const override { return !lasting; }
        void init() override { label(Look::H4, {0, 0, 200, 40})->setPlain(text); }
        void addEffects() override {}
    };
    Player player;
    // Hidden by its owner and not by the shortcut, so the shortcut mustn't bring it back.
    player.open<Panel>([](auto& view) { view.text = "Away"; })->setVisible(false);
    player.open<Panel>([](auto& view) { view.text = "There"; });
    CHECK(player.sees("There"));
    player.press(SDLK_BACKSLASH, KMOD_LCTRL);
    CHECK(!player.sees("There"));
    player.press(SDLK_BACKSLASH, KMOD_LCTRL);
    CHECK(player.sees("There"));
    CHECK(!player.sees("Away"));

    // A panel that the player has to answer is never hidden, whether it opens before or after the others are.
    player.press(SDLK_BACKSLASH, KMOD_LCTRL);
    // Goes through a copy, as closing a panel may change the list itself.
    for (auto& panel : std::vector(views().currentViews())) panel->destroy();
    player.open<Panel>([](auto& view) {
        view.text = "Answer";
        view.lasting = true;
    });
    player.pass(1000);
    CHECK(player.sees("Answer"));
    player.press(SDLK_BACKSLASH, KMOD_LCTRL);
    CHECK(player.sees("Answer"));
}

TEST_CASE("alerts: they are shown one after the other") {
    Player player;
    auto window = open(player);
    auto first = player.open<TestAlert>();
    auto second = player.open<TestAlert>();
    CHECK(first->onDisplay());
    CHECK(!second->onDisplay());
    // The one on display is found, not the one that waits.
    CHECK(views().getView<TestAlert>() == first);
    // The search goes by the exact type: the open windows are all Views, but none is just a View.
    CHECK(views().getView<View>() == nullptr);
    first->destroy();
    player.pass(400);
    CHECK(second->onDisplay());
    auto third = player.open<TestAlert>();
    third->destroy();  // closed before it was shown
    second->destroy();
    // A closed alert stays on display while it fades, but getView() no longer finds it.
    CHECK(second->onDisplay());
    CHECK(!views().getView<TestAlert>());
    player.pass(400);
    CHECK(!third->onDisplay());
    CHECK(views().currentViews().size() == 1);
    views().destroyAllViews();
    player.pass(400);
    CHECK(!views().modalHasFocus());
}

TEST_CASE("windows: one leaves the display even if its closed() throws") {
    struct Stubborn : TestView {
        void closed() override { throw std::runtime_error("it stays"); }
    };
    Player player;
    auto window = player.open<Stubborn>();
    auto other = open(player);
    int errors = 0;
    // Counts the reported errors. The handler refers to a local variable, so it is taken away
    // again before the case ends.
    takeErrors([&](auto&) { ++errors; });
    views().destroyAllViews();
    takeErrors(nullptr);
    CHECK(errors == 1);
    player.pass(400);
    CHECK(views().currentViews().empty());
}

TEST_CASE("windows: one that fails to open leaves nothing behind, and of too many only the newest stay") {
    Player player;
    // The exception comes out of init(), after the frame has been made, so there is something to
    // clear away.
    CHECK_THROWS(open(player, [](TestView&) { PrototypeVO(Value()).getValue("nothing"); }));
    CHECK(!player.sees("WAR FRONT"));
    CHECK(!views().modalHasFocus());
    std::vector<std::shared_ptr<TestView>> storm;
    for (int i = 0; i < 100; ++i) storm.push_back(showView<TestView>());
    CHECK(views().currentViews().size() < 10);
    player.pass(600);
    storm.push_back(showView<TestView>());
    // Eight windows may stay open. With this one, number 100, these are 93 to 100, so 92 is the
    // one that has to go.
    CHECK(!storm[93]->closing());
    CHECK(storm[92]->closing());
    CHECK(storm[92]->onDisplay());  // still visible while it closes
    player.pass(600);
    CHECK(views().currentViews().size() == 8);
    std::shared_ptr<TestAlert> last;
    for (int i = 0; i < 20; ++i) last = showView<TestAlert>();  // one is shown, and only the newest of the others wait
    CHECK(views().getView<TestAlert>() != last);
    // One alert is shown and seven wait. Closing the first and then six of the waiting ones leaves
    // the newest.
    for (int i = 0; i < 7; ++i) {
        views().getView<TestAlert>()->destroy();
        player.pass(400);
    }
    CHECK(views().getView<TestAlert>() == last);
}

TEST_CASE("question: it is answered once, and not at all after its window has closed") {
    Player player;
    std::string answer;
    auto view = open(player);
    auto ask = [&] {
        view->showConfirmation("Scrap", "Really?", {{"Yes", [&] { answer += "yes "; }}, {"No"}});
        player.pass(600);
    };
    ask();
    Point yes = *player.find("YES");
    CHECK(player.find("NO")->x < yes.x);
    player.click(yes);
    // Goes to the remembered point while the question is still fading, and mustn't answer it
    // again.
    player.click(yes);
    player.pass(400);
    CHECK(answer == "yes ");
    ask();
    // Here the question is still open when its window goes, and a late click on YES mustn't run
    // the callback.
    view->destroy();
    player.click("YES");
    player.pass(400);
    CHECK(answer == "yes ");
}

TEST_CASE("input line: a held or repeated Enter opens one question, and doesn't answer it") {
    // Holds a key down: the desktop then repeats the event.
    auto hold = [](int key) {
        for (int i = 0; i < 20; ++i) {
            SDL_Event event{};
            // Only the last event releases the key. The repeat flag stays 0 in all of them, so the
            // flag can't be what tells a held key from a repeated press.
            event.type = i < 19 ? SDL_KEYDOWN : SDL_KEYUP;
            event.key.keysym = {SDL_GetScancodeFromKey(key), key, 0, 0};
            SDL_PushEvent(&event);
            Window::current()->handleInput();
        }
    };
    Player player;
    std::shared_ptr<InputField> line;
    auto view = open(player, [&](TestView& view) {
        line = view.input({31, 64, 200, 30}, "", 20, InputField::NO_DRAFT);
    });
    // Adds one x with each call, and so also shows whether the text was left alone in between.
    auto write = [&] {
        stage().setFocus(line->field());
        player.type("x");
    };
    int asked = 0;
    line->onEnter = [&] {
        ++asked;
        view->showConfirmation("No name", "Choose one.", {{"Yes"}});
    };
    write();
    // The first press opens the question; the other two mustn't open another or close this one.
    for (int i = 0; i < 3; ++i) player.press(SDLK_RETURN);
    CHECK(asked == 1);
    CHECK(line->text() == "x");
    player.pass(600);
    player.click("YES");
    player.pass(600);

    std::string answer;
    line->onEnter = [&] {
        ++asked;
        view->showInputAlert("Name", "Which?", {.text = "Old"}, [&](auto& text) { answer += text; });
    };
    write();
    hold(SDLK_RETURN);
    player.pass(600);
    // The held key opened this question, and its repeats mustn't confirm the text that is already
    // filled in.
    CHECK(asked == 2);
    CHECK(answer == "");
    player.click("Which?");  // takes the focus from the input
    player.press(SDLK_RETURN);
    CHECK(answer == "Old");
    CHECK(line->text() == "xx");

    // If onEnter opens no window, the input keeps the focus, and a held Enter still counts once.
    line->onEnter = [&] { ++asked; };
    write();
    hold(SDLK_RETURN);
    player.press(SDLK_RETURN);
    // One for each of the two questions, one for the held key and one for the press after its
    // release.
    CHECK(asked == 4);
}

TEST_CASE("input line: a draft replaces the known text until it is forgotten") {
    Player player;
    std::shared_ptr<InputField> line;
    auto show = [&] {
        open(player, [&](TestView& view) {
            // The draft is kept under the name "note", by which the next window's input finds it
            // again.
            line = view.input({31, 64, 200, 30}, "", 20, "note");
            line->setText("Known");
        });
    };
    show();
    CHECK(line->text() == "Known");
    stage().setFocus(line->field());
    player.press(SDLK_END);
    player.type("!");
    views().closeWindows();
    player.pass(600);
    show();
    // The new window has set "Known" as well, but the unsent draft goes before it.
    CHECK(line->text() == "Known!");
    line->forget();
    line->setText("Known");
    CHECK(line->text() == "Known");
}

TEST_CASE("input question: Enter answers it, closing doesn't") {
    Player player;
    std::string answer;
    auto view = open(player);
    auto ask = [&] {
        view->showInputAlert("Name", "Which?", {.text = "Old", .maxCharacters = 20},
                             [&](auto& text) { answer += text; });
        player.pass(600);
    };
    ask();
    player.type("New");
    player.press(SDLK_RETURN);
    player.pass(400);
    // Not "OldNew": the suggested text is selected when the question opens, so typing replaces it.
    // For the same reason a single Backspace empties the input below.
    CHECK(answer == "New");
    ask();
    player.press(SDLK_BACKSPACE);
    player.click("OK");  // ignored, as the input is empty
    player.click("CANCEL");
    player.pass(400);
    CHECK(answer == "New");
    CHECK(!player.sees("NAME"));
}
