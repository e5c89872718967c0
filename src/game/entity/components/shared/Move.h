#pragma once
#include <deque>

#include "base/Object.h"
#include "platform/Geometry.h"

// The way of an entity: straight to a place by a set tick, or along the positions that the server tells for each tick.
class Move : public Object {
public:
    explicit Move(int type) : type(type) {}

    const int type;  // EntityMoveEnum

    // A straight way. A relative one ends beside what the entity is linked to. One that is told again goes on.
    void setPointToPoint(double x, double y, int startTick, int endTick, bool relative = false);

    void reckon();  // how far it has come by the simulation's clock, which has been set

    // Where it is from one tick to the next.
    struct Update {
        Point place;
        Point velocity;
        double rotation = 0;
        int startTick = 0;
        int endTick = 0;
    };
    void addUpdate(const Update& update) { _updates.push_back(update); }
    bool hasUpdate() const { return !_updates.empty(); }
    void setNextUpdate();

    bool moving = false;            // a ship led by the server also waits for the next tick while it moves
    bool lerping = false;           // on its way to the position of a tick
    bool directionChanged = false;  // a new leg begins with the next frame
    bool relative = false;
    bool destroyOnComplete = false;  // ends an attack
    int fadeOut = 0;                 // the tick from which an attack fades; 0: never

    // The present leg.
    int startTick = 0;
    int endTick = 0;
    double time = 0;       // seconds since it began
    double totalTime = 0;  // that it takes
    double rotation = 0;   // as the server told it
    Point velocity;
    Point start;
    Point delta;
    Point target;

    // The end of a straight way, and of a battle's ship the place that its player has ordered.
    Point destination;

private:
    void begin(int startTick, int endTick);

    std::deque<Update> _updates;
};
