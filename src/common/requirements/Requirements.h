#pragma once
#include "base/Context.h"
#include "model/prototype/PrototypeVO.h"
#include "requirements/RequirementVO.h"

class AssetRecords;
class BaseVO;
class BlueprintModel;
class BuildingVO;
class EquippedVO;
class FleetVO;
struct PlayerVO;
class PrototypeModel;
class Purchases;
class ShipVO;
class StarbaseModel;
class TransactionModel;
struct WorkType;

// The first reason why a ship can't be built, a fleet launched, or a player or his base attacked.
enum class Hindrance { NONE, NO_SHIPS, NO_FLAGSHIP, DESTROYED, UNARMED, OVERPOWERED, UNEVEN_LEVELS, WEAK_BASE };

// Whether the player may order something now, what it costs, and what stands in the way.
class Requirements : public Injectable {
public:
    void inject(Context& context) override;

    RequirementVO canBuild(const IPrototype& item) const;
    RequirementVO canUpgrade(const BuildingVO& building) const;
    RequirementVO canResearch(const IPrototype& research) const;  // ignores whether the laboratory is damaged or busy
    RequirementVO canPurchaseResearch(const IPrototype& research) const;
    RequirementVO canRepair(const FleetVO& fleet) const;
    RequirementVO canBuildShip(const IPrototype& ship) const;
    RequirementVO canRefit(const IPrototype& item) const;
    RequirementVO canEquip(const PrototypePtr& module, const EquippedVO* owner, const std::string& slot) const;
    bool isResearched(const std::string& research) const;  // false while the research is still under way

    // The practice server uses these rules as well.
    // whether the base has the building that the item requires
    static bool hasBuilding(const BaseVO& base, const IPrototype& item);
    // whether the base may have another building of this kind
    static bool hasRight(const BaseVO& base, const IPrototype& item);
    static Hindrance toBuild(const ShipVO& design);
    // Whether a ship can have the module beside the `others`: ships carry only one of each "uniqueCategory". Null
    // stands for an empty slot.
    static bool fitsBeside(const IPrototype& module, const std::vector<PrototypeVOPtr>& others);
    // whether a module improves any of the `parts`, a ship's hull and modules: some only help certain guns, or shields
    static bool helps(const PrototypeVO& module, const std::vector<PrototypeVOPtr>& parts);
    static Hindrance toLaunch(const FleetVO& fleet, int maxPower);
    static Hindrance toAttack(const PlayerVO& attacker, const PlayerVO& defender);
    static Hindrance toAttackBase(int fleetLevel, int baseRating);  // checked in addition to toAttack()

private:
    RequirementVO costs(const IPrototype& item) const;
    void underMaxResource(RequirementVO& set) const;
    void buildingLevel(RequirementVO& set, const IPrototype& item) const;
    void underMaxCount(RequirementVO& set, const IPrototype& item) const;
    void categoryNotBuilding(RequirementVO& set, const IPrototype& item) const;
    void buildingReady(RequirementVO& set, const BuildingVO* building) const;
    void researched(RequirementVO& set, const IPrototype& item) const;
    void techNotKnown(RequirementVO& set, const IPrototype& research) const;
    void blueprint(RequirementVO& set, const IPrototype& item) const;
    WorkType workAt(const BuildingVO& building) const;

    AssetRecords* _assetRecords = nullptr;
    BlueprintModel* _blueprintModel = nullptr;
    PrototypeModel* _prototypeModel = nullptr;
    Purchases* _purchases = nullptr;
    StarbaseModel* _starbaseModel = nullptr;
    TransactionModel* _transactionModel = nullptr;
};
