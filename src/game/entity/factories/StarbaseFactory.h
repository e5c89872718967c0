#pragma once
#include "game/entity/factories/BaseFactory.h"

class BattleModel;
class BuildingVO;
class PlayerModel;
struct BattleEntityData;
struct Point;

// Puts a starbase together: what stands on it, what it stands on, and the walls round it. Buildings of the player's own
// base show the model's records, those of a battle have records of their own.
class StarbaseFactory : public BaseFactory {
public:
    static constexpr double BUILDING_DAMAGED_HEALTH = 0.6;

    void inject(Context& context) override;

    EntityPtr createBuilding(const std::string& id, const std::shared_ptr<BuildingVO>& building);
    EntityPtr createBaseItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform);
    EntityPtr createBattleBuilding(const BattleEntityData& data);
    EntityPtr createBattleBaseItem(const BattleEntityData& data);

    // The hub, with the parts that its owner's level has brought. What is there stays; a new part may fade in.
    void createStarbasePlatform(const std::string& playerID, bool fadeIn = false);

    // Between the feet of two pylons. One that is there already takes its new length.
    EntityPtr createForcefield(const std::string& id, const BuildingVO& one, const BuildingVO& other,
                               std::uint32_t color);
    EntityPtr createBoundingLine(Point from, Point to);
    EntityPtr createGridSquare(Point place);  // for the console's "showGrid"

    void updateStarbaseBuilding(Entity& entity);  // its record has changed
    void destroyStarbaseItem(Entity& entity);
    void setBaseFaction(const std::string& faction) { _baseFaction = faction; }  // of the base that is fought for

private:
    EntityPtr create(const std::string& id, const std::shared_ptr<BuildingVO>& building, const std::string& faction,
                     const std::string& ownerID);
    EntityPtr createItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform);
    void addPylon(Entity& entity, const std::shared_ptr<BuildingVO>& building, const std::string& faction);
    void chooseSheets(AssetVO& asset, const std::string& faction) const;
    std::string baseItemAsset(const std::string& itemClass) const;
    std::string factionOf(const std::string& playerID) const;
    std::shared_ptr<BuildingVO> recordOf(const BattleEntityData& data) const;  // none of an unknown building

    BattleModel* _battleModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    std::string _baseFaction = "VUR";
};
