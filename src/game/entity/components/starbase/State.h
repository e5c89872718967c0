#pragma once
#include <string>
#include <vector>

#include "base/Object.h"

class TransactionVO;

// What is being done at a building, the soonest end first.
class State : public Object {
public:
    std::vector<std::shared_ptr<TransactionVO>> transactions;

    const TransactionVO& transaction() const { return *transactions.front(); }
    double percentageDone() const;  // 0 to 1
    std::string remaining() const;  // "02h 10m"
    bool showConstruction() const;  // it is built, refitted or repaired, which is seen
};
