/*
 * Turns a styled text into Pango layouts, keeps the resulting letters and bars as records, and
 * paints from these. The setters clear _laidOut when a change affects the layout, and the next
 * measurement or paint() runs layOut(). That calls prepare(), which gives each section its Pango
 * layout, and sends the lines through a shared renderer that records instead of drawing. Recorded
 * x positions start at the left end of their line, and indent() adds the alignment later. Because
 * the queries are const, the results are mutable members that serve as a cache.
 */
#include "platform/TextLayout.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Pango counts in whole steps of 1/1024 unit: 1536 is 1.5.
double units(int pango) {
    return double(pango) / PANGO_SCALE;
}

// Rounds to the nearest step, below zero too, as a negative leading needs: -0.5 becomes -512.
int pango(double units) {
    return int(std::lround(units * PANGO_SCALE));
}

// Markup can ask for any size; fonts have their limits.
int pangoSize(double units) {
    // The limits also catch zero and negative sizes: 0 is raised to 0.1, which is 102 in Pango's
    // steps.
    return pango(std::clamp(units, 0.1, 500.0));
}

}  // namespace

// Collects the letters and bars that Pango would draw.
struct TextLayout::Collector {
    // Must stay the first member: GObject sees the start of the object as a PangoRenderer, and the
    // callbacks cast that pointer back to a Collector.
    PangoRenderer base;
    // Receives the records. It is not owned, and of() sets it before each use.
    const TextLayout* text;

    static Collector& of(const TextLayout& text);
    // Gives the colour as 0xRRGGBB, or KEEP if Pango has none, so that the text field's colour can
    // be filled in when painting. A colour change of the field thus needs no new layout.
    static std::int64_t color(PangoRenderer* renderer, PangoRenderPart part) {
        const PangoColor* color = pango_renderer_get_color(renderer, part);
        // An underline without a colour of its own takes that of its letters.
        if (!color && part != PANGO_RENDER_PART_FOREGROUND)
            color = pango_renderer_get_color(renderer, PANGO_RENDER_PART_FOREGROUND);
        if (!color) return TextStyle::KEEP;
        // Pango has 16 bits per channel, of which the upper 8 are kept: 0x5252 becomes 0x52.
        return (color->red >> 8) << 16 | (color->green >> 8) << 8 | color->blue >> 8;
    }
    // Pango calls this for each run of glyphs with one font. x is the left end of the run and y
    // its baseline, both in Pango's steps.
    static void drawGlyphs(PangoRenderer* renderer, PangoFont* font, PangoGlyphString* glyphs, int x, int y) {
        const TextLayout& text = *reinterpret_cast<Collector*>(renderer)->text;
        std::int64_t own = color(renderer, PANGO_RENDER_PART_FOREGROUND);
        for (int i = 0; i < glyphs->num_glyphs; ++i) {
            const PangoGlyphInfo& glyph = glyphs->glyphs[i];
            // Glyphs without a picture, and characters that no font has, leave no record.
            if (glyph.glyph != PANGO_GLYPH_EMPTY && !(glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG))
                text._letters.push_back({font, glyph.glyph, float(units(x + glyph.geometry.x_offset)),
                                         float(units(y + glyph.geometry.y_offset)), own});
            // Skipped glyphs take their space too, or the letters after them would move to the
            // left.
            x += glyph.geometry.width;
        }
    }
    // Pango draws both selection backgrounds and underlines as rectangles. The last field tells
    // them apart, since paint() puts backgrounds under the letters and the others over them.
    static void drawRectangle(PangoRenderer* renderer, PangoRenderPart part, int x, int y, int width, int height) {
        const TextLayout& text = *reinterpret_cast<Collector*>(renderer)->text;
        text._bars.push_back({{units(x), units(y), units(width), units(height)},
                              color(renderer, part),
                              part == PANGO_RENDER_PART_BACKGROUND});
    }
};

namespace {

// GObject wants a class struct at least as large as that of the parent type. Nothing is added to
// it here.
struct CollectorClass {
    PangoRendererClass base;
};

// Replaces the characters that reverse the direction of all following text: with them, "worrah" would look like
// "harrow". The replacement has the same length and does nothing.
void keepDirection(std::string& text) {
    // Like the signs it replaces, this takes three bytes in UTF-8 and begins with E2. Equal
    // lengths keep the byte positions of runs, links and the selection valid, and the common first
    // byte makes the search below quick.
    constexpr std::string_view NOTHING = "\u2060";
    for (std::size_t at = 0; (at = text.find('\xE2', at)) != text.npos; at += NOTHING.size()) {
        const std::string_view sign = std::string_view(text).substr(at, NOTHING.size());
        // Comparing the bytes gives the same order as comparing the code points, so two ranges are
        // enough. A shorter remainder at the end of the text sorts before both and is left alone.
        const bool turns = (sign >= "\u202A" && sign <= "\u202E") || (sign >= "\u2066" && sign <= "\u2069");
        if (turns) text.replace(at, NOTHING.size(), NOTHING);
    }
}

// Divides long texts into their paragraphs, so that those which stay the same needn't be laid out again: the chat gets
// its lines one by one. Empty paragraphs stay with their neighbours, whose styles give them their height.
std::vector<StyledText::Section> sectionsOf(const StyledText& content) {
    constexpr std::size_t LONG = 2000;  // bytes
    const std::string& text = content.text;
    if (text.size() < LONG) return content.sections;
    std::vector<StyledText::Section> all;
    for (std::size_t i = 0; i < content.sections.size(); ++i) {
        all.push_back(content.sections[i]);
        // Stops before the line break that separates this section from the next one.
        const std::size_t end =
            i + 1 < content.sections.size() ? std::size_t(content.sections[i + 1].begin) - 1 : text.size();
        // Starting one byte after the beginning keeps text[at - 1] inside the section, and at + 1
        // < end does the same for text[at + 1].
        for (auto at = std::size_t(all.back().begin) + 1; (at = text.find('\n', at)) < end && at + 1 < end; ++at) {
            // A break beside another break doesn't divide: "a\nb\n\nc" gives "a" and "b\n\nc". The
            // break at a division belongs to neither part.
            if (text[at - 1] == '\n' || text[at + 1] == '\n') continue;
            all.push_back(content.sections[i]);
            all.back().begin = int(at) + 1;
        }
    }
    return all;
}

// Takes the layout that has this text already, or else another one, and sets its text.
PangoLayout* takeLayout(std::vector<PangoLayout*>& layouts, const std::string& text) {
    auto found = std::ranges::find(layouts, text, pango_layout_get_text);
    // Without a match the last layout is reused and gets the new text.
    if (found == layouts.end() && !layouts.empty()) --found;
    PangoLayout* layout = found == layouts.end() ? pango_layout_new(textContext()) : *found;
    // A taken layout leaves the list, so two paragraphs with equal text get one each. The caller
    // releases whatever remains in the list.
    if (found != layouts.end()) layouts.erase(found);
    // Setting a text makes Pango discard its finished lines, so an equal text is not set again.
    if (text != pango_layout_get_text(layout)) pango_layout_set_text(layout, text.data(), int(text.size()));
    return layout;
}

}  // namespace

// One collector serves all texts and is created at the first call, as a type name can be
// registered with GObject just once. Its target changes with each call, so one text must be
// finished before the next begins.
TextLayout::Collector& TextLayout::Collector::of(const TextLayout& text) {
    static Collector* const collector = [] {
        auto prepare = +[](void* type, void*) {
            auto* renderer = static_cast<PangoRendererClass*>(type);
            renderer->draw_glyphs = drawGlyphs;
            renderer->draw_rectangle = drawRectangle;
        };
        GType type = g_type_register_static_simple(PANGO_TYPE_RENDERER, "CastovarLetters", sizeof(CollectorClass),
                                                   prepare, sizeof(Collector), nullptr, GTypeFlags(0));
        return static_cast<Collector*>(g_object_new(type, nullptr));
    }();
    collector->text = &text;
    return *collector;
}

TextLayout::~TextLayout() {
    // Each section holds the one reference to its layout.
    for (const Section& section : _sections) g_object_unref(section.layout);
}

void TextLayout::setContent(StyledText content, const TextFormat& format) {
    _content = std::move(content);
    _format = format;
    // Selection, composed text and hovered link refer to positions and indices in the old text,
    // and would point to the wrong places in the new one.
    _selection = {};
    _composed.clear();
    _hovered = -1;
    _laidOut = false;
}

void TextLayout::setBox(double width) {
    // Only line breaks and justified lines depend on the width. All other lines get their position when they are drawn.
    if (_wrap)
        set(_box, width);
    else
        _box = width;
}

// An empty text ends the composition. `at` is a byte position in the content, which itself stays
// unchanged.
void TextLayout::setComposed(const std::string& text, int at) {
    set(_composed, text);
    set(_composedAt, at);
}

// Builds the layouts for a given font size and box, which needn't be the current ones:
// fittingSize() tries others. It leaves _laidOut alone, so a caller with other values has to clear
// it.
void TextLayout::prepare(double size, double box) const {
    PangoFontDescription* font = pango_font_description_new();
    FontFamily family = fontFamily(_format.font);
    // Open Sans has some letters that the other fonts lack.
    pango_font_description_set_family(font, (family.name + ",Open Sans").c_str());
    // An absolute size is in the units of the text field; a plain one would be in points and
    // depend on the resolution.
    pango_font_description_set_absolute_size(font, pangoSize(size));
    if (_format.bold || family.bold) pango_font_description_set_weight(font, PANGO_WEIGHT_BOLD);
    if (_format.italic) pango_font_description_set_style(font, PANGO_STYLE_ITALIC);

    std::string text = _content.text;
    if (!_composed.empty()) text.insert(std::size_t(_composedAt), _composed);
    keepDirection(text);
    // Composed text moves the sections behind it. With 3 bytes inserted at 4, a section at 10
    // begins at 13. One that begins exactly at the insertion stays, and so contains the composed
    // text.
    auto beginOf = [&](const StyledText::Section& section) {
        return section.begin + (section.begin > _composedAt ? int(_composed.size()) : 0);
    };
    const auto wanted = sectionsOf(_content);
    std::vector<PangoLayout*> layouts;  // from the last call, to be used again
    for (const Section& section : _sections) layouts.push_back(section.layout);
    // The layouts now belong to the local list. Each is either taken by a section below or
    // released at the end.
    _sections.assign(wanted.size(), {});
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        Section& section = _sections[i];
        section.begin = beginOf(wanted[i]);
        // Without the line break before the next section: it would add an empty line.
        const int end = i + 1 < wanted.size() ? beginOf(wanted[i + 1]) - 1 : int(text.size());
        section.layout = takeLayout(layouts, text.substr(std::size_t(section.begin), std::size_t(end - section.begin)));
        section.align = wanted[i].align.value_or(_format.align);
        section.leading = wanted[i].leading.value_or(_format.leading);
        section.leftMargin = wanted[i].leftMargin.value_or(_format.leftMargin);
        section.rightMargin = wanted[i].rightMargin.value_or(_format.rightMargin);
        pango_layout_set_font_description(section.layout, font);
        // -1 turns off wrapping. The minimum of 1 prevents margins wider than the box from giving
        // a negative width, which would mean the same.
        pango_layout_set_width(section.layout, _wrap ? pango(std::max(1.0, box - section.margins())) : -1);
        pango_layout_set_wrap(section.layout, PANGO_WRAP_WORD_CHAR);
        pango_layout_set_justify(section.layout, section.align == Align::JUSTIFY);
        pango_layout_set_spacing(section.layout, pango(section.leading));
        // Otherwise a Hebrew name at the beginning would reverse the whole line.
        pango_layout_set_auto_dir(section.layout, false);
        setAttributes(section, end, size);
    }
    for (PangoLayout* layout : layouts) g_object_unref(layout);
    pango_font_description_free(font);
}

// Styles are given in bytes of the whole text, while Pango wants them relative to the section's
// own text. Font sizes are scaled for `size`, which may be one that fittingSize() tries.
void TextLayout::setAttributes(const Section& section, int sectionEnd, double size) const {
    PangoAttrList* list = pango_attr_list_new();
    auto put = pango_attr_list_insert;
    // Cuts the range to the section: for a section from 10 to 20, a style from 15 to 30 becomes 5
    // to 10. The list takes ownership of the attribute; one whose range is empty goes to no list
    // and is destroyed here.
    auto add = [&](PangoAttribute* attribute, int begin, int end) {
        attribute->start_index = guint(std::clamp(begin, section.begin, sectionEnd) - section.begin);
        attribute->end_index = guint(std::clamp(end, section.begin, sectionEnd) - section.begin);
        if (attribute->start_index < attribute->end_index)
            put(list, attribute);
        else
            pango_attribute_destroy(attribute);
    };
    auto color = [](std::uint32_t rgb, auto make) {
        // The factor 257 spreads 8 bits over 16, so 255 becomes 65535. Collector::color() gets the
        // same 8 bits back.
        return make(guint16((rgb >> 16 & 255) * 257), guint16((rgb >> 8 & 255) * 257), guint16((rgb & 255) * 257));
    };
    constexpr int END = std::numeric_limits<int>::max();
    if (_format.letterSpacing != 0) add(pango_attr_letter_spacing_new(pango(_format.letterSpacing)), 0, END);
    if (_format.underline) add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE), 0, END);
    const std::string& text = _content.text;
    // A slash inside a word, as in "and/or", is not affected.
    for (std::size_t at = 0; (at = text.find('/', at)) != text.npos; ++at)  // no line ends between "/" and "help"
        if (at == 0 || text[at - 1] == ' ') add(pango_attr_allow_breaks_new(false), int(at), int(at) + 2);

    auto addStyle = [&](const TextStyle& style, int begin, int end) {
        if (style.color != TextStyle::KEEP)
            add(color(std::uint32_t(style.color), pango_attr_foreground_new), begin, end);
        // With a format size of 12, a part of size 18 becomes 9 when 6 is tried.
        if (style.size > 0)  // fitting shrinks all sizes alike
            add(pango_attr_size_new_absolute(pangoSize(style.size * size / _format.size)), begin, end);
        if (style.bold >= 0)
            add(pango_attr_weight_new(style.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL), begin, end);
        if (style.italic >= 0)
            add(pango_attr_style_new(style.italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL), begin, end);
        if (style.underline >= 0)
            add(pango_attr_underline_new(style.underline ? PANGO_UNDERLINE_SINGLE : PANGO_UNDERLINE_NONE), begin, end);
    };
    for (const StyledText::Run& run : _content.runs) {
        if (!run.font.empty()) add(pango_attr_family_new(fontFamily(run.font).name.c_str()), run.begin, run.end);
        addStyle(run.style, run.begin, run.end);
        // Added after the run's own style, so that the hover style wins where both set the same
        // property.
        if (run.link >= 0 && run.link == _hovered)
            addStyle(_content.links[std::size_t(run.link)].hover, run.begin, run.end);
    }
    if (!_composed.empty())
        add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE), _composedAt, _composedAt + int(_composed.size()));
    if (_selection.begin < _selection.end) {
        put = pango_attr_list_change;  // replaces other colours of the letters
        add(color(_selection.background, pango_attr_background_new), _selection.begin, _selection.end);
        add(color(_selection.text, pango_attr_foreground_new), _selection.begin, _selection.end);
    }
    // The layout holds its own reference to the list, so ours is given back.
    pango_layout_set_attributes(section.layout, list);
    pango_attr_list_unref(list);
}

void TextLayout::layOut() const {
    if (_laidOut) return;
    _laidOut = true;
    _lines.clear();
    _letters.clear();
    _bars.clear();
    _glyphs.clear();
    _glyphScale = {};
    _width = 0;
    _height = 0;
    prepare(_format.size, _box);
    Collector& collector = Collector::of(*this);
    for (std::size_t i = 0; i < _sections.size(); ++i) {
        const Section& section = _sections[i];
        // A section's leading also separates it from the next section, because Pango's spacing
        // works just within one layout.
        const int top = i ? pango(_height + _sections[i - 1].leading) : 0;
        PangoLayoutIter* at = pango_layout_get_iter(section.layout);
        // Even an empty layout has one line, hence the do loop. The code that looks up lines
        // relies on finding at least one.
        int number = 0;
        do {
            PangoRectangle box;
            pango_layout_iter_get_line_extents(at, nullptr, &box);
            PangoLayoutLine* line = pango_layout_iter_get_line_readonly(at);
            // The positions of letters are relative to the left end of their line. indent() tells where that is.
            _lines.push_back({i, number++, section.begin + line->start_index, _letters.size(), _bars.size(),
                              units(top + box.y), units(box.width), units(box.height)});
            // Has to follow the push above, which takes the current counts of letters and bars as
            // the line's first ones; this call appends them.
            pango_renderer_draw_layout_line(&collector.base, line, 0, top + pango_layout_iter_get_baseline(at));
            _width = std::max(_width, units(box.width) + section.margins());
        } while (pango_layout_iter_next_line(at));
        pango_layout_iter_free(at);
        // The bottom of the last line, without leading after it.
        _height = _lines.back().top + _lines.back().height;
    }
}

double TextLayout::width() const {
    layOut();
    return _width;
}

double TextLayout::height() const {
    layOut();
    return _height;
}

int TextLayout::numLines() const {
    layOut();
    return int(_lines.size());
}

// In a box of 100 with a left margin of 10, a line of 40 leaves 50 free: it begins at 60 if
// aligned right, at 35 if centred, else at 10. A line wider than the box begins at the left
// margin.
double TextLayout::indent(const Line& line) const {
    const Section& section = _sections[line.section];
    double free = std::max(0.0, _box - section.margins() - line.width);
    if (section.align == Align::RIGHT) return section.leftMargin + free;
    return section.align == Align::CENTER ? section.leftMargin + free / 2 : section.leftMargin;
}

Rectangle TextLayout::ink() const {
    constexpr double OVERHANG = 0.25;  // of a slanted letter, in heights of its line
    layOut();
    Rectangle all;
    for (const Line& line : _lines)
        all = all.united(Rectangle{indent(line), line.top, line.width, line.height}.grown(OVERHANG * line.height));
    return all;
}

// The line belongs to its layout: don't release it, or keep it beyond the next prepare().
PangoLayoutLine* TextLayout::pangoLine(const Line& line) const {
    return pango_layout_get_line_readonly(_sections[line.section].layout, line.number);
}

double TextLayout::fittingSize(double size, double width, double height) const {
    // One unwrapped section without styled parts can be calculated from its present measurements,
    // with no further layout.
    if (!_wrap && _content.runs.empty() && _content.sections.size() == 1) {
        // All widths grow evenly with the size, but for the space between letters.
        layOut();
        double spaces = 0;
        const double margins = _sections[0].margins();
        double leading = _sections[0].leading * double(_lines.size() - 1);
        if (_format.letterSpacing != 0)
            for (std::size_t i = 0; i < _lines.size(); ++i) {
                std::size_t end = i + 1 < _lines.size() ? _lines[i + 1].firstLetter : _letters.size();
                spaces = std::max(spaces, double(end - _lines[i].firstLetter) * _format.letterSpacing);
            }
        double across = (_width - margins - spaces) / _format.size;
        double down = (_height - leading) / _format.size;
        // At size 12, a text 60 wide needs 5 per unit of size. For a width of 80 and a wanted size
        // of 20, the loop stops at 16, if the height allows it.
        double room = width - spaces - margins;
        while (size > 1 && (across * size > room || down * size + leading > height)) --size;
        return size;
    }

    // The trials below overwrite the layouts, so the recorded lines and letters no longer match
    // them.
    _laidOut = false;
    auto fits = [&](double tried, PangoWrapMode wrap) {
        prepare(tried, width);
        double needed = 0;
        for (const Section& section : _sections) {
            // Replaces the mode that prepare() has set. With whole words, a word that is too long
            // sticks out and fails the width test below.
            pango_layout_set_wrap(section.layout, wrap);
            int across = 0;
            int down = 0;
            pango_layout_get_size(section.layout, &across, &down);
            // The tolerance absorbs the rounding to Pango's steps.
            if (units(across) + section.margins() > width + 0.01) return false;
            needed += units(down) + (&section == &_sections.back() ? 0 : section.leading);
        }
        return needed <= height + 0.01;
    };
    // Halves the range of steps, assuming that a text which fits also fits at smaller sizes. From
    // 12, if 9 is the largest that fits, it tries 7, 10, 8 and 9. If nothing fits, the result is
    // 1.
    auto largest = [&](PangoWrapMode wrap) {
        int low = 0;  // steps down from the wanted size
        int high = int(std::ceil(size)) - 1;
        while (low < high) {
            int middle = (low + high) / 2;
            if (fits(size - middle, wrap))
                high = middle;
            else
                low = middle + 1;
        }
        return std::max(1.0, size - low);
    };
    // Words stay whole unless that would make the text tiny.
    double whole = largest(PANGO_WRAP_WORD);
    return _wrap && whole < size / 2 ? largest(PANGO_WRAP_WORD_CHAR) : whole;
}

// Points above the text give the first line, those below it the last. Space between two lines
// counts as part of the upper one.
const TextLayout::Line& TextLayout::lineAt(double y) const {
    layOut();
    std::size_t i = 0;
    while (i + 1 < _lines.size() && y >= _lines[i + 1].top) ++i;
    return _lines[i];
}

std::size_t TextLayout::linesWithin(double room) const {
    // A line of height 16 at 48 needs a room of at least 60.
    std::size_t count = 1;  // the first is shown however low the box is
    while (count < _lines.size() && _lines[count].top + _lines[count].height * 0.75 <= room) ++count;
    return count;
}

Rectangle TextLayout::character(int at) const {
    layOut();
    // A caret at the insertion point is shown behind the composed text: with 2 bytes composed at
    // 1, position 0 stays and 1 becomes 3.
    int shown = _composed.empty() || at < _composedAt ? at : at + int(_composed.size());
    std::size_t i = 0;
    while (i + 1 < _lines.size() && shown >= _lines[i + 1].begin) ++i;
    const Line& line = _lines[i];
    PangoLayoutLine* own = pangoLine(line);
    shown -= _sections[line.section].begin;
    int left = 0;
    int right = 0;
    pango_layout_line_index_to_x(own, shown, false, &left);
    pango_layout_line_index_to_x(own, shown, true, &right);
    // At a line's end there is no letter to measure, so the box shrinks to a caret position.
    if (shown >= own->start_index + own->length) right = left;
    // In right-to-left text the leading edge lies on the right, hence the minimum and the absolute
    // value.
    return {indent(line) + units(std::min(left, right)), line.top, units(std::abs(right - left)), line.height};
}

int TextLayout::nearest(Point point) const {
    const Line& line = lineAt(point.y);
    int index = 0;
    int trailing = 0;
    pango_layout_line_x_to_index(pangoLine(line), pango(point.x - indent(line)), &index, &trailing);
    const char* text = _content.text.c_str();
    // While text is composed, the layout is longer than the content; the limit keeps the pointer
    // inside.
    index = std::min(_sections[line.section].begin + index, int(_content.text.size()));
    // `trailing` counts characters, not bytes. On the right half of the é in "né", index 1 and
    // trailing 1 give byte 3.
    return int(g_utf8_offset_to_pointer(text + index, trailing) - text);
}

int TextLayout::link(Point point) const {
    if (_content.links.empty()) return -1;
    const Line& line = lineAt(point.y);
    // lineAt() finds a line for any point, so those above, below or between lines are sorted out
    // here.
    if (point.y < line.top || point.y >= line.top + line.height) return -1;
    int index = 0;
    int trailing = 0;
    if (!pango_layout_line_x_to_index(pangoLine(line), pango(point.x - indent(line)), &index, &trailing)) return -1;
    index += _sections[line.section].begin;
    for (const StyledText::Run& run : _content.runs)
        if (run.link >= 0 && index >= run.begin && index < run.end) return run.link;
    return -1;
}

// While the scale changes, the letters of the last scale are stretched. They are drawn anew when it stays the same.
// Returns whether they are stretched.
bool TextLayout::stretchGlyphs(Painter& painter, Point scale) const {
    // For the scales 1, 1.1, 1.2 and 1.2 in a row, the glyphs are fetched at the first, stretched
    // at the second and third, and fetched anew at the fourth.
    const bool changes = !painter.sharp && _glyphScale.x > 0 && _glyphScale != scale && _lastScale != scale;
    if (!painter.sharp) _lastScale = scale;
    if (changes) painter.again = true;
    if (changes || _glyphScale == scale) return changes;
    _glyphScale = scale;
    _glyphs.clear();
    for (const Letter& letter : _letters) {
        GlyphFace& face = GlyphFace::of(letter.font, scale);
        // Keeps the order of _letters, since paint() uses one index for both.
        _glyphs.push_back({&face, &face.glyph(letter.index)});
    }
    return false;
}

Paint TextLayout::Look::paintOf(std::int64_t ownColor, Paint paint) const {
    std::uint32_t shown = ownColor == TextStyle::KEEP ? color : std::uint32_t(ownColor);
    if (recolor) {
        // Each filter works on the colour that the previous one gave, and their alpha factors
        // multiply.
        for (const Filter& filter : *recolor) {
            shown = filter.apply(shown);
            paint.alpha *= float(filter.values[18]);
        }
    }
    return paint * Paint::of(shown);
}

void TextLayout::paint(Painter& painter, const Matrix& matrix, const Paint& paint, const Look& look) const {
    layOut();
    // The lengths of the transformed axes, so turning the text doesn't change its scale.
    const Point scale{std::hypot(matrix.a, matrix.b), std::hypot(matrix.c, matrix.d)};
    if (scale.x <= 0 || scale.y <= 0) return;
    const bool stretched = stretchGlyphs(painter, scale);
    auto colorOf = [&](std::int64_t own) { return look.paintOf(own, paint); };
    std::size_t numLines = linesWithin(look.room);
    auto drawBars = [&](bool below) {
        for (std::size_t i = 0; i < numLines; ++i) {
            // Looks at all lines, not just the shown ones: the last shown line must end where a
            // hidden one begins.
            std::size_t end = i + 1 < _lines.size() ? _lines[i + 1].firstBar : _bars.size();
            for (std::size_t bar = _lines[i].firstBar; bar < end; ++bar) {
                Rectangle box = _bars[bar].box;
                box.x += indent(_lines[i]);
                if (_bars[bar].below == below) painter.box(matrix, box, colorOf(_bars[bar].color));
            }
        }
    };
    drawBars(true);

    // Letters that are neither turned, mirrored nor stretched can be placed on whole pixels, which
    // keeps them sharp.
    bool upright = !stretched && matrix.upright() && matrix.a > 0 && matrix.d > 0;
    // The pictures already have the size of _glyphScale, so that part is divided out. Each letter
    // fills in its own position later.
    const Matrix turned{
        matrix.a / _glyphScale.x, matrix.b / _glyphScale.x, matrix.c / _glyphScale.y, matrix.d / _glyphScale.y, 0, 0};
    std::int64_t lastColor = TextStyle::KEEP;
    Paint color = colorOf(lastColor);
    for (std::size_t i = 0; i < numLines; ++i) {
        double left = indent(_lines[i]);
        std::size_t end = i + 1 < _lines.size() ? _lines[i + 1].firstLetter : _letters.size();
        for (std::size_t at = _lines[i].firstLetter; at < end; ++at) {
            const Letter& letter = _letters[at];
            if (letter.color != lastColor) color = colorOf(lastColor = letter.color);
            Point place = matrix * Point{left + letter.x, letter.y};
            int phase = 0;
            if (upright) {
                long quarter = std::lround(place.x * GlyphFace::PHASES);
                // The mask needs a power of two. If PHASES were 4, x = 10.3 would give 41, so
                // phase 1 at pixel 10. At -1 it gives phase 3 at pixel -1, so negative positions
                // work too.
                phase = int(quarter & (GlyphFace::PHASES - 1));
                place = {double((quarter - phase) / GlyphFace::PHASES), std::round(place.y)};
            }
            GlyphFace::Glyph& glyph = *_glyphs[at].glyph;
            if (glyph.empty) continue;
            // Pictures are drawn on demand, for one phase at a time. Drawing can reveal that a
            // glyph is empty, hence the second test.
            if (!painter.renderer.valid(glyph.spots[phase])) {
                _glyphs[at].face->draw(painter.renderer, letter.index, phase, glyph);
                if (glyph.empty) continue;
            }
            const Spot& spot = glyph.spots[phase];
            Matrix turn = upright ? Matrix() : turned;
            turn.tx = place.x;
            turn.ty = place.y;
            painter.picture(
                turn, spot,
                {double(glyph.left[phase]), double(glyph.top[phase]), double(spot.width), double(spot.height)}, color);
        }
    }
    drawBars(false);
}
