/*
 * Tests the parts that run the client outside a browser: command-line options, the page's answers,
 * stored values, XML, the debug console and the restart of the client. The page and store tests
 * write real files into the folder named by XDG_DATA_HOME and create fresh objects to see what was
 * kept. LANGUAGE and PATH belong to the whole process, so the tests that change them put the old
 * values back. Two test cases share the console that debugConsole() returns.
 */
#include <SDL.h>
#include <doctest/doctest.h>

#include <cmath>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "base/Context.h"
#include "base/Error.h"
#include "base/Loop.h"
#include "platform/DebugConsole.h"
#include "platform/DebugConsoleView.h"
#include "platform/DesktopPage.h"
#include "platform/LocalStore.h"
#include "platform/Options.h"
#include "platform/Program.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Xml.h"
#include "tests/platform/Display.h"
#include "tests/platform/TestServer.h"

namespace {

// The player's data folder, which is empty at first.
struct Home {
    // XDG_DATA_HOME must be set before the tests run, since a path can't be made from a null
    // pointer. The folder isn't emptied when a Home ends, so stored files stay for later test
    // cases.
    Home() { std::filesystem::create_directories(path); }
    // The temporary stream closes at the end of its statement, so the content is on disk before
    // the caller gets the path. A file of the same name is replaced, which the loop over broken
    // settings relies on.
    std::string file(const std::string& name, const std::string& content) const {
        std::ofstream(path / name) << content;
        return path / name;
    }
    std::filesystem::path path = std::getenv("XDG_DATA_HOME");
};

// Puts a program name in front, as in the arguments of main(). The list is taken by value, so the
// caller's words stay unchanged and wrong[0] is still the option itself.
Options options(std::vector<const char*> words) {
    words.insert(words.begin(), "castovar");
    return Options::read(int(words.size()), words.data());
}

// Returns the message of an Error, or "" if the work succeeds, so a comparison with "" tells
// whether it failed. Exceptions of other types pass through and fail the test.
std::string errorOf(const std::function<void()>& work) {
    try {
        work();
    } catch (const Error& error) {
        return error.what();
    }
    return "";
}

}  // namespace

TEST_CASE("options: values are read, and errors name the wrong option") {
    Options given = options(
        {"--size", "1000x700", "--shot", "a.png", "--after", "1.5", "--offscreen", "--gpu", "off", "--density", "1.5"});
    CHECK(given.width == 1000);
    CHECK(given.height == 700);
    CHECK(given.shot == "a.png");
    CHECK(given.after == 1.5);
    CHECK(given.offscreen);
    CHECK(given.gpu == Window::Gpu::OFF);
    CHECK(given.density == 1.5);
    for (const std::vector<const char*>& wrong : std::vector<std::vector<const char*>>{
             {"--fast"}, {"--page"}, {"--size", "1000"}, {"--size", "0x0"}, {"--run", "long"}, {"--gpu", "maybe"}}) {
        CAPTURE(wrong[0]);
        // A wrong size needs only the word "size" in its message. The other messages must contain
        // the option as typed, such as "--gpu" for the value "maybe".
        CHECK(errorOf([&] { options(wrong); }).find(wrong[0] == std::string("--size") ? "size" : wrong[0]) !=
              std::string::npos);
    }
}

TEST_CASE("desktop page: answers from its settings, and stores the language and the guest's id") {
    Home home;
    std::string settings = home.file("page.json", R"({"answers": {
        "Castovar.getLoginHostname": "localhost",
        "Castovar.getFont": ["One", "Two"],
        "Castovar.getLocalizationFolder": {"en": "001_en", "de": "004_de"},
        "Castovar.getSteamSessionTicket": null}})");
    std::vector<std::string> lines;
    // Collects the text of each log line for the checks further down. It is declared after the
    // list it fills, so it ends first.
    LogTarget log([&](const LogLine& line) { lines.emplace_back(line.text); });
    {
        // This page ends with the block, so what the next page knows about the language and the
        // guest must come from disk.
        DesktopPage page(settings);
        CHECK(page.parameters().is(Value::ABSENT));
        // The argument is an index into the list of the settings: 1 gives the second font, and 7,
        // beyond the end, gives ABSENT. A null in the settings is an answer too, and comes back as
        // NONE.
        CHECK(page.call("Castovar.getFont", {1}).text() == "Two");
        CHECK(page.call("Castovar.getFont", {7}).is(Value::ABSENT));
        CHECK(page.call("Castovar.getSteamSessionTicket", {}).is(Value::NONE));
        CHECK(page.call("Castovar.getLocalizationFolder", {}).text() == "001_en");
        // LANGUAGE must be set for the test run, because a string can't be made from a null
        // pointer.
        const std::string usual = std::getenv("LANGUAGE");
        setenv("LANGUAGE", "pl:de_AT.UTF-8:en", 1);  // German is the first language for which there are texts
        // "pl" has no entry among the folders, and "de_AT.UTF-8" is reduced to "de", which has
        // one.
        CHECK(page.call("Castovar.getLocalizationTag", {}).text() == "de");
        CHECK(page.call("Castovar.getLocalizationFolder", {}).text() == "004_de");
        const std::string french = home.file("french.json", R"({"answers": {"Castovar.getLanguageCode": "fr",
            "Castovar.getLocalizationFolder": {"en": "001_en", "de": "004_de"}}})");
        CHECK(DesktopPage(french).call("Castovar.getLanguageCode", {}).text() == "fr");  // the settings' own answer
        CHECK(DesktopPage(french).call("Castovar.getLocalizationTag", {}).text() == "de");
        const std::string italian = home.file("italian.json", R"({"answers": {"Castovar.getLocalizationTag": "it"}})");
        CHECK(DesktopPage(italian).call("Castovar.getLanguageCode", {}).text() == "it");  // from getLocalizationTag
        // The usual language returns before the tag is saved. It led to "001_en" above, so the
        // German that the second page reports can only come from the stored tag.
        setenv("LANGUAGE", usual.c_str(), 1);
        page.call("Castovar.saveLocalizationTag", {"de"});
        page.call("Castovar.setGuestUserId", {"secret"});
    }
    DesktopPage again(settings);
    CHECK(again.call("Castovar.getLocalizationTag", {}).text() == "de");
    CHECK(again.call("Castovar.getLanguageCode", {}).text() == "de");  // logins send it to the server
    CHECK(again.call("Castovar.getLocalizationFolder", {}).text() == "004_de");
    CHECK(again.call("Castovar.getGuestUserId", {}).text() == "secret");
    CHECK(DesktopPage().call("Castovar.getGuestUserId", {}).is(Value::ABSENT));  // the id belongs to another server

    lines.clear();
    again.call("Castovar.popPixel", {2});
    again.call("Castovar.openXsollaStore", {"secret"});
    // The log gives the number of arguments, not their values: "secret" must not appear in it.
    CHECK(lines == std::vector<std::string>{"Castovar.popPixel has no answer. Arguments: 1",
                                            "Castovar.openXsollaStore has no answer. Arguments: 1"});

    // An empty file, a list instead of an object, and answers that aren't an object. The player
    // must learn from the message which file is meant.
    for (const char* broken : {"", "[1]", "{\"answers\": 3}"}) {
        CAPTURE(broken);
        CHECK(errorOf([&] { DesktopPage(home.file("broken.json", broken)); }).find("broken.json") != std::string::npos);
    }
    CHECK(errorOf([] { DesktopPage("/no/such/file"); }) != "");
}

TEST_CASE("desktop page: only web addresses open in the browser, without a shell") {
    Home home;
    std::string opened = home.path / "opened";
    // This script takes the place of the desktop's xdg-open. It writes the address to "new" and
    // then renames the file, so the waiting test can't see "opened" while it is half written.
    std::string program = home.file("xdg-open", "#!/bin/sh\ncd \"${0%/*}\"\nprintf %s \"$1\" > new\nmv new opened\n");
    // A file written by a stream isn't executable, and the script couldn't be started without
    // this.
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    std::string path = std::getenv("PATH");
    // The folder goes in front of the usual ones, so this xdg-open is found before an installed
    // one.
    setenv("PATH", (home.path.string() + ":" + path).c_str(), 1);
    DesktopPage page;
    CHECK(!page.openLink("file:///etc/passwd"));
    CHECK(!page.openLink("javascript:alert(1)"));
    // A shell would replace $(id) by the output of a command. The text must arrive unchanged, and
    // only the space becomes %20.
    CHECK(page.openLink("https://wallet.example/?name=a b&x=$(id)"));
    // Waits for the script, which runs in its own process, and returns the address it got. The
    // file is removed so that the next call waits for a new one; the open stream can still read
    // it.
    auto shown = [&] {
        runUntil([&] { return std::filesystem::exists(opened); });
        std::ifstream file(opened);
        std::filesystem::remove(opened);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    CHECK(shown() == "https://wallet.example/?name=a%20b&x=$(id)");

    // Guests register at the address in the settings.
    CHECK(page.call("Castovar.onRegisterGuest", {}).is(Value::ABSENT));
    std::string settings =
        home.file("page.json", R"({"answers": {"Castovar.onRegisterGuest": "https://accounts.example"}})");
    CHECK(!DesktopPage(settings).call("Castovar.onRegisterGuest", {}).is(Value::ABSENT));
    CHECK(shown() == "https://accounts.example");
    setenv("PATH", path.c_str(), 1);
}

TEST_CASE("local store: keeps its values, in a file that only its owner can read") {
    Home home;
    // Each line makes a new LocalStore, so the values must pass through the file. Setting "other"
    // must not drop "playerid".
    LocalStore("playerID").set("playerid", "123");
    LocalStore("playerID").set("other", 5);
    CHECK(LocalStore("playerID").get("playerid").text() == "123");
    CHECK(LocalStore("playerID").get("none").is(Value::ABSENT));
    auto file = home.path / "castovar/playerID.json";
    CHECK(std::filesystem::status(file).permissions() == std::filesystem::perms(0600));
    // A damaged file counts as one without values instead of raising an error, and the next set()
    // replaces it.
    std::ofstream(file) << "{half";
    CHECK(LocalStore("playerID").get("playerid").is(Value::ABSENT));
    LocalStore("playerID").set("playerid", "7");
    CHECK(LocalStore("playerID").get("playerid").text() == "7");
}

TEST_CASE("XML: elements keep their order, and broken or too deep documents are refused") {
    Xml atlas = Xml::parse(R"(<?xml version="1.0"?><!-- made --><TextureAtlas imagePath="a&amp;b.png">
        <SubTexture name="x" width="12.5"/><Other/><SubTexture name="y">text</SubTexture></TextureAtlas>)");
    CHECK(atlas.attribute("imagePath") == "a&b.png");
    // Two of the three children have this name; "Other" between them keeps its place, so the
    // second SubTexture is children[2].
    CHECK(atlas.named("SubTexture").size() == 2);
    CHECK(atlas.children[0].number("width") == 12.5);
    // A missing attribute gives NaN as its number, which can't be mistaken for a real 0.
    CHECK(std::isnan(atlas.children[0].number("height")));
    CHECK(atlas.children[2].text == "text");
    std::string deep;
    for (int i = 0; i < 5000; ++i) deep += "<a>";
    std::string ends;
    for (int i = 0; i < 5000; ++i) ends += "</a>";
    // These 5000 nested elements are all closed properly, so only their depth can be the reason
    // for the error.
    CHECK(errorOf([&] { Xml::parse(deep + ends); }) != "");
    CHECK(errorOf([] { Xml::parse("<a><b></a>"); }) != "");
    CHECK(errorOf([] { Xml::parse(""); }) != "");
}

TEST_CASE("debug console: runs commands, completes them, and keeps the latest log lines") {
    auto& console = debugConsole();
    std::string heard;
    console.addCommand("loc", [&](const std::string& argument) { heard = "loc:" + argument; });
    console.addCommand("lock", [&](const std::string&) {});
    console.addCommand("showGrid", [&](const std::string&) {});
    // The slash and the spaces after the name are dropped, and the rest, "on off", reaches the
    // command as a single argument.
    console.run("/loc  on off");
    CHECK(heard == "loc:on off");
    console.run("  ");
    // "loc" and "lock" both match, so the text grows only to the part they share. A single match
    // is completed fully, and without one the text stays as it is.
    CHECK(console.complete("l") == "loc");
    CHECK(console.complete("s") == "showGrid");
    CHECK(console.complete("x") == "x");
    const Logger log("Test");
    for (int i = 0; i < 600; ++i) log.debug("line {}", i);
    // The oldest of the 600 lines are dropped, and the newest stays at the end.
    CHECK(console.lines().size() == DebugConsole::MOST_LINES);
    CHECK(console.lines().back().text == "Test: line 599");
    console.run("nothing");
    CHECK(console.lines().back().level == LogLevel::WARN);
}

TEST_CASE("program: restarts the client when the page asks for it, and ends on request") {
    { Display keepsTheDriver; }
    std::vector<const char*> words = {"castovar", "--offscreen", "--size", "100x100"};
    int starts = 0;
    std::vector<int> alive;
    std::string printed;
    // Runs the program as main() would, and collects what it writes to std::cerr in `printed`. The
    // stream gets its old buffer back before `output` ends, or later messages would go to a buffer
    // that no longer exists.
    auto run = [&](std::vector<const char*> all) {
        std::ostringstream output;
        std::streambuf* terminal = std::cerr.rdbuf(output.rdbuf());
        int result = Program::run(int(all.size()), const_cast<char**>(all.data()), "test", [&](Context&) {
            // Called once for each start of the client. `starts` goes on counting over all runs:
            // the first run makes starts 1 to 3 and ends by SIGTERM, the second makes only start 4
            // and ends by logging out.
            alive.push_back(Object::alive());
            if (++starts < 3) {
                Loop::later([] { hostPage().call("Castovar.onRefresh"); });
            } else if (starts == 3) {
                Loop::later([] { std::raise(SIGTERM); });
            } else {
                Loop::later([] { hostPage().call("Castovar.onLogOut"); });
            }
        });
        std::cerr.rdbuf(terminal);
        printed = output.str();
        return result;
    };
    CHECK(run(words) == 0);
    CHECK(starts == 3);
    // The second and the third start find equally many living objects, so a restart leaves none
    // behind.
    CHECK(alive[1] == alive[2]);
    CHECK(run(words) == 0);  // the client quits by itself
    CHECK(starts == 4);
    words.push_back("--nonsense");
    // The wrong option ends the program with 2 before the client starts, so the count stays at 4.
    CHECK(run(words) == 2);
    CHECK(printed.find("There is no option --nonsense") != printed.npos);
    CHECK(starts == 4);
}

TEST_CASE("debug console: its window opens with its key, completes commands and runs them") {
    Display display;
    std::string heard;
    debugConsole().addCommand("fullscreen", [&](const std::string& argument) { heard += "full:" + argument + ";"; });
    auto view = stage().addChild(make<DebugConsoleView>("§"));
    auto type = [&](const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
        display.window.handleInput();
        Loop::turn();
    };
    // Sends only the key, without the text that a keyboard would also produce; type() sends that
    // separately. The frame lets the window draw the console's new state.
    auto press = [&](SDL_Scancode key, int sign = 0, int held = KMOD_NONE) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.scancode = key;
        event.key.keysym.sym = sign;
        event.key.keysym.mod = Uint16(held);
        SDL_PushEvent(&event);
        display.window.handleInput();
        Loop::turn();
        display.window.frame();
    };
    // While no text field has the focus, SDL reports keys, but no text. These keys have "§" on Swedish, French and
    // Italian keyboards.
    struct Key {
        SDL_Scancode place;
        int sign, held;
    };
    // The French "!" key gives "§" only with Shift, so without it the console stays closed.
    press(SDL_SCANCODE_SLASH, '!');
    CHECK(!view->open());
    for (const Key& key : {Key{SDL_SCANCODE_GRAVE, 0xA7, KMOD_NONE},
                           {SDL_SCANCODE_SLASH, '!', KMOD_LSHIFT},
                           {SDL_SCANCODE_BACKSLASH, 0xF9, KMOD_RSHIFT}}) {
        press(key.place, key.sign, key.held);
        CHECK(view->open());
        // Now the console's input line has the focus, and only the typed character closes the console.
        press(key.place, key.sign, key.held);
        type("§");
        CHECK(!view->open());
    }
    press(SDL_SCANCODE_GRAVE, 0xA7);
    for (const char* letter : {"f", "u"}) type(letter);
    // "fu" is completed to "fullscreen", which Return runs without an argument. In the second
    // round, End accepts the completion, so that " on" follows the whole name.
    press(SDL_SCANCODE_RETURN);
    for (const char* letter : {"f", "u", "l"}) type(letter);
    press(SDL_SCANCODE_END);
    for (const char* letter : {" ", "o", "n"}) type(letter);
    press(SDL_SCANCODE_RETURN);
    CHECK(heard == "full:;full:on;");
    type("§");
    CHECK(!view->open());

    auto letter = stage().addChild(make<TextField>());
    letter->setInput(true);
    stage().setFocus(letter);
    // With the focus in another input field, "§" is ordinary text and must not open the console.
    type("§");
    CHECK(letter->text() == "§");
    CHECK(!view->open());
}
