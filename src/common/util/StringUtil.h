#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "enum/TypeEnum.h"

class IPrototype;

// Texts for the player: numbers, durations, dates, and descriptions of items.
struct StringUtil {
    static std::string commaFormatNumber(double number);            // 1,234,567.25; in German 1.234.567,25
    static std::string commaFormatNumber(std::string_view number);  // keeps the decimals of the text
    static std::string abbreviateNumber(double number);             // 12345 gives "12 K"

    // Days, hours, minutes and seconds, at most maxParts of them: "01h 02m ".
    static std::string getBuildTime(double seconds, int maxParts = 4);

    // Local date and time from milliseconds since 1970: "12/23/2026 02:05 PM", in German 23.12.2026 14:05.
    static std::string dateAndTime(double time);
    static std::string timeOfDay(double time);
    static std::string clock(double time);  // "02:05 PM", in the format of the player's country

    static std::string htmlEncode(std::string_view text);
    static std::string htmlDecode(const std::string& text);
    // for texts that players have typed, so that they can't contain markup
    static std::string escapeHTML(std::string_view text);
    static std::string oneLine(std::string text);          // replaces line breaks by blanks
    static std::string trim(std::string_view text);        // removes blanks and unprintable characters at both ends
    static std::string ltrim(std::string_view text);       // at the beginning only
    static std::string rtrim(std::string_view text);       // at the end only
    static std::string convertToRomanNumeral(int number);  // 1 to 9 as I to IX, all other numbers as X
    static std::vector<std::string> split(const std::string& text, char at = ',');  // an empty text gives no parts

    // The text key of a class of hulls or modules; empty for any other text.
    static std::string getLocalizedResearch(std::string_view itemClass);

    // Describes an item as HTML. `kind` usually is item.tooltipKind(). With `compared`, only the differences are
    // listed.
    static std::string getTooltip(TypeEnum::TooltipKind kind, const IPrototype& item, bool withTitle = true,
                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    // Returns the lines of getTooltip() without its title, at most `most` of them; -1 for all.
    static std::vector<std::string> getStatLabels(TypeEnum::TooltipKind kind, const IPrototype& item, int most = 6,
                                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    // Lists the research that this level of the building makes possible for the player's faction: first the number of
    // items, then (with listNames) their names. Without allRarities, only common items count.
    static std::vector<std::string> composeResearchUnlockTooltip(const IPrototype& building, bool listNames = true,
                                                                 bool allRarities = false);

    // Formats a stat's value. `stat` is the stat's record in the table Stat.
    static std::string formatValue(double value, const IPrototype& stat);
};
