#pragma once
#include <string_view>

struct FactionEnum {
    static constexpr const char* ALL = "ALL";
    static constexpr const char* VUR = "VUR";
    static constexpr const char* CASTOVAR = "Castovar";
    static constexpr const char* ZAVOVOVUDIV = "Zavovovudiv";
    static constexpr const char* ZIRIRAZA = "Ziriraza";

    // The faction itself if players can choose it; otherwise Ziriraza, whose art and story stand in.
    static const char* playable(std::string_view faction);
    // The three letters in the names of the faction's art; "NON" for an unknown faction.
    static const char* getFactionShort(std::string_view faction);
};
