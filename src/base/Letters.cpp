/*
 * Cleans, converts, cuts and filters UTF-8 texts with GLib. cleanText() comes first wherever a
 * text is converted or filtered, because GLib's functions that walk through a text expect valid
 * UTF-8.
 */
#include "base/Letters.h"

#include <glib.h>

namespace {

// `change` returns a new string that belongs to the caller, so it is copied and then freed with
// g_free().
std::string changed(const std::string& text, gchar* change(const gchar*, gssize)) {
    std::string clean = cleanText(text);
    char* letters = change(clean.data(), gssize(clean.size()));
    std::string result = letters;
    g_free(letters);
    return result;
}

// Does a set such as "A-Za-z0-9'_\\- " hold the character? After a "^" it names those that are excluded.
bool allows(const std::string& set, gunichar character) {
    if (set.empty()) return true;
    bool included = true;
    // A set that begins with "^" accepts everything that it doesn't name.
    bool found = set[0] == '^';
    gunichar last = 0;
    bool range = false;
    for (const char* at = set.c_str(); *at; at = g_utf8_next_char(at)) {
        gunichar next = g_utf8_get_char(at);
        if (next == '^') {
            included = !included;
            continue;
        }
        if (next == '-' && last && !range && at[1]) {  // a "-" at the end stands for itself
            range = true;
            continue;
        }
        // After a backslash the next character stands for itself, even "^" or "-".
        if (next == '\\' && at[1]) next = g_utf8_get_char(++at);
        if (range ? character >= last && character <= next : character == next) found = included;
        last = next;
        range = false;
    }
    return found;
}

}  // namespace

std::string upperCase(const std::string& text) {
    return changed(text, g_utf8_strup);
}

std::string lowerCase(const std::string& text) {
    return changed(text, g_utf8_strdown);
}

std::string shortened(std::string text, std::size_t bytes) {
    // Bytes of the form 10xxxxxx continue a character, so the cut moves back to where one begins:
    // "Größe" cut to 3 bytes gives "Gr", as the third byte is only half of the "ö".
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (text[bytes] & 0xC0) == 0x80) --bytes;
    text.resize(bytes);
    return text;
}

int characters(std::string_view text) {
    return int(g_utf8_strlen(text.data(), gssize(text.size())));
}

std::string typeable(const std::string& text, int most, const std::string& allowed, bool multiline) {
    std::string taken;
    const std::string clean = cleanText(text);
    for (const char* at = clean.c_str(); *at && most > 0; at = g_utf8_next_char(at)) {
        const gunichar character = g_utf8_get_char(at);
        // A line feed depends on `multiline` alone, not on the set. Characters that are left out
        // don't count towards `most`.
        if (character == '\n' ? !multiline : g_unichar_iscntrl(character) || !allows(allowed, character)) continue;
        taken.append(at, std::size_t(g_utf8_next_char(at) - at));
        --most;
    }
    return taken;
}

std::string cleanText(std::string text) {
    if (!g_utf8_validate(text.data(), gssize(text.size()), nullptr)) {
        char* valid = g_utf8_make_valid(text.data(), gssize(text.size()));
        text = valid;
        g_free(valid);
    }
    if (text.find('\r') == std::string::npos) return text;
    std::string clean;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A "\r" before "\n" is dropped and any other becomes "\n": "a\r\nb\rc" gives "a\nb\nc".
        if (text[i] != '\r')
            clean += text[i];
        else if (i + 1 == text.size() || text[i + 1] != '\n')
            clean += '\n';
    }
    return clean;
}
