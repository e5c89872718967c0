/*
 * Shows stats in two ways. StatBar draws one stat with its value, the change from an old value and
 * a bar whose coloured end is the difference. StatColumns takes the finished lines of an item and
 * sets each at a column and row through put(): one constructor fills the columns downward, the
 * other keeps a stat at the position that earlier rows gave it in the shared list.
 */
#include "ui/kit/StatBar.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "model/prototype/Constant.h"
#include "model/prototype/PrototypeModel.h"
#include "platform/Shape.h"
#include "service/language/Localization.h"
#include "util/CommonFunctionUtil.h"
#include "util/StatTooltip.h"
#include "util/StringUtil.h"

namespace {

std::string valueText(const std::string& stat, double value) {
    auto record = PrototypeModel::instance().getStatPrototypeByName(stat);
    return Localization::getStringWithTokens(record->getUnsafeValue("valueLocKey").text(),
                                             {{"[[Value]]", StringUtil::formatValue(value, *record)}});
}

}  // namespace

StatBar::StatBar(const Rectangle& box, const std::string& stat, int ships, const std::string& valueOf)
    : _stat(valueOf.empty() ? stat : valueOf), _bar{0, box.height - 5, box.width, 5} {
    constexpr double CHANGE = 46;
    move(box.x, box.y);
    // Name and maximum come from `stat`, while setValue() formats by _stat, which may be another
    // one.
    auto record = PrototypeModel::instance().getStatPrototypeByName(stat);
    _most = record->getUnsafeValue("stdMax").number();
    if (!(_most > 0)) _most = constant("interfaceCalibrationDefaultStatValue");
    _most *= ships;
    double half = (box.width - CHANGE) / 2, line = _bar.y - 2;
    label(Look::DEFAULT.left().capitals().in(0xACD1FF), {0, 0, half + 8, line},
          record->getUnsafeValue("lableLocKey").text());
    _value = label(Look::VALUE.right(), {half + 8, 0, half - 8, line});
    _change = label(Look::VALUE.right(), {box.width - CHANGE, 0, CHANGE, line});
}

// Without an old value, the text is aligned to the right edge.
void StatBar::setValue(double value) {
    // Takes over the room of the change, which stays empty when both values are equal.
    _value->setBox({_bar.width / 2, 0, _bar.width / 2, _bar.y - 2});
    setValue(value, value);
}

void StatBar::setValue(double value, double before) {
    constexpr std::string_view RATINGS[] = {"profile", "evasion", "armor", "masking"};
    std::string text = valueText(_stat, value);
    if (std::ranges::find(RATINGS, _stat) != std::end(RATINGS))
        text += valueText("genericPercent", CommonFunctionUtil::ratingToModifier(value));
    _value->setPlain(text);

    auto record = PrototypeModel::instance().getStatPrototypeByName(_stat);
    bool more = value > before;
    // Compares the texts, so that a difference lost in rounding shows neither a change nor a
    // coloured part.
    bool same = StringUtil::formatValue(value, *record) == StringUtil::formatValue(before, *record);
    const bool fewerIsBetter(record->getUnsafeValue("negativeGood"));
    std::uint32_t color = more == fewerIsBetter ? Look::RED : Look::GREEN;
    _change->setPlain(same ? ""
                           : Localization::getString(more ? "CodeString.Symbol.Add" : "CodeString.Symbol.Subtract") +
                                 StringUtil::formatValue(std::abs(value - before), *record));
    _change->setTextColor(color);
    // For stats where less is better, a high value gives a short bar.
    auto reach = [&](double amount) {
        double part = std::clamp(amount / _most, 0.0, 1.0);
        return std::round(_bar.width * (fewerIsBetter ? 1 - part : part));
    };
    // Example: with a width of 200 and a maximum of 100, going from 40 to 60 gives blue up to 80,
    // then green up to 120. Where less is better, the two ends swap and the same part is red.
    double least = std::min(reach(value), reach(before)), most = same ? least : std::max(reach(value), reach(before));
    drawing().clear().fill(0x16344A).rectangle(0, _bar.y, _bar.width, _bar.height);
    drawing().fill(0x4FB4E8).rectangle(0, _bar.y, least, _bar.height);
    if (most > least) drawing().fill(color).rectangle(least, _bar.y, most - least, _bar.height);
}

// The columns are read from top to bottom. A list of names (" • …") begins below its title, which has a row of its own:
// in another column, the names would seem to belong to the stats there.
StatColumns::StatColumns(const Rectangle& box, int columns, const IPrototype& item, const IPrototype* beside)
    : _width(box.width / columns) {
    move(box.x, box.y);
    const auto lines = StringUtil::getStatLabels(item.tooltipKind(), item, -1, beside);
    auto isName = [](const std::string& line) { return line.starts_with(" •"); };
    int top = 0;
    for (auto from = lines.begin(); from != lines.end();) {
        auto to = std::find_if(from, lines.end(), [&](auto& line) { return isName(line) != isName(*from); });
        // The last line before the names is left for the next round, where it forms a group of its
        // own. The check for more than one line keeps that group from becoming empty, which would
        // repeat the loop forever.
        if (to != lines.end() && !isName(*from) && to - from > 1) --to;  // the title
        // Rounded up: seven lines in three columns make three rows, filled with 3, 3 and 1.
        const int rows = (int(to - from) + columns - 1) / columns;
        for (int i = 0; from != to; ++i) put(*from++, i / rows, top + i % rows);
        top += rows;
    }
}

StatColumns::StatColumns(const Rectangle& box, int columns, Places& places, const IPrototype& item,
                         const IPrototype* beside)
    : _width(box.width / columns) {
    move(box.x, box.y);
    const auto lines = beside ? statLabelsBeside(item, *beside)
                              : StringUtil::getStatLabels(item.tooltipKind(), item, -1, nullptr, true);
    std::map<std::string, int> told;
    std::map<std::size_t, std::string> shown;  // by position
    std::vector<std::pair<std::string, std::string>> others;
    for (const std::string& line : lines) {
        // The name is the text before the first font tag. The search starts at 1, so that a tag at
        // the very beginning doesn't leave it empty.
        std::string name = line.substr(0, line.find("<font", 1));
        // entries of a list begin with the same text: number them
        if (int times = told[name]++) name += std::to_string(times);
        // The line break keeps a name from being found at the start of a longer one.
        name += '\n';
        std::size_t i = 0;
        while (i < places.size() && (shown.contains(i) || places[i].find(name) == std::string::npos)) ++i;
        // New stats wait until all known ones have their positions, or they could take one of
        // those.
        i < places.size() ? void(shown[i] = line) : void(others.emplace_back(name, line));
    }
    for (std::size_t i = 0; const auto& [name, line] : others) {
        while (shown.contains(i)) ++i;
        if (i == places.size()) places.emplace_back();
        places[i] += name;
        shown[i] = line;
    }
    // Positions run along the rows, so that added ones don't move the earlier ones: with three
    // columns, position 4 is column 1 of row 1.
    for (const auto& [place, line] : shown) put(line, int(place) % columns, int(place) / columns);
}

void StatColumns::put(const std::string& line, int column, int row) {
    constexpr double LINE = 18;
    label(Look::VALUE.left(), {_width * column, LINE * row, _width - 2, LINE})->setMarkup(line);
}
