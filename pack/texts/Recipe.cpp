/*
 * Registers one localization file per language.
 */
#include "pack/core/Pack.h"
#include "pack/texts/Texts.h"

void addTexts(Pack& pack) {
    pack.group("texts", "texts tables");
    // Capturing by reference works because the language is an entry of the global LANGUAGES.
    for (const Language& language : LANGUAGES)
        pack.file("data/localization/" + language.folder + ".txt", [&] { return textTable(allTexts(language.tag)); });
}
