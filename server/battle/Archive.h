#pragma once
#include <string>

// Stores the recordings of past battles, each in a file. The oldest are removed when there are too many.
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
