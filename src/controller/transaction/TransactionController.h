#pragma once
#include "model/fleet/FleetVO.h"
#include "model/prototype/EquippedVO.h"
#include "model/transaction/Order.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/WorkInfo.h"

class BlueprintModel;
class BlueprintVO;
class BuildingSite;
class BuildingVO;
class FleetModel;
class IPrototype;
class MissionModel;
class MissionVO;
class Purchases;
class ServerController;
class ShipVO;
class StarbaseModel;
class TransactionRequest;
struct StarbaseNegotiateContractRequest;

// Where the player's purchases and timed actions begin, and where the server's answers to them arrive. What an order
// changes is seen at once. The order keeps what puts it back, for when the server refuses it or has never heard of it;
// what answers bring is told by its OrderKind.
class TransactionController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    // Sends a request: all others end here. A tracked transaction is seen as pending at once.
    void addTransaction(ITransactionRequest& request, Order order, bool tracked = true);
    void handleResponse(ITransactionResponse& response);
    // From a login on, until the server has told how things stand, orders would meet a state that the player doesn't
    // see: they aren't sent. Then all is taken back, and the server tells anew what is under way.
    void endSession() { _inSession = false; }
    void beginSession();

    void transactionCancel(const TransactionVO& transaction);
    // Small works end unasked.
    void askToCancel(const TransactionVO& transaction);
    void speedUpTransaction(const std::string& serverKey, int token, bool instant, int milliseconds, int premiumCost);
    void holdBaseRepairs();  // nothing is mended under fire

    // Ships in the hangar join the fleets in which the server has them. A fleet whose ships the player is changing
    // waits until the server has answered.
    void fillBerths();

    // Purchases: they are paid at once (PurchaseTypeEnum), and the server is told what was paid. Whether the player can
    // is asked before: Requirements.
    void starbaseBuild(const std::shared_ptr<BuildingVO>& building, int purchaseType);
    void starbaseUpgradeBuilding(const std::shared_ptr<BuildingVO>& building, const PrototypeVOPtr& next,
                                 int purchaseType);
    // Slots that aren't named keep what they hold.
    void starbaseRefitBuilding(const std::shared_ptr<BuildingVO>& building, SlotModules modules, int purchaseType);
    void starbaseStartResearch(const std::shared_ptr<IPrototype>& research, int purchaseType);
    void dockBuildShip(const ShipVO& ship, int purchaseType);
    void dockRefitShip(const ShipVO& ship, int purchaseType);
    void dockRecycleShip(const ShipVO& ship);
    void dockRepairShip(FleetVO& fleet, int purchaseType);
    void buyBlueprintTransaction(const BlueprintVO& blueprint, int parts, std::function<void(bool sold)> answered = {});

    // Requests that state no price.
    void starbaseMoveBuilding(const std::shared_ptr<BuildingVO>& building, int previousX, int previousY);  // from there
    void starbaseRecycleBuilding(const std::shared_ptr<BuildingVO>& building);
    void starbaseRepairBuildings(int purchaseType);
    void dockUpdateFleet(FleetVO& fleet, const FleetVO::Ships& ships);  // from now on
    void dockChangeFleetName(FleetVO& fleet, const std::string& newName);
    void dockLaunchFleet(const std::vector<std::string>& fleetIDs);
    void dockRecallFleet(FleetVO& fleet);
    void requestContract(StarbaseNegotiateContractRequest& request, std::function<void(bool signs)> answered);
    void cancelContract(const std::string& tradeRouteID);
    void mintNFTTransaction(int tokenType, int tokenAmount, const std::string& tokenPrototype);
    void completeBlueprintResearchTransaction(const BlueprintVO& blueprint);
    void instancedMissionStart(const std::string& missionID);
    void missionStepRequest(const std::string& missionPrototype, int progress);
    void missionAccept(const std::shared_ptr<MissionVO>& mission);
    void missionAcceptRewards(const std::shared_ptr<MissionVO>& mission);

    // Purchases for premium currency: for the home base, or for the player's second one.
    void buyResourceTransaction(const std::shared_ptr<IPrototype>& resource, int percent, int price,
                                bool centerSpaceBase = false);
    void buyStoreItemTransaction(const std::shared_ptr<IPrototype>& buff, const std::string& clientID, int price,
                                 bool centerSpaceBase = false);
    void buyOtherStoreItemTransaction(const std::shared_ptr<IPrototype>& item, int amount, const std::string& clientID,
                                      int price, bool centerSpaceBase = false);
    void starbaseRenamePlayer(const std::string& newName);
    void starbaseRelocateStarbase(const std::string& targetPlayer);
    void starbaseRelocateStarbaseToTransgate(const std::string& targetSector, const std::string& targetTransgate);
    // For what he has of the blueprint, which he gives back.
    void starbasePurchaseReroll(const std::string& battleKey, const std::string& blueprint,
                                std::function<void(bool granted)> answered);
    void starbasePurchaseDeepScan(const std::string& battleKey, std::function<void(bool granted)> answered);

    // The first that fits, or none.
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID = "") const;  // either will do
    TransactionPtr getStarbaseResearchTransaction() const;
    TransactionPtr getStarbaseResearchTransactionByBuildingType(const std::string& buildingClass) const;
    TransactionPtr getShipyardTransaction() const;
    TransactionPtr getDockTransaction() const;
    TransactionPtr getBaseRepairTransaction() const;
    TransactionPtr getBuffTransaction(const std::string& buffID) const;
    TransactionPtr getTradeRouteTransaction(const std::string& tradeRouteID) const;
    std::vector<TransactionPtr> getAllStarbaseBuildingTransactions() const;
    bool isResearched(const std::string& research, const std::string& buildingClass) const;  // to its end

    WorkInfo describe(const TransactionVO& work) const;

    // See TransactionModel.
    const TransactionModel::Transactions& transactions() const { return _transactionModel->transactions(); }
    void dataImported() { _transactionModel->dataImported(); }
    void addListener(int kind, const Listener<TransactionVO*>& listener) {
        _transactionModel->addListener(kind, listener);
    }
    void removeListener(const Listener<TransactionVO*>& listener) { _transactionModel->removeListener(listener); }

private:
    void buy(TransactionRequest& request, const IPrototype& item, int purchaseType, Order order);
    // One that is not seen while it runs.
    void send(TransactionRequest& request, Order order, int price = 0);
    void changeWork(const TransactionPtr& work, TransactionRequest& request);
    void conclude(const std::shared_ptr<Order>& order, const TransactionPtr& state);
    void takeBack(Order& order);
    TransactionPtr first(std::initializer_list<std::string_view> types, const std::string* id = nullptr) const;
    void setPending(const TransactionPtr& transaction);

    BlueprintModel* _blueprintModel = nullptr;
    BuildingSite* _buildingSite = nullptr;
    Context* _context = nullptr;
    FleetModel* _fleetModel = nullptr;
    MissionModel* _missionModel = nullptr;
    Purchases* _purchases = nullptr;
    ServerController* _serverController = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionModel* _transactionModel = nullptr;
    bool _inSession = true;
};
