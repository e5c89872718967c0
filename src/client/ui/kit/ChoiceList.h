#pragma once
#include "ui/kit/BitmapButton.h"

// Buttons of which one is selected: filters, classes, checkboxes. show() doesn't call the listener.
class ChoiceList : public Widget {
public:
    using Chosen = std::function<void(int)>;
    explicit ChoiceList(Chosen chosen) : _chosen(std::move(chosen)) {}
    std::shared_ptr<BitmapButton> add(const std::string& skin, const Rectangle& box, const std::string& key = "");
    // a checkbox with its label
    std::shared_ptr<BitmapButton> addBox(const Look& look, const Rectangle& box, const std::string& key);
    void show(int number);   // index in the order of adding; -1 for none
    bool canBeNone = false;  // whether a click on the selected button deselects it

private:
    const Chosen _chosen;
    int _number = -1;
    std::vector<std::shared_ptr<BitmapButton>> _buttons;
};
