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

// The stats of an item, in columns.
class StatColumns : public Widget {
public:
    // Shows the full list; with another item to compare, only the stats that differ.
    StatColumns(const Rectangle& box, int columns, const IPrototype& item, const IPrototype* beside = nullptr);

    // Shows an abbreviated list; with another item to compare, all stats with their differences. Rows that share
    // `places` show each stat in the same position, so that the player can compare them down the list. Stats that never
    // occur together may share a position.
    using Places = std::vector<std::string>;  // for each position, the names of the stats shown there
    StatColumns(const Rectangle& box, int columns, Places& places, const IPrototype& item,
                const IPrototype* beside = nullptr);

private:
    void put(const std::string& line, int column, int row);

    const double _width;  // of a column
};
