/*
 * Builds a window whose height follows its text, then hangs two buttons and a figure on its
 * outside. The tips are laid out first because their heights decide the window's. Both ways out
 * end in destroy: one skips the tutorial, the other asks the presenter for the next step.
 */
#include "ui/fte/FTETipView.h"

#include <algorithm>

void FTETipView::init() {
    constexpr double WIDTH = 560, FACE = 286, FACE_HEIGHT = 430, FOOT = 48, HALF = 270, FIRST = 89, APART = 13;
    auto tips = make<Widget>();
    double y = FIRST;
    for (const char* tip : {"CodeString.FTETipView.Tip1", "CodeString.FTETipView.Tip2", "CodeString.FTETipView.Tip3",
                            "CodeString.FTETipView.Tip4", "CodeString.FTETipView.Tip5"}) {
        tips->image("FTEBulletBMD", {43, y, 0, 0});
        y += tips->label(Look::BODY.of(16), {58, y - 5, 475, 100}, tip)->textHeight() + APART;
    }
    window("CodeString.FTETipView.Title", WIDTH, y);
    addChild(tips);
    const double foot = _frame.height, left = _frame.width - WIDTH;
    // Puts the figure's feet level with the lower edge of the buttons. With foot at 300, top is
    // 300 + 48 - 430 = -82, so the figure rises 82 above the window, and the frame set below must
    // start there.
    const double top = foot + FOOT - FACE_HEIGHT;  // the figure is taller than the window
    image("RerudaBMD", {-FACE, top, 0, 0});
    auto choice = [&](const char* skin, double x, const char* key, Action action) {
        button(skin, {x, foot + 4, HALF, FOOT - 4}, key, std::move(action))->setLook(Look::H1);
    };
    choice(ButtonEnum::BLUE_A, left, "CodeString.FTETipView.PlayNow", [this] { skip(); });
    choice(ButtonEnum::GREEN_A, _frame.width - HALF, "CodeString.FTETipView.Training", [this] {
        _presenter->fteNextStep();
        destroy();
    });
    _frame = {-FACE, std::min(0.0, top), FACE + _frame.width, std::max(foot + FOOT, FACE_HEIGHT)};
}

void FTETipView::onClose() {
    constexpr const char* SKIP = "CodeString.FTE.SkipTutorialBtn";
    showConfirmation(SKIP, "CodeString.FTE.SkipTutorialBody",
                     {{SKIP, [this] { skip(); }}, {"CodeString.Shared.CancelBtn"}});
}

void FTETipView::skip() {
    _presenter->fteSkip();
    destroy();
}
