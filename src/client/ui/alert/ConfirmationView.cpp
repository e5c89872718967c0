/*
 * Keeps the texts and buttons from setup() until init() builds the question from them.
 */
#include "ui/alert/ConfirmationView.h"

void ConfirmationView::setup(const std::string& title, const std::string& body, std::vector<ButtonPrototype> buttons) {
    _titleText = title;
    _bodyText = body;
    _buttons = std::move(buttons);
}

void ConfirmationView::init() {
    question(_titleText, _bodyText, _buttons);
}
