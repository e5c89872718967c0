/*
 * Tests the ways in which objects of the program find and call each other: signals, events with
 * their commands, the object pool, and the Context that makes services and presenters and ends
 * them. The last case reads the source files themselves for type names that occur twice. Counters
 * in static members live on from case to case, as does the handler set by takeErrors, so cases
 * that set a handler take it back, and the order of the cases matters where a counter is compared
 * with a fixed number.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/Context.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/ObjectPool.h"
#include "base/Signal.h"

namespace {

// A listener that notes what it hears. Its other methods change the signal or the listeners while
// a dispatch is running.
struct Ear : Object {
    Signal<int>* signal = nullptr;
    std::vector<int> heard;
    std::shared_ptr<Ear> other;

    void hear(int i) { heard.push_back(i); }
    void hearNothing() { heard.push_back(0); }
    // From 1 it dispatches 2 and then 3 within itself. The innermost call adds the other ear
    // first, while the dispatches of 2 and 1 are still under way, and these must not reach it.
    void nest(int i) {
        heard.push_back(-i);
        if (i < 3) signal->dispatch(i + 1);
        signal->add(on<&Ear::hear>(other.get()));
    }
    void fail() { throw std::runtime_error("an ear"); }
    void dropOther(int) { other = nullptr; }
    // If a listener added during a dispatch were called in the same one, this would go on without
    // end.
    void renew(int) {
        signal->remove(on<&Ear::renew>(this));
        signal->add(on<&Ear::renew>(this));
        heard.push_back(0);
    }
};

// Listens to a signal of its own. Members are destroyed before the base class, so the signal is
// gone by the time Object ends, and the clean-up of listeners has to bear that.
struct Button : Object {
    Signal<int> click;
    int pressed = 0;
    Button() { click.add(on<&Button::onClick>(this)); }
    void onClick() { ++pressed; }
};

}  // namespace

TEST_CASE("signals: listeners are called in order, by priority, and without values if they take none") {
    Signal<int> signal;
    auto a = make<Ear>(), b = make<Ear>(), c = make<Ear>();
    signal.add(on<&Ear::hear>(a.get()));
    // The same method of the same object counts once, so `a` hears each number only once.
    signal.add(on<&Ear::hear>(a.get()));
    signal.addOnce(on<&Ear::hear>(b.get()));
    // Takes no value from a signal that has one. Its priority of 5 puts it before the others,
    // though it is added last.
    signal.add(on<&Ear::hearNothing>(c.get()), 5);
    signal.dispatch(1);
    signal.dispatch(2);
    CHECK(a->heard == std::vector{1, 2});
    CHECK(b->heard == std::vector{1});
    CHECK(c->heard == std::vector{0, 0});
    signal.remove(on<&Ear::hear>(a.get()));
    // Only `c` is left: `b` was dropped after its single call, and `a` has just been removed.
    CHECK(signal.numListeners() == 1);
    c->dropListeners();
    CHECK(signal.numListeners() == 0);
}

TEST_CASE("signals: lower priorities come later, whenever they are added") {
    struct Names : Object {
        std::string all;
        void a() { all += 'a'; }
        void b() { all += 'b'; }
        void c() { all += 'c'; }
    };
    Signal<> signal;
    auto names = make<Names>();
    // Added first but with a priority below the usual 0, so it has to wait for the two that are
    // added later.
    signal.add(on<&Names::c>(names.get()), -1);
    signal.add(on<&Names::a>(names.get()));
    signal.add(on<&Names::b>(names.get()));
    signal.dispatch();
    CHECK(names->all == "abc");
}

TEST_CASE("signals and events: a failing listener is reported, and the others are still called") {
    std::vector<std::string> errors;
    takeErrors([&](const std::string& text) { errors.push_back(text); });
    auto ear = make<Ear>();
    // doctest runs the whole case once for each subcase, so the checks at the end hold for one
    // signal or one event at a time.
    SUBCASE("of a signal") {
        Signal<int> signal;
        signal.add(on<&Ear::fail>(ear.get()));
        signal.add(on<&Ear::hear>(ear.get()));
        signal.dispatch(1);
    }
    SUBCASE("of an event") {
        Context context;
        context.events.add<Event>("go", on<&Ear::fail>(ear.get()));
        context.events.add<Event>("go", on<&Ear::hearNothing>(ear.get()));
        context.events.dispatch(Event("go"));
        ear->dropListeners();
        CHECK(!context.events.hasListener("go"));
    }
    CHECK(ear->heard.size() == 1);
    REQUIRE(errors.size() == 1);
    CHECK(errors[0].starts_with("Error #1000: an ear\n"));
    // The handler refers to the local `errors`, so it must not outlive this case.
    takeErrors(nullptr);
}

TEST_CASE("signals: during a dispatch, listeners may add, remove and destroy others") {
    Signal<int> signal;
    auto a = make<Ear>(), b = make<Ear>();
    a->signal = &signal;
    a->other = b;
    signal.add(on<&Ear::nest>(a.get()));
    signal.dispatch(1);  // dispatches within dispatches; listeners that are added meanwhile only hear later ones
    CHECK(b->heard.empty());
    // Takes `nest` off as well, so that the next dispatch tests nothing but the plain call of `b`.
    signal.removeAll();
    signal.add(on<&Ear::hear>(b.get()));
    signal.dispatch(7);
    CHECK(b->heard == std::vector{7});

    signal.removeAll();
    a->heard.clear();
    signal.add(on<&Ear::renew>(a.get()));
    signal.dispatch(1);
    signal.dispatch(1);
    // One entry for each dispatch: renewed listeners stay, but wait for the next one.
    CHECK(a->heard.size() == 2);

    signal.removeAll();
    // Added before the listener of `b`, so it runs first and destroys `b` before its turn. The
    // signal must then skip that listener, not call into a dead object.
    signal.add(on<&Ear::dropOther>(a.get()));
    signal.add(on<&Ear::hear>(b.get()));
    b = nullptr;  // `a` holds the last pointer, and drops it during the dispatch
    signal.dispatch(1);
    CHECK(signal.numListeners() == 1);

    // A listener that is destroyed during the dispatch, and adds many others in its destructor.
    struct AddsWhenDestroyed : Object {
        Signal<int>& signal;
        std::shared_ptr<AddsWhenDestroyed>& holder;
        std::vector<std::shared_ptr<Ear>> successors;
        AddsWhenDestroyed(Signal<int>& signal, std::shared_ptr<AddsWhenDestroyed>& holder)
            : signal(signal), holder(holder) {
            // Twenty are enough to make a list of listeners grow, and so perhaps move in memory,
            // while the dispatch is walking through it.
            for (int i = 0; i < 20; ++i) successors.push_back(make<Ear>());
        }
        ~AddsWhenDestroyed() override {
            // The successors are members and die right after this body, so their listeners come
            // and go within one call of the dispatch.
            for (auto& successor : successors) signal.add(on<&Ear::hear>(successor.get()));
        }
        // Destroys the very object whose method is running. Nothing may touch a member after this.
        void hear() { holder = nullptr; }
    };
    signal.removeAll();
    // The holder is handed to its own initializer. That is allowed because the constructor only
    // keeps the reference and doesn't read it.
    std::shared_ptr<AddsWhenDestroyed> holder = make<AddsWhenDestroyed>(signal, holder);
    signal.add(on<&AddsWhenDestroyed::hear>(holder.get()));
    signal.addOnce(on<&Ear::hear>(a.get()));
    a->heard.clear();
    signal.dispatch(1);
    signal.dispatch(2);
    // The call after the destroyed listener was still made, and as it was added for one time, the
    // 2 is not heard.
    CHECK(a->heard == std::vector{1});

    auto button = make<Button>();
    button->click.dispatch(1);
    button->dropListeners();
    button->click.dispatch(2);
    CHECK(button->pressed == 1);
}

TEST_CASE("object pool: an object that is given back ends, and is never handed out again") {
    struct Thing : Object {
        int state = 0;
        void destroy() override { state = -1; }
    };
    auto a = ObjectPool::get<Thing>();
    a->state = 5;
    // Watches the object without keeping it alive. Once `kept` lets go, it shows whether the pool
    // still holds a pointer.
    std::weak_ptr<Thing> back = a;
    auto kept = a;
    ObjectPool::give(a);
    CHECK(!a);
    // Giving back calls destroy() at once, even while others hold the object. They keep it in its
    // ended state.
    CHECK(kept->state == -1);
    auto b = ObjectPool::get<Thing>();
    CHECK(b != kept);
    kept = nullptr;
    auto c = ObjectPool::get<Thing>();
    CHECK(back.expired());
    // A new object starts from its initial values, with neither the 5 nor the -1 of the old one.
    CHECK(c->state == 0);
}

namespace {

// Carries its own log, so a test can see which commands acted on this one event.
struct FirstEvent : Event {
    using Event::Event;
    std::vector<std::string> log;
};
struct SecondEvent : Event {
    using Event::Event;
};
struct FirstCommand {
    Context& context;
    void execute(FirstEvent& event) { event.log.push_back("first"); }
};
// Dispatches the event that it is handling. This would never come to an end if an event could act
// twice.
struct AgainCommand {
    Context& context;
    void execute(FirstEvent& event) {
        event.log.push_back("again");
        context.events.dispatch(event);
    }
};

struct IMap {
    virtual ~IMap() = default;
    virtual int place() const = 0;
};
struct Fleets;
// Bases and Fleets point to each other, so neither can be complete before the other exists. The
// pointers are filled in inject(), after construction.
struct Bases : Injectable {
    Fleets* fleets = nullptr;
    void inject(Context& context) override { context.fill(fleets); }
};
// Being Reachable, it can also be found through Fleets::instance(), without a Context at hand.
struct Fleets : Injectable, Reachable<Fleets> {
    Bases* bases = nullptr;
    bool ready = false;
    void inject(Context& context) override { context.fill(bases); }
    void init() override { ready = true; }
};
// Counts how often it is made and ended over the whole run of the program, not for one Context.
struct MapPresenter : Presenter, IMap {
    static inline int made = 0;
    static inline int ended = 0;
    MapPresenter() { ++made; }
    void destroy() override { ++ended; }
    int place() const override { return 7; }
};

// Gets its first value from the function again for each client, so a change made in one doesn't
// reach the next.
PerClient<int> counter([] { return 3; });

// Throws in init() if `starts` is false, and always in destroy().
template <int NUMBER>
struct Fragile : Presenter {
    // Each NUMBER makes a class of its own, with its own two statics, so one test can have two
    // services that fail apart from each other.
    static inline bool starts = true;
    static inline int ended = 0;
    void init() override {
        if (!starts) throw std::runtime_error("start");
    }
    void destroy() override {
        ++ended;
        throw std::runtime_error("end");
    }
};

}  // namespace

TEST_CASE("events: they reach the commands of their type and class in order, and act once") {
    Context context;
    context.events.map<FirstEvent, FirstCommand>("go");
    context.events.mapOnce<FirstEvent, AgainCommand>("go");
    FirstEvent event("go");
    context.events.dispatch(event);
    // Has no effect, as this event has already acted. The log stays at two entries, one for each
    // command.
    context.events.dispatch(event);
    CHECK(event.log == std::vector<std::string>{"first", "again"});
    FirstEvent second("go");
    context.events.dispatch(second);
    // The command mapped once went with the first event, so only the lasting one is left.
    CHECK(second.log == std::vector<std::string>{"first"});
    std::string logged;
    LogTarget log([&](const LogLine& line) { logged = line.text; });
    context.events.dispatch(SecondEvent("go"));  // the listeners of "go" expect another class
    CHECK(logged.find("Nobody hears go") == 0);
}

TEST_CASE("context: services get pointers to each other, and presenters live while they are held") {
    // Counted before the Context is made. The block below ends it, so that the last checks see
    // what it leaves.
    int before = Object::alive();
    {
        Context context;
        context.single<Bases>();
        context.single<Fleets>();
        context.presenter<IMap, MapPresenter>();
        // Asking for one service is enough to make the other too, as Fleets needs a pointer to
        // Bases.
        auto& fleets = context.get<Fleets>();
        CHECK(fleets.ready);
        CHECK(fleets.bases->fleets == &fleets);
        CHECK_THROWS_WITH_AS(context.get<Ear>(), doctest::Contains("Ear"), std::logic_error);

        auto& first = dynamic_cast<MapPresenter&>(*context.presenter<IMap>());
        CHECK(context.presenter<IMap>()->place() == 7);
        // A fixed number: no case before this one may make a MapPresenter.
        CHECK(MapPresenter::made == 1);
        // Each highfive() is a hold that one shun() gives back. With two holds and one shun the
        // presenter lives on, and the second shun ends it, so the next request makes another.
        first.highfive();
        first.highfive();
        first.shun();
        context.presenter<IMap>();
        CHECK(MapPresenter::made == 1);
        first.shun();
        context.presenter<IMap>();
        CHECK(MapPresenter::made == 2);
        *counter = 9;

        auto other = std::make_unique<Context>();
        other->single<Bases>();
        other->single<Fleets>();
        other->makeAll();
        // instance() follows the newest Context, and goes back to the older one when the newer is
        // gone.
        CHECK(&Fleets::instance() == &other->get<Fleets>());
        other.reset();
        CHECK(&Fleets::instance() == &fleets);
    }
    CHECK(Object::alive() == before);
    // The client set it to 9. After its end the value comes from the function again.
    CHECK(*counter == 3);
}

TEST_CASE("context: every service is destroyed, even if others fail at that") {
    int errors = 0;
    takeErrors([&](auto&) { ++errors; });
    {
        Context context;
        context.single<Fragile<1>>();
        context.single<Fragile<2>>();
        // Makes the services without anyone asking for them. One that was never made would have
        // nothing to destroy.
        context.makeAll();
    }
    // Stands behind the block, as the errors arise only when the Context ends.
    takeErrors(nullptr);
    CHECK(Fragile<1>::ended == 1);
    CHECK(Fragile<2>::ended == 1);
    CHECK(errors == 1);  // both errors are alike, so only one is reported
}

TEST_CASE("context: a service whose init has failed is refused, a presenter is made anew") {
    const int ended = Fragile<1>::ended;
    // These statics outlast the case. They are set back to true halfway, which also lets the
    // second attempts show the difference between service and presenter.
    Fragile<1>::starts = Fragile<2>::starts = false;
    {
        Context context;
        context.single<Fragile<1>>();
        context.presenter<Fragile<2>, Fragile<2>>();
        CHECK_THROWS_WITH(context.get<Fragile<1>>(), "start");
        CHECK_THROWS_WITH(context.presenter<Fragile<2>>(), "start");
        Fragile<1>::starts = Fragile<2>::starts = true;
        // The service isn't tried again although its init would now succeed: the Context remembers
        // the failure and reports it with another error.
        CHECK_THROWS_WITH_AS(context.get<Fragile<1>>(), doctest::Contains("could not be started"), std::logic_error);
        CHECK(context.presenter<Fragile<2>>());
        CHECK_NOTHROW(context.presenter<Fragile<2>>());
        takeErrors([](auto&) {});  // for the error in the presenter's destroy()
    }
    takeErrors(nullptr);
    // A service that never started is not ended either, so its destroy() wasn't called.
    CHECK(Fragile<1>::ended == ended);
}

TEST_CASE("presenter: it ends once, however late its screens release it") {
    auto context = std::make_unique<Context>();
    context->presenter<IMap, MapPresenter>();
    // Takes a hold as a screen does, and also returns a shared pointer, so that the object can
    // still be called after it has ended.
    auto hold = [&] {
        auto presenter = std::dynamic_pointer_cast<MapPresenter>(context->presenter<IMap>());
        presenter->highfive();
        return presenter;
    };
    // Compared with the count so far, since earlier cases have ended presenters as well.
    int before = MapPresenter::ended;
    auto first = hold();
    first->shun();
    auto second = hold();
    // One shun too many for the first presenter, which has already ended. It must neither end
    // again nor take a hold from its successor.
    first->shun();
    CHECK(hold() == second);
    CHECK(MapPresenter::ended == before + 1);
    context = nullptr;
    second->shun();
    second->shun();
    // The second presenter adds one end in all, though its Context is gone and both of its holds
    // are given back afterwards.
    CHECK(MapPresenter::ended == before + 2);
}

namespace {

// The classes and enumerations that a source file defines outside unnamed namespaces.
std::vector<std::string> typesIn(const std::filesystem::path& path) {
    std::vector<std::string> types;
    std::ifstream file(path);
    int hidden = 0;  // lines since the start of the unnamed namespace; 0 outside
    for (std::string line; std::getline(file, line);) {
        // The opening line counts as 1, so with a single line inside, the closing brace is number
        // 3. In a longer namespace a lone brace at another count ends something else.
        if (hidden || line == "namespace {") ++hidden;
        const bool ends = line == "}" && hidden == 3;  // clang-format adds no comment if there is a single line inside
        if (ends || line == "}  // namespace") hidden = 0;
        // An indented line is taken as empty, which leaves out types nested in classes or
        // functions.
        std::istringstream words(line.starts_with(' ') ? "" : line);
        std::string kind, name;
        // skips what stands before the class of a variable, as in `static const struct Badge {`
        while (words >> kind && (kind == "static" || kind == "inline" || kind == "const" || kind == "constexpr")) {
        }
        words >> name;
        if (name == "class") words >> name;  // "enum class"
        const bool isType = kind == "class" || kind == "struct" || kind == "union" || kind == "enum";
        // `struct Fleets;` has no brace and ends in a semicolon, so it is only a declaration. A
        // head whose brace comes on a later line still counts.
        const bool isDefined = line.find('{') != line.npos || !line.ends_with(';');
        // a template for certain types, whose name is there twice; a declaration with a comment; an attribute; a type
        // without a name; or the result of a function
        const bool isOther = name.find_first_of("<;[({*&") != name.npos || name == ":";
        if (isType && isDefined && !isOther && !hidden) types.push_back(name);
    }
    CHECK_MESSAGE(!hidden, path << ": its unnamed namespace must end with \"}  // namespace\"");
    return types;
}

}  // namespace

TEST_CASE("classes: each name exists once in a program, as the linker would use one class for both") {
    // Names must differ within a program, not between the two. The paths are relative, so the test
    // has to run in the project's top folder.
    const std::vector<std::string> programs[] = {
        {"src", "server", "pack/lists", "pack/tables", "pack/texts", "tests", "fuzz", "bench", "gallery"},
        {"src/base", "pack"}};
    for (const auto& folders : programs) {
        std::map<std::string, std::string> places;  // path by type
        for (const std::string& folder : folders) {
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
                const std::string path = entry.path();
                if (!path.ends_with(".h") && !path.ends_with(".cpp")) continue;
                for (const std::string& type : typesIn(path)) {
                    // A name that is already there keeps its first place, so the message can tell
                    // both files.
                    auto [first, isNew] = places.emplace(type, path);
                    CHECK_MESSAGE(isNew, type << " stands in " << first->second << " and in " << path);
                }
            }
        }
    }
}
