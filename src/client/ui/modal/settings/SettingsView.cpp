/*
 * Builds the settings window from three panels: sound, language, and buttons that end or restart
 * the client or show the credits. Changes to the sound go straight to the presenter. Logging out,
 * repairing and switching the language all pass through leave, so that none of them interrupts a
 * battle without a question.
 */
#include "ui/modal/settings/SettingsView.h"

#include <cmath>

#include "Application.h"
#include "service/ExternalInterfaceAPI.h"
#include "service/language/Localization.h"
#include "ui/kit/Slider.h"
#include "ui/modal/credits/CreditsView.h"

void SettingsView::init() {
    constexpr double X = 25, WIDTH = 427, Y = 11;
    window("CodeString.SettingsView.Title", 455, 480);
    addSounds(*panel({X, 58, WIDTH, 182}, "CodeString.SettingsView.AudioSettingsTitle"));
    addLanguages(*panel({X, 248, WIDTH, 160}, "CodeString.SettingsView.LanguageSettingsTitle"));
    auto other = panel({X, 416, WIDTH, 88}, "CodeString.SettingsView.OtherSettingsTitle");
    // Decides only the button's text; the action is logOut in both cases.
    const bool hasLogin = ExternalInterfaceAPI::hasLogin();
    other->button(ButtonEnum::RED_A, {13, Y, 128, 40},
                  hasLogin ? "CodeString.SettingsView.LogOutBtn" : "CodeString.SettingsView.QuitBtn",
                  [this] { leave(ExternalInterfaceAPI::logOut); });
    other->button(ButtonEnum::GREEN_A, {149, Y, 128, 40}, "CodeString.SettingsView.RepairBtn",
                  [this] { leave(ExternalInterfaceAPI::refresh); });
    other->button(ButtonEnum::BLUE_A, {285, Y, 128, 40}, "CodeString.SettingsView.Credits", [this] {
        showView<CreditsView>();
        destroy();
    });
}

// Ends or restarts the client. During a battle, asks first.
void SettingsView::leave(const Action& end) {
    // Outside a battle the action runs at once. Otherwise it is handed to the Yes button, and the
    // dialog also gets the condition, as the battle may end while the question is open.
    if (!_presenter->fights()) return end();
    showConfirmation("IN COMBAT", "CodeString.SettingsView.LeaveBattle",
                     {{"CodeString.Shared.YesBtn", end, ButtonEnum::RED_A}, {"CodeString.Shared.NoBtn"}},
                     [this] { return _presenter->fights(); });
}

void SettingsView::addSounds(Widget& panel) {
    using Presenter = IUIPresenter;
    // Static, because the actions below keep references to its entries and run after this function
    // has returned. The member pointers let one loop build the controls for music and for effects.
    static constexpr struct {
        const char* key;
        bool (Presenter::*isMuted)() const;
        void (Presenter::*toggle)();
        double (Presenter::*volume)() const;
        void (Presenter::*setVolume)(double);
    } SOUNDS[] = {{"CodeString.SettingsView.Music", &Presenter::isMusicMuted, &Presenter::toggleMusicMute,
                   &Presenter::musicVolume, &Presenter::setMusicVolume},
                  {"CodeString.SettingsView.SoundEffects", &Presenter::isSFXMuted, &Presenter::toggleSFXMute,
                   &Presenter::sfxVolume, &Presenter::setSFXVolume}};
    constexpr double X = 13, STEP = 74, FULL = 100;
    double y = 10;
    for (auto& sound : SOUNDS) {
        auto tick = panel.button(ButtonEnum::CHECKBOX_LARGE, {X, y, 0, 0}, "", {});
        // The box is ticked when the sound is on, the opposite of what isMuted returns.
        tick->setSelected(!(_presenter.get()->*sound.isMuted)());
        // The action is stored in the button itself, so it holds a plain pointer; a shared one
        // would keep the button alive through its own action.
        tick->action = whileAlive(this, [this, &sound, box = tick.get()] {
            (_presenter.get()->*sound.toggle)();
            box->setSelected(!box->selected());
        });
        tick->reach(*panel.label(Look::H4.left(), {X + 36, y, 250, 26}, sound.key));
        // The slider doesn't exist yet while its handler is made, so the handler remembers the
        // index that the slider will get in _volumes: 0 for music, 1 for effects. It therefore has
        // to be appended exactly once per pass. The slider runs from 0 to 100 and the presenter
        // gets a fraction: 29 becomes 0.29.
        auto slider = panel.addChild(make<Slider>(
            Rectangle{X, y + 8, 401, 0}, "", 0, FULL, [](double value) { return std::to_string(int(value)); },
            [this, &sound, number = _volumes.size()] {
                (_presenter.get()->*sound.setVolume)(_volumes[number]->value() / FULL);
            }));
        // rounded, as 0.29 * 100 is a little less than 29
        slider->setValue(std::round((_presenter.get()->*sound.volume)() * FULL));
        _volumes.push_back(slider);
        y += STEP;
    }
}

void SettingsView::addLanguages(Widget& panel) {
    // This table needn't outlive the call, unlike that of the sounds: the actions copy the tag's
    // pointer, which refers to a string literal.
    constexpr struct {
        const char *key, *tag, *flag;
    } LANGUAGES[] = {{"CodeString.SettingsView.English", "en", "Flag_En_Icon.png"},
                     {"CodeString.SettingsView.French", "fr", "Flag_Fr_Icon.png"},
                     {"CodeString.SettingsView.Spanish", "es", "Flag_Es_Icon.png"},
                     {"CodeString.SettingsView.German", "de", "Flag_De_Icon.png"},
                     {"CodeString.SettingsView.Italian", "it", "Flag_It_Icon.png"}};
    constexpr double STEP = 82, FLAG = 48, TICK = 26;
    double x = 8;
    for (auto& language : LANGUAGES) {
        // Centers the flag in its column: (82 - 48) / 2 = 17, so the first one is at 8 + 17 = 25.
        // The box below is centered likewise, at 8 + 28 = 36.
        auto flag = panel.addChild(make<Widget>(), x + (STEP - FLAG) / 2, 10);
        flag->picture({0, 0, FLAG, FLAG}, language.flag);
        auto name = panel.label(Look::H5, {x, 60, STEP, 24}, language.key);
        const bool isPresent = application->LANGUAGE == language.tag;
        auto change = [this, tag = language.tag] { leave([=] { Localization::toggleLanguage(tag); }); };
        // The box of the present language gets an empty action, so clicking it can't start a
        // needless switch.
        auto tick = panel.button(ButtonEnum::CHECKBOX_LARGE, {x + (STEP - TICK) / 2, 90, 0, 0}, "",
                                 isPresent ? Action() : Action(change));
        tick->setSelected(isPresent);
        tick->reach(*flag);
        tick->reach(*name);
        x += STEP;
    }
}
