#pragma once
#include "base/Event.h"
#include "service/loading/LoadItem.h"

// Requests one file, a batch of files, or both.
class RequestLoadEvent : public Event {
public:
    static constexpr const char* REQUEST = "requestLoad";

    explicit RequestLoadEvent(std::string_view url = "", LoadPriority priority = LoadPriority::LOW,
                              bool absoluteURL = false)
        : Event(REQUEST), url(url), priority(priority), absoluteURL(absoluteURL) {}
    void batchLoad(LoadingTypes batchType, std::vector<std::string> urls) {
        this->batchType = batchType;
        this->urls = std::move(urls);
    }

    std::string url;
    LoadPriority priority;
    bool absoluteURL;  // load from this very URL, without the asset path before it
    std::vector<std::string> urls;
    LoadingTypes batchType{};
};
