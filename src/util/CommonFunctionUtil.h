#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Context.h"
#include "platform/Filter.h"

struct AssetVO;

// Small rules and looks that many screens share.
class CommonFunctionUtil : public Injectable {
public:
    static std::uint32_t getRarityColor(std::string_view rarity);
    static Filter getRarityGlow(std::string_view rarity);
    static std::uint32_t getFactionColor(std::string_view faction);  // FactionEnum
    static Filter getGreyScaleFilter();                              // for what is not available
    static Filter getColorMatrixFilter(std::uint32_t color = 0xF0F0F0);
    static Filter createGlow(std::uint32_t color, bool inner = true, double blurX = 5, double blurY = 5);

    static int findPlayerLevel(int xp);
    static std::string getLevelProtoName(int level);  // the constant that tells from which experience on

    // Of commendation points: rank 1 to 20, and which fifth of its range a score has reached, 1 to 5.
    static int getCommendationRank(double score);
    static std::string getCommendationProtoName(int rank);
    static const AssetVO& getCommendationAsset(int rank, std::string_view faction);  // each calls it differently
    static int getRankScoreDisplayPosition(int rank, unsigned score);
    static std::uint32_t getRankColorBasedOnScore(unsigned pve, unsigned pvp);

    static int getBuildingVisualLevel(int level);      // 1 to 5
    static std::string getAllianceRankName(int rank);  // a text key; AllianceRankEnum
    static double ratingToModifier(double rating);     // per cent: -1 to 99
    static double randomMinMax(double lower, double upper);

    // Opens the way to buy premium currency, as the play platform has it.
    static void popPaywall();

    void inject(Context& context) override;
};
