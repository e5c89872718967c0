#pragma once
#include <functional>

#include "base/Event.h"
#include "enum/ToastEnum.h"

class IPrototype;
class MissionInfoVO;
class TransactionVO;

// Asks for a toast. Each kind takes from the event what it shows.
class ToastEvent : public Event {
public:
    static constexpr const char* SHOW_TOAST = "showToast";

    explicit ToastEvent(const ToastKind& toastType) : Event(SHOW_TOAST), toastType(&toastType) {}

    const ToastKind* toastType;
    std::shared_ptr<IPrototype> prototype;
    std::shared_ptr<TransactionVO> transaction;
    std::shared_ptr<MissionInfoVO> mission;  // with MISSION_REWARD
    std::string picture;                     // with FTE_REWARD: below "assets/"
    std::function<bool()> ended;             // what it tells of: then it isn't shown any more

    // The texts, taken in order; the empty text when none is left.
    std::vector<std::string> strings;
    std::string nextString() {
        if (strings.empty()) return "";
        std::string next = std::move(strings.front());
        strings.erase(strings.begin());
        return next;
    }
};
