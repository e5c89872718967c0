/*
 * Cleans texts typed by players with `typeable`, trims names, and rejects captains' names that are
 * too short or purely numeric.
 */
#include "util/PlayerText.h"

#include "base/Letters.h"
#include "util/StringUtil.h"

std::string PlayerText::captainName(const std::string& text) {
    constexpr int SHORTEST = 2;
    const std::string name = StringUtil::trim(typeable(text, NAME, CAPTAIN_LETTERS));
    // Also true for an empty name, where nothing is found.
    const bool isNumber = name.find_first_not_of("0123456789") == std::string::npos;
    return characters(name) < SHORTEST || isNumber ? "" : name;
}

std::string PlayerText::name(const std::string& text, int most) {
    return StringUtil::trim(typeable(text, most));
}

std::string PlayerText::lines(const std::string& text, int most) {
    return typeable(text, most, "", true);
}
