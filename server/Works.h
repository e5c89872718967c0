#pragma once
#include "base/Signal.h"
#include "server/Desk.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/outgoing/StarbaseRequests.h"

class Timer;
class TransactionVO;

// The timed actions of all captains: built, researched, repaired, bought for a time. Each kind is known by the id of
// the request that begins it, and tells what happens at its end. Before every final answer the client learns what has
// changed: it never takes back by itself what it did ahead of the server.
class Works : public Object {
public:
    using Step = std::function<void(Account&, const TransactionVO&)>;
    struct Former {
        std::string name, fleet;
    };

    Works(Desk& desk, Rules& rules, World& world);

    Signal<Account&, const TransactionVO&> onDone;  // something is finished

    void kind(int requestID, Step done, Step undone = nullptr);
    void resume();  // after a restart

    // The answers to a request: at once, or by and by. `former` is what the work remembers of a ship.
    void accept(Account& captain, const TransactionRequest& request, const std::string& id, double seconds,
                const Stock& paid = {}, const Former& former = {});
    void refuse(Account& captain, const TransactionRequest& request, const std::string& id, const std::string& reason);
    void done(Account& captain, const TransactionRequest& request, const std::string& id = "");

    // A token of the server's own: clients count theirs upward from 0.
    int freshToken(const Account& captain) const;

    // What nobody asked for: a buff that was given.
    void run(Account& captain, int requestID, const std::string& id, double seconds);

    void drop(Account& captain, const std::string& id);  // another one has taken its place

    void announce(Account& captain);                          // what is under way, to a client that has just come
    static bool runs(const Account& captain, int requestID);  // anything of that kind

    // Nothing is mended under fire: the repair of a base waits until the siege is over, and so does the end of all
    // other work on it.
    void besiege(Account& captain);
    void endSiege(Account& captain);

private:
    struct Kind {
        Step done;
        Step undone;
    };
    std::shared_ptr<Work> begin(Account& captain, int requestID, int token, const std::string& id,
                                double seconds) const;
    std::shared_ptr<Work> begin(Account& captain, const TransactionRequest& request, const std::string& id,
                                double seconds = 0) const;
    void answer(Account& captain, TransactionVO& state, int newState) const;
    void setTimer();
    void finishDue();
    void finish(Account& captain, const std::shared_ptr<Work>& work);
    std::shared_ptr<Work> underWay(const Account& captain, const std::string& serverKey);
    void speedUp(Account& captain, StarbaseSpeedUpTransactionRequest& request);
    void cancel(Account& captain, StarbaseCancelTransactionRequest& request);

    Rules& _rules;
    World& _world;
    std::shared_ptr<Timer> _timer;
    std::map<int, Kind> _kinds;
};

std::shared_ptr<Work> workOn(const Account& captain, const std::string& id);  // or none

// How many seconds it takes in the way that the request pays for it.
double timeOf(const TransactionRequest& request, double seconds);
