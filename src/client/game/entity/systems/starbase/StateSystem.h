#pragma once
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
    void update(double seconds) override;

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
    double _time = 0;
};
