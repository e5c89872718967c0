#pragma once
#include "ui/kit/ChoiceList.h"

class Timer;

// A panel below a row of tabs. Its content starts at y = HEAD.
class TabComponent : public Widget {
public:
    static constexpr double HEAD = 32;
    struct Tab {
        std::string key;
        double width;
    };
    TabComponent(const Rectangle& box, const std::vector<Tab>& tabs, ChoiceList::Chosen chosen);
    void show(int tab);  // doesn't call the listener
    // makes the tab's text blink until show() is called or the player selects a tab; the current tab never blinks
    void alert(int tab);
    void setSize(double width, double height);  // including the tabs
    const std::shared_ptr<BitmapButton>& tab(int number) const { return _tabs[std::size_t(number)]; }

private:
    void blink();

    std::shared_ptr<Image> _body, _head;
    std::shared_ptr<ChoiceList> _choice;
    std::vector<std::shared_ptr<BitmapButton>> _tabs;
    std::vector<std::shared_ptr<Label>> _words;
    int _shown = 0;
    int _alerted = -1;
    std::shared_ptr<Timer> _blinking;
};
