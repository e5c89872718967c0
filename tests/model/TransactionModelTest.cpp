#include <doctest/doctest.h>

#include <limits>

#include "enum/server/RequestEnum.h"
#include "event/TransactionEvent.h"
#include "model/transaction/ClientData.h"
#include "model/transaction/TransactionModel.h"
#include "model/transaction/TransactionVO.h"
#include "service/server/IRequest.h"
#include "service/server/IResponse.h"

namespace {

struct Request : ITransactionRequest {};

struct Answer : ITransactionResponse {
    Answer(int token, int requestID, int state) {
        data = make<TransactionVO>();
        data->token = token;
        data->messageID = requestID;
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

TEST_CASE("a tracked transaction is pending until its answers merge into it") {
    TransactionModel model;
    auto ear = make<Ear>();
    model.addListener(TransactionSignal::TRANSACTION, on<&Ear::onChange>(ear.get()));
    Request request;
    auto kept = std::make_shared<ClientData>();
    model.addTransaction(request, "building.1", TransactionEvent::STARBASE_BUILDING_BUILD, kept);
    CHECK(request.token == 0);
    auto pending = model.getTransactionByID("building.1");
    REQUIRE(pending);
    CHECK(pending->timeRemainingMS() == -1);

    Answer answer(0, RequestEnum::STARBASE_SPEED_UP_TRANSACTION, StarbaseTransactionStateEnum::TIMER_DONE);
    CHECK(model.handleResponse(answer) == kept);
    CHECK(answer.data == pending);
    CHECK(pending->type == TransactionEvent::STARBASE_BUILDING_BUILD);
    CHECK(pending->serverKey == "key");

    model.removeTransaction(0);
    model.removeTransaction(0);
    CHECK(ear->heard.size() == 2);
    CHECK(!model.getTransactionByToken(0));
}

TEST_CASE("answers of an earlier connection move the counter on, and get their type from the request") {
    TransactionModel model;
    Answer answer(41, RequestEnum::STARBASE_BUY_STORE_ITEM, StarbaseTransactionStateEnum::SAVED);
    CHECK(!model.handleResponse(answer));
    CHECK(answer.data->type == TransactionEvent::STARBASE_BUY_STORE_ITEM);
    Answer older(2, RequestEnum::STARBASE_CANCEL_TRANSACTION, StarbaseTransactionStateEnum::SAVED);
    model.handleResponse(older);
    CHECK(older.data->type.empty());
    Request request;
    model.addTransaction(request, "", TransactionEvent::STARBASE_BUY_STORE_ITEM, std::make_shared<ClientData>(), false);
    CHECK(request.token == 42);
    CHECK(!model.getTransactionByToken(42));

    constexpr int HIGHEST = std::numeric_limits<int>::max();
    Answer last(HIGHEST, RequestEnum::STARBASE_BUY_STORE_ITEM, StarbaseTransactionStateEnum::SAVED);
    model.handleResponse(last);
    model.addTransaction(request, "", TransactionEvent::STARBASE_BUY_STORE_ITEM, std::make_shared<ClientData>(), false);
    CHECK(request.token == std::numeric_limits<int>::min());
}
