/*
 * Exercises the process-wide Library, which takes whole LibraryFile objects and hands out their
 * entries by name. The first case compares counts of open descriptors around repeated adds. The
 * second builds its pictures in memory and follows them from the writer through the lookups into
 * an Image and a symbol playing on the stage, while a log target collects complaints.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/Loop.h"
#include "platform/Image.h"
#include "platform/Library.h"
#include "tests/platform/Display.h"

// A client that starts again in the same process adds the same library again.
TEST_CASE("library: adding the same fonts again opens no more files") {
    // The iterator's own descriptor is counted too, but equally in both counts, so it cancels out.
    // Counting uses the iterator up, hence a new one per call.
    auto open = [] {
        const std::filesystem::directory_iterator files("/proc/self/fd");
        return std::distance(begin(files), end(files));
    };
    LibraryWriter writer;
    // The path is relative, so the test must run from the directory that holds build; otherwise
    // the iterator throws.
    for (const auto& font : std::filesystem::directory_iterator("build/pack/fonts")) {
        std::ifstream file(font.path(), std::ios::binary);
        const std::vector<std::uint8_t> bytes(std::istreambuf_iterator<char>(file), {});
        writer.addFont(font.path().stem().string(), bytes);
    }
    Library::add(std::make_shared<LibraryFile>(writer.file()));
    // Counted after the first add, which may open files; only the repeats must not. Each repeat is
    // a new LibraryFile with equal bytes, so recognising the same object would not be enough.
    const auto before = open();
    for (int i = 0; i < 3; ++i) Library::add(std::make_shared<LibraryFile>(writer.file()));
    CHECK(open() == before);
}

TEST_CASE("library: pictures and symbols are found by name, and broken entries are logged") {
    Display display;
    std::vector<std::string> errors;
    // errors is declared before log and so outlives it, as the callback holds a reference.
    LogTarget log([&](const LogLine& line) { errors.emplace_back(line.text); });
    std::string red = make<Bitmap>(4, 4, 0xFF0000, 1)->png();
    std::string blue = make<Bitmap>(8, 4, 0x0000FF, 1)->png();
    auto bytes = [](const std::string& text) {
        return LibraryFile::Bytes(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
    };
    LibraryWriter writer;
    writer.addPicture("RedBMD", {4, 4, bytes(red)});
    writer.addPicture("BlueBMD", {8, 4, bytes(blue)});
    writer.addPicture("BtnUpBMD", {4, 4, bytes(red), LibraryFile::Grid{1, 1, 2, 2}});
    writer.addPicture("BtnDownBMD", {8, 4, bytes(blue), LibraryFile::Grid{2, 1, 2, 2}});
    // Claims 40 by 40 while its PNG is 4 by 4. Adding still succeeds, and the lookup below gives
    // null.
    writer.addPicture("WrongBMD", {40, 40, bytes(red)});
    writer.addSymbol("BlinkMC", {10, {{"RedBMD", 1, 2}, {"BlueBMD", -4, 0}}});
    writer.addFont("Broken", bytes("no font"));
    Library::add(std::make_shared<LibraryFile>(writer.file()));
    CHECK(errors.size() == 1);

    CHECK(Library::bitmap("RedBMD")->pixel(1, 1) == 0xFFFF0000);
    CHECK(Library::bitmap("RedBMD") == Library::bitmap("RedBMD"));
    CHECK(Library::bitmap("GreenBMD") == nullptr);
    CHECK(Library::bitmap("WrongBMD") == nullptr);
    CHECK(Library::symbol("RedBMD") == nullptr);
    CHECK(errors.size() == 2);

    // A stretched picture only needs its size, and keeps it when its skin changes.
    auto skin = make<Image>(Library::bitmap("BtnUpBMD"));
    CHECK(skin->extent() == Rectangle{0, 0, 4, 4});
    skin->setBitmap(Library::bitmap("BtnDownBMD"));
    CHECK(skin->extent() == Rectangle{0, 0, 8, 4});
    skin->setGridSize(30, 20);
    skin->setBitmap(Library::bitmap("BtnUpBMD"));
    CHECK(skin->extent() == Rectangle{0, 0, 30, 20});
    // BlueBMD has no grid, so the 30 by 20 set above no longer applies and the extent is the
    // bitmap's own.
    skin->setBitmap(Library::bitmap("BlueBMD"));
    CHECK(skin->extent() == Rectangle{0, 0, 8, 4});

    auto blink = Library::symbol("BlinkMC");
    REQUIRE(blink);
    stage().addChild(blink);
    CHECK(blink->extent() == Rectangle{1, 2, 4, 4});
    // At frame rate 10 a frame lasts 1000 / 10 = 100 ms, so this reaches the second frame once the
    // loop has turned.
    display.clock.advance(100);
    Loop::turn();
    CHECK(blink->extent() == Rectangle{-4, 0, 8, 4});
}
