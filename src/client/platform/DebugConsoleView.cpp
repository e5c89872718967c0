/*
 * Draws the console's window and connects it to the stage's input and to the console's stored
 * lines. New lines lead to show(), which rebuilds the log's markup and ends in layOut(); a resize
 * or a turn of the wheel needs layOut() alone. Both do nothing while the window is hidden, so
 * setOpen() makes it visible first and then calls show() to catch up. The typed line passes
 * through onChange() for completion and onKey() for running.
 */
#include "platform/DebugConsoleView.h"

#include <algorithm>
#include <cmath>

#include "base/Entities.h"
#include "base/Loop.h"
#include "platform/DebugConsole.h"
#include "platform/KeyCodes.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

namespace {

constexpr double MARGIN = 8;
constexpr double LINE = 20;
constexpr double SCROLL_STEP = 48;  // units by which the log scrolls for a MouseEvent::delta of 1
constexpr std::size_t SCROLLABLE_LINES = 150;

const char* colorOf(LogLevel level) {
    // Indexed by the level's number, so the order must match LogLevel, and a new level needs an
    // entry here.
    constexpr const char* COLORS[] = {"#7E93A5", "#C8DCEA", "#F0C860", "#FF7A6A", "#FF7A6A"};
    return COLORS[int(level)];
}

}  // namespace

DebugConsoleView::DebugConsoleView(const std::string& key, const std::string& font, const std::string& logFont)
    : _key(key) {
    _log = addChild(make<Container>());
    _lines = _log->addChild(make<TextField>());
    _input = addChild(make<TextField>());
    for (auto& field : {_lines, _input}) {
        TextFormat format;
        format.size = 13;
        format.font = field == _input ? font : logFont;
        field->setDefaultFormat(format);
        field->setSelectionColors(0x2F7CA8, 0xFFFFFF);
    }
    _lines->setWordWrap(true);
    _lines->setAutoSize(AutoSize::LEFT);
    _lines->setSelectable(true);
    _input->setInput(true);
    _input->setTextColor(0xFFFFFF);
    _input->change.add(on<&DebugConsoleView::onChange>(this));
    _input->keyDown.add(on<&DebugConsoleView::onKey>(this));
    mouseDown.add(on<&DebugConsoleView::onPress>(this));
    mouseWheel.add(on<&DebugConsoleView::onWheel>(this));
    setVisible(false);
    stage().textInput.add(on<&DebugConsoleView::onText>(this));
    stage().resize.add(on<&DebugConsoleView::layOut>(this));
    debugConsole().onLines.add(on<&DebugConsoleView::show>(this));
}

void DebugConsoleView::setOpen(bool open) {
    if (open == visible()) return;
    setVisible(open);
    _scrolledBack = 0;
    _input->setText("");
    _previousText.clear();
    if (!open) return stage().setFocus(nullptr);
    show();
    // In the next turn: otherwise the key that opens the console would be typed into it.
    Loop::later(whileAlive(this, [this] { stage().setFocus(_input); }));
}

// Opens the console only if no text field has the focus: the key's character may belong to a text.
void DebugConsoleView::onText(const std::string& text) {
    // While the console is open, the character closes it whatever has the focus, since that is
    // normally the console's own input field.
    if (text == _key && (visible() || !stage().focus())) setOpen(!visible());
}

void DebugConsoleView::onKey(KeyEvent& event) {
    event.stop();  // the game doesn't react to keys that are typed here
    if (event.keyCode == KeyboardKey::ESCAPE) return setOpen(false);
    if (!KeyboardKey::enters(event.keyCode)) return;
    std::string line = _input->text();
    _input->setText("");
    _previousText.clear();
    // Back to the end of the log, where the command's output will appear.
    _scrolledBack = 0;
    debugConsole().run(line);
}

// Completes the name of a command. The added part is selected, so that the next letter replaces it.
void DebugConsoleView::onChange() {
    const std::string text = _input->text();
    // Only a longer text is completed. Otherwise, deleting the selected suggestion would bring it
    // back at once.
    bool longer = text.size() > _previousText.size();
    _previousText = text;
    std::string slash = text.starts_with('/') ? "/" : "";
    // For "/lo" and the single command "loc", complete() gets "lo" and the field becomes "/loc"
    // with the "c" selected. _previousText was set to "/lo", so typing "c" over the selection
    // still counts as longer, and deleting the selection doesn't.
    std::string completed = slash + debugConsole().complete(text.substr(slash.size()));
    if (!longer || text.size() == slash.size() || completed.size() <= text.size()) return;
    int typed = _input->length();
    _input->setText(completed);
    _input->setSelection(typed, _input->length());
}

void DebugConsoleView::onWheel(MouseEvent& event) {
    event.stop();
    // Only the lower limit is applied here. The upper one depends on the height of the wrapped
    // text and follows in layOut().
    _scrolledBack = std::max(0.0, _scrolledBack + event.delta * SCROLL_STEP);
    layOut();
}

void DebugConsoleView::show() {
    if (!visible()) return;
    auto lines = debugConsole().lines();
    std::string markup;
    // Starts at the latest SCROLLABLE_LINES lines: at 350 of 500, at 0 of 40. The inner minimum
    // keeps the unsigned subtraction from wrapping around when there are fewer lines.
    for (std::size_t i = lines.size() - std::min(lines.size(), SCROLLABLE_LINES); i < lines.size(); ++i) {
        if (!markup.empty()) markup += "<br>";
        // The text is escaped, so that a "<" in a log line isn't read as markup.
        markup +=
            std::string("<font color=\"") + colorOf(lines[i].level) + "\">" + withEntities(lines[i].text) + "</font>";
    }
    _lines->setHtml(markup);
    layOut();
}

void DebugConsoleView::layOut() {
    if (!visible()) return;
    double width = stage().width();
    double height = std::floor(stage().height() / 2);
    // The three margins lie above the log, between log and input, and below the input. A stage 600
    // high gives a window of 300 and a log of 300 - 20 - 24 = 256.
    double shown = height - LINE - 3 * MARGIN;
    drawing().clear().fill(0x050B12, 0.94).rectangle(0, 0, width, height);
    drawing().fill(0x12283A).rectangle(MARGIN, height - LINE - MARGIN, width - 2 * MARGIN, LINE);
    _input->move(MARGIN, height - LINE - MARGIN);
    _input->setWidth(width - 2 * MARGIN);
    _input->setHeight(LINE);
    _lines->setWidth(width - 2 * MARGIN);
    _log->move(MARGIN, MARGIN);
    // Must come after setWidth(), because the width decides how lines wrap and so how high the
    // text is. With a text of 1000 and 256 shown, one can scroll back by 744 at most.
    _scrolledBack = std::min(_scrolledBack, std::max(0.0, _lines->height() - shown));
    // A text shorter than the log's area gives a negative top, which moves the lines down so that
    // they end just above the input: a text of 100 in 256 starts at -156.
    _log->setScrollRect(Rectangle{0, _lines->height() - shown - _scrolledBack, width - 2 * MARGIN, shown});
}
