#pragma once
#include "model/asset/AssetVO.h"
#include "model/prototype/IPrototype.h"

// Identifies an entity: its kind, its asset and game data, and its owner.
class Detail : public Object {
public:
    std::string category;  // CategoryEnum
    std::shared_ptr<AssetVO> assetVO;
    PrototypePtr prototypeVO;      // its hull, building or weapon
    std::string ownerID;           // empty if it belongs to nobody
    int level = 0;                 // of a fleet; for bases in a sector, 1 to 5 for the size of their picture
    int baseLevel = 0;             // for bases in a sector: the base's own level, not its owner's
    int baseRatingTech = 0;        // for bases in a sector: decides which fleets may attack; 0: baseLevel does
    std::string waypointType;      // kind of a mission's objective ("scan"); empty for other entities
    int maxPlayersPerFaction = 0;  // how many of each faction may join a battle here; 0 for any number

    void init(const std::string& category, std::shared_ptr<AssetVO> assetVO, PrototypePtr prototypeVO = nullptr,
              const std::string& ownerID = "") {
        this->category = category;
        this->assetVO = std::move(assetVO);
        this->prototypeVO = std::move(prototypeVO);
        this->ownerID = ownerID;
    }

    const std::string& type() const { return assetVO ? assetVO->type : NONE; }
    const std::string& spriteName() const { return assetVO ? assetVO->spriteName : NONE; }

    // For entities of a sector. These functions look at the asset only, so they also return true for a mission's
    // objective that looks like a base, gate or wreck.
    bool isBase() const { return type().starts_with("StarbaseSector"); }
    bool isGate() const { return type().starts_with("Transgate"); }
    bool isWreck() const { return type().starts_with("Derelict"); }

private:
    static inline const std::string NONE;
};
