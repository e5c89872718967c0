#pragma once
#include "game/entity/factories/BaseFactory.h"

class BattleModel;
class PlayerModel;
class WorldDisplay;
struct DebugLineData;
struct Point;
struct SectorBattleData;

// Creates visual effects. Explosions and hits end by themselves; the caller must remove all others.
class VFXFactory : public BaseFactory {
public:
    void inject(Context& context) override;

    // The explosion of a destroyed entity, in a battle or in a sector. Nothing happens if the entity isn't visible.
    void createExplosion(const Entity& destroyed);
    void createSectorExplosion(const Entity& destroyed);

    // Shows where a shot has hit. As there are many hits, only every third is shown, but each hit of a heavy weapon.
    void createHit(const Entity* target, const Entity& attack, Point place, bool onShield = false);

    EntityPtr createAttackIcon(const std::shared_ptr<SectorBattleData>& battle);

    // Effects at an attach point of a ship. The attach point is the effect's prototype, so that BattleUtils can move
    // the effect with the ship. With `marker`, a small mark shows the attach point, in a colour for its type.
    EntityPtr createThruster(const Entity& ship, const PrototypePtr& attachPoint, bool visible = false,
                             bool marker = false);
    EntityPtr createMuzzle(const Entity& ship, const PrototypePtr& attachPoint, const IPrototype& weapon, int module);
    EntityPtr createDamageEffect(const Entity& ship, const PrototypePtr& attachPoint);

    EntityPtr createTrail(std::uint32_t color, double thickness);  // one segment of a trail
    EntityPtr createDebugLine(const DebugLineData& line);

private:
    struct Blast;
    void explode(const Entity& destroyed, const Blast& blast);
    void createEffect(const std::string& asset, const Position& place, int depth, double scale);
    EntityPtr attach(const Entity& ship, const PrototypePtr& attachPoint, const std::string& asset, const Look& look);

    BattleModel* _battleModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    WorldDisplay* _display = nullptr;
    int _unseenHits = 0;
};
