#pragma once
#include "controller/transaction/requirements/RequirementVO.h"
#include "ui/kit/Widget.h"

// What must be there before something can be ordered, and whether it is. Its link leads to what would help.
class RequirementLabel : public Widget {
public:
    RequirementLabel(const Rectangle& box, const Requirement& requirement,
                     std::function<void(const std::string&)> onLink = {});

private:
    void follow(const std::string& target);

    const std::function<void(const std::string&)> _onLink;
};
