#pragma once
#include "event/TransitionEvent.h"
#include "game/entity/systems/shared/BackgroundSystem.h"
#include "orv/Game.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/IGamePresenter.h"

// The base of the presenters of places (starbase, sector, battle):
//     class SectorPresenter : public GamePresenter<ISectorPresenter> {…};
template <class Interface>
class GamePresenter : public CastovarPresenter<Interface> {
public:
    void inject(Context& context) override {
        CastovarPresenterBase::inject(context);
        context.fill(_game);
    }
    void init() override {  // doesn't call the base class: this presenter tells no screens of state changes
        if (auto sky = _game->getSystem<BackgroundSystem>()) sky->ready.addOnce(on<&GamePresenter::confirmReady>(this));
    }
    // An open window may keep the presenter alive into the next place. So the first screen there has to wait for the
    // new background again.
    void highfive() override {
        CastovarPresenter<Interface>::highfive();
        this->init();
    }
    void destroy() override {
        CastovarPresenterBase::destroy();
        _cleanup.removeAll();
    }

    void confirmReady() override { this->_events->dispatch(TransitionEvent(TransitionEvent::TRANSITION_COMPLETE)); }
    void cleanup() override { _cleanup.dispatch(); }
    void addCleanupListener(const Listener<>& listener) override { _cleanup.addOnce(listener); }
    void removeCleanupListener(const Listener<>& listener) override { _cleanup.remove(listener); }

    std::shared_ptr<Entity> getEntity(const std::string& id) const override { return _game->getEntity(id); }

protected:
    Game* _game = nullptr;

private:
    Signal<> _cleanup;
};
