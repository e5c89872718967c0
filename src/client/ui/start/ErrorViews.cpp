/*
 * Builds the windows that stop the game. The init() methods call build() for the frame and texts,
 * then either add a reload button or, after a first crash, start a timer that reloads the client.
 * Because build() sets the frame, addReload() has to follow it and enlarge it.
 */
#include "ui/start/ErrorViews.h"

#include <cmath>

#include "base/Loop.h"
#include "platform/Library.h"
#include "platform/Shape.h"
#include "service/ExternalInterfaceAPI.h"

// Whether the interface's pictures are loaded. Without them, error screens draw simple shapes.
static bool dressed() {
    return Library::bitmap("ToastLargeBMD") != nullptr;
}

void ErrorView::build(const std::string& title, const std::string& message, const Label::Tokens& tokens) {
    constexpr double WIDTH = 420, TOP = 57, ROOM = 126;
    if (dressed())
        image("ToastLargeBMD", {0, 0, WIDTH, 190});
    else
        drawing().fill(0x0B1A2A, 0.95).line(1, 0x1F4058).rectangle(0.5, 0.5, WIDTH - 1, 249);
    _frame = {0, 0, WIDTH, 190};
    label(Look::H1.of(32), {0, 10, WIDTH, 42}, title);
    auto text = label(Look::H1.of(17).broken(), {20, TOP, WIDTH - 40, ROOM});
    text->setKey(message, tokens);
    // Centres the text in the room below the title: a text 40 high gives 43, so its box starts at
    // 100 and is 83 high.
    double above = std::round((ROOM - text->textHeight()) / 2);
    text->setBox({20, TOP + above, WIDTH - 40, ROOM - above});
}

void ErrorView::addEffects() {
    _effects = {EffectFactory::simpleBackingEffect(0.7), EffectFactory::repositionEffect([this](double width, double) {
                    return Point{std::round((width - _frame.width) / 2), 90};
                }),
                EffectFactory::alphaEffect(0, 1, 0, 0.3, 0.3)};
}

void ErrorView::addReload() {
    auto reload = button(ButtonEnum::BLUE_A, {140, 200, 140, 40}, "CodeString.Alert.DisconnectedStarbase.RefreshBtn",
                         [] { ExternalInterfaceAPI::reload(); });
    if (!dressed()) reload->drawing().fill(0x14547A).rectangle(0, 0, 140, 40);
    // Stretches the frame from 190 to 240 to include the button, which ends at 200 + 40.
    _frame.height = 240;
    holdClicks(*this);  // the window opens by itself: a click that was meant for the world must not restart the game
}

void DisconnectedView::init() {
    build(titleText, messageText);
    addReload();
}

void ClientCrashView::init() {
    constexpr std::size_t NUMBER_LENGTH = 5;  // "#2004"
    // Without a '#' the token becomes empty; "Error #2004: x" yields "#2004", and a shorter rest
    // is taken as it is.
    std::size_t mark = errorMsg.find('#');
    build("CodeString.ClientCrash.Title", again ? "CodeString.ClientCrash.Again" : "CodeString.ClientCrash.Body",
          {{"[[Number:ErrorCount]]", mark == errorMsg.npos ? "" : errorMsg.substr(mark, NUMBER_LENGTH)}});
    if (again) return addReload();
    Loop::after(3s, whileAlive(this, [] { ExternalInterfaceAPI::reload(); }));
}
