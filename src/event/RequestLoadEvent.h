#pragma once
#include "base/Event.h"

// Requests one file, a batch of files, or both.
class RequestLoadEvent : public Event {
public:
    static constexpr const char* REQUEST = "requestLoad";

    explicit RequestLoadEvent(std::string_view url = "", int priority = 3, bool absoluteURL = false)
        : Event(REQUEST), url(url), priority(priority), absoluteURL(absoluteURL) {}
    void batchLoad(int batchType, std::vector<std::string> urls) {
        this->batchType = batchType;
        this->urls = std::move(urls);
    }

    std::string url;
    int priority;
    bool absoluteURL;  // load from this very URL, without the asset path before it
    std::vector<std::string> urls;
    int batchType = 0;
};
