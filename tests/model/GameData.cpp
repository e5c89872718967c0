#include "tests/model/GameData.h"

#include "Application.h"
#include "controller/command/Bindings.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/StarbaseModel.h"
#include "pack/tables/GameTables.h"
#include "pack/texts/Texts.h"
#include "service/language/Localization.h"

GameData::GameData(const std::string& language) {
    static const Value tables = Value::parse(GameTables::game().file("data/StoragePrototypes.txt"));
    static std::map<std::string, Value> texts;
    if (!texts.contains(language)) texts[language] = Value::parse(textTable(allTexts(language)));
    application->LANGUAGE = language;
    bindAll(context);
    context.get<PrototypeModel>().addPrototypeData(tables);
    context.get<StarbaseModel>();
    LoadedFile file;
    file.json = texts[language];
    context.get<AssetModel>().cache("data/localization/001_en.txt", file);
    context.get<Localization>().load(language);
}
