#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "base/Geometry.h"
#include "platform/Spot.h"

// One corner of a quad. The colours come from Paint; the highest byte of `offset` is the layer of the texture.
struct Vertex {
    float x;
    float y;
    float u;
    float v;
    std::uint32_t factor;
    std::uint32_t offset;
};

// Quads in the order in which they are drawn. Consecutive quads of one texture, whatever their layer, form a run: one
// draw call.
class Batch {
public:
    struct Run {
        int texture;
        std::size_t first;
        std::size_t count;
    };

    void clear() {
        _count = 0;
        _lent = 0;
        _texture = -1;
        _runs.clear();
        _loans.clear();
    }
    // Sets the picture of the next quads, by Spot::id(). Returns the picture's layer as the highest byte for
    // Vertex::offset.
    std::uint32_t use(int spot) {
        if (spot >> 8 != _texture) begin(spot >> 8);
        return std::uint32_t(spot) << 24;
    }
    Vertex* quads(std::size_t count) {
        std::size_t at = _count;
        _count += count * 4;
        if (_count > _vertices.size()) grow();
        return &_vertices[at];
    }
    const Vertex* last() const { return &_vertices[_count - 4]; }
    void dropLast() { _count -= 4; }

    // Quads of an earlier frame. Long lists aren't copied: the batch refers to them.
    using Written = std::shared_ptr<const std::vector<Vertex>>;
    void add(const Written& quads);
    Written written(std::size_t from) const;

    std::size_t count() const { return _count + _lent; }
    int texture() const { return _texture; }
    std::size_t lastRun() const { return _runs.empty() ? 0 : _runs.back().first; }
    const std::vector<Run>& finish();
    std::vector<std::span<const Vertex>> pieces() const;  // all vertices in drawing order

private:
    struct Loan {
        std::size_t at;  // number of the batch's own vertices before these quads
        Written quads;
    };
    void begin(int texture);
    void grow();

    std::vector<Vertex> _vertices;
    std::size_t _count = 0;
    std::vector<Loan> _loans;
    std::size_t _lent = 0;
    int _texture = -1;
    std::vector<Run> _runs;
};

// Draws with OpenGL, and keeps all pictures in textures. Most pictures share pages: large textures with several layers.
// A picture that is larger than a page has a texture of its own. A picture keeps its place until it is released. A page
// without pictures is deleted, unless it is the only texture. The graphics context can be lost at any time: then a new
// era begins, the places of all pictures are void, and each is uploaded again when it is next drawn.
class Renderer {
public:
    static constexpr int PAGE = 2080;  // width and height in pixels: room for sheets of 1024 or 2048 with their rims
    static constexpr int WINDOW = -1;  // the window as a `target`; 0 and 1 are off-screen targets

    Renderer();  // uses the current OpenGL context; throws if its version is too old
    ~Renderer();
    static Renderer* current() { return _current; }

    bool valid(const Spot& spot) const { return spot.texture >= 0 && spot.era == _era; }
    unsigned era() const { return _era; }
    struct Step {
        float u;
        float v;
    };
    // The size of a pixel in the texture's coordinates.
    Step step(int texture) const { return _textures[std::size_t(texture)].step; }

    // Stores premultiplied pixels, blue in the lowest byte, and adds a transparent rim of one pixel.
    void upload(Spot& spot, const std::uint32_t* pixels, int stride, int width, int height);
    // Stores the content of a target. The given size includes the rim.
    void keep(Spot& spot, int target, int width, int height);
    void release(Spot& spot);
    unsigned released() const { return _released; }  // number of pictures that were released so far

    void contextLost();

    void begin(int target, int width, int height, std::uint32_t color = 0, double alpha = 0);
    void submit(Batch& batch, int target, int width, int height);
    void mask(int target, int by);  // multiplies the target by the alpha of target `by`
    // Reads the pixels of a target, red in the lowest byte. The window's rows come from the bottom to the top.
    void read(int target, int width, int height, std::vector<std::uint32_t>& pixels);
    // Stores pixels with red in the lowest byte. The given size includes the rim.
    void store(Spot& spot, const std::vector<std::uint32_t>& pixels, int width, int height);

    static std::uint32_t swapped(std::uint32_t pixel) {  // exchanges red and blue
        return (pixel & 0xff00ff00u) | (pixel >> 16 & 255) | (pixel & 255) << 16;
    }

    int drawCalls = 0;

private:
    struct Layer {
        bool large = false;  // only for large pictures, which are released at other times than small ones
        int filled = 0;      // rows of pixels that belong to shelves
        int pictures = 0;
    };
    struct Texture {
        unsigned id = 0;
        int width = 0;
        int height = 0;
        Step step{};
        std::vector<Layer> layers = {};  // empty unless the texture is a page
    };
    struct Shelf {
        int texture;
        int layer;
        int y;
        int height;
        int x;
    };

    void open();
    void endEra();  // makes the places of all pictures void
    void assignSpot(Spot& spot, int width, int height);
    Spot findSpot(int width, int height);
    Shelf& shelfFor(int width, int height);
    Shelf& addShelf(int height, bool large);
    void freeSpot(const Spot& spot);
    void clearLayer(int texture, int layer);
    void deleteTexture(int texture);
    void writePixels(const Spot& spot, int width, int height, const void* pixels);
    int newTexture(int width, int height, int layers);
    void bind(int target, int width, int height);

    static inline Renderer* _current = nullptr;

    static inline unsigned _eras = 0;  // counted over all renderers, as pictures may outlive theirs
    unsigned _era = ++_eras;
    std::vector<Texture> _textures;
    std::vector<int> _freeTextures;
    std::vector<Shelf> _shelves;
    std::map<std::pair<int, int>, std::vector<Spot>> _freeSpots;  // by width and height
    unsigned _released = 0;
    std::vector<std::uint32_t> _swapped;

    Texture _targets[2];
    unsigned _buffers[2]{};
    unsigned _program = 0;
    unsigned _maskProgram = 0;
    unsigned _quads = 0;
    unsigned _vertices = 0;
    unsigned _indices = 0;
    unsigned _noVertices = 0;
    int _view = -1;
};
