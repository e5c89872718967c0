#pragma once
#include "base/Object.h"

class Fields;

// A record that messages carry.
class IServerData : public Object {
public:
    virtual void fields(Fields& f) = 0;
};
