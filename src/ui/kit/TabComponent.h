#pragma once
#include "ui/kit/ChoiceList.h"

class Timer;

// A panel under a row of tabs. What is put into it stands below them, from y = HEAD on.
class TabComponent : public Widget {
public:
    static constexpr double HEAD = 32;
    struct Tab {
        std::string key;
        double width;
    };
    TabComponent(const Rectangle& box, const std::vector<Tab>& tabs, ChoiceList::Chosen chosen);
    void show(int tab);                         // tells nobody
    void alert(int tab);                        // something is new there: it blinks until another tab is shown
    void setSize(double width, double height);  // of the whole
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
