#pragma once
#include "platform/Image.h"
#include "ui/kit/Widget.h"

class ProgressBar : public Container {
public:
    explicit ProgressBar(const Rectangle& box, const std::string& picture = PanelEnum::STATBAR,
                         std::uint32_t color = 0xFFFFFF);
    void setAmount(double part);  // 0 to 1
    void setColor(std::uint32_t color) { _fill->setTint(color); }

private:
    std::shared_ptr<Image> _fill;
};
