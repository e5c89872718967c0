#pragma once
#include <string>

#include "base/Object.h"

class Fields;

// A record that messages carry. It names prototypes by their keys: whoever takes the record over looks them up.
class IServerData : public Object {
public:
    virtual void fields(Fields& f) = 0;

protected:
    // How every record begins that the server stores under an id.
    static void persisted(Fields& f, std::string& id);
};
