/*
 * Reads the text files of a language and turns them into one JSON table. allTexts takes the
 * language's own texts, fills gaps with the English ones and only then calls addNames, so that
 * composed texts are made of translated parts where these exist. readTexts does the parsing and
 * throws at the first mistake, with file and line.
 */
#include "pack/texts/Texts.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "base/Value.h"
#include "pack/tables/Names.h"
#include "pack/tables/Project.h"

// A new language needs a folder of texts beside this file, a column in the client's SettingsView, its flag
// (pack/icons/Files.cpp), its spoken alerts (pack/sound/Voices.cpp), and its way to write numbers and dates
// (StringUtil).
const std::vector<Language> LANGUAGES = {
    {"en", "001_en"}, {"fr", "002_fr"}, {"es", "003_es"}, {"de", "004_de"}, {"it", "005_it"}};

namespace {

std::string_view trim(std::string_view text) {
    // The files are read in binary mode, so lines with Windows endings still carry a \r here.
    const char* blanks = " \t\r";
    size_t first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string withLineBreaks(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); i++) {
        // A backslash followed by n takes up two characters, hence the extra step. Other
        // backslashes stay as they are.
        if (text.substr(i, 2) == "\\n") {
            out += '\n';
            i++;
        } else {
            out += text[i];
        }
    }
    return out;
}

// French sets « … » and % off by a blank. No-break blanks keep lines from ending there.
std::string withFrenchBlanks(std::string text) {
    constexpr std::string_view NO_BREAK = "\u00A0";
    for (std::size_t at = 0; (at = text.find(' ', at)) != std::string::npos; ++at) {
        // Both views are made anew in each round, since replace changes the text they look into.
        const std::string_view before = std::string_view(text).substr(0, at),
                               after = std::string_view(text).substr(at + 1);
        if (before.ends_with("«") || after.starts_with("»") || after.starts_with('%')) text.replace(at, 1, NO_BREAK);
    }
    return text;
}

}  // namespace

void readTexts(std::string_view source, const std::string& name, Texts& texts) {
    std::string section;
    std::string* last = nullptr;  // indented lines continue this text
    std::istringstream lines{std::string(source)};
    std::string line;
    for (int number = 1; std::getline(lines, line); number++) {
        auto fail = [&](const std::string& what) {
            throw std::runtime_error(name + ":" + std::to_string(number) + ": " + what);
        };
        std::string_view content = trim(line);
        if (content.empty() || content[0] == '#') {
            // A blank line or a comment also ends the text, so an indented line after it is an
            // error.
            last = nullptr;
        } else if (line[0] == ' ') {
            // This branch comes before those for sections and entries, so a continued line may
            // contain brackets or "=". It has to begin with a blank, not a tab.
            if (!last) fail("no text to go on with");
            *last += " " + withLineBreaks(content);
        } else if (content[0] == '[' && content.back() == ']') {
            // After [Ship], the name "title" gives the key "Ship.title". An empty [] returns to
            // keys without a prefix.
            section = content.substr(1, content.size() - 2);
            if (!section.empty()) section += '.';
            last = nullptr;
        } else {
            // Only the first "=" divides the line, so the text may contain more.
            size_t equals = content.find('=');
            if (equals == std::string_view::npos) fail("a line needs a name, \"=\" and a text");
            std::string key = section + withLineBreaks(trim(content.substr(0, equals)));
            // translations passes one map through all files of a language, so a key has to be
            // unique across them.
            auto [entry, added] = texts.emplace(key, withLineBreaks(trim(content.substr(equals + 1))));
            if (!added) fail("a second text for " + key);
            last = &entry->second;
        }
    }
}

Texts translations(const std::string& tag) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(projectFile("pack/texts/" + tag)))
        files.push_back(entry.path());
    // The iterator promises no order. Sorting makes an error about a doubled key name the same
    // file each time.
    std::sort(files.begin(), files.end());
    Texts texts;
    for (const auto& file : files) {
        std::ifstream stream(file, std::ios::binary);
        std::string source{std::istreambuf_iterator<char>(stream), {}};
        readTexts(source, tag + "/" + file.filename().string(), texts);
    }
    if (tag == "fr")
        for (auto& [key, text] : texts) text = withFrenchBlanks(std::move(text));
    return texts;
}

Texts allTexts(const std::string& tag) {
    Texts texts = translations(tag);
    // merge only takes over keys that are still lacking, so translations win over English.
    if (tag != "en") texts.merge(translations("en"));
    addNames(texts);
    return texts;
}

std::string textTable(const Texts& texts) {
    Value::List entries;
    for (const auto& [key, text] : texts) entries.push_back(Value::Map{{"phrase", key}, {"trans", text}});
    return Value(Value::Map{{"locStrings", entries}}).json();
}
