#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class ParticipantPanel;
class PrototypeVO;
struct BattleLogPlayerInfoVO;

// One battle of the past: who fought, how his ships came out of it, and what was taken.
class BattleLogDetailView : public PresentedView<IUIPresenter> {
public:
    std::shared_ptr<BattleLogVO> battleLog;  // before it is shown

private:
    void init() override;
    void refresh(BattleLogVO& battle);
    double addSide(double y, bool left, const char* title, const std::vector<BattleLogPlayerInfoVO>& players);
    double addLoot(double y, const BattleLogVO& battle);
    void addBlueprint(double y, const PrototypeVO& blueprint);
    double addQuote(double y, const BattleLogVO& battle);
    void onPlayer(PlayerVO& player);

    std::shared_ptr<ScrollArea> _area;
    std::map<std::string, std::shared_ptr<ParticipantPanel>> _others;  // whose bases nobody knows yet
};
