#pragma once
#include <string>

#include "base/Value.h"

// Values that the client keeps on this computer between two runs. Each store is a file of its own, which other users
// can't read. A broken file counts as an empty one.
//     LocalStore("playerID").set("playerid", "123");
class LocalStore {
public:
    explicit LocalStore(const std::string& name);
    Value get(const std::string& key) const;        // absent for an unknown key
    void set(const std::string& key, Value value);  // the file is written before this returns

private:
    std::string _path;
};
