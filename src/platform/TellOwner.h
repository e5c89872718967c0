#pragma once
#include <utility>

#include "base/Loop.h"

// From the thread of a connection or a request: runs on the client's thread, if the owner still wants to hear then.
template <class Job, class Work>
void tellOwner(const std::shared_ptr<Job>& job, Work work) {
    Loop::post([job, work = std::move(work)]() mutable {
        if (!job->owner) return;
        auto kept = shared(*job->owner);
        work(*kept);
    });
}
