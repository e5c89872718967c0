#pragma once
#include <deque>
#include <map>

#include "base/Context.h"
#include "service/loading/LoadItem.h"
#include "util/priorityqueue/ArrayPriorityQueue.h"

// No requested file is waiting or loading any more. Some may have failed.
struct AllCompleteEvent : Event {
    static constexpr const char* ALL_COMPLETE = "AllComplete";
    AllCompleteEvent() : Event(ALL_COMPLETE) {}
};

// The number of files loaded since the queue was last empty, and that number plus the files still to be loaded.
struct LoadProgressEvent : Event {
    static constexpr const char* PROGRESS = "progress";
    LoadProgressEvent(int loaded, int total) : Event(PROGRESS), loaded(loaded), total(total) {}
    int loaded;
    int total;
};

// Loads files: five at a time, the most urgent first. Each address is loaded by one item only.
class LoadService : public Injectable {
public:
    void inject(Context& context) override { _events = &context.events; }

    // The file's type follows from its address. If the address is already being loaded, the existing item is returned.
    std::shared_ptr<ILoadItem> lazyLoad(const std::string& url, LoadPriority priority = LoadPriority::LOW,
                                        bool absoluteURL = false);
    std::shared_ptr<BatchLoadItem> loadBatch(LoadingTypes type, const std::vector<std::string>& urls,
                                             LoadPriority priority = LoadPriority::LOW);
    void cancel(const std::shared_ptr<ILoadItem>& item);
    void pause() { _paused = true; }
    void resume();

    // Progress of the urgent files for the loading screen, from 0 to 1.
    double estimatedLoadCompleted() const;
    void reset();  // starts the progress from 0
    int highPrioritiesInProgress() const;
    int highPrioritiesInWaiting() const;
    int highPrioritiesTotal() const;
    int itemsInWaiting() const { return int(_waiting.size()); }

private:
    std::shared_ptr<ILoadItem> job(const std::string& url, LoadPriority priority, bool absoluteURL = false);
    void loadNext();
    void onUpdate(ILoadItem::Notice notice, ILoadItem& item);
    void measureSpeed(const ILoadItem& item);
    void onBatch(ILoadItem::Notice notice, ILoadItem& batch);

    EventDispatcher* _events = nullptr;
    ArrayPriorityQueue<ILoadItem> _waiting;
    std::map<std::string, std::shared_ptr<ILoadItem>> _jobs;  // by address; both waiting and in progress
    std::vector<std::shared_ptr<ILoadItem>> _batches;
    std::vector<std::shared_ptr<ILoadItem>> _inProgress;
    int _completed = 0;          // since the queue was last empty
    std::deque<double> _speeds;  // of the latest files, in bytes per millisecond
    bool _paused = false;
    double _bytesLoaded = 0;
    double _bytesExpected = 0;
};
