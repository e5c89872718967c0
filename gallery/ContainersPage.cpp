/*
 * Shows three panels that try out containers: a long list that scrolls, windows that can be
 * dragged over each other, and boxes that are scaled, mirrored or turned with working buttons
 * inside. List and Windows drag in the same way: a press notes where the pointer and the content
 * are and connects to the stage's mouse events, each move computes the position from those notes,
 * and the release disconnects again.
 */
#include <algorithm>

#include "gallery/Kit.h"
#include "gallery/Pages.h"
#include "platform/Stage.h"

using namespace kit;

namespace {

// A list in a scroll window: the wheel, the bar and dragging the content move it.
class List : public Panel {
public:
    List() : Panel("A LIST OF 200 ROWS", 340, 690) {
        _content = addChild(make<Container>(), 14, 40);
        for (int i = 0; i < 200; ++i) {
            auto row = _content->addChild(make<Container>(), 0, i * ROW);
            row->drawing()
                .gradient({0, 0}, {290, 0}, {{0, i % 7 == 3 ? 0x24587Cu : 0x12304Au}, {1, 0x07121F}})
                .line(1, 0x1B3A52)
                .rectangle(0.5, 0.5, 289, ROW - 5);
            auto icon = row->addChild(make<Image>(i % 3 ? blueShip() : redShip()), 4, 0);
            icon->setScale(0.75);
            row->addChild(capitals("SHIP " + std::to_string(i + 1), 15), 62, 3);
            row->addChild(text("Level " + std::to_string(i * 7 % 30 + 1) + ", docked", 12), 62, 22);
        }
        _bar = addChild(make<Container>(), 318, 40);
        _bar->handCursor = true;
        mouseWheel.add(on<&List::wheel>(this));
        _content->mouseDown.add(on<&List::grab>(this));
        _bar->mouseDown.add(on<&List::grabBar>(this));
        // Cuts the content to its window and draws the bar for the first time. Before this call,
        // the bar is empty.
        scroll(0);
    }

private:
    static constexpr double ROW = 52;
    static constexpr double SHOWN = 632;
    // The furthest scroll position, at which the last row touches the lower edge: 200 * 52 - 632 =
    // 9768.
    static constexpr double MOST = 200 * ROW - SHOWN;

    // The wheel and both ways of dragging end here, so _at always stays between 0 and MOST, and
    // the bar matches the content. The handle is 60 high and has 572 to travel: at _at = 4884,
    // half of MOST, it is drawn at 286.
    void scroll(double to) {
        _at = std::clamp(to, 0.0, MOST);
        _content->setScrollRect(Rectangle{0, _at, 292, SHOWN});
        _bar->drawing().clear().fill(0x040A12).rectangle(0, 0, 8, SHOWN);
        _bar->drawing()
            .gradient({0, 0}, {8, 0}, {{0, 0x5FB4DE}, {1, 0x2F7CA8}})
            .rectangle(0, _at / MOST * (SHOWN - 60), 8, 60);
    }
    void wheel(MouseEvent& event) {
        // One notch of the wheel moves the list by one row, and a positive delta moves it towards
        // the top.
        scroll(_at - event.delta / MouseEvent::NOTCH * ROW);
        event.stop();
    }
    // With -1 the content follows the pointer: dragging up by 10 raises _at by 10.
    void grab(MouseEvent& event) { drag(event, -1); }
    // One pixel of the bar stands for 9768 / 572, about 17 pixels of content, so the handle keeps
    // pace with the pointer.
    void grabBar(MouseEvent& event) { drag(event, MOST / (SHOWN - 60)); }
    void drag(MouseEvent& event, double factor) {
        _grabbed = event.global.y;
        _before = _at;
        _factor = factor;
        // On the stage rather than on the list, so that dragging goes on when the pointer leaves
        // the list.
        stage().mouseMove.add(on<&List::move>(this));
        stage().mouseUp.add(on<&List::drop>(this));
    }
    // Computed from the start of the drag, not from the last move. A pointer that went beyond the
    // end therefore finds the content at the same place when it returns.
    void move(MouseEvent& event) { scroll(_before + (event.global.y - _grabbed) * _factor); }
    void drop() {
        stage().mouseMove.remove(on<&List::move>(this));
        stage().mouseUp.remove(on<&List::drop>(this));
    }

    std::shared_ptr<Container> _content;
    std::shared_ptr<Container> _bar;
    double _at = 0;
    double _grabbed = 0;
    double _before = 0;
    double _factor = 0;
};

class Windows : public Panel {
public:
    Windows() : Panel("WINDOWS TO DRAG", 690, 330) {
        for (int i = 0; i < 3; ++i) {
            // The windows are 230 wide but only 200 apart, so neighbours overlap and their order
            // can be seen.
            auto window = addChild(make<Panel>("WINDOW " + std::to_string(i + 1), 230, 150), 30 + i * 200, 50 + i * 50);
            window->addChild(text("Pressed, a window comes to the top of its container.", 12, PLAIN, 200), 14, 34);
            window->mouseDown.add(on<&Windows::grab>(this));
            window->handCursor = true;
        }
    }

private:
    void grab(MouseEvent& event) {
        // currentTarget is the window that has the listener, even if the press hit the text inside
        // it. The cast relies on this listener being added to Panels only.
        _grabbed = std::static_pointer_cast<Container>(shared(*event.currentTarget));
        // Adding a child again makes it the last one, which is drawn on top.
        addChild(_grabbed);
        // The window's position relative to the pointer: a window at x = 230 pressed at 300 gives
        // -70, so with the pointer at 320 it moves to 250.
        _from = {_grabbed->x() - event.global.x, _grabbed->y() - event.global.y};
        stage().mouseMove.add(on<&Windows::move>(this));
        stage().mouseUp.add(on<&Windows::drop>(this));
    }
    void move(MouseEvent& event) {
        // The limits keep a window of 230 by 150 inside this panel of 690 by 330: 690 - 230 = 460
        // and 330 - 150 = 180.
        _grabbed->move(std::clamp(event.global.x + _from.x, 0.0, 460.0),
                       std::clamp(event.global.y + _from.y, 26.0, 180.0));
    }
    void drop() {
        stage().mouseMove.remove(on<&Windows::move>(this));
        stage().mouseUp.remove(on<&Windows::drop>(this));
    }

    std::shared_ptr<Container> _grabbed;
    Point _from;
};

class Turned : public Panel {
public:
    Turned() : Panel("TURNED, SCALED AND STILL ALIVE", 690, 350) {
        // The negative scale mirrors the fourth box, which therefore extends to the left, from x =
        // 200 to 30.
        struct {
            double x, y, scaleX, scaleY, angle;
        } places[] = {{30, 60, 1, 1, 0},
                      {250, 60, 0.7, 0.7, 0},
                      {420, 90, 1, 1, -12},
                      {200, 190, -1, 1, 0},
                      {420, 210, 1.4, 0.8, 8}};
        for (auto& place : places) {
            auto box = addChild(make<Container>(), place.x, place.y);
            box->setScaleX(place.scaleX);
            box->setScaleY(place.scaleY);
            box->setRotation(place.angle);
            box->drawing().fill(0x12304A, 0.8).line(1, 0x3A789E).rectangle(0.5, 0.5, 169, 89);
            auto button = box->addChild(make<Button>("PRESS", 110, 30, Button::GOLD), 12, 12);
            button->onPress.add(on<&Turned::press>(this));
            auto view = box->addChild(make<Container>(), 12, 52);
            view->drawing().fill(0x040A12).rectangle(0, 0, 146, 28);
            // Begins 30 to the left of the view, so that the scroll rectangle has something to cut
            // off.
            view->addChild(text("cut in its own way, at any angle", 12, BRIGHT), -30, 2);
            view->setScrollRect(Rectangle{0, 0, 146, 28});
        }
        _count = addChild(text("", 12, QUIET), 16, 320);
        press();
    }

private:
    // Shows the number before raising it: the constructor's own call shows 0, and the first real
    // press shows 1.
    void press() { _count->setText("Pressed " + std::to_string(_presses++) + " times"); }

    std::shared_ptr<TextField> _count;
    int _presses = 0;
};

}  // namespace

std::shared_ptr<Container> containersPage() {
    auto page = make<Container>();
    page->addChild(make<List>(), 0, 0);
    page->addChild(make<Windows>(), 350, 0);
    page->addChild(make<Turned>(), 350, 340);
    return page;
}
