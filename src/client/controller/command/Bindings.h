#pragma once
#include "base/Context.h"

// These functions tell the Context how to create its objects. Models, services and controllers live as long as the
// client, a presenter only while a screen holds it. Each object is created at its first use, so bindAll() is cheap
// enough for tests.
void bindModels(Context& context);
void bindServices(Context& context);
void bindControllers(Context& context);
void bindPresenters(Context& context);

inline void bindAll(Context& context) {
    bindModels(context);
    bindServices(context);
    bindControllers(context);
    bindPresenters(context);
}
