#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Converts hexadecimal digits to bytes. "[" and "]" stand for the first and the second sequence token.
inline std::vector<std::uint8_t> bytesOf(const std::string& text) {
    std::string digits;
    for (char c : text) {
        if (c == '[')
            digits += "3B9ACA00";
        else if (c == ']')
            digits += "3B9ACA01";
        else if (c != ' ')
            digits += c;
    }
    std::vector<std::uint8_t> bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2)
        bytes.push_back(std::uint8_t(std::stoi(digits.substr(i, 2), nullptr, 16)));
    return bytes;
}
