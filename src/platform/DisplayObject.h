#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Object.h"
#include "platform/Filter.h"
#include "platform/Geometry.h"
#include "platform/Paint.h"

class Container;
class Interactive;
class Painter;
class Input;

enum class BlendMode { NORMAL, ADD, NONE };  // NONE covers what is beneath

// Whatever can be shown. Places are in the parent's coordinates, y down, with fractions; angles in degrees, clockwise.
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

    double scaleX() const { return turn().scaleX; }
    double scaleY() const { return turn().scaleY; }
    virtual void setScaleX(double scale);  // a negative one mirrors
    virtual void setScaleY(double scale);
    void setScale(double scale) {
        setScaleX(scale);
        setScaleY(scale);
    }
    double rotation() const { return turn().degrees; }
    void setRotation(double degrees);

    // An assigned matrix becomes place, scale and rotation.
    const Matrix& matrix() const { return _matrix; }
    void setMatrix(const Matrix& matrix) {
        _matrix = matrix;
        _turnIsCurrent = false;
        changedOutside();
    }

    // As the parent sees it, invisible children and whole text boxes included. Setting it scales the object.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);
    // The same as a rectangle in another object's coordinates; without one in the parent's.
    Rectangle bounds(const DisplayObject* space = nullptr) const;
    // In its own coordinates, before its scale.
    virtual Rectangle extent() const = 0;

    bool visible() const { return _visible; }
    void setVisible(bool visible);
    double alpha() const { return _alpha; }  // above 1 it is kept, and drawn opaque
    void setAlpha(double alpha);

    // Multiplies the colours of the object and all that is in it; 0xFFFFFF leaves them as they are.
    void setTint(std::uint32_t color);
    std::uint32_t tint() const;
    // Multiplies all channels alike and adds a colour: icon->setColorTransform(0.025, 0xC96BFF) paints it all violet.
    void setColorTransform(double factor, std::uint32_t offset);
    BlendMode blendMode() const { return _blendMode; }
    void setBlendMode(BlendMode mode);

    const std::vector<Filter>& filters() const;
    void setFilters(std::vector<Filter> filters);

    // Only what lies under opaque pixels of the mask is seen. A mask itself is not drawn; it may have a parent or none.
    void setMask(std::shared_ptr<DisplayObject> mask);
    const std::shared_ptr<DisplayObject>& mask() const;

    // A window on the object: it shows this part alone, at the object's place, and takes its size.
    void setScrollRect(const std::optional<Rectangle>& part);
    std::optional<Rectangle> scrollRect() const;

    // Drawn once as a whole picture and kept: it fades as one, and costs next to nothing while it rests.
    void setCached(bool cached);

    Container* parent() const;
    void removeFromParent();
    bool onDisplay() const;  // its topmost ancestor is the stage

    Point toGlobal(Point own) const;
    Point toLocal(Point global) const;
    // Does its picture cover that point of the stage? Fills of alpha 0 count, holes do not, and visibility is ignored.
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
    // With filters, if it can do without being drawn apart.
    virtual bool paintFiltered(Painter& painter, const Matrix& matrix, const Paint& paint,
                               const std::vector<Filter>& filters);
    virtual bool coversOwn(Point own) const { return extent().contains(own); }
    virtual Interactive* interactive() { return nullptr; }
    virtual Rectangle ink(const Matrix& matrix) const { return matrix * extent(); }  // all that can be drawn

    void changed() {  // its picture
        for (DisplayObject* object = this; object && object->_stamp != _frame; object = object->_parent) {
            object->_stamp = _frame;
            if (object->_masked) [[unlikely]]
                object->_masked->changed();
        }
    }
    void changedOutside() {  // only its place or colour in its parent
        if (_parent) _parent->changed();
        if (_masked) [[unlikely]]
            _masked->changed();
    }
    Extras& extras();
    Rectangle outline() const;  // in the parent's coordinates, cut by the scroll rectangle
    Matrix inner() const;       // from what is in it to the parent
    Matrix toStage() const;     // from what is in it to the stage
    Matrix toAncestor(const DisplayObject* ancestor) const;
    Matrix maskPlace() const;        // from what is in the mask to what is in it
    bool inWindow(Point own) const;  // not cut away by scroll rectangle or mask

    static inline unsigned _frame = 1;  // the next one to be drawn
    static inline std::vector<DisplayObject*> _allMasked;

    DisplayObject* _parent = nullptr;
    unsigned _stamp = 0;  // before which frame something in it changed last
    bool _visible = true;
    bool _plain = true;  // hands down the colour that it gets
    BlendMode _blendMode = BlendMode::NORMAL;
    DisplayObject* _masked = nullptr;  // what it is the mask of
    Matrix _matrix;
    Paint _paint;
    std::unique_ptr<Extras> _extras;  // only few objects have filters, masks and the like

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
    mutable bool _turnIsCurrent = true;  // the turn is that of the matrix
    double _alpha = 1;
};
