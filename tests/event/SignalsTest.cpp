/*
 * Registers one listener under a kind, dispatches another kind and counts the calls, then removes
 * the listener and dispatches ALL to prove that none of its registrations is left.
 */
#include <doctest/doctest.h>

#include "event/signal/TransactionSignal.h"

namespace {

struct Ear : Object {
    int calls = 0;
    void hear() { ++calls; }
};

}  // namespace

TEST_CASE("transaction signal: each kind of notice reaches only the listeners of that kind") {
    using S = TransactionSignal;
    // A listener added for ALL is called three times by a single dispatch of ALL, not once.
    struct {
        S::Kind asked, sent;
        int calls;
    } cases[] = {{S::TRANSACTION, S::TRANSACTION_REMOVED, 1}, {S::TRANSACTION, S::TRANSACTION_UPDATED, 1},
                 {S::TRANSACTION, S::DATA_IMPORTED, 0},       {S::ALL, S::ALL, 3},
                 {S::DATA_IMPORTED, S::TRANSACTION, 0},       {S::Kind(7), S::ALL, 0}};
    for (auto& c : cases) {
        TransactionSignal signal;
        auto ear = make<Ear>();
        signal.add(c.asked, on<&Ear::hear>(ear.get()));
        signal.dispatch(c.sent, nullptr);
        CHECK(ear->calls == c.calls);
        signal.remove(on<&Ear::hear>(ear.get()));
        signal.dispatch(S::ALL, nullptr);
        CHECK(ear->calls == c.calls);
    }
}
