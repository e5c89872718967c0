#pragma once
#include <memory>
#include <vector>

#include "presenter/ICastovarPresenter.h"

struct WarfrontData;

// For the list of battles that can be watched.
class IWarfrontPresenter : public ICastovarPresenter {
public:
    using Battles = std::vector<std::shared_ptr<WarfrontData>>;

    virtual const Battles& battles() const = 0;  // the latest first
    virtual void addUpdateListener(const Listener<const Battles&, const std::vector<std::string>&>& listener) = 0;
    virtual void watchBattle(const WarfrontData& battle) = 0;
};
