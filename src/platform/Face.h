#pragma once
#include <utility>

// A side of the world outside that tests stand in for: whichever was made last serves the client while it lives.
//     struct FakeNetwork : Network {…};
//     FakeNetwork fake;  // from here on network() is this one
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
