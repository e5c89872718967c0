#pragma once
#include "platform/Image.h"
#include "ui/kit/Widget.h"

// A bar that fills to the right, or from below if it is higher than wide. Large changes are animated over half a
// second.
class ProgressBar : public Container {
public:
    explicit ProgressBar(const Rectangle& box, const std::string& picture = PanelEnum::STATBAR,
                         std::uint32_t color = 0xFFFFFF);
    void setAmount(double part);  // 0 to 1; the first amount is shown without animation
    void jumpTo(double part);     // never animated
    void setColor(std::uint32_t color) { _fill->setTint(color); }

private:
    void lay(double part);

    double _part = -1;
    double _shown = 0;
    std::shared_ptr<Image> _fill;
};

std::uint32_t colorOfPart(double part);  // colour for health or power, from red (0) to green (1)
