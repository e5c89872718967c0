/*
 * Shows a drawer of icon buttons that open windows, and keeps marks on three of them as news
 * arrives. init() builds the buttons, sets the mail and scan marks from what the presenter knows
 * at that moment, and then registers the listeners that update them. The scan mark depends on
 * _newScans, which refreshScan() prunes every second, so the mark can go out without any event.
 * The view destroys itself when the state becomes a battle, so nothing kept here survives one.
 */
#include "ui/hud/IconDrawerView.h"

#include <algorithm>

#include "event/StateEvent.h"
#include "model/battle/BattleRerollVO.h"
#include "model/player/CurrentUser.h"
#include "platform/Image.h"
#include "platform/Tween.h"
#include "service/language/Localization.h"
#include "ui/kit/DrawerComponent.h"
#include "ui/modal/alliances/AllianceView.h"
#include "ui/modal/alliances/NoAllianceView.h"
#include "ui/modal/battle/GameOfChanceListView.h"
#include "ui/modal/battlelog/BattleLogListView.h"
#include "ui/modal/leaderboard/LeaderboardView.h"
#include "ui/modal/mail/MailBoxView.h"
#include "ui/modal/warfront/WarfrontView.h"

// The key is read at the click, so a player who joined or left an alliance since the drawer was
// built still gets the matching window.
static void openAlliance() {
    if (currentUser().alliance.empty())
        showView<NoAllianceView>();
    else
        showView<AllianceView>([](auto& view) { view.allianceKey = currentUser().alliance; });
}

void IconDrawerView::init() {
    constexpr double LENGTH = 208, TOP = 15, LEFT = 17.5;
    auto drawer = addChild(make<DrawerComponent>(DrawerComponent::UP, 62, 32));
    drawer->setLength(LENGTH);
    drawer->maximize();
    drawer->content().image(PanelEnum::CONTAINER_DOUBLE_NOTCHED, {5, -LENGTH + 4, 52, LENGTH - 4});
    auto icons = drawer->content().addChild(make<Widget>(), LEFT, -LENGTH + TOP);
    // The tooltip keeps only the pointer `hint` and looks the text up later, so the keys must
    // outlive init(), as string literals do.
    auto add = [&](const char* skin, double y, const char* hint, Action action) {
        auto icon = icons->button(skin, {0, y, 0, 0}, "", std::move(action));
        tooltip(*icon, [hint] { return Localization::getString(hint); });
        return icon;
    };
    auto warfront =
        add(ButtonEnum::ICON_WARFRONT, 1, "CodeString.IconDrawer.WarfrontTooltip", [] { showView<WarfrontView>(); });
    // The mark goes out at the click, without waiting for a new count; onMail() shows it again if
    // letters are still unread at the next update.
    auto mail = add(ButtonEnum::ICON_MAIL, 33, "CodeString.IconDrawer.MailTooltip", [this] {
        _mail->setVisible(false);
        showView<MailBoxView>();
    });
    add(ButtonEnum::ICON_BATTLE_LOG, 55, "CodeString.IconDrawer.BattleLogTooltip",
        [] { showView<BattleLogListView>(); });
    add(ButtonEnum::ICON_LEADERBOARD, 82, "CodeString.IconDrawer.LeaderboardTooltip",
        [] { showView<LeaderboardView>(); });
    add(ButtonEnum::ICON_ALLIANCE, 104, "CodeString.IconDrawer.AllianceTooltip", openAlliance);
    // Opening the list counts as seeing all offers in it: with _newScans empty, the mark stays
    // hidden until onScan() adds another.
    auto scans = add(ButtonEnum::ICON_CHANCE, 131, "CodeString.IconDrawer.PendingScansTooltip", [this] {
        _newScans.clear();
        refreshScan();
        showView<GameOfChanceListView>();
    });

    _warfront = warfront->image("BtnIconWarfrontSelectedBMD", {});
    _mail = mail->image("ExclamationBMD", {18, -8, 0, 0});
    _scan = scans->image("ExclamationBMD", {});
    _scan->move(scans->width() / 2 - _scan->width() / 2, scans->height() / 2 - _scan->height() / 2);
    _warfront->setVisible(false);
    // This panel is closed during battles: letters and scans that arrived meanwhile are marked, too.
    _mail->setVisible(_presenter->unreadMailCount() > 0);
    // Whatever is available counts as new here, as the list starts afresh with each view;
    // refreshScan() then drops what is paid or expired.
    _newScans = _presenter->getAvailableRerolls();
    refreshScan();
    pulse(*_scan, 0, 1);

    _presenter->addMailCountUpdateListener(on<&IconDrawerView::onMail>(this));
    _presenter->addWarfrontUpdateListener(on<&IconDrawerView::onWarfront>(this));
    _presenter->addAvailableRerollUpdatedListener(on<&IconDrawerView::onScan>(this));
    everySecond(on<&IconDrawerView::refreshScan>(this));
    pin([](double, double height, double scale) { return Point{523 * scale, height}; });
}

void IconDrawerView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) destroy();
}

void IconDrawerView::onMail(unsigned unread) {
    _mail->setVisible(unread > 0);
}

void IconDrawerView::onWarfront(const std::vector<std::shared_ptr<WarfrontData>>& battles) {
    // Four steps make two blinks: 4 in, 3 out, 2 in, 1 out, then 0 hides the mark. The number must
    // be even, or the blinking would begin with a fade-out.
    constexpr int STEPS = 4;
    if (battles.empty()) return;
    // Only a hidden mark starts from transparent; one that is still blinking keeps its present
    // alpha and doesn't jump.
    if (!_warfront->visible()) _warfront->setAlpha(0);
    _warfront->setVisible(true);
    glow(STEPS);
}

// Blinks the warfront mark. `steps` counts down: the mark fades in at even numbers and out at odd ones, a second each,
// and is hidden at 0.
void IconDrawerView::glow(int steps) {
    if (!steps) return _warfront->setVisible(false);
    const bool up = steps % 2 == 0;
    // Each step starts the next one on completion. The view may be destroyed while a fade runs,
    // hence whileAlive() around the callback that uses it.
    Tween::to(*_warfront, 1,
              {.alpha = up ? 1 : 0, .ease = up ? easeOut : easeIn, .onComplete = whileAlive(this, [this, steps] {
                                                                       glow(steps - 1);
                                                                   })});
}

void IconDrawerView::onScan(const std::shared_ptr<BattleRerollVO>& scan) {
    _newScans.push_back(scan);
    refreshScan();
}

void IconDrawerView::refreshScan() {
    // An offer with exactly 0 time left is already expired.
    std::erase_if(_newScans, [](auto& scan) { return scan->hasPaid() || scan->timeRemaining() <= 0; });
    _scan->setVisible(!_newScans.empty());
}
