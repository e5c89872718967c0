#pragma once
#include <string>
#include <vector>

#include "base/Value.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "model/player/OfferVO.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/StarbaseRecords.h"

// The signed-in player.
struct BaselinePlayerData : IServerData {
    std::string id;
    std::string faction;
    std::string avatarName;
    std::string name;
    int xp = 0;
    unsigned premium = 0;  // palladium in the wallet
    std::string alliance;
    std::string homeBase;
    std::string centerSpaceBase;
    std::shared_ptr<BookmarksData> bookmarks = make<BookmarksData>();
    unsigned commendationPointsPVE = 0;
    unsigned commendationPointsPVP = 0;
    std::string allianceName;
    int purchasedShipSlots = 0;

    void fields(Fields& f) override;
};

struct BaselineSettingData : IServerData {
    std::string id;
    std::string settings;  // JSON

    void fields(Fields& f) override;
};

// Everything that the signed-in player owns, or the changes to it. A bit mask says which sections the message contains.
struct StarbaseBaselineResponse : Message<IResponse, ProtocolEnum::STARBASE_CLIENT, ResponseEnum::STARBASE_BASELINE> {
    static constexpr int BASELINE_ALL = 0;
    static constexpr int BASELINE_PLAYER = 1;
    static constexpr int BASELINE_SHIP = 2;
    static constexpr int BASELINE_FLEET = 4;
    static constexpr int BASELINE_MISSION = 8;
    static constexpr int BASELINE_BLUEPRINT = 16;
    static constexpr int BASELINE_CREW = 32;  // the client ignores this section
    static constexpr int BASELINE_BASE = 64;
    static constexpr int BASELINE_BUILDING = 128;
    static constexpr int BASELINE_RESEARCH = 256;
    static constexpr int BASELINE_TRADE_ROUTE = 512;
    static constexpr int BASELINE_BUFF = 1024;
    static constexpr int BASELINE_OFFER = 2048;
    static constexpr int BASELINE_SETTING = 4096;

    bool update = false;                             // false: the complete state
    std::vector<std::string> activeSplitPrototypes;  // only sent with the complete state
    double nowMillis = 0;                            // the server's clock
    std::string updateReason;
    int baselineType = BASELINE_ALL;  // bit mask of the sections above

    std::vector<std::shared_ptr<BaselinePlayerData>> players;
    std::string playerWalletKey;  // sent together with `players`
    std::vector<std::shared_ptr<ShipData>> ships;
    std::vector<std::shared_ptr<FleetData>> fleets;  // sorted by id
    std::vector<std::shared_ptr<MissionData>> missions;
    std::vector<std::shared_ptr<BlueprintData>> blueprints;
    std::vector<std::shared_ptr<BaseData>> bases;
    std::vector<std::shared_ptr<BuildingData>> buildings;
    std::vector<std::shared_ptr<ResearchData>> research;
    std::vector<std::shared_ptr<TradeRouteData>> tradeRoutes;
    std::vector<std::shared_ptr<BuffData>> buffs;
    std::vector<std::shared_ptr<OfferVO>> offers;
    std::vector<std::shared_ptr<BaselineSettingData>> settings;

    bool has(int section) const;
    Value clientSettings() const;  // the last settings that can be parsed; ABSENT if there are none
    void fields(Fields& f) override;

private:
    void toClientTime();
};
