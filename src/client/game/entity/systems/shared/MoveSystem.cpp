#include "game/entity/systems/shared/MoveSystem.h"

#include <cmath>
#include <utility>

#include "Place.h"
#include "enum/CategoryEnum.h"
#include "enum/EntityMoveEnum.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "model/Simulation.h"
#include "model/fleet/FleetModel.h"

namespace {

// Called when a ship in battle rests. If it hasn't moved yet, it still has to go where the player has sent it.
void forgetDestination(Move& move) {
    if (std::exchange(move.underWay, false)) move.reached = std::exchange(move.destination, {});
}

void beginLeg(MoveNode& node) {
    Move& move = *node.move;
    Position& position = *node.position;
    move.directionChanged = false;
    move.start = position.point();
    move.delta = move.target - move.start;
    if (move.type == EntityMoveEnum::LERPING) {
        constexpr double STILL = 0.01;
        constexpr double BESIDE = 150;  // ships that are sent to the same place stop beside each other
        if (distance(move.start, move.target) > STILL)
            move.underWay = true;
        else if (distance(move.start, move.destination) <= BESIDE)  // elsewhere, the ship may have stopped to turn
            forgetDestination(move);
        return position.setTargetRotation(move.rotation);
    }
    // Fleets turn gradually. The last step before a fleet stops can be very short and lead in any direction, so the
    // fleet doesn't turn for it. The sector is drawn at a slant, which halves vertical distances: double them to
    // calculate the heading.
    constexpr double STEP = 30;
    const bool isFleet = node.detail->category == CategoryEnum::SHIP;
    if (isFleet && distance(move.start, move.target) < STEP) return position.setTargetRotation(position.rotation());
    const double heading = std::atan2((isFleet ? 2 : 1) * move.delta.y, move.delta.x);
    if (!isFleet) position.setRotation(heading);
    position.setTargetRotation(heading);
}

}  // namespace

void MoveSystem::inject(Context& context) {
    context.fill(_fleetModel);
}

void MoveSystem::addToGame(Game& game) {
    _game = &game;
    _nodes = game.getNodeList<MoveNode>();
}

void MoveSystem::update(double seconds) {
    if (seconds == 0) return;
    for (MoveNode& node : *_nodes) step(node, seconds);
}

void MoveSystem::step(MoveNode& node, double seconds) {
    Move& move = *node.move;
    Position& position = *node.position;
    const bool led = move.type == EntityMoveEnum::LERPING;
    if (move.answerTimeout > 0) {
        move.answerTimeout -= seconds;
        if (move.answerTimeout <= 0 && !move.underWay) move.destination = {};
    }
    if (led && !move.lerping && move.hasUpdate()) move.setNextUpdate();
    if (move.directionChanged) beginLeg(node);
    if (!move.moving || move.startTick > simulation->SIMULATED_TICK) return;

    move.time += seconds;
    const double share = std::min(move.totalTime, move.time) / move.totalTime;
    if (move.fadeOut > 0 && node.detail->category == CategoryEnum::ATTACK && simulation->SIMULATED_TICK >= move.fadeOut)
        node.animation->setAlpha(1.05 - share);
    if (position.rotation() != position.targetRotation()) {
        constexpr double TURNS = 0.6;  // share of the turn per second
        position.turn(led ? share : std::min(move.time * TURNS, 1.0));
    }
    if (move.relative && position.linkedTo()) {
        move.start = position.linkedTo()->point();
        move.delta = move.target;
    }
    position.move(move.start + move.delta * share);
    if (move.time < move.totalTime) return;
    if (!led) return arrive(node);
    if (move.hasUpdate()) {  // the rest of the frame belongs to the next movement
        double left = move.time - move.totalTime;
        move.setNextUpdate();
        move.time = left;
        return step(node, 0);
    }
    move.lerping = false;
    constexpr double STANDS = 0.5;  // seconds without an update after which the entity counts as resting
    if (position.point() != move.destination && move.time - move.totalTime <= STANDS) return;
    move.moving = false;
    forgetDestination(move);
}

void MoveSystem::arrive(MoveNode& node) {
    node.move->moving = false;
    if (isInSector() && node.entity->has<Owned>()) _fleetModel->updateFleet(nullptr);
    if (node.move->destroyOnComplete && node.detail->category == CategoryEnum::ATTACK)
        _game->removeEntity(*node.entity);
}
