#pragma once
#include "base/Signal.h"

class TransactionVO;

// Tells listeners of changes in the transaction model. For DATA_IMPORTED they get null, as many transactions may have
// changed.
class TransactionSignal {
public:
    static constexpr int ALL = 0;
    static constexpr int DATA_IMPORTED = 1;
    static constexpr int TRANSACTION = 2;  // removed or updated
    static constexpr int TRANSACTION_REMOVED = 3;
    static constexpr int TRANSACTION_UPDATED = 4;

    void add(int kind, const Listener<TransactionVO*>& listener);
    void remove(const Listener<TransactionVO*>& listener);
    void dispatch(int kind, TransactionVO* transaction);

private:
    Signal<TransactionVO*> _imported;
    Signal<TransactionVO*> _removed;
    Signal<TransactionVO*> _updated;
};
