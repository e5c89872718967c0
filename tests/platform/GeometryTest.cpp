/*
 * Tests the geometry of display objects without a window: matrices, rectangles, and the sizes that
 * containers, shapes and images report. An object's extent() is measured in its own coordinates,
 * while bounds() includes its position, scale and rotation. Setting a width works backwards from
 * the extent to the scale, so many checks change one of these and read the other.
 */
#include <doctest/doctest.h>

#include <numbers>

#include "platform/Container.h"
#include "platform/Image.h"
#include "platform/Shape.h"
#include "platform/TextField.h"

namespace {

// Allows for rounding, which turned or scaled bounds can't avoid.
bool near(const Rectangle& one, const Rectangle& other) {
    return std::abs(one.x - other.x) < 1e-4 && std::abs(one.y - other.y) < 1e-4 &&
           std::abs(one.width - other.width) < 1e-4 && std::abs(one.height - other.height) < 1e-4;
}

std::shared_ptr<Shape> box(double x, double y, double width, double height) {
    auto shape = make<Shape>();
    shape->fill(0).rectangle(x, y, width, height);
    return shape;
}

}  // namespace

TEST_CASE("matrix: operations apply in the order of their calls, and inverse() undoes them") {
    // Scales and turns a picture about its centre, and moves it to its place.
    Matrix matrix = Matrix().translate(-8, -4).scale(2, 1).rotate(std::numbers::pi / 2).translate(100, 50);
    // The corner goes to (8, 0), then (16, 0) by the scale, (0, 16) by the quarter turn, and at
    // last (100, 66).
    Point corner = matrix * Point{16, 4};
    CHECK(corner.x == doctest::Approx(100));
    CHECK(corner.y == doctest::Approx(66));
    Point back = matrix.inverse() * corner;
    CHECK(back.x == doctest::Approx(16));
    CHECK(back.y == doctest::Approx(4));
    // This matrix presses x to 0 and has no inverse. The result must lie in no rectangle, however
    // large, so that nothing flattened can be hit.
    CHECK_FALSE(Rectangle{-1e9, -1e9, 2e9, 2e9}.contains(Matrix{0, 0, 0, 1, 0, 0}.inverse() * Point{0, 0}));
}

TEST_CASE("rectangle: its right and bottom edges don't belong to it") {
    Rectangle cell{10, 10, 5, 5};
    CHECK(cell.contains({10, 10}));
    // The cell covers x from 10 up to, but not including, 15; a neighbour that begins at 15
    // therefore doesn't overlap it.
    CHECK_FALSE(cell.contains({15, 12}));
    CHECK_FALSE(cell.intersects({15, 10, 5, 5}));
    CHECK(cell.intersects({14.9, 10, 5, 5}));
    CHECK(cell.united({}) == cell);
}

TEST_CASE("container: its size includes all children, also hidden ones") {
    auto container = make<Container>();
    CHECK(container->width() == 0);
    container->addChild(box(0, 0, 30, 10), 5, 5);
    auto hidden = container->addChild(make<TextField>(100, 20), 0, 40);
    hidden->setVisible(false);
    // The box reaches from (5, 5) to (35, 15) and the hidden field from (0, 40) to (100, 60).
    CHECK(near(container->extent(), {0, 5, 100, 55}));

    SUBCASE("setting the scale changes the size, and the reverse") {
        container->setScale(0);
        CHECK(container->width() == 0);
        // The scale comes from the unscaled width, 50 / 100, so even a container with scale 0 gets
        // its size back.
        container->setWidth(50);
        CHECK(container->scaleX() == doctest::Approx(0.5));
        CHECK(container->width() == doctest::Approx(50));
        container->setScaleX(-2);
        CHECK(near(container->bounds(), {-200, 0, 200, 0}));
        // A new width keeps the mirroring: the scale becomes -1, not 1.
        container->setWidth(100);
        CHECK(container->scaleX() == doctest::Approx(-1));
    }
    SUBCASE("with a scroll rectangle, only its size counts") {
        container->setScrollRect(Rectangle{10, 20, 40, 30});
        container->move(3, 4);
        CHECK(near(container->bounds(), {3, 4, 40, 30}));
        // Measured in the container's own coordinates, the scroll rectangle has no effect. On the
        // way to the global ones it does: (0, 40) - (10, 20) + (3, 4) = (-7, 24).
        CHECK(near(hidden->bounds(container.get()), {0, 40, 100, 20}));
        CHECK(hidden->toGlobal({0, 0}) == Point{-7, 24});
        auto outer = make<Container>();
        outer->addChild(container);
        CHECK(near(outer->extent(), {3, 4, 40, 30}));
    }
    SUBCASE("a quarter turn exchanges width and height") {
        container->setRotation(90);
        CHECK(near(container->bounds(), {-60, 0, 55, 100}));
        // After the turn the width comes from the contents' height of 55. It is doubled, and the
        // height of 100 stays.
        container->setWidth(110);
        CHECK(container->width() == doctest::Approx(110));
        CHECK(container->height() == doctest::Approx(100));
    }
}

TEST_CASE("display object: an assigned matrix sets position, scale and rotation") {
    auto shape = box(0, 0, 10, 10);
    shape->setMatrix(Matrix().scale(2, -3).rotate(std::numbers::pi / 6).translate(7, 8));
    CHECK(shape->x() == 7);
    CHECK(shape->scaleX() == doctest::Approx(2));
    CHECK(shape->scaleY() == doctest::Approx(-3));
    CHECK(shape->rotation() == doctest::Approx(30));
    Matrix before = shape->matrix();
    // Setting the rotation to its present value must not lose the mirrored y axis.
    shape->setRotation(shape->rotation());
    CHECK(shape->matrix().c == doctest::Approx(before.c));
}

TEST_CASE("container: adding a child again moves it, and adding an ancestor fails") {
    auto one = make<Container>();
    auto other = make<Container>();
    auto child = one->addChild(make<Container>());
    one->addChild(make<Container>());
    // The child leaves its old place first, so it ends up at index 1 of 2, not at index 2 of 3.
    one->addChild(child);
    CHECK(one->childIndex(*child) == 1);
    CHECK(one->numChildren() == 2);
    // An index beyond the end is accepted.
    other->addChildAt(child, 5);
    CHECK(child->parent() == other.get());
    CHECK(one->numChildren() == 1);
    // `other` is the child's parent, and adding it would close a circle.
    CHECK_THROWS(child->addChild(other));
    CHECK(other->contains(*child));
    one->removeChild(child);  // it is the other container's child
    CHECK(child->parent() == other.get());
    // The container ends here while its child lives on, so the child must forget its parent.
    other = nullptr;
    CHECK(child->parent() == nullptr);
}

TEST_CASE("shape: its extent includes lines and curves, but no control points") {
    auto shape = make<Shape>();
    shape->fill(0xFF0000).circle(0, 0, 50).circle(0, 0, 30);
    CHECK(near(shape->extent(), {-50, -50, 100, 100}));
    shape->clear();
    shape->fill(0).moveTo(0, 0).curveTo(50, 100, 100, 0);  // the curve reaches half the height of its control point
    CHECK(near(shape->extent(), {0, 0, 100, 50}));
    shape->clear();
    // Half of the line's width of 4 lies on each side, which adds 2 in every direction.
    shape->line(4, 0).moveTo(10, 10).lineTo(30, 10);
    CHECK(near(shape->extent(), {8, 8, 24, 4}));

    // A triangle that begins at the origin.
    shape->clear().fill(0x123456).polygon({{0, 0}, {50, 0}, {50, 40}});
    CHECK(shape->extent() == Rectangle{0, 0, 50, 40});
}

TEST_CASE("image: a frame has the size of its trim, or is stretched to the image's present size") {
    auto sheet = make<Texture>(make<Bitmap>(64, 64));
    // The picture has 30 by 40 pixels, but its trim says that it belongs into a frame of 40 by 50.
    auto image = make<Image>(make<Texture>(*sheet, Rectangle{0, 0, 30, 40}, Rectangle{-3, -5, 40, 50}));
    CHECK(image->width() == 40);
    // With false the image keeps its 40 pixels and stretches the new texture.
    image->setTexture(sheet, false);
    CHECK(image->width() == 40);
    image->setTexture(sheet);
    CHECK(image->width() == 64);
    image->setGrid(Rectangle{10, 10, 4, 4});
    // The width grows to 100, but the height stays at the texture's 64 although 20 is asked for.
    image->setGridSize(100, 20);
    CHECK(image->width() == 100);
    CHECK(image->height() == 64);
    image->setBitmap(make<Bitmap>(20, 20));
    CHECK(image->width() == 100);
    // The grid reaches to 10 + 4 = 14, beyond the bitmap's 12 pixels.
    image->setBitmap(make<Bitmap>(12, 12));  // the grid doesn't fit this bitmap
    CHECK(image->width() == 12);
}
