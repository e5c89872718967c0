#pragma once
#include <string>
#include <string_view>

// Convert texts of any language: upperCase("Größe") gives "GRÖSSE".
std::string upperCase(const std::string& text);
std::string lowerCase(const std::string& text);
// Cuts a text to at most `bytes` bytes, without splitting a character.
std::string shortened(std::string text, std::size_t bytes);
int characters(std::string_view text);
// The part of a text that an input field accepts: at most `most` characters, only those of the set `allowed`, and no
// control characters except line ends if `multiline`. Sets are written like "A-Za-z0-9"; "^" excludes the characters
// after it, and an empty set allows all.
std::string typeable(const std::string& text, int most, const std::string& allowed = "", bool multiline = false);
// Replaces invalid UTF-8, and turns all line breaks into single line feeds.
std::string cleanText(std::string text);
