#pragma once
#include "game/entity/factories/BaseFactory.h"

class BattleModel;
class PlayerModel;
class WorldDisplay;
struct DebugLineData;
struct Point;
struct SectorBattleData;

// Fire and smoke. What explodes and what flashes where something was hit ends by itself; flames, glows and smoke belong
// to those who ask for them.
class VFXFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    // Of something that is destroyed, in a battle or in a sector. What nobody sees explodes without a sound.
    void createExplosion(const Entity& destroyed);
    void createSectorExplosion(const Entity& destroyed);

    // Where a shot landed. So many land that only some of them show, and those of heavy weapons always.
    void createHit(const Entity* target, const Entity& attack, Point place, bool onShield = false);

    EntityPtr createAttackIcon(const std::shared_ptr<SectorBattleData>& battle);

    // On an attach point of a ship, which is their prototype: BattleUtils moves them with it.
    // As a marker it shows, in the colour of its kind, where an attach point of any kind lies.
    EntityPtr createThruster(const Entity& ship, const PrototypePtr& attachPoint, bool visible = false,
                             bool marker = false);
    EntityPtr createMuzzle(const Entity& ship, const PrototypePtr& attachPoint, const IPrototype& weapon, int module);
    EntityPtr createDamageEffect(const Entity& ship, const PrototypePtr& attachPoint);

    EntityPtr createTrail(std::uint32_t color, double thickness);  // a piece of it
    EntityPtr createDebugLine(const DebugLineData& line);

private:
    struct Blast;
    void explode(const Entity& destroyed, const Blast& blast, bool isBuilding);
    void createEffect(const std::string& asset, const Position& place, int depth, double scale);
    EntityPtr attach(const Entity& ship, const PrototypePtr& attachPoint, const std::string& asset, const Look& look);

    BattleModel* _battleModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    WorldDisplay* _display = nullptr;
    int _unseenHits = 0;
};
