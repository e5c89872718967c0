#pragma once
#include <functional>

#include "base/Clock.h"
#include "base/Signal.h"

// Ticks at intervals of `delay`, by Clock::now(), until stopped, or repeatCount times (0: for ever); `complete`
// follows the last of these ticks. Stops when it is destroyed.
class Timer : public Object {
public:
    explicit Timer(Milliseconds delay, int repeatCount = 0) : delay(delay), repeatCount(repeatCount) {}
    ~Timer() override { stop(); }
    void destroy() override { stop(); }

    void start();
    void stop();
    void reset();  // stops, and sets the count of ticks to 0
    bool running() const { return _running; }
    int currentCount() const { return _count; }

    Milliseconds delay;  // a change takes effect at the next start or tick
    int repeatCount;
    Signal<> tick;
    Signal<> complete;

private:
    friend struct Loop;
    void fire();

    bool _running = false;
    int _count = 0;
    double _due = 0;
};

// The client's single thread. All functions given to it run in guarded() (Error.h).
struct Loop {
    // Runs `work` after the calling function has returned, in this turn of the loop or the next.
    static void later(std::function<void()> work);
    static void after(Milliseconds delay, std::function<void()> work);

    // Runs `job` on a worker thread; it may only use plain data. `done` gets the result in a later turn, never within
    // this call.
    template <class Job, class Done>
    static void work(Job job, Done done) {
        using Result = decltype(job());
        struct Typed : Task {
            Typed(Job job, Done done) : job(std::move(job)), done(std::move(done)) {}
            void run() override { result.reset(new Result(job())); }
            void finish() override { done(std::move(*result)); }
            Job job;
            Done done;
            std::unique_ptr<Result> result;
        };
        start(std::make_unique<Typed>(std::move(job), std::move(done)));
    }

    // Runs `work` in the next turn. May be called from any thread.
    static void post(std::function<void()> work);

    // Runs the functions given to post() and later(), and the timers that are due.
    static void turn();
    // Milliseconds until the next turn has something to do, but not more than `most`.
    static double idle(double most);
    // Sleeps for this time, or until something is posted.
    static void wait(double milliseconds);
    // For programs that sleep in the window's event queue instead of wait(): `waker` is called whenever something is
    // posted, on the thread that posts it.
    static void wake(std::function<void()> waker);

private:
    struct Task {
        virtual ~Task() = default;
        virtual void run() = 0;
        virtual void finish() = 0;
    };
    static void start(std::unique_ptr<Task> task);
};
