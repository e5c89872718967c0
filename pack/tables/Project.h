#pragma once
#include <string>

// The full path of a file of this project: projectFile("pack/tables"). So the programs work from any current folder.
std::string projectFile(const std::string& path);
