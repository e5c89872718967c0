#pragma once
#include "base/Object.h"

class Fields;

// A message that the client sends. The practice server decodes it with the same function. Requests contain texts and
// numbers, never pointers to the sender's objects.
class IRequest : public Object {
public:
    int protocolID = 0;
    int header = 0;

    // Reads or writes the whole content of a frame except its length: head, sequence number, fields, sequence number.
    void message(Fields& f);

    virtual void fields(Fields&) {}

private:
    virtual void opening(Fields&) {}
};

// A request for a transaction. The server's answers refer to it by its token.
class ITransactionRequest : public IRequest {
public:
    int token = 0;

private:
    void opening(Fields& f) override;
};

// Has the format of a request for a transaction, but 0 in place of the token. The server answers none of these with a
// transaction's state, and carries out each, also if the same one comes twice.
class ITokenlessRequest : public IRequest {
    void opening(Fields& f) override;
};
