#pragma once
#include <functional>

#include "base/Signal.h"

// Repeating until stopped, or repeatCount times. It counts on the client's Clock, and ends with its owner.
class Timer : public Object {
public:
    explicit Timer(double delay, int repeatCount = 0) : delay(delay), repeatCount(repeatCount) {}
    ~Timer() override { stop(); }
    void destroy() override { stop(); }

    void start();
    void stop();
    void reset();  // stops, and counts from 0 again
    bool running() const { return _running; }
    int currentCount() const { return _count; }

    double delay;  // milliseconds; read anew at each start and tick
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

// The client's one thread. Each entry of it is guarded: see Error.h.
struct Loop {
    // In the next turn.
    static void later(std::function<void()> work);
    static void after(double milliseconds, std::function<void()> work);

    // Work for another thread, on plain data; its result comes back in a later turn, never inside this call.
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

    // From any thread: runs in the next turn.
    static void post(std::function<void()> work);

    // What has come from other threads, what was put off, and the timers that are due.
    static void turn();
    // Milliseconds until the next turn has something to do; at most the given ones.
    static double idle(double most);
    // Sleeps that long, or until something is posted.
    static void wait(double milliseconds);
    // The window's event queue sleeps in wait's place: it is told when something is posted.
    static void wake(std::function<void()> waker);

private:
    struct Task {
        virtual ~Task() = default;
        virtual void run() = 0;
        virtual void finish() = 0;
    };
    static void start(std::unique_ptr<Task> task);
};
