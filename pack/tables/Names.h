#pragma once
#include <map>
#include <string>

// Adds the texts that follow a pattern, such as "Railgun III". Texts that exist already stay as they are.
void addNames(std::map<std::string, std::string>& texts);
