/*
 * Shows what the daily crate held: a row of slots for resources and a buff, and below the heading
 * a blueprint if its record is known. `rewards` must be set before init(), which lays out the
 * window by it. showBlueprint() rebuilds the blueprint's part whenever the presenter reports
 * blueprints or a purchase changes _bought. Closing the window dispatches WELCOME_BACK.
 */
#include "ui/modal/motd/DailyRewardView.h"

#include "event/StarbaseEvent.h"
#include "model/asset/AssetModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Image.h"
#include "requirements/RequirementVO.h"
#include "service/language/Localization.h"
#include "ui/kit/ActionComponent.h"
#include "ui/kit/BlueprintPicture.h"
#include "util/CommonFunctionUtil.h"
#include "util/StringUtil.h"

void DailyRewardView::init() {
    dialog("DailyRewardMC", "CodeString.RewardView.Title");
    // Decides the layout, and also guards showBlueprint(), which uses the record without checking
    // it for null. Without a blueprint, the heading moves down and the slots move up into the free
    // space.
    const bool found = PrototypeModel::instance().getBlueprintPrototype(rewards.blueprint) != nullptr;
    const double head = found ? 46 : 104;
    label(Look::H1, {20, head, _frame.width - 40, 40}, "CodeString.RewardView.GratsBro");
    label(Look::H5, {20, head + 40, _frame.width - 40, 24}, "CodeString.RewardView.Subtitle");
    addSlots(found ? 276 : 187);
    button("BtnReward", {(_frame.width - 220) / 2, _frame.height + 8, 0, 0}, "COLLECT REWARDS", [this] { onClose(); });
    // Grows after the button has been placed by the old height. With a height of 400, the button
    // starts at 408 and the frame ends at 456.
    _frame.height += 56;
    if (!found) return;
    // the player's new part may arrive after the reward
    _presenter->addBlueprintsListener(on<&DailyRewardView::showBlueprint>(this));
    showBlueprint();
}

void DailyRewardView::addSlots(double y) {
    constexpr double STEP = 76, SIZE = 60, ICON = 50;
    constexpr const char* PICTURES[] = {"DailyCreditsIconBMD", "DailyAlloyIconBMD", "DailyEnergyIconBMD",
                                        "DailySynthIconBMD"};
    auto row = addChild(make<Widget>());
    double x = 0;
    auto slot = [&] {
        auto slot = row->addChild(make<Widget>(), x, 0);
        slot->image(PanelEnum::BLUE_FRAME, {0, 0, SIZE, SIZE});
        x += STEP;
        return slot;
    };
    for (std::size_t i = 0; i < std::size(PICTURES); ++i) {
        // The same index picks the picture and the resource, so PICTURES must keep the order of
        // Resources::ALL.
        const double amount = rewards.resources.*Resources::ALL[i];
        if (amount <= 0) continue;
        auto one = slot();
        one->image(PICTURES[i], {5, 5, 0, 0});
        one->image("TextBackingBMD", {0, SIZE + 2, 0, 0});
        one->label(Look::VALUE, {0, SIZE + 1, SIZE, 20})->setPlain(StringUtil::abbreviateNumber(amount));
    }
    if (!rewards.buff.empty()) {
        auto one = slot();
        auto buff = PrototypeModel::instance().getBuffPrototype(rewards.buff);
        // A buff without a record still gets a slot, with a fixed icon and no tooltip.
        if (buff) {
            const AssetVO& asset = assetOf(*buff);
            one->picture({5, 5, ICON, ICON}, asset.smallImage);
            one->tooltip(*one, [&asset] {
                return Localization::translate("Buff") + "<br/>" + Localization::getString(asset.visibleName) +
                       "<br/>" + Localization::getString(asset.descriptionText);
            });
        } else {
            one->image("DailyBuffShieldIconBMD", {5, 5, 0, 0});
        }
    }
    // x has already moved past the last slot by a full step. For three slots it is 228, and 228 -
    // 76 + 60 gives the row's real width of 212, by which it is centred.
    row->move(std::round((_frame.width - (x - STEP + SIZE)) / 2), y);
}

int DailyRewardView::missingParts() const {
    auto owned = _presenter->getBlueprintByName(rewards.blueprint);
    // Zero can also mean that the player's blueprint hasn't arrived yet, so showBlueprint() checks
    // `owned` as well before calling it complete.
    return _bought || !owned || owned->complete() ? 0 : owned->partsRemaining();
}

void DailyRewardView::showBlueprint() {
    constexpr Point PICTURE{100, 126};
    constexpr double TEXT = 220;
    removeChild(_blueprint);
    _blueprint = addChild(make<Widget>());
    auto record = PrototypeModel::instance().getBlueprintPrototype(rewards.blueprint);
    auto owned = _presenter->getBlueprintByName(rewards.blueprint);
    const int missing = missingParts();
    const bool complete = owned && missing <= 0;
    // Until the player's own blueprint arrives, the one part from the crate is shown. After a
    // purchase all parts are shown, without waiting for the count to be updated.
    int collected = 1;
    if (owned) collected = _bought ? owned->totalParts() : owned->partsCollected();
    _blueprint->addChild(make<BlueprintPicture>(PICTURE, *record))->showParts(collected, complete);
    _blueprint->image("BlueprintPlacardBMD", {TEXT, PICTURE.y, 0, 0});
    _blueprint->label(Look::H5.in(CommonFunctionUtil::getRarityColor(record->getUnsafeValue("rarity").text())),
                      {TEXT + 6, PICTURE.y, 188, 27}, assetOf(*record).visibleName);
    if (!owned || complete) return;
    const int price = _presenter->getBlueprintHardCurrencyCost(*owned, missing);
    // The price holds for this number of missing parts. If it changes while the offer is open, the
    // offer no longer applies.
    auto isAsShown = whileAlive(this, [=, this] { return missingParts() == missing; });
    auto buy = whileAlive(this, [=, this] {
        auto show = [this](bool bought) {
            _bought = bought;
            showBlueprint();
        };
        _presenter->purchaseBlueprint(*owned, missing, whileAlive(this, show));
        // Shows the blueprint as complete before the result is known; a later false through the
        // same lambda brings the offer back.
        show(true);
    });
    _blueprint
        ->addChild(make<PriceButton>(ButtonEnum::GOLD_A, Rectangle{TEXT, PICTURE.y + 40, 160, 56}, "RazeduSymbolBMD"))
        ->sell("COMPLETE", price, [=, this] {
            if (!isAsShown()) return showBlueprint();
            askToComplete(price, _presenter->getRequirements(*owned), buy, isAsShown);
        });
}

void DailyRewardView::onClose() {
    // Keeps the view alive past destroy(), because _presenter is still needed for the event.
    auto kept = shared(*this);
    destroy();
    StarbaseEvent next(StarbaseEvent::WELCOME_BACK);
    _presenter->dispatch(next);
}
