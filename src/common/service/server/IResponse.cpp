/*
 * Rejects JSON for binary messages and takes a transaction's result from data, which must be set
 * before success() or token() is called.
 */
#include "service/server/IResponse.h"

#include "base/Error.h"
#include "base/Fields.h"
#include "model/transaction/TransactionVO.h"

void IResponse::binaryOnly(const Fields& f, const char* refusal) {
    constexpr int NO_JSON_FORM = 2005;
    if (!f.binary()) throw Error(NO_JSON_FORM, refusal);
}

bool ITransactionResponse::success() const {
    return data->success;
}

int ITransactionResponse::token() const {
    return data->token;
}
