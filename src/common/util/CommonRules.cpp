/*
 * Turns ratings, scores, levels and names into the values that screens show. Several functions
 * look up a game constant or a prototype record whose name is built from a zero-padded number.
 * Where a commendation record is missing they return a fallback instead of failing, and the search
 * for a rank uses the first missing record as the end of its walk.
 */
#include "util/CommonRules.h"

#include <algorithm>
#include <cmath>

#include "base/Chance.h"
#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "model/asset/AssetRecords.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"

namespace {

// Zeros go in front: 7 with 3 digits becomes "007". A number that is already longer is left whole.
std::string padded(int number, std::size_t digits) {
    std::string text = std::to_string(number);
    if (text.size() < digits) text.insert(0, digits - text.size(), '0');
    return text;
}

}  // namespace

std::uint32_t CommonRules::getRarityColor(std::string_view rarity) {
    if (rarity == "Common") return 0xE7E7E7;
    if (rarity == "Uncommon") return 0x6ADB4C;
    if (rarity == "Rare") return 0x5285F7;
    if (rarity == "Epic") return 0xAB58FF;
    if (rarity == "Legendary") return 0xFA9D2F;
    if (rarity == "Advanced1" || rarity == "Advanced2" || rarity == "Advanced3") return 0xFAFA66;
    return 0xF0F0F0;
}

std::uint32_t CommonRules::getFactionColor(std::string_view faction) {
    if (faction == FactionEnum::VUR) return 0x6BD7FF;
    if (faction == FactionEnum::CASTOVAR) return 0x00FF00;
    if (faction == FactionEnum::ZAVOVOVUDIV) return 0xC96BFF;
    if (faction == FactionEnum::ZIRIRAZA) return 0xFF7D4F;
    return 0xEA8440;
}

// Binary search for the highest level whose required experience isn't above `xp`; the constants
// have to rise with the level. Level 1 is the floor, and its constant is never read.
int CommonRules::findPlayerLevel(int xp) {
    int lower = 1;
    int upper = toInt(constant("playerLevelMax"));
    while (lower < upper) {
        // Rounds up: between 4 and 5 it gives 5. Rounding down would give 4, and `lower = middle`
        // would then repeat forever.
        int middle = upper - (upper - lower) / 2;
        if (xp < constant(getLevelProtoName(middle)))
            upper = middle - 1;
        else
            lower = middle;
    }
    return lower;
}

std::string CommonRules::getLevelProtoName(int level) {
    return "playerLevelMinExperience" + padded(level, 3);
}

int CommonRules::getCommendationRank(double score) {
    for (int rank = 1;; ++rank) {
        auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
        if (!record) return 20;
        // Both ends belong to the range, so a score shared by two ranks gets the lower one.
        if (score >= record->getUnsafeValue("minScore").number() &&
            score <= record->getUnsafeValue("maxScore").number())
            return rank;
    }
}

std::string CommonRules::getCommendationProtoName(int rank) {
    return "Rank_" + padded(rank, 2);
}

const AssetVO& CommonRules::getCommendationAsset(int rank, std::string_view faction) {
    // Static because the function returns a reference, which has to outlive the call.
    static const AssetVO NONE;
    auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
    if (!record) return NONE;
    const char* field = "vurUIAsset";
    if (faction == FactionEnum::ZAVOVOVUDIV) field = "sovUIAsset";
    if (faction == FactionEnum::ZIRIRAZA) field = "tryUIAsset";
    auto asset = AssetRecords::instance().getEntityData(record->getUnsafeValue(field).text());
    return asset ? *asset : NONE;
}

int CommonRules::getRankScoreDisplayPosition(int rank, unsigned score) {
    auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
    if (!record) return 5;
    double least = record->getUnsafeValue("minScore").number();
    // With a range of 100 to 200 the step is 20: a score of 145 isn't below 120 or 140 but is
    // below 160, so its position is 3. From 180 on, the loop ends without a match.
    double step = (record->getUnsafeValue("maxScore").number() - least) / 5;
    for (int position = 1; position < 5; ++position)
        if (score >= least && score < least + position * step) return position;
    return 5;
}

// Red if most points come from battles against players, green if most come from battles against machines, yellow if the
// two are about equal.
std::uint32_t CommonRules::getRankColorBasedOnScore(unsigned pve, unsigned pvp) {
    double more = std::max(pve, pvp);
    double lead = more - std::min(pve, pvp);
    // 100 against 85 points is a lead of 15, within the limit of 20, and counts as equal; 100
    // against 70 doesn't. Two zeros count as equal too.
    if (lead <= 0.2 * more) return 0xFFE3B1;
    return pve > pvp ? 0xACFFB4 : 0xFFACAC;
}

int CommonRules::getBuildingVisualLevel(int level) {
    return 1 + (level >= 2) + (level >= 4) + (level >= 6) + (level >= 10);
}

std::string CommonRules::getAllianceRankName(AllianceRankEnum rank) {
    switch (rank) {
        case AllianceRankEnum::UNAFFILIATED:
            return "None";
        case AllianceRankEnum::RECRUIT:
            return "CodeString.Alliance.Rank.Recruit";
        case AllianceRankEnum::MEMBER:
            return "CodeString.Alliance.Rank.Member";
        case AllianceRankEnum::OFFICER:
            return "CodeString.Alliance.Rank.Officer";
        case AllianceRankEnum::LEADER:
            return "CodeString.Alliance.Rank.Leader";
        default:
            return "";
    }
}

double CommonRules::ratingToModifier(double rating) {
    // As long as `statRatingBase` is positive, this keeps ratings of 0 or less away from the
    // logarithm.
    double counted = std::max(constant("statRatingBase"), rating);
    double modifier = std::log(counted / constant("statRatingScale")) / constant("statRatingExponent");
    return std::clamp(modifier, 0.0, 100.0) - 1;
}

double CommonRules::randomMinMax(double lower, double upper) {
    return lower + (upper - lower) * chance();
}
