/*
 * Keeps an object's place, colour, mask and scroll rectangle, and converts points between the
 * object and the stage. The matrix is what counts for drawing; scales and rotation are a second
 * form of it, derived when needed, and setting one of them rebuilds the matrix. Rarely used
 * properties live in Extras, created at the first change. Setters report what they changed, so
 * that it is drawn anew. Hit tests go from covers() through inWindow(), which applies scroll
 * rectangle and mask, to coversOwn().
 */
#include "platform/DisplayObject.h"

#include <numbers>

#include "platform/Container.h"
#include "platform/Painter.h"
#include "platform/Stage.h"

DisplayObject::DisplayObject() = default;

DisplayObject::~DisplayObject() {
    if (!_extras) return;
    // The mask points back to this object with a plain pointer, and _allMasked holds another; both
    // must go before the object does.
    setMask(nullptr);
    if (Renderer* renderer = Renderer::current()) renderer->release(_extras->picture);
}

void DisplayObject::updateTurn() const {
    const Matrix& m = _matrix;
    // A matrix can't tell which axis is mirrored, so the vertical scale always takes the sign. An
    // object mirrored horizontally (a = -1, d = 1) reads as scaleX 1, scaleY -1 and 180 degrees.
    double sign = m.determinant() < 0 ? -1 : 1;
    _turn = {std::hypot(m.a, m.b), std::hypot(m.c, m.d) * sign, std::atan2(m.b, m.a) * 180 / std::numbers::pi};
    _turnIsCurrent = true;
}

void DisplayObject::setTurn(const Turn& turn) {
    // Kept as given instead of being derived from the matrix: at a scale of 0, the matrix no
    // longer holds the rotation.
    _turn = turn;
    _turnIsCurrent = true;
    float c = 1;
    float s = 0;
    if (turn.degrees != 0) {
        float angle = float(turn.degrees * (std::numbers::pi / 180));
        c = std::cos(angle);
        s = std::sin(angle);
        // Quarter turns must be exact, so that texts and boxes can be aligned to whole pixels.
        if (std::abs(c) < 1e-6f) c = 0;
        if (std::abs(s) < 1e-6f) s = 0;
    }
    _matrix.a = c * turn.scaleX;
    _matrix.b = s * turn.scaleX;
    _matrix.c = -s * turn.scaleY;
    _matrix.d = c * turn.scaleY;
    changedOutside();
}

void DisplayObject::setScaleX(double scale) {
    setTurn({scale, scaleY(), rotation()});
}

void DisplayObject::setScaleY(double scale) {
    setTurn({scaleX(), scale, rotation()});
}

void DisplayObject::setRotation(double degrees) {
    setTurn({scaleX(), scaleY(), degrees});
}

double DisplayObject::width() const {
    return outline().width;
}

double DisplayObject::height() const {
    return outline().height;
}

// After a quarter turn, the width depends on the vertical scale. Mirrored objects stay mirrored.
void DisplayObject::setWidth(double width) {
    // The remainder lies between -90 and 90, so 90 and 270 degrees choose the vertical scale, 0
    // and 180 the horizontal one.
    scaleTo(width, std::abs(std::remainder(rotation(), 180)) > 45);
}

void DisplayObject::setHeight(double height) {
    scaleTo(height, std::abs(std::remainder(rotation(), 180)) <= 45);
}

void DisplayObject::scaleTo(double size, bool vertically) {
    Rectangle own = _extras && _extras->scroll ? *_extras->scroll : extent();
    double unscaled = vertically ? own.height : own.width;
    // An empty object has no scale that would give it a size, so it keeps its own.
    if (unscaled <= 0) return;
    // With an unscaled width of 200, setWidth(50) gives a scale of 0.25, or -0.25 if the object
    // was mirrored.
    if (vertically)
        setScaleY(std::copysign(size / unscaled, scaleY()));
    else
        setScaleX(std::copysign(size / unscaled, scaleX()));
}

Rectangle DisplayObject::outline() const {
    // Starts at 0, 0 because inner() moves the scroll rectangle's corner to the object's origin.
    if (_extras && _extras->scroll) return _matrix * Rectangle{0, 0, _extras->scroll->width, _extras->scroll->height};
    return _matrix * extent();
}

Rectangle DisplayObject::bounds(const DisplayObject* space) const {
    if (!space) return outline();
    // toStage() already contains the shift by the scroll rectangle, so the rectangle is used with
    // its real corner here, unlike in outline().
    Matrix place = space->toStage().inverse() * toStage();
    return place * (_extras && _extras->scroll ? *_extras->scroll : extent());
}

void DisplayObject::setVisible(bool visible) {
    if (_visible == visible) return;
    _visible = visible;
    changedOutside();
}

void DisplayObject::setAlpha(double alpha) {
    if (_alpha == alpha) return;
    _alpha = alpha;
    changedColor();
}

void DisplayObject::setTint(std::uint32_t color) {
    // Replaces the whole paint, including the offsets of a colour transform. changedColor() then
    // restores opacity and blending from their own fields.
    _paint = Paint::of(color);
    changedColor();
}

std::uint32_t DisplayObject::tint() const {
    Paint opaque = _paint;
    opaque.alpha = 1;
    std::uint32_t factor = opaque.factor();
    // Swaps the outer bytes, as factor() has red in the lowest one: 0x332211 becomes 0x112233.
    return (factor & 255) << 16 | (factor & 0xff00) | (factor >> 16 & 255);
}

void DisplayObject::setColorTransform(double factor, std::uint32_t offset) {
    Paint add = Paint::of(offset);
    _paint.red = _paint.green = _paint.blue = float(factor);
    _paint.redOffset = add.red;
    _paint.greenOffset = add.green;
    _paint.blueOffset = add.blue;
    changedColor();
}

void DisplayObject::setBlendMode(BlendMode mode) {
    _blendMode = mode;
    changedColor();
}

void DisplayObject::changedColor() {
    // Only the paint is clamped; _alpha keeps the value that was set. BlendMode::NONE ignores the
    // opacity.
    _paint.alpha = _blendMode == BlendMode::NONE ? 1 : float(std::clamp(_alpha, 0.0, 1.0));
    _paint.additive = _blendMode == BlendMode::ADD;
    _plain = _paint == Paint();
    changedOutside();
}

DisplayObject::Extras& DisplayObject::extras() {
    // Callers get a reference to write to, so the change is reported here in advance. Setters
    // compare with the present value first; otherwise, setting a default would create Extras and
    // redraw for nothing.
    if (!_extras) _extras = std::make_unique<Extras>();
    changed();
    changedOutside();
    return *_extras;
}

const std::vector<Filter>& DisplayObject::filters() const {
    static const std::vector<Filter> none;
    return _extras ? _extras->filters : none;
}

void DisplayObject::setFilters(std::vector<Filter> filters) {
    if (filters != this->filters()) extras().filters = std::move(filters);
}

bool DisplayObject::paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                                  const std::vector<Filter>& filters) {
    // Filters that only multiply the colours can be passed on as Paint.
    Paint all = paint;
    for (const Filter& filter : filters) {
        std::uint32_t color = filter.apply(0xFFFFFF);
        // A filter qualifies only if it equals the tint rebuilt from what it makes of white. A
        // matrix that turns colours to grey leaves white as it is but differs from a white tint,
        // so the method returns false. Nothing has been drawn by then, and the caller has to apply
        // the filters itself.
        if (filter.kind != Filter::MATRIX || filter != Filter::tint(color)) return false;
        all = all * Paint::of(color);
    }
    this->paint(painter, matrix, all);
    return true;
}

const std::shared_ptr<DisplayObject>& DisplayObject::mask() const {
    static const std::shared_ptr<DisplayObject> none;
    return _extras ? _extras->mask : none;
}

void DisplayObject::setMask(std::shared_ptr<DisplayObject> mask) {
    if (mask == this->mask()) return;
    Extras& extras = this->extras();
    // A mask serves one object at a time, so its former user lets go of it. The parameter keeps
    // the mask alive meanwhile.
    if (mask && mask->_masked) mask->_masked->setMask(nullptr);
    auto link = [&](DisplayObject* masked) {
        if (!extras.mask) return;
        extras.mask->_masked = masked;
        extras.mask->changedOutside();  // its parent draws it only while it is no mask
    };
    // Frees the old mask while extras.mask still refers to it. The second call, after the move,
    // links the new one.
    link(nullptr);
    extras.mask = std::move(mask);
    link(this);
    // Removed first, so that changing from one mask to another doesn't list the object twice.
    std::erase(_allMasked, this);
    if (extras.mask) _allMasked.push_back(this);
}

void DisplayObject::setScrollRect(const std::optional<Rectangle>& part) {
    if (part != scrollRect()) extras().scroll = part;
}

std::optional<Rectangle> DisplayObject::scrollRect() const {
    return _extras ? _extras->scroll : std::nullopt;
}

void DisplayObject::setCached(bool cached) {
    if (cached != (_extras && _extras->cached)) extras().cached = cached;
}

Container* DisplayObject::parent() const {
    return static_cast<Container*>(_parent);
}

void DisplayObject::removeFromParent() {
    if (_parent) parent()->removeChild(shared(*this));
}

bool DisplayObject::onDisplay() const {
    const DisplayObject* top = this;
    while (top->_parent) top = top->_parent;
    return top == &stage() || top == stage().ground().get();
}

Matrix DisplayObject::inner() const {
    if (!_extras || !_extras->scroll) return _matrix;
    // The shift applies before the object's own matrix: the point at the scroll rectangle's corner
    // lands on the object's position.
    return _matrix * Matrix{1, 0, 0, 1, -_extras->scroll->x, -_extras->scroll->y};
}

Matrix DisplayObject::toStage() const {
    return toAncestor(nullptr);
}

Matrix DisplayObject::toAncestor(const DisplayObject* ancestor) const {
    Matrix matrix;
    // Each parent is multiplied from the left, as its matrix applies after the child's. The
    // ancestor's own matrix is left out; with null, the topmost object's is included.
    for (const DisplayObject* object = this; object && object != ancestor; object = object->_parent)
        matrix = object->inner() * matrix;
    return matrix;
}

Point DisplayObject::toGlobal(Point own) const {
    return toStage() * own;
}

Point DisplayObject::toLocal(Point global) const {
    return toStage().inverse() * global;
}

// The result leads from the mask's coordinates to this object's.
Matrix DisplayObject::maskPlace() const {
    const DisplayObject& mask = *_extras->mask;
    // A mask without a parent counts as the object's sibling.
    if (!mask._parent) return inner().inverse() * mask.inner();
    // Go up only to the nearest common ancestor: if that moves, the result stays exactly the same, without rounding
    // errors.
    const DisplayObject* common = this;
    auto holdsMask = [&](const DisplayObject* object) {
        const DisplayObject* at = &mask;
        while (at && at != object) at = at->_parent;
        return at;
    };
    while (common && !holdsMask(common)) common = common->_parent;
    // If the two share no ancestor, common is null and both paths run to their topmost objects,
    // which then count as the same space.
    return toAncestor(common).inverse() * mask.toAncestor(common);
}

bool DisplayObject::inWindow(Point own) const {
    if (!_extras) return true;
    if (_extras->scroll && !_extras->scroll->contains(own)) return false;
    // A busy object skips its mask, so a chain of masks that leads back to it ends here instead of
    // recursing forever.
    if (!_extras->mask || _extras->busy) return true;
    Extras::Work work(*_extras);
    return _extras->mask->coversOwn(maskPlace().inverse() * own);
}

bool DisplayObject::covers(Point global) const {
    Point own = toLocal(global);
    return inWindow(own) && coversOwn(own);
}
