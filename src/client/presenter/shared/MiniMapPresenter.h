/*
 * Declares the presenter behind the minimap. It owns the signals that the view listens to, the
 * zoom and the start of a drag, while everything about fleets, missions, players and sectors is
 * read from shared models. The signals stay the same objects from place to place; only the grid
 * that feeds them changes.
 */
#pragma once
#include <string_view>

#include "controller/TravelController.h"
#include "model/fleet/FleetModel.h"
#include "model/mission/MissionModel.h"
#include "model/player/PlayerModel.h"
#include "model/sector/SectorModel.h"
#include "orv/Game.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IMiniMapPresenter.h"

class BattleModel;
class IInteractSystem;
class SceneModel;
class ServerController;
class StarbaseModel;

// inject() must come before init(), because init() already uses the game to find the grid.
class MiniMapPresenter : public CastovarPresenter<IMiniMapPresenter> {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;
    void onStateChange(StateEvent& event) override;

    // Gives the entities that are there already; the two signals below report only later changes.
    std::vector<std::shared_ptr<Entity>> getEntities() const override;
    Signal<Entity&>& addToMiniMapSignal() override { return _added; }
    Signal<Entity&>& removeFromMiniMapSignal() override { return _removed; }
    Signal<>& scrollMiniMapSignal() override { return _scrolled; }
    Signal<>& clearMiniMapSignal() override { return _cleared; }

    // Needed before icons are placed or dragged: with a width of 0 every icon lands in the middle
    // and mouseMove() does nothing.
    void setMiniMapWidth(double pixels) override { _miniMapWidth = pixels; }
    double zoom() const override { return _zoom; }
    double zoomPercent() const override;
    void setZoomPercent(double percent) override;
    Point getIconPosition(double width, double height, const Point& position) const override;

    // Must come before mouseMove(), which measures from the point stored here.
    void mouseDown() override;
    void mouseMove(double dx, double dy) override;
    void mouseWheel(double delta) override;
    void addListenerOnCoordsUpdate(const Listener<double, double>& listener) override;

    std::string sectorName() const override { return _sectorModel->sectorName(); }
    std::string sectorEnum() const override { return _sectorModel->sectorEnum(); }
    std::shared_ptr<Entity> getEntity(const std::string& id) const override { return _game->getEntity(id); }
    std::shared_ptr<PlayerVO> getPlayer(const std::string& id) const override { return _playerModel->getPlayer(id); }
    int focusedFleetRating() const override;
    // Goes straight to the sector model, unlike the listeners of the four signals above, which
    // this class keeps and removes in destroy().
    void addSelectionChangeListener(const Listener<>& listener) override {
        _sectorModel->addSelectedFleetIDChangedListener(listener);
    }

    void showSector() override;
    bool leavesForBase() const override;
    void enterStarbase() override;
    void findBase() override;
    bool showRetreat() const override;
    void retreat() override;

    std::shared_ptr<MissionVO> currentMission() const override { return _missionModel->currentMission(); }
    void addListenerToUpdateMission(const Listener<>& listener) override {
        _missionModel->addListenerToUpdateMission(listener);
    }
    bool isMissionBattle() const override;
    std::string moveToMissionTarget() override { return _travelController->moveToMissionTarget(); }
    bool isInInstancedMission() const override;
    void addBattleListener(const Listener<FleetVO*>& listener) override {
        _fleetModel->onUpdatedFleetsSignal.add(listener);
    }
    void enterInstancedMission() override;

private:
    bool defendsBase() const;
    // Connects the three handlers below to the current grid, if there is one.
    void followWorld();
    void onEntityAdded(Entity& entity) { _added.dispatch(entity); }
    void onEntityRemoved(Entity& entity) { _removed.dispatch(entity); }
    void onViewChanged() { _scrolled.dispatch(); }
    // The only place that changes _zoom, which keeps it within its range.
    void setZoom(double zoom);
    double scale() const;  // pixels of the map per unit of the world
    // Null if the current place has no system for interaction, so callers check it first.
    IInteractSystem* hand() const;

    // The pointers from here to the travel controller are null until inject() fills them; they
    // aren't owned.
    BattleModel* _battleModel = nullptr;
    Context* _context = nullptr;
    FleetModel* _fleetModel = nullptr;
    Game* _game = nullptr;
    MissionModel* _missionModel = nullptr;
    PlayerModel* _playerModel = nullptr;
    SceneModel* _sceneModel = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TravelController* _travelController = nullptr;
    // In pixels.
    double _miniMapWidth = 0;
    // From 0.5 to 2.5.
    double _zoom = 1;
    // The view's focus when the mouse was pressed, in units of the world. It doesn't change during
    // a drag.
    Point _dragStart;
    Signal<Entity&> _added;
    Signal<Entity&> _removed;
    // Sent when the grid's view changes and also when the zoom is set, since both move the icons.
    Signal<> _scrolled;
    Signal<> _cleared;
};
