/*
 * Keeps the game's records in tables that answer by key or as a whole list, and in indexes that
 * group records sharing a text, so that such lookups need no scan. Tables, indexes and callers
 * hold shared pointers to records, so a field overridden on a record shows wherever that record is
 * held. Data must be added before lookups can find it. RecordStats also comes here, through
 * instance(), to turn the modifier names in a record into modifier records.
 */
#pragma once
#include <unordered_map>
#include <vector>

#include "model/Model.h"
#include "model/prototype/PrototypeVO.h"

// A declaration is enough here because the header only stores a pointer; code that uses the object
// needs the full type.
class AssetRecords;
using PrototypeList = std::vector<PrototypeVOPtr>;

// The game's data. It is loaded once; afterwards only setSplits() changes it.
class PrototypeModel : public Model, public Reachable<PrototypeModel> {
public:
    // Factors for the costs and times of ships and buildings, copied from the table of constants.
    static double SHIP_REPAIR_TIME_SCALAR();
    // The scalars are static, so formulas can read them without holding the model. They are copies
    // and follow the constants only when they are copied again.
    static double SHIP_REPAIR_RESOURCE_COST_SCALAR();
    static double SHIP_BUILD_TIME_SCALAR();
    static double SHIP_BUILD_RESOURCE_COST_SCALAR();
    static double BUILDING_BUILD_TIME_SCALAR();
    static double BUILDING_RESOURCE_COST_SCALAR();

    PrototypeModel();
    void inject(Context& context) override;
    void init() override;

    // Adds the tables of a parsed data file to those of earlier files.
    void addPrototypeData(const Value& data);

    // The variants of the data ("split tests") that the server has chosen for this player.
    void setSplits(const std::vector<std::string>& names);

    // Records by key; null if there is none.
    PrototypeVOPtr getAchievementPrototypeByName(const std::string& key) const { return _achievements.find(key); }
    // These getters return a shared pointer to a record that can be modified, not a copy of it.
    // Calling overrideValue() on the result changes the record for every other holder too.
    PrototypeVOPtr getAgentPrototypeByName(const std::string& key) const { return _agents.find(key); }
    PrototypeVOPtr getAttachPoint(const std::string& key) const { return _attachPoints.find(key); }
    PrototypeVOPtr getBlueprintPrototype(const std::string& key) const { return _blueprints.find(key); }
    PrototypeVOPtr getBuffPrototype(const std::string& key) const { return _buffs.find(key); }
    PrototypeVOPtr getBuildingPrototype(const std::string& key) const { return _buildings.find(key); }
    PrototypeVOPtr getCommendationRankPrototypesByName(const std::string& key) const {
        return _commendationRanks.find(key);
    }
    // Gives the whole record of a constant and null for an unknown key, so test the result before
    // using it. getConstantPrototypeValueByName() gives a Value instead.
    PrototypeVOPtr getConstantPrototypeByName(const std::string& key) const { return _constants.find(key); }
    PrototypeVOPtr getContractPrototypeByName(const std::string& key) const { return _contracts.find(key); }
    PrototypeVOPtr getDebuffPrototype(const std::string& key) const { return _debuffs.find(key); }
    PrototypeVOPtr getDialogPrototypeByName(const std::string& key) const { return _dialogs.find(key); }
    PrototypeVOPtr getFactionPrototypeByName(const std::string& key) const { return _factions.find(key); }
    PrototypeVOPtr getFAQEntryPrototypesByName(const std::string& key) const { return _faqEntries.find(key); }
    PrototypeVOPtr getLoadingScreenPrototype(const std::string& key) const { return _loadingScreens.find(key); }
    PrototypeVOPtr getLoadingScreenGroupPrototype(const std::string& key) const {
        return _loadingScreenGroups.find(key);
    }
    PrototypeVOPtr getMissionObjective(const std::string& key) const { return _objectives.find(key); }
    PrototypeVOPtr getMissionPrototye(const std::string& key) const { return _missions.find(key); }
    PrototypeVOPtr getNPCPrototypeByName(const std::string& key) const { return _npcs.find(key); }
    PrototypeVOPtr getOfferPrototypeByName(const std::string& key) const { return _offers.find(key); }
    PrototypeVOPtr getRacePrototypeByName(const std::string& key) const { return _races.find(key); }
    PrototypeVOPtr getResearchPrototypeByName(const std::string& key) const { return _research.find(key); }
    PrototypeVOPtr getSectorNamePrototypeByName(const std::string& key) const { return _sectorNames.find(key); }
    PrototypeVOPtr getSectorPrototypeByName(const std::string& key) const { return _sectors.find(key); }
    PrototypeVOPtr getShipPrototype(const std::string& key) const { return _ships.find(key); }
    PrototypeVOPtr getSlotPrototype(const std::string& key) const { return _slots.find(key); }
    PrototypeVOPtr getSplitTestCohortPrototypeByName(const std::string& key) const {
        return _splitTestCohorts.find(key);
    }
    PrototypeVOPtr getSplitTestPrototypeByName(const std::string& key) const { return _splitTests.find(key); }
    // RecordStats::read() looks up each entry of a record's statMods here. On null it logs a
    // warning and leaves the modifier out, and that result stays cached until
    // RecordStats::forget() is called. Modifiers must therefore be loaded before anyone asks for
    // the stats of records that name them.
    PrototypeVOPtr getStatModPrototypeByName(const std::string& key) const { return _statMods.find(key); }
    PrototypeVOPtr getStatPrototypeByName(const std::string& key) const { return _stats.find(key); }
    PrototypeVOPtr getStoreItemPrototypeByName(const std::string& key) const { return _storeItems.find(key); }
    PrototypeVOPtr getTransgateCustomDestinationPrototype(const std::string& key) const {
        return _transgateDestinations.find(key);
    }
    PrototypeVOPtr getWeaponPrototype(const std::string& key) const { return _weapons.find(key); }

    // Whole tables, in file order.
    const PrototypeList& getAchievementPrototypes() const { return _achievements.list; }
    // These return the model's own vector without copying it. Don't keep iterators into it while
    // data is being added, because a growing vector moves its elements.
    const PrototypeList& getAgentPrototypes() const { return _agents.list; }
    const PrototypeList& getBuffPrototypes() const { return _buffs.list; }
    const PrototypeList& getBuildingPrototypes() const { return _buildings.list; }
    const PrototypeList& getConstantPrototypes() const { return _constants.list; }
    const PrototypeList& getContractPrototypes() const { return _contracts.list; }
    const PrototypeList& getDebuffPrototypes() const { return _debuffs.list; }
    const PrototypeList& getDialogPrototypes() const { return _dialogs.list; }
    const PrototypeList& getEventPrototypes() const { return _events.list; }
    const PrototypeList& getFactionPrototypes() const { return _factions.list; }
    const PrototypeList& getFAQEntryPrototypes() const { return _faqEntries.list; }
    const PrototypeList& getFilterAchievementPrototypes() const { return _filterAchievements.list; }
    const PrototypeList& getFirstNamePrototypes() const { return _firstNames.list; }
    const PrototypeList& getLastNamePrototypes() const { return _lastNames.list; }
    const PrototypeList& getLoadingScreenGroupPrototypes() const { return _loadingScreenGroups.list; }
    const PrototypeList& getLoadingScreenPrototypes() const { return _loadingScreens.list; }
    const PrototypeList& getResearchPrototypes() const { return _research.list; }
    const PrototypeList& getStatModPrototypes() const { return _statMods.list; }
    const PrototypeList& getStoreItemPrototypes() const { return _storeItems.list; }
    const PrototypeList& getWeaponPrototypes() const { return _weapons.list; }
    const PrototypeList& getBuildableBuildingPrototypes() const { return _buildable; }  // buildings of level 1

    // Returns a reference, not a copy. Copy the Value if it must outlive a change of splits, since
    // overriding a field or removing an override alters the storage that a record's values live
    // in.
    const Value& getConstantPrototypeValueByName(const std::string& key) const;

    // searches buildings, research, hulls, store items, modules
    PrototypeVOPtr getPrototypeByName(const std::string& key) const;
    // the hull or module that a research unlocks
    PrototypeVOPtr getResearchItemPrototypeByName(const std::string& key) const;

    // The first record that fits; null if there is none.
    PrototypeVOPtr getBuildingPrototypeByClassAndLevel(std::string_view itemClass, int level) const;
    // Searches by a field instead of the key, so a day without a record is a normal case that
    // gives null, and callers must check for it.
    PrototypeVOPtr getLoginBonusPrototypeByDay(int day) const;
    // The group is a std::string because the index is keyed by that type, and its map can't be
    // searched with a string_view. The type is only compared, so a view is enough.
    PrototypeVOPtr getAttachPointByType(const std::string& attachGroup, std::string_view attachPointType) const;

    // All records that fit.
    PrototypeList getShipPrototypesByFaction(std::string_view faction) const;
    // The lists returned by value belong to the caller, who may sort or shorten them without
    // touching the model. Only pointers are copied; the records stay shared. Keep the result
    // instead of asking again in a loop.
    PrototypeList getOfferItemsByItemGroup(std::string_view itemGroup) const;
    PrototypeList getRacePrototypesByFaction(std::string_view faction, std::string_view race) const;
    // Without a second argument only dialogues for "Victory" are returned; any other result must
    // be named.
    PrototypeList getBEDialogueByFaction(std::string_view faction, std::string_view resultType = "Victory") const;
    PrototypeList getFirstNameOptions(std::string_view race, std::string_view gender) const;
    PrototypeList getLastNameOptions(std::string_view race, std::string_view gender) const;
    PrototypeList getLoadingScreenPrototypesByGroup(std::string_view group) const;
    // Reads a ready-made index, so the cost doesn't grow with the number of modifiers. The list
    // belongs to the model and must not outlive it.
    const PrototypeList& getStatModPrototypesByGroup(const std::string& group) const { return _statModsByGroup[group]; }
    const PrototypeList& getAttachGroup(const std::string& attachGroup) const { return _attachGroups[attachGroup]; }
    // Looks up the requirement backwards: the argument is the key of the required research, and
    // the list holds the records that depend on it.
    const PrototypeList& getResearchThatRequires(const std::string& researchKey) const {
        return _researchThatRequires[researchKey];
    }
    const PrototypeList& getModulesBySlotType(const std::string& slotType) const;
    PrototypeList getTransgateCustomDestinationGroupByCustomDestinationGroup(std::string_view group) const;

    // The research of a building class. A filter category after the class limits the list to that category.
    const PrototypeList& getResearchPrototypesByBuilding(const std::string& classAndCategory) const;

    // The steps of the tutorial. They are part of the client's code.
    const PrototypeList& getFTEStepsByPlatform(std::string_view platform) const;

private:
    // One kind of record, held twice: the map finds a record by key, and the list keeps the order,
    // which an unordered_map would lose. Both hold pointers, so a change made through one is seen
    // through the other. Records must enter through add(), or the two would disagree.
    struct Table {
        // Being const, this can't use the map's own operator[], which would insert an empty entry
        // for an unknown key.
        PrototypeVOPtr find(const std::string& key) const;
        void add(const std::string& key, const PrototypeVOPtr& record);

        std::unordered_map<std::string, PrototypeVOPtr> byKey;
        PrototypeList list;
    };
    // Groups records by the text of one of their fields.
    struct Index {
        // Unlike the operator of std::unordered_map, this one is const and can't create an entry,
        // so asking for an unknown text leaves the index unchanged.
        const PrototypeList& operator[](const std::string& text) const;
        // The caller passes the text, so one record can be added under several texts. The research
        // index relies on such keys: a building class alone, or a class followed by a category.
        void add(const std::string& text, const PrototypeVOPtr& record);

        std::unordered_map<std::string, PrototypeList> lists;
    };
    using Builder = void (*)(PrototypeModel& model, const std::string& key, const PrototypeVOPtr& record);
    // The keys are views that own no text, so they must refer to strings that live as long as the
    // map, such as literals. A Builder is a plain function pointer and can't capture anything,
    // which is why it receives the model as an argument.
    static const std::unordered_map<std::string_view, Builder>& builders();
    // Returns a modifiable record although the method is const: the model's pointers are const
    // here, but not the records they point to. The caller can thus override fields on the result.
    PrototypeVOPtr splitTarget(const IPrototype& split) const;
    // Must run again whenever the constants change, whether through new data or a split; otherwise
    // the static scalars keep the old numbers.
    void updateScalars();

    // A plain pointer that the model doesn't own; it is null until it has been set, so it can't be
    // used right after construction.
    AssetRecords* _assetRecords = nullptr;
    PrototypeList _activeSplits;
    PrototypeList _tutorialSteps;
    PrototypeList _buildable;
    // These repeat pointers that the tables hold. A record added to a table alone is missing from
    // the grouped lookups, so both have to be filled together.
    Index _attachGroups, _modulesBySlotType, _researchByBuilding, _researchThatRequires, _statModsByGroup;
    Table _achievements, _agents, _attachPoints, _battleEndDialogues, _blueprints, _buffs, _buildings,
        _commendationRanks, _constants, _contracts, _debuffs, _dialogs, _events, _factions, _faqEntries,
        _filterAchievements, _firstNames, _lastNames, _loadingScreenGroups, _loadingScreens, _loginBonuses, _missions,
        _npcs, _objectives, _offerItems, _offers, _races, _research, _sectorNames, _sectors, _ships, _slots,
        _splitTestCohorts, _splitTests, _statMods, _stats, _storeItems, _transgateDestinations, _transgateGroups,
        _weapons;
};
