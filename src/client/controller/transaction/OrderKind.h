#pragma once
#include <memory>
#include <string>

class Context;
class IPrototype;
class TransactionVO;
struct Order;

// The server's answer to an order tells its new state: at first it is being saved, saved or running; at its end it is
// done, cancelled or refused.
struct Answer {
    Context& context;
    Order& order;
    std::shared_ptr<TransactionVO> state;

    bool isDecided() const;  // false while the order is being saved: it may still be refused
    bool isLast() const;
    bool isSaved() const;
    bool isUnderWay() const;  // saved or running
    bool isDone() const;
    bool isRefused() const;    // refused or cancelled
    void tellRefusal() const;  // shows a notice with the server's reason
};

// Shows a notice with what has come back since the player has cancelled the work. False if nothing has yet.
bool tellRefund(Context& context, const Order& order);

// How the client handles the server's answers to one kind of order.
struct OrderKind {
    int request;       // RequestEnum
    const char* type;  // TransactionEvent
    // called for each decided answer; after a refusal, `undone` has already run
    void (*answered)(const Answer& answer) = nullptr;
    // `undone` takes the order back, and `bought` returns the item that the order has paid for. Both also work for
    // orders of another session, which have no undo() or item of their own.
    void (*undone)(Context& context, const Order& order) = nullptr;
    std::shared_ptr<IPrototype> (*bought)(const Answer& answer) = nullptr;

    static const OrderKind* ofRequest(int request);
    static const OrderKind* ofType(const std::string& type);
};
