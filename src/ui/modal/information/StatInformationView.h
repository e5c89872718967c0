#pragma once
#include "model/prototype/IPrototype.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

// All that an item can do, where another window tells the most important.
class StatInformationView : public PresentedView<IUIPresenter> {
public:
    void setUp(PrototypePtr item) { _item = std::move(item); }

private:
    void init() override;
    void onStateChange(const std::string&) override {}

    PrototypePtr _item;
};
