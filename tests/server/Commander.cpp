/*
 * Drives a test captain over the same messages that a client uses. Requests go out through
 * `player`; keepPace() takes in what has come back and hands each message to hear(), which files
 * it in the public records that tests read. Nothing is read between two calls of keepPace(), so
 * the records change only while play(), rest(), ask() or a method built on them runs. enter() has
 * to come first, as it creates the player, and watchBattle() has to come before attack() or
 * lead().
 */
#include "tests/server/Commander.h"

#include "enum/server/OrderEnum.h"
#include "pack/texts/Texts.h"
#include "service/server/incoming/LeaderboardResponses.h"
#include "service/server/incoming/ProxyResponses.h"
#include "service/server/outgoing/BattleRequests.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/SectorRequests.h"

namespace {

template <class Record>
void merge(std::vector<std::shared_ptr<Record>>& all, const std::vector<std::shared_ptr<Record>>& news) {
    for (const auto& record : news) {
        auto known = std::ranges::find(all, record->id, [](auto& one) { return one->id; });
        known == all.end() ? all.push_back(record) : void(*known = record);
    }
}

// Clients translate the keys that the server names. Without a text, players would see the key.
void checkText(const std::string& key) {
    static const Texts TEXTS = allTexts("en");
    // Names that players chose have no such prefix and pass unchecked.
    if (key.starts_with("CodeString.")) CHECK_MESSAGE(TEXTS.contains(key), "There is no text ", key);
}

}  // namespace

// Takes `guest` by value: callers pass the guestID of the current player, which is replaced in the
// first line. A reference would then point into a destroyed object.
void Commander::enter(const std::string& name, std::string guest, const std::string& faction, const std::string& race) {
    player = make<TestPlayer>(practice);
    player->faction = faction;
    player->race = race;
    player->enter(name, guest);
    // Starts empty, so that a non-empty player list proves that the new connection's baseline has
    // come. Other records, such as `works`, stay from before.
    own = make<StarbaseBaselineResponse>();
    play([this] { return !own->players.empty(); });
}

// Unlike play(), which moves the clock by 100 ms at a time, this makes one jump, so a whole day
// costs a single turn of the loop.
void Commander::rest(double seconds) {
    clock.advance(seconds * 1000);
    Loop::turn();
    keepPace();
}

// Asks for the time and reads until the answer is there. What the server sent before that answer
// has then been read as well, so callers can rely on the records right afterwards.
void Commander::keepPace() {
    _inStep = false;
    player->send(TimeSyncRequest());
    auto inStep = [this] {
        while (auto message = player->take()) hear(*message);
        return _inStep;
    };
    constexpr int USUAL = 5;  // turns until the answer has come. runUntil() would sleep after each, also after the last
    for (int turn = 0; turn < USUAL && !inStep(); ++turn) Loop::turn();
    // Returns at once if the turns above were enough, because _inStep stays set until the next
    // call.
    runUntil(inStep);
}

void Commander::hear(IResponse& message) {
    onMessage.dispatch(message);
    // Set with |=, since further messages may follow the answer in the same round and must not
    // clear it.
    _inStep |= message.protocolID == TimeSyncResponse::PROTOCOL && message.header == TimeSyncResponse::HEADER;
    if (auto* baseline = dynamic_cast<StarbaseBaselineResponse*>(&message)) {
        // A baseline may bring only some records, so each list is merged and not replaced.
        merge(own->players, baseline->players);
        merge(own->bases, baseline->bases);
        merge(own->buildings, baseline->buildings);
        merge(own->research, baseline->research);
        merge(own->ships, baseline->ships);
        merge(own->fleets, baseline->fleets);
        merge(own->missions, baseline->missions);
        merge(own->blueprints, baseline->blueprints);
        merge(own->tradeRoutes, baseline->tradeRoutes);
    } else if (auto* answer = dynamic_cast<StarbaseTransactionResponse*>(&message)) {
        _answers[answer->data->token] = answer->data->state;
        // Holds one key for each record: a newer transaction on the same building or ship replaces
        // the key of the one before.
        works[answer->data->id] = answer->data->serverKey;
        // An answer without a reason leaves the last refusal in place, so it can still be read
        // after later successes.
        if (!answer->data->reason.empty()) refusal = answer->data->reason;
    } else if (auto* awards = dynamic_cast<StarbaseAchievementsResponse*>(&message)) {
        (awards->unlockToast ? earned : waiting) += int(awards->achievements.size());
    } else if (auto* done = dynamic_cast<StarbaseMissionCompleteResponse*>(&message)) {
        completed.push_back(done->missionPrototype);
    } else if (auto* greeting = dynamic_cast<StarbaseMotdListResponse*>(&message)) {
        news.clear();
        for (auto& one : greeting->motds) {
            news.push_back(one->title);
            checkText(one->title);
            checkText(one->text);
        }
    } else if (auto* reroll = dynamic_cast<StarbaseAvailableRerollResponse*>(&message)) {
        offer = shared(*reroll);
        const std::string& found = reroll->blueprintPrototype;  // the client must know this blueprint by then
        CHECK((found.empty() ||
               std::ranges::count(own->blueprints, found, [](auto& one) { return one->blueprintPrototype; }) == 1));
    } else {
        hearInSpace(message);
    }
}

void Commander::hearInSpace(IResponse& message) {
    if (auto* near = dynamic_cast<SectorBaselineResponse*>(&message)) {
        // Adds to the known bodies without clearing them, because those that are always visible
        // come in a message of their own.
        for (auto& body : near->entities) bodies[body->id] = body;
        invitations.clear();
        hearOf(near->battles);
    } else if (auto* always = dynamic_cast<SectorAlwaysVisibleBaselineResponse*>(&message)) {
        // This baseline starts the sector anew. Bodies nearby have to arrive after it, or they
        // would be dropped here.
        bodies.clear();
        markers.clear();
        for (auto& body : always->entities) bodies[body->id] = body;
        for (auto& player : always->players) checkText(player->name);
        for (auto& marker : always->objectives) markers[marker->missionKey] = marker;
    } else if (auto* update = dynamic_cast<SectorUpdateResponse*>(&message)) {
        for (auto& body : update->entities) bodies[body->id] = body;
        // Removals come after the additions, so a body named in both lists is gone.
        for (auto& gone : update->removedEntities) bodies.erase(gone->id);
        hearOf(update->battles);
    } else if (auto* mine = dynamic_cast<SectorAlwaysVisibleUpdateResponse*>(&message)) {
        for (auto& body : mine->entities) bodies[body->id] = body;
        for (auto& marker : mine->objectives) markers[marker->missionKey] = marker;
        for (auto& gone : mine->removedEntities) bodies.erase(gone->id);
        for (auto& gone : mine->removedObjectives) markers.erase(gone->id);
    } else if (auto* alarm = dynamic_cast<StarbaseBattleAlertResponse*>(&message)) {
        fleetBattles = alarm->fleetBattles;
        baseBattle = alarm->homeBaseBattle;
    } else if (auto* instanced = dynamic_cast<StarbaseInstancedMissionAlertResponse*>(&message)) {
        simulation = instanced->instancedMissionBattle;
    } else if (auto* war = dynamic_cast<WarfrontUpdateResponse*>(&message)) {
        for (auto& one : war->warfronts) front.push_back(one->id);
        for (auto& gone : war->removed) std::erase(front, gone);
    } else if (auto* told = dynamic_cast<BattleDataResponse*>(&message)) {
        // A baseline replaces the whole battle. Updates that arrive before the first one are
        // ignored, as there is nothing yet that they could change.
        if (told->isBaseline()) battle.destroy();
        if (told->isBaseline() || battle.hasBeenBaselined) battle.decodeResponse(*told);
    } else if (auto* over = dynamic_cast<BattleHasEndedResponse*>(&message)) {
        end = shared(*over);
    }
}

void Commander::hearOf(const std::vector<std::shared_ptr<SectorBattleData>>& battles) {
    for (const auto& battle : battles) {
        // Removed first and added again only if the captain may still join, so no battle is listed
        // twice and closed ones drop out.
        std::erase(invitations, battle->id);
        const std::string& first = battle->firstJoiningFactionPrototype;
        // Outside PvP a battle belongs to the faction that joined first: with "VUR" there, only
        // captains of VUR are invited, and with an empty entry everyone is.
        const bool open = battle->pvp || first.empty() || first == player->faction;
        if (battle->joinable && open) invitations.push_back(battle->id);
    }
}

bool Commander::ask(ITransactionRequest& request) {
    using State = StarbaseTransactionStateEnum;
    player->begin(request);
    // Read after begin(), which gives the request its token.
    const int token = request.token;
    _answers.erase(token);  // of an earlier connection, whose tokens were the same
    keepPace();
    // Only FAILED counts as a refusal, so a timer that has just begun gives true.
    return _answers[token] != State::FAILED;
}

void Commander::finishIntro() {
    StarbaseMissionStepRequest step;
    // Needs at least one mission; the last in the list is the current one.
    step.missionPrototype = own->missions.back()->missionPrototype;
    step.progress = 1;
    REQUIRE(ask(step));
}

double Commander::score(std::string_view key) {
    send(StarbaseAllScoresRequest());
    // Copied, because the response is released at the end of this statement.
    const auto scores = player->next<StarbaseAllScoresResponse>()->scores;
    auto found = std::ranges::find(scores, key, [](auto& score) { return score->scoreKey; });
    return found == scores.end() ? 0 : (*found)->value;
}

void Commander::watchSector(const std::string& key) {
    ProxyConnectToSectorRequest connect;
    connect.key = key;
    player->send(connect);
    player->send(SectorRequestBaselineRequest());
    // Clearing after sending loses nothing, since answers are read only in play(). Any body found
    // afterwards belongs to the new sector.
    bodies.clear();
    play([this] { return !bodies.empty(); });
}

void Commander::order(const std::string& fleet, OrderEnum type, const std::string& target, const std::string& sector) {
    // Only sends the order. Whether it was carried out shows in the records once time has passed.
    SectorOrderRequest order;
    order.entityId = fleet;
    order.orderType = type;
    order.targetId = target;
    order.destinationSector = sector;
    player->send(order);
}

void Commander::watchBattle(const std::string& key) {
    // Both are reset before connecting. Otherwise the wait below and the loop in lead() could end
    // at once because of an earlier battle.
    battle.destroy();
    end = nullptr;
    ProxyConnectToBattleRequest connect;
    connect.key = key;
    player->send(connect);
    // An empty key names no battle, so no baseline is awaited.
    if (!key.empty()) play([this] { return battle.hasBeenBaselined; });
}

void Commander::attack(const std::string& target) {
    for (const auto& ship : unitsOf(id())) {
        BattleAttackOrderRequest order;
        order.entityID = ship->id;
        order.targetID = target;
        order.moveToTarget = true;
        player->send(order);
    }
}

// Attacks the weakest enemy with all ships, until the battle is over.
void Commander::lead() {
    constexpr int BETWEEN_ORDERS = 3;  // seconds
    send(BattlePauseRequest());        // a mission's battle is paused until this comes
    while (!end) {
        const BattleEntityData* weakest = nullptr;
        for (const auto& entity : battle.entities)
            if (entity->ownerId != id() && (!weakest || entity->currentHealth < weakest->currentHealth))
                weakest = &*entity;
        // There may be no enemy left while the end hasn't been announced; then it just waits. The
        // raw pointer is used before play(), which may change the battle's entities.
        if (weakest) attack(weakest->id);
        play(BETWEEN_ORDERS);
    }
}

std::string Commander::enemy() const {
    std::string enemy;
    // Goes through all entities, so the last enemy is returned, or an empty id if there is none.
    for (const auto& entity : battle.entities)
        if (entity->ownerId != id()) enemy = entity->id;
    return enemy;
}

std::string Commander::fleetBattle(const std::string& fleet) const {
    auto battle = fleetBattles.find(fleet);
    return battle == fleetBattles.end() ? "" : battle->second;
}

std::vector<std::shared_ptr<BattleEntityData>> Commander::unitsOf(const std::string& owner) const {
    std::vector<std::shared_ptr<BattleEntityData>> units;
    for (const auto& entity : battle.entities)
        if (entity->ownerId == owner) units.push_back(entity);
    return units;
}
