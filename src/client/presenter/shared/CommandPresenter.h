/*
 * Serves the command panel by passing its calls on to the fleet, sector and starbase models, the
 * game and the travel controller. inject() must run before the other methods, since they use the
 * pointers it fills without testing them. The class keeps no fleet or base data of its own.
 * Selecting a fleet is the one step that joins several parts: the fleet is looked up, becomes the
 * focus in the sector model, and is then handed to the travel controller.
 */
#pragma once
#include "controller/TravelController.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/sector/SectorModel.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/ICommandPresenter.h"

class CommandPresenter : public CastovarPresenter<ICommandPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _game, _sectorModel, _starbaseModel, _travelController);
    }

    /* The focus is set as soon as the fleet is found, so a false result doesn't mean that the
       selection stayed as it was. Only an unknown ID leaves it untouched. */
    bool selectFleet(const std::string& id, bool goThere, bool joinBattle) override {
        auto fleet = getFleetVO(id);
        if (!fleet) return false;
        _sectorModel->setFocusFleetID(id);
        /* For a fleet in battle, joinBattle = true leads to gotoFleet() and the result false. With
           joinBattle = false, or while inFTE() holds, the same fleet is only shown, and the result
           is true if its sector isn't empty. */
        bool joins = fleet->inBattle && joinBattle && !inFTE();
        if (joins) _travelController->gotoFleet(*fleet);
        if (joins || fleet->sector().empty()) return false;
        _travelController->showFleet(*fleet, goThere);
        return true;
    }
    const std::string& focusFleetID() const override { return _sectorModel->focusFleetID(); }
    void addSelectionChangeListener(const Listener<>& listener) override {
        _sectorModel->addSelectedFleetIDChangedListener(listener);
    }
    void jumpToLocation(double x, double y) override {
        /* Does nothing while the game has no such system. */
        if (auto hand = _game->getSystem<ISectorInteractSystem>()) hand->jumpToLocation(x, y);
    }

    const RecordList<FleetVO>& fleets() const override { return _fleetModel->fleets(); }
    std::shared_ptr<FleetVO> getFleetVO(const std::string& id) const override { return _fleetModel->getFleet(id); }
    void addListenerForFleetUpdate(const Listener<FleetVO*>& listener) override {
        _fleetModel->onUpdatedFleetsSignal.add(listener);
    }
    std::shared_ptr<Entity> getEntity(const std::string& id) const override { return _game->getEntity(id); }

    const std::string& sectorID() const override { return _sectorModel->sectorID(); }
    bool leavesSector() const override { return _sectorModel->targetSector != _sectorModel->sectorID(); }
    const std::shared_ptr<BaseVO>& currentBase() const override { return _starbaseModel->currentBase(); }
    void addResourcesListener(const Listener<>& listener) override { _starbaseModel->addListener(listener); }
    std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass, bool highest) const override {
        return _starbaseModel->getBuildingByClass(itemClass, highest);
    }

private:
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    SectorModel* _sectorModel = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TravelController* _travelController = nullptr;
};
