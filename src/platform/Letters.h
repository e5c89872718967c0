#pragma once
#include <string>

// Of any language: "Größe" gives "GRÖSSE".
std::string upperCase(const std::string& text);
std::string lowerCase(const std::string& text);
