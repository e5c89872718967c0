#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The file in which the interface library keeps its pictures, symbols, fonts and texts by name: the pack writes this
// file, the client loads it. docs/interface-library.md describes its bytes. Functions that take a name return null if
// the file has no such entry.
class LibraryFile {
public:
    using Bytes = std::span<const std::uint8_t>;

    // The middle cell of a picture that is stretched by nine slices.
    struct Grid {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
        bool operator==(const Grid&) const = default;
    };
    struct Picture {
        int width = 0;
        int height = 0;
        Bytes png;  // a PNG file, which Library unpacks
        std::optional<Grid> grid = {};
    };
    // One picture of a symbol, shown with its upper left corner at (x, y) of the symbol.
    struct Frame {
        std::string picture;
        int x = 0;
        int y = 0;
    };
    struct Symbol {
        int frameRate = 0;  // pictures per second; 0 for a symbol that doesn't move
        std::vector<Frame> frames;
    };

    // Takes a whole file. Throws an Error when it is no library, or is cut short or damaged.
    explicit LibraryFile(std::vector<std::uint8_t> file);
    LibraryFile(const LibraryFile&) = delete;  // its entries point into its bytes
    LibraryFile& operator=(const LibraryFile&) = delete;

    const Picture* picture(std::string_view name) const;
    const Symbol* symbol(std::string_view name) const;
    const Bytes* font(std::string_view name) const;
    const std::string* text(std::string_view name) const;

    template <class T>
    using Entries = std::map<std::string, T, std::less<>>;
    const Entries<Picture>& pictures() const { return _pictures; }
    const Entries<Symbol>& symbols() const { return _symbols; }
    const Entries<Bytes>& fonts() const { return _fonts; }

private:
    std::vector<std::uint8_t> _file;
    Entries<Picture> _pictures;
    Entries<Symbol> _symbols;
    Entries<Bytes> _fonts;
    Entries<std::string> _texts;
};

// Builds a library file from its entries. Names must be unique within their kind. The pictures of a symbol may be added
// after it.
class LibraryWriter {
public:
    LibraryWriter();
    void addPicture(std::string_view name, const LibraryFile::Picture& picture);
    void addSymbol(std::string_view name, const LibraryFile::Symbol& symbol);
    void addFont(std::string_view name, LibraryFile::Bytes face);
    void addText(std::string_view name, std::string_view text);
    std::vector<std::uint8_t> file() const;

private:
    std::vector<std::uint8_t> _file;
};
