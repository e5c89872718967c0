#pragma once
#include <string>
#include <vector>

#include "base/Object.h"

class TransactionVO;

// What is being done at a building, the soonest end first.
class State : public Object {
public:
    std::vector<std::shared_ptr<TransactionVO>> transactions;
    double percentageDone = 0;  // 0 to 1
    std::string remaining;      // "02h 10m"

    const TransactionVO& transaction() const { return *transactions.front(); }
    void readTime();
    bool showConstruction() const;  // it is built, refitted or repaired, which is seen
};
