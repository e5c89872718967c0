#pragma once
#include <vector>

#include "gallery/Kit.h"

// Shows one page at a time. A click on a page's name shows that page, the arrow keys Up and Down show the previous and
// the next one.
class Gallery : public Container {
public:
    explicit Gallery(int page);
    ~Gallery() override;

private:
    void layOut();
    void show(int page);
    void press(kit::Button& button);
    void key(KeyEvent& event);
    void toggleFullScreen();

    std::shared_ptr<Image> _sky = make<Image>();
    std::shared_ptr<Container> _frame;
    std::shared_ptr<Container> _page;
    std::vector<std::shared_ptr<kit::Button>> _buttons;
    int _shown = -1;
};
