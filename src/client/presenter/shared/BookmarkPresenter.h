/*
 * Takes the view or a fleet to given coordinates, and passes changes to bookmarks on to the player
 * controller. Both selectedFleet() and fleetGotoCoords() rely on canFly(), so a fleet that is
 * offered is tested by the same rule when it is sent.
 */
#pragma once
#include "controller/PlayerController.h"
#include "controller/ServerController.h"
#include "controller/TravelController.h"
#include "enum/server/OrderEnum.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/player/CurrentUser.h"
#include "model/sector/SectorModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IBookmarkPresenter.h"
#include "service/server/outgoing/SectorRequests.h"

class BookmarkPresenter : public CastovarPresenter<IBookmarkPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        context.fill(_fleetModel, _playerController, _sectorModel, _serverController, _travelController);
    }

    void gotoCoords(int x, int y, const std::string& sector) override { _travelController->gotoCoords(x, y, sector); }
    std::string selectedFleet() const override {
        const std::string& fleet = _sectorModel->focusFleetID();
        return canFly(fleet) ? fleet : "";
    }
    void fleetGotoCoords(const std::string& fleet, int x, int y, const std::string& sector) override {
        /* Tested again, since the fleet may have entered a battle after selectedFleet() returned
           its id. */
        if (!canFly(fleet)) return;
        /* Built from the id alone, without an entity, so the fleet needn't be in the sector on
           display. */
        SectorOrderRequest request;
        request.entityId = fleet;
        request.orderType = OrderEnum::REMOTE_MOVE;
        request.destinationSector = sector;
        request.targetLocationX = x;
        request.targetLocationY = y;
        _serverController->send(request);
    }
    void updateBookmark(const BookmarkVO& bookmark) override { _playerController->bookmarkUpdate(bookmark); }
    void deleteBookmark(int index) override {
        /* The local list changes at once, without waiting for the server. The index passed on is
           the one from before the removal. */
        currentUser().removeBookmark(index);
        _playerController->bookmarkDelete(index);
    }

private:
    bool canFly(const std::string& id) const {
        auto fleet = _fleetModel->getFleet(id);
        /* The null test must come first, as an unknown id gives no fleet to ask. */
        return fleet && !fleet->sector().empty() && !fleet->inBattle;
    }

    FleetModel* _fleetModel = nullptr;
    PlayerController* _playerController = nullptr;
    SectorModel* _sectorModel = nullptr;
    ServerController* _serverController = nullptr;
    TravelController* _travelController = nullptr;
};
