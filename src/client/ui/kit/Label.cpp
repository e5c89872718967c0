/*
 * Brings texts of different kinds into one form, a string with a flag for markup, and writes it so
 * that it fits its box. The public setters prepare the string and pass it to show(), which ignores
 * content that is already shown. fit() then applies capitals, font and size. It works on a copy,
 * so _shown keeps the text as it was set and can be compared with the next one.
 */
#include "ui/kit/Label.h"

#include "Application.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "service/language/Localization.h"
#include "util/StringUtil.h"

namespace {

const Logger theLog("Label");

// Converts a text to capitals, except its tags and entities.
std::string capitals(const std::string& html) {
    std::string result;
    // Each round converts the text up to the next tag or entity and then copies that unchanged:
    // "<b>a &amp; b</b>" becomes "<b>A &amp; B</b>".
    for (std::size_t at = 0; at < html.size();) {
        std::size_t mark = std::min(html.find_first_of("<&", at), html.size());
        result += upperCase(html.substr(at, mark - at));
        if (mark == html.size()) break;
        std::size_t end = html.find(html[mark] == '<' ? '>' : ';', mark);
        // A tag or entity without an end takes the rest of the text with it, unconverted.
        at = end == html.npos ? html.size() : end + 1;
        result.append(html, mark, at - mark);
    }
    return result;
}

}  // namespace

bool Label::showUnlocalizedString = false;

Label::Label(const Look& look, const Rectangle& box) : TextField(box.width, box.height), _look(look), _box(box) {
    mouseEnabled = false;
    setTextColor(look.color);
    setWordWrap(look.lines);
    setMiddle(!look.lines);
    if (look.glow) setFilters({Filter::glow(0x050A12, 1, 6, 6)});
    // Only single lines without a halo get a shadow.
    if (!look.glow && !look.lines) setShadow(0.55);
    move(box.x, box.y);
}

void Label::setKey(const std::string& key, const Tokens& tokens) {
    // In this mode the tokens are left out, and the key is shown as plain text.
    if (showUnlocalizedString) return setPlain(key);
    Tokens safe = tokens;  // escape markup in players' names
    for (auto& [token, value] : safe) value = StringUtil::escapeHTML(value);
    // The values are inserted into markup, which is why they are escaped above.
    std::string text = tokens.empty() ? Localization::getString(key) : Localization::getStringWithTokens(key, safe);
    if (text.empty() && !key.empty()) theLog.debug("Unlocalized String = {}", key);
    // A key without a text is shown itself, so the gap is visible on the screen.
    setMarkup(text.empty() ? key : text);
}

void Label::setPlain(const std::string& text) {
    show({.text = text});
}

void Label::setMarkup(const std::string& html) {
    show({.text = html, .isHtml = true});
}

void Label::setNumber(double number) {
    setPlain(StringUtil::commaFormatNumber(number));
}

void Label::setBuildTime(double seconds) {
    setPlain(StringUtil::getBuildTime(seconds));
}

void Label::allowLinks() {
    constexpr std::uint32_t LINK = 0xF04C4C;  // brighter than plain red, so that thin letters are readable
    static const auto styles =
        std::make_shared<const StyleSheet>(StyleSheet{{"a:link", {.color = LINK, .bold = 1, .underline = 1}},
                                                      {"a:hover", {.color = LINK, .bold = 1, .underline = 1}}});
    // The constructor has disabled the mouse, which links need.
    mouseEnabled = true;
    setStyles(styles);
    // The content is the same, so show() would return early; fit() writes it again with the new
    // styles and measures it, as bold links may be wider.
    fit();
}

void Label::setBox(const Rectangle& box) {
    _box = box;
    move(box.x, box.y);
    setWidth(box.width);
    setHeight(box.height);
    fit();
}

void Label::show(Content content) {
    // The flag for markup is compared too, so the same string is written again when it changes
    // from plain text to markup.
    if (content == _shown) return;  // nothing to do: screens set all their texts again after each change
    _shown = std::move(content);
    fit();
}

void Label::fit() {
    std::string text = _shown.text;
    if (_look.caps) text = _shown.isHtml ? capitals(text) : upperCase(text);
    // texts of durations end with a blank, which would spoil right alignment
    while (text.ends_with(' ')) text.pop_back();
    auto write = [&](double size) {
        const bool heading = _look.font == Look::Font::HEADING;
        setDefaultFormat({.font = heading ? application->HEADING_FONT : application->TEXT_FONT,
                          .size = size,
                          .align = _look.align,
                          .letterSpacing = heading ? 0.6 : 0});
        _shown.isHtml ? setHtml(text) : setText(text);
    };
    // The text must be written in its full size before it can be measured. Width counts only for
    // single lines, as wrapped lines grow in height instead. A text that has once been shrunk
    // starts from the full size again with the next content.
    write(_look.size);
    if ((!_look.lines && textWidth() > _box.width - 2 * GUTTER) || textHeight() > _box.height)
        write(fittingSize(_look.size, _box.width, _box.height + 2 * GUTTER));
}
