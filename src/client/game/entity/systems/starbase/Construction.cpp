/*
 * Plays the animation of a construction ship as a state machine: the ship fades in, lowers its
 * beams, works, and fades out after the beams have gone dark. All steps are counted in calls of
 * advanceState, not in seconds, so the speed depends on how often it is called.
 */
#include "game/entity/systems/starbase/Construction.h"

#include <cmath>

#include "controller/sound/SoundController.h"
#include "enum/AudioEnum.h"
#include "enum/TypeEnum.h"
#include "game/entity/IRender.h"
#include "game/entity/components/shared/Animation.h"
#include "game/entity/components/shared/VCList.h"
#include "orv/Entity.h"
#include "platform/DisplayObject.h"

namespace {

Animation& animationOf(const std::shared_ptr<Entity>& part) {
    return *part->get<Animation>();
}

}  // namespace

Construction::Construction(Parts parts, Entity& ship, Entity& owner, double scale, double y, bool underWay)
    : _parts(std::move(parts)), _owner(shared(owner)), _scale(scale), _y(y) {
    if (!underWay) return;
    // Skips the arrival when work is already going on. The beams need their renders by now,
    // because grow uses them directly.
    grow(scale);
    ship.get<Animation>()->setAlpha(1);
    setState(STABLE);
}

// Makes the beams and the glow pulse: their alpha is a triangle wave with a period of 200 counts. The second beam joins
// in when the first one has reached the ground.
void Construction::pulse(double count) {
    _pulse = count;
    // Counts of 0, 50, 100 and 150 give 0, 0.5, 1 and 0.5. The second beam starts at count 100
    // with 1 - 1 = 0, so it doesn't flash.
    const double alpha = std::abs(int(count / 100) % 2 - std::fmod(count, 100) / 100);
    animationOf(_parts.beam).setAlpha(alpha);
    animationOf(_parts.glow).setAlpha(alpha);
    animationOf(_parts.beam2).setAlpha(state() == STABLE ? 1 - alpha : 0);
}

void Construction::grow(double scale) {
    _beamLength = scale;
    for (auto& beam : {_parts.beam, _parts.beam2}) animationOf(beam).render()->display().setScaleY(scale);
}

bool Construction::fadeBeams() {
    bool dark = true;
    for (auto& part : {_parts.beam, _parts.beam2, _parts.glow}) {
        // The limit makes each alpha end at exactly 0, which the comparison below needs.
        const double alpha = std::max(0.0, animationOf(part).alpha() - 0.1);
        animationOf(part).setAlpha(alpha);
        dark &= alpha == 0;
    }
    return dark;
}

void Construction::hover(Animation& ship) {
    constexpr double HEIGHT = 2;
    _hover += 0.1;
    for (Animation* part : {&animationOf(_parts.glow), &ship})
        part->render()->display().setY(_y + HEIGHT * std::sin(_hover));
}

bool Construction::advanceState(Entity& entity) {
    Animation& ship = *entity.get<Animation>();
    switch (state()) {
        case BEGIN:
            ship.setAlpha(std::min(1.0, ship.alpha() + 0.05));
            if (ship.alpha() == 1) setState(BEAM_DESCEND);
            break;
        case BEAM_DESCEND:
            // The pulse is 0 only in the first call of this state, so the sound plays once.
            if (_pulse == 0) SoundController::instance().playSound(AudioEnum::AFX_BLD_CONSTRUCTION_START, 0.6);
            pulse(_pulse + 2);
            grow(std::min(_scale, _beamLength + 0.05));
            // At 2 per call, this takes 50 calls.
            if (_pulse >= 100) setState(STABLE);
            break;
        case STABLE:
            pulse(_pulse + 1.5);
            break;
        case BEAM_ASCEND:
            if (!fadeBeams()) break;
            SoundController::instance().playSound(AudioEnum::AFX_BLD_CONSTRUCTION_COMPLETE, 1);
            setState(END);
            break;
        case END:
            ship.setAlpha(ship.alpha() - 0.1);
            if (ship.alpha() > 0) break;
            // DONE is set before the component is removed, so further calls do nothing. Returning
            // here also skips hover, which needs the glow that destroy() lets go.
            setState(DONE);
            if (auto owner = _owner.lock()) owner->get<VCList>()->removeComponentType(TypeEnum::BUILDING_CONSTRUCTION);
            return false;
        default:
            return true;
    }
    hover(ship);
    return true;
}
