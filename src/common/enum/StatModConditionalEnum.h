/*
 * Holds comparison operators as text. Match the whole text: ">" is also the start of ">=", and "<"
 * of "<=".
 */
#pragma once

// How a stat modifier's condition compares.
struct StatModConditionalEnum {
    static constexpr const char* Unknown = "";
    static constexpr const char* eq = "==";
    static constexpr const char* ne = "!=";
    static constexpr const char* gt = ">";
    static constexpr const char* lt = "<";
    static constexpr const char* ge = ">=";
    static constexpr const char* le = "<=";
};
