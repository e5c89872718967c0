/*
 * Checks how the transaction model pairs requests with answers by their token. Adding a
 * transaction numbers the request and, if it is to be tracked, stores a pending entry, into which
 * the answer with the same token is merged. An answer whose token isn't known gets an order made
 * from its own data, and it can move the number from which new tokens are counted.
 */
#include <doctest/doctest.h>

#include <limits>

#include "event/TransactionEvent.h"
#include "model/transaction/Order.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"

namespace {

struct Request : ITransactionRequest {};

// Has its data filled in directly, so fields() has nothing to read.
struct Answer : ITransactionResponse {
    Answer(int token, StarbaseTransactionStateEnum state) {
        data = make<TransactionVO>();
        data->token = token;
        data->state = state;
        data->serverKey = "key";
    }
    void fields(Fields&) override {}
};

struct Ear : Object {
    std::vector<std::string> heard;
    void onChange(TransactionVO* transaction) { heard.push_back(transaction->id); }
};

}  // namespace

TEST_CASE("transaction: a tracked one is pending until its answer is merged into it") {
    TransactionModel model;
    auto ear = make<Ear>();
    model.addListener(TransactionSignal::TRANSACTION, on<&Ear::onChange>(ear.get()));
    Request request;
    auto order = std::make_shared<Order>(Order{.type = TransactionEvent::STARBASE_BUILDING_BUILD, .id = "building.1"});
    model.addTransaction(request, order);
    CHECK(request.token == 0);
    auto pending = model.getTransactionByID("building.1");
    REQUIRE(pending);
    CHECK(pending->timeRemainingMS() == -1);

    Answer answer(0, StarbaseTransactionStateEnum::TIMER_DONE);
    CHECK(model.handleResponse(answer, "") == order);
    // The answer now points to the pending entry, so whoever holds that entry sees the server's
    // key without a new lookup.
    CHECK(answer.data == pending);
    CHECK(pending->type == TransactionEvent::STARBASE_BUILDING_BUILD);
    CHECK(pending->serverKey == "key");

    model.removeTransaction(0);
    // A second removal of the same token is allowed and finds nothing.
    model.removeTransaction(0);
    CHECK(ear->heard.size() == 2);
    CHECK(!model.getTransactionByToken(0));
}

TEST_CASE("transaction: one of an earlier connection gets an order, and new tokens follow its token") {
    TransactionModel model;
    Answer answer(41, StarbaseTransactionStateEnum::SAVED);
    answer.data->id = "buff.1";
    auto inherited = model.handleResponse(answer, TransactionEvent::STARBASE_BUY_STORE_ITEM);
    CHECK(inherited->id == "buff.1");
    CHECK(inherited->type == TransactionEvent::STARBASE_BUY_STORE_ITEM);
    Answer older(2, StarbaseTransactionStateEnum::SAVED);
    model.handleResponse(older, "");
    // Token 2 is lower than 41, so it changes neither the last order nor the next token.
    CHECK(model.last() == inherited);
    Request request;
    model.addTransaction(request, std::make_shared<Order>(), false);
    CHECK(request.token == 42);
    // With false, the request gets its number but no entry is kept.
    CHECK(!model.getTransactionByToken(42));

    constexpr int HIGHEST = std::numeric_limits<int>::max();
    Answer last(HIGHEST, StarbaseTransactionStateEnum::SAVED);
    model.handleResponse(last, "");
    model.addTransaction(request, std::make_shared<Order>(), false);
    // After the highest int, the count goes on at the lowest.
    CHECK(request.token == std::numeric_limits<int>::min());
}
