/*
 * Presents the result of a battle from the public fields, set beforehand, and from what the
 * presenters still know about it. init() first settles whether the player fought and won and why
 * there may be no blueprint, since the parts of the window depend on this. The order of those
 * parts matters too: showParticipants() records the factions that showQuote() reads. showLoot()
 * and showChance() share one strip of the window and both consult showsBlueprint(), so that their
 * boxes fit together.
 */
#include "ui/modal/battle/BattleEndView.h"

#include <algorithm>

#include "Application.h"
#include "base/Chance.h"
#include "enum/AudioEnum.h"
#include "enum/CategoryEnum.h"
#include "enum/TypeEnum.h"
#include "model/battle/BattleEntityVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "ui/modal/battle/ChancePanel.h"
#include "ui/modal/battle/ParticipantPanel.h"
#include "util/StringUtil.h"

// Besides the battle presenter of the base class, the view needs this second one. It must be in
// place before init(), which uses it for the blueprint's reason.
void BattleEndView::inject(Context& context) {
    PresentedView::inject(context);
    hold(context, _chances);
}

void BattleEndView::init() {
    _fought = _presenter->isPlayerInCombat(currentUser().id);
    // Depends on _fought, so it must be set after it. In a draw victors is empty, so nobody has
    // won.
    _won = _fought && victors.contains(currentUser().id);
    // Must precede showLoot() and showChance(), which both lay themselves out by it.
    _noBlueprintReason = reasonForNoBlueprint();
    playSting();
    window("CodeString.BattleEnd.Title", 900, 470);
    showOutcome();
    showParticipants();
    showLoot();
    showChance();
    showQuote();
    button(ButtonEnum::BLUE_A, {760, 461, 140, 40}, "CodeString.Shared.OkBtn", [this] { onClose(); })->name = "Ok";
}

void BattleEndView::onClose() {
    _presenter->exitCombat();
    destroy();
}

void BattleEndView::playSting() const {
    constexpr const char* VICTORY[] = {AudioEnum::AFX_STG_VICTORY_1, AudioEnum::AFX_STG_VICTORY_2,
                                       AudioEnum::AFX_STG_VICTORY_3, AudioEnum::AFX_STG_VICTORY_4};
    constexpr const char* DEFEAT[] = {AudioEnum::AFX_STG_DEFEAT_1, AudioEnum::AFX_STG_DEFEAT_2,
                                      AudioEnum::AFX_STG_DEFEAT_3, AudioEnum::AFX_STG_DEFEAT_4};
    // Spectators hear a victory sound whatever the result. A draw counts as a defeat for those who
    // fought.
    _presenter->playSound(anyOf(_won || !_fought ? VICTORY : DEFEAT), 0.25);
}

void BattleEndView::showOutcome() {
    constexpr std::uint32_t LOST = 0xF58993;
    const bool draw = victors.empty(), lost = _fought && !_won && !draw;
    const char* result = draw ? "CodeString.BattleLog.DrawTitle" : "CodeString.BattleEnd.Defeat";
    // Later assignments take precedence: victory replaces the default, and for a spectator the
    // last one replaces everything, even a draw.
    if (_won) result = "CodeString.BattleEnd.Victory";
    if (!_fought) result = "CodeString.BattleEnd.Watch";
    const std::string& why = Localization::getString(reason());
    if (!why.empty()) label(Look::VALUE.of(12), {284, 76, 342, 16})->setPlain(why);
    // The title moves up by 8 if a line of explanation stands below it.
    label(Look::TITLE.middle().of(32).in(lost ? LOST : Outcome::GOLD), {290, why.empty() ? 52.0 : 44, 330, 38}, result);
    // Without victors the two columns don't stand for winners and losers, so they get no headings.
    if (draw) return;
    label(Look::H4.left().in(Outcome::GOLD), {28, 60, 250, 28}, "CodeString.BattleLog.Victor");
    label(Look::H4.right().in(Outcome::RED), {632, 60, 253, 28}, "CodeString.BattleLog.Defeated");
}

// Returns the text key of the line that explains the result of a siege or a draw. Empty if it needs no explanation.
// Servers whose battles are decided by other rules have no text for it.
std::string BattleEndView::reason() const {
    // A ship counts only if it has health left and the presenter still has its entity.
    auto stands = [this](auto& ship) { return ship->healthPercent > 0 && _presenter->getEntity(ship->id); };
    std::set<std::string> standing;  // factions that haven't won but still have ships
    for (const std::string& id : _presenter->participants()) {
        // Victors are skipped, as are participants whom the presenter doesn't know.
        auto player = victors.contains(id) ? nullptr : _presenter->getPlayer(id);
        if (player && std::ranges::any_of(_presenter->getBattleEntitiesByPlayer(id), stands))
            standing.insert(player->faction);
    }
    // A draw is explained only if ships of at least two factions are left. With one faction or
    // none the text is empty.
    if (victors.empty()) return standing.size() > 1 ? "CodeString.BattleEnd.NobodyLeft" : "";
    if (!_presenter->isBaseCombat()) return "";
    // In a siege, the base has held if its owner is among the victors. If he is and an opposing
    // ship is still there, the result is BaseHeld; if no such ship is left, it is BaseRelieved.
    const bool held = std::ranges::any_of(victors, [this](auto& id) { return _presenter->isPlayerBaseOwner(id); });
    if (!held) return "CodeString.BattleEnd.BaseFallen";
    return standing.empty() ? "CodeString.BattleEnd.BaseRelieved" : "CodeString.BattleEnd.BaseHeld";
}

Fighter BattleEndView::fighter(const PlayerVO& player) const {
    Fighter who;
    who.name = player.name;
    who.race = player.avatarName;
    who.faction = player.faction;
    who.rating = _presenter->getParticipantRating(player.id);
    auto ships = _presenter->getBattleEntitiesByPlayer(player.id);
    // Sorted by id, as in the battle log. For a player who has joined late, destroyed ships would otherwise stand last,
    // as the server tells him of those last.
    std::ranges::sort(ships, {}, [](auto& ship) { return std::pair(ship->id.size(), ship->id); });
    for (const auto& ship : ships) who.ships.push_back({ship->prototype, ship->healthPercent});
    // A participant without ships is shown with a base even if he doesn't own the one that was
    // fought over.
    who.withBase = who.ships.empty() || _presenter->isPlayerBaseOwner(player.id);
    // The base's health is an average weighted by each building's full health. Buildings of 1000
    // at 0.5 and 3000 at 1 give 3500 / 4000 = 0.875, not 0.75.
    double health = 0, most = 0;
    for (const auto& part : _presenter->getBattleEntitiesByPlayer(player.id, CategoryEnum::BUILDING)) {
        if (!part->prototype || part->prototype->itemClass() == TypeEnum::PYLON) continue;
        const double full = part->prototype->getUnsafeValue("health").number();
        health += part->healthPercent * full;
        most += full;
    }
    // Without any counted building there is nothing to divide by, and baseHealth keeps its
    // default.
    if (most > 0) who.baseHealth = health / most;
    return who;
}

void BattleEndView::showParticipants() {
    constexpr double STEP = ParticipantPanel::HEIGHT + 14, HALF = 435, WIDTH = 428;
    auto area = addChild(make<ScrollArea>(Rectangle{25, 92, 876, ParticipantPanel::HEIGHT}, STEP));
    int count = 0, rows[2] = {};
    std::vector<std::string> all = _presenter->participants();
    // Puts the signed-in player first, and so at the top of his column, while the others keep
    // their order.
    std::ranges::stable_partition(all, [](auto& id) { return id == currentUser().id; });
    for (const std::string& id : all) {
        // Victors stand on the left and all others on the right. In a draw the participants
        // alternate instead, beginning on the left: three of them go left, right, left.
        const bool right = victors.empty() ? count++ % 2 : !victors.contains(id);
        auto player = _presenter->getPlayer(id);
        if (!player) continue;
        // A count of 0 means that the column is still empty, so this keeps the faction of its
        // first participant for showQuote().
        if (!rows[right]) _factions[right] = player->faction;
        // One participant may need several panels. Each takes a row of its own, so the columns can
        // differ in length.
        for (const Fighter& who : panelsOf(fighter(*player)))
            area->content().addChild(make<ParticipantPanel>(Rectangle{right ? HALF : 0, rows[right]++ * STEP, WIDTH, 0},
                                                            who, right ? Side::RIGHT : Side::LEFT));
    }
    // The longer column decides. The gap of 14 after its last panel is taken off again: two rows
    // need two panels and one gap.
    area->setHeight(std::max(rows[0], rows[1]) * STEP - (STEP - ParticipantPanel::HEIGHT));
}

void BattleEndView::showLoot() {
    // The narrow box ends at 25 + 370 = 395, 10 before the blueprint's box. The wide one ends at
    // 888, just where the blueprint's box would end (405 + 483). Change these numbers together
    // with BOX in showChance().
    const double width = showsBlueprint() ? 370 : 863;
    image(PanelEnum::CONTAINER_INNER_DARK, {25, 245, width, 206});
    _loot = addChild(
        make<Amounts>(Rectangle{34 + (width - 350) / 2, 284, 350, 128}, 2, "LootedResource", Look::VALUE.of(15)));
    _loot->show(looted, _won ? Outcome::GAIN : Outcome::LOSS, Outcome::LOSS);
    // starts at 1, as credits need no room in the hold
    for (std::size_t i = 1; _won && cargoFull && i < std::size(Resources::ALL); ++i)
        (*_loot)[i].setKey("CodeString.BattleEnd.Full",
                           {{"[[Number.AmountLooted]]", StringUtil::commaFormatNumber(looted.*Resources::ALL[i])}});
    // Sharing is offered only on Facebook, and only for a victory in a battle that wasn't PvE.
    const bool share = application->NETWORK == Application::NETWORK_FACEBOOK && !_presenter->isPVEBattle() && _won;
    if (share)
        button(ButtonEnum::BLUE_A, {25 + (width - 130) / 2, 413, 130, 30}, "CodeString.BattleEnd.ShareBtn",
               [this] { _presenter->sharePvPVictory(); });
}

std::string BattleEndView::reasonForNoBlueprint() const {
    constexpr const char* REASONS[] = {"",  // text keys; indexed by UnavailableRerollEnum
                                       "CodeString.UnavailableReroll.NoChallenge",
                                       "CodeString.UnavailableReroll.FarmPenalty",
                                       "CodeString.UnavailableReroll.DamageReq",
                                       "CodeString.UnavailableReroll.AllComplete",
                                       "CodeString.UnavailableReroll.NoneInBand",
                                       "CodeString.UnavailableReroll.SlotsFull",
                                       "CodeString.UnavailableReroll.MissingTech",
                                       "CodeString.UnavailableReroll.BadEncounter",
                                       "CodeString.UnavailableReroll.BadFaction",
                                       "CodeString.UnavailableReroll.NoneAtRarity"};
    const auto reason = std::size_t(_chances->getUnavailableReroll(battleID));
    const char* draw = "CodeString.UnavailableReroll.NoVictor";  // only some servers have this text
    // Reason 0 means that there is nothing to explain, so a draw alone doesn't produce this text.
    if (reason && victors.empty() && !Localization::getString(draw).empty()) return draw;
    // A number beyond the table gives an empty key, like 0, and the window then shows no reason.
    // The cast makes a negative number huge, so it ends up here as well.
    return reason < std::size(REASONS) ? REASONS[reason] : "";
}

bool BattleEndView::canFindBlueprint() const {
    // A blueprint already found counts whatever the result; the offer to search counts only for a
    // victor.
    return !blueprintProtoName.empty() || (_won && _chances->getAvailableRerollById(battleID));
}

// Whether a part of the window is about blueprints. Spectators and viewers of recordings don't see this part: for them
// the loot takes the whole width.
bool BattleEndView::showsBlueprint() const {
    return canFindBlueprint() || !_noBlueprintReason.empty();
}

void BattleEndView::showChance() {
    constexpr Rectangle BOX{405, 245, 483, 206};
    if (!showsBlueprint()) return;
    // An offer or a find takes precedence over a reason, which is then not shown.
    if (canFindBlueprint()) {
        auto panel = addChild(make<ChancePanel>(BOX, _chances));
        panel->onFound = ExternalInterfaceAPI::shareBlueprintFind;
        holdClicks(*panel);
        // Either of the two may be missing, as canFindBlueprint() is content with one of them.
        return panel->show(_chances->getAvailableRerollById(battleID), blueprintProtoName);
    }
    image(PanelEnum::CONTAINER_INNER_DARK, BOX);
    label(Look::BODY.of(16).middle().in(Outcome::GOLD), {BOX.x + 40, BOX.y + 80, BOX.width - 80, 90},
          _noBlueprintReason);
}

// Shows a quote of the winning side: a cheer if it is the player's own, otherwise a taunt.
void BattleEndView::showQuote() {
    const std::string& own = currentUser().faction;
    const auto& [left, right] = _factions;
    // For a spectator, the left column decides: he gets a cheer if its first participant belongs
    // to his own faction.
    const bool proud = _won || (!_fought && left == own);
    // The left column stays empty if the presenter knew none of the victors; then the right one
    // supplies the faction.
    const std::string& winner = left.empty() ? right : left;
    auto quotes = PrototypeModel::instance().getBEDialogueByFaction(_won ? own : winner, proud ? "Victory" : "Taunt");
    image(PanelEnum::CONTAINER_INNER_DARK, {25, 461, 725, 40});
    // A faction may have no quote of this kind. The box then stays empty, as anyOf() needs
    // something to choose from.
    if (!quotes.empty())
        label(Look::VALUE.of(14), {35, 461, 705, 40}, anyOf(quotes)->getUnsafeValue("dialogString").text());
}
