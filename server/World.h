#pragma once
#include "base/Countdown.h"
#include "base/Signal.h"
#include "server/Account.h"
#include "server/battle/SavedBattle.h"
#include "server/sector/Sector.h"

struct Guild : Object {
    std::shared_ptr<AllianceData> data = make<AllianceData>();
    std::vector<std::string> invited;  // keys of players

    void fields(Fields& f, int version);
};

// A body that a restart keeps: the target of a captain's mission, or a patrol, trader or wreck in a sector where
// captains' fleets have been.
struct SavedBody : Object {
    std::string sector;
    Point place;
    std::shared_ptr<Body> body = make<Body>();
    std::shared_ptr<PlayerVO> owner = make<PlayerVO>();  // without an id if the body has no owner

    void fields(Fields& f, int version);
};

// Everything that outlives the server, in one file; only the recordings of battles have files of their own (see
// Archive). After each turn that changed something, a new file is written. It replaces the old one when it is complete,
// so a crash never leaves half a file.
class World {
public:
    explicit World(std::string file);  // throws an Error if the file can't be used
    ~World();

    int webPort = 0;  // both ports are used again after a restart if they are free, so that clients find the server
    int proxyPort = 0;
    std::string homeToken;                           // login token of the player whom the page file names
    std::vector<std::shared_ptr<Account>> captains;  // accounts that have a character, also those played by the server
    std::vector<std::shared_ptr<Guild>> guilds;
    // The battles under way. This list and the next two are up to date only while saving.
    std::vector<std::shared_ptr<SavedBattle>> battles;
    std::vector<Course> courses;  // of the captains' fleets that have an order
    std::vector<std::shared_ptr<SavedBody>> bodies;

    Signal<> onSave;  // sent before the file is written: listeners add the battles, fleets and bodies of this moment
    Signal<double> onClockSet;  // the system clock was set: listeners add this many milliseconds to their stored times

    std::shared_ptr<Account> find(const std::string& key) const;    // a captain by key, or null
    std::shared_ptr<Account> ownerOf(const std::string& id) const;  // the captain with whose key an id begins, or null
    // Names are found in any case, and with any number of blanks around and between the words.
    std::shared_ptr<Account> findByName(std::string_view name) const;
    std::shared_ptr<Account> add(const std::string& identity);  // a new account, without a character
    void addCaptain(const Account& account);  // moves an account that has got its character into `captains`

    // For the login only: findAccount() and findByIdentity() also find accounts without a character.
    std::shared_ptr<Account> findAccount(const std::string& key) const;
    std::shared_ptr<Account> findByIdentity(std::string_view identity) const;
    std::shared_ptr<Guild> guild(const std::string& key) const;
    std::shared_ptr<Guild> findGuildByName(std::string_view name) const;  // compares as findByName() does
    std::vector<std::shared_ptr<Account>> members(const std::string& alliance) const;

    void touch() { _changed = true; }
    void save();  // writes the file if something has changed
    // Copies the file to "FILE.before-DATE-TIME", or throws an Error. Called while the server starts, before an older
    // file is converted, and before anything is removed, as that may be a mistake in the game's tables. Only the first
    // call has an effect, and no copy ever replaces another.
    void keepCopy();
    std::string copy;  // the path of that copy; empty if none was needed
    // Whether the players must know that the file can't be written. Saving must have worked for a minute before this is
    // false again: on a disk that is almost full, it fails and works in turn.
    bool failing() const { return _failing || _recovery.left() > 0; }

    void fields(Fields& f, int version);  // all that follows the version number in the file

private:
    void readOrWrite(Fields& f);
    static void readAddenda(Fields& f, int version, const std::vector<std::shared_ptr<Account>>& accounts);
    std::vector<std::shared_ptr<Account>> accounts() const;
    void renameFleets();
    void load();
    void moveTimes(double milliseconds);
    std::string replace();

    std::string _file;
    int _lock;
    std::vector<std::shared_ptr<Account>> _newcomers;  // accounts without a character
    int _lastPlayer = 1000;
    bool _changed = false;
    bool _failing = false;
    Countdown _recovery;  // runs since the last failure
};

// 32 random hexadecimal digits, for tokens that nobody can guess.
std::string secret();

// Writes a file that only its owner can read, under the name "PATH.new" first: nobody ever reads half a file. Returns
// the reason if that fails, else an empty text. The old file stays then.
std::string replaceFile(const std::string& path, const std::vector<std::uint8_t>& bytes);
