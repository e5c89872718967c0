#pragma once
#include "base/Context.h"

// The state of the client, one part each. Models announce their changes through signals of their own.
class Model : public Injectable {
public:
    void inject(Context& context) override { _events = &context.events; }

protected:
    EventDispatcher* _events = nullptr;
};
