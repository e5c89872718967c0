#pragma once
#include "ui/kit/Widget.h"

class IPrototype;

// A stat with its name, its value and its bar, as the table Stat tells them; beside an old value also the change.
class StatBar : public Widget {
public:
    // With room for so many ships. Where the value is another stat's, that one tells how it is written.
    StatBar(const Rectangle& box, const std::string& stat, int ships = 1, const std::string& valueOf = "");
    void setValue(double value);
    void setValue(double value, double before);

private:
    const std::string _stat;
    const Rectangle _bar;
    double _most = 1;
    std::shared_ptr<Label> _value, _change;
};

// What an item can do, in columns. Beside another item it also tells by how much they differ; where it isn't
// abbreviated, it tells only that. Rows that share their places show each stat in the same one, so that the eye can run
// down a list; stats that never meet in a row have the same.
class StatColumns : public Widget {
public:
    using Places = std::vector<std::string>;  // by place, the names of all that have it
    StatColumns(const Rectangle& box, int columns, Places& places, const IPrototype& item,
                const IPrototype* beside = nullptr, bool abbreviated = true);
};
