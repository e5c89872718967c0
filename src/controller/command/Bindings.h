#pragma once
class Context;

// These functions bind all classes whose objects live as long as the client. Their objects are created later, so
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
