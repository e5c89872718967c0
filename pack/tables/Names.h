#pragma once
#include <map>
#include <string>

// Adds the texts that follow a pattern, such as "Railgun III", unless somebody wrote them out.
void addNames(std::map<std::string, std::string>& texts);
