#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"

// Uses the client's window like a player: finds texts on the stage, and sends mouse and keyboard events. A click
// reaches only the object that lies on top.
class Hand {
public:
    virtual ~Hand() = default;
    virtual void pass(double milliseconds) = 0;

    std::optional<Point> find(const std::string& text);  // centre of the topmost visible match, if any
    bool sees(const std::string& text) { return find(text).has_value(); }
    std::vector<Point> words();           // centres of all visible texts
    std::string sight();                  // all visible texts, for messages of failed tests
    void click(const std::string& text);  // the test fails if the text isn't visible
    void click(Point at);                 // moves the pointer there first
    void clickTwice(Point at, const std::function<void()>& between = {}, double apart = 120);
    void point(Point at);
    void drag(Point from, Point to, const std::function<void()>& between = {});  // calls `between` before releasing
    void wheel(Point at, int notches);
    void type(const std::string& text);
    void press(int key, int held = 0);  // SDL's key and modifiers: SDLK_a, KMOD_LCTRL

    // Describes the faults on the stage: texts that are cut, missing, too small or on top of each other, and parts that
    // stick out of their window.
    std::vector<std::string> faults();
    void save(const std::string& path);  // writes a PNG picture of the stage
};
