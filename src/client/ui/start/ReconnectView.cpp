/*
 * Shows a picture with a full-width button beneath it that reloads the client.
 */
#include "ui/start/ReconnectView.h"

#include "service/ExternalInterfaceAPI.h"
#include "ui/kit/BitmapButton.h"

void ReconnectView::init() {
    constexpr double PICTURE = 350, BUTTON = 40, GAP = 5;
    _frame = {0, 0, 1024, PICTURE + GAP + BUTTON};
    picture({0, 0, _frame.width, PICTURE}, "LoadingScreen.png");
    auto again = button(ButtonEnum::GREEN_A, {0, PICTURE + GAP, _frame.width, BUTTON}, "RECONNECT", {});
    // Set after creation because the action needs the button itself; the raw pointer keeps the
    // button from owning itself, and disabling it prevents a second reload.
    again->action = [again = again.get()] {
        again->setEnabled(false);
        ExternalInterfaceAPI::reload();
    };
}

void ReconnectView::addEffects() {
    _effects = {EffectFactory::resizeEffect(), EffectFactory::simpleBackingEffect(1),
                EffectFactory::genericMoveEffect(Direction::UP, Direction::UP, 0.1, 0.1)};
}
