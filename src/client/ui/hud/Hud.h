#pragma once
#include <algorithm>

#include "Application.h"
#include "enum/ToastEnum.h"
#include "pavrel/View.h"
#include "ui/kit/Formation.h"
#include "ui/kit/ProgressBar.h"

enum class AllianceResponseEnum : int;

// Returns the text key of the notice about `result`, or an empty text if there is none. If the player has left his
// alliance or was removed from it, also clears what CurrentUser holds of the alliance.
const char* hearOfAlliance(AllianceResponseEnum result);

// The base of the panels around the world. They are laid out for a stage of 1280 x 800: on a smaller one they shrink
// (at most to 63 %), on a larger one they keep their size. By default a panel stays open when the player moves between
// starbase, sector and battle.
template <class Interface>
class HudView : public PresentedView<Interface> {
public:
    ViewEnum type() const override { return ViewEnum::UI; }
    bool screenshotBlocker() const override { return true; }
    void onEscapePressed() override {}

protected:
    void onStateChange(const std::string&) override {}

    // Returns the position of the panel's upper left corner for a stage of this size, at this scale of the interface.
    using Corner = Point (*)(double width, double height, double scale);
    void pin(Corner corner) {
        pinAlsoInTraining(corner);
        // the tutorial shows each panel when it is needed
        if (this->_presenter->inFTE()) this->setVisible(false);
    }
    void pinAlsoInTraining(Corner corner) {
        _corner = corner;
        this->_mute = true;
    }
    void addEffects() override {
        this->_effects = {EffectFactory::repositionEffect([this](double width, double height) {
            this->setScale(application->SCALE);
            return _corner(width, height, application->SCALE);
        })};
    }
    // Names a part whose buttons also work while the panels are disabled: while a building is being placed or moved,
    // and in some steps of the tutorial. All other buttons neither react nor light up then.
    void alwaysTake(const Interactive& part) { _alwaysEnabled.push_back(&part); }
    Interactive* find(Point own) override {
        Interactive* found = PresentedView<Interface>::find(own);
        if (this->_presenter->hudEnabled()) return found;
        bool pressed = false;
        for (const Interactive* one = found; one; one = one->parent()) {
            if (std::ranges::count(_alwaysEnabled, one)) return found;
            pressed |= one->handCursor;
        }
        return pressed ? this : found;
    }

    // Shows a notice about the player's alliance. StarbaseView and SectorView register this function as a listener.
    void onAllianceMessage(AllianceResponseEnum result) {
        const char* told = hearOfAlliance(result);
        if (*told) this->showToast(ToastEnum::ALLIANCE, nullptr, {told});
    }

private:
    std::vector<const Interactive*> _alwaysEnabled;
    Corner _corner = [](double, double, double) { return Point{}; };
};

std::string shortTime(double milliseconds, int parts = 2);

// A picture in a frame of 60 x 60 with texts above, in and below it, for example a work under way or a trade contract.
class Slot : public Widget {
public:
    static constexpr double SIZE = 60;
    Slot(const std::string& skin, Point at);
    std::shared_ptr<Label> text(const Look& look, double y, const std::string& key = "", double width = SIZE + 18,
                                int lines = 1);            // a click on the text presses the frame
    std::shared_ptr<Image> show(const std::string& art);   // centres a picture of the interface library
    std::shared_ptr<Image> badge(const std::string& art);  // adds a picture that sticks out at the upper right corner

    const std::shared_ptr<BitmapButton> frame;
    const std::shared_ptr<ImageComponent> icon;
};
