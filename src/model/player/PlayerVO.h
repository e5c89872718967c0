#pragma once
#include "service/server/IServerData.h"

// One player: the signed-in one, or another one met in a sector, a battle or a profile.
struct PlayerVO : IServerData {
    std::string id;
    std::string name;
    std::string faction;
    std::string avatarName;
    int xp = 0;
    bool isNPC = false;
    std::string alliance;  // its key; empty for none
    std::string allianceName;
    int allianceRank = -1;
    bool allowAllianceInvites = true;
    bool isAllianceOpen = true;
    int baseRating = 0;
    int purchasedShipSlots = 0;

    // Only profiles tell these.
    std::string baseSector;
    double baseXPos = 0;
    double baseYPos = 0;
    unsigned commendationPointsPVE = 0;
    unsigned commendationPointsPVP = 0;
    unsigned wins = 0;
    unsigned losses = 0;
    unsigned draws = 0;
    unsigned lastOnline = 0;

    // As sectors and battles tell of their players.
    void fields(Fields& f) override;
    void profile(Fields& f);

    int level() const;  // follows from the experience
};
