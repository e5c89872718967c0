#pragma once
#include "pavrel/View.h"
#include "tests/model/Captain.h"
#include "tests/platform/Display.h"

// A captain in front of a window that nobody sees. He finds what he presses by its words, and reaches it or doesn't.
//     Player player;
//     player.open<StoreView>();
//     player.click("BUY");
struct Player : Captain, Display {
    explicit Player(const std::string& language = "en", double density = 1, Point size = {1280, 800});
    ~Player();

    // Shown, and slid in.
    template <class V>
    std::shared_ptr<V> open(const std::type_identity_t<std::function<void(V&)>>& setUp = {}) {
        auto view = showView<V>(setUp);
        pass(600);
        return view;
    }

    void pass(double milliseconds);  // of the client's clock
    void settle();                   // until every picture has come and nothing slides

    std::optional<Point> find(const std::string& text);  // the middle of a text that is seen
    bool sees(const std::string& text) { return find(text).has_value(); }
    void click(const std::string& text);  // one that is not seen ends the test
    void click(Point at);
    void point(Point at);
    void drag(Point from, Point to);
    void wheel(Point at, int notches);
    void type(const std::string& text);
    void press(int key);  // SDL's name of it: SDLK_ESCAPE

    // Of all that is shown: texts that are cut, missing, too small or on top of each other, and parts that stick out.
    std::vector<std::string> faults();
    void save(const std::string& path);  // a picture, to look at

private:
    void settleIn();
};
