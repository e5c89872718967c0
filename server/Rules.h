#pragma once
#include "base/Clock.h"
#include "base/Context.h"
#include "pack/tables/GameTables.h"
#include "server/Account.h"

class BaseVO;
class IPrototype;
class PrototypeModel;
class StarbaseModel;
class TransactionRequest;

// The game's tables, and the client's own calculators, loaded with every base on this server.
class Rules {
public:
    static constexpr double HOUR = millis(1h);
    // The time between two daily crates: less than a day, so that the hour of play may vary.
    static constexpr double NEXT_DAY = millis(20h);

    Rules();

    Context context;
    const GameTables& texts;  // with tables that only the server reads, such as "_StartBase"
    PrototypeModel& tables;
    StarbaseModel& bases;

    void enter(const Account& captain);  // loads all possessions into the calculators; once for each captain
    BaseVO& base(const Account& captain) const;
    double constant(const std::string& key) const;
    // Whether the captain's people can have `wanted`, and the captain has the building, research and blueprint for it.
    bool met(const Account& captain, const IPrototype& wanted) const;
    // Whether a design or refit is valid: its slots belong to that ship or building, each is named once, and its
    // modules fit them, can be built by the captain, and are the only ones of their unique category. Modules in
    // `fitted` may stay in any case.
    bool known(const Account& captain, const IPrototype& carrier, const std::vector<ModuleSlot>& wanted,
               const std::vector<ModuleSlot>& fitted = {}) const;
    Stock price(const Account& captain, const IPrototype& wanted) const;
    void rate(Account& captain) const;  // sets the base's rating by the levels of its buildings

    // Adds the base's income up to now or `until` (milliseconds since 1970), unless less than `apart` milliseconds have
    // passed since income was last added. Delivers the goods of trade contracts in any case.
    void collect(Account& captain) const;
    void collect(Account& captain, double until, double apart = millis(1min)) const;

    // Adds rewards, purchases or cargo. Resources above the depots' capacity wait in Account::owed.
    void deposit(Account& captain, const Stock& stock) const;
    void unload(Account& captain) const;  // moves resources from Account::owed into the depots, as far as they fit

    // Takes the price in the way that the request's purchase type says, and stores in `paid` what was taken. False,
    // without a payment, if the captain can't afford the price or it exceeds the depots' capacity. For `wanted`, an
    // offer of far too little palladium is refused, too; `seconds` is the time that `wanted` takes.
    bool pay(Account& captain, const TransactionRequest& request, const Stock& price, Stock& paid) const;
    bool pay(Account& captain, TransactionRequest& request, const IPrototype& wanted, int seconds, Stock& paid) const;
    bool payPalladium(Account& captain, double amount) const;
    // Takes the palladium that the request offers, unless that is far less than `price`.
    bool payOffer(Account& captain, const TransactionRequest& request, double price) const;

private:
    void earn(Account& captain, double hours) const;  // what exceeds the caps is lost
};
