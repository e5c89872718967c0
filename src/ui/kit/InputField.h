#pragma once
#include "ui/kit/Widget.h"

class ScrollArea;

// One line to type in, several in a higher box. While it is empty and not being typed in, it shows what it is for.
class InputField : public Widget {
public:
    InputField(const Rectangle& box, const std::string& prompt, int maxCharacters, double size = 13);
    std::string text() const { return _prompting ? "" : _field->text(); }
    void setText(const std::string& text);
    void setPrompt(const std::string& text, std::uint32_t typed);  // what it is for, and the colour of what is typed
    // What is typed stands there again when the next one is shown for the same, whatever has closed this one. Until it
    // is forgotten: it was sent, or given up.
    void remember(const std::string& purpose);
    void forget();
    Action onEnter;                                                     // among several lines with Ctrl
    Action onLeave;                                                     // the player goes on to something else
    const std::shared_ptr<TextField>& field() const { return _field; }  // its signals, focus and allowed characters

private:
    void show(const std::string& text, bool prompting);
    void showPrompt();
    void focusIn();
    void focusOut();
    void onKey(KeyEvent& event);
    void enter();
    void follow();
    void keepDraft();

    std::string _prompt;
    std::string _remembered;  // under this name
    std::uint32_t _color = 0xECFFFF;
    bool _prompting = false;
    std::shared_ptr<ScrollArea> _lines;
    int _followed = 0;  // where the caret was when its line was brought into sight
    std::shared_ptr<TextField> _field;
};
