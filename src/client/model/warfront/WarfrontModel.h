#pragma once
#include "base/Signal.h"
#include "model/Model.h"
#include "service/server/incoming/data/SocialRecords.h"

using WarfrontVO = WarfrontData;
struct WarfrontUpdateResponse;

// The battles between players that can be watched.
class WarfrontModel : public Model {
public:
    using Battles = std::vector<std::shared_ptr<WarfrontVO>>;
    using Removed = std::vector<std::string>;

    const Battles& battles() const { return _battles; }  // the latest first
    void importData(const WarfrontUpdateResponse& response);
    void clear();  // called before a login: the server then sends all battles that still go on

    void addUpdateListener(const Listener<const Battles&, const Removed&>& listener) { _updated.add(listener); }
    void removeUpdateListener(const Listener<const Battles&, const Removed&>& listener) { _updated.remove(listener); }

private:
    void remove(const std::string& id);

    Battles _battles;
    Signal<const Battles&, const Removed&> _updated;  // the battles, and the ids of those that have ended
};
