#pragma once
#include <string_view>

#include "model/transaction/WorkInfo.h"

// What differs between the types of transactions, for the screens, the world and the rules for new orders.
struct WorkType {
    std::string_view type;  // TransactionEvent
    // BASE stands for work on any building, and TECH_RESEARCH for research in any laboratory.
    WorkInfo::Kind kind = WorkInfo::NONE;
    const char* place = "";   // class of the building that does the work; empty if its subject determines the building
    const char* busy = "";    // text: why that building can't begin other work; empty if it can
    const char* notice = "";  // text: title of the notice at the end; empty for none
    const char* voice = "";   // sound of that notice (AudioEnum)

    static const WorkType& of(std::string_view type);  // without any of these values if the type is unknown
};
