/*
 * Presents one offer and rebuilds its whole content from a few fields whenever something changes.
 * Both show() and the arrival of a result go through setBlueprint() to refresh(), which discards
 * the old widgets, reads the player's parts again and chooses between gained resources and a
 * blueprint. The actions are added when neither _waiting nor _completed is set. A purchase sets
 * one of these flags, and the result, a refusal or a new show() clears it. While the countdown is
 * on display, a timer updates it.
 */
#include "ui/modal/battle/ChancePanel.h"

#include <algorithm>

#include "model/asset/AssetModel.h"
#include "model/battle/BattleRerollVO.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "requirements/RequirementVO.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/Amounts.h"
#include "ui/kit/BlueprintPicture.h"
#include "ui/kit/ProgressBar.h"
#include "ui/modal/battle/ParticipantPanel.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

namespace {

constexpr double TEXT_X = 130;  // of texts and buttons, which stand to the right of the picture
constexpr double NAME_WIDTH = 200;

// The text comes from the research item with the blueprint's name, and is empty if there is no
// such item.
std::string tooltipOf(const std::string& blueprint) {
    auto item = PrototypeModel::instance().getResearchItemPrototypeByName(blueprint);
    return item ? StringUtil::getTooltip(item->tooltipKind(), *item) : "";
}

}  // namespace

ChancePanel::ChancePanel(const Rectangle& box, std::shared_ptr<IGameOfChancePresenter> presenter)
    : _presenter(std::move(presenter)), _width(box.width) {
    move(box.x, box.y);
    // A caller may leave the height at 0, as the list of offers does: the background is then 194
    // high.
    image("LootedBlueprintBMD", {0, 0, box.width, std::max(box.height, HEIGHT)});
    _timer->tick.add(on<&ChancePanel::tick>(this));
    _presenter->addRerollFromRerollCallback(on<&ChancePanel::onResult>(this));
    _presenter->addBlueprintsListener(on<&ChancePanel::onBlueprints>(this));
}

void ChancePanel::show(const IGameOfChancePresenter::Reroll& offer, const std::string& blueprint) {
    _offer = offer;
    _waiting = _completed = false;
    setVisible(true);  // the panel is hidden if the player has declined the last offer
    // A name given by the caller goes first. A scan names no blueprint, so it goes on with the
    // empty name and gets the placeholder picture. The test for a missing offer must stay before
    // the access to isReroll.
    if (!blueprint.empty() || !offer || !offer->isReroll) return setBlueprint(blueprint);
    // The offer names either one of the player's blueprints by its id, or a blueprint's record.
    auto owned = _presenter->getBlueprintByID(offer->recievedBlueprintPrototype);
    // If the player owns nothing with that id, the text is kept as it is. It may be a record's
    // name, or an id that onBlueprints() resolves later.
    setBlueprint(owned ? owned->name() : offer->recievedBlueprintPrototype);
}

void ChancePanel::setBlueprint(const std::string& blueprint) {
    _blueprint = blueprint;
    auto record = PrototypeModel::instance().getBlueprintPrototype(blueprint);
    if (record && onFound) onFound(*record);
    refresh();
}

void ChancePanel::onResult(const IGameOfChancePresenter::Reroll& offer) {
    // Results for other battles arrive here, too. The keys are compared and not the objects, as
    // the same offer may come as a new object.
    if (!_offer || offer->battleKey != _offer->battleKey) return;
    _offer = offer;  // the result may come with a new object for the same offer
    _waiting = false;
    offer->isShown = true;
    setBlueprint(offer->blueprintPrototype());
}

// If the purchase was refused, shows the offer again, so that the player can retry.
void ChancePanel::onAnswer(bool granted) {
    // After a granted scan or exchange, onResult() brings the outcome. A granted completion is
    // already on display, as _completed was set with the click.
    if (granted) return;
    _waiting = _completed = false;
    setVisible(true);
    refresh();
}

// The player's blueprint may arrive after an offer that names it by its id. From then on, it can be looked up and
// shown.
void ChancePanel::onBlueprints() {
    // A waiting panel gets its content from onResult() or onAnswer(), and a hidden one is rebuilt
    // when it is shown again.
    if (_waiting || !visible()) return;
    if (auto named = _blueprint.empty() ? nullptr : _presenter->getBlueprintByID(_blueprint))
        setBlueprint(named->name());
    else if (_presenter->getBlueprintByName(_blueprint) != _owned)
        refresh();
}

void ChancePanel::refresh() {
    // Kept so that onBlueprints() can tell by the pointer whether the player's blueprint has been
    // added or replaced since.
    _owned = _presenter->getBlueprintByName(_blueprint);
    removeChild(_content);
    _content = addChild(make<Widget>());
    _clock = nullptr;
    // tick() writes to the clock's widgets, which have just been removed with the old content.
    // showActions() starts the timer again if it builds a new clock.
    _timer->stop();
    // A paid offer without a blueprint has brought resources instead.
    if (_offer && _offer->hasPaid() && _blueprint.empty()) return showGained();
    showBlueprint();
    if (_offer && !_waiting && !_completed) showActions();
}

void ChancePanel::showGained() {
    constexpr Rectangle BOX{0, 0, 340, 96};
    const double x = (_width - BOX.width) / 2, y = 70;
    addName((_width - NAME_WIDTH) / 2, "CodeString.CommandView.Resources", Look::BRIGHT);
    _content->image("LootedResourceContainerBMD", {x, y, BOX.width, BOX.height});
    auto gained = _content->addChild(make<Amounts>(Rectangle{x + 6, y + 4, BOX.width - 6, 88}, 2, "LootedResource"));
    gained->show(_offer->reward(), Outcome::GAIN);
}

void ChancePanel::addName(double x, const std::string& key, std::uint32_t color) {
    _content->image("BlueprintNameTagBMD", {x, 16, 0, 0});
    _content->label(Look::H5.in(color), {x + 6, 16, NAME_WIDTH - 12, 27}, key);
}

void ChancePanel::showBlueprint() {
    constexpr Point PICTURE{14, 16};
    auto record = PrototypeModel::instance().getBlueprintPrototype(_blueprint);
    if (!record) {
        addName(TEXT_X, "CodeString.GameOfChance.NoBlueprint", Look::GREY);
        _content->image("SelectionFrameBMD", {PICTURE.x, PICTURE.y, 0, 0});
        _content->image("IconNoBlueprintsBMD", {18, 20, 0, 0});
        return;
    }
    addName(TEXT_X, assetOf(*record).visibleName,
            CommonFunctionUtil::getRarityColor(record->getUnsafeValue("rarity").text()));
    auto picture = _content->addChild(make<BlueprintPicture>(PICTURE, *record));
    _content->tooltip(*picture, [blueprint = _blueprint] { return tooltipOf(blueprint); });
    if (!_offer) return;
    // Without parts of his own, the player sees a count of one. With 3 of 8 parts he sees 3, and
    // once he has clicked to buy the rest he sees 8, without waiting for the answer.
    int collected = 1;
    if (_owned) collected = _completed ? _owned->totalParts() : _owned->partsCollected();
    picture->showParts(collected, _owned != nullptr);
}

// Returns 0 if the player doesn't own the blueprint as well as if it is complete. It asks the
// presenter and not _owned, so that callbacks can compare the present number with the one that was
// shown.
int ChancePanel::missingParts() const {
    auto owned = _presenter->getBlueprintByName(_blueprint);
    return owned && !owned->complete() ? owned->partsRemaining() : 0;
}

void ChancePanel::showActions() {
    const int missing = missingParts();
    // A number above 0 implies that the player owns the blueprint, so _owned, which refresh() has
    // just read, can be dereferenced.
    const int whole = missing > 0 ? _presenter->getBlueprintHardCurrencyCost(*_owned, missing) : 0;
    // If the purchase is refused, the offer becomes available again, even if this window has been closed meanwhile.
    auto answered = [presenter = _presenter, offer = _offer,
                     tell = whileAlive(this, [this](bool granted) { onAnswer(granted); })](bool granted) {
        if (!granted) presenter->keepReroll(offer);
        tell(granted);
    };
    auto isAsShown = whileAlive(this, [=, this] { return !_waiting && missingParts() == missing; });
    // The offer is withdrawn and the panel shows the full blueprint before the answer is known.
    // After a refusal, `answered` puts the offer back and onAnswer() clears _completed.
    auto complete = whileAlive(this, [=, this] {
        _presenter->purchaseBlueprint(*_owned, missing, answered);
        _presenter->removeRerollFromAvailable(_offer->battleKey);
        _completed = true;
        refresh();
    });
    if (whole > 0)
        addAction(1, "CodeString.Dialogue.Complete", whole,
                  [=, this] { askToComplete(whole, _presenter->getRequirements(*_owned), complete, isAsShown); });
    // Once the offer is paid or has run out, completing the blueprint is the one action left,
    // without clock or close button. This also ends the recursion when tick() below finds that the
    // time is over.
    if (_offer->hasPaid() || _offer->timeRemaining() <= 0) return;
    if (!_offer->isReroll) {
        addAction(0, "CodeString.GameOfChance.DeepScanBtn", toInt(constant("rerollLootPrice")), [=, this] {
            awaitResult();
            _presenter->purchaseDeepScan(_offer->battleKey, answered);
        });
        _content->label(Look::VALUE.left().broken(), {TEXT_X + 146, 130, 130, 48},
                        "CodeString.GameOfChance.DeepScanHint");
    } else if (!_owned || !_owned->complete())
        _content->tooltip(*addAction(0, "CodeString.GameOfChance.RerollBtn", toInt(constant("rerollItemPrice")),
                                     [=, this] {
                                         // first, so that the panel shows the present parts until the result comes
                                         awaitResult();
                                         _presenter->purchaseReroll(_offer->battleKey, _blueprint, answered);
                                     }),
                          [] { return Localization::getString("CodeString.GameOfChance.RerollHint"); });
    else
        return;
    _clock = _content->addChild(make<Widget>(), TEXT_X, 56);
    _clock->label(Look::DEFAULT.left(), {0, 0, 150, 20}, "CodeString.BattleUserView.TimeRemaining");
    _left = _clock->label(Look::VALUE.right(), {150, 0, 120, 20});
    _bar = _clock->addChild(make<ProgressBar>(Rectangle{0, 24, 270, 18}, PanelEnum::STATBAR_GREY, 0x4FC85A));
    // The panel must be hidden before onDeclined is called, because the list of offers then checks
    // which panels are still visible.
    _content->button("CloseBtn", {_width - 34, 12, 0, 0}, "", [this] {
        _presenter->removeRerollFromAvailable(_offer->battleKey);
        setVisible(false);
        if (onDeclined) onDeclined();
    });
    _timer->start();
    // Fills in the time and the bar at once, instead of a second later.
    tick();
}

// Each action has a fixed place, so that a second click on the scan doesn't buy anything else. If parts of the
// blueprint have arrived since the price was shown, a click only shows the new price.
std::shared_ptr<PriceButton> ChancePanel::addAction(int place, const std::string& key, int price, Action buy) {
    constexpr double WIDTH = 134, STEP = WIDTH + 10;
    const Rectangle box{TEXT_X + place * STEP, 126, WIDTH, 56};
    auto action = _content->addChild(make<PriceButton>(ButtonEnum::GOLD_A, box, "RazeduSymbolBMD"));
    // If 3 parts were missing when the button was built and 2 are missing now, the click refreshes
    // the panel. If none was missing then, as with a scan that has found nothing yet, the click
    // goes straight to the purchase.
    action->sell(key, price, whileAlive(this, [=, this, missing = missingParts()] {
                     !missing || missingParts() == missing ? buy() : refresh();
                 }));
    return action;
}

void ChancePanel::awaitResult() {
    // Must be set before the refresh, which then leaves out the buttons, so that the same offer
    // can't be bought twice while the result is under way.
    _waiting = true;
    refresh();
}

void ChancePanel::tick() {
    constexpr double SECOND = 1000;
    const double left = _offer->timeRemaining();
    // The refresh stops the timer and rebuilds the panel without the clock.
    if (left <= 0) return refresh();
    // The remaining time is in milliseconds: 90000 becomes 90 seconds.
    _left->setBuildTime(left / SECOND);
    _bar->setAmount(left / BattleRerollVO::LONGEST);
}
