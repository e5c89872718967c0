#pragma once
class Context;

// Whatever lives as long as the client, by kind. Nothing is made before it is needed: a test binds all and pays for
// what it uses.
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
