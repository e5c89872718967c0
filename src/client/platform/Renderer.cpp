/*
 * Stores pictures in texture arrays and draws lists of quads with them, into the window or into
 * targets that can be copied, masked and read back. Small pictures share pages: each page has
 * layers, each layer has shelves, and a Spot names the place of one picture with a transparent rim
 * of one pixel. A Batch gathers vertices in runs of one texture, and submit() sends them in one
 * buffer and draws run by run. Colours are premultiplied with alpha throughout. When the context
 * is lost, a new era begins and the places of the old one no longer count.
 */
#include "platform/Renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

#include "base/Error.h"

namespace {

constexpr std::size_t QUADS_A_CALL = 16384;  // as many as 16-bit indices reach

// The fourth byte of the offset isn't a colour but the layer of the texture array. It arrives as a
// fraction, such as 3 / 255, and is rounded because the product with 255 may come out slightly
// below 3. `view` holds the scale in xy and the shift in zw.
const char* const QUAD_CORNERS = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 part;
layout(location = 2) in vec4 factor;
layout(location = 3) in vec4 offset;
uniform vec4 view;
out vec2 uv;
out vec4 multiply;
flat out vec3 add;
flat out float layer;
void main() {
    uv = part;
    multiply = factor;
    add = offset.rgb;
    layer = floor(offset.a * 255. + .5);
    gl_Position = vec4(place * view.xy + view.zw, 0., 1.);
})";

// The added colour is weighted with the alpha of the picture, so nothing appears where the picture
// is transparent. The alpha in `multiply` doesn't reduce it.
const char* const QUAD_PIXELS = R"(
in vec2 uv;
in vec4 multiply;
flat in vec3 add;
flat in float layer;
uniform sampler2DArray pictures;
out vec4 color;
void main() {
    vec4 pixel = texture(pictures, vec3(uv, layer));
    color = pixel * multiply;
    color.rgb += add * pixel.a;
})";

// One triangle over the whole target, without a buffer.
const char* const ALL_CORNERS = R"(
void main() {
    vec2 place = vec2(float((gl_VertexID & 1) << 2), float((gl_VertexID & 2) << 1)) - 1.;
    gl_Position = vec4(place, 0., 1.);
})";

// Reads the mask at the very pixel that is drawn, without scaling. Mask and target must therefore
// have the same origin, but their textures may differ in size.
const char* const MASK_PIXELS = R"(
uniform sampler2D mask;
out vec4 color;
void main() { color = texelFetch(mask, ivec2(gl_FragCoord.xy), 0); })";

GLuint linkProgram(const char* corners, const char* pixels) {
    // The version must come first in a shader, so the head is passed as a separate string before
    // the shared source. OpenGL ES has no default precision for some of these types in pixel
    // shaders.
    const char* head = epoxy_is_desktop_gl() ? "#version 330\n"
                                             : "#version 300 es\n"
                                               "precision highp float; precision highp int;\n"
                                               "precision highp sampler2D; precision highp sampler2DArray;\n";
    GLuint program = glCreateProgram();
    for (GLenum kind : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        GLuint shader = glCreateShader(kind);
        const char* parts[] = {head, kind == GL_VERTEX_SHADER ? corners : pixels};
        glShaderSource(shader, 2, parts, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
        // The shader stays alive as long as it is attached to the program, and goes with it.
        glDeleteShader(shader);
    }
    // Compiler errors aren't asked for one by one: a program with a shader that didn't compile
    // fails to link, too.
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        char text[500] = "";
        glGetProgramInfoLog(program, sizeof text, nullptr, text);
        throw Error(3672, std::string("The graphics card refuses a program: ") + text);
    }
    return program;
}

// Applies to the texture that is bound at the moment. The default filter for shrinking expects
// smaller copies of the picture, and without them the texture would count as incomplete.
void smooth(GLenum kind) {
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(kind, filter, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(kind, wrap, GL_CLAMP_TO_EDGE);
}

}  // namespace

// A run gets its length only when it is closed. Calling this again is harmless, as the length is
// computed anew from the start of the run.
const std::vector<Batch::Run>& Batch::finish() {
    if (!_runs.empty()) _runs.back().count = count() - _runs.back().first;
    return _runs;
}

void Batch::begin(int texture) {
    finish();
    _texture = texture;
    _runs.push_back({texture, count(), 0});
}

// Appends finished quads to the current run, whose texture must already be theirs. Up to 256
// vertices, or 64 quads, are copied; a longer list is only borrowed, and the shared pointer keeps
// it alive. The loan notes how many of the batch's own vertices come before it.
void Batch::add(const Written& quads) {
    constexpr std::size_t SHORT = 256;
    if (quads->size() <= SHORT) {
        std::ranges::copy(*quads, this->quads(quads->size() / 4));
        return;
    }
    _loans.push_back({_count, quads});
    _lent += quads->size();
}

// Lists own and borrowed vertices in drawing order. With 12 own vertices and a loan of 400 at 8,
// the pieces are 8 own, 400 borrowed and 4 own. The spans point into _vertices and become invalid
// when it grows.
std::vector<std::span<const Vertex>> Batch::pieces() const {
    std::vector<std::span<const Vertex>> pieces;
    std::size_t done = 0;
    auto own = [&](std::size_t end) {
        if (end > done) pieces.emplace_back(&_vertices[done], end - done);
        done = end;
    };
    for (const Loan& loan : _loans) {
        own(loan.at);
        pieces.emplace_back(*loan.quads);
    }
    own(_count);
    return pieces;
}

// Copies everything from vertex `from` on, counted across all pieces. With from = 10 and pieces of
// 8, 400 and 4, it skips the first piece and 2 vertices of the second, and returns 402.
Batch::Written Batch::written(std::size_t from) const {
    std::vector<Vertex> quads;
    quads.reserve(count() - from);
    for (std::span<const Vertex> piece : pieces()) {
        std::size_t before = std::min(from, piece.size());
        from -= before;
        quads.insert(quads.end(), piece.begin() + std::ptrdiff_t(before), piece.end());
    }
    return std::make_shared<const std::vector<Vertex>>(std::move(quads));
}

// The size of _vertices is the room, not the number in use, which is _count. Doubling keeps the
// copying rare; pointers to earlier vertices become invalid.
void Batch::grow() {
    _vertices.resize(std::max<std::size_t>(4096, std::max(_count, _vertices.size() * 2)));
}

Renderer::Renderer() {
    open();
    // Set last, so that no renderer is current if open() throws.
    _current = this;
}

Renderer::~Renderer() {
    _current = nullptr;  // the textures are deleted with the context
}

void Renderer::open() {
    if (epoxy_gl_version() < (epoxy_is_desktop_gl() ? 33 : 30))
        throw Error(3672, "The game needs OpenGL 3.3 or OpenGL ES 3.0");
    _program = linkProgram(QUAD_CORNERS, QUAD_PIXELS);
    _maskProgram = linkProgram(ALL_CORNERS, MASK_PIXELS);
    _view = glGetUniformLocation(_program, "view");

    // Core profiles draw nothing without a vertex array, so mask() binds this empty one.
    glGenVertexArrays(1, &_noVertices);
    glGenVertexArrays(1, &_quads);
    glBindVertexArray(_quads);
    glGenBuffers(1, &_indices);
    glGenBuffers(1, &_vertices);
    std::vector<std::uint16_t> indices;
    indices.reserve(QUADS_A_CALL * 6);
    // Each quad becomes two triangles that share a diagonal: the second quad has the indices 4, 5,
    // 6, 4, 6, 7. The last index is 65535, the highest that fits in 16 bits.
    for (unsigned quad = 0; quad < QUADS_A_CALL; ++quad)
        for (unsigned corner : {0, 1, 2, 0, 2, 3}) indices.push_back(std::uint16_t(quad * 4 + corner));
    // The vertex array remembers this binding and the enabled attributes, so it must be bound at
    // this point. submit() then needs only to bind the array again.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    for (GLuint attribute = 0; attribute < 4; ++attribute) glEnableVertexAttribArray(attribute);

    glGenFramebuffers(2, _buffers);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
}

void Renderer::endEra() {
    _textures.clear();
    _freeTextures.clear();
    _shelves.clear();
    _freeSpots.clear();
    _era = ++_eras;
}

void Renderer::contextLost() {
    // Forget the old OpenGL names without deleting them: objects of the new context may have the same names.
    endEra();
    // With a size of 0, the next bind() creates the target's texture in the new context.
    _targets[0] = _targets[1] = {};
    open();
}

// Returns an index into _textures. Indices of deleted textures are used again, and the others
// never move, because spots and runs refer to them. The new texture has no layers in its list,
// which marks it as belonging to a single large picture; addShelf() adds them for pages.
int Renderer::newTexture(int width, int height, int layers) {
    int index = int(_textures.size());
    if (_freeTextures.empty()) {
        _textures.emplace_back();
    } else {
        index = _freeTextures.back();
        _freeTextures.pop_back();
    }
    Texture& texture = _textures[std::size_t(index)];
    texture = {0, width, height, {1.f / float(width), 1.f / float(height)}};
    glGenTextures(1, &texture.id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture.id);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, width, height, layers, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    smooth(GL_TEXTURE_2D_ARRAY);
    return index;
}

// Gives the place back and resets the spot, so a second call finds nothing to release. A texture
// without a list of layers holds just this picture and is deleted. On a page the layer's count
// goes down: while others remain, the place waits for a picture of the same size, and after the
// last one the whole layer is cleared.
void Renderer::release(Spot& spot) {
    if (valid(spot)) {
        ++_released;
        std::vector<Layer>& layers = _textures[std::size_t(spot.texture)].layers;
        if (layers.empty())
            deleteTexture(spot.texture);
        else if (--layers[std::size_t(spot.layer)].pictures)
            freeSpot(spot);
        else
            clearLayer(spot.texture, spot.layer);
    }
    spot = {};
}

void Renderer::freeSpot(const Spot& spot) {
    _freeSpots[{spot.width, spot.height}].push_back(spot);
#ifdef __SANITIZE_ADDRESS__  // as with freed memory: tests notice if a released picture is still shown
    const std::vector<std::uint32_t> pink(std::size_t(spot.width) * std::size_t(spot.height), 0xFFFF00FF);
    // writePixels() starts one pixel up and left of the spot, so 1 is added here to fill the
    // picture and leave its rim.
    writePixels({spot.texture, spot.layer, spot.era, spot.x + 1, spot.y + 1}, spot.width, spot.height, pink.data());
#endif
}

void Renderer::deleteTexture(int texture) {
    Texture& dropped = _textures[std::size_t(texture)];
    glDeleteTextures(1, &dropped.id);
    // Without layers, addShelf() passes over this entry until newTexture() uses it again.
    dropped = {};
    _freeTextures.push_back(texture);
}

// Called when the layer's last picture is released. A page without pictures is deleted, unless it is the only texture,
// which the next picture needs.
void Renderer::clearLayer(int texture, int layer) {
    auto here = [&](const auto& one) { return one.texture == texture && one.layer == layer; };
    // Shelves and free places on this layer must go, since it will be divided anew. A place left
    // in the list could be given out on top of a later picture.
    std::erase_if(_shelves, here);
    for (auto& [size, spots] : _freeSpots) std::erase_if(spots, here);
    std::erase_if(_freeSpots, [](const auto& spots) { return spots.second.empty(); });
    std::vector<Layer>& layers = _textures[std::size_t(texture)].layers;
    layers[std::size_t(layer)].filled = 0;
    const bool only = _textures.size() == _freeTextures.size() + 1;
    // The other layers were cleared when their own last pictures went, so no shelf or free place
    // still refers to the page.
    if (!only && std::ranges::none_of(layers, &Layer::pictures)) deleteTexture(texture);
}

// Leaves the spot with a place of exactly this size, rim not included. A valid spot of the same
// size stays where it is, and its pixels are overwritten.
void Renderer::assignSpot(Spot& spot, int width, int height) {
    if (valid(spot) && spot.width == width && spot.height == height) return;
    // Release the old place last: if the picture is alone on its page and changes its size, the page stays.
    Spot old = std::exchange(spot, findSpot(width, height));
    release(old);
}

// Tries a released place of exactly the same size first, then a shelf. A picture that is larger
// than a page with its rim gets a texture of its own.
Spot Renderer::findSpot(int width, int height) {
    auto found = _freeSpots.find({width, height});
    if (found != _freeSpots.end()) {
        Spot spot = found->second.back();
        found->second.pop_back();
        if (found->second.empty()) _freeSpots.erase(found);
        ++_textures[std::size_t(spot.texture)].layers[std::size_t(spot.layer)].pictures;
        return spot;
    }
    int fullWidth = width + 2;
    int fullHeight = height + 2;
    if (fullWidth > PAGE || fullHeight > PAGE)
        return {newTexture(fullWidth, fullHeight, 1), 0, _era, 1, 1, width, height};
    Shelf& shelf = shelfFor(fullWidth, fullHeight);
    ++_textures[std::size_t(shelf.texture)].layers[std::size_t(shelf.layer)].pictures;
    // The rim keeps smooth filtering from mixing in the neighbour. On an empty shelf, a picture 30
    // pixels wide takes 32: it starts at x = 1, and the next one at 33.
    int x = std::exchange(shelf.x, shelf.x + fullWidth);
    return {shelf.texture, shelf.layer, _era, x + 1, shelf.y + 1, width, height};
}

// A shelf is a row of pictures of about equal height, which is filled from the left.
Renderer::Shelf& Renderer::shelfFor(int width, int height) {
    const bool large = height > 512;
    const int step = height <= 32 ? 4 : 16;
    // Rounding lets pictures of similar height share a shelf: 18 becomes 20, and 33 becomes 48.
    // Above 512 the height stays exact, but a picture of 600 may use a shelf of up to 780.
    const int shelfHeight = large ? height : (height + step - 1) / step * step;
    // Large pictures have many different heights, so their shelves may be up to 30 % higher than needed.
    const int highest = large ? shelfHeight * 13 / 10 : shelfHeight;
    Shelf* lowest = nullptr;
    for (Shelf& shelf : _shelves) {
        bool fits = shelf.height >= shelfHeight && shelf.height <= highest && shelf.x + width <= PAGE;
        // The lowest shelf that fits wastes the least room.
        if (fits && (!lowest || shelf.height < lowest->height)) lowest = &shelf;
    }
    return lowest ? *lowest : addShelf(shelfHeight, large);
}

// Adds a shelf on the first layer that has room for it.
Renderer::Shelf& Renderer::addShelf(int height, bool large) {
    constexpr int LAYERS = 4;
    for (int texture = 0;; ++texture) {
        if (texture == int(_textures.size())) {
            // This may be the index of a deleted texture, lower than the one just tried. The
            // search goes on there and ends at once, as the layers of a new page are empty.
            texture = newTexture(PAGE, PAGE, LAYERS);
            _textures[std::size_t(texture)].layers.resize(LAYERS);
        }
        std::vector<Layer>& layers = _textures[std::size_t(texture)].layers;
        for (Layer& layer : layers) {
            // Large and small shelves don't share a layer. An empty layer takes the kind that is
            // needed now.
            if (!layer.pictures) layer.large = large;
            if (layer.large != large || layer.filled + height > PAGE) continue;
            _shelves.push_back({texture, int(&layer - layers.data()), layer.filled, height, 0});
            layer.filled += height;
            return _shelves.back();
        }
    }
}

// Here width and height include the rim, while the spot's position is that of the picture inside
// it. The rows must follow each other without gaps.
void Renderer::writePixels(const Spot& spot, int width, int height, const void* pixels) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _textures[std::size_t(spot.texture)].id);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, spot.x - 1, spot.y - 1, spot.layer, width, height, 1, GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
}

void Renderer::upload(Spot& spot, const std::uint32_t* pixels, int stride, int width, int height) {
    assignSpot(spot, width, height);
    std::size_t fullWidth = std::size_t(width) + 2;
    std::size_t fullHeight = std::size_t(height) + 2;
    // The zeros that the loop doesn't overwrite form the transparent rim. They also erase what an
    // earlier picture left there.
    _swapped.assign(fullWidth * fullHeight, 0);
    for (std::size_t y = 1; y <= std::size_t(height); ++y) {
        const std::uint32_t* from = pixels + (y - 1) * std::size_t(stride);
        std::uint32_t* to = &_swapped[y * fullWidth + 1];
        for (int x = 0; x < width; ++x) to[x] = swapped(from[x]);
    }
    writePixels(spot, int(fullWidth), int(fullHeight), _swapped.data());
}

// Unlike in upload(), the size includes the rim, and the pixels are already in the order of the
// texture.
void Renderer::store(Spot& spot, const std::vector<std::uint32_t>& pixels, int width, int height) {
    assignSpot(spot, width - 2, height - 2);
    writePixels(spot, width, height, pixels.data());
}

void Renderer::keep(Spot& spot, int target, int width, int height) {
    // This comes before the binding below, because it may create a texture and bind that one
    // instead.
    assignSpot(spot, width - 2, height - 2);
    glBindFramebuffer(GL_FRAMEBUFFER, _buffers[target]);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _textures[std::size_t(spot.texture)].id);
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, spot.x - 1, spot.y - 1, spot.layer, 0, 0, width, height);
}

void Renderer::bind(int target, int width, int height) {
    if (target == WINDOW) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    } else {
        Texture& texture = _targets[target];
        glBindFramebuffer(GL_FRAMEBUFFER, _buffers[target]);
        if (texture.width < width || texture.height < height) {
            if (texture.id) glDeleteTextures(1, &texture.id);
            // Targets only grow, in steps of 256 pixels. If one of 256 x 256 is asked for 300 x
            // 100, it becomes 512 x 256. Its old content is lost.
            texture.width = (std::max(texture.width, width) + 255) / 256 * 256;
            texture.height = (std::max(texture.height, height) + 255) / 256 * 256;
            glGenTextures(1, &texture.id);
            glActiveTexture(GL_TEXTURE0);
            glBindTexture(GL_TEXTURE_2D, texture.id);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                         nullptr);
            smooth(GL_TEXTURE_2D);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.id, 0);
        }
    }
    // A target may be larger than the picture, which then uses only the corner at 0, 0.
    glViewport(0, 0, width, height);
}

void Renderer::begin(int target, int width, int height, std::uint32_t color, double alpha) {
    bind(target, width, height);
    glClearColor(float(color >> 16 & 255) / 255, float(color >> 8 & 255) / 255, float(color & 255) / 255, float(alpha));
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::submit(Batch& batch, int target, int width, int height) {
    if (!batch.count()) return;
    bind(target, width, height);
    glUseProgram(_program);
    glBindVertexArray(_quads);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    // Asking for new memory spares the driver from waiting until earlier calls have finished with
    // the old content.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.count() * sizeof(Vertex)), nullptr, GL_STREAM_DRAW);
    GLintptr at = 0;
    for (std::span<const Vertex> piece : batch.pieces()) {
        glBufferSubData(GL_ARRAY_BUFFER, at, GLsizeiptr(piece.size_bytes()), piece.data());
        at += GLintptr(piece.size_bytes());
    }
    // Set each time, as mask() leaves another blend function behind.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // The rows of targets and pictures run downwards, those of the window upwards.
    float up = target == WINDOW ? -1 : 1;
    // Maps pixels to the range from -1 to 1. In the window, y = 0 becomes 1, the upper edge; in a
    // target it becomes -1, where the first row of the texture lies.
    glUniform4f(_view, 2.f / float(width), up * 2.f / float(height), -1, -up);
    glActiveTexture(GL_TEXTURE0);
    for (const Batch::Run& run : batch.finish()) {
        glBindTexture(GL_TEXTURE_2D_ARRAY, _textures[std::size_t(run.texture)].id);
        // A run of 100000 vertices takes two calls, with 65536 and 34464. The indices start at 0
        // in each call, so the attributes are moved to the first vertex of the part instead.
        for (std::size_t done = 0; done < run.count; done += QUADS_A_CALL * 4) {
            std::size_t count = std::min(run.count - done, QUADS_A_CALL * 4);
            auto from = [&](std::size_t field) {
                return reinterpret_cast<const void*>((run.first + done) * sizeof(Vertex) + field);
            };
            glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), from(offsetof(Vertex, x)));
            glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), from(offsetof(Vertex, u)));
            glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), from(offsetof(Vertex, factor)));
            glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), from(offsetof(Vertex, offset)));
            glDrawElements(GL_TRIANGLES, GLsizei(count / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
            ++drawCalls;
        }
    }
}

// Multiplies colour and alpha of the target by the alpha of the other target, which suits
// premultiplied colours. The two must differ, since a texture can't be read while it is drawn to.
// The area is that of the last bind().
void Renderer::mask(int target, int by) {
    glBindFramebuffer(GL_FRAMEBUFFER, _buffers[target]);
    glUseProgram(_maskProgram);
    glBindVertexArray(_noVertices);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _targets[by].id);
    glBlendFunc(GL_ZERO, GL_SRC_ALPHA);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++drawCalls;
}

// Waits until the graphics card has drawn everything. The rows of a target come from top to
// bottom, those of the window from bottom to top.
void Renderer::read(int target, int width, int height, std::vector<std::uint32_t>& pixels) {
    pixels.resize(std::size_t(width) * std::size_t(height));
    glBindFramebuffer(GL_FRAMEBUFFER, target == WINDOW ? 0 : _buffers[target]);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}
