#pragma once
#include "ui/kit/BitmapButton.h"

// A drop-down list: only the selected item is visible until the player clicks on it.
class PullDown : public Widget {
public:
    using Chosen = std::function<void(int)>;
    enum Way { DOWN, UP };
    PullDown(const Rectangle& box, Chosen chosen, Way way = DOWN);
    void show(std::vector<std::string> items, int number);  // texts or text keys; -1 selects none
    void setEnabled(bool enabled);

private:
    void toggle();
    void close();

    const Rectangle _box;
    const Chosen _chosen;
    const Way _way;
    std::vector<std::string> _items;
    int _number = -1;
    std::shared_ptr<BitmapButton> _button;
    std::shared_ptr<Image> _arrow;
    std::shared_ptr<Widget> _list;  // null while the list is closed
};
