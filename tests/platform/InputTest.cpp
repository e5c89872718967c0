/*
 * Tests how the window turns SDL events into events of the objects on the stage: pointer, wheel,
 * keys, text input and links. Player builds SDL events, puts them into SDL's queue and lets the
 * window handle them, so a test can check the result right after the call. Log adds a word for
 * each event to a single string, and take() returns and empties it, which makes the order of
 * events part of the comparison. Rules that depend on time use the clock of Display, which moves
 * only when a test advances it.
 */
#include <SDL.h>
#include <doctest/doctest.h>

#include <utility>

#include "base/Error.h"
#include "base/PerClient.h"
#include "platform/KeyCodes.h"
#include "platform/Shape.h"
#include "platform/TextField.h"
#include "tests/platform/Display.h"

namespace {

// Sends the events that the desktop would report.
struct Player : Display {
    // Remembers the place as well, because button() sends its events from there.
    void motion(int x, int y) {
        SDL_Event event{};
        event.type = SDL_MOUSEMOTION;
        event.motion.x = x;
        event.motion.y = y;
        send(event);
        _x = x;
        _y = y;
    }
    void jump(int x, int y) {  // sets the place of the next press, without a movement
        _x = x;
        _y = y;
    }
    // `clicks` is SDL's count of quick clicks in a row: 1 for a single click, 2 for the second of
    // a double click. SDL doesn't count for events that are pushed by hand, so the test gives the
    // number.
    void button(Uint32 type, int which = SDL_BUTTON_LEFT, int clicks = 1) {
        SDL_Event event{};
        event.type = type;
        event.button.button = Uint8(which);
        event.button.clicks = Uint8(clicks);
        event.button.x = _x;
        event.button.y = _y;
        send(event);
    }
    void press() { button(SDL_MOUSEBUTTONDOWN); }
    void release() { button(SDL_MOUSEBUTTONUP); }
    void click(int x, int y) {
        motion(x, y);
        press();
        release();
    }
    // Only the precise value is set, so a test can send parts of a notch, as touchpads do.
    void wheel(float notches) {
        SDL_Event event{};
        event.type = SDL_MOUSEWHEEL;
        event.wheel.preciseY = notches;
        send(event);
    }
    void loseFocus() {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
        send(event);
    }
    // Sends the press and the release of the key, both with the same modifiers.
    void key(SDL_Scancode scancode, SDL_Keycode keycode = 0, SDL_Keymod mod = KMOD_NONE) {
        SDL_Event event{};
        event.key.keysym.scancode = scancode;
        event.key.keysym.sym = keycode;
        event.key.keysym.mod = Uint16(mod);  // only in the event: SDL's own state says that no key is held
        for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
            event.type = type;
            send(event);
        }
    }
    void type(const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        send(event);
    }

private:
    // Handles the event at once. Tests that need several events waiting in the queue call
    // SDL_PushEvent themselves.
    void send(SDL_Event& event) {
        SDL_PushEvent(&event);
        window.handleInput();
    }
    int _x = 0;
    int _y = 0;
};

// Makes an invisible box: the fill has alpha 0, but it still takes the pointer.
std::shared_ptr<Container> box(Container& parent, double x, double y, double width, double height) {
    auto made = parent.addChild(make<Container>(), x, y);
    made->drawing().fill(0, 0).rectangle(0, 0, width, height);
    return made;
}

struct Log : Object {
    // Also sets the object's name, which the records begin with.
    void listen(Interactive& object, const std::string& name) {
        object.name = name;
        object.mouseDown.add(on<&Log::down>(this));
        object.mouseUp.add(on<&Log::up>(this));
        object.click.add(on<&Log::click>(this));
        object.releaseOutside.add(on<&Log::outside>(this));
        object.rollOver.add(on<&Log::over>(this));
        object.rollOut.add(on<&Log::out>(this));
        object.mouseWheel.add(on<&Log::wheel>(this));
        object.rightMouseUp.add(on<&Log::rightUp>(this));
        object.rightClick.add(on<&Log::right>(this));
    }
    // currentTarget is the object whose listener runs, not the one that was hit. A click on
    // "inner" is therefore recorded again as "outer.click" when it reaches the parent.
    void record(const char* what, MouseEvent& event) { text += event.currentTarget->name + what + " "; }
    void down(MouseEvent& event) { record(".down", event); }
    void up(MouseEvent& event) { record(".up", event); }
    void click(MouseEvent& event) { record(".click", event); }
    void outside(MouseEvent& event) { record(".outside", event); }
    void over(MouseEvent& event) { record(".over", event); }
    void out(MouseEvent& event) { record(".out", event); }
    void wheel(MouseEvent& event) {
        text += event.currentTarget->name + ".wheel" + std::to_string(int(event.delta)) + " ";
    }
    void rightUp(MouseEvent& event) { record(".rightUp", event); }
    void right(MouseEvent& event) { record(".right", event); }
    void stop(MouseEvent& event) { event.stop(); }
    void stopAtOnce(MouseEvent& event) { event.stopAtOnce(); }
    void key(KeyEvent& event) { text += (event.ctrl ? "ctrl+" : "") + std::to_string(event.keyCode) + " "; }
    void shiftClick(MouseEvent& event) { text += event.shift ? "shift+click " : "click "; }
    void fail() { throw std::runtime_error("a button"); }
    void changed() { text += "changed "; }
    void link(const std::string& target) { text += "link:" + target + " "; }
    // Removes the window around a button, as a close button does, while the event is still being
    // handled.
    void closeParent(MouseEvent& event) { event.currentTarget->parent()->removeFromParent(); }
    std::string take() { return std::exchange(text, ""); }
    std::string text;
};

}  // namespace

TEST_CASE("pointer: events are sent in order, from the inner object to the outer") {
    Player player;
    auto log = make<Log>();
    auto outer = box(stage(), 0, 0, 100, 60);
    auto inner = box(*outer, 10, 10, 30, 30);
    log->listen(*outer, "outer");
    log->listen(*inner, "inner");
    player.motion(20, 20);
    // The pointer enters from outside to inside, whereas presses, releases and clicks go from the
    // inner object to the outer.
    CHECK(log->take() == "outer.over inner.over ");
    player.press();
    player.release();
    CHECK(log->take() == "inner.down outer.down inner.up outer.up inner.click outer.click ");
    // Still inside the outer box, but past the inner one, which ends at x = 40.
    player.motion(60, 20);
    CHECK(log->take() == "inner.out ");
    player.press();
    player.motion(20, 20);
    player.release();
    // Pressed on the outer box alone and released over the inner one: the release reaches both,
    // but there is no click. The outer box, where the press began, gets releaseOutside.
    CHECK(log->take() == "outer.down inner.over inner.up outer.up outer.outside ");
    player.wheel(0.5);
    CHECK(log->take() == "");
    player.wheel(1.5);
    // Half a notch does nothing yet. It is kept and added to the 1.5 that follow, which makes 2
    // notches of 3 lines each.
    CHECK(log->take() == "inner.wheel6 outer.wheel6 ");
    player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT);
    player.button(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT);
    CHECK(log->take() == "inner.rightUp outer.rightUp inner.right outer.right ");
    log->listen(stage(), "stage");
    player.press();
    // Far outside the window: both boxes lose the pointer, and the release goes to the stage.
    player.motion(-20, 500);
    player.release();
    CHECK(log->take() ==
          "inner.down outer.down stage.down inner.out outer.out stage.up inner.outside outer.outside "
          "stage.outside ");
    // If the window loses the focus, the desktop doesn't report the release.
    player.motion(20, 20);
    for (int button : {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT}) {
        player.button(SDL_MOUSEBUTTONDOWN, button);
        log->take();
        player.loseFocus();
        // Losing the focus ends the press as a release outside would. Without this, objects would
        // wait for a release that never comes. For the right button, only the stage's rightMouseUp
        // is sent.
        CHECK(log->take() == (button == SDL_BUTTON_LEFT ? "inner.out outer.out stage.up inner.outside outer.outside "
                                                          "stage.outside "
                                                        : "inner.out outer.out stage.rightUp "));
        player.button(SDL_MOUSEBUTTONUP, button);
        // Puts the pointer back on the inner box for the next button.
        player.motion(20, 20);
    }
    log->take();
    stage().rollOut.removeAll();
    outer->move(150, 0);  // the pointer rests, and its object moves away
    // No mouse event arrives here, so the frames themselves must notice that another object lies
    // under the pointer now.
    player.pass(40);
    CHECK(log->take() == "inner.out outer.out ");
}

TEST_CASE("pointer: a failing listener stops neither the parents' events nor the click") {
    Player player;
    auto log = make<Log>();
    auto outer = box(stage(), 0, 0, 100, 60);
    auto inner = box(*outer, 10, 10, 30, 30);
    int errors = 0;
    // Counts the errors that listeners raise instead of letting them end the test.
    takeErrors([&](auto&) { ++errors; });
    inner->mouseDown.add(on<&Log::fail>(log.get()));
    log->listen(*outer, "outer");
    log->listen(*inner, "inner");
    player.click(20, 20);
    CHECK(log->take() == "outer.over inner.over inner.down outer.down inner.up outer.up inner.click outer.click ");
    CHECK(errors == 1);
    // The handler refers to a local variable, so it has to go before the test case ends.
    takeErrors(nullptr);
}

TEST_CASE("events: stop() keeps them from the parents, stopAtOnce() from all other listeners") {
    Player player;
    auto log = make<Log>();
    auto outer = box(stage(), 0, 0, 100, 60);
    auto inner = box(*outer, 10, 10, 30, 30);
    outer->name = "outer";
    inner->name = "inner";
    outer->mouseDown.add(on<&Log::down>(log.get()));
    SUBCASE("stop(): the other listeners of the object still get the event") {
        inner->mouseDown.add(on<&Log::stop>(log.get()));
        inner->mouseDown.add(on<&Log::down>(log.get()));
        player.click(20, 20);
        CHECK(log->take() == "inner.down ");
    }
    SUBCASE("stopAtOnce(): no other listener gets the event") {
        inner->mouseDown.add(on<&Log::down>(log.get()));
        // Priority 1 puts this listener before the one that was added earlier, so stopAtOnce()
        // also silences that one.
        inner->mouseDown.add(on<&Log::stopAtOnce>(log.get()), 1);
        player.click(20, 20);
        CHECK(log->take() == "");
    }
    SUBCASE("a window that its own listener removes still gets the click") {
        // The window goes at mouseUp, before the click is sent. The click must still reach the
        // object that was pressed, although it is no longer on the stage.
        inner->mouseUp.add(on<&Log::closeParent>(log.get()));
        inner->click.add(on<&Log::click>(log.get()));
        player.click(20, 20);
        CHECK(log->take() == "outer.down inner.click ");
        CHECK(stage().numChildren() == 0);
        // The last object under the pointer has left the stage. The next movement has to cope with
        // that, and there is nothing more to compare.
        player.motion(21, 20);
    }
}

TEST_CASE("double click: the second click is dropped, except on objects with `repeats`") {
    Player player;
    auto log = make<Log>();
    // Without the roll events the expected texts hold only presses, releases and clicks, wherever
    // the pointer comes from.
    auto addBox = [&](int x, const char* name) {
        auto made = box(stage(), x, 0, 40, 40);
        log->listen(*made, name);
        made->rollOver.removeAll();
        made->rollOut.removeAll();
        return made;
    };
    auto addRepeating = [&](int x, const char* name) {
        auto made = addBox(x, name);
        made->repeats = true;
        return made;
    };
    // Clicks once at x, with the given count of quick clicks, and returns what the objects heard.
    // An empty result means that the press and the release were dropped along with the click.
    auto click = [&](int x, int number) {
        player.motion(x, 20);
        player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, number);
        player.button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, number);
        return log->take();
    };
    // The first box covers x from 0 to 40 and the second from 50 to 90, so 39 and 51 are close
    // together but hit different objects.
    const std::string once = "buy.down buy.up buy.click ", turned = "next.down next.up next.click ";
    auto buy = addBox(0, "buy"), next = addRepeating(50, "next");
    CHECK(click(39, 1) == once);
    // Only the second click of a pair is dropped. This protects a button such as "buy" from acting
    // twice when the player double-clicks it.
    CHECK(click(39, 2) == "");
    CHECK(click(39, 3) == once);    // a third click counts again
    CHECK(click(51, 4) == turned);  // another object, although the pointer is near and the click quick
    CHECK(click(51, 5) == turned);
    CHECK(click(51, 6) == turned);
    CHECK(click(39, 7) == once);  // back again: a double click acts once here, too
    // The pairs are counted anew from click 7, the first on this object after the change, so click
    // 8 is the second one.
    CHECK(click(39, 8) == "");
    CHECK(click(39, 1) == once);

    SUBCASE("dropped if the first click has hit another object there") {
        // The window covers "next" and takes the first click. The second one would otherwise act
        // on something the player couldn't see when the double click began.
        auto window = addBox(50, "window");
        CHECK(click(60, 1) == "window.down window.up window.click ");
        window->removeFromParent();
        CHECK(click(60, 2) == "");  // it hits "next", which lay beneath the window
        CHECK(click(60, 1) == turned);
        // Unlike in the next subcase, "next" is still on the stage, so the new box covers it and
        // doesn't replace it.
        auto other = addRepeating(50, "other");
        CHECK(click(60, 2) == "");  // another object with `repeats` lies above "next" now
    }
    SUBCASE("accepted by an object that has replaced the first one") {
        // A list that is built anew after each click makes new buttons. The old one has gone and
        // the new one lies in its place, so quick clicks go on as if it were the same.
        CHECK(click(60, 1) == turned);
        next->removeFromParent();
        next = addRepeating(50, "next");
        CHECK(click(60, 2) == turned);
    }
    SUBCASE("an object that is replaced while it is pressed") {
        auto list = stage().addChild(make<Container>());
        // addBox() puts the box on the stage first, and addChild() then moves it into the list.
        // The former row has been removed by then.
        auto row = [&](const char* name) {
            list->removeChildren();
            list->addChild(addBox(100, name));
        };
        row("old");
        player.motion(110, 20);
        player.press();
        row("new");
        SUBCASE("still gets the click") {
            // The press belongs to "old", which has left the stage meanwhile. The row that
            // replaced it gets nothing.
            player.release();
            CHECK(log->take() == "old.down old.up old.click ");
        }
        SUBCASE("gets no click if a window covers it by then") {
            // The window took the place above the rows after the press, so the release goes to it
            // and the pressed row gets releaseOutside.
            auto window = addBox(100, "window");
            player.release();
            CHECK(log->take() == "old.down window.up old.outside ");
        }
    }
    SUBCASE("in a text, the first click sets the caret, the second selects a word, the third all") {
        auto text = stage().addChild(make<TextField>(200, 30), 0, 50);
        text->setInput(true);
        text->setText("Corwin Stroud");
        CHECK(click(10, 1) == once);
        player.motion(10, 62);
        // The three presses carry the counts 2, 3 and 4, since 0, 6 and 13 divided by 6 give 0, 1
        // and 2. The click on "buy" was number 1, yet the field counts its own clicks from its
        // first. "Corwin" has 6 letters, and the whole text has 13 characters.
        for (int selected : {0, 6, 13}) {
            player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 2 + selected / 6);
            player.release();
            CHECK(text->selectionEnd() - text->selectionBegin() == selected);
        }
    }
    SUBCASE("a dropped press that moves on is a drag, without a click") {
        CHECK(click(10, 1) == once);
        player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 2);
        CHECK(log->take() == "");
        // The second press is held back at first. When the pointer moves on, the object gets its
        // press after all, so that something can be dragged right after a click.
        player.motion(30, 20);
        player.release();
        CHECK(log->take() == "buy.down buy.up ");
    }
    SUBCASE("a drag doesn't count as the first click") {
        player.motion(10, 20);
        player.press();
        player.motion(30, 20);
        player.release();
        log->take();
        // SDL may count this click as the second, but the drag before it was no click, so it is
        // accepted as the first.
        CHECK(click(10, 2) == once);
    }
}

TEST_CASE("new button where the player has just clicked: clicks on it are ignored for a second") {
    constexpr double HALF_A_SECOND = 500;
    Player player;
    auto log = make<Log>();
    // Clears the stage and makes a new button each time, as windows do when they are built anew. A
    // button here is an object with a hand cursor whose children take no clicks, and the words in
    // its text field are its label.
    auto showButton = [&](const char* words, int x = 0) {
        stage().removeChildren();
        auto button = box(stage(), x, 0, 100, 60);
        button->handCursor = true;
        button->mouseChildren = false;
        button->addChild(make<TextField>(100, 24))->setText(words);
        button->click.add(on<&Log::shiftClick>(log.get()));
        return button;
    };
    // Clicks where the pointer rests, without moving it, and tells whether the button's listener
    // heard it. Emptying the log first keeps older entries out of the answer.
    auto tryClick = [&] {
        log->take();
        player.press();
        player.release();
        return !log->take().empty();
    };
    showButton("CANCEL");
    player.motion(20, 20);
    CHECK(tryClick());
    // All subcases start from here, because doctest runs the test case from its beginning for each
    // of them: the player has clicked "CANCEL", another button has appeared under the resting
    // pointer, and half a second has passed in 25 frames of 20 ms.
    auto button = showButton("REPAIR NOW");
    player.pass(HALF_A_SECOND);

    SUBCASE("accepted afterwards, even if it was clicked and created again meanwhile") {
        CHECK_FALSE(tryClick());
        // A button with the same label goes on with the time of its predecessor. After another 520
        // ms it has been visible for 1020 ms in all, and neither the ignored clicks nor the new
        // object have started the second again.
        showButton("REPAIR NOW");
        CHECK_FALSE(tryClick());
        player.pass(HALF_A_SECOND + 20);
        CHECK(tryClick());
        showButton("REPAIR NOW");
        CHECK(tryClick());
    }
    SUBCASE("time in which the client stalls doesn't count") {
        // The clock jumps by two seconds without a frame in between. The player has seen nothing
        // in that time, so the button must not count as seen for so long.
        player.clock.advance(4 * HALF_A_SECOND);
        player.pass(20);
        CHECK_FALSE(tryClick());
    }
    SUBCASE("accepted at once if it has the same label") {
        showButton("CANCEL");
        CHECK(tryClick());
    }
    SUBCASE("clicks on a disabled button still mean the button before it") {
        // The click on the disabled button changes nothing: the player's last click still counts
        // as one on "CANCEL". The two subcases show both sides of this.
        auto waits = showButton("Pending");
        waits->handCursor = false;
        tryClick();
        SUBCASE("ignored when the disabled button is enabled") {
            // The button was visible all the time, but it couldn't be clicked until now, so it is
            // new to the player.
            waits->handCursor = true;
            CHECK_FALSE(tryClick());
        }
        SUBCASE("accepted when the first button returns") {
            showButton("CANCEL");
            CHECK(tryClick());
        }
    }
    SUBCASE("ignored if the last click has hit a disabled button") {
        // The pointer moves 30 pixels, so the earlier click at x = 20 no longer matters; only the
        // one on the disabled button does.
        player.motion(50, 20);
        showButton("CANCEL")->handCursor = false;
        tryClick();
        showButton("REPAIR NOW");
        CHECK_FALSE(tryClick());
    }
    SUBCASE("accepted after the pointer has moved away, but not after a tremble") {
        // These movements stay within 2 pixels of the click, as when a hand trembles on the mouse.
        // The ones in the subcases go 10 pixels away.
        player.motion(22, 20);
        player.motion(20, 21);
        CHECK_FALSE(tryClick());
        SUBCASE("a mouse moves away") {
            player.motion(30, 20);
        }
        SUBCASE("a mouse moves away and returns") {
            player.motion(30, 20);
            // Having left the place once is enough; the way back doesn't bring the protection
            // back.
            player.motion(20, 20);
        }
        SUBCASE("a finger presses another place") {
            // A touch screen reports no movement before the press, so the distance has to be taken
            // from the press itself.
            player.jump(30, 20);
        }
        CHECK(tryClick());
        showButton("CANCEL");
        // The click that was just accepted is now the last one, and it protects against the next
        // button that appears there.
        CHECK_FALSE(tryClick());
    }
    SUBCASE("accepted if the pointer was there before the button appeared") {
        // The last click was at x = 20, far from this place, so the button at x = 100 needs no
        // delay.
        player.motion(150, 20);
        showButton("YES", 100);
        CHECK(tryClick());
    }
    SUBCASE("ignored if the click itself has uncovered it, also after a tremble") {
        // The close button lies in a window above "REPAIR NOW". Its click removes the window, and
        // the button beneath, which had been on the stage all along, counts as new.
        auto window = box(stage(), 0, 0, 100, 60), close = box(*window, 0, 0, 100, 60);
        close->name = "close";
        close->handCursor = true;
        close->mouseChildren = false;
        close->click.add(on<&Log::closeParent>(log.get()));
        player.click(30, 20);
        CHECK_FALSE(window->onDisplay());
        player.motion(31, 20);
        CHECK_FALSE(tryClick());
    }
    SUBCASE("accepted for a button beside that place, however short the way") {
        auto near = box(stage(), 22, 0, 40, 60);
        near->name = "near";
        near->handCursor = true;
        near->mouseChildren = false;
        near->click.add(on<&Log::shiftClick>(log.get()));
        // showButton() clears the stage, so `near` is taken off and then added again above
        // "CANCEL". It begins at x = 22, and the pointer enters it from x = 20: 3 pixels are
        // enough, because the player has moved onto another button.
        showButton("CANCEL");
        stage().addChild(near);
        player.pass(20);
        player.motion(23, 20);
        CHECK(tryClick());
    }
    SUBCASE("accepted after a drag") {
        player.motion(40, 20);
        player.press();
        // The press began on the former button at x = 40, and the release after the drag makes no
        // click at the place where "CANCEL" appears.
        player.motion(20, 20);
        showButton("CANCEL");
        player.release();
        CHECK(tryClick());
    }
    SUBCASE("accepted if the wheel has brought it there") {
        stage().mouseWheel.add(on<&Log::wheel>(log.get()));
        // The wheel moves lists under a resting pointer, so what lies there afterwards was brought
        // there by the player.
        player.wheel(1);
        CHECK(tryClick());
    }
    SUBCASE("ignored if the old button had gone and the player clicked on nothing") {
        stage().removeChildren();
        // The player meant the button that had just vanished, so this click on the empty stage
        // keeps the protection for the next button.
        tryClick();
        showButton("REPAIR ALL");
        CHECK_FALSE(tryClick());
    }
    SUBCASE("accepted as the first entry of a menu that was opened") {
        stage().removeChildren();
        // This first click may still have been meant for the old button. Only the action in the
        // subcase counts as opening a menu.
        tryClick();
        SUBCASE("by a click on the world") {
            tryClick();
        }
        SUBCASE("by a right click") {
            player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT);
            player.button(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT);
        }
        SUBCASE("by a name in a text") {
            // With mouseChildren the text itself takes the click, so this is no button but a text
            // with something to click in it.
            showButton("CORWIN")->mouseChildren = true;
            tryClick();
        }
        showButton("ATTACK");
        CHECK(tryClick());
    }
    SUBCASE("accepted at once by a container with clickable children") {
        button->mouseChildren = true;
        CHECK(tryClick());
    }
    SUBCASE("a button that has just been enabled counts as new") {
        // First the button is disabled and half transparent for 520 ms, then enabled for 520 ms.
        // It has been on the stage for more than a second and a half, but it has been clickable
        // for only about half a second.
        for (bool possible : {false, true}) {
            button->handCursor = possible;
            button->setAlpha(possible ? 1 : 0.5);
            player.pass(HALF_A_SECOND + 20);
        }
        CHECK_FALSE(tryClick());
    }
}

TEST_CASE("restart: a held button doesn't keep the old stage alive") {
    Player player;
    box(stage(), 0, 0, 40, 40);
    player.motion(20, 20);
    player.press();
    // Only a weak pointer is kept, so the stage can end at the reset. It would stay alive if the
    // held press still owned an object or the stage itself.
    const std::weak_ptr<Stage> before = shared(stage());
    PerClientBase::resetAll();
    CHECK(before.expired());
}

TEST_CASE("pointer: the topmost object that takes it gets the click") {
    Player player;
    // Clicks at a place and returns the name of the object that was hit. The listener is on the
    // stage, where clicks from its whole tree arrive, and target stays the inner object on that
    // way. An empty place gives "stage".
    auto target = [&](int x, int y) {
        struct Catch : Object {
            void click(MouseEvent& event) { name = event.target->name; }
            std::string name;
        };
        auto caught = make<Catch>();
        stage().name = "stage";
        stage().click.add(on<&Catch::click>(caught.get()));
        player.click(x, y);
        return caught->name;
    };
    auto under = box(stage(), 0, 0, 100, 100);
    under->name = "under";
    auto over = stage().addChild(make<Container>(), 10, 10);
    over->name = "over";

    SUBCASE("fills of alpha 0 take it, holes and lines don't") {
        // The ring's centre is at (40, 40) on the stage. (18, 40) is 22 pixels from it, between
        // the radii 15 and 30. (40, 40) is in the hole, and (12, 12) is only on the thick line of
        // the rectangle.
        over->drawing().fill(0, 0).circle(30, 30, 30).circle(30, 30, 15).line(9, 0xFFFFFF).rectangle(0, 0, 60, 60);
        CHECK(target(18, 40) == "over");
        CHECK(target(40, 40) == "under");
        CHECK(target(12, 12) == "under");
        CHECK(target(150, 50) == "stage");
    }
    SUBCASE("an object with mouseEnabled = false lets it through, its children take it") {
        over->drawing().fill(0).rectangle(0, 0, 60, 60);
        box(*over, 0, 0, 20, 20)->name = "child";
        over->mouseEnabled = false;
        CHECK(target(60, 60) == "under");
        CHECK(target(15, 15) == "child");
        over->mouseEnabled = true;
        // The child can no longer be hit by itself, and a click on it counts for "over". With both
        // properties false, the whole tree lets the pointer through.
        over->mouseChildren = false;
        CHECK(target(15, 15) == "over");
        over->mouseEnabled = false;
        CHECK(target(15, 15) == "under");
    }
    SUBCASE("hit areas: an ancestor, one without a parent, an empty one") {
        over->drawing().fill(0).rectangle(0, 0, 60, 20);
        auto plus = box(*over, 50, 0, 10, 10);
        plus->name = "plus";
        // The ancestor's area now counts for its child: (15, 15) is far from the child's own box,
        // which begins at x = 60 on the stage.
        plus->setHitArea(over);
        CHECK(target(15, 15) == "plus");
        plus->setHitArea(nullptr);
        CHECK(target(15, 15) == "over");
        auto free = make<Shape>();
        // A hit area without a parent is placed in the coordinates of its object. It covers y from
        // 50 to 60 on the stage, since "over" lies at (10, 10).
        free->fill(0).rectangle(0, 40, 10, 10);
        over->setHitArea(free);
        // The object must keep its hit area alive by itself, as no display list holds it.
        free = nullptr;
        CHECK(target(15, 55) == "over");
        CHECK(target(15, 15) == "under");
        // An empty hit area takes no clicks, and the object's own fill doesn't step in for it. The
        // child "plus" still takes them.
        over->setHitArea(make<Container>());
        CHECK(target(15, 55) == "under");
        CHECK(target(65, 15) == "plus");

        auto row = make<Container>();
        // The row holds its child, and the child has the row as its hit area. If the child owned
        // it, the two would keep each other alive for ever.
        row->addChild(make<Container>())->setHitArea(row);
        std::weak_ptr<Container> left = row;
        row = nullptr;
        CHECK(left.expired());
    }
    SUBCASE("only within the scroll rectangle and the mask, turned or not") {
        over->drawing().fill(0).rectangle(0, 0, 60, 60);
        // The visible part appears at the container's origin, so it covers 10 to 30 on the stage
        // in both directions.
        over->setScrollRect(Rectangle{30, 30, 20, 20});
        CHECK(target(25, 25) == "over");
        CHECK(target(35, 25) == "under");
        over->setScrollRect({});
        over->setRotation(45);
        CHECK(target(10, 80) == "over");
        // This point lies within the upright rectangle around the turned square, but not in the
        // square: an exact test is needed.
        CHECK(target(50, 15) == "under");
        over->setRotation(0);
        auto mask = make<Shape>();
        mask->move(10, 10);
        mask->fill(0).rectangle(0, 0, 5, 5);
        over->setMask(mask);
        CHECK(target(13, 13) == "over");
        CHECK(target(30, 30) == "under");
    }
    SUBCASE("the tree of GpuDisplay, where no window is") {
        auto ship = box(*stage().ground(), 120, 0, 50, 50);
        ship->name = "ship";
        CHECK(target(130, 10) == "ship");
        CHECK(target(50, 10) == "under");
        // Display's destructor only removes the children of stage(), so the ship is taken away
        // here.
        ship->removeFromParent();
    }
}

TEST_CASE("keys: letters and signs have their codes on any keyboard layout") {
    Player player;
    auto log = make<Log>();
    stage().keyDown.add(on<&Log::key>(log.get()));
    // The first two keys both give 90, the code of Z: the German key by its sign, the Russian one
    // by its place, as its letter isn't Latin. The French "&" counts as 1 by its place, too. The
    // keypad's 7 gives 103 with Num Lock and 36, Home, without.
    player.key(SDL_SCANCODE_Y, SDLK_z);          // German keyboard
    player.key(SDL_SCANCODE_Z, 0x44F);           // Russian keyboard
    player.key(SDL_SCANCODE_1, SDLK_AMPERSAND);  // French keyboard
    player.key(SDL_SCANCODE_RETURN, SDLK_RETURN);
    player.key(SDL_SCANCODE_KP_ENTER, SDLK_KP_ENTER);
    player.key(SDL_SCANCODE_KP_7, SDLK_KP_7, KMOD_NUM);
    player.key(SDL_SCANCODE_KP_7, SDLK_KP_7);
    player.key(SDL_SCANCODE_SLASH, SDLK_SLASH);
    player.key(SDL_SCANCODE_F12, SDLK_F12);
    CHECK(log->take() == "90 90 49 13 108 103 36 191 123 ");

    // A German keyboard: the first three keys count by their signs, the others (ß, ´ and #) by their places.
    player.key(SDL_SCANCODE_RIGHTBRACKET, SDLK_PLUS);
    player.key(SDL_SCANCODE_SLASH, SDLK_MINUS);
    // The right Alt key together with Ctrl is AltGr, which makes a backslash of this key on a
    // German keyboard: hence 220, while the same key alone gives 189.
    player.key(SDL_SCANCODE_MINUS, 0xDF, SDL_Keymod(KMOD_RALT | KMOD_LCTRL));
    player.key(SDL_SCANCODE_MINUS, 0xDF);
    player.key(SDL_SCANCODE_EQUALS, 0xB4);
    player.key(SDL_SCANCODE_BACKSLASH, SDLK_HASH);
    CHECK(log->take() == "187 189 ctrl+220 189 187 220 ");

    CHECK(KeyboardKey::staticTypeMap().size() == 158);
    // Several names may share a code, and a name without an entry, such as F10, gives 0. The way
    // back from its code 121 gives an empty text.
    for (auto [name, code] : {std::pair{"enter", 13}, {"RETURN", 13}, {"NUMPAD_ADD", 107}, {"pipe", 220}, {"F10", 0}})
        CHECK(KeyboardKey::stringToCode(name) == code);
    CHECK(KeyboardKey::codeToString(65) == "A");
    CHECK(KeyboardKey::codeToString(121).empty());
}

TEST_CASE("keys: Ctrl and Shift count as they were at the press, however late it is handled") {
    Player player;
    auto log = make<Log>();
    stage().keyUp.add(on<&Log::key>(log.get()));
    stage().click.add(on<&Log::shiftClick>(log.get()));
    // The two helpers only fill the queue. Everything is handled together at the end, when SDL's
    // own state of the keys would be that of the last event, not of the press in question.
    auto key = [](Uint32 type, SDL_Scancode code, int held) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.scancode = code;
        event.key.keysym.mod = Uint16(held);
        SDL_PushEvent(&event);
    };
    auto button = [](Uint32 type) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.clicks = 1;
        SDL_PushEvent(&event);
    };
    key(SDL_KEYDOWN, SDL_SCANCODE_LCTRL, KMOD_LCTRL);
    key(SDL_KEYDOWN, SDL_SCANCODE_1, KMOD_LCTRL);
    // Ctrl is released before 1, yet the release of 1 must still report Ctrl, as it was held when
    // 1 was pressed.
    key(SDL_KEYUP, SDL_SCANCODE_LCTRL, 0);
    key(SDL_KEYUP, SDL_SCANCODE_1, 0);
    key(SDL_KEYDOWN, SDL_SCANCODE_2, 0);
    key(SDL_KEYDOWN, SDL_SCANCODE_LSHIFT, KMOD_LSHIFT);
    key(SDL_KEYUP, SDL_SCANCODE_2, KMOD_LSHIFT);
    button(SDL_MOUSEBUTTONDOWN);
    // Shift was held at the first press and released before the button, so that is a click with
    // Shift. At the second press it was up, and pressing it before the release changes nothing.
    key(SDL_KEYUP, SDL_SCANCODE_LSHIFT, 0);
    button(SDL_MOUSEBUTTONUP);
    button(SDL_MOUSEBUTTONDOWN);
    key(SDL_KEYDOWN, SDL_SCANCODE_LSHIFT, KMOD_LSHIFT);
    button(SDL_MOUSEBUTTONUP);
    player.window.handleInput();
    CHECK(log->take() == "ctrl+17 ctrl+49 50 16 shift+click click ");
}

TEST_CASE("text input: it is on only while a text field has the focus, from the click into the field on") {
    Player player;
    auto field = stage().addChild(make<TextField>(80, 20));
    field->setInput(true);
    player.pass(20);
    CHECK(!SDL_IsTextInputActive());
    player.click(10, 10);
    CHECK(SDL_IsTextInputActive());
    player.click(150, 80);
    CHECK(!SDL_IsTextInputActive());
    // SDL collects letters only while text input is on: also those that follow a click or Enter before it is handled.
    for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP, SDL_KEYDOWN}) {
        CAPTURE(type);
        SDL_Event event{};
        event.type = type;
        if (type == SDL_KEYDOWN) event.key.keysym.sym = SDLK_RETURN;
        SDL_PushEvent(&event);
        // Checked before the window handles the event: text input must already be on while the
        // event waits, or letters typed right after it would be lost.
        CHECK(SDL_IsTextInputActive());
        player.window.handleInput();
        // No field got the focus from the event, so text input is switched off again.
        CHECK(!SDL_IsTextInputActive());
    }
    stage().setFocus(field);
    // A focus that the client sets itself has no event, so the next frame switches text input on,
    // and likewise off after the field is removed.
    player.pass(20);
    CHECK(SDL_IsTextInputActive());
    field->removeFromParent();
    player.pass(20);
    CHECK(!SDL_IsTextInputActive());
}

TEST_CASE("input field: accepts allowed characters, selects, cuts, pastes and deletes") {
    Player player;
    auto log = make<Log>();
    auto field = stage().addChild(make<TextField>(100, 24));
    field->setInput(true);
    field->change.add(on<&Log::changed>(log.get()));
    field->setText("Nova");
    player.type("x");
    CHECK(field->text() == "Nova");  // the field doesn't have the focus
    player.click(90, 10);
    CHECK(stage().focus() == field);
    CHECK(field->caret() == 4);
    // Setting the text from code isn't a change by the player and dispatches nothing.
    CHECK(log->take() == "");
    // The escaped "-" is an allowed character, while the others stand for ranges. From "ü-7!" only
    // "-7" remains, with one change event for the whole input.
    field->allowed = "A-Za-z0-9'_\\- ";
    field->maxCharacters = 8;
    player.type("ü-7!");
    CHECK(field->text() == "Nova-7");
    CHECK(log->take() == "changed ");
    // Six of the eight places are taken, so only "12" fits.
    player.type("12345");
    CHECK(field->text() == "Nova-712");
    // Selects from the caret at the end back to the start. The cut then moves the whole text to
    // the clipboard.
    player.key(SDL_SCANCODE_HOME, SDLK_HOME, KMOD_SHIFT);
    CHECK(field->selectionEnd() == 8);
    player.key(SDL_SCANCODE_X, SDLK_x, KMOD_CTRL);
    CHECK(field->text() == "");
    player.type("a");
    // The pasted text obeys the limit as well: after "a" there is room for 7 of its 8 characters.
    player.key(SDL_SCANCODE_V, SDLK_v, KMOD_CTRL);
    CHECK(field->text() == "aNova-71");
    player.key(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
    // Ctrl+Left jumps over "aNova-7" to the start, so Delete removes the "a".
    player.key(SDL_SCANCODE_LEFT, SDLK_LEFT, KMOD_CTRL);
    player.key(SDL_SCANCODE_DELETE, SDLK_DELETE);
    CHECK(field->text() == "Nova-7");
    player.key(SDL_SCANCODE_RETURN, SDLK_RETURN);
    CHECK(field->text() == "Nova-7");
    // A "-" at the end of the list needs no escape. The space and the comma are no longer allowed.
    field->allowed = "A-Za-z0-9'_-";
    player.key(SDL_SCANCODE_END, SDLK_END);
    player.type("- ,");
    CHECK(field->text() == "Nova-7-");
    player.key(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
    field->multiline = true;
    // "^" turns the list round: digits are refused and other characters pass. The limit of 8
    // counts characters, not bytes, or "ö" with its two bytes wouldn't fit after the line break.
    field->allowed = "^0-9";
    player.key(SDL_SCANCODE_END, SDLK_END);
    player.key(SDL_SCANCODE_KP_ENTER, SDLK_KP_ENTER);
    player.type("8ö");
    CHECK(field->text() == "Nova-7\nö");
    for (int which : {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT}) {
        stage().setFocus(field);
        for (const auto& [x, typing] : {std::pair{90, true}, {150, false}}) {
            player.motion(x, 10);
            player.button(SDL_MOUSEBUTTONDOWN, which);
            player.button(SDL_MOUSEBUTTONUP, which);
            // A press inside the field, at x = 90, keeps the focus, and one beside it, at x = 150,
            // takes it away, with either button.
            CHECK((stage().focus() == field) == typing);
        }
    }
}

TEST_CASE("text links: only a click on the link's own letters follows it") {
    Player player;
    auto log = make<Log>();
    auto field = stage().addChild(make<TextField>(180, 60), 10, 10);
    field->link.add(on<&Log::link>(log.get()));
    field->setHtml("Go to <a href='event:CoordLink.1,2'>Kepler</a> now");
    // "Go to " has six characters, so index 6 is the "K" of the link. Its bounds are in the
    // field's coordinates, hence the 10 that is added for the field's place on the stage.
    Rectangle k = field->characterBounds(6);
    player.click(int(10 + k.center().x), int(10 + k.center().y));
    CHECK(log->take() == "link:CoordLink.1,2 ");
    for (bool marks : {false, true}) {  // the pointer moves during the click: that selects text if it is selectable
        field->setSelectable(marks);
        player.motion(int(12 + k.x), int(10 + k.center().y));
        player.button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT);
        player.motion(int(22 + k.x), int(10 + k.center().y));
        player.button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT);
        // In a selectable text the drag marks letters, and following the link as well would
        // disturb that. In other texts a movement within the link is still a click.
        CHECK(log->take() == (marks ? "" : "link:CoordLink.1,2 "));
    }
    // The first click hits the words before the link, the second the empty space below it, still
    // inside the field.
    player.click(14, 20);
    player.click(int(10 + k.center().x), 60);
    CHECK(log->take() == "");
}
