#pragma once
#include "base/Signal.h"

class TransactionVO;

// Tells listeners of changes in the transaction model. For DATA_IMPORTED they get null, as many transactions may have
// changed.
class TransactionSignal {
public:
    enum Kind {
        ALL,
        DATA_IMPORTED,
        TRANSACTION,  // removed or updated
        TRANSACTION_REMOVED,
        TRANSACTION_UPDATED
    };

    void add(Kind kind, const Listener<TransactionVO*>& listener);
    void remove(const Listener<TransactionVO*>& listener);
    void dispatch(Kind kind, TransactionVO* transaction);

private:
    Signal<TransactionVO*> _imported;
    Signal<TransactionVO*> _removed;
    Signal<TransactionVO*> _updated;
};
