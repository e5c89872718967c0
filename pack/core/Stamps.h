#pragma once
#include <map>
#include <string>

// A hash of all files in each folder of pack/, by folder name, and of the format of libraries as "LibraryFile". The
// build writes it (Stamps.cmake).
extern const std::map<std::string, std::string> FOLDER_STAMPS;
