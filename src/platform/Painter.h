#pragma once
#include "platform/Bitmap.h"
#include "platform/DisplayObject.h"
#include "platform/Renderer.h"

// What few objects have: filters, a mask, a window on them. Such an object is drawn apart, and the finished picture
// kept until something in it changes.
struct DisplayObject::Extras {
    std::vector<Filter> filters;
    std::shared_ptr<DisplayObject> mask;
    std::optional<Rectangle> scroll;
    bool cached = false;
    std::shared_ptr<const void> shared;  // its filtered picture, which others show as well

    Spot picture;
    int width = 0;  // with its clear rim; 0: nothing to see
    int height = 0;
    Point offset;
    unsigned drawn = 0;  // in which frame
    Matrix scale;        // at which it was drawn
    Matrix seen;         // in the last frame
    Matrix maskPlace;
    bool draft = false;  // something in it was stretched: it is drawn again
    Rectangle cut;       // the view that a large picture was cut to: it holds for that view and place alone; else empty
    bool direct = false;  // the picture would be too large: the object is drawn without one
    bool busy = false;    // a mask that holds what it masks would never come to an end

    struct Work {
        explicit Work(Extras& extras) : extras(extras) { extras.busy = true; }
        ~Work() { extras.busy = false; }
        Extras& extras;
    };
};

// Nothing outside is drawn. Quads are cut on the processor: they stay in one batch, whatever the angle.
struct Clip {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
    int corners = 0;  // 0: the upright box; else a convex polygon within it, clockwise
    Point polygon[16];
};

// The quads of a part of the tree that rests, as they were written last.
struct KeptQuads {
    Batch::Written quads;
    int texture = -1;
    unsigned frame = 0;
    unsigned era = 0;
    Matrix matrix;
    Paint paint;
    Rectangle clip;
};

// Walks the tree, and writes its quads into one list.
class Painter {
public:
    explicit Painter(Renderer& renderer);
    ~Painter();
    static Painter* current() { return _current; }

    // An object, as it is in its own coordinates, on a transparent ground. Needs a window; throws without one.
    static Bitmap::Pixels picture(DisplayObject& object, const Matrix& matrix, int width, int height);

    // A frame: from the tree to the list, and from there to the window.
    void collect(DisplayObject& root, const Matrix& matrix, int width, int height);
    void show(std::uint32_t background);

    void draw(DisplayObject& object, const Matrix& outer, const Paint& paint) {
        if (!object._visible || object._masked || object._paint.alpha <= 0) return;
        const Matrix matrix = outer * object._matrix;
        if (object._extras) [[unlikely]]
            drawExtras(object, matrix, object._plain ? paint : paint * object._paint);
        else if (object._plain)
            object.paint(*this, matrix, paint);
        else
            object.paint(*this, matrix, paint * object._paint);
    }

    struct Part {  // of a texture
        float left;
        float top;
        float right;
        float bottom;
    };
    // Four corners, clockwise from the upper left one; finish() cuts them.
    Vertex* write(const Matrix& m, double left, double top, double right, double bottom, int spot, const Part& part,
                  std::uint32_t factor, std::uint32_t offset) {
        const float ax = float(m.a * left + m.tx);
        const float bx = float(m.a * right + m.tx);
        const float cx = float(m.c * top);
        const float dx = float(m.c * bottom);
        const float ay = float(m.b * left + m.ty);
        const float by = float(m.b * right + m.ty);
        const float cy = float(m.d * top);
        const float dy = float(m.d * bottom);
        const std::uint32_t last = offset | _batch->use(spot);
        Vertex* corner = _batch->quads(1);
        corner[0] = {ax + cx, ay + cy, part.left, part.top, factor, last};
        corner[1] = {bx + cx, by + cy, part.right, part.top, factor, last};
        corner[2] = {bx + dx, by + dy, part.right, part.bottom, factor, last};
        corner[3] = {ax + dx, ay + dy, part.left, part.bottom, factor, last};
        return corner;
    }
    void finish() {
        if (_clip) cutLast();
    }
    // A stored picture at that place and of that size. Its clear rim keeps the edges smooth at any angle.
    void picture(const Matrix& matrix, const Spot& spot, const Rectangle& place, const Paint& paint);
    void box(const Matrix& matrix, const Rectangle& box, const Paint& paint);
    // Upright things lie on whole pixels; thin ones are lines, and stay equally thick wherever they are.
    static Rectangle snapped(const Rectangle& place);

    const Clip* clip() const { return _clip; }
    Batch& batch() { return *_batch; }

    bool reuse(const KeptQuads& kept, unsigned changed, const Matrix& matrix, const Paint& paint);
    void keep(KeptQuads& kept, std::size_t from, const Matrix& matrix, const Paint& paint);

    Renderer& renderer;
    double density = 1;  // pixels for each unit of the stage
    bool sharp = false;  // nothing is to be stretched, however its scale has changed
    bool again = false;  // something was stretched: the next frame draws it anew

private:
    friend class ClipWindow;

    void drawPiece(DisplayObject& object, const Matrix& matrix, int left, int top, int width, int height,
                   Bitmap::Pixels& picture);
    void drawExtras(DisplayObject& object, const Matrix& matrix, const Paint& paint);
    void drawPlain(DisplayObject& object, const Matrix& matrix, const Paint& paint);
    void drawApart(DisplayObject& object, const Matrix& matrix, const Paint& paint);
    void redraw(DisplayObject& object, const Matrix& matrix);
    static void followMasks();
    Rectangle clipBox() const;
    void cutLast();
    void push();
    void pop() { _batch = --_depth < 0 ? nullptr : _batches[std::size_t(_depth)].get(); }

    static inline Painter* _current = nullptr;

    std::vector<std::unique_ptr<Batch>> _batches;  // one for each picture that is being drawn within another
    int _depth = -1;
    Batch* _batch = nullptr;
    const Clip* _clip = nullptr;
    Spot _white;
    std::vector<std::uint32_t> _pixels;
    Rectangle _view;  // what is drawn into, in pixels
};

// Cuts what is drawn while it lives: a rectangle of the coordinates that the matrix maps.
class ClipWindow {
public:
    ClipWindow(Painter& painter, const Matrix& matrix, const Rectangle& window);
    ~ClipWindow() { _painter._clip = _outer; }
    ClipWindow(const ClipWindow&) = delete;
    bool empty() const { return _own.right <= _own.left || _own.bottom <= _own.top; }

private:
    Painter& _painter;
    const Clip* _outer;
    Clip _own;
};
