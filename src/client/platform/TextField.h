#pragma once
#include "platform/Interactive.h"
#include "platform/TextFormat.h"

class TextLayout;
struct StyledText;

// The edge that stays in place when the box takes the text's size. NONE: the box keeps its size.
enum class AutoSize { NONE, LEFT, CENTER, RIGHT };

// A box of text, which can be read-only, selectable, or an input field. The text begins 2 units inside the box, and is
// cut off at its edges.
class TextField : public Interactive {
public:
    static constexpr double GUTTER = 2;

    explicit TextField(double width = 100, double height = 100);
    ~TextField() override;

    // The format applies to texts that are set afterwards. setTextColor() also changes the present text.
    void setDefaultFormat(const TextFormat& format);
    const TextFormat& defaultFormat() const { return _format; }
    void setTextColor(std::uint32_t color);
    void setShadow(double alpha);  // black, one unit below the letters

    void setText(const std::string& text);
    // Sets a text with markup. An unknown tag is left out, its content stays. These tags have an effect:
    //     <font color="#5285F7" size="16" face="…">, <b>, <strong>, <i>, <em>, <u>, <br>, <li>, <p align="center">,
    //     <span class="…">, <textformat leading="…" blockindent="…" rightmargin="…">, <a href="event:TARGET">
    void setHtml(const std::string& markup);
    // The styles by selector ("a:link", "a:hover", "p" or ".name"), for markup that is set afterwards.
    void setStyles(std::shared_ptr<const StyleSheet> styles);
    const std::string& text() const;  // without markup, in UTF-8
    int length() const;               // in characters
    Signal<const std::string&> link;  // the target of a link that was clicked

    void setWordWrap(bool wrap);
    void setAutoSize(AutoSize autoSize);
    void setMiddle(bool middle);  // centres the lines vertically; otherwise they begin at the top

    double textWidth() const;
    double textHeight() const;
    int numLines() const;
    // The largest font size at which the text fits a box of that width and height: `size`, or less in whole steps, down
    // to 1.
    double fittingSize(double size, double width, double height) const;
    Rectangle characterBounds(int index) const;  // empty if there is no such character
    int characterAt(Point own) const;            // index for a caret that is nearest to this point

    // Input by the player.
    void setInput(bool input);
    bool input() const { return _input; }
    void setSelectable(bool selectable);  // whether the pointer can select text
    bool selectable() const { return _selectable; }
    bool multiline = false;  // Enter breaks the line
    int maxCharacters = 0;   // limit for typing, not for setText(); 0: none
    std::string allowed;     // characters that can be typed: "A-Za-z0-9'_\\- "; those after ^ can't; empty: all
    Signal<> change;         // sent when the player has changed the text, not by setText()

    void setSelection(int begin, int end);
    void selectAll() { setSelection(0, length()); }
    int selectionBegin() const { return std::min(_anchor, _caret); }
    int selectionEnd() const { return std::max(_anchor, _caret); }
    int caret() const { return _caret; }
    void setSelectionColors(std::uint32_t background, std::uint32_t text);

    // These change the size of the box, and don't scale the letters.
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
    double top() const;  // y of the first line
    void scrollToCaret();
    void select(int anchor, int caret);
    void replace(int begin, int end, const std::string& by);

    // Keyboard input.
    void type(const std::string& text);
    void compose(const std::string& text);  // shows the unfinished text of an input method
    void key(const KeyEvent& event);
    // the next beginning of a word from there on, in this direction (1 or -1)
    int nextWord(int caret, int direction) const;
    void copy() const;  // puts the selected text into the clipboard
    void showCaret(bool shown);
    Rectangle caretBox() const;
    // Pointer input.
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
