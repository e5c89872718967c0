/*
 * Turns a battle record into a ship entity with its modules fitted; inject must run before
 * createShip, which uses the models.
 */
#pragma once
#include "game/entity/factories/BaseFactory.h"

class BattleModel;
struct BattleEntityData;
struct ModuleData;

class ShipFactory : public BaseFactory {
public:
    void inject(Context& context) override;
    EntityPtr createShip(const BattleEntityData& data);  // null if the hull is unknown

private:
    void addModule(Entity& ship, const BattleEntityData& data, const ModuleData& module);

    BattleModel* _battleModel = nullptr;
};
