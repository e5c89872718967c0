#pragma once
#include <cstdint>
#include <string>
#include <string_view>

struct AssetVO;
enum class AllianceRankEnum : int;

// Small rules about colours, levels and ranks. Screens call them as functions of CommonFunctionUtil.
struct CommonRules {
    static bool isAdvanced(std::string_view rarity) { return rarity.starts_with("Advanced"); }  // of any grade
    static std::uint32_t getRarityColor(std::string_view rarity);
    static std::uint32_t getFactionColor(std::string_view faction);  // FactionEnum

    static int findPlayerLevel(int xp);
    // the game constant that holds the experience needed for this level
    static std::string getLevelProtoName(int level);

    // Commendation points. The rank is 1 to 20; the display position says which fifth of the rank's range a score has
    // reached, 1 to 5.
    static int getCommendationRank(double score);
    static std::string getCommendationProtoName(int rank);
    // each faction has its own names for the ranks
    static const AssetVO& getCommendationAsset(int rank, std::string_view faction);
    static int getRankScoreDisplayPosition(int rank, unsigned score);
    static std::uint32_t getRankColorBasedOnScore(unsigned pve, unsigned pvp);

    static int getBuildingVisualLevel(int level);                   // 1 to 5
    static std::string getAllianceRankName(AllianceRankEnum rank);  // returns a text key
    static double ratingToModifier(double rating);                  // in per cent: -1 to 99
    static double randomMinMax(double lower, double upper);
};
