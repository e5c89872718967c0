#pragma once
#include <algorithm>
#include <functional>
#include <vector>

#include "controller/transaction/requirements/PurchaseVO.h"

class PrototypeVO;

enum class RequirementEnum {
    UNDER_MAX_RESOURCE,
    BUILDING_LEVEL,
    UNDER_MAX_COUNT,
    CATEGORY_NOT_BUILDING,
    BUILDING_NOT_DAMAGED,
    BUILDING_NOT_BUSY,
    RESEARCH,
    TECH_NOT_KNOWN,
    BLUEPRINT,
    UNIQUE_EQUIP
};

struct Requirement {
    RequirementEnum kind;
    bool isMet;
    bool showIfMet;                       // otherwise it is told only while it stands in the way
    std::function<std::string()> toHtml;  // a line; its link names what would help: "event:Tech_Shields2"
};

// Whether the player may order something now, and why not. It is as things were when it was asked for.
class RequirementVO {
public:
    PurchaseVO purchaseVO;
    std::vector<Requirement> requirements;
    std::vector<std::shared_ptr<PrototypeVO>> requiredFor = {};  // what a research leads to

    bool allMet() const { return std::ranges::all_of(requirements, &Requirement::isMet); }
    bool hasLinks() const {  // to what would help, or to what it leads to
        using enum RequirementEnum;
        constexpr RequirementEnum LINKED[] = {BUILDING_LEVEL, UNDER_MAX_COUNT, RESEARCH, BLUEPRINT};
        return !requiredFor.empty() ||
               std::ranges::find_first_of(requirements, LINKED, {}, &Requirement::kind) != requirements.end();
    }
    bool isMet(RequirementEnum kind) const {  // also what isn't asked for
        return std::ranges::all_of(requirements, [=](auto& one) { return one.kind != kind || one.isMet; });
    }
};
