/*
 * Loads files on demand and shares them. getFromCache() enters a URL as loading and requests it,
 * and cache() later stores the file and serves the callbacks that waited. Sprite packs are kept by
 * name, while their sheets are held weakly, so a sheet lives as long as something uses it.
 * initSpriteSheet() fills a sheet with its picture and atlas.
 */
#include "model/asset/AssetModel.h"

#include <utility>

#include "base/Error.h"
#include "platform/Bitmap.h"
#include "service/loading/RequestLoadEvent.h"

namespace {

// A conspicuous picture that replaces missing ones.
std::shared_ptr<Bitmap> standIn() {
    constexpr int SIZE = 32;
    // Held weakly: users share one picture, and it is drawn again if it is needed after the last
    // of them has let go.
    static std::weak_ptr<Bitmap> shown;
    if (auto picture = shown.lock()) return picture;
    auto picture = make<Bitmap>(SIZE, SIZE, 0x3A1020, 1);
    shown = picture;
    for (int i = 0; i < SIZE; ++i) {
        picture->setPixel(i, i, 0xFF4080);
        picture->setPixel(i, SIZE - 1 - i, 0xFF4080);
    }
    return picture;
}

}  // namespace

const LoadedFile* AssetModel::getFromCache(const std::string& url, FileCallback callback, LoadPriority priority,
                                           bool absoluteURL) {
    auto [found, missing] = _cache.try_emplace(url);
    Entry& entry = found->second;
    if (!entry.loading) {
        if (!callback) return &entry.file;
        LoadedFile file = entry.file;  // a copy: the callback may remove the entry from the cache
        callback(file);
        // Looked up again, because the entry may have been erased during the callback and the old
        // reference would then be invalid.
        found = _cache.find(url);
        return found == _cache.end() ? nullptr : &found->second.file;
    }
    // Queued before the request goes out, so that the callback isn't missed even if the file
    // arrives during the dispatch. Only the first request for a URL sends the event; later ones
    // just wait.
    if (callback) entry.waiting.push_back(std::move(callback));
    if (missing) _events->dispatch(RequestLoadEvent(url, priority, absoluteURL));
    return nullptr;
}

// Also delivers the replacement picture if the file isn't a picture.
void AssetModel::getImage(const std::string& url, ImageCallback callback, LoadPriority priority) {
    auto take = [url, callback = std::move(callback)](const LoadedFile& file) {
        callback(file.bitmap ? file.bitmap : standIn(), url);
    };
    getFromCache(url, take, priority);
}

void AssetModel::cache(const std::string& url, LoadedFile file) {
    auto [found, added] = _cache.try_emplace(url);
    Entry& entry = found->second;
    // A file that has already been delivered isn't replaced by a second delivery.
    if (!entry.loading) return;
    entry.loading = false;
    entry.file = file;
    // The list is taken out of the entry first, and the callbacks get the local file, because one
    // of them may be the removal queued by removeFromCache(), which erases the entry.
    for (auto& callback : std::exchange(entry.waiting, {})) guarded([&] { callback(file); });
}

void AssetModel::removeFromCache(const std::string& url) {
    auto found = _cache.find(url);
    if (found == _cache.end()) return;
    if (found->second.loading)  // remove it as soon as it has been loaded
        found->second.waiting.push_back([this, url](const LoadedFile&) { removeFromCache(url); });
    else
        _cache.erase(found);
}

std::shared_ptr<SpritePack> AssetModel::getSpritePack(const std::string& name, bool load, LoadPriority priority) {
    // A known pack is returned as it is, whatever `load` says.
    if (auto known = _spritePacks.find(name); known != _spritePacks.end()) return known->second;
    auto asset = getEntityData(name);
    if (!asset) return nullptr;
    auto pack = make<SpritePack>(name, asset->usedBy);
    _spritePacks[name] = pack;
    std::vector<std::string> urls;
    for (std::size_t i = 0; i < asset->sprites.size(); ++i) {
        auto sheet = getSpriteSheet(asset->sprites[i]);
        // A sheet can belong to several packs, and one that has begun to load isn't requested
        // again. The list holds picture and atlas in turn, so sprites and spriteXML must match by
        // index.
        if (!sheet->begunLoad && load) {
            urls.push_back(asset->sprites[i]);
            urls.push_back(asset->spriteXML[i]);
        }
        sheet->begunLoad = true;
        pack->addSpriteSheet(std::move(sheet));
    }
    if (urls.empty()) return pack;
    RequestLoadEvent request("", priority);
    request.batchLoad(LoadingTypes::SPRITE_SHEET, std::move(urls));
    _events->dispatch(request);
    return pack;
}

std::shared_ptr<SpriteSheet> AssetModel::getSpriteSheet(const std::string& url) {
    auto& known = _spriteSheets[url];
    auto sheet = known.lock();
    // A failed sheet is replaced by a fresh one, which lets a later pack try the load again.
    if (!sheet || sheet->failed()) known = sheet = make<SpriteSheet>(url);
    return sheet;
}

void AssetModel::initSpriteSheet(const std::string& url, const std::shared_ptr<Bitmap>& image, const Xml* atlas) {
    auto known = _spriteSheets.find(url);
    if (known == _spriteSheets.end()) return;
    // If nobody holds the sheet any more, the loaded data is dropped.
    if (auto sheet = known->second.lock()) sheet->init(image, atlas);
}
