/*
 * Puts animation frames, scales, texts and colours into the display objects of entities. Plain
 * pictures take the frame they are given, while a bar fetches two pictures itself and turns
 * horizontal scale into its filling.
 */
#include "game/entity/render/Render.h"

#include <algorithm>
#include <cmath>

#include "Application.h"
#include "game/entity/components/shared/Animation.h"
#include "model/asset/SpriteSheet.h"
#include "service/language/Localization.h"

// A null frame keeps the previous picture on show.
void Render::updateFrame(const std::shared_ptr<Texture>& frame, const Animation&) {
    if (frame) setTexture(frame);
}

void RenderSprite::updateFrame(const std::shared_ptr<Texture>& frame, const Animation&) {
    if (frame) _picture->setTexture(frame);
}

// Ignores the given frame and takes the first frame of two labels: for a label "Bar" these are
// "Bar" and "BarGreen".
void BarRender::updateFrame(const std::shared_ptr<Texture>&, const Animation& animation) {
    if (!animation.ready || !animation.spritePack) return;
    _frame->setTexture(animation.spritePack->getFrame(animation.label(), 0));
    _fill->setTexture(animation.spritePack->getFrame(animation.label() + "Green", 0));
    _fill->setScaleX(animation.scaleX);
}

// Only the horizontal scale counts, and setScaleX() passes it to the filling, so the frame keeps
// its size.
void BarRender::applyTransform(double, double scaleX, double, bool, double, double) {
    setScaleX(scaleX);
}

void BarRender::setText(const std::string& text) {
    constexpr double WIDTH = 62, HEIGHT = 22;
    constexpr std::uint32_t PALE = 0xECFFFF;
    // The text field is made at the first call, even for an empty text; the filling moves only
    // then.
    if (!_words) {
        _words = addChild(make<TextField>(WIDTH, HEIGHT), 3, -2);
        _words->setDefaultFormat({.font = application->TEXT_FONT, .size = 12, .align = Align::CENTER});
        _words->setTextColor(PALE);
        _words->setFilters({Filter::glow(0x050A12, 1, 3, 3)});  // a dark outline, readable on the filling
        _fill->move(3, 3);
    }
    if (!text.empty()) _words->setText(Localization::translate(text));
}

NameRender::NameRender() : TextField(WIDTH, HEIGHT) {
    setDefaultFormat({.size = FONT_SIZE, .bold = true, .align = Align::CENTER, .leading = -4});
    setFilters({Filter::glow(0x050A12, 1, 5, 4)});  // a dark outline, readable on any background
}

// Dark colours are mixed with white until they can be read against the sky.
void NameRender::setColor(std::uint32_t color) {
    constexpr double READABLE = 155, WHITE = 255;
    auto channel = [&](int shift) { return double(color >> shift & 255); };
    const double light = 0.3 * channel(16) + 0.59 * channel(8) + 0.11 * channel(0);
    // The share of white that lifts the weighted brightness to 155. Pure blue has 28.05, so the
    // share is 126.95 / 226.95 = 0.56, and red and green rise to 142. The maximum with 0 stops
    // brighter colours from being darkened.
    const double white = std::max(0.0, (READABLE - light) / (WHITE - light));
    std::uint32_t mixed = 0;
    for (int shift : {16, 8, 0}) mixed |= std::uint32_t(std::lerp(channel(shift), WHITE, white)) << shift;
    setTextColor(mixed);
}
