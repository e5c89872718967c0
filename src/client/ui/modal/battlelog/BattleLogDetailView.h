#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class ParticipantPanel;
class PrototypeVO;
enum class Side;
struct BattleLogPlayerInfoVO;

// A finished battle: the participants, the remaining health of their ships, and the loot.
class BattleLogDetailView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<BattleLogVO> battleLog;  // set it before the window is shown

private:
    void init() override;
    void refresh(BattleLogVO& battle);
    double addSide(double y, Side side, const char* title, const std::vector<BattleLogPlayerInfoVO>& players);
    double addLoot(double y, const BattleLogVO& battle);
    void addBlueprint(double y, const PrototypeVO& blueprint);
    double addQuote(double y, const BattleLogVO& battle);
    void onPlayer(PlayerVO& player);

    std::shared_ptr<ScrollArea> _area;
    // panels of other players whose base's place isn't known yet, by player id
    std::map<std::string, std::shared_ptr<ParticipantPanel>> _panelsByPlayer;
};
