#pragma once
#include "base/Object.h"

class Fields;
class TransactionVO;

// A message from the server. fields() also reads the message's sequence numbers (Fields::token()), but not the frame's
// head. Models change only when the message is handled, not when it is decoded.
class IResponse : public Object {
public:
    int protocolID = 0;
    int header = 0;

    virtual void fields(Fields& f) = 0;

    // Whether the message is an ITickedResponse, which the simulation clock holds back until its tick.
    virtual bool isTicked() const { return false; }

protected:
    // For messages without a JSON form: called first in fields(), throws when reading JSON.
    static void binaryOnly(const Fields& f, const char* refusal = "readJSON is not supported");
};

class ITickedResponse : public IResponse {
public:
    int tick = 0;
    int timeStep = 0;  // milliseconds

    bool isTicked() const override { return true; }
    virtual bool isBaseline() const { return false; }  // contains a complete state: the clock restarts at its tick
    virtual bool addTick() const { return false; }     // whether its tick and time step are passed on to the clock
};

class ITransactionResponse : public IResponse {
public:
    // the transaction's new state; TransactionModel merges it into its own record, and stores that record here
    std::shared_ptr<TransactionVO> data;

    bool success() const;
    int token() const;
};
