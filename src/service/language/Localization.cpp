#include "service/language/Localization.h"

#include <algorithm>
#include <array>

#include "event/LoadEvent.h"
#include "model/asset/AssetModel.h"
#include "platform/LocalStore.h"
#include "service/ExternalInterfaceAPI.h"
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
    const std::string& translated = Localization::getString(value);
    if (!translated.empty()) return translated;
    const bool counts = token.starts_with("[[Number.") && value.find_first_not_of("0123456789") == value.npos;
    return counts ? StringUtil::commaFormatNumber(value) : value;
}

}  // namespace

bool Localization::loaded() {
    return texts->loaded;
}

const std::string& Localization::getString(const std::string& key) {
    static const std::string none;
    auto found = texts->byKey.find(key);
    return found == texts->byKey.end() ? none : found->second;
}

std::string Localization::translate(const std::string& words) {
    const std::string& known = getString(words);
    return known.empty() ? words : known;
}

std::string Localization::getStringWithTokens(const std::string& key, const Tokens& tokens) {
    return localizeStringWithTokens(getString(key), tokens);
}

// Replaces all tokens in one pass: text from a player that looks like a token stays as it is.
std::string Localization::localizeStringWithTokens(const std::string& text, const Tokens& tokens) {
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

void Localization::toggleLanguage(const std::string& tag) {
    constexpr std::array OFFERED = {"en", "fr", "es", "de", "it", "pl"};
    if (std::ranges::find(OFFERED, tag) != OFFERED.end()) LocalStore("QVNDATA").set("language", tag);
    ExternalInterfaceAPI::setLocalizationTag(tag);
    ExternalInterfaceAPI::reload();
}

void Localization::inject(Context& context) {
    _context = &context;
}

void Localization::load(const std::string& language) {
    ExternalInterfaceAPI::logConsole("Language Tag: " + language);
    std::string file = "data/localization/" + ExternalInterfaceAPI::getLocalizationFolder() + ".txt";
    ExternalInterfaceAPI::logConsole("Language Folder: " + file);
    auto& assets = _context->get<AssetModel>();
    assets.getFromCache(file, whileAlive(this, [this](const LoadedFile& loaded) { fill(loaded); }),
                        LoadPriority::IMMEDIATE);
}

void Localization::fill(const LoadedFile& file) {
    if (file.failed) return;  // loaded() stays false, so screens go on waiting for the texts
    for (const Value& entry : file.json["locStrings"].list()) {
        const std::string key = entry["phrase"].text(), words = entry["trans"].text();
        // otherwise the client's own words remain (OwnWords.h)
        if (!key.empty() && !words.empty()) texts->byKey[key] = words;
    }
    texts->loaded = true;
    _context->events.dispatch(Event(LoadEvent::LOCALIZATION_COMPLETE));
}
