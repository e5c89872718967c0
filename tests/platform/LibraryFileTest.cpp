/*
 * Writes a small library with LibraryWriter, reads it back through LibraryFile and then checks
 * what the reader refuses. Both cases start from the bytes of sample(): the first looks up entries
 * of every kind by name, the second cuts or alters those bytes and adds three files that break a
 * rule between entries or fields.
 */
#include <doctest/doctest.h>

#include "base/Error.h"
#include "base/LibraryFile.h"

namespace {

std::vector<std::uint8_t> sample() {
    std::vector<std::uint8_t> png{1, 2, 3}, face(300, 7);
    LibraryWriter writer;
    // -20, 300 and 1600 do not fit an unsigned byte, so a field stored too narrowly would fail the
    // first case. Both frames name pictures added below, because a frame without its picture gets
    // the file refused.
    writer.addSymbol("ArrowMC", {12, {{"Arrow0", -20, -8}, {"Arrow1", 4, 300}}});
    writer.addPicture("Arrow0", {40, 16, png});
    writer.addPicture("Arrow1", {41, 1600, png, LibraryFile::Grid{10, 12, 31, 1}});
    writer.addFont("Agency", face);
    writer.addText("OpenSansBoldXML", "<font/>");
    return writer.file();
}

}  // namespace

TEST_CASE("library file: all entries are read as they were written") {
    LibraryFile library(sample());
    REQUIRE(library.picture("Arrow1"));
    CHECK(library.picture("Arrow1")->height == 1600);
    CHECK(library.picture("Arrow1")->png[2] == 3);
    CHECK(library.picture("Arrow1")->grid == LibraryFile::Grid{10, 12, 31, 1});
    CHECK_FALSE(library.picture("Arrow0")->grid);
    CHECK(library.picture("arrow1") == nullptr);
    REQUIRE(library.symbol("ArrowMC"));
    CHECK(library.symbol("ArrowMC")->frameRate == 12);
    CHECK(library.symbol("ArrowMC")->frames[0].x == -20);
    CHECK(library.symbol("ArrowMC")->frames[1].y == 300);
    CHECK(library.font("Agency")->size() == 300);
    CHECK(*library.text("OpenSansBoldXML") == "<font/>");
}

TEST_CASE("library file: incomplete files are refused, and damaged ones do no harm") {
    const std::vector<std::uint8_t> whole = sample();
    for (std::size_t length = 0; length < whole.size(); ++length)
        CHECK_THROWS_AS(LibraryFile({whole.begin(), whole.begin() + std::ptrdiff_t(length)}), Error);

    for (std::size_t at = 0; at < whole.size(); ++at) {
        // No mask is zero, so the byte really changes: 0x0C becomes 0x0D, 0x73 or 0xF3.
        for (int change : {1, 0x7F, 0xFF}) {
            std::vector<std::uint8_t> damaged = whole;
            damaged[at] = std::uint8_t(damaged[at] ^ change);
            // A changed byte may still leave a readable file, so loading and Error are both
            // accepted; another exception type fails the test.
            try {
                LibraryFile library(std::move(damaged));
                for (auto& [name, picture] : library.pictures()) CHECK(picture.png.size() <= whole.size());
            } catch (const Error&) {
            }
        }
    }

    LibraryWriter twice, lonely, wide;
    twice.addText("A", "");
    twice.addText("A", "");
    lonely.addSymbol("ArrowMC", {0, {{"Missing", 0, 0}}});
    // The grid reaches 5 + 6 = 11 in a picture 10 wide. Arrow1's ends at 10 + 31 = 41, exactly its
    // width, and is accepted.
    wide.addPicture("WindowBMD", {10, 10, {}, LibraryFile::Grid{5, 5, 6, 1}});
    CHECK_THROWS_AS(LibraryFile{wide.file()}, Error);
    CHECK_THROWS_AS(LibraryFile{twice.file()}, Error);
    CHECK_THROWS_AS(LibraryFile{lonely.file()}, Error);
}
