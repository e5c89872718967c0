/*
 * Holds the two text keys that tell daily from story missions.
 */
#pragma once

struct MissionEnum {
    static constexpr const char* DAILY = "Faction_Sortie";
    static constexpr const char* STORY = "Faction_Story";
};
