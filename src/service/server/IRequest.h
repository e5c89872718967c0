#pragma once
#include "base/Object.h"

class Fields;

// What the client sends. The practice server reads it with the same statement. A request holds texts and numbers, never
// the sender's own objects.
class IRequest : public Object {
public:
    int protocolID = 0;
    int header = 0;

    // The whole payload of a frame: head, opening token, fields, closing token.
    void message(Fields& f);

    virtual void fields(Fields&) {}

private:
    virtual void opening(Fields&) {}
};

// Its answers name it by its token.
class ITransactionRequest : public IRequest {
public:
    int token = 0;

private:
    void opening(Fields& f) override;
};
