/*
 * Keeps the balance of the premium currency and signals its changes. Other currencies pass through
 * without effect.
 */
#include "model/player/PlayerWallet.h"

#include "enum/CurrencyEnum.h"

void PlayerWallet::deposit(unsigned amount, std::string_view currency) {
    if (currency != CurrencyEnum::PREMIUM) return;
    _prevPremium = amount;
    _premium += amount;
    onPremiumChange.dispatch(true);
}

bool PlayerWallet::withdraw(unsigned amount, std::string_view currency) {
    if (currency != CurrencyEnum::PREMIUM) return true;
    // Must precede the subtraction: the amounts are unsigned, so taking 80 from 50 would wrap
    // around to a huge balance. A refusal changes nothing and sends no signal.
    if (_premium < amount) return false;
    _prevPremium = amount;
    _premium -= amount;
    onPremiumChange.dispatch(false);
    return true;
}

void PlayerWallet::overridePremium(unsigned amount) {
    // Leaves the amount of the last deposit or withdrawal as it was.
    _premium = amount;
    onPremiumChange.dispatch(false);
}

unsigned PlayerWallet::getAmount(std::string_view currency) const {
    return currency == CurrencyEnum::PREMIUM ? _premium : 0;
}

unsigned PlayerWallet::getPrevAddedAmount(std::string_view currency) const {
    return currency == CurrencyEnum::PREMIUM ? _prevPremium : 0;
}
