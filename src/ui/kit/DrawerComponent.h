#pragma once
#include "ui/kit/BitmapButton.h"

// A panel that slides out of its tab: by a click, or as far as the tab is dragged. What it holds is uncovered by it.
class DrawerComponent : public Widget {
public:
    enum Direction { DOWN, UP };
    DrawerComponent(Direction direction, double width, double tabWidth);
    Widget& content() { return *_content; }  // from y = 0 down; upwards, from y = 0 up
    void setLength(double length);           // as long as what it holds; an open drawer follows
    void maximize();                         // at once
    void close() { slide(CLOSED); }
    bool expanded() const { return _length > CLOSED; }

private:
    static constexpr double CLOSED = 18;
    void grab(MouseEvent& event);
    void drag(MouseEvent& event);
    void drop();
    void slide(double to);
    void lay(double length);

    const Direction _direction;
    const double _width;
    double _length = CLOSED;
    double _most = CLOSED;
    double _grabbedAt = 0;  // the pointer, along its way
    double _grabbedLength = 0;
    bool _dragged = false;
    std::shared_ptr<Widget> _frame;  // upside down for a drawer that opens upwards
    std::shared_ptr<Image> _panel;
    std::shared_ptr<BitmapButton> _tab;
    std::shared_ptr<Image> _arrow;
    std::shared_ptr<Widget> _content;
};
