/*
 * Shows the trade contracts in three columns and keeps them up to date. refresh() sorts the
 * presenter's routes into running contracts and offers, assigns the contracts to open places and
 * rebuilds the content of the places. tick() runs every second: it calls refresh() if state()
 * differs from the state last built, and otherwise runs the _clocks that running() has registered.
 * Clicks change _chosenCorporations, _accepted or _cancelled, or go to the presenter, whose
 * transactions lead back to refresh().
 */
#include "ui/modal/traderoute/TradeRouteOverviewView.h"

#include <algorithm>
#include <cmath>

#include "model/RecordList.h"
#include "model/asset/AssetModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "platform/Shape.h"
#include "service/language/Localization.h"
#include "ui/modal/traderoute/TradeRouteContractView.h"
#include "ui/modal/traderoute/TradeRouteDialogView.h"
#include "util/StringUtil.h"
#include "util/TradeRouteUtil.h"

namespace {

constexpr double WIDTH = 314, MINUTE = 60'000;
constexpr const Look& YIELD = Look::VALUE;

// Adds a line with a title, and returns the label for its value.
std::shared_ptr<Label> addFact(Widget& slot, double y, const char* key) {
    slot.label(Look::H5.left(), {18, y, 130, 22}, key);
    return slot.label(Look::VALUE.right(), {150, y, WIDTH - 168, 22});
}

void addFrequency(Widget& slot, double minutes) {
    addFact(slot, 106, "CodeString.TradeRouteDisplay.Frequency")
        ->setKey("CodeString.Shared.Time.Minutes", {{"[[Number.Minutes]]", std::to_string(std::lround(minutes))}});
}

// Adds the button that opens a corporation's description.
void addInfoButton(Widget& slot, Point at, const PrototypeVOPtr& house) {
    slot.button("TradeRouteInfoBtn", {at.x, at.y, 0, 0}, "", [house] {
        showView<TradeRouteDialogView>(
            [&](auto& view) { view.setUpDialog(view.CORP, house, assetOf(*house).descriptionText); });
    });
}

}  // namespace

void TradeRouteOverviewView::init() {
    dialog("TradeRouteBGBMD", "CodeString.TradeRouteOverview.Title");
    // The three widgets stay as long as the window, at x = 19, 338 and 657; refresh() swaps only
    // their children.
    for (double x = 19; auto& place : _places) {
        place = addChild(make<Widget>(), x, 50);
        x += WIDTH + 5;
    }
    label(Look::H5.left(), {30, 526, 250, 34}, "CodeString.TradeRouteOverview.Production");
    _total = addChild(make<Amounts>(Rectangle{300, 526, 660, 34}, 4, "TradeRoute", YIELD.left().of(15)));
    _presenter->addTransactionListener(on<&TradeRouteOverviewView::refresh>(this));
    everySecond(on<&TradeRouteOverviewView::tick>(this));
    refresh();
}

// Returns what each round delivers; nothing if the game's data don't have this kind of contract.
Resources TradeRouteOverviewView::yield(const PrototypeVOPtr& contract, double productivity, double payout,
                                        double frequency) const {
    if (!contract) return {};
    return TradeRouteUtil::delivery(*contract, _presenter->tradeRouteCreditIncome(),
                                    _presenter->tradeRouteResourceIncome(),
                                    {.productivity = productivity, .payout = payout, .frequency = frequency});
}

double TradeRouteOverviewView::timeLeft(const TradeRouteVO& route) const {
    auto job = _presenter->getTradeRouteTransaction(route.id);
    // 0 stands for a contract without a transaction as well as for one whose time is up; refresh()
    // sorts both to the end.
    return job ? std::max(0.0, job->timeRemainingMS()) : 0;
}

// Returns the number of unlocked places and the end of each contract. tick() rebuilds the window when these change, as
// contracts can change without a transaction.
std::vector<unsigned> TradeRouteOverviewView::state() const {
    // The count comes first, then an entry for each route, with 0 for an offer. Two places, a
    // running contract and an offer give {2, end, 0}, so a route that is added, removed, started
    // or ended changes the vector.
    std::vector<unsigned> state{unsigned(_presenter->maxUnlockedContracts())};
    for (const auto& route : _presenter->tradeRoutes()) state.push_back(route->end);
    return state;
}

void TradeRouteOverviewView::refresh() {
    // Must be stored before the tick() at the end, which compares it with state() again and would
    // call refresh() without end if it were still the old one.
    _state = state();
    // The old clocks hold the labels and bars of slots that are removed below.
    _clocks.clear();
    std::vector<Route> contracts, offers;
    // A route with an end is a running contract. One without is an offer, left out if the
    // corporation has no balanced contract, since offer() needs one.
    for (const auto& route : _presenter->tradeRoutes())
        if (route->end)
            contracts.push_back(route);
        else if (_presenter->getBalancedContractFromFaction(route->corporation()))
            offers.push_back(route);
    std::ranges::stable_sort(offers, {}, [](auto& route) { return route->corporation(); });
    std::ranges::stable_sort(contracts, {}, [this](auto& route) {  // the next to end comes first
        const double left = timeLeft(*route);
        // No time left counts as unknown and goes last: 0, 90,000 and 5,000 ms become 5,000,
        // 90,000 and 0.
        return left > 0 ? left : HUGE_VAL;
    });

    // Counts contracts that find no open place too, and must run before the list is moved into
    // placeContracts().
    Resources total;
    for (auto& route : contracts)
        total += yield(route->contractPrototype(), route->productivity, route->payout, route->frequency);
    _total->show(total, YIELD.color);

    const int open = std::min(TradeRouteUtil::maxContracts, _presenter->maxUnlockedContracts());
    const auto before = _contracts;
    placeContracts(std::move(contracts), open);
    for (int i = 0; i < TradeRouteUtil::maxContracts; ++i) {
        const Route &contract = _contracts[std::size_t(i)], &last = before[std::size_t(i)];
        // A choice outlasts a contract: once the corporation is among the offers again, the place
        // shows its offer instead of the list.
        auto chosen = std::ranges::find(offers, _chosenCorporations[std::size_t(i)], &TradeRouteVO::corporation);
        Widget& place = *_places[std::size_t(i)];
        place.removeChildren();
        if (i >= open)
            place.addChild(locked(i + 1));
        else if (contract)
            place.addChild(running(contract));
        else
            place.addChild(chosen == offers.end() ? choice(i, offers) : offer(i, *chosen));
        // the player may have meant the old contract, and would accept an offer
        if (last && last != contract && !_cancelled.erase(last->id)) holdClicks(place);
    }
    tick();
}

// Contracts keep their places. Otherwise a second click on Cancel could end another contract that has moved there.
void TradeRouteOverviewView::placeContracts(std::vector<Route> contracts, int open) {
    auto before = std::exchange(_contracts, {});
    // A contract leaves the list when it's placed, so it can't appear twice. Contracts left over
    // at the end stay without a place.
    auto take = [&](Route& place, const std::string& house) {
        auto found = std::ranges::find(contracts, house, &TradeRouteVO::corporation);
        if (place || found == contracts.end()) return;
        place = *found;
        contracts.erase(found);
    };
    // First, each place looks for the corporation that it had, or else that the player has chosen
    // there. With A and B in the first two places and C chosen in the third, A's end and C's start
    // leave the first place empty, B where it was and C in the third.
    for (std::size_t i = 0; int(i) < open; ++i)
        take(_contracts[i], before[i] ? before[i]->corporation() : _chosenCorporations[i]);
    // Then the others fill the free places, the next to end first; take() skips a filled place.
    for (std::size_t i = 0; int(i) < open && !contracts.empty(); ++i)
        take(_contracts[i], contracts.front()->corporation());
}

void TradeRouteOverviewView::tick() {
    // refresh() itself ends with tick(), so the new clocks still run now. A clock must not call
    // refresh(), which clears the list that the loop walks.
    if (_state != state()) return refresh();
    for (auto& clock : _clocks) clock();
}

void TradeRouteOverviewView::choose(int place, const std::string& corporation) {
    _chosenCorporations[std::size_t(place)] = corporation;
    refresh();
}

// Unlike the index elsewhere, `place` counts from 1. With a maximum of three, places 1, 2 and 3
// get the Min, the plain and the Max text.
std::shared_ptr<Widget> TradeRouteOverviewView::locked(int place) {
    auto slot = make<Widget>();
    slot->image("TradeRouteBlankWindowBMD", {});
    slot->image("TradeRouteLockedIconBMD", {111, 170, 0, 0});
    slot->label(Look::H4, {20, 18, WIDTH - 40, 28}, "CodeString.TradeRouteDisplay.Locked");
    const char* reason = place < TradeRouteUtil::maxContracts ? "CodeString.TradeRouteDisplay.LockedReason"
                                                              : "CodeString.TradeRouteDisplay.LockedReasonMax";
    slot->label(Look::BODY.of(14).middle(), {40, 296, WIDTH - 80, 80},
                place == 1 ? "CodeString.TradeRouteDisplay.LockedReasonMin" : reason);
    return slot;
}

std::shared_ptr<Widget> TradeRouteOverviewView::choice(int place, const std::vector<Route>& offers) {
    constexpr double STEP = 71;
    auto slot = make<Widget>();
    slot->image("TradeRouteBlankWindowBMD", {});
    slot->label(Look::H4, {20, 18, WIDTH - 40, 28}, "CodeString.TradeRouteDisplay.SelectCorp");
    double y = 60;
    for (auto& route : offers) {
        auto house = slot->button("TradeRouteCorpBtn", {22, y, 0, 0}, "", [=, this] {
            choose(place, route->corporation());
            greet(*route);
        });
        house->picture({27, 5, 216, 56}, assetOf(*route->factionPrototype()).mediumImage);
        addInfoButton(*slot, {266, y + 6}, route->factionPrototype());
        y += STEP;
    }
    return slot;
}

// Each agent introduces himself once.
void TradeRouteOverviewView::greet(const TradeRouteVO& route) {
    auto agent = _presenter->getAgent(route.contractGroup(), route.reputation);
    if (!agent) return;
    const int number = agent->getUnsafeValue("id").integer();
    if (_presenter->hasAgentGreetingBeenViewed(number)) return;
    // Marked before the check of inFTE(): an agent met then counts as seen and isn't introduced
    // later.
    _presenter->setAgentGreetingViewed(number);
    if (!_presenter->inFTE()) say(agent, "introGroup");
}

void TradeRouteOverviewView::say(PrototypeVOPtr agent, const char* group) {
    const std::string words = lineOf(*_presenter, *agent, group);
    showView<TradeRouteDialogView>([&](auto& view) { view.setUpDialog(view.AGENT, agent, words); });
}

// Builds what offer() and running() have in common; they add their facts and buttons to it. `line`
// is the field of the agent's record that names the group of lines. Without an agent, the slot has
// neither portrait nor words.
std::shared_ptr<Widget> TradeRouteOverviewView::house(const TradeRouteVO& route, const Resources& yield,
                                                      const char* line) {
    auto slot = make<Widget>();
    slot->image("TradeRouteCorpBGBMD", {});
    slot->picture({49, 5, 216, 56}, assetOf(*route.factionPrototype()).mediumImage);
    addInfoButton(*slot, {284, 8}, route.factionPrototype());
    slot->addChild(make<Amounts>(Rectangle{36, 190, 250, 84}, 2, "TradeRoute", YIELD.left().of(15)))
        ->show(yield, YIELD.color);
    auto agent = _presenter->getAgent(route.contractGroup(), route.reputation);
    if (!agent) return slot;
    slot->portrait({11, 355, 104, 104}, assetOf(*agent).smallImage);
    slot->label(Look::BODY.in(Look::BRIGHT), {122, 358, 182, 98},
                lineOf(*_presenter, *agent, line, route.end ? Line::ANY : Line::FIRST));
    return slot;
}

std::shared_ptr<Widget> TradeRouteOverviewView::offer(int place, const Route& route) {
    // Not null when called from refresh(), which drops the corporations without such a contract;
    // the accept button relies on it for the name.
    auto contract = _presenter->getBalancedContractFromFaction(route->corporation());
    const TradeRouteUtil::Terms terms = TradeRouteUtil::defaultTerms();
    auto slot = house(*route, yield(contract, terms.productivity, terms.payout, terms.frequency), "contractGroup");
    addFact(*slot, 80, "CodeString.TradeRouteDisplay.Duration")
        ->setKey("CodeString.Shared.Time.Hours", {{"[[Number.Hours]]", std::to_string(int(terms.duration))}});
    addFrequency(*slot, terms.frequency);
    slot->button(ButtonEnum::BLUE_A, {72, 142, 170, 34}, "CodeString.TradeRouteContract.Title.Negotiation",
                 [=] { showView<TradeRouteContractView>([&](auto& view) { view.negotiate(*route, contract); }); });
    slot->button("TradeRouteDeclineBtn", {28, 300, 0, 0}, "CodeString.Shared.Decline",
                 [=, this] { choose(place, ""); });
    auto refused = whileAlive(this, [=, this](bool signs) {
        auto agent = _presenter->getAgent(route->contractGroup(), route->reputation);
        _accepted.erase(route->id);
        // no reply if an earlier offer was accepted
        if (!signs && !route->end && agent) say(agent, "rejectGroup");
    });
    slot->button("TradeRouteAcceptBtn", {174, 300, 0, 0}, "CodeString.Shared.Accept",
                 [=, this] {
                     // insert() fails while the id is still there, so clicks before the answer
                     // send no second request.
                     if (_accepted.insert(route->id).second)
                         _presenter->requestContract(contract->name(), route->corporation(), refused);
                 });
    return slot;
}

std::shared_ptr<Widget> TradeRouteOverviewView::running(const Route& route) {
    constexpr double FULL = 280;
    auto slot = house(*route, yield(route->contractPrototype(), route->productivity, route->payout, route->frequency),
                      "idleGroup");
    auto ends = addFact(*slot, 80, "CodeString.TradeRouteDisplay.Duration");
    addFrequency(*slot, route->frequency);
    slot->label(Look::H5.left(), {18, 132, 200, 22}, "CodeString.TradeRouteDisplay.NextDrop");
    slot->image("TradeRouteDropContainerBMD", {14, 156, 0, 0});
    auto bar = slot->addChild(make<Widget>(), 17, 160);
    auto next = slot->label(Look::VALUE, {20, 156, 274, 24});
    auto end = slot->button("TradeRouteDeclineBtn", {28, 300, 0, 0}, "CodeString.Shared.CancelBtn", [=, this] {
        // Noted before the request, so refresh() finds it whenever the contract goes. It then
        // takes the id out and skips holdClicks(), as the player knows that the contract ends.
        _cancelled.insert(route->id);
        _presenter->cancelContract(route->id);
    });
    slot->tooltip(*end, [] { return Localization::getString("CodeString.TradeRouteDisplay.CancelHint"); });
    slot->button(ButtonEnum::BLUE_A, {174, 300, 112, 34}, "CodeString.TradeRouteContract.Title.Active",
                 [=] { showView<TradeRouteContractView>([&](auto& view) { view.contract = route; }); });
    _clocks.push_back([=, this] {
        // Rounds are counted back from the end. With 100 minutes left and a round every 30, fmod
        // leaves 10 minutes to the next one, and the bar is 280 * (1 - 10 / 30), about 187, wide.
        // A frequency of 0 gives no countdown and an empty bar.
        const double left = timeLeft(*route), interval = route->frequency * MINUTE;
        const double drop = interval > 0 ? std::fmod(left, interval) : 0;
        ends->setBuildTime(left / 1000);
        next->setBuildTime(drop / 1000);
        bar->drawing().clear().fill(0x4F82B4).rectangle(0, 0, interval > 0 ? FULL * (1 - drop / interval) : 0, 16);
    });
    return slot;
}
