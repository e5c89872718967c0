#pragma once
#include "platform/Interactive.h"

struct KeptQuads;
class Shape;

// Holds other objects, its children. The last child lies on top.
class Container : public Interactive {
public:
    Container();
    ~Container() override;

    // Adds the child on top, and removes it from its old parent if it has one. Returns the child:
    //     _title = addChild(make<Label>(…), 14, 8);
    template <class T>
    std::shared_ptr<T> addChild(std::shared_ptr<T> child) {
        insert(child, numChildren());
        return child;
    }
    template <class T>
    std::shared_ptr<T> addChild(std::shared_ptr<T> child, double x, double y) {
        static_cast<DisplayObject&>(*child).move(x, y);
        return addChild(std::move(child));
    }
    template <class T>
    std::shared_ptr<T> addChildAt(std::shared_ptr<T> child, int index) {
        insert(child, index);
        return child;
    }
    // Does nothing for null or another container's child.
    void removeChild(const std::shared_ptr<DisplayObject>& child);
    void removeChildAt(int index);
    void removeChildren();

    const std::vector<std::shared_ptr<DisplayObject>>& children() const { return _children; }
    int numChildren() const { return int(_children.size()); }
    std::shared_ptr<DisplayObject> childAt(int index) const;  // null outside the list
    int childIndex(const DisplayObject& child) const;         // -1 if it is no child of this container
    void setChildIndex(const DisplayObject& child, int index);
    bool contains(const DisplayObject& object) const;  // at any depth; also true for the container itself

    // The container's own shape, which is drawn beneath all children:
    //     drawing().fill(0x07111D, 0.8).rectangle(0, 0, 300, 200);
    Shape& drawing();

    bool mouseChildren = true;  // if false, the container takes the pointer for all its children
    double heldUntil = 0;       // until this time (Clock::exact()), mouseChildren counts as false

    Rectangle extent() const override;

protected:
    friend class Stage;
    void paint(Painter& painter, const Matrix& matrix, const Paint& paint) override;
    bool coversOwn(Point own) const override;
    Rectangle ink(const Matrix& matrix) const override;
    Interactive* find(Point own) override;

private:
    static bool childCovers(const DisplayObject& child, Point own);
    void insert(const std::shared_ptr<DisplayObject>& child, int index);

    std::vector<std::shared_ptr<DisplayObject>> _children;
    std::shared_ptr<Shape> _drawing;
    std::unique_ptr<KeptQuads> _kept;
};
