#pragma once

// Three races for each faction, in the order of the selection screen.
struct RaceEnum {
    static constexpr const char* VURTERRAN = "Terran";
    static constexpr const char* VUROBERAN = "Oberan";
    static constexpr const char* VURTHANERIAN = "Thanerian";
    static constexpr const char* SOVMALUS = "Malus";
    static constexpr const char* SOVVEIL = "Veil";
    static constexpr const char* SOVSOTOTH = "Sototh";
    static constexpr const char* ROZARESMAGNA = "Ares Magna";
    static constexpr const char* ROZLACERTA = "Lacerta";
    static constexpr const char* ROZREGULA = "Regula";
};
