#pragma once
#include "platform/Bitmap.h"
#include "platform/DisplayObject.h"
#include "platform/Renderer.h"

// Data that only few objects need. An object with filters or a mask, or a cached one, is drawn into a picture of its
// own, which is reused until something in the object changes.
struct DisplayObject::Extras {
    std::vector<Filter> filters;
    std::shared_ptr<DisplayObject> mask;
    std::optional<Rectangle> scroll;
    bool cached = false;
    std::shared_ptr<const void> shared;  // keeps the Bitmap::Filtered alive that the object shows

    Spot picture;
    int width = 0;  // of the picture with its transparent rim, in pixels; 0 if there is nothing to see
    int height = 0;
    Point offset;
    unsigned drawn = 0;  // number of the frame in which the picture was drawn; 0: never
    Matrix scale;        // the matrix with which the picture was drawn
    Matrix seen;         // the object's matrix in the last frame
    Matrix maskPlace;
    bool draft = false;   // something in the picture was stretched: it must be drawn again
    Rectangle cut;        // the view to which a large picture was cut, and on which it depends; else empty
    bool direct = false;  // the picture would be too large: the object is drawn without one
    bool busy = false;    // being drawn: ends the recursion if a mask contains the object that it masks

    struct Work {
        explicit Work(Extras& extras) : extras(extras) { extras.busy = true; }
        ~Work() { extras.busy = false; }
        Extras& extras;
    };
};

// The area to which drawing is limited, in pixels. Quads are cut here and not by the graphics card, so that they can
// stay in one batch.
struct Clip {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
    int corners = 0;  // number of corners of `polygon`, a convex area; 0: the area is the box
    Point polygon[16];
};

// The quads of a container that hasn't changed lately, and the state of the painter for which they hold.
struct KeptQuads {
    Batch::Written quads;
    int texture = -1;
    unsigned frame = 0;
    unsigned era = 0;
    Matrix matrix;
    Paint paint;
    Rectangle clip;
};

// Walks the display tree, and writes it as quads into one list.
class Painter {
public:
    explicit Painter(Renderer& renderer);
    ~Painter();
    static Painter* current() { return _current; }

    // Draws an object on a transparent background. Its own position, scale and colour are ignored. Throws without a
    // window.
    static Bitmap::Pixels picture(DisplayObject& object, const Matrix& matrix, int width, int height);

    // Draw a frame: collect() writes the tree into the list of quads, show() draws the list in the window.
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

    struct Part {  // of a texture, in fractions of its size
        float left;
        float top;
        float right;
        float bottom;
    };
    // Adds a quad, and returns its four corners, clockwise from the upper left one. Call finish() afterwards to cut the
    // quad by the clip.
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
    // Draws a picture from the graphics card into the rectangle `place`. Its transparent rim keeps the edges smooth at
    // any angle.
    void picture(const Matrix& matrix, const Spot& spot, const Rectangle& place, const Paint& paint);
    void box(const Matrix& matrix, const Rectangle& box, const Paint& paint);
    // Aligns a rectangle to whole pixels. If it is thinner than 3 pixels, it has the same thickness at every position.
    static Rectangle snapped(const Rectangle& place);

    const Clip* clip() const { return _clip; }
    Batch& batch() { return *_batch; }

    bool reuse(const KeptQuads& kept, unsigned changed, const Matrix& matrix, const Paint& paint);
    void keep(KeptQuads& kept, std::size_t from, const Matrix& matrix, const Paint& paint);

    Renderer& renderer;
    double density = 1;  // pixels per unit of the stage
    bool sharp = false;  // don't stretch older pictures, even if their scale has changed
    bool again = false;  // something was stretched: another frame must draw it anew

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

    std::vector<std::unique_ptr<Batch>> _batches;  // one for each level of pictures that are drawn within others
    int _depth = -1;
    Batch* _batch = nullptr;
    const Clip* _clip = nullptr;
    Spot _white;
    std::vector<std::uint32_t> _pixels;
    Rectangle _view;  // the area of the target, in pixels
};

// Limits drawing to a rectangle as long as this object exists. The matrix maps the rectangle's coordinates to pixels.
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
