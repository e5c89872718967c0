/*
 * Plays battles between two captains in two processes, and checks that both are told the same
 * results. Each main test has a skipped counterpart that Partner runs in the second process; named
 * notes keep the two in step and carry the partner's texts back for comparison. launch() and
 * travel() end only when the fleet is on the map, since the next step looks it up there.
 * fightOut() then collects report and log as plain text, from which healthOf() and amountsOf()
 * pick the figures.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <cstdio>

#include "enum/TypeEnum.h"
#include "event/StateEvent.h"
#include "event/ToastEvent.h"
#include "game/entity/components/shared/Position.h"
#include "game/entity/systems/interact/IInteractSystem.h"
#include "model/battle/BattleEntityVO.h"
#include "model/battle/BattleModel.h"
#include "model/fleet/FleetModel.h"
#include "model/fleet/FleetVO.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/StarbaseModel.h"
#include "orv/Game.h"
#include "pavrel/View.h"
#include "presenter/sector/ISectorPresenter.h"
#include "tests/play/Partner.h"
#include "tests/play/Session.h"
#include "ui/modal/battlelog/BattleLogListView.h"
#include "ui/modal/building/RepairBaseView.h"
#include "ui/modal/fleet/DockView.h"
#include "util/StringUtil.h"

namespace {

// Counts the notices that a besieged base earns protection.
struct Ear : Object {
    explicit Ear(Session& session) {
        session.context.events.add<ToastEvent>(ToastEvent::SHOW_TOAST, on<&Ear::onToast>(this));
    }
    void onToast(ToastEvent& event) { heard += event.toastType == &ToastEnum::BUBBLE_ALERT; }
    int heard = 0;
};

// The texts on the screen from this title on, one per line. In this form, a note carries them to the other captain.
std::string readOut(Session& session, const std::string& title) {
    constexpr std::string_view BETWEEN = " | ";
    std::string text = session.sight();
    // The last occurrence counts. Without the title, rfind() gives npos and the whole text is
    // erased, so callers can poll for a window that isn't open yet.
    text.erase(0, text.rfind(title));
    for (std::size_t at; (at = text.find(BETWEEN)) != text.npos;) text.replace(at, BETWEEN.size(), "\n");
    return text;
}

// The four amounts at the end of a window's texts: resources won, or lost if negative.
std::vector<double> amountsOf(const std::string& window) {
    // A line counts if only digits and minus signs are left: "1,200 (full)" becomes "1,200", then
    // "1200", and yields 1200, while "Base 60%" is passed over. Numbers further up in the window
    // may pass too, so only the last four are kept; if there are fewer, the result is shorter.
    std::vector<double> amounts;
    for (std::string line : StringUtil::split(window, '\n')) {
        constexpr std::string_view FULL = " (full)";  // follows an amount that has filled the hold
        if (line.ends_with(FULL)) line.resize(line.size() - FULL.size());
        std::erase(line, ',');
        if (!line.empty() && line.find_first_not_of("-0123456789") == line.npos) amounts.push_back(std::stod(line));
    }
    constexpr std::size_t KINDS = 4;
    if (amounts.size() > KINDS) amounts.erase(amounts.begin(), amounts.end() - KINDS);
    return amounts;
}

// A captain's results in a window's texts: his rating, and a line for each ship. Where the texts contain him twice, the
// longer list counts: the window's edge may cut off the other.
std::vector<std::string> healthOf(const std::string& window, const std::string& name) {
    std::vector<std::string> longest, current;
    bool his = false;
    for (const std::string& line : StringUtil::split(window, '\n')) {
        // The name opens a list, which goes on as long as the lines contain a per cent sign or
        // "rating"; the first other line closes it. From "Bo Karr", "rating 12", "Frigate 0%",
        // "OK" come the two lines in the middle.
        his = line == name || (his && (line.find('%') != line.npos || line.find("rating") != line.npos));
        if (!his || line == name) current.clear();
        if (his && line != name) current.push_back(line);
        if (current.size() > longest.size()) longest = current;
    }
    return longest;
}

// What one captain is told of a battle, as readOut() gives it. The log holds the window's text
// twice, from before and after scrolling.
struct Told {
    std::string report, log;
};

// Waits until the battle on the screen has ended. Returns the texts of its report and of its entry in the battle logs.
Told fightOut(Session& session, const std::string& name) {
    session.arrive(StateEvent::GAME_BATTLE);
    session.await([&] { return session.sees("BATTLE REPORT"); });
    session.pass(2500);
    session.look("rivals-" + name + "-report");
    Told told{readOut(session, "BATTLE REPORT"), ""};
    session.choose("OK");
    session.await([&] { return session.at(StateEvent::GAME_SECTOR) || session.at(StateEvent::GAME_STARBASE); });
    session.clearDesk();
    session.open(Session::BATTLE_LOGS);
    session.await([&] { return session.sees("REPLAY"); });
    session.pass(1000);
    constexpr Point LAST_BATTLE{560, 130};
    session.click(ViewController::instance().getView<BattleLogListView>()->toGlobal(LAST_BATTLE));
    session.await([&] { return readOut(session, "BATTLE LOG").find("VIEW BASE") != std::string::npos; });
    session.pass(1000);
    session.look("rivals-" + name + "-log");
    told.log = readOut(session, "BATTLE LOG");
    // A long log may not fit into its window, so it is read again after scrolling. This second
    // text comes last, where amountsOf() looks for the amounts, and it is why healthOf() can meet
    // a captain twice.
    session.wheel({640, 400}, -5);
    session.pass(1000);
    session.look("rivals-" + name + "-log-end");
    told.log += "\n" + readOut(session, "BATTLE LOG");
    session.clearDesk();
    return told;
}

std::shared_ptr<FleetVO> launch(Session& session, std::size_t number) {
    auto fleet = session.context.get<FleetModel>().fleets()[number];
    session.openDock();
    session.await([&] { return session.sees("FLEET STATS"); });
    session.pass(600);
    // The fleets stand 90 apart in the dock's own coordinates, counted from 0: number 1 is clicked
    // at x = 60 + 90 = 150.
    session.click(ViewController::instance().getView<DockView>()->toGlobal({60 + 90.0 * double(number), 97}));
    session.pass(600);
    session.choose("LAUNCH FLEET");
    session.arrive(StateEvent::GAME_SECTOR);
    session.clearDesk();
    // The callers dereference this entity without a further check, so it has to exist before
    // launch() returns.
    session.await([&] { return session.entity(fleet->id) != nullptr; });
    return fleet;
}

ISectorPresenter& bridge(Session& session) {
    return *session.context.presenter<ISectorPresenter>();
}

// Needs the fleet's entity on the map, as launch() leaves it. The gate's id is made from the
// sector's: "7" gives "7.gate1". Once the fleet has changed its sector, it is selected and its
// entity awaited there, because attack() relies on finding it.
void travel(Session& session, const FleetVO& fleet, const std::string& sector) {
    const std::string gate = fleet.sector() + ".gate1";
    session.await([&] { return session.entity(gate) != nullptr; });
    bridge(session).travelViaTransgate(sector, *session.entity(fleet.id), *session.entity(gate));
    session.await([&] { return fleet.sector() == sector; });
    bridge(session).selectFleet(fleet.id, true, false);
    session.await([&] { return session.at(StateEvent::GAME_SECTOR) && session.entity(fleet.id); });
}

void attack(Session& session, const FleetVO& fleet, const std::string& base) {
    session.await([&] { return session.entity(base) != nullptr; });
    // attackEntity() is given only the target, so the fleet that is to attack has to be selected
    // first.
    session.context.get<Game>().getSystem<ISectorInteractSystem>()->selectInPlace(session.entity(fleet.id));
    bridge(session).attackEntity(*session.entity(base));
    session.choose("ATTACK");  // confirms that this ends the attacker's own protection
    session.await([&] { return fleet.inBattle; });
}

// Sends the player's ships against the command center. The view jumps there first, because the
// target must lie on the screen to be clicked, and the ships are selected before the click that
// gives them their target.
void aimAtHeart(Session& session) {
    const auto& all = session.context.get<BattleModel>().battleEntities();
    auto heart =
        std::ranges::find(all, TypeEnum::COMMAND_CENTER, [](auto& one) { return one->prototype->itemClass(); });
    REQUIRE(heart != all.end());
    const Position& place = *session.entity((*heart)->id)->get<Position>();
    session.context.get<Game>().getSystem<IBattleInteractSystem>()->jumpToLocation(place.x(), place.y());
    session.await([&] { return !session.sees("BATTLE BEGINS IN"); });  // the countdown covers the middle of the stage
    session.pass(500);
    session.choose("SELECT ALL");
    session.click(session.place((*heart)->id));
}

constexpr const char* NEIGHBOUR = "1002.base1";

}  // namespace

// Two battles with the roles exchanged. In the raid, the partner attacks the neighbour's base,
// which this captain's helper defends; in the siege, this captain attacks the partner's base. Each
// reads his own report and log, and the partner's texts arrive as notes.
TEST_CASE("siege: attacker and defender get the same results in report and log") {
    Session session;
    session.clearDesk();
    auto ear = make<Ear>(session);
    Partner second(*session.server, "partner process: the captain who is besieged");
    second.tell("sector", session.context.get<StarbaseModel>().homeBase()->sectorID());
    auto helper = launch(session, 1);
    second.hear(session, "attacks");
    bridge(session).defendBase(*session.entity(helper->id), *session.entity(NEIGHBOUR));
    session.await([&] { return helper->inBattle; });
    session.choose("JOIN BATTLE");
    const Told defence = fightOut(session, "defence");
    const Told raid{second.hear(session, "report of the raid"), second.hear(session, "log of the raid")};
    INFO(raid.report, "\n", raid.log, "\n", defence.report, "\n", defence.log);
    const auto lost = healthOf(raid.report, "Bo Karr");
    CHECK(lost.size() > 1);
    for (const std::string& text : {raid.log, defence.report, defence.log}) CHECK(healthOf(text, "Bo Karr") == lost);
    CHECK(amountsOf(defence.report) == amountsOf(defence.log));
    // Four zeros: the beaten raider wins nothing. An empty list would differ, so this also proves
    // that the amounts were found.
    CHECK(amountsOf(raid.report) == std::vector<double>(4));
    CHECK(amountsOf(raid.log) == amountsOf(raid.report));

    CHECK(ear->heard == 0);  // the neighbour's base has lost too little health
    auto fleet = launch(session, 0);
    travel(session, *fleet, second.hear(session, "sector"));
    attack(session, *fleet, second.hear(session, "base"));
    second.tell("besieges");
    session.choose("JOIN BATTLE");
    session.arrive(StateEvent::GAME_BATTLE);
    aimAtHeart(session);
    const Told siege = fightOut(session, "siege");
    const Told fall{second.hear(session, "report of the siege"), second.hear(session, "log of the siege")};
    for (const char* name : {"Bo Karr", "Corwin Stroud"}) {
        const auto health = healthOf(siege.report, name);
        CHECK(health.size() > 1);
        for (const std::string& text : {siege.log, fall.report, fall.log}) CHECK(healthOf(text, name) == health);
    }
    INFO(siege.report, "\n", siege.log, "\n", fall.report, "\n", fall.log);
    const auto won = amountsOf(siege.report);
    auto given = amountsOf(fall.report);
    CHECK(amountsOf(siege.log) == won);
    CHECK(amountsOf(fall.log) == given);
    // What one wins, the other loses: -500 on the defender's side has to match 500 on the
    // attacker's. Zeros on both sides would match as well, which the check of the first amount
    // rules out.
    for (double& amount : given) amount = -amount;
    CHECK(given == won);
    CHECK(won[0] > 0);
    CHECK(ear->heard > 0);
    CHECK(second.succeeds(session));
}

TEST_CASE("partner process: the captain who is besieged" * doctest::skip()) {
    Partner first;
    Session session(first.page);
    session.becomeCaptain("Ziriraza", "LACERTA", "Bo Karr");
    session.clearDesk();
    auto ear = make<Ear>(session);
    auto home = session.context.get<StarbaseModel>().homeBase();
    first.tell("base", home->id);
    first.tell("sector", home->sectorID());
    auto fleet = launch(session, 1);  // the weaker fleet, which is sure to be beaten
    travel(session, *fleet, first.hear(session, "sector"));
    // The protection has to be running before the attack, or its end afterwards would prove
    // nothing. "attacks" is told only when it is over and the battle has begun, so that the helper
    // finds a battle to join.
    CHECK(home->bubbleTimeRemaining() > 0);
    attack(session, *fleet, NEIGHBOUR);
    session.await([&] { return home->bubbleTimeRemaining() == 0; });
    first.tell("attacks");
    session.choose("JOIN BATTLE");
    const Told raid = fightOut(session, "raid");
    first.tell("report of the raid", raid.report);
    first.tell("log of the raid", raid.log);

    first.hear(session, "besieges");
    session.choose("TO BATTLE");
    const Told fall = fightOut(session, "fall");
    // A line "Base 60%" sets this to 60, and the repair window then has to show a damage of 40%.
    // Lines of another form leave the value alone; if none matches, it stays -1 and the check
    // looks for 101%.
    int left = -1;  // health of his base in per cent, from the report
    for (const std::string& line : StringUtil::split(fall.report, '\n')) std::sscanf(line.c_str(), "Base %d%%", &left);
    auto repair = showView<RepairBaseView>();
    session.pass(700);
    CHECK(session.sight().find("Total damage: " + std::to_string(100 - left) + "%") != std::string::npos);
    session.look("rivals-repair");
    repair->destroy();
    first.tell("report of the siege", fall.report);
    first.tell("log of the siege", fall.log);
    CHECK(ear->heard == 0);  // the owner of a besieged base gets no such notices
    // His own attack had ended the protection; after the lost siege he has to have a new one.
    CHECK(home->bubbleTimeRemaining() > 0);
}

TEST_CASE("server crash: two captains are called back to their battle, and get the same results") {
    ServerProcess server;
    // Held by a pointer, so that this client can be shut down before the server is killed, and a
    // new one can log in with the same page afterwards.
    auto before = std::make_unique<Session>(server.page);
    before->becomeCaptain();
    before->clearDesk();
    Partner second(server, "partner process: the captain whose battle is interrupted by a server crash");
    auto fleet = launch(*before, 0);
    second.tell("sector", fleet->sector());
    second.tell("fleet", fleet->id);
    before->await([&] { return fleet->inBattle; });
    before->choose("JOIN BATTLE");
    before->arrive(StateEvent::GAME_BATTLE);
    second.hear(*before, "fights");
    auto saved = [&] { return std::filesystem::last_write_time(server.folder / "state"); };
    // The time to compare with is taken when the lambda is made, after the partner's "fights", so
    // an earlier write doesn't count.
    before->await([&, last = saved()] { return saved() != last; });  // waits until the ships' orders are saved
    before = nullptr;
    server.kill();
    server.start();
    second.tell("server is back");
    Session after(server.page);
    after.choose("TO BATTLE");
    const Told own = fightOut(after, "after all");
    const Told other{second.hear(after, "report"), second.hear(after, "log")};
    INFO(own.report, "\n", own.log, "\n", other.report, "\n", other.log);
    for (const char* name : {"Bo Karr", "Corwin Stroud"}) {
        const auto health = healthOf(own.report, name);
        CHECK(health.size() > 1);
        for (const std::string& text : {own.log, other.report, other.log}) CHECK(healthOf(text, name) == health);
    }
    CHECK(second.succeeds(after));
}

TEST_CASE("partner process: the captain whose battle is interrupted by a server crash" * doctest::skip()) {
    Partner first;
    {
        // This client lives until the server is back, so it goes through the crash itself, unlike
        // the other captain's, which is closed before. The session after this block is a new login
        // with the same page.
        Session session(first.page);
        session.becomeCaptain("Ziriraza", "LACERTA", "Bo Karr");
        session.clearDesk();
        auto fleet = launch(session, 1);
        travel(session, *fleet, first.hear(session, "sector"));
        const std::string enemy = first.hear(session, "fleet");
        session.await([&] { return session.entity(enemy) != nullptr; });
        session.context.get<Game>().getSystem<ISectorInteractSystem>()->selectInPlace(session.entity(fleet->id));
        bridge(session).attackEntity(*session.entity(enemy));
        session.await([&] { return fleet->inBattle; });
        session.look("rivals-side by side");
        session.choose("JOIN BATTLE");
        session.arrive(StateEvent::GAME_BATTLE);
        session.await([&] { return !session.sees("BATTLE BEGINS IN"); });
        session.pass(2000);
        // Told only when the countdown is over, so that the crash falls into a battle under way.
        first.tell("fights");
        first.hear(session, "server is back");
    }
    Session session(first.page);
    session.choose("TO BATTLE");
    const Told told = fightOut(session, "the other after all");
    first.tell("report", told.report);
    first.tell("log", told.log);
}
