#pragma once
#include "base/Signal.h"
#include "server/Account.h"
#include "server/battle/SavedBattle.h"
#include "server/sector/Sector.h"

struct Guild : Object {
    std::shared_ptr<AllianceData> data = make<AllianceData>();
    std::vector<std::string> invited;  // players

    void fields(Fields& f, int version);
};

// A fleet on its way.
struct Course : Object {
    std::shared_ptr<SectorOrderData> order = make<SectorOrderData>();
    double ends = 0;    // milliseconds since 1970
    Point beyond;       // behind the gate to which it leads
    double agreed = 0;  // as its Body has it

    // The order is resumed at `ends`, or after the fleet's battle.
    bool interrupted = false;

    void fields(Fields& f, int version);
};

// What a captain's mission asks for, and what roams and drifts where his fleets have been. It stays as he has left it.
struct Goal : Object {
    std::string sector;
    Point place;
    std::shared_ptr<Body> body = make<Body>();
    std::shared_ptr<PlayerVO> owner = make<PlayerVO>();  // without id: nobody's

    void fields(Fields& f, int version);
};

// Everything that outlives the server, in one file. It is written anew after each turn that changed something, and
// takes the old one's place when it is whole.
class World {
public:
    explicit World(std::string file);  // throws when the file can't be used
    ~World();

    int webPort = 0;  // the same after a restart, so that clients find their way back
    int proxyPort = 0;
    std::string homeToken;  // by which the page file's player signs in
    std::vector<std::shared_ptr<Account>> captains;  // accounts that have a character, also those played by the server
    std::vector<std::shared_ptr<Guild>> guilds;
    std::vector<std::shared_ptr<SavedBattle>> battles;  // that are being fought
    std::vector<std::shared_ptr<Course>> courses;
    std::vector<std::shared_ptr<Goal>> goals;

    Signal<> onSave;            // whoever has what changes all the time writes it down now
    Signal<double> onClockSet;  // whoever has dates of his own moves them by so many milliseconds

    std::shared_ptr<Account> find(const std::string& key) const;       // among the captains; null if there is none
    std::shared_ptr<Account> findByName(std::string_view name) const;  // whatever its case, and the blanks around it
    std::shared_ptr<Account> add(const std::string& identity);         // without a character
    void addCaptain(const Account& account);                           // it has got its character

    // For the login alone: also accounts without a character.
    std::shared_ptr<Account> findAccount(const std::string& key) const;
    std::shared_ptr<Account> findByIdentity(std::string_view identity) const;
    std::shared_ptr<Guild> guild(const std::string& key) const;
    std::vector<std::shared_ptr<Account>> members(const std::string& alliance) const;

    void touch() { _changed = true; }
    void save();  // when something has changed

private:
    void fields(Fields& f);
    static void readAddenda(Fields& f, int version, const std::vector<std::shared_ptr<Account>>& accounts);
    std::vector<std::shared_ptr<Account>> accounts() const;
    void load();
    void moveTimes(double milliseconds);
    std::string replace();

    std::string _file;
    int _lock;
    std::vector<std::shared_ptr<Account>> _newcomers;  // accounts without a character
    int _lastPlayer = 1000;
    bool _changed = false;
    bool _failing = false;
};

// Nobody guesses it.
std::string secret();
