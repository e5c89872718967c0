#pragma once
#include "enum/server/AllianceRankEnum.h"
#include "service/server/IServerData.h"

// A player: the signed-in one, or another one from a sector, a battle or a profile.
struct PlayerVO : IServerData {
    std::string id;
    std::string name;
    std::string faction;
    std::string avatarName;
    int xp = 0;
    bool isNPC = false;
    std::string alliance;  // the alliance's key; empty for none
    std::string allianceName;
    AllianceRankEnum allianceRank{-1};  // -1: not told yet
    bool allowAllianceInvites = true;
    bool isAllianceOpen = true;
    int baseRating = 0;
    int purchasedShipSlots = 0;

    // Only sent with profiles.
    std::string baseSector;
    double baseXPos = 0;
    double baseYPos = 0;
    unsigned commendationPointsPVE = 0;
    unsigned commendationPointsPVP = 0;
    unsigned wins = 0;
    unsigned losses = 0;
    unsigned draws = 0;
    unsigned lastOnline = 0;

    // fields() reads a player of a sector or battle, profile() one of a profile.
    void fields(Fields& f) override;
    void profile(Fields& f);

    int level() const;  // computed from the experience
};

// Whether a name is the key of a text, as are those of players whom the server plays: "CodeString.NPC.Patrol".
bool isNameKey(const std::string& name);
