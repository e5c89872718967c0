#pragma once
#include <unordered_map>

#include "model/Model.h"
#include "model/asset/AssetVO.h"
#include "model/prototype/PrototypeVO.h"

// What the game's things look and sound like, by name.
class AssetModel : public Model {
public:
    static AssetModel& instance();

    void init() override;

    // Records of the four asset tables: those that share a name describe one thing.
    void addGameAssetData(const IPrototype& record);
    void addUIAssetData(const IPrototype& record);
    void addAudioAssetData(const PrototypeVO& record);
    void addFilterAssetData(const IPrototype& record);
    void removeGameAssetData(const std::string& name);

    std::shared_ptr<AssetVO> getEntityData(const std::string& name) const;
    const std::vector<std::shared_ptr<const PrototypeVO>>& getAudioProtos() const { return _audioProtos; }

private:
    AssetVO& merged(const IPrototype& record);

    std::unordered_map<std::string, std::shared_ptr<AssetVO>> _records;
    std::vector<std::shared_ptr<const PrototypeVO>> _audioProtos;
};
