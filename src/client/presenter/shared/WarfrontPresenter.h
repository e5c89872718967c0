/*
 * Passes on the warfront model's battles and their updates, and turns the wish to watch one into
 * an event.
 */
#pragma once
#include "event/BattleEvent.h"
#include "model/warfront/WarfrontModel.h"
#include "presenter/CastovarPresenter.h"
#include "presenter/shared/IWarfrontPresenter.h"

class WarfrontPresenter : public CastovarPresenter<IWarfrontPresenter> {
public:
    void inject(Context& context) override {
        CastovarPresenter::inject(context);
        /* The model must be filled in before battles are read or a listener is added. */
        context.fill(_warfrontModel);
    }

    const Battles& battles() const override { return _warfrontModel->battles(); }
    void addUpdateListener(const Listener<const Battles&, const std::vector<std::string>&>& listener) override {
        _warfrontModel->addUpdateListener(listener);
    }
    void watchBattle(const WarfrontData& battle) override {
        /* The battle is named by its server's address; whoever handles the event does the joining. */
        _events->dispatch(BattleEvent(BattleEvent::BATTLE_JOIN, battle.battleServerAddress));
    }

private:
    WarfrontModel* _warfrontModel = nullptr;
};
