/*
 * Gives random orders on a connection that is good and bad in turn, then checks that the client
 * still shows what the server holds. Hasty plays in the first session and doesn't wait for
 * answers, while the Meddler delays messages, spoils orders and cuts the line. When all is
 * answered, pictureOf() writes the client's state down as text. A second session then logs in to
 * the same server, gets its state from there, and its picture must equal the first. The order
 * matters: settle, take the picture, end the first session, and only then log in again.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <iomanip>
#include <random>
#include <set>
#include <sstream>

#include "base/Clock.h"
#include "controller/ServerController.h"
#include "controller/SettingsController.h"
#include "controller/sound/SoundController.h"
#include "controller/transaction/BuildingSite.h"
#include "controller/transaction/Orders.h"
#include "controller/transaction/TransactionController.h"
#include "enum/server/PurchaseTypeEnum.h"
#include "event/StateEvent.h"
#include "event/TransactionEvent.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/components/shared/Traits.h"
#include "game/entity/nodes/starbase/StarbaseNodes.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/ShipVO.h"
#include "model/mission/BlueprintModel.h"
#include "model/mission/BlueprintVO.h"
#include "model/mission/MissionModel.h"
#include "model/mission/MissionVO.h"
#include "model/player/CurrentUser.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/BuildingVO.h"
#include "model/starbase/ResearchVO.h"
#include "model/starbase/StarbaseModel.h"
#include "model/starbase/TradeRouteVO.h"
#include "model/transaction/TransactionVO.h"
#include "orv/Game.h"
#include "presenter/shared/IMissionPresenter.h"
#include "presenter/shared/IStorePresenter.h"
#include "presenter/starbase/IFleetPresenter.h"
#include "presenter/starbase/IShipyardPresenter.h"
#include "presenter/starbase/ITradePresenter.h"
#include "requirements/Requirements.h"
#include "service/server/outgoing/StarbaseRequests.h"
#include "tests/play/Meddler.h"
#include "tests/play/Session.h"

namespace {

using Type = TransactionEvent;

// What the client shows of the player's possessions: descriptions by id or name.
using Picture = std::map<std::string, std::string>;

// Joins the parts with a space after each: "a", true and 1.5 give "a true 1.50 ". Two decimals
// keep tiny differences between calculated numbers from counting.
template <class... Part>
std::string line(const Part&... parts) {
    std::ostringstream all;
    all << std::boolalpha << std::fixed << std::setprecision(2);
    ((all << parts << ' '), ...);
    return all.str();
}

// Empty slots are left out, so a slot without a module looks the same as a slot that isn't listed.
std::string text(const SlotModules& modules) {
    std::string all;
    for (const auto& [slot, module] : modules)
        if (module) all += " " + slot + "=" + module->name();
    return all;
}

// Describes the base from the model and from the sector's entities together, so that a building
// which is right in the model but missing or misplaced on the screen also makes a difference.
void addBase(Session& session, Picture& picture) {
    BaseVO& base = *session.context.get<StarbaseModel>().currentBase();
    for (const auto& building : base.buildings()) {
        const std::string& kind = building->itemClass();
        const Point place = StarbaseGrid::convertBuildingGridToIso(*building);
        auto entity = session.entity(building->id);
        auto position = entity ? entity->get<Position>() : nullptr;
        const bool seen = position && distance(position->point(), place) < 1;
        picture[building->id] =
            line(building->name(), int(building->buildState), "at", building->baseX, building->baseY,
                 seen ? "seen, health" : "not seen there, health", building->currentHealth(), "modules",
                 text(building->modules()), "refit", text(building->refitModules()));
        // Written again for each building of the same kind, with the same result.
        picture["number of " + kind] = line(base.getBuildingCount(kind), "of", base.getBuildingMaxCount(kind));
    }
    // Counts things on the grid that the model doesn't know, such as a building that stayed on the
    // screen after it was recycled.
    int seen = 0;
    for (BuildingNode& node : *session.context.get<Game>().getNodeList<BuildingNode>())
        seen += node.entity->has<Grid>() && base.buildings().find(node.entity->id) == nullptr;
    picture["seen without being there"] = std::to_string(seen);

    // Draws the free room as a map for each kind, 60 rows of 60 signs, because (450 - 150) / 5 is
    // 60. The probe is only asked about and never added. A cell that stayed taken after a move
    // shows up as a '#' in one picture only.
    constexpr int FIRST = 150, LAST = 450, STEP = 5;
    for (const char* kind : {"Pylon1", "PointDefensePlatform1"}) {
        BuildingVO probe;
        probe.setPrototype(PrototypeModel::instance().getBuildingPrototype(kind));
        for (probe.baseY = FIRST; probe.baseY < LAST; probe.baseY += STEP) {
            std::string& row = picture[line("room for", kind, "in row", probe.baseY)];
            for (probe.baseX = FIRST; probe.baseX < LAST; probe.baseX += STEP)
                row += base.grid().confirmAddToGrid(probe) == StarbaseGrid::ALL_CLEAR ? '.' : '#';
        }
    }
    // Sets bring the names into a fixed order, as the two clients may hold their lists in
    // different ones.
    std::set<std::string> research, buffs;
    // The added sign marks research that is listed but doesn't count as done yet.
    for (const auto& one : base.research())
        research.insert(one->name() + (session.context.get<Requirements>().isResearched(one->name()) ? "" : "…"));
    for (const auto& one : base.buffs()) buffs.insert(one->name());
    for (const std::string& one : research) picture["research"] += one + " ";
    for (const std::string& one : buffs) picture["buffs"] += one + " ";
    // Tells only whether a contract runs, not when it ends.
    for (const auto& route : base.tradeRoutes())
        picture["contract with " + route->corporation()] = line(
            route->end != 0, route->contractPrototype() ? route->contractPrototype()->name() : "", route->reputation);
    picture["limits"] = line(base.maxCredits(), base.maxResources(), base.maxPower());
}

// Writes down ships by id, with the fleet and slot they are in, so that a ship in the wrong place
// is found as well as a lost one.
void addFleets(Session& session, Picture& picture) {
    FleetModel& model = session.context.get<FleetModel>();
    // The client estimates the health of a fleet under repair by itself, so it isn't compared.
    auto healthOf = [&](const std::string& fleet, double health) {
        auto& model = session.context.get<TransactionModel>();
        // The order is looked up by the fleet's id, so a ship in a fleet under repair counts as
        // mending too.
        return model.ordered(Type::STARBASE_REPAIR_FLEET, fleet) ? "mending" : line(health);
    };
    auto add = [&](const ShipVO& ship, const std::string& place) {
        picture[ship.id] =
            line(ship.name(), ship.shipName, place, "health", healthOf(ship.fleetOwner, ship.currentHealth()), "built",
                 ship.built, "modules", text(ship.modules()), "refit", text(ship.refitModules()));
    };
    for (const auto& ship : model.ships()) add(*ship, "in the dock");
    for (const auto& fleet : model.fleets()) {
        for (int slot = 0; slot < FleetVO::SLOTS; ++slot)
            if (const auto& ship = fleet->ships()[slot]) add(*ship, fleet->id + " " + std::to_string(slot));
        picture[fleet->id] =
            line(fleet->name(), "health", healthOf(fleet->id, fleet->currentHealth()), "power", fleet->powerUsage());
    }
    picture["ships"] = line(model.builtShipCount(), "of", model.maxAvailableShipSlots);
}

// The keys must be the same in both sessions, so they are made of ids and names that come from the
// server or the prototypes.
Picture pictureOf(Session& session) {
    Picture picture;
    addBase(session, picture);
    addFleets(session, picture);
    // Work is listed under its own id, and its token is left out of the picture.
    for (const auto& [token, work] : session.context.get<TransactionController>().transactions())
        picture["work on " + work->id] = work->type + " " + std::to_string(int(work->state));
    auto& sounds = session.context.get<SoundController>();
    picture["settings"] = line(sounds.areSFXMuted(), sounds.isMusicMuted(), sounds.sfxVolume(), sounds.musicVolume());
    auto mission = session.context.get<MissionModel>().currentMission();
    picture["mission"] = line(mission->name(), mission->accepted, mission->progress, mission->rewardAccepted);
    // The research prototypes serve as the list of names for which a blueprint may exist.
    for (const auto& record : PrototypeModel::instance().getResearchPrototypes())
        if (auto blueprint = session.context.get<BlueprintModel>().getBlueprintByName(record->name()))
            picture["blueprint of " + record->name()] = line(blueprint->partsCollected(), blueprint->complete());
    picture["name"] = currentUser().name;
    picture["palladium"] = std::to_string(currentUser().wallet.premium());
    return picture;
}

// Gives random orders without waiting for the server's answers.
class Hasty {
public:
    Hasty(Session& session, unsigned seed) : _session(session), _context(session.context), _chance(seed) {}

    // Calls one of the 22 entries at random. `man` and `move` stand there twice and so come up
    // twice as often. A method does nothing if its order isn't possible at the moment, so fewer
    // orders may be sent than act() is called.
    void act() {
        static constexpr void (Hasty::*ORDERS[])() = {
            &Hasty::upgrade, &Hasty::refit,       &Hasty::move,   &Hasty::build,  &Hasty::recycle, &Hasty::research,
            &Hasty::launch,  &Hasty::design,      &Hasty::scrap,  &Hasty::man,    &Hasty::rename,  &Hasty::repair,
            &Hasty::cancel,  &Hasty::hurry,       &Hasty::help,   &Hasty::choose, &Hasty::trade,   &Hasty::man,
            &Hasty::move,    &Hasty::callHimself, &Hasty::listen, &Hasty::collect};
        (this->*ORDERS[below(std::size(ORDERS))])();
    }

    // Waits until all orders are answered: the server takes them one by one, so the answer to a last one, a new name
    // for a fleet, comes after all others. Then waits until no work ends within three minutes: otherwise it might end
    // before the second client has logged in, which takes long on a busy machine.
    void waitForAnswers() {
        constexpr double SOON = 180'000;
        auto fleet = any(_docks->fleets());
        // repeats an order that was lost with the connection
        for (std::string last; fleet->name() != last || last.empty();) {
            // The wait below ends when the order is no longer open, whether it was carried out or
            // lost. Only the fleet's name tells which, so the loop compares it and sends a new
            // name if needed.
            _docks->changeFleetName(*fleet, last = name());
            _session.await(
                [&] { return !_context.get<TransactionModel>().ordered(Type::STARBASE_RENAME_FLEET, fleet->id); });
        }
        // Work with 170 seconds left holds the test up until it is gone; work with 200 seconds
        // left doesn't.
        _session.await([&] {
            return std::ranges::none_of(_transactions->transactions(),
                                        [](auto& one) { return one.second->timeRemainingMS() < SOON; });
        });
    }

    // `limit` must not be 0. The test takes its pauses from here too, so they depend on the seed
    // like the orders.
    std::size_t below(std::size_t limit) { return _chance() % limit; }

private:
    template <class List>
    auto any(const List& list) -> std::decay_t<decltype(*list.begin())> {
        // An empty list gives an empty value: a null pointer, or a pair with a null pointer in it.
        // Callers have to check for it where a list can be empty.
        if (std::ranges::distance(list) == 0) return {};
        return *std::next(list.begin(), long(below(std::size_t(std::ranges::distance(list)))));
    }
    PurchaseTypeEnum price() { return below(2) ? PurchaseTypeEnum::INSTANT : PurchaseTypeEnum::NORMAL; }
    std::string name() { return "N" + std::to_string(below(1000)); }
    StarbaseModel& home() { return _context.get<StarbaseModel>(); }
    // Returns null if the chosen building isn't built, so the caller skips its turn.
    std::shared_ptr<BuildingVO> building() {
        auto one = any(home().buildings());
        return one->built() ? one : nullptr;
    }
    // Tries random places from 150 to 445 in steps of 5, the same range that addBase() draws. If
    // none is free, the building keeps the coordinates of the last try, so the caller must put
    // back the old ones or drop the building.
    bool place(BuildingVO& building) {
        for (int tries = 0; tries < 200; ++tries) {
            building.baseX = 150 + 5 * int(below(60));
            building.baseY = 150 + 5 * int(below(60));
            if (home().grid()->confirmAddToGrid(building) == StarbaseGrid::ALL_CLEAR) return true;
        }
        return false;
    }

    void upgrade() {
        auto one = building();
        if (!one || one->getUnsafeValue("upgrade").text().empty()) return;
        // Orders that the client itself would not allow aren't given.
        if (_orders->requirements(Type::STARBASE_BUILDING_UPGRADE, one).allMet())
            _orders->perform(Type::STARBASE_BUILDING_UPGRADE, one, price());
    }
    void refit() {
        auto one = building();
        if (!one || one->getUnsafeValue("slots").list().empty()) return;
        // A building that is already being worked on is left alone.
        if (_transactions->getStarbaseBuildingTransaction("", one->id)) return;
        // Only the first slot is refitted, with a random module of the type that this slot takes.
        const std::string& slot = one->getValue("slots").list()[0].text();
        auto kind = PrototypeModel::instance().getSlotPrototype(slot);
        auto module = any(PrototypeModel::instance().getModulesBySlotType(kind->getValue("slotType").text()));
        if (_context.get<Requirements>().canEquip(module, one.get(), slot).allMet())
            _orders->perform(Type::STARBASE_REFIT_BUILDING, one, price(), {{slot, module}});
    }
    void move() {
        auto one = building();
        if (!one || (one->constructionCategory() == "Platform" && !home().grid()->canMovePlatform(*one))) return;
        const int x = one->baseX, y = one->baseY;
        // Taken off the grid first, so that its own old place doesn't count as occupied in the
        // search.
        home().grid()->removeFromGrid(*one);
        const bool fits = place(*one);
        // After a failed search baseX and baseY hold the last try, so the old place is used. The
        // building is put back through BuildingSite even then, because it was taken off the grid
        // above; only the order is left out.
        const int newX = fits ? one->baseX : x, newY = fits ? one->baseY : y;
        _context.get<BuildingSite>().move(*one, newX, newY);
        if (fits) _transactions->starbaseMoveBuilding(one, x, y);
    }
    void build() {
        auto record = any(PrototypeModel::instance().getBuildableBuildingPrototypes());
        if (!_context.get<Requirements>().canBuild(*record).allMet()) return;
        auto one = make<BuildingVO>();
        one->setPrototype(record);
        one->baseID = home().currentBaseID();
        // The counter gives each new building its own id until the server's answer.
        one->id = "clientside_building." + std::to_string(++_built);
        if (!place(*one)) return;
        _transactions->starbaseBuild(one, price());
        _context.get<BuildingSite>().add(one);
    }
    // Even if all else allows it, only one try in three recycles, so that buildings remain for the
    // other orders. The short circuit draws the random number only if the conditions before it
    // hold.
    void recycle() {
        auto one = building();
        const bool possible = one && one->getValue("canBeRecycled") &&
                              !_transactions->getStarbaseBuildingTransaction("", one->id) && below(3) == 0 &&
                              (one->constructionCategory() != "Platform" || home().grid()->canMovePlatform(*one));
        if (possible) _orders->perform(Type::STARBASE_BUILDING_RECYCLE, one, PurchaseTypeEnum::NORMAL);
    }
    void research() {
        auto record = any(PrototypeModel::instance().getResearchPrototypes());
        if (_orders->requirements(Type::STARBASE_RESEARCH, record).allMet())
            _orders->perform(Type::STARBASE_RESEARCH, record, price());
    }
    // A built ship that is in no fleet, or null if there is none or the shipyard is busy.
    std::shared_ptr<ShipVO> idleShip() {
        auto one = any(_context.get<FleetModel>().ships());
        return one && one->built && !_transactions->getShipyardTransaction() ? one : nullptr;
    }
    void launch() {
        auto like = idleShip();
        if (!like || !_yard->canBuildNewShips()) return;
        // Copies an existing ship, so the design is known to be valid. The copy must count as
        // unbuilt and have its costs worked out anew before it is ordered.
        auto design = like->clone();
        design->built = false;
        design->calculateCosts();
        _yard->buildShip(*design, price());
    }
    // The ship in the first slot of a random fleet, or null if that slot is empty or the dock or
    // the shipyard is at work.
    std::shared_ptr<ShipVO> flagship() {
        auto one = any(_docks->fleets())->ships()[0];
        return one && !_docks->dockTransaction() && !_transactions->getShipyardTransaction() ? one : nullptr;
    }
    void design() {
        auto one = below(2) ? flagship() : idleShip();
        if (!one) return;
        auto edited = one->clone();
        // The copy gets the id of the original, so that the order changes this ship and doesn't
        // concern a new one.
        edited->id = one->id;
        edited->setNewShipName(name());
        _yard->refitShip(*edited, price());
    }
    void scrap() {
        // Two times in three nothing is scrapped, which keeps ships for the other orders.
        if (auto one = below(3) ? nullptr : idleShip()) _yard->recycleShip(*one);
    }
    // Only a fleet at home can change its crew of ships: a non-empty sector means that it is out.
    // A taken slot is emptied, and an empty one gets an idle ship if there is one.
    void man() {
        auto fleet = any(_docks->fleets());
        if (_docks->dockTransaction() || !fleet->sector().empty()) return;
        const int slot = int(below(FleetVO::SLOTS));
        if (auto& ship = fleet->ships()[slot])
            _docks->removeShipFromFleet(*fleet, ship->id);
        else if (auto idle = idleShip())
            _docks->assignShipToFleet(*fleet, idle, slot);
    }
    void rename() { _docks->changeFleetName(*any(_docks->fleets()), name()); }
    void repair() {
        auto fleet = any(_docks->fleets());
        if (fleet->needsRepair() && !_docks->dockTransaction()) _docks->repairFleet(*fleet, price());
    }
    // Work whose timer doesn't run is passed over. Without any work, any() returns a pair with a
    // null pointer, and the result is null as well.
    std::shared_ptr<TransactionVO> work() {
        auto one = any(_transactions->transactions()).second;
        return one && one->state == StarbaseTransactionStateEnum::TIMER_RUNNING ? one : nullptr;
    }
    void cancel() {
        if (auto one = work()) _transactions->transactionCancel(*one);
    }
    void hurry() {
        if (auto one = work()) _store->speedUpTransaction(*one, -1, 1);
    }
    void help() {
        auto item = any(PrototypeModel::instance().getStoreItemPrototypes());
        // Of the store's items, only those that are buffs are bought.
        if (PrototypeModel::instance().getBuffPrototype(item->name())) _store->buyItemTransaction(item, 20);
    }
    void choose() {
        auto& settings = _context.get<SettingsController>();
        // The volume is one of ten steps from 0 to 0.9.
        below(2) ? settings.toggleMusicMute() : settings.setSFXVolume(double(below(10)) / 10);
    }
    void trade() {
        auto route = any(home().currentBase()->tradeRoutes());
        auto contract = _trade->getBalancedContractFromFaction(route->corporation());
        // A new contract is requested only on a route without a running one. The answer isn't
        // needed here, since the pictures are compared in the end.
        if (contract && !route->end) _trade->requestContract(contract->name(), route->corporation(), [](bool) {});
    }
    void listen() {  // accepts the mission, or its reward if it is complete
        auto mission = _missions->currentMission();
        if (!mission->accepted)
            _missions->acceptMission();
        else if (mission->complete() && !mission->rewardAccepted)
            _missions->acceptMissionReward();
    }
    void collect() {
        auto record = any(PrototypeModel::instance().getResearchPrototypes());
        auto blueprint = _context.get<BlueprintModel>().getBlueprintByName(record->name());
        // Buys a single part, and only while some are missing.
        if (blueprint && blueprint->partsRemaining() > 0) _transactions->buyBlueprintTransaction(*blueprint, 1);
    }
    void callHimself() { _transactions->starbaseRenamePlayer("Corwin" + name()); }

    Session& _session;
    // Must stay above the pointers below, whose initialisers use it.
    Context& _context;
    std::mt19937 _chance;
    int _built = 0;
    Orders* _orders = &_context.get<Orders>();
    TransactionController* _transactions = &_context.get<TransactionController>();
    std::shared_ptr<IFleetPresenter> _docks = _context.presenter<IFleetPresenter>();
    std::shared_ptr<IShipyardPresenter> _yard = _context.presenter<IShipyardPresenter>();
    std::shared_ptr<IStorePresenter> _store = _context.presenter<IStorePresenter>();
    std::shared_ptr<IMissionPresenter> _missions = _context.presenter<IMissionPresenter>();
    std::shared_ptr<ITradePresenter> _trade = _context.presenter<ITradePresenter>();
};

}  // namespace

// CASTOVAR_SEED selects other orders, CASTOVAR_ORDERS sets their number.
TEST_CASE("orders: after random ones on a bad connection, the client's state equals the server's") {
    const unsigned seed = unsigned(setting("CASTOVAR_SEED", 1));
    const int orders = int(setting("CASTOVAR_ORDERS", 100));
    CAPTURE(seed);
    // Lives through both sessions, so the second one finds the state that the first one left.
    ServerProcess server;
    // Must exist before a session connects, or its connection would not go through it.
    Meddler line(seed);
    Picture shown;
    {
        Session session(server.page);
        session.becomeCaptain();
        session.clearDesk();
        Hasty player(session, seed);
        for (int i = 0; i < orders; ++i) {
            constexpr int SPELL = 20;  // orders on a good connection, then as many on a bad one
            // Orders 0 to 19 go over a good line, 20 to 39 over a bad one, and so on. With 100
            // orders, the last 20 are on a good one.
            const bool trouble = i / SPELL % 2 == 1;
            line.refuses = trouble ? 0.4 : 0;
            line.slow = trouble ? 300 : 0;
            player.act();
            // Cuts the line right after the last order of a bad spell, so that this order or its
            // answer can be lost. With `false` the client reconnects by itself.
            if (trouble && i % SPELL == SPELL - 1) line.breakLines(false);
            session.pass(double(player.below(60)));
        }
        // From here on nothing is spoilt or delayed, so the last orders can be answered and the
        // second session gets the true state.
        line.refuses = line.slow = 0;
        constexpr double LAST_WORD = 1500;  // milliseconds: changed settings are sent after a second
        player.waitForAnswers();
        session.arrive(StateEvent::GAME_STARBASE);
        session.pass(LAST_WORD);
        shown = pictureOf(session);
    }
    Session fresh(server.page);
    fresh.arrive(StateEvent::GAME_STARBASE);
    // Not const, because the lookup below adds an empty text for a name that the server's picture
    // lacks. The comparison then fails, unless the first text is empty too.
    Picture kept = pictureOf(fresh);
    for (const auto& [name, seen] : shown) {
        CAPTURE(name);
        CHECK(seen == kept[name]);
    }
    // Finds what only the second session has. Names added by the lookups above are in `shown`
    // anyway and don't disturb this.
    for (const auto& [name, seen] : kept) CHECK_MESSAGE(shown.contains(name), name << " is not seen: " << seen);
}
