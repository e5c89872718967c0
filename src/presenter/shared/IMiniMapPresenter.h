#pragma once
#include "base/Signal.h"
#include "platform/Geometry.h"
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// Behind the small map, whose middle is that of the view, and the buttons around it.
class IMiniMapPresenter : public ICastovarPresenter {
public:
    // What lies in the world, and each change of it.
    virtual std::vector<std::shared_ptr<Entity>> getEntities() const = 0;
    virtual Signal<Entity&>& addToMiniMapSignal() = 0;
    virtual Signal<Entity&>& removeFromMiniMapSignal() = 0;
    virtual Signal<>& scrollMiniMapSignal() = 0;  // the view has moved or zoomed
    virtual Signal<>& clearMiniMapSignal() = 0;

    virtual void setMiniMapWidth(double pixels) = 0;  // of the drawn map
    virtual double zoom() const = 0;
    virtual double zoomPercent() const = 0;  // 0 to 1
    virtual void setZoomPercent(double percent) = 0;
    virtual Point getIconPosition(double width, double height, const Point& position) const = 0;  // on the map

    // The view follows what is drawn over the map: offsets count from where the pointer went down.
    virtual void mouseDown() = 0;
    virtual void mouseMove(double dx, double dy) = 0;
    virtual void mouseWheel(double delta) = 0;
    virtual void addListenerOnCoordsUpdate(const Listener<double, double>& listener) = 0;  // what the pointer is over

    virtual std::string sectorName() const = 0;
    virtual std::string sectorEnum() const = 0;
    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;
    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const = 0;
    virtual int focusedFleetRating() const = 0;
    virtual void addSelectionChangeListener(const Listener<>& listener) = 0;

    virtual void showSector() = 0;           // or out of the battle
    virtual bool leavesForBase() const = 0;  // where that leads then
    virtual void enterStarbase() = 0;
    virtual void findBase() = 0;
    virtual bool showRetreat() const = 0;
    virtual void retreat() = 0;

    virtual std::shared_ptr<MissionVO> currentMission() const = 0;
    virtual void addListenerToUpdateMission(const Listener<>& listener) = 0;
    virtual bool isMissionBattle() const = 0;
    virtual std::string moveToMissionTarget() = 0;  // a text key when the player has to do something first
    virtual bool isInInstancedMission() const = 0;
    virtual void addBattleListener(const Listener<FleetVO*>& listener) = 0;  // one may have begun or ended
    virtual void enterInstancedMission() = 0;
};
