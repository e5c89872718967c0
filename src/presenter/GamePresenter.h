#pragma once
#include "event/TransitionEvent.h"
#include "game/entity/systems/shared/BackgroundSystem.h"
#include "orv/Game.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/IGamePresenter.h"

// class SectorPresenter : public GamePresenter<ISectorPresenter> {…};
template <class Interface>
class GamePresenter : public CastovarPresenter<Interface> {
public:
    void inject(Context& context) override {
        CastovarPresenterBase::inject(context);
        context.fill(_game);
    }
    void init() override {  // unlike other presenters it tells nobody of states
        if (auto sky = _game->getSystem<BackgroundSystem>()) sky->ready.addOnce(on<&GamePresenter::confirmReady>(this));
    }
    // A window may hold it from one place to the next, where the first screen that joins waits for the new sky.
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
