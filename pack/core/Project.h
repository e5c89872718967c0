#pragma once
#include <string>

// Where a file of this project lies: projectFile("pack/tables"). So its programs work from any folder.
std::string projectFile(const std::string& path);
