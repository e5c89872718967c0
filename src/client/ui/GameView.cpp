/*
 * Derives the interface's scale from the window's size, at the start and after each resize, and
 * then tells the presenter.
 */
#include "ui/GameView.h"

#include <algorithm>

#include "Application.h"
#include "platform/Stage.h"

void GameView::init() {
    stage().resize.add(on<&GameView::onResize>(this));
    // The signal reports only later changes, so the first size is applied here.
    onResize();
}

void GameView::onResize() {
    constexpr double SMALLEST = 0.63;
    // The tighter direction decides, so that both fit: ratios 0.9 and 0.7 give 0.7. Ratios 0.5 and
    // 0.8 give 0.63, and anything above 1 gives 1.
    application->SCALE =
        std::clamp(std::min(stage().width() / Application::MIN_SCREEN_X, stage().height() / Application::MIN_SCREEN_Y),
                   SMALLEST, 1.0);
    _presenter->changeResolution();
}
