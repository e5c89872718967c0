#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "platform/Geometry.h"
#include "platform/Spot.h"

// One corner of a quad. The colours are those of Paint; the offset's top byte is the layer of the texture.
struct Vertex {
    float x;
    float y;
    float u;
    float v;
    std::uint32_t factor;
    std::uint32_t offset;
};

// Quads in the order in which they are drawn. All pictures of one texture, whatever their layer, are one run: one draw
// call.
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
    // The picture that the next quads show; gives their layer, in its place in the offset.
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

    // Quads that were written before. Long lists are not copied, but go to the card from where they are.
    using Written = std::shared_ptr<const std::vector<Vertex>>;
    void add(const Written& quads);
    Written written(std::size_t from) const;

    std::size_t count() const { return _count + _lent; }
    int texture() const { return _texture; }
    std::size_t lastRun() const { return _runs.empty() ? 0 : _runs.back().first; }
    const std::vector<Run>& finish();
    std::vector<std::span<const Vertex>> pieces() const;  // in their order

private:
    struct Loan {
        std::size_t at;  // after so many vertices of its own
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

// The graphics card: targets to draw into, and textures. Those of many layers are pages that all pictures share; what
// is larger than a page has a texture of its own. A picture stays where it lies until it is released, and the last one
// takes its page along, unless it is the only one. Everything can vanish at any time: the era then ends, and every
// picture is brought again when it is next drawn.
class Renderer {
public:
    static constexpr int PAGE = 2080;  // room for sheets of 1024 or 2048 with their rims
    static constexpr int WINDOW = -1;  // else a target off-screen: 0 or 1

    Renderer();  // in the current context; throws when it lacks what is needed
    ~Renderer();
    static Renderer* current() { return _current; }

    bool valid(const Spot& spot) const { return spot.texture >= 0 && spot.era == _era; }
    unsigned era() const { return _era; }
    struct Step {
        float u;
        float v;
    };
    Step step(int texture) const { return _textures[std::size_t(texture)].step; }  // one pixel

    // Premultiplied pixels, blue lowest, are stored with a clear rim of one pixel.
    void upload(Spot& spot, const std::uint32_t* pixels, int stride, int width, int height);
    // The same from a target, whose rim is part of the given size.
    void keep(Spot& spot, int target, int width, int height);
    void release(Spot& spot);
    unsigned released() const { return _released; }  // how many so far

    void contextLost();

    void begin(int target, int width, int height, std::uint32_t color = 0, double alpha = 0);
    void submit(Batch& batch, int target, int width, int height);
    void mask(int target, int by);  // multiplies with the alpha of the other
    // Pixels of a target, red lowest; those of the window come upside down.
    void read(int target, int width, int height, std::vector<std::uint32_t>& pixels);
    void store(Spot& spot, const std::vector<std::uint32_t>& pixels, int width, int height);  // red lowest, with rim

    static std::uint32_t swapped(std::uint32_t pixel) {  // red and blue
        return (pixel & 0xff00ff00u) | (pixel >> 16 & 255) | (pixel & 255) << 16;
    }

    int drawCalls = 0;

private:
    struct Layer {
        bool large = false;  // pictures of windows and of the world leave at different times
        int filled = 0;      // rows
        int pictures = 0;
    };
    struct Texture {
        unsigned id = 0;
        int width = 0;
        int height = 0;
        Step step{};
        std::vector<Layer> layers = {};  // of a page
    };
    struct Shelf {
        int texture;
        int layer;
        int y;
        int height;
        int x;
    };

    void open();
    void endEra();  // every picture is void from here on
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

    static inline unsigned _eras = 0;  // also of renderers that are gone: pictures outlive them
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
