/*
 * Maps the name of a currency to the member that stores it, so callers can change the amount in
 * place.
 */
#include "model/prototype/Resources.h"

#include "enum/CurrencyEnum.h"

double* Resources::of(std::string_view currency) {
    if (currency == CurrencyEnum::CREDIT) return &credits;
    if (currency == CurrencyEnum::ALLOY) return &alloy;
    if (currency == CurrencyEnum::ENERGY) return &energy;
    if (currency == CurrencyEnum::SYNTHETIC) return &synthetic;
    return nullptr;
}
