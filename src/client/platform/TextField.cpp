/*
 * Shows text in a box and lets it be selected, edited and scrolled, while the layout holds the
 * content and places the letters. The field counts positions in characters but the layout in
 * bytes, so they are converted on the way between them. New text goes through show(). Typing and
 * erasing go through replace(), which also moves the caret and sends `change`. The layout's
 * coordinates begin inside the gutter and at top(), so points and boxes are shifted between the
 * two.
 */
#include "platform/TextField.h"

#include <glib.h>

#include <algorithm>

#include "base/Letters.h"
#include "platform/KeyCodes.h"
#include "platform/Stage.h"
#include "platform/TextLayout.h"
#include "platform/Window.h"

namespace {

// A position beyond either end counts as that end. In "aéb", character 2 is byte 3, as é takes two
// bytes.
int toByte(const std::string& text, int character) {
    return int(g_utf8_offset_to_pointer(text.c_str(), std::clamp(character, 0, characters(text))) - text.c_str());
}

int toCharacter(const std::string& text, int byte) {
    return int(g_utf8_pointer_to_offset(text.c_str(), text.c_str() + byte));
}

}  // namespace

TextField::TextField(double width, double height)
    : _layout(std::make_unique<TextLayout>()), _width(width), _height(height) {
    _layout->setBox(_width - 2 * GUTTER);
}

TextField::~TextField() = default;

// The layout gets the format only with the next text, in show().
void TextField::setDefaultFormat(const TextFormat& format) {
    _format = format;
}

void TextField::setTextColor(std::uint32_t color) {
    if (_textColor == color) return;
    _textColor = color;
    changed();
}

void TextField::setShadow(double alpha) {
    _shadow = alpha;
    changed();
}

void TextField::setText(const std::string& text) {
    StyledText plain;
    plain.text = cleanText(text);
    show(std::move(plain));
}

// The styles are read at this moment, so a later setStyles() doesn't change markup that is already
// shown.
void TextField::setHtml(const std::string& markup) {
    show(parseMarkup(markup, _styles.get()));
}

void TextField::setStyles(std::shared_ptr<const StyleSheet> styles) {
    _styles = std::move(styles);
}

void TextField::show(StyledText text) {
    // The content comes first, as length() reads it from the layout. The caret keeps its number
    // unless the new text is shorter, and a selection collapses onto it.
    _layout->setContent(std::move(text), _format);
    _anchor = _caret = std::min(_caret, length());
    resize();
    scrollToCaret();
}

const std::string& TextField::text() const {
    return _layout->content().text;
}

int TextField::length() const {
    return characters(text());
}

void TextField::setWordWrap(bool wrap) {
    _wrap = wrap;
    _layout->setWrap(wrap);
    _layout->setBox(_width - 2 * GUTTER);
    resize();
}

void TextField::setMiddle(bool middle) {
    _middle = middle;
    changed();
}

// The position is rounded to whole units, so that the letters stay sharp.
double TextField::top() const {
    // Text higher than its box gets a negative top and sticks out equally at both edges: a height
    // of 20 and a text of 30 give -5.
    return _middle ? std::round((_height - textHeight()) / 2) : GUTTER;
}

void TextField::setAutoSize(AutoSize autoSize) {
    _autoSize = autoSize;
    resize();
}

// Adapts the box to the text. If the text wraps, only the height changes.
void TextField::resize() {
    changed();
    changedOutside();
    if (_autoSize == AutoSize::NONE) return;
    _height = textHeight() + 2 * GUTTER;
    if (_wrap) return;
    double width = textWidth() + 2 * GUTTER;
    // The widths are in the field's own units but x() is in those of its parent, hence the scale.
    // Growing from 100 to 140 at scale 0.5 gives 20: a centred field moves left by 10, a
    // right-aligned one by 20.
    double grown = (width - _width) * scaleX();
    if (_autoSize == AutoSize::CENTER) setX(x() - grown / 2);
    if (_autoSize == AutoSize::RIGHT) setX(x() - grown);
    _width = width;
    _layout->setBox(_width - 2 * GUTTER);
}

double TextField::textWidth() const {
    return _layout->width();
}

double TextField::textHeight() const {
    return _layout->height();
}

int TextField::numLines() const {
    return _layout->numLines();
}

double TextField::fittingSize(double size, double width, double height) const {
    return _layout->fittingSize(size, width - 2 * GUTTER, height - 2 * GUTTER);
}

Rectangle TextField::characterBounds(int index) const {
    // The end of the text is a valid place for the caret but has no character, so length() gives
    // an empty box too.
    if (index < 0 || index >= length()) return {};
    Rectangle box = _layout->character(toByte(text(), index));
    return {box.x + GUTTER - _scroll, box.y + top(), box.width, box.height};
}

int TextField::characterAt(Point own) const {
    return toCharacter(text(), _layout->nearest({own.x - GUTTER + _scroll, own.y - top()}));
}

// This sets `_selectable` as well, so a setSelectable() that is to differ must come afterwards.
void TextField::setInput(bool input) {
    _input = input;
    _selectable = input;
    scrollToCaret();
}

void TextField::setSelectable(bool selectable) {
    _selectable = selectable;
}

void TextField::setSelection(int begin, int end) {
    int last = length();
    select(std::clamp(begin, 0, last), std::clamp(end, 0, last));
}

void TextField::setSelectionColors(std::uint32_t background, std::uint32_t text) {
    _selectionBackground = background;
    _selectionText = text;
    // Selecting the same range again hands the new colours to the layout.
    select(_anchor, _caret);
}

// The anchor is the end that stays and the caret the end that moves, so either may come first in
// the text.
void TextField::select(int anchor, int caret) {
    _anchor = anchor;
    _caret = caret;
    _layout->setSelection(
        {toByte(text(), selectionBegin()), toByte(text(), selectionEnd()), _selectionBackground, _selectionText});
    scrollToCaret();
}

// Scrolls a line that is longer than its box, so that the caret stays visible.
void TextField::scrollToCaret() {
    changed();
    if (!_input || _wrap) {
        _scroll = 0;
        return;
    }
    double caret = _layout->character(toByte(text(), _caret)).x;
    // One unit is kept free for the caret, which is that wide.
    double room = _width - 2 * GUTTER - 1;
    // Scrolls no further than needed: with a room of 100, a caret at 250 moves a scroll of 0 to
    // 150. The next line closes the gap after erasing: if the text shrinks to 180, the scroll
    // falls to 80.
    _scroll = std::clamp(_scroll, std::max(0.0, caret - room), std::max(0.0, caret));
    _scroll = std::min(_scroll, std::max(0.0, textWidth() - room));
}

void TextField::setWidth(double width) {
    double scale = std::abs(scaleX());
    // The given width includes the scale, but `_width` doesn't: 200 at scale 0.5 is stored as 400.
    // With a scale of 0 the width is taken as it is.
    _width = scale > 0 ? width / scale : width;
    _layout->setBox(_width - 2 * GUTTER);
    // With an automatic size and no wrapping, the width of the text replaces the one just set.
    resize();
    scrollToCaret();
}

void TextField::setHeight(double height) {
    double scale = std::abs(scaleY());
    _height = scale > 0 ? height / scale : height;
    resize();
}

void TextField::type(const std::string& typed) {
    if (!_input) return;
    // Selected characters make room, as they will be replaced: with a limit of 10, a full field
    // with 3 selected takes 3 more. A limit of 0 means none.
    const int room = maxCharacters > 0 ? maxCharacters - length() + selectionEnd() - selectionBegin() : G_MAXINT;
    const std::string taken = typeable(typed, room, allowed, multiline);
    // If nothing of the typed text is allowed, the selection must survive. An empty text does
    // erase it.
    if (taken.empty() && !typed.empty()) return;
    replace(selectionBegin(), selectionEnd(), taken);
}

void TextField::replace(int begin, int end, const std::string& by) {
    if (begin == end && by.empty()) return;
    std::string text = this->text();
    int from = toByte(text, begin);
    text.replace(std::size_t(from), std::size_t(toByte(text, end) - from), by);
    // The result is plain text, without styles from markup. As setText() leaves the caret at its
    // old number, it is placed behind the inserted part afterwards. Listeners of `change` run last
    // and so find text and caret up to date.
    setText(text);
    int caret = begin + characters(by);
    select(caret, caret);
    change.dispatch();
}

void TextField::compose(const std::string& text) {
    // Only the layout is told of this text: it doesn't pass through replace(), so no `change` is
    // sent.
    _layout->setComposed(text, toByte(this->text(), _caret));
    changed();
}

int TextField::nextWord(int caret, int direction) const {
    const char* at = text().c_str() + toByte(text(), caret);
    auto blank = [](const char* letter) { return g_unichar_isspace(g_utf8_get_char(letter)); };
    // Stops at the first letter of a word or at either end of the text. The caller has already
    // gone one step, so that a caret at the start of a word leaves it. In "ab cd", Ctrl+Left at 5
    // begins here with 4 and ends at 3.
    for (; caret > 0 && *at && !(blank(g_utf8_prev_char(at)) && !blank(at)); caret += direction)
        at = direction < 0 ? g_utf8_prev_char(at) : g_utf8_next_char(at);
    return caret;
}

void TextField::key(const KeyEvent& event) {
    using enum KeyboardKey::Code;
    bool marked = _anchor != _caret;
    auto move = [&](int caret) { select(event.shift ? _anchor : caret, caret); };
    auto step = [&](int direction) {
        int caret = std::clamp(_caret + direction, 0, length());
        return event.ctrl ? nextWord(caret, direction) : caret;
    };
    auto erase = [&](int direction) {
        if (!_input) return;
        // A selection is erased as a whole, whatever the direction. Otherwise the part up to the
        // next step goes, which is a word with Ctrl. At the edge of the text both ends are equal,
        // and replace() does nothing.
        int other = marked ? _anchor : step(direction);
        replace(std::min(_caret, other), std::max(_caret, other), "");
    };
    // Moves the caret to `x`, and by so many lines down (negative: up).
    auto moveTo = [&](double x, double lines) {
        Rectangle here = _layout->character(toByte(text(), _caret));
        // Aims at the middle of the wanted line, taking it to be as high as this one. From a line
        // at 32 with height 16, down gives 56 and up gives 24. Above the first line the caret goes
        // to the start of the text, below the last to its end.
        double y = here.y + here.height * (0.5 + lines);
        // For Ctrl+Home, `x` lies far to the left, which selects the first line; for Ctrl+End it
        // lies far to the right, which selects the last.
        if (event.ctrl) y = x < here.x ? 0 : textHeight();
        if (y < 0) return move(0);
        move(y > textHeight() ? length() : toCharacter(text(), _layout->nearest({x, y})));
    };
    constexpr double FAR = 1e5;

    switch (event.keyCode) {
        case LEFT:
            // Without Shift, a selection collapses to its edge on that side instead of moving the
            // caret by a step.
            return move(marked && !event.shift ? selectionBegin() : step(-1));
        case RIGHT:
            return move(marked && !event.shift ? selectionEnd() : step(1));
        case UP:
            return moveTo(_layout->character(toByte(text(), _caret)).x, -1);
        case DOWN:
            return moveTo(_layout->character(toByte(text(), _caret)).x, 1);
        case HOME:
            return moveTo(-FAR, 0);
        case END:
            return moveTo(FAR, 0);
        case BACKSPACE:
            return erase(-1);
        case DELETE:
            return erase(1);
        case ENTER:
        case NUMENTER:
            if (!event.ctrl) type("\n");  // Ctrl+Enter doesn't break the line: it sends a message
            return;
        case 'A':
            if (event.ctrl) selectAll();
            return;
        case 'C':
            if (event.ctrl) copy();
            return;
        case 'X':
            if (event.ctrl) copy();
            // The direction has no effect, as there is a selection. In a field without input,
            // erase() returns at once and the text is only copied.
            if (event.ctrl && marked) erase(0);
            return;
        case 'V':
            if (event.ctrl) type(Window::clipboard());
            return;
    }
}

void TextField::copy() const {
    int begin = toByte(text(), selectionBegin());
    int end = toByte(text(), selectionEnd());
    // Without a selection, the clipboard keeps what it has.
    if (begin != end) Window::setClipboard(text().substr(std::size_t(begin), std::size_t(end - begin)));
}

void TextField::showCaret(bool shown) {
    if (_caretShown == shown) return;
    _caretShown = shown;
    changed();
}

Rectangle TextField::caretBox() const {
    Rectangle box = _layout->character(toByte(text(), _caret));
    return {box.x + GUTTER - _scroll, box.y + top(), 1, box.height};
}

void TextField::press(Point own, bool extend, int clicks) {
    if (!_selectable) return;
    int at = characterAt(own);
    if (clicks == 1) return select(extend ? _anchor : at, at);
    if (clicks > 2) return selectAll();
    // A double click selects the letters and digits on both sides of the place, so a click just
    // behind a word still takes it. The search to the right ends at the final zero byte, which is
    // neither.
    auto inWord = [](const char* letter) { return g_unichar_isalnum(g_utf8_get_char(letter)); };
    const char* first = text().c_str();
    const char* begin = first + toByte(text(), at);
    const char* end = begin;
    while (begin > first && inWord(g_utf8_prev_char(begin))) begin = g_utf8_prev_char(begin);
    while (inWord(end)) end = g_utf8_next_char(end);
    select(toCharacter(text(), int(begin - first)), toCharacter(text(), int(end - first)));
}

void TextField::drag(Point own) {
    if (_selectable) select(_anchor, characterAt(own));
}

void TextField::openLink(int index) {
    // A copy of the target, as listeners may replace the text.
    link.dispatch(std::string(_layout->content().links[std::size_t(index)].target));
}

int TextField::linkAt(Point own) const {
    return _layout->link({own.x - GUTTER, own.y - top()});
}

void TextField::hover(int link) {
    _layout->setHovered(link);
    changed();
}

// Only the area of the letters: boxes are often much larger.
Rectangle TextField::ink(const Matrix& matrix) const {
    // The caret can stand beyond the letters, or in a field without text, so the whole box counts
    // while it is shown.
    if (_caretShown) return matrix * extent();
    Rectangle letters = _layout->ink();
    letters.x += GUTTER - _scroll;
    letters.y += top();
    return matrix * letters.intersection(extent());
}

void TextField::paint(Painter& painter, const Matrix& matrix, const Paint& paint) {
    draw(painter, matrix, paint, nullptr);
}

bool TextField::paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                              const std::vector<Filter>& filters) {
    // MATRIX filters can change the colours of the letters directly, which keeps them sharp.
    if (!std::ranges::all_of(filters, [](const Filter& filter) { return filter.kind == Filter::MATRIX; })) return false;
    // The result is true because the filters are now applied, to the caret as well as the letters.
    draw(painter, matrix, paint, &filters);
    return true;
}

void TextField::draw(Painter& painter, const Matrix& matrix, const Paint& paint, const std::vector<Filter>* recolor) {
    // Lines that don't fit are left out. The lower parts of the last line's letters may reach over the edge.
    double room = _height - top() - GUTTER;
    std::optional<ClipWindow> window;
    // Clips only if the text exceeds the box by more than one unit. The window lasts until this
    // method returns, and so covers shadow, letters and caret.
    if (textWidth() > _width - 2 * GUTTER + 1 || textHeight() > _height - 2 * GUTTER + 1)
        window.emplace(painter, matrix, Rectangle{0, 0, _width, _height + _format.size / 4});
    if (window && window->empty()) return;

    Matrix inside = matrix * Matrix{1, 0, 0, 1, GUTTER - _scroll, top()};
    // The shadow is the same text in black, one unit lower, and is painted first so that the
    // letters cover it. Its strength multiplies the alpha: 0.5 at an alpha of 0.8 gives 0.4.
    if (_shadow > 0) {
        static const std::vector<Filter> black{Filter::tint(0)};
        Paint faint = paint;
        faint.alpha *= float(_shadow);
        _layout->paint(painter, inside * Matrix{1, 0, 0, 1, 0, 1}, faint, {0, &black, room});
    }
    _layout->paint(painter, inside, paint, {_textColor, recolor, room});
    if (!_caretShown) return;
    // The caret passes through the same filters as the letters, to keep their colour. It is drawn
    // with `matrix`, not `inside`, as caretBox() already contains the shift.
    std::uint32_t color = _textColor;
    if (recolor)
        for (const Filter& filter : *recolor) color = filter.apply(color);
    painter.box(matrix, caretBox(), paint * Paint::of(color));
}
