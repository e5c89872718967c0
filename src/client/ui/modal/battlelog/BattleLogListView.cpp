/*
 * Lists battles with the newest first, and judges each from the player's point of view. init() and
 * the choice of a filter merely request a list, and the answer reaches refresh() through the
 * listener. refresh() drops repeated battles and those without participants, then hands the list a
 * function that builds a row on demand. resultOf() serves both steps: it tells refresh() whether
 * there is anyone to show, and row() whom to show on which side and as what.
 */
#include "ui/modal/battlelog/BattleLogListView.h"

#include <algorithm>
#include <set>

#include "Application.h"
#include "enum/BattleLogFilterEnum.h"
#include "model/battlelog/BattleLogVO.h"
#include "model/player/CurrentUser.h"
#include "platform/Image.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/kit/Participant.h"
#include "ui/modal/battle/ParticipantPanel.h"
#include "ui/modal/battlelog/BattleLogDetailView.h"
#include "util/StringUtil.h"

namespace {

// A battle's result from the player's point of view. If he took no part, the result is that of the first winner.
struct Result {
    // Null only if the battle lists nobody. Both pointers lead into the battle's own lists, so the
    // battle must outlive the result.
    const BattleLogPlayerInfoVO* own = nullptr;
    const BattleLogPlayerInfoVO* other = nullptr;  // null if the other side isn't listed
    // All three can be false: if the player has retreated and his allies have won, both sides
    // shown are losers.
    bool won = false, otherWon = false, draw = false;
};

// Returns the first of `players`, from `start` on and round, who isn't of the player's own faction. If there is none,
// returns the one at `start`, or null if the list is empty.
const BattleLogPlayerInfoVO* enemyOf(const BattleLogPlayerInfoVO& player, const BattleLogVO::Players& players,
                                     std::size_t start = 0) {
    if (players.empty()) return nullptr;
    // The index wraps round: from 2 in a list of three, the order is 2, 0, 1.
    for (std::size_t i = start; i < start + players.size(); ++i)
        if (const auto& one = players[i % players.size()]; one.faction != player.faction) return &one;
    // The start may be one past the end, which wraps to the first entry.
    return &players[start % players.size()];
}

Result resultOf(const BattleLogVO& battle) {
    const auto& winners = battle.winners();
    const auto& losers = battle.losers();
    auto mine = [](const BattleLogPlayerInfoVO& one) { return one.playerKey == currentUser().id; };
    auto winner = std::ranges::find_if(winners, mine);
    auto loser = std::ranges::find_if(losers, mine);
    if (winners.empty()) {
        // With a single participant, the search below would come round to him and make him his own
        // opponent.
        if (losers.size() < 2) return {.own = losers.empty() ? nullptr : &losers.front(), .draw = true};
        // If the player took no part, the draw is told from the view of the first participant.
        if (loser == losers.end()) loser = losers.begin();
        return {
            .own = &*loser, .other = enemyOf(*loser, losers, std::size_t(loser - losers.begin()) + 1), .draw = true};
    }
    // Neither search here can return null: there is at least one winner, and the losers include
    // the player.
    if (winner == winners.end() && loser != losers.end()) {
        // Players who have retreated are among the losers, even if their allies have won. Then so is their enemy.
        const auto *victor = enemyOf(*loser, winners), *beaten = enemyOf(*loser, losers);
        // enemyOf() returns a winner of the player's faction only if all winners belong to it. Say
        // a player of faction A has retreated, A has won, and the losers are from A and B: the
        // victor is from A and the beaten one from B, so the opponent shown is the one from B,
        // also as a loser. If a winner is from B, he is the opponent and has won.
        const bool alliesWon = victor->faction == loser->faction && beaten->faction != loser->faction;
        return {.own = &*loser, .other = alliesWon ? beaten : victor, .otherWon = !alliesWon};
    }
    if (winner == winners.end()) winner = winners.begin();
    return {.own = &*winner, .other = enemyOf(*winner, losers), .won = true};
}

Participant participant(const BattleLogPlayerInfoVO& player) {
    return {.name = player.name,
            .race = player.race,
            .faction = player.faction,
            .rating = player.rating,
            .withBase = player.wasBase};
}

}  // namespace

void BattleLogListView::init() {
    // only the web service that stores battles can filter them
    const bool filters = !application->BATTLE_WEB_PATH.empty();
    // With filters the list starts at 240, to the right of their column, which ends at 25 + 205 =
    // 230.
    const double left = filters ? 240 : 31;
    window("CodeString.BattleLogs.Title", left + 692, 482);
    if (filters) {
        const std::vector<AccordianComponent::Group> groups{
            {{BattleLogFilterEnum::SELFALL, "CodeString.BattleLog.ShowSelfAll"}, {}},
            {{BattleLogFilterEnum::SELFPVP, "CodeString.BattleLog.ShowSelfPvP"}, {}},
            {{BattleLogFilterEnum::SELFPVE, "CodeString.BattleLog.ShowSelfPvE"}, {}},
            {{BattleLogFilterEnum::BASEPVP, "CodeString.BattleLog.ShowBasePvP"}, {}},
            {{BattleLogFilterEnum::FLEETPVP, "CodeString.BattleLog.ShowFleetPvP"}, {}},
            {{BattleLogFilterEnum::BESTPVE, "CodeString.BattleLog.ShowBestPvE"}, {}}};
        addChild(make<AccordianComponent>(Rectangle{25, 64, 205, 52}, groups, [this](auto& filter, auto&) {
            _presenter->getBattleLogList(filter);
        }))->show(BattleLogFilterEnum::SELFALL, "");
    }
    _empty = label(Look::H4.of(24), {left, 64, 682, 448}, "CodeString.BattleLog.NoBattleLogs");
    _list = addChild(make<ScrollList>(Rectangle{left, 62, 692, 448}, 126));
    // Added before the first request below, so that its answer finds the listener.
    _presenter->addBattleLogListUpdatedListener(on<&BattleLogListView::refresh>(this));
    _presenter->getBattleLogList(BattleLogFilterEnum::SELFALL);
}

void BattleLogListView::refresh(const Battles& battles) {
    // row() dereferences the player's side without a check, so battles that list nobody must be
    // left out here. For a repeated key, insert() reports false and the first battle stays.
    Battles shown;
    std::set<std::string> keys;
    for (const auto& battle : battles)
        if (resultOf(*battle).own && keys.insert(battle->battleKey).second) shown.push_back(battle);
    std::ranges::stable_sort(shown, std::greater(), [](auto& battle) { return battle->endTime; });
    _empty->setVisible(shown.empty());
    // The function holds its own copy of the list, so the battles stay alive for as long as rows
    // may be built from them.
    _list->show(int(shown.size()), [=, this](int i) { return row(shown[std::size_t(i)]); });
    // After a change of the filter, the old position would mean nothing in the new list.
    _list->scrollTo(0);
}

std::shared_ptr<Widget> BattleLogListView::row(const std::shared_ptr<BattleLogVO>& battle) {
    constexpr std::uint32_t LOST = 0xEC1F1F;
    constexpr int TIME_PARTS = 3;
    constexpr double SECOND = 1000;
    const Result result = resultOf(*battle);
    auto row = make<Widget>();
    // timeSince() is in milliseconds and is divided into seconds. The text is made when the row is
    // built.
    row->label(Look::VALUE.left().of(12).in(Look::BODY.color), {6, 0, 300, 24})
        ->setKey(
            "CodeString.BattleLog.TimeSinceBattle",
            {{"[[String.TimeSinceLastBattle]]", StringUtil::getBuildTime(battle->timeSince() / SECOND, TIME_PARTS)}});
    auto card = row->addChild(make<Widget>(), 0, 25);
    card->image("BattleLogContainerBMD", {});
    // The click holds a shared pointer to the battle and hands it over while the view is set up,
    // because the view's init() already reads it.
    card->clickable([=] { showView<BattleLogDetailView>([&](auto& view) { view.battleLog = battle; }); });
    // Captures by reference, which is fine as long as it is called within row() and not stored.
    auto show = [&](double x, Side side, const BattleLogPlayerInfoVO& player, bool won) {
        const char* decision = won ? "CodeString.BattleLog.VictoryParens" : "CodeString.BattleLog.DefeatParens";
        // A draw replaces the word for both sides. As nobody has won, both get the colour of a
        // defeat.
        showSide(*card, {x, 6, 284, 84}, side, participant(player),
                 result.draw ? "CodeString.BattleLog.DrawParens" : decision, won ? Outcome::GOLD : LOST);
    };
    show(8, Side::LEFT, *result.own, result.won);
    if (result.other) show(384, Side::RIGHT, *result.other, result.otherWon);
    const char* decision = result.won ? "CodeString.BattleLog.Victory" : "CodeString.BattleLog.Defeat";
    // The sides span 8 to 292 and 384 to 668, so the centre of this text, 268 + 70 = 338, lies
    // midway between them.
    card->label(Look::TITLE.middle().of(26).in(result.won ? Outcome::GOLD : LOST), {268, 24, 140, 48},
                result.draw ? "CodeString.BattleLog.Draw" : decision);
    // The button belongs to the row and ends at 24, above the card, which starts at 25. A click on
    // it therefore doesn't open the details.
    if (battle->hasReplay)
        row->button(ButtonEnum::BLUE_A, {556, 0, 120, 24}, "CodeString.BattleLog.ViewReplay",
                    whileAlive(this, [=, this] {
                        // recordings contain no loot: it is taken from these details
                        _presenter->getBattleLogDetails(battle->battleKey);
                        _presenter->viewBattleReplay(battle->recording());
                    }));
    return row;
}
