/*
 * Gives the battle log's filters their text keys, so that code can share one spelling of each.
 */
#pragma once

struct BattleLogFilterEnum {
    static constexpr const char* SELFALL = "SelfAll";
    static constexpr const char* SELFPVP = "SelfPvP";
    static constexpr const char* SELFPVE = "SelfPvE";
    static constexpr const char* BASEPVP = "BasePvP";
    static constexpr const char* FLEETPVP = "FleetPvP";
    static constexpr const char* BESTPVE = "BestPvE";
};
