#pragma once
#include <string>

#include "base/Value.h"

// What the client keeps on this machine between two runs: LocalStore("playerID").set("playerid", "123"). Each name is a
// file of its own, which others can't read. A broken file counts as an empty one.
class LocalStore {
public:
    explicit LocalStore(const std::string& name);
    Value get(const std::string& key) const;        // absent when there is none
    void set(const std::string& key, Value value);  // written before it returns

private:
    std::string _path;
};
