#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// Frequently asked questions, by category. One answer is open at a time.
class FAQView : public PresentedView<IUIPresenter> {
private:
    class Topic;
    void init() override;
    void choose(const std::string& category);
    void toggle(Topic& topic);
    void openNext();
    void layOut();

    std::shared_ptr<Label> _category;
    std::shared_ptr<ScrollArea> _area;
    std::vector<std::shared_ptr<Topic>> _topics;
    Topic* _open = nullptr;
};
