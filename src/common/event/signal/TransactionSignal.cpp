/*
 * Spreads each kind over three signals: imports, removals and updates. The same three tests decide
 * where add() puts a listener and which signals dispatch() fires, so the two always agree.
 */
#include "event/signal/TransactionSignal.h"

namespace {

bool importSelected(TransactionSignal::Kind kind) {
    return kind == TransactionSignal::ALL || kind == TransactionSignal::DATA_IMPORTED;
}

bool removalSelected(TransactionSignal::Kind kind) {
    return kind == TransactionSignal::ALL || kind == TransactionSignal::TRANSACTION ||
           kind == TransactionSignal::TRANSACTION_REMOVED;
}

bool updateSelected(TransactionSignal::Kind kind) {
    return kind == TransactionSignal::ALL || kind == TransactionSignal::TRANSACTION ||
           kind == TransactionSignal::TRANSACTION_UPDATED;
}

}  // namespace

void TransactionSignal::add(Kind kind, const Listener<TransactionVO*>& listener) {
    if (importSelected(kind)) _imported.add(listener);
    if (removalSelected(kind)) _removed.add(listener);
    if (updateSelected(kind)) _updated.add(listener);
}

// Needs no kind, as it asks all three signals to drop the listener.
void TransactionSignal::remove(const Listener<TransactionVO*>& listener) {
    _imported.remove(listener);
    _removed.remove(listener);
    _updated.remove(listener);
}

// Normally pass a specific kind: TRANSACTION fires two signals, so a listener added for ALL or
// TRANSACTION is called twice.
void TransactionSignal::dispatch(Kind kind, TransactionVO* transaction) {
    if (importSelected(kind)) _imported.dispatch(transaction);
    if (removalSelected(kind)) _removed.dispatch(transaction);
    if (updateSelected(kind)) _updated.dispatch(transaction);
}
