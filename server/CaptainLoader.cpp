/*
 * Cleans each saved captain's records of entries that the tables lack, then hands the captain to
 * the rules, works and missions. removeRecords() fills _gone and _refund, isVain() uses _gone to
 * pick the works to undo, removeModules() clears the slots, and load() then undoes, docks and pays
 * back. These steps build on one another, so their order matters: records go before the captain
 * enters the rules, and works are undone after that. Once all captains are through, fleets with an
 * unknown flagship leave the world.
 */
#include "server/CaptainLoader.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "base/Numbers.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "server/Docks.h"
#include "server/Galaxy.h"
#include "server/Missions.h"
#include "server/Trade.h"

namespace {

const Logger theLog("World");  // `./play` shows its warnings

class CaptainLoader {
public:
    CaptainLoader(Account& captain, World& world, Rules& rules)
        : _captain(captain), _own(*captain.property), _world(world), _rules(rules) {}

    void load(Works& works, const Missions& missions) {
        // Read before removeRecords(), which may drop this very mission: resume() gets the name
        // even if the record is gone.
        const std::string mission = _own.missions.empty() ? "" : _own.missions.back()->missionPrototype;
        removeRecords();
        // A copy, so that erase_if() shortens this list and not the captain's own. The choice must
        // come after removeRecords(), which fills _gone, and before removeModules(), which erases
        // the slots that lacksAny() looks for.
        auto vain = _captain.works;
        std::erase_if(vain, [this](auto& work) { return !isVain(*work); });
        for (const auto& ship : _own.ships) removeModules(*ship);
        for (const auto& building : _own.buildings) removeModules(*building);

        _rules.enter(_captain);
        for (const auto& work : vain) works.undo(_captain, work);
        leaveMissingSectors();
        for (const auto& fleet : _own.fleets)
            if (isDeserted(*fleet)) dock(_captain, fleet, _rules);
        // Also moves what exceeds the capacity of a smaller base to Account::owed, before income cuts it off.
        if (!_gone.empty() || _isBaseSmaller) _rules.deposit(_captain, {_refund});
        // A neighbour's load ends here: corporations and missions are for the other captains.
        if (_captain.isNeighbour()) return;
        if (_isBaseSmaller) _rules.rate(_captain);
        meetCorporations(_captain, _rules);
        missions.resume(_captain, mission);
    }

private:
    template <class... Values>
    void reportLoss(std::string_view text, const Values&... values) {
        // Losses are reported through here and not straight to the log, so that the world is asked
        // to keep a copy. A missing slot isn't reported this way, as its module stays.
        _world.keepCopy();
        theLog.warn(text, values...);
    }

    // The two member pointers let one function serve all kinds of records: entry is the field that
    // names the table entry, and find the lookup for it. The id goes into _gone while the record
    // still exists, as isVain() recognizes removed things by their ids alone.
    template <class Record>
    void remove(std::vector<std::shared_ptr<Record>>& records, std::string Record::*entry,
                PrototypeVOPtr (PrototypeModel::*find)(const std::string&) const) {
        std::erase_if(records, [&](const std::shared_ptr<Record>& record) {
            const std::string& key = (*record).*entry;
            if ((_rules.tables.*find)(key)) return false;
            reportLoss("{} is removed: the tables have no {}", record->id, key);
            _gone.insert(record->id);
            return true;
        });
    }

    void removeRecords() {
        for (const auto& building : _own.buildings) {
            // Must come before the check below and before remove(): only a building without any
            // lower level still has an unknown type then, and only such a building gets its
            // modules refunded.
            lowerLevel(*building);
            if (!_rules.tables.getBuildingPrototype(building->type)) refund(building->modules);
        }
        for (const auto& ship : _own.ships) {
            if (_rules.tables.getShipPrototype(ship->prototype)) continue;
            // Noted while the ship's record exists, as isDeserted() later asks which fleets have
            // lost ships.
            _gone.insert(ship->fleetOwner);
            // The whole price of a ship under construction comes back.
            if (ship->buildState != StarbaseBuildStateEnum::BUILDING) refund(ship->modules);
        }
        remove(_own.ships, &ShipData::prototype, &PrototypeModel::getShipPrototype);
        remove(_own.buildings, &BuildingData::type, &PrototypeModel::getBuildingPrototype);
        remove(_own.research, &ResearchData::prototype, &PrototypeModel::getResearchPrototypeByName);
        remove(_own.blueprints, &BlueprintData::blueprintPrototype, &PrototypeModel::getBlueprintPrototype);
        remove(_own.buffs, &BuffData::prototype, &PrototypeModel::getBuffPrototype);
        remove(_own.missions, &MissionData::missionPrototype, &PrototypeModel::getMissionPrototye);
        remove(_own.tradeRoutes, &TradeRouteData::factionPrototype, &PrototypeModel::getFactionPrototypeByName);
        // Prizes are bare names without an id, so remove() can't handle them.
        auto isMissing = [this](const std::string& key) {
            if (_rules.tables.getBlueprintPrototype(key)) return false;
            reportLoss("{} loses a blueprint: the tables have no {}", _captain.key(), key);
            return true;
        };
        std::erase_if(_captain.prizes, isMissing);
        // A scan without a blueprint names no entry and stays.
        std::erase_if(_captain.scans, [&](auto& one) { return !one->blueprint.empty() && isMissing(one->blueprint); });
    }

    // Only adds up the prices: load() deposits the sum in one go after the captain has entered the
    // rules. Modules that the tables lack have no price and add nothing.
    void refund(const std::vector<ModuleSlot>& modules) {
        for (const ModuleSlot& slot : modules)
            if (const auto module = _rules.tables.getWeaponPrototype(slot.module)) _refund += module->costs();
    }

    // The other buildings depend on the command center, and the stock on the depots.
    void lowerLevel(BuildingData& building) {
        const std::string before = building.type;
        if (_rules.tables.getBuildingPrototype(before)) return;
        // Also set if no lower level is found and the building goes away altogether.
        _isBaseSmaller = true;
        // Splits the type at its trailing digits. For "Depot12", the last other character is at 4,
        // so digits is 5, the class is "Depot" and the level 12, or HIGHEST_LEVEL if that is less.
        const auto digits = before.find_last_not_of("0123456789") + 1;
        const int highest = std::min(toInt(textNumber(before.substr(digits))), BuildingVO::HIGHEST_LEVEL);
        // Goes down and takes the first level that the tables have. If there is none, the type
        // stays unknown, and remove() takes the building away.
        for (int level = highest; level > 0; --level) {
            const auto lower = _rules.tables.getBuildingPrototypeByClassAndLevel(before.substr(0, digits), level);
            if (!lower) continue;
            building.type = lower->name();
            return reportLoss("{} becomes {}: the tables have no {}", building.id, building.type, before);
        }
    }

    // An empty slot misses nothing, so removeModules() leaves it in place.
    bool isMissing(const ModuleSlot& slot) const {
        return !slot.module.empty() && !_rules.tables.getWeaponPrototype(slot.module);
    }

    template <class Carrier>
    void removeModules(Carrier& carrier) {
        for (auto* modules : {&carrier.modules, &carrier.refitModules})
            std::erase_if(*modules, [&](const ModuleSlot& slot) {
                if (isMissing(slot)) reportLoss("{} loses a module: the tables have no {}", carrier.id, slot.module);
                return isMissing(slot);
            });
        // A module stays without its slot, as it works again if the slot comes back.
        for (const ModuleSlot& slot : carrier.modules)
            if (!slot.module.empty() && !_rules.tables.getSlotPrototype(slot.slot))
                theLog.warn("{} can't use its {}: the tables have no {}", carrier.id, slot.module, slot.slot);
    }

    // Whether the work can't be completed, or not as it was ordered. Reports a missing contract or next level: remove()
    // and removeModules() report all other missing entries.
    bool isVain(const Work& work) {
        // Also true for a fleet that has lost a ship, even if others are left, as _gone holds its
        // id, too.
        const std::string& id = work.state->id;
        if (_gone.contains(id)) return true;
        auto lacksAny = [this](const std::vector<ModuleSlot>& modules) {
            return std::ranges::any_of(modules, [this](auto& slot) { return isMissing(slot); });
        };
        auto leadsNowhere = [&](const PrototypeVOPtr& next, const std::string& name) {
            if (!next) reportLoss("The work on {} ends, and its price comes back: the tables have no {}", id, name);
            return !next;
        };
        const auto ship = byID(_own.ships, id);
        const auto building = byID(_own.buildings, id);
        const auto route = byID(_own.tradeRoutes, id);
        // Each case needs its record: a work whose ship, building or route isn't found here is
        // left alone.
        switch (work.state->messageID) {
            case RequestEnum::STARBASE_BUILD_SHIP:
                return ship && lacksAny(ship->modules);
            case RequestEnum::STARBASE_REFIT_SHIP:
                return ship && lacksAny(ship->refitModules);
            case RequestEnum::STARBASE_REFIT_BUILDING:
                return building && lacksAny(building->refitModules);
            case RequestEnum::STARBASE_UPGRADE_BUILDING: {
                // lowerLevel() may have changed the type by now, so the next level is looked up
                // from the present one. If level 5 became 4, the upgrade must lead to what level 4
                // names.
                const auto before = building ? _rules.tables.getBuildingPrototype(building->type) : nullptr;
                return before && leadsNowhere(_rules.tables.getBuildingPrototype(before->getValue("upgrade").text()),
                                              "level above " + building->type);
            }
            case RequestEnum::STARBASE_NEGOTIATE_CONTRACT:
                return route && leadsNowhere(_rules.tables.getContractPrototypeByName(route->contractPrototype),
                                             route->contractPrototype);
            default:
                return false;
        }
    }

    // The base moves to its people's home sector, and the fleets into the dock.
    void leaveMissingSectors() {
        const auto sectors = allSectors(_rules);
        const BaseData& base = _captain.base();
        if (!byID(sectors, base.sector->id)) {
            reportLoss("{} moves home: the tables have no {}", base.id, base.sector->id);
            placeBase(_captain, *homeSector(_captain.player().faction, _rules));
        }
        for (const auto& fleet : _own.fleets) {
            // A fleet with an empty sector is in the dock already.
            if (fleet->sector.empty() || byID(sectors, fleet->sector)) continue;
            reportLoss("{} returns to the dock: the tables have no {}", fleet->id, fleet->sector);
            dock(_captain, fleet, _rules);
        }
    }

    // Whether the fleet is in space and has lost its last ship.
    bool isDeserted(const FleetData& fleet) const {
        // A fleet that had no ships before the load isn't in _gone and stays as it is. If one of
        // two ships is removed, the other still names the fleet, which flies on.
        return _gone.contains(fleet.id) && !fleet.sector.empty() &&
               std::ranges::none_of(_own.ships, [&](auto& ship) { return ship->fleetOwner == fleet.id; });
    }

    Account& _captain;
    StarbaseBaselineResponse& _own;
    World& _world;
    Rules& _rules;
    std::set<std::string> _gone;  // ids of the removed records, and of the fleets that have lost ships
    Resources _refund;            // for the modules of removed ships and buildings
    bool _isBaseSmaller = false;
};

}  // namespace

void loadCaptains(World& world, Rules& rules, Works& works, const Missions& missions) {
    // Each captain gets a new loader, so that ids and refunds don't carry over to the next one.
    for (const auto& captain : world.captains) CaptainLoader(*captain, world, rules).load(works, missions);
    // Clients don't show fleets with an unknown flagship. New ones come in their place.
    std::erase_if(world.bodies, [&](auto& saved) {
        const SectorEntityData& data = *saved->body->data;
        return data.type == SectorEntityTypeEnum::FLEET && !rules.tables.getShipPrototype(data.shipPrototype);
    });
    // The last line, as a hundred others may come before it.
    if (!world.copy.empty())
        theLog.warn("The state as it was before is kept in {}. End the game before you return to it", world.copy);
}
