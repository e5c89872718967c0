#pragma once
#include "ui/kit/Widget.h"

// One line to type in, several in a higher box. While it is empty and not being typed in, it shows what it is for.
class InputField : public Widget {
public:
    InputField(const Rectangle& box, const std::string& prompt, int maxCharacters, double size = 13);
    std::string text() const { return _prompting ? "" : _field->text(); }
    void setText(const std::string& text);
    Action onEnter;
    Action onLeave;  // the player goes on to something else
    const std::shared_ptr<TextField>& field() const { return _field; }  // its signals, focus and allowed characters

private:
    void show(const std::string& text, bool prompting);
    void showPrompt();
    void focusIn();
    void focusOut();
    void onKey(KeyEvent& event);

    const std::string _prompt;
    bool _prompting = false;
    std::shared_ptr<TextField> _field;
};
