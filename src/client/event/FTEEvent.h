#pragma once
#include "base/Event.h"

class FTEStepVO;

// The tutorial ("first-time experience") begins a step or ends.
class FTEEvent : public Event {
public:
    static constexpr const char* FTE_COMPLETE = "FTEComplete";
    static constexpr const char* FTE_STEP = "FTEStep";

    explicit FTEEvent(std::string_view type, std::shared_ptr<FTEStepVO> step = nullptr)
        : Event(type), step(std::move(step)) {}

    std::shared_ptr<FTEStepVO> step;
};
