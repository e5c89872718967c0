#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

// A language for which the game has texts. The page that hosts the client tells it `folder`: the name of the text
// table, and of the folder with the spoken alerts.
struct Language {
    std::string tag;     // "de", also the name of the folder with its sources
    std::string folder;  // "004_de"
};
extern const std::vector<Language> LANGUAGES;

using Texts = std::map<std::string, std::string>;  // by key

// Parses a source file and adds its texts. `name` is used in error messages.
void readTexts(std::string_view source, const std::string& name, Texts& texts);

// The texts in a language's own sources: none that exist only in English.
Texts translations(const std::string& tag);

// All texts of a language. Missing translations are in English.
Texts allTexts(const std::string& tag);

// The text table in the client's format.
std::string textTable(const Texts& texts);
