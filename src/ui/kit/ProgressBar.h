#pragma once
#include "platform/Image.h"
#include "ui/kit/Widget.h"

// It fills to the right, one that is higher than wide from below. Great changes take half a second to be seen.
class ProgressBar : public Container {
public:
    explicit ProgressBar(const Rectangle& box, const std::string& picture = PanelEnum::STATBAR,
                         std::uint32_t color = 0xFFFFFF);
    void setAmount(double part, bool sliding = true);  // 0 to 1; the first one is there at once
    void setColor(std::uint32_t color) { _fill->setTint(color); }

private:
    void lay(double part);

    double _part = -1;
    double _shown = 0;
    std::shared_ptr<Image> _fill;
};

std::uint32_t colorOfPart(double part);  // of health or power: from green to red
