#pragma once
#include <functional>
#include <map>
#include <unordered_map>

#include "model/Model.h"
#include "model/asset/AssetVO.h"
#include "model/asset/SpriteSheet.h"
#include "model/prototype/PrototypeVO.h"
#include "service/loading/LoadItem.h"

using FileCallback = std::function<void(const LoadedFile& file)>;
using ImageCallback = std::function<void(const std::shared_ptr<Bitmap>& image, const std::string& url)>;

// Everything that was loaded, by address, and what the game's things look and sound like, by name.
class AssetModel : public Model, public Reachable<AssetModel> {
public:
    // Records of the four asset tables: those that share a name describe one thing.
    void addGameAssetData(const IPrototype& record);
    void addUIAssetData(const IPrototype& record);
    void addAudioAssetData(const PrototypeVO& record);
    void addFilterAssetData(const IPrototype& record);
    void removeGameAssetData(const std::string& name);

    std::shared_ptr<AssetVO> getEntityData(const std::string& name) const;
    std::shared_ptr<AssetVO> getEntityData(const IPrototype& record) const {  // as screens show it
        std::string name = record.uiAsset();
        return getEntityData(name.empty() ? record.asset() : name);
    }

    // Asks for a file when it is not there yet; the callback comes at once, or when it has arrived. One that never
    // arrives comes as failed, a picture as a stand-in that is seen.
    const LoadedFile* getFromCache(const std::string& url, FileCallback callback = {}, int priority = LoadPriority::LOW,
                                   bool absoluteURL = false);
    void getImage(const std::string& url, ImageCallback callback, int priority = LoadPriority::LOW);
    void cache(const std::string& url, LoadedFile file);
    void removeFromCache(const std::string& url);

    // The frames of an asset: none without a record of that name, and not ready before its sheets have come.
    std::shared_ptr<SpritePack> getSpritePack(const std::string& name, bool load = true,
                                              int priority = LoadPriority::LOW);
    std::shared_ptr<SpriteSheet> getSpriteSheet(const std::string& url);
    void initSpriteSheet(const std::string& url, const std::shared_ptr<Bitmap>& image, const Xml* atlas);
    void removeSpritePack(const std::string& name) { _spritePacks.erase(name); }
    void removeAllSpritePacks() { _spritePacks.clear(); }
    using SpritePacks = std::map<std::string, std::shared_ptr<SpritePack>>;
    const SpritePacks& spritePacks() const { return _spritePacks; }

    const std::vector<std::shared_ptr<const PrototypeVO>>& getAudioProtos() const { return _audioProtos; }

private:
    struct Entry {
        bool loading = true;
        LoadedFile file;
        std::vector<FileCallback> waiting;
    };
    AssetVO& merged(const IPrototype& record);

    std::unordered_map<std::string, std::shared_ptr<AssetVO>> _records;
    std::vector<std::shared_ptr<const PrototypeVO>> _audioProtos;
    std::unordered_map<std::string, Entry> _cache;
    SpritePacks _spritePacks;
    std::unordered_map<std::string, std::weak_ptr<SpriteSheet>> _spriteSheets;  // alive while a pack holds them
};

// How screens show and call a thing; what nobody has described has no picture and no name.
const AssetVO& assetOf(const IPrototype& record);
