#pragma once
#include <array>

#include "ui/kit/Widget.h"

// Four amounts beside their symbols: loot, yields, rewards.
class Amounts : public Widget {
public:
    using Numbers = std::array<double, 4>;  // credits, alloy, energy, synthetics
    Amounts(const Rectangle& box, int columns, const std::string& symbols, const Look& look = Look::VALUE);
    void show(const Numbers& amounts, std::uint32_t color);
    Label& operator[](std::size_t i) { return *_texts[i]; }

private:
    std::vector<std::shared_ptr<Label>> _texts;
};
