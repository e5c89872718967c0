#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Context.h"

struct LoadedFile;

// All texts of the interface, by keys such as "CodeString.Shared.CancelBtn".
class Localization : public Injectable {
public:
    using Tokens = std::vector<std::pair<std::string, std::string>>;  // {"[[Number.Level]]", "5"}

    static bool loaded();  // LoadEvent::LOCALIZATION_COMPLETE is sent when it becomes true
    static const std::string& getString(const std::string& key);  // empty for an unknown key
    // for fixed English texts without a key; returned unchanged if there is no translation
    static std::string translate(const std::string& words);

    // A value that is itself a key is replaced by its text, except in tokens that hold what players write, such as
    // [[String.PlayerName]]. 4464 in a token [[Number.…]] is written 4,464.
    static std::string getStringWithTokens(const std::string& key, const Tokens& tokens);
    static std::string localizeStringWithTokens(const std::string& text, const Tokens& tokens);

    // Stores the language, both here and through the page, and has the page restart the client.
    static void toggleLanguage(const std::string& tag);

    void inject(Context& context) override;
    void load(const std::string& language);

private:
    void fill(const LoadedFile& file);

    Context* _context = nullptr;
};
