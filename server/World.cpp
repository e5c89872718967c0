#include "server/World.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <random>
#include <set>
#include <stdexcept>
#include <utility>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Letters.h"
#include "base/Log.h"
#include "model/transaction/TransactionVO.h"
#include "server/Saved.h"
#include "util/StringUtil.h"

namespace {

const Logger theLog("World");
constexpr int BAD_STATE = 8003;
constexpr int STATE_IN_USE = 8006;
constexpr int VERSION = 12;  // of the state file: raised when a record gets a field

template <class List, class Fits>
auto first(const List& list, Fits fits) -> typename List::value_type {
    for (const auto& entry : list)
        if (fits(*entry)) return entry;
    return nullptr;
}

// The form in which names are compared: in small letters, without blanks around it, and with single ones between words.
std::string plainName(std::string_view name) {
    std::string plain = lowerCase(StringUtil::trim(name));
    const auto repeated = std::ranges::unique(plain, [](char one, char next) { return one == ' ' && next == ' '; });
    plain.erase(repeated.begin(), repeated.end());
    return plain;
}

// Writes a new file that only its owner can read, and waits until it is on disk. Returns the reason if that fails, else
// an empty text.
std::string write(const std::string& path, const std::vector<std::uint8_t>& bytes) {
    ::unlink(path.c_str());  // a file that an interrupted server has left would keep its permissions
    int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return std::strerror(errno);
    std::size_t written = 0;
    while (written < bytes.size()) {
        ssize_t more = ::write(file, bytes.data() + written, bytes.size() - written);
        if (more < 0 && errno != EINTR) break;
        written += std::size_t(std::max<ssize_t>(more, 0));
    }
    bool whole = written == bytes.size() && ::fsync(file) == 0;
    std::string why = whole ? "" : std::strerror(errno);
    ::close(file);
    return why;
}

// The version of a state file; 0 if it can't be read.
int versionOf(const std::string& path) {
    std::vector<std::uint8_t> number(sizeof(std::int32_t));
    std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(number.data()), std::streamsize(number.size()));
    return BinaryInputStream(number).read<std::int32_t>();
}

// The name of a copy that is made now. The time is that of Greenwich, so that the names have the order of the copies.
std::string newCopy(const std::string& state) {
    char date[32];
    for (auto seconds = std::time_t(Clock::epoch() / millis(1s));; ++seconds) {
        std::strftime(date, sizeof date, "%Y-%m-%d-%H-%M-%S", std::gmtime(&seconds));
        if (std::string copy = state + ".before-" + date; !std::filesystem::exists(copy)) return copy;
    }
}

// The latest copy that this version can read, or an empty text.
std::string latestCopy(const std::string& state) {
    std::string latest;
    const std::filesystem::path file = std::filesystem::absolute(state);
    for (const auto& neighbour : std::filesystem::directory_iterator(file.parent_path())) {
        const std::string path = neighbour.path(), name = neighbour.path().filename();
        if (!name.starts_with(file.filename().string() + ".before")) continue;
        if (name.ends_with(".new")) continue;  // the server was killed while it wrote this copy
        if (const int version = versionOf(path); version >= 1 && version <= VERSION) latest = std::max(latest, path);
    }
    return latest;
}

}  // namespace

std::string secret() {
    std::random_device chance;
    std::string text;
    for (int part = 0; part < 4; ++part) {
        constexpr const char* DIGITS = "0123456789abcdef";
        unsigned bits = chance();
        for (int digit = 0; digit < 8; ++digit) {
            text += DIGITS[bits & 15];
            bits >>= 4;
        }
    }
    return text;
}

std::string replaceFile(const std::string& path, const std::vector<std::uint8_t>& bytes) {
    const std::string fresh = path + ".new";
    std::string why = write(fresh, bytes);
    if (why.empty() && std::rename(fresh.c_str(), path.c_str()) != 0) why = std::strerror(errno);
    if (!why.empty()) ::unlink(fresh.c_str());  // on a full disk, what has been written takes the last space
    return why;
}

void Guild::fields(Fields& f, int /*version*/) {
    data->fields(f);
    f.str(data->factionPrototype);
    f.flag(data->publicAlliance);
    f.strings(invited);
}

World::World(std::string file) : _file(std::move(file)) {
    // Two servers would write over each other's state. The system removes the lock when the process ends, even after a
    // crash.
    const std::string lock = _file + ".lock";
    _lock = ::open(lock.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (_lock < 0) throw Error(BAD_STATE, "The state can't be kept in " + _file + ": " + std::strerror(errno));
    if (::flock(_lock, LOCK_EX | LOCK_NB) != 0) {
        ::close(_lock);
        throw Error(STATE_IN_USE, "Another server is running on the state in " + _file);
    }
    if (::access(_file.c_str(), F_OK) == 0)
        load();
    else
        homeToken = secret();
}

World::~World() {
    ::close(_lock);
}

void SavedBody::fields(Fields& f, int /*version*/) {
    f.str(sector);
    f.f32(place.x);
    f.f32(place.y);
    owner->fields(f);
    body->fields(f);
}

void World::readOrWrite(Fields& f) {
    int version = VERSION;
    f.i32(version);
    if (version > VERSION) throw std::runtime_error("a newer version of the game has saved it");
    if (version < 1) throw std::runtime_error("it has no version");
    f.setVersion(version);
    fields(f, version);
}

void World::fields(Fields& f, int version) {
    f.i32(webPort);
    f.i32(proxyPort);
    f.str(homeToken);
    f.i32(_lastPlayer);
    auto everybody = accounts();
    saved(f, everybody, version);
    saved(f, guilds, version);
    if (version >= 6) {
        saved(f, battles, version);
        f.list(courses, [&](Course& course) { course.fields(f, version); });
    }
    if (version >= 9) saved(f, bodies, version);
    if (version < 4) readAddenda(f, version, everybody);
    if (!f.reads()) return;
    for (const auto& account : everybody) (account->founded() ? captains : _newcomers).push_back(account);
    if (version < 12) renameFleets();
}

// Files before version 12 number the fleets among all other records. Gives the fleets the ids of Account::fleetID(), by
// their age, wherever the state names them.
void World::renameFleets() {
    std::map<std::string, std::string> names;  // new ids by the old ones
    for (const auto& captain : captains) {
        auto& fleets = captain->property->fleets;
        std::ranges::sort(fleets, {}, [](auto& fleet) { return std::pair(fleet->id.size(), fleet->id); });
        for (std::size_t i = 0; i < fleets.size(); ++i) names[fleets[i]->id] = captain->fleetID(i);
    }
    auto rename = [&](std::string& id) {
        if (const auto known = names.find(id); known != names.end()) id = known->second;
    };
    for (const auto& captain : captains) {
        for (const auto& fleet : captain->property->fleets) rename(fleet->id);
        for (const auto& ship : captain->property->ships) rename(ship->fleetOwner);
        for (const auto& work : captain->works) {
            rename(work->state->id);
            rename(work->formerFleet);
        }
        for (const auto& booty : captain->booty) rename(booty->fleet);
        for (const auto& waiting : captain->waitingShips) rename(waiting->fleet);
        for (const auto& stored : captain->property->settings)  // JSON, which names the fleets that have control groups
            for (const auto& [id, name] : names)
                if (const auto at = stored->settings.find('"' + id + '"'); at != std::string::npos)
                    stored->settings.replace(at + 1, id.size(), name);
    }
    for (const Course& course : courses) {
        rename(course.order->entityId);
        rename(course.order->targetId);
    }
    for (const auto& battle : battles) {
        for (const auto& party : battle->parties) rename(party->body->id);
        for (const auto& unit : battle->units) rename(unit->body);
    }
}

// Files before version 4 store the fields added in versions 2 and 3 after all records.
void World::readAddenda(Fields& f, int version, const std::vector<std::shared_ptr<Account>>& accounts) {
    if (version >= 2)
        for (const auto& account : accounts)
            for (const auto& work : account->works) f.str(work->formerName);
    if (version >= 3)
        for (const auto& account : accounts) {
            f.i32(account->peace);
            f.strings(account->grudges);
            f.unused(Fields::I64);
        }
}

void World::load() {
    std::ifstream file(_file, std::ios::binary);
    if (!file) throw Error(BAD_STATE, "The state in " + _file + " can't be opened: " + std::strerror(errno));
    BinaryInputStream stream(std::vector<std::uint8_t>(std::istreambuf_iterator<char>(file), {}));
    Fields in = Fields::reading(stream);
    try {
        readOrWrite(in);
    } catch (const std::exception& error) {
        const std::string copy = latestCopy(_file);
        throw Error(BAD_STATE, "The state in " + _file + " can't be read (" + error.what() +
                                   "). Move it away to begin anew" +
                                   (copy.empty() ? "." : ", or to put the latest copy into its place: " + copy));
    }
    if (in.version() < VERSION) keepCopy();
    // A state from the future: the clock was ahead when it was saved, or is behind now.
    double saved = 0;
    for (const auto& account : accounts()) saved = std::max(saved, account->property->nowMillis);
    if (saved > Clock::epoch()) moveTimes(Clock::epoch() - saved);
}

// Adds `milliseconds` to the stored times after the system clock was set, so that nothing ends sooner or later than
// before.
void World::moveTimes(double milliseconds) {
    std::set<std::shared_ptr<BattleLogDetailsResponse>> fought;  // both sides may keep the same record
    for (const auto& account : accounts()) {
        account->moveTimes(milliseconds);
        fought.insert(account->battles.begin(), account->battles.end());
    }
    for (const auto& battle : fought) {
        battle->startTime += milliseconds;
        battle->endTime += milliseconds;
    }
    for (const auto& battle : battles) battle->startTime += milliseconds;
    for (Course& course : courses) {
        course.ends += milliseconds;
        if (course.agreed > 0) course.agreed += milliseconds;
    }
    onClockSet.dispatch(milliseconds);
    touch();
}

// Writes the new file, and puts it in the old one's place. Returns the reason if that fails, else an empty text.
std::string World::replace() {
    onSave.dispatch();
    for (const auto& account : accounts()) {
        account->property->nowMillis = Clock::epoch();
        if (account->online()) account->lastOnline = Clock::epoch();  // the player has seen all until now
    }
    BinaryInputStream stream;
    try {
        Fields out = Fields::writing(stream);
        readOrWrite(out);
    } catch (const std::exception& error) {
        return error.what();
    }
    return replaceFile(_file, stream.bytes);
}

void World::save() {
    if (const double set = Clock::follow()) moveTimes(set);
    if (!_changed) return;
    std::string why = replace();
    _changed = !why.empty();
    if (_changed && !_failing) theLog.error("The state can't be saved in {0}: {1}. Play goes on", _file, why);
    if (!_changed && _failing) theLog.info("The state is saved again");
    _failing = _changed;
    if (_failing) _recovery = Countdown(millis(1min));
}

void World::keepCopy() {
    if (!copy.empty() || !std::filesystem::exists(_file)) return;
    copy = newCopy(_file);
    std::ifstream file(_file, std::ios::binary);
    const std::string why = replaceFile(copy, {std::istreambuf_iterator<char>(file), {}});
    if (!why.empty()) throw Error(BAD_STATE, "The state must be copied before it changes, but " + copy + ": " + why);
}

std::shared_ptr<Account> World::find(const std::string& key) const {
    return first(captains, [&](const Account& captain) { return captain.key() == key; });
}

std::shared_ptr<Account> World::ownerOf(const std::string& id) const {
    return find(id.substr(0, id.find('.')));
}

std::shared_ptr<Account> World::findByName(std::string_view name) const {
    const std::string wanted = plainName(name);
    return first(captains, [&](const Account& captain) { return plainName(captain.player().name) == wanted; });
}

std::shared_ptr<Account> World::findAccount(const std::string& key) const {
    return first(accounts(), [&](const Account& account) { return account.key() == key; });
}

std::shared_ptr<Account> World::findByIdentity(std::string_view identity) const {
    return first(accounts(), [&](const Account& account) { return account.identity == identity; });
}

std::vector<std::shared_ptr<Account>> World::accounts() const {
    std::vector<std::shared_ptr<Account>> all = captains;
    all.insert(all.end(), _newcomers.begin(), _newcomers.end());
    return all;
}

std::shared_ptr<Account> World::add(const std::string& identity) {
    auto account = make<Account>();
    account->identity = identity;
    account->setKey(std::to_string(++_lastPlayer));
    _newcomers.push_back(account);
    touch();
    return account;
}

void World::addCaptain(const Account& account) {
    const auto newcomer = std::ranges::find(_newcomers, &account, &std::shared_ptr<Account>::get);
    captains.push_back(*newcomer);
    _newcomers.erase(newcomer);
}

std::shared_ptr<Guild> World::guild(const std::string& key) const {
    return first(guilds, [&](const Guild& guild) { return guild.data->key == key; });
}

std::shared_ptr<Guild> World::findGuildByName(std::string_view name) const {
    const std::string wanted = plainName(name);
    return first(guilds, [&](const Guild& guild) { return plainName(guild.data->name) == wanted; });
}

std::vector<std::shared_ptr<Account>> World::members(const std::string& alliance) const {
    std::vector<std::shared_ptr<Account>> found;
    if (alliance.empty()) return found;
    for (const auto& captain : captains)
        if (captain->player().alliance == alliance) found.push_back(captain);
    return found;
}
