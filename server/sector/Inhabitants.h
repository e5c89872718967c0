#pragma once
#include "model/starbase/BaseVO.h"
#include "server/Missions.h"
#include "server/sector/Sector.h"

class Random;

// What the server puts into its sectors: gates, depots, wrecks, fleets of its own, and what missions ask captains for.
class Inhabitants {
public:
    explicit Inhabitants(const Rules& rules) : _rules(rules) {}

    void settle(Sector& sector);  // alike each time, until a captain's fleet has been there
    void renew(Sector& sector);   // somebody comes where somebody fell

    // What he has to do there lies around it: his base, or the sector's center.
    Point middleFor(const Account& captain, const Sector& sector) const;

    // A marker to fly to, or a fleet to beat, near the captain's base or its gate. He alone sees it.
    std::shared_ptr<Body> targetOf(const Errand& errand, const Account& captain, Sector& sector) const;

    std::shared_ptr<Body> fleet(Sector& sector, const std::string& id, const std::shared_ptr<PlayerVO>& player,
                                int level, Point place) const;

    static constexpr double NEAR = BaseVO::NEIGHBOURHOOD;
    Point placeNear(const Sector& sector, Point middle, double farthest = NEAR) const;  // a free one
    double sizeOf(const Sector& sector) const;

private:
    std::shared_ptr<Body> thing(const Sector& sector, int type, const std::string& name, Point place) const;
    std::shared_ptr<Body> wreck(const Sector& sector, int number, Random& random) const;
    std::shared_ptr<Body> patrol(Sector& sector, int number, Random& random) const;
    Point somewhere(const Sector& sector, Random& random) const;

    const Rules& _rules;
    int _latest = 1000;  // newcomer's number
};
