#include <doctest/doctest.h>

#include <set>

#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "tests/pack/Quoted.h"

TEST_CASE("the code asks for no text and no field of the tables that isn't there") {
    const Texts texts = allTexts("en");
    int asked = 0;
    for (const std::string& text : quoted("src")) {
        if (!text.starts_with("CodeString.")) continue;
        CAPTURE(text);  // the code may put keys together from their beginnings
        auto next = texts.lower_bound(text);
        CHECK((next != texts.end() && next->first.starts_with(text)));
        ++asked;
    }
    CHECK(asked > 0);

    const GameTables tables;
    std::set<std::string> fields;
    for (const Value& line : tables.records("_Field"))
        for (const Value& field : line["fields"].list()) fields.insert(field.text());
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        if (entry.path().extension() != ".cpp") continue;
        std::ifstream file(entry.path());
        std::string code{std::istreambuf_iterator<char>(file), {}};
        for (const std::string read : {"getValue(\"", "getUnsafeValue(\""}) {
            for (std::size_t at = code.find(read); at != code.npos; at = code.find(read, at)) {
                at += read.size();
                std::string field = code.substr(at, code.find('"', at) - at);
                INFO(entry.path().string(), ": ", field);
                CHECK(fields.contains(field));
            }
        }
    }
}
