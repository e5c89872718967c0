#pragma once
#include "platform/Interactive.h"
#include "platform/TextFormat.h"

class TextLayout;
struct StyledText;

enum class AutoSize { NONE, LEFT, CENTER, RIGHT };  // which edge stays when the box follows the text

// A box of text: shown, selected or typed. The letters stand 2 units inside the box, which cuts them.
class TextField : public Interactive {
public:
    static constexpr double GUTTER = 2;

    explicit TextField(double width = 100, double height = 100);
    ~TextField() override;

    // The format holds for texts that are set afterwards, the text colour at once.
    void setDefaultFormat(const TextFormat& format);
    const TextFormat& defaultFormat() const { return _format; }
    void setTextColor(std::uint32_t color);
    void setShadow(double alpha);  // black, one unit below the letters

    void setText(const std::string& text);
    // <font color="#5285F7" size="16" face="…">, <b>, <i>, <u>, <br>, <p align="center">, <span class="…">,
    // <textformat leading="…" blockindent="…" rightmargin="…"> and <a href="event:TARGET">. Other tags are left out.
    void setHtml(const std::string& markup);
    // For markup that is set afterwards: "a:link", "a:hover", "p" or ".name" to its look.
    void setStyles(std::shared_ptr<const StyleSheet> styles);
    const std::string& text() const;  // as it is read, in UTF-8
    int length() const;               // in characters
    Signal<const std::string&> link;  // the target of a link that was clicked

    void setWordWrap(bool wrap);
    void setAutoSize(AutoSize autoSize);
    void setMiddle(bool middle);  // the lines stand in the middle of the box's height, else at its top

    double textWidth() const;
    double textHeight() const;
    int numLines() const;
    // The largest size, from the given one down in whole steps to 1, at which the text fits a box of that size.
    double fittingSize(double size, double width, double height) const;
    Rectangle characterBounds(int index) const;  // of no size when there is no such character
    int characterAt(Point own) const;            // the nearest place for the caret

    // What the player types.
    void setInput(bool input);
    bool input() const { return _input; }
    void setSelectable(bool selectable);  // else the pointer selects nothing
    bool selectable() const { return _selectable; }
    bool multiline = false;  // Enter breaks the line
    int maxCharacters = 0;   // 0: any number; a text that is set may be longer
    std::string allowed;     // "A-Za-z0-9'_\\- "; after ^ those that are not; empty: all
    Signal<> change;         // after typing alone

    void setSelection(int begin, int end);
    void selectAll() { setSelection(0, length()); }
    int selectionBegin() const { return std::min(_anchor, _caret); }
    int selectionEnd() const { return std::max(_anchor, _caret); }
    int caret() const { return _caret; }
    void setSelectionColors(std::uint32_t background, std::uint32_t text);

    // The size of its box; the letters keep theirs.
    void setWidth(double width) override;
    void setHeight(double height) override;
    Rectangle extent() const override { return {0, 0, _width, _height}; }

protected:
    friend class Input;
    Rectangle ink(const Matrix& matrix) const override;
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    bool paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                       const std::vector<Filter>& filters) override;

private:
    void draw(Painter& painter, const Matrix& matrix, const Paint& paint, const std::vector<Filter>* recolor);
    void show(StyledText text);
    void resize();
    double top() const;  // of the first line
    void scrollToCaret();
    void select(int anchor, int caret);
    void replace(int begin, int end, const std::string& by);

    // While it has the focus.
    void type(const std::string& text);
    void compose(const std::string& text);  // by an input method, not typed yet
    void key(const KeyEvent& event);
    void showCaret(bool shown);
    Rectangle caretBox() const;
    // Of the pointer.
    void press(Point own, bool extend, int clicks);
    void drag(Point own);
    void hover(int link);
    int linkAt(Point own) const;  // -1: none
    void openLink(int index);

    TextFormat _format;
    std::uint32_t _textColor = 0;
    std::shared_ptr<const StyleSheet> _styles;
    std::unique_ptr<TextLayout> _layout;
    double _width;
    double _height;
    AutoSize _autoSize = AutoSize::NONE;
    bool _wrap = false;
    bool _middle = false;
    bool _input = false;
    bool _selectable = false;
    bool _caretShown = false;
    double _shadow = 0;
    double _scroll = 0;
    int _anchor = 0;
    int _caret = 0;
    std::uint32_t _selectionBackground = 0x000000;
    std::uint32_t _selectionText = 0xFFFFFF;
};
