/*
 * Collects the quads of a tree of display objects in batches and has the renderer draw them, into
 * the window or into a picture in memory. A frame takes collect(), which fills a batch, and then
 * show(), which submits and removes it. Objects with a mask, filters or the cached flag may get a
 * picture of their own: drawApart() decides whether the last one still fits, redraw() makes a new
 * one on a nested batch, and the result is drawn as a single quad. The clip and the flags `sharp`
 * and `again` are shared, so these two set them aside meanwhile.
 */
#include "platform/Painter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Error.h"
#include "platform/Filtered.h"

namespace {

// Cuts a convex polygon along a line through the point `at`, and keeps the part on its inner side. Returns the number
// of corners.
template <class Corner, class Between>
int cutPolygon(const Corner* from, int count, Corner* to, Point at, Point along, Between between) {
    // Positive on the inner side. For a top edge that runs to the right, along (1, 0), a corner 5
    // below it gives 5. The edges of a clip must therefore run clockwise on the screen, where y
    // points down.
    auto side = [&](const Corner& corner) { return along.x * (corner.y - at.y) - along.y * (corner.x - at.x); };
    int kept = 0;
    for (int i = 0; i < count; ++i) {
        const Corner& one = from[i];
        const Corner& next = from[(i + 1) % count];
        double here = side(one);
        double there = side(next);
        if (here >= 0) to[kept++] = one;
        // The signs differ here, so the divisor can't be 0. With 3 on this side and -1 on the
        // other, the new corner lies 3/4 of the way to `next`. A corner exactly on the line was
        // kept above and needs no second one.
        if ((here > 0 && there < 0) || (here < 0 && there > 0)) to[kept++] = between(one, next, here / (here - there));
    }
    return kept;
}

constexpr int MOST_CORNERS = 16;

// Cuts a polygon by all edges of a clip. Returns the number of corners.
template <class Corner, class Between>
int cutByClip(const Clip& clip, Corner* polygon, int count, Between between) {
    Point box[] = {{clip.left, clip.top}, {clip.right, clip.top}, {clip.right, clip.bottom}, {clip.left, clip.bottom}};
    const Point* edges = clip.corners ? clip.polygon : box;
    int numEdges = clip.corners ? clip.corners : 4;
    // cutPolygon() can't work in place: a corner that it adds could overwrite one that it has yet
    // to read. The spare room takes corners added by a cut before their number is limited.
    Corner cut[MOST_CORNERS + 8];
    for (int i = 0; i < numEdges && count > 2; ++i) {
        Point at = edges[i];
        Point to = edges[(i + 1) % numEdges];
        count = cutPolygon(polygon, count, cut, at, to - at, between);
        count = std::min(count, MOST_CORNERS);
        std::copy_n(cut, count, polygon);
    }
    return count;
}

float toward(float one, float other, double part) {
    return one + (other - one) * float(part);
}

}  // namespace

ClipWindow::ClipWindow(Painter& painter, const Matrix& matrix, const Rectangle& window)
    : _painter(painter), _outer(painter._clip) {
    // For a rotated window this is the box around it; the polygon below then gives its exact
    // shape.
    Rectangle box = matrix * window;
    if (matrix.upright()) box = Painter::snapped(box);
    // clipBox() reads the painter's current clip, so this must come before `_clip` is replaced.
    if (_outer) box = box.intersection(painter.clipBox());
    _own.left = float(box.left());
    _own.top = float(box.top());
    _own.right = float(box.right());
    _own.bottom = float(box.bottom());
    // The painter now points into this object, which has to exist as long as something is drawn
    // within the window.
    painter._clip = &_own;
    // An upright window inside a plain box is described exactly by its own box, so it needs no
    // polygon.
    if (box.empty() || (matrix.upright() && (!_outer || !_outer->corners))) return;

    Point polygon[MOST_CORNERS + 8] = {
        matrix * Point{window.left(), window.top()}, matrix * Point{window.right(), window.top()},
        matrix * Point{window.right(), window.bottom()}, matrix * Point{window.left(), window.bottom()}};
    // A mirroring matrix turns the order of the corners round, and cutPolygon() would then keep
    // the outside.
    if (matrix.determinant() < 0) std::reverse(polygon, polygon + 4);
    int count = 4;
    if (_outer) {
        count = cutByClip(*_outer, polygon, count,
                          [](Point one, Point other, double part) { return one + (other - one) * part; });
    }
    // Nothing is left of the window, so its box gets no width.
    if (count < 3) _own.right = _own.left;
    _own.corners = count;
    std::copy_n(polygon, count, _own.polygon);
}

Painter::Painter(Renderer& renderer) : renderer(renderer) {
    _current = this;
}

Painter::~Painter() {
    _current = nullptr;
}

void Painter::push() {
    // Batches stay in the vector for later use. Each is allocated by itself, so an outer batch
    // keeps its address when the vector grows.
    if (++_depth == int(_batches.size())) _batches.push_back(std::make_unique<Batch>());
    _batch = _batches[std::size_t(_depth)].get();
    _batch->clear();
}

Bitmap::Pixels Painter::picture(DisplayObject& object, const Matrix& matrix, int width, int height) {
    // This function draws with the renderer of the Painter that exists at the moment.
    if (!_current) throw Error(3672, "Pictures of objects need a window");
    Painter& painter = *_current;
    followMasks();
    unsigned released = painter.renderer.released();
    // The determinant is the factor by which areas grow, so its root is the scale: 2 for an object
    // drawn at twice its size.
    double density = std::exchange(painter.density, std::sqrt(std::abs(matrix.determinant())));
    // Makes drawApart() draw objects at exactly this scale instead of stretching their last
    // pictures.
    painter.sharp = true;
    Bitmap::Pixels picture{width, height, std::vector<std::uint32_t>(std::size_t(width) * std::size_t(height))};
    // Larger pictures are drawn in tiles: a width of 5000 gives tiles of 2048, 2048 and 904
    // pixels.
    constexpr int PIECE = 2048;
    for (int top = 0; top < height; top += PIECE)
        for (int left = 0; left < width; left += PIECE)
            painter.drawPiece(object, matrix, left, top, std::min(PIECE, width - left), std::min(PIECE, height - top),
                              picture);
    painter.sharp = false;
    painter.density = density;
    // Pictures that were drawn at another scale may have moved on the graphics card: the quads that containers keep
    // don't fit them any more.
    if (painter.renderer.released() != released) object.changed();
    ++DisplayObject::_frame;  // later changes must be newer than the quads that were kept
    return picture;
}

void Painter::drawPiece(DisplayObject& object, const Matrix& matrix, int left, int top, int width, int height,
                        Bitmap::Pixels& picture) {
    constexpr int TARGET = 0;
    // redraw() cuts very large objects to the view, so the view must be that of this piece.
    _view = {0, 0, double(width), double(height)};
    push();
    Matrix place = Matrix{1, 0, 0, 1, double(-left), double(-top)} * matrix;
    if (object._extras)
        drawExtras(object, place, {});
    else
        object.paint(*this, place, {});
    // Painting comes first, because redraw() may use the same target for pictures inside the
    // object.
    renderer.begin(TARGET, width, height);
    renderer.submit(*_batch, TARGET, width, height);
    pop();
    renderer.read(TARGET, width, height, _pixels);
    for (int y = 0; y < height; ++y) {
        const std::uint32_t* from = &_pixels[std::size_t(y) * width];
        // The piece has its own row length, so its rows are copied one by one to their place in
        // the whole picture.
        std::uint32_t* to = &picture.data[std::size_t(top + y) * picture.width + left];
        std::transform(from, from + width, to, Renderer::swapped);
    }
}

void Painter::collect(DisplayObject& root, const Matrix& matrix, int width, int height) {
    // Reset everything: an error may have interrupted the last frame.
    _depth = -1;
    _clip = nullptr;
    again = false;
    sharp = false;
    // Takes the scale from one element, which fits a matrix without rotation and with the same
    // scale on both axes.
    density = matrix.a;
    _view = {0, 0, double(width), double(height)};
    // Must come before drawing, so that objects whose mask has moved already count as changed when
    // their old pictures are checked.
    followMasks();
    push();
    // The batch stays on the stack until show() submits it.
    draw(root, matrix, {});
}

void Painter::show(std::uint32_t background) {
    // The size is the one that collect() was given.
    int width = int(_view.width);
    int height = int(_view.height);
    renderer.begin(Renderer::WINDOW, width, height, background, 1);
    renderer.submit(*_batch, Renderer::WINDOW, width, height);
    pop();
    ++DisplayObject::_frame;
}

// Redraws objects whose mask has moved: when a mask's parents move, they don't tell the masked object.
void Painter::followMasks() {
    for (DisplayObject* object : DisplayObject::_allMasked) {
        Matrix place = object->maskPlace();
        if (place == object->_extras->maskPlace) continue;
        object->_extras->maskPlace = place;
        object->changed();
    }
}

// Needs a clip: callers check `_clip` first.
Rectangle Painter::clipBox() const {
    return {_clip->left, _clip->top, double(_clip->right) - _clip->left, double(_clip->bottom) - _clip->top};
}

void Painter::cutLast() {
    const Clip& clip = *_clip;
    const Vertex* last = _batch->last();
    auto [left, right] = std::minmax({last[0].x, last[1].x, last[2].x, last[3].x});
    auto [top, bottom] = std::minmax({last[0].y, last[1].y, last[2].y, last[3].y});
    // The usual case: the quad lies wholly inside a plain box and stays as it is.
    if (!clip.corners && left >= clip.left && right <= clip.right && top >= clip.top && bottom <= clip.bottom) return;
    Vertex corners[MOST_CORNERS + 8];
    // Copied before the quad is dropped, since new quads may take its place in the batch.
    std::copy_n(last, 4, corners);
    _batch->dropLast();
    // Lies wholly outside. This also holds for a polygon, as its box surrounds it.
    if (right <= clip.left || left >= clip.right || bottom <= clip.top || top >= clip.bottom) return;

    // The corners of a mirrored quad are in reverse order, which doesn't matter for the cut.
    int count = cutByClip(clip, corners, 4, [](const Vertex& one, const Vertex& other, double part) {
        return Vertex{toward(one.x, other.x, part),
                      toward(one.y, other.y, part),
                      toward(one.u, other.u, part),
                      toward(one.v, other.v, part),
                      one.factor,
                      one.offset};
    });
    // Divide the polygon into quads. The last one may be a triangle, with one corner twice.
    for (int i = 1; i < count - 1; i += 2) {
        // All quads share corner 0. Five corners give the quads 0-1-2-3 and 0-3-4-4, the second
        // being a triangle.
        Vertex* quad = _batch->quads(1);
        quad[0] = corners[0];
        quad[1] = corners[i];
        quad[2] = corners[i + 1];
        quad[3] = corners[std::min(i + 2, count - 1)];
    }
}

void Painter::picture(const Matrix& matrix, const Spot& spot, const Rectangle& place, const Paint& paint) {
    Renderer::Step step = renderer.step(spot.texture);
    // Draw up to the middle of the transparent rim: beyond that, the graphics card would blend in neighbouring
    // pictures.
    double rimX = place.width / spot.width / 2;
    double rimY = place.height / spot.height / 2;
    // For a spot at x = 10 with a width of 20, this covers the texture from 9.5 to 30.5. The place
    // grows by the same half pixel on each side, so the picture's scale doesn't change.
    Part part{(float(spot.x) - .5f) * step.u, (float(spot.y) - .5f) * step.v,
              (float(spot.x + spot.width) + .5f) * step.u, (float(spot.y + spot.height) + .5f) * step.v};
    write(matrix, place.x - rimX, place.y - rimY, place.right() + rimX, place.bottom() + rimY, spot.id(), part,
          paint.factor(), paint.offset());
    finish();
}

void Painter::box(const Matrix& matrix, const Rectangle& box, const Paint& paint) {
    // Boxes are drawn with a small white picture, so that they can share a batch with other
    // pictures. It is uploaded again if the renderer no longer has it.
    if (!renderer.valid(_white)) {
        const std::vector<std::uint32_t> white(9, 0xffffffff);
        renderer.upload(_white, white.data(), 3, 3, 3);
    }
    Renderer::Step step = renderer.step(_white.texture);
    // The centre of the middle pixel, for all four corners: white surrounds it, so no neighbouring
    // picture blends in.
    float u = (float(_white.x) + 1.5f) * step.u;
    float v = (float(_white.y) + 1.5f) * step.v;
    Part part{u, v, u, v};
    if (!matrix.upright()) {
        write(matrix, box.left(), box.top(), box.right(), box.bottom(), _white.id(), part, paint.factor(),
              paint.offset());
        finish();
        return;
    }
    Rectangle place = snapped(matrix * box);
    // The place is already in pixels, hence the neutral matrix.
    write({}, place.left(), place.top(), place.right(), place.bottom(), _white.id(), part, paint.factor(),
          paint.offset());
    finish();
}

Rectangle Painter::snapped(const Rectangle& place) {
    auto size = [](double from, double size) {
        // Thin sizes are rounded by themselves, so that a line is equally thick wherever it
        // stands: 1.4 from 10.4 gives 1, though its rounded edges are 2 apart. From 3 on the edges
        // count, so that neighbouring boxes meet without a gap.
        return size < 3 ? std::max(1.0, std::round(size)) : std::round(from + size) - std::round(from);
    };
    return {std::round(place.x), std::round(place.y), size(place.x, place.width), size(place.y, place.height)};
}

bool Painter::reuse(const KeptQuads& kept, unsigned changed, const Matrix& matrix, const Paint& paint) {
    // Quads kept in frame 7 hold as long as `changed` is at most 7 and the renderer is in the same
    // era.
    if (!kept.quads || kept.frame < changed || kept.era != renderer.era()) return false;
    if (!(kept.matrix == matrix && kept.paint == paint)) return false;
    // Kept quads are already cut, so the clip must be the same box as then. An empty box stands
    // for no clip.
    if (_clip ? _clip->corners || kept.clip != clipBox() : !kept.clip.empty()) return false;
    _batch->use(kept.texture << 8);
    _batch->add(kept.quads);
    return true;
}

void Painter::keep(KeptQuads& kept, std::size_t from, const Matrix& matrix, const Paint& paint) {
    // Keep quads only if the container stands as in the last frame: while it moves, they differ in every frame.
    bool stands = kept.matrix == matrix && kept.paint == paint;
    // Cleared before the tests, so that old quads can't be used again. The matrix and paint are
    // noted in any case, for the comparison in the next frame.
    kept.quads = nullptr;
    kept.matrix = matrix;
    kept.paint = paint;
    constexpr std::size_t WORTH = 8 * 4;
    // Just one texture is noted for the quads, so they must all belong to a single run. Quads cut
    // by a polygon aren't kept, as reuse() refuses such clips.
    if (!stands || _batch->count() - from < WORTH || _batch->lastRun() > from || (_clip && _clip->corners)) return;
    kept.quads = _batch->written(from);
    kept.texture = _batch->texture();
    kept.frame = DisplayObject::_frame;
    kept.era = renderer.era();
    kept.clip = _clip ? clipBox() : Rectangle();
}

void Painter::drawExtras(DisplayObject& object, const Matrix& matrix, const Paint& paint) {
    const std::optional<Rectangle>& scroll = object._extras->scroll;
    if (!scroll) return drawPlain(object, matrix, paint);
    ClipWindow window(*this, matrix, {0, 0, scroll->width, scroll->height});
    // The window stays at the object's origin while the content moves beneath it: a scroll x of 50
    // brings the content's x = 50 to the left edge.
    if (!window.empty()) drawPlain(object, matrix * Matrix{1, 0, 0, 1, -scroll->x, -scroll->y}, paint);
}

void Painter::drawPlain(DisplayObject& object, const Matrix& matrix, const Paint& paint) {
    const DisplayObject::Extras& extras = *object._extras;
    if (extras.filters.empty() && !extras.mask && !extras.cached) return object.paint(*this, matrix, paint);
    // An object may be able to paint its filters itself, which saves a picture of its own. If it
    // returns false, drawApart() takes over.
    if (!extras.mask && !extras.cached && object.paintFiltered(*this, matrix, paint, extras.filters)) return;
    drawApart(object, matrix, paint);
}

void Painter::drawApart(DisplayObject& object, const Matrix& matrix, const Paint& paint) {
    DisplayObject::Extras& extras = *object._extras;
    // An object squeezed to a line shows nothing, and its matrix couldn't be inverted below.
    // `busy` stops an object that turns up again inside its own picture, which would recurse
    // without end.
    if (matrix.determinant() == 0 || extras.busy) return;
    // The picture fits if it is final, the object hasn't changed since and the renderer still has
    // it. A width of 0 needs no picture. One that was cut to the view also depends on the object's
    // exact place.
    bool fresh = extras.drawn && !extras.draft && object._stamp <= extras.drawn &&
                 (!extras.width || renderer.valid(extras.picture)) &&
                 (extras.cut.empty() || (extras.cut == _view && matrix == extras.scale));
    // With the scales 1, 1.1, 1.2 and 1.2 in successive frames, an unchanged object's picture is
    // stretched in the second and third; the fourth sees the scale at rest and draws it anew.
    bool moving = !sharp && extras.drawn && !matrix.sameScale(extras.seen);
    if (!sharp) extras.seen = matrix;
    if (!fresh || (!moving && !matrix.sameScale(extras.scale))) {
        bool outerSharp = std::exchange(sharp, !moving);
        // Cleared to learn whether something inside this picture was merely stretched. If so, the
        // picture is a draft and is made again next time; the outer value is joined in afterwards.
        bool outerAgain = std::exchange(again, false);
        redraw(object, matrix);
        extras.draft = again;
        sharp = outerSharp;
        again |= outerAgain;
    }
    if (extras.direct) return object.paint(*this, matrix, paint);
    // redraw() found nothing to show.
    if (!extras.width) return;

    // Align the picture to whole pixels, so that its texts stay sharp. While the scale changes, stretch the last
    // picture instead.
    Matrix place{1, 0, 0, 1, std::round(matrix.tx), std::round(matrix.ty)};
    if (!matrix.sameScale(extras.scale)) {
        again = true;
        Matrix drawn = extras.scale;
        // The picture was drawn without the object's position, so the inverse must leave that out
        // too. Drawn at scale 2 and shown at 3, it is stretched by 1.5.
        drawn.tx = drawn.ty = 0;
        place = matrix * drawn.inverse();
    }
    // Leaves out the rim of one pixel on each side, which picture() expects around the spot.
    picture(place, extras.picture,
            {extras.offset.x, extras.offset.y, double(extras.width - 2), double(extras.height - 2)}, paint);
}

// Draws the object into its picture, then applies its mask, then its filters.
void Painter::redraw(DisplayObject& object, const Matrix& matrix) {
    DisplayObject::Extras& extras = *object._extras;
    extras.drawn = DisplayObject::_frame;
    extras.scale = matrix;
    // Stays 0 if this returns early, which drawApart() takes as nothing to draw.
    extras.width = extras.height = 0;

    // Leaves out the position, so that an object that merely moves can keep its picture.
    const Matrix here{matrix.a, matrix.b, matrix.c, matrix.d, 0, 0};
    double scale = std::sqrt(std::abs(matrix.determinant()));
    Rectangle area = object.ink(here);
    if (extras.mask) area = area.intersection(extras.mask->ink(here * extras.maskPlace));
    // One pixel for the transparent rim, and what each filter needs beyond the object's edge.
    double margin = 1;
    for (const Filter& filter : extras.filters) margin += filter.margin(scale);
    area = area.grown(margin);
    constexpr double LARGE = 4e6;
    const bool cut = area.width * area.height > LARGE;
    extras.cut = cut ? _view : Rectangle();
    // The view as seen from the object's origin: with tx = -300 and a view 800 wide, the visible
    // part runs from 300 to 1100. The margin keeps pixels from outside that filters spread into
    // the view.
    if (cut) area = area.intersection(Rectangle{-matrix.tx, -matrix.ty, _view.width, _view.height}.grown(margin));
    double left = std::floor(area.left());
    double top = std::floor(area.top());
    constexpr double LARGEST = 4096;
    const bool plain = extras.filters.empty() && !extras.mask;
    // Too large for a picture, but without a mask or filters it can be painted directly.
    extras.direct = plain && (area.width > LARGEST || area.height > LARGEST);
    if (extras.direct) return;
    int width = int(std::min(LARGEST, std::ceil(area.right()) - left));
    int height = int(std::min(LARGEST, std::ceil(area.bottom()) - top));
    // Nothing would remain between the rims.
    if (width < 3 || height < 3) return;

    DisplayObject::Extras::Work work(extras);
    const Clip* outer = std::exchange(_clip, nullptr);  // the clip applies to the finished picture, not to its parts
    const Matrix place = Matrix{1, 0, 0, 1, -left, -top} * here;
    constexpr int CONTENT = 0;
    constexpr int MASK = 1;
    // paint() may draw other pictures with the same targets, so it comes before begin().
    push();
    // Painted with a neutral Paint: drawApart() applies the real one to the finished picture, so a
    // new colour or alpha needs no redrawing.
    object.paint(*this, place, {});
    renderer.begin(CONTENT, width, height);
    renderer.submit(*_batch, CONTENT, width, height);
    pop();
    if (extras.mask) {
        push();
        // maskPlace leads from the mask to the object, and followMasks() has brought it up to
        // date.
        extras.mask->paint(*this, place * extras.maskPlace, {});
        renderer.begin(MASK, width, height);
        renderer.submit(*_batch, MASK, width, height);
        pop();
        renderer.mask(CONTENT, MASK);
    }
    if (extras.filters.empty()) {
        renderer.keep(extras.picture, CONTENT, width, height);
    } else {
        // Filters work on pixels in memory, each on the result of the one before, so the picture
        // is read back and stored again. Without filters it needn't leave the graphics card.
        renderer.read(CONTENT, width, height, _pixels);
        for (const Filter& filter : extras.filters) applyFilter(filter, _pixels, width, height, scale);
        renderer.store(extras.picture, _pixels, width, height);
    }
    extras.width = width;
    extras.height = height;
    // Where the content begins inside the rim, measured from the object's origin.
    extras.offset = {left + 1, top + 1};
    _clip = outer;
}
