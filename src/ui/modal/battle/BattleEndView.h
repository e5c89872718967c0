#pragma once
#include <set>

#include "pavrel/View.h"
#include "presenter/battle/IBattlePresenter.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "ui/kit/Amounts.h"

struct Fighter;

// How a battle ended: who fought, what was won, and what the wrecks may still hold. Its button leads out of the battle.
class BattleEndView : public PresentedView<IBattlePresenter> {
public:
    // Before it is shown.
    std::string battleID;
    std::set<std::string> victors;  // players; none in a draw
    Resources looted;
    std::string blueprintProtoName;  // that was found
    bool cargoFull = false;          // there was more than the hold could take

    const std::shared_ptr<Amounts>& lootHolder() const { return _loot; }

private:
    void inject(Context& context) override;
    void init() override;
    void onClose() override;
    void playSting() const;
    void showOutcome();
    std::string reason() const;
    void showParticipants();
    void showLoot();
    std::string whyNoChance() const;
    bool findsBlueprint() const;
    bool speaksOfChance() const;
    void showChance();
    void showQuote();
    Fighter fighter(const PlayerVO& player) const;

    std::shared_ptr<IGameOfChancePresenter> _chances;
    bool _fought = false;  // the signed-in player; else he has watched
    bool _won = false;
    std::string _whyNoChance;  // to find a blueprint: told once
    std::string _factions[2];  // of the first one on the left, and on the right
    std::shared_ptr<Amounts> _loot;
};
