/*
 * Handles the player's answer to an alert about a battle: he joins or declines, and the game
 * controller is told by the battle's address. With a fleet id the battle is looked up at that
 * fleet, otherwise at the bases.
 */
#pragma once
#include "Place.h"
#include "controller/GameController.h"
#include "controller/ServerController.h"
#include "event/BattleEvent.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IAttackAlertPresenter.h"
#include "service/server/outgoing/ProxyRequests.h"

class AttackAlertPresenter : public CastovarPresenter<IAttackAlertPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _gameController, _sectorModel, _serverController, _starbaseModel);
    }

    bool hasBattleEnded(const std::string& battleServerAddress, const std::string& fleetID) const override {
        if (!fleetID.empty()) {
            auto fleet = _fleetModel->getFleet(fleetID);
            // A fleet that is gone, or now has another address, means that the battle is over for
            // it: with "A" in the alert and "B" at the fleet, the result is true.
            return !fleet || fleet->battleServerAddress != battleServerAddress;
        }
        // One base with this address, for its own battle or its instanced mission, is enough to
        // keep the battle open. Without bases the result is true.
        return std::ranges::none_of(_starbaseModel->bases(), [&](auto& base) {
            return base->battleServerAddress == battleServerAddress ||
                   base->instancedMissionAddress == battleServerAddress;
        });
    }
    void joinBattle(const std::string& battleServerAddress, const std::string& fleetID) override {
        if (hasBattleEnded(battleServerAddress, fleetID)) return;
        _gameController->onAnswer(battleServerAddress);
        // Set before the event, so that its handlers find the right fleet in focus.
        if (!fleetID.empty()) _sectorModel->setFocusFleetID(fleetID);
        _events->dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battleServerAddress));
    }
    void declineBattle(const std::string& battleServerAddress) override {
        _gameController->onAnswer(battleServerAddress);
        // tell the server not to wait for the player; the request would also end the battle that he is watching
        if (isInBattle()) return;
        _serverController->send(ProxyConnectToBattleRequest());
    }

private:
    FleetModel* _fleetModel = nullptr;
    GameController* _gameController = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
};
