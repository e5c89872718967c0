#include "platform/Library.h"

#include <algorithm>

#include "base/Error.h"
#include "base/Log.h"
#include "base/Loop.h"
#include "base/PerClient.h"
#include "platform/Fonts.h"
#include "platform/Image.h"

namespace {

const Logger theLog("Library");
PerClient<std::vector<std::shared_ptr<const LibraryFile>>> files;

// A picture's entry in the last library file that has its name, and the unpacked bitmap. The map outlives the client,
// so that a restarted client finds its pictures unpacked.
struct Unpacked {
    std::shared_ptr<const LibraryFile> file;
    const LibraryFile::Picture* picture = nullptr;
    std::optional<std::shared_ptr<Bitmap>> bitmap;  // empty until it is unpacked; null if that has failed
};
std::map<std::string, Unpacked> bitmaps;

bool isSame(const LibraryFile::Picture& one, const LibraryFile::Picture& other) {
    return one.grid == other.grid && std::ranges::equal(one.png, other.png);
}

// Searches all files, the last one first: its entries replace those of earlier files.
template <class T>
const T* find(const T* (LibraryFile::*get)(std::string_view) const, const std::string& name) {
    for (std::size_t i = files->size(); i--;)
        if (const T* found = ((*files)[i].get()->*get)(name)) return found;
    return nullptr;
}

Bitmap::Pixels unpack(const LibraryFile::Picture& picture) {
    Bitmap::Pixels pixels = Bitmap::decode({reinterpret_cast<const char*>(picture.png.data()), picture.png.size()});
    if (pixels.width != picture.width || pixels.height != picture.height)
        throw Error(2124, "A picture of the library has another size than the library says");
    return pixels;
}

// Logs errors of `part`: the game can do without one of its fonts or pictures.
void tryPart(const std::string& name, const std::function<void()>& part) {
    try {
        part();
    } catch (const std::exception& error) {
        theLog.error("{}: {}", name, error.what());
    }
}

std::shared_ptr<Bitmap> bitmapOf(const LibraryFile::Picture& picture, Bitmap::Pixels pixels) {
    auto bitmap = make<Bitmap>(std::move(pixels));
    if (const auto& grid = picture.grid)
        bitmap->grid = Rectangle{double(grid->x), double(grid->y), double(grid->width), double(grid->height)};
    return bitmap;
}

class Symbol : public Container {
public:
    explicit Symbol(const LibraryFile::Symbol& symbol) : _frames(symbol.frames) {
        addChild(_image);
        show();
        if (symbol.frameRate <= 0 || _frames.size() < 2) return;
        _timer = make<Timer>(Milliseconds(1s) / symbol.frameRate);
        _timer->tick.add(on<&Symbol::next>(this));
        _timer->start();
    }

private:
    void next() {
        _at = (_at + 1) % _frames.size();
        if (onDisplay()) show();
    }
    void show() {
        const LibraryFile::Frame& frame = _frames[_at];
        _image->setBitmap(Library::bitmap(frame.picture));
        _image->move(frame.x, frame.y);
    }

    const std::vector<LibraryFile::Frame> _frames;
    std::shared_ptr<Image> _image = make<Image>();
    std::shared_ptr<Timer> _timer;
    std::size_t _at = 0;
};

}  // namespace

void Library::add(std::shared_ptr<const LibraryFile> file) {
    files->push_back(file);
    for (const auto& [name, face] : file->fonts()) tryPart(name, [&] { Fonts::add(name, face); });
    for (const auto& [name, picture] : file->pictures()) {
        Unpacked& known = bitmaps[name];
        const bool done = known.bitmap && isSame(*known.picture, picture);
        known = {file, &picture, done ? known.bitmap : std::nullopt};
        if (done) continue;
        // The first function holds the file until the worker thread has finished.
        Loop::work(
            [file, &picture] {
                try {
                    return unpack(picture);
                } catch (const std::exception&) {  // bitmap() tries again and logs the error
                    return Bitmap::Pixels{};
                }
            },
            [name, &picture](Bitmap::Pixels pixels) {
                Unpacked& known = bitmaps[name];
                const bool wanted = known.picture == &picture && !known.bitmap;
                if (wanted && !pixels.data.empty()) known.bitmap = bitmapOf(picture, std::move(pixels));
            });
    }
}

std::shared_ptr<Bitmap> Library::bitmap(const std::string& name) {
    const LibraryFile::Picture* picture = find(&LibraryFile::picture, name);
    if (!picture) return nullptr;
    auto& bitmap = bitmaps[name].bitmap;
    if (!bitmap) {
        bitmap.emplace();  // stays null if unpacking fails, so that it isn't tried again
        tryPart(name, [&] { *bitmap = bitmapOf(*picture, unpack(*picture)); });
    }
    return *bitmap;
}

std::shared_ptr<Container> Library::symbol(const std::string& name) {
    const LibraryFile::Symbol* symbol = find(&LibraryFile::symbol, name);
    if (!symbol || symbol->frames.empty()) return nullptr;
    return make<Symbol>(*symbol);
}

const std::string* Library::text(const std::string& name) {
    return find(&LibraryFile::text, name);
}
