#include "platform/Letters.h"

#include <glib.h>

#include "platform/Markup.h"

std::string upperCase(const std::string& text) {
    std::string clean = cleanText(text);
    char* upper = g_utf8_strup(clean.data(), gssize(clean.size()));
    std::string result = upper;
    g_free(upper);
    return result;
}
