#include "service/language/StringTable.h"

#include <algorithm>
#include <unordered_map>

#include "base/PerClient.h"
#include "base/Value.h"
#include "service/language/OwnWords.h"
#include "util/StringUtil.h"

namespace {

struct Texts {
    std::unordered_map<std::string, std::string> byKey{std::begin(OWN_WORDS), std::end(OWN_WORDS)};
    bool loaded = false;
};
PerClient<Texts> texts;

// Tokens whose values players write. These are never looked up: "EN" is a text key, but also a name or a chat message.
constexpr std::string_view WRITTEN_BY_PLAYERS[] = {
    "[[String.AllianceName]]", "[[String.EnemyName]]",  "[[String.FleetName]]", "[[String.Message]]",
    "[[String.NameLink]]",     "[[String.PlayerName]]", "[[String.Subject]]",
};

// Returns the text that replaces a token: the translation if the value is a text key, a number with its digits in
// groups, otherwise the value itself.
std::string valueOf(const std::string& token, const std::string& value) {
    if (std::ranges::find(WRITTEN_BY_PLAYERS, token) != std::end(WRITTEN_BY_PLAYERS)) return value;
    const std::string& translated = StringTable::getString(value);
    if (!translated.empty()) return translated;
    const bool counts = token.starts_with("[[Number.") && value.find_first_not_of("0123456789") == value.npos;
    return counts ? StringUtil::commaFormatNumber(value) : value;
}

}  // namespace

void StringTable::fill(const Value& table) {
    for (const Value& entry : table["locStrings"].list()) {
        const std::string key = entry["phrase"].text(), words = entry["trans"].text();
        // otherwise the client's own words remain (OwnWords.h)
        if (!key.empty() && !words.empty()) texts->byKey[key] = words;
    }
    texts->loaded = true;
}

bool StringTable::loaded() {
    return texts->loaded;
}

const std::string& StringTable::getString(const std::string& key) {
    static const std::string none;
    auto found = texts->byKey.find(key);
    return found == texts->byKey.end() ? none : found->second;
}

std::string StringTable::translate(const std::string& words) {
    const std::string& known = getString(words);
    return known.empty() ? words : known;
}

std::string StringTable::getStringWithTokens(const std::string& key, const Tokens& tokens) {
    return localizeStringWithTokens(getString(key), tokens);
}

// Replaces all tokens in one pass: text from a player that looks like a token stays as it is.
std::string StringTable::localizeStringWithTokens(const std::string& text, const Tokens& tokens) {
    std::string result;
    std::size_t at = 0;
    while (at < text.size()) {
        auto starts = [&](auto& token) {
            return !token.first.empty() && text.compare(at, token.first.size(), token.first) == 0;
        };
        auto token = std::ranges::find_if(tokens, starts);
        if (token == tokens.end()) {
            result += text[at++];
            continue;
        }
        result += valueOf(token->first, token->second);
        at += token->first.size();
    }
    return result;
}
