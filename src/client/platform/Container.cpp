/*
 * Keeps an ordered list of children, the last one on top, and measures, searches and paints by
 * walking through it. The list owns the children, while each child points back with a bare
 * _parent, so both have to change together. Changes to the list end in changed(). An optional
 * drawing of the container's own lies beneath the children and isn't in the list, so each walk
 * handles it separately. Points are converted into a child's coordinates on the way down.
 */
#include "platform/Container.h"

#include <algorithm>
#include <utility>

#include "base/Clock.h"
#include "base/Error.h"
#include "platform/Painter.h"
#include "platform/Shape.h"

Container::Container() = default;

Container::~Container() {
    // Others may still hold a child, whose bare pointer would then lead to freed memory.
    for (auto& child : _children) child->_parent = nullptr;
}

void Container::insert(const std::shared_ptr<DisplayObject>& child, int index) {
    if (!child) throw Error(2007, "A child must not be none");
    // Walks from here up to the root. A circle of parents would make this loop and contains() run
    // for ever.
    for (DisplayObject* object = this; object; object = object->_parent)
        if (object == child.get()) throw Error(2150, "An object cannot be added to what is in it");
    if (child->_parent == this && index == numChildren()) --index;
    if (child->_parent) child->removeFromParent();
    child->_parent = this;
    // The children are counted only now, as the child may just have left this very list. An index
    // out of range means the nearest end.
    _children.insert(_children.begin() + std::clamp(index, 0, numChildren()), child);
    changed();

    // If this container is the child's hit area, the child has kept it alive until now. As the container now holds the
    // child, that would keep both alive for ever.
    Interactive* interactive = child->interactive();
    if (interactive && interactive->_ownHitArea.get() == this) interactive->_ownHitArea = nullptr;
}

void Container::removeChild(const std::shared_ptr<DisplayObject>& child) {
    if (child && child->_parent == this) removeChildAt(childIndex(*child));
}

void Container::removeChildAt(int index) {
    if (index < 0 || index >= numChildren()) return;
    auto at = _children.begin() + index;
    // This may be the last reference. It keeps the child alive until its parent is cleared and the
    // change is reported.
    std::shared_ptr<DisplayObject> child = std::move(*at);
    _children.erase(at);
    child->_parent = nullptr;
    changed();
}

// Takes the last child each time, so that no others have to move up.
void Container::removeChildren() {
    while (!_children.empty()) removeChildAt(numChildren() - 1);
}

std::shared_ptr<DisplayObject> Container::childAt(int index) const {
    if (index < 0 || index >= numChildren()) return nullptr;
    return _children[std::size_t(index)];
}

int Container::childIndex(const DisplayObject& child) const {
    auto found = std::ranges::find(_children, &child, &std::shared_ptr<DisplayObject>::get);
    return found == _children.end() ? -1 : int(found - _children.begin());
}

void Container::setChildIndex(const DisplayObject& child, int index) {
    int from = childIndex(child);
    if (from < 0) return;
    std::shared_ptr<DisplayObject> moved = _children[std::size_t(from)];
    _children.erase(_children.begin() + from);
    // The index counts without the moved child: in A, B, C, moving A to 1 gives B, A, C.
    _children.insert(_children.begin() + std::clamp(index, 0, numChildren()), std::move(moved));
    changed();
}

// Climbs from the object, so the cost depends on the depth and not on the number of children. A
// container contains itself.
bool Container::contains(const DisplayObject& object) const {
    const DisplayObject* at = &object;
    while (at && at != this) at = at->_parent;
    return at;
}

Shape& Container::drawing() {
    if (!_drawing) {
        _drawing = make<Shape>();
        // Set by hand, as the drawing doesn't pass through insert().
        _drawing->_parent = this;
    }
    return *_drawing;
}

Rectangle Container::extent() const {
    Rectangle all;
    if (_drawing) all = _drawing->outline();
    // Doesn't ask whether a child is visible, unlike ink().
    for (auto& child : _children) all = all.united(child->outline());
    return all;
}

Rectangle Container::ink(const Matrix& matrix) const {
    Rectangle all;
    auto add = [&](const DisplayObject& object) {
        if (!object._visible || object._masked) return;
        Matrix place = matrix * object._matrix;
        double margin = 0;
        if (object._extras) {
            // The mean scale of both directions: stretching by 2 and by 8 gives the square root of
            // 16, which is 4.
            double scale = std::sqrt(std::abs(place.determinant()));
            for (const Filter& filter : object._extras->filters) margin += filter.margin(scale);
        }
        if (object._extras && object._extras->scroll)
            all = all.united(matrix * object.outline());
        else
            all = all.united(object.ink(place).grown(margin));
    };
    if (_drawing) add(*_drawing);
    for (auto& child : _children) add(*child);
    return all;
}

bool Container::childCovers(const DisplayObject& child, Point own) {
    Point inside = child.inner().inverse() * own;
    return child.inWindow(inside) && child.coversOwn(inside);
}

bool Container::coversOwn(Point own) const {
    if (_drawing && childCovers(*_drawing, own)) return true;
    return std::ranges::any_of(_children, [own](auto& child) { return child->_visible && childCovers(*child, own); });
}

Interactive* Container::find(Point own) {
    // The container then answers as a whole, without asking its children.
    if (!mouseChildren || (heldUntil && Clock::exact() < heldUntil)) return Interactive::find(own);
    bool takesChildren = mouseEnabled && !_hasHitArea;  // images and shapes count as part of the container
    // Goes from the topmost child down to index 0; the test comes before the decrement, so the
    // unsigned index is never used below 0.
    for (std::size_t i = _children.size(); i--;) {
        DisplayObject& child = *_children[i];
        if (!child._visible || child._masked) continue;
        Point inside = child.inner().inverse() * own;
        if (!child.inWindow(inside)) continue;
        if (Interactive* interactive = child.interactive()) {
            // An interactive child that finds nothing doesn't block the search: what lies beneath
            // it is tried next.
            if (Interactive* found = interactive->find(inside)) return found;
        } else if (takesChildren && child.coversOwn(inside)) {
            return this;
        }
    }
    // With a hit area, images and shapes were skipped above, and the area decides once no
    // interactive child was found.
    if (_hasHitArea) return Interactive::find(own);
    return takesChildren && _drawing && childCovers(*_drawing, own) ? this : nullptr;
}

void Container::paint(Painter& painter, const Matrix& matrix, const Paint& paint) {
    // If nothing has changed for some frames, the quads are kept, and reused from then on.
    bool rests = _stamp + 2 < _frame;
    if (rests && _kept && painter.reuse(*_kept, _stamp, matrix, paint)) return;
    std::size_t from = painter.batch().count();
    // Put aside so that the flag tells only about what is drawn below. If that sets it, the quads
    // aren't kept. Both values are joined at the end, for the containers further out.
    bool again = std::exchange(painter.again, false);
    if (_drawing) painter.draw(*_drawing, matrix, paint);
    for (auto& child : _children) painter.draw(*child, matrix, paint);
    if (rests && !painter.again) {
        if (!_kept) _kept = std::make_unique<KeptQuads>();
        painter.keep(*_kept, from, matrix, paint);
    } else if (_kept) {
        _kept->quads = nullptr;  // the pictures may have moved on the graphics card
    }
    painter.again |= again;
}
