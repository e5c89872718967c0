#pragma once
#include "ui/kit/BitmapButton.h"

// A panel that opens and closes with a click on its tab, or as far as the tab is dragged.
class DrawerComponent : public Widget {
public:
    enum Direction { DOWN, LEFT, RIGHT, UP };
    DrawerComponent(Direction direction, double width, double tabWidth);
    // coordinates start at the edge from which the drawer opens; for drawers that open to the left or upwards they are
    // negative
    Widget& content() { return *_content; }
    void setLength(double length);  // length of the drawer when it is open; an open drawer slides to the new length
    void maximize();                // opens without sliding
    void open() { slide(_most); }
    void close() { slide(CLOSED); }
    bool expanded() const { return _length > CLOSED; }
    // Whether the tab can be dragged, and a click on it can also close the drawer. A click always opens it.
    std::function<bool()> canDragExpand = [] { return true; };

private:
    static constexpr double CLOSED = 18;
    double along(Point onStage) const;  // the point's coordinate in the direction of opening
    void grab(MouseEvent& event);
    void drag(MouseEvent& event);
    void drop(MouseEvent& event);
    void slide(double to);
    void lay(double length);

    const Direction _direction;
    const double _width;
    double _length = CLOSED;
    double _most = CLOSED;
    double _grabbedAt = 0;  // the pointer's coordinate in the direction of opening
    double _grabbedLength = 0;
    bool _dragged = false;
    std::shared_ptr<Widget> _frame;  // rotated so that the drawer always opens downwards within it
    std::shared_ptr<Image> _panel;
    std::shared_ptr<BitmapButton> _tab;
    std::shared_ptr<Image> _arrow;
    std::shared_ptr<Widget> _content;
};
