/*
 * Collects the quoted strings of a folder's files, line by line, for tests that compare them with
 * the pack.
 */
#pragma once
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

// All texts between quotation marks in the files of a folder.
inline std::vector<std::string> quoted(const std::string& folder) {
    std::vector<std::string> texts;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            std::istringstream parts(line);
            bool inside = false;
            // Parts alternate between outside and inside: f("a") splits into f(, a and ), and only
            // a is kept.
            for (std::string part; std::getline(parts, part, '"'); inside = !inside)
                if (inside) texts.push_back(part);
        }
    }
    return texts;
}
