#pragma once
#include <string>
#include <vector>

#include "base/Object.h"

class TransactionVO;

// The transactions that are under way at a building, the one that ends first in front.
class State : public Object {
public:
    std::vector<std::shared_ptr<TransactionVO>> transactions;
    double percentageDone = 0;  // 0 to 1
    std::string remaining;      // "02h 10m"

    const TransactionVO& transaction() const { return *transactions.front(); }
    void readTime();
    bool showConstruction() const;  // whether the work is visible: building, upgrading, refitting, repairing
};
