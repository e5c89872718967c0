#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Value.h"

// All static game data, made from the text files in this folder (README.md describes their format). It needs no art:
// the pack writes the client's files from it, tests and the practice server read the records directly.
class GameTables {
public:
    using Records = Value::List;

    // Throws an error with file and line if a text is wrong.
    explicit GameTables(const std::string& folder);
    static const GameTables& game();  // the tables of this folder, read once per process

    // The records of a table by its short name ("Ship" for "ShipPrototypes"), in the order of the text files.
    const Records& records(const std::string& table) const&;
    const Records& records(const std::string& table) && = delete;
    const std::map<std::string, Records>& all() const { return _tables; }

    // The content of a data file by its path below the client's asset folder.
    std::string file(const std::string& path) const;
    static const std::vector<std::string> PATHS;

private:
    std::string prototypes(bool events) const;

    std::map<std::string, Records> _tables;
};
