#pragma once
#include <string_view>

#include "base/Signal.h"

// The premium currency of the signed-in player. Operations on any other currency do nothing, and succeed.
class PlayerWallet {
public:
    void deposit(unsigned amount, std::string_view currency);
    bool withdraw(unsigned amount, std::string_view currency);  // false: there is not enough
    void overridePremium(unsigned amount);                      // as the server has it

    unsigned premium() const { return _premium; }
    unsigned getAmount(std::string_view currency) const;
    unsigned getPrevAddedAmount(std::string_view currency) const;  // of the last deposit or withdrawal

    Signal<bool> onPremiumChange;  // true: something was added

private:
    unsigned _premium = 0;
    unsigned _prevPremium = 0;
};
