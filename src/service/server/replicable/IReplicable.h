#pragma once
#include "service/server/IServerData.h"

// A value that the battle server sends once, and then changes in place by operations of one byte.
class IReplicable : public IServerData {
public:
    // Applies operations until one ends this level. Gives a negative number: -1 has ended this level alone, -2 the one
    // around it as well, and so on.
    int decode(Fields& f);

    // Forgets what the last message did.
    virtual void resetDeltas() {}

    bool listed = false;  // by its set, as modified

    // Does one operation. A record's operations are the indexes of its properties: each states that property, and the
    // whole record is stated with them too. Gives what the decode of a value inside has given, else 0.
    virtual int change(int operation, Fields& f);

protected:
    [[noreturn]] static void refuse(const std::string& what);
};
