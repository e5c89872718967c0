/*
 * Declares the object through which battle messages come in and the player's battle orders go out.
 * inject() has to run before init(), which registers the handlers through a pointer that inject()
 * fills. The private methods work on the decoded state in _battle, not on the message, so decoding
 * comes first.
 */
#pragma once
#include "base/Context.h"
#include "service/server/incoming/data/BattleData.h"

class AttackFactory;
class BattleModel;
class Entity;
class Game;
class GameController;
class PlayerModel;
class SectorModel;
class ServerController;
class ShipFactory;
class SoundController;
class StarbaseFactory;
class Transition;
class VFXFactory;
struct BattleDebugLinesResponse;
struct BattleHasEndedResponse;

// Shows a live or recorded battle. The baseline message creates its entities. Each later message adds, updates and
// removes entities for one tick.
class BattleController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    void handleBattleDataResponse(BattleDataResponse& message);
    void handleBattleEnded(BattleHasEndedResponse& message);
    void handleDebugLines(BattleDebugLinesResponse& message);
    void battleMoveShip(const std::string& id, int x, int y);
    void battleAttackShip(const std::string& id, const std::string& targetID, bool moveToTarget = false);
    void toggleModule(const std::string& id, const std::string& targetID, int module);
    // Lets go of the decoded battle only; the entities and the models are not touched here.
    void cleanup() { _battle.destroy(); }

private:
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;

    void build();
    void update();
    void announceState();
    void showEntity(const BattleEntityData& data);
    void showForcefield(const BattleEntityData& data);
    // Defined in the .cpp file, which is enough for a template because only the methods there call
    // it. The same holds for endAttacks().
    template <class Drones, class Areas, class Projectiles, class Beams>
    void fire(const Drones& drones, const Areas& areas, const Projectiles& projectiles, const Beams& beams);
    void updateEntity(Entity& entity, const BattleEntityData& data);
    void updateAttacks();
    template <class Removals>
    void endAttacks(const Removals& removed);
    void destroyEntity(const RemovedObjectData& removed);

    // These pointers are null until inject() fills them from the context, and are not deleted
    // here.
    AttackFactory* _attackFactory = nullptr;
    BattleModel* _battleModel = nullptr;
    EventDispatcher* _events = nullptr;
    Game* _game = nullptr;
    GameController* _gameController = nullptr;
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    ShipFactory* _shipFactory = nullptr;
    SoundController* _soundController = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    Transition* _transition = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    // Kept between messages, because an update describes changes to the state that earlier ones
    // have left.
    BattleData _battle;
    bool _joinsAgain = false;       // the client is about to join this battle again
    bool _showsDebugLines = false;  // toggled by the console command "debugLines"
};
