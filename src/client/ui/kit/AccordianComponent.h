#pragma once
#include "ui/kit/BitmapButton.h"

// A list of groups, one of which is open and shows its items. One item can be selected. A click on a group's header
// calls the listener with an empty item.
class AccordianComponent : public Widget {
public:
    enum Mark { NORMAL, LOCKED, BEGUN, DONE };
    struct Item {
        std::string id, name;
        Mark mark = NORMAL;
    };
    struct Group : Item {
        std::vector<Item> items;
    };
    using Chosen = std::function<void(const std::string& group, const std::string& item)>;
    AccordianComponent(const Rectangle& header, const std::vector<Group>& groups, Chosen chosen,
                       double itemHeight = 28);
    // opens the group and selects the item, without calling the listener; an empty item keeps the selection
    void show(const std::string& group, const std::string& item);

private:
    struct Drawer {
        std::string id;
        std::shared_ptr<BitmapButton> header;
        std::shared_ptr<Widget> items;
        std::vector<std::pair<std::string, std::shared_ptr<BitmapButton>>> buttons;
        double height = 0;
        bool open = false;
    };
    void slide();

    const Rectangle _header;
    std::vector<Drawer> _drawers;
};
