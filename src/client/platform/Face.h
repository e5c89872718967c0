#pragma once
#include <utility>

// A service of the outside world that tests can replace, such as the network. The client uses the implementation that
// was created last, as long as it exists.
//     struct FakeNetwork : Network {…};
//     FakeNetwork fake;  // from here on, network() returns `fake`
template <class T>
class Face {
public:
    Face(const Face&) = delete;
    static T* current() { return _current; }

protected:
    Face() : _before(std::exchange(_current, static_cast<T*>(this))) {}
    ~Face() { _current = _before; }

private:
    T* _before;
    static inline T* _current = nullptr;
};
