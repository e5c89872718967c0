/*
 * Shows one ranking at a time, chosen by a scope (whose entries) and a type (which value). The two
 * tables below feed the menu; a choice there goes to select(), which clears the rows, sets new
 * column titles and asks the presenter for the data. The data reaches refresh() either at once or
 * later through the listener, and refresh() sorts it and has row() and showValue() build the rows.
 * _scope, _type and _edges are shared by these steps, so titles and rows agree only if both are
 * set before the rows are built.
 */
#include "ui/modal/leaderboard/LeaderboardView.h"

#include <algorithm>

#include "base/Numbers.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Shape.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/AccordianComponent.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "util/CommonFunctionUtil.h"

namespace {

using Board = LeaderboardEnum;

const struct {
    Board::Scope scope;
    const char* name;
    bool forMembers;  // whether only members of an alliance have this board
} SCOPES[] = {{Board::PLAYER_GLOBAL, "CodeString.Leaderboard.Scope.TopPlayers", false},
              {Board::PLAYER_PERSONAL, "CodeString.Leaderboard.Scope.MyRanking", false},
              {Board::PLAYER_SECTOR, "CodeString.Leaderboard.Scope.MySector", false},
              {Board::PLAYER_ALLIANCE, "CodeString.Leaderboard.Scope.MyAlliance", true},
              {Board::ALLIANCE_GLOBAL, "CodeString.Leaderboard.Scope.TopAlliances", false},
              {Board::ALLIANCE_PERSONAL, "CodeString.Leaderboard.Scope.MyAllianceRanking", true}};

const struct {
    Board::Type type;
    const char* ofPlayers;    // text key; nullptr if only alliances have this ranking
    const char* ofAlliances;  // text key; nullptr if it is the same as for players
} TYPES[] = {{Board::BASE_RATING, "CodeString.Leaderboard.Type.BaseRating", nullptr},
             {Board::EXPERIENCE, "CodeString.Leaderboard.Type.Level", "CodeString.Leaderboard.Type.TotalExperience"},
             {Board::COMMENDATION_COMBINED, "CodeString.Leaderboard.Type.CommendationRank",
              "CodeString.Leaderboard.Type.TotalCommendationRating"},
             {Board::HIGHEST_FLEET_RATING, "CodeString.Leaderboard.Type.HighestFleetRating",
              "CodeString.Leaderboard.Type.TotalHighestFleetRating"},
             {Board::WINS, "CodeString.Leaderboard.Type.Victories", nullptr},
             {Board::KILL_DEATH_RATIO, "CodeString.Leaderboard.Type.WinLoss", nullptr},
             {Board::BLUEPRINT_PARTS, "CodeString.Leaderboard.Type.TotalBlueprintParts", nullptr},
             {Board::ALLIANCE_NUM_MEMBERS, nullptr, "CodeString.Leaderboard.Type.NumOfMembers"},
             {Board::ALLIANCE_TOTAL_RATING, nullptr, "CodeString.Leaderboard.Type.TotalBaseRating"},
             {Board::ALLIANCE_AVERAGE_HIGHEST_FLEET_RATING, nullptr, "CodeString.Leaderboard.Type.AvgHighestFleet"},
             {Board::QUALIFIED_WINS, "CodeString.Leaderboard.Type.QualifiedWinsPvP", nullptr},
             {Board::BUBBLE_HOUR_GRANTED, "CodeString.Leaderboard.Type.BubbleHoursGranted", nullptr},
             {Board::PVP_EVENT, "CodeString.Leaderboard.Type.CurrentPVPEvent", nullptr},
             {Board::PVP_EVENT_QUARTER, "CodeString.Leaderboard.Type.CurrentPVPEventQuarter", nullptr},
             {Board::CREDITS_TRADE_ROUTE, "CodeString.Leaderboard.Type.CreditsTradeRoute", nullptr},
             {Board::RESOURCE_TRADE_ROUTE, "CodeString.Leaderboard.Type.ResourcesTradeRoute", nullptr},
             {Board::RESOURCE_SALVAGED, "CodeString.Leaderboard.Type.ResourcesSalvaged", nullptr},
             {Board::CREDITS_BOUNTY, "CodeString.Leaderboard.Type.CreditsBounty", nullptr},
             {Board::WINS_VS_BASES, "CodeString.Leaderboard.Type.WinsVsBase", nullptr}};

// Returns the text key of a ranking, or nullptr if this board doesn't have it.
const char* nameOf(decltype(TYPES[0])& type, Board::Scope scope) {
    // The comparison relies on the alliance scopes having the highest values in the enum. For an
    // alliance scope, WINS falls back to the players' key, while ALLIANCE_NUM_MEMBERS gives
    // nullptr for a player scope and so stays out of its menu.
    return scope >= Board::ALLIANCE_GLOBAL && type.ofAlliances ? type.ofAlliances : type.ofPlayers;
}

constexpr double LEFT = 247, WIDTH = 730, ROW = 40;
const Look CELL = Look::H5.of(15);

}  // namespace

void LeaderboardView::init() {
    constexpr double ITEM = 24;
    window("CodeString.Leaderboard.Title", 990, 660);
    std::vector<AccordianComponent::Group> groups;
    for (auto& scope : SCOPES) {
        // A player without an alliance doesn't get the boards that need one.
        if (scope.forMembers && currentUser().alliance.empty()) continue;
        // The menu identifies its entries by strings, so the enum values travel as decimal text.
        // The callback below turns them back into numbers, and select() builds the same strings to
        // mark the current choice.
        groups.push_back({{std::to_string(scope.scope), scope.name}, {}});
        for (auto& type : TYPES)
            if (auto* name = nameOf(type, scope.scope))
                groups.back().items.push_back({std::to_string(type.type), name});
    }
    _boards = addChild(make<AccordianComponent>(
        Rectangle{25, 58, 210, 28}, groups,
        [this](auto& scope, auto& type) {
            // Without a type, the choice falls on BASE_RATING, which every scope has because its
            // players' key is set.
            select(Board::Scope(std::stoi(scope)), type.empty() ? Board::BASE_RATING : Board::Type(std::stoi(type)));
        },
        ITEM));
    panel({LEFT, 58, WIDTH, 634}, "");
    _heading = label(Look::H4.left().capitals(), {LEFT + 12, 58, 400, 26});
    label(Look::H5.right().of(14), {LEFT + WIDTH - 320, 58, 310, 26}, "CodeString.Leaderboard.SubTitle");
    _empty = label(Look::H4.of(20), {LEFT, 250, WIDTH, 60});
    _board = addChild(make<Widget>(), LEFT, 88);
    _titles = _board->addChild(make<Widget>());
    _rows = _board->addChild(make<ScrollList>(Rectangle{8, 28, WIDTH - 10, 560}, ROW));
    // The listener is added after the widgets exist, because refresh() uses them, and before the
    // first select(), so that no answer is missed.
    _presenter->addOnLeaderboardDataUpdatedListener(on<&LeaderboardView::refresh>(this));
    select(Board::PLAYER_GLOBAL, Board::BASE_RATING);
}

const char* LeaderboardView::name() const {
    // The result of the search is used without a check, so _type must be in TYPES. This holds
    // because the menu is built from that table and the default, BASE_RATING, is in it too.
    return nameOf(*std::ranges::find(TYPES, _type, [](auto& one) { return one.type; }), _scope);
}

void LeaderboardView::select(Board::Scope scope, Board::Type type) {
    constexpr double FADE = 0.5;
    _scope = scope;
    _type = type;
    _boards->show(std::to_string(scope), std::to_string(type));
    _heading->setKey(name());
    _empty->setVisible(false);
    // The old rows go at once, so they never stand under the titles of the new ranking. With a
    // count of 0, no function to make rows is needed.
    _rows->show(0, {});
    showTitles();
    Tween::number(*_board, FADE, 0, 1, [this](double alpha) { _board->setAlpha(alpha); });
    // A null result means that there is nothing to show yet; the list then stays empty until the
    // listener calls refresh().
    if (auto* board = _presenter->getLeaderboardDataByType(type, scope)) refresh(*board);
}

void LeaderboardView::showTitles() {
    std::vector<const char*> titles{"CodeString.Leaderboard.Type.Rank", "CodeString.Leaderboard.Type.Name"};
    // There is one edge more than there are titles, since each column ends where the next begins.
    // Players get 0, 50, 220, 390, 520, 708 for five columns; alliances get 0, 50, 220, 420, 708
    // for four. If the ranking is itself the number of members, that extra column is dropped,
    // which leaves 0, 50, 220, 708. row() must add its cells by the same conditions.
    _edges = {0, 50, 220};
    if (!ofAlliances()) {
        titles.insert(titles.end(), {"CodeString.Leaderboard.Type.Alliance", "CodeString.Leaderboard.Type.Sector"});
        _edges.insert(_edges.end(), {390, 520});
    } else if (_type != Board::ALLIANCE_NUM_MEMBERS) {
        titles.push_back("CodeString.Leaderboard.Type.NumOfMembers");
        _edges.push_back(420);
    }
    titles.push_back(name());
    _edges.push_back(WIDTH - 22);
    _titles->removeChildren();
    for (std::size_t i = 0; i < titles.size(); ++i)
        _titles->label(Look::H5.of(13).capitals(), {8 + _edges[i], 2, _edges[i + 1] - _edges[i], 24}, titles[i]);
}

// Ignores the answer to an earlier choice if it comes late.
void LeaderboardView::refresh(const LeaderboardVO& board) {
    if (_presenter->currentLeaderboardScope() != _scope || _presenter->currentLeaderboardType() != _type) return;
    // The entries are copied, so the rows don't depend on the lifetime of `board`. The shared
    // pointer lets the callback below keep this list without copying it again.
    auto entries = std::make_shared<Entries>(ofAlliances() ? board.alliances() : board.players());
    // Entries of equal rank keep the order in which they came.
    std::ranges::stable_sort(*entries, {}, [this](auto& entry) { return entry[_type].rank; });
    _board->setVisible(!entries->empty());
    _empty->setVisible(entries->empty());
    _empty->setKey(_scope == Board::ALLIANCE_PERSONAL ? "CodeString.Leaderboard.AllianceNoEntries"
                                                      : "CodeString.Leaderboard.NoEntries");
    _rows->show(int(entries->size()), [=, this](int i) { return row((*entries)[std::size_t(i)], i); });
}

std::shared_ptr<Widget> LeaderboardView::row(const LeaderboardEntryVO& entry, int index) {
    constexpr std::uint32_t OWN = 0xF7C78B;
    // Only a player's entry can be the user's own; alliances are excluded before the keys are
    // compared.
    const bool own = !entry.isAlliance && entry.key == currentUser().id;
    auto race = entry.isAlliance ? nullptr : PrototypeModel::instance().getRacePrototypeByName(entry.racePrototype);
    // If no race prototype is found, and for alliances, the racePrototype text itself is used as
    // the faction.
    const std::string faction = race ? race->getUnsafeValue("faction").text() : entry.racePrototype;
    const std::uint32_t color = CommonFunctionUtil::getFactionColor(faction);
    auto row = make<Widget>();
    row->drawing().fill(0, 0).rectangle(0, 0, _edges.back(), ROW);
    // The user's own row glows whatever its position; of the others, every second one gets a
    // background.
    if (own || index % 2 == 0)
        row->image(own ? PanelEnum::LEADERBOARD_ROW_GLOW : PanelEnum::LEADERBOARD_ROW, {0, 0, _edges.back(), ROW + 1});
    std::size_t column = 0;
    // Each call fills the next column, so the calls must follow the order of showTitles().
    // Afterwards `column` points to the value's column: for a player it is 4, which gives x = 520
    // and a width of 188.
    auto cell = [&](const Look& look, const std::string& text) {
        const double x = _edges[column], width = _edges[column + 1] - x;
        ++column;
        row->label(look, {x + 5, 0, width - 10, ROW})->setPlain(text);
    };
    cell(Look::VALUE.in(own ? OWN : Look::BRIGHT), std::to_string(entry[_type].rank));
    cell(CELL.in(color), entry.name);
    if (!entry.isAlliance) {
        cell(CELL.in(color),
             entry.allianceName.empty() ? Localization::getString("CodeString.Shared.None") : entry.allianceName);
        cell(CELL.in(color), _presenter->getSectorName(entry.sectorOwner));
        // The handler copies the key, because it may run long after the reference to the entry has
        // ended.
        row->clickable([key = entry.key] { openProfile(key); });
    } else if (_type != Board::ALLIANCE_NUM_MEMBERS) {
        cell(CELL.in(color), std::to_string(int(entry[Board::ALLIANCE_NUM_MEMBERS].value)));
    }
    auto value = row->addChild(make<Widget>(), _edges[column], 0);
    showValue(*value, _edges[column + 1] - _edges[column], entry, faction);
    return row;
}

void LeaderboardView::showValue(Widget& cell, double width, const LeaderboardEntryVO& entry,
                                const std::string& faction) {
    const std::uint32_t color = CommonFunctionUtil::getFactionColor(faction);
    const unsigned pve = entry.commendationPointsPvE, pvp = entry.commendationPointsPvP;
    // The tokens are captured by value, since the text is put together only when the tooltip is
    // asked for, after showValue() has returned.
    auto tell = [&](const char* key, Localization::Tokens tokens) {
        cell.drawing().fill(0, 0).rectangle(0, 0, width, ROW);
        cell.tooltip(cell, [=] { return Localization::getStringWithTokens(key, tokens); });
    };
    if (_type == Board::KILL_DEATH_RATIO)
        tell("CodeString.Leaderboard.Tooltip.WinLoss",
             {{"[[Number.Kills]]", std::to_string(entry.wins)}, {"[[Number.Losses]]", std::to_string(entry.losses)}});
    if (_type == Board::COMMENDATION_COMBINED)
        tell("CodeString.Leaderboard.Tooltip.CommendationRank",
             {{"[[Number.PvEPoints]]", std::to_string(pve)}, {"[[Number.PvPPoints]]", std::to_string(pvp)}});

    double value = entry[_type].value;
    // A player's commendation is shown as the icon and name of his rank instead of a number. The
    // score picks the rank, and the split into PvE and PvP points picks the icon's color. For an
    // alliance, the total is shown as a number further down.
    if (_type == Board::COMMENDATION_COMBINED && !entry.isAlliance) {
        constexpr double ICON = 34;
        const AssetVO& rank =
            CommonFunctionUtil::getCommendationAsset(CommonFunctionUtil::getCommendationRank(value), faction);
        cell.picture({4, 3, ICON, ICON}, rank.iconImage)
            ->setFilters(
                {CommonFunctionUtil::getColorMatrixFilter(CommonFunctionUtil::getRankColorBasedOnScore(pve, pvp))});
        cell.label(CELL.in(color), {ICON + 6, 0, width - ICON - 8, ROW}, rank.visibleName);
        return;
    }
    // Players see the level that follows from their experience, while alliances keep the total, in
    // line with the two titles in TYPES.
    if (_type == Board::EXPERIENCE && !entry.isAlliance) value = CommonFunctionUtil::findPlayerLevel(int(value));
    // The win/loss ratio keeps its fraction, because rounding would turn 1.5 into 2.
    if (_type != Board::KILL_DEATH_RATIO) value = roundHalfUp(value);
    cell.label(Look::VALUE.of(14).in(color), {5, 0, width - 10, ROW})->setNumber(value);
}
