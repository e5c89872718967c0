#pragma once
#include <string>
#include <vector>

class IPrototype;

// All that an item can do, and where another one does so otherwise, by how much. Tooltips tell only the differences.
std::vector<std::string> statLabelsBeside(const IPrototype& item, const IPrototype& other);
