/*
 * Lays out a window with a title, a text and a row of buttons, each of which closes it before
 * running its callback.
 */
#include "ui/alert/ConfirmationView.h"

void ConfirmationView::setup(const std::string& title, const std::string& body, std::vector<ButtonPrototype> buttons) {
    _titleText = title;
    _bodyText = body;
    _buttons = std::move(buttons);
}

void ConfirmationView::init() {
    constexpr double WIDTH = 420, MARGIN = 30, GAP = 10, HEIGHT = 36;
    dialog("WindowContextMenuBMD", _titleText);
    label(Look::BODY.of(14), {MARGIN, 64, WIDTH - 2 * MARGIN, 90}, _bodyText);
    double count = double(_buttons.size());
    // Two buttons get 175 each, three get (360 - 20) / 3 = 113.3; a single one is centred, from
    // 122.5 to 297.5.
    double width = std::min(175.0, (WIDTH - 2 * MARGIN - GAP * (count - 1)) / count);
    double right = count > 1 ? WIDTH - MARGIN : (WIDTH + width) / 2;
    for (const ButtonPrototype& one : _buttons) {
        button(one.type, {right - width, 160, width, HEIGHT}, one.text, [this, callback = one.callback] {
            destroy();
            if (callback) callback();
        });
        // The first button stands rightmost.
        right -= width + GAP;
    }
}
