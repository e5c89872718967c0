/*
 * Holds the texts of building categories. "Defense" is also a construction category and a slot
 * type, so the text alone doesn't tell which is meant.
 */
#pragma once

// A building's "category".
struct StarbaseCategoryEnum {
    static constexpr const char* DEFENSE = "Defense";
    static constexpr const char* FLEETS = "Fleets";
    static constexpr const char* INFRASTRUCTURE = "Infrastructure";
    static constexpr const char* RESEARCH = "Research";
    static constexpr const char* STARBASE_STRUCTURE = "StarbaseStructure";
};
