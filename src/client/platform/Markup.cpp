/*
 * Turns HTML-like markup into plain text, with runs, links and paragraph sections that refer to
 * byte positions in it. One pass goes through the markup: a tag changes the stack of open looks,
 * an entity is decoded, and other bytes are copied. A new look starts as a copy of the one beneath
 * it, so nested tags inherit. endRun() has to come before each change of the stack, because it
 * gives the text written so far the look that is then on top.
 */
#include "platform/Markup.h"

#include <glib.h>

#include <algorithm>
#include <cstdlib>
#include <map>

#include "base/Entities.h"
#include "base/Letters.h"

namespace {

struct Tag {
    std::string name;
    std::map<std::string, std::string> attributes;
    bool closing = false;
    bool empty = false;

    const std::string* find(const char* key) const {
        auto found = attributes.find(key);
        return found == attributes.end() ? nullptr : &found->second;
    }
};

// Lays `more` over `style`. A negative bold, italic or underline means "not set", while 0 switches
// it off.
void add(TextStyle& style, const TextStyle& more) {
    if (more.color != TextStyle::KEEP) style.color = more.color;
    if (more.size > 0) style.size = more.size;
    if (more.bold >= 0) style.bold = more.bold;
    if (more.italic >= 0) style.italic = more.italic;
    if (more.underline >= 0) style.underline = more.underline;
}

class Parser {
public:
    Parser(const std::string& markup, const StyleSheet* styles) : _markup(markup), _styles(styles) {}

    StyledText parse() {
        while (_at < _markup.size()) {
            char next = _markup[_at];
            Tag tag;
            // readTag() moves `_at` only if it succeeds. Otherwise the "<" reaches the last branch
            // and is copied as text.
            if (next == '<' && readTag(tag))
                apply(tag);
            else if (next == '&')
                readEntity(_markup, _at, _result.text);
            else
                _result.text += _markup[_at++];
        }
        endRun();
        return std::move(_result);
    }

private:
    struct Look {
        std::string tag;
        TextStyle style;
        std::string font;
        int link = -1;
        StyledText::Section section;
    };

    bool readTag(Tag& tag) {
        // With no ">" ahead, no tag can end. This spares a text with many bare "<" a search to its
        // end for each of them.
        if (_lastEnd == std::string::npos || _at > _lastEnd) return false;
        std::size_t at = _at + 1;
        if (at < _markup.size() && _markup[at] == '/') {
            tag.closing = true;
            ++at;
        }
        while (at < _markup.size() && g_ascii_isalnum(_markup[at])) tag.name += g_ascii_tolower(_markup[at++]);
        if (tag.name.empty()) return false;
        while (at < _markup.size() && _markup[at] != '>') {
            // Quoted values are consumed whole below, so a slash or ">" inside them has no effect
            // here.
            if (_markup[at] == '/') tag.empty = true;
            if (!g_ascii_isalpha(_markup[at])) {
                ++at;
                continue;
            }
            std::string key;
            while (at < _markup.size() && g_ascii_isalnum(_markup[at])) key += g_ascii_tolower(_markup[at++]);
            while (at < _markup.size() && _markup[at] == ' ') ++at;
            if (at >= _markup.size() || _markup[at] != '=') continue;
            ++at;
            while (at < _markup.size() && _markup[at] == ' ') ++at;
            if (at >= _markup.size()) return false;
            char quote = _markup[at];
            // A value without quotes is dropped: <font size=12> sets no size. The loop goes on
            // with the value's characters as if they were further attributes.
            if (quote != '"' && quote != '\'') continue;
            std::size_t end = _markup.find(quote, at + 1);
            if (end == std::string::npos) return false;
            tag.attributes[key] = withoutEntities(_markup.substr(at + 1, end - at - 1));
            at = end + 1;
        }
        if (at >= _markup.size()) return false;
        _at = at + 1;
        return true;
    }

    void apply(const Tag& tag) {
        // Comes before the test for closing tags, so "</br>" breaks the line as well.
        if (tag.name == "br") return breakLine();
        if (tag.closing) return close(tag.name);
        Look look = _open.empty() ? Look() : _open.back();
        look.tag = tag.name;
        if (tag.name == "b" || tag.name == "strong") {
            look.style.bold = 1;
        } else if (tag.name == "i" || tag.name == "em") {
            look.style.italic = 1;
        } else if (tag.name == "u") {
            look.style.underline = 1;
        } else if (tag.name == "font") {
            font(tag, look);
        } else if (tag.name == "a") {
            link(tag, look);
        } else if (tag.name == "li") {
            if (!_result.text.empty() && _result.text.back() != '\n') breakLine();
            // The bullet is written before endRun(), so it gets the look around the item, not the
            // item's own.
            _result.text += "\u2022 ";
        } else if (tag.name == "textformat") {
            textFormat(tag, look.section);
        } else if (tag.name == "p") {
            align(tag, look.section);
        }
        // The style sheet comes after the tag's own attributes and wins over them; the class comes
        // last and wins over both.
        style(tag.name, look);
        if (const std::string* name = tag.find("class")) style("." + *name, look);
        endRun();
        // An empty tag such as <b/> isn't pushed, as no closing tag will follow to remove it.
        if (!tag.empty) _open.push_back(look);
    }

    // A line feed in the markup directly after the tag counts as the same break.
    void breakLine() {
        _result.text += '\n';
        if (_at < _markup.size() && _markup[_at] == '\n') ++_at;
    }

    void close(const std::string& name) {
        // Searches from the innermost tag outwards. In "<b><i>x</b>y", </b> closes the <i> too, so
        // "y" is plain; a later </i> finds nothing and is ignored.
        auto found = std::find_if(_open.rbegin(), _open.rend(), [&](const Look& look) { return look.tag == name; });
        if (found == _open.rend()) return;
        endRun();
        // base() of a reverse iterator points one element further, hence the - 1.
        _open.erase(found.base() - 1, _open.end());
        if ((name == "p" || name == "li") && _at < _markup.size()) breakLine();
    }

    void font(const Tag& tag, Look& look) {
        if (const std::string* color = tag.find("color"); color && color->size() > 1 && (*color)[0] == '#')
            look.style.color = std::strtol(color->c_str() + 1, nullptr, 16) & 0xFFFFFF;  // leading zeros may be missing
        if (const std::string* size = tag.find("size")) look.style.size = g_ascii_strtod(size->c_str(), nullptr);
        if (const std::string* face = tag.find("face")) look.font = *face;
    }

    void link(const Tag& tag, Look& look) {
        const std::string* target = tag.find("href");
        if (!target) return;
        static const std::string EVENT = "event:";
        StyledText::Link link;
        // The prefix is recognized in any case, but the target keeps its own upper and lower case.
        link.target = lowerCase(*target).starts_with(EVENT) ? target->substr(EVENT.size()) : *target;
        // The index that the link gets when it is pushed at the end.
        look.link = int(_result.links.size());
        style("a:link", look);
        if (_styles)
            if (auto hover = _styles->find("a:hover"); hover != _styles->end()) link.hover = hover->second;
        _result.links.push_back(std::move(link));
    }

    void textFormat(const Tag& tag, StyledText::Section& section) {
        auto take = [&](const char* key, std::optional<double>& value) {
            if (const std::string* text = tag.find(key)) value = g_ascii_strtod(text->c_str(), nullptr);
        };
        take("leading", section.leading);
        take("blockindent", section.leftMargin);
        // Read after "blockindent", so that "leftmargin" wins if a tag has both.
        take("leftmargin", section.leftMargin);
        take("rightmargin", section.rightMargin);
    }

    void align(const Tag& tag, StyledText::Section& section) {
        const std::string* value = tag.find("align");
        if (!value) return;
        std::string name = lowerCase(*value);
        if (name == "center") section.align = Align::CENTER;
        if (name == "right") section.align = Align::RIGHT;
        if (name == "left") section.align = Align::LEFT;
        if (name == "justify") section.align = Align::JUSTIFY;
    }

    void style(const std::string& name, Look& look) {
        if (!_styles) return;
        auto found = _styles->find(name);
        if (found != _styles->end()) add(look.style, found->second);
    }

    // Stores the text since the last change of style as a run.
    void endRun() {
        int end = int(_result.text.size());
        // Text outside all tags gets no run.
        if (!_open.empty() && end > _runBegin) {
            const Look& look = _open.back();
            _result.runs.push_back({_runBegin, end, look.style, look.font, look.link});
        }
        for (int at = _runBegin; at < end; ++at)
            if (at == 0 || _result.text[std::size_t(at) - 1] == '\n') beginParagraph(at);
        _runBegin = end;
    }

    // A paragraph has the alignment and margins that apply at its beginning.
    void beginParagraph(int at) {
        StyledText::Section section = _open.empty() ? StyledText::Section() : _open.back().section;
        StyledText::Section& last = _result.sections.back();
        // With equal beginnings, the comparison below is about the format alone.
        section.begin = last.begin;
        if (section == last) return;
        section.begin = at;
        // Happens at the start of the text, where the default section already begins at 0. If the
        // first paragraph is centred, it replaces that section; a plain one at byte 6 then adds a
        // second section.
        if (at == last.begin)
            last = section;
        else
            _result.sections.push_back(section);
    }

    const std::string& _markup;
    const StyleSheet* _styles;
    // Initialized from `_markup`, so it must be declared after it.
    const std::size_t _lastEnd = _markup.rfind('>');
    std::size_t _at = 0;
    int _runBegin = 0;
    std::vector<Look> _open;
    StyledText _result;
};

}  // namespace

StyledText parseMarkup(const std::string& markup, const StyleSheet* styles) {
    // The parser keeps a reference to the cleaned text, so parse() has to run within this same
    // expression.
    return Parser(cleanText(markup), styles).parse();
}
