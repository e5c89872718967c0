#pragma once
#include "base/Object.h"

class Fields;
class TransactionVO;

// What the server sends: its own tokens included, the head of the frame not. What it says reaches the models only when
// it is handled.
class IResponse : public Object {
public:
    int protocolID = 0;
    int header = 0;

    virtual void fields(Fields& f) = 0;

    // Whether it waits for its tick on the simulation clock: then it is an ITickedResponse.
    virtual bool isTicked() const { return false; }

protected:
    // Opens the statement of a message that has no JSON form.
    static void binaryOnly(const Fields& f, const char* refusal = "readJSON is not supported");
};

class ITickedResponse : public IResponse {
public:
    int tick = 0;
    int timeStep = 0;  // milliseconds

    bool isTicked() const override { return true; }
    virtual bool isBaseline() const { return false; }  // a whole state: the clock starts again at its tick
    virtual bool addTick() const { return false; }     // announces its tick and step to the clock
};

class ITransactionResponse : public IResponse {
public:
    // The transaction model puts its own record here once the two are merged.
    std::shared_ptr<TransactionVO> data;

    bool success() const;
    int token() const;
};
