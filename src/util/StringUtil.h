#pragma once
#include <string>
#include <string_view>
#include <vector>

class IPrototype;

// Texts for the player: numbers, durations, and what an item can do.
struct StringUtil {
    static std::string commaFormatNumber(double number);            // 1,234,567.25; in German 1.234.567,25
    static std::string commaFormatNumber(std::string_view number);  // keeps its decimals as they are
    static std::string abbreviateNumber(double number);             // 12345 gives "12 K"

    // Days, hours, minutes and seconds, as long as there are parts left: "01h 02m ".
    static std::string getBuildTime(double seconds, int maxParts = 4);

    // On the player's clock: "12/23/2026 02:05 PM"; 23.12.2026 14:05 in German. Milliseconds since 1970.
    static std::string dateAndTime(double time);
    static std::string timeOfDay(double time);
    static std::string clock(double time);  // "02:05 PM", with the signs of the player's country

    static std::string htmlEncode(std::string_view text);
    static std::string htmlDecode(const std::string& text);
    static std::string escapeHTML(std::string_view text);  // typed text can't open markup
    static std::string oneLine(std::string text);          // a blank in place of each end of a line
    static std::string trim(std::string_view text);        // of blanks and all that isn't printed
    static std::string ltrim(std::string_view text);       // only before it
    static std::string rtrim(std::string_view text);       // only behind it
    static std::string convertToRomanNumeral(int number);  // X stands for all from ten on
    static std::vector<std::string> split(const std::string& text, char at = ',');  // an empty text has no parts

    // The text key of a class of hulls or modules; empty for anything else.
    static std::string getLocalizedResearch(std::string_view itemClass);

    // What an item can do, as HTML. The kind is the record's "type", a tooltip kind of TypeEnum. Compared with another
    // item, only what differs is told.
    static std::string getTooltip(int kind, const IPrototype& item, bool withTitle = true,
                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    // The same line by line, as many as there is room for; -1: all.
    static std::vector<std::string> getStatLabels(int kind, const IPrototype& item, int most = 6,
                                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    // What can be researched once the building has this level.
    static std::vector<std::string> composeResearchUnlockTooltip(const IPrototype& building, bool listNames = true,
                                                                 bool allRarities = false);

    // A number as its record in the table Stat wants it shown.
    static std::string formatValue(double value, const IPrototype& stat);
};
