#pragma once
#include "pavrel/View.h"
#include "ui/kit/ProgressBar.h"

class AssetModel;
class FleetVO;
class IPrototype;
struct AssetVO;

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
    void pin(Corner corner) {
        _corner = corner;
        this->_mute = true;
        this->setVisible(!this->_presenter->inFTE());
    }
    void addEffects() override {
        this->_effects = {EffectFactory::repositionEffect([this](double width, double height) {
            const double scale = hudScale(width, height);
            this->setScale(scale);
            return _corner(width, height, scale);
        })};
    }
    // Nothing of it can be pressed while a building is in the player's hand.
    Action gated(Action action) {
        return [this, action = std::move(action)] {
            if (this->_presenter->hudEnabled()) action();
        };
    }

private:
    static double hudScale(double width, double height);
    Corner _corner = [](double, double, double) { return Point{}; };
};

double scaleOfHud(double width, double height);
template <class Interface>
double HudView<Interface>::hudScale(double width, double height) {
    return scaleOfHud(width, height);
}

// A window that may have a line in ui/Screens.cpp: its button is alive as soon as it has one.
bool hasWindow(const std::string& name);
void openWindow(const std::string& name);

std::string smallImage(const IPrototype& item);
std::string shortTime(double milliseconds, int parts = 2);

// A picture in a frame of 60 x 60, with words above, in and below it: a work under way, a trade contract.
class Slot : public Widget {
public:
    static constexpr double SIZE = 60;
    Slot(const std::string& skin, Point at);
    std::shared_ptr<Label> text(const Look& look, double y, const std::string& key = "", double width = SIZE + 18);
    void show(const std::string& art);  // of the interface library

    const std::shared_ptr<BitmapButton> frame;
    const std::shared_ptr<ImageComponent> icon;

private:
    std::shared_ptr<Image> _art;
};

// Six hexagons round a middle, each with its ship and its damage. A choice brings its ships' ids.
class Formation : public Widget {
public:
    Formation(Point at, std::function<void(const std::string& ship)> chosen = {});
    void show(const FleetVO* fleet, const std::vector<std::string>& selected = {});

private:
    const std::function<void(const std::string&)> _chosen;
    std::shared_ptr<Widget> _ships;
};
