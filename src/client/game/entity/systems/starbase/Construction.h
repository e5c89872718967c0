#pragma once
#include "game/entity/components/shared/FSM.h"

class Animation;
class Entity;

// A small ship hovers over a building site, and works on it with two beams until the state BEAM_ASCEND is set.
class Construction : public FSM {
public:
    enum { BEGIN, BEAM_DESCEND, STABLE, BEAM_ASCEND, END, DONE };

    struct Parts {
        std::shared_ptr<Entity> beam, beam2, glow;
    };
    Construction(Parts parts, Entity& ship, Entity& owner, double scale, double y, bool underWay);
    void destroy() override { _parts = {}; }
    bool advanceState(Entity& entity) override;

private:
    void pulse(double count);
    void grow(double scale);
    bool fadeBeams();
    void hover(Animation& ship);

    Parts _parts;
    std::weak_ptr<Entity> _owner;
    const double _scale;
    const double _y;
    double _beamLength = 0.5;
    double _pulse = 0;
    double _hover = 0;
};
