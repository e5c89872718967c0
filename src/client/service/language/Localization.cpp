/*
 * Loads the table of localized texts and switches the language. A switch doesn't swap the texts in
 * place: it saves the choice and reloads the client, which then loads its table anew. inject()
 * must come before load(), which needs the context.
 */
#include "service/language/Localization.h"

#include <algorithm>
#include <array>

#include "event/LoadEvent.h"
#include "model/asset/AssetModel.h"
#include "platform/LocalStore.h"
#include "service/ExternalInterfaceAPI.h"

void Localization::toggleLanguage(const std::string& tag) {
    constexpr std::array OFFERED = {"en", "fr", "es", "de", "it", "pl"};
    // Only an offered language is stored locally, but the page is told of any tag.
    if (std::ranges::find(OFFERED, tag) != OFFERED.end()) LocalStore("QVNDATA").set("language", tag);
    ExternalInterfaceAPI::setLocalizationTag(tag);
    ExternalInterfaceAPI::reload();
}

void Localization::inject(Context& context) {
    _context = &context;
}

void Localization::load(const std::string& language) {
    ExternalInterfaceAPI::logConsole("Language Tag: " + language);
    // The page's folder selects the file; the language argument is only logged.
    std::string file = "data/localization/" + ExternalInterfaceAPI::getLocalizationFolder() + ".txt";
    ExternalInterfaceAPI::logConsole("Language Folder: " + file);
    auto& assets = _context->get<AssetModel>();
    assets.getFromCache(file, whileAlive(this, [this](const LoadedFile& loaded) { fill(loaded); }),
                        LoadPriority::IMMEDIATE);
}

void Localization::fill(const LoadedFile& file) {
    if (file.failed) return;  // loaded() stays false, so screens go on waiting for the texts
    // The table is filled before the event, so listeners can read the new texts at once.
    StringTable::fill(file.json);
    _context->events.dispatch(Event(LoadEvent::LOCALIZATION_COMPLETE));
}
