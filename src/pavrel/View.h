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
    bool doClose = true;  // else the question stays open
};

// A line that is asked for.
struct InputPrototype {
    std::string text = {};  // to begin with
    int maxCharacters = 12;
    std::string allowed = {};  // as in TextField; empty: all
    std::string accept = "CodeString.Shared.OkBtn";
    bool canCancel = true;  // else closing it answers as well
};

// A screen. Its maker sets it up and shows it; then it is injected, builds itself in init, and comes in. Closing it
// deafens it and all that is in it: it slides out as a picture that nothing reaches any more.
class View : public Widget {
public:
    virtual void inject(Context&) {}
    virtual void init() = 0;
    void destroy() final;  // closes it, once

    virtual ViewEnum type() const { return ViewEnum::MODAL; }
    virtual bool typeUnique() const { return false; }
    virtual bool waitsForWindows() const { return false; }    // at home it comes when none is open
    virtual bool screenshotBlocker() const { return false; }  // a panel around the world
    virtual bool takesKeys() const { return true; }           // else all but Escape go to the world
    virtual void onEscapePressed();
    const Rectangle& frame() const { return _frame; }  // what effects place: not what sticks out of it
    bool closing() const { return _closing; }

    Signal<> onEffectsIn;  // it has arrived; again whenever it has followed the stage to another size
    bool isDoneIn() const { return _doneIn; }

protected:
    // For inject: the presenter has this screen until it closes.
    template <class Interface>
    void hold(Context& context, std::shared_ptr<Interface>& presenter) {
        context.fill(presenter);
        presenter->highfive();
        _held.push_back(presenter);
    }
    virtual ICastovarPresenter* presenter() const { return nullptr; }
    virtual void onStateChange(const std::string&) { destroy(); }
    virtual void addEffects();             // _effects = {…}; by default it comes from above, over a shade
    virtual void closed() {}               // the last that happens to it; what it listened to is silent already
    virtual void onClose() { destroy(); }  // by its own button

    // The two kinds of windows: a picture in one piece, or the frame that grows to any size.
    void dialog(const std::string& picture, const std::string& title, double width = 0, double height = 0);
    void window(const std::string& title, double width, double height);

    // A small window with a text and what can be answered: the first button stands at the right.
    void question(const std::string& title, const std::string& body, const std::vector<ButtonPrototype>& buttons);

    // showConfirmation("…Title", "…Body", {{"CodeString.Shared.OkBtn", [this] {…}}, {"CodeString.Shared.CancelBtn"}});
    // None of them acts any more once this screen has been closed.
    void showConfirmation(const std::string& title, const std::string& body, std::vector<ButtonPrototype> buttons);
    // showInputAlert("…Title", "…Body", {.text = ship.name, .maxCharacters = 20}, [this](auto& name) {…});
    void showInputAlert(const std::string& title, const std::string& body, const InputPrototype& input,
                        std::function<void(const std::string&)> answered);
    void showToast(const ToastKind& kind, const std::shared_ptr<IPrototype>& prototype = nullptr,
                   std::vector<std::string> strings = {});

    void everySecond(const Listener<>& listener);  // until it closes

    std::shared_ptr<Label> _title;
    Rectangle _frame;
    std::vector<std::shared_ptr<Effect>> _effects;
    bool _mute = false;  // it comes and goes without a sound

private:
    friend class ViewController;
    void open(Context& context);
    void abandon();
    void giveWay();
    void leave();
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
    bool _doneIn = false;
    bool _closing = false;
};

// The screen keeps its presenter to the end, so that a late call finds one; it is only no holder any more.
template <class Interface>
class PresentedView : public View {
public:
    void inject(Context& context) override { this->hold(context, _presenter); }

protected:
    ICastovarPresenter* presenter() const override { return _presenter.get(); }
    std::shared_ptr<Interface> _presenter;
};
