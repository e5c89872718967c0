/*
 * Shows the player's portrait, name, level, experience and palladium, and a button for each active
 * buff. refresh() reads the values from currentUser() and notices a gained level, while
 * showBuffs() rebuilds the buff icons together with _buffs. tick() runs every second to update the
 * remaining times, and goes back to showBuffs() as soon as one has run out. The view closes for
 * battles, so the level last shown is kept outside of it, in shownLevel.
 */
#include "ui/hud/PlayerView.h"

#include <algorithm>
#include <cmath>

#include "base/PerClient.h"
#include "enum/PlayerUpdateEnum.h"
#include "enum/ToastEnum.h"
#include "event/StateEvent.h"
#include "event/signal/TransactionSignal.h"
#include "model/RecordList.h"
#include "model/asset/AssetModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuffVO.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "ui/modal/playerinfo/PlayerProfileView.h"
#include "ui/modal/store/StoreView.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr double WIDTH = 367, HEIGHT = 136;
// the level when it was last shown; kept during battles, in which this panel is closed but most levels are won
PerClient<int> shownLevel;

double leastExperience(int level) {
    return constant(CommonFunctionUtil::getLevelProtoName(level));
}

// Returns the skin of a buff's button, which depends on what the buff improves. Null stands for the base's protection.
const char* skinOf(const BuffVO* buff) {
    if (!buff) return ButtonEnum::BUFF_SHIELD;
    // Daily buffs share one type and differ only by name, so the name decides for them.
    const std::string type = buff->buffType() == "DailyBuff" ? buff->name() : buff->buffType();
    if (type.starts_with("Income") || type == "SalvageBonus" || type == "Daily_Salvage")
        return ButtonEnum::BUFF_RESOURCE;
    if (type == "MapSpeed") return ButtonEnum::BUFF_MAP_SPEED;
    if (type == "BountyBonus" || type == "Daily_Bounty") return ButtonEnum::BUFF_COMMISSION;
    if (type == "TreasureFinding" || type == "Daily_TreasureFinding") return ButtonEnum::BUFF_RECLAMATION;
    // Every type not named above ends up here, so a new kind of buff needs its own line to look
    // different.
    return ButtonEnum::BUFF_REPAIR_SPEED;
}

std::string hintOf(const BuffVO* buff) {
    if (!buff) return Localization::getString("CodeString.EngineeringView.ProtectionBuff");
    auto asset = AssetModel::instance().getEntityData(*buff);
    if (!asset) return "Unknown Buff";
    return Localization::getString(asset->visibleName) + "<br/>" + Localization::getString(asset->descriptionText) +
           "<br/>" + shortTime(buff->timeRemainingMS());
}

std::string experienceHint() {
    const double now = currentUser().xp;
    // leastExperience() is 0 beyond the highest level
    const double next = std::fmax(now, leastExperience(currentUser().level() + 1));
    return Localization::getStringWithTokens("CodeString.UserView.XpTooltip",
                                             {{"[[Number.CurrentXp]]", StringUtil::commaFormatNumber(now)},
                                              {"[[Number.NextLevelXp]]", StringUtil::commaFormatNumber(next)}});
}

}  // namespace

void PlayerView::init() {
    const CurrentUser& user = currentUser();
    image(PanelEnum::PLAYER_CONTAINER_NOTCHED, {0, 0, WIDTH, HEIGHT});
    auto race = PrototypeModel::instance().getRacePrototypeByName(user.avatarName);
    // Stays null for an unknown avatar; the panel is built all the same.
    auto face = race ? AssetModel::instance().getEntityData(*race) : nullptr;
    auto portrait = addChild(make<Widget>());
    portrait->picture({6, 6, 125, 125}, face ? face->mediumImage : "");
    portrait->image(PanelEnum::CHARACTER_FRAME, {5, 5, 126, 126});
    portrait->clickable([] { openProfile(currentUser().id); });
    tooltip(*portrait, [] { return Localization::getString("CodeString.UserView.PlayerProfileTooltip"); });
    auto store =
        button(ButtonEnum::GOLD_A, {235, 77, 126, 53}, "CodeString.Controls.Store", [] { showView<StoreView>(); });
    store->name = "Store";

    _money = addChild(make<Widget>(), 139, 77);
    _money->image(PanelEnum::HEADER, {0, 0, 90, 22});
    _money->image(PanelEnum::CONTAINER_INNER_DARK, {0, 21, 90, 32});
    _money->label(Look::H5.of(14), {4, 0, 82, 22}, "CodeString.Shared.Palladium");
    _money->image("RazeduSymbolBMD", {2, 26, 0, 0});
    _money->button(ButtonEnum::PLUS, {66, 26, 0, 0}, "", [] { CommonFunctionUtil::popPaywall(); })->reach(*_money);
    tooltip(*_money, [] { return Localization::getString("CodeString.UserView.GetMorePaladiumTooltip"); });
    _premium = _money->label(Look::VALUE.of(15).right(), {22, 22, 43, 30});

    _name = label(Look::TITLE.of(20).in(0xECFFFF), {139, 4, 222, 24});
    _level = label(Look::H5.left(), {139, 28, 110, 20});
    _rating = label(Look::H5.right(), {240, 28, 121, 20});
    auto bar = addChild(make<Widget>());
    _experience = bar->addChild(make<ProgressBar>(Rectangle{139, 51, 222, 18}));
    tooltip(*bar, experienceHint);
    _icons = addChild(make<Widget>());

    currentUser().onPlayerUpdate.add(on<&PlayerView::onPlayerUpdate>(this));
    currentUser().wallet.onPremiumChange.add(on<&PlayerView::refresh>(this));
    // Any transaction may have changed the buffs, so the icons are rebuilt without looking at its
    // kind.
    _presenter->addTransactionListener(TransactionSignal::ALL, on<&PlayerView::showBuffs>(this));
    everySecond(on<&PlayerView::tick>(this));
    refresh();
    showBuffs();
    pin([](double, double, double) { return Point{4, 4}; });
}

void PlayerView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) destroy();
}

void PlayerView::refresh() {
    const CurrentUser& user = currentUser();
    const int level = user.level();
    const double least = leastExperience(level), next = leastExperience(level + 1);
    _name->setPlain(user.name);
    _level->setKey("CodeString.UserView.Level", {{"[[Number.Level]]", std::to_string(level)}});
    _rating->setKey("CodeString.UserView.StarbaseRating", {{"[[Number.Level]]", std::to_string(user.baseRating)}});
    // The part of the way from this level to the next: with 1000 and 3000 as limits, 1500 points
    // fill (1500 - 1000) / 2000 = 0.25. At the highest level `next` is 0, so the bar is full and
    // the division is skipped.
    _experience->setAmount(next > least ? (user.xp - least) / (next - least) : 1);
    _premium->setNumber(user.wallet.premium());
    // The level is stored before anything is announced, so each gain is announced once, however
    // often refresh() runs. A previous value of 0 means that no level has been shown yet, and the
    // first one is no gain. Going from 7 to 9 gives a single toast, and a drop gives none.
    const int before = std::exchange(*shownLevel, level);
    if (!before || level <= before) return;
    showToast(ToastEnum::LEVEL_UP);
    ExternalInterfaceAPI::shareLevelUp(user.name, level, false);
}

void PlayerView::onPlayerUpdate(PlayerUpdateEnum kind, const std::string& before, const std::string& now) {
    refresh();
    const CurrentUser& user = currentUser();
    // An update may repeat the old value, so only a real change of the base rating is shared. A
    // gained level has already been handled by refresh() above.
    if (kind == PlayerUpdateEnum::TYPE_BASERATING && before != now)
        ExternalInterfaceAPI::shareLevelUp(user.name, user.baseRating, true);
}

// Shows an icon for each effect, from right to left. Of several buffs with the same effect, the one that lasts longest
// is shown.
void PlayerView::showBuffs() {
    constexpr int ROW = 6;
    constexpr double STEP = 34, LINE = 54;
    std::vector<std::shared_ptr<BuffVO>> shown;
    // The null entry goes in first and so takes the rightmost place.
    if (_presenter->bubbleTimeRemaining() > 0) shown.push_back(nullptr);
    for (const auto& buff : _presenter->buffs()) {
        // Protection is already covered by the null entry and would otherwise appear twice.
        if (buff->buffType() == "Protection") continue;
        // The test of `other` skips the null entry, which has no record to compare.
        auto same = std::ranges::find_if(shown, [&](auto& other) { return other && BuffVO::doTheSame(*other, *buff); });
        if (same == shown.end())
            shown.push_back(buff);
        else if ((*same)->timeRemainingMS() < buff->timeRemainingMS())
            *same = buff;
    }
    // The tooltips below are registered through _icons and not through the view, so that those of
    // the old icons can be dropped with them on each rebuild.
    _icons->deafen();
    _icons->removeChildren();
    _buffs.clear();
    for (const auto& buff : shown) {
        const int i = int(_buffs.size());
        auto icon = _icons->button(
            skinOf(buff.get()), {WIDTH - 30 - i % ROW * STEP, HEIGHT + 4 + double(i / ROW) * LINE, 0, 0}, "",
            [buff] { showView<StoreView>()->openTo(buff ? StoreView::BUFFS : StoreView::PROTECTION); });
        auto time = icon->label(Look::DEFAULT.of(14).in(0xECFFFF).overWorld(), {-2, 32, 36, 18});
        _icons->tooltip(*icon, [buff] { return hintOf(buff.get()); });
        _buffs.push_back({buff, time});
    }
    // Fills in the times at once. _buffs must be complete by now, as tick() may find an expired
    // entry and call this method again.
    tick();
}

void PlayerView::tick() {
    for (const Buff& buff : _buffs) {
        const double left = buff.record ? buff.record->timeRemainingMS() : _presenter->bubbleTimeRemaining();
        if (left <= 0) {
            // The copy keeps the record alive while the presenter removes it. removeBuff() has to
            // take it out of buffs(), or showBuffs() and tick() would call each other without end.
            // Protection has no record and drops out by itself once its time is no longer above 0.
            if (auto ended = buff.record) _presenter->removeBuff(*ended);
            // The loop must not go on after this call, because showBuffs() clears the _buffs it is
            // walking through. The new icons get their times from the tick() at its end.
            return showBuffs();
        }
        buff.time->setPlain(shortTime(left, 1));
    }
}
