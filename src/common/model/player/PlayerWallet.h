#pragma once
#include <string_view>

#include "base/Signal.h"

// The signed-in player's palladium. Functions that are called with another currency do nothing and succeed.
class PlayerWallet {
public:
    void deposit(unsigned amount, std::string_view currency);
    bool withdraw(unsigned amount, std::string_view currency);  // false if there isn't enough
    void overridePremium(unsigned amount);                      // sets the amount that the server has sent

    unsigned premium() const { return _premium; }
    unsigned getAmount(std::string_view currency) const;
    unsigned getPrevAddedAmount(std::string_view currency) const;  // the amount of the last deposit or withdrawal

    Signal<bool> onPremiumChange;  // true after a deposit, false after other changes

private:
    unsigned _premium = 0;
    unsigned _prevPremium = 0;
};
