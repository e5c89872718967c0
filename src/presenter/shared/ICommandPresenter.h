#pragma once
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the panel from which the player commands his fleets and his base.
class ICommandPresenter : public ICastovarPresenter {
public:
    // False for one that is docked, and when its battle is joined instead.
    virtual bool selectFleet(const std::string& id, bool goThere = true, bool joinBattle = true) = 0;
    virtual const std::string& focusFleetID() const = 0;
    virtual void addSelectionChangeListener(const Listener<>& listener) = 0;
    virtual void jumpToLocation(double x, double y) = 0;

    virtual const RecordList<FleetVO>& fleets() const = 0;
    virtual std::shared_ptr<FleetVO> getFleetVO(const std::string& id) const = 0;
    virtual void addListenerForFleetUpdate(const Listener<FleetVO*>& listener) = 0;  // none: any of them
    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;

    virtual const std::string& sectorID() const = 0;
    virtual bool leavesSector() const = 0;  // the view is on its way to another one
    virtual const std::shared_ptr<BaseVO>& currentBase() const = 0;
    virtual void addResourcesListener(const Listener<>& listener) = 0;  // also of a change of the base
    virtual std::shared_ptr<BuildingVO> getBuildingVOByClass(const std::string& itemClass,
                                                             bool highest = false) const = 0;
};
