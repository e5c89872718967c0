#pragma once
#include <utility>

#include "base/Loop.h"

// For the threads of connections and requests: runs `work` with the job's owner on the client's thread, unless the
// owner is gone or has closed the job by then.
template <class Job, class Work>
void tellOwner(const std::shared_ptr<Job>& job, Work work) {
    Loop::post([job, work = std::move(work)]() mutable {
        if (!job->owner) return;
        auto kept = shared(*job->owner);
        work(*kept);
    });
}
