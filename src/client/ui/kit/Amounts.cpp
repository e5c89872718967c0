/*
 * Lays out four resource symbols in a grid with a label beside each, and later fills in the
 * numbers and their colours.
 */
#include "ui/kit/Amounts.h"

#include <cmath>

#include "platform/Image.h"

Amounts::Amounts(const Rectangle& box, int columns, const std::string& symbols, const Look& look) {
    constexpr const char* KINDS[] = {"Credits", "Alloy", "Energy", "Synthetics"};
    constexpr double BOXED = 60, SYMBOL = 46, GAP = 6;  // the symbols of loot include a box for the amount
    move(box.x, box.y);
    const double width = box.width / columns, height = box.height * columns / 4;
    for (int i = 0; i < 4; ++i) {
        const double x = width * (i % columns), y = height * (i / columns);
        auto symbol = image(symbols + KINDS[i] + "BMD", {x, y, 0, 0});
        symbol->setY(y + std::round((height - symbol->height()) / 2));
        const bool boxed = symbol->width() > BOXED;
        // A plain symbol 24 wide in a column of 100 leaves the text 30 to 100. A boxed one 130
        // wide keeps its text inside the picture, from 46 to 124.
        const double room = boxed ? SYMBOL : symbol->width() + GAP;
        const double edge = boxed ? symbol->width() - GAP : width;
        _texts.push_back(label(look, {x + room, y, edge - room, height}));
    }
}

void Amounts::show(const Resources& amounts, std::uint32_t color, std::uint32_t negativeColor) {
    for (std::size_t i = 0; i < _texts.size(); ++i) {
        // The labels were created in the order of KINDS, which has to match Resources::ALL.
        const double amount = amounts.*Resources::ALL[i];
        _texts[i]->setNumber(amount);
        _texts[i]->setTextColor(amount < 0 ? negativeColor : color);
    }
}
