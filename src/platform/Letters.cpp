/*
 * Changes case, cuts and counts UTF-8 text by whole characters, with GLib doing the case and the
 * counting.
 */
#include "platform/Letters.h"

#include <glib.h>

#include "platform/Markup.h"

namespace {

std::string changed(const std::string& text, gchar* change(const gchar*, gssize)) {
    // GLib's case functions need valid UTF-8.
    std::string clean = cleanText(text);
    char* letters = change(clean.data(), gssize(clean.size()));
    std::string result = letters;
    g_free(letters);
    return result;
}

}  // namespace

std::string upperCase(const std::string& text) {
    return changed(text, g_utf8_strup);
}

std::string lowerCase(const std::string& text) {
    return changed(text, g_utf8_strdown);
}

std::string shortened(std::string text, std::size_t bytes) {
    // Also keeps text[bytes] below within the text. "Größe" cut to 3 bytes would split the "ö", so
    // it steps back to 2 and gives "Gr".
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (text[bytes] & 0xC0) == 0x80) --bytes;
    text.resize(bytes);
    return text;
}

int characters(std::string_view text) {
    return int(g_utf8_strlen(text.data(), gssize(text.size())));
}
