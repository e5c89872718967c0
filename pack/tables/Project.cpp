/*
 * Puts the project folder, fixed at compile time, before a path.
 */
#include "pack/tables/Project.h"

std::string projectFile(const std::string& path) {
    return CASTOVAR_FOLDER "/" + path;
}
