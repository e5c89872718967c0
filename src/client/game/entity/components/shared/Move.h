#pragma once
#include <deque>

#include "base/Geometry.h"
#include "base/Object.h"
#include "enum/EntityMoveEnum.h"

// The movement of an entity: straight to a place until a given tick, or along positions that the server sends for each
// tick.
class Move : public Object {
public:
    explicit Move(EntityMoveEnum type) : type(type) {}

    const EntityMoveEnum type;

    // Moves straight to a place. If `relative`, x and y are an offset from the entity to which this one is linked.
    // Repeating a call doesn't restart the movement.
    void setPointToPoint(double x, double y, int startTick, int endTick, bool relative = false);

    void reckon();  // recomputes `time` after the simulation clock was set

    // The server's data for the time between two ticks.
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

    bool moving = false;            // for ships in battle, also during a short wait for the next position
    bool lerping = false;           // moving to the server's position for a tick
    bool underWay = false;          // for ships in battle: has moved since it last rested
    bool directionChanged = false;  // a new movement starts in the next frame
    bool relative = false;
    bool destroyOnComplete = false;  // removes an attack when it arrives
    int fadeOut = 0;                 // tick from which an attack fades; 0 for never

    // The present movement, or the part of it until the next tick.
    int startTick = 0;
    int endTick = 0;
    double time = 0;       // seconds since it began
    double totalTime = 0;  // seconds that it takes
    double rotation = 0;   // heading that the server has sent
    Point velocity;
    Point start;
    Point delta;
    Point target;

    // The end of a straight movement. For the player's ships and fleets, the place to which he has sent them, even
    // before the server follows the order. (0, 0) stands for none: ships in battle forget it when they arrive.
    Point destination;
    Point reached;  // the last destination at which a ship in battle has arrived

private:
    void begin(int startTick, int endTick);

    std::deque<Update> _updates;
};
