#include "base/Context.h"

#include <stdexcept>
#include <utility>

#include "base/Error.h"
#include "base/ObjectPool.h"
#include "base/StackTrace.h"

namespace {

[[noreturn]] void fail(const char* what, std::type_index type) {
    throw std::logic_error(what + readableName(type.name()));
}

}  // namespace

Context::Context() {
    _living.push_back(this);
}

Context::~Context() {
    // Destroy all objects first, and free them afterwards: their destroy() may still call one another.
    std::vector<std::shared_ptr<Object>> made;
    for (std::type_index type : _made) {
        Binding& binding = _bindings[type];
        made.push_back(binding.object);
        if (binding.presenter) static_cast<Presenter&>(*binding.object)._forget = nullptr;
    }
    for (auto object = made.rbegin(); object != made.rend(); ++object) guarded([&] { (*object)->destroy(); });
    made.clear();
    _bindings.clear();
    std::erase(_living, this);
    ObjectPool::gc();
    PerClientBase::resetAll();
}

void Context::makeAll() {
    std::vector<std::type_index> types;
    for (auto& [type, binding] : _bindings)
        if (binding.make && !binding.presenter) types.push_back(type);
    for (std::type_index type : types) find(type);
}

Context::Binding& Context::find(std::type_index type) {
    auto found = _bindings.find(type);
    if (found == _bindings.end()) fail("Nothing is bound for ", type);
    Binding& binding = found->second;
    if (binding.other) binding.as = binding.other(*this);
    if (binding.other) return binding;
    if (binding.object && !binding.as) fail("This service could not be started: ", type);
    if (binding.object) return binding;
    if (!binding.make) fail("A value is gone: ", type);
    auto object = binding.make();
    binding.object = object;
    binding.as = binding.cast(*object);
    _made.push_back(type);
    if (binding.presenter) {
        static_cast<Presenter&>(*object)._forget = [this, type] {
            _bindings[type].object = nullptr;
            std::erase(_made, type);
        };
    }
    try {
        inject(*object);
    } catch (...) {
        // Others may already point to a service: it stays, but find() refuses it. A presenter is made anew.
        object->dropListeners();
        std::erase(_made, type);
        binding.as = nullptr;
        if (binding.presenter) {
            static_cast<Presenter&>(*object)._forget = nullptr;
            binding.object = nullptr;
        }
        throw;
    }
    return binding;
}

// A screen may release its presenter after the context has ended, or more often than it held it: the presenter ends
// once.
void Presenter::shun() {
    if (--_holders > 0 || !_forget) return;
    auto kept = shared_from_this();
    std::exchange(_forget, nullptr)();
    destroy();
}

void PerClientBase::resetAll() {
    for (auto* value = _first; value; value = value->_next) value->reset();
}
