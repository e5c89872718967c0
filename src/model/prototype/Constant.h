#pragma once
#include <string>

// A number of the game's rules, by its key in the table of constants: constant("playerRenamePrice").
double constant(const std::string& name);
