#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class Slider;

// Sound, language, and some actions of the host page, such as logging out. Changes take effect at once.
class SettingsView : public PresentedView<IUIPresenter> {
    void init() override;
    void addSounds(Widget& panel);
    void addLanguages(Widget& panel);
    void leave(const Action& end);

    std::vector<std::shared_ptr<Slider>> _volumes;
};
