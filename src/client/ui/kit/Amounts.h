#pragma once
#include "model/prototype/Resources.h"
#include "ui/kit/Widget.h"

// Four amounts beside their resources' symbols, for loot, incomes and rewards.
class Amounts : public Widget {
public:
    Amounts(const Rectangle& box, int columns, const std::string& symbols, const Look& look = Look::VALUE);
    void show(const Resources& amounts, std::uint32_t color) { show(amounts, color, color); }
    void show(const Resources& amounts, std::uint32_t color, std::uint32_t negativeColor);  // for amounts below 0
    Label& operator[](std::size_t i) { return *_texts[i]; }  // the label of one amount; index as in Resources::ALL

private:
    std::vector<std::shared_ptr<Label>> _texts;
};
