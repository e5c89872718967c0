/*
 * Builds a column of buttons at the left edge for the current offer, mission, achievements, event
 * and help, and keeps them up to date. The widgets are made once in init; after that refresh runs
 * every second and on changes of offers, events or transactions, and passes control to one method
 * for each of the three changing parts. Achievements have their own listener. The two open methods
 * ask the presenters again at the click, so they don't depend on what was last drawn. The view
 * destroys itself when a battle begins.
 */
#include "ui/hud/BridgeView.h"

#include <algorithm>

#include "base/Loop.h"
#include "enum/ToastEnum.h"
#include "event/MissionEvent.h"
#include "event/StateEvent.h"
#include "event/signal/TransactionSignal.h"
#include "model/event/EventVO.h"
#include "model/mission/MissionInfoVO.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "presenter/shared/IAchievementPresenter.h"
#include "presenter/shared/IMissionPresenter.h"
#include "service/language/Localization.h"
#include "ui/modal/achievements/AchievementView.h"
#include "ui/modal/event/EventView.h"
#include "ui/modal/faq/FAQView.h"
#include "ui/modal/mission/CaptainsLogView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/modal/offers/OfferView.h"

namespace {

constexpr Look CAPTION = Look::DEFAULT.of(20).in(0xD1E5F7).overWorld(),
               COUNTDOWN = Look::DEFAULT.of(13).in(0xD1E5F7).overWorld();
constexpr double FIRST = 130, SECOND = 214.6, THIRD = 301.6;  // y of the three frames below the offer

}  // namespace

void BridgeView::inject(Context& context) {
    // The base class gets its own presenter first; the two further ones are held in addition, and
    // init already uses them.
    HudView::inject(context);
    hold(context, _missionPresenter);
    hold(context, _achievementPresenter);
}

void BridgeView::init() {
    buildOffer();
    // The picture of this slot depends on the mission and is loaded by showMission.
    _mission = addSlot(FIRST, "", "CodeString.MissionRiver.Mission", [this] { openMission(); });
    _mission->name = "Mission";  // the tutorial points at the whole slot, as its caption can be clicked, too
    _mission->handCursor = true;
    _greetingMark = _mission->badge("IconMissionExclamationBMD");
    _victoryMark = _mission->badge("IconMissionQuestionBMD");
    pulse(*_greetingMark, 0.1, 0.5);
    pulse(*_victoryMark, 0.1, 0.5);
    auto awards =
        addSlot(SECOND, "IconTrophyBMD", "CodeString.Achievements.RiverBtn", [] { showView<AchievementView>(); });
    _awardMark = awards->badge("IconMissionQuestionBMD");
    pulse(*_awardMark, 0.1, 0.5);
    _event = addSlot(THIRD, "IconEventBMD", "", [this] { openEvent(); });
    alwaysTake(*_event);
    _eventName = _event->text(CAPTION.of(16).broken(), Slot::SIZE, "", 90, 3);
    _eventTime = _event->label(COUNTDOWN, {-12, 0, 84, 18});
    // Starts at the same place as the event; layOut moves the two apart as soon as refresh has
    // run.
    _help = addSlot(THIRD, "FAQRerudaIconBMD", "CodeString.FAQRiver.Help", [] { showView<FAQView>(); });

    currentUser().onPlayerOffersUpdated.add(on<&BridgeView::refresh>(this));
    _presenter->addEventUpdatedListener(on<&BridgeView::refresh>(this));
    _presenter->addTransactionListener(TransactionSignal::ALL, on<&BridgeView::refresh>(this));
    stage().resize.add(on<&BridgeView::layOut>(this));
    everySecond(on<&BridgeView::refresh>(this));
    // Must come after all widgets exist, since it writes to the offer, the mission slot and the
    // event without checking them for null.
    refresh();
    _achievementPresenter->onAddAchievementsUpdatedListener(on<&BridgeView::showAwards>(this));
    showAwards();
    pin([](double, double, double scale) { return Point{3, 166 * scale}; });
}

void BridgeView::onStateChange(const std::string& state) {
    if (state == StateEvent::GAME_BATTLE) destroy();
}

void BridgeView::showAwards() {
    _awardMark->setVisible(_achievementPresenter->waitingAward() != nullptr);
}

void BridgeView::buildOffer() {
    _chest = button(ButtonEnum::OFFER_CHEST, {8, 8, 0, 0}, "", [] { showView<OfferView>(); });
    // Glow and stars share one parent, so that showOffer can hide them together. The tooltip also
    // reads its visibility to tell whether there is an offer.
    _shine = _chest->addChild(make<Widget>());
    constexpr double SECONDS = 1;
    _glow = _shine->image("BeginnersChestGlowBMD", {});
    startGlow();
    pulse(*_shine->image("BeginnersChestStarsABMD", {}), 0, SECONDS);
    auto others = _shine->image("BeginnersChestStarsBBMD", {});
    // The second set of stars starts transparent while the first starts visible, so the two pulse
    // out of step.
    others->setAlpha(0);
    pulse(*others, 0, SECONDS);
    _offerTime = label(COUNTDOWN, {-8, 72, 100, 17});
    _offer = label(CAPTION, {-8, 87, 100, 25}, "CodeString.OfferWindow.Offer");
    _chest->reach(*_offer);
    _chest->rollOver.add(on<&BridgeView::holdGlow>(this));
    _chest->rollOut.add(on<&BridgeView::startGlow>(this));
    tooltip(*_chest,
            [this] { return _shine->visible() ? "" : Localization::getString("CodeString.OfferWindow.NoOffer"); });
}

void BridgeView::holdGlow() {
    // The running tween has to stop first, or it would overwrite the full brightness on its next
    // step.
    Tween::stop(*_glow);
    _glow->setAlpha(1);
}

void BridgeView::startGlow() {
    // Starting from transparent gives the pulse the same course each time, also after holdGlow has
    // left the glow at full brightness.
    _glow->setAlpha(0);
    pulse(*_glow, 0.1, 1);
}

std::shared_ptr<Slot> BridgeView::addSlot(double y, const char* art, const char* key, Action action) {
    auto slot = addChild(make<Slot>(ButtonEnum::ICON_FRAME, Point{12, y}));
    slot->frame->action = std::move(action);
    // Picture and caption are both optional: the first character is tested, and an empty string
    // leaves that part out for the caller to fill later.
    if (*art) slot->show(art);
    if (*key) slot->text(CAPTION, Slot::SIZE - 1, key, 90);
    return slot;
}

void BridgeView::refresh() {
    showOffer();
    showMission();
    showEvent();
}

// Shows the player's first offer and its remaining time. An offer that has ended is removed, so that the next one
// follows.
void BridgeView::showOffer() {
    CurrentUser& user = currentUser();
    if (!user.offers().empty() && user.offers()[0]->timeRemainingMS() <= 0)
        return user.removeOffer(std::string(user.offers()[0]->offerPrototype));
    // At most one offer is removed for each call, and the widgets stay as they were in that call.
    // If two have ended, the first goes now and the second at a later refresh, which comes within
    // about a second.
    const bool offered = !user.offers().empty();
    _chest->setEnabled(offered);
    _shine->setVisible(offered);
    _offer->setAlpha(offered ? 1 : 0.4);
    _offerTime->setPlain(offered ? shortTime(user.offers()[0]->timeRemainingMS(), 3) : "");
}

// Updates the badges and the picture of the current mission. Missions of the tutorial have no picture.
void BridgeView::showMission() {
    auto mission = _missionPresenter->currentMission();
    // Without a mission the text is empty, which hides both badges before the method returns.
    const std::string_view talk = mission ? mission->waitingDialogue() : "";
    _greetingMark->setVisible(talk == MissionEvent::MISSION_GREETING);
    _victoryMark->setVisible(talk == MissionEvent::MISSION_VICTORY);
    if (!mission || mission->isFTE()) return;
    // Complete alone isn't enough: the player must also have accepted the mission and its reward,
    // or there is still something to do.
    const bool done = mission->accepted && mission->complete() && mission->rewardAccepted;
    // Has to stand before the comparison of names, because a mission becomes done without changing
    // its name.
    if (done) _mission->icon->load("complete.jpg");  // the story is over: its last mission remains the current one
    if (mission->name() == _shownMission) return;
    auto greeting = _missionPresenter->getMissionInfo(MissionEvent::MISSION_GREETING);
    if (!done) _mission->icon->load(greeting ? greeting->smallImage() : "");
    // No notice for the first mission seen after this view was built, as _shownMission is still
    // empty then, nor for one that is already accepted.
    if (!_shownMission.empty() && !mission->accepted) showToast(ToastEnum::MISSION_NEW);
    _shownMission = mission->name();
}

void BridgeView::showEvent() {
    const auto& event = _presenter->currentActiveEvent();
    _event->setVisible(event != nullptr);
    if (event) {
        const auto& running = _presenter->activeEvents();
        // The current event need not be running yet; one that isn't among the active events gets
        // the caption of an event still to start.
        const bool runs = std::ranges::find(running, event) != running.end();
        _eventName->setKey(runs ? "CodeString.EventRiver.IncursionEvent" : "CodeString.EventRiver.StartIncursionEvent");
        _eventTime->setPlain(shortTime(event->timeRemainingMS()));
    }
    // Needed even if the window kept its size: the new caption may have a different number of
    // lines, and the help button moves up when the event is hidden.
    layOut();
}

// On a low screen the event stands beside the achievements, so that the column doesn't reach down to the chat.
void BridgeView::layOut() {
    constexpr double LOW = 890, LEFT = 12, BESIDE = 108, TIME = 20;
    const double foot = Slot::SIZE + _eventName->textHeight();
    _eventTime->setY(foot);
    const bool low = stage().height() < LOW;
    _event->move(low ? BESIDE : LEFT, low ? SECOND : THIRD);
    // Help takes the third place if the event is hidden or stands beside the column. Otherwise it
    // goes below the event's caption and time: with foot at 110, y is 301.6 + 110 + 20 = 431.6.
    _help->move(LEFT, low || !_event->visible() ? THIRD : THIRD + foot + TIME);
}

void BridgeView::openMission() {
    auto mission = _missionPresenter->currentMission();
    const std::string_view talk = mission ? mission->waitingDialogue() : "";
    // With no dialogue waiting, or no mission at all, the log opens; otherwise the dialogue's type
    // goes out as an event, and whoever listens for it opens the conversation.
    if (talk.empty()) return void(showView<CaptainsLogView>());
    MissionEvent event(talk);
    _missionPresenter->dispatch(event);
}

void BridgeView::openEvent() {
    const auto& event = _presenter->currentActiveEvent();
    // Only an event with a score has a view of its own; without one, or without any event, the
    // message of the day is shown.
    if (event && event->hasScore())
        showView<EventView>();
    else
        showView<MessageOfTheDayView>();
}
