#pragma once

class Context;
class StateEvent;

// Maps the events of the game itself to their commands, binds all classes, and creates their objects. New events get a
// line here.
struct StartupCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Maps the events that lead to screens; then begins to connect and to load files.
struct StartupCommand {
    Context& context;
    void execute(StateEvent& event);
};
