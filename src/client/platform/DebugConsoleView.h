#pragma once
#include "platform/Container.h"

class TextField;

// The debug console's window, over the upper half of the stage. Typing the character `key` shows and hides the window,
// unless another text field has the focus. Enter runs the typed line, names of commands are completed while typing, and
// the wheel scrolls the log.
class DebugConsoleView : public Container {
public:
    // `key` is one character, such as "§". `font` is for the typed line, `logFont` for the log.
    explicit DebugConsoleView(const std::string& key, const std::string& font = "Open Sans",
                              const std::string& logFont = "Open Sans");

    bool open() const { return visible(); }
    void setOpen(bool open);

private:
    void onText(const std::string& text);
    void onKey(KeyEvent& event);
    void onChange();
    void onPress(MouseEvent& event) { event.stop(); }  // the game behind the console doesn't react
    void onWheel(MouseEvent& event);
    void layOut();
    void show();

    std::string _key;
    std::shared_ptr<Container> _log;
    std::shared_ptr<TextField> _lines;
    std::shared_ptr<TextField> _input;
    std::string _previousText;  // the typed line before its last change
    double _scrolledBack = 0;   // units by which the log is scrolled back; 0 shows its end
};
