#pragma once
#include <string>

// A number from the game's table of constants: constant("playerRenamePrice").
double constant(const std::string& name);
