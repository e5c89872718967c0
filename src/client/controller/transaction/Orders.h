#pragma once
#include "base/Context.h"
#include "model/prototype/EquippedVO.h"
#include "requirements/RequirementVO.h"

class BuildingVO;
class Game;
class PrototypeModel;
class Requirements;
class StarbaseModel;
class TransactionController;
enum class PurchaseTypeEnum : int;

// Carries out orders for the player's base, by their TransactionEvent type. The result is visible at once, except that
// the player must still place a new building.
class Orders : public Injectable {
public:
    void inject(Context& context) override;

    // Only refits use `modules`.
    void perform(const std::string& type, const std::shared_ptr<IPrototype>& item, PurchaseTypeEnum purchaseType,
                 const SlotModules& modules = {});
    RequirementVO requirements(const std::string& type, const std::shared_ptr<IPrototype>& item) const;

private:
    void recycle(const std::shared_ptr<BuildingVO>& building);

    Game* _game = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    Requirements* _requirements = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionController* _transactionController = nullptr;
};
