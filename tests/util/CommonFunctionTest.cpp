/*
 * Checks how levels, ranks, the purchase of palladium and the terms of trade contracts are worked
 * out, with small numbers made up for the tests. The tests load constants and prototypes into the
 * PrototypeModel of the fixture's Context, and this has to happen before the static functions are
 * called. A purchase shows itself in an event, not in a return value, so that test listens and
 * compares what it heard.
 */
#include <doctest/doctest.h>

#include "Application.h"
#include "base/Chance.h"
#include "controller/command/Bindings.h"
#include "event/PaywallEvent.h"
#include "event/ServerEvent.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "util/CommonFunctionUtil.h"
#include "util/TradeRouteUtil.h"

namespace {

struct Fixture : Object {
    Context context;
    std::vector<std::string> heard;

    Fixture() {
        bindAll(context);
        context.get<CommonFunctionUtil>();
    }
    // Wraps each pair as a record under its name: {"playerLevelMax", 4} becomes {"playerLevelMax":
    // {"key": "playerLevelMax", "value": 4}}. Loading a name again replaces its value, which the
    // level test relies on.
    void constants(std::initializer_list<std::pair<const char*, double>> values) {
        Value::Map records;
        for (auto& [key, value] : values) records.emplace_back(key, Value::Map{{"key", key}, {"value", value}});
        context.get<PrototypeModel>().addPrototypeData(Value::Map{{"ConstantPrototypes", records}});
    }
    void onPay(Event& event) { heard.push_back(event.type); }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "levels and ranks: they follow from experience and score") {
    constants({{"playerLevelMax", 4},
               {"playerLevelMinExperience002", 100},
               {"playerLevelMinExperience003", 300},
               {"playerLevelMinExperience004", 900}});
    // The minimum itself already belongs to the level: 99 gives 1, 100 gives 2. Negative
    // experience gives 1, and a million stays at playerLevelMax, 4.
    for (auto [xp, level] : {std::pair{-5, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {900, 4}, {1000000, 4}})
        CHECK(CommonFunctionUtil::findPlayerLevel(xp) == level);
    CHECK(constant(CommonFunctionUtil::getLevelProtoName(1)) == 0);  // servers needn't send this constant
    constants({{"playerLevelMax", 0}});
    // With a maximum of 0 the level is still 1, though 500 would reach level 3 by the thresholds.
    CHECK(CommonFunctionUtil::findPlayerLevel(500) == 1);

    context.get<PrototypeModel>().addPrototypeData(Value::parse(R"({"CommendationRankPrototypes": {
        "Rank_01": {"key": "Rank_01", "maxScore": 100},
        "Rank_02": {"key": "Rank_02", "minScore": 101, "maxScore": 200},
        "Rank_03": {"key": "Rank_03", "minScore": 3000000000, "maxScore": 5000000000}}})"));
    CHECK(CommonFunctionUtil::getCommendationRank(100) == 1);
    CHECK(CommonFunctionUtil::getCommendationRank(101) == 2);
    CHECK(CommonFunctionUtil::getCommendationRank(4000000000) == 3);
    // 999 falls in the gap between 200 and 3000000000; a score that no rank covers gives 20.
    CHECK(CommonFunctionUtil::getCommendationRank(999) == 20);
    // Rank 1 is divided into five bands of 20 points: 79 / 20 + 1 is 4 in whole numbers. The top
    // score 100 would give 6 and is held at 5.
    for (auto [score, band] : {std::pair{19u, 1}, {20, 2}, {79, 4}, {80, 5}, {100, 5}})
        CHECK(CommonFunctionUtil::getRankScoreDisplayPosition(1, score) == band);
    // A lead of 30 on 100 changes the colour, one of 20 doesn't. Two zeros count as level.
    CHECK(CommonFunctionUtil::getRankColorBasedOnScore(130, 100) == 0xACFFB4);
    CHECK(CommonFunctionUtil::getRankColorBasedOnScore(120, 100) == 0xFFE3B1);
    CHECK(CommonFunctionUtil::getRankColorBasedOnScore(100, 130) == 0xFFACAC);
    CHECK(CommonFunctionUtil::getRankColorBasedOnScore(0, 0) == 0xFFE3B1);
}

TEST_CASE_FIXTURE(Fixture, "palladium: each play platform has its own way to buy it") {
    for (const char* type : {PaywallEvent::GET_PAYWALL, PaywallEvent::UNAVAILABLE})
        context.events.add<PaywallEvent>(type, on<&Fixture::onPay>(this));
    context.events.add<ServerEvent>(ServerEvent::OPEN_PAYMENT, on<&Fixture::onPay>(this));
    context.events.add<ServerEvent>(ServerEvent::GUEST_RESTRICTION, on<&Fixture::onPay>(this));
    // The application outlives this test, so its network is put back below.
    const auto before = application->NETWORK;
    for (auto network : {Application::NETWORK_KONGREGATE, Application::NETWORK_FACEBOOK, Application::NETWORK_XSOLLA,
                         Application::NETWORK_GUEST, Application::NETWORK_STEAM}) {
        application->NETWORK = network;
        CommonFunctionUtil::popPaywall();
    }
    application->NETWORK = before;
    CHECK(heard == std::vector<std::string>{PaywallEvent::GET_PAYWALL, PaywallEvent::GET_PAYWALL,
                                            ServerEvent::OPEN_PAYMENT, ServerEvent::GUEST_RESTRICTION,
                                            PaywallEvent::UNAVAILABLE});
}

TEST_CASE_FIXTURE(Fixture, "trade contracts: better offers need reputation, and better terms cost points") {
    constants({{"contractRandWeight_Common", 60},
               {"contractRandWeight_Uncommon", 30},
               {"contractRandWeight_Rare", 10},
               {"contractRandWeight_Epic", 4},
               {"contractRandWeight_Legendary", 1},
               {"contractRepReq_Uncommon", 100},
               {"contractRepReq_Rare", 300},
               {"contractRepReq_Epic", 600},
               {"contractRepReq_Legendary", 1000},
               {"contractPointsMin_Common", 0},
               {"contractPointsMax_Common", 8},
               {"contractPointsMin_Uncommon", 10},
               {"contractPointsMax_Uncommon", 14},
               {"contractPointsMin_Rare", 20},
               {"contractPointsMax_Rare", 30}});
    // The first roll picks the rarity by weight, the second a point in its range. At 101 the
    // weights are 60 + 30: 0.5 * 90 = 45 is Common, 0.9 * 90 = 81 is Uncommon and gives 10 + 0.5 *
    // 4 = 12. Reputation must exceed the requirement: with exactly 100, even 0.99 stays Common.
    for (auto [reputation, roll, points] :
         {std::tuple{100.0, 0.99, 4.0}, {101, 0.5, 4}, {101, 0.9, 12}, {301, 0.95, 25}}) {
        FixedChance chance({roll, 0.5});
        CHECK(TradeRouteUtil::RollPointValue(reputation) == points);
    }
    for (const char* term : {"Productivity", "Payout", "Duration", "Frequency", "Security"}) {
        std::string key = std::string("contract") + term;
        constants({{(key + "Min").c_str(), 0.0},
                   {(key + "Max").c_str(), 2.0},
                   {(key + "Base").c_str(), 1.0},
                   {(key + "Points").c_str(), 4.0},
                   {(key + "Increment").c_str(), 0.5}});
    }
    // The limits 0 and 2 themselves are allowed; one value outside them fails the whole contract.
    CHECK(TradeRouteUtil::CheckContractClamps({0, 2, 1, 1, 1}));
    CHECK(!TradeRouteUtil::CheckContractClamps({0, 2, 1, 1, 2.1}));
    CHECK(TradeRouteUtil::GetContractPointCost({1, 1, 1, 1, 1}) == 0);
    // Counted from the base 1 in steps of 0.5 at 4 points: 1.5 is one step up and costs 4, 0 is
    // two steps down and gives back 8. The total may be negative.
    CHECK(TradeRouteUtil::GetContractPointCost({1.5, 1, 1, 1, 0}) == 4 - 8);
}
