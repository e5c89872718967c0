/*
 * Shows a battle's participants with their health and the time left, and in a second view the
 * ships of the selected fleet. The user view keeps a list that pairs each shown player with his
 * bar; refresh rebuilds panels and list together when participants are added, and health updates
 * look the bar up there by id. A timer of one second drives the clock. Both views take their
 * content from the battle presenter and destroy themselves on its cleanup signal.
 */
#include "ui/hud/BattleView.h"

#include <algorithm>
#include <cmath>

#include "base/Loop.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/PrototypeModel.h"
#include "orv/Entity.h"
#include "platform/Stage.h"
#include "ui/kit/BitmapButton.h"

void BattleUserView::init() {
    _players = addChild(make<Widget>());
    auto clock = addChild(make<Widget>(), 293, 8);
    clock->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, 0, 109, 52});
    clock->label(Look::DEFAULT.of(14).in(0xF0F0F0), {4, 3, 101, 18}, "CodeString.BattleUserView.TimeRemaining");
    _time = clock->label(Look::DEFAULT.of(22).in(0xF0F0F0), {4, 21, 101, 26});
    _presenter->addCleanupListener(on<&View::destroy>(this));
    _presenter->addListenerOnParticipantsAdded(on<&BattleUserView::refresh>(this));
    _presenter->addListenerVitalPercentUpdates(on<&BattleUserView::onHealth>(this));
    constexpr double SECOND = 1000;
    _timer = make<Timer>(SECOND);
    _timer->tick.add(on<&BattleUserView::tick>(this));
    _timer->start();
    // Both run once by hand, or the clock would stay blank for the first second.
    refresh();
    tick();
    pin([](double, double, double) { return Point{}; });
}

void BattleUserView::refresh() {
    _players->removeChildren();
    _sides.clear();
    // The next free row of each column, indexed by friendly: 0 counts enemies, 1 friends. A
    // participant without a player record is skipped before the count, so he leaves no gap.
    int rows[2] = {};
    for (const std::string& id : _presenter->participants()) {
        auto player = _presenter->getPlayer(id);
        if (!player) continue;
        const bool friendly = id == currentUser().id || player->faction == currentUser().battleFaction;
        auto health = addPlayer(*player, friendly, rows[friendly]++);
        health->setAmount(_presenter->getHealthPercentByPlayerID(id));
        _sides.push_back({id, health});
    }
}

std::shared_ptr<ProgressBar> BattleUserView::addPlayer(const PlayerVO& player, bool friendly, int row) {
    constexpr double STEP = 81;
    // Friends stand at the left with the portrait first, enemies at the right and mirrored. Row 2
    // starts at 8 + 2 * 81 = 170.
    auto panel = _players->addChild(make<Widget>(), friendly ? 8 : 410, 8 + row * STEP);
    const double text = friendly ? 84 : 5, bar = friendly ? 83 : 5, face = friendly ? 0 : 202;
    panel->image(friendly ? PanelEnum::PLAYER_CONTAINER_NOTCHED : PanelEnum::ENEMY_CONTAINER_NOTCHED,
                 {friendly ? 78.0 : 0, 0, 197, 76});
    auto race = PrototypeModel::instance().getRacePrototypeByName(player.avatarName);
    panel->portrait({face, 0, 75, 75}, race ? assetOf(*race).smallImage : "");
    const Look look = friendly ? Look::DEFAULT.left() : Look::DEFAULT.right();
    auto name = panel->label(look.of(18).in(0xFFFFFF), {text, 2, 186, 22});
    // A name that contains "NPC." is a text key and goes through setKey; any other is shown as it
    // stands.
    if (player.name.find("NPC.") == std::string::npos)
        name->setPlain(player.name);
    else
        name->setKey(player.name);
    panel->label(look.of(16).in(0xF0F0F0).capitals(), {text, 22, 186, 20})
        ->setKey("CodeString.Shared.Level",
                 {{"[[Number.Level]]", std::to_string(_presenter->getParticipantRating(player.id))}});
    panel->image(PanelEnum::PLAYER_HEALTH_BG, {bar, 43, 0, 0});
    return panel->addChild(make<ProgressBar>(Rectangle{bar + 5, 47, 176, 21}, PanelEnum::STATBAR_GREY));
}

void BattleUserView::onHealth(const std::string& id, double part) {
    constexpr std::uint32_t GREEN = 0x3CF219, YELLOW = 0xFBE81A, ORANGE = 0xFA7D0E, RED = 0xF81919;
    for (const Side& side : _sides) {
        if (side.id != id) continue;
        side.health->setAmount(part);
        // Each limit belongs to the better colour: 0.5 is still yellow, 0.49 is orange.
        side.health->setColor(part >= 0.75 ? GREEN : part >= 0.5 ? YELLOW : part >= 0.25 ? ORANGE : RED);
    }
}

void BattleUserView::tick() {
    constexpr int SECOND = 1000, MINUTE = 60;
    const int seconds = int(_presenter->battleTimeRemaining() / SECOND);
    // 125000 ms are 125 seconds: 2 minutes and a rest of "5", which gets a zero in front and gives
    // 2:05.
    const std::string rest = std::to_string(seconds % MINUTE);
    _time->setPlain(std::to_string(seconds / MINUTE) + ":" + (rest.size() < 2 ? "0" : "") + rest);
}

void BattleShipSelectionView::init() {
    constexpr double WIDTH = 225, HEAD = 32;
    image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, HEAD, WIDTH, 156});
    image(PanelEnum::HEADER, {0, 0, WIDTH, HEAD});
    auto fleet = _presenter->getSelectedFleet();
    label(Look::H4.left(), {10, 0, 205, HEAD - 1})->setPlain(fleet ? fleet->name() : "");
    _formation = addChild(
        make<Formation>(Point{44, 36}, [this](const std::string& ship) { _presenter->selectOwnedShipById(ship); }));
    _formation->show(fleet.get());
    _presenter->addCleanupListener(on<&View::destroy>(this));
    _presenter->addListenerBattleEntitiesControlledUpdated(on<&BattleShipSelectionView::onControlled>(this));
    pin([](double width, double height, double scale) {
        // Lower right corner, where 188 is HEAD plus the 156 of the box, but never further left
        // than 271 or higher than 467, both scaled. At scale 1 a width of 1000 gives 775 and a
        // width of 400 gives 271.
        return Point{std::max(271 * scale, width - WIDTH * scale), std::max(467 * scale, height - 188 * scale)};
    });
}

void BattleShipSelectionView::onControlled(const std::vector<std::shared_ptr<Entity>>& ships) {
    std::vector<std::string> ids;
    for (const auto& ship : ships) ids.push_back(ship->id);
    _formation->show(_presenter->getSelectedFleet().get(), ids);
}
