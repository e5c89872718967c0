#pragma once
#include <functional>
#include <map>

#include "model/asset/AssetRecords.h"
#include "model/asset/SpriteSheet.h"
#include "service/loading/LoadItem.h"

using FileCallback = std::function<void(const LoadedFile& file)>;
using ImageCallback = std::function<void(const std::shared_ptr<Bitmap>& image, const std::string& url)>;

// Caches loaded files by URL, and holds the asset records.
class AssetModel : public AssetRecords, public Reachable<AssetModel> {
public:
    using Reachable<AssetModel>::instance;

    // Loads the file if it isn't cached. The callback is called at once, or when the file has been loaded. Returns null
    // while the file is loading. If loading fails, the file is marked as failed, and getImage() delivers a replacement
    // picture.
    const LoadedFile* getFromCache(const std::string& url, FileCallback callback = {},
                                   LoadPriority priority = LoadPriority::LOW, bool absoluteURL = false);
    void getImage(const std::string& url, ImageCallback callback, LoadPriority priority = LoadPriority::LOW);
    void cache(const std::string& url, LoadedFile file);
    void removeFromCache(const std::string& url);

    // Returns the frames of an asset: null if there is no record of that name. The pack isn't ready() before its sheets
    // are loaded.
    std::shared_ptr<SpritePack> getSpritePack(const std::string& name, bool load = true,
                                              LoadPriority priority = LoadPriority::LOW);
    std::shared_ptr<SpriteSheet> getSpriteSheet(const std::string& url);
    void initSpriteSheet(const std::string& url, const std::shared_ptr<Bitmap>& image, const Xml* atlas);
    void removeSpritePack(const std::string& name) { _spritePacks.erase(name); }
    void removeAllSpritePacks() { _spritePacks.clear(); }
    using SpritePacks = std::map<std::string, std::shared_ptr<SpritePack>>;
    const SpritePacks& spritePacks() const { return _spritePacks; }

private:
    struct Entry {
        bool loading = true;
        LoadedFile file;
        std::vector<FileCallback> waiting;
    };

    std::unordered_map<std::string, Entry> _cache;
    SpritePacks _spritePacks;
    // sheets by URL; each exists as long as a pack uses it
    std::unordered_map<std::string, std::weak_ptr<SpriteSheet>> _spriteSheets;
};
