/*
 * Lays out a participant's portrait, formation, name, rating and health lines for either side of a
 * battle. panelsOf() first splits a long list of ships, so that the lines fit into the fixed
 * height of a panel. The constructor then places everything, with addLine() moving _nextLine down
 * after each line.
 */
#include "ui/modal/battle/ParticipantPanel.h"

#include <algorithm>
#include <cstdio>

#include "base/Numbers.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "ui/kit/BitmapButton.h"
#include "ui/kit/ProgressBar.h"

namespace {
constexpr std::size_t LINES = 6;
}

std::vector<Fighter> panelsOf(const Fighter& who) {
    // The base takes a line like a ship. With 13 ships and a base there are 14 lines, so (14 + 5)
    // / 6 = 3 panels with 6, 6 and 1 ships. Without any lines there is still one panel.
    const std::size_t lines = who.ships.size() + who.withBase;
    std::vector<Fighter> panels(std::max<std::size_t>((lines + LINES - 1) / LINES, 1), who);
    for (std::size_t i = 0; i < panels.size(); ++i) {
        auto& ships = panels[i].ships;
        ships.erase(ships.begin(), ships.begin() + std::ptrdiff_t(std::min(i * LINES, ships.size())));
        if (ships.size() > LINES) ships.resize(LINES);
    }
    return panels;
}

ParticipantPanel::ParticipantPanel(const Rectangle& place, const Fighter& who, Side side)
    : _left(side == Side::LEFT), _portraitSize(place.width < 500 ? 104 : 127) {
    constexpr double MARGIN = 8, GAP = 10, FLEET = 137, SLIGHTLY = 0.92;
    move(place.x, place.y);
    _portraitX = _left ? MARGIN : place.width - _portraitSize - MARGIN;
    auto race = PrototypeModel::instance().getRacePrototypeByName(who.race);
    const auto color = colorOf(who);
    image(PanelEnum::CONTAINER_INNER_DARK, {0, 0, place.width, HEIGHT});
    portrait({_portraitX, MARGIN, _portraitSize, _portraitSize}, race ? assetOf(*race).mediumImage : "", color);

    // A base without ships has no formation, which leaves its space to the texts.
    const bool fleet = !who.withBase || !who.ships.empty();
    if (fleet) {
        auto formation = addChild(make<Formation>(Point{_left ? place.width - FLEET : MARGIN, 4}));
        formation->setScale(SLIGHTLY);  // at full size, the formation is a little higher than the panel
        formation->show(who.ships);
    }
    // For a place 678 wide with a fleet, the edge is 127 + 8 + 10 = 145 and the texts get 678 -
    // 145 - 8 - 145 = 380.
    const double edge = _portraitSize + MARGIN + GAP,
                 width = place.width - edge - MARGIN - (fleet ? FLEET + MARGIN : 0);
    const double x = _left ? edge : place.width - edge - width;
    const Look look = _left ? Look::H5.left() : Look::H5.right();
    showName(*label(look.of(19).in(color), {x, 6, width, 25}), who.name);
    showRating(*label(look.of(14).in(Look::GOLD), {x, 30, width, 18}), who);
    _nextLine = {x, 49, width, 15};
    for (const Formation::Ship& ship : who.ships)
        if (ship.hull) addLine(ship.health, assetOf(*ship.hull).visibleName);
    // panelsOf() copies withBase to all panels. Those with six ships have no line left, so the
    // base appears once, on the last one.
    if (who.withBase && who.ships.size() < LINES) addLine(who.baseHealth, "CodeString.BattleLog.BaseHealth");
}

void ParticipantPanel::addLine(double health, const std::string& name) {
    // The colour is derived from the rounded number, so that equal percentages look the same.
    const int percent = toInt(roundHalfUp(health * 100));
    // Six hexadecimal digits and the terminating zero.
    char color[7];
    std::snprintf(color, sizeof color, "%06x", colorOfPart(percent / 100.0));
    const Look look = _left ? Look::VALUE.left() : Look::VALUE.right();
    label(look.of(12), _nextLine)
        ->setKey(_left ? "CodeString.BattleLogs.EntityHealthLeft" : "CodeString.BattleLogs.EntityHealthRight",
                 {{"[[HexNumber.Color]]", color},
                  {"[[Number.EntityHealth]]", std::to_string(percent)},
                  {"[[String.EntityName]]", name}});
    _nextLine.y += _nextLine.height;
}

// The button covers the lower part of the portrait: at a size of 127 it spans 103 to 129, and the
// portrait ends at 135.
void ParticipantPanel::letVisit(Action visit) {
    constexpr double HEIGHT = 26, INSET = 6;
    button(ButtonEnum::BLUE_A, {_portraitX + INSET, _portraitSize - HEIGHT + 2, _portraitSize - 2 * INSET, HEIGHT},
           "CodeString.Shared.ViewBase", std::move(visit));
}
