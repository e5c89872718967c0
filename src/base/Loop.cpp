/*
 * Runs the client's work on one thread: turn() takes what was posted, then what was put off, then
 * the timers that are due. Worker threads run only the job of a task and send the task back
 * through the posted list, the one queue here that is shared between threads and guarded by the
 * lock. A program alternates turn() with a sleep no longer than idle() allows.
 */
#include "base/Loop.h"

#include <algorithm>
#include <asio/post.hpp>
#include <asio/thread_pool.hpp>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>

#include "base/Clock.h"
#include "base/Error.h"
#include "base/PerClient.h"

namespace {

using Work = std::function<void()>;

// Holds the running timers only. stop() takes a timer out, also on destruction, so no pointer
// outlives its timer.
std::vector<Timer*> timers;
PerClient<std::deque<Work>> putOff;

// The number of the running client. Results of work that an earlier client started are dropped.
int clients = 0;
// Numbers begin at 1, which leaves 0 free for work that belongs to no particular client.
PerClient<int> client([] { return ++clients; });

struct Posted {
    int client;  // the client that posted it; 0: runs whichever client is there
    Work work;
};

std::mutex lock;  // guards the variables below
std::condition_variable arrived;
std::vector<Posted> posted;
Work waker;

void post(int client, Work work) {
    std::lock_guard guard(lock);
    posted.push_back({client, std::move(work)});
    arrived.notify_one();
    // The waker runs while the lock is held, so it must not call post(), wait() or wake() itself.
    if (waker) waker();
}

}  // namespace

void Timer::start() {
    if (_running) return;
    _running = true;
    _due = Clock::exact() + millis(delay);
    timers.push_back(this);
}

void Timer::stop() {
    if (!_running) return;
    _running = false;
    std::erase(timers, this);
}

void Timer::reset() {
    stop();
    _count = 0;
}

void Timer::fire() {
    ++_count;
    bool last = repeatCount && _count >= repeatCount;
    // Stopped before the dispatch, so that a listener of the last tick may start the timer again.
    // Otherwise the next tick is planned from the last due time to avoid drifting: with a delay of
    // 100, a tick due at 1000 but fired at 1030 is followed by one at 1100. If it fires at 1250,
    // the next is due at 1250, and the missed ticks aren't made up.
    if (last)
        stop();
    else
        _due = std::max(_due + millis(delay), Clock::exact());
    tick.dispatch();
    if (last) complete.dispatch();
}

void Loop::later(Work work) {
    putOff->push_back(std::move(work));
}

void Loop::after(Milliseconds delay, Work work) {
    struct Delayed;
    static PerClient<std::vector<std::shared_ptr<Delayed>>> waiting;
    // `waiting` keeps the timer alive until it has fired or the client ends.
    struct Delayed : Timer {
        Delayed(Milliseconds delay, Work work) : Timer(delay, 1), work(std::move(work)) {
            tick.add(on<&Delayed::run>(this));
        }
        void run() {
            // Erasing the entry may drop the last other reference, so `kept` holds the object
            // while its work runs.
            auto kept = shared(*this);
            std::erase(*waiting, kept);
            work();
        }
        Work work;
    };
    waiting->push_back(make<Delayed>(delay, std::move(work)));
    waiting->back()->start();
}

void Loop::post(Work work) {
    ::post(0, std::move(work));
}

void Loop::start(std::unique_ptr<Task> task) {
    // hardware_concurrency() may return 0 if the number is unknown; there are at least two threads
    // even then.
    static asio::thread_pool workers(std::clamp(std::thread::hardware_concurrency(), 2u, 8u));
    // The task is sent to the worker and back, so that objects held by its `done` function are released on the client's
    // thread.
    auto shared = std::make_shared<std::unique_ptr<Task>>(std::move(task));
    // The client's number is read here, on its own thread, and not when the job ends, by which
    // time another client may be running.
    asio::post(workers, [shared, number = *client] {
        std::exception_ptr failure;
        try {
            (*shared)->run();
        } catch (...) {
            failure = std::current_exception();  // rethrown on the client's thread
        }
        // The worker gives up the task here. It becomes a shared pointer because std::function
        // needs a callable that can be copied.
        auto finish = [task = std::shared_ptr<Task>(std::move(*shared)), failure] {
            if (failure) std::rethrow_exception(failure);
            task->finish();
        };
        ::post(number, std::move(finish));
    });
}

void Loop::turn() {
    std::vector<Posted> come;
    {
        // Only the swap needs the lock. The work runs without it and can post again, which then
        // waits for the next turn.
        std::lock_guard guard(lock);
        come.swap(posted);
    }
    for (auto& entry : come)
        if (entry.client == 0 || entry.client == *client) guarded(entry.work);

    // Work that calls later() again fills a new list for the next turn, so it can't keep this one
    // from ending.
    auto work = std::exchange(*putOff, {});
    for (auto& entry : work) guarded(entry);

    double now = Clock::exact();
    // Firing can start, stop or release timers, which changes `timers`; the shared pointers keep
    // those collected here alive.
    std::vector<std::shared_ptr<Timer>> due;
    for (Timer* timer : timers)
        if (timer->_due <= now) due.push_back(shared(*timer));
    std::ranges::stable_sort(due, {}, [](auto& timer) { return timer->_due; });
    // A timer fired earlier in this loop may have stopped or restarted this one, so both
    // conditions are checked again.
    for (auto& timer : due)
        if (timer->running() && timer->_due <= now) timer->fire();
}

double Loop::idle(double most) {
    if (!putOff->empty()) return 0;
    double now = Clock::exact();
    // An overdue timer gives 0, not a negative time.
    for (Timer* timer : timers) most = std::min(most, std::max(0.0, timer->_due - now));
    return most;
}

void Loop::wait(double milliseconds) {
    std::unique_lock guard(lock);
    // Converts the clock's time into real time: at a pace of 2, 100 milliseconds take 50.
    const Milliseconds real(milliseconds / Clock::pace());
    arrived.wait_for(guard, real, [] { return !posted.empty(); });
}

// An empty function ends the calls.
void Loop::wake(Work newWaker) {
    std::lock_guard guard(lock);
    waker = std::move(newWaker);
}
