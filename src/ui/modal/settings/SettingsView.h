#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class Slider;

// Sound, language, and what only the host page can do. Each change holds at once.
class SettingsView : public PresentedView<IUIPresenter> {
    void init() override;
    void addSounds(Widget& panel);
    void addLanguages(Widget& panel);

    std::vector<std::shared_ptr<Slider>> _volumes;
};
