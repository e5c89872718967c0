#pragma once
#include <string>
#include <string_view>
#include <vector>

class EquippedVO;
class IPrototype;

// Texts for the player: numbers, durations, and what an item can do.
struct StringUtil {
    static std::string addLeadingZero(unsigned number);
    static std::string commaFormatNumber(double number);  // 1,234,567.25, or 1.234.567,25 in some languages
    static std::string commaFormatNumber(std::string_view number);
    static std::string abbreviateNumber(double number);    // 12345 gives "12 K"
    static std::string convertToRomanNumeral(int number);  // up to X, which also stands for the rest

    // Days, hours, minutes and seconds; only the first so many of them.
    static std::string getBuildTime(double seconds, int maxParts = 4);

    static std::string htmlEncode(std::string_view text);
    static std::string htmlDecode(std::string_view text);
    static std::string escapeHTML(std::string_view text);  // typed text can't open markup
    static std::string trim(std::string_view text);
    static std::string ltrim(std::string_view text);
    static std::string rtrim(std::string_view text);
    static std::string replace(std::string_view text, std::string_view search, std::string_view replacement);
    static bool stringsAreEqual(std::string_view a, std::string_view b, bool caseSensitive);

    // The text key of a hull or module class; empty for anything else.
    static std::string getLocalizedResearch(std::string_view itemClass);

    // An item's stats as HTML. The kind is the record's "type". Compared with another record, rows tell the difference.
    static std::string getTooltip(std::string_view kind, const IPrototype& item, bool withTitle = true,
                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    static std::vector<std::string> getStatLabels(std::string_view kind, const IPrototype& item, int maxRows = 6,
                                                  const IPrototype* compared = nullptr, bool abbreviated = false);
    static std::vector<std::string> composeResearchUnlockTooltip(const IPrototype& building, bool listNames = true,
                                                                 bool allRarities = false);
    static std::string getRarityColor(const IPrototype& item);  // "5285F7"
    static double calcTotalShipDpsTooltip(const EquippedVO& ship);

    // One value by its record in the table Stat. The row type chooses colours and sign: "Base", "Bonus", "Mod", "Dif".
    static std::string formatValue(std::string_view value, const IPrototype& stat, std::string_view rowType = "base");
    static std::string formatStatRow(const std::string& stat, std::string value, std::string_view rowType = "Base",
                                     std::string compared = "", std::string_view radius = "0");
};
