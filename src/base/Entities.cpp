/*
 * Converts text to markup and back through one table of names. Writing takes the first row whose
 * character begins the remaining text, reading the row whose name matches, so &rdquo; is read as a
 * plain quote, which is written back as &quot;. When reading, withoutEntities() hands each
 * ampersand to readEntity(), and both advance the same position.
 */
#include "base/Entities.h"

#include <glib.h>

#include <algorithm>
#include <cstdlib>

#include "base/Letters.h"

namespace {

// The characters that have names in markup. If a character has several names, withEntities() uses the first.
struct Entity {
    std::string_view character;
    std::string_view written;
};
constexpr Entity ENTITIES[] = {
    {"&", "&amp;"},   {"<", "&lt;"},     {">", "&gt;"},     {"\"", "&quot;"},  {"'", "&apos;"},   {"\u00A0", "&nbsp;"},
    {"™", "&trade;"}, {"®", "&reg;"},    {"©", "&copy;"},   {"€", "&euro;"},   {"£", "&pound;"},  {"—", "&mdash;"},
    {"–", "&ndash;"}, {"…", "&hellip;"}, {"†", "&dagger;"}, {"·", "&middot;"}, {"µ", "&micro;"},  {"«", "&laquo;"},
    {"»", "&raquo;"}, {"•", "&bull;"},   {"°", "&deg;"},    {"\"", "&ldquo;"}, {"\"", "&rdquo;"}, {"'", "&rsquo;"},
};

}  // namespace

// Must move `at` by at least one character, or the loop in withoutEntities() would not end. An
// ampersand that starts no entity is copied alone, and reading resumes right behind it.
void readEntity(const std::string& markup, std::size_t& at, std::string& text) {
    constexpr std::size_t LONGEST = 12;
    std::string written = markup.substr(at, LONGEST);
    written.resize(written.find(';') + 1);  // empty without a semicolon
    // Ignores upper and lower case: labels may have been converted to capitals with their entities.
    auto found = std::ranges::find(ENTITIES, lowerCase(written), &Entity::written);
    if (found != std::end(ENTITIES)) {
        text += found->character;
    } else if (written.size() > 3 && written[1] == '#') {
        bool hex = written[2] == 'x' || written[2] == 'X';
        // Parsing stops at the semicolon: "&#8364;" and "&#x20AC;" both give 8364, the euro sign.
        // Zero, surrogates and codes beyond Unicode append nothing, but the entity is still
        // skipped.
        long code = std::strtol(written.c_str() + (hex ? 3 : 2), nullptr, hex ? 16 : 10);
        char character[6];
        if (code > 0 && g_unichar_validate(gunichar(code)))
            text.append(character, g_unichar_to_utf8(gunichar(code), character));
    } else {
        text += markup[at++];
        return;
    }
    at += written.size();
}

std::string withEntities(std::string_view text) {
    std::string markup;
    while (!text.empty()) {
        auto begins = [&](const Entity& entity) { return text.starts_with(entity.character); };
        auto entity = std::ranges::find_if(ENTITIES, begins);
        const bool found = entity != std::end(ENTITIES);
        // An unlisted UTF-8 character is copied byte by byte. Its later bytes can't match a row,
        // as no character in the table starts with a continuation byte.
        markup += found ? entity->written : text.substr(0, 1);
        text.remove_prefix(found ? entity->character.size() : 1);
    }
    return markup;
}

// Decodes in a single pass, so the result isn't decoded again: "&amp;lt;" becomes "&lt;", not "<".
std::string withoutEntities(const std::string& markup) {
    std::string text;
    for (std::size_t at = 0; at < markup.size();) {
        if (markup[at] == '&')
            readEntity(markup, at, text);
        else
            text += markup[at++];
    }
    return text;
}
