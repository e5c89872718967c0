/*
 * Checks which events are active, which one is displayed and which buffs the bases have as time
 * goes on. A test adds events to the prototype tables, then applies a baseline that tells the
 * server's time, and from there only the clock and turns of the loop change anything. The
 * displayed event is the one whose next moment is nearest, be it the end of a running event or the
 * beginning of a coming one.
 */
#include <doctest/doctest.h>

#include "base/Arrival.h"
#include "base/Loop.h"
#include "controller/EventController.h"
#include "model/prototype/PrototypeModel.h"
#include "model/starbase/BaseVO.h"
#include "model/starbase/BuffVO.h"
#include "model/starbase/StarbaseModel.h"
#include "tests/model/Captain.h"

namespace {

constexpr double HOUR = 3'600'000;

// A player in a far future, when the real events of the game are over. Each test adds its own events.
struct EventFixture : Captain {
    // Counts notifications, so that tests can tell one update from several.
    struct Recorder : Object {
        int recorded = 0;
        void onEvents() { ++recorded; }
    };
    std::shared_ptr<Recorder> recorder = make<Recorder>();
    // Optional, so that a test can give it up and run with the real clock.
    std::optional<ManualClock> clock{std::in_place};

    EventFixture() { events().onEventsUpdated.add(on<&Recorder::onEvents>(recorder.get())); }
    EventModel& events() { return context.get<EventModel>(); }

    static constexpr double NOW = 1e13;
    // Times are in hours from NOW, negative ones in the past. An event that isn't tracked can be
    // active but is never the displayed one.
    void event(const char* key, double begins, double ends, const char* buff, bool tracked = true) {
        Value::Map fields{{"key", key},
                          {"eventBegins", NOW + begins * HOUR},
                          {"eventEnds", NOW + ends * HOUR},
                          {"uiTracking", tracked},
                          {"buffs", Value::List{buff}}};
        prototypes().addPrototypeData(Value::Map{{"EventPrototypes", Value::Map{{key, std::move(fields)}}}});
    }
    // Makes the present moment NOW for the server. Calling it again sets the time back to NOW and
    // takes in events added since.
    void begin() {
        baseline.nowMillis = NOW;
        apply();
    }
    // The time passes in one piece, and a single turn then has to catch up with all that happened
    // in it.
    void pass(double hours) {
        clock->advance(hours * HOUR);
        Loop::turn();
    }
    // Returns the name of the displayed event, a colon, and the names of the active events.
    std::string state() {
        auto tracked = events().currentActiveEvent();
        std::string names = tracked ? tracked->prototype->name() : "none";
        names += ":";
        for (const auto& event : events().activeEvents()) names += " " + event->prototype->name();
        return names;
    }
    std::string buffs() {
        std::string names;
        for (const auto& buff : base().buffs()) names += buff->id + ";";
        return names;
    }
};

}  // namespace

TEST_CASE_FIXTURE(EventFixture, "events: they begin and end by the clock, and so do their buffs") {
    event("Past", -9, -1, "Event_Yards");
    event("Now", -1, 2, "Event_Income");
    event("Soon", 1, 4, "Event_Salvage");
    event("Short", 1, 2, "Event_Salvage");
    event("Quiet", -1, 0.5, "Luck", false);  // its buff isn't in the game's tables
    begin();
    // Soon begins in one hour and Now ends in two, so Soon is displayed before it is active.
    CHECK(state() == "Soon: Now Quiet");
    CHECK(buffs() == "Event_Income;");
    CHECK(recorder->recorded == 0);
    {
        // The baseline counts as received at this moment, so its time is already an hour old when
        // applied. Now, which ends at 2, has one hour left.
        const Arrival early(Clock::lasting());
        clock->advance(HOUR);  // the message has waited this long to be read
        apply();
    }
    CHECK(base().buffs()[0]->timeRemainingMS() == HOUR);
    CHECK(events().activeEvents()[0]->timeRemainingMS() == HOUR);
    // Without the earlier arrival, the same baseline means that it is NOW again; the times below
    // count from here. The buff must not be added twice.
    apply();
    CHECK(buffs() == "Event_Income;");

    pass(0.25);
    CHECK(recorder->recorded == 0);
    pass(1);
    // Quiet has ended and two events have begun, yet there is only one notification.
    CHECK(recorder->recorded == 1);
    CHECK(state() == "Now: Now Soon Short");
    CHECK(buffs() == "Event_Income;Event_Salvage;");
    CHECK(events().activeEvents()[1]->timeRemainingMS() == 2.75 * HOUR);  // it began a quarter of an hour ago
    pass(1);
    CHECK(state() == "Soon: Soon");
    // Short has ended, but Soon brings the same buff and still runs.
    CHECK(buffs() == "Event_Salvage;");
    pass(9);
    CHECK(state() == "none:");
    CHECK(buffs().empty());
    CHECK(recorder->recorded == 3);
}

TEST_CASE_FIXTURE(EventFixture,
                  "events: the end is shown in time and a missed event not at all, after the machine has slept") {
    event("Missed", 1, 2, "Event_Yards");
    event("Long", 1, 9, "Event_Income");
    begin();
    clock->sleep(5 * HOUR);
    pass(1.0 / 3600);
    CHECK(state() == "Long: Long");
    CHECK(buffs() == "Event_Income;");
    // Long ends at 9 hours; 5 hours of sleep and one second have passed, which leaves 4 hours less
    // 1000 ms.
    for (double left : {events().activeEvents()[0]->timeRemainingMS(), base().buffs()[0]->timeRemainingMS()})
        CHECK(left == doctest::Approx(4 * HOUR - 1000));
}

TEST_CASE_FIXTURE(EventFixture,
                  "events: the running event is displayed until it ends, even if the next one begins at that moment") {
    clock.reset();  // with the real clock, countdowns don't begin at the same moment
    event("Next", 50, 99, "Event_Yards");
    event("Now", -1, 50, "Event_Income");
    begin();
    CHECK(state() == "Now: Now");
}

TEST_CASE_FIXTURE(EventFixture, "events: an event is displayed from four days before its beginning") {
    // Four days are 96 hours, so 97 is just too early and 95 is near enough.
    event("Later", 97, 98, "Event_Yards");
    begin();
    CHECK(state() == "none:");
    event("Near", 95, 200, "Event_Yards");
    begin();
    CHECK(state() == "Near:");
}

TEST_CASE_FIXTURE(EventFixture, "events: their buffs are removed from every base when they end") {
    event("Now", -1, 1, "Event_Income");
    baseline.bases.push_back(make<BaseData>());
    baseline.bases.back()->id = "7.base2";
    begin();
    model().switchBase("7.base2");
    // Applied once more while the second base is the current one, so that it has the buff too.
    begin();
    CHECK(buffs() == "Event_Income;");
    pass(2);
    CHECK(buffs().empty());
    // The first base isn't the current one when the event ends, and must have lost its buff all
    // the same.
    model().switchBase("7.base1");
    CHECK(buffs().empty());
}
