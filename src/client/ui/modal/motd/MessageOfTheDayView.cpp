/*
 * Shows the messages of the day, one at a time with pips to switch between them, above a row of
 * daily reward crates. showMessage() displays a message and marks it as read, and showPips()
 * redraws the pips, also when the presenter reports new messages. The crates are drawn from the
 * daily reward model, which update() compares every second with the state last drawn. When a
 * reward arrives, DailyRewardView takes this window's place.
 */
#include "ui/modal/motd/MessageOfTheDayView.h"

#include <algorithm>

#include "event/StarbaseEvent.h"
#include "model/motd/MotDDailyRewardModel.h"
#include "model/motd/MotDModel.h"
#include "platform/HostPage.h"
#include "platform/Image.h"
#include "ui/kit/PipComponent.h"
#include "ui/modal/motd/DailyRewardView.h"

namespace {

constexpr int DAYS = MotDDailyRewardModel::DAYS, MOST_MESSAGES = 7;
constexpr std::uint32_t TODAY = 0xFFCF4F, PAST = 0x4A6A85, PALE = 0xD1E5F7;
constexpr Rectangle BODY{32, 216, 576, 62};

const auto& linkStyles() {
    constexpr std::uint32_t BLUE = 0x4CACF0;
    static const auto styles = std::make_shared<const StyleSheet>(
        StyleSheet{{"a:link", {.color = BLUE, .bold = 1, .underline = 1}}, {"a:hover", {.color = BLUE, .bold = 1}}});
    return styles;
}

}  // namespace

void MessageOfTheDayView::init() {
    const auto& messages = _presenter->motdModel().motd();
    if (messages.empty()) return destroy();
    dialog("MotDMC", "CodeString.MotD.Title");
    _banner = picture({30, 88, 579, 120});
    _area = addChild(make<ScrollArea>(BODY, 16.3));
    // The position is left open here, because showPips() sets it once the width is known. Pages
    // count from the first message that has a pip, so skipped() is added to get the message's
    // number.
    _pips = addChild(make<PipComponent>(Point{}, [this](int page) { showMessage(skipped() + page); }));
    auto head = label(Look::H4.left(), {32, 288, 300, 26}, "CodeString.MotD.RewardTitle");
    // Starts 16 to the right of the heading's text, and gives up as much width as the heading
    // takes: the right edge stays at 608, like that of BODY.
    label(Look::H5.left().in(TODAY), {48 + head->textWidth(), 288, 560 - head->textWidth(), 26},
          "CodeString.MotD.RewardSideTitle");
    button("BtnReward", {210, _frame.height + 8, 0, 0}, "CodeString.MotD.CloseWindow", [this] { onClose(); });
    _frame.height += 56;
    _presenter->addDailyRewardListener(on<&MessageOfTheDayView::onReward>(this));
    _presenter->addMotDUpdatedListener(on<&MessageOfTheDayView::showPips>(this));
    everySecond(on<&MessageOfTheDayView::update>(this));
    showMessage(first);
    showCrates();
}

// Returns the number of messages without a pip. There are only MOST_MESSAGES pips: if the window was opened with a
// later message, that one has the last pip.
int MessageOfTheDayView::skipped() const {
    // If `first` is 9, the result is 9 - 7 + 1 = 3, and messages 3 to 9 have pips. Up to 6 nothing
    // is skipped.
    return std::max(0, first - MOST_MESSAGES + 1);
}

void MessageOfTheDayView::showMessage(int number) {
    const auto& messages = _presenter->motdModel().motd();
    if (messages.empty()) return destroy();
    number = std::min(number, int(messages.size()) - 1);  // the last message may have been withdrawn
    MotDVO& message = *messages[std::size_t(number)];
    // The flag is set here as well, so that turning back to the message doesn't report it again
    // and the pips drawn below already show it as read.
    if (!message.isRead) _presenter->sendMotDMessageRead(message.key);
    message.isRead = true;
    _shown = message.key;
    // Comes before the heading, whose width reaches up to the pips and so depends on where they
    // have been moved.
    showPips();
    removeChild(_heading);
    _heading = label(Look::H4.left().of(20).in(0xFFFFFF), {BODY.x, 54, _pips->x() - BODY.x - 10, 28}, message.title);
    _banner->load(message.imageURL);
    _area->content().removeChildren();
    // The height of 2000 is only for laying out the text; afterwards the label shrinks to its
    // text, and the scroll area takes over that height.
    auto text = _area->content().label(Look::BODY.of(13).in(PALE), {0, 0, BODY.width - 14, 2000});
    text->mouseEnabled = true;
    text->setStyles(linkStyles());
    text->link.add(on<&MessageOfTheDayView::follow>(this));
    text->setKey(message.message);
    text->setHeight(text->textHeight() + 2 * TextField::GUTTER);
    _area->setHeight(text->height());
    _area->scrollTo(0);
}

// Marks the shown message among all. If it has been withdrawn meanwhile, its text stays, but no pip is marked.
void MessageOfTheDayView::showPips() {
    const auto& messages = _presenter->motdModel().motd();
    std::vector<bool> read;
    int page = -1;
    for (std::size_t i = std::size_t(skipped()); i < messages.size() && read.size() < MOST_MESSAGES; ++i) {
        // The page is the position among the pips: with 3 messages skipped, message 5 is page 2.
        if (messages[i]->key == _shown) page = int(read.size());
        read.push_back(messages[i]->isRead);
    }
    _pips->show(read, page);
    // Aligned to the right edge of BODY, so it has to follow show(), after which the width fits
    // the number of pips.
    _pips->move(BODY.x + BODY.width - _pips->width(), 58);
}

void MessageOfTheDayView::follow(const std::string& address) {
    hostPage().openLink(address);
}

// nextDay() is the next crate to claim: today's until the player has claimed it, then tomorrow's.
void MessageOfTheDayView::showCrates() {
    removeChild(_crates);
    _crates = addChild(make<Widget>());
    const MotDDailyRewardModel& daily = _presenter->motdDailyModel();
    const bool due = daily.timeRemainingMS() <= 0;
    // These two are remembered as drawn, for update() to compare with.
    _claimable = daily.claimable();
    _nextCrate = daily.nextDay();
    // While the next crate isn't due yet, today's is the one before it. Adding DAYS first keeps
    // the result from being negative: if crate 0 is next, today is DAYS - 1.
    for (int day = 0; day < DAYS; ++day) addCrate(day, due ? _nextCrate : (_nextCrate + DAYS - 1) % DAYS, _claimable);
}

void MessageOfTheDayView::addCrate(int day, int today, bool claimable) {
    constexpr double X = 34, STEP = 83.5, Y = 322, LOWER = 6, SIZE = 71;
    // Days before today count as emptied, whether or not they were claimed, and later days are
    // closed. Today's crate is open while it can be claimed and emptied after that.
    const bool open = day == today && claimable, emptied = day < today || (day == today && !claimable);
    const std::string crate = "LoginCrate" + std::to_string(day);
    const double x = X + day * STEP;
    auto place = _crates->addChild(make<Widget>(), x, Y + (open ? LOWER : 0));
    if (open) {
        auto glow = place->image(crate + "GlowBMD", {});
        glow->setAlpha(0.8);
        pulse(*glow, 0.4, 0.65);
        place->clickable([this] {
            _presenter->sendDailyClaimRequest();
            showCrates();
        });
    }
    const char* closed = emptied ? "EmptyBMD" : "ClosedBMD";
    auto picture = place->image(crate + (open ? "ClaimBMD" : closed), {});
    auto box = _crates->image(emptied ? "BtnCheckBoxSelectedBMD" : "BtnCheckBoxUpBMD", {});
    // Centres the box below the crate: a box 21 wide is moved by (71 - 21) / 2 = 25.
    box->move(std::round(x + (SIZE - box->width()) / 2), 406);
    if (emptied) {
        picture->setAlpha(0.5);
        box->setAlpha(0.5);
    }
    const std::uint32_t color = day < today ? PAST : PALE;
    auto name = _crates->label(Look::H5.in(day == today ? TODAY : color), {x - 6, 432, 83, 22});
    if (day == today)
        name->setKey("CodeString.MotD.Today");
    else
        name->setKey("CodeString.MotD.Day", {{"[[Number.Day]]", std::to_string(day + 1)}});
}

void MessageOfTheDayView::update() {
    const MotDDailyRewardModel& daily = _presenter->motdDailyModel();
    // Redraws only on a change, since a new row every second would start the glow's pulse afresh
    // each time.
    if (daily.claimable() != _claimable || daily.nextDay() != _nextCrate) showCrates();
}

void MessageOfTheDayView::onReward(StarbaseDailyRewardResponse& reward) {
    showView<DailyRewardView>([&](auto& view) {
        view.rewards = {reward.reward, reward.buffPrototype, reward.blueprintPrototype};
    });
    // Not onClose(), which would dispatch WELCOME_BACK now; DailyRewardView does that when it is
    // closed itself.
    destroy();
}

void MessageOfTheDayView::onClose() {
    // Holds the view until the event is sent, as _presenter is a member and destroy() may drop the
    // last other reference.
    auto kept = shared(*this);
    destroy();
    StarbaseEvent next(StarbaseEvent::WELCOME_BACK);
    _presenter->dispatch(next);
}
