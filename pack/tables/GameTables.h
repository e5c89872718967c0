#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Value.h"

// All static game data, made from the texts in this folder (README.md tells how they are written). Stands alone: the
// pack writes its files, tests and the practice server read the records without any art.
class GameTables {
public:
    using Records = Value::List;

    // Throws a sentence with file and line when a text is wrong.
    explicit GameTables(const std::string& folder);
    static const GameTables& game();  // from the texts in this folder, read once in a process

    // The records of a table by its short name ("Ship" for "ShipPrototypes"), in the order of the texts.
    const Records& records(const std::string& table) const&;
    const Records& records(const std::string& table) && = delete;
    const std::map<std::string, Records>& all() const { return _tables; }

    // The file that the client loads from this path below the asset folder.
    std::string file(const std::string& path) const;
    static const std::vector<std::string> paths;

private:
    std::string prototypes(bool events) const;

    std::map<std::string, Records> _tables;
};
