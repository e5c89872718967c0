/*
 * Shows a player's profile and the actions that the signed-in player may take on it. The own
 * profile is drawn at once from the current user; another player's is requested and drawn when
 * onPlayer receives it. Each change goes through refresh, which clears the page and builds it
 * anew, so whatever must outlast a redraw is kept in the view's fields. The actions set those
 * fields first and then redraw.
 */
#include "ui/modal/playerinfo/PlayerProfileView.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "enum/FactionEnum.h"
#include "enum/PlayerUpdateEnum.h"
#include "enum/ToastEnum.h"
#include "enum/server/AllianceRankEnum.h"
#include "enum/server/AllianceResponseEnum.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "ui/kit/ActionComponent.h"
#include "ui/modal/mail/NewMailView.h"
#include "util/CommonFunctionUtil.h"
#include "util/PlayerText.h"
#include "util/StringUtil.h"

// The key is set in the callback because init already reads it to tell the own profile from
// another player's.
void openProfile(const std::string& player) {
    showView<PlayerProfileView>([&](auto& view) { view.playerKey = player; });
}

void PlayerProfileView::inject(Context& context) {
    PresentedView::inject(context);
    hold(context, _alliances);
}

bool PlayerProfileView::own() const {
    return playerKey == currentUser().id;
}

void PlayerProfileView::init() {
    dialog("PlayerProfileBGBMD", "");
    _page = addChild(make<Widget>());
    // The own profile needs no request, no alliance messages and no timer, so this branch returns
    // before they are set up. Only a new name redraws it.
    if (own()) {
        currentUser().onPlayerUpdate.add(on<&PlayerProfileView::onOwnUpdate>(this));
        return refresh(currentUser());
    }
    // The listeners come before the request, so that an answer can't be missed.
    _presenter->addOnPlayerVOAddedListener(on<&PlayerProfileView::onPlayer>(this));
    _alliances->addOnGenericAllianceMessageRecievedListener(on<&PlayerProfileView::onAllianceMessage>(this));
    _presenter->requestPlayer(playerKey);
    everySecond(on<&PlayerProfileView::checkOffer>(this));
}

// Updates the offer to move the player's base next to this player's. It changes when a base has moved or a battle has
// begun or ended.
void PlayerProfileView::checkOffer() {
    // _offersMove holds what the last redraw offered. Comparing with it avoids rebuilding the page
    // every second when nothing has changed. Until the profile has arrived there is nothing to
    // compare.
    if (_player && canBeMovedTo(*_player) != _offersMove) refresh(*_player);
}

void PlayerProfileView::onOwnUpdate(PlayerUpdateEnum kind) {
    if (kind == PlayerUpdateEnum::TYPE_NAME) refresh(currentUser());
}

// Sectors and battles also send players, but without the fields of a profile. These don't replace a player who is shown
// already.
void PlayerProfileView::onPlayer(PlayerVO& player) {
    // An empty baseSector marks a player sent without the profile's fields. Such a player is
    // accepted only while nobody is shown, and is replaced once the full profile arrives.
    if (player.id == playerKey && (!_player || !player.baseSector.empty())) refresh(player);
}

void PlayerProfileView::refresh(PlayerVO& player) {
    // Kept first, because the buttons' actions and the timer later use _player, long after the
    // reference passed in may have ended.
    _player = shared(player);
    const Look head = Look::H5.left(), value = Look::H4.left().capitals().in(Look::BRIGHT);
    // Null if the player's race isn't in the prototypes. The portrait then gets no picture and the
    // faction's logo is left out.
    auto race = PrototypeModel::instance().getRacePrototypeByName(player.avatarName);
    _title->setPlain(player.name);
    _page->removeChildren();
    _page->image(PanelEnum::CONTAINER_INNER_DARK, {24, 56, 732, 196});
    _page->portrait({33, 63, 182, 182}, race ? assetOf(*race).profileImage : "",
                    CommonFunctionUtil::getFactionColor(player.faction));
    if (race)
        _page->image("PlayerProfile" + std::string(FactionEnum::getFactionShort(player.faction)) + "LogoBMD",
                     {500, 63, 0, 0});
    _page->label(Look::TITLE.of(26), {236, 84, 250, 34})
        ->setKey("CodeString.Shared.Level", {{"[[Number.Level]]", std::to_string(player.level())}});
    _page->label(head, {236, 146, 250, 24}, "CodeString.PlayerProfileView.AllianceTitle");
    // The text for no alliance is the default; a name, if there is one, replaces it.
    auto alliance = _page->label(value, {236, 170, 262, 28}, "CodeString.PlayerProfileView.NoAlliance");
    if (!player.allianceName.empty()) alliance->setPlain(player.allianceName);
    showRank(player);
    showActions(player);
}

void PlayerProfileView::showRank(const PlayerVO& player) {
    constexpr int HIGHEST = 20;
    constexpr Point CENTER{104, 80};
    auto record = _page->panel({24, 260, 732, 186}, "CodeString.PlayerProfileView.Bio");
    const unsigned pve = player.commendationPointsPVE, pvp = player.commendationPointsPVP, score = pve + pvp;
    const int rank = CommonFunctionUtil::getCommendationRank(score);
    const AssetVO& now = CommonFunctionUtil::getCommendationAsset(rank, player.faction);
    record->picture({CENTER.x - 70, CENTER.y - 70, 140, 140}, now.smallImage)
        ->setFilters(
            {CommonFunctionUtil::getColorMatrixFilter(CommonFunctionUtil::getRankColorBasedOnScore(pve, pvp))});
    // a dot on the ring shows the progress to the next rank: five places, from the upper left around the bottom
    if (own()) {
        constexpr double RADIUS = 78, FIRST = -126, STEP = -72, DEGREE = std::numbers::pi / 180;
        record->image("CommendationRankRingBMD", {CENTER.x - 82, CENTER.y - 82, 0, 0});
        // Place 1 is at -126 degrees, the upper left. Place 3 is at -126 - 2 * 72 = -270, straight
        // below the center as y grows downwards: the dot's middle is at (104, 158) and its picture
        // starts 7 to the left and above, at (97, 151). Place 5 is at -414, the same as -54, the
        // upper right.
        const double at = (FIRST + STEP * (CommonFunctionUtil::getRankScoreDisplayPosition(rank, score) - 1)) * DEGREE;
        record->image("CommendationRankDotBMD",
                      {CENTER.x + RADIUS * std::cos(at) - 7, CENTER.y + RADIUS * std::sin(at) - 7, 0, 0});
    }
    record->label(Look::H5.left(), {212, 22, 220, 24}, "CodeString.PlayerProfileView.CurrentRankTitle");
    record->label(Look::H4.left().of(22).in(Look::GOLD), {212, 46, 500, 30}, now.visibleName);
    record->label(Look::H5.left(), {212, 90, 220, 24}, "CodeString.PlayerProfileView.NextRankTitle");
    // The highest rank has no successor, so no asset is looked up for rank 21.
    record->label(Look::H4.left().in(Look::BRIGHT), {212, 114, 500, 28},
                  rank == HIGHEST ? "CodeString.PlayerProfileView.NoAlliance"
                                  : CommonFunctionUtil::getCommendationAsset(rank + 1, player.faction).visibleName);
}

// Each button has a fixed place, whichever others are offered. Otherwise a player who wants to write a letter might
// report somebody by mistake.
void PlayerProfileView::showActions(const PlayerVO& player) {
    constexpr double WIDTH = 150, TOP = 462, MESSAGE = 24, INVITE = 182, REPORT = 340;
    constexpr int MAIL_LEVEL = 30;
    auto offer = [&](double x, const char* key, Action action) {
        _page->button(ButtonEnum::BLUE_A, {x, TOP, WIDTH, 36}, key, whileAlive(this, std::move(action)));
    };
    // The name is copied into the action, since `player` is a reference that is only sure to be
    // valid during this call.
    if (!own() && currentUser().level() >= MAIL_LEVEL)
        offer(MESSAGE, "CodeString.PlayerProfileView.Message", [this, name = player.name] {
            showView<NewMailView>([&](auto& mail) { mail.setMessageInfo(name, playerKey); });
        });
    if (!own() && canBeInvited(player)) {
        if (_invited)
            _page->label(Look::H5, {INVITE, TOP, WIDTH, 36}, "CodeString.PlayerProfileView.Invited");
        else
            offer(INVITE, "CodeString.PlayerProfileView.AllianceInvite", [this] {
                _presenter->allianceSendInvite(playerKey);
                // Set before the redraw, which then puts the text in place of the button.
                _invited = true;
                refresh(*_player);
            });
    }
    // Tested before own(), but the flag is set only by the button below, which the own profile
    // never gets.
    if (_reported)
        _page->label(Look::BODY, {REPORT, TOP - 8, 208, 52}, "CodeString.PlayerProfileView.Reported");
    else if (!own())
        offer(REPORT, "CodeString.PlayerProfileView.Report", [this] {
            _presenter->reportPlayer(playerKey);
            _reported = true;
            refresh(*_player);
        });
    // Recorded at every redraw, so that checkOffer compares with what the page really shows.
    _offersMove = !own() && canBeMovedTo(player);
    if (!own() && !_offersMove) return;
    // One place serves two purposes: a new name on the own profile, a move on another's. buy tells
    // them apart by own() as well.
    _page->addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{556, 454, 200, 52}, "RazeduSymbolBMD"))
        ->sell(own() ? "CodeString.PlayerProfileView.NameChangeBtn" : "CodeString.PlayerProfileView.RelocateToBtn",
               toInt(constant("playerRenamePrice")), whileAlive(this, [this] { buy(); }));
}

// Offers the invitation again if it was refused. The panels show a notice with the reason.
void PlayerProfileView::onAllianceMessage(AllianceResponseEnum result) {
    using Response = AllianceResponseEnum;
    const bool refused = result == Response::INVITE_FAILED_IGNORED || result == Response::INVITE_FAILED_OFFLINE ||
                         result == Response::INVITE_FAILED_INALLIANCE || result == Response::SET_FAILED_LACKINGRANK ||
                         result == Response::SET_FAILED_UNKNOWN;
    // The flag is cleared only on a refusal, and the page is redrawn only if the flag was set.
    // Since just a button on a drawn profile sets it, _player can't be null here.
    if (refused && std::exchange(_invited, false)) refresh(*_player);
}

// In a closed alliance, only officers and the leader can invite players.
bool PlayerProfileView::canBeInvited(const PlayerVO& player) const {
    const CurrentUser& user = currentUser();
    // Both must be of the same faction, the other without an alliance and the user in one. Then
    // either the alliance is open or the user's rank must be above MEMBER.
    return player.faction == user.faction && player.alliance.empty() && !user.alliance.empty() &&
           (user.isAllianceOpen || user.allianceRank > AllianceRankEnum::MEMBER);
}

bool PlayerProfileView::canBeMovedTo(const PlayerVO& player) const {
    // Neither the user's home sector nor the other player's may belong to the split test. The
    // battle and the neighbourhood can change while the window is open, so the answer holds only
    // for the moment and is asked for again.
    return player.faction == currentUser().faction && !_presenter->isNeighbour(player) &&
           !_presenter->hasSectorSplitTestCohort(_presenter->getCurrentUsersHomeSector()) &&
           !_presenter->hasSectorSplitTestCohort(player.baseSector) && !_presenter->currentPlayerInABattle();
}

void PlayerProfileView::buy() {
    if (own())
        return showInputAlert("CodeString.PlayerProfileView.NewNameTitle", "CodeString.PlayerProfileView.NewNameBody",
                              {.maxCharacters = PlayerText::NAME,
                               .allowed = PlayerText::CAPTAIN_LETTERS,
                               .accept = "CodeString.Shared.Accept"},
                              [this](const std::string& name) { rename(name); });
    // The condition goes along with the question, because a move that is possible now may be ruled
    // out before the player answers, for example by a battle.
    showConfirmation(
        "CodeString.Alert.Relocate.Title", "CodeString.Alert.Relocate.Body",
        {{"CodeString.Shared.Accept", [this] { _presenter->relocateStarbase(playerKey); }, ButtonEnum::GOLD_A},
         {"CodeString.Shared.CancelBtn"}},
        [this] { return canBeMovedTo(*_player); });
}

void PlayerProfileView::rename(const std::string& name) {
    const std::string accepted = PlayerText::captainName(name);
    if (accepted == currentUser().name) return;  // nothing to change, and nothing to pay
    if (!accepted.empty()) return _presenter->renamePlayer(name);
    // Reached when captainName has returned nothing. Input of spaces alone is trimmed to nothing
    // and reported as empty; anything else is reported as too short.
    showToast(ToastEnum::WRONG, nullptr,
              {StringUtil::trim(name).empty() ? "CodeString.PlayerProfileView.EmptyNameError"
                                              : "CodeString.PlayerProfileView.TooFewCharacters"});
}
