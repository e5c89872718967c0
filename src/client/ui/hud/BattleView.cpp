/*
 * Shows two parts of the battle display: the participants with their health and the clock, and the
 * ships of the player's own fleet. Both views build their fixed widgets once in init, then follow
 * the presenter's events and a call every second. When participants are added, their panels are
 * all rebuilt, while a health event changes a single bar, found in _sides by the player's id. The
 * fleet panel is redrawn as a whole from the selected fleet, the ids of the controlled ships and
 * the last health read from their entities.
 */
#include "ui/hud/BattleView.h"

#include <algorithm>
#include <cmath>

#include "enum/FactionEnum.h"
#include "game/entity/components/battle/Health.h"
#include "model/asset/AssetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/player/CurrentUser.h"
#include "model/player/PlayerVO.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "orv/Entity.h"
#include "platform/Stage.h"
#include "platform/Tween.h"

namespace {

// A limit of a besieged base's health, below which its owner earns longer protection, and the notice that says so.
struct Threshold {
    const char* name;
    const char* title;
    const char* body;
    double part() const { return constant(name); }
};
constexpr Threshold THRESHOLDS[] = {
    {"protectionLowDamageThreshold", "CodeString.Toast.BattleBubbleFirstThresholdTitle",
     "CodeString.Toast.BattleBubbleFirstThresholdBody"},
    {"protectionMediumDamageThreshold", "CodeString.Toast.BattleBubbleSecondThresholdTitle",
     "CodeString.Toast.BattleBubbleSecondThresholdBody"},
    {"protectionHighDamageThreshold", "CodeString.Toast.BattleBubbleThirdThresholdTitle",
     "CodeString.Toast.BattleBubbleThirdThresholdBody"},
};

// The faction taken for the battle goes before the permanent one. The result refers to a field of
// the current user, so copy it if it must outlast a change there.
const std::string& ownFaction() {
    const CurrentUser& user = currentUser();
    return user.battleFaction.empty() ? user.faction : user.battleFaction;
}

}  // namespace

void BattleUserView::init() {
    _players = addChild(make<Widget>());
    auto clock = addChild(make<Widget>(), 293, 8);
    clock->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, 0, 109, 52});
    clock->label(Look::DEFAULT.of(14).in(0xF0F0F0), {4, 3, 101, 18}, "CodeString.BattleUserView.TimeRemaining");
    _time = clock->label(Look::DEFAULT.of(22).in(0xF0F0F0), {4, 21, 101, 26});
    _presenter->addListenerOnParticipantsAdded(on<&BattleUserView::refresh>(this));
    _presenter->addListenerVitalPercentUpdates(on<&BattleUserView::onHealth>(this));
    everySecond(on<&BattleUserView::tick>(this));
    refresh();
    tick();
    pin([](double, double, double) { return Point{}; });
}

// Returns the faction whose players stand in the left column: the signed-in player's own faction. Spectators see the
// first human participant's faction there; in an instanced mission it is always the first participant's.
std::string BattleUserView::leftFaction() const {
    // Spectators and instanced missions fall through to the search below. If no participant
    // qualifies there, the result is empty, and players who have a faction all go to the right
    // column.
    if (_presenter->isPlayerInCombat(currentUser().id) && !_presenter->isInstancedMission()) return ownFaction();
    for (const std::string& id : _presenter->participants()) {
        auto player = _presenter->getPlayer(id);
        if (player &&
            (_presenter->isInstancedMission() || (!player->isNPC && player->faction != FactionEnum::CASTOVAR)))
            return player->faction;
    }
    return "";
}

// Creates the panels of all participants. The signed-in player's panel comes first in its column.
void BattleUserView::refresh() {
    _players->removeChildren();
    _sides.clear();
    // Column and frame colour are separate questions. A spectator's left column follows the first
    // human participant, but the frames still follow the spectator's own faction, so the left
    // column can consist of enemy frames.
    const std::string side = leftFaction(), friends = _presenter->isInstancedMission() ? side : ownFaction();
    int rows[2] = {};
    std::vector<std::string> ids = _presenter->participants();
    // Only the player's own id moves to the front; the others keep the presenter's order, so
    // panels don't change places among themselves when the list is rebuilt.
    std::ranges::stable_partition(ids, [](auto& id) { return id == currentUser().id; });
    for (const std::string& id : ids) {
        auto player = _presenter->getPlayer(id);
        if (!player) continue;
        const bool left = player->faction == side;
        const double part = _presenter->getHealthPercentByPlayerID(id);
        // The bool serves as index: rows[1] counts the left column, rows[0] the right one.
        auto health = addPlayer(*player, left, player->faction == friends, rows[left]++);
        health->setAmount(part);
        health->setColor(colorOfPart(part));
        // The present health becomes the base for the next comparison in onHealth, so rebuilding
        // the panels doesn't itself count as crossing a threshold.
        _sides.push_back({id, health, part});
    }
}

std::shared_ptr<ProgressBar> BattleUserView::addPlayer(const PlayerVO& player, bool left, bool friendly, int row) {
    constexpr double STEP = 81, BAR = 176;
    // The columns leave room for the clock at x 293 to 402. Rows are 81 apart, so row 2 stands at
    // y 8 + 2 * 81 = 170.
    auto panel = _players->addChild(make<Widget>(), left ? 8 : 410, 8 + row * STEP);
    const double text = left ? 84 : 5, bar = left ? 83 : 5, face = left ? 0 : 202;
    panel->image(friendly ? PanelEnum::PLAYER_CONTAINER_NOTCHED : PanelEnum::ENEMY_CONTAINER_NOTCHED,
                 {left ? 78.0 : 0, 0, 197, 76});
    auto race = PrototypeModel::instance().getRacePrototypeByName(player.avatarName);
    panel->portrait({face, 0, 75, 75}, race ? assetOf(*race).smallImage : "");
    const Look look = left ? Look::DEFAULT.left() : Look::DEFAULT.right();
    auto name = panel->label(look.of(18).in(0xFFFFFF), {text, 2, 186, 22});
    const bool ownsBase = _presenter->isPlayerBaseOwner(player.id);
    // The signed-in player's panel shows the name of his fleet, unless he owns the base that is
    // fought over; then it shows his own name, as for the other players.
    auto fleet = player.id == currentUser().id && !ownsBase ? _presenter->getSelectedFleet() : nullptr;
    // The name of an NPC is a text key and gets translated; names given by players must be shown
    // as they are.
    if (player.isNPC)
        name->setKey(player.name);
    else
        name->setPlain(fleet ? fleet->name() : player.name);
    const std::string rating = std::to_string(_presenter->getParticipantRating(player.id));
    auto strength = panel->label(look.of(16).in(0xF0F0F0).capitals(), {text, 22, 186, 20});
    strength->setKey(ownsBase ? "CodeString.BattleLogs.BaseRating" : "CodeString.BattleLogs.FleetRating",
                     {{"[[Number.Rating]]", rating}});
    panel->image(PanelEnum::PLAYER_HEALTH_BG, {bar, 43, 0, 0});
    auto health = panel->addChild(make<ProgressBar>(Rectangle{bar + 5, 47, BAR, 21}, PanelEnum::STATBAR_GREY));
    if (!left) {  // mirrored, so that on both sides the bar shrinks towards the portrait
        // A negative scale draws the bar to the left of its x, so x has to move to the right edge:
        // with bar = 5 it runs from 186 back to 10.
        health->setScaleX(-1);
        health->setX(bar + 5 + BAR);
    }
    if (ownsBase)
        for (const Threshold& threshold : THRESHOLDS) {
            // The marks must be mirrored like the bar. A threshold of 0.25 would stand at 44 of
            // 176 on the left, and at 0.75 * 176 = 132 on the right.
            const double at = std::round(BAR * (left ? threshold.part() : 1 - threshold.part()));
            panel->image("TabDivider", {bar + 5 + at, 48, 0, 0})->setHeight(19);
        }
    return health;
}

void BattleUserView::onHealth(const std::string& id, double part) {
    // Participants without a player record got no panel in refresh, so their updates end here.
    auto side = std::ranges::find(_sides, id, &Side::id);
    if (side == _sides.end()) return;
    // The old value is needed below to see which threshold this update has crossed, so it is taken
    // out in the same step that stores the new one.
    const double before = std::exchange(side->part, part);
    side->health->setAmount(part);
    side->health->setColor(colorOfPart(part));
    const std::string& me = currentUser().id;
    auto player = _presenter->getPlayer(id);
    const bool besieged = _presenter->isBaseCombat() && _presenter->isPlayerBaseOwner(id) && player && !player->isNPC;
    // The notice is for fighters other than the owner of the base: the owner himself and
    // spectators get none.
    if (!besieged || id == me || !_presenter->isPlayerInCombat(me)) return;
    // Strict on one side only, so that a threshold counts once on the way down. With a limit of
    // 0.5, a fall from 0.6 to 0.5 crosses it, and a further fall from 0.5 to 0.4 doesn't. Healing
    // never counts.
    auto crossed = [&](const Threshold& one) { return before > one.part() && part <= one.part(); };
    if (auto one = std::ranges::find_if(THRESHOLDS, crossed); one != std::end(THRESHOLDS))
        showToast(ToastEnum::BUBBLE_ALERT, PrototypeModel::instance().getStoreItemPrototypeByName("Bubble_28d"),
                  {one->title, one->body});
}

void BattleUserView::tick() {
    constexpr int SECOND = 1000, MINUTE = 60;
    if (!_presenter->battleRunning()) return;
    // Parts of a second are dropped: 125900 ms give 125 seconds, shown as 2:05. The zero before
    // the 5 is added by hand below.
    const int seconds = int(_presenter->battleTimeRemaining() / SECOND);
    if (seconds == 0 && _time->text().empty()) return;  // the server may tell the battle's end only when it begins
    const std::string rest = std::to_string(seconds % MINUTE);
    _time->setPlain(std::to_string(seconds / MINUTE) + ":" + (rest.size() < 2 ? "0" : "") + rest);
}

namespace {

constexpr double WIDTH = 225, HEIGHT = 188, HEAD = 32;

// Does the same as the key Q.
void selectAll() {
    KeyEvent all;
    all.keyCode = 'Q';
    stage().keyDown.dispatch(all);
    stage().keyUp.dispatch(all);
}

}  // namespace

void BattleShipSelectionView::init() {
    _panel = addChild(make<Widget>());
    _panel->button(ButtonEnum::BLUE_A, {0, -34, WIDTH, 32}, "Select All", selectAll);
    _panel->image(PanelEnum::CONTAINER_DOUBLE_NOTCHED_ARROWS, {0, HEAD, WIDTH, HEIGHT - HEAD});
    _panel->image(PanelEnum::HEADER, {0, 0, WIDTH, HEAD});
    _name = _panel->label(Look::H4.left(), {10, 0, 180, HEAD - 1});
    const Rectangle corner{WIDTH - 28, 5, 0, 0};
    _minimize = _panel->button(ButtonEnum::ICON_WINDOW_MIN, corner, "", [this] { setMinimized(true); });
    // Both buttons lie in the same corner, and setMinimized keeps exactly one of them visible.
    _maximize = _panel->button(ButtonEnum::ICON_WINDOW_FULL, corner, "", [this] { setMinimized(false); });
    _maximize->setVisible(false);
    _formation = _panel->addChild(
        make<Formation>(Point{44, 36}, [this](const std::string& ship) { _presenter->selectOwnedShipById(ship); }));
    refresh();
    _presenter->addListenerBattleEntitiesControlledUpdated(on<&BattleShipSelectionView::onControlled>(this));
    _presenter->addListenerVitalPercentUpdates(on<&BattleShipSelectionView::onHealth>(this));
    everySecond(on<&BattleShipSelectionView::refresh>(this));  // a fleet may come to the aid of the player's base
    pin([](double width, double height, double scale) {
        // Keeps the panel at the bottom right, but at least 271 scaled units from the left edge.
        // At scale 1, a width of 1000 gives x = 775; a width of 400 would give 175, so 271 is
        // used.
        return Point{std::max(271 * scale, width - WIDTH * scale), height - HEIGHT * scale};
    });
}

void BattleShipSelectionView::onControlled(const std::vector<std::shared_ptr<Entity>>& ships) {
    _controlled.clear();
    // Only the ids are kept, so this view doesn't hold on to entities that leave the battle.
    for (const auto& ship : ships) _controlled.push_back(ship->id);
    refresh();
}

void BattleShipSelectionView::onHealth(const std::string& player) {
    if (player == currentUser().id) refresh();
}

// Ships that are no longer in the battle keep their last known health, whether they were destroyed or have retreated.
// Ships that were never seen in this battle count as destroyed.
void BattleShipSelectionView::refresh() {
    // the player may command another of his fleets by now
    if (auto fleet = _presenter->getSelectedFleet()) _fleet = fleet;
    // Without a fleet the panel is hidden but stays built, so a later refresh can simply show it.
    // Once a fleet is known, it stays on display even if the presenter no longer names one.
    _panel->setVisible(_fleet != nullptr);
    if (!_fleet) return;
    _name->setPlain(_fleet->name());
    std::vector<Formation::Ship> ships;
    for (const auto& ship : _fleet->ships()) {
        // Places in the fleet can be null. They still add an empty entry below, so that the other
        // ships keep their positions in the formation.
        auto entity = ship ? _presenter->getEntity(ship->id) : nullptr;
        auto health = entity ? entity->get<Health>() : nullptr;
        // Written only while the entity exists, which is what preserves the last known value. For
        // a ship never seen, the lookup two lines below creates the entry with 0.
        if (health) _health[ship->id] = health->percent();
        const bool chosen = ship && std::ranges::find(_controlled, ship->id) != _controlled.end();
        ships.push_back(ship ? Formation::Ship{ship, _health[ship->id], ship->id, chosen, ship->shipName}
                             : Formation::Ship());
    }
    _formation->show(ships);
}

void BattleShipSelectionView::setMinimized(bool minimized) {
    _minimize->setVisible(!minimized);
    _maximize->setVisible(minimized);
    // The view is pinned by its lower edge, so sliding down by 188 - 32 = 156 leaves just the head
    // on the screen.
    Tween::to(*_panel, 0.2, {.y = minimized ? HEIGHT - HEAD : 0});
}
