#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"

// A new player's first choice: one of three factions. The screen can't be closed without a choice.
class FactionSelectView : public PresentedView<IPreloadPresenter> {
public:
    void inject(Context& context) override;
    void onEscapePressed() override {}

private:
    struct Faction;
    void init() override;
    void closed() override;
    void build();
    void addCard(const Faction& faction, double x);
    void choose(const Faction& faction);

    EventDispatcher* _events = nullptr;
    std::shared_ptr<Label> _waiting;
};
