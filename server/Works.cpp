#include "server/Works.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Clock.h"
#include "base/Loop.h"
#include "model/transaction/TransactionVO.h"
#include "requirements/Purchases.h"

using State = StarbaseTransactionStateEnum;

namespace {

// Milliseconds in the 32 bits of a message: 24 days at most.
int fitting(double milliseconds) {
    return int(std::clamp(milliseconds, 0.0, double(std::numeric_limits<int>::max())));
}

bool repairsBase(const Work& work) {
    return work.state->messageID == RequestEnum::STARBASE_REPAIR_BASE;
}

// Whether a siege holds up this work, so that the base keeps its state during the battle.
bool isHeldUp(const Account& captain, const Work& work) {
    constexpr int BUILDING[] = {RequestEnum::STARBASE_BUILD_NEW_BUILDING, RequestEnum::STARBASE_UPGRADE_BUILDING,
                                RequestEnum::STARBASE_REFIT_BUILDING};
    return captain.besieged && (repairsBase(work) || std::ranges::count(BUILDING, work.state->messageID));
}

// Palladium for shortening a work by so many milliseconds, or for ending it if they are negative.
int priceOfSpeedUp(const Work& work, int milliseconds) {
    constexpr double CLOCK_TOLERANCE = millis(1min);  // a client's clock may be ahead by this
    constexpr double SECOND = millis(1s);
    const double left = work.state->ends - Clock::epoch();
    const double gained = milliseconds < 0 ? left : std::min(left, double(milliseconds));
    const bool isFree = left <= Purchases::FREE_TIME + CLOCK_TOLERANCE;
    return isFree ? 0 : Purchases::getHardCurrencyCostFromSeconds(gained / SECOND);
}

}  // namespace

std::shared_ptr<Work> workOn(const Account& captain, const std::string& id) {
    auto work = std::ranges::find(captain.works, id, [](auto& one) { return one->state->id; });
    return work == captain.works.end() ? nullptr : *work;
}

double timeOf(const TransactionRequest& request, double seconds) {
    return request.purchaseType == PurchaseTypeEnum::INSTANT ? 0 : seconds;
}

Works::Works(Desk& desk, Rules& rules, World& world) : _rules(rules), _world(world), _timer(make<Timer>(0s, 1)) {
    _timer->tick.add(on<&Works::finishDue>(this));
    desk.take(this, &Works::speedUp);
    desk.take(this, &Works::cancel);
}

void Works::resume() {
    finishDue();
}

std::shared_ptr<Work> Works::begin(Account& captain, const TransactionRequest& request, const std::string& id,
                                   double seconds) const {
    return begin(captain, request.header, request.token, id, seconds);
}

std::shared_ptr<Work> Works::begin(Account& captain, int requestID, int token, const std::string& id,
                                   double seconds) const {
    auto work = make<Work>();
    TransactionVO& state = *work->state;
    state.token = token;
    state.messageID = requestID;
    state.id = id;
    state.serverKey = captain.newID("work");
    state.baseID = captain.base().id;
    state.began = Clock::epoch();
    state.ends = state.began + seconds * 1000;
    state.timeMS = fitting(seconds * 1000);
    return work;
}

void Works::answer(Account& captain, TransactionVO& state, State newState) const {
    state.state = newState;
    state.success = newState != State::FAILED;
    state.serverTimeRemainingMS = fitting(std::ceil(state.ends - Clock::epoch()));
    StarbaseTransactionResponse response;
    response.data->importData(state);
    captain.send(response);
}

void Works::accept(Account& captain, const TransactionRequest& request, const std::string& id, double seconds,
                   const Stock& paid, const Former& former) {
    auto work = begin(captain, request, id, seconds);
    TransactionVO& state = *work->state;
    work->paid = paid;
    work->formerName = former.name;
    work->formerFleet = former.fleet;
    captain.works.push_back(work);
    _world.touch();
    answer(captain, state, State::SAVED);
    if (state.timeMS == 0) return finish(captain, work);
    captain.tell("begun");
    answer(captain, state, State::TIMER_RUNNING);
    setTimer();
}

int Works::freshToken(const Account& captain) const {
    int lowest = 0;
    for (auto& work : captain.works) lowest = std::min(lowest, work->state->token);
    return lowest - 1;
}

void Works::run(Account& captain, int requestID, const std::string& id, double seconds) {
    captain.works.push_back(begin(captain, requestID, freshToken(captain), id, seconds));
    setTimer();
}

void Works::refuse(Account& captain, const TransactionRequest& request, const std::string& id,
                   const std::string& reason) {
    _world.touch();  // the caller may have collected income before it refused the request
    auto work = begin(captain, request, id);
    work->state->reason = reason;
    answer(captain, *work->state, State::FAILED);
    // After the answer: until then, clients cut off the stock by the capacity without a depot that they have ordered to
    // be scrapped.
    captain.stockChanged();
    captain.tell(reason);
}

void Works::done(Account& captain, const TransactionRequest& request, const std::string& id) {
    _world.touch();
    captain.tell("done");
    answer(captain, *begin(captain, request, id)->state, State::TIMER_DONE);
}

// Sets the duration to 0 before the action is reported as done: clients then show no notice of its end.
void Works::drop(Account& captain, const std::string& id) {
    auto work = workOn(captain, id);
    if (!work) return;
    auto state = work->state;
    std::erase(captain.works, work);
    state->timeMS = 0;
    answer(captain, *state, State::TIMER_DONE);
}

void Works::undo(Account& captain, const std::shared_ptr<Work>& work) {
    const auto kind = _kinds.find(work->state->messageID);
    if (kind != _kinds.end() && kind->second.undone) kind->second.undone(captain, *work->state);
    std::erase(captain.works, work);
    _rules.deposit(captain, work->paid);
    _world.touch();
}

void Works::announce(Account& captain) {
    for (auto& work : captain.works) answer(captain, *work->state, State::TIMER_RUNNING);
}

bool Works::runs(const Account& captain, int requestID) {
    return std::ranges::any_of(captain.works, [=](auto& work) { return work->state->messageID == requestID; });
}

void Works::besiege(Account& captain) {
    captain.besieged = true;
    // A repair that was held up before a restart of the server has its saved `left`, which must stay.
    for (const auto& work : captain.works)
        if (repairsBase(*work) && !work->left) work->left = std::max(1.0, work->state->ends - Clock::epoch());
}

void Works::endSiege(Account& captain) {
    captain.besieged = false;
    _rules.unload(captain);  // the robbery has made room in the depots
    captain.tell("siege over");
    for (const auto& work : captain.works) {
        if (!repairsBase(*work)) continue;
        work->state->ends = Clock::epoch() + std::exchange(work->left, 0);
        answer(captain, *work->state, State::TIMER_RUNNING);
    }
    setTimer();
}

// The timer waits for the action that ends first, but for a second at most: timers stand still while the machine
// sleeps, works don't.
void Works::setTimer() {
    double next = std::numeric_limits<double>::infinity();
    for (auto& captain : _world.captains)
        for (auto& work : captain->works)
            if (!isHeldUp(*captain, *work)) next = std::min(next, work->state->ends);
    _timer->reset();
    if (std::isinf(next)) return;
    _timer->delay = Milliseconds(std::clamp(std::ceil(next - Clock::epoch()), 1.0, 1000.0));
    _timer->start();
}

void Works::finishDue() {
    double now = Clock::epoch();
    for (auto& captain : _world.captains) {
        auto works = captain->works;
        std::erase_if(works, [&](auto& work) { return work->state->ends > now || isHeldUp(*captain, *work); });
        std::ranges::stable_sort(works, {}, [](auto& work) { return work->state->ends; });
        for (auto& work : works)
            if (std::ranges::count(captain->works, work)) finish(*captain, work);  // the one before may have dropped it
    }
    setTimer();
}

void Works::finish(Account& captain, const std::shared_ptr<Work>& work) {
    _rules.collect(captain, work->state->ends);  // income until then, by the buildings and buffs of that time
    _world.touch();
    if (auto kind = _kinds.find(work->state->messageID); kind != _kinds.end()) kind->second.done(captain, *work->state);
    _rules.unload(captain);  // deliveries that wait for room: the depots may have grown
    std::erase(captain.works, work);
    captain.tell("done");
    answer(captain, *work->state, State::TIMER_DONE);
    onDone.dispatch(captain, *work->state);
}

std::shared_ptr<Work> Works::findUnderWay(const Account& captain, const std::string& serverKey) {
    finishDue();
    auto work = std::ranges::find(captain.works, serverKey, [](auto& one) { return one->state->serverKey; });
    return work == captain.works.end() ? nullptr : *work;
}

// speedUp() and cancel() report the action's new state under the action's own token. If the action has ended by now,
// nothing is paid.

void Works::speedUp(Account& captain, StarbaseSpeedUpTransactionRequest& request) {
    auto target = findUnderWay(captain, request.serverKey);
    if (!target) {
        captain.stockChanged();
        return captain.tell("done already");
    }
    if (isHeldUp(captain, *target)) {
        refuse(captain, request, target->state->id, "under fire");
        if (!target->left) answer(captain, *target->state, State::TIMER_RUNNING);
        return;
    }
    if (_rules.payOffer(captain, request, priceOfSpeedUp(*target, request.milliseconds))) {
        bool whole = request.milliseconds < 0;
        target->state->ends = whole ? Clock::epoch() : target->state->ends - request.milliseconds;
        target->paid.palladium += request.expectedCost.hardCurrencyCost;
        _world.touch();
    }
    if (target->state->ends <= Clock::epoch()) return finish(captain, target);
    captain.tell("sped up");
    answer(captain, *target->state, State::TIMER_RUNNING);
    setTimer();
}

void Works::cancel(Account& captain, StarbaseCancelTransactionRequest& request) {
    auto target = findUnderWay(captain, request.serverKey);
    if (!target) return;
    auto kind = _kinds.find(target->state->messageID);
    if (kind == _kinds.end() || !kind->second.undone) return answer(captain, *target->state, State::TIMER_RUNNING);
    if (kind->second.canCancel && !kind->second.canCancel(captain, *target->state)) {
        refuse(captain, request, target->state->id, "not possible now");
        return answer(captain, *target->state, State::TIMER_RUNNING);
    }
    undo(captain, target);
    captain.tell("cancelled");
    answer(captain, *target->state, State::CANCELLED);
}
