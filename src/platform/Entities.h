#pragma once
#include <string_view>

// The characters that markup names. The ampersand is the first: whatever is written in its place later begins with one.
// Of two names for one character the first is written.
struct Entity {
    std::string_view character;
    std::string_view written;
};
inline constexpr Entity ENTITIES[] = {
    {"&", "&amp;"},   {"<", "&lt;"},     {">", "&gt;"},     {"\"", "&quot;"},  {"'", "&apos;"},   {"\u00A0", "&nbsp;"},
    {"™", "&trade;"}, {"®", "&reg;"},    {"©", "&copy;"},   {"€", "&euro;"},   {"£", "&pound;"},  {"—", "&mdash;"},
    {"–", "&ndash;"}, {"…", "&hellip;"}, {"†", "&dagger;"}, {"·", "&middot;"}, {"µ", "&micro;"},  {"«", "&laquo;"},
    {"»", "&raquo;"}, {"•", "&bull;"},   {"°", "&deg;"},    {"\"", "&ldquo;"}, {"\"", "&rdquo;"}, {"'", "&rsquo;"},
};
