#pragma once
#include "ui/kit/BitmapButton.h"

// Buttons of which one is chosen, and shows it: filters, classes, boxes to tick. Showing one tells nobody.
class ChoiceList : public Widget {
public:
    using Chosen = std::function<void(int)>;
    explicit ChoiceList(Chosen chosen) : _chosen(std::move(chosen)) {}
    std::shared_ptr<BitmapButton> add(const std::string& skin, const Rectangle& box, const std::string& key = "");
    std::shared_ptr<BitmapButton> addBox(const Look& look, const Rectangle& box, const std::string& key);  // to tick
    void show(int number);   // by the order in which they were added; -1: none
    bool canBeNone = false;  // by choosing the chosen one again

private:
    const Chosen _chosen;
    int _number = -1;
    std::vector<std::shared_ptr<BitmapButton>> _buttons;
};
