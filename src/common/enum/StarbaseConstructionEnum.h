/*
 * Holds the texts of construction categories, a grouping separate from StarbaseCategoryEnum
 * although both contain "Defense".
 */
#pragma once

// A building's "constructionCategory".
struct StarbaseConstructionEnum {
    static constexpr const char* BASE = "Base";
    static constexpr const char* DEFENSE = "Defense";
    static constexpr const char* PLATFORM = "Platform";
};
