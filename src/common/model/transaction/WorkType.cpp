/*
 * Maps each type of transaction to fixed facts about it: its kind for the screens that list work,
 * and the texts and voice that go with it. The data is one constant table, and WorkType::of() is
 * the way in. Callers such as the transaction model thus need no chain of comparisons, and a new
 * type of work needs a row here.
 */
#include "model/transaction/WorkType.h"

#include <algorithm>

#include "enum/AudioEnum.h"
#include "enum/TypeEnum.h"
#include "event/TransactionEvent.h"

namespace {

using Type = TransactionEvent;
using Voice = AudioEnum;
// Shared by building, refitting and recycling, so a change of this text shows in all three rows.
constexpr const char* BUILDS = "CodeString.ResearchInformation.BuildInProgress";
constexpr const char* UPGRADES = "CodeString.ResearchInformation.UpgradeInProgress";
constexpr const char* RESEARCHES = "CodeString.ResearchInformation.ResearchInProgress";
// Unlike its neighbours, this is the sentence itself and not a "CodeString" key.
constexpr const char* REPAIRS = "Current building repair must be finished.";
constexpr const char* YARD = TypeEnum::CONSTRUCTION_BAY;

// Values are assigned by position, so an empty string must hold the place of a text that a row
// lacks if more values follow. Values left out at the end take the defaults of WorkType, as with
// the voice for recycling. All research has the one kind TECH_RESEARCH here, although WorkInfo has
// a kind for each laboratory: the type alone doesn't tell which one does the work.
constexpr WorkType TYPES[] = {
    {Type::STARBASE_BUILDING_BUILD, WorkInfo::BASE, "", BUILDS, "CodeString.Toast.ConstructionComplete",
     Voice::VO_ALERT_BUILDING_COMPLETE},
    {Type::STARBASE_BUILDING_UPGRADE, WorkInfo::BASE, "", UPGRADES, "CodeString.Toast.UpgradeComplete",
     Voice::VO_ALERT_UPGRADE_COMPLETE},
    {Type::STARBASE_REFIT_BUILDING, WorkInfo::BASE, "", BUILDS, "CodeString.Toast.RefitComplete",
     Voice::VO_ALERT_BUILDING_COMPLETE},
    {Type::STARBASE_BUILDING_RECYCLE, WorkInfo::NONE, "", BUILDS, "CodeString.Toast.BuildingRecycled"},
    {Type::STARBASE_REPAIR_BASE, WorkInfo::BASE_REPAIR, "", REPAIRS},
    {Type::STARBASE_RESEARCH, WorkInfo::TECH_RESEARCH, "", RESEARCHES, "CodeString.Toast.Research",
     Voice::VO_ALERT_RESEARCH_COMPLETE},
    {Type::STARBASE_BUILD_SHIP, WorkInfo::SHIP, YARD, "", "CodeString.Toast.ShipConstructionComplete",
     Voice::VO_ALERT_SHIP_COMPLETE},
    {Type::STARBASE_REFIT_SHIP, WorkInfo::SHIP, YARD, "", "CodeString.Toast.ShipRefitComplete",
     Voice::VO_ALERT_SHIP_COMPLETE},
    {Type::STARBASE_RECYCLE_SHIP, WorkInfo::NONE, YARD},
    {Type::STARBASE_REPAIR_FLEET, WorkInfo::FLEET_REPAIR, TypeEnum::DOCK, "", "CodeString.Toast.FleetRepaired",
     Voice::VO_ALERT_FLEET_REPAIRED},
    {Type::STARBASE_BUY_RESOURCES, WorkInfo::NONE, "", "", "CodeString.Toast.ResourcesDeposited",
     Voice::VO_ALERT_TRANSACTION_COMPLETE},
    {Type::STARBASE_BUY_OTHER_STORE_ITEM, WorkInfo::NONE, "", "", "CodeString.Toast.ResourcesDeposited",
     Voice::VO_ALERT_TRANSACTION_COMPLETE},
    {Type::STARBASE_BUY_STORE_ITEM, WorkInfo::NONE, "", "", "CodeString.Toast.BuffAdded",
     Voice::VO_ALERT_TRANSACTION_COMPLETE}};

}  // namespace

// Never fails: an unknown or empty type gives a default entry, so callers can read the result
// without a check. The reference stays valid for the whole run, and callers may keep it.
const WorkType& WorkType::of(std::string_view type) {
    // Static because a reference to it is returned; an ordinary local would be gone by then.
    static constexpr WorkType NONE;
    // Compares the text of the types, not their addresses, and takes the first match, so a second
    // row for the same type would have no effect.
    auto found = std::ranges::find(TYPES, type, &WorkType::type);
    return found == std::end(TYPES) ? NONE : *found;
}
