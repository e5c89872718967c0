#pragma once
#include <functional>
#include <map>

#include "enum/server/AllianceRankEnum.h"
#include "model/prototype/Resources.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"

class Account;
class IPrototype;
class ProxyLink;
class TransactionVO;

// An amount of each currency.
struct Stock : Resources {
    double palladium = 0;

    void fields(Fields& f);
};

// A timed action under way (building, research, repair, contract, buff): its state as last sent to the client, and the
// price that was paid.
struct Work : Object {
    std::shared_ptr<TransactionVO> state;
    Stock paid;
    std::string formerName;   // name that a ship in refit gets back if the refit is cancelled
    std::string formerFleet;  // id of the fleet to which a ship in refit returns; empty for none
    double mends = 1;         // share of a building's health that its repair restores
    double left = 0;          // milliseconds that a base's repair needs after the present siege; 0 without one
    int rounds = 0;           // rounds of a trade contract whose goods were delivered

    Work();
    void fields(Fields& f, int version);
};

struct Letter : Object {
    std::shared_ptr<MailInboxData> head = make<MailInboxData>();
    std::shared_ptr<MailDetailResponse> text = make<MailDetailResponse>();

    void fields(Fields& f, int version);
};

// Goods in a fleet's hold that were robbed from a base. The rest of the fleet's cargo is salvage, which cargoOf()
// divides among the resources.
struct Booty : Object {
    std::string fleet;
    Resources goods;

    void fields(Fields& f, int version);
};

// A ship that has left the yard, and joins its fleet as soon as the fleet is in the dock and not under repair.
struct WaitingShip : Object {
    std::string ship, fleet;

    void fields(Fields& f, int version);
};

// The offer after a won battle to scan its wrecks for a blueprint part, or to exchange the part that was found in them.
struct ScanOffer : Object {
    std::string battle;
    std::string blueprint;  // blueprint whose part was found and may be exchanged; empty: the wrecks may be scanned
    int level = 0;          // of the strongest enemy
    double ends = 0;        // milliseconds since 1970

    void fields(Fields& f, int version);
};

// News that the captain's client may show, until it is withdrawn: see tellNews().
struct ToldNews {
    using Condition = std::function<bool(const Account&)>;
    std::string text;  // empty for the crate and lost protection, and for what was told before the last login
    Condition holds;
    bool waits = false;  // for the next login, as the captain was away
};

// The account of a player with the character in it, or a neighbour, whom the server plays. All possessions are kept as
// the records that are sent to clients. After changing a record, call changed(record): it updates the calculators of
// Rules that use the record, and queues it for the next tell(), which sends all changes to the client.
class Account : public Object {
public:
    // Seconds of play without raids for new captains, from the end of the training.
    static int settlingIn();

    Account();
    ~Account() override;
    void fields(Fields& f, int version);

    std::string identity;  // platform number, blank, and the player's name there; empty for neighbours
    std::string language;  // of the client at the last login, such as "de"
    std::shared_ptr<StarbaseBaselineResponse> property = make<StarbaseBaselineResponse>();
    std::vector<std::shared_ptr<Work>> works;
    std::vector<std::shared_ptr<Letter>> letters;
    std::vector<std::string> ignored;  // keys of blocked players: no chat, letters or invitations come from them
    std::vector<std::shared_ptr<AchievementData>> rewarded;
    std::vector<std::shared_ptr<ScoreData>> scores;
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> battles;
    std::vector<std::string> readNews;  // keys of the permanent news that the player has read
    AllianceRankEnum allianceRank = AllianceRankEnum::UNAFFILIATED;
    bool takesInvites = true;
    int loginDay = 0;      // which of the week's daily crates comes next, from 0
    double nextClaim = 0;  // when the next daily crate is due, in milliseconds since 1970
    double lastOnline = 0;
    int peace = settlingIn();           // seconds of play until the next raid on the base may begin
    std::vector<std::string> grudges;   // keys of neighbours who will avenge an attack on their base
    std::vector<std::string> visited;   // ids of the sectors to which fleets have travelled, except the base's
    const IPrototype* event = nullptr;  // whose buffs and scores count for the captain now; null for none
    std::vector<std::shared_ptr<ScanOffer>> scans;
    std::vector<std::shared_ptr<Booty>> booty;
    Resources fractions;              // income below one unit, which the next income includes; not saved
    Resources owed;                   // resources above the depots' capacity: they can't be spent or robbed
    std::vector<std::string> prizes;  // blueprints won in events, until Events::reward() grants them
    std::vector<std::shared_ptr<WaitingShip>> waitingShips;

    bool isNeighbour() const { return identity.empty(); }        // the server plays this captain
    bool founded() const { return !property->players.empty(); }  // the account has a character
    BaselinePlayerData& player() const { return *property->players[0]; }
    BaseData& base() const { return *property->bases[0]; }
    // The text for a key, in the player's language. Keys that don't begin with "CodeString." are looked up below
    // CodeString.Server.
    std::string text(const std::string& key) const;
    const std::string& key() const { return _key; }
    void setKey(const std::string& key) { _key = key; }
    std::string newID(const std::string& kind);  // such as "1001.base1.building17"
    // The id of the captain's first fleet (0), of the second (1) and so on. It ends in a letter, as clients sort fleets
    // by their ids as texts: "fleet130" would come before "fleet14".
    std::string fleetID(std::size_t number) const { return _key + ".base1.fleet" + char('A' + number); }

    // undamaged and complete, but not yet in `property`
    std::shared_ptr<BuildingData> newBuilding(const std::string& type, int x, int y);
    // The captain's record of a blueprint; null if the captain has no part of it.
    std::shared_ptr<BlueprintData> blueprint(const std::string& prototype) const;
    bool knows(const std::string& research) const;  // whether that research is finished
    double score(std::string_view key) const;
    // Adds to the score with that key. If the current event counts this score, the event's own score rises, too, and
    // the prizes that it reaches are added to `prizes`.
    void addScore(const std::string& key, double value);

    // For each kind of possession that has a row in the table of Account.cpp, such as buildings and ships.
    template <class Record>
    void changed(const std::shared_ptr<Record>& record);
    void learnAll() const;  // loads every record that changed() takes into the calculators of Rules
    void stockChanged();    // queues the player's and the base's own records, after a change to either
    void tell(const std::string& reason);
    void tellAll();  // sends all of `property` to a client that has just signed in
    // After the system clock was set: adds `milliseconds` to the stored times, except those of battles and trade
    // routes.
    void moveTimes(double milliseconds);

    std::shared_ptr<ProxyLink> link;           // null unless the player is signed in
    std::map<std::string, ToldNews> toldNews;  // by key
    std::string sectorRoom;                    // key of the sector whose chat the player has joined; empty for none
    bool besieged = false;                     // the base is under attack: no work on its buildings ends
    bool online() const { return link != nullptr; }
    void send(IResponse& message);
    void send(IResponse&& message) { send(message); }

private:
    StarbaseBaselineResponse& news(int section);

    std::string _key;
    int _lastID = 0;
    std::shared_ptr<StarbaseBaselineResponse> _news;
};

// The record with that id, or null.
template <class Record>
std::shared_ptr<Record> byID(const std::vector<std::shared_ptr<Record>>& records, const std::string& id) {
    for (const auto& record : records)
        if (record->id == id) return record;
    return nullptr;
}

template <class Record>
std::shared_ptr<Record> byKey(const std::vector<std::shared_ptr<Record>>& records, const std::string& key) {
    for (const auto& record : records)
        if (record->key == key) return record;
    return nullptr;
}

// Applies a finished refit to `modules`, and clears `refit`. An entry without a module empties its slot.
void fit(std::vector<ModuleSlot>& modules, std::vector<ModuleSlot>& refit);
