#include "tests/ui/Player.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include <fstream>

#include "Application.h"
#include "base/Loop.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Fonts.h"
#include "platform/Library.h"
#include "platform/Network.h"
#include "service/loading/LoadService.h"

namespace {

const std::string PACK = "build/pack";  // made by ./test and ./play

std::shared_ptr<const LibraryFile> library() {
    std::ifstream file(PACK + "/ui/Interface.library", std::ios::binary);
    REQUIRE_MESSAGE(file, "The game's art is missing: run ./test");
    std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
    return std::make_shared<const LibraryFile>(std::move(bytes));
}

struct SeenText {
    TextField* field;
    Rectangle letters;  // on the stage
    const DisplayObject* view;
};

Rectangle lettersOf(const TextField& text) {
    double width = text.textWidth(), room = text.extent().width - 2 * TextField::GUTTER - width;
    Align align = text.defaultFormat().align;
    double x = align == Align::CENTER ? room / 2 : align == Align::RIGHT ? room : 0;
    Matrix place{text.scaleX(), 0, 0, text.scaleY(), text.x(), text.y()};
    return place * Rectangle{TextField::GUTTER + x, TextField::GUTTER, width, text.textHeight()};
}

// What of a rectangle of an object's coordinates is where on the stage.
Rectangle global(const DisplayObject& object, const Rectangle& own) {
    Point from = object.toGlobal({own.x, own.y}), to = object.toGlobal({own.right(), own.bottom()});
    return {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x), std::abs(to.y - from.y)};
}

void collect(Container& in, Rectangle window, const DisplayObject* view, std::vector<SeenText>& texts) {
    if (!in.visible() || in.alpha() == 0) return;
    if (auto cut = in.scrollRect()) window = window.intersection(global(in, *cut));
    if (dynamic_cast<View*>(&in)) view = &in;
    for (auto& child : in.children()) {
        if (auto* text = dynamic_cast<TextField*>(child.get()); text && text->visible() && !text->text().empty()) {
            Rectangle letters = global(in, lettersOf(*text));
            if (window.contains(letters.center())) texts.push_back({text, letters, view});
        }
        if (auto* inner = dynamic_cast<Container*>(child.get())) collect(*inner, window, view, texts);
    }
}

std::vector<SeenText> seenTexts() {
    std::vector<SeenText> texts;
    collect(stage(), stage().extent(), nullptr, texts);
    return texts;
}

bool covered(const SeenText& one, const SeenText& other) {
    Rectangle common = one.letters.intersection(other.letters);
    return one.view == other.view && common.width > 3 &&
           common.height > 0.4 * std::min(one.letters.height, other.letters.height);
}

}  // namespace

Player::Player(const std::string& language, double density, Point size) : Captain(language), Display(size, density) {
    static const auto art = library();
    static const bool fonts = (Fonts::addFolder(PACK + "/fonts"), true);
    (void)fonts;
    network().folder = PACK;
    Library::add(art);
    application->SCALE = 1;
    context.get<ViewController>();
    settleIn();
}

// A grown base, full stores, and most of what can be researched: windows are to be seen full.
void Player::settleIn() {
    for (const char* type : {"PointDefensePlatform3", "CommandCenter8", "ResourceDepot8", "ResourceDepot8"})
        building(type);
    for (auto& research : prototypes().getResearchPrototypes()) {
        const std::string name = research->name();
        if (name.back() > '3' && !name.ends_with("_Uncommon") && !name.ends_with("_Rare")) continue;
        auto known = make<ResearchData>();
        known->id = "7.base1.research" + std::to_string(baseline.research.size());
        known->baseID = "7.base1";
        known->prototype = name;
        known->buildState = StarbaseBuildStateEnum::DONE;
        baseline.research.push_back(known);
    }
    BaseData& stock = *baseline.bases.front();
    stock.alloy = 84210;
    stock.credits = 112500;
    stock.energy = 3690;
    stock.synthetic = 61075;
    apply();
}

Player::~Player() {
    network().folder = ".";
}

void Player::pass(double milliseconds) {
    for (double at = 0; at < milliseconds; at += 20) {
        clock.advance(20);
        Loop::turn();
        window.frame();
    }
}

namespace {

struct AllLoaded : Object {
    void onComplete() { heard = true; }
    bool heard = false;
};

}  // namespace

void Player::settle() {
    constexpr int MOST = 5000;
    auto all = make<AllLoaded>();
    context.events.add<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&AllLoaded::onComplete>(all.get()));
    context.get<LoadService>().lazyLoad("LoadMaster.xml");  // the event comes only after something was loaded
    for (int i = 0; !all->heard && i < MOST; ++i) {
        SDL_Delay(1);
        clock.advance(1);
        Loop::turn();
    }
    pass(600);
}

std::optional<Point> Player::find(const std::string& text) {
    std::optional<Point> found;
    for (const SeenText& seen : seenTexts())
        if (seen.field->text() == text) found = seen.letters.center();  // the last one lies on top
    return found;
}

void Player::click(const std::string& text) {
    auto found = find(text);
    REQUIRE_MESSAGE(found, "Nowhere to be seen: " << text);
    click(*found);
}

namespace {

void push(SDL_Event event) {
    SDL_PushEvent(&event);
    Window::current()->handleInput();
}

void button(Uint32 type, Point at) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.clicks = 1;
    event.button.x = int(at.x * Window::current()->density());
    event.button.y = int(at.y * Window::current()->density());
    push(event);
}

}  // namespace

void Player::point(Point at) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = int(at.x * window.density());
    event.motion.y = int(at.y * window.density());
    push(event);
}

void Player::click(Point at) {
    drag(at, at);
}

void Player::drag(Point from, Point to) {
    point(from);
    button(SDL_MOUSEBUTTONDOWN, from);
    if (to != from) point(to);
    button(SDL_MOUSEBUTTONUP, to);
    pass(20);
}

void Player::wheel(Point at, int notches) {
    point(at);
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.y = notches;
    event.wheel.preciseY = float(notches);
    push(event);
    pass(20);
}

void Player::type(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    SDL_strlcpy(event.text.text, text.c_str(), sizeof event.text.text);
    push(event);
    pass(20);
}

void Player::press(int key) {
    for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = key;
        event.key.keysym.scancode = SDL_GetScancodeFromKey(key);
        push(event);
    }
    pass(20);
}

std::vector<std::string> Player::faults() {
    constexpr double SMALLEST = 10;
    std::vector<std::string> found;
    auto texts = seenTexts();
    for (std::size_t i = 0; i < texts.size(); ++i) {
        const TextField& field = *texts[i].field;
        const std::string& text = field.text();
        if (text.find("CodeString.") != text.npos || text.find("[[") != text.npos) found.push_back("no text: " + text);
        if (field.textHeight() > field.extent().height + 4 || field.textWidth() > field.extent().width - 2)
            found.push_back("cut: " + text);
        if (stage().extent().intersection(texts[i].letters) != texts[i].letters)
            found.push_back("off the stage: " + text);
        if (double size = field.defaultFormat().size; size < SMALLEST)
            found.push_back("too small, " + std::to_string(int(size)) + ": " + text);
        for (std::size_t j = 0; j < i; ++j)
            if (covered(texts[i], texts[j]))
                found.push_back("on top of each other: " + texts[j].field->text() + " / " + text);
    }
    for (auto& view : context.get<ViewController>().currentViews())
        for (auto& child : view->children()) {
            Rectangle box = child->bounds(), inside = view->frame().intersection(box);
            if (child->visible() && !box.empty() && !view->frame().empty() &&
                (inside.width < box.width - 1 || inside.height < box.height - 1))
                found.push_back("sticks out: " + std::to_string(int(box.x)) + "," + std::to_string(int(box.y)) + " " +
                                std::to_string(int(box.width)) + "x" + std::to_string(int(box.height)));
        }
    return found;
}

void Player::save(const std::string& path) {
    std::ofstream(path, std::ios::binary) << stage().picture()->png();
}
