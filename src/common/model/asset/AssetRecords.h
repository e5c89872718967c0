#pragma once
#include <unordered_map>

#include "model/Model.h"
#include "model/asset/AssetVO.h"
#include "model/prototype/PrototypeVO.h"

// The asset records (pictures, sounds, display names) by asset name. In the client, AssetModel also loads the files
// that they name.
class AssetRecords : public Model, public Reachable<AssetRecords> {
public:
    // Adds a record of one of the four asset tables. Records with the same name are merged into one AssetVO.
    void addGameAssetData(const IPrototype& record);
    void addUIAssetData(const IPrototype& record);
    void addAudioAssetData(const PrototypeVO& record);
    void addFilterAssetData(const IPrototype& record);
    void removeGameAssetData(const std::string& name);

    std::shared_ptr<AssetVO> getEntityData(const std::string& name) const;
    // Returns the record named by uiAsset(), or by asset() if that is empty.
    std::shared_ptr<AssetVO> getEntityData(const IPrototype& record) const {
        std::string name = record.uiAsset();
        return getEntityData(name.empty() ? record.asset() : name);
    }
    const std::vector<std::shared_ptr<const PrototypeVO>>& getAudioProtos() const { return _audioProtos; }

private:
    AssetVO& merged(const IPrototype& record);

    std::unordered_map<std::string, std::shared_ptr<AssetVO>> _records;
    std::vector<std::shared_ptr<const PrototypeVO>> _audioProtos;
};

// The name and pictures of a thing for screens. Empty if it has no asset record.
const AssetVO& assetOf(const IPrototype& record);
