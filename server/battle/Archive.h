#pragma once
#include <string>

// The recordings of past battles, each a file. The oldest make room for new ones.
class Archive {
public:
    explicit Archive(std::string folder) : _folder(std::move(folder)) {}

    void keep(const std::string& battle, const std::string& recording) const;
    bool has(const std::string& battle) const;
    std::string load(const std::string& battle) const;

private:
    std::string path(const std::string& battle) const;

    std::string _folder;
};
