#pragma once
class Context;

// These bind all classes whose objects live as long as the client. Each object is created when it is first needed, so
// bindAll() is cheap enough for tests.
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
