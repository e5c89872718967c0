/*
 * Wraps a text field that contains either typed text or the prompt; _prompting tells which, and
 * text() hides the prompt from callers. Gaining the focus removes the prompt, and losing it with
 * an empty field brings it back. With a purpose, each change is also stored in `drafts`, from
 * which the next field with the same key starts. Fields with several lines lie in a scroll area,
 * which follow() keeps at the caret.
 */
#include "ui/kit/InputField.h"

#include <cmath>

#include "Application.h"
#include "model/player/CurrentUser.h"
#include "pavrel/View.h"
#include "platform/Image.h"
#include "platform/KeyCodes.h"
#include "platform/Stage.h"
#include "service/language/Localization.h"
#include "ui/kit/ScrollList.h"

// drafts by user id and purpose; they are kept until the program ends, also when the client restarts
static std::map<std::string, std::string> drafts;

InputField::InputField(const Rectangle& box, const std::string& prompt, int maxCharacters, const std::string& purpose,
                       double size)
    : _prompt(Localization::getString(prompt)), _draftKey(purpose.empty() ? "" : currentUser().id + " " + purpose) {
    // With the size 13 a line is 22 high, so a box needs a height of more than 66 to get several
    // lines.
    const double line = std::round(size * 1.7);
    const bool lines = box.height > 3 * line;
    _field = make<TextField>(box.width - (lines ? 22 : 12), lines ? box.height - 8 : line);
    _field->setWordWrap(lines);
    _field->multiline = lines;
    move(box.x, box.y);
    image(PanelEnum::INPUT_BOX_BLUE, {0, 0, box.width, box.height});
    if (lines) {
        constexpr double STEP = 7;
        _lines = addChild(make<ScrollArea>(Rectangle{6, 4, box.width - 8, box.height - 8}, STEP));
        _lines->content().addChild(_field);
        _field->change.add(on<&InputField::follow>(this));
    } else {
        addChild(_field, 6, std::round((box.height - _field->height()) / 2));
    }
    _field->setDefaultFormat({.font = application->TEXT_FONT, .size = size});
    _field->setInput(true);
    _field->setSelectionColors(0xBDFEFD, 0x000000);
    _field->maxCharacters = maxCharacters;
    _field->focusIn.add(on<&InputField::focusIn>(this));
    _field->focusOut.add(on<&InputField::focusOut>(this));
    _field->keyDown.add(on<&InputField::onKey>(this));
    // The draft comes first, since showPrompt() leaves a field alone that already contains text.
    restoreDraft();
    showPrompt();
}

// In a field with several lines, Enter without Ctrl is not handled here and remains a key for the
// text field. A held Enter calls onEnter only once.
void InputField::onKey(KeyEvent& event) {
    if (KeyboardKey::enters(event.keyCode) && onEnter && (event.ctrl || !_lines)) {
        // while an error is shown the text couldn't be sent, and would be lost
        if (!event.repeated && !ViewController::instance().showsError()) enter();
        return;
    }
    // Keys such as the arrows can move the caret without a change of the text.
    if (_lines && _field->caret() != _followed) follow();
}

// If onEnter opens a window, this field gives up the focus: the next Enter would open the window again.
void InputField::enter() {
    // onEnter may close the window that owns this field, so the field is kept alive until the end
    // of the method.
    const auto kept = shared(*this);
    const auto& views = ViewController::instance();
    const auto before = views.top();
    onEnter();
    if (views.top() != before && stage().focus() == _field) stage().setFocus(nullptr);
}

// Set _prompting before calling this, as it decides the colour.
void InputField::show(const std::string& text) {
    _field->setTextColor(_prompting ? 0x6F93B0 : _color);
    _field->setText(text);
    if (_lines) follow();
}

// Scrolls to the line that contains the caret.
void InputField::follow() {
    const double room = _lines->window();
    // The heights must be renewed before scrolling, as the text may have grown or shrunk.
    _field->setHeight(std::max(room, _field->textHeight() + 2 * TextField::GUTTER));
    _lines->setHeight(_field->height());
    const std::string& text = _field->text();
    const int last = _field->length() - 1;
    _followed = _field->caret();
    Rectangle line = _field->characterBounds(std::min(_followed, last));
    // an empty last line has no character whose bounds could be asked for
    if (_followed > last && text.ends_with('\n')) line.y += line.height;
    const double from = _lines->content().scrollRect()->y;
    constexpr double RIM = TextField::GUTTER;
    // Scrolls no further than needed. With a window of 100, a rim of 2 and a line from 150 to 170,
    // the position must lie between 72 and 148: from 0 it goes to 72, and from 90 it stays. The
    // line with both rims must fit into the window, or the limits would be reversed.
    _lines->scrollTo(std::clamp(from, line.bottom() + RIM - room, std::max(0.0, line.y - RIM)));
}

void InputField::setText(const std::string& text) {
    if (hasDraft()) return;
    _prompting = false;
    show(text);
    // A focused field stays empty without the prompt, ready for typing.
    if (stage().focus() != _field) showPrompt();
}

bool InputField::hasDraft() const {
    return drafts.contains(_draftKey);
}

void InputField::restoreDraft() {
    if (_draftKey.empty()) return;
    _field->change.add(on<&InputField::keepDraft>(this));
    if (!hasDraft()) return;
    show(drafts[_draftKey]);
    const int end = _field->length();  // the caret stands at the end of the draft
    _field->setSelection(end, end);
}

void InputField::keepDraft() {
    // A text that the player has deleted is kept as an empty draft, so setText() remains without
    // effect until forget() is called.
    drafts[_draftKey] = text();
}

void InputField::forget() {
    // The field keeps its text, and further typing starts a new draft.
    drafts.erase(_draftKey);
}

void InputField::setPrompt(const std::string& text, std::uint32_t typed) {
    // Unlike the constructor's prompt, this text is shown as it is and not looked up as a key.
    _prompt = text;
    _color = typed;
    _field->setSelectionColors(typed, 0x000000);
    show(_prompting ? _prompt : _field->text());
}

void InputField::focusIn() {
    if (std::exchange(_prompting, false)) show("");
}

void InputField::showPrompt() {
    if (!_field->text().empty()) return;
    _prompting = true;
    show(_prompt);
}

void InputField::focusOut() {
    // The prompt returns before onLeave is called; text() still gives an empty string then.
    showPrompt();
    if (onLeave) onLeave();
}
