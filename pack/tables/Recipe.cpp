/*
 * Registers each path in GameTables::PATHS with a callback that yields its content.
 */
#include "pack/core/Pack.h"
#include "pack/tables/GameTables.h"

void addTables(Pack& pack) {
    pack.group("tables", "tables");
    for (const std::string& path : GameTables::PATHS) pack.file(path, [=] { return GameTables::game().file(path); });
}
