/*
 * Turns raw game values such as rarity, faction, experience and scores into what the interface
 * shows: colours, filters, levels, ranks and text keys. The lookups keep no state of their own;
 * they read constants and records from the prototype model, and reach a record through a name
 * built from a zero-padded number. Only the payment prompt needs preparation: inject stores the
 * event dispatcher, and popPaywall sends its events through it, so inject has to come first.
 */
#include "util/CommonFunctionUtil.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "base/Chance.h"
#include "base/Numbers.h"
#include "enum/FactionEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "service/ExternalInterfaceAPI.h"

namespace {

PerClient<EventDispatcher*> events;

// Pads with zeros on the left and never cuts: 7 with three digits gives 007, while 1234 stays
// 1234.
std::string padded(int number, std::size_t digits) {
    std::string text = std::to_string(number);
    if (text.size() < digits) text.insert(0, digits - text.size(), '0');
    return text;
}

}  // namespace

std::uint32_t CommonFunctionUtil::getRarityColor(std::string_view rarity) {
    if (rarity == "Common") return 0xE7E7E7;
    if (rarity == "Uncommon") return 0x6ADB4C;
    if (rarity == "Rare") return 0x5285F7;
    if (rarity == "Epic") return 0xAB58FF;
    if (rarity == "Legendary") return 0xFA9D2F;
    if (rarity == "Advanced1" || rarity == "Advanced2" || rarity == "Advanced3") return 0xFAFA66;
    // Names are compared exactly, so an unknown or differently cased rarity ends here.
    return 0xF0F0F0;
}

Filter CommonFunctionUtil::getRarityGlow(std::string_view rarity) {
    std::uint32_t color = getRarityColor(rarity);
    return createGlow(color == getRarityColor("") ? getRarityColor("Common") : color);
}

std::uint32_t CommonFunctionUtil::getFactionColor(std::string_view faction) {
    if (faction == FactionEnum::VUR) return 0x6BD7FF;
    if (faction == FactionEnum::CASTOVAR) return 0x00FF00;
    if (faction == FactionEnum::ZAVOVOVUDIV) return 0xC96BFF;
    if (faction == FactionEnum::ZIRIRAZA) return 0xFF7D4F;
    return 0xEA8440;
}

// Keeps a tenth of the colour and half of the opacity.
Filter CommonFunctionUtil::getGreyScaleFilter() {
    // The three weights add up to 1 before scaling, so white stays white and only the hue fades.
    // Pure red of 255 becomes about 74 in red and 49 in green and blue.
    constexpr double kept = 0.1;
    constexpr double red = 0.212671 * (1 - kept);
    constexpr double green = 0.71516 * (1 - kept);
    constexpr double blue = 0.072169 * (1 - kept);
    // clang-format off
    return Filter::matrix({red + kept, green, blue, 0, 0,
                           red, green + kept, blue, 0, 0,
                           red, green, blue + kept, 0, 0,
                           0, 0, 0, 0.5, 0});
    // clang-format on
}

Filter CommonFunctionUtil::getColorMatrixFilter(std::uint32_t color) {
    return Filter::tint(color);
}

// Starts from the standard glow and replaces only these three settings; the others stay as
// Filter::glow chose them.
Filter CommonFunctionUtil::createGlow(std::uint32_t color, bool inner, double blurX, double blurY) {
    Filter glow = Filter::glow(color);
    glow.inner = inner;
    glow.blurX = blurX;
    glow.blurY = blurY;
    return glow;
}

// Binary search for the highest level whose least experience doesn't exceed xp. It relies on
// thresholds that rise with the level. The record of level 1 is never read, so any xp below that
// of level 2 gives 1.
int CommonFunctionUtil::findPlayerLevel(int xp) {
    int lower = 1;
    int upper = toInt(constant("playerLevelMax"));
    while (lower < upper) {
        // Rounds up, so that middle is always above lower. With 4 and 5 left it tries 5; rounding
        // down would try 4 again and again, and the loop wouldn't end.
        int middle = upper - (upper - lower) / 2;
        if (xp < constant(getLevelProtoName(middle)))
            upper = middle - 1;
        else
            lower = middle;
    }
    return lower;
}

std::string CommonFunctionUtil::getLevelProtoName(int level) {
    return "playerLevelMinExperience" + padded(level, 3);
}

int CommonFunctionUtil::getCommendationRank(double score) {
    for (int rank = 1;; ++rank) {
        auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
        // The first gap in the numbering ends the search. A score outside all ranges read so far
        // gets 20, however many records there are.
        if (!record) return 20;
        // Both limits belong to the rank, so a score on a border shared by two ranks gets the
        // lower number.
        if (score >= record->getUnsafeValue("minScore").number() &&
            score <= record->getUnsafeValue("maxScore").number())
            return rank;
    }
}

std::string CommonFunctionUtil::getCommendationProtoName(int rank) {
    return "Rank_" + padded(rank, 2);
}

const AssetVO& CommonFunctionUtil::getCommendationAsset(int rank, std::string_view faction) {
    // The result is a reference, so the empty asset must outlive the call.
    static const AssetVO NONE;
    auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
    if (!record) return NONE;
    // Also serves every faction that isn't named below.
    const char* field = "vurUIAsset";
    if (faction == FactionEnum::ZAVOVOVUDIV) field = "sovUIAsset";
    if (faction == FactionEnum::ZIRIRAZA) field = "tryUIAsset";
    auto asset = AssetModel::instance().getEntityData(record->getUnsafeValue(field).text());
    return asset ? *asset : NONE;
}

int CommonFunctionUtil::getRankScoreDisplayPosition(int rank, unsigned score) {
    auto record = PrototypeModel::instance().getCommendationRankPrototypesByName(getCommendationProtoName(rank));
    if (!record) return 5;
    double least = record->getUnsafeValue("minScore").number();
    // Splits the rank's range into five equal bands. From 100 to 200 a step is 20, so a score of
    // 130 lies in band 2, and 180 or more falls through to 5. A score below the range gets 5 too.
    double step = (record->getUnsafeValue("maxScore").number() - least) / 5;
    for (int position = 1; position < 5; ++position)
        if (score >= least && score < least + position * step) return position;
    return 5;
}

// Red if most points come from battles against players, green if most come from battles against machines, yellow if the
// two are about equal.
std::uint32_t CommonFunctionUtil::getRankColorBasedOnScore(unsigned pve, unsigned pvp) {
    double more = std::max(pve, pvp);
    // Computed in double, as is the limit below. Scores of 100 and 85 differ by 15, within a fifth
    // of the larger, and count as equal; 100 and 70 don't. Two zeros count as equal as well.
    double lead = more - std::min(pve, pvp);
    if (lead <= 0.2 * more) return 0xFFE3B1;
    return pve > pvp ? 0xACFFB4 : 0xFFACAC;
}

int CommonFunctionUtil::getBuildingVisualLevel(int level) {
    // Each comparison that holds adds one, so level 5 gives 3, and 10 or more gives 5, the
    // highest.
    return 1 + (level >= 2) + (level >= 4) + (level >= 6) + (level >= 10);
}

std::string CommonFunctionUtil::getAllianceRankName(int rank) {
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

double CommonFunctionUtil::ratingToModifier(double rating) {
    // The lower bound keeps small or negative ratings out of the logarithm. A quotient of 1 has
    // logarithm 0 and ends as -1; the results run from -1 to 99.
    double counted = std::max(constant("statRatingBase"), rating);
    double modifier = std::log(counted / constant("statRatingScale")) / constant("statRatingExponent");
    return std::clamp(modifier, 0.0, 100.0) - 1;
}

double CommonFunctionUtil::randomMinMax(double lower, double upper) {
    return lower + (upper - lower) * chance();
}

void CommonFunctionUtil::popPaywall() {
    // Nothing is opened here: each network only logs a line and dispatches an event for others to
    // handle.
    switch (application->NETWORK) {
        case Application::NETWORK_KONGREGATE:
            ExternalInterfaceAPI::logConsole("Open Kongregate Payment");
            (*events)->dispatch(PaywallEvent(PaywallEvent::GET_PAYWALL));
            break;
        case Application::NETWORK_FACEBOOK:
            ExternalInterfaceAPI::logConsole("Open Facebook Payment");
            (*events)->dispatch(PaywallEvent(PaywallEvent::GET_PAYWALL));
            break;
        case Application::NETWORK_XSOLLA:
            ExternalInterfaceAPI::logConsole("Open Xsolla Payment");
            (*events)->dispatch(ServerEvent(ServerEvent::OPEN_PAYMENT));
            break;
        case Application::NETWORK_GUEST:
            ExternalInterfaceAPI::logConsole("Guest Payment Restriction");
            (*events)->dispatch(ServerEvent(ServerEvent::GUEST_RESTRICTION));
            break;
        default:
            ExternalInterfaceAPI::logConsole("Payment Unavailable");
            (*events)->dispatch(PaywallEvent(PaywallEvent::UNAVAILABLE));
    }
}

// Keeps the address, not a copy: the dispatcher must live for as long as popPaywall can be called.
void CommonFunctionUtil::inject(Context& context) {
    *events = &context.events;
}
