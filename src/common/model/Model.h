#pragma once
#include "base/Context.h"

// The base of all models. Each holds a part of the client's state, and announces changes through its own signals.
class Model : public Injectable {
public:
    void inject(Context& context) override { _events = &context.events; }

protected:
    EventDispatcher* _events = nullptr;
};
