#pragma once
#include "service/server/IServerData.h"

// A value that the battle server sends completely once, and then changes in place by operations of one byte each.
class IReplicable : public IServerData {
public:
    // Applies operations until one ends this level of nesting. Returns a negative number: -1 if only this level has
    // ended, -2 if the enclosing one has ended as well, and so on.
    int decode(Fields& f);

    // Clears the lists of what the last message changed.
    virtual void resetDeltas() {}

    bool listed = false;  // already in its set's list of modified records

    // Applies one operation. For a record, the operation is the number of a property, whose value follows; fields()
    // uses the same function for each property. Returns the result of decode() for a nested value, otherwise 0.
    virtual int change(int operation, Fields& f);

protected:
    [[noreturn]] static void refuse(const std::string& what);
};
