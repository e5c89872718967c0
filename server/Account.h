#pragma once
#include <map>

#include "model/prototype/Resources.h"
#include "service/server/incoming/MailResponses.h"
#include "service/server/incoming/StarbaseBaselineResponse.h"
#include "service/server/incoming/StarbaseResponses.h"

class IPrototype;
class ProxyLink;
class TransactionVO;

// An amount of each currency.
struct Stock : Resources {
    double palladium = 0;

    void fields(Fields& f);
};

// A timed action under way, as its captain was last told of it, and what he paid for it.
struct Work : Object {
    std::shared_ptr<TransactionVO> state;
    Stock paid;
    std::string formerName;   // of a ship that is refitted,
    std::string formerFleet;  // and where she has left her place
    double mends = 1;         // the share of a building that was broken when its repair was ordered
    double left = 0;          // milliseconds that it takes after the siege by which it is held up
    int rounds = 0;           // of a trade contract, that have brought their goods

    Work();
    void fields(Fields& f, int version);
};

struct Letter : Object {
    std::shared_ptr<MailInboxData> head = make<MailInboxData>();
    std::shared_ptr<MailDetailResponse> text = make<MailDetailResponse>();

    void fields(Fields& f, int version);
};

// What a fleet has taken from somebody's base. All else in its holds is wreckage.
struct Booty : Object {
    std::string fleet;
    Resources goods;

    void fields(Fields& f, int version);
};

// A ship that has left the yard while her fleet was away or under repair. She joins the fleet afterwards.
struct Berth : Object {
    std::string ship, fleet;

    void fields(Fields& f, int version);
};

// After a battle: its wrecks may be scanned, or what was found in them exchanged.
struct ScanOffer : Object {
    std::string battle;
    std::string blueprint;  // that was found; empty for none
    int level = 0;          // of the enemy
    double ends = 0;        // milliseconds since 1970

    void fields(Fields& f, int version);
};

// A player of this server, or somebody whom the server plays to keep him company. What he owns is kept in the records
// by which his client is told of it. After a change `changed` takes the record along: the calculators learn of it at
// once, the client with the next `tell`.
class Account : public Object {
public:
    static constexpr int SETTLING_IN = 3600;  // seconds

    Account();
    ~Account() override;
    void fields(Fields& f, int version);

    std::string identity;  // play platform and name there; empty for those whom the server plays
    std::string language;  // of his client, as it last told: "de"
    std::shared_ptr<StarbaseBaselineResponse> property = make<StarbaseBaselineResponse>();
    std::vector<std::shared_ptr<Work>> works;
    std::vector<std::shared_ptr<Letter>> letters;
    std::vector<std::string> ignored;  // players
    std::vector<std::shared_ptr<AchievementData>> rewarded;
    std::vector<std::shared_ptr<ScoreData>> scores;
    std::vector<std::shared_ptr<BattleLogDetailsResponse>> battles;
    std::vector<std::string> readNews;  // messages of the day
    int allianceRank = 0;
    bool takesInvites = true;
    int loginDay = 0;      // of the week of daily rewards
    double nextClaim = 0;  // milliseconds since 1970
    double lastOnline = 0;
    int peace = SETTLING_IN;            // seconds of play until somebody may come for his base
    std::vector<std::string> grudges;   // captains whom the server plays, and whose bases he has attacked
    std::vector<std::string> visited;   // sectors beside his own
    const IPrototype* event = nullptr;  // that is on, as far as he has come
    std::vector<std::shared_ptr<ScanOffer>> scans;
    std::vector<std::shared_ptr<Booty>> booty;
    Resources owed;                   // given to him when his depots were full: nobody can rob or spend it
    std::vector<std::string> prizes;  // of events: blueprints that he has won and not been given yet
    std::vector<std::shared_ptr<Berth>> berths;

    bool isNeighbour() const { return identity.empty(); }        // the server plays him
    bool founded() const { return !property->players.empty(); }  // he has a character
    BaselinePlayerData& player() const { return *property->players[0]; }
    BaseData& base() const { return *property->bases[0]; }
    std::string text(const std::string& key) const;  // what the server itself has to say, in his language
    const std::string& key() const { return _key; }
    void setKey(const std::string& key) { _key = key; }
    std::string newID(const std::string& kind);  // "1001.base1.building17"

    std::shared_ptr<BuildingData> newBuilding(const std::string& type, int x, int y);  // whole and done
    std::shared_ptr<BlueprintData> blueprint(const std::string& prototype) const;      // none until he has a part of it
    bool knows(const std::string& research) const;                                     // to its end
    double score(std::string_view key) const;
    void addScore(const std::string& key, double value);  // also to that of the event, with its prizes

    void changed(const std::shared_ptr<BuildingData>& building);
    void changed(const std::shared_ptr<ResearchData>& research);
    void changed(const std::shared_ptr<BuffData>& buff);
    void changed(const std::shared_ptr<TradeRouteData>& route);
    void changed(const std::shared_ptr<ShipData>& ship);
    void changed(const std::shared_ptr<FleetData>& fleet);
    void changed(const std::shared_ptr<MissionData>& mission);
    void changed(const std::shared_ptr<BlueprintData>& blueprint);
    void stockChanged();  // and whatever else stands in his own record and his base's
    void tell(const std::string& reason);
    void tellAll();                       // to a client that knows nothing yet
    void moveTimes(double milliseconds);  // of all but battles, when the machine's clock was set by as much

    std::shared_ptr<ProxyLink> link;  // while he is signed in
    std::string sectorRoom;           // in which he chats
    bool besieged = false;            // his base is being fought over: it stays as it is
    bool online() const { return link != nullptr; }
    void send(IResponse& message);
    void send(IResponse&& message) { send(message); }

private:
    StarbaseBaselineResponse& news(int section);

    std::string _key;
    int _lastID = 0;
    std::shared_ptr<StarbaseBaselineResponse> _news;
};

// The record of that id, or none.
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

// Passes a building on to the calculators, without the modules of its refit: until that is done, they count for
// nothing.
void learn(const BuildingData& building);

// What a refit changes, put where it belongs. A slot without module is emptied.
void fit(std::vector<ModuleSlot>& modules, std::vector<ModuleSlot>& refit);
