#pragma once
#include <vector>

#include "game/entity/components/shared/FSM.h"

class BuildingVO;
class Image;

// The force field between two pylons. It has a piece every five cells; they light up from both ends to the middle.
class Forcefield : public FSM {
public:
    explicit Forcefield(const BuildingVO& wall) { measure(wall); }
    bool advanceState(Entity& entity) override;
    void adjustFieldLengths(const BuildingVO& wall) { measure(wall); }

private:
    void measure(const BuildingVO& wall);
    void goDark();

    int _count = 1;
    int _direction = 1;  // on the screen: 1 down to the right, -1 down to the left
    int _lit = 0;        // frames since it began to light up
    std::vector<std::shared_ptr<Image>> _pieces;
};
