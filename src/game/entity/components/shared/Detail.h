#pragma once
#include "model/asset/AssetVO.h"
#include "model/prototype/IPrototype.h"

// What an entity is.
class Detail : public Object {
public:
    std::string category;  // CategoryEnum
    std::shared_ptr<AssetVO> assetVO;
    PrototypePtr prototypeVO;      // its hull, building or weapon
    std::string ownerID;           // empty: nobody's
    int level = 0;                 // of a fleet; of a sector's base, that of its picture
    int baseLevel = 0;             // of a sector's base, as its name shows it
    int baseRatingTech = 0;        // likewise
    std::string waypointType;      // TypeEnum; empty for what no mission asks for
    int maxPlayersPerFaction = 0;  // that may join a battle here; 0 for any number

    void init(const std::string& category, std::shared_ptr<AssetVO> assetVO, PrototypePtr prototypeVO = nullptr,
              const std::string& ownerID = "") {
        this->category = category;
        this->assetVO = std::move(assetVO);
        this->prototypeVO = std::move(prototypeVO);
        this->ownerID = ownerID;
    }

    const std::string& type() const { return assetVO ? assetVO->type : NONE; }
    const std::string& spriteName() const { return assetVO ? assetVO->spriteName : NONE; }

    // In a sector. What a mission asks for there may look like them.
    bool isBase() const { return type().starts_with("StarbaseSector"); }
    bool isGate() const { return type().starts_with("Transgate"); }
    bool isWreck() const { return type().starts_with("Derelict"); }

private:
    static inline const std::string NONE;
};
