#pragma once
#include <string>

// The same letters as another family, plain or bold, and larger or smaller. Copyright and licence stay in the file.
std::string renamedFont(const std::string& file, const std::string& family, bool bold, double scale);
