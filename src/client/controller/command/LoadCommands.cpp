/*
 * Passes load requests on to the LoadService, and sorts what comes back by its type and content.
 * The checks run in a fixed order and the first three return on a match, so sprite sheets and game
 * data don't reach the file cache on the last line.
 */
#include "controller/command/LoadCommands.h"

#include "base/Context.h"
#include "event/LoadEvent.h"
#include "model/asset/AssetModel.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Library.h"
#include "service/loading/LoadService.h"
#include "service/loading/RequestLoadEvent.h"

void RequestLoadCommand::execute(RequestLoadEvent& event) {
    auto& service = context.get<LoadService>();
    if (!event.url.empty()) service.lazyLoad(event.url, event.priority, event.absoluteURL);
    if (!event.urls.empty()) service.loadBatch(event.batchType, event.urls, event.priority);
}

void LoadCompleteCommand::execute(LoadEvent& event) {
    ILoadItem& item = *event.loadItem;
    auto& assets = context.get<AssetModel>();
    const LoadedFile& file = item.asset;
    if (item.type == LoadingTypes::SPRITE_SHEET) {
        auto& items = static_cast<BatchLoadItem&>(item).items();
        // Items come in pairs, the picture first and then its XML. Of 5 items, the pairs 0-1 and
        // 2-3 are used and the single last one is skipped.
        for (std::size_t i = 0; i + 1 < items.size(); i += 2) {
            assets.removeFromCache(items[i]->url);
            assets.removeFromCache(items[i + 1]->url);
            assets.initSpriteSheet(items[i]->url, items[i]->asset.bitmap, items[i + 1]->asset.xml.get());
        }
        return;
    }
    if (file.json["format"].text() == "Not Loc") return;
    if (file.json["ShipPrototypes"] || file.json["EventPrototypes"])
        return context.get<PrototypeModel>().addPrototypeData(file.json);
    if (file.library) Library::add(file.library);
    assets.cache(item.url, file);
}
