#pragma once

class Context;
class StateEvent;

// Binds the client together: each new class has its line here. What the game needs comes first …
struct StartupCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};

// … then what the screens need; after that, signing in and loading begin.
struct StartupCommand {
    Context& context;
    void execute(StateEvent& event);
};
