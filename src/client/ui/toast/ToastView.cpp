/*
 * Lays out a notice on a background image, whose size becomes the frame. The area left for texts
 * is kept in `_words`: the constructor sets it, a picture at the side narrows it, and each text is
 * placed in it at the moment it is added.
 */
#include "ui/toast/ToastView.h"

#include <cmath>

#include "controller/sound/SoundController.h"
#include "platform/Image.h"

ToastView::ToastView(const std::string& background) {
    constexpr double MARGIN = 20;
    mouseEnabled = mouseChildren = false;
    _mute = true;
    _frame = image(background, {})->extent();
    // With a frame of 400 by 150, this leaves 360 by 126 for the texts.
    _words = {MARGIN, 12, _frame.width - 2 * MARGIN, _frame.height - 24};
}

void ToastView::showPicture(const std::string& path) {
    constexpr double SIZE = 126, GAP = 14;
    const double top = (_frame.height - SIZE) / 2;
    picture({_words.x, top, SIZE, SIZE}, path);
    // Moves the texts past the picture: from x = 20 to 160, and 140 narrower. A second call would
    // move them again.
    _words = {_words.x + SIZE + GAP, top + 20, _words.width - SIZE - GAP, SIZE - 20};
    _beside = true;
}

void ToastView::showBanner(const std::string& path) {
    constexpr double TOP = 50;
    picture({_words.x, TOP, _words.width, _frame.height - TOP - 12}, path);
}

std::shared_ptr<Label> ToastView::title(std::uint32_t color, const std::string& key) {
    constexpr double HEIGHT = 40;
    const Look look = Look::H1.in(color);
    return label(_beside ? look.left() : look, {_words.x, _words.y, _words.width, HEIGHT}, key);
}

std::shared_ptr<Label> ToastView::message(const std::string& key) {
    constexpr double TITLE = 42;
    const Look look = Look::H3.of(20).in(0xF0F0F0).broken();
    // Begins 2 below the title's box, which is 40 high.
    return label(_beside ? look.left() : look, {_words.x, _words.y + TITLE, _words.width, _words.height - TITLE}, key);
}

void ToastView::init() {
    if (!sound.empty()) SoundController::instance().playSound(sound, 0.5);
}

void ToastView::addEffects() {
    _effects = {EffectFactory::repositionEffect([this](double width, double) {
                    return Point{std::round((width - _frame.width) / 2), 90};
                }),
                EffectFactory::alphaEffect(0, 1, 0, 0.3, 0.3)};
}
