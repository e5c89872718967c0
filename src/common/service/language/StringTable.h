#pragma once
#include <string>
#include <utility>
#include <vector>

class Value;

// All texts of the interface, by keys such as "CodeString.Shared.CancelBtn". Screens and controllers call these
// functions as those of Localization.
struct StringTable {
    using Tokens = std::vector<std::pair<std::string, std::string>>;  // {"[[Number.Level]]", "5"}

    static void fill(const Value& table);  // the content of a language's file
    static bool loaded();                  // LoadEvent::LOCALIZATION_COMPLETE is sent when it becomes true
    static const std::string& getString(const std::string& key);  // empty for an unknown key
    // for fixed English texts without a key; returned unchanged if there is no translation
    static std::string translate(const std::string& words);

    // A value that is itself a key is replaced by its text, except in tokens that hold what players write, such as
    // [[String.PlayerName]]. 4464 in a token [[Number.…]] is written 4,464.
    static std::string getStringWithTokens(const std::string& key, const Tokens& tokens);
    static std::string localizeStringWithTokens(const std::string& text, const Tokens& tokens);
};
