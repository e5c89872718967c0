#pragma once
#include <string>
#include <string_view>

// The names of characters in markup, such as "&amp;". withEntities() escapes a text so that markup shows it unchanged.
// withoutEntities() does the reverse.
std::string withEntities(std::string_view text);
std::string withoutEntities(const std::string& markup);

// Appends the character that the entity at `at` stands for, and moves `at` behind it. An unknown entity stays as it is.
void readEntity(const std::string& markup, std::size_t& at, std::string& text);
