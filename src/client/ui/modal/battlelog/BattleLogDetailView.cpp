/*
 * Shows a battle as one scrolling page. refresh() builds it from top to bottom: the add methods
 * for the sides, the loot and the quote take the height at which they start and return the height
 * where the next part begins. If the battle has no details yet, init() requests them and the
 * listener calls refresh() later. Panels of other players wait in _panelsByPlayer until onPlayer()
 * learns where the base is and adds a button to them.
 */
#include "ui/modal/battlelog/BattleLogDetailView.h"

#include <algorithm>

#include "base/Chance.h"
#include "model/asset/AssetModel.h"
#include "model/battlelog/BattleLogVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "ui/kit/Amounts.h"
#include "ui/modal/battle/ParticipantPanel.h"
#include "util/CommonFunctionUtil.h"

namespace {

bool isOwn(const BattleLogPlayerInfoVO& player) {
    return player.playerKey == currentUser().id;
}

// The result points into the given list, so it must not outlive it.
const BattleLogPlayerInfoVO* own(const BattleLogVO::Players& players) {
    auto found = std::ranges::find_if(players, isOwn);
    return found == players.end() ? nullptr : &*found;
}

// Returns the loser's losses as negative amounts. If the server hasn't stored them, they are computed from the winners'
// loot, without its credits: those are a bounty, which nobody has lost.
Resources lostBy(const BattleLogPlayerInfoVO* loser, const BattleLogVO& battle) {
    Resources lost;
    if (loser && loser->fleet && loser->fleet->tellsCargo) {
        // Gains are cut off: amounts of 50 and -30 become 0 and -30.
        for (auto one : Resources::ALL) lost.*one = std::min(0.0, loser->gained().*one);
        return lost;
    }
    // Winners who gained 100 and 50 of a resource give a loss of 150. After a draw there are no
    // winners, and the result stays zero.
    for (const auto& winner : battle.winners()) lost += winner.gained() * -1;
    lost.credits = 0;
    return lost;
}

Fighter fighter(const BattleLogPlayerInfoVO& player) {
    Fighter who;
    who.name = player.name;
    who.race = player.race;
    who.faction = player.faction;
    who.rating = player.rating;
    // Without details of a fleet or a base, the battle's own note that it was a base decides. Its
    // health then keeps the default of 1, which is shown as 100 percent.
    who.withBase = player.base || (!player.fleet && player.wasBase);
    if (player.fleet) {
        who.rating = player.fleet->fleetRating;
        for (const auto& ship : player.fleet->ships)
            who.ships.push_back({PrototypeModel::instance().getShipPrototype(ship->protoName), ship->health});
    }
    // Comes after the fleet, so that the rating of the base prevails if the player has both.
    if (player.base) {
        who.rating = player.base->baseRating;
        who.baseHealth = player.base->baseHealth;
    }
    return who;
}

}  // namespace

void BattleLogDetailView::init() {
    window("CodeString.BattleLogs.LogTitle", 722, 448);
    // One panel of 143 and the gap of 10 below it, the step that addSide() uses.
    constexpr double NOTCH = 153;
    _area = addChild(make<ScrollArea>(Rectangle{31, 64, 692, 413}, NOTCH));
    // The listeners are added before anything is requested, so that an early answer isn't missed.
    _presenter->addBattleLogDetailUpdatedListener(on<&BattleLogDetailView::refresh>(this));
    _presenter->addOnPlayerVOAddedListener(on<&BattleLogDetailView::onPlayer>(this));
    battleLog->hasDetails() ? refresh(*battleLog) : _presenter->getBattleLogDetails(battleLog->battleKey);
}

// Ignores the details of other battles: the listener gets those, too.
void BattleLogDetailView::refresh(BattleLogVO& battle) {
    if (battle.battleKey != battleLog->battleKey) return;
    _area->content().removeChildren();
    // The panels in the map have just been removed from the page, and new ones take their place
    // below.
    _panelsByPlayer.clear();
    // A battle without winners lists its participants among the losers, so they all appear under
    // the one title for a draw.
    const bool draw = battle.winners().empty();
    double y = draw ? 0 : addSide(0, Side::LEFT, "CodeString.BattleLog.Victor", battle.winners());
    y = addSide(y, Side::RIGHT, draw ? "CodeString.BattleLog.DrawTitle" : "CodeString.BattleLog.Defeated",
                battle.losers());
    y = addLoot(y, battle);
    _area->setHeight(addQuote(y, battle));
    const auto others = _panelsByPlayer;  // a copy, as requestPlayer() may answer at once, which changes the map
    for (const auto& [key, panel] : others) _presenter->requestPlayer(key);
}

double BattleLogDetailView::addSide(double y, Side side, const char* title, const BattleLogVO::Players& players) {
    const Look look = side == Side::LEFT ? Look::H4.left().in(Outcome::GOLD) : Look::H4.right().in(Outcome::RED);
    _area->content().label(look, {4, y, 672, 26}, title);
    y += 28;
    auto sorted = players;
    // The player comes first on his side, and the others keep their order.
    std::ranges::stable_partition(sorted, isOwn);
    for (const auto& player : sorted) {
        for (const Fighter& who : panelsOf(fighter(player))) {
            auto panel = _area->content().addChild(make<ParticipantPanel>(Rectangle{0, y, 678, 0}, who, side));
            // A player with several panels is entered with the first, which is the one to get the
            // button.
            if (!isOwn(player)) _panelsByPlayer.try_emplace(player.playerKey, panel);
            y += ParticipantPanel::HEIGHT + 10;
        }
    }
    return y;
}

void BattleLogDetailView::onPlayer(PlayerVO& player) {
    if (player.baseSector.empty()) return;  // only profiles contain the place of the base
    // Taking the panel out of the map keeps a second profile of the same player from adding
    // another button.
    auto panel = _panelsByPlayer.extract(player.id);
    if (panel.empty()) return;
    // The coordinates and the sector are copied, as the click comes long after this call.
    panel.mapped()->letVisit(whileAlive(this, [=, this, x = int(player.baseXPos), y = int(player.baseYPos),
                                               sector = player.baseSector] { _presenter->gotoCoords(x, y, sector); }));
}

double BattleLogDetailView::addLoot(double y, const BattleLogVO& battle) {
    const auto* winner = own(battle.winners());
    const auto* me = winner ? winner : own(battle.losers());
    // A winner sees what he gained himself. Someone who took no part is treated like a loser
    // without stored losses, and sees what the winners took.
    const Resources loot = winner ? winner->gained() : lostBy(me, battle);
    auto blueprint = PrototypeModel::instance().getBlueprintPrototype(me ? me->blueprintGained : "");
    auto amounts = _area->content().addChild(
        make<Amounts>(Rectangle{blueprint ? 30.0 : 170.0, y + 6, 350, blueprint ? 140.0 : 100.0}, 2, "LootedResource",
                      Look::VALUE.of(15)));
    amounts->show(loot, winner ? Outcome::GAIN : Outcome::RED, Outcome::RED);
    // The amounts begin 6 below y and are 100 high, which leaves a gap of 10. With a blueprint
    // they are 140 high and the gap is 16.
    if (!blueprint) return y + 116;
    addBlueprint(y, *blueprint);
    return y + 162;
}

void BattleLogDetailView::addBlueprint(double y, const PrototypeVO& blueprint) {
    const AssetVO& asset = assetOf(blueprint);
    const std::string& rarity = blueprint.getUnsafeValue("rarity").text();
    auto box = _area->content().addChild(make<Widget>(), 430, y);
    box->image("BattleLogBlueprintBGBMD", {});
    box->image("BattleLogBlueprintWebBMD", {5, 5, 0, 0});
    box->picture({25, 14, 100, 100}, asset.mediumImage);
    auto frame = box->image("BattleLogBlueprintFrameBMD", {});
    if (rarity != "Common") frame->setFilters({CommonFunctionUtil::getRarityGlow(rarity)});
    box->label(Look::H5.of(14).in(CommonFunctionUtil::getRarityColor(rarity)), {6, 118, 138, 26}, asset.visibleName);
    auto title = box->label(Look::H4, {0, 0, 150, 26}, "CodeString.BattleLog.BlueprintTitle");
    title->setRotation(90);
    title->move(182, 0);
}

double BattleLogDetailView::addQuote(double y, const BattleLogVO& battle) {
    const auto& winners = battle.winners();
    const bool won = own(winners) != nullptr;
    // After a victory or a draw the player's own faction speaks, otherwise that of a random
    // winner. The test for an empty list protects anyOf(), which needs something to choose from.
    const std::string speaker = won || winners.empty() ? currentUser().faction : anyOf(winners).faction;
    auto quotes = PrototypeModel::instance().getBEDialogueByFaction(speaker, won ? "Victory" : "Taunt");
    _area->content().image(PanelEnum::CONTAINER_INNER_DARK, {0, y, 678, 36});
    // Without a quote the dark bar stays empty, and the page has the same height.
    if (!quotes.empty())
        _area->content().label(Look::VALUE.of(14), {10, y, 658, 36},
                               anyOf(quotes)->getUnsafeValue("dialogString").text());
    return y + 44;
}
