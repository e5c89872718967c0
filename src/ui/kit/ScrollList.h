#pragma once
#include <map>

#include "ui/kit/Widget.h"

// What is higher than its window: the wheel, the bar and dragging move it.
class ScrollArea : public Container {
public:
    ScrollArea(const Rectangle& box, double step);
    Widget& content() { return *_content; }
    void setHeight(double height);  // of the content; at the same place as before
    void scrollTo(double y);
    double window() const { return _box.height; }
    bool scrolls() const { return _height > _box.height; }  // there is more than is seen
    void wheel(MouseEvent& event);
    bool atEnd() const { return _at >= _height - _box.height; }  // a log stays there: scrollTo(INFINITY)

protected:
    virtual void seen(double, double) {}  // from, to

    const double _step;
    std::shared_ptr<Widget> _content = addChild(make<Widget>());

private:
    void grab(MouseEvent& event);
    void drag(MouseEvent& event);
    void drop();

    const Rectangle _box;
    std::shared_ptr<Image> _bar;
    double _height = 0;
    double _at = 0;
    double _grabbedAt = 0;
    double _perPixel = 0;  // how far the content moves for each unit of the pointer
    Point _pressed;
};

// A text of any length.
class TextArea : public ScrollArea {
public:
    TextArea(const Look& look, const Rectangle& box);
    void setPlain(const std::string& text);

private:
    std::shared_ptr<Label> _text;
};

// Rows of one height. A row is there as long as it is seen, so that thousands cost as much as ten.
//     _list->show(int(battles.size()), [=, this](int i) { return row(battles[std::size_t(i)]); });
class ScrollList : public ScrollArea {
public:
    using MakeRow = std::function<std::shared_ptr<Container>(int index)>;
    using ScrollArea::ScrollArea;
    void show(int rows, MakeRow make);
    void refresh() { show(_count, _make); }  // the same rows

private:
    void seen(double from, double to) override;

    MakeRow _make;
    int _count = 0;
    std::map<int, std::shared_ptr<Container>> _rows;  // those near the window
};
