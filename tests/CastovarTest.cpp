/*
 * Starts the whole client against a fake network and a fake page, and looks at what it does first:
 * its calls to the page, its fonts, its log, the objects it leaves and the window's icon. Each
 * case makes the fakes before the Context, so that they outlive the client, and then calls
 * startCastovar and turns the loop by hand. The cases share a process, so each ends by taking back
 * the error handler.
 */
#include <SDL.h>
#include <doctest/doctest.h>

#include <algorithm>

#include "Application.h"
#include "Castovar.h"
#include "base/Clock.h"
#include "base/Context.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "event/ServerEvent.h"
#include "tests/platform/Display.h"
#include "tests/platform/Fakes.h"
#include "tests/platform/TestServer.h"
#include "ui/kit/Label.h"

namespace {

// Filled by the SDL_SetWindowIcon below and read by the last case, which waits until it is no
// longer empty.
std::vector<std::uint32_t> icon;  // 0xAARRGGBB, not premultiplied

}  // namespace

// In place of SDL's: windows off the screen have no icon.
void SDL_SetWindowIcon(SDL_Window*, SDL_Surface* picture) {
    // The pixels are read as whole 32-bit numbers, which is only right for this format.
    CHECK(picture->format->format == SDL_PIXELFORMAT_ARGB8888);
    const auto* pixels = static_cast<const std::uint32_t*>(picture->pixels);
    // Copies the first row only, which is all of the emblem that the test answers with, as that is
    // one pixel high.
    icon.assign(pixels, pixels + picture->w);
}

TEST_CASE("start: the client begins to sign in on every play platform") {
    FakeNetwork network;
    FakePage page;
    for (const char* platform : {"0", "1", "36", "48", "49", "53", "54"}) {
        CAPTURE(platform);
        page.given = Value(Value::Map{{"play-platform", platform}});
        std::string errors;
        // Errors are gathered as text rather than counted, so that a failed check shows what was
        // logged.
        LogTarget target([&](const LogLine& line) {
            if (line.level >= LogLevel::ERROR) errors += line.text;
        });
        Context context;
        startCastovar(context);
        Loop::turn();
        CHECK(errors == "");
        auto called = [&](const std::string& name) {
            // Gives the place of the first call with this name, or the end if there is none.
            // Places can be compared, so an earlier call is the smaller one.
            return std::ranges::find_if(page.calls, [&](auto& call) { return call.starts_with(name); });
        };
        CHECK(called("Castovar.setPlayPlatform") < called("Castovar.onSwfLoaded"));
        // Needed beside the check above: a missing onSwfLoaded would be the end, and any call
        // comes before that.
        CHECK(called("Castovar.onSwfLoaded") != page.calls.end());
        CHECK(application->CONNECTION_STATE == ServerEvent::CONNECT_TO_PROXY);
    }
    takeErrors(nullptr);
}

TEST_CASE("start: texts have the fonts that the page names") {
    struct Page : FakePage {
        Value call(const std::string& function, const Value::List& arguments) override {
            // Only the question for a font is answered here, font 0 with one name and the others
            // with another, so that a mix-up of the two would show.
            if (function != "Castovar.getFont") return FakePage::call(function, arguments);
            return arguments.at(0).integer() == 0 ? "Wide" : "Plain";
        }
    };
    // Makes a new label at each call, since the look is asked for again after the start.
    auto fontOf = [](const Look& look) {
        auto label = make<Label>(look, Rectangle{0, 0, 100, 20});
        label->setPlain("A");
        return label->defaultFormat().font;
    };
    // Before the start the built-in fonts must be in force, even if clients ran earlier in this
    // process.
    CHECK(fontOf(Look::H1) == "Agency FB");
    CHECK(fontOf(Look::BODY) == "Open Sans");
    FakeNetwork network;
    Page page;
    Context context;
    startCastovar(context);
    Loop::turn();
    CHECK(fontOf(Look::H1) == "Wide");
    CHECK(fontOf(Look::BODY) == "Plain");
    takeErrors(nullptr);
}

TEST_CASE("start: ten clients in one process, one after another, leave no objects behind") {
    ManualClock clock;  // the clock stands still, so delayed functions never run
    FakeNetwork network;
    FakePage page;
    page.given = Value(Value::Map{{"play-platform", "54"}});
    // Lets work left by earlier cases run before the objects are counted, or its end would be
    // taken for a change made here.
    Loop::turn();
    int before = Object::alive();
    std::vector<std::string> first;
    for (int run = 0; run < 10; ++run) {
        std::vector<std::string> lines;
        // Made outside the block of the Context, so that lines logged while the client ends are
        // compared as well.
        LogTarget target([&](const LogLine& line) { lines.push_back(std::string(line.text)); });
        {
            Context context;
            startCastovar(context);
            CHECK(application->NETWORK == Application::NETWORK_GUEST);
            for (int turn = 0; turn < 5; ++turn) Loop::turn();
        }
        // The fake network outlives the client, and its list of transfers must be emptied before
        // the objects are counted.
        network.transfers.clear();
        if (run == 0) first = lines;
        CHECK(!lines.empty());
        // A run that logs something else than the first one has met state that an earlier client
        // left.
        CHECK(lines == first);
        CHECK(Object::alive() == before);
        CHECK(application->NETWORK == Application::NETWORK_UNKNOWN);
    }
    takeErrors(nullptr);
}

TEST_CASE("start: the game's emblem becomes the window's icon") {
    Display display;
    FakeNetwork network;
    FakePage page;
    Context context;
    startCastovar(context);
    auto emblem = std::ranges::find_if(network.transfers, [](auto& transfer) {
        return transfer->request.url.ends_with("assets/Faction_Castovar_MD.png");
    });
    REQUIRE(emblem != network.transfers.end());
    Bitmap picture(2, 1);
    // Half opacity becomes an alpha of 0x80, and the untouched left pixel stays 0. The colour must
    // come out as 0xFF8000, not halved.
    picture.setPixel(1, 0, 0xFF8000, 0.5);
    (*emblem)->answer(picture.png());
    runUntil([] { return !icon.empty(); });
    CHECK(icon == std::vector<std::uint32_t>{0, 0x80FF8000});
    takeErrors(nullptr);
}
