/*
 * Names label styles as C strings; compare them by content, through std::string or
 * std::string_view, since == between two const char pointers compares only addresses.
 */
#pragma once

// Label styles.
struct LabelEnum {
    static constexpr const char* H1 = "H1";
    static constexpr const char* H2 = "H2";
    static constexpr const char* H3 = "H3";
    static constexpr const char* H4 = "H4";
    static constexpr const char* H5 = "H5";
    static constexpr const char* SUBTITLE = "Subtitle";
    static constexpr const char* TITLE = "Title";
    static constexpr const char* DEFAULT = "Default";
    static constexpr const char* DEFAULT_OPEN_SANS = "DefaultOpenSans";
    static constexpr const char* DESCRIPTION = "Description";
};
