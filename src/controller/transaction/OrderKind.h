#pragma once
#include <memory>
#include <string>

class Context;
class IPrototype;
class TransactionVO;
struct Order;

// An answer to an order tells a state: it is saved, its time is running, and at its end it is done, cancelled or
// refused.
struct Answer {
    Context& context;
    Order& order;
    std::shared_ptr<TransactionVO> state;

    bool isDecided() const;  // while it is being saved, it may still be refused
    bool isLast() const;
    bool isSaved() const;
    bool isUnderWay() const;  // saved, or its time is running
    bool isDone() const;
    bool isRefused() const;    // or cancelled
    void tellRefusal() const;  // to the player, in his language
    void tellRefund() const;   // of what he has cancelled
};

// What the server's answers to a kind of orders mean to the client.
struct OrderKind {
    int request;                                       // RequestEnum
    const char* type;                                  // TransactionEvent's
    void (*answered)(const Answer& answer) = nullptr;  // each time; what was refused is taken back already
    // Also for works that another session has begun: what puts them back, and what was paid for.
    void (*undone)(Context& context, const Order& order) = nullptr;
    std::shared_ptr<IPrototype> (*bought)(const Answer& answer) = nullptr;

    static const OrderKind* ofRequest(int request);
    static const OrderKind* ofType(const std::string& type);
};
