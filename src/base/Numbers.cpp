/*
 * Converts between doubles and text, and from doubles to 32-bit integers. The functions share no
 * state. fixedText leaves infinite, undefined and very large values to numberText, and textNumber
 * reports failure through not-a-number instead of an exception.
 */
#include "base/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <limits>

int toInt(double value) {
    if (!std::isfinite(value)) return 0;
    // Casting a double that doesn't fit into the integer type is undefined, so the remainder is
    // taken first. 3000000000 then wraps to -1294967296, and -4294967297 to -1.
    double wrapped = std::fmod(std::trunc(value), 4294967296.0);
    return std::int32_t(std::uint32_t(std::int64_t(wrapped)));
}

std::string numberText(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    if (value == 0) return "0";
    char buffer[64];
    double size = std::abs(value);
    if (size >= 1e-6 && size < 1e21) {
        auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr;
        return std::string(buffer, end);
    }
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
    std::string text(buffer, end);
    // 1e-7 is first written as 1e-07 and then becomes 1e-7.
    std::size_t exponent = text.find('e') + 2;  // behind the exponent's sign: leading zeros are removed from there
    while (text[exponent] == '0' && exponent + 1 < text.size()) text.erase(exponent, 1);
    return text;
}

std::string fixedText(double value, int decimals) {
    constexpr int MOST_DECIMALS = 20;
    decimals = std::clamp(decimals, 0, MOST_DECIMALS);
    if (!std::isfinite(value) || std::abs(value) >= 1e21) return numberText(value);
    // Only a number that is a multiple of 2^-(decimals + 1) can lie exactly half way between two roundings.
    double scaled = std::ldexp(value, decimals + 1);
    char buffer[64];
    // Such a number has no more than decimals + 1 decimals, so the text below is exact and a final
    // 5 means a tie. to_chars would round that to even; the next double away from zero settles it:
    // 2.5 without decimals becomes 2.5000000000000004 and gives 3, not 2.
    if (scaled == std::trunc(scaled)) {
        auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals + 1).ptr;
        if (end[-1] == '5')
            value = std::nextafter(value, std::copysign(std::numeric_limits<double>::infinity(), value));
    }
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals).ptr;
    std::string text(buffer, end);
    // -0.001 with two decimals would otherwise give -0.00.
    bool zero = text.find_first_not_of("-0.") == std::string::npos;
    return zero && text[0] == '-' ? text.substr(1) : text;
}

double textNumber(std::string_view text) {
    constexpr const char* BLANKS = " \t\r\n\f\v";
    constexpr double NO_NUMBER = std::numeric_limits<double>::quiet_NaN();
    std::size_t begin = text.find_first_not_of(BLANKS);
    if (begin == std::string_view::npos) return 0;
    text = text.substr(begin, text.find_last_not_of(BLANKS) + 1 - begin);
    double sign = 1;
    if (text[0] == '+' || text[0] == '-') {
        if (text[0] == '-') sign = -1;
        text.remove_prefix(1);
    }
    if (text == "Infinity") return sign * std::numeric_limits<double>::infinity();
    const char* end = text.data() + text.size();
    if (text.starts_with("0x") || text.starts_with("0X")) {
        std::uint64_t whole = 0;
        auto result = std::from_chars(text.data() + 2, end, whole, 16);
        // The digits must reach the end: 0x, 0x1G and values beyond 64 bits give not-a-number.
        return result.ec == std::errc() && result.ptr == end ? sign * double(whole) : NO_NUMBER;
    }
    // from_chars would also accept inf, nan and a second minus sign, as in --5, so the first
    // character is checked here.
    bool number = !text.empty() && (text[0] == '.' || (text[0] >= '0' && text[0] <= '9'));
    double value = 0;
    auto result = std::from_chars(text.data(), end, value);
    return number && result.ec == std::errc() && result.ptr == end ? sign * value : NO_NUMBER;
}
