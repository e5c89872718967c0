/*
 * Stands between the battle's screens, which see only IBattlePresenter, and the models and systems
 * that hold the battle's data. inject() fills in the model pointers, init() then sorts the
 * participants, and destroy() drops the start listeners before the base class cleans up. The
 * listeners in `_started` are the only state that this class adds; the rest is read afresh at each
 * call.
 */
#pragma once
#include "presenter/GamePresenter.h"
#include "presenter/battle/IBattlePresenter.h"

class BattleModel;
class FleetModel;
class IBattleInteractSystem;
class PlayerModel;
class SectorModel;

class BattlePresenter : public GamePresenter<IBattlePresenter> {
public:
    void inject(Context& context) override;
    /* Runs again at each highfive(), so it must stand being repeated. */
    void init() override;
    void destroy() override;

    void onBattleStarted() override;
    void onBattleEnded() override;
    void addStartListener(const Listener<>& listener) override;
    void exitCombat() override;
    void sharePvPVictory() override;

    bool battleRunning() const override;
    double battleTimeRemaining() const override;
    bool isBaseCombat() const override;
    bool isInstancedMission() const override;
    bool isPVEBattle() const override;
    bool showRetreat() const override;

    /* A reference to the model's list, not a copy: don't keep iterators while participants may be
       added. */
    const std::vector<std::string>& participants() const override;
    void addListenerOnParticipantsAdded(const Listener<const std::string&>& listener) override;
    std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const override;
    int getParticipantRating(const std::string& id) const override;
    bool isPlayerBaseOwner(const std::string& id) const override;
    bool isPlayerInCombat(const std::string& id) const override;

    /* A default argument comes from the type through which the call is made, so it should agree
       with the one in IBattlePresenter. */
    std::vector<std::shared_ptr<BattleEntityVO>> getBattleEntitiesByPlayer(
        const std::string& id, const std::string& category = "Ship") const override;
    double getHealthPercentByPlayerID(const std::string& id) const override;
    void addListenerVitalPercentUpdates(const Listener<const std::string&, double>& listener) override;

    std::shared_ptr<FleetVO> getSelectedFleet() const override;
    void selectOwnedShipById(const std::string& id) override;
    const AssetVO& getModuleAssetVo(const Entity& ship, int index) const override;
    void addListenerBattleEntitiesControlledUpdated(
        const Listener<const std::vector<std::shared_ptr<Entity>>&>& listener) override;

private:
    /* init() sorts by these values, so their order is the order of participants(). */
    enum Side { OWN_SIDE, OTHER_PLAYER, NOBODY };
    Side sideOf(const std::string& id) const;
    /* Null if the game has no such system; test it before use. */
    IBattleInteractSystem* interact() const;

    /* Set by inject() and not deleted here. */
    BattleModel* _battleModel = nullptr;
    FleetModel* _fleetModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    Signal<> _started;
};
