/*
 * Leads each captain through a chain of missions, of which the last in the captain's list is the
 * current one. begin() appends a mission, progress() sets its count and announces its completion,
 * and reward() pays it and begins the next one in the table. Progress comes from client steps,
 * finished works and victories, or from check(), which judges by what the captain owns. Training
 * missions go through isLessonDone(), story missions through amountReached(). The blueprint
 * functions hand out parts, also as mission rewards, and turn those that fit nowhere into
 * palladium.
 */
#include "server/Missions.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "enum/FactionEnum.h"
#include "enum/TypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/mission/MissionVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/transaction/TransactionVO.h"
#include "server/Docks.h"

namespace {

// An empty class accepts any ship. Otherwise the class must follow an underscore in the
// prototype's name: "Scout" fits "A_Scout_1" but not "Scout_1".
bool isOf(const std::string& hullClass, const ShipData& ship) {
    return hullClass.empty() || ship.prototype.find("_" + hullClass) != std::string::npos;
}

// A blueprint that the captain has not begun lacks all its parts. With 10 needed and 4 collected
// the result is 6; zero or less means complete.
int missingParts(const Account& captain, const IPrototype& blueprint) {
    auto known = captain.blueprint(blueprint.name());
    return blueprint.getValue("parts").integer() - (known ? known->partsCollected : 0);
}

void addParts(Account& captain, const std::string& prototype, int parts) {
    auto blueprint = captain.blueprint(prototype);
    // The first part creates the captain's entry for this blueprint.
    if (!blueprint) {
        blueprint = make<BlueprintData>();
        blueprint->id = captain.newID("blueprint");
        blueprint->blueprintPrototype = prototype;
        blueprint->playerOwner = captain.key();
        captain.property->blueprints.push_back(blueprint);
    }
    blueprint->partsCollected += parts;
    blueprint->partsCollectedBank += parts;
    captain.changed(blueprint);
}

}  // namespace

// Only the last mission decides, so a captain without missions is not in training.
bool inTraining(const Account& captain) {
    const auto& missions = captain.property->missions;
    return !missions.empty() && MissionVO::isFTE(missions.back()->missionPrototype);
}

// Adds to the score as well. exchangePart() calls addParts() directly, because a swapped part is
// not a newly earned one.
void grantBlueprint(Account& captain, const std::string& prototype, int parts) {
    addParts(captain, prototype, parts);
    captain.addScore("BlueprintParts", parts);
}

// Gives the parts to the wanted blueprint first, then to others that the captain lacks, and pays
// for what is left over.
void rewardBlueprint(Account& captain, const Rules& rules, const std::string& prototype, int parts) {
    auto wanted = rules.tables.getBlueprintPrototype(prototype);
    const std::string rarity = wanted ? wanted->getValue("rarity").text() : "";
    auto lacked = lackedBlueprints(captain, rules);
    // False sorts before true, so the wanted blueprint leads, followed by those of its rarity and
    // then the rest. The sort is stable and thus keeps the order of lackedBlueprints() within each
    // group. The wanted one is recognised by its pointer, so the tables must return the same
    // object for the same name.
    std::ranges::stable_sort(
        lacked, {}, [&](auto& one) { return std::pair(one != wanted, one->getValue("rarity").text() != rarity); });
    for (const auto& blueprint : lacked) {
        // With 5 parts, a wanted blueprint that lacks 2 and a next one that lacks 10, they get 2
        // and 3. From then on `parts` is 0 and the remaining rounds give nothing.
        const int fitting = std::min(parts, missingParts(captain, *blueprint));
        if (fitting > 0) grantBlueprint(captain, blueprint->name(), fitting);
        parts -= fitting;
    }
    Stock rest;
    // Zero if all parts found a place.
    rest.palladium = parts * rules.constant("blueprintPartsCostUncommon");
    rules.deposit(captain, rest);
}

std::vector<PrototypeVOPtr> lackedBlueprints(const Account& captain, const Rules& rules) {
    std::vector<PrototypeVOPtr> lacked;
    for (const Value& record : rules.texts.records("Blueprint")) {
        auto blueprint = rules.tables.getBlueprintPrototype(record["key"].text());
        auto research = rules.tables.getResearchPrototypeByName(blueprint->name());
        // A blueprint without a research project is open to all factions.
        const std::string faction = research ? research->getUnsafeValue("requiredFaction").text() : "";
        if (missingParts(captain, *blueprint) > 0 && (faction.empty() || faction == captain.player().faction))
            lacked.push_back(blueprint);
    }
    // Blueprints closest to completion come first. Those not begun count as infinitely far, so one
    // that is begun and lacks 9 parts still goes before an untouched one that needs 3.
    std::ranges::stable_sort(lacked, {}, [&](auto& one) {
        return captain.blueprint(one->name()) ? missingParts(captain, *one) : std::numeric_limits<int>::max();
    });
    return lacked;
}

void exchangePart(Account& captain, const std::string& given, const std::string& wanted) {
    if (auto blueprint = captain.blueprint(given)) {
        --blueprint->partsCollectedBank;
        // With its last part gone the blueprint leaves the list, so it counts as not begun again
        // and lackedBlueprints() sorts it to the end.
        if (--blueprint->partsCollected > 0)
            captain.changed(blueprint);
        else
            std::erase(captain.property->blueprints, blueprint);
    }
    addParts(captain, wanted, 1);
}

Missions::Missions(Desk& desk, Rules& rules, Works& works, World& world) : _rules(rules), _world(world), _works(works) {
    desk.take(this, &Missions::accept);
    desk.take(this, &Missions::step);
    desk.take(this, &Missions::acceptRewards);
    desk.take(this, &Missions::skipTraining);
    works.onDone.add(on<&Missions::finished>(this));
}

void Missions::begin(Account& captain, const std::string& mission) const {
    auto data = make<MissionData>();
    data->id = captain.newID("mission");
    data->missionPrototype = mission;
    data->playerOwner = captain.key();
    data->sector = captain.base().sector->id;
    data->accepted = MissionVO::isFTE(mission);  // training missions begin without being accepted
    // The end of the list makes it the current mission. Earlier ones stay, so acceptRewards() can
    // still find them by their id.
    captain.property->missions.push_back(data);
    captain.changed(data);
    _world.touch();
}

// Mends a list of missions that has no current one to go on with, where `current` names the
// mission that the captain had reached. Does nothing if that is empty or the last mission is still
// open.
void Missions::resume(Account& captain, const std::string& current) const {
    if (current.empty()) return;
    const auto& missions = captain.property->missions;
    const std::string last = missions.empty() ? "" : missions.back()->missionPrototype;
    // The story is gone if there are no missions, or if the list ends in the training although
    // `current` belongs to the story. The search then starts from `current`, as the list cannot
    // tell the place.
    const bool isStoryGone = last.empty() || (MissionVO::isFTE(last) && !MissionVO::isFTE(current));
    std::string following;
    if (isStoryGone)
        following = nextByPlace(captain.player().faction, current);
    else if (missions.back()->rewardAccepted)
        following = next(last);
    if (!following.empty()) begin(captain, following);
}

// The first mission of the faction's story whose chapter and number are higher than those of `mission`, which the
// tables may no longer have. After a lesson of the training, it is the first of all.
std::string Missions::nextByPlace(const std::string& faction, const std::string& mission) const {
    const std::string people = FactionEnum::getFactionShort(faction);
    for (const Value& record : _rules.texts.records("Mission")) {
        const std::string& key = record["key"].text();
        // Takes the first match in table order, so a faction's rows have to stand in the order of
        // the story. After chapter 2, number 3 this finds number 4, or the start of chapter 3 if
        // there is none.
        if (key.starts_with(people) && MissionVO::placeOf(key) > MissionVO::placeOf(mission)) return key;
    }
    return "";
}

// Sets the current mission's progress. Until the mission is complete, the progress may also fall, when a building is
// recycled for example.
void Missions::progress(Account& captain, int amount) {
    auto& missions = captain.property->missions;
    if (missions.empty()) return;
    // A copy of the pointer, not a reference into the list: reward() below appends the next
    // mission, which may move the list's elements.
    auto current = missions.back();
    auto record = _rules.tables.getMissionPrototye(current->missionPrototype);
    const int wanted = record->getValue("progressRequired").integer();
    amount = std::clamp(amount, 0, wanted);
    // A complete mission is never changed again, so its completion is announced once. If 5 are
    // wanted, an amount of 7 is stored as 5, and a later 3 is ignored.
    if (amount == current->progress || current->progress >= wanted) return;
    current->progress = amount;
    captain.changed(current);
    _world.touch();
    captain.tell("mission");
    if (amount < wanted) return;
    StarbaseMissionCompleteResponse complete;
    complete.missionPersistence = current->id;
    complete.missionPrototype = current->missionPrototype;
    captain.send(complete);
    // Other missions wait here until the client sends acceptRewards().
    if (!record->getValue("automaticallyAcceptRewards")) return;
    reward(captain, current);
    // Tells the client again, because reward() may have begun the next mission.
    captain.tell("mission");
}

// Null if there is no mission or the tables have no record of it. Callers take that as nothing to
// count.
PrototypeVOPtr Missions::objective(const Account& captain) const {
    const auto& missions = captain.property->missions;
    auto mission = missions.empty() ? nullptr : _rules.tables.getMissionPrototye(missions.back()->missionPrototype);
    return mission ? _rules.tables.getMissionObjective(mission->getValue("objectives").text()) : nullptr;
}

// The total that the captain has reached by now, not an increase. It is empty for tasks made of
// single events, such as "Kill" or "Ship", which found() counts one by one; check() then leaves
// the progress alone.
std::optional<int> Missions::amountReached(const Account& captain, const IPrototype& objective) const {
    const std::string& task = objective.getValue("task").text();
    const std::string& target = objective.getValue("target").text();
    const auto& property = *captain.property;
    if (task == "Build") {
        // Buildings still under construction do not count.
        return int(std::ranges::count_if(property.buildings, [&](auto& building) {
            return building->buildState != StarbaseBuildStateEnum::BUILDING &&
                   _rules.tables.getBuildingPrototype(building->type)->itemClass() == target;
        }));
    }
    // Here the amount is the level of the highest building of this kind, or 0 without one.
    if (task == "Upgrade") {
        auto building = _rules.base(captain).getHighestBuilding(target);
        return building ? building->level() : 0;
    }
    if (task == "Own") {
        return int(std::ranges::count_if(property.ships, [&](auto& ship) {
            return ship->buildState != StarbaseBuildStateEnum::BUILDING && isOf(target, *ship);
        }));
    }
    if (task == "Trade")
        return int(std::ranges::count_if(property.tradeRoutes, [](auto& route) { return route->end; }));
    if (task == "Research") {
        // With 7 projects done and 5 asked for by earlier missions, 2 count for this one.
        const int uncounted = int(captain.score("ResearchDone")) - researchAskedBefore(*property.missions.back());
        // If less research is left than the mission still asks for, the difference counts as done.
        const int least = objective.getValue("amount").integer() - researchLeft(captain);
        // If the mission asks for 3 and only 1 is left to research, `least` is 2, so finishing
        // that one completes it. Including the present progress keeps the result from falling.
        return std::max({uncounted, least, property.missions.back()->progress});
    }
    return {};
}

// Number of research projects that earlier missions of this faction's story asked for: each finished project counts for
// one mission only.
int Missions::researchAskedBefore(const MissionData& mission) const {
    const std::string& faction = _rules.tables.getMissionPrototye(mission.missionPrototype)->getValue("faction").text();
    int asked = 0;
    for (const Value& earlier : _rules.texts.records("Mission")) {
        // The order of the table tells which missions are earlier, and this one does not count
        // itself.
        if (earlier["key"].text() == mission.missionPrototype) break;
        auto task = _rules.tables.getMissionObjective(earlier["objectives"].text());
        if (task && earlier["faction"].text() == faction && task->getValue("task").text() == "Research")
            asked += task->getValue("amount").integer();
    }
    return asked;
}

// Number of unfinished research projects that the captain's faction can do without a blueprint.
int Missions::researchLeft(const Account& captain) const {
    return int(std::ranges::count_if(_rules.tables.getResearchPrototypes(), [&](auto& research) {
        const std::string& faction = research->getValue("requiredFaction").text();
        return research->getValue("requiredBlueprint").text().empty() &&
               (faction.empty() || faction == captain.player().faction) && !captain.knows(research->name());
    }));
}

// A timed action has ended, perhaps while the captain is away: it may count for the current mission.
void Missions::finished(Account& captain, const TransactionVO& work) {
    auto asked = objective(captain);
    const std::string task = asked ? asked->getValue("task").text() : "";
    // For a ship under construction, the id of the work is that of the ship; for other works this
    // may find nothing.
    auto ship = byID(captain.property->ships, work.id);
    const bool built = task == "Ship" && work.messageID == RequestEnum::STARBASE_BUILD_SHIP && ship &&
                       isOf(asked->getValue("target").text(), *ship);
    // Ships built are counted as events, since amountReached() does not know the task "Ship". The
    // check afterwards covers the tasks that look at what is owned, and the lessons.
    if (built) found(captain);
    check(captain);
}

// Whether a lesson of the training is done. Judged by what the captain owns now, so it also counts if it was done
// before the lesson began or finished during an absence.
bool Missions::isLessonDone(const Account& captain, const std::string& lesson) const {
    const auto& own = *captain.property;
    auto under = [&](int request) { return Works::runs(captain, request); };
    auto yard = _rules.base(captain).getHighestBuilding(TypeEnum::CONSTRUCTION_BAY);
    // A fleet is out as long as it has a sector.
    bool out = std::ranges::any_of(own.fleets, [](auto& fleet) { return !fleet->sector.empty(); });
    bool damaged = std::ranges::any_of(own.ships, [](auto& ship) { return ship->currentHealth < 1; });
    bool idle = std::ranges::any_of(own.ships, [](auto& ship) { return ship->fleetOwner.empty(); });
    // Only ships beyond this number count as built during the training.
    std::size_t ships = _rules.texts.records("_StartFleet").size() / 3;
    if (lesson == "Dock") return !out;
    // The lessons that ask for a beginning also accept the finished result, as the work may be
    // over before anyone checks.
    if (lesson == "Upgrade_Shipyard_Begin") return yard->level() > 1 || under(RequestEnum::STARBASE_UPGRADE_BUILDING);
    if (lesson == "Upgrade_Shipyard") return yard->level() > 1;
    // A new ship is in the list from the start of its construction. The lesson after this one
    // therefore also waits until no such work runs.
    if (lesson == "Build_Ship_Begin") return own.ships.size() > ships;
    if (lesson == "Build_Ship") return own.ships.size() > ships && !under(RequestEnum::STARBASE_BUILD_SHIP);
    if (lesson == "Repair_Fleet_Begin") return !damaged || under(RequestEnum::STARBASE_REPAIR_FLEET);
    if (lesson == "Repair_Fleet") return !damaged;
    if (lesson == "Update_Fleet") return !idle;
    if (lesson == "Launch_Fleet") return out;
    // Lessons not named above cannot be judged from here and wait for step().
    return false;
}

// Brings the current mission up to date with what the captain owns. It can be called at any time,
// as repeating it without a change has no effect.
void Missions::check(Account& captain) {
    if (captain.property->missions.empty()) return;
    // The training protects from attacks: a captain must not stay in it by leaving out a lesson.
    constexpr int GROWN_CENTER_LEVEL = 2;
    const auto center = _rules.base(captain).getHighestBuilding(TypeEnum::COMMAND_CENTER);
    if (inTraining(captain) && center && center->level() >= GROWN_CENTER_LEVEL) endTraining(captain);
    // Several lessons may be done already, so this goes on until one is open or the story begins.
    // Each lesson that isLessonDone() can confirm has to be complete at a progress of 1 and accept
    // its rewards automatically, because only that puts the next mission at the end of the list.
    for (;;) {
        const std::string key = captain.property->missions.back()->missionPrototype;
        if (!MissionVO::isFTE(key)) break;
        if (!isLessonDone(captain, MissionVO::lessonOf(key))) return;
        progress(captain, 1);
    }
    auto asked = objective(captain);
    // Before acceptance nothing is counted; accept() calls this method again.
    if (!asked || !captain.property->missions.back()->accepted) return;
    if (auto amount = amountReached(captain, *asked)) progress(captain, *amount);
}

// Describes what the map has to mark for the current mission. The result is empty if the mission
// is complete or its task is not done in space.
Errand Missions::errand(const Account& captain) const {
    auto asked = objective(captain);
    if (!asked) return {};
    const MissionData& current = *captain.property->missions.back();
    auto mission = _rules.tables.getMissionPrototye(current.missionPrototype);
    if (current.progress >= mission->getValue("progressRequired").integer()) return {};
    const std::string& task = asked->getValue("task").text();
    constexpr const char* IN_SPACE[] = {"Kill", "Collect", "Escort", "Scan"};
    if (std::ranges::count(IN_SPACE, task) == 0) return {};
    if (task == "Kill" && !current.accepted) return {};  // place the target only once its defeat counts
    const std::string& target = asked->getValue("target").text();
    int level = mission->getValue("enemyLevel").integer();
    // Any patrol counts, so the map marks one that the captain can beat now.
    if (target == "Patrol") level = std::min(level, beatableLevel(captain));
    // The progress is part of the id, so each success leads to a new target: mission "m7" with a
    // progress of 2 gives "m7.2", and after the next one "m7.3". Ids of earlier targets no longer
    // match.
    return {current.id + "." + std::to_string(current.progress),
            current.sector,
            task,
            target,
            level,
            bool(mission->getUnsafeValue("atGate"))};
}

// Counts one event. Nothing happens before the mission is accepted, and progress() stops at the
// amount required.
void Missions::found(Account& captain) {
    const auto& missions = captain.property->missions;
    if (!missions.empty() && missions.back()->accepted) progress(captain, missions.back()->progress + 1);
}

// The current mission's id if this fleet is its marked target and the mission is accepted,
// otherwise empty.
std::string Missions::missionOf(const Account& captain, const std::string& fleet) const {
    const bool waits = fleet == errand(captain).id && captain.property->missions.back()->accepted;
    return waits ? captain.property->missions.back()->id : "";
}

// The counterpart of missionOf(): the goal is marked, but its mission is not accepted yet. The
// test for an empty goal is needed because an errand without a target has an empty id, too.
bool Missions::unheard(const Account& captain, const std::string& goal) const {
    return !goal.empty() && goal == errand(captain).id && !captain.property->missions.back()->accepted;
}

// Whether a victory over these enemies counts for the current mission. "Patrol" accepts any fleet of the empire, other
// targets only the fleet that the map marks.
bool Missions::counts(const Account& captain, const Bodies& enemies) const {
    auto asked = objective(captain);
    if (!asked || asked->getValue("task").text() != "Kill" || !captain.property->missions.back()->accepted)
        return false;
    const bool patrol = asked->getValue("target").text() == "Patrol";
    const std::string marked = errand(captain).id;
    // One fitting enemy is enough, and defeated() adds 1 however many of them fit.
    return std::ranges::any_of(enemies, [&](auto& enemy) {
        return enemy->id == marked || (patrol && enemy->factionPrototype == FactionEnum::CASTOVAR);
    });
}

void Missions::defeated(Account& captain, const Bodies& enemies) {
    if (counts(captain, enemies)) found(captain);
}

// This battle counts by ending, whoever was beaten in it.
void Missions::endFirstBattle(Account& captain) {
    const auto& missions = captain.property->missions;
    if (!missions.empty() && MissionVO::isFirstBattle(missions.back()->missionPrototype)) found(captain);
}

// Only the first acceptance resets the progress, so a repeated request loses nothing.
void Missions::accept(Account& captain, StarbaseMissionAcceptRequest& request) {
    auto mission = byID(captain.property->missions, request.missionPersistence);
    if (!mission) return _works.refuse(captain, request, request.missionPersistence, "no such mission");
    // check() below counts the buildings, ships or the like that the captain has already
    if (!std::exchange(mission->accepted, true)) mission->progress = 0;
    captain.changed(mission);
    // Answers before check(), which may complete the mission at once and send messages of its own.
    _works.done(captain, request, mission->id);
    check(captain);
    onAccept.dispatch(captain);
}

// A step that the client reports. Only the progress of training missions is reported in this way.
void Missions::step(Account& captain, StarbaseMissionStepRequest& request) {
    auto& missions = captain.property->missions;
    bool current = !missions.empty() && missions.back()->missionPrototype == request.missionPrototype;
    if (!current || !MissionVO::isFTE(request.missionPrototype))
        return _works.refuse(captain, request, "", "not the current mission");
    // A reported step shows that the lesson is under way, so it counts as accepted.
    missions.back()->accepted = true;
    // Has to come before progress(), which may begin the next mission; back() would then give the
    // wrong id.
    _works.done(captain, request, missions.back()->id);
    progress(captain, request.progress);
}

void Missions::acceptRewards(Account& captain, StarbaseMissionAcceptRewardsRequest& request) {
    auto mission = byID(captain.property->missions, request.missionPersistence);
    auto record = mission ? _rules.tables.getMissionPrototye(mission->missionPrototype) : nullptr;
    // Any mission in the list may be paid, not just the last, but rewardAccepted allows it only
    // once.
    bool due =
        record && !mission->rewardAccepted && mission->progress >= record->getValue("progressRequired").integer();
    if (!due) return _works.refuse(captain, request, request.missionPersistence, "nothing to be had");
    reward(captain, mission);
    _works.done(captain, request, mission->id);
}

void Missions::reward(Account& captain, const std::shared_ptr<MissionData>& mission) {
    pay(captain, mission->missionPrototype);
    // Both acceptRewards() and resume() rely on this mark: one to refuse a second payment, the
    // other to see that a next mission is due.
    mission->rewardAccepted = true;
    captain.changed(mission);
    std::string following = next(mission->missionPrototype);
    if (!following.empty()) begin(captain, following);
}

void Missions::pay(Account& captain, const std::string& mission) const {
    auto record = _rules.tables.getMissionPrototye(mission);
    Stock reward;
    reward.credits = record->getValue("creditsReward").number();
    reward.alloy = record->getValue("alloyReward").number();
    reward.energy = record->getValue("energyReward").number();
    reward.synthetic = record->getValue("syntheticReward").number();
    reward.palladium = record->getValue("hardCurrencyReward").number();
    _rules.deposit(captain, reward);
    const std::string& blueprint = record->getValue("blueprintReward").text();
    // If this blueprint is complete already, the part goes to another one or becomes palladium.
    if (!blueprint.empty()) rewardBlueprint(captain, _rules, blueprint, 1);
}

// The next mission of the same faction in the table; after the training the first one of the story. Empty after the
// last one.
std::string Missions::next(const std::string& mission) const {
    const auto& all = _rules.texts.records("Mission");
    auto found = std::ranges::find(all, mission, [](const Value& record) { return record["key"].text(); });
    if (found == all.end()) return "";
    const std::string faction = (*found)["faction"].text();
    auto following = found + 1;
    // Only the row directly below is looked at, so the missions of a faction have to stand
    // together.
    if (following != all.end() && (*following)["faction"].text() == faction) return (*following)["key"].text();
    // The training's last row need not be followed by the story, which is therefore searched for
    // by place.
    return MissionVO::isFTE(mission) ? nextByPlace(faction, mission) : "";
}

// If the training has just ended by itself, sends the current mission all the same, as the client waits for a mission.
void Missions::skipTraining(Account& captain, StarbaseSkipTrainingRequest&) {
    if (inTraining(captain)) return endTraining(captain);
    captain.changed(captain.property->missions.back());
    captain.tell("mission");
}

// Pays the rewards of the lessons that are left, and begins the story.
void Missions::endTraining(Account& captain) const {
    std::string mission = captain.property->missions.back()->missionPrototype;
    // Starts with the current lesson, so that one is paid as well: with lessons A, B and C and the
    // captain at B, B and C are paid. Lessons skipped in this way never enter the captain's list.
    for (; MissionVO::isFTE(mission); mission = next(mission)) pay(captain, mission);
    begin(captain, mission);
    captain.tell("training over");
}
