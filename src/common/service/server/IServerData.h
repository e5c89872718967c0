#pragma once
#include <string>

#include "base/Object.h"

class Fields;

// A record within messages. It names prototypes by their keys, which the models look up.
class IServerData : public Object {
public:
    virtual void fields(Fields& f) = 0;

protected:
    // The first fields of every record that the server stores under an id.
    static void persisted(Fields& f, std::string& id);
};
