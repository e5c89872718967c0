/*
 * Matches faction names by their text and returns static constants, not the argument's own data,
 * so the results outlive the argument. Castovar, for example, becomes Ziriraza in playable but
 * keeps its own short form, "CAS".
 */
#include "enum/FactionEnum.h"

const char* FactionEnum::playable(std::string_view faction) {
    if (faction == VUR) return VUR;
    return faction == ZAVOVOVUDIV ? ZAVOVOVUDIV : ZIRIRAZA;
}

const char* FactionEnum::getFactionShort(std::string_view faction) {
    if (faction == VUR) return "VUR";
    if (faction == ZIRIRAZA) return "ROZ";
    if (faction == ZAVOVOVUDIV) return "SOV";
    if (faction == CASTOVAR) return "CAS";
    return "NON";
}
