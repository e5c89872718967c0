#pragma once
#include <map>

#include "ui/kit/Widget.h"

// An area whose content may be higher than its window. The player scrolls with the wheel, with the scroll bar or by
// dragging.
class ScrollArea : public Container {
public:
    ScrollArea(const Rectangle& box, double step);
    Widget& content() { return *_content; }
    void setHeight(double height);  // height of the content; the scroll position stays
    void scrollTo(double y);
    double window() const { return _box.height; }
    bool scrolls() const { return _height > _box.height; }  // whether the content is higher than the window
    void wheel(MouseEvent& event);
    // Whether the end of the content is in view. Views that add lines to a log check this first: if the end was in
    // view, they call scrollTo(INFINITY) afterwards, so that the new end is in view, too.
    bool atEnd() const { return _at >= _height - _box.height; }

protected:
    virtual void seen(double, double) {}  // called after each scrolling with the visible range of y in the content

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
    double _perPixel = 0;  // units by which the content moves per unit of the pointer's movement
    Point _pressed;
};

// A scrollable text of any length.
class TextArea : public ScrollArea {
public:
    TextArea(const Look& look, const Rectangle& box);
    void setPlain(const std::string& text);

private:
    std::shared_ptr<Label> _text;
};

// A list of rows of equal height. Only rows near the window exist, so thousands cost as much as ten. Example:
//
//     _list->show(int(battles.size()), [=, this](int i) { return row(battles[std::size_t(i)]); });
class ScrollList : public ScrollArea {
public:
    using MakeRow = std::function<std::shared_ptr<Container>(int index)>;
    using ScrollArea::ScrollArea;
    void show(int rows, MakeRow make);
    void refresh() { show(_count, _make); }  // creates the same rows again

private:
    void seen(double from, double to) override;

    MakeRow _make;
    int _count = 0;
    std::map<int, std::shared_ptr<Container>> _rows;  // by index; only those near the window
};
