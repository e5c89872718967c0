#include "base/ObjectPool.h"

#include <array>
#include <cstdio>
#include <cstdlib>
#include <thread>
#include <vector>

namespace {

#ifdef __SANITIZE_ADDRESS__
constexpr bool RECYCLING = false;  // the sanitizer can then detect uses of freed objects
#else
constexpr bool RECYCLING = true;
#endif
constexpr std::size_t STEP = 32;
constexpr std::size_t LARGEST = 1024;

using Shelves = std::array<std::vector<void*>, LARGEST / STEP + 1>;

// Never destroyed: static objects may be created before it and freed after it.
Shelves& idle() {
    static auto& shelves = *new Shelves;
    return shelves;
}

std::size_t shelfOf(std::size_t size) {
    return (size + STEP - 1) / STEP;
}

// Neither the memory below nor the objects in it are protected against use by several threads. Only the sanitizers'
// build checks that, so it costs players nothing.
void checkThread() {
    if (RECYCLING) return;
    static const std::thread::id first = std::this_thread::get_id();
    if (std::this_thread::get_id() == first) return;
    constexpr const char* TEXT =
        "ERROR: An Object was created or released on a worker thread, which would corrupt memory.\n"
        "Let the thread return plain data, and create the Object from it on the client's thread: see Loop::work.\n";
    std::fputs(TEXT, stderr);
    std::abort();
}

void* take(std::size_t size) {
    checkThread();
    if (size > LARGEST) return ::operator new(size);
    auto& shelf = idle()[shelfOf(size)];
    if (shelf.empty()) return ::operator new(shelfOf(size) * STEP);
    void* block = shelf.back();
    shelf.pop_back();
    return block;
}

void put(void* block, std::size_t size) {
    checkThread();
    if (RECYCLING && size <= LARGEST)
        idle()[shelfOf(size)].push_back(block);
    else
        ::operator delete(block);
}

// An allocator that takes the control blocks of shared pointers from the recycled memory, too.
template <class T>
struct Recycler {
    using value_type = T;
    Recycler() = default;
    template <class U>
    Recycler(const Recycler<U>&) {}
    T* allocate(std::size_t n) { return static_cast<T*>(take(n * sizeof(T))); }
    void deallocate(T* block, std::size_t n) { put(block, n * sizeof(T)); }
    template <class U>
    bool operator==(const Recycler<U>&) const {
        return true;
    }
};

}  // namespace

void* Object::operator new(std::size_t size) {
    return take(size);
}

void Object::operator delete(void* block, std::size_t size) {
    put(block, size);
}

std::shared_ptr<Object> own(Object* made) {
    return {made, std::default_delete<Object>(), Recycler<Object>()};
}

void ObjectPool::gc() {
    for (auto& shelf : idle()) {
        for (void* block : shelf) ::operator delete(block);
        shelf = {};
    }
}
