#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "requirements/PurchaseVO.h"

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
    std::function<std::string()> toHtml;  // text line, often with a link to what is missing: "event:Tech_Shields2"

    // The other kinds are shown only while they aren't met.
    bool showIfMet() const {
        using enum RequirementEnum;
        return kind == BUILDING_LEVEL || kind == RESEARCH || kind == BLUEPRINT;
    }
};

// Whether the player may order something now, and why not. The object isn't updated when this changes.
class RequirementVO {
public:
    PurchaseVO purchaseVO;
    std::vector<Requirement> requirements;
    std::vector<std::shared_ptr<PrototypeVO>> requiredFor = {};  // research that requires this one

    bool allMet() const { return std::ranges::all_of(requirements, &Requirement::isMet); }
    bool hasLinks() const {  // to required buildings or research, or to requiredFor
        using enum RequirementEnum;
        constexpr RequirementEnum LINKED[] = {BUILDING_LEVEL, UNDER_MAX_COUNT, RESEARCH, BLUEPRINT};
        return !requiredFor.empty() ||
               std::ranges::find_first_of(requirements, LINKED, {}, &Requirement::kind) != requirements.end();
    }
    bool isMet(RequirementEnum kind) const {  // also true if there is no such requirement
        return std::ranges::all_of(requirements, [=](auto& one) { return one.kind != kind || one.isMet; });
    }
};
