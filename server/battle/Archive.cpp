#include "server/battle/Archive.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "base/Log.h"

namespace {
const Logger theLog("Archive");
}

// Keys come from clients. A key with characters other than letters, digits and "-" could lead to a file elsewhere, so
// an empty name replaces it, which finds nothing.
std::string Archive::path(const std::string& battle) const {
    const bool plain = std::ranges::all_of(battle, [](unsigned char c) { return std::isalnum(c) || c == '-'; });
    return _folder + "/" + (plain ? battle : "") + ".battle";
}

void Archive::keep(const std::string& battle, const std::string& recording, const std::set<std::string>& logged) const {
    constexpr std::size_t MOST = 200;
    std::error_code failed;
    std::filesystem::create_directories(_folder, failed);
    std::ofstream file(path(battle), std::ios::binary);
    file << recording;
    file.close();
    if (!file) return theLog.warn("The recording of {} can't be kept", battle);
    std::vector<std::filesystem::directory_entry> all(std::filesystem::directory_iterator(_folder, failed), {});
    if (all.size() <= MOST) return;
    const auto now = std::filesystem::last_write_time(path(battle), failed);
    // Times in the future come from a clock that was ahead: the new file must count as the newest.
    for (const auto& entry : all)
        if (entry.last_write_time(failed) > now)
            std::filesystem::last_write_time(entry, now - std::chrono::seconds(1), failed);
    std::ranges::sort(all, {}, [&](auto& entry) {
        return std::pair(logged.contains(entry.path().stem()), entry.last_write_time(failed));
    });
    for (std::size_t i = 0; i + MOST < all.size(); ++i) std::filesystem::remove(all[i], failed);
}

bool Archive::has(const std::string& battle) const {
    return std::filesystem::exists(path(battle));
}

std::string Archive::load(const std::string& battle) const {
    std::ifstream file(path(battle), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
