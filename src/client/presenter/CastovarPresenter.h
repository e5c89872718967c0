#pragma once
#include "base/Context.h"
#include "presenter/ICastovarPresenter.h"

class FTEController;
class SoundController;
class StateEvent;

// Implements the functions that all presenters share.
class CastovarPresenterBase : public Presenter {
public:
    void inject(Context& context) override;
    void init() override;
    void destroy() override;

protected:
    void playSound(const std::string& url, double volume);
    void addStateListener(const ICastovarPresenter::StateListener& listener);
    void removeStateListener(const ICastovarPresenter::StateListener& listener);
    virtual void onStateChange(StateEvent& event);
    void removeContextListeners();
    static bool& hudIsEnabled();
    bool fteIsRunning() const;
    // Returns true for a guest, and opens GuestRestrictionView. For functions that only registered players may use;
    // `what` names the function in the log.
    bool refusesGuest(const char* what);

    EventDispatcher* _events = nullptr;
    FTEController* _fteController = nullptr;
    SoundController* _soundController = nullptr;

private:
    struct Screen {
        ICastovarPresenter::StateListener listener;
        int joined;  // number of events that had been dispatched when the screen joined
    };
    std::vector<Screen> _screens;
};

// The base of a presenter with its own interface:
//     class StorePresenter : public CastovarPresenter<IStorePresenter> {…};
template <class Interface>
class CastovarPresenter : public CastovarPresenterBase, public Interface {
public:
    void highfive() override { Presenter::highfive(); }
    void shun() override { Presenter::shun(); }
    void dispatch(Event& event) override { _events->dispatch(event); }
    void playSound(const std::string& url, double volume) override { CastovarPresenterBase::playSound(url, volume); }
    void addStateListener(const ICastovarPresenter::StateListener& listener) override {
        CastovarPresenterBase::addStateListener(listener);
    }
    void removeStateListener(const ICastovarPresenter::StateListener& listener) override {
        CastovarPresenterBase::removeStateListener(listener);
    }
    bool hudEnabled() const override { return hudIsEnabled(); }
    void setHudEnabled(bool enabled) override { hudIsEnabled() = enabled; }
    bool inFTE() const override { return fteIsRunning(); }
};
