#pragma once
#include <set>

#include "pavrel/View.h"
#include "presenter/battle/IBattlePresenter.h"
#include "presenter/shared/IGameOfChancePresenter.h"
#include "ui/kit/Amounts.h"

struct Fighter;

// The result of a battle: the participants, the loot, and offers to search the wrecks for a blueprint. The window's
// button leaves the battle.
class BattleEndView : public PresentedView<IBattlePresenter> {
public:
    // Set these before the window is shown.
    std::string battleID;
    std::set<std::string> victors;  // ids of the players who have won; empty in a draw
    Resources looted;
    std::string blueprintProtoName;  // record of the blueprint that was found; empty for none
    bool cargoFull = false;          // whether the hold was too small for all of the loot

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
    std::string reasonForNoBlueprint() const;
    bool canFindBlueprint() const;
    bool showsBlueprint() const;
    void showChance();
    void showQuote();
    Fighter fighter(const PlayerVO& player) const;

    std::shared_ptr<IGameOfChancePresenter> _chances;
    bool _fought = false;  // whether the signed-in player took part; otherwise he has watched
    bool _won = false;
    // text key of the reason why no blueprint could be found; kept, as the presenter returns it only once
    std::string _noBlueprintReason;
    std::string _factions[2];  // of the first participant on the left, and of the first on the right
    std::shared_ptr<Amounts> _loot;
};
