#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

// A language that the settings window offers. The page names the folder, and the client loads the table of that name.
struct Language {
    std::string tag;     // "de", also the folder of its sources here
    std::string folder;  // "004_de"
};
extern const std::vector<Language> languages;

using Texts = std::map<std::string, std::string>;  // by key

// Reads one source file into the texts; the name is for the errors that it throws.
void readTexts(std::string_view source, const std::string& name, Texts& texts);

// What the sources of a language hold: translations only.
Texts translations(const std::string& tag);

// Every text of a language, in English where there is no translation.
Texts allTexts(const std::string& tag);

// The table as the client loads it.
std::string textTable(const Texts& texts);
