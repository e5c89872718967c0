/*
 * Checks that states saved by earlier versions can still be read, and that captains hear of it
 * when saving fails. State files kept in tests/server are copied to where the practice server has
 * its own, read by a World or by a restarted server, compared with known values, and in several
 * tests written in today's form and read once more. The server has to be let go before its file is
 * replaced, since both use the same path. The last tests put an obstacle in the way of saving, and
 * follow the news and chat lines that reach the clients.
 */
#include <sys/stat.h>

#include <fstream>
#include <limits>

#include "base/Log.h"
#include "enum/server/ChatChannelEnum.h"
#include "model/motd/MotDModel.h"
#include "model/transaction/TransactionVO.h"
#include "server/World.h"
#include "service/server/incoming/ChatResponses.h"
#include "tests/server/Commander.h"

namespace {

// The source path is relative, so the tests must be run from the folder that contains tests. The
// practice server may have left a file at the target already, and without overwrite_existing the
// copy would fail then.
void leaveState(const std::string& path, const std::string& file) {
    std::filesystem::copy_file("tests/server/" + file, path, std::filesystem::copy_options::overwrite_existing);
}

// These files contain every kind of record, from this version on.
constexpr int FIRST_WHOLE = 11;

std::string fileOf(int version) {
    return "version" + std::to_string(version) + ".state";
}

// What the tables have lost on purpose, and captains with it.
constexpr const char* OBSOLETE[] = {"EnergyBarrier1"};

// Which state a change has made unreadable, and where the way out is described.
std::string hintOn(int version) {
    return "tests/server/" + fileOf(version) + ": see \"New saved fields\" in docs/practice-server.md";
}

// The newest version that has a state here.
int lastWhole() {
    // Counts up while the next file exists, so a gap ends the search: with files 11, 12 and 14,
    // the result is 12. That version 11 has a file is taken for granted.
    int version = FIRST_WHOLE;
    while (std::filesystem::exists("tests/server/" + fileOf(version + 1))) ++version;
    return version;
}

// States of versions 1 to 3, which store newer fields at the end.
void leaveState(const std::string& path, char version) {
    // The content stays that of version 3, and only the number in front is changed. A reader that
    // takes it for version 1 leaves the later fields alone, so checkState() expects their
    // defaults.
    leaveState(path, "version3.state");
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    // The number has four bytes with the highest first, so version 2 is written as 0, 0, 0, 2.
    REQUIRE(file.write(std::string{0, 0, 0, version}.data(), 4));
}

// Expects formerName from version 2 on, and peace and grudges from version 3 on; for older states,
// the values that a captain gets without them. It is called for the old file and for the rewritten
// one, so these defaults have to survive saving, too.
void checkState(const World& world, int version) {
    const auto ida = world.findByName("Ida"), bo = world.findByName("Bo"), neighbour = world.find("1003");
    // The second pair of parentheses is needed, since doctest takes no bare && in the expression
    // that it splits up.
    REQUIRE((ida && bo && neighbour));
    CHECK(neighbour->isNeighbour());
    CHECK(ida->property->buildings.size() == 5);
    CHECK(ida->score("ShipsBuilt") == 3);
    REQUIRE(ida->works.size() == 1);
    CHECK(ida->works[0]->paid.credits == 20000);
    CHECK(ida->works[0]->formerName == (version < 2 ? "" : "Old Faithful"));
    CHECK(ida->peace == (version < 3 ? Account::settlingIn() : 1234));
    CHECK(ida->grudges == (version < 3 ? std::vector<std::string>() : std::vector<std::string>{"1003"}));
    REQUIRE(world.guild(ida->player().alliance));
    CHECK(world.guild(ida->player().alliance)->invited == std::vector{bo->key()});
    REQUIRE(bo->letters.size() == 1);
    CHECK(bo->letters[0]->text->body == "We know each other");
}

// Removes the file first: if saving failed, the old file would be loaded again without a failure.
void rewrite(World& world, const std::string& path) {
    std::filesystem::remove(path);
    world.touch();
    world.save();
    REQUIRE(std::filesystem::exists(path));
}

// Writes the world to memory in the form of the given version, without the version number that
// begins a file. Two calls with different versions thus show what was added between them. Whoever
// makes a file of the bytes has to put the number in front.
std::vector<std::uint8_t> bytesAt(World& world, int version) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    out.setVersion(version);
    world.fields(out, version);
    return stream.bytes;
}

// Values of one record of each kind by their members, where several fields of the same type follow each other.
std::string valuesOf(const World& world) {
    // Names the members one by one, so that the text doesn't depend on the order in which fields
    // are saved; the lines have the order of VALUES. Lists are read by front(), back() or at(), so
    // the state must have a record of each kind, and at least 21 buildings.
    const Account& ida = *world.findByName("Ida");
    const StarbaseBaselineResponse& own = *ida.property;
    std::ostringstream text;
    // The usual 6 digits would turn a time such as 1799913436000 into 1.79991e+12, and hide small
    // differences.
    text.precision(15);
    auto add = [&](const char* kind, const auto&... values) {
        text << kind;
        ((text << ' ' << values), ...);
        text << '\n';
    };
    auto addStock = [&](const char* kind, const Resources& stock) {
        add(kind, stock.credits, stock.alloy, stock.energy, stock.synthetic);
    };
    add("account", ida.identity, ida.key(), ida.nextClaim, ida.lastOnline, ida.ignored.front(), ida.readNews.front());
    addStock("owed", ida.owed);
    const BaselinePlayerData& player = ida.player();
    add("player", player.faction, player.avatarName, player.name, player.alliance, player.homeBase,
        player.allianceName);
    add("points", player.xp, player.premium, player.commendationPointsPVE, player.commendationPointsPVP);
    const BaseData& base = ida.base();
    add("base", base.sector->id, base.ownerID, base.lastUpdateTimeUTCMillis, base.bubbleEnds, base.sectorLocationX,
        base.sectorLocationY);
    addStock("stock", base.stock);
    const BuildingData& building = *own.buildings.at(20);
    add("building", building.type, building.baseID, building.playerOwnerID, building.baseX, building.baseY,
        building.modules.size(), building.refitModules.size());
    const BuffData& buff = *own.buffs.front();
    add("buff", buff.prototype, buff.baseID, buff.playerOwnerID, buff.began, buff.ends);
    const TradeRouteData& route = *own.tradeRoutes.front();
    add("route", route.factionPrototype, route.baseID, route.reputation, route.reputationWhenBegun, route.began,
        route.end);
    add("terms", route.productivity, route.payout, route.duration, route.frequency, route.security);
    const FleetData& fleet = *own.fleets.front();
    add("fleet", fleet.ownerID, fleet.sector, fleet.starbaseID, fleet.name, fleet.sectorLocationX,
        fleet.sectorLocationY, fleet.currentHealth, fleet.currentCargo, fleet.cargoCapacity);
    const ShipData& ship = *own.ships.front();
    add("ship", ship.prototype, ship.ownerID, ship.fleetOwner, ship.shipName, ship.modules.size(),
        ship.refitModules.size());
    const MissionData& mission = *own.missions.front();
    add("mission", mission.missionPrototype, mission.playerOwner, mission.transgate, mission.sector, mission.accepted,
        mission.rewardAccepted);
    const BlueprintData& blueprint = *own.blueprints.front();
    add("blueprint", blueprint.blueprintPrototype, blueprint.playerOwner, blueprint.partsCollected,
        blueprint.partsCollectedBank);
    const Work& work = *ida.works.front();
    add("work", work.state->serverKey, work.state->id, work.state->timeMS, work.state->serverTimeRemainingMS);
    add("worked", work.state->began, work.state->ends, work.state->baseID, work.formerName, work.formerFleet);
    addStock("paid", work.paid);
    const Letter& letter = *ida.letters.front();
    add("letter", letter.head->key, letter.head->sender, letter.head->subject);
    add("text", letter.text->key, letter.text->sender, letter.text->senderAlliance, letter.text->senderRace,
        letter.text->body.substr(0, 3));
    add("score", ida.scores.front()->key, ida.scores.front()->scoreKey);
    const BattleLogDetailsResponse& battle = *ida.battles.front();
    const BattleLogPlayerDetailInfo& victor = *battle.winners.front();
    add("battle", battle.startTime, battle.endTime, victor.name, victor.playerKey, victor.race, victor.faction);
    add("scan", ida.scans.back()->battle, ida.scans.back()->blueprint);
    addStock("booty", ida.booty.front()->goods);
    add("waiting", ida.waitingShips.front()->ship, ida.waitingShips.front()->fleet);
    const AllianceData& alliance = *world.guilds.front()->data;
    add("alliance", alliance.key, alliance.name, alliance.motd, alliance.description, alliance.factionPrototype);
    const SavedBattle& fight = *world.battles.front();
    add("fight", fight.key, fight.sector, fight.mission, fight.now, fight.begins);
    const SavedBattle::Party& party = *fight.parties.back();
    const SectorEntityData& fighter = *party.body;
    add("fighter", fighter.id, fighter.ownerId, fighter.name, fighter.locationX, fighter.locationY,
        fighter.shipPrototype, fighter.factionPrototype, fighter.level, fighter.cargo);
    const PlayerVO& captain = *party.player;
    add("captain", captain.id, captain.name, captain.faction, captain.avatarName, captain.alliance,
        captain.allianceName, int(party.side), party.leaves);
    const SavedBattle::Unit& unit = *fight.units.back();
    add("unit", unit.id, unit.body, unit.place.x, unit.place.y, unit.heading, unit.health, unit.shield, unit.goal.x,
        unit.goal.y, unit.heart, unit.moves, unit.gone);
    const Course& course = world.courses.front();
    const SectorOrderData& order = *course.order;
    add("order", order.id, order.entityId, order.issuedTick, order.finishTick, order.targetId, order.destinationSector);
    add("way", order.originLocationX, order.originLocationY, order.targetLocationX, order.targetLocationY);
    add("course", course.ends, course.agreed, course.beyond.x, course.beyond.y);
    const SavedBody& body = *world.bodies.back();
    add("body", body.sector, body.place.x, body.place.y, body.owner->id, body.body->data->id, body.body->seenBy);
    return text.str();
}

// What valuesOf() returns for the states from version 12 on.
constexpr const char* VALUES = R"(account 54 ida 1010 1800003600000 1800000000000 1003 news.1
owed 10 20 30 40
player VUR Terran_Female2 Ida alliance.lamplighters 1010.base1 Lamplighters
points 201038 31 6 38
base sector.1 1010 1799999945000 1800086230800 4636 2641
stock 175000 125896 124939 129124
building PointDefensePlatform5 1010.base1 1010 290 330 1 0
buff RepairSpeed_7d 1010.base1 1010 1799480575100 1800085375100
route Starwind 1010.base1 220 60 408703076 0
terms 1 0.25 8 30 0.5
fleet 1010 sector.5 1010.base1 First Watch 4785 5608 0.598589777946472 4380 5000
ship VUR_Destroyer1 1010 1010.base1.fleetA New Broom 9 0
mission VUR_Ch1_M6 1010 sector.1.gate1 sector.1 1 0
blueprint Tech_PulseLaser_Uncommon 1010 2 3
work 1010.base1.work131 1010.base1.buff130 604800000 431996100
worked 1799480575100 1800085375100 1010.base1 Old Faithful 1010.base1.fleetC
paid 1 2 3 4
letter 1010.base1.mail141 Maren Ashford Welcome to the neighborhood
text 1010.base1.mail141 1001 alliance.lantern_circle Terran_Female1 Our
score 1010.score.BuildingLevels BuildingLevels
battle 1799913436000 1799913482400 Ida 1010 Terran_Female2 VUR
scan battle1800172889100-2 Tech_AssaultSquadron_Uncommon
booty 10 1190 1191 1189
waiting 1010.base1.ship129 1010.base1.fleetC
alliance alliance.lamplighters Lamplighters Welcome We keep the lights on VUR
fight battle1800519419700-7 sector.1  53 100
fighter 1010.base1.fleetE 1010 Reserve 3559 4561 VUR_Fighter1 VUR 2 0
captain 1010 Ida VUR Terran_Female2 alliance.lamplighters Lamplighters 0 0
unit 1010.base1.ship125 1010.base1.fleetE 2772.23608398438 5364.16015625 -2.35619449615479 1 0.5 2700 5300 0 1 0
order 1010.base1.fleet118.order10165 1010.base1.fleetC 10165 10881 sector.1.gate3 sector.3
way 4886 2641 745 947
course 1800000066600 1800086230800 5000 4000
body sector.5 4195 6468  1011.base1.mission139.0 1011
)";

// Fields of the same type that have changed places can still be read, but each has the value of another.
void checkValues(const World& world) {
    // Compares line by line, so that a failure shows the record. If xp and premium had changed
    // places, for example, the line for points would begin with 31 201038 instead of 201038 31.
    std::istringstream values(valuesOf(world)), known(VALUES);
    for (std::string value, before; std::getline(known, before);) {
        std::getline(values, value);
        CHECK(value == before);
    }
}

// Fleets had numbers in their ids. Only the ids of orders, which begin with that of their fleet, may still have them.
void checkFleetIDs(const std::vector<std::uint8_t>& bytes) {
    // Searches the raw bytes as text, so that ids are found wherever they are saved, also inside
    // other strings. fleetA passes, as no digit follows; fleet118.order10165 passes, as the digits
    // lead to an order; fleet118 on its own fails.
    const std::string state(bytes.begin(), bytes.end()), kind = "base1.fleet";
    for (auto at = state.find(kind); at != std::string::npos; at = state.find(kind, at)) {
        at += kind.size();
        const auto end = state.find_first_not_of("0123456789", at);
        CHECK((end == at || state.compare(end, 6, ".order") == 0));
    }
}

std::vector<std::uint8_t> contentOf(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The version of a state file is its first number.
int versionOf(const std::string& path) {
    return BinaryInputStream(contentOf(path)).read<std::int32_t>();
}

// For the state of a new version, which is made from the last one: gives the new fields values, and new lists an entry.
// Set new times to about now: then a test finds out whether they move with the clock.
void useNewFields(World& world) {
    // If new fields kept empty or zero values here, the test for the present version would refuse
    // to make its file.
    world.findByName("Ida")->language = "de";
}

// What a client tells its player: a notice when news is added later than the first, and the chat.
struct Reader : Object {
    // Listens from now on, so messages that came before are unknown to it. Most tests make it
    // before the login, and the one about beginners after it.
    explicit Reader(Commander& captain) { captain.onMessage.add(on<&Reader::hear>(this)); }
    void hear(IResponse& message) {
        if (const auto* line = dynamic_cast<ChatResponse*>(&message); line && !line->message.empty())
            chats[line->channel].push_back(line->message);
        const auto* news = dynamic_cast<StarbaseMotdListResponse*>(&message);
        if (!news) return;
        // A notice needs news that was known already: the first list, at login, fills the client
        // without one. If 3 were known and there are 4 after adding, the title of the last is
        // noted; a list with nothing new changes no count.
        const std::size_t known = client.motd().size();
        client.addMessages(*news);
        if (known > 0 && client.motd().size() > known) notices.push_back(client.motd().back()->title);
    }
    bool shows(const std::string& title) const { return std::ranges::count(client.motd(), title, &MotDVO::title) > 0; }
    MotDModel client;
    std::vector<std::string> notices;
    std::map<ChatChannelEnum, std::vector<std::string>> chats;
};

constexpr const char *UNSAVED = "CodeString.News.Unsaved.Title", *SAVED = "CodeString.News.Saved.Title";

// A server whose disk can be full.
struct Disk {
    void setFull(bool full) {
        // A folder under the new file's name: writing fails, whoever tries it.
        const std::filesystem::path obstacle = practice.options.state + ".new";
        full ? std::filesystem::create_directory(obstacle) : std::filesystem::remove(obstacle);
    }
    // Each second something changes, and is saved.
    void play(Commander& captain, int seconds) {
        for (; seconds > 0; --seconds) {
            captain.send(StarbaseSetClientSettingsRequest());
            captain.play(1);
            practice.server->save();
        }
    }
    ManualClock clock;
    PracticeServer practice;
};

}  // namespace

TEST_CASE("saved state: captains from versions 1 to 3 keep all that they own") {
    ManualClock clock;
    PracticeServer practice;
    // The type char selects the leaveState() that changes the number. It is printed as an int,
    // since the characters 1 to 3 are invisible.
    for (char version : {1, 2, 3}) {
        CAPTURE(int(version));
        // A running server could save its own world over the copied file, so it has to go first.
        practice.server = nullptr;
        leaveState(practice.options.state, version);
        for (int times = 0; times < 2; ++times) {  // first the old file, then the one that is written today
            World world(practice.options.state);
            checkState(world, version);
            CHECK(Clock::epoch() >= world.findByName("Ida")->works[0]->state->began);  // the clock was set back since
            rewrite(world, practice.options.state);
        }
        practice.start();
        auto captain = make<Commander>(practice, clock);
        captain->enter("", "ida");
        CHECK(captain->own->players[0]->name == "Ida");
        CHECK(captain->own->ships[0]->shipName == "New Broom");
    }
}

TEST_CASE("saved state: a battle from version 6 goes on") {
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    leaveState(practice.options.state, "version6.state");
    // This World is gone at the end of the line, before the server opens the same file.
    CHECK(World(practice.options.state).findByName("Ida")->visited == std::vector<std::string>{"sector.3"});
    practice.start();
    auto captain = make<Commander>(practice, clock);
    captain->enter("", "ida");
    captain->watchBattle(captain->fleetBattle(captain->fleet()->id));
    CHECK(!captain->unitsOf(captain->id()).empty());
    captain->play([&] { return captain->end != nullptr; });
}

TEST_CASE("saved state: a contract from version 7 goes on by rounds, and pays nothing twice") {
    constexpr int MINUTE = 60, DAY = 24 * 60 * MINUTE;
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    leaveState(practice.options.state, "version7.state");  // 40 minutes ago it was signed, for rounds of 30
    practice.start();
    auto captain = make<Commander>(practice, clock);
    captain->enter("", "ida");
    auto earned = [&](double seconds) {
        const double before = captain->score("CreditsTradeRoute");
        captain->rest(seconds);
        return captain->score("CreditsTradeRoute") - before;
    };
    const TradeRouteData& begun = *captain->own->tradeRoutes.at(0);
    const double known = begun.reputationWhenBegun, trust = begun.reputation - known;
    CHECK(trust > 0);  // for the first round
    // The second round is 10 minutes old, so it ends after 20, within the first rest. Those 10
    // minutes are paid already, which leaves 20 / 30 of a round. The next 30 minutes contain the
    // end of the third round, the first that is paid in full here.
    const double rest = earned(25 * MINUTE), whole = earned(30 * MINUTE);
    CHECK(rest == doctest::Approx(whole * 20 / 30).epsilon(0.05));
    // Of 16 rounds, one was over in the file and two have ended since, so 13 are left; the
    // remainder of the day brings nothing.
    CHECK(earned(DAY) == 13 * whole);
    CHECK(captain->own->tradeRoutes[0]->reputation == known + 16 * trust);
}

TEST_CASE("saved state: a fleet from versions 8 to 10 reaches its place in another sector") {
    for (const char* file : {"version8.state", "version9.state", "version10.state"}) {
        CAPTURE(file);
        ManualClock clock;
        PracticeServer practice;
        practice.server = nullptr;
        leaveState(practice.options.state, file);
        // The time passes before the server starts, so the fleet's arrival lies in the past when
        // the state is read.
        clock.advance(8 * Rules::HOUR);
        practice.start();
        auto captain = make<Commander>(practice, clock);
        captain->enter("", "ida");
        captain->play(1);
        CHECK(captain->fleet()->sector == "sector.8");
        CHECK(captain->fleet()->sectorLocationX == 9000);
        CHECK(captain->fleet()->sectorLocationY == 2000);
    }
}

TEST_CASE("saved state: the present version has a file here") {
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    const std::string& path = practice.options.state;
    const int last = lastWhole();
    INFO(hintOn(last));
    leaveState(path, fileOf(last));
    World world(path);
    useNewFields(world);
    rewrite(world, path);
    const int present = versionOf(path);
    // Nothing is to be done while the format is unchanged. After VERSION has risen, the test goes
    // on once: it makes the missing file and fails, and with that file the next run ends here.
    if (last == present) return;
    REQUIRE_MESSAGE(present == last + 1, "VERSION rises by one at a time");
    auto old = bytesAt(world, last), all = bytesAt(world, present);
    const bool hasNewFields = all.size() > old.size();
    // Without the zero bytes, equal sizes mean that the new fields have added nothing but zeros. A
    // new number that is 0 adds four bytes which vanish here, while the language "de" leaves at
    // least its two letters.
    for (auto* bytes : {&old, &all}) std::erase(*bytes, 0);
    if (hasNewFields && all.size() == old.size())
        FAIL("Give the new fields of version " << present << " values in useNewFields(), or no test will check them");
    std::filesystem::copy_file(path, "tests/server/" + fileOf(present));
    FAIL("tests/server/"
         << fileOf(present)
         << " was missing, and has just been made: commit it, too, if useNewFields() sets every new field");
}

TEST_CASE("saved state: an older one is copied, and a server that can't read the new one names the copy") {
    PracticeServer practice;
    practice.server = nullptr;
    const std::string& path = practice.options.state;
    leaveState(path, fileOf(FIRST_WHOLE));
    for (int times = 0; times < 2; ++times) {  // the second start finds the present version, and makes no copy
        World world(path);
        rewrite(world, path);
        REQUIRE(practice.copies().size() == 1);
    }
    const std::string copy = practice.copies()[0];
    CHECK(contentOf(copy) == contentOf("tests/server/" + fileOf(FIRST_WHOLE)));
    // Both get the number 127, which is too new for this server. The refusal must still name the
    // copy made above, and not be misled by the file .before-9, which is as unreadable as the
    // state itself.
    for (const std::string& newer : {path, path + ".before-9"})
        std::ofstream(newer, std::ios::binary) << std::string{0, 0, 0, 127};
    const std::string refusal =
        "(a newer version of the game has saved it). Move it away to begin anew, or to put the latest copy "
        "into its place: " +
        copy;
    CHECK_THROWS_WITH(World{path}, doctest::Contains(refusal.c_str()));
}

TEST_CASE("saved state: a grown captain from version 11 or later keeps everything") {
    for (int version = FIRST_WHOLE; version <= lastWhole(); ++version) {
        INFO(hintOn(version));
        ManualClock clock;
        PracticeServer practice;
        practice.server = nullptr;
        leaveState(practice.options.state, fileOf(version));
        // If a kind of record were missing in the file, its form could change without a failure here.
        auto hasAll = [](const auto&... lists) { return !(lists.empty() || ...); };
        for (int times = 0; times < 2; ++times) {  // first the old file, then the one that is written today
            World world(practice.options.state);
            const Account& ida = *world.findByName("Ida");
            const StarbaseBaselineResponse& own = *ida.property;
            CHECK(hasAll(world.guilds, world.battles, world.courses, world.bodies));
            CHECK(hasAll(ida.works, ida.letters, ida.rewarded, ida.scores, ida.battles, ida.scans, ida.booty,
                         ida.waitingShips, ida.player().bookmarks->bookmarks));
            CHECK(hasAll(own.ships, own.fleets, own.missions, own.blueprints, own.buildings, own.research,
                         own.tradeRoutes, own.buffs, own.offers, own.settings));
            if (version >= 12) checkValues(world);
            CHECK(ida.battles.back()->losers[0]->base->baseHealth == doctest::Approx(0.4));
            rewrite(world, practice.options.state);
            // Fields of a later version than that of the file would be lost.
            const auto bytes = bytesAt(world, std::numeric_limits<int>::max());
            CHECK(bytesAt(world, versionOf(practice.options.state)) == bytes);
            checkFleetIDs(bytes);
        }
        {
            // The block ends the listening right after the start, so that only warnings from
            // reading the world count. Passed over are those about the copy that is made of an old
            // file, and those about names in OBSOLETE.
            LogTarget log([&](const LogLine& line) {
                auto names = [&](const char* word) { return line.text.find(word) != line.text.npos; };
                if (line.level < LogLevel::WARN || names(".before") || std::ranges::any_of(OBSOLETE, names)) return;
                // FAIL_CHECK notes the failure without an exception, so that the start goes on and
                // further lost keys are reported in the same run.
                FAIL_CHECK(
                    line.text << "\nCaptains lose what gets another key, as saved worlds name it by the old one. "
                                 "Change only its text. If it must go, add it to OBSOLETE");
            });
            practice.start();
        }
        auto captain = make<Commander>(practice, clock);
        captain->enter("", "ida");
        CHECK(captain->own->research.size() == 58);  // in the file are 59: EnergyBarrier1 needs no research any more
        CHECK(captain->own->research.back()->prototype == "Tech_Railgun2");
    }
}

TEST_CASE("saved state: all times in it move when the system's clock is set") {
    constexpr double DAY = millis(24h);
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    const std::string& path = practice.options.state;
    leaveState(path, fileOf(lastWhole()));
    World world(path);
    // Brings the file into the present form first, so that the contents compared below differ by
    // the clock and not by the format.
    rewrite(world, path);
    BinaryInputStream before(contentOf(path));
    const double now = Clock::epoch();
    clock.setDay(-DAY);
    rewrite(world, path);
    BinaryInputStream after(contentOf(path));
    int times = 0;
    // Reads eight bytes from each position, with no knowledge of the format, so that a new time
    // field is covered without a change here. A time read from one byte further on is about 256
    // times as large, and so far from now that it is passed over.
    for (std::size_t i = 0; i + sizeof(std::int64_t) <= before.bytes.size(); ++i) {
        before.position = after.position = i;
        const double time = double(before.read<std::int64_t>());
        // Only numbers within 30 days of now are taken for times, so a time in the file must lie
        // in that span to be checked.
        if (std::abs(time - now) > 30 * DAY) continue;  // another number
        INFO("saved time " << std::int64_t(time) << ": see World::moveTimes()");
        CHECK(double(after.read<std::int64_t>()) == time - DAY);
        ++times;
    }
    CHECK(times > 40);
}

TEST_CASE("saved state: works, orders and control groups from version 11 keep their fleets") {
    PracticeServer practice;
    practice.server = nullptr;
    const std::string& path = practice.options.state;
    leaveState(path, "version11.state");
    // Places outside the fleet itself where its id is stored. References are returned, so that the
    // same list serves for writing and for checking; they hold only as long as the world lives and
    // its lists stay as they are.
    auto names = [](World& world) {
        const auto ida = world.findByName("Ida");
        return std::vector<std::reference_wrapper<std::string>>{
            ida->works.at(0)->state->id, ida->works.at(0)->formerFleet, world.courses.at(0).order->targetId,
            ida->property->settings.at(0)->settings};
    };
    std::string fleet, state;
    {
        World world(path);
        fleet = world.findByName("Ida")->property->fleets.at(0)->id;
        for (std::string& name : names(world)) name = fleet;
        // The settings are a text in which the id is a key, so they need a form of their own,
        // after the loop has put the bare id there.
        names(world).back().get() = "{\"fleetGroups\":{\"" + fleet + "\":{\"1\":\"2\"}}}";
        const auto bytes = bytesAt(world, 11);
        state.assign(bytes.begin(), bytes.end());
    }
    // Changes the last character of the id at each place, also in the fleet itself, to make ids
    // with numbers as version 11 had them. The length stays the same, so nothing that follows in
    // the file is shifted.
    for (auto at = state.find(fleet); at != std::string::npos; at = state.find(fleet, at))
        state[at + fleet.size() - 1] = '7';
    // bytesAt() gives no version number, so it is added here. The stream is a temporary, closed at
    // the end of the line, before the World below reads the file.
    std::ofstream(path, std::ios::binary) << std::string{0, 0, 0, 11} << state;
    World world(path);
    // Reading has given the fleet its id without a number again, and the references have to
    // follow. In the settings the id is only a part of the text, hence find().
    for (const std::string& name : names(world)) CHECK(name.find(fleet) != std::string::npos);
}

TEST_CASE("saved state: a file that can't be opened isn't called damaged") {
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    const std::string& path = practice.options.state;
    std::filesystem::remove(path);
    REQUIRE(::mknod(path.c_str(), S_IFSOCK | 0600, 0) == 0);  // not even root can open a socket as a file
    CHECK_THROWS_WITH(World{path}, doctest::Contains("can't be opened: No such device"));
}

TEST_CASE_FIXTURE(Disk, "saving: captains are told once when it fails, at each login until then, and when it works") {
    Commander ada(practice, clock), bo(practice, clock);
    auto adas = make<Reader>(ada), bos = make<Reader>(bo);
    ada.enter("Ada");
    bo.enter("Bo");
    play(ada, 2);
    setFull(true);
    play(ada, 3);
    // Ten seconds of successful saving aren't enough to call the trouble over, so these cycles
    // bring no more notices; the 70 seconds further down are.
    for (int times = 0; times < 3; ++times) {  // a disk that is almost full
        setFull(false);
        play(ada, 10);
        setFull(true);
        play(ada, 2);
    }
    // Only Ada's client has been played so far; Bo's has to catch up with its messages before the
    // readers can be compared.
    bo.keepPace();
    CHECK(adas->notices == std::vector<std::string>{UNSAVED});
    CHECK(bos->notices == adas->notices);
    CHECK(adas->chats.size() == 5);  // one for each tab: the player sees only one of them, and no notices in a battle
    for (const auto& [channel, lines] : adas->chats) CHECK(lines.size() == 1);

    ada.enter("", ada.player->guestID);  // the same client, as after a lost connection
    // Cy is new, and late is Bo on another client. Both log in while saving fails, so their first
    // list has the news already, and no notice is counted for it.
    Commander cy(practice, clock), late(practice, clock);
    auto cys = make<Reader>(cy), lates = make<Reader>(late);
    cy.enter("Cy");
    late.enter("", bo.player->guestID);
    play(ada, 3);
    for (const auto& reader : {cys, lates}) CHECK(reader->client.motd().front()->title == UNSAVED);

    setFull(false);
    play(ada, 70);
    cy.keepPace();
    late.keepPace();
    for (const auto& reader : {cys, lates}) CHECK(reader->notices == std::vector<std::string>{SAVED});
    // Ada's second login, during the failure, has brought no second notice, as her client knew the
    // news by then.
    CHECK(adas->notices == std::vector<std::string>{UNSAVED, SAVED});
    CHECK_FALSE(adas->shows(UNSAVED));
    // The good news doesn't last either: at the next login it is gone, and no further notice is
    // counted.
    ada.enter("", ada.player->guestID);
    play(ada, 3);
    CHECK_FALSE(adas->shows(SAVED));
    CHECK(adas->notices.size() == 2);
}

TEST_CASE_FIXTURE(Disk, "saving: news of a failure ends when the server is started anew") {
    Commander ada(practice, clock);
    auto reader = make<Reader>(ada);
    ada.enter("Ada");
    play(ada, 1);
    setFull(true);
    play(ada, 2);
    CHECK(reader->shows(UNSAVED));
    setFull(false);
    // The news isn't carried over to the new server. That one can save from its start, so it has
    // nothing to take back, and SAVED isn't told either.
    practice.start();
    ada.enter("", ada.player->guestID);
    play(ada, 2);
    CHECK_FALSE(reader->shows(UNSAVED));
    CHECK(reader->notices == std::vector<std::string>{UNSAVED});
}

TEST_CASE_FIXTURE(Disk, "saving: a beginner is told after the training that it fails") {
    practice.options.beginners = true;
    for (const bool returns : {false, true}) {  // to the training, while saving fails
        CAPTURE(returns);
        practice.start();
        Commander ada(practice, clock);
        // The names differ, Ada0 and Ada1, as the world is kept from one round to the next.
        ada.enter("Ada" + std::to_string(returns));
        setFull(true);
        play(ada, 3);
        if (returns) ada.enter("", ada.player->guestID);
        // Made after the login, so it hears just what comes from here on. Until the training is
        // skipped, no chat line may arrive.
        auto reader = make<Reader>(ada);
        play(ada, 3);
        CHECK(reader->chats.empty());
        ada.send(StarbaseSkipTrainingRequest());
        play(ada, 2);
        CHECK(reader->shows(UNSAVED));
        CHECK(reader->chats[ChatChannelEnum::GLOBAL].size() == 1);
        setFull(false);
    }
}
