#pragma once
#include "ui/kit/BitmapButton.h"

// A panel that slides out of its tab: by a click, or as far as the tab is dragged. What it holds is uncovered by it.
class DrawerComponent : public Widget {
public:
    enum Direction { DOWN, LEFT, RIGHT, UP };
    DrawerComponent(Direction direction, double width, double tabWidth);
    Widget& content() { return *_content; }  // from 0 the way it opens: upwards and leftwards all is negative
    void setLength(double length);           // as long as what it holds; an open drawer follows
    void maximize();                         // at once
    void open() { slide(_most); }
    void close() { slide(CLOSED); }
    bool expanded() const { return _length > CLOSED; }
    std::function<bool()> canDragExpand = [] { return true; };  // asked at each drag; a click on the tab always counts

private:
    static constexpr double CLOSED = 18;
    double along(Point onStage) const;  // the way it opens
    void grab(MouseEvent& event);
    void drag(MouseEvent& event);
    void drop(MouseEvent& event);
    void slide(double to);
    void lay(double length);

    const Direction _direction;
    const double _width;
    double _length = CLOSED;
    double _most = CLOSED;
    double _grabbedAt = 0;  // the pointer, along its way
    double _grabbedLength = 0;
    bool _dragged = false;
    std::shared_ptr<Widget> _frame;  // in which it opens downwards
    std::shared_ptr<Image> _panel;
    std::shared_ptr<BitmapButton> _tab;
    std::shared_ptr<Image> _arrow;
    std::shared_ptr<Widget> _content;
};
