#pragma once
#include "base/Event.h"

// Asks for one file, a batch of them, or both.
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
    bool absoluteURL;  // the asset path is not put before it
    std::vector<std::string> urls;
    int batchType = 0;
};
