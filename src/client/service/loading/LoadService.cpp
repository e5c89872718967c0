/*
 * Queues requested files and runs up to five at once. job finds the pending item for an address or
 * makes one, loadNext starts waiting items while a connection is free, and onUpdate takes an ended
 * item out of the lists, tells the listeners and calls loadNext again. _jobs holds waiting and
 * running items alike, so the queue is done when it is empty. Batches aren't in it: they stay in
 * _batches until their items have ended.
 */
#include "service/loading/LoadService.h"

#include <algorithm>
#include <numeric>

#include "Application.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "event/LoadEvent.h"
#include "util/TimeLog.h"

namespace {

const Logger theLog("LoadService");
constexpr std::size_t MOST_CONNECTIONS = 5;
constexpr double ASSUMED_SIZE = 1000000;  // bytes: the estimate for an urgent file that hasn't started yet

bool urgent(const ILoadItem& item) {
    return item.priority() < LoadPriority::MEDIUM;
}

}  // namespace

std::shared_ptr<ILoadItem> LoadService::lazyLoad(const std::string& url, LoadPriority priority, bool absoluteURL) {
    auto item = job(url, priority, absoluteURL);
    loadNext();
    return item;
}

std::shared_ptr<BatchLoadItem> LoadService::loadBatch(LoadingTypes type, const std::vector<std::string>& urls,
                                                      LoadPriority priority) {
    auto batch = make<BatchLoadItem>(urls, type, priority);
    _batches.push_back(batch);
    batch->update.add(on<&LoadService::onBatch>(this));
    for (const std::string& url : urls) batch->add(job(url, priority));
    loadNext();
    return batch;
}

std::shared_ptr<ILoadItem> LoadService::job(const std::string& url, LoadPriority priority, bool absoluteURL) {
    // The item is made before the lookup because its constructor settles the url used as the key.
    // If the address is pending, the new item is dropped and the existing one keeps its priority.
    std::shared_ptr<ILoadItem> item = make<LoadItem>(url, loadingTypeOf(url), priority, absoluteURL);
    auto [job, added] = _jobs.try_emplace(item->url, item);
    if (!added) return job->second;
    item->prefix = absoluteURL ? "" : application->ASSET_PATH;
    item->update.add(on<&LoadService::onUpdate>(this));
    _waiting.add(item);
    return item;
}

void LoadService::cancel(const std::shared_ptr<ILoadItem>& item) {
    if (_jobs.contains(item->url)) item->cancel();
}

void LoadService::resume() {
    _paused = false;
    loadNext();
}

void LoadService::loadNext() {
    while (!_paused && _inProgress.size() < MOST_CONNECTIONS) {
        auto item = _waiting.getNext();
        if (!item) break;
        _inProgress.push_back(item);
        theLog.info("Loading: {}", item->fullPath());
        item->load();
    }
    // A paused queue doesn't report that it is done; resume makes up for it. The count is reset
    // before the dispatch, so files that a listener requests there are counted afresh.
    if (_paused || !_jobs.empty()) return;
    _completed = 0;
    _events->dispatch(AllCompleteEvent());
}

void LoadService::onUpdate(ILoadItem::Notice notice, ILoadItem& item) {
    if (notice == ILoadItem::START) return;
    if (notice == ILoadItem::PROGRESS) {
        if (!urgent(item)) return;
        if (!item.tracked) _bytesExpected += item.totalBytes;
        item.tracked = true;
        _bytesLoaded += item.totalBytesLoadedLastFrame;
        return;
    }
    auto kept = shared(item);
    if (notice == ILoadItem::COMPLETE) {
        TimeLog::endTimeLog(TimeLogEnum::FILE_LOAD, item.baseURL());
        theLog.info("Loading Complete: {0}  Time: {1}", item.fullPath(), Clock::now() - item.loadStartTime);
        measureSpeed(item);
    }
    if (notice == ILoadItem::ERROR) theLog.error("Load error: {0}, {1}", item.error, item.fullPath());
    // Removed before the events below, so a listener that requests the same address again gets a
    // new item, and _jobs.size() covers only what is left: 3 loaded and 2 left give 3 of 5.
    _jobs.erase(item.url);
    std::erase(_inProgress, kept);
    _waiting.remove(kept);
    if (notice != ILoadItem::CANCEL) {
        // Failed files are reported, too: otherwise the listeners that need them would wait forever.
        _events->dispatch(LoadEvent(kept));
        if (notice == ILoadItem::COMPLETE) ++_completed;
        _events->dispatch(LoadProgressEvent(_completed, _completed + int(_jobs.size())));
    }
    loadNext();
}

void LoadService::measureSpeed(const ILoadItem& item) {
    constexpr std::size_t LAST = 10;
    // COMPLETE follows the unpacking, so its time is included. At least 1 ms is assumed, to avoid
    // a division by 0. 500,000 bytes in 250 ms count as 2000; AVG_LOAD_TIME is the mean of up to
    // ten such speeds.
    _speeds.push_back(item.totalBytes / std::max(1.0, double(Clock::now() - item.loadStartTime)));
    if (_speeds.size() > LAST) _speeds.pop_front();
    application->AVG_LOAD_TIME = toInt(std::accumulate(_speeds.begin(), _speeds.end(), 0.0) / double(_speeds.size()));
}

void LoadService::onBatch(ILoadItem::Notice, ILoadItem& batch) {
    auto kept = shared(batch);
    std::erase(_batches, kept);
    _events->dispatch(LoadEvent(kept));
}

double LoadService::estimatedLoadCompleted() const {
    // Example: 500,000 of 1,000,000 bytes loaded and two urgent files still waiting give 500,000 /
    // 3,000,000, about 0.17.
    double expected = _bytesExpected + highPrioritiesInWaiting() * ASSUMED_SIZE;
    return expected > 0 ? _bytesLoaded / expected : 0;
}

void LoadService::reset() {
    _bytesLoaded = 0;
    _bytesExpected = 1;
}

int LoadService::highPrioritiesInProgress() const {
    return int(std::ranges::count_if(_inProgress, [](auto& item) { return urgent(*item); }));
}

int LoadService::highPrioritiesInWaiting() const {
    return highPrioritiesTotal() - highPrioritiesInProgress();
}

int LoadService::highPrioritiesTotal() const {
    return int(std::ranges::count_if(_jobs, [](auto& job) { return urgent(*job.second); }));
}
