/*
 * Drives state machines and tweens once per update. A machine that returns false costs only a
 * building its entity; for other categories the result has no effect, and the machine is called
 * again in the next update.
 */
#include "game/entity/systems/shared/WorldSystems.h"

#include "enum/CategoryEnum.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/FSM.h"
#include "platform/Tween.h"

void FSMSystem::addToGame(Game& game) {
    _game = &game;
    _nodes = game.getNodeList<FSMNode>();
}

void FSMSystem::update(double) {
    for (FSMNode& node : *_nodes)
        if (!node.fsm->advanceState(*node.entity) && node.detail->category == CategoryEnum::BUILDING)
            _game->removeEntity(*node.entity);
}

void TweenSystem::update(double seconds) {
    TweenManual::updateAll(seconds);
}

void TweenSystem::removeFromGame(Game&) {
    TweenManual::killAll();
}
