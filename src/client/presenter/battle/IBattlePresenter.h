#pragma once
#include "presenter/IGamePresenter.h"

struct AssetVO;

// For the display of a battle, live or recorded, and the window with its result.
class IBattlePresenter : public IGamePresenter {
public:
    virtual void onBattleStarted() = 0;
    virtual void onBattleEnded() = 0;
    virtual void addStartListener(const Listener<>& listener) = 0;  // called once, when the battle starts or ends
    virtual void exitCombat() = 0;       // returns to the fleet that fought, or to the place from which the player came
    virtual void sharePvPVictory() = 0;  // posts the player's victory on the host page

    virtual bool battleRunning() const = 0;
    virtual double battleTimeRemaining() const = 0;  // milliseconds
    virtual bool isBaseCombat() const = 0;
    virtual bool isInstancedMission() const = 0;
    virtual bool isPVEBattle() const = 0;
    virtual bool showRetreat() const = 0;  // whether the player attacks another player's base, and so may retreat

    // Player ids. When the presenter is created, it sorts them: the player's own side, other players, those played by
    // the server. Players who join later come last.
    virtual const std::vector<std::string>& participants() const = 0;
    virtual void addListenerOnParticipantsAdded(const Listener<const std::string&>& listener) = 0;
    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const = 0;
    virtual int getParticipantRating(const std::string& id) const = 0;
    virtual bool isPlayerBaseOwner(const std::string& id) const = 0;
    virtual bool isPlayerInCombat(const std::string& id) const = 0;

    // `category` is a CategoryEnum. The health percentage (0 to 1) is that of all ships and buildings of a player;
    // destroyed ones count as 0.
    virtual std::vector<std::shared_ptr<BattleEntityVO>> getBattleEntitiesByPlayer(
        const std::string& id, const std::string& category = "Ship") const = 0;
    virtual double getHealthPercentByPlayerID(const std::string& id) const = 0;
    virtual void addListenerVitalPercentUpdates(const Listener<const std::string&, double>& listener) = 0;

    // The fleet with which the player fights; null if there is none, as in recordings and simulations.
    virtual std::shared_ptr<FleetVO> getSelectedFleet() const = 0;
    virtual void selectOwnedShipById(const std::string& id) = 0;
    // The asset of a module that the player can switch on. `index` is its key in Modules::activatedModules.
    virtual const AssetVO& getModuleAssetVo(const Entity& ship, int index) const = 0;
    virtual void addListenerBattleEntitiesControlledUpdated(
        const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) = 0;
};
