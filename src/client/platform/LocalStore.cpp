/*
 * Keeps named values in JSON files below the user's data folder. Nothing is cached: get() parses
 * the whole file each time, and set() reads it, exchanges one entry and writes a complete new file
 * through replace().
 */
#include "platform/LocalStore.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/Log.h"

namespace {

const Logger theLog("LocalStore");

std::filesystem::path home() {
    const char* data = std::getenv("XDG_DATA_HOME");
    // An empty XDG_DATA_HOME counts as unset.
    if (data && *data) return std::filesystem::path(data) / "castovar";
    const char* user = std::getenv("HOME");
    return std::filesystem::path(user ? user : ".") / ".local/share/castovar";
}

// A missing file gives an empty Value without a word in the log; a broken one is logged first.
Value content(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    try {
        return Value::parse(std::string(std::istreambuf_iterator<char>(file), {}));
    } catch (const std::exception& error) {
        theLog.warn("{} is broken: {}", path, error.what());
        return {};
    }
}

// Another client may read at the same time: it gets the old file or the new one, never a part.
bool replace(const std::string& path, const std::string& text) {
    std::string fresh = path + ".new";
    int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    bool whole = ::write(file, text.data(), text.size()) == ssize_t(text.size());
    // close() comes first in the condition, so that the file is closed even after a short write.
    // Its result counts too, since it can report a late write error.
    whole = ::close(file) == 0 && whole;
    return whole && std::rename(fresh.c_str(), path.c_str()) == 0;
}

}  // namespace

LocalStore::LocalStore(const std::string& name) : _path(home() / (name + ".json")) {}

Value LocalStore::get(const std::string& key) const {
    return content(_path)[key];
}

void LocalStore::set(const std::string& key, Value value) {
    Value::Map map = content(_path).map();
    // The key's old entry goes, so that the key occurs once, now at the end.
    std::erase_if(map, [&](auto& entry) { return entry.first == key; });
    map.emplace_back(key, std::move(value));
    std::error_code ignored;  // replace() fails then
    std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), ignored);
    if (!replace(_path, Value(std::move(map)).json())) theLog.warn("{} can't be written", _path);
}
