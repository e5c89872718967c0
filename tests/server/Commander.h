#pragma once
#include "base/Clock.h"
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/SectorResponses.h"
#include "service/server/incoming/data/BattleData.h"
#include "service/server/outgoing/SectorRequests.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/platform/TestServer.h"
#include "tests/server/PracticeServer.h"

// A captain who plays by messages alone, and stores what the server's messages tell. Time passes as fast as the machine
// allows.
class Commander : public Object {
public:
    Commander(PracticeServer& practice, ManualClock& clock) : practice(practice), clock(clock) {}

    void enter(const std::string& name, std::string guest = "", const std::string& faction = "VUR",
               const std::string& race = "Terran_Female2");

    // Lets time pass until `done`, or for so many seconds. After each second all messages that the server has sent are
    // read. Unless `idle` is set, a request tells the server every minute that the player is there.
    template <class Done>
    void play(Done done) {
        constexpr int LONGEST = 7200, TICKS = 10;
        for (int seconds = 0; !done(); ++seconds) {
            REQUIRE(seconds < LONGEST);
            if (!idle && seconds % 60 == 0) player->send(SectorSetViewLocationRequest());
            for (int tick = 0; tick < TICKS; ++tick) {
                clock.advance(1000.0 / TICKS);
                Loop::turn();
            }
            keepPace();
        }
    }
    void play(int seconds) {
        play([&] { return seconds-- <= 0; });
    }
    void rest(double seconds);  // lets time pass in a single step
    void keepPace();

    // Sends a transaction. False if it was refused; a timed action has only begun then.
    bool ask(ITransactionRequest& request);
    void send(IRequest&& request) { player->send(request); }
    void finishIntro();                  // reports the training's first step as done
    double score(std::string_view key);  // 0 if the captain has none

    void watchSector(const std::string& key);
    void order(const std::string& fleet, OrderEnum type, const std::string& target = "",
               const std::string& sector = "");
    void watchBattle(const std::string& key);
    void attack(const std::string& target);                   // with all own ships
    void lead();                                              // fights well until the battle is over
    std::string enemy() const;                                // id of an enemy unit in the battle
    std::string fleetBattle(const std::string& fleet) const;  // key of its battle; empty for none

    std::shared_ptr<FleetData> fleet(std::size_t index = 0) const { return own->fleets[index]; }
    std::shared_ptr<BuildingData> building(std::string_view itemClass) const { return buildingOf(*own, itemClass); }
    std::vector<std::shared_ptr<BattleEntityData>> unitsOf(const std::string& owner) const;  // that still fight
    const std::string& id() const { return player->id; }

    Signal<IResponse&> onMessage;  // each that keepPace() takes in, before this commander's own records change

    bool idle = false;  // the client is open, but the player has gone
    PracticeServer& practice;
    ManualClock& clock;
    std::shared_ptr<TestPlayer> player;

    std::shared_ptr<StarbaseBaselineResponse> own = make<StarbaseBaselineResponse>();
    std::vector<std::string> completed;        // keys of missions
    std::string refusal;                       // the reason of the last one
    std::map<std::string, std::string> works;  // serverKey of timed actions, by the id of their record
    std::map<std::string, std::shared_ptr<SectorEntityData>> bodies;
    std::map<std::string, std::shared_ptr<SectorObjectiveData>> markers;
    std::vector<std::string> invitations;             // battles in the sector that the captain may join
    std::map<std::string, std::string> fleetBattles;  // battle keys, by fleet
    std::string baseBattle;
    std::string simulation;
    std::vector<std::string> front;  // keys of all battles under way
    std::vector<std::string> news;   // titles in the last message with news
    int waiting = 0;                 // achievements to claim, as told at the login
    int earned = 0;                  // achievements reached since then
    std::shared_ptr<StarbaseAvailableRerollResponse> offer;

    BattleData battle;  // decoded as the client does it
    std::shared_ptr<BattleHasEndedResponse> end;

private:
    void hear(IResponse& message);
    void hearInSpace(IResponse& message);  // of sectors and battles
    void hearOf(const std::vector<std::shared_ptr<SectorBattleData>>& battles);
    bool _inStep = false;
    std::map<int, StarbaseTransactionStateEnum> _answers;  // the last state of each transaction
};
