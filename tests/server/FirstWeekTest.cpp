/*
 * Plays the story's missions against a practice server, on a clock that is moved by hand. Governor
 * is the player: liveUntil() repeats act() for the current mission and spends what is left over
 * with trade() and grow(). Its helpers begin something, or else first begin what that requires, by
 * calling each other; they return false if nothing has begun, and then act() lets time pass.
 * Veteran turns the same captain to a chosen mission by changing the world while the server is
 * stopped.
 */
#include <doctest/doctest.h>

#include <set>

#include "base/Chance.h"
#include "enum/FactionEnum.h"
#include "enum/server/OrderEnum.h"
#include "enum/server/SectorEntityTypeEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/fleet/FleetVO.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/MissionVO.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "server/World.h"
#include "service/server/outgoing/BattleRequests.h"
#include "tests/server/Commander.h"
#include "util/TradeRouteUtil.h"

namespace {

constexpr double HOUR = 3600, DAY = 24 * HOUR;

// A captain who does what his missions ask for, and when he can't, what makes him stronger. He trades, but never
// hunts or buys anything.
class Governor {
public:
    Governor(PracticeServer& practice, ManualClock& clock, const std::string& faction, const std::string& race)
        : _captain(make<Commander>(practice, clock)) {
        _captain->enter("Ada", "", faction, race);
        _start = Clock::epoch();
    }

    // Seconds of game time since the captain entered; the clock itself counts milliseconds.
    double now() const { return (Clock::epoch() - _start) / 1000; }
    // The last entry is the current mission. The reference belongs to that entry, so whoever needs
    // it beyond a request has to hold the entry itself, as act() does.
    const MissionData& mission() const { return *_captain->own->missions.back(); }

    // Plays until a mission of that chapter begins.
    void liveUntil(const std::string& chapter) {
        double since = now();
        while (mission().missionPrototype.find(chapter) == std::string::npos) {
            // A copy, since act() may move the story on.
            const std::string before = mission().missionPrototype;
            act();
            // During the lessons he neither trades nor grows, so that nothing uses up what they
            // ask for.
            if (!MissionVO::isFTE(before)) {
                if (hasFreeRoute()) trade();
                grow();
            }
            if (mission().missionPrototype == before) {
                // Gives up after four days on one mission, and reports the last attempt, the last
                // refusal, the stock and the buildings.
                if (now() - since > LONGEST)
                    FAIL(story, "\n", before, " can't be done: ", _why, ", ", _captain->refusal, stock(), buildings());
                continue;
            }
            story += "\n" + before + " after " + std::to_string(int((now() - since) / 60)) + " min";
            since = now();
        }
    }

    std::string story;                               // one line for each mission
    int lost = 0;                                    // battles
    int earned() const { return _captain->earned; }  // achievements

protected:
    std::string buildings() const {
        std::string all;
        // A star marks a building that isn't finished.
        for (auto& building : _captain->own->buildings)
            all += " " + building->type + (building->buildState == StarbaseBuildStateEnum::DONE ? "" : "*");
        return all;
    }
    std::string stock() const {
        std::string all;
        for (auto one : Resources::ALL) all += " " + std::to_string(unsigned(_captain->own->bases[0]->stock.*one));
        return all;
    }

    static constexpr double LONGEST = 4 * DAY;
    // The order matters: from the strongest to the weakest. bestKind() takes the first one that is
    // known, and grow() researches the last one that isn't.
    static constexpr const char* KINDS[] = {"Dreadnought", "Battleship",   "Destroyer",
                                            "Corvette",    "HeavyFighter", "Fighter"};

    BaseVO& base() const { return *StarbaseModel::instance().getBaseByID(_captain->own->bases[0]->id); }
    static PrototypeModel& tables() { return PrototypeModel::instance(); }
    template <class Request>
    bool ask(Request& request) {
        request.purchaseType = PurchaseTypeEnum::NORMAL;
        return _captain->ask(request);
    }

    // Takes one step in the current mission: a lesson, the acceptance, the reward, or the task
    // itself, tested in this order. If a task can't be begun, it rests a while, so that builders
    // finish and depots fill.
    void act() {
        // Keeps the entry alive while the requests below may change the list.
        const auto kept = _captain->own->missions.back();
        const MissionData& mission = *kept;
        auto record = tables().getMissionPrototye(mission.missionPrototype);
        if (MissionVO::isFTE(mission.missionPrototype)) return learn(mission.missionPrototype);
        if (!mission.accepted) {
            StarbaseMissionAcceptRequest accept;
            accept.missionPersistence = mission.id;
            CHECK(ask(accept));
            return;
        }
        if (mission.progress >= record->getValue("progressRequired").integer()) {
            StarbaseMissionAcceptRewardsRequest accept;
            accept.missionPersistence = mission.id;
            ask(accept);
            // The same request again, directly through the captain, must be refused.
            CHECK_FALSE(_captain->ask(accept));  // nobody is paid twice
            return;
        }
        auto objective = tables().getMissionObjective(record->getValue("objectives").text());
        const std::string task = objective->getValue("task").text(), target = objective->getValue("target").text();
        const int amount = objective->getValue("amount").integer();
        if (task == "Upgrade") {
            if (!raise(target, amount)) _captain->rest(300);
        } else if (task == "Build") {
            // Builds one at a time until there are enough, and then waits for the last of them.
            if (base().getBuildingCount(target) < amount && !build(target)) _captain->rest(300);
            if (busy()) CHECK(_captain->own->missions.back()->progress < amount);  // not before the last one stands
            if (busy()) _captain->rest(60);
        } else if (task == "Research") {
            if (!research("")) _captain->rest(300);
        } else if (task == "Ship" || task == "Own") {
            // The target may be empty; buildShip() then takes the best hull that is known.
            if (!buildShip(target)) _captain->rest(300);
        } else if (task == "Trade") {
            trade();
        } else {
            // The target on the map is named after the mission's id and its progress: "x" with a
            // progress of 2 gives "x.2". So the next stage of the same mission has another target.
            sally(mission.id + "." + std::to_string(mission.progress), task == "Kill");
        }
    }

    // Does what each lesson asks for. The steps marked with CHECK have to succeed at the first
    // attempt, as a beginner would otherwise be stuck; lessons that aren't listed are waited out.
    void learn(const std::string& mission) {
        const std::string lesson = MissionVO::lessonOf(mission);
        _why = mission;
        if (lesson == "Intro" || lesson == "Reward") {
            StarbaseMissionStepRequest step;
            step.missionPrototype = mission;
            step.progress = 1;
            ask(step);
        } else if (lesson == "Starting_Mission") {
            // The battle comes to the fleet by itself. It has to be watched before there is an
            // enemy to attack.
            const std::string fleet = _captain->fleet()->id;
            _captain->play([&] { return !_captain->fleetBattle(fleet).empty(); });
            _captain->watchBattle(_captain->fleetBattle(fleet));
            _captain->attack(_captain->enemy());
            _captain->send(BattlePauseRequest());  // the battle is paused until this comes
            _captain->play([&] { return _captain->end != nullptr; });
        } else if (lesson == "Dock") {
            comeHome();
        } else if (lesson == "Upgrade_Shipyard_Begin") {
            CHECK(raise("ConstructionBay", 2));
        } else if (lesson == "Build_Ship_Begin") {
            CHECK(buildShip("Fighter"));
        } else if (lesson == "Repair_Fleet_Begin") {
            CHECK(repair());
        } else if (lesson == "Update_Fleet") {
            CHECK(muster());
        } else if (lesson == "Launch_Fleet") {
            CHECK(launch());
        } else {
            _captain->rest(30);
        }
    }

    // Buildings, one at a time.

    bool busy() const {
        return std::ranges::any_of(_captain->own->buildings, [](auto& building) {
            return building->buildState == StarbaseBuildStateEnum::BUILDING ||
                   building->buildState == StarbaseBuildStateEnum::UPGRADING;
        });
    }

    // True if an upgrade has begun, or something that it requires.
    bool raise(const std::string& itemClass, int level) {
        // The comma sets _waits and then returns false: the mission is waiting for the builders.
        if (busy()) return _waits = true, false;
        auto building = base().getHighestBuilding(itemClass);
        // Without such a building the first one is built; later calls raise it level by level.
        if (!building) return build(itemClass);
        if (building->level() >= level) return false;
        auto next = tables().getBuildingPrototype(building->getValue("upgrade").text());
        if (!next) return false;
        // Both results other than 0 end the attempt here: either the required building has begun,
        // or it has to wait.
        if (int begun = prepare(*next)) return begun > 0;
        if (!affords(*next)) return false;
        StarbaseUpgradeBuildingRequest request;
        request.buildingPersistence = building->id;
        _why = "upgrade " + next->name();
        // After a refusal grow() leaves the money alone for one turn, so that it can add up for
        // this.
        _waits = !ask(request);
        return !_waits;
    }

    // Whether the price fits into the depots. If not, begins to enlarge them.
    bool affords(const IPrototype& wanted) {
        // The limit is the same for each of the three resources, so the largest price decides:
        // 300, 500 and 200 need room for 500.
        const double resources = std::max({wanted.costs().alloy, wanted.costs().energy, wanted.costs().synthetic});
        if (wanted.costs().credits <= base().maxCredits() && resources <= base().maxResources()) return true;
        _why = "room for the price of " + wanted.name();
        _waits = true;
        auto depot = base().getHighestBuilding("ResourceDepot");
        auto center = base().getHighestBuilding("CommandCenter");
        // Missing depots come first. Then a depot is raised only up to the level of the command
        // center: with both at level 3 the center goes to 4 first, with a depot at 2 the depot
        // goes to 3.
        if (base().getBuildingCount("ResourceDepot") < base().getBuildingMaxCount("ResourceDepot"))
            build("ResourceDepot");
        else if (!depot || depot->level() >= center->level())
            raise("CommandCenter", center->level() + 1);
        else
            raise("ResourceDepot", depot->level() + 1);
        // False even if an enlargement has begun, since the wanted thing itself can't be paid yet.
        return false;
    }

    // Begins a building that `wanted` requires: 1 if it has begun, -1 if it couldn't, 0 if all is there.
    int prepare(const IPrototype& wanted) {
        const std::string needed = wanted.getUnsafeValue("requiredBuildingClass").text();
        const int level = wanted.getUnsafeValue("requiredBuildingLevel").integer();
        auto there = needed.empty() ? nullptr : base().getHighestBuilding(needed);
        // The highest building of the class counts, and a missing one is as bad as one whose level
        // is too low.
        if (needed.empty() || (there && there->level() >= level)) return 0;
        return raise(needed, level) ? 1 : -1;
    }

    bool build(const std::string& itemClass) {
        if (busy()) return _waits = true, false;
        auto wanted = tables().getBuildingPrototypeByClassAndLevel(itemClass, 1);
        // If there is no class of that name, it is taken as the name of a prototype.
        if (!wanted) wanted = tables().getBuildingPrototype(itemClass);
        if (int begun = prepare(*wanted)) return begun > 0;
        // The number allowed is reached, so the command center is raised instead of sending a
        // request that would be refused.
        if (base().getBuildingCount(itemClass) >= base().getBuildingMaxCount(itemClass))
            return raise("CommandCenter", base().getHighestBuilding("CommandCenter")->level() + 1);
        // One trial building is moved over the grid, 41 by 41 places in steps of 5, row by row.
        // The client's own grid decides, and a single request goes out for the first free place.
        BuildingVO trial;
        BuildingData data;
        data.type = wanted->name();
        for (data.baseY = 200; data.baseY <= 400; data.baseY += 5) {
            for (data.baseX = 200; data.baseX <= 400; data.baseX += 5) {
                trial.importData(data, wanted);
                if (base().grid().confirmAddToGrid(trial) != StarbaseGrid::ALL_CLEAR) continue;
                StarbaseBuildNewBuildingRequest request;
                request.buildingPrototype = wanted->name();
                request.locationX = data.baseX;
                request.locationY = data.baseY;
                _why = "build " + wanted->name();
                return ask(request);
            }
        }
        _why = "no room for " + itemClass;
        // Without room the base is enlarged by a platform. The first condition ends the recursion
        // if there is no room for a platform either.
        return itemClass != "StarbasePlatformA" && build("StarbasePlatformA");
    }

    bool knows(const std::string& research) const {
        // An empty name stands for no requirement, so it counts as known.
        return research.empty() ||
               std::ranges::any_of(base().research(), [&](auto& done) { return done->name() == research; });
    }

    // Begins that research, or one that it requires; without a name the cheapest of all.
    bool research(const std::string& name) {
        // One research at a time: while one is running, nothing else begins.
        const bool working = std::ranges::any_of(
            _captain->own->research, [](auto& one) { return one->buildState == StarbaseBuildStateEnum::RESEARCHING; });
        if (working) return false;
        PrototypeVOPtr wanted = name.empty() ? nullptr : tables().getResearchPrototypeByName(name);
        if (name.empty()) {
            for (auto& one : tables().getResearchPrototypes()) {
                const std::string& faction = one->getValue("requiredFaction").text();
                const bool known = std::ranges::any_of(_captain->own->research,
                                                       [&](auto& done) { return done->prototype == one->name(); });
                // Left out are those that he has already, that need a blueprint or another
                // research first, or that belong to another faction.
                if (known || !one->getValue("requiredBlueprint").text().empty() ||
                    !knows(one->getValue("requiredResearch").text()) ||
                    (!faction.empty() && faction != _captain->own->players[0]->faction))
                    continue;
                if (!wanted || one->costs().credits < wanted->costs().credits) wanted = one;
            }
        }
        const std::string before = wanted->getValue("requiredResearch").text();
        // Goes back along the chain. If C needs B, B needs A, and none is known, a call for C
        // begins A; B and C follow in later calls.
        if (!knows(before)) return research(before);
        if (int begun = prepare(*wanted)) return begun > 0;
        if (!affords(*wanted)) return false;
        StarbaseResearchRequest request;
        request.researchPrototype = wanted->name();
        _why = "research " + wanted->name();
        return ask(request);
    }

    // Ships and fleets.

    std::shared_ptr<ShipVO> design(const std::string& hull) const {
        // Fits out a hull slot by slot with modules that are known, each within a share of the
        // power that is left. It isn't the best possible design, but it stays within the ship's
        // power.
        auto ship = make<ShipVO>();
        ship->built = true;
        ship->setPrototype(tables().getShipPrototype(hull));
        // The best modules need the most power, except for armor, which protects best.
        auto worth = [](const PrototypeVO& module) {
            // More than the power costs that it competes with, so armor goes first: one that costs
            // 5 is worth 105 and beats a gun that costs 40.
            constexpr double FIRST = 100;
            const bool isArmor = module.getUnsafeValue("uniqueCategory").text() == "Armor";
            return module.getValue("powerCost").number() + (isArmor ? FIRST : 0);
        };
        std::size_t left = ship->slots().size();
        for (const Value& slot : ship->slots()) {
            const std::string& type = tables().getSlotPrototype(slot.text())->getValue("slotType").text();
            PrototypeVOPtr best;
            // A slot may take 1.3 times its even share, as others may use less. With 100 free and
            // four slots the first may take 32.5; if it does, the next may take 1.3 * 67.5 / 3 =
            // 29.25. `left` still includes this slot when it divides.
            const double each = 1.3 * (ship->power() - ship->powerUsage()) / double(left--);
            for (const auto& module : tables().getModulesBySlotType(type)) {
                const std::string& category = module->getUnsafeValue("uniqueCategory").text();
                // A ship can carry one module of each unique category; modules without a category
                // may repeat.
                const bool isTaken = !category.empty() && std::ranges::any_of(ship->fitted(), [&](auto& other) {
                    return other.module->getUnsafeValue("uniqueCategory").text() == category;
                });
                // The share alone isn't enough as a limit: for the last slot it would be 1.3 times
                // all the power that is left.
                if (isTaken || !knows(module->getUnsafeValue("requiredResearch").text()) ||
                    module->getValue("powerCost").number() > std::min(each, double(ship->power() - ship->powerUsage())))
                    continue;
                if (!best || worth(*module) > worth(*best)) best = module;
            }
            // A slot for which nothing fits stays empty.
            if (best) ship->equipModule(best, slot.text());
        }
        return ship;
    }

    std::string people() const { return FactionEnum::getFactionShort(_captain->own->players[0]->faction); }

    bool buildShip(const std::string& kind) {
        // The short name "VUR" and the kind "Fighter" give "VUR_Fighter1".
        const std::string hull = people() + "_" + (kind.empty() ? bestKind() : kind) + "1";
        const std::string& needed = tables().getShipPrototype(hull)->getValue("requiredResearch").text();
        // If the hull isn't known yet, its research counts as the step that was taken.
        if (!knows(needed)) return research(needed);
        const bool working = std::ranges::any_of(
            _captain->own->ships, [](auto& ship) { return ship->buildState == StarbaseBuildStateEnum::BUILDING; });
        if (working) return false;
        StarbaseBuildShipRequest request;
        request.shipPrototype = hull;
        auto ship = design(hull);
        for (const Value& slot : ship->slots()) {
            auto module = ship->modules().find(slot.text());
            // Every slot is sent, the empty ones with an empty name.
            request.modules.push_back({slot.text(), module == ship->modules().end() ? "" : module->second->name()});
        }
        _why = "build a " + hull;
        return ask(request);
    }

    // Fills the fleet with the six strongest ships, as far as the reactor's power allows.
    bool muster() {
        // A copy of the list, so that removing and sorting don't disturb the captain's own data.
        auto ships = _captain->own->ships;
        std::erase_if(ships, [](auto& ship) { return ship->buildState != StarbaseBuildStateEnum::DONE; });
        // The power that a ship uses stands for its strength, and is also what it takes from the
        // reactor.
        auto strength = [](auto& ship) {
            auto vo = ShipVO();
            vo.importData(*ship, tables().getShipPrototype(ship->prototype));
            return vo.powerUsage();
        };
        std::ranges::stable_sort(ships, std::greater(), strength);
        StarbaseUpdateFleetRequest request;
        request.fleetId = _captain->fleet()->id;
        double power = base().maxPower();
        for (auto& ship : ships) {
            // A ship that needs too much is passed over, but weaker ones may still fit: with a
            // power of 100, ships of 60, 50 and 30 give a fleet of 60 and 30.
            if (request.ships.size() == 6 || strength(ship) > power) continue;
            power -= strength(ship);
            request.ships.push_back(ship->id);
        }
        // The request has six places, and those without a ship are sent empty.
        request.ships.resize(6);
        return ask(request);
    }

    bool launch() {
        StarbaseLaunchFleetRequest request;
        request.fleets = {_captain->fleet()->id};
        return ask(request);
    }

    bool repair() {
        StarbaseRepairFleetRequest request;
        request.fleetId = _captain->fleet()->id;
        _why = "repair";
        return ask(request);
    }

    void comeHome() {
        // A fleet without a sector is at home already.
        if (_captain->fleet()->sector.empty()) return;
        StarbaseRecallFleetRequest request;
        request.fleet = _captain->fleet()->id;
        ask(request);
        _captain->play([&] { return _captain->fleet()->sector.empty(); });
    }

    // Repairs and fills the fleet, and sends it to the mission's target.
    void sally(const std::string& target, bool fight) {
        constexpr double FIT = 0.95;
        // A fleet that is still out after the last stage skips all this and goes on from where it
        // is.
        if (_captain->fleet()->sector.empty()) {
            if (_captain->fleet()->currentHealth < FIT) {
                if (!repair()) return _captain->rest(300);
                // The comma rests for a minute whenever the fleet isn't fit yet, and then gives
                // false to go on waiting. The launch is left to the next call.
                return _captain->play(
                    [&] { return _captain->fleet()->currentHealth >= FIT || (_captain->rest(60), false); });
            }
            // The result doesn't matter: if the fleet can't be filled, it may still fly as it was,
            // and launch() decides.
            muster();
            if (!launch()) {
                _why = "launch";
                return _captain->rest(300);
            }
        }
        const std::string fleet = _captain->fleet()->id;
        _captain->watchSector(mission().sector);
        // The target may arrive as a body or just as a marker, so either one ends the wait.
        _captain->play([&] { return _captain->bodies.contains(target) || _captain->markers.contains(target); });
        if (tables().getMissionPrototye(mission().missionPrototype)->getUnsafeValue("atGate"))
            CHECK(isAtGate(*_captain->bodies.at(target)));
        _why = "beat " + target;
        // Kept from before the order, since progress is what tells a victory from a defeat below.
        const int progress = mission().progress;
        _captain->order(fleet, fight ? OrderEnum::ATTACK : OrderEnum::WAYPOINT_TRAVEL, target);
        if (fight) {
            _captain->play([&] { return !_captain->fleetBattle(fleet).empty(); });
            _captain->watchBattle(_captain->fleetBattle(fleet));
            _captain->lead();
            _captain->watchBattle("");
            // No progress means that the battle is lost. An hour at home follows, instead of the
            // same battle again at once.
            if (mission().progress == progress) {
                ++lost;
                comeHome();
                _captain->rest(HOUR);
            }
        } else {
            _captain->play([&] { return mission().progress > progress || mission().rewardAccepted; });
        }
        // A damaged fleet, or one whose cargo is more than half full, goes home. Otherwise it
        // stays out for the next stage.
        if (_captain->fleet()->currentHealth < FIT ||
            _captain->fleet()->currentCargo > _captain->fleet()->cargoCapacity / 2)
            comeHome();
    }

    bool isAtGate(const SectorEntityData& body) const {
        constexpr double ON_ONE_SCREEN = 700;
        return std::ranges::any_of(_captain->bodies, [&](auto& one) {
            const SectorEntityData& gate = *one.second;
            return gate.type == SectorEntityTypeEnum::TRANS_GATE &&
                   distance(gate.location(), body.location()) < ON_ONE_SCREEN;
        });
    }

    // Spends what is left over on the building of the lowest level, the next hull, and better guns.
    void grow() {
        constexpr double PLENTY = 0.6;
        const Resources& stock = _captain->own->bases[0]->stock;
        const bool rich = stock.credits > PLENTY * base().maxCredits() && stock.alloy > PLENTY * base().maxResources();
        // The exchange reads _waits and clears it, so it holds grow() back for one turn. It has to
        // stand on the left: after `!rich ||` it would be skipped whenever he is poor, and the
        // flag would remain.
        if (std::exchange(_waits, false) || !rich) return;
        static constexpr const char* BUILDINGS[] = {
            "ReactorStation", "ShipDesignFacility", "WeaponsDesignFacility", "DefenseDesignFacility",
            "Dock",           "ConstructionBay",    "CommandCenter",         "ResourceDepot"};
        // A building that doesn't exist has level 0, and so is the first to be chosen.
        auto level = [&](const char* itemClass) {
            auto building = base().getHighestBuilding(itemClass);
            return building ? building->level() : 0;
        };
        // Among equal levels the first in the list wins, so the list is also an order of
        // preference.
        const char* least = *std::ranges::min_element(BUILDINGS, {}, level);
        // The attempts below overwrite _why, but the report should name what the mission failed
        // at, so it is put back at the end.
        const std::string why = _why;
        if (base().getBuildingCount("ResourceDepot") < base().getBuildingMaxCount("ResourceDepot"))
            build("ResourceDepot");
        else
            raise(least, level(least) + 1);
        std::string next;
        // The loop runs on to the last match, which is the weakest hull that isn't known yet.
        for (const char* kind : KINDS)
            if (const std::string& needed = researchOf(kind); !knows(needed)) next = needed;
        // Every second turn the name is cleared, and research() takes the cheapest instead, so
        // that hulls and everything else take turns.
        if (_turn++ % 2) next.clear();
        research(next);
        const std::string best = people() + "_" + bestKind() + "1";
        // Six are enough to fill the fleet.
        if (std::ranges::count(_captain->own->ships, best, [](auto& ship) { return ship->prototype; }) < 6)
            buildShip(bestKind());
        _why = why;
    }

    const std::string& researchOf(const std::string& kind) const {
        return tables().getShipPrototype(people() + "_" + kind + "1")->getValue("requiredResearch").text();
    }
    std::string bestKind() const {
        // Relies on at least one hull being known, for example one that requires no research.
        return *std::ranges::find_if(KINDS, [this](const char* kind) { return knows(researchOf(kind)); });
    }

    bool hasFreeRoute() const {
        // A route whose end is 0 isn't running and takes no place.
        const long running = std::ranges::count_if(_captain->own->tradeRoutes, [](auto& one) { return one->end != 0; });
        return running < TradeRouteUtil::maxUnlockedContracts(base());
    }
    void trade() {
        _why = "trade";
        // Tries the faction of each route until one accepts a contract.
        for (auto& route : _captain->own->tradeRoutes) {
            StarbaseNegotiateContractRequest request;
            makeUsual(request, route->factionPrototype);
            if (ask(request)) return;
        }
        // Nobody accepts, so he raises the building and lets an hour pass, in which a contract may
        // end.
        raise("Surveillance", base().getHighestBuilding("Surveillance")->level() + 1);
        _captain->rest(HOUR);
    }

    std::shared_ptr<Commander> _captain;
    double _start = 0;
    std::string _why;  // the last attempt, for the report
    int _turn = 0;
    bool _waits = false;  // the mission needs builders, depots or money first: nothing else may take them
};

}  // namespace

TEST_CASE("story: a new captain of each faction reaches chapter 7 within a week") {
    for (auto [faction, race] : {std::pair<std::string, std::string>{"VUR", "Terran_Male1"},
                                 {"Zavovovudiv", "Malus_Male1"},
                                 {"Ziriraza", "Lacerta_Male1"}}) {
        CAPTURE(faction);
        // The same seed for each faction, so that a failure can be repeated.
        seedChance(1);
        ManualClock clock;
        PracticeServer practice;
        // Set before the start, so that the captain begins with the lessons.
        practice.options.beginners = true;
        practice.start();
        Governor governor(practice, clock, faction, race);
        governor.liveUntil("_Ch7_");
        CAPTURE(governor.story);
        CHECK(governor.now() < 7 * DAY);
        // A story that takes less than a day would be as wrong as one that takes too long.
        CHECK(governor.now() > DAY);
        CHECK(governor.lost < 7);  // usually one to five
        CHECK(governor.earned() > 0);
    }
}

namespace {

// A grown captain, whose story may be at any mission.
struct Veteran : Governor {
    Veteran(PracticeServer& practice, ManualClock& clock) : Governor(practice, clock, "VUR", "Terran_Female2") {}

    // The mission is accepted if there is progress. Returns the level that the story wants its enemies to have.
    int turnTo(const std::string& next, int progress = 0) {
        // Changes the captain's last mission in place. A progress of 0 leaves it unaccepted, so
        // that a test can accept it and see what is counted then.
        restart([&](World& world) {
            MissionData& mission = *world.findByName("Ada")->property->missions.back();
            mission.missionPrototype = next;
            mission.accepted = progress > 0;
            mission.progress = progress;
            world.touch();
        });
        return tables().getMissionPrototye(next)->getValue("enemyLevel").integer();
    }
    template <class Change>
    void restart(Change change, double away = 0) {
        PracticeServer& practice = _captain->practice;
        // The order matters: the world is changed while nothing runs, then the time of absence
        // passes, and only then do server and captain come back. So the captain sees the change,
        // and the server has to make up for the time.
        practice.stop(change);
        _captain->clock.advance(away * 1000);
        practice.start();
        _captain->enter("Ada", _captain->player->guestID);
        _captain->keepPace();
    }
    void rest(double seconds) { _captain->rest(seconds); }

    // The type of the request can't be deduced and has to be named in the call, as the two
    // functions below do.
    template <class Request>
    bool say() {
        Request request;
        request.missionPersistence = mission().id;
        return ask(request);
    }
    bool accept() { return say<StarbaseMissionAcceptRequest>(); }
    bool takeReward() { return say<StarbaseMissionAcceptRewardsRequest>(); }

    int fleetLevel() const { return int(_captain->fleet()->level); }
    int levelOfTarget() {  // of the enemy that the map marks
        const std::string target = mission().id + "." + std::to_string(mission().progress);
        // Forgets the bodies seen before, or the wait could end at once with the level from before
        // a restart.
        _captain->bodies.clear();
        _captain->watchSector(mission().sector);
        _captain->play([&] { return _captain->bodies.contains(target); });
        return int(_captain->bodies.at(target)->level);
    }

    using Governor::buildShip;
    using Governor::research;
};

// The order of the members matters: the captain uses the server and the clock, so he is made last
// and destroyed first.
struct Story {
    ManualClock clock;
    PracticeServer practice;
    Veteran captain{practice, clock};
};

}  // namespace

TEST_CASE_FIXTURE(Story,
                  "missions: buildings, ships and contracts that exist already count when the mission is accepted") {
    // `there` is the progress expected right after the acceptance, and `enough` whether it already
    // earns the reward.
    struct Case {
        const char* mission;
        int there;
        bool enough;
    };
    for (auto [mission, there, enough] : {Case{"VUR_Ch0_M5", 6, true},  // ships: the captain has many
                                          {"VUR_Ch3_M2", 1, true},      // contracts
                                          {"VUR_Ch4_M1", 4, true},      // a command center
                                          {"VUR_Ch4_M3", 4, true},      // turrets
                                          {"VUR_Ch7_M1", 2, false},     // shields, one too few
                                          {"VUR_Ch0_M4", 1, true},      // research
                                          {"VUR_Ch3_M4", 0, false}}) {  // one more corvette
        CAPTURE(mission);
        captain.turnTo(mission);
        // Nothing may be counted before the acceptance.
        CHECK(captain.mission().progress == 0);
        CHECK(captain.accept());
        CHECK(captain.mission().progress == there);
        CHECK(captain.takeReward() == enough);
        // The story moves on exactly when the reward has been given.
        CHECK((captain.mission().missionPrototype != mission) == enough);
    }
}

TEST_CASE_FIXTURE(Story, "missions: deeds count from the acceptance on, contracts only while they run") {
    // Each subcase runs with a new Story, so none of them sees what another has done.
    SUBCASE("research that no earlier mission has counted, also if it ends during an absence") {
        captain.turnTo("VUR_Ch2_M4");
        captain.restart([](World& world) {
            Account& ada = *world.findByName("Ada");
            // Adds the difference that makes the score exactly 1: from 5 it adds -4.
            ada.addScore("ResearchDone", 1 - ada.score("ResearchDone"));  // counted by the first research mission
        });
        // This one is complete before the acceptance and the next is still running at that time,
        // so the progress is 1 at first, and 2 after the day away.
        REQUIRE(captain.research(""));
        captain.rest(DAY);
        CHECK(captain.mission().progress == 0);
        REQUIRE(captain.research(""));
        CHECK(captain.accept());
        CHECK(captain.mission().progress == 1);
        captain.restart([](World&) {}, DAY);
        CHECK(captain.mission().progress == 2);
    }
    SUBCASE("a ship of the class that was asked for, and none of another") {
        captain.turnTo("VUR_Ch3_M4");
        CHECK(captain.accept());
        REQUIRE(captain.buildShip("Fighter"));
        // A day is enough for the fighter to be finished, so the 0 below means that it wasn't
        // counted, not that it is still being built.
        captain.rest(DAY);
        CHECK(captain.mission().progress == 0);
        REQUIRE(captain.buildShip("Corvette"));
        captain.rest(DAY);
        CHECK(captain.mission().progress == 1);
    }
    SUBCASE("contracts that ended before the mission was accepted") {
        captain.turnTo("VUR_Ch6_M2");
        // By then the contracts that he had at the start have run out, so there is nothing left to
        // count.
        captain.rest(7 * DAY);
        CHECK(captain.accept());
        CHECK(captain.mission().progress == 0);
        CHECK_FALSE(captain.takeReward());
    }
    SUBCASE("a mission that asked for more when it was accepted") {
        captain.turnTo("VUR_Ch5_M2", 7);
        CHECK(captain.takeReward());
    }
}

TEST_CASE_FIXTURE(Story,
                  "missions: the marked patrol suits the captain's fleet, also in the world of an older server") {
    // turnTo() has to come first, as the fleet is read after its restart.
    const int patrol = captain.turnTo("VUR_Ch9_M3", 1), fleet = captain.fleetLevel();
    REQUIRE(fleet < patrol);
    // Below the fleet's level, but above half of it: for a fleet of level 20 that is 11 to 19.
    const auto suits = [&](int level) { return level < fleet && level > fleet / 2; };
    CHECK(suits(captain.levelOfTarget()));
    captain.restart([&](World& world) {
        // Puts the story's level back on the saved targets, as an older world would have it. The
        // start has to adapt them again.
        for (const auto& saved : world.bodies)
            if (saved->body->data->mission) saved->body->data->level = patrol;
    });
    CHECK(suits(captain.levelOfTarget()));
    const int commander = captain.turnTo("VUR_Ch9_M6", 1);
    // This target isn't adapted to the fleet: it keeps the level that the story gives it.
    CHECK(captain.levelOfTarget() == commander);
}
