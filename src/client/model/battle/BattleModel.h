#pragma once
#include <map>
#include <set>

#include "base/Geometry.h"
#include "base/Signal.h"
#include "model/Model.h"
#include "model/RecordList.h"
#include "model/prototype/Resources.h"

class BattleRerollVO;
struct BattleEntityData;
struct BattleEntityVO;
struct StarbaseAvailableRerollResponse;
struct StarbaseRerollChanceResultResponse;
struct StarbaseRerollReceivedResultResponse;
struct StarbaseUnavailableRerollResponse;
enum class UnavailableRerollEnum : int;

// The battle that the player joins, watches or has just left, and the blueprint offers of recent battles.
class BattleModel : public Model {
public:
    std::string battleServerAddress;  // also the battle's key
    bool isReplay = false;
    bool finished = false;
    bool wonLastBattle = false;

    // The place from which the player came, and to which he returns.
    std::string oldGameState;
    std::string oldSector;
    Point focusLocation;

    int battleStartTick = 0;
    int battleEndTick = 0;
    int timeRemaining() const;  // milliseconds

    // An attack on a starbase. The attackers see its resources.
    bool isBaseCombat = false;
    std::string baseOwnerID;
    unsigned baseFactionColor = 0;
    Resources stock;
    std::set<std::string> explainedSieges;  // keys of the battles in which the player was told how to take the base

    bool isInstancedMission = false;
    std::string missionID;

    // Size and background of the battlefield.
    int mapSizeX = 0;
    int mapSizeY = 0;
    std::string galacticName;
    int backgroundId = 0;
    int planetId = 0;
    int moonQuantity = 0;
    int asteroidQuantity = 0;
    int appearanceSeed = 0;

    std::vector<std::string> participants;  // player ids
    std::map<std::string, int> participantRatings;
    int getParticipantRating(const std::string& playerID) const;  // 1 if it isn't known
    void addParticipant(const std::string& playerID);
    Signal<const std::string&> onParticipantsAdded;

    void addBattleEntity(const BattleEntityData& data);
    std::shared_ptr<BattleEntityVO> getBattleEntity(const std::string& id) const { return _battleEntities.find(id); }
    const RecordList<BattleEntityVO>& battleEntities() const { return _battleEntities; }
    std::vector<std::shared_ptr<BattleEntityVO>> getBattleEntitiesByPlayer(std::string_view ownerID,
                                                                           std::string_view category = "Ship") const;

    void reconnect();
    void cleanup();  // clears the participants, their ships and buildings, and focusLocation

    using Reroll = std::shared_ptr<BattleRerollVO>;
    void addAvailableReroll(const StarbaseAvailableRerollResponse& offer);
    void addUnavailableReroll(const StarbaseUnavailableRerollResponse& refusal);
    // These two return whether an open window shows the result.
    bool updateRerollFromScan(const StarbaseRerollChanceResultResponse& result);
    bool updateRerollFromReroll(const StarbaseRerollReceivedResultResponse& result);
    Reroll getAvailableRerollByID(const std::string& battleKey);
    std::vector<Reroll> getAllAvailableRerolls();  // drops expired and used offers
    // Why the battle has no offer. Forgets the reason, so later calls return UNKNOWN.
    UnavailableRerollEnum getUnavailableRerollByID(const std::string& battleKey);
    void removeRerollByID(const std::string& battleKey) { _availableRerolls.erase(battleKey); }
    void keepReroll(const Reroll& removed);  // restores an offer whose purchase was refused
    Signal<const Reroll&> onRerollAdded;
    Signal<const Reroll&> onRerollUpdated;

private:
    Reroll rerollOf(const std::string& battleKey) const;

    RecordList<BattleEntityVO> _battleEntities;
    std::map<std::string, Reroll> _availableRerolls;
    std::map<std::string, UnavailableRerollEnum> _unavailableReroll;
};
