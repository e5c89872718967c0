#pragma once
#include "model/prototype/IPrototype.h"
#include "pavrel/View.h"

// All that an item can do, where another window tells the most important.
class StatInformationView : public View {
public:
    void setUp(PrototypePtr item) { _item = std::move(item); }

private:
    void init() override;

    PrototypePtr _item;
};
