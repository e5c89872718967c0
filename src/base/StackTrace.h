#pragma once
#include <string>

// The stack at which the exception that is being handled was thrown: a line for each function, the innermost first.
// Empty if too many other exceptions have been thrown since.
std::string stackOfCaught();

// The name of a function or type as written in the source, from its mangled form.
std::string readableName(const char* symbol);
