#pragma once
#include <map>
#include <string>

// One hash for everything in each folder of pack/, written by the build (Stamps.cmake).
extern const std::map<std::string, std::string> folderStamps;
