#pragma once
#include "base/Signal.h"
#include "server/Desk.h"
#include "server/Rules.h"
#include "server/World.h"
#include "service/server/outgoing/StarbaseRequests.h"

class TransactionVO;

// The timed actions of all captains: built, researched, repaired, bought for a time. Each kind is known by the id of
// the request that begins it, and tells what happens at its end. Before every final answer the client learns what has
// changed: it never takes back by itself what it did ahead of the server.
class Works : public Object {
public:
    using Step = std::function<void(Captain&, const TransactionVO&)>;

    Works(Desk& desk, Rules& rules, World& world);

    Signal<Captain&> onDone;  // something is finished

    void kind(int requestID, Step done, Step undone = nullptr);
    void resume();  // after a restart

    // The answers to a request: at once, or by and by.
    void accept(Captain& captain, const TransactionRequest& request, const std::string& id, double seconds,
                const Stock& paid = {});
    void refuse(Captain& captain, const TransactionRequest& request, const std::string& id, const std::string& reason);
    void done(Captain& captain, const TransactionRequest& request, const std::string& id = "");

    // What nobody asked for: a buff that was given.
    void run(Captain& captain, int requestID, const std::string& id, double seconds);

    void announce(Captain& captain);  // what is under way, to a client that has just come
    bool busy(const Captain& captain, const std::string& id) const;

private:
    struct Kind {
        Step done;
        Step undone;
    };
    std::shared_ptr<Work> begin(Captain& captain, int requestID, int token, const std::string& id) const;
    std::shared_ptr<Work> begin(Captain& captain, const TransactionRequest& request, const std::string& id) const;
    void answer(Captain& captain, TransactionVO& state, int newState) const;
    void wait(const TransactionVO& state);
    void finishDue();
    void finish(Captain& captain, const std::shared_ptr<Work>& work);
    void speedUp(Captain& captain, StarbaseSpeedUpTransactionRequest& request);
    void cancel(Captain& captain, StarbaseCancelTransactionRequest& request);

    Rules& _rules;
    World& _world;
    std::map<int, Kind> _kinds;
};

// How many seconds it takes in the way that the request pays for it.
double timeOf(const TransactionRequest& request, double seconds);
