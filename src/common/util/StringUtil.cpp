/*
 * Turns numbers, durations, times and raw text into what the player reads. Separators and date
 * order follow application->LANGUAGE, and clock() follows application->COUNTRY; both are read at
 * each call, so texts made earlier don't change with them. Time texts come from local(), which
 * takes milliseconds, whereas getBuildTime() takes seconds.
 */
#include "util/StringUtil.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "Application.h"
#include "base/Entities.h"
#include "base/Numbers.h"
#include "service/language/StringTable.h"

namespace {

// `search` must not be empty, or the loop would not end. The search goes on behind the inserted
// text, so `by` may contain `search`.
void replaceAll(std::string& text, std::string_view search, std::string_view by) {
    for (std::size_t at = 0; (at = text.find(search, at)) != std::string::npos; at += by.size())
        text.replace(at, search.size(), by);
}

struct Marks {
    const char *thousands, *decimals;
};
Marks marksOf(std::string_view language) {
    if (language == "de" || language == "it" || language == "pt" || language == "es") return {".", ","};
    if (language == "fr") return {"\u00A0", ","};
    return {",", "."};
}

// The clamp keeps the year at four digits: 1e11 seconds after 1970 lie in the year 5138. A text
// too long for the buffer comes out empty, as std::strftime then returns 0.
std::string local(const char* form, double time) {
    constexpr double SECOND = 1000;
    const auto seconds = std::time_t(std::clamp(time / SECOND, 0.0, 1e11));
    char text[32];
    return {text, std::strftime(text, sizeof text, form, std::localtime(&seconds))};
}

// Takes an unsigned value, because the bytes of multi-byte UTF-8 characters could otherwise be
// negative and pass as blanks.
bool isBlank(unsigned char character) {
    return character <= ' ';
}

// One part of a duration, with its unit: "05m ".
std::string part(const char* unit, double number) {
    std::string digits = numberText(number);
    if (digits.size() < 2) digits.insert(0, "0");
    std::string name(unit);
    return StringTable::getStringWithTokens("CodeString.Shared.Time." + name, {{"[[Number." + name + "]]", digits}}) +
           " ";
}

}  // namespace

std::string StringUtil::commaFormatNumber(double number) {
    return commaFormatNumber(numberText(number));
}

std::string StringUtil::commaFormatNumber(std::string_view number) {
    const Marks marks = marksOf(application->LANGUAGE);
    // Without its sign taken off first, "-123" would become "-,123".
    std::string sign = number.starts_with('-') ? "-" : "";
    number.remove_prefix(sign.size());
    std::size_t point = std::min(number.find('.'), number.size());
    std::string whole(number.substr(0, point));
    // Goes from right to left, so that the positions still to come stay valid, even where a mark
    // has several bytes: "1234567", "1234,567", "1,234,567".
    for (int at = int(whole.size()) - 3; at > 0; at -= 3) whole.insert(std::size_t(at), marks.thousands);
    if (point == number.size()) return sign + whole;
    return sign + whole + marks.decimals + std::string(number.substr(point + 1));
}

// The length of the text without decimals chooses the form. Four digits are reduced to hundreds:
// 1234 becomes 12, then 1200. Longer ones are cut, not rounded: 12999 gives "12 K". From ten
// digits on, the number is written in full.
std::string StringUtil::abbreviateNumber(double number) {
    std::string digits = fixedText(number, 0);
    switch (digits.size()) {
        case 0:
        case 1:
        case 2:
        case 3:
            return digits;
        case 4:
            return commaFormatNumber(textNumber(fixedText(number * 0.01, 0)) * 100);
        case 5:
        case 6:
            return digits.substr(0, digits.size() - 3) + " K";
        case 7:
        case 8:
        case 9:
            return digits.substr(0, digits.size() - 6) + " M";
        default:
            return commaFormatNumber(number);
    }
}

// Zero units are left out only before the first one shown: 3600 gives 1 hour, 0 minutes and 0
// seconds, and 0 gives the seconds alone. What exceeds maxParts is dropped without rounding.
// Negative, infinite and NaN input counts as 0.
std::string StringUtil::getBuildTime(double seconds, int maxParts) {
    seconds = std::isfinite(seconds) ? std::max(0.0, std::floor(seconds)) : 0;
    double days = std::floor(seconds / 86400);
    double hours = std::floor(std::fmod(seconds, 86400) / 3600);
    double minutes = std::floor(std::fmod(seconds, 3600) / 60);
    int parts = 0;
    std::string text;
    auto add = [&](const char* unit, double number) {
        text += part(unit, number);
        ++parts;
    };
    if (days > 0) add("Days", days);
    if ((parts || hours > 0) && parts < maxParts) add("Hours", hours);
    if ((parts || minutes > 0) && parts < maxParts) add("Minutes", minutes);
    if (parts < maxParts) add("Seconds", std::fmod(seconds, 60));
    return text;
}

std::string StringUtil::timeOfDay(double time) {
    return local(application->LANGUAGE == "en" ? "%I:%M %p" : "%H:%M", time);
}

std::string StringUtil::clock(double time) {
    constexpr struct {
        std::string_view countries;
        const char *before, *after;  // noon
    } SIGNS[] = {{"GB IE AU NZ", "am", "pm"}, {"ES MX AR CO CL PE", "a. m.", "p. m."}, {"", "AM", "PM"}};
    const std::string& country = application->COUNTRY;
    // The last entry names no countries and fits whatever is left, so the search can't fail. An
    // empty country is excluded because it would be found in the first entry.
    const auto& signs = *std::ranges::find_if(SIGNS, [&](auto& one) {
        return one.countries.empty() || (!country.empty() && one.countries.find(country) != std::string_view::npos);
    });
    return local("%I:%M ", time) + (local("%p", time) == "AM" ? signs.before : signs.after);
}

std::string StringUtil::dateAndTime(double time) {
    const std::string& language = application->LANGUAGE;
    const char* date = "%d/%m/%Y ";
    if (language == "en") date = "%m/%d/%Y ";
    if (language == "de") date = "%d.%m.%Y ";
    return local(date, time) + timeOfDay(time);
}

std::string StringUtil::htmlEncode(std::string_view text) {
    return withEntities(text);
}

std::string StringUtil::htmlDecode(const std::string& text) {
    return withoutEntities(text);
}

std::string StringUtil::escapeHTML(std::string_view text) {
    std::string result(text);
    replaceAll(result, "<", "&lt;");
    replaceAll(result, ">", "&gt;");
    replaceAll(result, "&apos;", "'");
    return result;
}

std::string StringUtil::oneLine(std::string text) {
    for (const char* end : {"\n", "\r", "\v", "\f", "\u0085", "\u2028", "\u2029"}) replaceAll(text, end, " ");
    return text;
}

// Empty parts in the middle are kept, but a separator at the end adds none: "a,,b" gives three
// parts, "a," only one.
std::vector<std::string> StringUtil::split(const std::string& text, char at) {
    std::vector<std::string> parts;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find(at, begin), text.size());
        parts.push_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

std::string StringUtil::trim(std::string_view text) {
    return ltrim(rtrim(text));
}

std::string StringUtil::ltrim(std::string_view text) {
    return {std::ranges::find_if_not(text, isBlank), text.end()};
}

std::string StringUtil::rtrim(std::string_view text) {
    // base() points just behind the last character that isn't blank; in a wholly blank text that
    // is the beginning, which gives an empty result.
    return {text.begin(), std::find_if_not(text.rbegin(), text.rend(), isBlank).base()};
}

std::string StringUtil::convertToRomanNumeral(int number) {
    constexpr const char* NUMERALS[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX"};
    return number >= 1 && number <= 9 ? NUMERALS[number - 1] : "X";
}

std::string StringUtil::getLocalizedResearch(std::string_view itemClass) {
    std::string name(itemClass);
    std::erase(name, ' ');  // the records of hulls say "Heavy Fighter"
    // Hulls are tried first, so a name that has a text in both groups gives the key of the hull.
    for (const char* kind : {"CodeString.Ship.", "CodeString.ModuleClass."})
        if (!StringTable::getString(kind + name).empty()) return kind + name;
    return "";
}
