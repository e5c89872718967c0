/*
 * Holds the lowercase texts that name the currencies. Compare them as text, since == on two const
 * char* compares addresses.
 */
#pragma once

struct CurrencyEnum {
    static constexpr const char* ALLOY = "alloy";
    static constexpr const char* CREDIT = "credit";
    static constexpr const char* ENERGY = "energy";
    static constexpr const char* SYNTHETIC = "synthetic";
    static constexpr const char* PREMIUM = "premium";
};
