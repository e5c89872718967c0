#pragma once
#include "requirements/RequirementVO.h"
#include "ui/kit/Widget.h"

// A requirement for an order, with a mark if it is met. A click on a link in its text calls `onLink` with the link's
// target.
class RequirementLabel : public Widget {
public:
    RequirementLabel(const Rectangle& box, const Requirement& requirement,
                     std::function<void(const std::string&)> onLink = {});

private:
    void follow(const std::string& target);

    const std::function<void(const std::string&)> _onLink;
};
