#pragma once
#include <string>

// Returns a number from the game's table of constants, such as "playerRenamePrice"; 0 for an unknown name.
double constant(const std::string& name);
