#pragma once
#include "model/prototype/IPrototype.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// All stats of an item. Other windows show only the most important ones, and open this one.
class StatInformationView : public PresentedView<IUIPresenter> {
public:
    void setUp(PrototypePtr item) { _item = std::move(item); }

private:
    void init() override;
    void onStateChange(const std::string&) override {}

    PrototypePtr _item;
};
