#pragma once
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "tests/model/GameData.h"

class BaseVO;
class FleetModel;
class PrototypeModel;
class StarbaseModel;

// A captain after his first week, as the server sends his data. Tests add more records, then call apply().
struct Captain : GameData {
    explicit Captain(const std::string& language = "en");
    BuildingData& building(const std::string& type, int x = 290, int y = 290);
    void buff(const std::string& prototype, const std::string& id = "7.base1.buff1");
    TradeRouteData& route(const std::string& corporation);
    FleetData& fleet(const std::string& name);
    ShipData& ship(const std::string& hull, std::vector<ModuleSlot> modules, const std::string& fleet = "",
                   int slot = 0);
    void apply();

    StarbaseModel& model();
    BaseVO& base();
    FleetModel& fleets();
    PrototypeModel& prototypes();

    StarbaseBaselineResponse baseline;
};
