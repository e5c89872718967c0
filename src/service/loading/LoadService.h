#pragma once
#include <deque>
#include <map>

#include "base/Context.h"
#include "service/loading/LoadItem.h"
#include "util/priorityqueue/ArrayPriorityQueue.h"

// Nothing is left to load.
struct AllCompleteEvent : Event {
    static constexpr const char* ALL_COMPLETE = "AllComplete";
    AllCompleteEvent() : Event(ALL_COMPLETE) {}
};

// How many files of the current wave have come.
struct LoadProgressEvent : Event {
    static constexpr const char* PROGRESS = "progress";
    LoadProgressEvent(int loaded, int total) : Event(PROGRESS), loaded(loaded), total(total) {}
    int loaded;
    int total;
};

// Fetches what the client needs: five files at once, the most urgent first, one job an address.
class LoadService : public Injectable {
public:
    void inject(Context& context) override { _events = &context.events; }

    // The kind follows from the address. An address that is on its way already gives the item that is.
    std::shared_ptr<ILoadItem> lazyLoad(const std::string& url, int priority = LoadPriority::LOW,
                                        bool absoluteURL = false);
    std::shared_ptr<BatchLoadItem> loadBatch(int type, const std::vector<std::string>& urls,
                                             int priority = LoadPriority::LOW);
    void cancel(const std::shared_ptr<ILoadItem>& item);
    void pause() { _paused = true; }
    void resume();

    // How far the urgent files are, for the loading screen: from 0 to 1.
    double estimatedLoadCompleted() const;
    void reset();  // begins to count anew
    int highPrioritiesInProgress() const;
    int highPrioritiesInWaiting() const;
    int highPrioritiesTotal() const;
    int itemsInWaiting() const { return int(_waiting.size()); }

private:
    std::shared_ptr<ILoadItem> job(const std::string& url, int priority, bool absoluteURL);
    void loadNext();
    void onUpdate(ILoadItem::Notice notice, ILoadItem& item);
    void measureSpeed(const ILoadItem& item);
    void onBatch(ILoadItem::Notice notice, ILoadItem& batch);

    EventDispatcher* _events = nullptr;
    ArrayPriorityQueue<ILoadItem> _waiting;
    std::map<std::string, std::shared_ptr<ILoadItem>> _jobs;  // waiting and in progress
    std::vector<std::shared_ptr<ILoadItem>> _batches;
    std::vector<std::shared_ptr<ILoadItem>> _inProgress;
    int _completed = 0;          // since nothing was left to load
    std::deque<double> _speeds;  // of the last files, in bytes a millisecond
    bool _paused = false;
    double _bytesLoaded = 0;
    double _bytesExpected = 0;
};
