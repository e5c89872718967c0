#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the panel from which the player commands fleets and the base.
class ICommandPresenter : public ICastovarPresenter {
public:
    // Returns false if the fleet is docked, or if its battle is joined instead.
    virtual bool selectFleet(const std::string& id, bool goThere = true, bool joinBattle = true) = 0;
    virtual const std::string& focusFleetID() const = 0;
    virtual void addSelectionChangeListener(const Listener<>& listener) = 0;
    virtual void jumpToLocation(double x, double y) = 0;

    virtual const RecordList<FleetVO>& fleets() const = 0;
    virtual std::shared_ptr<FleetVO> getFleetVO(const std::string& id) const = 0;
    // called with null if any fleet may have changed
    virtual void addListenerForFleetUpdate(const Listener<FleetVO*>& listener) = 0;
    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;

    virtual const std::string& sectorID() const = 0;
    virtual bool leavesSector() const = 0;  // whether the view is changing to another sector
    virtual const std::shared_ptr<BaseVO>& currentBase() const = 0;
    // also called when another base becomes the current one
    virtual void addResourcesListener(const Listener<>& listener) = 0;
    virtual std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass,
                                                             bool highest = false) const = 0;
};
