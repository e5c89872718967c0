#pragma once
#include <string_view>

struct FactionEnum {
    static constexpr const char* ALL = "ALL";
    static constexpr const char* VUR = "VUR";
    static constexpr const char* CASTOVAR = "Castovar";
    static constexpr const char* ZAVOVOVUDIV = "Zavovovudiv";
    static constexpr const char* ZIRIRAZA = "Ziriraza";

    // The three letters by which art is named: "NON" for what is no faction.
    static const char* getFactionShort(std::string_view faction);
};
