#pragma once
#include "base/Context.h"
#include "service/language/StringTable.h"

struct LoadedFile;

// Loads the texts in the player's language.
class Localization : public Injectable, public StringTable {
public:
    // Stores the language, both here and through the page, and has the page restart the client.
    static void toggleLanguage(const std::string& tag);

    void inject(Context& context) override;
    void load(const std::string& language);

private:
    void fill(const LoadedFile& file);

    Context* _context = nullptr;
};
