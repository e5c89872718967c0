#pragma once
#include "base/Context.h"

// Binds the models that server and client both know.
void bindModels(Context& context);

// The base of all models. Each holds a part of the client's state, and announces changes through its own signals.
class Model : public Injectable {
public:
    void inject(Context& context) override { _events = &context.events; }

protected:
    EventDispatcher* _events = nullptr;
};
