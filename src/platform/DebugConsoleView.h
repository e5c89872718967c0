#pragma once
#include "platform/Container.h"

class TextField;

// The debug console's window: hidden until its key is typed, over the upper half of the stage. Enter runs the line,
// commands complete themselves, the wheel goes back in the log.
class DebugConsoleView : public Container {
public:
    // The key is one character, such as "§"; what is typed and the log may have a font each.
    explicit DebugConsoleView(const std::string& key, const std::string& font = "Open Sans",
                              const std::string& logFont = "Open Sans");

    bool open() const { return visible(); }
    void setOpen(bool open);

private:
    void onText(const std::string& text);
    void onKey(KeyEvent& event);
    void onChange();
    void onPress(MouseEvent& event) { event.stop(); }  // what lies beneath hears nothing
    void onWheel(MouseEvent& event);
    void layOut();
    void show();

    std::string _key;
    std::shared_ptr<Container> _log;
    std::shared_ptr<TextField> _lines;
    std::shared_ptr<TextField> _input;
    std::string _previousText;  // before the last key
    double _scrolledBack = 0;   // how far the log is wound back
};
