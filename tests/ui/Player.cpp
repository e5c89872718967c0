/*
 * Runs the client in an off-screen window, with art and fonts read from the pack folder and a
 * baseline that stands for the server's data. The constructor prepares fonts, pictures and load
 * commands, then fills the baseline for the chosen career and applies it. Afterwards the client
 * moves on as pass() advances the clock, runs the event loop and draws a frame. settle() builds on
 * it: it waits for the loader, unpacks the pictures and lets the windows come to rest.
 */
#include "tests/ui/Player.h"

#include <doctest/doctest.h>

#include <fstream>

#include "Application.h"
#include "base/Loop.h"
#include "controller/command/LoadCommands.h"
#include "enum/server/StarbaseBuildStateEnum.h"
#include "event/LoadEvent.h"
#include "model/prototype/PrototypeModel.h"
#include "pack/tables/GameTables.h"
#include "platform/Fonts.h"
#include "platform/Library.h"
#include "platform/Network.h"
#include "service/loading/LoadService.h"
#include "service/loading/RequestLoadEvent.h"
#include "tests/platform/TestServer.h"

namespace {

const std::string PACK = "build/pack";  // made by ./test and ./play

// The art is read once and shared by all players of the process. If it is missing, REQUIRE leaves
// the initializer by an exception, so the next call tries again.
const std::shared_ptr<const LibraryFile>& library() {
    static const auto art = [] {
        std::ifstream file(PACK + "/ui/Interface.library", std::ios::binary);
        REQUIRE_MESSAGE(file, "The game's art is missing: run ./test");
        std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
        return std::make_shared<const LibraryFile>(std::move(bytes));
    }();
    return art;
}

}  // namespace

std::vector<ModuleSlot> fitOut(const IPrototype& hull) {
    auto& prototypes = PrototypeModel::instance();
    std::vector<ModuleSlot> modules;
    for (const Value& slot : hull.getValue("slots").list()) {
        auto& fitting =
            prototypes.getModulesBySlotType(prototypes.getSlotPrototype(slot.text())->getValue("slotType").text());
        // The last character of the slot's name picks the module, so that a slot gets the same one
        // in each run. With 10 modules, a slot ending in '1' (code 49) gets number 343 % 10 = 3,
        // and one ending in '2' gets 350 % 10 = 0. The list mustn't be empty, because its size is
        // the divisor.
        modules.push_back({slot.text(), fitting[slot.text().back() * 7u % fitting.size()]->name()});
    }
    return modules;
}

Player::Player(const std::string& language, double density, Point size, Career career)
    : Captain(language), Display(size, density) {
    static const bool fonts = (Fonts::addFolder(PACK + "/fonts"), true);
    (void)fonts;
    stopPainting();
    network().folder = PACK;
    Library::add(library());
    application->SCALE = 1;
    context.get<ViewController>();
    keepPictures(context);
    context.events.map<LoadEvent, LoadCompleteCommand>(LoadEvent::COMPLETE);
    context.events.map<RequestLoadEvent, RequestLoadCommand>(RequestLoadEvent::REQUEST);
    // Both ways end with apply(). A test that changes the baseline later has to call apply()
    // itself.
    career == Career::NEW ? addNewBase() : addLargeBase();
}

// Adds the base, fleet and resources of a new player, as in the server's tables.
void Player::addNewBase() {
    const GameTables& tables = GameTables::game();
    for (const Value& row : tables.records("_StartBase")) {
        BuildingData& data = building(row["building"].text(), row["x"].integer(), row["y"].integer());
        if (!row["module"].text().empty())
            data.modules = {{prototypes().getBuildingPrototype(data.type)->getValue("slots").list()[0].text(),
                             row["module"].text()}};
    }
    const std::string id = fleet("First Fleet").id;
    // The slot number rises only for ships that are added, so skipped rows leave no gaps in the
    // fleet.
    for (int slot = 0; const Value& row : tables.records("_StartFleet")) {
        if (!row["ship"].text().starts_with("VUR")) continue;
        std::vector<ModuleSlot> modules;
        for (std::size_t i = 0; i < row["slots"].list().size(); ++i)
            modules.push_back({row["slots"].list()[i].text(), row["modules"].list()[i].text()});
        ship(row["ship"].text(), modules, id, slot++);
    }
    const Value& row = tables.records("_StartStock").front();
    Resources& stock = baseline.bases.front()->stock;
    stock.alloy = row["alloy"].number();
    stock.credits = row["credits"].number();
    stock.energy = row["energy"].number();
    stock.synthetic = row["synthetic"].number();
    baseline.players.front()->premium = unsigned(row["palladium"].integer());
    baseline.players.front()->xp = 0;
    apply();
}

// Adds a large base, ships, resources and most research, so that windows have much to show.
void Player::addLargeBase() {
    for (const char* type : {"PointDefensePlatform3", "CommandCenter8", "ResourceDepot8", "ResourceDepot8",
                             "ReactorStation10", "ReactorStation10"})
        building(type);
    for (auto& research : prototypes().getResearchPrototypes()) {
        const std::string name = research->name();
        // Only the last character counts: names ending in 1 to 3 are kept, and so is one ending in
        // 10, because of its '0'. Letters sort after '3', so a name ending in "_Epic" is skipped,
        // while the two named endings are let through.
        if (name.back() > '3' && !name.ends_with("_Uncommon") && !name.ends_with("_Rare")) continue;
        auto known = make<ResearchData>();
        known->id = "7.base1.research" + std::to_string(baseline.research.size());
        known->baseID = "7.base1";
        known->prototype = name;
        known->buildState = StarbaseBuildStateEnum::DONE;
        baseline.research.push_back(known);
    }
    auto found = make<BlueprintData>();
    found->blueprintPrototype = "Tech_SentinelMount_Epic";
    found->partsCollected = found->partsCollectedBank = 2;
    baseline.blueprints.push_back(found);
    auto launch = [&](const char* name, double health, std::initializer_list<const char*> hulls) {
        const std::string id = *name ? fleet(name).id : "";
        for (int slot = 0; const char* hull : hulls) {
            ShipData& data = ship(hull, fitOut(*prototypes().getShipPrototype(hull)), id, slot++);
            // slot has already been raised here, so 1 means the first ship: it is undamaged and
            // gets a long name with special letters.
            data.currentHealth = slot == 1 ? 1 : health;
            if (slot == 1) data.shipName = "Großadmiral Weißen";
        }
    };
    // Tests name ships by number, so the order matters: 0 to 3 are in the first fleet, 4 to 6 in
    // the second, and those from 7 on are idle, because an empty name creates no fleet.
    launch("Großadmiral Weißen", 0.6, {"VUR_Dreadnought1", "VUR_Battleship1", "VUR_Destroyer1", "VUR_Corvette1"});
    launch("Long Patrol", 0.4, {"VUR_Corvette2", "VUR_HeavyFighter1", "VUR_Fighter1"});
    launch("", 0.7, {"VUR_Destroyer2", "VUR_Corvette1", "VUR_Fighter1", "VUR_Transport1", "VUR_Fighter2"});
    Resources& stock = baseline.bases.front()->stock;
    stock = {.credits = 112500, .alloy = 84210, .energy = 3690, .synthetic = 61075};
    apply();
}

Player::~Player() {
    network().folder = ".";
}

void Player::pass(double milliseconds) {
    // Time moves in whole steps: pass(30) advances 40 ms, and pass(0) does nothing. The clock goes
    // first, so that the loop and the frame see the new time.
    for (double at = 0; at < milliseconds; at += 20) {
        clock.advance(20);
        Loop::turn();
        window.frame();
    }
}

namespace {

struct AllLoaded : Object {
    void onComplete() { heard = true; }
    bool heard = false;
};

}  // namespace

void Player::settle() {
    auto all = make<AllLoaded>();
    // Listens before the load is requested, so that the event can't be missed.
    context.events.add<AllCompleteEvent>(AllCompleteEvent::ALL_COMPLETE, on<&AllLoaded::onComplete>(all.get()));
    context.get<LoadService>().lazyLoad("LoadMaster.xml");  // the event comes only after something was loaded
    runUntil([&] {
        clock.advance(1);
        return all->heard;
    });
    // Unpacks pictures that a worker thread hasn't finished.
    for (const auto& [name, picture] : library()->pictures()) Library::bitmap(name);
    pass(600);
}
