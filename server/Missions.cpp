#include "server/Missions.h"

#include <algorithm>

#include "enum/FactionEnum.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuildingVO.h"

void grantBlueprint(Account& captain, const std::string& prototype, int parts) {
    auto& all = captain.property->blueprints;
    auto known = std::ranges::find(all, prototype, [](auto& one) { return one->blueprintPrototype; });
    if (known == all.end()) {
        auto blueprint = make<BlueprintData>();
        blueprint->id = captain.newID("blueprint");
        blueprint->blueprintPrototype = prototype;
        blueprint->playerOwner = captain.key();
        all.push_back(blueprint);
        known = all.end() - 1;
    }
    (*known)->partsCollected += parts;
    (*known)->partsCollectedBank += parts;
    captain.changed(*known);
    captain.addScore("BlueprintParts", parts);
}

Missions::Missions(Desk& desk, Rules& rules, Works& works) : _rules(rules), _works(works) {
    desk.take(this, &Missions::accept);
    desk.take(this, &Missions::step);
    desk.take(this, &Missions::acceptRewards);
    desk.take(this, &Missions::skipTraining);
    desk.take(this, &Missions::startInstanced);
    works.onDone.add(on<&Missions::check>(this));
}

void Missions::begin(Account& captain, const std::string& mission) const {
    auto data = make<MissionData>();
    data->id = captain.newID("mission");
    data->missionPrototype = mission;
    data->playerOwner = captain.key();
    data->sector = captain.base().sector->id;
    captain.property->missions.push_back(data);
    captain.changed(data);
}

void Missions::progress(Account& captain, int amount) {
    auto& missions = captain.property->missions;
    if (missions.empty() || !missions.back()->accepted) return;
    auto current = missions.back();
    int wanted = _rules.tables.getMissionPrototye(current->missionPrototype)->getValue("progressRequired").integer();
    amount = std::clamp(amount, 0, wanted);
    if (amount <= current->progress) return;
    current->progress = amount;
    captain.changed(current);
    captain.tell("mission");
    if (amount < wanted) return;
    StarbaseMissionCompleteResponse complete;
    complete.missionPersistence = current->id;
    complete.missionPrototype = current->missionPrototype;
    captain.send(complete);
}

int Missions::achieved(const Account& captain, const IPrototype& objective) const {
    const std::string& task = objective.getValue("task").text();
    const std::string& target = objective.getValue("target").text();
    const auto& property = *captain.property;
    auto done = [](const auto& record) { return record->buildState == StarbaseBuildStateEnum::DONE; };
    if (task == "Build") return _rules.base(captain).getBuildingCount(target);
    if (task == "Upgrade") {
        auto building = _rules.base(captain).getBuildingByClass(target, true);
        return building ? building->level() : 0;
    }
    if (task == "Research") return int(std::ranges::count_if(property.research, done));
    if (task == "Ship") {
        return int(std::ranges::count_if(property.ships, [&](auto& ship) {
            bool fits = target.empty() || ship->prototype.find("_" + target) != std::string::npos;
            return done(ship) && fits;
        }));
    }
    if (task == "Trade")
        return int(std::ranges::count_if(property.tradeRoutes, [](auto& route) { return route->end; }));
    return 0;
}

void Missions::check(Account& captain) {
    if (captain.property->missions.empty()) return;
    auto mission = _rules.tables.getMissionPrototye(captain.property->missions.back()->missionPrototype);
    auto objective = mission ? _rules.tables.getMissionObjective(mission->getValue("objectives").text()) : nullptr;
    if (!objective || achieved(captain, *objective) < objective->getValue("amount").integer()) return;
    progress(captain, mission->getValue("progressRequired").integer());
}

void Missions::accept(Account& captain, StarbaseMissionAcceptRequest& request) {
    auto mission = byID(captain.property->missions, request.missionPersistence);
    if (!mission) return _works.refuse(captain, request, request.missionPersistence, "no such mission");
    mission->accepted = true;
    captain.changed(mission);
    _works.done(captain, request, mission->id);
    check(captain);
}

// The training tells by itself what its captain has done.
void Missions::step(Account& captain, StarbaseMissionStepRequest& request) {
    auto& missions = captain.property->missions;
    bool current = !missions.empty() && missions.back()->missionPrototype == request.missionPrototype;
    if (!current || !request.missionPrototype.starts_with("FTE_"))
        return _works.refuse(captain, request, "", "not the current mission");
    missions.back()->accepted = true;
    _works.done(captain, request, missions.back()->id);
    progress(captain, request.progress);
}

void Missions::acceptRewards(Account& captain, StarbaseMissionAcceptRewardsRequest& request) {
    auto mission = byID(captain.property->missions, request.missionPersistence);
    auto record = mission ? _rules.tables.getMissionPrototye(mission->missionPrototype) : nullptr;
    bool due =
        record && !mission->rewardAccepted && mission->progress >= record->getValue("progressRequired").integer();
    if (!due) return _works.refuse(captain, request, request.missionPersistence, "nothing to be had");
    Stock reward;
    reward.credits = record->getValue("creditsReward").number();
    reward.alloy = record->getValue("alloyReward").number();
    reward.energy = record->getValue("energyReward").number();
    reward.synthetic = record->getValue("syntheticReward").number();
    reward.palladium = record->getValue("hardCurrencyReward").number();
    _rules.deposit(captain, reward);
    const std::string& blueprint = record->getValue("blueprintReward").text();
    if (!blueprint.empty()) grantBlueprint(captain, blueprint, 1);
    mission->rewardAccepted = true;
    captain.changed(mission);
    std::string following = next(mission->missionPrototype);
    if (!following.empty()) begin(captain, following);
    _works.done(captain, request, mission->id);
}

// The one after it in the table, or the first chapter once the training is over.
std::string Missions::next(const std::string& mission) const {
    const auto& all = _rules.texts.records("Mission");
    auto found = std::ranges::find(all, mission, [](const Value& record) { return record["key"].text(); });
    if (found == all.end()) return "";
    const std::string faction = (*found)["faction"].text();
    auto following = found + 1;
    if (following != all.end() && (*following)["faction"].text() == faction) return (*following)["key"].text();
    if (!mission.starts_with("FTE_")) return "";
    return std::string(FactionEnum::getFactionShort(faction)) + "_Ch0_M1";
}

void Missions::skipTraining(Account& captain, StarbaseSkipTrainingRequest&) {
    begin(captain, std::string(FactionEnum::getFactionShort(captain.player().faction)) + "_Ch0_M1");
    captain.tell("training skipped");
}

void Missions::startInstanced(Account& captain, StarbaseInstancedMissionStartRequest& request) {
    _works.refuse(captain, request, "", "no battle can be fought yet");
}
