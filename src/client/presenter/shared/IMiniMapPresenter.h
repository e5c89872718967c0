#pragma once
#include "base/Geometry.h"
#include "base/Signal.h"
#include "presenter/ICastovarPresenter.h"
#include "presenter/Records.h"

// For the minimap, which is centred on the view, and the buttons around it.
class IMiniMapPresenter : public ICastovarPresenter {
public:
    // The entities of the world, and their changes.
    virtual std::vector<std::shared_ptr<Entity>> getEntities() const = 0;
    virtual Signal<Entity&>& addToMiniMapSignal() = 0;
    virtual Signal<Entity&>& removeFromMiniMapSignal() = 0;
    virtual Signal<>& scrollMiniMapSignal() = 0;  // the view was moved or zoomed
    virtual Signal<>& clearMiniMapSignal() = 0;

    virtual void setMiniMapWidth(double pixels) = 0;  // width of the map's picture
    virtual double zoom() const = 0;
    virtual double zoomPercent() const = 0;  // 0 to 1
    virtual void setZoomPercent(double percent) = 0;
    virtual Point getIconPosition(double width, double height, const Point& position) const = 0;  // position on the map

    // Dragging on the map moves the view. Offsets are relative to the point where the drag began.
    virtual void mouseDown() = 0;
    virtual void mouseMove(double dx, double dy) = 0;
    virtual void mouseWheel(double delta) = 0;
    virtual void addListenerOnCoordsUpdate(const Listener<double, double>& listener) = 0;  // position under the pointer

    virtual std::string sectorName() const = 0;
    virtual std::string sectorEnum() const = 0;
    virtual std::shared_ptr<Entity> getEntity(const std::string& id) const = 0;
    virtual std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const = 0;
    virtual int focusedFleetRating() const = 0;
    virtual void addSelectionChangeListener(const Listener<>& listener) = 0;

    virtual void showSector() = 0;           // in a battle: leaves the battle
    virtual bool leavesForBase() const = 0;  // whether showSector() leads to the starbase instead
    virtual void enterStarbase() = 0;
    virtual void findBase() = 0;
    virtual bool showRetreat() const = 0;
    virtual void retreat() = 0;

    virtual std::shared_ptr<MissionVO> currentMission() const = 0;
    virtual void addListenerToUpdateMission(const Listener<>& listener) = 0;
    virtual bool isMissionBattle() const = 0;
    virtual std::string moveToMissionTarget() = 0;  // returns a text key if the player has to do something else first
    virtual bool isInInstancedMission() const = 0;
    // called when a battle may have begun or ended
    virtual void addBattleListener(const Listener<FleetVO*>& listener) = 0;
    virtual void enterInstancedMission() = 0;
};
