#pragma once
#include "base/Geometry.h"
#include "model/player/PlayerVO.h"
#include "server/battle/Fight.h"
#include "service/server/incoming/data/SectorRecords.h"

// A battle as the state file keeps it: who fights whom, where, and how far they have come.
struct SavedBattle : Object {
    struct Party : Object {
        std::shared_ptr<SectorEntityData> body = make<SectorEntityData>();
        std::shared_ptr<PlayerVO> player = make<PlayerVO>();
        bool lent = false;
        Fight::Side side = Fight::ATTACKERS;
        int leaves = 0;
        bool gone = false;
        bool awaited = false;

        void fields(Fields& f, int version);
    };
    struct Unit : Object {
        std::string id;
        std::string body;  // id of the fleet or base that the unit belongs to
        Point place;
        double heading = 0;
        double health = 0, shield = 0;  // shares, 0 to 1: their full values may have grown after a restart
        bool inPoints = false;          // `health` comes from an older server, which saved points
        bool heart = false;
        int fell = -1;
        bool gone = false;
        bool moves = false;  // the ship was on its way to `goal`
        Point goal;

        void fields(Fields& f, int version);
    };

    std::string key;
    std::string sector;
    double startTime = 0;  // milliseconds since 1970
    std::string mission;
    bool simulated = false;
    int now = 0, begins = 0;  // ticks
    std::vector<std::shared_ptr<Party>> parties;
    std::vector<std::shared_ptr<Unit>> units;

    void fields(Fields& f, int version);
};
