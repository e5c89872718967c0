/*
 * Gives fleets their directional sprite and creates or destroys thruster entities as they move. A
 * fleet is turned once when its node joins the list, and after that update() reads its Move each
 * frame, decides whether the engines burn and turns it while it moves. Fleet::thrusters is the
 * state that carries over between frames: an empty list means that the engines are off.
 */
#include "game/entity/systems/sector/FleetSystem.h"

#include "game/entity/BattleUtils.h"
#include "game/entity/components/sector/Fleet.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/Detail.h"
#include "game/entity/components/shared/Move.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/factories/VFXFactory.h"
#include "model/prototype/PrototypeModel.h"

void FleetSystem::inject(Context& context) {
    context.fill(_vfxFactory);
}

void FleetSystem::addToGame(Game& game) {
    _fleets = follow<FleetNode>(game, on<&FleetSystem::onShown>(this), on<&FleetSystem::onHidden>(this));
}

void FleetSystem::onShown(FleetNode& node) {
    turn(node);
}

// The list is emptied before its thrusters are destroyed, so a repeated call finds nothing to do.
// update() relies on this when it calls here on each frame without flames.
void FleetSystem::onHidden(FleetNode& node) {
    for (auto& thruster : std::exchange(node.fleet->thrusters, {})) _vfxFactory->destroyEntity(*thruster);
}

void FleetSystem::update(double) {
    constexpr double LONG = 5, BEGIN = 1.5, END = 0.3;  // seconds
    for (FleetNode& node : *_fleets) {
        const Move& move = *node.move;
        // With a totalTime of 8, the engines burn while time is between 1.5 and 7.7; a movement of
        // 4 seconds shows no flames.
        const bool burns =
            move.moving && move.totalTime >= LONG && move.time > BEGIN && move.time < move.totalTime - END;
        if (!burns)
            onHidden(node);
        else if (node.fleet->thrusters.empty())
            burn(node);
        if (move.moving) turn(node);
        for (auto& thruster : node.fleet->thrusters) BattleUtils::instance().moveToAttachPoint(*node.entity, *thruster);
    }
}

void FleetSystem::burn(FleetNode& node) {
    for (const char* side : {"ThrusterBackwardLeft", "ThrusterBackwardRight"})
        for (const auto& point : BattleUtils::instance().attachPointsOf(*node.detail->prototypeVO, side))
            if (auto thruster = _vfxFactory->createThruster(*node.entity, point, true))
                node.fleet->thrusters.push_back(thruster);
}

void FleetSystem::turn(FleetNode& node) {
    node.animation->setLabel(node.detail->spriteName() + "_" +
                             std::to_string(BattleUtils::headingFrame(node.position->rotation())));
}
