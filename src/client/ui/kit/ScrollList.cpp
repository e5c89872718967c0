#include "ui/kit/ScrollList.h"

#include <algorithm>
#include <cmath>

#include "pavrel/ViewController.h"
#include "platform/Shape.h"
#include "platform/Stage.h"
#include "ui/fte/FTEOverlayView.h"
#include "ui/kit/UIFactory.h"

namespace {

// Whether the tutorial points at an object: lists must not scroll then.
bool isPointedAt() {
    return ViewController::instance().getView<FTEOverlayView>() != nullptr;
}

}  // namespace

ScrollArea::ScrollArea(const Rectangle& box, double step) : _step(step), _box(box) {
    constexpr double WIDTH = 7, BESIDE = 8;
    move(box.x, box.y);
    // an invisible area, so that the wheel works between rows, too
    drawing().fill(0, 0).rectangle(0, 0, box.width, box.height);
    // The scroll bar is narrow, so it also takes grips that miss it on the right. A hit area doesn't enlarge the list.
    auto reach = make<Shape>();
    reach->fill(0, 0).rectangle(0, 0, box.width + BESIDE, box.height);
    setHitArea(reach);
    _bar = addChild(UIFactory::getPanel(PanelEnum::SCROLL_BAR, {box.width - WIDTH, 0, WIDTH, 16}));
    _bar->setVisible(false);
    mouseWheel.add(on<&ScrollArea::wheel>(this));
    mouseDown.add(on<&ScrollArea::grab>(this));
}

void ScrollArea::setHeight(double height) {
    _height = height;
    _bar->setVisible(scrolls());
    if (_bar->visible()) _bar->setGridSize(0, std::max(17.0, _box.height * _box.height / height));
    scrollTo(_at);
}

void ScrollArea::scrollTo(double y) {
    double most = std::max(0.0, _height - _box.height);
    _at = std::clamp(std::round(y), 0.0, most);
    _content->setScrollRect(Rectangle{0, _at, _box.width - 12, _box.height});
    if (most > 0) _bar->setY((_box.height - _bar->height()) * _at / most);
    seen(_at, _at + _box.height);
}

void ScrollArea::wheel(MouseEvent& event) {
    if (!scrolls()) return;
    event.stop();
    if (!isPointedAt()) scrollTo(_at - event.delta / MouseEvent::NOTCH * _step);
}

void ScrollArea::grab(MouseEvent& event) {
    auto text = dynamic_cast<const TextField*>(event.target);
    // dragging marks text in a selectable field
    if (text && text->selectable() && text->parent() == _content.get()) return event.stop();
    double most = _height - _box.height;
    if (most <= 0 || isPointedAt()) return;
    _pressed = toLocal(event.global);
    bool bar = _pressed.x >= _box.width - 12;
    _perPixel = bar ? most / (_box.height - _bar->height()) : -1;
    _grabbedAt = _at - _pressed.y * _perPixel;
    stage().mouseMove.add(on<&ScrollArea::drag>(this));
    stage().mouseUp.add(on<&ScrollArea::drop>(this));
}

void ScrollArea::drag(MouseEvent& event) {
    constexpr double SLACK = 5;
    double y = toLocal(event.global).y;
    // the drag must not press a button in the list
    if (std::abs(y - _pressed.y) > SLACK) _content->mouseChildren = false;
    if (!_content->mouseChildren || _perPixel > 0) scrollTo(_grabbedAt + y * _perPixel);
}

void ScrollArea::drop() {
    _content->mouseChildren = true;
    stage().mouseMove.remove(on<&ScrollArea::drag>(this));
    stage().mouseUp.remove(on<&ScrollArea::drop>(this));
}

TextArea::TextArea(const Look& look, const Rectangle& box) : ScrollArea(box, 3 * look.size) {
    constexpr double ANY = 1e6, BAR = 14;
    _text = _content->label(look, {0, 0, box.width - BAR, ANY});
}

void TextArea::setPlain(const std::string& text) {
    _text->setPlain(text);
    setHeight(_text->textHeight() + 2 * TextField::GUTTER);
}

void ScrollList::show(int rows, MakeRow make) {
    _content->removeChildren();
    _rows.clear();
    _count = rows;
    _make = std::move(make);
    setHeight(rows * _step);
}

// Creates the visible rows. Rows less than a window's height away are kept, so that scrolling back finds them
// unchanged. The row that contains the focused text field is always kept.
void ScrollList::seen(double from, double to) {
    const int end = std::min(_count, int(to / _step) + 1), near = int((to - from) / _step) + 1;
    for (int i = int(from / _step); i < end; ++i)
        if (auto& row = _rows[i]; !row) {
            row = _content->addChild(_make(i), 0, i * _step);
            row->name = "Row" + std::to_string(i);
        }
    const auto line = stage().focus();
    std::erase_if(_rows, [&](auto& one) {
        const bool far = one.first < from / _step - near || one.first > end + near;
        if (!far || (line && one.second->contains(*line))) return false;
        one.second->removeFromParent();
        return true;
    });
}
