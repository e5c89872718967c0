#pragma once
#include "base/Event.h"

class ILoadItem;

// A file or a batch of files has been loaded. LOCALIZATION_COMPLETE is sent as a plain Event when the texts are loaded.
class LoadEvent : public Event {
public:
    static constexpr const char* COMPLETE = "complete";
    static constexpr const char* LOCALIZATION_COMPLETE = "LocalizationComplete";

    explicit LoadEvent(std::shared_ptr<ILoadItem> loadItem) : Event(COMPLETE), loadItem(std::move(loadItem)) {}

    std::shared_ptr<ILoadItem> loadItem;
};
