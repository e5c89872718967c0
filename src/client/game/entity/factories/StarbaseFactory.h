#pragma once
#include "game/entity/factories/BaseFactory.h"

class BattleModel;
class BuildingVO;
class PlayerModel;
struct BattleEntityData;
struct Point;
struct Wall;

// Creates the entities of a starbase: platforms, buildings and force fields. In the player's own base, buildings share
// the model's records; in a battle, they have records of their own.
class StarbaseFactory : public BaseFactory {
public:
    static constexpr double BUILDING_DAMAGED_HEALTH = 0.6;

    void inject(Context& context) override;

    EntityPtr createBuilding(const std::string& id, const std::shared_ptr<BuildingVO>& building);
    EntityPtr createBaseItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform);
    EntityPtr createBattleBuilding(const BattleEntityData& data);
    EntityPtr createBattleBaseItem(const BattleEntityData& data);

    // Creates the hub, which has more parts at higher levels of its owner. Existing parts stay; new ones may fade in.
    void createStarbasePlatform(const std::string& playerID, bool fadeIn = false);

    // Creates the force field between two pylons, or adapts it to their new places if it exists.
    EntityPtr createForcefield(const std::string& id, const Wall& wall, std::uint32_t color);
    EntityPtr createBoundingLine(Point from, Point to);
    EntityPtr createGridSquare(Point place);  // for the console's "showGrid"

    void updateStarbaseBuilding(Entity& entity);  // redraws the building after its record has changed
    void destroyStarbaseItem(Entity& entity);
    void setBaseFaction(const std::string& faction) { _baseFaction = faction; }  // of the base in the battle

private:
    EntityPtr create(const std::string& id, const std::shared_ptr<BuildingVO>& building, const std::string& faction,
                     const std::string& ownerID);
    EntityPtr createItem(const std::string& id, const std::shared_ptr<BuildingVO>& platform);
    void addPylon(Entity& entity, const std::shared_ptr<BuildingVO>& building, const std::string& faction);
    void chooseSheets(AssetVO& asset, const std::string& faction) const;
    std::string baseItemAsset(const std::string& itemClass) const;
    std::string factionOf(const std::string& playerID) const;
    std::shared_ptr<BuildingVO> recordOf(const BattleEntityData& data) const;  // null if the building is unknown

    BattleModel* _battleModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    std::string _baseFaction = "VUR";
};
