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

    // Sends a ship in battle to a place. Returns false if it is on its way there already.
    bool sendTo(Point place);
    static constexpr double SAME_PLACE = 10;  // orders for places that differ less, in x and in y, count as repeated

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

    // For ships in battle.
    bool underWay = false;     // has moved since it last rested
    Point reached;             // the last destination at which it has arrived
    double answerTimeout = 0;  // seconds after which it forgets an order to go to `reached` again, unless it moves

private:
    void begin(int startTick, int endTick);

    std::deque<Update> _updates;
};
