#pragma once

// A global value that returns to its initial value when the client restarts within the process:
//     static PerClient<bool> PLAYER_KNOWS_ABOUT_REPAIR;   *PLAYER_KNOWS_ABOUT_REPAIR = true;
class PerClientBase {
public:
    static void resetAll();

protected:
    PerClientBase() : _next(_first) { _first = this; }
    PerClientBase(const PerClientBase&) = delete;
    virtual void reset() = 0;

private:
    PerClientBase* _next;
    static inline constinit PerClientBase* _first = nullptr;
};

template <class T>
class PerClient : PerClientBase {
public:
    using Initial = T (*)();
    explicit PerClient(Initial initial = [] { return T(); }) : _initial(initial), _value(initial()) {}
    T* operator->() { return &_value; }
    T& operator*() { return _value; }

private:
    void reset() override { _value = _initial(); }

    Initial _initial;
    T _value;
};
