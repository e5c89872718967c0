#pragma once
#include <functional>

#include "base/Event.h"
#include "enum/ToastEnum.h"

class IPrototype;
class MissionInfoVO;
class TransactionVO;

// Requests a notice ("toast"). Each kind uses the fields that it needs.
class ToastEvent : public Event {
public:
    static constexpr const char* SHOW_TOAST = "showToast";

    explicit ToastEvent(const ToastKind& toastType) : Event(SHOW_TOAST), toastType(&toastType) {}

    const ToastKind* toastType;
    std::shared_ptr<IPrototype> prototype;
    std::shared_ptr<TransactionVO> transaction;
    std::shared_ptr<MissionInfoVO> mission;  // for MISSION_REWARD
    std::string picture;                     // for FTE_REWARD: path below "assets/"
    std::function<bool()> ended;  // returns whether the notice's subject has ended: then it isn't shown any more

    // Texts of the notice. nextString() takes them in order, and returns an empty text when none is left.
    std::vector<std::string> strings;
    std::string nextString() {
        if (strings.empty()) return "";
        std::string next = std::move(strings.front());
        strings.erase(strings.begin());
        return next;
    }
};
