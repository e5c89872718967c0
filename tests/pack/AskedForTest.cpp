#include <doctest/doctest.h>

#include <algorithm>
#include <cstdio>
#include <set>

#include "model/prototype/TutorialSteps.h"
#include "pack/tables/GameTables.h"
#include "pack/tables/TableChecker.h"
#include "pack/texts/Texts.h"
#include "service/language/OwnWords.h"
#include "tests/pack/Quoted.h"

namespace {

// The paths of all files that the pack makes, as castovar-pack lists them. Empty if that program isn't built, or is
// older than its sources.
std::set<std::string> packed() {
    std::set<std::string> paths;
    auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("castovar-pack");
    if (!std::filesystem::exists(program)) return paths;
    for (const auto& source : std::filesystem::recursive_directory_iterator("pack"))
        if (source.last_write_time() > std::filesystem::last_write_time(program)) return paths;
    // By a relative path, because the project's path may contain blanks.
    FILE* list = popen((std::filesystem::relative(program).string() + " --list").c_str(), "r");
    for (char line[500]; std::fgets(line, sizeof line, list);) {
        std::string text = line;
        paths.insert(text.substr(text.find(' ') + 1, text.find('\n') - text.find(' ') - 1));
    }
    CHECK(pclose(list) == 0);
    return paths;
}

}  // namespace

TEST_CASE("pack: has every text and every field of the tables that the code uses") {
    Texts texts = allTexts("en");
    texts.insert(std::begin(OWN_WORDS), std::end(OWN_WORDS));
    // The texts that every server has. A key that ends with a point stands for all that begin so.
    std::set<std::string> common;
    std::ifstream list("tests/pack/ServersTexts.txt");
    for (std::string key; std::getline(list, key);) common.insert(key);
    int asked = 0;
    for (std::string text : quoted("src")) {
        if (!text.starts_with("CodeString.")) continue;
        text = text.substr(0, text.find('/'));  // in the tutorial, "/" precedes a part of a screen
        CAPTURE(text);                          // the code may build keys from their beginnings
        auto next = texts.lower_bound(text);
        CHECK((next != texts.end() && next->first.starts_with(text)));
        ++asked;
        for (auto last = texts.contains(text) ? std::next(next) : texts.end(); next != last; ++next) {
            const std::string& key = next->first;
            if (!key.starts_with(text)) break;
            const bool isCommon = common.contains(key) || common.contains(key.substr(0, key.rfind('.') + 1));
            const bool isOwn = std::ranges::count(OWN_WORDS, key, [](auto& own) { return own.first; }) > 0;
            CHECK_MESSAGE(isCommon != isOwn, key << ": other servers lack it, so its English belongs to OwnWords.h");
        }
    }
    CHECK(asked > 0);

    std::set<std::string> fields;
    for (const Value& line : GameTables::game().records("_Field"))
        for (const Value& field : line["fields"].list()) fields.insert(field.text());
    const Value step = tutorialSteps().front();  // from the client's own table
    for (const auto& [field, value] : step.map()) fields.insert(field);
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
        // These functions take a key: they would find no text for a literal word.
        for (const std::string read : {"getString(", "getStringWithTokens("}) {
            for (std::size_t at = code.find(read); at != code.npos; at = code.find(read, at)) {
                at = code.find_first_not_of(" \n", at + read.size());
                INFO(entry.path().string(), ": ", code.substr(at, 40));
                CHECK((code[at] != '"' || code.substr(at).starts_with("\"CodeString.")));
            }
        }
    }
}

TEST_CASE("pack: makes every picture, sheet and sound that the tables and the code name") {
    const std::set<std::string> paths = packed();
    if (paths.empty()) {
        MESSAGE("castovar-pack is not built, or older than its sources: nothing to look at");
        return;
    }
    for (const std::string& fault : missingArt(GameTables::game(), paths)) FAIL_CHECK(fault);
    for (std::string path : quoted("src")) {
        if (!path.starts_with("sounds/") || !path.ends_with(".mp3")) continue;
        if (auto at = path.find("LOCALIZATION_VO_SEGMENT"); at != path.npos) path.replace(at, 23, "001_en");
        CAPTURE(path);
        CHECK(paths.contains(path));
    }
}
