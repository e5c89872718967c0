/*
 * Plays the trade route windows as the player and also supplies what the server would send. News
 * reaches the game in two ways: records of the routes, through reportContract or Trader's report,
 * and answers to a request, which answer sends with the request's token. Many cases depend on the
 * order of the two, as either may come first. The usual path is to open the contract window, click
 * PROPOSE or WITH GIFT, take the request, send an answer with its token, let time pass and check
 * which windows remain.
 */
#include <SDL_keycode.h>
#include <doctest/doctest.h>

#include <cmath>

#include "Application.h"
#include "controller/command/ToastCommand.h"
#include "controller/transaction/TransactionController.h"
#include "enum/CurrencyEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "event/TransactionEvent.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "service/language/Localization.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Windows.h"
#include "tests/ui/Work.h"
#include "ui/hud/CommandView.h"
#include "ui/modal/traderoute/TradeRouteContractView.h"
#include "ui/modal/traderoute/TradeRouteDialogView.h"
#include "ui/modal/traderoute/TradeRouteOverviewView.h"

namespace {

constexpr int HOUR = 3'600'000;

// Looks the model up anew on each call. A stored reference would still point into the context of
// an earlier test.
StarbaseModel& bases() {
    return Context::latest().get<StarbaseModel>();
}

// Adds a tower: the higher its level, the more contracts the player can have.
void addTower(int level) {
    BuildingData data;
    data.id = "7.base1.tower";
    // The level is part of the type's name: level 10 gives "Surveillance10".
    data.type = "Surveillance" + std::to_string(level);
    data.baseID = "7.base1";
    data.currentHealth = 1;
    data.buildState = StarbaseBuildStateEnum::DONE;
    bases().importBuildingData(data);
}

// FAIL ends the test case by an exception, so callers can use the result without a check. The
// return after it merely satisfies the compiler.
std::shared_ptr<TradeRouteVO> house(const std::string& corporation) {
    for (const auto& route : bases().getTradeRoutesByBaseID())
        if (route->corporation() == corporation) return route;
    FAIL("There is no house " << corporation);
    return nullptr;
}

// Takes over the id of the house's present route, so that the record is about that route and not a
// new one. An end of 1 reports a running contract, and 0 one that is over. The duration is in
// hours and the frequency in minutes: 8 * 60 / 30 gives 16 rounds.
void reportContract(const std::string& corporation, unsigned end = 1) {
    auto open = house(corporation);
    TradeRouteData data;
    data.id = open->id;
    data.baseID = "7.base1";
    data.factionPrototype = corporation;
    data.contractPrototype = corporation + "_Balanced";
    data.reputation = 320;
    data.productivity = 1;
    data.payout = 0.25;
    data.duration = 8;
    data.frequency = 30;
    data.security = 0.5;
    data.end = end;
    bases().importTradeRouteData(data);
}

// The token ties the answer to its request, whatever the id says; several refusals below leave the
// id empty. The eight hours match the duration in reportContract.
void answer(int token, StarbaseTransactionStateEnum state, const std::string& id) {
    hearOfWork(token, RequestEnum::STARBASE_NEGOTIATE_CONTRACT, id, 8 * HOUR, state);
}

std::shared_ptr<View> openDialog(TradeRouteDialogView::Kind kind, const PrototypeVOPtr& speaker,
                                 const std::string& text) {
    return showView<TradeRouteDialogView>([&](auto& view) { view.setUpDialog(kind, speaker, text); });
}

}  // namespace

TEST_CASE("trade windows: texts fit in every language, and a double click acts once") {
    lookThrough({
        [] { return showView<TradeRouteOverviewView>(); },
        [] {
            // Two contracts at once need a tower of a sufficient level, so it comes before the
            // records. Of the two houses, only Acme Universal also gets running work.
            addTower(10);
            reportContract("WhiteDwarf");
            reportContract("AcmeUniversal");
            answer(5, StarbaseTransactionStateEnum::TIMER_RUNNING, house("AcmeUniversal")->id);
            return showView<TradeRouteOverviewView>();
        },
        [] {
            auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
            return showView<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
        },
        [] {
            auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
            house("Solaris")->reputation = 6000;  // so high that gifts have no effect
            return showView<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
        },
        [] {
            reportContract("WhiteDwarf");
            return showView<TradeRouteContractView>([&](auto& view) { view.contract = house("WhiteDwarf"); });
        },
        [] {
            return openDialog(TradeRouteDialogView::CORP, house("Starwind")->factionPrototype(),
                              "CodeString.Asset.Faction_Starwind.Text");
        },
        [] {
            // Takes the fifth agent, so at least five have to exist. The key of the text is built
            // from his name, which keeps speaker and words together.
            auto agent = PrototypeModel::instance().getAgentPrototypes()[4];
            return openDialog(TradeRouteDialogView::AGENT, agent, "CodeString.Agent." + agent->name() + ".Intro1");
        },
    });
}

namespace {

// As a fixture it is the base of the test cases that name it, so they call click, take or answer
// directly instead of through a variable.
struct Trader : Proxy, Player {
    Trader() {
        connect(context);
        application->STATE = StateEvent::GAME_STARBASE;
        addTower(10);
    }
    // The server sends the record of the route to Solaris: with a contract, without one, or with a refused offer.
    enum Route { CONTRACT, OPEN, REFUSED };
    // Unlike reportContract, which writes into the model, this sends the record through the
    // simulated connection. The old routes are cleared first, so that the message contains Solaris
    // alone. CONTRACT gives an end of 1, REFUSED an end of 0 with the offer marked as rejected,
    // and OPEN neither. The record has to be filled in before apply sends it.
    void report(Route state) {
        baseline.update = true;
        baseline.tradeRoutes.clear();
        TradeRouteData& data = route("Solaris");
        data.contractPrototype = "Solaris_Balanced";
        data.end = state == CONTRACT;
        data.offerRejected = state == REFUSED;
        apply();
    }
};

}  // namespace

// One long session in which each step starts from the windows and contracts that the previous one
// left behind. The waits of 600 ms let windows open or close before the next click.
TEST_CASE_FIXTURE(Trader, "trade: a house's offer can be accepted, declined or negotiated") {
    open<TradeRouteOverviewView>();
    settle();
    // Only the heading is looked up, and the other places are measured from it: the first house
    // lies 70 below. The next click goes to a spot beside it, which opens the description instead
    // of the offer.
    const Point first = *find("CHOOSE A TRADING HOUSE") + Point{0, 70};
    click(Point{first.x + 118, first.y - 16});
    pass(600);
    REQUIRE(sees("ACME UNIVERSAL"));  // the description of the house
    CHECK(sees("CHOOSE A TRADING HOUSE"));
    click("OK");
    pass(600);
    click(first);  // Acme Universal
    pass(600);
    REQUIRE(sees("TRAINEE SEVEN"));  // the agent introduces himself
    click("OK");
    pass(600);
    while (!quiet()) take<StarbaseSetClientSettingsRequest>();
    click("DECLINE");
    CHECK(!sees("ACCEPT"));
    click(first);
    pass(600);
    // The agent introduces himself once. On the second visit the offer appears without him.
    CHECK(!sees("TRAINEE SEVEN"));
    click("ACCEPT");
    // Kept for the rest of the test: later proposals are compared with these usual terms.
    auto usual = take<StarbaseNegotiateContractRequest>();
    pass(600);
    click("ACCEPT");  // ignored until the agent answers
    CHECK(quiet());
    CHECK(usual->factionPrototype == "AcmeUniversal");
    CHECK(usual->contractPrototype == "AcmeUniversal_Balanced");
    CHECK(usual->duration > 0);
    CHECK(!usual->fullBribe);
    // The refusal carries the token of the request. It brings up the agent's dialog and makes the
    // offer available again, so that negotiating can follow.
    answer(usual->token, StarbaseTransactionStateEnum::FAILED, "");
    pass(600);
    REQUIRE(sees("TRAINEE SEVEN"));  // the agent declines
    click("OK");
    pass(600);

    click("NEGOTIATION");
    pass(600);
    click("PROPOSE");
    auto proposal = take<StarbaseNegotiateContractRequest>();
    // Negotiation starts from the usual terms, so an unchanged proposal has the same productivity.
    CHECK(proposal->productivity == usual->productivity);
    click("PROPOSE");  // ignored until the agent answers
    CHECK(quiet());
    answer(proposal->token, StarbaseTransactionStateEnum::FAILED, "");
    pass(600);
    click("OK");
    pass(600);
    // Fixed places on the screen: dragging the handle 51 to the right raises the frequency.
    drag({724, 404}, {775, 404});  // the slider of deliveries
    click("WITH GIFT");
    proposal = take<StarbaseNegotiateContractRequest>();
    CHECK(proposal->fullBribe);
    CHECK(proposal->frequency > usual->frequency);
    CHECK(proposal->frequency == std::round(proposal->frequency));        // rounded, as it was shown
    // For example, rounds of 45 minutes allow 8.25 hours, as 495 / 45 is exactly 11, but not 8
    // hours, as 480 leaves a remainder of 30.
    CHECK(std::fmod(proposal->duration * 60, proposal->frequency) == 0);  // the contract ends with a whole round
    // The record comes before the answer here. The case about refusals in the record covers the
    // opposite order, too.
    reportContract("AcmeUniversal");
    answer(proposal->token, StarbaseTransactionStateEnum::TIMER_RUNNING, house("AcmeUniversal")->id);
    pass(600);
    CHECK(!context.get<ViewController>().getView<TradeRouteContractView>());
    click("OK");
    pass(600);
    CHECK(sees("Next round"));
    click("CANCEL");
    // The request to cancel is taken but not answered, so the contract is still running for the
    // next step.
    take<StarbaseCancelTransactionRequest>();

    click("CONTRACT");
    pass(600);
    // The window with the terms has to stay open when its contract ends, and only the player
    // closes it. Behind it, the house must have an offer again, which the click on ACCEPT proves.
    reportContract("AcmeUniversal", 0);  // the contract ends while its terms are shown
    answer(proposal->token, StarbaseTransactionStateEnum::TIMER_DONE, house("AcmeUniversal")->id);
    pass(600);
    REQUIRE(context.get<ViewController>().getView<TradeRouteContractView>());
    press(SDLK_ESCAPE);
    pass(600);
    CHECK(!sees("Next round"));
    click("ACCEPT");
    const auto next = take<StarbaseNegotiateContractRequest>();
    CHECK(next->factionPrototype == "AcmeUniversal");

    // The next contract ends just before a click on CONTRACT, and the house makes a new offer in its place.
    reportContract("AcmeUniversal");
    answer(next->token, StarbaseTransactionStateEnum::TIMER_RUNNING, house("AcmeUniversal")->id);
    pass(1100);
    // The place has to be noted while the button still exists, because the new offer puts other
    // buttons there.
    const Point terms = *find("CONTRACT");
    reportContract("AcmeUniversal", 0);
    answer(next->token, StarbaseTransactionStateEnum::TIMER_DONE, house("AcmeUniversal")->id);
    pass(100);
    REQUIRE(sees("ACCEPT"));
    // Only 100 ms after the change this click is still meant for the old button, so it must
    // neither accept nor decline the new offer.
    click(terms);
    CHECK(quiet());
}

TEST_CASE_FIXTURE(Trader,
                  "negotiation: a gift is offered if the player can pay it, and its refusal isn't the agent's") {
    const auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
    open<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
    click("WITH GIFT");
    const auto proposal = take<StarbaseNegotiateContractRequest>();
    // The server refuses the gift because the credits are spent.
    base().withdraw(base().getAmount(CurrencyEnum::CREDIT), CurrencyEnum::CREDIT);
    // The credits have to be gone before this answer arrives. The same answer brought up the agent
    // in the case above, but now the missing money explains the refusal, so no dialog may appear.
    answer(proposal->token, StarbaseTransactionStateEnum::FAILED, "");
    pass(600);
    CHECK_FALSE(context.get<ViewController>().getView<TradeRouteDialogView>());
    // Without credits the gift can't be chosen any more, while a plain proposal is still possible
    // and goes out without one.
    click("WITH GIFT");
    CHECK(quiet());
    click("PROPOSE");
    CHECK_FALSE(take<StarbaseNegotiateContractRequest>()->fullBribe);
}

TEST_CASE_FIXTURE(Trader, "negotiation: a notice shows the agent's refusal if the window is closed before it comes") {
    const auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
    context.events.map<ToastEvent, ToastCommand>(ToastEvent::SHOW_TOAST);
    // The successful round comes first. In the reverse order, the notice of the refusal could
    // still be visible when its absence is checked.
    for (const bool signs : {true, false}) {
        open<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
        settle();
        click("PROPOSE");
        const auto proposal = take<StarbaseNegotiateContractRequest>();
        // Closes the window between request and answer, so there is no place left for the agent's
        // dialog and a notice has to tell the result.
        press(SDLK_ESCAPE);
        settle();
        answer(proposal->token, signs ? StarbaseTransactionStateEnum::SAVED : StarbaseTransactionStateEnum::FAILED, "");
        pass(600);
        CHECK_MESSAGE(sees("That would leave the brothers in the dark, Captain. Literally.") == !signs, sight());
        CHECK_FALSE(context.get<ViewController>().getView<TradeRouteDialogView>());
    }
}

// The security of 0 is the point here: it has to count as a chosen term and not as a missing one.
// The window is given the balanced contract, yet the proposal must name the goods of the last
// contract.
TEST_CASE_FIXTURE(Trader, "negotiation: begins with the last contract's goods and terms, also if a term was 0") {
    const auto route = house("Solaris");
    route->setContractPrototype(PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred"));
    route->productivity = 1.5;
    route->payout = 0.25;
    route->duration = 8;
    route->frequency = 60;
    route->security = 0;
    const auto usual = PrototypeModel::instance().getContractPrototypeByName("Solaris_Balanced");
    open<TradeRouteContractView>([&](auto& view) { view.negotiate(*route, usual); });
    click("PROPOSE");
    const auto proposal = take<StarbaseNegotiateContractRequest>();
    CHECK(proposal->contractPrototype == "Solaris_EnergyPreferred");
    CHECK(proposal->productivity == 1.5);
    CHECK(proposal->security == 0);
}

TEST_CASE_FIXTURE(Trader,
                  "negotiation: the terms are kept if the player is led away, until he closes the window or signs") {
    const auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
    // Opens the window, sends its terms unchanged and returns the frequency, which shows where the
    // window began. The request stays unanswered, so nothing is signed by it.
    auto proposed = [&] {
        open<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
        settle();
        click("PROPOSE");
        return take<StarbaseNegotiateContractRequest>()->frequency;
    };
    // Closes the windows through the event for leaving the starbase. That must keep the terms,
    // whereas ESCAPE discards them.
    auto leadAway = [&] {
        context.events.dispatch(StateEvent(StateEvent::GAME_STARBASE_CLEANUP));
        settle();
    };
    const double usual = proposed();
    drag({724, 404}, {775, 404});  // the slider of deliveries
    leadAway();
    const double chosen = proposed();
    CHECK(chosen > usual);
    press(SDLK_ESCAPE);
    settle();
    CHECK(proposed() == usual);

    drag({724, 404}, {775, 404});
    leadAway();
    reportContract("Solaris");  // signed in another way, with rounds of 30 minutes
    // A start without an end makes this a contract of the past: its terms are known, but the house
    // is free to negotiate again. Its 30 minutes must then replace both the usual frequency and
    // the one chosen with the slider.
    house("Solaris")->began = 1;
    house("Solaris")->end = 0;
    CHECK(proposed() == 30);
}

TEST_CASE_FIXTURE(Trader,
                  "trade: the other contracts keep their places when one ends, so that no second click cancels them") {
    for (const char* name : {"AcmeUniversal", "WhiteDwarf"}) reportContract(name);
    // This contract ends first, so it stands on the left.
    answer(5, StarbaseTransactionStateEnum::TIMER_RUNNING, house("AcmeUniversal")->id);
    open<TradeRouteOverviewView>();
    settle();
    // Noted while both contracts are listed, for comparison after the first one has ended.
    const Point other = *find("CANCEL");  // of the last contract
    reportContract("AcmeUniversal", 0);
    answer(5, StarbaseTransactionStateEnum::TIMER_DONE, house("AcmeUniversal")->id);
    pass(600);
    // Just one contract is left, so this can only be its button. The equal place proves that the
    // list hasn't closed the gap, and a second click meant for the first contract can't hit it.
    CHECK(find("CANCEL") == other);
}

TEST_CASE_FIXTURE(Trader,
                  "trade: a house can also refuse in the route's record, which comes before or after the answer") {
    const auto kind = PrototypeModel::instance().getContractPrototypeByName("Solaris_EnergyPreferred");
    auto& views = context.get<ViewController>();
    for (const bool isFirst : {true, false})  // the record
        for (const Route result : {REFUSED, REFUSED, CONTRACT}) {
            CAPTURE(isFirst);
            CAPTURE(int(result));
            open<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
            click("PROPOSE");
            const int token = take<StarbaseNegotiateContractRequest>()->token;
            if (isFirst) report(result);
            // SAVED alone decides nothing, as the record tells whether the house agreed. If the
            // record is already there, the dialog appears now, otherwise it has to wait for it.
            answer(token, StarbaseTransactionStateEnum::SAVED, house("Solaris")->id);
            pass(600);
            CHECK(bool(views.getView<TradeRouteDialogView>()) == isFirst);
            if (!isFirst) report(result);
            pass(600);
            CHECK(views.getView<TradeRouteDialogView>());
            // After a refusal the player can go on negotiating, so the window stays. A signed
            // contract closes it.
            CHECK(bool(views.getView<TradeRouteContractView>()) == (result == REFUSED));
            const auto work = context.get<TransactionController>().getTradeRouteTransaction(house("Solaris")->id);
            // -1 stands for no work. A refusal must leave none behind, while a contract keeps the
            // work under the token of its request.
            CHECK((work ? work->token : -1) == (result == REFUSED ? -1 : token));
            // Iterates over a copy, because destroying a view can change the list of open views.
            for (const auto& view : std::vector(views.currentViews())) view->destroy();
            pass(600);
            if (result == REFUSED) continue;
            // Ends the contract in both the record and the work, so that the next round can
            // negotiate with the same house.
            report(OPEN);
            answer(token, StarbaseTransactionStateEnum::TIMER_DONE, house("Solaris")->id);
        }

    // Without a new record, a later answer decides. If none comes, either, the house has refused as before.
    using enum StarbaseTransactionStateEnum;
    // The last answer after SAVED, and whether it means a signed contract.
    const std::pair<StarbaseTransactionStateEnum, bool> answers[] = {
        {FAILED, false}, {TIMER_DONE, false}, {SAVED, false}, {TIMER_RUNNING, true}};
    for (const auto& [last, signs] : answers) {
        CAPTURE(int(last));
        open<TradeRouteContractView>([&](auto& view) { view.negotiate(*house("Solaris"), kind); });
        click("PROPOSE");
        const int token = take<StarbaseNegotiateContractRequest>()->token;
        // In the row with SAVED the same answer is sent twice and still decides nothing. The game
        // then has to give up by itself, for which the test waits 6000 ms instead of 600.
        for (const auto state : {SAVED, last}) answer(token, state, house("Solaris")->id);
        if (last == TIMER_DONE) report(REFUSED);
        pass(last == SAVED ? 6000 : 600);
        CHECK(views.getView<TradeRouteDialogView>());
        CHECK(bool(views.getView<TradeRouteContractView>()) != signs);
        for (const auto& view : std::vector(views.currentViews())) view->destroy();
        pass(600);
        if (last != SAVED) continue;
        // The house was already taken to have refused, but the contract exists after all. It must
        // appear in the overview and be possible to cancel there.
        report(CONTRACT);  // later than expected
        open<TradeRouteOverviewView>();
        click("CANCEL");
        CHECK(take<StarbaseCancelTransactionRequest>());
        // Removes the contract again before the loop ends, through the record as well as the
        // answer.
        report(OPEN);
        answer(token, CANCELLED, house("Solaris")->id);
        for (const auto& view : std::vector(views.currentViews())) view->destroy();
        pass(600);
    }
}

// No request is sent here: the panel learns of the contract from the answer and the record alone.
TEST_CASE_FIXTURE(Trader, "command panel: a contract begins and ends there also if its record comes after the answer") {
    open<CommandView>();
    const std::string running = Localization::getString("CodeString.TradeRouteComponent.NextDelivery");
    // Starts from a route without a contract, so that the first round really brings a change.
    report(OPEN);
    // The first pair begins the contract and the second ends it, so their order matters. In both,
    // the answer arrives while the record is still the old one, and the panel has to follow once
    // the record comes.
    for (const auto& [state, route] : {std::pair{StarbaseTransactionStateEnum::TIMER_RUNNING, CONTRACT},
                                       {StarbaseTransactionStateEnum::TIMER_DONE, OPEN}}) {
        answer(1, state, house("Solaris")->id);
        report(route);
        pass(100);
        CHECK(sees(running) == (route == CONTRACT));
    }
}
