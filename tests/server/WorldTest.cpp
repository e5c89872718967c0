#include <fstream>
#include <limits>

#include "model/transaction/TransactionVO.h"
#include "server/World.h"
#include "tests/server/Commander.h"

namespace {

void leaveState(const std::string& path, const std::string& file) {
    std::filesystem::copy_file("tests/server/" + file, path, std::filesystem::copy_options::overwrite_existing);
}

// States of versions 1 to 3, which store newer fields at the end.
void leaveState(const std::string& path, char version) {
    leaveState(path, "version3.state");
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    REQUIRE(file.write(std::string{0, 0, 0, version}.data(), 4));
}

void checkState(const World& world, int version) {
    const auto ida = world.findByName("Ida"), bo = world.findByName("Bo"), neighbour = world.find("1003");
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

std::vector<std::uint8_t> bytesAt(World& world, int version) {
    BinaryInputStream stream;
    Fields out = Fields::writing(stream);
    out.setVersion(version);
    world.fields(out, version);
    return stream.bytes;
}

// The version of a state file is its first number.
int versionOf(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::vector<std::uint8_t> number(4);
    REQUIRE(file.read(reinterpret_cast<char*>(number.data()), 4));
    return BinaryInputStream(number).read<std::int32_t>();
}

}  // namespace

TEST_CASE("saved state: captains from versions 1 to 3 keep all that they own") {
    ManualClock clock;
    PracticeServer practice;
    for (char version : {1, 2, 3}) {
        CAPTURE(int(version));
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
    const double rest = earned(25 * MINUTE), whole = earned(30 * MINUTE);
    CHECK(rest == doctest::Approx(whole * 20 / 30).epsilon(0.05));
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

TEST_CASE("saved state: a grown captain from version 11 keeps everything") {
    ManualClock clock;
    PracticeServer practice;
    practice.server = nullptr;
    leaveState(practice.options.state, "version11.state");
    // If a kind of record were missing in the file, its form could change without a failure here.
    auto hasAll = [](const auto&... lists) { return !(lists.empty() || ...); };
    for (int times = 0; times < 2; ++times) {  // first the old file, then the one that is written today
        World world(practice.options.state);
        const Account& ida = *world.findByName("Ida");
        const StarbaseBaselineResponse& own = *ida.property;
        CHECK(hasAll(world.guilds, world.battles, world.courses, world.bodies));
        CHECK(hasAll(ida.works, ida.letters, ida.rewarded, ida.scores, ida.battles, ida.scans, ida.booty,
                     ida.waitingShips, ida.player().bookmarks->bookmarks));
        CHECK(hasAll(own.ships, own.fleets, own.missions, own.blueprints, own.buildings, own.research, own.tradeRoutes,
                     own.buffs, own.offers, own.settings));
        CHECK(ida.battles.back()->losers[0]->base->baseHealth == doctest::Approx(0.4));
        rewrite(world, practice.options.state);
        // Fields of a later version than that of the file would be lost.
        CHECK(bytesAt(world, versionOf(practice.options.state)) == bytesAt(world, std::numeric_limits<int>::max()));
    }
    practice.start();
    auto captain = make<Commander>(practice, clock);
    captain->enter("", "ida");
    CHECK(captain->own->research.size() == 59);
    CHECK(captain->own->research.back()->prototype == "Tech_Railgun2");
}
