#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/Geometry.h"

// A hand at the pointer, and eyes on what the window shows. It finds what it presses by its words, and reaches it or
// doesn't.
class Hand {
public:
    virtual ~Hand() = default;
    virtual void pass(double milliseconds) = 0;

    std::optional<Point> find(const std::string& text);  // the middle of a text that is seen
    bool sees(const std::string& text) { return find(text).has_value(); }
    std::vector<Point> words();           // the middles of all texts that are seen
    std::string sight();                  // the texts themselves, for whoever has to find out why a test failed
    void click(const std::string& text);  // one that is not seen ends the test
    void click(Point at);                 // he comes from elsewhere
    void clickTwice(Point at, const std::function<void()>& between = {}, double apart = 120);
    void point(Point at);
    void drag(Point from, Point to, const std::function<void()>& between = {});  // before it lets go
    void wheel(Point at, int notches);
    void type(const std::string& text);
    void press(int key, int held = 0);  // SDL's names of them: SDLK_ESCAPE, KMOD_LCTRL

    // Of all that is shown: texts that are cut, missing, too small or on top of each other, and parts that stick out.
    std::vector<std::string> faults();
    void save(const std::string& path);  // a picture, to look at
};
