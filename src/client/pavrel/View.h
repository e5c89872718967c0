#pragma once
#include "pavrel/EffectFactory.h"
#include "pavrel/ViewController.h"
#include "presenter/ICastovarPresenter.h"
#include "ui/kit/Kit.h"

class IPrototype;
class Timer;
struct ToastKind;

// A button of a question.
struct ButtonPrototype {
    std::string text;
    Action callback = {};
    const char* type = ButtonEnum::BLUE_A;
    bool doClose = true;  // if false, the question stays open after a click
};

// A text field of a question.
struct InputPrototype {
    std::string text = {};  // initial text
    int maxCharacters = 12;
    std::string allowed = {};  // characters that can be typed, written as in TextField::allowed
    std::string accept = "CodeString.Shared.OkBtn";
    bool canCancel = true;  // if false, closing the window also submits the text
};

// A screen: window, panel, notice or menu. Its creator sets the screen up and shows it. The screen is then injected,
// builds its content in init(), and appears with its effects. After destroy() no event reaches the screen or its parts,
// while it slides out.
class View : public Widget {
public:
    virtual void inject(Context&) {}
    virtual void init() = 0;
    void destroy() final;  // closes the screen; further calls do nothing

    // For questions, whose subject may end while they are open: the screen closes when `lasts` returns false. From then
    // on, its buttons do nothing.
    //     view.stayOpenWhile(whileAlive(this, [this] { return _presenter->fights(); }));
    void stayOpenWhile(Condition lasts) { _lasts = std::move(lasts); }

    virtual ViewEnum type() const { return ViewEnum::MODAL; }
    virtual bool typeUnique() const { return false; }
    // in the starbase, the screen is shown only when no window is open
    virtual bool waitsForWindows() const { return false; }
    virtual bool screenshotBlocker() const { return false; }  // a panel around the world, which screenshots leave out
    virtual bool takesKeys() const { return true; }           // if false, all keys but Escape go to the world
    virtual void onEscapePressed();
    // the area that effects position; decorations may stick out of it
    const Rectangle& frame() const { return _frame; }
    bool closing() const { return _closing; }

    // sent when the opening effects have finished, and again after each change of the stage's size
    Signal<> onEffectsIn;
    bool isDoneIn() const { return _doneIn; }

protected:
    // For inject(): gets a presenter and holds it until the screen closes.
    template <class Interface>
    void hold(Context& context, std::shared_ptr<Interface>& presenter) {
        context.fill(presenter);
        presenter->highfive();
        _held.push_back(presenter);
    }
    virtual ICastovarPresenter* presenter() const { return nullptr; }
    virtual void onStateChange(const std::string&) { destroy(); }
    virtual void addEffects();             // sets _effects; by default the screen slides in from above, over a shade
    virtual void closed() {}               // called when the screen closes, after its listeners have been removed
    virtual void onClose() { destroy(); }  // called by the close button and by Escape

    // The two kinds of windows: with a background in one picture, or with a frame that adapts to any size.
    void dialog(const std::string& picture, const std::string& title, double width = 0, double height = 0);
    void window(const std::string& title, double width, double height);

    // Builds a small window with a text and buttons. The first button is the rightmost.
    void question(const std::string& title, const std::string& body, const std::vector<ButtonPrototype>& buttons);

    // Opens a question. It closes when this screen closes, or when `lasts` returns false (see stayOpenWhile).
    //     showConfirmation("…Title", "…Body",
    //                      {{"CodeString.Shared.OkBtn", [this] {…}}, {"CodeString.Shared.CancelBtn"}});
    void showConfirmation(const std::string& title, const std::string& body, std::vector<ButtonPrototype> buttons,
                          Condition lasts = {});
    // Asks for a text.
    //     showInputAlert("…Title", "…Body", {.text = ship.name, .maxCharacters = 20}, [this](auto& name) {…});
    void showInputAlert(const std::string& title, const std::string& body, const InputPrototype& input,
                        std::function<void(const std::string&)> answered, Condition lasts = {});
    void showToast(const ToastKind& kind, const std::shared_ptr<IPrototype>& prototype = nullptr,
                   std::vector<std::string> strings = {});

    void everySecond(const Listener<>& listener);  // calls the listener every second until the screen closes

    std::shared_ptr<Label> _title;
    Rectangle _frame;
    std::vector<std::shared_ptr<Effect>> _effects;
    bool _mute = false;  // opens and closes without a sound

private:
    friend class ViewController;
    void open(Context& context);
    void abandon();
    void giveWay();
    void leave();
    void closeIfEnded();
    void run(void (Effect::*phase)(View&, Effect::Done), void (View::*done)());
    void effectsDoneIn();
    void effectsDoneOut();
    void playSound(const char* url);
    void stop(MouseEvent& event) { event.stop(); }
    void onWheel(MouseEvent& event);

    ViewController* _viewController = nullptr;
    int _phase = 0;
    std::vector<std::shared_ptr<ICastovarPresenter>> _held;
    std::shared_ptr<Timer> _seconds;
    Condition _lasts;
    bool _doneIn = false;
    bool _closing = false;
};

// A screen with a presenter. The pointer stays valid after the screen has closed, as late calls may use it; but the
// screen no longer holds the presenter.
template <class Interface>
class PresentedView : public View {
public:
    void inject(Context& context) override { this->hold(context, _presenter); }

protected:
    ICastovarPresenter* presenter() const override { return _presenter.get(); }
    std::shared_ptr<Interface> _presenter;
};
