/*
 * Draws pictures that are stored under fixed paths: flags, key help, the mission mark, the prompts
 * after the tutorial and the parts of the loading screen. addFiles() pairs each path with a
 * function that returns its picture, and these functions keep nothing of their own between calls.
 * Within a function the order of calls matters, because later fills cover earlier ones. Rendered
 * models come in through shot(), either as the whole picture or pasted onto a canvas.
 */
#include <algorithm>
#include <cmath>

#include "pack/base/Buildings.h"
#include "pack/core/Pack.h"
#include "pack/icons/Workshop.h"
#include "pack/kit/Glass.h"
#include "pack/kit/Signs.h"

// Pictures that the client requests by file name.
namespace {

// Serves whole files as well as prompt(), which pastes the result, so the size is left to the
// caller.
Image good(const std::string& name, int width, int height) {
    return shot(thing(name), width, height, {0.92});
}

// The mark of a completed mission.
Image complete() {
    // The tick is drawn twice: first dark and two pixels lower as a shadow, then bright on top.
    Canvas canvas(60, 60);
    canvas.box(canvas.whole());
    canvas.fill(Gradient::round({30, 28}, 0, 42, {{0, {0x2F7A44}}, {1, {0x081A12}}}));
    drawSign(canvas, "tick", {30, 32}, 38, {NIGHT, 0.7});
    drawSign(canvas, "tick", {30, 30}, 38, {0xDDFFE0});
    return canvas.image();
}

// The dark box four pixels lower gives the key its thickness. It needs room below `box`, so a key
// in the lower row, from 65 to 115, reaches down to 119 of the 126 pixels.
void keycap(Canvas& canvas, Box box, const std::string& letter) {
    Cuts cuts{6, 6, 6, 6};
    canvas.box({box.x, box.y + 4, box.width, box.height}, cuts).fill({NIGHT, 0.7});
    canvas.box(box.line(), cuts);
    canvas.fill(Gradient::down(box.y, box.bottom(), {{0, {0x2F7CA8}}, {1, {0x123A56}}})).stroke(1.4, {0x8FD4F5});
    canvas.box(box.inset(5), cuts).fill({WHITE, 0.10});
    canvas.write(letter, {box.center().x, box.center().y + 11}, 32, {0xECFFFF});
}

// Keys are 54 wide and 59 apart, so A, S and D start at 84, 143 and 202, and W stands right above
// S. The row is centred on 170, and the arrows lie 46 from either edge.
Image keys() {
    Canvas canvas(340, 126);
    keycap(canvas, {143, 6, 54, 50}, "W");
    int column = 0;
    for (const char* letter : {"A", "S", "D"}) keycap(canvas, {84.0 + 59 * column++, 65, 54, 50}, letter);
    drawSign(canvas, "left", {46, 90}, 22, {GLOW, 0.7});
    drawSign(canvas, "right", {294, 90}, 22, {GLOW, 0.7});
    return canvas.image();
}

// An unknown language gets a cloth without stripes, so a language added to addFiles() needs a
// branch here too.
Image flag(const std::string& language) {
    constexpr int SIDE = 48;
    Canvas canvas(SIDE, SIDE);
    Box cloth{2, 9, 44, 30};
    // A stripe runs from its start to the lower edge and is then covered by the next, so starts
    // must rise. For Es, red fills all 30 pixels, yellow covers it from y = 16.5, and red again
    // from 31.5.
    auto rows = [&](std::vector<Stop> stripes) {
        for (auto [from, shade] : stripes)
            canvas.box({cloth.x, cloth.y + from * cloth.height, cloth.width, (1 - from) * cloth.height}).fill(shade);
    };
    auto columns = [&](std::vector<Stop> stripes) {
        for (auto [from, shade] : stripes)
            canvas.box({cloth.x + from * cloth.width, cloth.y, (1 - from) * cloth.width, cloth.height}).fill(shade);
    };
    Cuts cuts{4, 0, 4, 0};
    canvas.box(cloth, cuts).within([&] {
        if (language == "De") rows({{0, {0x181818}}, {1 / 3.0, {0xC8202A}}, {2 / 3.0, {0xF0C030}}});
        if (language == "Es") rows({{0, {0xB81F28}}, {0.25, {0xF0C030}}, {0.75, {0xB81F28}}});
        if (language == "Pl") rows({{0, {0xF0F0F0}}, {0.5, {0xC8203C}}});
        if (language == "Fr") columns({{0, {0x24449C}}, {1 / 3.0, {0xF0F0F0}}, {2 / 3.0, {0xD0303C}}});
        if (language == "It") columns({{0, {0x1F8A48}}, {1 / 3.0, {0xF0F0F0}}, {2 / 3.0, {0xC8303C}}});
        // Wide pale strokes come before narrow red ones, which leaves a pale edge: 7 and 2.6 leave
        // 2.2 on either side. The upright cross comes after the diagonals because it has to cover
        // them where they meet.
        if (language == "En") {
            Point a{cloth.x, cloth.y}, b{cloth.right(), cloth.bottom()}, c{cloth.right(), cloth.y},
                d{cloth.x, cloth.bottom()}, m = cloth.center();
            rows({{0, {0x22386E}}});
            for (auto [width, color] : {std::pair{7.0, 0xF0F0F0u}, {2.6, 0xC8202Au}})
                canvas.line({a, b}).plus().line({c, d}).stroke(width, {color});
            for (auto [width, color] : {std::pair{11.0, 0xF0F0F0u}, {6.0, 0xC8202Au}})
                canvas.line({{m.x, a.y}, {m.x, b.y}}).plus().line({{a.x, m.y}, {b.x, m.y}}).stroke(width, {color});
        }
        // The sheen goes over the finished stripes: light fading out towards the middle, then a
        // shadow growing towards the lower edge.
        canvas.box(cloth).fill(Gradient::down(
            cloth.y, cloth.bottom(), {{0, {WHITE, 0.22}}, {0.45, {WHITE, 0}}, {0.55, {0, 0}}, {1, {0, 0.25}}}));
    });
    canvas.box(cloth.line(), cuts).stroke(1.2, {0x8FB4CE});
    return canvas.image();
}

// One of the three choices after the tutorial. Choices that are not available yet are dark.
Image prompt(const std::string& what, ButtonState state, People people) {
    Canvas canvas(188, 214);
    Cuts cuts{10, 0, 10, 0};
    pane(canvas, canvas.whole(), cuts, paint("icon"), state);
    Point middle{94, 104};
    const bool active = state != ButtonState::DISABLED;
    if (active)
        canvas.circle(middle, 90).fill(Gradient::round(middle, 0, 90, {{0, {0x2F7CA8, 0.8}}, {1, {0x2F7CA8, 0}}}));
    double alpha = active ? 1 : 0.35;
    // Covers Build, SOV_Build and ROZ_Build, which differ just by the style of `people`. The list
    // of plans must contain CommandCenter, since the search result is used without a test.
    if (what.ends_with("Build")) {
        const BuildingPlan& center = *std::ranges::find(buildingPlans(), "CommandCenter", &BuildingPlan::name);
        canvas.paste(shot(center.make(Style::of(people), 4), 170, 170, {0.94, 0.7854, 0.6}), middle, 1, alpha);
    }
    if (what == "Research") canvas.paste(good("PatternCodifier", 150, 150), middle, 1, alpha);
    if (what == "TradeRoute") canvas.paste(good("Income", 150, 150), middle, 1, alpha);
    return canvas.image();
}

// The main panel of the loading screen, which lies over a picture of 1920 by 1080. It has an opening for the progress
// bar at 116, 218.
Image loadingMain() {
    constexpr int WIDTH = 1334, HEIGHT = 290;
    Canvas canvas(WIDTH, HEIGHT);
    std::vector<Point> frame{{40, 190},   {360, 190},  {400, 150},  {934, 150}, {974, 190}, {1294, 190},
                             {1326, 222}, {1326, 262}, {1304, 284}, {30, 284},  {8, 262},   {8, 222}};
    canvas.shape(frame);
    canvas.fill(Gradient::down(150, 284, {{0, {0x1A4662, 0.94}}, {0.35, {0x0C2234, 0.94}}, {1, {0x060E19, 0.96}}}));
    // The opening is cut after the panel is filled, or the fill would close it. The next fill
    // still applies to this box and lays a translucent gloss over the opening.
    canvas.box({116, 218, 1096, 40}).cut();
    canvas.fill(
        Gradient::down(218, 258, {{0, {WHITE, 0.34}}, {0.42, {WHITE, 0.08}}, {0.5, {WELL, 0.12}}, {1, {WELL, 0.55}}}));
    // The frame has to be set again, because the opening has replaced it as the current shape.
    canvas.shape(frame).stroke(1.4, {FRAME});
    canvas.box({115, 217, 1098, 42}).stroke(2, {BRIGHT, 0.9});
    // Nineteen dividers make twenty fields, as 1096 / 20 = 54.8. They must keep to the size of the
    // opening.
    for (int i = 1; i < 20; ++i) canvas.box({116 + i * 54.8, 218, 2, 40}).fill({WELL, 0.5});
    canvas.line({{360, 190}, {400, 150}, {934, 150}, {974, 190}}).neon(2, GLOW);
    // One pass for each end of the panel. With `side` 1, x is 667 + 659 = 1326, and with -1 it is
    // 8, the outermost corners of the frame. Subtracting side * 32 then leads inwards to 1294 or
    // 40, again corners of the frame.
    for (double side : {1.0, -1.0}) {
        double x = WIDTH / 2.0 + side * (WIDTH / 2.0 - 8);
        canvas.line({{x, 262}, {x, 222}, {x - side * 32, 190}, {x - side * 120, 190}}).neon(2, GLOW);
        for (int i = 0; i < 4; ++i) canvas.box({x - side * (34 + i * 16) - 4, 234, 8, 8}).fill({GLOW, 0.9 - i * 0.2});
    }
    return canvas.image();
}

// The panel is no wider than its number: as wide as the picture, it would hide a third of the progress bar.
Image loadingPercentage() {
    Canvas canvas(326, 68);
    // The hexagon spans 96 to 230, so its middle is 163, half of the canvas width. The rest stays
    // transparent.
    std::vector<Point> frame{{116, 4}, {210, 4}, {230, 34}, {210, 64}, {116, 64}, {96, 34}};
    canvas.shape(frame);
    canvas.fill(Gradient::down(0, 68, {{0, {0x235F86}}, {0.5, {0x123A56}}, {1, {0x0A1C2C}}})).neon(1.6, GLOW);
    return canvas.image();
}

Image loadingTips() {
    constexpr int WIDTH = 1540, HEIGHT = 164;
    Canvas canvas(WIDTH, HEIGHT);
    canvas.box(canvas.whole());
    canvas.fill(Gradient::across(
        0, WIDTH, {{0, {NIGHT, 0}}, {0.16, {0x060E19, 0.82}}, {0.84, {0x060E19, 0.82}}, {1, {NIGHT, 0}}}));
    // The lines lie at 1 and 162 and are one pixel high, which leaves one pixel free above and
    // below.
    for (double y : {1.0, HEIGHT - 2.0}) {
        canvas.box({0, y, WIDTH, 1});
        canvas.fill(Gradient::across(0, WIDTH, {{0, {GLOW, 0}}, {0.5, {GLOW, 0.9}}, {1, {GLOW, 0}}}));
    }
    return canvas.image();
}

Image loadingBorder(bool left) {
    Canvas canvas(26, 1080);
    canvas.box(canvas.whole());
    // Swapping the ends of the gradient mirrors it, so the dark side is the outer one on both
    // borders. The bright strip below changes sides in the same way.
    canvas.fill(Gradient::across(left ? 0 : 26, left ? 26 : 0,
                                 {{0, {0x02060C}}, {0.7, {0x0A1C2C, 0.9}}, {1, {0x123A56, 0.9}}}));
    canvas.box({left ? 24.0 : 0.0, 0, 2, 1080}).fill({GLOW, 0.8});
    // The marks sit in the middle of the 26 pixels and so need no mirroring. The last starts at
    // 1050 and ends exactly at 1080.
    for (double y = 30; y < 1080; y += 60) canvas.box({9, y, 8, 30}).fill({GLOW, 0.22});
    return canvas.image();
}

}  // namespace

void addFiles(Pack& pack) {
    pack.group("files", "icons kit ships base solid");
    pack.picture("assets/Palladium_LG.png", [] { return good("Palladium", 108, 121); });
    pack.picture("assets/Palladium_50x50.png", [] { return good("Palladium", 50, 50); });
    pack.picture("assets/complete.jpg", complete);
    pack.picture("assets/WASD_Keys.png", keys);
    // The code is part of the path and is also what flag() compares, so its spelling must match
    // there. The capture by value gives each function its own copy, independent of the loop.
    for (std::string language : {"En", "Fr", "Es", "De", "It", "Pl"})
        pack.picture("assets/Flag_" + language + "_Icon.png", [=] { return flag(language); });
    for (const auto& [name, people] : {std::pair{"Build", People::Vur},
                                       {"SOV_Build", People::Zavovovudiv},
                                       {"ROZ_Build", People::Ziriraza},
                                       {"Research", People::Vur},
                                       {"TradeRoute", People::Vur}}) {
        const std::string what = name, path = "assets/PromptForAction/" + what;
        pack.picture(path + "_Image_Active.png", [=] { return prompt(what, ButtonState::OVER, people); });
        pack.picture(path + "_Image_NonActive.png", [=] { return prompt(what, ButtonState::DISABLED, people); });
    }
    pack.picture("assets/loading/loading_main.png", loadingMain);
    pack.picture("assets/loading/loading_percentage.png", loadingPercentage);
    pack.picture("assets/loading/loading_tips_background.png", loadingTips);
    pack.picture("assets/loading/loading_screen_boarder_left.png", [] { return loadingBorder(true); });
    pack.picture("assets/loading/loading_screen_boarder_right.png", [] { return loadingBorder(false); });
}
