#include "ui/modal/battle/BattleStartView.h"

#include <algorithm>

#include "base/Numbers.h"
#include "game/entity/WorldDisplay.h"
#include "model/Simulation.h"
#include "platform/Image.h"
#include "platform/Shape.h"

void BattleStartView::update(int currentTick, int startTick) {
    _seconds = std::max(0, toInt((double(startTick) - currentTick) / Simulation::TICKS_A_SECOND));
    if (!_clock) return;
    show();
    _timer->reset();  // so that the next second ends a whole second from now
    _timer->start();
}

// During the countdown the player can already give orders: keys and the wheel go to the world, and so do clicks outside
// the picture.
void BattleStartView::init() {
    mouseEnabled = false;
    _frame = image("CombatCountdownBGBMD", {})->extent();
    auto cover = addChild(make<Container>());
    cover->drawing().fill(0, 0).rectangle(0, 0, _frame.width, _frame.height);
    cover->mouseWheel.add(on<&BattleStartView::onWheel>(this));
    label(Look::H3, {20, 24, _frame.width - 40, 30}, "CodeString.BattleBegin.Count");
    _clock = label(Look::TITLE.middle().of(38), {20, 63, _frame.width - 40, 66});
    _presenter->addStartListener(on<&View::destroy>(this));
    _timer->tick.add(on<&BattleStartView::onTimer>(this));
    _timer->start();
    show();
}

// The world isn't shaded, as the player looks at both sides during the countdown.
void BattleStartView::addEffects() {
    _effects = {EffectFactory::resizeEffect(),
                EffectFactory::genericMoveEffect(Direction::UP, Direction::UP, 0.5, 0.3)};
}

void BattleStartView::inject(Context& context) {
    PresentedView::inject(context);
    context.fill(_world);
}

void BattleStartView::onWheel(MouseEvent& event) {
    _world->root()->mouseWheel.dispatch(event);
}

void BattleStartView::onTimer() {
    _seconds = std::max(0, _seconds - 1);
    show();
}

void BattleStartView::show() {
    _clock->setPlain((_seconds < 10 ? "00:00:0" : "00:00:") + std::to_string(_seconds));
}
