#pragma once
#include <string>

// Where the exception was thrown that is being handled: a line for each function, the innermost first. Empty when too
// many others have been thrown since.
std::string stackOfCaught();

// A function's or a type's name as the source has it.
std::string readableName(const char* symbol);
