#pragma once
#include "platform/Interactive.h"

struct KeptQuads;
class Shape;

// Holds other objects; the last one lies on top.
class Container : public Interactive {
public:
    Container();
    ~Container() override;

    // An object that has a parent already moves: to the top, or to its new parent. Gives back what it is given:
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
    void removeChild(const std::shared_ptr<DisplayObject>& child);  // none, or another's child: nothing
    void removeChildAt(int index);
    void removeChildren();

    const std::vector<std::shared_ptr<DisplayObject>>& children() const { return _children; }
    int numChildren() const { return int(_children.size()); }
    std::shared_ptr<DisplayObject> childAt(int index) const;  // none outside the list
    int childIndex(const DisplayObject& child) const;         // -1: not here
    void setChildIndex(const DisplayObject& child, int index);
    void swapChildren(const DisplayObject& one, const DisplayObject& other);
    bool contains(const DisplayObject& object) const;  // at any depth, itself included

    // Drawn beneath all children: drawing().fill(0x07111D, 0.8).rectangle(0, 0, 300, 200);
    Shape& drawing();

    bool mouseChildren = true;  // else the pointer meets the container as a whole
    double heldUntil = 0;       // by the Clock: before, it does so, too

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
