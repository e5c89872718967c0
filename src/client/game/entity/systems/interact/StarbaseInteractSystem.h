#pragma once
#include "enum/server/PurchaseTypeEnum.h"
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "game/entity/systems/interact/InteractSystem.h"

class BuildingVO;
class InteractFactory;
class Requirements;
class StarbaseFactory;
class StarbaseGrid;
class StarbaseModel;
class StarbaseSystem;
class TransactionController;

// The player's control of his base: selects and moves buildings, and places new ones. The building that he is placing
// follows the pointer from cell to cell: green where it fits, and red where it doesn't.
class StarbaseInteractSystem : public InteractSystem, public IStarbaseInteractSystem {
public:
    void inject(Context& context) override;
    void addToGame(Game& game) override;
    void removeFromGame(Game& game) override;

    void setPresenter(IStarbasePresenter* presenter) override { _presenter = presenter; }
    void buildFromPrototype(const std::shared_ptr<IPrototype>& building, PurchaseTypeEnum purchaseType) override;
    void moveSelected() override;
    void updateRanges() override;

protected:
    void onClick(Point at) override;
    void onMove(Point at) override;
    void onKey(int key) override;

private:
    enum State { BASE, MOVE, BUILD };

    void onBuildingLeft(BuildingNode& node) { onLeft(*node.entity); }
    void onPlatformLeft(PlatformNode& node) { onLeft(*node.entity); }
    void onLeft(const Entity& entity);
    void select(Point at);
    void beginPlacing(State state);
    void follow(Point at);
    void placeAt(Point at);
    void tellNoRoom() const;
    int price() const;  // in palladium
    void build();
    void cancel();
    void endPlacing();
    void showSquares(bool shown);
    void showFit(bool fits);
    void restore();  // puts the moved building and its cells back
    bool is(const char* kind) const;
    StarbaseGrid& grid() const;

    InteractFactory* _interactFactory = nullptr;
    IStarbasePresenter* _presenter = nullptr;
    Requirements* _requirements = nullptr;
    StarbaseFactory* _starbaseFactory = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    StarbaseSystem* _starbaseSystem = nullptr;
    TransactionController* _transactionController = nullptr;
    NodeList<BuildingNode>* _buildings = nullptr;

    State _state = BASE;
    std::shared_ptr<Entity> _selected;
    std::shared_ptr<BuildingVO> _record;  // of the building that is being placed
    int _failedAttempts = 0;
    PurchaseTypeEnum _purchaseType = PurchaseTypeEnum::NORMAL;
    int _price = 0;  // in palladium, as the player has accepted it
    std::vector<std::shared_ptr<Entity>> _ranges;
};
