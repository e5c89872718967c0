#pragma once
#include "base/Countdown.h"
#include "enum/EventStateEnum.h"
#include "model/prototype/PrototypeVO.h"

// An event of the game, which lasts for a limited time.
class EventVO {
public:
    EventVO(PrototypeVOPtr prototype, EventStateEnum state, double timeRemainingMS)
        : prototype(std::move(prototype)),
          state(state),
          _begin(timeRemainingMS),
          _end(timeRemainingMS + (state == EventStateEnum::UPCOMING ? ends() - begins() : 0)) {}

    const PrototypeVOPtr prototype;
    EventStateEnum state;

    // Time until the beginning of a coming event, or until the end of a current one.
    double timeRemainingMS() const {
        if (state == EventStateEnum::ENDED) return 0;
        return state == EventStateEnum::UPCOMING ? _begin.left() : _end.left();
    }

    // name of the score that counts the player's progress
    const std::string& scoreKey() const { return value("scoreKey").text(); }
    const std::string& objectiveText() const { return value("objectiveText").text(); }
    const std::string& rewardsText() const { return value("rewardsText").text(); }
    const std::string& activeEventBuffsText() const { return value("activeEventBuffsText").text(); }
    const Value::List& rewards() const { return value("rewards").list(); }
    const Value::List& buffsGranted() const { return value("buffs").list(); }
    double begins() const { return value("eventBegins").number(); }  // milliseconds since 1970, like ends()
    double ends() const { return value("eventEnds").number(); }
    bool isUiTracking() const { return bool(value("uiTracking")); }
    bool hasScore() const { return bool(value("hasScore")); }

private:
    const Value& value(std::string_view field) const { return prototype->getUnsafeValue(field); }

    Countdown _begin, _end;  // _begin is only valid if the event was created as an upcoming one
};

using EventVOPtr = std::shared_ptr<EventVO>;
