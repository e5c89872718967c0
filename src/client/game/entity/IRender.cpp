/*
 * Implements hit tests, transforms, glows and tints on whatever object display() returns, so that
 * subclasses share them. The glows use the display object's filter list as a stack.
 */
#include "game/entity/IRender.h"

#include <algorithm>

#include "platform/Container.h"
#include "platform/Image.h"

static bool shows(const DisplayObject& object, Point place) {
    // A matrix with determinant 0, as for an object scaled to nothing, has no inverse and covers
    // no area.
    if (!object.visible() || object.alpha() == 0 || object.matrix().determinant() == 0) return false;
    const Point own = object.matrix().inverse() * place;
    if (auto* image = dynamic_cast<const Image*>(&object)) return image->shows(own);
    auto* parts = dynamic_cast<const Container*>(&object);
    // The place is now in the container's own coordinates, which each child converts further with
    // its own matrix.
    return parts && std::ranges::any_of(parts->children(), [own](auto& part) { return shows(*part, own); });
}

bool IRender::shows(Point place) {
    return ::shows(display(), place);
}

// Rotates and scales about the point of the picture that lies at the entity's position.
void IRender::applyTransform(double rotation, double scaleX, double scaleY, bool scaleFirst, double offsetX,
                             double offsetY) {
    // The steps apply in the order written: the pivot goes to the origin, is turned and scaled
    // there, and goes back. Scaling before the rotation stretches along the picture's own axes,
    // scaling after it along those of the parent.
    Matrix matrix;
    matrix.translate(-offsetX, -offsetY);
    if (scaleFirst) matrix.scale(scaleX, scaleY);
    matrix.rotate(rotation);
    if (!scaleFirst) matrix.scale(scaleX, scaleY);
    display().setMatrix(matrix.translate(display().x() + offsetX, display().y() + offsetY));
}

void IRender::addGlow(std::uint32_t color, double strength, double blur, double resolution) {
    auto filters = display().filters();
    // With the default blur and resolution the glow's size is 6 * 1 / 0.5 = 12.
    filters.push_back(Filter::glow(color, 1, 6 * blur / resolution, strength));
    display().setFilters(std::move(filters));
}

void IRender::removeGlow() {
    auto filters = display().filters();
    if (filters.empty()) return;
    // Takes the last filter whatever it is, so glows must be removed in the reverse order of
    // adding.
    filters.pop_back();
    display().setFilters(std::move(filters));
}

void IRender::setColor(std::uint32_t color) {
    display().setTint(color);
}
