#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "base/Object.h"
#include "platform/Filter.h"
#include "platform/Paint.h"

class Container;
class Interactive;
class Painter;
class Input;

enum class BlendMode { NORMAL, ADD, NONE };  // ADD adds the colours to those beneath; NONE ignores the object's alpha

// The base of everything that can be shown. Positions are in the parent's coordinates: units, with fractions, y
// downwards. Angles are in degrees, clockwise.
class DisplayObject : public Object {
public:
    DisplayObject();
    ~DisplayObject() override;

    double x() const { return _matrix.tx; }
    double y() const { return _matrix.ty; }
    void setX(double x) { move(x, _matrix.ty); }
    void setY(double y) { move(_matrix.tx, y); }
    void move(double x, double y) {
        _matrix.tx = x;
        _matrix.ty = y;
        changedOutside();
    }
    void move(Point to) { move(to.x, to.y); }

    double scaleX() const { return turn().scaleX; }
    double scaleY() const { return turn().scaleY; }
    virtual void setScaleX(double scale);  // a negative scale mirrors the object
    virtual void setScaleY(double scale);
    void setScale(double scale) {
        setScaleX(scale);
        setScaleY(scale);
    }
    double rotation() const { return turn().degrees; }
    void setRotation(double degrees);

    // Position, scale and rotation in one.
    const Matrix& matrix() const { return _matrix; }
    void setMatrix(const Matrix& matrix) {
        _matrix = matrix;
        _turnIsCurrent = false;
        changedOutside();
    }

    // The size in the parent's coordinates, which includes invisible children and whole text boxes. Setting it scales
    // the object; only a TextField changes its box instead.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);
    // The object's area as a rectangle in the coordinates of `space`; null: in the parent's.
    Rectangle bounds(const DisplayObject* space = nullptr) const;
    // The content's area in the object's own coordinates.
    virtual Rectangle extent() const = 0;

    bool visible() const { return _visible; }
    void setVisible(bool visible);
    double alpha() const { return _alpha; }  // from 0 to 1; other values are stored, but drawn as the nearest of these
    void setAlpha(double alpha);

    // Multiplies the colours of the object and its children; 0xFFFFFF leaves them as they are. Replaces the colour
    // transform.
    void setTint(std::uint32_t color);
    std::uint32_t tint() const;
    // Multiplies red, green and blue by the same factor and adds a colour. Replaces the tint. This paints an icon
    // violet:
    //     icon->setColorTransform(0.025, 0xC96BFF);
    void setColorTransform(double factor, std::uint32_t offset);
    BlendMode blendMode() const { return _blendMode; }
    void setBlendMode(BlendMode mode);

    const std::vector<Filter>& filters() const;
    void setFilters(std::vector<Filter> filters);

    // Multiplies the object's alpha by that of the mask, and hides the object outside the mask. The mask itself isn't
    // drawn. A mask without a parent is placed in the coordinates of the object's parent. Null: no mask.
    void setMask(std::shared_ptr<DisplayObject> mask);
    const std::shared_ptr<DisplayObject>& mask() const;

    // Shows only this part of the object's content, with the part's upper left corner at the object's position. The
    // object's size is then that of the part. std::nullopt shows everything again.
    void setScrollRect(const std::optional<Rectangle>& part);
    std::optional<Rectangle> scrollRect() const;

    // A cached object is drawn into a picture, which is reused until something in the object changes. So its children
    // fade as a whole, and drawing it costs next to nothing while it rests.
    void setCached(bool cached);

    Container* parent() const;
    void removeFromParent();
    bool onDisplay() const;  // its topmost ancestor is the stage

    Point toGlobal(Point own) const;
    Point toLocal(Point global) const;
    // Whether the object covers that point of the stage. Fills of alpha 0 count; holes, invisible children and parts
    // that the mask or the scroll rectangle cuts off don't. The object's own visibility is ignored.
    bool covers(Point global) const;

    std::string name;

protected:
    friend class Container;
    friend class Painter;
    friend class Input;
    friend class Interactive;
    friend class Stage;
    friend class Window;
    struct Extras;

    virtual void paint(Painter& painter, const Matrix& matrix, const Paint& paint) = 0;
    // Draws the object with filters directly. False if it can't: it is then drawn into a picture, which is filtered.
    virtual bool paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                               const std::vector<Filter>& filters);
    virtual bool coversOwn(Point own) const { return extent().contains(own); }
    virtual Interactive* interactive() { return nullptr; }
    // The area in which paint() may draw.
    virtual Rectangle ink(const Matrix& matrix) const { return matrix * extent(); }

    void changed() {  // the object's picture has changed, and so have those of its parents
        for (DisplayObject* object = this; object && object->_stamp != _frame; object = object->_parent) {
            object->_stamp = _frame;
            if (object->_masked) [[unlikely]]
                object->_masked->changed();
        }
    }
    void changedOutside() {  // only the object's position or colour in its parent has changed
        if (_parent) _parent->changed();
        if (_masked) [[unlikely]]
            _masked->changed();
    }
    Extras& extras();
    // The object's area in the parent's coordinates; with a scroll rectangle, that part alone.
    Rectangle outline() const;
    Matrix inner() const;    // maps the object's own coordinates to the parent's
    Matrix toStage() const;  // maps the object's own coordinates to the stage's
    Matrix toAncestor(const DisplayObject* ancestor) const;
    Matrix maskPlace() const;        // maps the mask's own coordinates to the object's
    bool inWindow(Point own) const;  // not cut off by scroll rectangle or mask

    static inline unsigned _frame = 1;  // number of the frame that is drawn next
    static inline std::vector<DisplayObject*> _allMasked;

    DisplayObject* _parent = nullptr;
    unsigned _stamp = 0;  // value of _frame when something in the object last changed
    bool _visible = true;
    bool _plain = true;  // _paint changes nothing: children get the parent's colours
    BlendMode _blendMode = BlendMode::NORMAL;
    DisplayObject* _masked = nullptr;  // the object that this one masks; null if it is no mask
    Matrix _matrix;
    Paint _paint;
    std::unique_ptr<Extras> _extras;  // filters, mask and the like, which only few objects have

private:
    struct Turn {
        double scaleX = 1;
        double scaleY = 1;
        double degrees = 0;
    };
    const Turn& turn() const {
        if (!_turnIsCurrent) updateTurn();
        return _turn;
    }
    void updateTurn() const;
    void setTurn(const Turn& turn);
    void changedColor();
    void scaleTo(double size, bool vertically);

    mutable Turn _turn;
    mutable bool _turnIsCurrent = true;  // whether _turn matches _matrix
    double _alpha = 1;
};
