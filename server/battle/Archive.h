#pragma once
#include <set>
#include <string>

// Stores the recordings of past battles, each in a file. If there are too many, the oldest are removed, and first those
// of battles that no captain's log lists any more.
class Archive {
public:
    explicit Archive(std::string folder) : _folder(std::move(folder)) {}

    // `logged`: the keys of all battles in the captains' logs, with this one
    void keep(const std::string& battle, const std::string& recording, const std::set<std::string>& logged) const;
    bool has(const std::string& battle) const;
    std::string load(const std::string& battle) const;

private:
    std::string path(const std::string& battle) const;

    std::string _folder;
};
