/*
 * Asks for one line of text and hands it to the callback from setUp(), which has to be called
 * before init(). The button, the Enter key and, if cancelling isn't allowed, closing all end in
 * answer().
 */
#include "ui/alert/InputAlertView.h"

#include "platform/KeyCodes.h"
#include "platform/Stage.h"

void InputAlertView::setUp(const std::string& title, const std::string& body, const InputPrototype& input,
                           Answered answered) {
    _titleText = title;
    _bodyText = body;
    _input = input;
    _answered = std::move(answered);
}

void InputAlertView::init() {
    constexpr double WIDTH = 360, BUTTON = 175;
    dialog("WindowContextMenuBMD", _titleText);
    label(Look::BODY.of(14), {30, 54, WIDTH, 48}, _bodyText);
    _inputText = input({30, 108, WIDTH, 32}, "", _input.maxCharacters, InputField::NO_DRAFT);
    _inputText->setText(_input.text);
    auto& field = *_inputText->field();
    field.allowed = _input.allowed;
    field.change.add(on<&InputAlertView::onTextChanged>(this));
    stage().setFocus(_inputText->field());
    // With the whole text selected, typing replaces the suggestion at once.
    field.selectAll();
    stage().keyDown.add(on<&InputAlertView::onKeyDown>(this));
    stage().keyUp.add(on<&InputAlertView::onKeyUp>(this));

    // Beside a cancel button, which covers 30 to 205, the accept button starts at 215. Alone it
    // starts at 122, so its middle, 209.5, is near that of the text, 210.
    double x = _input.canCancel ? 215 : 122;
    _accept = button(ButtonEnum::GOLD_A, {x, 160, BUTTON, 36}, _input.accept, [this] { answer(); });
    if (_input.canCancel)
        button(ButtonEnum::BLUE_A, {30, 160, BUTTON, 36}, "CodeString.Shared.CancelBtn", [this] { destroy(); });
}

void InputAlertView::onTextChanged() {
    _accept->setEnabled(!_inputText->text().empty());
}

// Only Enter keys that are pressed while the question is open count: an earlier press may have opened it, or was meant
// for something else.
void InputAlertView::onKeyDown(KeyEvent& event) {
    // typing elsewhere, for example in the chat's text field
    const bool elsewhere = event.target != &stage() && !contains(*event.target);
    if (KeyboardKey::enters(event.keyCode) && !event.repeated && !elsewhere) _enters = true;
}

void InputAlertView::onKeyUp(KeyEvent& event) {
    // While an error is shown, Enter is meant for the error and must not submit the text.
    if (KeyboardKey::enters(event.keyCode) && _enters && !ViewController::instance().showsError()) answer();
}

void InputAlertView::onClose() {
    // A question that can't be cancelled takes closing as an answer, so the callback still gets
    // the text.
    _input.canCancel ? destroy() : answer();
}

void InputAlertView::answer() {
    // The text is read and passed on before the view is destroyed.
    if (_answered) _answered(_inputText->text());
    destroy();
}
