#pragma once
#include <string>

// The same letters as another family, plain or bold. Copyright and licence stay in the file.
std::string renamedFont(const std::string& file, const std::string& family, bool bold);
