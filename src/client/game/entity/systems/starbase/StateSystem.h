#pragma once
#include "base/Loop.h"
#include "game/entity/nodes/shared/SharedNodes.h"
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "orv/Game.h"

class StarbaseFactory;
class StarbaseModel;
class TransactionModel;
class TransactionVO;

// Shows the work at each building of the player's base, and its remaining time.
class StateSystem : public System {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;

private:
    std::shared_ptr<Entity> getEntity(const TransactionVO& transaction) const;
    void refresh();
    void onHidden(VCNode& node);
    void showConstruction(StateNode& node);
    void showTime(StateNode& node);

    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionModel* _transactionModel = nullptr;
    Game* _game = nullptr;
    NodeList<StateNode>* _nodes = nullptr;
    // Not update(): in the base, its seconds pass more slowly than real ones, so the bars would skip some.
    std::shared_ptr<Timer> _timer = make<Timer>(1s);
};
