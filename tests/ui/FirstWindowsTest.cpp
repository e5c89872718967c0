#include <doctest/doctest.h>

#include "event/BattleEvent.h"
#include "model/warfront/WarfrontModel.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "tests/ui/Windows.h"
#include "ui/modal/warfront/WarfrontView.h"

namespace {

using Strings = std::vector<std::string>;

// The server tells of a battle, and which ones are over.
void fight(const std::string& attacker, const std::string& defender, int defendingFleet, const Strings& over = {}) {
    WarfrontUpdateResponse news;
    auto battle = make<WarfrontData>();
    battle->id = attacker;
    battle->battleServerAddress = "at " + attacker;
    battle->attackerName = attacker;
    battle->attackerRace = "AresMagna_Male1";
    battle->attackerFleetRating = 1234;
    battle->defenderName = defender;
    battle->defenderRace = "Sototh_Female2";
    battle->defenderFleetRating = defendingFleet;
    battle->defenderBaseRating = 48;
    news.warfronts = {battle};
    news.removed = over;
    Context::latest().get<WarfrontModel>().importData(news);
}

std::shared_ptr<View> warfront() {
    for (const char* name : {"Skarn", "Großadmiral Weißenfels", "Tannis", "Quickhand", "Wilhelmina van Wolkenstein"})
        fight(name, "Großadmiral Wolkenstein", name[0] == 'T' ? 0 : 123456);
    return showView<WarfrontView>();
}

struct Ear : Object {
    void onBattle(BattleEvent& event) { heard += event.battleServerAddress + ";"; }
    std::string heard;
};

}  // namespace

TEST_CASE("windows: the first ones") {
    lookThrough({
        [] { return showView<WarfrontView>(); },
        [] { return warfront(); },
    });
}

TEST_CASE("battles come and go while one looks; a click on one goes there to watch") {
    Player player;
    auto ear = make<Ear>();
    player.context.events.add<BattleEvent>(BattleEvent::BATTLE_JOIN, on<&Ear::onBattle>(ear.get()));
    player.open<WarfrontView>();
    const std::string quiet = "All quiet. No battle is being fought.";
    CHECK(player.sees(quiet));
    fight("Skarn", "Harrow", 990);
    fight("Tannis", "Vane", 0);
    player.pass(20);
    CHECK_FALSE(player.sees(quiet));
    CHECK(player.find("Tannis")->y < player.find("Skarn")->y);
    CHECK(player.sees("Fleet rating 990"));
    CHECK(player.sees("Base rating 48"));
    player.click("Harrow");
    CHECK(ear->heard == "at Skarn;");
    fight("Kadra", "Zido", 0, {"Skarn", "nobody"});
    player.pass(20);
    CHECK_FALSE(player.sees("Skarn"));
    player.click("Kadra");
    CHECK(ear->heard == "at Skarn;at Kadra;");
}
