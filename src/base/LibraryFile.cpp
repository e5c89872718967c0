/*
 * Reads and writes a file of named entries: a mark, the length of the whole file, then for each
 * entry its kind, its name and its content. The constructor of LibraryFile goes through the
 * entries once with a Reader and sorts them into a map for each kind; the lookups only search
 * these maps. LibraryWriter appends entries in the same layout, so each add function and the code
 * that reads its kind must change together. Numbers are stored with the highest byte first.
 */
#include "base/LibraryFile.h"

#include <algorithm>
#include <stdexcept>

#include "base/Error.h"

namespace {

constexpr int BAD_LIBRARY = 2101;
// The comparison also fails if a transfer has converted the line ends, since "\r\n" is part of the
// mark.
constexpr std::string_view MARK = "CVLIB\r\n\x01";  // the last byte is the version
constexpr int LENGTH_SIZE = 4;
// The length of a name is stored in one byte.
constexpr std::size_t LONGEST_NAME = 255;

// These values are stored in the files: changing one makes existing libraries unreadable.
enum Kind : std::uint8_t { PICTURE = 1, SYMBOL = 2, FONT = 3, TEXT = 4, STRETCHED_PICTURE = 5 };

[[noreturn]] void refuse(const std::string& reason) {
    throw Error(BAD_LIBRARY, "The interface library can't be read: " + reason + ".");
}

// Reads entries from a file that it doesn't own. Checks each length before using it.
class Reader {
public:
    explicit Reader(LibraryFile::Bytes file) : _rest(file) {}
    bool ends() const { return _rest.empty(); }

    // Takes the next bytes as a view, without copying them. The count is checked first because
    // first() and subspan() don't allow more than there is.
    LibraryFile::Bytes bytes(std::size_t count) {
        if (count > _rest.size()) refuse("it ends too early");
        LibraryFile::Bytes taken = _rest.first(count);
        _rest = _rest.subspan(count);
        return taken;
    }
    // The bytes 01 2C give 1 * 256 + 44 = 300. `size` may be at most 4, or the highest bytes would
    // be shifted out.
    std::uint32_t number(int size) {
        std::uint32_t value = 0;
        for (std::uint8_t byte : bytes(std::size_t(size))) value = value << 8 | byte;
        return value;
    }
    LibraryFile::Bytes block() { return bytes(number(4)); }
    std::string name() { return text(bytes(number(1))); }
    static std::string text(LibraryFile::Bytes bytes) { return {bytes.begin(), bytes.end()}; }

private:
    LibraryFile::Bytes _rest;
};

LibraryFile::Picture readPicture(Reader& reader, const std::string& name, bool stretched) {
    LibraryFile::Picture picture;
    picture.width = int(reader.number(2));
    picture.height = int(reader.number(2));
    if (!picture.width || !picture.height) refuse(name + " has no size");
    if (stretched) {
        LibraryFile::Grid grid;
        for (int* side : {&grid.x, &grid.y, &grid.width, &grid.height}) *side = int(reader.number(2));
        // The grid may touch the edge: in a picture 30 wide, x = 10 and width = 20 fit. The
        // numbers have 16 bits each, so the sums can't overflow an int.
        bool fits = grid.x + grid.width <= picture.width && grid.y + grid.height <= picture.height;
        if (!fits || !grid.width || !grid.height) refuse(name + " has a grid that doesn't fit it");
        picture.grid = grid;
    }
    picture.png = reader.block();
    return picture;
}

// Doesn't look up the pictures of the frames, since they may come later in the file; the
// constructor does so at the end.
LibraryFile::Symbol readSymbol(Reader& reader) {
    LibraryFile::Symbol symbol;
    symbol.frameRate = int(reader.number(1));
    std::uint32_t count = reader.number(2);
    for (std::uint32_t i = 0; i < count; ++i) {
        LibraryFile::Frame frame;
        frame.picture = reader.name();
        // Positions may be negative: 65531 becomes -5.
        frame.x = std::int16_t(reader.number(2));
        frame.y = std::int16_t(reader.number(2));
        symbol.frames.push_back(std::move(frame));
    }
    return symbol;
}

template <class T>
void enter(LibraryFile::Entries<T>& entries, const std::string& name, T entry) {
    // emplace() leaves an existing entry as it is and reports that nothing was added. Names need
    // to be unique only within one map, so a picture and a symbol may share theirs.
    if (!entries.emplace(name, std::move(entry)).second) refuse("it holds " + name + " twice");
}

// The maps compare with std::less<>, so the search needs no std::string made from the name. The
// pointer stays valid as long as the LibraryFile, whose maps don't change after its construction.
template <class T>
const T* find(const LibraryFile::Entries<T>& entries, std::string_view name) {
    auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second;
}

// Writes 300 in two bytes as 01 2C, but refuses it in one, because 300 >> 8 isn't 0. Negative
// values turn into huge ones as std::size_t and are refused as well.
void writeNumber(std::vector<std::uint8_t>& file, std::size_t value, int size) {
    if (value >> 8 * size) throw std::length_error("A length doesn't fit into the interface library.");
    for (int i = size; i--;) file.push_back(std::uint8_t(value >> 8 * i));
}

void writeName(std::vector<std::uint8_t>& file, std::string_view name) {
    if (name.empty() || name.size() > LONGEST_NAME)
        throw std::length_error("No name for a library: " + std::string(name));
    writeNumber(file, name.size(), 1);
    file.insert(file.end(), name.begin(), name.end());
}

void writeBlock(std::vector<std::uint8_t>& file, LibraryFile::Bytes block) {
    writeNumber(file, block.size(), 4);
    file.insert(file.end(), block.begin(), block.end());
}

}  // namespace

// Pictures and fonts are views into _file, which therefore must not be changed after this; names
// and texts are copies.
LibraryFile::LibraryFile(std::vector<std::uint8_t> file) : _file(std::move(file)) {
    Reader reader(_file);
    // The size is compared first so that a very short file is reported as another kind of file,
    // not as one that ends too early.
    if (_file.size() < MARK.size() || Reader::text(reader.bytes(MARK.size())) != MARK)
        refuse("it is another kind of file");
    // The stored length counts the whole file, including the mark and the length itself.
    if (reader.number(LENGTH_SIZE) != _file.size()) refuse("it isn't as long as it should be");
    while (!reader.ends()) {
        std::uint32_t kind = reader.number(1);
        std::string name = reader.name();
        if (kind == PICTURE || kind == STRETCHED_PICTURE) {
            enter(_pictures, name, readPicture(reader, name, kind == STRETCHED_PICTURE));
        } else if (kind == SYMBOL) {
            enter(_symbols, name, readSymbol(reader));
        } else if (kind == FONT) {
            enter(_fonts, name, reader.block());
        } else if (kind == TEXT) {
            enter(_texts, name, Reader::text(reader.block()));
        } else {
            refuse(name + " is of an unknown kind");
        }
    }
    // Only now are all pictures known, whatever the order of the entries.
    for (auto& [name, symbol] : _symbols) {
        if (symbol.frames.empty()) refuse(name + " has no pictures");
        for (const Frame& frame : symbol.frames)
            if (!picture(frame.picture)) refuse(name + " lacks its picture " + frame.picture);
    }
}

const LibraryFile::Picture* LibraryFile::picture(std::string_view name) const {
    return find(_pictures, name);
}

const LibraryFile::Symbol* LibraryFile::symbol(std::string_view name) const {
    return find(_symbols, name);
}

const LibraryFile::Bytes* LibraryFile::font(std::string_view name) const {
    return find(_fonts, name);
}

const std::string* LibraryFile::text(std::string_view name) const {
    return find(_texts, name);
}

LibraryWriter::LibraryWriter() : _file(MARK.begin(), MARK.end()) {
    // Leaves room for the length, which file() fills in.
    _file.resize(MARK.size() + LENGTH_SIZE);
}

// Puts the length into a copy, so entries can still be added afterwards and file() called again.
std::vector<std::uint8_t> LibraryWriter::file() const {
    std::vector<std::uint8_t> length;
    writeNumber(length, _file.size(), LENGTH_SIZE);
    std::vector<std::uint8_t> whole = _file;
    std::copy(length.begin(), length.end(), whole.begin() + MARK.size());
    return whole;
}

void LibraryWriter::addPicture(std::string_view name, const LibraryFile::Picture& picture) {
    // The kind alone tells the reader whether four numbers for the grid follow the size.
    _file.push_back(picture.grid ? STRETCHED_PICTURE : PICTURE);
    writeName(_file, name);
    writeNumber(_file, std::size_t(picture.width), 2);
    writeNumber(_file, std::size_t(picture.height), 2);
    if (picture.grid)
        for (int side : {picture.grid->x, picture.grid->y, picture.grid->width, picture.grid->height})
            writeNumber(_file, std::size_t(side), 2);
    writeBlock(_file, picture.png);
}

void LibraryWriter::addSymbol(std::string_view name, const LibraryFile::Symbol& symbol) {
    _file.push_back(SYMBOL);
    writeName(_file, name);
    writeNumber(_file, std::size_t(symbol.frameRate), 1);
    writeNumber(_file, symbol.frames.size(), 2);
    for (const LibraryFile::Frame& frame : symbol.frames) {
        writeName(_file, frame.picture);
        // As a 16-bit number -5 becomes 65531, which writeNumber() accepts; readSymbol() turns it
        // back.
        writeNumber(_file, std::uint16_t(frame.x), 2);
        writeNumber(_file, std::uint16_t(frame.y), 2);
    }
}

void LibraryWriter::addFont(std::string_view name, LibraryFile::Bytes face) {
    _file.push_back(FONT);
    writeName(_file, name);
    writeBlock(_file, face);
}

void LibraryWriter::addText(std::string_view name, std::string_view text) {
    _file.push_back(TEXT);
    writeName(_file, name);
    writeBlock(_file, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}
