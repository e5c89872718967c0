/*
 * Runs the fuzz target on the stored corpus as an ordinary test, and compares the number of living
 * objects before and after each file. The path is relative, so the test has to start in the folder
 * that contains fuzz.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/Error.h"
#include "base/Object.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);

TEST_CASE("fuzzer corpus: each input is read or refused, and leaves no objects behind") {
    int before = Object::alive();
    int inputs = 0;
    takeErrors([](auto&) {});  // refused inputs report errors
    for (const auto& file : std::filesystem::directory_iterator("fuzz/corpus")) {
        CAPTURE(file.path().filename().string());
        std::ifstream stream(file.path(), std::ios::binary);
        std::string input(std::istreambuf_iterator<char>(stream), {});
        LLVMFuzzerTestOneInput(reinterpret_cast<const std::uint8_t*>(input.data()), input.size());
        REQUIRE(Object::alive() == before);
        ++inputs;
    }
    // Without this check, an empty corpus would pass.
    CHECK(inputs > 0);
    takeErrors(nullptr);
}
