#pragma once
#include <string>
#include <vector>

class IPrototype;

// Returns the lines of an item's short tooltip. Where the other item has a different value, the line also tells the
// difference. In contrast, StringUtil::getStatLabels() leaves out stats that are equal in both.
std::vector<std::string> statLabelsBeside(const IPrototype& item, const IPrototype& other);
