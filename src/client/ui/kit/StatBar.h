#pragma once
#include "ui/kit/Widget.h"

class IPrototype;

// A stat with its name, value and bar, as the table Stat describes it. With an old value, it also shows the change.
class StatBar : public Widget {
public:
    // The bar's maximum is that of one ship times `ships`. `valueOf` names another stat whose number format is used.
    StatBar(const Rectangle& box, const std::string& stat, int ships = 1, const std::string& valueOf = "");
    void setValue(double value);
    void setValue(double value, double before);

private:
    const std::string _stat;
    const Rectangle _bar;
    double _most = 1;
    std::shared_ptr<Label> _value, _change;
};

// The stats of an item, in columns. With another item to compare, an abbreviated list shows all stats with their
// differences, a full list only the stats that differ. Rows that share `places` show each stat in the same position, so
// that the player can compare them down the list. Stats that never occur together may share a position.
class StatColumns : public Widget {
public:
    using Places = std::vector<std::string>;  // for each position, the names of the stats shown there
    enum List { ABBREVIATED, FULL };
    StatColumns(const Rectangle& box, int columns, Places& places, const IPrototype& item,
                const IPrototype* beside = nullptr, List list = ABBREVIATED);
};
