#pragma once
#include <set>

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
class IRequest;
class MissionModel;
class MissionVO;
class Purchases;
class ServerController;
class ShipVO;
class StarbaseModel;
class TransactionRequest;
class Transition;
struct StarbaseNegotiateContractRequest;
enum class PurchaseTypeEnum : int;

// Sends the player's purchases and timed actions, and handles the server's answers. An order changes the models at
// once. It keeps a function that takes the change back if the server refuses the order or has never received it. The
// order's OrderKind tells what happens with the answers.
class TransactionController : public Injectable {
public:
    void inject(Context& context) override;
    void init() override;

    // Stores the order and sends its request. A tracked transaction is visible as pending before the server answers.
    void addTransaction(ITransactionRequest& request, Order order, bool tracked = true);
    void handleResponse(ITransactionResponse& response);
    // From the login until the server has sent the player's property, the models are outdated, so orders aren't sent.
    // beginSession() then takes back all open orders, except those that the server has named since the login: the
    // server names all work that is under way.
    void endSession();
    void beginSession();
    // The base's server is lost, with all orders that it hasn't answered: the next beginSession() takes them back.
    void loseAnswers();

    void transactionCancel(const TransactionVO& transaction);
    bool awaitsRefund() const { return !_awaitedRefunds.empty(); }  // for cancelled work
    // Asks the player before cancelling; calls `agreed` if he does.
    void askToCancel(const TransactionVO& transaction, const std::function<void()>& agreed = {});
    void speedUpTransaction(const std::string& serverKey, int token, bool instant, int milliseconds, int premiumCost);
    void holdBaseRepairs(bool stopped);  // shows base repairs as pending while an attack stops them

    // Puts ships without a fleet into the fleets that their records name. Fleets that the player has just changed are
    // left out until the server has answered.
    void returnToFleets();

    // Purchases. The price is sent with the request, and withdrawn at once, except the palladium for blueprints.
    // Check Requirements before.
    void starbaseBuild(const std::shared_ptr<BuildingVO>& building, PurchaseTypeEnum purchaseType);
    void starbaseUpgradeBuilding(const std::shared_ptr<BuildingVO>& building, const PrototypeVOPtr& next,
                                 PurchaseTypeEnum purchaseType);
    // Slots that `modules` doesn't name keep their modules.
    void starbaseRefitBuilding(const std::shared_ptr<BuildingVO>& building, SlotModules modules,
                               PurchaseTypeEnum purchaseType);
    void starbaseStartResearch(const std::shared_ptr<IPrototype>& research, PurchaseTypeEnum purchaseType);
    void dockBuildShip(const ShipVO& ship, PurchaseTypeEnum purchaseType);
    void dockRefitShip(const ShipVO& ship, PurchaseTypeEnum purchaseType);
    void dockRecycleShip(const ShipVO& ship);
    void dockRepairShip(FleetVO& fleet, PurchaseTypeEnum purchaseType);
    void buyBlueprintTransaction(const BlueprintVO& blueprint, int parts, std::function<void(bool sold)> answered = {});

    // Requests that state no price. Call starbaseMoveBuilding() after the building's record has its new place.
    void starbaseMoveBuilding(const std::shared_ptr<BuildingVO>& building, int previousX, int previousY);
    void starbaseRecycleBuilding(const std::shared_ptr<BuildingVO>& building);
    void starbaseRepairBuildings(PurchaseTypeEnum purchaseType);
    void dockUpdateFleet(FleetVO& fleet, const FleetVO::Ships& ships);  // replaces the fleet's ships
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

    // Purchases for palladium: for the home base, or for the player's second base (`centerSpaceBase`).
    void buyResourceTransaction(const std::shared_ptr<IPrototype>& resource, int percent, int price,
                                bool centerSpaceBase = false);
    void buyStoreItemTransaction(const std::shared_ptr<IPrototype>& buff, const std::string& clientID, int price,
                                 bool centerSpaceBase = false);
    void buyOtherStoreItemTransaction(const std::shared_ptr<IPrototype>& item, int amount, const std::string& clientID,
                                      int price, bool centerSpaceBase = false);
    void starbaseRenamePlayer(const std::string& newName);
    void starbaseRelocateStarbase(const std::string& targetPlayer);
    void starbaseRelocateStarbaseToTransgate(const std::string& targetSector, const std::string& targetTransgate);
    // Exchanges a blueprint that the player has won for another. He gives back all its parts.
    void starbasePurchaseReroll(const std::string& battleKey, const std::string& blueprint,
                                std::function<void(bool granted)> answered);
    void starbasePurchaseDeepScan(const std::string& battleKey, std::function<void(bool granted)> answered);

    // Each returns the first transaction that matches, or null.
    TransactionPtr getStarbaseResearchTransaction() const;
    TransactionPtr getShipyardTransaction() const;
    TransactionPtr getDockTransaction() const;
    // The repair of this building or of the whole base, which names no building. "": any repair.
    TransactionPtr getBaseRepairTransaction(const std::string& buildingID = "") const;
    TransactionPtr getBuffTransaction(const std::string& buffID) const;
    TransactionPtr getTradeRouteTransaction(const std::string& tradeRouteID) const;

    WorkInfo describe(const TransactionVO& work) const;

    // See TransactionModel.
    const TransactionModel::Transactions& transactions() const { return _transactionModel->transactions(); }
    TransactionPtr getStarbaseBuildingTransaction(const std::string& constructionCategory,
                                                  const std::string& buildingID = "") const {
        return _transactionModel->getStarbaseBuildingTransaction(constructionCategory, buildingID);
    }
    TransactionPtr getStarbaseResearchTransactionByBuildingType(const std::string& buildingClass) const {
        return _transactionModel->getStarbaseResearchTransactionByBuildingType(buildingClass);
    }
    std::vector<TransactionPtr> getAllStarbaseBuildingTransactions() const {
        return _transactionModel->getAllStarbaseBuildingTransactions();
    }
    bool isResearched(const std::string& research, const std::string& buildingClass) const {
        return _transactionModel->isResearched(research, buildingClass);
    }
    void dataImported() { _transactionModel->dataImported(); }
    void addListener(TransactionSignal::Kind kind, const Listener<TransactionVO*>& listener) {
        _transactionModel->addListener(kind, listener);
    }
    void removeListener(const Listener<TransactionVO*>& listener) { _transactionModel->removeListener(listener); }

private:
    void buy(TransactionRequest& request, const IPrototype& item, PurchaseTypeEnum purchaseType, Order order);
    // Sends an order that isn't tracked as a transaction. The price is in palladium.
    void send(TransactionRequest& request, Order order, int price = 0);
    void changeWork(const TransactionPtr& work, TransactionRequest& request);
    void sendInSession(IRequest& request);
    void handleAnswer(const std::shared_ptr<Order>& order, const TransactionPtr& state);
    void takeBack(Order& order);
    void tellRefunds();
    void tellContracts();
    TransactionPtr findTransaction(std::initializer_list<std::string_view> types,
                                   const std::string* id = nullptr) const;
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
    Transition* _transition = nullptr;
    bool _inSession = true;
    bool _answersLost = false;
    // works that have ended in this session: token, server key, and id of the building, ship or the like
    std::set<std::tuple<int, std::string, std::string>> _ended;
    std::vector<std::shared_ptr<Order>> _awaitedRefunds;  // cancelled orders whose refund the server has yet to send
    std::vector<std::shared_ptr<Order>> _savedOffers;     // contracts that the corporation has yet to sign or refuse
};
