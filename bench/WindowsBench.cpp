/*
 * Measures the interface: opening, reopening and sliding a large window, then updating a
 * leaderboard of 5,000 players and scrolling long lists. Each of the two benches builds a Desk,
 * which owns an offscreen window and a context with the views bound, and hands its works to
 * Bench::medians. Those results are in microseconds and are divided by 1000 wherever a limit is in
 * milliseconds. Some limits are absolute, others relative to a smaller work timed in the same
 * rounds.
 */
#include <fstream>

#include "base/Error.h"
#include "base/Loop.h"
#include "bench/Bench.h"
#include "controller/command/Bindings.h"
#include "model/leaderboard/LeaderboardModel.h"
#include "pack/tables/Project.h"
#include "pavrel/View.h"
#include "platform/Fonts.h"
#include "platform/Image.h"
#include "platform/Library.h"
#include "platform/Painter.h"
#include "platform/Stage.h"
#include "platform/Window.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "ui/kit/ProgressBar.h"
#include "ui/kit/TabComponent.h"
#include "ui/modal/leaderboard/LeaderboardView.h"

namespace {

// ROWS is how many rows fit into the list's height, not how many it has. The number of texts in
// writeTexts depends on both constants.
constexpr int ROWS = 8, CELLS = 6;

// As 37 and 1000 share no factor, the texts for 0 to 999 all differ. word(30) gives 1110 % 1000,
// "Level 110".
std::string word(int i) {
    return "Level " + std::to_string(i * 37 % 1000);
}

// A window with as many parts as the game's larger ones: a list of a hundred rows, a dozen bars, tabs and buttons.
struct LargeView : View {
    void init() override {
        window("WINDOW", 900, 560);
        addChild(make<TabComponent>(Rectangle{30, 60, 860, 300}, std::vector<TabComponent::Tab>{{"A", 90}, {"B", 90}},
                                    [](int) {}));
        addChild(make<ScrollList>(Rectangle{40, 100, 840, ROWS * 30.0}, 30))->show(100, [](int i) {
            auto row = make<Widget>();
            row->image("AllianceMemberRowBMD", {0, 0, 820, 29});
            for (int cell = 0; cell < CELLS; ++cell)
                row->label(Look::VALUE, {cell * 110.0, 0, 105, 29})->setPlain(word(i * CELLS + cell));
            row->button(ButtonEnum::BLUE_A, {700, 2, 110, 25}, word(i), {});
            return row;
        });
        for (int i = 0; i < 12; ++i) {
            // Four bars to a line, by integer division: bar 5 gets x = 30 + 215 = 245 and y = 380
            // + 60 = 440.
            double x = 30 + 215 * (i % 4), y = 380 + 60 * (i / 4);
            label(Look::H5.left(), {x, y, 200, 20})->setPlain(word(i + 500));
            addChild(make<ProgressBar>(Rectangle{x, y + 22, 200, 18}))->setAmount(i / 12.0);
        }
    }
};

// For comparison: only the texts of LargeView.
void writeTexts() {
    // 8 rows with six labels and a button's caption each, and a label for each of the 12 bars: 68
    // texts. Change this count together with LargeView, or the ratio loses its meaning.
    for (int i = 0; i < ROWS * (CELLS + 1) + 12; ++i) {
        auto text = make<TextField>(105, 29);
        text->setText(word(i));
        // The empty instruction takes the width as its input, so the compiler can't drop the
        // measuring of the text as unused.
        asm volatile("" : : "r"(text->textWidth()) : "memory");
    }
}

void collect() {
    Painter::current()->collect(stage(), {}, 1280, 800);
}

// The client with an empty stage.
struct Desk {
    Desk() {
        const std::string pack = projectFile("build/pack");
        std::ifstream file(pack + "/ui/Interface.library", std::ios::binary);
        if (!file) throw Error(1, "The game's art is missing: run ./play");
        std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
        Fonts::addFolder(pack + "/fonts");
        bindAll(context);
        Library::add(std::make_shared<const LibraryFile>(std::move(bytes)));
        context.get<ViewController>();
    }
    // Runs before the members are destroyed, so the views leave the stage while the window and the
    // context still exist.
    ~Desk() { stage().removeChildren(); }

    void clear() {
        // A copy, so that a change to the controller's list during destroy() can't disturb this
        // loop.
        const auto views = ViewController::instance().currentViews();
        for (auto& view : views) view->destroy();
        // Views may stay in the list for some time after destroy(), so the loop and the window go
        // on until it is empty.
        while (!ViewController::instance().currentViews().empty()) {
            Loop::turn();
            window.frame();
        }
    }

    // Members are built in this order and destroyed in reverse: the window exists before the
    // context and outlives it.
    Window window{{.offscreen = true}};
    Context context;
};

const Bench windows("windows", [](Bench& bench) {
    Desk desk;
    std::shared_ptr<LargeView> view;
    auto open = [&] { view = showView<LargeView>(); };
    auto close = [&] { desk.clear(); };
    // In the game, the loading screen has drawn a picture and a text before. The one-time costs of that don't count for
    // the first window.
    stage().addChild(make<Image>(Library::bitmap("PreloadBGBMD")));
    stage().addChild(make<Label>(Look::H4, Rectangle{0, 0, 100, 20}))->setPlain("Loading");
    collect();
    desk.window.frame();
    // The clock counts milliseconds, so this single measurement needs no division, unlike the
    // medians below.
    double begin = Clock::exact();
    open();
    collect();
    bench.limit("a large one opens for the first time", Clock::exact() - begin, 50, "ms");
    close();
    // close runs after every work, outside the measured time, so each open starts without the
    // window of the round before.
    auto times = Bench::medians(15, {writeTexts, open}, close);
    bench.limit("it opens again", times[1] / 1000, 3, "ms");
    bench.ratio("beside its texts alone", times[1], times[0], 4);

    // The last pause has closed the window, so the slide needs a new one. open also points view at
    // it.
    open();
    collect();
    double x = 0;
    // Both works collect the same stage, so their difference is what moving the window adds to a
    // frame.
    times = Bench::medians(200, {collect, [&] {
                                     view->setX(++x);
                                     collect();
                                 }});
    bench.limit("a frame more while it slides", (times[1] - times[0]) / 1000, 0.3, "ms");
});

std::shared_ptr<LeaderboardResponse> board(int players) {
    auto board = make<LeaderboardResponse>();
    board->leaderboardData->leaderboardType = LeaderboardEnum::BASE_RATING;
    board->leaderboardData->leaderboardScope = LeaderboardEnum::PLAYER_GLOBAL;
    for (int i = 0; i < players; ++i) {
        auto player = make<LeaderboardPlayerData>();
        player->playerKey = player->name = "Captain " + std::to_string(i);
        // The ranks run against the order of the list: of 5,000 players, the first has rank 5000
        // and the last rank 1.
        player->baseRatingRank = players - i;
        board->leaderboardData->players.push_back(player);
    }
    return board;
}

const Bench lists("long lists", [](Bench& bench) {
    Desk desk;
    auto& boards = desk.context.get<LeaderboardModel>();
    constexpr double FRAME = 1000.0 / 60;
    const auto many = board(5000);
    showView<LeaderboardView>();
    auto times = Bench::medians(50, {[&] { boards.updateLeaderboardEntry(*many); }});
    bench.limit("a board of 5,000 comes", times[0] / 1000, FRAME, "ms");

    auto list = make<ScrollList>(Rectangle{0, 0, 800, 400}, 20);
    auto scroll = [&](int rows) {
        list->show(rows, [](int i) {
            auto row = make<Widget>();
            row->label(Look::VALUE, {0, 0, 105, 20})->setPlain(word(i));
            return row;
        });
        // A hundred steps of one row each. At the last, y = 1980, the 20 rows in view are 99 to
        // 118, so even the list of 120 is long enough and both lists scroll equally far.
        for (int y = 0; y < 2000; y += 20) list->scrollTo(y);
    };
    times = Bench::medians(50, {[&] { scroll(120); }, [&] { scroll(5000); }});
    bench.ratio("5,000 rows scroll, beside 120", times[1], times[0], 1.2);
});

}  // namespace
