#include <doctest/doctest.h>

#include <algorithm>
#include <cstdio>
#include <set>

#include "model/prototype/TutorialSteps.h"
#include "pack/tables/GameTables.h"
#include "pack/tables/TableChecker.h"
#include "pack/texts/Texts.h"
#include "service/language/OwnWords.h"
#include "tests/model/GameData.h"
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

std::string textOf(const std::filesystem::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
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
        const bool begins = text.ends_with('.') || text == "CodeString.FacebookShare";
        CHECK((next != texts.end() && (begins ? next->first.starts_with(text) : next->first == text)));
        ++asked;
        for (auto last = texts.contains(text) ? std::next(next) : texts.end(); next != last; ++next) {
            const std::string& key = next->first;
            if (!key.starts_with(text)) break;
            const bool isCommon = common.contains(key) || common.contains(key.substr(0, key.rfind('.') + 1));
            const bool isOwn = std::ranges::count(OWN_WORDS, key, [](auto& own) { return own.first; }) > 0;
            const bool isRule = std::ranges::find(RULE_TEXTS, key) != std::end(RULE_TEXTS);
            CHECK_MESSAGE(isCommon + isOwn + isRule == 1,
                          key << ": other servers lack it, so its English belongs to OwnWords.h");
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
        const std::string code = textOf(entry.path());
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

TEST_CASE("pack: the tables have every constant that the code asks for, and name only scores and stats that it knows") {
    std::set<std::string> constants;
    for (const Value& constant : GameTables::game().records("Constant")) constants.insert(constant["key"].text());
    int asked = 0;
    for (const char* folder : {"src", "server"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (!entry.is_regular_file()) continue;
            const std::string code = textOf(entry.path()), read = "constant(\"";
            for (std::size_t at = code.find(read); at != code.npos; at = code.find(read, at)) {
                at += read.size();
                const std::size_t end = code.find('"', at);
                const std::string key = code.substr(at, end - at);
                INFO(entry.path().string(), ": ", key);
                const auto found = constants.lower_bound(key);
                const bool isWhole = code[end + 1] == ')';  // otherwise the code builds the key from this beginning
                CHECK((found != constants.end() && (isWhole ? *found == key : found->starts_with(key))));
                ++asked;
            }
        }
    }
    CHECK(asked > 0);

    // A modifier of a misspelt stat does nothing. The tables' checker finds only those that are shown.
    const std::vector<std::string> counted = quoted("server"), read = quoted("src");
    for (const Value& modifier : GameTables::game().records("StatMod")) {
        const std::string& stat = modifier["stat"].text();
        CHECK_MESSAGE(std::ranges::count(counted, stat) + std::ranges::count(read, stat) > 0, "no code names the stat ",
                      stat);
    }
    for (const char* table : {"Achievement", "Event"}) {
        for (const Value& record : GameTables::game().records(table)) {
            std::string score = record["scoreKey"].text();
            // an event's own score is "Event_", the score that it counts, and the year
            if (score.starts_with("Event_")) score = score.substr(6, score.rfind('_') - 6);
            CHECK_MESSAGE(std::ranges::count(counted, score) > 0, record["key"].text(), " counts ", score);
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
    for (const char* folder : {"src", "server"}) {
        for (std::string picture : quoted(folder)) {
            if (!picture.ends_with(".png") && !picture.ends_with(".jpg")) continue;
            picture.erase(0, picture.rfind('|') + 1);  // in the tutorial, "|" precedes the argument of a command
            if (picture == "Default.png") continue;    // stands for no picture in other servers' tables
            CAPTURE(picture);                          // the code may build names from their endings
            CHECK(std::ranges::any_of(paths, [&](auto& path) { return path.ends_with(picture); }));
        }
    }

    const std::vector<std::string> lessons = quoted("pack/sound");  // FTE_001.mp3 reads the first one aloud
    const auto first = std::ranges::find(lessons, "CombatIntro");
    for (const Value& step : tutorialSteps()) {
        const std::string &voice = step["voID"].text(), text = step["dialogString"].text();
        CAPTURE(step["stepId"].text());
        CAPTURE(voice);
        if (!voice.empty()) CHECK(paths.contains(voice));
        int number = 0;
        if (std::sscanf(voice.c_str(), "sounds/vo/fte/FTE_%d", &number) != 1) continue;
        REQUIRE(number <= lessons.end() - first);
        CHECK("FTE." + first[number - 1] == text);
    }
}
