#pragma once
#include "base/Context.h"
#include "pack/tables/GameTables.h"
#include "server/Account.h"

class BaseVO;
class IPrototype;
class PrototypeModel;
class StarbaseModel;
class TransactionRequest;

// The game's tables and the client's own calculators, which know every base on this server.
class Rules {
public:
    static constexpr double HOUR = 3'600'000;      // milliseconds
    static constexpr double NEXT_DAY = 20 * HOUR;  // for daily gifts, so that the hour of play may wander

    Rules();

    Context context;
    const GameTables& texts;  // also what only a server reads: "_StartBase" and its like
    PrototypeModel& tables;
    StarbaseModel& bases;

    void enter(const Account& captain);  // once, with all that he owns
    BaseVO& base(const Account& captain) const;
    double constant(const std::string& key) const;
    bool met(const Account& captain, const IPrototype& wanted) const;  // the building, research and blueprint it needs
    // Whether a refit or a design names slots of that ship or building, each once, and puts nothing into them but what
    // fits there and the captain can make. Modules that are fitted already may stay.
    bool known(const Account& captain, const IPrototype& carrier, const std::vector<ModuleSlot>& wanted,
               const std::vector<ModuleSlot>& fitted = {}) const;
    Stock price(const Account& captain, const IPrototype& wanted) const;
    void rate(Account& captain) const;  // his base, by the levels of all that stands in it

    // What has come in since the last time, if that is long enough ago.
    void collect(Account& captain) const;
    void collect(Account& captain, double until, double apart = 60'000) const;  // milliseconds, since 1970

    // What is given or brought home is never lost: what exceeds the caps waits in Account::owed.
    void deposit(Account& captain, const Stock& stock) const;
    void unload(Account& captain) const;  // moves goods that wait into the depots, as far as they fit now

    // The way of paying is the request's. False changes nothing.
    bool pay(Account& captain, const TransactionRequest& request, const Stock& price, Stock& paid) const;
    bool pay(Account& captain, TransactionRequest& request, const IPrototype& wanted, Stock& paid) const;
    bool payPalladium(Account& captain, double amount) const;

private:
    void earn(Account& captain, double hours) const;  // fractions are lost, as is what exceeds the caps
};
