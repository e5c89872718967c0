#pragma once
#include <algorithm>

#include "Application.h"
#include "enum/ToastEnum.h"
#include "pavrel/View.h"
#include "ui/kit/Formation.h"
#include "ui/kit/ProgressBar.h"

// The key of what the player reads about an AllianceResponseEnum, or empty. It may have taken him out of his alliance.
const char* hearOfAlliance(int result);

// The panels around the world. Each is laid out for 1280 x 800: smaller windows shrink it, larger ones leave the room
// to the world. It stays while the player goes from place to place, unless it says otherwise.
template <class Interface>
class HudView : public PresentedView<Interface> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }
    bool screenshotBlocker() const override { return true; }
    void onEscapePressed() override {}

protected:
    void onStateChange(const std::string&) override {}

    // Where its corner lies on a stage of that size, at that scale.
    using Corner = Point (*)(double width, double height, double scale);
    void pin(Corner corner, bool alsoInTraining = false) {
        _corner = corner;
        this->_mute = true;
        if (!alsoInTraining && this->_presenter->inFTE()) this->setVisible(false);  // its guide shows it
    }
    void addEffects() override {
        this->_effects = {EffectFactory::repositionEffect([this](double width, double height) {
            this->setScale(application->SCALE);
            return _corner(width, height, application->SCALE);
        })};
    }
    // While a building is in the player's hand, nothing else of it can be pressed, nor lights up.
    void alwaysTake(const Interactive& part) { _taken.push_back(&part); }
    Interactive* find(Point own) override {
        Interactive* found = PresentedView<Interface>::find(own);
        if (this->_presenter->hudEnabled()) return found;
        bool pressed = false;
        for (const Interactive* one = found; one; one = one->parent()) {
            if (std::ranges::count(_taken, one)) return found;
            pressed |= one->handCursor;
        }
        return pressed ? this : found;
    }

    // What the server tells of the player's alliance, at home and in sectors.
    void onAllianceMessage(int result) {
        const char* told = hearOfAlliance(result);
        if (*told) this->showToast(ToastEnum::ALLIANCE, nullptr, {told});
    }

private:
    std::vector<const Interactive*> _taken;
    Corner _corner = [](double, double, double) { return Point{}; };
};

std::string shortTime(double milliseconds, int parts = 2);

// A picture in a frame of 60 x 60, with words above, in and below it: a work under way, a trade contract.
class Slot : public Widget {
public:
    static constexpr double SIZE = 60;
    Slot(const std::string& skin, Point at);
    std::shared_ptr<Label> text(const Look& look, double y, const std::string& key = "", double width = SIZE + 18,
                                int lines = 1);            // a click on it is one on the frame
    std::shared_ptr<Image> show(const std::string& art);   // of the interface library, in its middle
    std::shared_ptr<Image> badge(const std::string& art);  // it sticks out at the upper right corner

    const std::shared_ptr<BitmapButton> frame;
    const std::shared_ptr<ImageComponent> icon;
};
