/*
 * Rewrites a font file so that it carries another family name, weight and line measures, while the
 * glyph tables are copied as they are. renamedFont() splits the file into tables by tag, has
 * names() build a new name table, patches fields of OS/2, head and hhea in place, and then writes
 * directory and tables afresh. Checksums come after the patches because they cover the patched
 * bytes. Numbers in the file are big-endian, so they are read and written through the two number()
 * functions.
 */
#include "pack/fonts/FontFile.h"

#include <cmath>
#include <cstdint>
#include <map>
#include <stdexcept>

namespace {

constexpr std::size_t HEAD = 12;
constexpr std::size_t ENTRY_SIZE = 16;  // of the directory: tag, checksum, offset, length
constexpr int WINDOWS = 3;

// Takes the highest byte first: 01 90 gives 400. Because of at(), a file that is cut short throws
// std::out_of_range instead of being read past its end.
std::uint32_t number(const std::string& bytes, std::size_t at, int size) {
    std::uint32_t value = 0;
    for (int i = 0; i < size; ++i) value = value << 8 | static_cast<std::uint8_t>(bytes.at(at + i));
    return value;
}

// Drops the bytes above `size`, so a negative number cast to unsigned comes out as two's
// complement: -160 in two bytes is FF 60.
std::string number(std::uint32_t value, int size) {
    std::string bytes;
    for (int i = size - 1; i >= 0; --i) bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}

// Adds the bytes up as big-endian 32-bit words and wraps on overflow. Zeros complete the last
// word, so 53 bytes count as 56.
std::uint32_t sum(const std::string& bytes) {
    std::string padded = bytes;
    padded.resize((bytes.size() + 3) / 4 * 4);
    std::uint32_t total = 0;
    for (std::size_t i = 0; i < padded.size(); i += 4) total += number(padded, i, 4);
    return total;
}

// Turns ASCII into big-endian UTF-16, the encoding that the records written below declare.
std::string wide(const std::string& plain) {
    std::string text;
    for (char letter : plain) text += {'\0', letter};
    return text;
}

std::string names(const std::string& table, const std::string& family, bool bold) {
    enum Name {
        COPYRIGHT = 0,
        FAMILY = 1,
        STYLE = 2,
        UNIQUE = 3,
        FULL = 4,
        POSTSCRIPT = 6,
        LICENCE = 13,
        LICENCE_PLACE = 14,
        OWN = 256
    };
    std::map<std::uint32_t, std::string> texts;
    std::uint32_t strings = number(table, 4, 2);
    for (std::uint32_t i = 0; i < number(table, 2, 2); ++i) {
        std::size_t record = 6 + i * 12;
        std::uint32_t kind = number(table, record + 6, 2);
        if (number(table, record, 2) != WINDOWS) continue;
        bool needed = kind == COPYRIGHT || kind == LICENCE || kind == LICENCE_PLACE || kind >= OWN;
        if (!needed) continue;
        // Text offsets count from the table's string area, not from its start. Where several
        // records share a kind, the last one read stays.
        texts[kind] = table.substr(strings + number(table, record + 10, 2), number(table, record + 8, 2));
    }
    std::string style = bold ? "Bold" : "Regular";
    std::string joined = family;
    std::erase(joined, ' ');
    texts[FAMILY] = wide(family);
    texts[STYLE] = wide(style);
    texts[UNIQUE] = texts[FULL] = wide(family + " " + style);
    texts[POSTSCRIPT] = wide(joined + "-" + style);

    std::string records;
    std::string letters;
    // The format wants records sorted. Platform, encoding and language are the same in all of
    // them, so the map's rising order of kinds is enough.
    for (const auto& [kind, text] : texts) {
        constexpr int UNICODE = 1;
        constexpr int ENGLISH = 0x409;
        for (std::uint32_t value :
             {std::uint32_t{WINDOWS}, std::uint32_t{UNICODE}, std::uint32_t{ENGLISH}, kind,
              static_cast<std::uint32_t>(text.size()), static_cast<std::uint32_t>(letters.size())}) {
            records += number(value, 2);
        }
        letters += text;
    }
    std::uint32_t count = static_cast<std::uint32_t>(texts.size());
    return number(0, 2) + number(count, 2) + number(6 + 12 * count, 2) + records + letters;
}

}  // namespace

std::string renamedFont(const std::string& file, const std::string& family, bool bold, const FontMeasures& measures) {
    std::map<std::string, std::string> tables;
    std::uint32_t count = number(file, 4, 2);
    for (std::uint32_t i = 0; i < count; ++i) {
        std::size_t entry = HEAD + i * ENTRY_SIZE;
        tables[file.substr(entry, 4)] = file.substr(number(file, entry + 8, 4), number(file, entry + 12, 4));
    }
    // This check also protects the uses of [] below, which would add an empty table for a missing
    // tag.
    if (!tables.contains("name") || !tables.contains("OS/2") || !tables.contains("head") || !tables.contains("hhea")) {
        throw std::runtime_error("A font without names");
    }
    tables["name"] = names(tables["name"], family, bold);
    constexpr int BOLD = 700;
    constexpr int PLAIN = 400;
    tables["OS/2"].replace(4, 2, number(bold ? BOLD : PLAIN, 2));
    constexpr std::uint32_t BOLD_STYLE = 1 << 5;
    constexpr std::uint32_t PLAIN_STYLE = 1 << 6;
    tables["OS/2"].replace(62, 2, number(bold ? BOLD_STYLE : PLAIN_STYLE, 2));
    // Fewer units to the em make the letters larger. With 1000 units and a factor of 1.25, the em
    // becomes 800; an ascent of 0.9 is then stored as 720 and a descent of 0.2 as -160.
    double size = std::round(number(tables["head"], 18, 2) / measures.letters);  // in the font's own units
    auto units = [&](double part) { return number(static_cast<std::uint32_t>(std::lround(part * size)), 2); };
    tables["head"].replace(18, 2, units(1));
    tables["hhea"].replace(4, 4, units(measures.ascent) + units(-measures.descent));
    tables["head"].replace(44, 2, number(bold ? 1 : 0, 2));
    tables["head"].replace(8, 4, number(0, 4));  // the checksum of the whole file, filled in below

    // The old header can stay, since the number of tables has not changed.
    std::string directory = file.substr(0, HEAD);
    std::string body;
    std::size_t start = HEAD + ENTRY_SIZE * tables.size();
    std::size_t head = 0;
    for (const auto& [tag, table] : tables) {
        if (tag == "head") head = start + body.size();
        directory += tag + number(sum(table), 4) + number(static_cast<std::uint32_t>(start + body.size()), 4) +
                     number(static_cast<std::uint32_t>(table.size()), 4);
        body += table;
        // Padding starts the next table at a multiple of four. The directory keeps the length
        // without padding.
        body.resize((body.size() + 3) / 4 * 4);
    }
    std::string renamed = directory + body;
    constexpr std::uint32_t WHOLE = 0xB1B0AFBA;
    // Both the sum of the head table and this one are taken while the field is zero. Filling in
    // the difference makes the whole file add up to WHOLE.
    renamed.replace(head + 8, 4, number(WHOLE - sum(renamed), 4));
    return renamed;
}
