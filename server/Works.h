#pragma once
#include "base/Signal.h"
#include "server/Desk.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/outgoing/StarbaseRequests.h"

class Timer;
class TransactionVO;
enum class StarbaseTransactionStateEnum : int;

// The timed actions of all captains: building, research, repairs, contracts, buffs. Parts register each kind by the id
// of the request that begins it, with functions for its end and its cancellation. Before the final answer clients are
// sent the records that have changed, so that they show the outcome at once. After a refusal, the records come second.
class Works : public Object {
public:
    struct Former {
        std::string name, fleet;
    };

    Works(Desk& desk, Rules& rules, World& world);

    Signal<Account&, const TransactionVO&> onDone;  // a timed action has ended, and wasn't cancelled

    // Registers a kind of action. It can be cancelled if it has `undone`, and `canCancel` is null or returns true.
    //     works.kind(this, RequestEnum::STARBASE_RESEARCH, &Buildings::researched, &Buildings::dropResearch);
    template <class Part>
    void kind(Part* part, int requestID, void (Part::*done)(Account&, const TransactionVO&),
              void (Part::*undone)(Account&, const TransactionVO&) = nullptr,
              bool (Part::*canCancel)(const Account&, const TransactionVO&) const = nullptr) {
        Kind& kind = _kinds[requestID];
        kind.done = std::bind_front(done, part);
        if (undone) kind.undone = std::bind_front(undone, part);
        if (canCancel) kind.canCancel = std::bind_front(canCancel, part);
    }
    void resume();  // after a restart: ends the actions that were due meanwhile

    // These answer a request. `id` names the building, ship or other record that the request is about. accept() begins
    // a timed action, or completes it at once if `seconds` is 0. refuse() reports a failure, and done() that the
    // request has been carried out. `former` is for refits: the ship's name and fleet before.
    void accept(Account& captain, const TransactionRequest& request, const std::string& id, double seconds,
                const Stock& paid = {}, const Former& former = {});
    void refuse(Account& captain, const TransactionRequest& request, const std::string& id, const std::string& reason);
    void done(Account& captain, const TransactionRequest& request, const std::string& id = "");

    // A token for an action without a request. It is negative, as clients count theirs upward from 0.
    int freshToken(const Account& captain) const;

    // Begins a timed action without a request, for a buff that was given, for example.
    void run(Account& captain, int requestID, const std::string& id, double seconds);

    void drop(Account& captain, const std::string& id);              // removes an action that another one replaces
    void undo(Account& captain, const std::shared_ptr<Work>& work);  // cancels an action, and returns its price

    void announce(Account& captain);  // sends all actions under way to a client that has just signed in
    static bool runs(const Account& captain, int requestID);  // whether an action of that kind is under way

    // During a siege the repair of a base is interrupted, and other work on its buildings doesn't end before the siege
    // does.
    void besiege(Account& captain);
    void endSiege(Account& captain);

private:
    struct Kind {
        std::function<void(Account&, const TransactionVO&)> done, undone;
        std::function<bool(const Account&, const TransactionVO&)> canCancel;
    };
    std::shared_ptr<Work> begin(Account& captain, int requestID, int token, const std::string& id,
                                double seconds) const;
    std::shared_ptr<Work> begin(Account& captain, const TransactionRequest& request, const std::string& id,
                                double seconds = 0) const;
    void answer(Account& captain, TransactionVO& state, StarbaseTransactionStateEnum newState) const;
    void setTimer();
    void finishDue();
    void finish(Account& captain, const std::shared_ptr<Work>& work);
    std::shared_ptr<Work> findUnderWay(const Account& captain, const std::string& serverKey);
    void speedUp(Account& captain, StarbaseSpeedUpTransactionRequest& request);
    void cancel(Account& captain, StarbaseCancelTransactionRequest& request);

    Rules& _rules;
    World& _world;
    std::shared_ptr<Timer> _timer;
    std::map<int, Kind> _kinds;
};

// The timed action on that record, or null.
std::shared_ptr<Work> workOn(const Account& captain, const std::string& id);

// The duration of an action in seconds: 0 if the request pays for having it done at once.
double timeOf(const TransactionRequest& request, double seconds);
