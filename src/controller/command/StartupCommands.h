#pragma once

class Context;
class StateEvent;

// Binds all classes, and maps the events of the game itself to their commands. New events get a line here.
struct StartupCoreCommand {
    Context& context;
    void execute(StateEvent& event);
};

// Maps the events that lead to screens; then begins to connect and to load files.
struct StartupCommand {
    Context& context;
    void execute(StateEvent& event);
};
