#pragma once
#include "model/starbase/BaseVO.h"
#include "server/Missions.h"
#include "server/sector/Sector.h"

class Random;

// Fills the sectors with gates, depots, wrecks, patrols and traders, and with the targets of missions.
class Inhabitants {
public:
    explicit Inhabitants(const Rules& rules) : _rules(rules) {}

    // Adds the first bodies: the same after each start, until a captain's fleet has been in the sector. From then on,
    // the bodies that isReplaced() names are saved. A new kind of body that can vanish belongs there, too, or it comes
    // back after each restart; and into renew(), or the sectors that are saved already never get one.
    void settle(Sector& sector);
    // Each minute: adds one wreck and one fleet if some are missing. In a full sector, a fleet makes room if there are
    // too many of its kind.
    void renew(Sector& sector);
    // Lets a patrol or trader repair some damage, and fly to a random place not too far away.
    static void roam(Sector& sector, Body& body, int tick);

    // The target of a mission: a marker to fly to or a fleet to beat, near Sector::middleFor() or the gate next to it.
    // Only the mission's captain sees it.
    std::shared_ptr<Body> targetOf(const Errand& errand, const Account& captain, Sector& sector) const;

    static constexpr double NEAR = BaseVO::NEIGHBOURHOOD;
    // A random place, free if possible. Its distance from `middle` is between half of `farthest` and `farthest`; near
    // the sector's edge it can be less.
    static Point placeNear(const Sector& sector, Point middle, double farthest = NEAR);

private:
    std::shared_ptr<Body> makeBody(const Sector& sector, SectorEntityTypeEnum type, const std::string& name,
                                   Point place) const;
    std::shared_ptr<Body> wreck(const Sector& sector, int number, Random& random) const;
    std::shared_ptr<Body> patrol(Sector& sector, int number, bool trader, Random& random) const;

    const Rules& _rules;
};

// The body of a fleet that the server plays. Its owner becomes known in the sector; the body isn't there yet.
std::shared_ptr<Body> makeFleet(Sector& sector, const std::string& id, const std::shared_ptr<PlayerVO>& owner,
                                int level, Point place, const Rules& rules);
