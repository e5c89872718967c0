/*
 * Greets the player on a WELCOME_BACK event, once he is in a base and nothing more urgent is going
 * on. A battle and a window that he asked for before arriving come first. Then showNext() opens at
 * most one greeting per event, in a fixed order, and the offer may follow. The flags in Shown
 * carry the progress from one event to the next, so that greetings aren't repeated.
 */
#include "controller/command/WelcomeBackCommand.h"

#include <algorithm>

#include "Place.h"
#include "base/Context.h"
#include "base/PerClient.h"
#include "controller/GameController.h"
#include "controller/fte/FTEController.h"
#include "controller/transaction/TransactionController.h"
#include "enum/TypeEnum.h"
#include "model/Transition.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/motd/MotDModel.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "platform/DeviceMetrics.h"
#include "requirements/Requirements.h"
#include "ui/modal/information/BaseActionPromptModal.h"
#include "ui/modal/information/FullScreenPromptModal.h"
#include "ui/modal/mission/DialogueView.h"
#include "ui/modal/motd/MessageOfTheDayView.h"
#include "ui/modal/offers/OfferView.h"
#include "util/TradeRouteUtil.h"

namespace {

// Which greetings the player has seen since the client started.
struct Shown {
    bool fullScreen = false, messages = false, actions = false, offer = false;
};
PerClient<Shown> shown;

}  // namespace

void WelcomeBackCommand::execute(StarbaseEvent&) {
    auto& game = context.get<GameController>();
    game.announceBattle();  // may lead the player into the battle for this base
    // Leaving here uses up no flag and keeps onArrival, so a later event can still deal with them.
    if (!isInStarbase() || context.get<Transition>().leaves() || context.get<FTEController>().running()) return;
    game.greetingsWait = game.hasNewBattle();
    // The stored function is taken out before it is called, so it runs for one arrival only.
    const auto open = std::exchange(context.get<StarbaseModel>().onArrival, {});
    if (open) open();
    if (open || isBusy()) return;
    showNext();
    // The flag is set before showOffer() decides, so there is one attempt, whether or not an offer
    // appears. It can open together with a greeting from showNext().
    if (!std::exchange(shown->offer, true)) showOffer();
}

// Greetings must not cover an open window or a speaking character, and come after a call to battle. They wait for the
// next WELCOME_BACK event.
bool WelcomeBackCommand::isBusy() const {
    auto& views = context.get<ViewController>();
    return context.get<GameController>().hasNewBattle() || views.getView<DialogueView>() ||
           std::ranges::any_of(views.currentViews(),
                               [](auto& view) { return view->type() == ViewEnum::MODAL && !view->closing(); });
}

// A player in a small window with a message waiting gets the full-screen prompt on the first
// event, the message on the second and a suggested action on the third.
void WelcomeBackCommand::showNext() {
    if (suggestFullScreen()) return;
    // Without a message the flag stays unset, so one that arrives later can still be shown.
    if (!shown->messages && context.get<MotDModel>().hasMessage()) {
        shown->messages = true;
        showView<MessageOfTheDayView>();
    } else if (!std::exchange(shown->actions, true)) {
        suggestAction();
    }
}

bool WelcomeBackCommand::suggestFullScreen() {
    // Both sides must be below the maximum. A window of 1920 by 900 on a maximum of 1920 by 1080
    // gets no prompt.
    const bool larger = DeviceMetrics::WIDTH_PIXELS() < DeviceMetrics::MAX_WIDTH_PIXELS &&
                        DeviceMetrics::HEIGHT_PIXELS() < DeviceMetrics::MAX_HEIGHT_PIXELS;
    // The flag is touched only if there is room to grow. A player who shrinks the window later can
    // still get the prompt.
    if (!larger || std::exchange(shown->fullScreen, true)) return false;
    showView<FullScreenPromptModal>();
    return true;
}

// Suggests something useful to do. Experienced players don't need this.
void WelcomeBackCommand::suggestAction() {
    constexpr int EXPERIENCED = 20;
    CurrentUser& user = currentUser();
    // Level 20 still gets a suggestion, level 21 doesn't. The second flag belongs to the user and
    // is set even if no action turns out to be sensible.
    if (user.level() > EXPERIENCED || std::exchange(user.hasPromptedForBuildAction, true)) return;
    if (const unsigned sensible = actions())
        showView<BaseActionPromptModal>([=](auto& view) { view.actionTypes = sensible; });
}

// Collects the sensible actions as bits of one number; 0 means that there is nothing to suggest.
unsigned WelcomeBackCommand::actions() const {
    unsigned actions = research();
    if (context.get<TransactionController>().getAllStarbaseBuildingTransactions().empty())
        actions |= BaseActionPromptModal::BUILD_ACTION;
    const auto& routes = context.get<StarbaseModel>().getTradeRoutesByBaseID();
    // Routes with an end other than 0 count as used contracts. With 2 of them and 3 unlocked,
    // trade is suggested.
    if (std::ranges::count_if(routes, [](auto& route) { return route->end != 0; }) <
        TradeRouteUtil::maxUnlockedContracts())
        actions |= BaseActionPromptModal::TRADE_ACTION;
    return actions;
}

// Returns the action for the first laboratory that could begin a research; 0 if there is none.
unsigned WelcomeBackCommand::research() const {
    // The order is the priority: research() stops at the first laboratory with a possible
    // research, so at most one research bit is set.
    constexpr std::pair<const char*, unsigned> LABORATORIES[] = {
        {TypeEnum::WEAPONS_FACILITY, BaseActionPromptModal::RESEARCH_WEAPONS_ACTION},
        {TypeEnum::DEFENSE_DESIGN, BaseActionPromptModal::RESEARCH_DEFENSE_ACTION},
        {TypeEnum::ADVANCED_TECH, BaseActionPromptModal::RESEARCH_TECH_ACTION},
        {TypeEnum::SHIPYARD, BaseActionPromptModal::RESEARCH_SHIPS_ACTION}};
    auto possible = [this](const PrototypeVOPtr& research) { return canBegin(*research); };
    for (auto& [laboratory, action] : LABORATORIES)
        if (std::ranges::any_of(PrototypeModel::instance().getResearchPrototypesByBuilding(laboratory), possible))
            return action;
    return 0;
}

bool WelcomeBackCommand::canBegin(const IPrototype& research) const {
    const std::string& faction = research.getUnsafeValue("requiredFaction").text();
    // Research for another faction is left out, and so is research marked hideWhileLocked, even if
    // its requirements are met.
    if ((!faction.empty() && faction != currentUser().faction) || research.getUnsafeValue("hideWhileLocked"))
        return false;
    const RequirementVO needed = context.get<Requirements>().canPurchaseResearch(research);
    auto blueprint = context.get<BlueprintModel>().getBlueprintByName(research.name());
    const PurchaseVO& purchase = needed.purchaseVO;
    // A blueprint with some but not all parts makes up for unmet requirements. Paying with premium
    // currency, in full or for the missing resources, counts as being able to pay.
    return (needed.allMet() || (blueprint && !blueprint->complete() && blueprint->partsCollected())) &&
           (purchase.canPurchase || purchase.canPurchaseResourcesWithPremium || purchase.canPurchaseWithPremium);
}

// The offer for beginners is shown only when it has run for a while, so that they can look around first.
void WelcomeBackCommand::showOffer() {
    constexpr double HOUR = 3'600'000;
    const auto& offers = currentUser().offers();
    if (offers.empty()) return;
    const OfferVO& offer = *offers.front();
    // The duration is in hours, the rest in milliseconds. An offer of 48 hours with 47 left
    // (169200000) has run for 3600000.
    const double begun = offer.offerDuration * HOUR - offer.timeRemainingMS();
    const double wait = constant("WelcomeBackBeginnerOfferHideTimeMilliseconds");
    // Only the first offer is considered, and only "BeginnerOffer" has to wait.
    if (offer.offerPrototype != "BeginnerOffer" || begun >= wait) showView<OfferView>();
}
